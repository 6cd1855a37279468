/*
 * Holds the shader programs as GLSL texts, some of them put together from shared pieces. Input
 * supplies the values coming from SurfaceVertexShader and finish(), through which its users send
 * their colour for overlay, grey, fog and fading; Shadows adds lightAt(). Colours leave with their
 * alpha multiplied in, and pictures are expected that way too. The pieces must stay above the
 * texts that join them, because strings in one file are built from top to bottom when the program
 * starts.
 */
#include "engine/graphics/shaders.h"

// The cross products of the columns of place turn normals correctly even under uneven scaling:
// stretching x by 2 turns the normal (1, 1, 0) into (1, 2, 0), still upright on the stretched
// surface. They don't keep its length, so the fragment shader has to normalize it. Fog kind 0 is
// linear: from 10 to 30, a distance of 15 is 0.75 clear. Kind 1 fades exponentially, others with
// the square of distance times density. The clamp is needed because the linear kind leaves 0 to 1
// outside its range.
const std::string SurfaceVertexShader = R"(
layout(location = 0) in vec3 position;
layout(location = 1) in vec3 normal;
layout(location = 2) in vec2 uv;
layout(location = 3) in vec4 color;
uniform mat4 place, view;
uniform vec3 eye, fog;  // kind, start or density, end
out vec3 at, toward;
out vec2 spot;
out vec4 paint;
out float clear;  // of fog

float clearAt(float far) {
    if (fog.x == 0.0) return (fog.z - far) / max(fog.z - fog.y, 0.001);
    return exp(-far * fog.y * (fog.x == 1.0 ? 1.0 : far * fog.y));
}

void main() {
    mat3 p = mat3(place);
    at = (place * vec4(position, 1.0)).xyz;
    toward = mat3(cross(p[1], p[2]), cross(p[2], p[0]), cross(p[0], p[1])) * normal;
    spot = uv;
    paint = color;
    clear = clamp(clearAt(length(at - eye)), 0.0, 1.0);
    gl_Position = view * vec4(at, 1.0);
}
)";

// What every fragment of a surface begins with.
static const std::string Input = R"(
in vec3 at, toward;
in vec2 spot;
in vec4 paint;
in float clear;
out vec4 result;

uniform vec4 tint, _BaseColor, _Alpha, _AlphaMultiplier, _Grayscale, _ColorOverlay, _OverlayAmount;
uniform vec4 _OffsetX, _OffsetY, _FadeoutEnabled, _FadeoutDistance;
uniform vec4 fogColor;  // alpha 0: no fog
uniform vec3 eye;
uniform sampler2D picture;

// The last steps for every colour: overlay, grey, fog, and the alpha that all blending expects.
vec4 finish(vec3 color, float alpha) {
    color = mix(color, _ColorOverlay.rgb, _OverlayAmount.r);
    color = mix(color, vec3(dot(color, vec3(0.3, 0.59, 0.11))), _Grayscale.r);
    color = mix(color, fogColor.rgb, fogColor.a * (1.0 - clear));
    float faded = smoothstep(0.8, 1.0, length(at) / max(_FadeoutDistance.r, 0.001));
    alpha *= _Alpha.r * _AlphaMultiplier.r * (1.0 - _FadeoutEnabled.r * faded);
    return vec4(color * alpha, alpha);
}
)";

// How much light reaches a place: a small area of the map is looked at, so that edges are soft. Most places
// lie wholly in the light or in the shadow, which the area's corners tell already; the loop ends at once
// then, where a condition would have software drawing do all the work and drop it.
static const std::string Shadows = R"(
uniform mat4 shadowView;
uniform float shadowStrength;
uniform sampler2DShadow shadows;

float lightAt(vec3 place) {
    vec3 spot = (shadowView * vec4(place, 1.0)).xyz * 0.5 + 0.5;
    vec2 texel = 1.0 / vec2(textureSize(shadows, 0));
    float light = 0.0;
    for (float y = -2.0; y <= 2.0; y += 4.0) {
        for (float x = -2.0; x <= 2.0; x += 4.0) light += texture(shadows, vec3(spot.xy + vec2(x, y) * texel, spot.z));
    }
    light *= 0.25;
    float fine = 0.0, steps = light > 0.0 && light < 1.0 ? 25.0 : 0.0;
    for (float i = 0.0; i < steps; i += 1.0) {
        vec2 offset = vec2(mod(i, 5.0), floor(i / 5.0)) - 2.0;
        fine += texture(shadows, vec3(spot.xy + offset * texel, spot.z));
    }
    if (steps > 0.0) light = fine / steps;
    bool inside = all(lessThan(abs(spot.xy - 0.5), vec2(0.5)));
    return inside ? 1.0 - shadowStrength * (1.0 - light) : 1.0;
}
)";

