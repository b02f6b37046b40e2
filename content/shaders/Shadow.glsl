// Depth only, as the sun sees it.
#ifdef VERTEX
void main() { gl_Position = projection * view * vec4(WorldPosition(), 1.0); }
#else
void main() {}
#endif
