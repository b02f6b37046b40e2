// Files that describe meshes: .mesh.json under content/resources. A mesh is put together from parts; each part is a
// shape, another mesh, or triangles given one by one.
//
//     { "parts": [
//         { "shape": "Cylinder", "scale": [0.3, 1.2, 0.3], "position": [0, 0.6, 0], "colour": "#8a5a3c" },
//         { "shape": "Cone", "position": [0, 1.6, 0], "scale": [1.4, 1, 1.4], "colour": "#4fb05a",
//           "bottomColour": "#2f7d48", "copies": 3, "step": [0, 0.6, 0], "shrink": 0.8 } ] }
#pragma once
#include "engine/render/shapes.h"

namespace engine {

struct MeshPart {
    std::optional<MeshShape> shape;
    Asset<Mesh> mesh; // in place of a shape
    // In place of both. Corners run clockwise as seen from the front.
    std::vector<Vector3> positions;
    std::vector<int> triangles;
    std::vector<Colour> colours; // one for each triangle; fewer: the last one goes on

    // Options of the shape, see shapes.h.
    float radius = 0.1f;
    int sides = 0;
    std::vector<Vector2> outline;
    float smooth = 50; // degrees: faces that meet at less look like one; 0: flat

    Vector3 position, rotation, scale{1, 1, 1}; // rotation in degrees
    float taper = 1;                            // width and depth at the top, as a share of those at the bottom
    Colour colour;
    std::optional<Colour> bottomColour; // the colour runs there from `colour` at the top of the part
    float glow = 0;                     // 0 to 1: how little it cares for light and shadow

    int copies = 1; // each one moved, turned and scaled from the one before
    Vector3 step, turn;
    float shrink = 1;
    bool mirror = false; // and all of it once more on the other side of x = 0
};
RECORD(MeshPart, shape, mesh, positions, triangles, colours, radius, sides, outline, smooth, position, rotation, scale,
       taper, colour, bottomColour, glow, copies, step, turn, shrink, mirror)

// Adds the part to the mesh. False, and what is wrong with it, when it describes nothing.
bool AddPart(Mesh& mesh, const MeshPart& part, std::string& problem);

} // namespace engine
