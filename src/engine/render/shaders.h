/*
 * Holds the GLSL sources for drawing a frame, in pairs of a vertex and a fragment shader, with
 * CoverVertex serving both BlurFragment and CopyFragment. Values pass from one stage to the next
 * by name, so both strings of a pair have to change together. None has a #version line, which GLSL
 * wants first, so it must be put in front for compiling, with the SOFT macro after it where that
 * is wanted. Lamps and masks sit in arrays of fixed length: uLampCount must not exceed 12, nor
 * uMaskCount 4.
 */
#pragma once

namespace Engine::Shaders {

// Draws many instances of a mesh at once. Each has its own matrix (three rows), tint, glow, texture scale and shade.
inline constexpr const char* MeshVertex = R"(
layout(location = 0) in vec3 aPosition;
layout(location = 1) in vec3 aNormal;
layout(location = 2) in vec2 aUv;
layout(location = 3) in vec4 aColor;
layout(location = 4) in vec4 aRowX;
layout(location = 5) in vec4 aRowY;
layout(location = 6) in vec4 aRowZ;
layout(location = 7) in vec4 aTint;
layout(location = 8) in vec4 aGlow;
layout(location = 9) in vec4 aUvScale;
layout(location = 10) in vec4 aShade;
uniform mat4 uViewProjection;
uniform mat4 uShadowMatrix;
out vec3 vWorld;
out vec3 vNormal;
out vec3 vShadow;
out vec2 vUv;
out vec4 vColor;
flat out vec4 vGlow;
flat out vec4 vShade;
void main() {
  vec4 local = vec4(aPosition, 1.0);
  vWorld = vec3(dot(aRowX, local), dot(aRowY, local), dot(aRowZ, local));
  // Normals take the cross products of the matrix's rows, so that stretched meshes are lit correctly.
  vec3 x = aRowX.xyz, y = aRowY.xyz, z = aRowZ.xyz;
  vNormal = normalize(vec3(dot(cross(y, z), aNormal), dot(cross(z, x), aNormal), dot(cross(x, y), aNormal)) *
                      sign(dot(x, cross(y, z)) + 1e-30));
  vUv = aUv * aUvScale.xy + aUvScale.zw;
  vColor = aColor * aTint;
  vGlow = aGlow;
  vShade = aShade;
  vShadow = (uShadowMatrix * vec4(vWorld + vNormal * 0.07, 1.0)).xyz;
  gl_Position = uViewProjection * vec4(vWorld, 1.0);
}
)";

