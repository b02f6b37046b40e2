// What all shaders begin with. A shader is one file for both stages:
//
//     VARYING vec4 shade;                  // from the corners to the pixels
//     #ifdef VERTEX
//     void main() { ... gl_Position = Place(WorldPosition()); }
//     #else
//     void main() { outColour = ...; }
//     #endif
//
// Any further uniform is filled by its name: from the material, else from the global values, else with 0.

#ifdef VERTEX
#define VARYING out
layout(location = 0) in vec3 inPosition;
layout(location = 1) in vec3 inNormal;
layout(location = 2) in vec4 inColour;
layout(location = 3) in vec2 inUv;
layout(location = 4) in vec2 inUv1;
layout(location = 5) in vec4 inRow0; // of the matrix from the mesh to the world
layout(location = 6) in vec4 inRow1;
layout(location = 7) in vec4 inRow2;
layout(location = 8) in vec4 inTint; // of this copy of the mesh
#else
#define VARYING in
layout(location = 0) out vec4 outColour;
uniform sampler2D picture;            // of the material or the canvas; white when there is none
uniform sampler2DShadow shadowMap;
uniform bool additive; // the material only ever makes things brighter
#endif

uniform mat4 view, projection, inverse, shadow;
uniform vec3 cameraPosition, sunDirection; // the way that its light goes
uniform vec4 colour;                       // of the material
uniform vec4 sunColour, ambientLight, fogColour, clearColour;
uniform float time, detail, shadowStrength;

uniform vec4 _FogParameters; // distance at which it begins, 1 / distance over which it closes
uniform bool TRACKBEND_ON;
uniform vec4 _Bend;          // to the side, up, 1 / tenth of the distance at which all of it is reached

// Light adds up in linear colours; those of content and screen are not. Squares come close enough.
vec3 Linear(vec3 shown) { return shown * shown; }
vec3 Shown(vec3 linear) { return sqrt(max(linear, 0.0)); }

#ifdef VERTEX
vec3 WorldPosition() {
    vec4 at = vec4(inPosition, 1.0);
    return vec3(dot(inRow0, at), dot(inRow1, at), dot(inRow2, at));
}
vec3 WorldNormal() {
    // By the matrix of cofactors: right for stretched meshes, too.
    vec3 x = inRow0.xyz, y = inRow1.xyz, z = inRow2.xyz;
    vec3 n = vec3(dot(cross(y, z), inNormal), dot(cross(z, x), inNormal), dot(cross(x, y), inNormal));
    return n * sign(dot(x, cross(y, z)));
}
// The track runs straight on and only looks curved.
vec3 Bent(vec3 world) {
    if (!TRACKBEND_ON) return world;
    float ahead = length(world.xz - cameraPosition.xz) * _Bend.z * 0.1;
    return world + vec3(_Bend.xy * ahead * ahead, 0.0);
}
vec4 Place(vec3 world) { return projection * view * vec4(Bent(world), 1.0); }
// The whole stage of shaders that take no light.
void PlaceUnlit(out vec3 world, out vec4 shade, out vec2 uv) {
    world = WorldPosition();
    shade = inColour * inTint * colour;
    uv = inUv;
    gl_Position = Place(world);
}
#else
vec4 Texel(vec2 uv) {
    vec4 texel = texture(picture, uv); // with its alpha multiplied in
    return vec4(texel.rgb / max(texel.a, 0.004), texel.a);
}
vec3 Fogged(vec3 shown, vec3 world) {
    float far = distance(world.xz, cameraPosition.xz);
    vec2 fog = _FogParameters.y > 0.0 ? _FogParameters.xy : vec2(50.0, 1.0 / 160.0);
    float thick = clamp((far - fog.x) * fog.y, 0.0, 1.0);
    thick = thick * thick * (3.0 - 2.0 * thick);
    return additive ? shown * (1.0 - thick) : mix(shown, fogColour.rgb, thick);
}
// 1 where the sun reaches. FINE is not set on machines that draw without a graphics card.
float Sunlit(vec3 world, vec3 normal) {
#ifdef FINE
    if (shadowStrength <= 0.0) return 1.0;
    // Asked a little above the surface, or it would shade itself.
    vec3 at = (shadow * vec4(world + normal * 0.06, 1.0)).xyz;
    vec2 edge = smoothstep(0.8, 1.0, abs(at.xy));
    at = at * 0.5 + 0.5;
    float light = 0.0;
    for (int x = -1; x <= 1; ++x)
        for (int y = -1; y <= 1; ++y) light += texture(shadowMap, at + vec3(x, y, 0.0) * (1.2 / 2048.0));
    return mix(light / 9.0, 1.0, max(edge.x, edge.y));
#else
    return 1.0;
#endif
}
#endif
