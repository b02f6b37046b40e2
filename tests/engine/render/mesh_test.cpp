// Shapes have to be closed bodies that show their outsides, whatever is done to them; mesh files say what is wrong.
#include "engine/content/resources.h"
#include "engine/render/mesh_file.h"
#include "tests/engine/game_loop.h"

namespace engine {
namespace {

// What a closed body holds; negative when it is inside out.
float VolumeOf(const Mesh& mesh)
{
    // Summed in double, since large positive and negative parts cancel out.
    double volume = 0;
    for (size_t i = 0; i < mesh.triangles.size(); i += 3) {
        Vector3 a = mesh.positions[mesh.triangles[i]], b = mesh.positions[mesh.triangles[i + 1]];
        // The signed volume of the tetrahedron between the triangle and the origin. Faces turned
        // towards the origin count negative, so for a closed body the sum doesn't depend on where
        // it stands.
        volume += Dot(a, Cross(b, mesh.positions[mesh.triangles[i + 2]])) / 6;
    }
    return float(volume);
}
// Corners whose normal points away from the side that the triangle shows.
int WrongNormals(const Mesh& mesh)
{
    int wrong = 0;
    for (size_t i = 0; i < mesh.triangles.size(); ++i) {
        // Goes back to the first corner of the triangle: i = 7 gives 6, so t holds corners 6, 7
        // and 8.
        auto* t = &mesh.triangles[i / 3 * 3];
        Vector3 a = mesh.positions[t[0]], face = Cross(mesh.positions[t[1]] - a, mesh.positions[t[2]] - a);
        // Zero counts as wrong too, which also catches triangles without area and normals that lie
        // in the plane.
        wrong += Dot(face, mesh.normals[mesh.triangles[i]]) <= 0;
    }
    return wrong;
}

TEST(MeshTest, ShapesAreClosedAndShowTheirOutside)
{
    GameLoop loop;
    struct Case {
        MeshShape shape;
        // For the plain form. A sphere of diameter 1 holds pi / 6, about 0.52.
        float volume;
    };
    for (auto [shape, volume] : {Case{MeshShape::Cube, 1},
                                 {MeshShape::RoundedBox, 0.98f},
                                 {MeshShape::Sphere, 0.52f},
                                 {MeshShape::Capsule, 1.3f},
                                 {MeshShape::Cylinder, 0.78f},
                                 {MeshShape::Cone, 0.26f},
                                 {MeshShape::Torus, 0.078f},
                                 {MeshShape::Wedge, 0.5f}}) {
        SCOPED_TRACE(NameOf(shape));
        auto mesh = Resources::Load<Mesh>(NameOf(shape));
        ASSERT_TRUE(mesh);
        // Round shapes are made of flat faces and hold a little less than the true body, hence the
        // 6 percent.
        EXPECT_NEAR(VolumeOf(*mesh), volume, volume * 0.06f);
        EXPECT_EQ(WrongNormals(*mesh), 0);
        // Mirrored and stretched it is still the right way out.
        Mesh turned;
        // The scales multiply to -1, so the volume stays the same. A negative factor turns every
        // triangle inside out unless Add reverses its corners, and the uneven stretch would tilt
        // normals that are merely scaled along.
        turned.Add(*mesh, Matrix4::TRS({1, 2, 3}, Quaternion::Euler(20, 30, 40), {-2, 1, 0.5f}));
        EXPECT_NEAR(VolumeOf(turned), volume, volume * 0.06f);
        EXPECT_EQ(WrongNormals(turned), 0);
    }
    // An outline with inward corners, which a simple fan of triangles from one corner could fill
    // wrongly. The head has an area of 0.25 and the shaft 0.4 x 0.5 = 0.2; at a depth of 1 that
    // makes 0.45.
    std::vector<Vector2> arrow = {{0, 0.5f},     {-0.5f, 0}, {-0.2f, 0}, {-0.2f, -0.5f},
                                  {0.2f, -0.5f}, {0.2f, 0},  {0.5f, 0}};
    auto body = MakeShape(MeshShape::Outline, {.outline = arrow});
    EXPECT_NEAR(VolumeOf(*body), 0.45f, 0.001f);
    EXPECT_EQ(WrongNormals(*body), 0);
}

TEST(MeshTest, FilesPutMeshesTogetherAndTellWhatIsWrong)
{
    GameLoop loop;
    loop.content.Write("resources/pair.mesh.json",
                       R"({"parts": [{"shape": "Cube", "scale": [1, 2, 1], "position": [2, 0, 0], "mirror": true,
                           "copies": 2, "step": [0, 4, 0], "colour": "#ff0000", "glow": 1},
                          {"positions": [[0,0,0], [0,1,0], [1,0,0]], "triangles": [0, 1, 2], "colours": ["#00ff00"]}]})");
    auto mesh = Resources::Load<Mesh>("pair");
    ASSERT_TRUE(mesh);
    // A cube stretched to 2, two copies, both mirrored: 2 x 2 x 2 = 8. The loose triangle lies in
    // a plane through the origin and adds nothing.
    EXPECT_NEAR(VolumeOf(*mesh), 8, 0.01f);
    EXPECT_EQ(mesh->bounds.min, Vector3(-2.5f, -1, -0.5f));
    // The cubes stand at x = 2 and, mirrored, at -2; the second copy is 4 higher and reaches from
    // 3 to 5.
    EXPECT_EQ(mesh->bounds.max, Vector3(2.5f, 5, 0.5f));
    // Glow is kept in the alpha: full glow gives 0, and the last part, without glow, has the
    // default.
    EXPECT_EQ(mesh->colours.front(), Colour32(255, 0, 0, 0));
    EXPECT_EQ(mesh->colours.back(), Colour32(0, 255, 0));

    loop.content.Write("resources/wrong.mesh.json",
                       R"({"parts": [{"shape": "Cub"}, {"triangles": [0, 1, 2]}, {}, {"size": 1}]})");
    // One load has to report all four parts: a bad one doesn't hide those after it.
    Resources::Load<Mesh>("wrong");
    loop.ExpectError("/parts/0/shape");
    loop.ExpectError("/parts/1: there is no position 0");
    loop.ExpectError("/parts/2: a part needs a shape");
    loop.ExpectError("/parts/3");
    loop.errors.clear();
}

} // namespace
} // namespace engine
