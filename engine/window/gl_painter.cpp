#include "engine/window/gl_painter.h"
#include "engine/app/time.h"
#include "engine/base/fingerprint.h"
#include "engine/device/device.h"
#include "engine/render/camera.h"
#include "engine/render/font.h"
#include "engine/render/quality.h"
#include "engine/render/render_settings.h"

namespace engine {

namespace {
constexpr int kShadowSide = 2048;  // pixels
constexpr float kShadowReach = 32; // half of what the map covers, in the world
constexpr float kShadowDepth = 80;
constexpr int kSamples = 4; // for smooth edges
constexpr float kLens = 2;  // sprites that come nearer fade: one snowflake would fill the picture

void Attribute(GLuint index, GLint count, GLenum type, bool scaled, size_t stride, size_t offset)
{
    glEnableVertexAttribArray(index);
    glVertexAttribPointer(index, count, type, scaled, GLsizei(stride), reinterpret_cast<const void*>(offset));
}
} // namespace

GlPainter::GlPainter(bool fine) : m_fine(fine), m_store(fine)
{
    glGenVertexArrays(1, &m_cornerArray);
    glGenBuffers(1, &m_cornerBuffer);
    glGenBuffers(1, &m_instances);
    glBindVertexArray(m_cornerArray);
    glBindBuffer(GL_ARRAY_BUFFER, m_cornerBuffer);
    Attribute(kPosition, 3, GL_FLOAT, false, sizeof(Corner), offsetof(Corner, position));
    Attribute(kColour, 4, GL_UNSIGNED_BYTE, true, sizeof(Corner), offsetof(Corner, colour));
    Attribute(kUv, 2, GL_FLOAT, false, sizeof(Corner), offsetof(Corner, uv));
    Attribute(kUv1, 2, GL_FLOAT, false, sizeof(Corner), offsetof(Corner, uv1));

    m_canvasMaterial.shader = "Canvas";
    m_canvasMaterial.blend = Material::Blend::Transparent;
    m_lineMaterial.shader = "Unlit";
    m_skyMaterial.shader = "Sky";
    m_shadowMaterial.shader = "Shadow";
}

GlPainter::~GlPainter()
{
    for (Buffer* buffer : {&m_samples, &m_picture, &m_world, &m_shadow}) Delete(*buffer);
    glDeleteVertexArrays(1, &m_cornerArray);
    glDeleteBuffers(1, &m_cornerBuffer);
    glDeleteBuffers(1, &m_instances);
}
void GlPainter::Delete(Buffer& buffer)
{
    glDeleteFramebuffers(1, &buffer.frame);
    glDeleteTextures(1, &buffer.colour);
    glDeleteTextures(1, &buffer.depth);
    buffer = {};
}

void GlPainter::FitBuffers()
{
    float scale = std::clamp(Rendering().scale, 0.1f, 1.f);
    int width = std::max(1, int(float(Device().screenWidth) * scale));
    int height = std::max(1, int(float(Device().screenHeight) * scale));
    bool smooth = m_fine && Quality::Current() != Quality::Levels().front();
    if (m_picture.width == width && m_picture.height == height && smooth == bool(m_samples.frame)) return;

    for (Buffer* buffer : {&m_samples, &m_picture, &m_world}) Delete(*buffer);
    m_shown.clear();
    auto attach = [&](Buffer& buffer, GLuint& texture, GLenum format, GLenum point) {
        if (!buffer.frame) glGenFramebuffers(1, &buffer.frame);
        glGenTextures(1, &texture);
        glBindFramebuffer(GL_FRAMEBUFFER, buffer.frame);
        GLenum target = smooth && &buffer != &m_picture ? GL_TEXTURE_2D_MULTISAMPLE : GL_TEXTURE_2D;
        glBindTexture(target, texture);
        if (target == GL_TEXTURE_2D_MULTISAMPLE)
            glTexImage2DMultisample(target, kSamples, format, width, height, GL_TRUE);
        else {
            bool isDepth = point == GL_DEPTH_ATTACHMENT;
            glTexImage2D(target, 0, GLint(format), width, height, 0, isDepth ? GL_DEPTH_COMPONENT : GL_RGBA,
                         isDepth ? GL_FLOAT : GL_UNSIGNED_BYTE, nullptr);
            glTexParameteri(target, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
        }
        glFramebufferTexture2D(GL_FRAMEBUFFER, point, target, texture, 0);
        buffer.width = width;
        buffer.height = height;
    };
    attach(m_picture, m_picture.colour, GL_RGBA8, GL_COLOR_ATTACHMENT0);
    attach(m_world, m_world.colour, GL_RGBA8, GL_COLOR_ATTACHMENT0);
    if (smooth) attach(m_samples, m_samples.colour, GL_RGBA8, GL_COLOR_ATTACHMENT0);
    Buffer& drawn = smooth ? m_samples : m_picture;
    attach(drawn, drawn.depth, GL_DEPTH_COMPONENT24, GL_DEPTH_ATTACHMENT);
}

void GlPainter::SetValues(const GlFrameValues& values)
{
    m_values = values;
    ++m_valuesVersion;
}

// --- a frame ---------------------------------------------------------------------------------------------------------

static void Note(Fingerprint& print, const Material& material)
{
    print.Add(material.shader).Add(material.colour).Add(material.blend).Add(material.bothSides);
    if (material.picture) print.Add(material.picture->Id()).Add(material.picture->Version());
    for (auto& number : material.numbers) print.Add(number.name).Add(number.value);
    for (auto& colour : material.colours) print.Add(colour.name).Add(colour.value);
}

// These tell all that a part of the picture is drawn from; 0 when it may move by itself.
static uint64_t Describe(const CanvasOutput& canvas)
{
    Fingerprint print;
    print.Add(canvas.version);
    for (auto& batch : canvas.batches) {
        if (batch.material) return 0;
        if (batch.picture) print.Add(batch.picture->Version()); // letters come into theirs later
    }
    return print.Value();
}
static uint64_t Describe(const FramePicture& frame, std::span<const CameraDraw> cameras)
{
    if (!frame.lines.empty() || (!cameras.empty() && Time::Delta() > 0)) return 0;
    Fingerprint print;
    print.Add(Device().screenWidth).Add(Device().screenHeight);
    if (cameras.empty()) return print.Value();

    auto& settings = Rendering();
    print.Add(Time::Elapsed()).Add(Quality::Current()).Add(settings.maximumShaderDetail);
    print.Add(settings.ambientLight).Add(settings.fogColour).Add(frame.sunColour).Add(frame.sunDirection);
    if (settings.sky) Note(print, *settings.sky);
    for (auto& [name, value] : settings.Vectors()) print.Add(name).Add(value);
    for (auto& camera : cameras) {
        auto& lens = *camera.camera;
        print.Add(&lens).Add(lens.clear).Add(lens.background).Add(lens.layers).Add(lens.cullDistances);
        print.Add(lens.farClip).Add(camera.view).Add(camera.projection);
        for (auto& canvas : frame.canvases) {
            if (canvas.camera != &lens) continue;
            uint64_t page = Describe(*canvas.canvas);
            if (!page) return 0;
            print.Add(page);
        }
    }
    for (auto& draw : frame.meshes) {
        print.Add(draw.mesh->Id()).Add(draw.mesh->Version()).Add(draw.placement).Add(draw.tint);
        print.Add(draw.layer).Add(draw.order).Add(draw.camera).Add(draw.castsShadow);
        Note(print, *draw.material);
    }
    print.Add(frame.sprites);
    for (auto& draw : frame.spriteDraws) {
        print.Add(draw.first).Add(draw.count).Add(draw.centre).Add(draw.layer).Add(draw.order);
        Note(print, *draw.material);
    }
    return print.Value();
}

DrawStatistics GlPainter::Paint(const FramePicture& frame)
{
    Font::DrawPending();
    FitBuffers();
    // Above the last camera that sees anything of the world there are only pages.
    auto seesWorld = [](const CameraDraw& draw) {
        auto clear = draw.camera->clear;
        return draw.camera->layers || clear == Camera::Clear::Sky || clear == Camera::Clear::Colour;
    };
    auto last = std::find_if(frame.cameras.rbegin(), frame.cameras.rend(), seesWorld).base();
    std::span cameras(frame.cameras.begin(), last), above(last, frame.cameras.end());
    uint64_t world = Describe(frame, cameras);
    std::vector<uint64_t> shown{world};
    std::vector<const CanvasOutput*> pages;
    for (auto& [canvas, camera] : frame.canvases) {
        if (camera && !std::ranges::count(above, camera, &CameraDraw::camera)) continue;
        pages.push_back(canvas);
        shown.push_back(Describe(*canvas));
    }
    if (shown != m_shown || std::ranges::count(shown, 0u)) Draw(frame, cameras, world, pages);
    m_shown = std::move(shown);
    m_store.DropUnused();
    m_statistics.textures = m_store.TextureCount();
    m_statistics.textureBytes = m_store.TextureBytes();
    return m_statistics;
}

void GlPainter::Draw(const FramePicture& frame, std::span<const CameraDraw> cameras, uint64_t world,
                     const std::vector<const CanvasOutput*>& pages)
{
    m_statistics = {};

    GlFrameValues values;
    auto& settings = Rendering();
    values.time = float(std::fmod(Time::Elapsed(), 3600.0));
    values.ambientLight = settings.ambientLight;
    values.fogColour = settings.fogColour;
    values.sunColour = frame.sunColour;
    values.sunDirection = frame.sunDirection.Normalised();
    values.detail = float(settings.maximumShaderDetail);
    SetValues(values);

    bool isKept = world && !m_shown.empty() && world == m_shown.front();
    glFrontFace(GL_CW);
    glDepthFunc(GL_LEQUAL);
    if (!isKept) DrawShadows(frame);

    const Buffer& drawn = m_samples.frame ? m_samples : m_picture;
    glBindFramebuffer(GL_FRAMEBUFFER, drawn.frame);
    glViewport(0, 0, m_picture.width, m_picture.height);
    glEnable(GL_MULTISAMPLE);
    glDisable(GL_SCISSOR_TEST);
    if (isKept)
        Copy(m_world, drawn);
    else {
        glDepthMask(GL_TRUE);
        glClearColor(0, 0, 0, 1);
        glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);
        for (auto& camera : cameras) {
            DrawCamera(frame, camera);
            for (auto& canvas : frame.canvases)
                if (canvas.camera == camera.camera) DrawCanvas(*canvas.canvas);
        }
        if (world) Copy(drawn, m_world);
    }
    glBindFramebuffer(GL_FRAMEBUFFER, drawn.frame);
    for (auto* page : pages) DrawCanvas(*page);
    if (m_samples.frame) Copy(m_samples, m_picture);
}

void GlPainter::Copy(const Buffer& from, const Buffer& to)
{
    glBindFramebuffer(GL_READ_FRAMEBUFFER, from.frame);
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, to.frame);
    glBlitFramebuffer(0, 0, from.width, from.height, 0, 0, to.width, to.height, GL_COLOR_BUFFER_BIT, GL_NEAREST);
}

