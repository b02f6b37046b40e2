#include "engine/render/mesh_renderer.h"
#include "engine/app/session.h"

namespace engine {

DESCRIBE(Renderer, Component) { MEMBERS(material, order) }
DESCRIBE(MeshRenderer, Renderer) { MEMBERS(mesh, colour, castsShadow) }
DESCRIBE(Sun, Component) { MEMBERS(colour) }
DESCRIBE(Projector, Component) { MEMBERS(material, size, colour) }

static void Enlist(Drawable* drawable) { Drawable::All().Add(*drawable); }
static void Leave(Drawable* drawable) { Drawable::All().Remove(*drawable); }

static const Asset<Material>& PlainMaterial()
{
    static Session<Asset<Material>> plain([] { return Material::Make("Lit"); });
    return *plain;
}

void Renderer::OnEnable() { Enlist(this); }
void Renderer::OnDisable() { Leave(this); }
Material& Renderer::OwnMaterial()
{
    // Another one may have been put in its place since.
    if (!m_ownMaterial || material != m_ownMaterial)
        material = m_ownMaterial = (material ? material : PlainMaterial())->Copy();
    return *material;
}

Material* Renderer::MaterialOrPlain() const { return (material ? material : PlainMaterial()).Get(); }

void MeshRenderer::AddTo(FramePicture& frame)
{
    if (!mesh) return;
    frame.meshes.push_back(
        {mesh.Get(), MaterialOrPlain(), Owner().LocalToWorld(), colour, Owner().Layer(), order, nullptr, castsShadow});
}

void Sun::OnEnable() { Enlist(this); }
void Sun::OnDisable() { Leave(this); }
void Sun::AddTo(FramePicture& frame)
{
    frame.sunDirection = Owner().Forward();
    frame.sunColour = colour;
}

void Projector::OnEnable() { Enlist(this); }
void Projector::OnDisable() { Leave(this); }
void Projector::AddTo(FramePicture& frame)
{
    static Session<Asset<Material>> spot([] { return Material::Make("Spot", {}, Material::Blend::Transparent); });
    Matrix4 place = Owner().LocalToWorld() * Matrix4::TRS({0, 0.02f, 0}, {}, {size.x, 1, size.y});
    frame.meshes.push_back({BuiltIn(MeshShape::Disc).Get(), (material ? material : *spot).Get(), place, colour,
                            Owner().Layer(), -1, nullptr, false});
}

} // namespace engine