// Soft light: the sun also reaches surfaces that face a little away from it, the sky lights from above, and the ground
// a little from below. SOFT gives shadows soft edges. It is a macro, since a loop whose length is only known at run
// time would make a frame take half as long again.
inline constexpr const char* MeshFragment = R"(
in vec3 vWorld;
in vec3 vNormal;
in vec3 vShadow;
in vec2 vUv;
in vec4 vColor;
flat in vec4 vGlow;
flat in vec4 vShade;  // alpha: how grey it is
uniform sampler2D uTexture;
uniform sampler2D uMask;
uniform sampler2DShadow uShadow;
uniform vec3 uEye;
uniform vec3 uToSun;
uniform vec4 uSunColor;  // alpha: how dark shadows are
uniform vec4 uAmbient;
uniform vec4 uSkyColor;
uniform vec4 uFogColor;
uniform vec2 uFog;  // its start, and 1 / (end - start)
uniform int uLampCount;
uniform vec4 uLamps[12];  // w: 1 / (range * range)
uniform vec4 uLampColors[12];
out vec4 fragment;
vec3 LampsAt(vec3 place, vec3 normal) {
  vec3 light = vec3(0.0);
  for (int i = 0; i < uLampCount; ++i) {
    vec3 toLamp = uLamps[i].xyz - place;
    float squared = dot(toLamp, toLamp);
    float near = max(1.0 - squared * uLamps[i].w, 0.0);
    light += uLampColors[i].rgb * (near * near * (0.5 + 0.5 * dot(normal, toLamp) * inversesqrt(squared + 0.01)));
  }
  return light * (1.4 / (1.0 + dot(light, vec3(0.34))));  // keeps many lamps from glaring
}
float ShadowAt(vec3 place) {
  vec2 fromMiddle = abs(place.xy * 2.0 - 1.0);
  float edge = clamp(8.0 - 8.0 * max(fromMiddle.x, fromMiddle.y), 0.0, 1.0);
  const vec3 Pixel = vec3(1.0 / 2048.0, 1.0 / 2048.0, 0.0);
#ifdef SOFT
  float light = 0.0;
  for (int x = -1; x <= 1; ++x)
    for (int y = -1; y <= 1; ++y)
      light += texture(uShadow, place + Pixel * vec3(float(x) * 2.0 + 0.35, float(y) * 2.0 - 0.35, 0.0));
  light /= 9.0;
#else
  float light = texture(uShadow, place);
#endif
  return (1.0 - light) * edge;
}
void main() {
  vec4 surface = texture(uTexture, vUv) * vec4(mix(vec3(1.0), vColor.rgb, texture(uMask, vUv).r), vColor.a);
  vec3 normal = normalize(vNormal);
  vec3 toEye = uEye - vWorld;
  float squared = dot(toEye, toEye), closeness = inversesqrt(squared), distance = squared * closeness;
  float facing = dot(normal, uToSun);
  float sun = facing * 0.5 + 0.5;
  sun *= 0.3 + 0.7 * sun;
  float shadow = ShadowAt(vShadow) * uSunColor.a * smoothstep(0.0, 0.3, facing);
  sun = mix(sun, min(sun, 0.22), shadow);
  // Surfaces that face the camera are never dark, wherever the sun stands.
  float seen = max(dot(normal, toEye) * closeness, 0.0), rim = 1.0 - seen;
  float shade = 1.0 - sun;
  sun += 0.7 * seen * seen * shade;
  float up = normal.y * 0.5 + 0.5;
  vec3 light = uAmbient.rgb * mix(vec3(1.28, 1.06, 0.86), vec3(1.20, 1.22, 1.26), up) + uSunColor.rgb * sun * 0.54;
  light += LampsAt(vWorld, normal) * (1.0 - 0.6 * min(light, 1.0));  // lamps add most where it is dark
  light *= 1.0 - 0.18 * shadow;  // shows shadows at night, too, when there is little sunlight to block
  vec3 lit = (surface.rgb + vShade.rgb * shade) * light;
  lit = max(mix(vec3(dot(lit, vec3(0.3, 0.59, 0.11))), lit, 1.0 + 0.2 * shade), 0.0);  // richer colours in the shade
  lit += uSkyColor.rgb * (rim * rim * rim * rim * 0.22 * up);
  vec3 color = mix(surface.rgb, lit, vGlow.a) + vGlow.rgb;
  color = mix(color, vec3(dot(color, vec3(0.3, 0.59, 0.11))), vShade.a);
  float fog = clamp((distance - uFog.x) * uFog.y, 0.0, 1.0);
  fragment = vec4(mix(color, uFogColor.rgb, fog * uFogColor.a), surface.a);
}
)";

// Places vertices just as MeshVertex does, so that shadows fit their meshes: with a row of (2, 0,
// 0, 5), x = 1 lands at 2 * 1 + 5 = 7. The locations are the same as there, too, so one vertex
// layout can serve both. This matrix leads to clip space, from -1 to 1, but uShadowMatrix in
// MeshVertex has to end in 0 to 1, since ShadowAt uses the result as texture coordinates. As w is
// dropped there, the projection must be a parallel one.
inline constexpr const char* ShadowVertex = R"(
layout(location = 0) in vec3 aPosition;
layout(location = 4) in vec4 aRowX;
layout(location = 5) in vec4 aRowY;
layout(location = 6) in vec4 aRowZ;
uniform mat4 uViewProjection;
void main() {
  vec4 local = vec4(aPosition, 1.0);
  gl_Position = uViewProjection * vec4(dot(aRowX, local), dot(aRowY, local), dot(aRowZ, local), 1.0);
}
)";

// Empty because depth is written without any help. No texture is looked at, so a transparent texel
// casts a shadow like a solid one. MeshFragment reads the depths through a sampler2DShadow, which
// needs the texture's compare mode and gives 1 for light: with SOFT, 3 blocked lookups of 9 leave
// 0.67. Shadows fade over the outer eighth of the map to hide its border: 0.9375 of the way out, 8
// - 8 * 0.9375 = 0.5 of them is left.
inline constexpr const char* ShadowFragment = "void main() {}";

