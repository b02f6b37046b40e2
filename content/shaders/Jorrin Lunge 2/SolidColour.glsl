// The material's colour, whatever mesh, light and fog are like: shows the outline of a thing.
#ifdef VERTEX
void main() { gl_Position = Place(WorldPosition()); }
#else
void main() { outColour = colour; }
#endif