// The sun looks at the ground ahead of the main camera.
void GlPainter::DrawShadows(const FramePicture& frame)
{
    if (!m_fine || Quality::Current() != Quality::Levels().back()) return;
    if (std::ranges::none_of(frame.cameras, [](auto& camera) { return camera.camera->layers; })) return;
    if (!m_shadow.frame) {
        m_shadow.width = m_shadow.height = kShadowSide;
        glGenFramebuffers(1, &m_shadow.frame);
        glBindFramebuffer(GL_FRAMEBUFFER, m_shadow.frame);
        glGenTextures(1, &m_shadow.depth);
        glBindTexture(GL_TEXTURE_2D, m_shadow.depth);
        glTexImage2D(GL_TEXTURE_2D, 0, GL_DEPTH_COMPONENT24, kShadowSide, kShadowSide, 0, GL_DEPTH_COMPONENT, GL_FLOAT,
                     nullptr);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_COMPARE_MODE, GL_COMPARE_REF_TO_TEXTURE);
        glFramebufferTexture2D(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_TEXTURE_2D, m_shadow.depth, 0);
        glDrawBuffer(GL_NONE);
    }
    auto main = Camera::Main();
    const SceneObject& eye = (main ? *main : *frame.cameras.front().camera).Owner();
    Vector3 ahead = eye.Forward();
    ahead = Vector3(ahead.x, 0, ahead.z).Normalised();
    Vector3 centre = eye.Position() + ahead * (kShadowReach * 0.8f);
    centre.y = 0;
    Quaternion turn = Quaternion::Look(m_values.sunDirection).Inverse();
    // Moves in whole pixels of the map, or the edges of shadows would crawl.
    Vector3 seen = turn * centre;
    float pixel = 2 * kShadowReach / kShadowSide;
    seen.x = std::floor(seen.x / pixel) * pixel;
    seen.y = std::floor(seen.y / pixel) * pixel;

    GlFrameValues values = m_values;
    values.view = Matrix4::TRS(-seen, turn, {1, 1, 1});
    values.projection =
        Matrix4::Orthographic(-kShadowReach, kShadowReach, -kShadowReach, kShadowReach, -kShadowDepth, kShadowDepth);
    values.cameraPosition = eye.Position();
    values.shadow = values.projection * values.view;
    values.shadowStrength = 1;
    SetValues(values);

    m_opaque.clear();
    for (auto& draw : frame.meshes)
        if (draw.castsShadow && draw.material->blend == Material::Blend::Opaque)
            m_opaque.push_back({&draw, nullptr, 0, draw.placement.Determinant() < 0});
    glBindFramebuffer(GL_FRAMEBUFFER, m_shadow.frame);
    glViewport(0, 0, kShadowSide, kShadowSide);
    glDisable(GL_SCISSOR_TEST);
    glDepthMask(GL_TRUE);
    glClear(GL_DEPTH_BUFFER_BIT);
    glEnable(GL_DEPTH_TEST);
    glEnable(GL_POLYGON_OFFSET_FILL);
    glPolygonOffset(2, 4);
    DrawMeshes(m_opaque, &m_store.Shader(m_shadowMaterial.shader));
    glDisable(GL_POLYGON_OFFSET_FILL);
    glActiveTexture(GL_TEXTURE0 + kShadowUnit);
    glBindTexture(GL_TEXTURE_2D, m_shadow.depth);
    glActiveTexture(GL_TEXTURE0);
}

