// Cameras do their work whether anybody looks or not.
#include "engine/app/main_thread.h"
#include "engine/files/files.h"
#include "engine/render/camera.h"
#include "engine/render/image_file.h"
#include "engine/render/mesh_renderer.h"
#include "engine/render/picture.h"
#include "engine/threads/workers.h"
#include "tests/engine/game_loop.h"
#include <turbojpeg.h>

namespace engine {
namespace {

TEST(CameraTest, PointsComeBackFromTheScreenAndMatchTheMatrices)
{
    GameLoop loop;
    auto& object = SceneObject::Create("Camera");
    auto& camera = object.Add<Camera>();
    object.SetPositionAndRotation({3, 4, -5}, Quaternion::Euler(20, -30, 5));
    for (bool orthographic : {false, true}) {
        camera.orthographic = orthographic;
        // Built in the camera's own directions: right, down and 6 ahead. The depth therefore has
        // to be 6 in both kinds of projection.
        Vector3 point = object.Position() + object.Rotation() * Vector3(0.7f, -0.4f, 6);
        Vector3 screen = camera.WorldToScreen(point), viewport = camera.WorldToViewport(point);
        EXPECT_NEAR(viewport.z, 6, 1e-4f);
        // 540 and 960 are the middle of the screen, and y grows upwards.
        EXPECT_GT(screen.x, 540); // to the right of the middle, below it
        EXPECT_LT(screen.y, 960);
        EXPECT_LT(Distance(camera.ScreenToWorld(screen), point), 1e-3f);

        Vector4 clip = (camera.Projection() * camera.View()).Multiply({point, 1});
        // After the division by w the picture runs from -1 to 1; half of that plus 0.5 gives the 0
        // to 1 of the viewport.
        EXPECT_NEAR(clip.x / clip.w / 2 + 0.5f, viewport.x, 1e-4f);
        EXPECT_NEAR(clip.y / clip.w / 2 + 0.5f, viewport.y, 1e-4f);

        Ray ray = camera.RayThrough({screen.x, screen.y});
        // Going as far along the ray as the point is from its origin must arrive at the point.
        // This holds for orthographic cameras too, whose rays don't share one origin.
        EXPECT_LT(Distance(ray.At(Distance(ray.origin, point)), point), 1e-2f);
    }
}

TEST(RendererTest, PaintingOneLeavesTheSharedMaterialAlone)
{
    GameLoop loop;
    auto& renderer = SceneObject::Create("runner").Add<MeshRenderer>();
    // Gives the renderer a material of its own first, so that the next call could wrongly believe
    // the work done.
    renderer.OwnMaterial();
    auto shared = Material::Make("Lit");
    renderer.material = shared; // a flash is over, another suit is on
    Material& own = renderer.OwnMaterial();
    // The material was replaced since, so a new copy is due; handing out the shared one would
    // paint everybody who wears it.
    EXPECT_NE(&own, shared.Get());
    // Asking again without a change must not make another copy.
    EXPECT_EQ(&renderer.OwnMaterial(), &own);
}

TEST(DecodedPictureTest, ASmallFileMayNotUnpackToMoreThanADeviceHas)
{
    std::string file = "\x89PNG\r\n\x1a\n";
    // The length is given because the text is full of zeros, at which a plain literal would end.
    // The header promises 9 million pixels with no data behind them, so the size has to be judged
    // before anything is unpacked.
    file += std::string("\0\0\0\rIHDR\0\0\x0b\xb8\0\0\x0b\xb8\x08\x06\0\0\0\x71\x15\xf5\x79\0\0\0\0IDAT", 33); // 3000 x 3000
    std::string reason;
    EXPECT_FALSE(Picture::Decode(AsBytes(file), INT_MAX, &reason));
    EXPECT_NE(reason.find("million"), reason.npos) << reason;
}

// Anybody in the same Wi-Fi can send them.
TEST(DecodedPictureTest, DamagedFilesDoNoHarm)
{
    TemporaryFolder folder;
    Bytes pixels;
    // Every fourth byte is an opaque alpha; the others vary, so that the packed data isn't
    // trivial.
    for (int i = 0; i < 24 * 18 * 4; ++i) pixels.push_back(uint8_t(i % 4 == 3 ? 255 : i * i / 7));
    ASSERT_TRUE(WritePng(folder.Path() / "a.png", pixels, 24, 18));
    Bytes png = *Files::ReadBytes(folder.Path() / "a.png");

    unsigned char* packed = nullptr;
    unsigned long size = 0;
    auto jpeg = tjInitCompress();
    // Returns 0 when it worked. With packed null the library allocates the buffer itself, which is
    // why tjFree follows the copy.
    ASSERT_FALSE(tjCompress2(jpeg, pixels.data(), 24, 0, 18, TJPF_RGBA, &packed, &size, TJSAMP_420, 80,
                             TJFLAG_PROGRESSIVE));
    Bytes jpg(packed, packed + size);
    tjFree(packed);
    tjDestroy(jpeg);

    for (const Bytes& sound : {png, jpg}) {
        auto picture = Picture::Decode(sound);
        ASSERT_TRUE(picture);
        EXPECT_EQ(picture->Width(), 24);
        EXPECT_EQ(picture->Data().size(), pixels.size());
        // Half a file is refused, not shown with its lower part missing.
        EXPECT_FALSE(Picture::Decode(ByteView(sound).first(sound.size() / 2)));
        for (size_t i = 0; i < sound.size(); ++i) {
            // Flips the lowest bit, the highest or all eight, for each byte in turn.
            for (uint8_t change : {0x01, 0x80, 0xFF}) {
                Bytes damaged = sound;
                damaged[i] ^= change;
                std::string reason;
                // Damage may go unnoticed and give other pixels; but a refusal must come with a
                // reason.
                EXPECT_TRUE(Picture::Decode(damaged, INT_MAX, &reason) || !reason.empty()) << i;
            }
        }
    }

    // A table with three times as many codes as there may be; some decoders take it and then read anywhere.
    Bytes crowded = {0xFF, 0xD8, 0xFF, 0xC0, 0, 11, 8, 0, 16, 0, 16, 1, 1, 0x11, 0, 0xFF, 0xC4, 0x03, 0x10, 0};
    // How many codes there are of each length from 1 to 16 bits: 255 each for 10, 11 and 12. The
    // segment's length 0x310 = 784 agrees with that, 2 + 1 + 16 + 765, so only the counts
    // themselves are wrong.
    for (int bits = 1; bits <= 16; ++bits) crowded.push_back(bits >= 10 && bits <= 12 ? 255 : 0);
    crowded.resize(crowded.size() + 3 * 255, 0x70);
    // A scan header and some data follow, so that a decoder that accepts the table goes on to use
    // it.
    crowded.insert(crowded.end(), {0xFF, 0xDA, 0, 8, 1, 1, 0, 0, 63, 0});
    crowded.resize(crowded.size() + 64, 0x55);
    EXPECT_FALSE(Picture::Decode(crowded));
}

// As for a download: only the finished pixels cost the main thread anything.
TEST(DecodedPictureTest, AWorkerMayUnpackIt)
{
    GameLoop loop;
    auto file = loop.persistent.Path() / "picture.png";
    ASSERT_TRUE(WritePng(file, Bytes(4 * 3 * 4, 200), 4, 3));
    Asset<Picture> picture;
    // The file is read here, when the capture is made; the worker gets the bytes and not the path.
    // The picture is captured by reference and so has to outlive the posted function, which the
    // loop below sees to by waiting.
    Workers::Run("unpacking a picture", [&picture, file = *Files::ReadBytes(file)] {
        int width = 0, height = 0;
        auto pixels = DecodeImage(file, width, height);
        // The picture is made and assigned on the main thread, so the loop reading it needs no
        // lock.
        MainThread::Post([&picture, pixels, width, height] { picture = Picture::FromRgba(*pixels, width, height); });
    });
    while (!picture) {
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
        // Posted functions need the game loop to go on; sleeping alone would wait forever.
        loop.Frames(1);
    }
    // The last pixel of 4 x 3, so width and height weren't swapped.
    EXPECT_EQ(picture->Pixel(3, 2), Colour32(200, 200, 200, 200));
}

TEST(CameraTest, PreDrawHooksRunOncePerEnabledCameraByDepth)
{
    GameLoop loop;
    std::string seen;
    auto hook = Camera::OnPreDraw([&](Camera& camera) {
        // The camera being drawn is known only during its hook; after the frame there is none.
        EXPECT_EQ(Camera::Drawing(), &camera);
        seen += camera.Owner().Name();
    });
    auto& a = SceneObject::Create("a").Add<Camera>();
    auto& b = SceneObject::Create("b").Add<Camera>();
    SceneObject::Create("c").Add<Camera>().SetEnabled(false);
    b.Owner().SetTag("MainCamera");
    a.depth = 1;
    loop.Frames(1);
    // b comes first with the lower depth, and c is disabled and never seen.
    EXPECT_EQ(seen, "ba");
    EXPECT_FALSE(Camera::Drawing());
    EXPECT_EQ(Camera::Main(), &b);
    DestroyNow(b.Owner());
    // a still lives, but without the tag it doesn't take over as the main camera.
    EXPECT_FALSE(Camera::Main());
    hook.Cut();
    loop.Frames(1);
    EXPECT_EQ(seen, "ba");
}

} // namespace
} // namespace engine
