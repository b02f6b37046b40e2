// Real pictures, drawn off screen: what stands where, in which colour. Needs OpenGL; software will do.
#include "engine/render/camera.h"
#include "engine/render/image_file.h"
#include "engine/render/jointed_renderer.h"
#include "engine/render/particles.h"
#include "engine/render/quality.h"
#include "engine/render/render_settings.h"
#include "engine/ui/canvas.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "engine/window/off_screen.h"
#include "tests/engine/game_loop.h"
#include <random>

namespace engine {
namespace {

class PictureTest : public testing::Test {
protected:
    void SetUp() override
    {
        try {
            m_screen.emplace();
        } catch (const WindowError& problem) {
            GTEST_SKIP() << problem.what();
        }
        EngineOptions options;
        options.device.screenWidth = 90;
        options.device.screenHeight = 160;
        m_loop.emplace(std::move(options));
        std::filesystem::create_directory_symlink(std::filesystem::absolute("content/shaders"),
                                                  m_loop->content.Path() / "shaders");
    }
    MeshRenderer& AddMesh(MeshShape shape, Vector3 position, Colour colour,
                          Material::Blend blend = Material::Blend::Opaque)
    {
        auto& object = SceneObject::Create("Mesh");
        object.SetPosition(position);
        auto& renderer = object.Add<MeshRenderer>();
        renderer.mesh = BuiltIn(shape);
        renderer.material = Material::Make("Unlit", colour, blend);
        return renderer;
    }
    // The pixel at shares of the width and height, y upwards.
    Colour32 At(float x, float y)
    {
        int width, height;
        auto pixels = m_screen->Read(width, height);
        auto* p = &pixels[(size_t(float(height) * (1 - y)) * size_t(width) + size_t(float(width) * x)) * 4];
        return {p[0], p[1], p[2], p[3]};
    }
    Bytes Frame()
    {
        m_loop->Frames(1);
        int width, height;
        return m_screen->Read(width, height);
    }
    // After each change the picture is as one that is drawn anew.
    void Try(const std::function<void(std::minstd_rand&)>& change)
    {
        std::minstd_rand chance;
        for (int i = 0; i < 400; ++i) {
            change(chance);
            auto seen = Frame();
            if (i % 4) continue;          // several changes after one that was drawn in full
            Drawing::AddLine({}, {}, {}); // with lines all is; this one has no length
            ASSERT_EQ(seen, Frame()) << i;
        }
        Frame();
        PaintOver();
        ExpectNear(At(0.01f, 0.01f), {0, 255, 0});
    }
    // Paints the finished picture green before the next frame: it stays so until something changes.
    void PaintOver()
    {
        At(0.5f, 0.5f); // binds it
        GLint finished;
        glGetIntegerv(GL_READ_FRAMEBUFFER_BINDING, &finished);
        glBindFramebuffer(GL_DRAW_FRAMEBUFFER, GLuint(finished));
        glDisable(GL_SCISSOR_TEST);
        glClearColor(0, 1, 0, 1);
        glClear(GL_COLOR_BUFFER_BIT);
        m_loop->Frames(1);
    }
    static void ExpectNear(Colour32 a, Colour32 b)
    {
        EXPECT_LE(std::abs(a.r - b.r) + std::abs(a.g - b.g) + std::abs(a.b - b.b), 6)
            << int(a.r) << " " << int(a.g) << " " << int(a.b) << " in place of " << int(b.r) << " " << int(b.g) << " "
            << int(b.b);
    }

