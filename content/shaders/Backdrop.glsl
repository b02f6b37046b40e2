// Far scenery and the dome of the sky: no light, no bend. Corners with alpha below 1 sink into the fog's colour.
VARYING vec4 shade;

#ifdef VERTEX
void main() {
    shade = inColour * inTint * colour;
    gl_Position = projection * view * vec4(WorldPosition(), 1.0);
}
#else
void main() { outColour = vec4(additive ? shade.rgb * shade.a : mix(fogColour.rgb, shade.rgb, shade.a), 1.0); }
#endif
