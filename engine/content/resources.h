// Resources: everything under content/resources, by its path without extension. Loaded once, then the same object each
// time, for as long as the engine runs or until it is released.
#pragma once
#include "engine/maths/curve.h"
#include "engine/reflect/declare.h"
#include <filesystem>

namespace engine {

class SceneObject;

namespace Resources {
// None when absent, of another type or broken (broken content is logged). Paths are case-sensitive and stay inside the
// folder: a rooted one, "..", or a backslash gives none.
Asset<AssetObject> Load(std::string_view path, const TypeInfo& type);
template<class T> Asset<T> Load(std::string_view path) { return Load(path, TypeOf<T>()).template As<T>(); }

// The texts in a data file, paths among them: for who loads what it names piece by piece, before the file itself.
std::vector<std::string> TextsIn(std::string_view path);
bool IsSafePath(std::string_view path);
void Release(std::string_view path); // the cache's hold on it; whoever holds the asset keeps it
void ReleaseUnused();                // all that nobody else holds
std::vector<Asset<AssetObject>> Loaded();
// Puts an asset made by code under a path, for tests and generated content.
void Put(std::string_view path, Asset<AssetObject> asset);
} // namespace Resources

// How files of one ending become assets: a static object beside the asset's class.
struct ResourceKind {
    using LoadFunction = Asset<AssetObject> (*)(const std::filesystem::path& file, std::vector<std::string>& problems);
    // `type` may be a common base: the loaded asset is asked for its own class.
    ResourceKind(std::string_view ending, const TypeInfo& (*type)(), LoadFunction load);
    std::string_view ending; // ".template.json"
    const TypeInfo& (*type)();
    LoadFunction load;
    const ResourceKind* next;
    static inline constinit const ResourceKind* first = nullptr;
};

// Assets of a class that need no file: asked when there is none of that path. None when it has no such asset either.
struct BuiltInResources {
    using MakeFunction = Asset<AssetObject> (*)(std::string_view path);
    BuiltInResources(const TypeInfo& (*type)(), MakeFunction make);
    const TypeInfo& (*type)();
    MakeFunction make;
    const BuiltInResources* next;
    static inline constinit const BuiltInResources* first = nullptr;
};

// A further look at every object tree of scenes and templates when all of content is checked: a static object. The tree
// is never alive.
struct ContentCheck {
    using Report = std::function<void(const SceneObject& object, const std::string& problem)>;
    explicit ContentCheck(void (*check)(const SceneObject& root, const Report& report)) : check(check), next(first)
    {
        first = this;
    }
    void (*check)(const SceneObject& root, const Report& report);
    const ContentCheck* next;
    static inline constinit const ContentCheck* first = nullptr;
};

// A curve of its own, ".curve.json". A field of the type Curve takes its path in place of keys; all who do share them.
class CurveAsset final : public AssetObject {
    TYPE(CurveAsset)
public:
    Curve curve;
};

// A plain text, ".txt" or ".csv".
class TextAsset final : public AssetObject {
    TYPE(TextAsset)
public:
    std::string text;
};

namespace Content {
// Loads every scene and resource and tells all that is wrong, each with file and place. For the check in CI.
std::vector<std::string> Check();
std::filesystem::path Folder();
} // namespace Content

} // namespace engine
