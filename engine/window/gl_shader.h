// GlShader: a shader from content/shaders, compiled, and its uniforms by name.
#pragma once
#include "engine/maths/matrix.h"
#include "engine/render/material.h"
#include <epoxy/gl.h>
#include <map>

namespace engine {

// Values that the painter gives to all shaders, by the name of the uniform. The rest comes from materials and from the
// global values.
struct GlFrameValues {
    Matrix4 view, projection, inverse; // inverse: from the picture back to the world
    Matrix4 shadow;                    // from the world into the shadow map
    Vector3 cameraPosition, sunDirection;
    Colour sunColour, ambientLight, fogColour, clearColour;
    float time = 0, detail = 0, shadowStrength = 0;
};

class GlShader {
public:
    // Logs what is wrong and stands in with plain magenta when the file is missing or doesn't compile.
    GlShader(const std::string& name, bool fine); // see GlPainter
    ~GlShader();
    GlShader(const GlShader&) = delete;

    void Use(const GlFrameValues& values, uint32_t valuesVersion);
    void SetMaterial(const Material& material); // after Use

private:
    struct Uniform {
        std::string name;
        GLint location;
        GLenum type;
        const void* frameValue = nullptr; // offset into GlFrameValues, for those that it has
    };
    bool Compile(const std::string& name, bool fine, std::string& problem);
    void FindUniforms();

    GLuint m_program = 0;
    GLint m_colour = -1, m_additive = -1;
    std::vector<Uniform> m_frame, m_material;
    uint32_t m_seen = 0;
};

enum GlAttribute { kPosition, kNormal, kColour, kUv, kUv1, kRow0, kRow1, kRow2, kTint };
enum GlTextureUnit { kPictureUnit, kShadowUnit };

} // namespace engine
