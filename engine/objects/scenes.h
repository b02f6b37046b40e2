// Scenes: loaded by name, added to those that are there. A load is asked for now and comes alive in the next frame,
// together with all others asked for in this one.
#pragma once
#include "engine/objects/scene_object.h"

namespace engine {

class Scene final : public Object {
    TYPE(Scene)
public:
    enum class State { Pending, Loaded, Going };
    const std::string& Name() const { return m_name; }
    State GetState() const { return m_state; }
    bool IsLoaded() const { return m_state == State::Loaded; }
    const std::vector<std::unique_ptr<SceneObject>>& Roots() const { return m_roots; }

private:
    friend class World;
    friend class SceneObject;
    friend class TemplateBuilder;
    std::string m_name;
    State m_state = State::Pending;
    std::vector<std::unique_ptr<SceneObject>> m_roots;
    bool m_alive = false; // objects added now come alive at once
    bool m_isNeeded = false;
};

namespace Scenes {
// An unknown name is logged as an error and gives none.
Ref<Scene> Load(std::string_view name);
// The game ends with an error when there is no such scene or nothing comes of its file.
Ref<Scene> LoadNeeded(std::string_view name);
bool Exists(std::string_view name);
// Marks the instance: its objects work to the end of the frame. The name may be loaded again at once.
void Unload(Ref<Scene> scene);
// The oldest living instance that is not already going. A load still pending is not touched.
void Unload(std::string_view name);
Ref<Scene> Find(std::string_view name); // as for Unload
std::vector<Ref<Scene>> All();          // living ones, in order of loading
std::vector<Ref<Scene>> Loading();      // asked for in this frame, alive in the next
// Moves the object's root into a scene that is never unloaded.
void KeepAcrossLoads(SceneObject& object);
} // namespace Scenes

// Who knows how to make a scene's objects from its name; set once by the content module.
class SceneSource {
public:
    virtual ~SceneSource() = default;
    virtual bool Has(std::string_view name) = 0;
    virtual std::vector<std::unique_ptr<SceneObject>> Make(std::string_view name) = 0; // not alive yet
};
void SetSceneSource(SceneSource* source);

} // namespace engine