// One triangle that covers the whole view, behind everything else.
inline constexpr const char* SkyVertex = R"(
uniform mat4 uToWorld;
out vec3 vDirection;
void main() {
  vec2 corner = vec2(gl_VertexID == 1 ? 3.0 : -1.0, gl_VertexID == 2 ? 3.0 : -1.0);
  vec4 far = uToWorld * vec4(corner, 1.0, 1.0);
  vec4 near = uToWorld * vec4(corner, -1.0, 1.0);
  vDirection = far.xyz / far.w - near.xyz / near.w;
  gl_Position = vec4(corner, 1.0, 1.0);
}
)";

// Mixes from horizon to zenith quickly: at a height of 0.5, the colour is already 1 - 0.5 * 0.5 *
// 0.5 = 0.875 of the way up. Below the horizon it stays the same. The fog colour tints the horizon
// by its alpha, as it does distant meshes, so that they blend in. A star's middle lies between
// 0.25 and 0.75 of its cell and its radius is 0.14, so it never crosses into the next cell, and
// looking at one cell is enough. The sun's glow is the eighth power of the cosine, which needs
// uToSun to have length 1.
inline constexpr const char* SkyFragment = R"(
in vec3 vDirection;
uniform vec3 uToSun;
uniform vec4 uSunColor;
uniform vec4 uSkyColor;
uniform vec4 uFogColor;
uniform float uNight;
out vec4 fragment;
// Divides space around the camera into cells, some of which have a star.
float StarAt(vec3 direction) {
  vec3 place = direction * 60.0, cell = floor(place);
  vec3 chance = fract(sin(vec3(dot(cell, vec3(12.98, 78.23, 37.72)), dot(cell, vec3(39.35, 11.13, 83.15)),
                               dot(cell, vec3(73.16, 52.24, 9.15)))) * 43758.5);
  float far = length(fract(place) - 0.25 - 0.5 * chance.yzx);
  return step(0.8, chance.x) * (1.0 - smoothstep(0.02, 0.14, far)) * (0.4 + 0.6 * chance.y);
}
void main() {
  vec3 direction = normalize(vDirection);
  float height = clamp(direction.y, 0.0, 1.0);
  vec3 horizon = mix(mix(uSkyColor.rgb, vec3(1.0), 0.62), uFogColor.rgb, uFogColor.a);
  vec3 zenith = uSkyColor.rgb * vec3(0.62, 0.78, 0.98);
  vec3 color = mix(horizon, zenith, 1.0 - pow(1.0 - height, 3.0));
  float glow = max(dot(direction, uToSun), 0.0);
  glow *= glow;
  glow *= glow;
  if (uNight > 0.0) color += StarAt(direction) * uNight * smoothstep(0.02, 0.35, direction.y);
  fragment = vec4(color + uSunColor.rgb * (glow * glow * 0.12), 1.0);
}
)";

// Needs no vertex buffer, only a draw call with three vertices: they land at (-1, -1), (3, -1) and
// (-1, 3), and within the view vUv runs from 0 to 1. BlurFragment's weights add up to 0.999, so
// brightness is kept. Its steps lie between texels, so that linear filtering reads two at once.
// With a threshold of 0.6, a brightness of 0.8 is scaled by 0.2 / (0.4 * 0.8) = 0.625, and 1 stays
// 1. A threshold of 0 gives a plain blur, but 1 would divide by zero.
inline constexpr const char* CoverVertex = R"(
out vec2 vUv;
void main() {
  vUv = vec2(gl_VertexID == 1 ? 2.0 : 0.0, gl_VertexID == 2 ? 2.0 : 0.0);
  gl_Position = vec4(vUv * 2.0 - 1.0, 0.0, 1.0);
}
)";

// Blurs along a line, and leaves out what is darker than the threshold.
inline constexpr const char* BlurFragment = R"(
in vec2 vUv;
uniform sampler2D uTexture;
uniform vec2 uStep;
uniform float uThreshold;
out vec4 fragment;
vec3 At(float steps) {
  vec3 color = texture(uTexture, vUv + uStep * steps).rgb;
  float bright = dot(color, vec3(0.3, 0.59, 0.11));
  return color * max(bright - uThreshold, 0.0) / ((1.0 - uThreshold) * max(bright, 0.01));
}
void main() {
  fragment = vec4(At(0.0) * 0.227 + (At(1.385) + At(-1.385)) * 0.316 + (At(3.231) + At(-3.231)) * 0.07, 1.0);
}
)";

