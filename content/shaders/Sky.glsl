// Fog colour at the horizon, the material's colour high up, and a glow around the sun.
VARYING vec3 direction;

#ifdef VERTEX
void main() {
    vec4 far = inverse * vec4(inPosition.xy, 1.0, 1.0);
    direction = far.xyz / far.w - cameraPosition;
    gl_Position = vec4(inPosition.xy, 0.0, 1.0);
}
#else
void main() {
    vec3 way = normalize(direction);
    vec3 high = colour.rgb * Shown(Linear(ambientLight.rgb) * 1.6);
    float up = 1.0 - exp(-max(way.y, 0.0) * 3.2);
    vec3 seen = mix(fogColour.rgb, min(high, vec3(1.0)), up);
    float toSun = max(dot(way, -sunDirection), 0.0);
    seen += sunColour.rgb * (pow(toSun, 8.0) * 0.12 + pow(toSun, 200.0) * 0.4);
    outColour = vec4(seen, 1.0);
}
#endif
