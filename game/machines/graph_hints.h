// How the graph editor, in which designers draw state machines, shows the classes that definitions can name: titles,
// colours, menus, and what a field offers to choose from. Nothing reads it while the game runs. Which record holds a
// class's arguments is told by FSMClass::JSONCtorArgsType.
#pragma once
#include "engine/maths/colour.h"
#include "engine/reflect/value.h"
#include "game/namespaces.h"
#include <variant>

namespace Ostrel {

// --- of a class ------------------------------------------------------------------------------------------------------
struct GraphAutoNodeIgnoreAttribute {}; // has no node
struct GraphNodeColourAttribute {
    engine::Colour Colour;
};
struct GraphNodeMenuFormatAttribute {
    std::string_view Format; // path in the menu, {0} for the name
};
struct GraphNodeDefaultNameAttribute {
    std::string_view DefaultName; // of new nodes
};

// --- of a field that names a machine, or something in one ------------------------------------------------------------
struct FiniteStateMachineOpenAttribute {}; // the editor can open it
struct FiniteStateMachinePopupAttribute {
    std::string_view ManualEntryFieldName; // a bool field: the name is typed by hand
};
struct FiniteStateMachineChildPopupAttribute {
    std::string_view FieldName; // holds the machine's name
    bool AddDefaultEntry = false;
};
struct FiniteStateMachineChildStatePopupAttribute : FiniteStateMachineChildPopupAttribute {};
struct FiniteStateMachineChildTransitionPopupAttribute : FiniteStateMachineChildPopupAttribute {};

// --- of a field that names a node, or something of the engine --------------------------------------------------------
struct GraphNodeFocusAttribute {
    std::string_view TargetNodeType; // a class of the editor
    bool IncludeChildren = false;
};
struct GraphNodePopupAttribute {
    std::string_view TargetNodeType;
    bool IncludeChildren = false, IncludeInvisible = false;
};
struct GraphEngineObjectAttribute {
    const TypeInfo* EngineObjectType;
};
struct GraphEngineObjectPopupAttribute {
    const TypeInfo* EngineObjectType;
    bool IncludeChildren = false;
};
struct GraphEngineSceneAttribute {};

// --- of any field ----------------------------------------------------------------------------------------------------
struct GraphDisplayNameAttribute {
    std::string_view DisplayName;
};
struct GraphTooltipAttribute { // of a class, too
    std::string_view Tooltip;
};
struct GraphHorizontalBreakAttribute {
    bool AfterProperty = false;
};
struct GraphSpaceAttribute {
    int32_t Height;
    bool AfterProperty = false;
};
struct GraphDefaultAttribute {};
struct GraphEnumPopupAttribute {
    const engine::EnumInfo* EnumType;
};
struct GraphSliderAttribute {
    float Minimum, Maximum;
};
struct GraphMinAttribute {
    float Minimum;
};
struct GraphMaxAttribute {
    float Maximum;
};
struct GraphShowIfAttribute {
    std::string_view PropertyToCheck; // a bool field
};
struct GraphShowIfEqualAttribute {
    std::string_view PropertyToCheck;
    Value VisibleValue;
};

using GraphAttribute =
    std::variant<GraphAutoNodeIgnoreAttribute, GraphNodeColourAttribute, GraphNodeMenuFormatAttribute,
                 GraphNodeDefaultNameAttribute, FiniteStateMachineOpenAttribute, FiniteStateMachinePopupAttribute,
                 FiniteStateMachineChildPopupAttribute, FiniteStateMachineChildStatePopupAttribute,
                 FiniteStateMachineChildTransitionPopupAttribute, GraphNodeFocusAttribute, GraphNodePopupAttribute,
                 GraphEngineObjectAttribute, GraphEngineObjectPopupAttribute, GraphEngineSceneAttribute,
                 GraphDisplayNameAttribute, GraphTooltipAttribute, GraphHorizontalBreakAttribute, GraphSpaceAttribute,
                 GraphDefaultAttribute, GraphEnumPopupAttribute, GraphSliderAttribute, GraphMinAttribute,
                 GraphMaxAttribute, GraphShowIfAttribute, GraphShowIfEqualAttribute>;

struct GraphHint {
    std::string_view Class; // as in definitions
    std::string_view Field; // of its arguments; empty: the class itself
    GraphAttribute Attribute;
};
const std::vector<GraphHint>& GraphHints();

} // namespace Ostrel
