// Arrowheads that point up a bar of the canvas. The bar's mesh effect tells how far across it a pixel lies.
VARYING vec4 shade;
VARYING vec2 uv;
VARYING float across;

#ifdef VERTEX
void main() {
    shade = inColour * colour;
    uv = inUv;
    across = inUv1.x;
    gl_Position = projection * vec4(inPosition, 1.0);
}
#else
void main() {
    // As long as the bar is wide, and a whole number of them.
    float count = max(1.0, round(abs(dFdx(across) / dFdy(uv.y))));
    float at = fract(uv.y * count + abs(across - 0.5));
    float soft = 1.5 * count * abs(dFdy(uv.y));
    float head = smoothstep(0.0, soft, at) * (1.0 - smoothstep(0.45, 0.45 + soft, at));
    outColour = Texel(uv) * shade;
    outColour.rgb = mix(outColour.rgb, vec3(1.0), 0.45 * head);
}
#endif
