// Round bodies that are seen from all sides.
//
// Nothing here is a picture of a body from above: light, outline and markings all follow from the angle at
// which the eye meets the surface, so they hold from everywhere. Markings always lie on the side towards the
// viewer, and can't wind around a body that turns.
//
// The outline is the same mesh once more, blown up by its width, of which only the far sides are drawn. Where
// two parts of a body overlap each hides the other's, so a head and its neck have one outline together.
//
// What is the same for all of a body still comes to its pixels by way of the vertices: where there is no
// graphics card, every pixel pays dearly for a uniform.

#include "engine/graphics/mesh.h"
#include "engine/graphics/shaders.h"

// The shader text has its own 8.0 for the corners and can't see this constant, so both must change
// together.
static_assert(TubeSides == 8, "growthOf() counts on it");

// Begins both vertex shaders, whose main() must call measure() before it uses any of the shared
// values. Inside, the growth comes first, because ray, pixel and lean follow from the moved place.
// Halfway between two corners, at 22.5 degrees, a tube seen from the side grows by 1 / cos(22.5°),
// about 1.08; at a corner it doesn't grow. The depth is 0.5 for what is as far from the eye as the
// scene's origin, and the fading starts at 0.8 of its distance from that origin.
static const std::string Vertex = R"(
layout(location = 0) in vec3 position;
layout(location = 1) in vec3 normal;
layout(location = 2) in vec2 uv;
// A colour of its own. Below half its opacity it paints nothing, and tells the way that a tube runs, from 0 to 1
// in each direction; all 1 stands for no tube, and a ball if it has any opacity.
layout(location = 3) in vec4 paint;
layout(location = 4) in float radius;
uniform mat4 place, view;
uniform vec3 eye, eyeUp;
uniform float pixelAtOne;  // the width of a pixel where w is 1
uniform vec4 _BaseColor, _Alpha, _AlphaMultiplier, _FadeoutEnabled, _FadeoutDistance, _InkColor;
out float lean;  // of a tube, sideways as the eye sees it: 0 in its middle, -1 and 1 at its edges
out vec3 facing;  // the normal as the eye sees it: to the right, up, and towards it
out vec3 ink;
// The radius in pixels, how far back the place lies, the opacity, whether a tube runs to the eye (-1: no tube).
out vec4 edge;

vec3 at, outward, ray, right, up, along, across;
float pixel, thickness, growth;
bool isTube, isBall;

// A ring has few corners, and the eye sees its whole width only where two of them lie at the edges. Elsewhere it
// grows by what is missing; where the tube runs to the eye, by a little that does for all its corners.
float growthOf(vec3 core) {
    const float Step = 6.2831853 / 8.0;  // between the corners
    vec3 aside = cross(along, normalize(core - eye));
    float corner = atan(dot(outward, cross(along, aside)), dot(outward, aside)) / Step;
    return mix(1.04, 1.0 / cos(Step * (corner - round(corner))), smoothstep(0.1, 0.4, length(aside)));
}

void measure() {
    at = (place * vec4(position, 1.0)).xyz;
    outward = normalize(mat3(place) * normal);
    isTube = paint.a < 0.5 && paint.x + paint.y + paint.z < 2.9;
    isBall = !isTube && paint.a > 0.1;
    along = isTube ? normalize(mat3(place) * (paint.xyz * 2.0 - 1.0)) : vec3(0.0);
    thickness = radius * length(place[0].xyz);
    growth = isTube ? growthOf(at - outward * thickness) : 1.0;
    at += (outward - along * dot(outward, along)) * thickness * (growth - 1.0);

    ray = normalize(at - eye);
    right = normalize(cross(eyeUp, ray));
    up = cross(ray, right);
    across = cross(along, ray);
    pixel = pixelAtOne * (view * vec4(at, 1.0)).w;
    facing = vec3(dot(outward, right), dot(outward, up), -dot(outward, ray));
    // What leans along a tube says nothing of its edges.
    lean = dot(outward, across) / max(length(across), 0.01) * growth;
    float depth = 0.5 + (length(at - eye) - length(eye)) / max(0.9 * _FadeoutDistance.r, 0.001);
    float faded = smoothstep(0.8, 1.0, length(at) / max(_FadeoutDistance.r, 0.001));
    edge = vec4(thickness / pixel, clamp(depth, 0.0, 1.0),
                _Alpha.r * _AlphaMultiplier.r * (1.0 - _FadeoutEnabled.r * faded),
                isTube ? 1.0 - smoothstep(0.35, 0.65, length(across)) : -1.0);
    ink = mix(mix(vec3(0.035, 0.03, 0.11), vec3(0.07, 0.08, 0.22), edge.y), _InkColor.rgb, _InkColor.a);
}
)";

