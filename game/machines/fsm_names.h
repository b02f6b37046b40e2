// Names of machines, states, transitions and stored values as numbers, so that no frame compares texts. All share one
// table. The numbers hold for this run of the program only: never store one.
#pragma once
#include "game/core/crc32.h"
#include "game/namespaces.h"

namespace Ostrel {

struct FSMNameLookup {
    static constexpr int32_t DefaultId = 0;                // no name
    static int32_t ConvertNameToId(std::string_view name); // enters the name when it is new
    static const std::string& LookupNameUsingId(int32_t id);
    static const std::unordered_map<int32_t, std::string>& NameLookup(); // all names that were entered
};
// What each storage keeps for itself. In the table from the start, so that their numbers are known to the compiler.
namespace FSMReservedNames {
inline constexpr const char *ActiveState = "activeState", *StateHistory = "stateHistory",
                            *StateHistoryMaxCount = "stateHistoryMaxCount";
}

// A name or its number: whatever takes an identifier accepts either.
class FSMIdentifier {
public:
    constexpr FSMIdentifier(int32_t id = FSMNameLookup::DefaultId) : m_id(id) {}
    FSMIdentifier(std::string_view name) : m_id(FSMNameLookup::ConvertNameToId(name)) {}
    FSMIdentifier(const std::string& name) : FSMIdentifier(std::string_view(name)) {}
    FSMIdentifier(const char* name) : FSMIdentifier(std::string_view(name)) {}
    constexpr int32_t Id() const { return m_id; }
    const std::string& Name() const { return FSMNameLookup::LookupNameUsingId(m_id); }
    constexpr operator int32_t() const { return Id(); }
    operator const std::string&() const { return Name(); }

private:
    int32_t m_id;
};

// The key of a value in a user's storage. Without a node or a machine the value is shared by all of them.
struct FSMVarName {
    constexpr FSMVarName(FSMIdentifier name, FSMIdentifier node = {}, FSMIdentifier fsm = {})
        : FSMId(fsm.Id()), NodeId(node.Id()), NameId(name.Id())
    {}
    FSMVarName(const char* name) : FSMVarName(FSMIdentifier(name)) {}
    std::string ToString() const; // "Life_Rest_laps", with "null" for what is shared
    bool operator==(const FSMVarName&) const = default;

    int32_t FSMId, NodeId, NameId;
};
struct FSMVarNameHash {
    size_t operator()(const FSMVarName& name) const
    {
        return ((uint32_t(name.FSMId) * 397) ^ uint32_t(name.NodeId)) * 397 ^ uint32_t(name.NameId);
    }
};

} // namespace Ostrel
