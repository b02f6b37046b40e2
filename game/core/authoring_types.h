// Small types that configuration assets and components are built from: assets known by an identifier, ranges to draw
// from, a class chosen in content.
#pragma once
#include "engine/app/random.h"
#include "game/core/inspector_attributes.h"
#include <limits>

namespace Ostrel {

// Equal when their identifiers are, even if they are different objects.
class DataAssetWithGuid : public AssetObject {
    TYPE(DataAssetWithGuid)
public:
    const std::string& GetGUID() const { return m_guid; }
    virtual size_t GetHashCode() const { return std::hash<std::string>()(m_guid); }
    virtual void Reset() {}      // for authoring tools: the asset was set back
    virtual void OnValidate() {} // the asset was edited

    friend bool operator==(const DataAssetWithGuid& a, const DataAssetWithGuid& b) { return a.m_guid == b.m_guid; }
    static bool Equals(const DataAssetWithGuid* a, const DataAssetWithGuid* b) // none equals none
    {
        return a == b || (a && b && *a == *b);
    }

protected:
    DataAssetWithGuid() = default;
    std::string m_guid;
};

// Uniform values; both ends can come.
struct RangeProperty {
    float Min = 0, Max = 0;
    float NextValue() const { return Random::Float(Min, Max); }
};
struct RangePropertyInt {
    int Min = 0, Max = 0;
    int NextValue() const { return Random::Int(Min, Max == std::numeric_limits<int>::max() ? Max : Max + 1); }
};
RECORD(RangeProperty, Min, Max)
RECORD(RangePropertyInt, Min, Max)

// A class named in content. One that doesn't exist reads as none.
class InspectableType {
public:
    InspectableType() = default;
    explicit InspectableType(const TypeInfo* type) : m_serializedType(GetAssemblyName(type)) {}

    static std::string GetAssemblyName(const TypeInfo* type); // "Velox.Track.Bee, krell": the class and the program
    const TypeInfo* Type() const;
    std::string ToString() const; // the full name, or "(None)"

    std::string m_serializedType;
};
RECORD(InspectableType, m_serializedType)

// Says of an InspectableType which classes may be chosen.
class ImplementsTypeAttribute : public InspectorAttribute {
public:
    explicit ImplementsTypeAttribute(const TypeInfo& baseType) : m_baseType(baseType) {}
    // Whether objects of it can be made and are such things.
    bool IsConstraintSatisfied(const TypeInfo* type) const
    {
        return type && !type->IsAbstract() && type->Is(m_baseType);
    }
    std::string ToText() const override { return "Implements(" + m_baseType.FullName() + ")"; }

private:
    const TypeInfo& m_baseType;
};

} // namespace Ostrel
