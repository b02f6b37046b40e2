// PropertyReference: a member of a component by name, to read and to write: "Shop:ShopPage.Title". Screens hold them as
// fields; a PropertyBinding copies from one to another.
//
// The member is looked up once, on first use. A name that the target doesn't have is logged once as an error; after
// that it reads as none and takes nothing. "active" is the active flag of the target's object unless there is such a
// member.
#pragma once
#include "engine/json/json.h"
#include "game/namespaces.h"

namespace Krell {

class PropertyReference {
public:
    PropertyReference() = default;
    PropertyReference(Object* target, std::string name) : m_target(target), m_name(std::move(name)) {}

    const Ref<Object>& Target() const { return m_target; } // a component, or an object itself
    const std::string& Name() const { return m_name; }
    void SetTarget(Object* target) { Set(target, std::move(m_name)); }
    void SetName(std::string name) { Set(m_target.Get(), std::move(name)); }
    void Set(Object* target, std::string name);
    void Clear() { Set(nullptr, ""); }
    void Reset() { m_kind = MemberKind::Unknown; } // the member is looked up anew
    Ref<SceneObject> TargetObject() const;         // the component's object

    bool IsValid() const { return m_target && !m_name.empty(); } // both are given; the member may still be missing
    bool Resolve() const;                                        // whether the member is there
    bool IsCached() const { return m_kind == MemberKind::Field || m_kind == MemberKind::Active; }
    bool IsEnabled() const; // the target is there, and not a component that is switched off

    // None for what doesn't resolve, and for none. An optional member counts as what it holds.
    const ValueType* GetPropertyType() const;
    Value Get() const;
    // True when a stored member has just this value, without copying it; false means nothing.
    bool StillHolds(const Value& value) const;
    // Converts as Convert does; a value that doesn't fit is logged and changes nothing. True when a member was written;
    // the active flag is no member.
    bool Set(const Value& value) const;

    std::string ToString() const; // "ShopPage.Title"; empty without a target
    std::string Problem() const;  // what is wrong with it, for checks of content; empty when it resolves or isn't set

    bool operator==(const PropertyReference& other) const
    {
        return m_target == other.m_target && m_name == other.m_name;
    }

    // Anything to text; text to int and float; float to int, halves to the even neighbour. Beyond these only what the
    // type takes as it is.
    static bool Convert(Value& value, const ValueType& to);
    static bool Convert(const ValueType& from, const ValueType& to); // whether it works for every value

    void RemapObjects(const ObjectMap& map);
    static bool Read(JsonReader& reader, void* at, const Json& json, const std::string& path);
    static Json Write(const void* at);

private:
    enum class MemberKind : uint8_t { Unknown, Field, Active, Missing };
    void FindMember() const;
    bool WriteField(const Value& value) const;

    Ref<Object> m_target;
    std::string m_name;
    mutable const Field* m_field = nullptr;
    mutable MemberKind m_kind = MemberKind::Unknown;
};

// Numbers, flags and texts that hold a number; 0 for anything else.
int64_t ToInt64(const Value& value);
std::string ToText(const Value& value); // "null" for none

} // namespace Krell
