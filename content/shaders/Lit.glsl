// The ordinary look of things: soft light from the sky, a warm sun, a thin bright rim, fog.
// Vertex colours with alpha below 1 glow by themselves.
VARYING vec3 world, normal;
VARYING vec4 shade;
VARYING vec2 uv;
VARYING float opacity; // for materials that let light through

#ifdef VERTEX
void main() {
    world = WorldPosition();
    normal = WorldNormal();
    shade = inColour * vec4(inTint.rgb, 1.0) * vec4(colour.rgb, 1.0);
    uv = inUv;
    opacity = inTint.a * colour.a;
    gl_Position = Place(world);
}
#else
void main() {
    vec4 texel = Texel(uv);
    vec3 base = Linear(texel.rgb * shade.rgb);
    vec3 n = normalize(normal), toCamera = normalize(cameraPosition - world);

    vec3 sky = Linear(ambientLight.rgb);
    vec3 light = sky * mix(vec3(0.42, 0.4, 0.44), vec3(1.0), n.y * 0.5 + 0.5);
    float facing = dot(n, -sunDirection);
    float sun = smoothstep(-0.05, 1.0, facing);
    if (sun > 0.0) sun *= Sunlit(world, n);
    light += Linear(sunColour.rgb) * sun * 0.85;
    vec3 lit = base * light;
    if (detail >= 300.0) {
        float rim = pow(1.0 - max(dot(n, toCamera), 0.0), 4.0);
        lit += sky * rim * 0.18 * (0.3 + base);
    }
    lit = mix(base * 1.15, lit, shade.a);
    outColour = vec4(Fogged(Shown(lit), world), texel.a * opacity);
}
#endif
