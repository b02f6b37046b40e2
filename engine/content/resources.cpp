#include "engine/content/resources.h"
#include "engine/app/app.h"
#include "engine/app/frame.h"
#include "engine/app/session.h"
#include "engine/content/scene_reader.h"
#include "engine/files/files.h"
#include "engine/log/log.h"
#include "engine/objects/scenes.h"
#include "engine/objects/template.h"
#include <map>
#include <set>

namespace engine {

DESCRIBE(TextAsset, AssetObject) { MEMBERS(text) }
DESCRIBE(CurveAsset, AssetObject) { MEMBERS(curve) }

ResourceKind::ResourceKind(std::string_view ending, const TypeInfo& (*type)(), LoadFunction load)
    : ending(ending), type(type), load(load), next(first)
{
    first = this;
}

BuiltInResources::BuiltInResources(const TypeInfo& (*type)(), MakeFunction make) : type(type), make(make), next(first)
{
    first = this;
}

std::filesystem::path Content::Folder() { return Files::Content(); }

// --- the cache -------------------------------------------------------------------------------------------------------

namespace {
struct Cached {
    Asset<AssetObject> asset;
    const ResourceKind* kind; // none: put there by code
};
struct Cache {
    std::map<std::string, std::vector<Cached>, std::less<>> assets; // several kinds may share a path
    std::set<std::string> loading;                                  // a template that contains itself would never end
};
Session<Cache> s_cache;

Asset<AssetObject> LoadFile(const ResourceKind& kind, const std::string& path, std::vector<std::string>& problems)
{
    std::string key = path + std::string(kind.ending);
    auto file = Content::Folder() / "resources" / key;
    if (!Files::Exists(file)) return nullptr;
    if (!s_cache->loading.insert(key).second) {
        problems.push_back(file.string() + ": contains itself");
        return nullptr;
    }
    struct Loading {
        const std::string& key;
        ~Loading() { s_cache->loading.erase(key); } // also when there is no memory left
    } loading{key};
    auto asset = kind.load(file, problems);
    if (asset) {
        asset->SetName(path);
        s_cache->assets[path].push_back({asset, &kind});
    }
    return asset;
}
} // namespace

namespace Resources {
bool IsSafePath(std::string_view path)
{
    if (path.empty() || path.front() == '/' || path.find('\\') != path.npos || path.find('\0') != path.npos)
        return false;
    while (!path.empty()) {
        auto slash = path.find('/');
        auto part = path.substr(0, slash);
        if (part.empty() || part == "." || part == "..") return false;
        path = slash == path.npos ? std::string_view() : path.substr(slash + 1);
    }
    return true;
}

Asset<AssetObject> Load(std::string_view path, const TypeInfo& type)
{
    if (!IsSafePath(path)) return nullptr;
    std::vector<const ResourceKind*> loaded; // hold something else under this path
    if (auto known = s_cache->assets.find(path); known != s_cache->assets.end())
        for (auto& [asset, kind] : known->second) {
            if (asset->GetType().Is(type)) return asset;
            loaded.push_back(kind);
        }
    for (auto* kind = ResourceKind::first; kind; kind = kind->next) {
        // A kind of a common base may hold the wanted class; it is only known once loaded.
        if (!kind->type().Is(type) && !type.Is(kind->type())) continue;
        if (std::find(loaded.begin(), loaded.end(), kind) != loaded.end()) continue;
        std::vector<std::string> problems;
        auto asset = LoadFile(*kind, std::string(path), problems);
        for (auto& problem : problems) Log::Error(problem);
        if (asset && asset->GetType().Is(type)) return asset;
    }
    for (auto* builtIn = BuiltInResources::first; builtIn; builtIn = builtIn->next)
        if (builtIn->type().Is(type))
            if (auto asset = builtIn->make(path)) return asset;
    return nullptr;
}

std::vector<std::string> TextsIn(std::string_view path)
{
    std::vector<std::string> texts, problems; // these are told when it is loaded
    auto file = Content::Folder() / "resources" / (std::string(path) + ".asset.json");
    if (auto json = IsSafePath(path) ? ReadJsonFile(file, problems) : std::nullopt)
        for (auto& value : json->flatten())
            if (value.is_string()) texts.push_back(value);
    return texts;
}

void Release(std::string_view path)
{
    if (auto known = s_cache->assets.find(path); known != s_cache->assets.end()) s_cache->assets.erase(known);
}
void ReleaseUnused()
{
    // What goes may have held others.
    for (bool more = true; more;) {
        more = false;
        for (auto entry = s_cache->assets.begin(); entry != s_cache->assets.end();) {
            size_t gone =
                std::erase_if(entry->second, [](auto& cached) { return cached.asset.Shared().use_count() == 1; });
            more = more || gone;
            entry = entry->second.empty() ? s_cache->assets.erase(entry) : std::next(entry);
        }
    }
}
std::vector<Asset<AssetObject>> Loaded()
{
    std::vector<Asset<AssetObject>> all;
    for (auto& [path, assets] : s_cache->assets)
        for (auto& cached : assets) all.push_back(cached.asset);
    return all;
}
void Put(std::string_view path, Asset<AssetObject> asset)
{
    asset->SetName(std::string(path));
    s_cache->assets[std::string(path)].push_back({std::move(asset), nullptr});
}
} // namespace Resources

// --- kinds -----------------------------------------------------------------------------------------------------------

static Asset<AssetObject> LoadTemplate(const std::filesystem::path& file, std::vector<std::string>& problems)
{
    auto json = ReadJsonFile(file, problems);
    if (!json) return nullptr;
    SceneReader reader(file.string());
    auto roots = reader.ReadObjects(*json);
    problems.insert(problems.end(), reader.problems.begin(), reader.problems.end());
    if (roots.size() != 1) {
        problems.push_back(file.string() + " /objects: a template has exactly one root");
        return nullptr;
    }
    return std::make_shared<Template>(std::move(roots[0]));
}
static Asset<AssetObject> LoadData(const std::filesystem::path& file, std::vector<std::string>& problems)
{
    auto json = ReadJsonFile(file, problems);
    if (!json) return nullptr;
    SceneReader reader(file.string());
    auto asset = reader.ReadAsset(*json);
    problems.insert(problems.end(), reader.problems.begin(), reader.problems.end());
    return asset;
}
static Asset<AssetObject> LoadText(const std::filesystem::path& file, std::vector<std::string>& problems)
{
    auto text = Files::ReadText(file);
    if (!text) {
        problems.push_back(file.string() + ": can't be read");
        return nullptr;
    }
    auto asset = std::make_shared<TextAsset>();
    asset->text = std::move(*text);
    return asset;
}

static Asset<AssetObject> LoadCurve(const std::filesystem::path& file, std::vector<std::string>& problems)
{
    auto json = ReadJsonFile(file, problems);
    if (!json) return nullptr;
    SceneReader reader(file.string());
    auto asset = std::make_shared<CurveAsset>();
    reader.Read(ValueTypeOf<Curve>(), &asset->curve, *json, "");
    problems.insert(problems.end(), reader.problems.begin(), reader.problems.end());
    return asset;
}

static const ResourceKind s_kinds[] = {
    {".template.json", &TypeOf<Template>, &LoadTemplate},
    {".asset.json", &TypeOf<AssetObject>, &LoadData},
    {".curve.json", &TypeOf<CurveAsset>, &LoadCurve},
    {".txt", &TypeOf<TextAsset>, &LoadText},
    {".csv", &TypeOf<TextAsset>, &LoadText},
};

// --- scenes ----------------------------------------------------------------------------------------------------------

namespace {
class SceneFiles final : public SceneSource {
public:
    static std::filesystem::path FileOf(std::string_view name)
    {
        return Content::Folder() / "scenes" / (std::string(name) + ".json");
    }
    bool Has(std::string_view name) override
    {
        if (!Resources::IsSafePath(name)) return false;
        if (Files::Exists(FileOf(name))) return true;
        if (!Files::FolderExists(Content::Folder()))
            App::Fail("The game's content is gone from " + Content::Folder().string());
        return false;
    }
    std::vector<std::unique_ptr<SceneObject>> Make(std::string_view name) override
    {
        std::vector<std::string> problems;
        auto objects = MakeChecked(FileOf(name), problems);
        if (objects.empty() && problems.size() == 1) throw std::runtime_error(problems[0]); // nothing could be read
        for (auto& problem : problems) Log::Error(problem);
        return objects;
    }
    std::vector<std::unique_ptr<SceneObject>> MakeChecked(const std::filesystem::path& file,
                                                          std::vector<std::string>& problems)
    {
        auto json = Parsed(file, problems);
        if (!json) return {};
        SceneReader reader(file.string());
        auto objects = reader.ReadObjects(*json);
        problems.insert(problems.end(), reader.problems.begin(), reader.problems.end());
        return objects;
    }

private:
    // Pages come and go as scenes of their own: each file is parsed once.
    const Json* Parsed(const std::filesystem::path& file, std::vector<std::string>& problems)
    {
        auto known = m_parsed.find(file.string());
        if (known == m_parsed.end()) {
            auto json = ReadJsonFile(file, problems);
            if (!json) return nullptr;
            known = m_parsed.emplace(file.string(), std::move(*json)).first;
        }
        return &known->second;
    }
    std::map<std::string, Json> m_parsed;
};
Session<SceneFiles> s_scenes;
const EnginePart s_part(
    "content", [] { SetSceneSource(&*s_scenes); }, [] { SetSceneSource(nullptr); }, -10);
} // namespace

static std::vector<std::filesystem::path> FilesBelow(const std::filesystem::path& folder)
{
    std::vector<std::filesystem::path> files = Files::List(folder);
    for (auto& inner : Files::ListFolders(folder)) {
        auto more = FilesBelow(inner);
        files.insert(files.end(), more.begin(), more.end());
    }
    return files;
}

static void LookOver(const SceneObject& root, const std::filesystem::path& file, std::vector<std::string>& problems)
{
    auto report = [&](const SceneObject& object, const std::string& problem) {
        problems.push_back(file.string() + " " + object.Path() + ": " + problem);
    };
    for (auto* check = ContentCheck::first; check; check = check->next) check->check(root, report);
}

std::vector<std::string> Content::Check()
{
    std::vector<std::string> problems;
    auto add = [&](std::vector<std::string>& found) { problems.insert(problems.end(), found.begin(), found.end()); };
    auto resources = Folder() / "resources";
    for (auto& file : FilesBelow(resources)) {
        std::string path = file.lexically_relative(resources).string();
        for (auto* kind = ResourceKind::first; kind; kind = kind->next) {
            if (!path.ends_with(kind->ending)) continue;
            std::vector<std::string> found;
            Resources::Release(path.substr(0, path.size() - kind->ending.size()));
            auto asset = LoadFile(*kind, path.substr(0, path.size() - kind->ending.size()), found);
            if (auto tree = asset.As<Template>()) LookOver(tree->Root(), file, found);
            add(found);
        }
    }
    for (auto& file : FilesBelow(Folder() / "scenes")) {
        std::vector<std::string> found;
        for (auto& root : s_scenes->MakeChecked(file, found)) LookOver(*root, file, found);
        add(found);
    }
    return problems;
}

} // namespace engine
