// Colour and picture as they are; only the fog takes some.
VARYING vec3 world;
VARYING vec4 shade;
VARYING vec2 uv;

#ifdef VERTEX
void main() { PlaceUnlit(world, shade, uv); }
#else
void main() {
    vec4 seen = Texel(uv) * shade;
    outColour = vec4(Fogged(seen.rgb, world), seen.a);
}
#endif