// Meant for blending that adds the colour unscaled. The alpha of 0 then leaves the target's alpha
// alone and covers nothing: 0.4 at a strength of 0.5 turns 0.3 into 0.5. Blending that multiplies
// by the source's alpha would show nothing.
inline constexpr const char* CopyFragment = R"(
in vec2 vUv;
uniform sampler2D uTexture;
uniform float uStrength;
out vec4 fragment;
void main() { fragment = vec4(texture(uTexture, vUv).rgb * uStrength, 0.0); }
)";

// Draws letters, images and panels: a texture or a plain colour, cut to a rounded rect with a more or less soft edge.
inline constexpr const char* CanvasVertex = R"(
layout(location = 0) in vec2 aPosition;
layout(location = 1) in vec2 aUv;
layout(location = 2) in vec4 aRect;
layout(location = 3) in vec4 aEdge;
layout(location = 4) in vec4 aColor;
uniform vec2 uScreen;
out vec2 vUv;
out vec2 vFromCenter;
out vec4 vColor;
flat out vec2 vHalfSize;
flat out vec4 vEdge;
void main() {
  vUv = aUv;
  vFromCenter = aRect.xy;
  vHalfSize = aRect.zw;
  vEdge = aEdge;
  vColor = aColor;
  gl_Position = vec4(aPosition / uScreen * 2.0 - 1.0, 0.0, 1.0);
}
)";

// Distance is negative inside the rect and 0 on its edge. With a half size of (50, 20) and a
// radius of 8, the point (50, 0) gives 0, but the corner (50, 20) gives 11.3 - 8 = 3.3 and is cut
// off. The edge fades over 1 + 2 * softness pixels, half of them outside, so the drawn shape must
// reach that far. An outline keeps only a ring inside the edge. Masks are in pixels of the target,
// counted from the bottom left. The result isn't multiplied by alpha, so blending has to do it.
inline constexpr const char* CanvasFragment = R"(
in vec2 vUv;
in vec2 vFromCenter;
in vec4 vColor;
flat in vec2 vHalfSize;
flat in vec4 vEdge;  // radius, softness, width of the outline, content: 0 is plain, 1 letters, 2 the picture
uniform sampler2D uLetters;
uniform sampler2D uPicture;
uniform bool uIsPremultiplied;
uniform int uMaskCount;
uniform vec4 uMasks[4];  // middle, half size
uniform float uMaskRadii[4];
out vec4 fragment;
float Distance(vec2 fromCenter, vec2 halfSize, float radius) {
  vec2 corner = abs(fromCenter) - halfSize + radius;
  return min(max(corner.x, corner.y), 0.0) + length(max(corner, 0.0)) - radius;
}
void main() {
  float outside = Distance(vFromCenter, vHalfSize, vEdge.x);
  float cover = clamp(0.5 - outside / (1.0 + 2.0 * vEdge.y), 0.0, 1.0);
  if (vEdge.y > 0.0) cover *= cover * (3.0 - 2.0 * cover);
  if (vEdge.z > 0.0) cover *= clamp(0.5 + outside + vEdge.z, 0.0, 1.0);
  for (int i = 0; i < uMaskCount; ++i)
    cover *= clamp(0.5 - Distance(gl_FragCoord.xy - uMasks[i].xy, uMasks[i].zw, uMaskRadii[i]), 0.0, 1.0);
  vec4 texel = vec4(1.0);
  vec2 right = dFdx(vUv), up = dFdy(vUv);  // for textureGrad, since they are undefined within branches
  if (vEdge.w > 1.0) {
    texel = textureGrad(uPicture, vUv, right, up);
    if (uIsPremultiplied) texel.rgb /= max(texel.a, 0.004);
  } else if (vEdge.w > 0.0) {
    texel = textureLod(uLetters, vUv, 0.0);
  }
  fragment = texel * vColor;
  fragment.a *= cover;
}
)";

}  // namespace Engine::Shaders