void GlPainter::DrawCamera(const FramePicture& frame, const CameraDraw& camera)
{
    const Camera& lens = *camera.camera;
    GlFrameValues values = m_values;
    values.view = camera.view;
    values.projection = camera.projection;
    values.inverse = (camera.projection * camera.view).Inverse();
    values.cameraPosition = camera.position;
    values.clearColour = lens.background;
    SetValues(values);

    glDisable(GL_SCISSOR_TEST);
    glEnable(GL_DEPTH_TEST);
    glDepthMask(GL_TRUE);
    glClearColor(lens.background.r, lens.background.g, lens.background.b, 1);
    if (lens.clear != Camera::Clear::Nothing)
        glClear(GL_DEPTH_BUFFER_BIT | (lens.clear == Camera::Clear::Colour ? GL_COLOR_BUFFER_BIT : 0));

    // What it sees. Nothing is left out to the sides: shaders may bend the world into view.
    m_opaque.clear();
    m_clear.clear();
    auto isSeen = [&](int layer, float depth, float radius, float distance) {
        if (!(lens.layers >> layer & 1) || depth < -radius) return false;
        float reach = size_t(layer) < lens.cullDistances.size() ? lens.cullDistances[size_t(layer)] : 0;
        return distance - radius <= (reach > 0 ? reach : lens.farClip);
    };
    auto depthOf = [&](Vector3 p) { return camera.view.MultiplyPoint(p).z; };
    for (auto& draw : frame.meshes) {
        if (draw.camera && draw.camera != camera.camera) continue;
        Vector3 centre = draw.placement.MultiplyPoint(draw.mesh->bounds.Centre());
        float radius = draw.placement.MultiplyVector(draw.mesh->bounds.Size()).Length() / 2;
        radius = std::max(radius, draw.mesh->bounds.Size().Length() / 2); // turned ones may come out too short
        if (!isSeen(draw.layer, depthOf(centre), radius, Distance(centre, camera.position))) continue;
        bool opaque = draw.material->blend == Material::Blend::Opaque;
        (opaque ? m_opaque : m_clear).push_back({&draw, nullptr, depthOf(centre), draw.placement.Determinant() < 0});
    }
    for (auto& draw : frame.spriteDraws)
        if (isSeen(draw.layer, depthOf(draw.centre), 50, Distance(draw.centre, camera.position)))
            m_clear.push_back({nullptr, &draw, depthOf(draw.centre), false});

    glDisable(GL_BLEND);
    DrawMeshes(m_opaque);
    DrawLines(frame);
    if (lens.clear == Camera::Clear::Sky) DrawSky(); // only where nothing hides it

    auto orderOf = [](const Item& item) { return item.mesh ? item.mesh->order : item.sprites->order; };
    std::stable_sort(m_clear.begin(), m_clear.end(), [&](auto& a, auto& b) {
        return orderOf(a) != orderOf(b) ? orderOf(a) < orderOf(b) : a.distance > b.distance;
    });
    glDepthMask(GL_FALSE);
    std::vector<Item> run;
    for (size_t i = 0; i < m_clear.size(); ++i) {
        if (m_clear[i].sprites) {
            DrawSprites(frame, *m_clear[i].sprites, camera);
            continue;
        }
        run.assign(1, m_clear[i]);
        while (i + 1 < m_clear.size() && m_clear[i + 1].mesh && m_clear[i + 1].mesh->mesh == run[0].mesh->mesh &&
               m_clear[i + 1].mesh->material == run[0].mesh->material && m_clear[i + 1].mirrored == run[0].mirrored)
            run.push_back(m_clear[++i]);
        DrawMeshes(run);
    }
    glDepthMask(GL_TRUE);
}

