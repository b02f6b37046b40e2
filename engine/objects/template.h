// Template: an object tree loaded from content that is never alive. No hooks run and no scene search finds it; its
// components may be read and even written. Copy(template->Root(), parent) makes a living one.
#pragma once
#include "engine/objects/component.h"
#include "engine/reflect/asset.h"

namespace engine {

class Template final : public AssetObject {
    TYPE(Template)
public:
    Template() = default;
    explicit Template(std::unique_ptr<SceneObject> root) : m_root(std::move(root)) {}
    SceneObject& Root() const { return *m_root; }
    template<class T> Ref<T> Get() const { return m_root->Get<T>(); }

private:
    std::unique_ptr<SceneObject> m_root;
};

} // namespace engine
