#include "engine/window/gl_store.h"

namespace engine {

namespace {
struct Vertex { // as it lies on the graphics card
    Vector3 position, normal;
    Colour32 colour;
    Vector2 uv, uv1;
};
void Attribute(GLuint index, GLint count, GLenum type, bool scaled, size_t offset)
{
    glEnableVertexAttribArray(index);
    glVertexAttribPointer(index, count, type, scaled, sizeof(Vertex), reinterpret_cast<const void*>(offset));
}
} // namespace

GlStore::~GlStore()
{
    for (auto& [id, mesh] : m_meshes) Delete(mesh);
    for (auto& [id, picture] : m_pictures) Delete(picture);
    glDeleteTextures(1, &m_white);
}
void GlStore::Delete(const GlMesh& mesh)
{
    glDeleteVertexArrays(1, &mesh.array);
    glDeleteBuffers(1, &mesh.vertices);
    glDeleteBuffers(1, &mesh.indices);
}
void GlStore::Delete(const GlPicture& picture)
{
    glDeleteTextures(1, &picture.texture);
    m_textureBytes -= picture.bytes;
}

void GlStore::DropUnused()
{
    if (++m_frame % 60 != 0) return;
    std::erase_if(m_meshes, [](auto& entry) {
        bool gone = entry.second.owner.expired();
        if (gone) Delete(entry.second);
        return gone;
    });
    std::erase_if(m_pictures, [this](auto& entry) {
        bool gone = entry.second.owner.expired();
        if (gone) Delete(entry.second);
        return gone;
    });
}

GlShader& GlStore::Shader(const std::string& name)
{
    auto& shader = m_shaders[name];
    if (!shader) shader = std::make_unique<GlShader>(name, m_fine);
    return *shader;
}

// --- meshes ----------------------------------------------------------------------------------------------------------

const GlMesh& GlStore::Get(const Mesh& mesh)
{
    auto& entry = m_meshes[mesh.Id()];
    if (!entry.array) entry.owner = mesh.weak_from_this();
    if (entry.version != mesh.Version()) Upload(entry, mesh);
    return entry;
}

void GlStore::Upload(GlMesh& to, const Mesh& mesh)
{
    std::vector<Vertex> vertices(mesh.positions.size());
    for (size_t i = 0; i < vertices.size(); ++i) {
        auto& v = vertices[i];
        v.position = mesh.positions[i];
        v.normal = i < mesh.normals.size() ? mesh.normals[i] : Vector3(0, 1, 0);
        if (i < mesh.colours.size()) v.colour = mesh.colours[i];
        if (i < mesh.uv.size()) v.uv = mesh.uv[i];
        if (i < mesh.uv1.size()) v.uv1 = mesh.uv1[i];
    }
    bool isNew = !to.array;
    if (isNew) {
        glGenVertexArrays(1, &to.array);
        glGenBuffers(1, &to.vertices);
        glGenBuffers(1, &to.indices);
    }
    glBindVertexArray(to.array);
    glBindBuffer(GL_ARRAY_BUFFER, to.vertices);
    auto use = isNew ? GL_STATIC_DRAW : GL_STREAM_DRAW; // what changed once will change again
    glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(vertices.size() * sizeof(Vertex)), vertices.data(), use);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, to.indices);
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, GLsizeiptr(mesh.triangles.size() * 4), mesh.triangles.data(), use);
    if (isNew) {
        Attribute(kPosition, 3, GL_FLOAT, false, offsetof(Vertex, position));
        Attribute(kNormal, 3, GL_FLOAT, false, offsetof(Vertex, normal));
        Attribute(kColour, 4, GL_UNSIGNED_BYTE, true, offsetof(Vertex, colour));
        Attribute(kUv, 2, GL_FLOAT, false, offsetof(Vertex, uv));
        Attribute(kUv1, 2, GL_FLOAT, false, offsetof(Vertex, uv1));
    }
    to.count = GLsizei(mesh.triangles.size());
    to.version = mesh.Version();
}

// --- pictures --------------------------------------------------------------------------------------------------------

GLuint GlStore::Get(const Picture* picture)
{
    if (!picture) {
        if (!m_white) {
            uint32_t pixel = ~0u;
            glGenTextures(1, &m_white);
            glBindTexture(GL_TEXTURE_2D, m_white);
            glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, 1, 1, 0, GL_RGBA, GL_UNSIGNED_BYTE, &pixel);
            glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_NEAREST);
        }
        return m_white;
    }
    auto& entry = m_pictures[picture->Id()];
    if (!entry.texture) entry.owner = picture->weak_from_this();
    if (entry.version != picture->Version()) Upload(entry, *picture);
    return entry.texture;
}

void GlStore::Upload(GlPicture& to, const Picture& picture)
{
    using Format = Picture::Format;
    GLsizei width = picture.Width(), height = picture.Height();
    auto& data = picture.Data();
    Format format = picture.GetFormat();
    if (!to.texture) glGenTextures(1, &to.texture);
    glBindTexture(GL_TEXTURE_2D, to.texture);
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
    m_textureBytes -= to.bytes;
    to.bytes = data.size();
    m_textureBytes += to.bytes;
    to.version = picture.Version();

    bool mipmaps = false;
    if (format == Format::Alpha) {
        glTexImage2D(GL_TEXTURE_2D, 0, GL_R8, width, height, 0, GL_RED, GL_UNSIGNED_BYTE, data.data());
        const GLint swizzle[] = {GL_ONE, GL_ONE, GL_ONE, GL_RED};
        glTexParameteriv(GL_TEXTURE_2D, GL_TEXTURE_SWIZZLE_RGBA, swizzle);
    } else if (format == Format::Astc && epoxy_has_gl_extension("GL_KHR_texture_compression_astc_ldr"))
        glCompressedTexImage2D(GL_TEXTURE_2D, 0, GL_COMPRESSED_RGBA_ASTC_12x12_KHR, width, height, 0,
                               GLsizei(data.size()), data.data());
    else {
        // Alpha is multiplied in, or the colour of invisible pixels would show at the edges.
        std::vector<uint8_t> pixels(size_t(width) * height * 4, 255);
        if (format == Format::Rgba)
            for (size_t i = 0; i < pixels.size(); i += 4) {
                unsigned alpha = data[i + 3];
                for (int c = 0; c < 3; ++c) pixels[i + c] = uint8_t((data[i + c] * alpha + 127) / 255);
                pixels[i + 3] = uint8_t(alpha);
            }
        glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, width, height, 0, GL_RGBA, GL_UNSIGNED_BYTE, pixels.data());
        mipmaps = picture.smooth;
        if (mipmaps) glGenerateMipmap(GL_TEXTURE_2D);
    }
    GLint wrap = picture.repeat ? GL_REPEAT : GL_CLAMP_TO_EDGE;
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, wrap);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, wrap);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, picture.smooth ? GL_LINEAR : GL_NEAREST);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER,
                    mipmaps          ? GL_LINEAR_MIPMAP_LINEAR
                    : picture.smooth ? GL_LINEAR
                                     : GL_NEAREST);
}

} // namespace engine
