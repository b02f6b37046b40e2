// GlStore: meshes, pictures and shaders on the graphics card. Each is uploaded when it is first drawn, again when it
// has changed, and dropped some time after nobody holds the asset any more.
#pragma once
#include "engine/render/mesh.h"
#include "engine/window/gl_shader.h"

namespace engine {

struct GlMesh {
    GLuint array = 0, vertices = 0, indices = 0;
    GLsizei count = 0;
    uint32_t version = 0;
};
struct GlPicture {
    GLuint texture = 0;
    size_t bytes = 0;
    uint32_t version = 0;
};

class GlStore {
public:
    explicit GlStore(bool fine) : m_fine(fine) {}
    ~GlStore();
    GlStore(const GlStore&) = delete;

    const GlMesh& Get(const Mesh& mesh);
    GLuint Get(const Picture* picture); // none: white
    GlShader& Shader(const std::string& name);
    void DropUnused(); // once a frame; looks at a part each time

    int TextureCount() const { return int(m_pictures.size()); }
    size_t TextureBytes() const { return m_textureBytes; }

private:
    template<class T> struct Entry : T {
        std::weak_ptr<const AssetObject> owner;
    };
    void Upload(GlMesh& to, const Mesh& mesh);
    void Upload(GlPicture& to, const Picture& picture);
    static void Delete(const GlMesh& mesh);
    void Delete(const GlPicture& picture);

    const bool m_fine;
    std::unordered_map<uint64_t, Entry<GlMesh>> m_meshes; // by the asset's identity
    std::unordered_map<uint64_t, Entry<GlPicture>> m_pictures;
    std::unordered_map<std::string, std::unique_ptr<GlShader>> m_shaders;
    GLuint m_white = 0;
    size_t m_textureBytes = 0;
    int m_frame = 0;
};

} // namespace engine
