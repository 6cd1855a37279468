// Round bodies that look drawn by hand.
//
// Seen from the eye, the normal of a round body leans outwards as far as the place lies from the body's core:
// not at all in the middle, wholly at the edge. That lean is linear across a triangle, so a few flat
// triangles give an exact distance to the edge, and outline, shade and highlight are smooth without
// multisampling.
//
// The rim is the same mesh once more, pressed flat and widened. It bears the outer half of the outline and
// the shadows, and the depth test puts these on whatever lies lower.

#include "engine/graphics/shaders.h"

static const std::string Vertex = R"(
layout(location = 0) in vec3 position;
layout(location = 1) in vec3 normal;
layout(location = 2) in vec2 uv;
layout(location = 3) in vec4 way;  // of a tube, from 0 to 1 in each direction; all 1 for none
layout(location = 4) in float radius;
uniform mat4 place, view;
uniform vec3 eyeRight, eyeUp;
uniform float pixelAtOne;  // the width of a pixel where w is 1
uniform vec4 _BaseColor, _Alpha, _AlphaMultiplier, _FadeoutEnabled, _FadeoutDistance;
out vec4 form;  // the lean, the radius, and how many pixels make a unit
out float alpha;

vec3 at, outward;

void measure() {
    at = (place * vec4(position, 1.0)).xyz;
    outward = normalize(mat3(place) * normal);
    form = vec4(dot(outward, eyeRight), dot(outward, eyeUp), radius * length(place[0].xyz), 0.0);
    // Where a tube runs towards the eye, all its normals lean along it, which says nothing of its edges.
    vec3 along = way.x + way.y + way.z < 2.9 ? normalize(mat3(place) * (way.xyz * 2.0 - 1.0)) : vec3(0.0);
    vec2 seen = vec2(dot(along, eyeRight), dot(along, eyeUp));
    form.xy -= seen * dot(form.xy, seen) / max(dot(seen, seen), 0.08);
    form.w = 1.0 / (pixelAtOne * (view * vec4(at, 1.0)).w);
    float faded = smoothstep(0.8, 1.0, length(at) / max(_FadeoutDistance.r, 0.001));
    alpha = _Alpha.r * _AlphaMultiplier.r * (1.0 - _FadeoutEnabled.r * faded);
}
)";

static const std::string Fragment = R"(
in vec4 form;
in float alpha;
uniform vec4 _BaseColor, _InkColor;
out vec4 result;

const vec2 Light = vec2(-0.6, 0.8);

vec3 ink() {
    vec3 own = _BaseColor.rgb;
    return mix(own * (0.1 + 0.42 * own) + vec3(0.0, 0.0, 0.04), _InkColor.rgb, _InkColor.a);
}

// How much of a pixel the outline covers, so many units from the edge. It is never thinner than a pixel.
float inkAt(float gap) { return clamp(max(0.08 * form.w, 0.55) + 0.5 - gap * form.w, 0.0, 1.0); }
)";

static const std::string Reach = "const float Reach = 0.85;  // of the shadows, beyond the body\n";

const std::string InkedVertexShader = Vertex + R"(
uniform vec4 _Decal, _PatternScale;
uniform float leanAtEdge;  // below 1 where a flat side, not a corner, may be the edge
out vec2 spot;

void main() {
    measure();
    form.xy /= leanAtEdge;
    spot = _Decal.r > 0.0 ? uv : vec2(uv.y * 0.25 * _PatternScale.r, 0.5 + 0.5 * sin(uv.x * 6.2831853));
    gl_Position = view * vec4(at, 1.0);
}
)";

const std::string InkedFragmentShader = Fragment + R"(
in vec2 spot;
uniform vec4 _ExtraColor, _Decal, _Gloss, _ColorOverlay, _OverlayAmount;
uniform sampler2D picture;

void main() {
    float lean = length(form.xy), lit = dot(form.xy, Light);
    vec4 texel = texture(picture, spot, -0.25);
    vec4 pattern = texel * (1.0 - _Decal.r), decal = texel * _Decal.r;

    vec3 color = _BaseColor.rgb * (1.0 - pattern.a) + pattern.rgb * _ExtraColor.rgb;
    float shade = clamp(lean * lean * 0.8 - lit * 0.5, 0.0, 1.0);
    color = mix(color, color * (vec3(0.4, 0.4, 0.46) + 0.44 * color), shade);
    float glow = clamp(0.45 + lit * 0.8 - lean * lean, 0.0, 1.0) * 0.24;
    float streak = clamp((0.07 - abs(lean - 0.56)) * form.z * form.w + 0.5, 0.0, 1.0) * clamp(lit * 2.6 - 0.3, 0.0, 1.0);
    color = mix(color, vec3(1.0), glow + streak * 0.4 * _Gloss.r * (1.0 - 0.5 * _Decal.r));
    color = mix(color, _ColorOverlay.rgb, _OverlayAmount.r);

    float red = max(decal.r - decal.g, 0.0);
    color = color * (1.0 - decal.a) + decal.rgb + red * (ink() - vec3(1.0, 0.0, 0.0));
    float line = inkAt((1.0 - lean) * form.z);
    float cover = max(_BaseColor.a, max(line, texel.a));
    result = vec4(mix(color, ink(), line), 1.0) * cover * alpha;
}
)";

const std::string RimVertexShader = Vertex + Reach + R"(
uniform vec3 eye;
uniform float setBack;  // keeps the rim behind its own body where that slopes away from the eye

void main() {
    measure();
    vec3 sideways = eyeRight * form.x + eyeUp * form.y;
    vec3 pressed = at - outward * form.z + sideways * (form.z + Reach);
    gl_Position = view * vec4(pressed + normalize(pressed - eye) * setBack, 1.0);
}
)";

const std::string RimFragmentShader = Fragment + Reach + R"(
uniform vec4 _Shadow, _Halo;
uniform float isContact;  // the dark shadow on another body, rather than outline and faint shadow

void main() {
    float lean = max(length(form.xy), 0.001), gap = lean * (form.z + Reach) - form.z;
    float away = 0.5 - 0.5 * dot(form.xy, Light) / lean;
    float faint = 0.26 * (1.0 - smoothstep(-0.1, Reach * (0.3 + 0.65 * away), gap - 0.25 * away * (1.0 - gap)));
    float dark = 0.72 * (1.0 - smoothstep(0.1, Reach, gap));
    float line = inkAt(gap);
    vec4 shadow = vec4(0.05, 0.03, 0.16, 1.0) * mix(faint, dark, isContact) * _Shadow.r * (1.0 - line);
    // The halo adds more light than it covers, or the blue of the board would turn it olive.
    float halo = (1.0 - smoothstep(0.35, Reach, gap)) * (1.0 - line) * (1.0 - isContact);
    shadow = mix(shadow, vec4(1.0, 0.86, 0.3, 0.8) * halo, _Halo.r);
    result = (shadow + vec4(ink(), 1.0) * line * (1.0 - isContact)) * alpha;
}
)";
