// The ordinary look of the canvas.
VARYING vec4 shade;
VARYING vec2 uv;

#ifdef VERTEX
void main() {
    shade = inColour * colour;
    uv = inUv;
    gl_Position = projection * vec4(inPosition, 1.0);
}
#else
void main() { outColour = Texel(uv) * shade; }
#endif