// Blending, culling, picture and values.
void GlPainter::Apply(const Material& material, GlShader& shader)
{
    shader.Use(m_values, m_valuesVersion);
    shader.SetMaterial(material);
    glBindTexture(GL_TEXTURE_2D, m_store.Get(material.picture.Get()));
    if (material.blend == Material::Blend::Opaque)
        glDisable(GL_BLEND);
    else {
        glEnable(GL_BLEND);
        glBlendFuncSeparate(GL_SRC_ALPHA, material.blend == Material::Blend::Additive ? GL_ONE : GL_ONE_MINUS_SRC_ALPHA,
                            GL_ZERO,
                            GL_ONE); // the picture itself stays opaque
    }
    (material.bothSides ? glDisable : glEnable)(GL_CULL_FACE);
}

void GlPainter::DrawSky()
{
    auto& sky = Rendering().sky;
    const Material& material = sky ? *sky : m_skyMaterial;
    glDepthMask(GL_FALSE);
    Apply(material, m_store.Shader(material.shader));
    glDisable(GL_CULL_FACE);
    m_corners.assign({{{-1, -1, 1}, {}, {}, {}}, {{-1, 3, 1}, {}, {}, {}}, {{3, -1, 1}, {}, {}, {}}});
    DrawCorners(GL_TRIANGLES, m_corners);
    glDepthMask(GL_TRUE);
}