// Begins both fragment shaders. With a radius of 20 pixels and a leaning of 0.95, the gap is 1
// pixel. A tube that runs straight to the eye gets 4 more, which is beyond the reach of the line.
// Only the sideways parts of the normal count, so the far sides in the outline measure the same as
// near ones.
static const std::string Fragment = R"(
in float lean;
in vec3 facing, ink;
in vec4 edge;
out vec4 result;

// In pixels, from a place on a round surface to where it ends for the eye. Where a tube runs to the eye nobody
// knows, and no line is drawn.
float gap(vec3 normal) {
    float leaning = edge.w < -0.5 ? length(normal.xy) : abs(lean);
    return edge.x * (1.0 - leaning) + 4.0 * max(edge.w, 0.0);
}
)";

// Strings in one file are made in the order of their definitions, so Vertex has to stand above
// this. A decal uses the mesh's own uv unshifted. A pattern runs along the tube by uv.y and across
// it by lean, and fades out as the tube turns to the eye, where it would be stretched without end.
// What is no tube has no direction along it, so aslant stays at 0.2 and no pattern shows.
const std::string RoundVertexShader = Vertex + R"(
uniform vec4 _PatternScale, _Decal, _ExtraColor, _Gloss, _ColorOverlay, _OverlayAmount;
out vec4 spot;  // on the picture, how much of it shows, and how far it shifts in the middle of a round tube
flat out vec4 own, marking, overlay;  // colours; with them whether the picture is a decal, and the gloss

void main() {
    measure();
    spot = vec4(uv, 1.0, 0.0);
    if (_Decal.r == 0.0) {
        // The eye sees the flat sides of a tube, but its markings lie on a round one.
        float aslant = max(length(across), 0.2), shift = thickness * dot(along, ray) / aslant;
        spot.x = 0.25 * _PatternScale.r * (uv.y + shift * growth * facing.z / aslant);
        spot.y = 0.5 + 0.5 * lean;
        spot.z = smoothstep(0.2, 0.5, aslant) * (1.0 - 2.0 * paint.a);
        spot.w = 0.25 * _PatternScale.r * shift;
    }
    edge.z *= _BaseColor.a;
    own = vec4(paint.a > 0.5 ? mix(_BaseColor.rgb, paint.rgb, paint.a) : _BaseColor.rgb, _Decal.r);
    marking = vec4(_ExtraColor.rgb, _Gloss.r);
    overlay = vec4(_ColorOverlay.rgb, _OverlayAmount.r);
    gl_Position = view * vec4(at, 1.0);
}
)";

// The normal is relative to the eye, so the light comes from the viewer's upper left wherever the
// camera stands. The order matters: light and shine first, then the decal, the tint of distance
// and the overlay, and the line on top, so that even a full overlay keeps its outline. Where a
// decal is redder than it is green, that red is exchanged for ink. Texture and result both carry
// colours already multiplied by their opacity, so the sums need no further division. The line is
// full up to a gap of 0.4 pixels and gone at 1.4.
const std::string RoundFragmentShader = Fragment + R"(
in vec4 spot;
flat in vec4 own, marking, overlay;
uniform highp sampler2D picture;

