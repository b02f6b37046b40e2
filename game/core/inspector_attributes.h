// How an authoring tool shows a field. The game only carries these along, as the field's mark:
//
//     DESCRIBE(Door, Component) {
//         MEMBERS(m_isLocked, m_key)
//         FIELD_MARK(m_key, ShowIfAttribute("m_isLocked", true).Mark())
//     }
#pragma once
#include "game/namespaces.h"

namespace Ostrel {

class InspectorAttribute {
public:
    virtual ~InspectorAttribute() = default;
    virtual std::string ToText() const = 0;
    std::string_view Mark() const; // the same text, valid for good
};

struct InspectorConditionalField {
    std::string FieldName; // of the same object
    Value ComparisonValue;
};

// `conditionsMet`: whether all those fields have their values, as the tool finds it.
class InspectorConditionalAttribute : public InspectorAttribute {
public:
    explicit InspectorConditionalAttribute(std::vector<InspectorConditionalField> fields)
        : ConditionalFields(std::move(fields))
    {}
    InspectorConditionalAttribute(std::string fieldName, Value comparisonValue)
        : ConditionalFields{{std::move(fieldName), std::move(comparisonValue)}}
    {}
    virtual bool ShouldShow(bool conditionsMet) const = 0;
    virtual bool ShouldEnable(bool conditionsMet) const = 0;
    std::vector<InspectorConditionalField> ConditionalFields;

protected:
    std::string ToText(std::string_view name) const; // "ShowIf(m_isLocked=true)"
};

class ShowIfAttribute : public InspectorConditionalAttribute {
public:
    using InspectorConditionalAttribute::InspectorConditionalAttribute;
    bool ShouldShow(bool conditionsMet) const override { return conditionsMet; }
    bool ShouldEnable(bool) const override { return true; }
    std::string ToText() const override { return InspectorConditionalAttribute::ToText("ShowIf"); }
};
class HideIfAttribute : public InspectorConditionalAttribute {
public:
    using InspectorConditionalAttribute::InspectorConditionalAttribute;
    bool ShouldShow(bool conditionsMet) const override { return !conditionsMet; }
    bool ShouldEnable(bool) const override { return true; }
    std::string ToText() const override { return InspectorConditionalAttribute::ToText("HideIf"); }
};
class EnableIfAttribute : public InspectorConditionalAttribute {
public:
    using InspectorConditionalAttribute::InspectorConditionalAttribute;
    bool ShouldShow(bool) const override { return true; }
    bool ShouldEnable(bool conditionsMet) const override { return conditionsMet; }
    std::string ToText() const override { return InspectorConditionalAttribute::ToText("EnableIf"); }
};
class DisableIfAttribute : public InspectorConditionalAttribute {
public:
    using InspectorConditionalAttribute::InspectorConditionalAttribute;
    bool ShouldShow(bool) const override { return true; }
    bool ShouldEnable(bool conditionsMet) const override { return !conditionsMet; }
    std::string ToText() const override { return InspectorConditionalAttribute::ToText("DisableIf"); }
};

struct ButtonAttribute : InspectorAttribute {
    ButtonAttribute(bool replaceField, std::string buttonText)
        : ReplaceField(replaceField), ButtonText(std::move(buttonText))
    {}
    std::string ToText() const override { return (ReplaceField ? "ButtonInstead(" : "Button(") + ButtonText + ")"; }
    bool ReplaceField;
    std::string ButtonText;
};
struct InspectorReadOnlyAttribute : InspectorAttribute {
    std::string ToText() const override { return "ReadOnly"; }
};
struct PrefixAttribute : InspectorAttribute {
    explicit PrefixAttribute(std::string prefix) : Prefix(std::move(prefix)) {}
    std::string ToText() const override { return "Prefix(" + Prefix + ")"; }
    std::string Prefix;
};
struct PostfixAttribute : InspectorAttribute {
    explicit PostfixAttribute(std::string postfix) : Postfix(std::move(postfix)) {}
    std::string ToText() const override { return "Postfix(" + Postfix + ")"; }
    std::string Postfix;
};

} // namespace Ostrel
