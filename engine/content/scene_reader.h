// Reads object trees from JSON: scenes, templates and data assets. docs/content.md describes the files.
#pragma once
#include "engine/json/json.h"
#include "engine/objects/callback_list.h"
#include "engine/objects/component.h"
#include <filesystem>
#include <nlohmann/json.hpp>

namespace engine {

class SceneReader final : public JsonReader {
public:
    explicit SceneReader(std::string file) : m_file(std::move(file)) {}

    // Everything that can be made of the file; what is wrong stands in `problems`, each with file and place.
    std::vector<std::unique_ptr<SceneObject>> ReadObjects(const Json& json);
    Asset<AssetObject> ReadAsset(const Json& json);
    std::vector<std::string> problems;

    void Report(const std::string& path, const std::string& what) override;
    bool ReadReference(const ValueType& type, void* at, const std::string& text, const std::string& path) override;
    void ReadCallback(CallbackList& list, const Json& json, const std::string& path);

private:
    struct Pending { // read once the whole tree stands
        std::string text, path;
        SceneObject* from;
        std::function<void(Object*)> use;
        const TypeInfo* wanted = nullptr; // none: whatever the text names
    };
    // What throws costs its own entry, not the scene.
    template<class F> void Try(const std::string& path, F&& make);
    void ReadObject(SceneObject& object, const Json& json, const std::string& path);
    // The layer is the parent's: it holds unless the entry names another or begins as a template.
    std::unique_ptr<SceneObject> MakeObject(const Json& json, const std::string& path, int layer = 0);
    void ReadComponents(SceneObject& object, const Json& json, const std::string& path);
    void ReadComponentFields(Component& component, const Json& json, const std::string& path, bool typed);
    void ReadRect(SceneObject& object, const Json& json, const std::string& path);
    void ReadSet(SceneObject& root, const Json& json, const std::string& path);
    SceneObject* Walk(SceneObject* from, std::string_view path);
    Object* Find(SceneObject* from, std::string_view text, const TypeInfo* wanted, std::string& problem);
    void Resolve(const Pending& pending);
    void ResolvePending();

    std::string m_file;
    std::vector<std::unique_ptr<SceneObject>>* m_roots = nullptr;
    SceneObject* m_current = nullptr; // whose fields are being read
    std::vector<Pending> m_pending;
};

// The file as JSON, or one problem. A text "$name" in it stands for the value of that name in theme.json, the file at
// the top of the content folder that keeps colours, sizes and distances in one place.
std::optional<Json> ReadJsonFile(const std::filesystem::path& file, std::vector<std::string>& problems);

} // namespace engine
