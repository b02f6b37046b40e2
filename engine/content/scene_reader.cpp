#include "engine/content/scene_reader.h"
#include "engine/app/app.h"
#include "engine/app/session.h"
#include "engine/content/resources.h"
#include "engine/files/files.h"
#include "engine/log/log.h"
#include "engine/objects/template.h"
#include "engine/objects/template_builder.h"
#include <set>

namespace engine {

void SceneReader::Report(const std::string& path, const std::string& what)
{
    problems.push_back(m_file + " " + (path.empty() ? "/" : path) + ": " + what);
}

template<class F> void SceneReader::Try(const std::string& path, F&& make)
{
    auto* current = m_current;
    try {
        make();
    } catch (const std::exception& failure) {
        m_current = current;
        Report(path, std::string("can't be made: ") + failure.what());
    }
}

// --- objects ---------------------------------------------------------------------------------------------------------

std::vector<std::unique_ptr<SceneObject>> SceneReader::ReadObjects(const Json& json)
{
    std::vector<std::unique_ptr<SceneObject>> roots;
    m_roots = &roots;
    if (!json.is_object() || !json.contains("objects") || !json["objects"].is_array())
        Report("", "expects an object with a list \"objects\"");
    else {
        for (auto& [name, value] : json.items())
            if (name != "objects" && name != "note") Report("/" + name, "is unknown here; a scene holds \"objects\"");
        for (size_t i = 0; i < json["objects"].size(); ++i) {
            // Each root is in the list before its components are read, so that all are found by later references.
            auto object = MakeObject(json["objects"][i], "/objects/" + std::to_string(i));
            if (object) roots.push_back(std::move(object));
        }
    }
    ResolvePending();
    m_roots = nullptr;
    return roots;
}

std::unique_ptr<SceneObject> SceneReader::MakeObject(const Json& json, const std::string& path, int layer)
{
    if (!json.is_object()) {
        Report(path, "expects an object");
        return nullptr;
    }
    std::unique_ptr<SceneObject> object;
    if (json.contains("template")) {
        std::string name = json["template"].is_string() ? json["template"].get<std::string>() : "";
        if (auto source = Resources::Load<Template>(name))
            object = TemplateBuilder::CopyTree(source->Root());
        else
            Report(path + "/template", "there is no template \"" + name + "\"");
    }
    if (!object) {
        object = std::make_unique<SceneObject>();
        object->SetLayer(layer);
    }
    Try(path, [&] { ReadObject(*object, json, path); });
    return object;
}

void SceneReader::ReadObject(SceneObject& object, const Json& json, const std::string& path)
{
    static constexpr std::string_view known[] = {"name",     "active", "tag",  "layer",      "position",
                                                 "rotation", "scale",  "rect", "components", "children",
                                                 "template", "set",    "note"};
    auto vector = [&](const char* key, Vector3 value) {
        Read(ValueTypeOf<Vector3>(), &value, json[key], path + "/" + key);
        return value;
    };
    for (auto& [key, value] : json.items()) {
        std::string where = path + "/" + key;
        auto expect = [&](bool fits, const char* what) {
            if (!fits) Report(where, std::string("expects ") + what);
            return fits;
        };
        if (key == "name") {
            if (expect(value.is_string(), "a text")) object.SetName(value.get<std::string>());
        } else if (key == "active") {
            if (expect(value.is_boolean(), "true or false")) TemplateBuilder::SetActive(object, value.get<bool>());
        } else if (key == "tag") {
            std::string tag = value.is_string() ? value.get<std::string>() : "";
            auto& tags = App::Tags();
            if (std::find(tags.begin(), tags.end(), tag) == tags.end())
                Report(where, "there is no tag \"" + tag + "\"");
            else
                object.SetTag(tag);
        } else if (key == "layer") {
            int layer = App::LayerByName(value.is_string() ? value.get<std::string>() : "");
            if (layer < 0)
                Report(where, "there is no layer " + value.dump());
            else
                object.SetLayer(layer);
        } else if (key == "position")
            object.SetLocalPosition(vector("position", {}));
        else if (key == "rotation")
            object.SetLocalEulerAngles(vector("rotation", {}));
        else if (key == "scale")
            object.SetLocalScale(value.is_number() ? Vector3(1, 1, 1) * value.get<float>()
                                                   : vector("scale", {1, 1, 1}));
        else if (key == "rect")
            ReadRect(object, value, where);
        else if (std::find(std::begin(known), std::end(known), key) == std::end(known))
            Report(where, "an object has no \"" + key +
                              "\" (it has: name, active, tag, layer, position, rotation, scale, "
                              "rect, components, children, template, set, note)");
    }
    if (json.contains("components")) ReadComponents(object, json["components"], path + "/components");
    if (json.contains("children")) {
        auto& children = json["children"];
        if (!children.is_array()) Report(path + "/children", "expects a list");
        for (size_t i = 0; children.is_array() && i < children.size(); ++i) {
            auto child = MakeObject(children[i], path + "/children/" + std::to_string(i), object.Layer());
            if (child) TemplateBuilder::AddChild(object, std::move(child));
        }
    }
    if (json.contains("set")) ReadSet(object, json["set"], path + "/set");
}

void SceneReader::ReadRect(SceneObject& object, const Json& json, const std::string& path)
{
    auto& rect = object.MakeRect();
    if (!json.is_object()) {
        Report(path, "expects an object");
        return;
    }
    Vector2 min = rect.AnchorMin(), max = rect.AnchorMax(), pivot = rect.Pivot(), position = rect.AnchoredPosition(),
            size = rect.Size(), offsetMin, offsetMax;
    auto read = [&](const char* key, Vector2& value) {
        return json.contains(key) && Read(ValueTypeOf<Vector2>(), &value, json[key], path + "/" + key);
    };
    for (auto& [key, value] : json.items()) {
        static constexpr std::string_view known[] = {"anchorMin", "anchorMax", "anchor",    "pivot",
                                                     "position",  "size",      "offsetMin", "offsetMax"};
        if (std::find(std::begin(known), std::end(known), key) == std::end(known))
            Report(path + "/" + key,
                   "a rect has no \"" + key +
                       "\" (it has: anchorMin, anchorMax, anchor, pivot, position, size, offsetMin, offsetMax)");
    }
    if (read("anchor", min)) max = min;
    read("anchorMin", min);
    read("anchorMax", max);
    read("pivot", pivot);
    // Stretched rectangles fill what lies between their anchors unless told otherwise.
    if (!json.contains("size") && (json.contains("anchorMin") || json.contains("anchorMax"))) {
        if (min.x != max.x) size.x = 0;
        if (min.y != max.y) size.y = 0;
    }
    read("position", position);
    read("size", size);
    rect.SetAnchors(min, max);
    rect.SetPivot(pivot);
    rect.SetAnchoredPosition(position);
    rect.SetSize(size);
    bool lower = read("offsetMin", offsetMin), upper = read("offsetMax", offsetMax);
    if (lower || upper) rect.SetOffsets(lower ? offsetMin : rect.OffsetMin(), upper ? offsetMax : rect.OffsetMax());
}

// --- components ------------------------------------------------------------------------------------------------------

void SceneReader::ReadComponents(SceneObject& object, const Json& json, const std::string& path)
{
    if (!json.is_array()) {
        Report(path, "expects a list");
        return;
    }
    std::vector<std::pair<Component*, size_t>> made;
    for (size_t i = 0; i < json.size(); ++i) {
        std::string where = path + "/" + std::to_string(i);
        std::string name = json[i].is_object() && json[i].contains("type") && json[i]["type"].is_string()
                               ? json[i]["type"].get<std::string>()
                               : "";
        auto* type = Types::Find(name);
        if (!type || !type->create || !type->Is(TypeOf<Component>()))
            Report(where, "there is no component type \"" + name + "\"");
        else
            Try(where, [&] { made.emplace_back(&TemplateBuilder::AddComponent(object, *type), i); });
    }
    for (auto& entry : made) {
        std::string where = path + "/" + std::to_string(entry.second);
        Try(where, [&] { ReadComponentFields(*entry.first, json[entry.second], where, true); });
    }
}

void SceneReader::ReadComponentFields(Component& component, const Json& json, const std::string& path, bool typed)
{
    auto* before = std::exchange(m_current, &component.Owner());
    Json fields = Json::object();
    for (auto& [key, value] : json.items()) {
        if ((typed && key == "type") || key == "note") continue;
        if (key == "enabled") {
            if (value.is_boolean())
                TemplateBuilder::SetEnabled(component, value.get<bool>());
            else
                Report(path + "/enabled", "expects true or false");
        } else
            fields[key] = value;
    }
    ReadFields(component.GetType(), static_cast<Object*>(&component), fields, path);
    m_current = before;
}

// "Label:Text": { fields } changes a component below, "Label": { active, rect, ... } the object itself.
void SceneReader::ReadSet(SceneObject& root, const Json& json, const std::string& path)
{
    if (!json.is_object()) {
        Report(path, "expects an object");
        return;
    }
    for (auto& [target, changes] : json.items()) {
        std::string where = path + "/" + target, problem;
        Object* found = Find(&root, target, nullptr, problem);
        if (!found)
            Report(where, problem);
        else if (!changes.is_object())
            Report(where, "expects an object");
        else if (auto* object = dynamic_cast<SceneObject*>(found))
            ReadObject(*object, changes, where);
        else
            ReadComponentFields(*static_cast<Component*>(found), changes, where, false);
    }
}

// --- references ------------------------------------------------------------------------------------------------------

SceneObject* SceneReader::Walk(SceneObject* from, std::string_view path)
{
    SceneObject* at = from;
    bool rooted = path.starts_with('/');
    if (rooted) {
        path.remove_prefix(1);
        at = nullptr;
    }
    while (!path.empty()) {
        auto slash = path.find('/');
        auto name = path.substr(0, slash);
        path = slash == path.npos ? std::string_view() : path.substr(slash + 1);
        if (rooted) {
            rooted = false;
            if (m_roots)
                for (auto& root : *m_roots)
                    if (root->Name() == name) {
                        at = root.get();
                        break;
                    }
        } else if (name == "..")
            at = at->Parent().Get();
        else
            at = at->FindChild(name).Get();
        if (!at) return nullptr;
    }
    return at;
}

Object* SceneReader::Find(SceneObject* from, std::string_view text, const TypeInfo* wanted, std::string& problem)
{
    auto colon = text.find(':');
    SceneObject* object = from ? Walk(from, text.substr(0, colon)) : nullptr;
    if (!object) {
        problem = "there is no object \"" + std::string(text.substr(0, colon)) + "\"" +
                  (from ? " from \"" + from->Path() + "\"" : "");
        return nullptr;
    }
    bool any = !wanted || wanted->Is(TypeOf<SceneObject>()) || wanted == &ObjectType();
    if (colon == text.npos && any) return object;
    std::string_view name = colon == text.npos ? std::string_view() : text.substr(colon + 1);
    int number = 1;
    if (auto hash = name.find('#'); hash != name.npos) {
        number = std::atoi(std::string(name.substr(hash + 1)).c_str());
        name = name.substr(0, hash);
    }
    auto* type = name.empty() ? wanted : Types::Find(name);
    for (auto& component : object->Components()) {
        // An interface has no name of its own: whether the component fits is seen when it is handed over.
        bool fits = type ? component->GetType().Is(*type) : false;
        if (fits && --number == 0) return component.get();
    }
    problem = "\"" + object->Path() + "\" has no component " + (type ? std::string(type->Name()) : std::string(name));
    return nullptr;
}

bool SceneReader::ReadReference(const ValueType& type, void* at, const std::string& text, const std::string& path)
{
    if (&type == &ValueTypeOf<Curve>()) {
        auto asset = Resources::Load<CurveAsset>(text);
        if (!asset) Report(path, "there is no curve \"" + text + "\"");
        if (asset) *static_cast<Curve*>(at) = asset->curve;
        return bool(asset);
    }
    if (type.kind == Kind::Asset) {
        if (text.empty()) return type.setObject(at, nullptr);
        auto asset = Resources::Load(text, *type.target());
        if (!asset) Report(path, "there is no " + std::string(type.target()->Name()) + " \"" + text + "\"");
        return asset && type.setObject(at, asset.Get());
    }
    auto use = [this, at, &type, path, text](Object* found) {
        if (!type.setObject(at, found)) Report(path, "\"" + text + "\" is no " + std::string(type.target()->Name()));
    };
    m_pending.push_back({text, path, m_current, use, type.target()});
    return true;
}

void SceneReader::ReadCallback(CallbackList& list, const Json& json, const std::string& path)
{
    for (auto& [key, value] : json.items())
        if (key != "target" && key != "call" && key != "value")
            Report(path + "/" + key, "a callback has no \"" + key + "\" (it has: target, call, value)");
    if (!json.contains("target") || !json["target"].is_string() || !json.contains("call") ||
        !json["call"].is_string()) {
        Report(path, "a callback needs the texts \"target\" and \"call\"");
        return;
    }
    std::string name = json["call"].get<std::string>();
    std::optional<Json> constant;
    if (json.contains("value")) constant = json["value"];
    auto* from = m_current;
    auto use = [this, &list, name, constant, path, from](Object* found) {
        auto* method = found->GetType().FindMethod(name, constant ? 1 : 0);
        if (!method && !constant) method = found->GetType().FindMethod(name, 1); // takes what the list fires
        if (!method) {
            Report(path, found->GetType().FullName() + " has no method \"" + name + "\" " +
                             (constant ? "with one parameter" : "without parameters or with one"));
            return;
        }
        CallbackList::Authored entry{found, method, {}, constant.has_value()};
        if (constant) {
            if (auto* type = method->parameters[0]()) {
                std::vector<std::max_align_t> room(type->size / sizeof(std::max_align_t) + 1);
                type->construct(room.data());
                auto* before = std::exchange(m_current, from);
                size_t pending = m_pending.size();
                if (Read(*type, room.data(), *constant, path + "/value")) {
                    for (size_t i = pending; i < m_pending.size(); ++i) Resolve(m_pending[i]);
                    m_pending.resize(pending);
                    entry.constant =
                        type->kind == Kind::Reference ? Value(type->getObject(room.data())) : Value(*type, room.data());
                }
                m_current = before;
                type->destroy(room.data());
            }
        }
        list.AddAuthored(std::move(entry));
    };
    m_pending.push_back({json["target"].get<std::string>(), path + "/target", m_current, use});
}

void SceneReader::Resolve(const Pending& pending)
{
    std::string problem;
    if (pending.text.empty() && pending.wanted && pending.wanted != &ObjectType()) return pending.use(nullptr);
    if (Object* found = Find(pending.from, pending.text, pending.wanted, problem))
        pending.use(found);
    else
        Report(pending.path, problem);
}

void SceneReader::ResolvePending()
{
    for (size_t i = 0; i < m_pending.size(); ++i) {
        auto pending = m_pending[i]; // resolving may add more
        Resolve(pending);
    }
    m_pending.clear();
}

static bool ReadCallbackList(JsonReader& reader, void* at, const Json& json, const std::string& path)
{
    auto* scene = dynamic_cast<SceneReader*>(&reader);
    if (!scene || !json.is_array()) {
        reader.Report(path, "expects a list of callbacks: { \"target\": ..., \"call\": ... }");
        return false;
    }
    for (size_t i = 0; i < json.size(); ++i)
        scene->ReadCallback(*static_cast<CallbackList*>(at), json[i], path + "/" + std::to_string(i));
    return true;
}
static const JsonForm s_callbacks(&ValueTypeOf<CallbackList>(), &ReadCallbackList, [](const void*) { return Json(); });

// --- data assets -----------------------------------------------------------------------------------------------------

Asset<AssetObject> SceneReader::ReadAsset(const Json& json)
{
    std::string name =
        json.is_object() && json.contains("type") && json["type"].is_string() ? json["type"].get<std::string>() : "";
    auto* type = Types::Find(name);
    if (!type || !type->create || !type->Is(TypeOf<AssetObject>())) {
        Report("/type", "there is no asset type \"" + name + "\"");
        return nullptr;
    }
    std::shared_ptr<AssetObject> asset(static_cast<AssetObject*>(type->create()));
    Json fields = json;
    fields.erase("type");
    fields.erase("note");
    ReadFields(*type, static_cast<Object*>(asset.get()), fields, "");
    ResolvePending();
    return asset;
}

// --- files -----------------------------------------------------------------------------------------------------------

namespace {
struct Theme {
    Json values = Json::object();
    bool isBroken = false; // told once; what asks for its values keeps the defaults without a word
};
Session<Theme> s_theme([] {
    Theme theme;
    auto file = Files::Content() / "theme.json";
    std::string reason = "expects an object";
    auto text = Files::ReadText(file);
    auto json = text ? ParseJson(*text, &reason) : Json::object();
    if (json && json->is_object())
        theme.values = std::move(*json);
    else {
        Log::Error(file.string() + ": " + reason);
        theme.isBroken = true;
    }
    return theme;
});
} // namespace

// False when the value is asked for and not there.
static bool FillInTheme(Json& json, const std::string& path, const std::function<void(std::string)>& report)
{
    if (json.is_structured()) {
        std::set<std::string> missing;
        for (auto& [key, value] : json.items())
            if (!FillInTheme(value, path + "/" + key, report)) missing.insert(key);
        if (missing.empty() || json.is_array()) return true;
        Json rest = Json::object(); // the fields concerned keep their defaults
        for (auto& [key, value] : json.items())
            if (!missing.contains(key)) rest[key] = value;
        json = std::move(rest);
        return true;
    }
    if (!json.is_string() || !json.get_ref<const std::string&>().starts_with('$')) return true;
    auto name = json.get<std::string>().substr(1);
    auto value = s_theme->values.find(name);
    if (value == s_theme->values.end()) {
        if (!s_theme->isBroken) report(path + ": theme.json has no \"" + name + "\"");
        return false;
    }
    json = *value;
    return true;
}

std::optional<Json> ReadJsonFile(const std::filesystem::path& file, std::vector<std::string>& problems)
{
    auto text = Files::ReadText(file);
    std::string reason = "can't be read";
    std::optional<Json> json;
    if (text) json = ParseJson(*text, &reason);
    if (!json)
        problems.push_back(file.string() + ": " + reason);
    else if (text->find("\"$") != text->npos)
        FillInTheme(*json, "", [&](std::string problem) { problems.push_back(file.string() + " " + problem); });
    return json;
}

} // namespace engine
