#include "engine/animation/animator_controller.h"
#include "engine/animation/animator.h"
#include "engine/base/number.h"
#include "engine/content/resources.h"
#include "engine/content/scene_reader.h"

namespace engine {

DESCRIBE(StateHook) {}
DESCRIBE(AnimatorController, AssetObject) { MEMBERS(layers) }

bool AnimatorCondition::Holds(double now) const
{
    switch (test) {
    case IsSet: return now != 0;
    case IsNotSet: return now == 0;
    case Greater: return now > value;
    case Less: return now < value;
    case Equal: return now == value;
    case NotEqual: return now != value;
    }
    return false;
}

int AnimatorLayer::FindState(std::string_view state) const
{
    auto found = std::ranges::find(states, state, &AnimatorState::name);
    return found == states.end() ? -1 : int(found - states.begin());
}

int AnimatorController::FindParameter(int hash) const
{
    auto found = std::ranges::lower_bound(m_parameters, hash, {}, &AnimatorParameter::hash);
    return found != m_parameters.end() && found->hash == hash ? int(found - m_parameters.begin()) : -1;
}

// --- files -----------------------------------------------------------------------------------------------------------

void AnimatorController::ReadParameters(JsonReader& reader, const Json& json)
{
    for (auto& [name, value] : json.items()) {
        AnimatorParameter parameter{name, Animator::Hash(name)};
        if (value.is_boolean()) {
            parameter.kind = AnimatorParameter::Bool;
            parameter.value = value.get<bool>();
        } else if (value.is_number()) {
            parameter.kind = value.is_number_integer() ? AnimatorParameter::Integer : AnimatorParameter::Float;
            parameter.value = value.get<double>();
        } else if (value != "trigger")
            reader.Report("/parameters/" + name, "expects \"trigger\", a flag or a number to start with");
        m_parameters.push_back(std::move(parameter));
    }
    std::ranges::sort(m_parameters, {}, &AnimatorParameter::hash);
    for (size_t i = 1; i < m_parameters.size(); ++i)
        if (m_parameters[i].hash == m_parameters[i - 1].hash)
            reader.Report("/parameters/" + m_parameters[i].name,
                          "has the same hash as " + m_parameters[i - 1].name + ": give one another name");
}

bool AnimatorController::ReadCondition(AnimatorCondition& condition, std::string_view text, std::string& problem) const
{
    using Test = AnimatorCondition::Test;
    auto trimmed = [](std::string_view part) {
        while (part.starts_with(' ')) part.remove_prefix(1);
        while (part.ends_with(' ')) part.remove_suffix(1);
        return part;
    };
    std::string_view name = text;
    static constexpr std::pair<std::string_view, Test> signs[] = {
        {"!=", Test::NotEqual}, {"=", Test::Equal}, {">", Test::Greater}, {"<", Test::Less}};
    for (auto& [sign, test] : signs) {
        auto at = text.find(sign);
        if (at == text.npos) continue;
        auto number = Parse<double>(text.substr(at + sign.size()));
        if (!number) {
            problem = "expects a number after " + std::string(sign);
            return false;
        }
        condition.test = test;
        condition.value = *number;
        name = text.substr(0, at);
        break;
    }
    if (name.starts_with('!')) {
        condition.test = Test::IsNotSet;
        name.remove_prefix(1);
    }
    condition.parameter = FindParameter(Animator::Hash(trimmed(name)));
    if (condition.parameter < 0) problem = "there is no parameter \"" + std::string(trimmed(name)) + "\"";
    return condition.parameter >= 0;
}

int AnimatorController::FindNumber(JsonReader& reader, const std::string& name, const std::string& path) const
{
    if (name.empty()) return -1;
    int found = FindParameter(Animator::Hash(name));
    if (found < 0) reader.Report(path, "there is no parameter \"" + name + "\"");
    return found;
}

void AnimatorController::Connect(JsonReader& reader, AnimatorLayer& layer, AnimatorTransition& transition,
                                 const std::string& path)
{
    transition.target = layer.FindState(transition.to);
    if (transition.target < 0) {
        reader.Report(path + "/to", "the layer has no state \"" + transition.to + "\"");
        transition.target = 0;
    }
    for (size_t i = 0; i < transition.when.size(); ++i) {
        AnimatorCondition condition;
        std::string problem;
        if (ReadCondition(condition, transition.when[i], problem))
            transition.conditions.push_back(condition);
        else
            reader.Report(path + "/when/" + std::to_string(i), problem);
    }
    if (transition.when.empty() && !transition.afterClip)
        reader.Report(path, "would be taken at once: it needs \"when\" or \"afterClip\"");
}

Asset<AnimatorController> AnimatorController::Read(JsonReader& reader, const Json& json)
{
    auto controller = std::make_shared<AnimatorController>();
    Json fields = json;
    if (json.is_object() && json.contains("parameters")) {
        controller->ReadParameters(reader, json["parameters"]);
        fields.erase("parameters");
    }
    reader.ReadFields(controller->GetType(), static_cast<Object*>(controller.get()), fields, "");
    for (size_t l = 0; l < controller->layers.size(); ++l) {
        auto& layer = controller->layers[l];
        std::string path = "/layers/" + std::to_string(l);
        if (layer.states.empty()) reader.Report(path, "has no states");
        for (auto& state : layer.states)
            if (state.name.empty() && state.clip) state.name = state.clip->ShortName();
        auto connect = [&](std::vector<AnimatorTransition>& transitions, const std::string& where) {
            for (size_t t = 0; t < transitions.size(); ++t)
                controller->Connect(reader, layer, transitions[t], where + "/" + std::to_string(t));
        };
        connect(layer.any, path + "/any");
        for (size_t s = 0; s < layer.states.size(); ++s) {
            auto& state = layer.states[s];
            std::string where = path + "/states/" + std::to_string(s);
            state.speedParameter = controller->FindNumber(reader, state.speedBy, where + "/speedBy");
            state.placeParameter = controller->FindNumber(reader, state.placeBy, where + "/placeBy");
            connect(state.transitions, where + "/transitions");
        }
    }
    std::erase_if(controller->layers, [](auto& layer) { return layer.states.empty(); });
    return controller;
}

namespace {
Asset<AssetObject> LoadController(const std::filesystem::path& file, std::vector<std::string>& problems)
{
    auto json = ReadJsonFile(file, problems);
    if (!json) return nullptr;
    SceneReader reader(file.string());
    auto controller = AnimatorController::Read(reader, *json);
    problems.insert(problems.end(), reader.problems.begin(), reader.problems.end());
    return controller;
}

// { "type": "...", fields }
bool ReadHook(JsonReader& reader, void* at, const Json& json, const std::string& path)
{
    std::string name =
        json.is_object() && json.contains("type") && json["type"].is_string() ? json["type"].get<std::string>() : "";
    auto* type = Types::Find(name);
    if (!type || !type->create || !type->Is(TypeOf<StateHook>())) {
        reader.Report(path, "there is no state hook \"" + name + "\"");
        return false;
    }
    std::shared_ptr<StateHook> hook(static_cast<StateHook*>(type->create()));
    Json fields = json;
    fields.erase("type");
    bool fine = reader.ReadFields(*type, static_cast<Object*>(hook.get()), fields, path);
    *static_cast<std::shared_ptr<StateHook>*>(at) = std::move(hook);
    return fine;
}

const JsonForm s_hooks(&ValueTypeOf<std::shared_ptr<StateHook>>(), &ReadHook, [](const void*) { return Json(); });
const ResourceKind s_controllerKind(".animator.json", &TypeOf<AnimatorController>, &LoadController);
} // namespace

} // namespace engine
