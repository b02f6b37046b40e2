#include "engine/window/gl_shader.h"
#include "engine/files/files.h"
#include "engine/log/log.h"
#include "engine/render/render_settings.h"

namespace engine {

namespace {
struct FrameUniform {
    std::string_view name;
    size_t offset;
};
#define FRAME_VALUE(name)                                                                                              \
    {                                                                                                                  \
#name, offsetof(GlFrameValues, name)                                                                           \
    }
constexpr FrameUniform kFrameUniforms[] = {
    FRAME_VALUE(view),           FRAME_VALUE(projection),   FRAME_VALUE(inverse),   FRAME_VALUE(shadow),
    FRAME_VALUE(cameraPosition), FRAME_VALUE(sunDirection), FRAME_VALUE(sunColour), FRAME_VALUE(ambientLight),
    FRAME_VALUE(fogColour),      FRAME_VALUE(clearColour),  FRAME_VALUE(time),      FRAME_VALUE(detail),
    FRAME_VALUE(shadowStrength),
};
#undef FRAME_VALUE

constexpr const char* kStandIn = R"(
#ifdef VERTEX
void main() {
    vec4 at = vec4(inPosition, 1.0);
    gl_Position = projection * view * vec4(dot(inRow0, at), dot(inRow1, at), dot(inRow2, at), 1.0);
}
#else
void main() { outColour = vec4(1.0, 0.0, 1.0, 1.0); }
#endif
)";

GLuint CompileStage(GLenum stage, bool fine, const std::string& common, const std::string& source, std::string& problem)
{
    std::string head = "#version 330 core\n";
    if (stage == GL_VERTEX_SHADER) head += "#define VERTEX\n";
    if (fine) head += "#define FINE\n";
    head += "#line 1 1\n";
    std::string own = "\n#line 1 2\n"; // so that messages tell the file by its number
    const char* parts[] = {head.c_str(), common.c_str(), own.c_str(), source.c_str()};
    GLuint shader = glCreateShader(stage);
    glShaderSource(shader, 4, parts, nullptr);
    glCompileShader(shader);
    GLint good = 0;
    glGetShaderiv(shader, GL_COMPILE_STATUS, &good);
    if (!good) {
        char text[2000] = "";
        glGetShaderInfoLog(shader, sizeof text, nullptr, text);
        problem += std::string(" (file 1 is common.glsl, file 2 its own)\n") + text;
    }
    return shader;
}

void SetUniform(GLint location, GLenum type, const float* v)
{
    switch (type) {
    case GL_FLOAT: glUniform1fv(location, 1, v); break;
    case GL_FLOAT_VEC2: glUniform2fv(location, 1, v); break;
    case GL_FLOAT_VEC3: glUniform3fv(location, 1, v); break;
    case GL_FLOAT_VEC4: glUniform4fv(location, 1, v); break;
    case GL_FLOAT_MAT4: glUniformMatrix4fv(location, 1, GL_TRUE, v); break;
    case GL_BOOL:
    case GL_INT: glUniform1i(location, GLint(v[0])); break;
    }
}
} // namespace

GlShader::GlShader(const std::string& name, bool fine)
{
    std::string problem;
    if (!Compile(name, fine, problem)) Log::Error("The shader " + name + " can't be used: " + problem);
}
GlShader::~GlShader() { glDeleteProgram(m_program); }

bool GlShader::Compile(const std::string& name, bool fine, std::string& problem)
{
    auto folder = Files::Content() / "shaders";
    auto common = Files::ReadText(folder / "common.glsl");
    auto source = ShaderExists(name) ? Files::ReadText(folder / (name + ".glsl")) : std::nullopt;
    if (!common)
        problem = "content/shaders/common.glsl is missing";
    else if (!source)
        problem = "there is no content/shaders/" + name + ".glsl";

    for (bool standIn : {false, true}) {
        if (standIn) {
            source = kStandIn;
            if (!common) return false;
        } else if (!problem.empty())
            continue;
        GLuint vertex = CompileStage(GL_VERTEX_SHADER, fine, *common, *source, problem);
        GLuint fragment = CompileStage(GL_FRAGMENT_SHADER, fine, *common, *source, problem);
        m_program = glCreateProgram();
        glAttachShader(m_program, vertex);
        glAttachShader(m_program, fragment);
        glLinkProgram(m_program);
        glDeleteShader(vertex);
        glDeleteShader(fragment);
        GLint linked = 0;
        glGetProgramiv(m_program, GL_LINK_STATUS, &linked);
        if (linked) break;
        char text[2000] = "";
        glGetProgramInfoLog(m_program, sizeof text, nullptr, text);
        if (problem.empty()) problem = text;
        glDeleteProgram(std::exchange(m_program, 0));
    }

    FindUniforms();
    return problem.empty();
}

void GlShader::FindUniforms()
{
    GLint count = 0;
    glGetProgramiv(m_program, GL_ACTIVE_UNIFORMS, &count);
    glUseProgram(m_program);
    for (GLint i = 0; i < count; ++i) {
        char text[128] = "";
        GLint size;
        Uniform uniform;
        glGetActiveUniform(m_program, GLuint(i), sizeof text, nullptr, &size, &uniform.type, text);
        uniform.name = text;
        uniform.location = glGetUniformLocation(m_program, text);
        if (uniform.location < 0) continue;
        auto known = std::find_if(std::begin(kFrameUniforms), std::end(kFrameUniforms),
                                  [&](auto& u) { return u.name == uniform.name; });
        if (uniform.name == "picture")
            glUniform1i(uniform.location, kPictureUnit);
        else if (uniform.name == "shadowMap")
            glUniform1i(uniform.location, kShadowUnit);
        else if (uniform.name == "colour")
            m_colour = uniform.location;
        else if (uniform.name == "additive")
            m_additive = uniform.location;
        else if (known != std::end(kFrameUniforms)) {
            uniform.frameValue = reinterpret_cast<const void*>(known->offset);
            m_frame.push_back(uniform);
        } else
            m_material.push_back(uniform);
    }
}

void GlShader::Use(const GlFrameValues& values, uint32_t valuesVersion)
{
    glUseProgram(m_program);
    if (std::exchange(m_seen, valuesVersion) == valuesVersion) return;
    for (auto& uniform : m_frame) {
        auto* at = reinterpret_cast<const char*>(&values) + reinterpret_cast<size_t>(uniform.frameValue);
        SetUniform(uniform.location, uniform.type, reinterpret_cast<const float*>(at));
    }
}

void GlShader::SetMaterial(const Material& material)
{
    if (m_colour >= 0) glUniform4fv(m_colour, 1, &material.colour.r);
    if (m_additive >= 0) glUniform1i(m_additive, material.blend == Material::Blend::Additive);
    for (auto& uniform : m_material) {
        Vector4 value = Rendering().GetVector(uniform.name);
        for (auto& number : material.numbers)
            if (number.name == uniform.name) value = {number.value, 0, 0, 0};
        for (auto& colour : material.colours)
            if (colour.name == uniform.name) value = {colour.value.r, colour.value.g, colour.value.b, colour.value.a};
        SetUniform(uniform.location, uniform.type, &value.x);
    }
}

} // namespace engine
