#include "game/machines/fsm_names.h"
#include "engine/app/session.h"
#include "game/core/output.h"

namespace Ostrel {

static Session<std::unordered_map<int32_t, std::string>> s_nameLookup([] {
    std::unordered_map<int32_t, std::string> names;
    for (auto* name :
         {FSMReservedNames::ActiveState, FSMReservedNames::StateHistory, FSMReservedNames::StateHistoryMaxCount})
        names[QXCRC32::GenerateInt(name, QXCRC32::Case::AsIs)] = name;
    return names;
});

int32_t FSMNameLookup::ConvertNameToId(std::string_view name)
{
    if (name.empty()) return DefaultId;
    uint32_t key = QXCRC32::Generate(name, QXCRC32::Case::AsIs);
    for (;; ++key) {
        if (key == uint32_t(DefaultId)) continue;
        auto [entry, isNew] = s_nameLookup->try_emplace(int32_t(key), name);
        if (isNew || entry->second == name) return int32_t(key);
    }
}

const std::unordered_map<int32_t, std::string>& FSMNameLookup::NameLookup() { return *s_nameLookup; }

const std::string& FSMNameLookup::LookupNameUsingId(int32_t id)
{
    static const std::string none, unknown = "unknown";
    if (id == DefaultId) return none;
    if (auto entry = NameLookup().find(id); entry != NameLookup().end()) return entry->second;
    QXOutput::LogError(Format("Failed to find FSM name given id {0}. Returning 'unknown'.", id));
    return unknown;
}

std::string FSMVarName::ToString() const
{
    auto nameOf = [](int32_t id) { return id ? FSMNameLookup::LookupNameUsingId(id) : "null"; };
    return nameOf(FSMId) + "_" + nameOf(NodeId) + "_" + FSMNameLookup::LookupNameUsingId(NameId);
}

} // namespace Ostrel
