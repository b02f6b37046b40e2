// Fog colour at the horizon, deeper high up (times the material's colour), and a glow around the sun.
VARYING vec3 direction;

#ifdef VERTEX
void main() {
    vec4 far = inverse * vec4(inPosition.xy, 1.0, 1.0);
    direction = far.xyz / far.w - cameraPosition;
    gl_Position = vec4(inPosition.xy, 1.0, 1.0);
}
#else
void main() {
    vec3 way = normalize(direction);
    vec3 high = pow(fogColour.rgb, vec3(2.6)) * colour.rgb;
    float up = 1.0 - exp(-max(way.y, 0.0) * 4.0);
    vec3 seen = mix(fogColour.rgb, high, up);
    float toSun = max(dot(way, -sunDirection), 0.0);
    seen += sunColour.rgb * (pow(toSun, 8.0) * 0.12 + pow(toSun, 200.0) * 0.4);
    outColour = vec4(seen, 1.0);
}
#endif