const vec3 Light = vec3(-0.43, 0.66, 0.62), Half = normalize(vec3(-0.36, 0.57, 0.9));

// Between 0 and 1.
float smoothed(float t) {
    t = clamp(t, 0.0, 1.0);
    return t * t * (3.0 - 2.0 * t);
}

void main() {
    vec3 normal = normalize(facing);
    float shift = spot.w * sqrt(max(1.0 - lean * lean, 0.0));
    vec4 texel = texture(picture, vec2(spot.x - shift, spot.y), -0.25) * spot.z;
    vec4 pattern = texel * (1.0 - own.a), decal = texel * own.a;
    vec3 color = own.rgb * (1.0 - pattern.a) + pattern.rgb * marking.rgb;

    float light = dot(normal, Light);
    vec3 lit = color * mix(vec3(0.36, 0.34, 0.56) + 0.2 * color, vec3(1.04), smoothed(0.95 * light + 0.43));
    float shine = smoothed(15.4 * dot(normal, Half) - 14.3);
    lit = mix(lit, vec3(1.0), 0.5 * shine * marking.a);
    lit += vec3(0.08, 0.12, 0.22) * smoothed(1.0 - 1.82 * normal.z) * smoothed(0.125 - 1.25 * light);

    float red = max(decal.r - decal.g, 0.0);
    lit = lit * (1.0 - decal.a) + decal.rgb * mix(vec3(0.72, 0.76, 0.92), vec3(1.0), smoothed(1.25 * light + 0.625)) +
          red * (ink - vec3(1.0, 0.0, 0.0));
    lit = mix(lit, lit * vec3(0.52, 0.46, 0.60) + vec3(0.04, 0.05, 0.19), 0.85 * edge.y);
    lit = mix(lit, overlay.rgb, overlay.a);

    float line = clamp(1.4 - gap(normal), 0.0, 1.0);
    result = vec4(mix(lit, ink, line), 1.0) * edge.z;
}
)";

// The width is 0.2 units but at least 1.8 pixels: where a pixel is 0.05 wide, the 0.2 make 4
// pixels; where it is 0.2, the width becomes 0.36. The same width is added to the radius in
// edge.x, so that gap() counts from the rim of the blown-up body. Pushing it back along the ray
// hardly moves it on the screen, but lets the body's depth cover the middle.
const std::string OutlineVertexShader = Vertex + R"(
uniform vec4 _Halo;

void main() {
    measure();
    ink = mix(ink, vec3(1.0, 0.82, 0.25), _Halo.r);
    float width = max(0.2, 1.8 * pixel);
    edge.x += width / pixel;
    // How far it lies behind the body, which hides all but the rim. A tube's near side has none, and one that runs to
    // the eye hardly hides its own. A head and its neck have one outline together, unless the head comes out of it
    // towards the eye. That of an eye shows only beyond the head.
    float back = 2.5;
    if (isTube) back = 0.4 + 1.2 * edge.w + 3.0 * smoothstep(0.38, 0.48, facing.z / max(length(across), 0.2));
    else if (!isBall) back = mix(0.3, 2.5, smoothstep(-0.8, -0.6, dot(normalize(place[2].xyz), ray)));
    gl_Position = view * vec4(at + outward * width + ray * back, 1.0);
}
)";

// The gap serves as opacity here, so the rim softens over about one pixel. Tubes may fade to
// nothing, while heads and balls keep at least 0.7.
const std::string OutlineFragmentShader = Fragment + R"(
void main() {
    float least = edge.w < -0.5 ? 0.7 : 0.0;  // the side of a head that looks at the eye is all edge
    result = vec4(ink, 1.0) * clamp(gap(normalize(facing)) - 0.1, least, 1.0) * edge.z;
}
)";
