#include "engine/animation/clip.h"
#include "engine/content/resources.h"
#include "engine/content/scene_reader.h"
#include "engine/maths/colour.h"

namespace engine {

DESCRIBE(Clip, AssetObject) { MEMBERS(length, loop, tracks, events) }

std::string_view Clip::ShortName() const
{
    std::string_view name = Name();
    return name.substr(name.rfind('/') + 1);
}

void Clip::Settle()
{
    std::ranges::stable_sort(events, {}, &ClipEvent::time);
    if (length > 0) return;
    for (auto& track : tracks)
        for (auto& curve : track.curves) length = std::max(length, curve.EndTime());
    if (!events.empty()) length = std::max(length, events.back().time);
}

bool AdvanceClip(const Clip& clip, ClipClock& clock, double seconds, const std::function<void(const ClipEvent&)>& tell)
{
    constexpr double kTolerance = 1e-6; // so that 60 frames of 1/60 s end a clip of a second
    double to = clock.time + seconds;
    for (bool ended = false;;) {
        bool atEnd = to >= clip.length - kTolerance;
        double until = atEnd ? clip.length : to;
        for (auto& event : clip.events)
            if ((clock.isFresh ? event.time >= clock.time : event.time > clock.time) && event.time <= until)
                tell(event);
        clock = {until, false};
        if (!atEnd) return ended;
        if (!clip.loop || clip.length < Clip::kShortestLoop) return true;
        ended = true;
        to = std::max(0., to - clip.length);
        clock = {};
    }
}

// --- files -----------------------------------------------------------------------------------------------------------

namespace {
// The numbers of a key's value; none when it is no value that can change over time.
std::optional<std::vector<float>> Numbers(const Json& json)
{
    if (json.is_boolean()) return std::vector<float>{json.get<bool>() ? 1.f : 0.f};
    if (json.is_number()) return std::vector<float>{json.get<float>()};
    if (json.is_string()) {
        auto colour = Colour::Parse(json.get<std::string>());
        if (!colour) return {};
        return std::vector<float>{colour->r, colour->g, colour->b, colour->a};
    }
    if (!json.is_array() || json.size() < 2 || json.size() > 4) return {};
    std::vector<float> numbers;
    for (auto& number : json) {
        if (!number.is_number()) return {};
        numbers.push_back(number.get<float>());
    }
    return numbers;
}

bool ReadKeys(JsonReader& reader, ClipTrack& track, const Json& json, const std::string& path)
{
    auto refuse = [&](const std::string& where, const char* what) {
        reader.Report(where, what);
        return false;
    };
    if (!json.is_array() || json.empty()) return refuse(path, "expects a list of keys");
    std::vector<std::vector<Curve::Key>> keys;
    for (size_t i = 0; i < json.size(); ++i) {
        const Json& from = json[i];
        std::string where = path + "/" + std::to_string(i);
        if (!from.is_array() || (from.size() != 2 && from.size() != 4) || !from[0].is_number())
            return refuse(where, "expects [time, value] or [time, value, slope in, slope out]");
        std::vector<std::vector<float>> values; // value, slope in, slope out
        for (size_t n = 1; n < from.size(); ++n) {
            auto numbers = Numbers(from[n]);
            if (!numbers) return refuse(where, "expects a number, a flag, a colour or a list of two to four numbers");
            values.push_back(std::move(*numbers));
            if (values.back().size() != values.front().size())
                return refuse(where, "expects as many numbers in the slopes as in the value");
        }
        if (i == 0) keys.resize(values[0].size());
        if (values[0].size() != keys.size()) return refuse(where, "expects the same kind of value as the first key");
        float time = from[0].get<float>();
        if (i > 0 && time < keys[0].back().time) return refuse(where, "stands before the key in front of it");
        for (size_t k = 0; k < keys.size(); ++k) {
            Curve::Key key{time, values[0][k]};
            if (values.size() == 3) key.inSlope = values[1][k], key.outSlope = values[2][k];
            keys[k].push_back(key);
        }
        track.isFlag = from[1].is_boolean();
    }
    for (auto& list : keys) track.curves.emplace_back(std::move(list));
    return true;
}

bool ReadTrack(JsonReader& reader, void* at, const Json& json, const std::string& path)
{
    auto& track = *static_cast<ClipTrack*>(at);
    track = {};
    if (!json.is_object() || !json.contains("member") || json.contains("keys") == json.contains("curve")) {
        reader.Report(path, "a track needs a \"member\" and either \"keys\" or a \"curve\"");
        return false;
    }
    bool fine = true;
    for (auto& [name, value] : json.items()) {
        std::string where = path + "/" + name;
        if (name == "target" || name == "member")
            fine &=
                reader.Read(ValueTypeOf<std::string>(), name == "target" ? &track.target : &track.member, value, where);
        else if (name == "keys")
            fine &= ReadKeys(reader, track, value, where);
        else if (name == "curve")
            fine &= reader.Read(ValueTypeOf<Curve>(), &track.curves.emplace_back(), value, where);
        else {
            reader.Report(where, "a track has only target, member, keys and curve");
            fine = false;
        }
    }
    return fine;
}
bool ReadConstant(JsonReader& reader, void* at, const Json& json, const std::string& path)
{
    if (json.is_object() || json.is_array() || json.is_null()) {
        reader.Report(path, "expects a number, a text or a flag");
        return false;
    }
    static_cast<ClipEvent::Constant*>(at)->json = std::make_shared<Json>(json);
    return true;
}

Asset<AssetObject> LoadClip(const std::filesystem::path& file, std::vector<std::string>& problems)
{
    auto json = ReadJsonFile(file, problems);
    if (!json) return nullptr;
    SceneReader reader(file.string());
    auto clip = std::make_shared<Clip>();
    reader.ReadFields(clip->GetType(), static_cast<Object*>(clip.get()), *json, "");
    clip->Settle();
    if (clip->loop && clip->length < Clip::kShortestLoop) reader.Report("/loop", "a clip without length can't loop");
    problems.insert(problems.end(), reader.problems.begin(), reader.problems.end());
    return clip;
}

const JsonForm s_forms[] = {
    {&ValueTypeOf<ClipTrack>(), &ReadTrack, [](const void*) { return Json(); }},
    {&ValueTypeOf<ClipEvent::Constant>(), &ReadConstant,
     [](const void* at) {
         auto& json = static_cast<const ClipEvent::Constant*>(at)->json;
         return json ? *json : Json();
     }},
};
const ResourceKind s_clipKind(".clip.json", &TypeOf<Clip>, &LoadClip);
} // namespace

} // namespace engine
