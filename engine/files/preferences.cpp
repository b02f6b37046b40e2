// The file has a line "key=value" for each preference, both escaped like parts of an address: any text fits, and a
// person can read it.
#include "engine/files/preferences.h"
#include "engine/app/frame.h"
#include "engine/app/session.h"
#include "engine/base/text.h"
#include "engine/base/url.h"
#include "engine/files/files.h"
#include "engine/log/log.h"
#include <map>

namespace engine::Preferences {

namespace {
struct State {
    std::map<std::string, std::string, std::less<>> values;
    bool changed = false;
};
Files::Path FilePath() { return Files::Persistent() / "preferences"; }

State Load()
{
    State state;
    for (auto& line : Files::ReadLines(FilePath()).value_or(std::vector<std::string>())) {
        size_t equals = line.find('=');
        if (equals == line.npos) continue;
        state.values[UnescapeUrlPart(line.substr(0, equals))] = UnescapeUrlPart(line.substr(equals + 1));
    }
    return state;
}
Session<State> s_state(&Load);

const FramePart s_saving(Phase::Saving, "preferences", &SaveIfChanged);
const EnginePart s_lastSaving("preferences", nullptr, &SaveIfChanged);
} // namespace

std::optional<std::string> Get(std::string_view key)
{
    auto found = s_state->values.find(key);
    return found == s_state->values.end() ? std::nullopt : std::optional(found->second);
}

void Set(std::string_view key, std::string_view value)
{
    auto [place, added] = s_state->values.try_emplace(std::string(key), value);
    if (!added && place->second == value) return;
    place->second = value;
    s_state->changed = true;
}

void Delete(std::string_view key)
{
    auto found = s_state->values.find(key);
    if (found == s_state->values.end()) return;
    s_state->values.erase(found);
    s_state->changed = true;
}

void SaveIfChanged()
{
    if (!s_state.IsMade() || !std::exchange(s_state->changed, false)) return;
    std::string text, reason;
    for (auto& [key, value] : s_state->values) text += EscapeUrlPart(key) + "=" + EscapeUrlPart(value) + "\n";
    // A failure is told once, not in every frame; the next change tries again.
    if (!Files::WriteAtomic(FilePath(), text, &reason)) Log::Error("Preferences were not saved. " + reason);
}

} // namespace engine::Preferences