// Colour is built up in order: base, pattern, vertex paint, picture. A transparent part of the
// picture leaves the colour below as it is, and the picture doesn't make the body transparent. In
// pattern() a negative field lies inside the figure; x is multiplied by whole numbers so that the
// figure closes where x wraps around. sunDirection is the way the light travels, hence the minus.
// The sun gives 1 to a face square to it and still 0.35 side-on. The lamp is added after the
// shadow, which therefore doesn't dim it. _FresnelPower is a strength; the exponent is fixed at 2.
const std::string SolidFragmentShader = Input + Shadows + R"(
uniform vec3 sunDirection, sunColor, ambientColor;
uniform float reflection;
uniform vec4 _ExtraColor, _Pattern, _PatternScale, _FresnelPower, _FresnelColor, _Gloss;
uniform vec3 lampPlace, lampDirection, lampColor;
uniform float lampRange, lampEdge;  // 0: there is no lamp; the cosine at the edge of its cone

vec3 lampAt(vec3 normal) {
    vec3 way = at - lampPlace;
    float far = max(length(way), 0.001), near = max(1.0 - far / max(lampRange, 0.001), 0.0);
    vec3 direction = way / far;
    float inside = smoothstep(lampEdge - 0.02, lampEdge, dot(direction, lampDirection));
    return lampColor * (near * near * inside * max(-dot(normal, direction), 0.0));
}

// Where the pattern's colour lies, from the place on the body: once around, and the distance along.
float pattern(vec2 p) {
    p = vec2(p.x, p.y * _PatternScale.r * 0.25);
    float kind = _Pattern.r, field;
    if (kind == 1.0) field = abs(fract(p.y) - 0.5) - 0.25;
    else if (kind == 2.0) field = abs(fract(p.x * 4.0 + 0.5) - 0.5) - 0.22;
    else if (kind == 3.0) {
        vec2 cell = vec2(p.x * 6.0, p.y * 2.0);
        cell.x += 0.5 * floor(mod(cell.y, 2.0));
        field = length(fract(cell) - 0.5) - 0.3;
    } else if (kind == 4.0) field = abs(fract(p.x * 3.0) - 0.5) + abs(fract(p.y) - 0.5) - 0.35;
    else field = abs(fract(p.x + p.y) - 0.5) - 0.25;
    float edge = max(fwidth(p.x) * 3.0 + fwidth(p.y), 0.001);
    return 1.0 - smoothstep(-edge, edge, field);
}

void main() {
    vec3 normal = normalize(toward), out_ = normalize(eye - at);
    vec3 color = _BaseColor.rgb * tint.rgb;
    if (_Pattern.r > 0.0) color = mix(color, _ExtraColor.rgb, pattern(spot));
    color = mix(color, paint.rgb, paint.a);
    vec4 texel = texture(picture, spot + vec2(_OffsetX.r, _OffsetY.r));
    color = color * (1.0 - texel.a) + color * texel.rgb;

    float facing = max(dot(normal, out_), 0.0);
    float turned = -dot(normal, sunDirection), sun = max(0.35 + 0.65 * turned, 0.0);
    // Faces that turn away from the sun are dark already.
    float light = mix(1.0, lightAt(at), smoothstep(0.0, 0.4, turned));
    vec3 shine = vec3(pow(max(dot(normal, normalize(out_ - sunDirection)), 0.0), 70.0)) * reflection * _Gloss.r;
    color *= (ambientColor + sunColor * sun) * mix(vec3(0.1, 0.2, 0.35), vec3(1.0), light) + lampAt(normal);
    color *= mix(0.5, 1.0, smoothstep(0.1, 0.6, facing));
    color += shine * 0.45 * light + _FresnelColor.rgb * (_FresnelPower.r * pow(1.0 - facing, 2.0));

    result = finish(color, _BaseColor.a * tint.a);
}
)";

// Unlit. The picture's colour is divided by its alpha because finish() multiplies by it again: red
// 0.3 at alpha 0.5 becomes 0.6 and ends as 0.3. The lower bound of 0.004 prevents a division by
// zero where the picture is empty. The bias of -0.25 picks slightly sharper mip levels.
const std::string FlatFragmentShader = Input + R"(
void main() {
    vec4 texel = texture(picture, spot + vec2(_OffsetX.r, _OffsetY.r), -0.25);
    vec3 color = mix(_BaseColor.rgb * tint.rgb, paint.rgb, paint.a);
    result = finish(texel.rgb / max(texel.a, 0.004) * color, texel.a * _BaseColor.a * tint.a);
}
)";