// Equal meshes with equal materials in one call each.
void GlPainter::DrawMeshes(const std::vector<Item>& items, GlShader* only)
{
    if (items.empty()) return;
    std::vector<const Item*> sorted;
    for (auto& item : items) sorted.push_back(&item);
    auto keyOf = [&](const Item* item) {
        return std::tuple(only ? nullptr : item->mesh->material, item->mesh->mesh, item->mirrored);
    };
    if (items.size() > 1 && !items[0].sprites && items[0].mesh->material->blend == Material::Blend::Opaque)
        std::stable_sort(sorted.begin(), sorted.end(), [&](auto* a, auto* b) { return keyOf(a) < keyOf(b); });

    m_instanceData.clear();
    for (auto* item : sorted) {
        Instance instance;
        std::memcpy(instance.rows, item->mesh->placement.m, sizeof instance.rows);
        instance.tint = item->mesh->tint;
        m_instanceData.push_back(instance);
    }
    glBindBuffer(GL_ARRAY_BUFFER, m_instances);
    glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(m_instanceData.size() * sizeof(Instance)), m_instanceData.data(),
                 GL_STREAM_DRAW);

    const Material* applied = nullptr;
    for (size_t first = 0, next; first < sorted.size(); first = next) {
        for (next = first + 1; next < sorted.size() && keyOf(sorted[next]) == keyOf(sorted[first]);) ++next;
        const MeshDraw& draw = *sorted[first]->mesh;
        const GlMesh& mesh = m_store.Get(*draw.mesh);
        if (mesh.count == 0) continue;
        if (only) {
            if (first == 0) Apply(m_shadowMaterial, *only);
        } else if (std::exchange(applied, draw.material) != draw.material)
            Apply(*draw.material, m_store.Shader(draw.material->shader));
        glFrontFace(sorted[first]->mirrored ? GL_CCW : GL_CW);
        glBindVertexArray(mesh.array);
        glBindBuffer(GL_ARRAY_BUFFER, m_instances);
        for (GLuint i = 0; i < 4; ++i) {
            Attribute(kRow0 + i, 4, GL_FLOAT, false, sizeof(Instance), first * sizeof(Instance) + i * 16);
            glVertexAttribDivisor(kRow0 + i, 1);
        }
        auto count = GLsizei(next - first);
        glDrawElementsInstanced(GL_TRIANGLES, mesh.count, GL_UNSIGNED_INT, nullptr, count);
        ++m_statistics.calls;
        m_statistics.triangles += mesh.count / 3 * count;
        m_statistics.vertices += int(draw.mesh->positions.size()) * count;
    }
    glFrontFace(GL_CW);
}

