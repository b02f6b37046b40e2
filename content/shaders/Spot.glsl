// A soft round spot that fades from the middle: shadows on the ground, puffs of smoke, glows.
VARYING vec3 world;
VARYING vec4 shade;
VARYING vec2 uv;

#ifdef VERTEX
void main() { PlaceUnlit(world, shade, uv); }
#else
void main() {
    float inside = max(1.0 - length(uv * 2.0 - 1.0), 0.0);
    outColour = vec4(Fogged(shade.rgb, world), shade.a * inside * inside * (3.0 - 2.0 * inside));
}
#endif
