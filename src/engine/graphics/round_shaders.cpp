// Round bodies that are seen from all sides.
//
// Nothing here is a picture of a body from above: light, outline and markings all follow from the angle at
// which the eye meets the surface, so they hold from everywhere. Markings always lie on the side towards the
// viewer, and can't wind around a body that turns.
//
// The outline is the same mesh once more, blown up by its width, of which only the far sides are drawn. Where
// two parts of a body overlap each hides the other's, so a head and its neck have one outline together.

#include "engine/graphics/shaders.h"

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
uniform vec4 _BaseColor, _Alpha, _AlphaMultiplier, _FadeoutEnabled, _FadeoutDistance;
out float lean;  // of a tube, sideways as the eye sees it: 0 in its middle, -1 and 1 at its edges
out vec3 facing;  // the normal as the eye sees it: to the right, up, and towards it
// The radius in pixels, how far back the place lies, the opacity, whether a tube runs to the eye (-1: no tube).
out vec4 edge;

vec3 at, outward, ray, right, up, across;
float pixel;
bool isTube, isBall;

void measure() {
    at = (place * vec4(position, 1.0)).xyz;
    outward = normalize(mat3(place) * normal);
    ray = normalize(at - eye);
    right = normalize(cross(eyeUp, ray));
    up = cross(ray, right);
    isTube = paint.a < 0.5 && paint.x + paint.y + paint.z < 2.9;
    isBall = !isTube && paint.a > 0.1;
    across = isTube ? cross(normalize(mat3(place) * (paint.xyz * 2.0 - 1.0)), ray) : vec3(0.0);
    pixel = pixelAtOne * (view * vec4(at, 1.0)).w;
    facing = vec3(dot(outward, right), dot(outward, up), -dot(outward, ray));
    // What leans along a tube says nothing of its edges.
    lean = dot(outward, across) / max(length(across), 0.01);
    float size = length(place[0].xyz);
    float depth = 0.5 + (length(at - eye) - length(eye)) / max(0.9 * _FadeoutDistance.r, 0.001);
    float faded = smoothstep(0.8, 1.0, length(at) / max(_FadeoutDistance.r, 0.001));
    edge = vec4(radius * size / pixel, clamp(depth, 0.0, 1.0),
                _Alpha.r * _AlphaMultiplier.r * (1.0 - _FadeoutEnabled.r * faded),
                isTube ? 1.0 - smoothstep(0.35, 0.65, length(across)) : -1.0);
}
)";

static const std::string Fragment = R"(
in float lean;
in vec3 facing;
in vec4 edge;
out vec4 result;
uniform vec4 _BaseColor, _InkColor, _Halo;

vec3 ink() { return mix(mix(vec3(0.035, 0.03, 0.11), vec3(0.07, 0.08, 0.22), edge.y), _InkColor.rgb, _InkColor.a); }

// In pixels, from a place on a round surface to where it ends for the eye. Where a tube runs to the eye nobody
// knows, and no line is drawn.
float gap() {
    float leaning = edge.w < -0.5 ? length(normalize(facing).xy) : abs(lean);
    return edge.x * (1.0 - leaning) + 4.0 * max(edge.w, 0.0);
}
)";

const std::string RoundVertexShader = Vertex + R"(
uniform vec4 _PatternScale, _Decal;
out vec3 spot;   // on the picture, and how much of it shows
out vec4 color;

void main() {
    measure();
    spot = _Decal.r > 0.0 ? vec3(uv, 1.0)
                          : vec3(uv.y * 0.25 * _PatternScale.r, 0.5 + 0.5 * lean,
                                 smoothstep(0.2, 0.5, length(across)) * (1.0 - 2.0 * paint.a));
    color = paint.a > 0.5 ? paint : vec4(0.0);
    gl_Position = view * vec4(at, 1.0);
}
)";

const std::string RoundFragmentShader = Fragment + R"(
in vec3 spot;
in vec4 color;
uniform vec4 _ExtraColor, _Decal, _Gloss, _ColorOverlay, _OverlayAmount;
uniform sampler2D picture;

const vec3 Light = vec3(-0.43, 0.66, 0.62), Half = vec3(-0.24, 0.37, 0.9);

void main() {
    vec3 normal = normalize(facing);
    vec4 texel = texture(picture, spot.xy, -0.25) * spot.z;
    vec4 pattern = texel * (1.0 - _Decal.r), decal = texel * _Decal.r;
    vec3 own = mix(_BaseColor.rgb * (1.0 - pattern.a) + pattern.rgb * _ExtraColor.rgb, color.rgb, color.a);

    float light = dot(normal, Light);
    vec3 lit = own * mix(vec3(0.36, 0.34, 0.56) + 0.2 * own, vec3(1.04), smoothstep(-0.45, 0.6, light));
    float shine = smoothstep(0.93, 0.995, dot(normal, normalize(Half + vec3(-0.12, 0.2, 0.0))));
    lit = mix(lit, vec3(1.0), 0.5 * shine * _Gloss.r);
    lit += vec3(0.08, 0.12, 0.22) * smoothstep(0.45, 1.0, 1.0 - normal.z) * smoothstep(0.1, -0.7, light);

    float red = max(decal.r - decal.g, 0.0);
    lit = lit * (1.0 - decal.a) + decal.rgb * mix(vec3(0.72, 0.76, 0.92), vec3(1.0), smoothstep(-0.5, 0.3, light)) +
          red * (ink() - vec3(1.0, 0.0, 0.0));
    lit = mix(lit, lit * vec3(0.52, 0.46, 0.60) + vec3(0.04, 0.05, 0.19), 0.85 * edge.y);
    lit = mix(lit, _ColorOverlay.rgb, _OverlayAmount.r);

    float line = clamp(1.4 - gap(), 0.0, 1.0);
    result = vec4(mix(lit, ink(), line), 1.0) * edge.z * _BaseColor.a;
}
)";

const std::string OutlineVertexShader = Vertex + R"(
void main() {
    measure();
    float width = max(0.2, 1.8 * pixel);
    edge.x += width / pixel;
    // A head and its neck have one outline together, unless the head comes out of it towards the eye. That of
    // an eye shows only beyond the head.
    float back = 0.4;
    if (isBall) back = 2.5;
    else if (!isTube) back = mix(0.3, 2.5, smoothstep(-0.8, -0.6, dot(normalize(place[2].xyz), ray)));
    gl_Position = view * vec4(at + outward * width + ray * back, 1.0);
}
)";

const std::string OutlineFragmentShader = Fragment + R"(
void main() {
    vec3 line = mix(ink(), vec3(1.0, 0.82, 0.25), _Halo.r);
    float least = edge.w < -0.5 ? 0.7 : 0.0;  // the side of a head that looks at the eye is all edge
    result = vec4(line, 1.0) * clamp(gap() - 0.1, least, 1.0) * edge.z;
}
)";
