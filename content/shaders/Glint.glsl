// A star with four thin points and a white heart, for sparks that have to be seen before any ground.
VARYING vec3 world;
VARYING vec4 shade;
VARYING vec2 uv;

#ifdef VERTEX
void main() { PlaceUnlit(world, shade, uv); }
#else
void main() {
    vec2 side = sqrt(abs(uv * 2.0 - 1.0));
    float inside = max(1.0 - side.x - side.y, 0.0);
    vec3 bright = mix(shade.rgb, vec3(1.0), smoothstep(0.3, 0.7, inside));
    outColour = vec4(Fogged(bright, world), shade.a * min(inside * 6.0, 1.0));
}
#endif