    std::optional<OffScreen> m_screen;
    std::optional<GameLoop> m_loop;
};

TEST_F(PictureTest, ThingsStandWhereTheCameraSeesThem)
{
    auto& camera = SceneObject::Create("Camera").Add<Camera>();
    camera.clear = Camera::Clear::Colour;
    camera.background = {0, 0, 1};
    camera.orthographic = true;
    camera.orthographicSize = 1; // half of the height
    AddMesh(MeshShape::Cube, {0, 0.5f, 5}, {1, 0, 0}).Owner().SetLocalScale({0.3f, 0.3f, 0.3f});
    AddMesh(MeshShape::Quad, {0, 0.5f, 8}, {0, 1, 0}).Owner().SetLocalScale({1, 0.6f, 1}); // behind it
    AddMesh(MeshShape::Quad, {0, -0.5f, 6}, {1, 1, 1, 0.5f}, Material::Blend::Transparent)
        .Owner()
        .SetLocalScale({0.5f, 0.5f, 1});
    AddMesh(MeshShape::Quad, {0, -0.5f, 7}, {1, 0, 0}).Owner().SetLocalScale({-0.5f, 0.5f, 1}); // mirrored
    AddMesh(MeshShape::Quad, {0, 0, -3}, {1, 1, 0});                                            // at the camera's back
    Quality::Select(Quality::Levels().front()); // without shadows, whose triangles would count
    m_loop->Frames(1);
    ExpectNear(At(0.5f, 0.75f), {255, 0, 0});
    ExpectNear(At(0.2f, 0.75f), {0, 255, 0});
    ExpectNear(At(0.5f, 0.25f), {255, 128, 128});
    ExpectNear(At(0.5f, 0.5f), {0, 0, 255});
    EXPECT_EQ(Drawing::Statistics().triangles, 12 + 2 + 2 + 2);

    camera.layers = 0;
    m_loop->Frames(1);
    ExpectNear(At(0.5f, 0.75f), {0, 0, 255});
}

TEST_F(PictureTest, AFigureOfManyPartsIsDrawnInOneGo)
{
    auto& camera = SceneObject::Create("Camera").Add<Camera>();
    camera.clear = Camera::Clear::Colour;
    camera.background = {0, 0, 1};
    camera.orthographic = true;
    camera.orthographicSize = 1;
    auto& figure = SceneObject::Create("Figure");
    figure.SetPosition({0, 0, 5});
    auto& renderer = figure.Add<JointedRenderer>();
    renderer.material = Material::Make("Unlit", {1, 0, 0});
    for (float y : {0.5f, -0.5f}) {
        auto& joint = SceneObject::Create("Joint", &figure);
        joint.SetLocalPosition({0, y, 0});
        joint.SetLocalScale({0.3f, 0.3f, 0.3f});
        renderer.parts.push_back({&joint, BuiltIn(MeshShape::Cube)});
    }
    m_loop->Frames(1);
    ExpectNear(At(0.5f, 0.75f), {255, 0, 0});
    ExpectNear(At(0.5f, 0.25f), {255, 0, 0});
    ExpectNear(At(0.5f, 0.5f), {0, 0, 255});
    int calls = Drawing::Statistics().calls;

    renderer.parts[0].joint->SetLocalPosition({});
    renderer.parts[1].joint->SetActive(false);
    m_loop->Frames(1);
    ExpectNear(At(0.5f, 0.5f), {255, 0, 0});
    ExpectNear(At(0.5f, 0.25f), {0, 0, 255});
    renderer.parts.pop_back();
    m_loop->Frames(1);
    EXPECT_EQ(Drawing::Statistics().calls, calls);
}

TEST_F(PictureTest, TheCanvasLiesOnTopAndIsClipped)
{
    SceneObject::Create("Camera").Add<Camera>();
    auto& canvas = SceneObject::Create("Canvas");
    canvas.Add<Canvas>();
    auto& part = SceneObject::Create("Image", &canvas);
    part.MakeRect().SetAnchors({0, 0}, {0.5f, 0.5f}); // the lower left quarter
    part.GetRect()->SetSize({0, 0});
    auto& image = part.Add<Image>();
    image.colour = {1, 0, 1};
    // Two pixels, the left one invisible: its colour must not shine through.
    image.picture = Picture::FromRgba(Bytes{0, 255, 0, 0, 255, 255, 255, 255}, 2, 1);
    image.picture->smooth = false;
    m_loop->Frames(1);
    ExpectNear(At(0.4f, 0.25f), {255, 0, 255});
    Colour32 sky = At(0.1f, 0.25f);
    EXPECT_GT(sky.b, 100);
    EXPECT_GT(sky.g, 80);
    EXPECT_NE(At(0.4f, 0.75f), Colour32(255, 0, 255));
}

TEST_F(PictureTest, APageIsDrawnAnewOnlyWhenItHasChanged)
{
    auto& camera = SceneObject::Create("Camera").Add<Camera>();
    camera.clear = Camera::Clear::Depth;
    camera.layers = 0;
    std::vector<Image*> images;
    std::vector<Text*> texts;
    for (int i = 0; i < 2; ++i) {
        auto& page = SceneObject::Create("Page");
        page.Add<Canvas>().camera = i ? &camera : nullptr;
        for (auto* name : {"Image", "Text"}) {
            auto& part = SceneObject::Create(name, &page);
            part.MakeRect().SetAnchors({0.1f, 0.1f}, {0.9f, 0.9f});
            part.GetRect()->SetSize({0, 0});
            if (name[0] == 'I') {
                images.push_back(&part.Add<Image>());
                images.back()->picture = Picture::FromRgba(Bytes(4, 200), 1, 1);
            } else
                texts.push_back(&part.Add<Text>());
        }
    }
    Try([&](auto& chance) {
        auto& image = *images[chance() % 2];
        auto& text = *texts[chance() % 2];
        switch (chance() % 10) {
        case 0: image.colour.r = float(chance() % 5) / 4; break;
        case 1: image.Owner().Parent()->SetActive(chance() % 3); break;
        case 2: text.text = std::string(3, char('!' + chance() % 90)); break;
        case 3:
            image.picture->Data()[1] = uint8_t(chance());
            image.picture->MarkChanged();
            break;
        case 4: image.Owner().GetRect()->SetAnchoredPosition({float(chance() % 9), 0}); break;
        case 5: std::swap(images[0]->picture, images[1]->picture); break;
        case 6: Quality::Select(Quality::Levels()[chance() % 3]); break;
        case 7: Rendering().scale = chance() % 2 ? 1 : 0.5f; break;
        case 8: camera.SetEnabled(chance() % 3); break;
        }
    });
    images[0]->Owner().Parent()->SetActive(true);
    images[0]->colour = {0.3f, 0.3f, 0.3f};
    PaintOver();
    ExpectNear(At(0.01f, 0.01f), {0, 0, 0});
}

TEST_F(PictureTest, ASnowflakeBeforeTheLensHidesNothing)
{
    auto& camera = SceneObject::Create("Camera").Add<Camera>();
    camera.clear = Camera::Clear::Colour;
    camera.background = {0, 0, 0};
    for (float distance : {0.4f, 4.f}) {
        auto& flake = SceneObject::Create("Flake").Add<ParticleSystem>();
        flake.Owner().SetPosition({0, 0, distance});
        flake.burst = 1;
        flake.rate = 0;
        flake.speed = {};
        flake.Play();
        m_loop->Frames(1);
        auto middle = At(0.5f, 0.5f);
        EXPECT_EQ(middle.r > 128, distance > 1) << distance << ": " << int(middle.r);
        DestroyNow(flake.Owner());
    }
}

TEST_F(PictureTest, AWorldWhoseTimeStandsIsDrawnAnewOnlyWhenItHasChanged)
{
    auto& camera = SceneObject::Create("Camera").Add<Camera>();
    auto& sun = SceneObject::Create("Sun").Add<Sun>();
    auto& mesh = AddMesh(MeshShape::Cube, {0, 0, 5}, {1, 0, 0});
    mesh.material->shader = "Lit";
    mesh.material->picture = Picture::FromRgba(Bytes(4, 200), 1, 1);
    auto& figure = SceneObject::Create("Figure").Add<JointedRenderer>();
    auto& joint = SceneObject::Create("Joint", &figure.Owner());
    joint.SetPosition({0, 1.5f, 4}); // its shadow falls on the cube
    figure.parts.push_back({&joint, BuiltIn(MeshShape::Cube)});
    auto& sparks = SceneObject::Create("Sparks").Add<ParticleSystem>();
    sparks.burst = 5;
    sparks.Owner().SetPosition({0, -1, 4});
    sparks.Play();
    auto& page = SceneObject::Create("Page");
    page.Add<Canvas>();
    auto& image = SceneObject::Create("Image", &page).Add<Image>();
    image.Owner().MakeRect().SetSize({20, 20});
    m_loop->Frames(10);
    Time::SetScale(0);

    Try([&](auto& chance) {
        float any = float(chance() % 5) / 4;
        switch (chance() % 20) {
        case 0: camera.Owner().SetPosition({any, 0, 0}); break;
        case 1: camera.fieldOfView = 50 + any * 20; break;
        case 2: camera.layers = any > 0.3f ? ~0u : 0; break;
        case 3: sun.Owner().SetEulerAngles({60, any * 90, 0}); break;
        case 4: Rendering().ambientLight.g = any; break;
        case 5: Rendering().SetVector("_FogParameters", {any, 0.1f, 0, 0}); break;
        case 6: mesh.Owner().SetPosition({any, 0, 5}); break;
        case 7: mesh.SetEnabled(any > 0.3f); break;
        case 8: mesh.material->colour.r = any; break;
        case 9:
            mesh.material->picture->Data()[0] = uint8_t(any * 255);
            mesh.material->picture->MarkChanged();
            break;
        case 10: joint.SetLocalScale({any, 1, 1}); break;
        case 11: figure.parts[0].mesh = BuiltIn(any > 0.5f ? MeshShape::Cube : MeshShape::Cone); break;
        case 12: sparks.Owner().SetPosition({any, -1, 4}); break;
        case 13: Quality::Select(Quality::Levels()[chance() % 3]); break;
        default: image.colour.r = any;
        }
    });
    for (float red : {0.3f, 0.6f}) {
        image.colour.r = red;
        Frame();
    }
    EXPECT_EQ(Drawing::Statistics().triangles, 2) << "the image alone";
    camera.clear = Camera::Clear::Colour;
    camera.background = {0, 0, 1};
    Frame();
    ExpectNear(At(0.01f, 0.01f), {0, 0, 255});
}

TEST_F(PictureTest, EveryShaderWorksAndUnknownOnesAreReportedOnce)
{
    SceneObject::Create("Camera").Add<Camera>();
    auto shaders = std::filesystem::absolute("content/shaders");
    for (auto& file : std::filesystem::recursive_directory_iterator(shaders)) {
        if (file.path().extension() != ".glsl" || file.path().filename() == "common.glsl") continue;
        auto name = file.path().lexically_relative(shaders).replace_extension().string();
        AddMesh(MeshShape::Cube, {0, 0, 5}, {}).material->shader = name;
    }
    m_loop->Frames(2); // logs what doesn't compile, and the loop fails for it
    for (auto& renderer : Objects::FindAll<MeshRenderer>()) renderer->SetEnabled(false);
    AddMesh(MeshShape::Cube, {0, 0, 4}, {}).material->shader = "No such thing";
    m_loop->Frames(2);
    m_loop->ExpectError("there is no content/shaders/No such thing.glsl");
    ExpectNear(At(0.5f, 0.5f), {255, 0, 255});
}

} // namespace
} // namespace engine