// The offset is the same for the whole picture, so it is added once per corner here instead of in
// every fragment. There is no paint output, so ColorFragmentShader can't be paired with this one.
const std::string PlainVertexShader = R"(
layout(location = 0) in vec3 position;
layout(location = 2) in vec2 uv;
uniform mat4 toScreen;
uniform vec4 _OffsetX, _OffsetY;
out vec2 spot;
void main() {
    spot = uv + vec2(_OffsetX.r, _OffsetY.r);
    gl_Position = toScreen * vec4(position, 1.0);
}
)";

// The texel already has its alpha multiplied in and can go out unchanged.
const std::string PictureFragmentShader = R"(
in vec2 spot;
uniform sampler2D picture;
out vec4 result;
void main() { result = texture(picture, spot); }
)";

// The tint gets its own alpha multiplied in before it meets the texel: white at alpha 0.5 turns an
// opaque red of 0.8 into 0.4 with alpha 0.5.
const std::string PlainFragmentShader = R"(
in vec2 spot;
uniform vec4 tint;
uniform sampler2D picture;
out vec4 result;
void main() { result = texture(picture, spot, -0.25) * vec4(tint.rgb * tint.a, tint.a); }
)";

// The alpha of the vertex paint only says how far it replaces the base colour; it doesn't make the
// surface transparent.
const std::string ColorFragmentShader = R"(
in vec4 paint;
uniform vec4 tint, _BaseColor;
out vec4 result;
void main() {
    float alpha = _BaseColor.a * tint.a;
    result = vec4(mix(_BaseColor.rgb * tint.rgb, paint.rgb, paint.a) * alpha, alpha);
}
)";

// _Shape picks the sign: 0 the picture alone, 1 a disc, 2 a soft glow, 3 a rounded square, 4 a
// star along the axes, anything else above 0 a ring from 0.72 to 1 of the radius. fwidth keeps
// most edges about a pixel soft at whatever size. The sign only scales the picture's alpha, so an
// empty picture hides it. Unlike on other surfaces, paint is multiplied in, alpha included.
const std::string ParticleFragmentShader = Input + R"(
uniform vec4 _Shape;

// Simple signs that need no picture.
float shape() {
    vec2 p = spot * 2.0 - 1.0;
    float soft = fwidth(p.y) * 1.5, kind = _Shape.r, far = length(p);
    if (kind == 1.0) return 1.0 - smoothstep(1.0 - soft, 1.0, far);
    if (kind == 2.0) return pow(max(1.0 - far, 0.0), 1.5);
    if (kind == 3.0) return 1.0 - smoothstep(0.3 - soft, 0.3, length(max(abs(p) - 0.7, 0.0)));
    if (kind == 4.0) return clamp(0.12 / (abs(p.x * p.y) * 8.0 + 0.08) - 0.4, 0.0, 1.0) * max(1.0 - far, 0.0);
    return smoothstep(0.0, soft, 0.14 - abs(far - 0.86));
}

void main() {
    vec4 texel = texture(picture, spot);
    vec4 color = _BaseColor * tint * paint;
    float alpha = texel.a * color.a * (_Shape.r > 0.0 ? shape() : 1.0);
    result = finish(texel.rgb / max(texel.a, 0.004) * color.rgb, alpha);
}
)";

// Only the lack of light becomes visible: where lightAt() gives 1 the alpha is 0, and with a
// shadowStrength of 0.4 the deepest shadow reaches 0.4 of the base alpha. Places outside the
// shadow map count as lit.
const std::string ShadowFragmentShader = Input + Shadows + R"(
void main() {
    result = finish(_BaseColor.rgb, (1.0 - lightAt(at)) * _BaseColor.a * texture(picture, spot).a);
}
)";

// The view used here has to be the matrix that lightAt() later gets as shadowView, or the shadows
// would lie in the wrong place.
const std::string DepthVertexShader = R"(
layout(location = 0) in vec3 position;
uniform mat4 place, view;
void main() { gl_Position = view * (place * vec4(position, 1.0)); }
)";

// Depth is written without any help from the shader, so there is nothing to do.
const std::string DepthFragmentShader = "void main() {}";

// The corners are taken as screen positions from -1 to 1, past any camera, which makes height 0 at
// the bottom and 1 at the top. The depth of 0 is the middle of the range, so the depth test alone
// wouldn't keep this behind the surfaces.
const std::string BackgroundVertexShader = R"(
layout(location = 0) in vec3 position;
out float height;
void main() {
    height = position.y * 0.5 + 0.5;
    gl_Position = vec4(position.xy, 0.0, 1.0);
}
)";

// The two colours are mixed first and multiplied by the alpha afterwards; a quarter of the way up
// gives three parts lower and one part upper.
const std::string BackgroundFragmentShader = R"(
in float height;
uniform vec4 upper, lower;
out vec4 result;
void main() {
    result = mix(lower, upper, height);
    result.rgb *= result.a;
}
)";