void GlPainter::DrawCorners(GLenum kind, const std::vector<Corner>& corners)
{
    glBindVertexArray(m_cornerArray);
    glBindBuffer(GL_ARRAY_BUFFER, m_cornerBuffer);
    glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(corners.size() * sizeof(Corner)), corners.data(), GL_STREAM_DRAW);
    // Placed where they stand.
    glVertexAttrib3f(kNormal, 0, 1, 0);
    glVertexAttrib4f(kRow0, 1, 0, 0, 0);
    glVertexAttrib4f(kRow1, 0, 1, 0, 0);
    glVertexAttrib4f(kRow2, 0, 0, 1, 0);
    glVertexAttrib4f(kTint, 1, 1, 1, 1);
    if (kind != GL_NONE) glDrawArrays(kind, 0, GLsizei(corners.size()));
    ++m_statistics.calls;
    m_statistics.vertices += int(corners.size());
    if (kind == GL_TRIANGLES) m_statistics.triangles += int(corners.size()) / 3;
}

void GlPainter::DrawSprites(const FramePicture& frame, const SpriteDraw& draw, const CameraDraw& camera)
{
    auto& v = camera.view.m;
    Vector3 right(v[0][0], v[0][1], v[0][2]), up(v[1][0], v[1][1], v[1][2]), ahead(v[2][0], v[2][1], v[2][2]);
    m_corners.clear();
    for (uint32_t i = draw.first; i < draw.first + draw.count; ++i) {
        const Sprite& sprite = frame.sprites[i];
        float angle = sprite.angle * 0.017453292f, c = std::cos(angle) * sprite.size / 2,
              s = std::sin(angle) * sprite.size / 2;
        Vector3 x = right * c + up * s, y = up * c - right * s;
        if (sprite.stretch != Vector3()) {
            // Along the stretch, and as wide as the sprite across it.
            Vector3 across = Cross(sprite.stretch, ahead).Normalised();
            x = across * (sprite.size / 2);
            y = sprite.stretch / 2 + sprite.stretch.Normalised() * (sprite.size / 2);
        }
        Vector3 p = sprite.position;
        Colour32 colour = sprite.colour;
        if (!camera.camera->orthographic)
            colour.a = uint8_t(float(colour.a) * std::clamp(Dot(ahead, p - camera.position) / kLens, 0.f, 1.f));
        Corner a{p - x - y, colour, {0, 0}, {}}, b{p - x + y, colour, {0, 1}, {}};
        Corner d{p + x + y, colour, {1, 1}, {}}, e{p + x - y, colour, {1, 0}, {}};
        m_corners.insert(m_corners.end(), {a, b, d, a, d, e});
    }
    Apply(*draw.material, m_store.Shader(draw.material->shader));
    glDisable(GL_CULL_FACE);
    DrawCorners(GL_TRIANGLES, m_corners);
}

