// Where a blow lands: a thin ring that spreads, or with `filled` 1 a flash. Both are seen before the ground that they
// reach into.
VARYING vec3 world;
VARYING vec4 shade;
VARYING vec2 uv;

#ifdef VERTEX
void main() {
    PlaceUnlit(world, shade, uv);
    vec4 nearer = Place(world + normalize(cameraPosition - world) * 3.0);
    gl_Position.z = nearer.z / nearer.w * gl_Position.w;
}
#else
uniform float filled;
void main() {
    float away = length(uv * 2.0 - 1.0);
    float inside = max(1.0 - mix(abs(away - 0.84) / 0.16, away, filled), 0.0);
    outColour = vec4(Fogged(shade.rgb, world), shade.a * inside * inside * (3.0 - 2.0 * inside));
}
#endif