void GlPainter::DrawLines(const FramePicture& frame)
{
    if (frame.lines.empty()) return;
    m_corners.clear();
    for (auto& line : frame.lines) {
        m_corners.push_back({line.from, line.colour, {}, {}});
        m_corners.push_back({line.to, line.colour, {}, {}});
    }
    Apply(m_lineMaterial, m_store.Shader(m_lineMaterial.shader));
    DrawCorners(GL_LINES, m_corners);
}

void GlPainter::DrawCanvas(const CanvasOutput& canvas)
{
    if (canvas.batches.empty()) return;
    float width = float(Device().screenWidth), height = float(Device().screenHeight);
    GlFrameValues values = m_values;
    values.view = {};
    values.projection = Matrix4::Orthographic(0, width, 0, height, -1, 1);
    SetValues(values);
    m_corners.clear();
    m_corners.reserve(canvas.vertices.size());
    for (auto& v : canvas.vertices) m_corners.push_back({{v.position.x, v.position.y, 0}, v.colour, v.uv, v.uv1});
    DrawCorners(GL_NONE, m_corners);

    glDisable(GL_DEPTH_TEST);
    glEnable(GL_SCISSOR_TEST);
    float scaleX = float(m_picture.width) / width, scaleY = float(m_picture.height) / height;
    for (auto& batch : canvas.batches) {
        int x = int(std::floor(batch.clip.x * scaleX)), y = int(std::floor(batch.clip.y * scaleY));
        int right = int(std::ceil(batch.clip.XMax() * scaleX)), top = int(std::ceil(batch.clip.YMax() * scaleY));
        glScissor(x, y, std::max(0, right - x), std::max(0, top - y));
        const Material& material = batch.material ? *batch.material : m_canvasMaterial;
        Apply(material, m_store.Shader(material.shader));
        if (material.blend == Material::Blend::Opaque) { // nobody writes that into a material of the canvas
            glEnable(GL_BLEND);
            glBlendFuncSeparate(GL_SRC_ALPHA, GL_ONE_MINUS_SRC_ALPHA, GL_ZERO, GL_ONE);
        }
        glDisable(GL_CULL_FACE);
        if (batch.picture) glBindTexture(GL_TEXTURE_2D, m_store.Get(batch.picture.Get()));
        glDrawArrays(GL_TRIANGLES, GLint(batch.first), GLsizei(batch.count));
        ++m_statistics.calls;
        m_statistics.triangles += int(batch.count) / 3;
    }
    glDisable(GL_SCISSOR_TEST);
}

// --- the finished picture --------------------------------------------------------------------------------------------

void GlPainter::Show(int x, int y, int width, int height)
{
    glBindFramebuffer(GL_READ_FRAMEBUFFER, m_picture.frame);
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, 0);
    glDisable(GL_SCISSOR_TEST);
    glClearColor(0, 0, 0, 1);
    glClear(GL_COLOR_BUFFER_BIT);
    glBlitFramebuffer(0, 0, m_picture.width, m_picture.height, x, y, x + width, y + height, GL_COLOR_BUFFER_BIT,
                      GL_LINEAR);
}

Bytes GlPainter::Read(int& width, int& height)
{
    width = m_picture.width;
    height = m_picture.height;
    Bytes upwards(size_t(width) * height * 4), pixels(upwards.size());
    glBindFramebuffer(GL_READ_FRAMEBUFFER, m_picture.frame);
    glPixelStorei(GL_PACK_ALIGNMENT, 1);
    glReadPixels(0, 0, width, height, GL_RGBA, GL_UNSIGNED_BYTE, upwards.data());
    size_t row = size_t(width) * 4;
    for (int y = 0; y < height; ++y) std::copy_n(&upwards[row * size_t(y)], row, &pixels[row * size_t(height - 1 - y)]);
    return pixels;
}

} // namespace engine
