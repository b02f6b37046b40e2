// How the graph editor, in which designers draw state machines, shows the classes that definitions can name: titles,
// colours, menus, and what a field offers to choose from. Nothing reads it while the game runs.
#pragma once
#include "game/namespaces.h"

namespace Ostrel {

enum class GraphAttribute { // with its arguments
    // --- of a class
    GraphAutoNodeIgnore,
    GraphNodeColour,      // red, green, blue
    GraphNodeMenuFormat,  // path in the menu, {0} for the name
    GraphNodeDefaultName, // of new nodes
    // --- of a field that names a machine, or something in one
    FiniteStateMachineOpen,            // can be opened
    FiniteStateMachinePopup,           // the bool field that switches to typing the name
    FiniteStateMachineChildPopup,      // the field with the machine's name, whether there is an entry for the default
    FiniteStateMachineChildStatePopup, // likewise
    FiniteStateMachineChildTransitionPopup, // likewise
    // --- of a field that names a node or something of the engine
    GraphNodeFocus,         // the node's type, children too
    GraphNodePopup,         // the node's type, children too, invisible ones too
    GraphEngineObject,      // type
    GraphEngineObjectPopup, // type, children too
    GraphEngineScene,
    // --- of any field
    GraphDisplayName,
    GraphTooltip,         // of a class, too
    GraphHorizontalBreak, // whether after the field
    GraphSpace,           // height, whether after the field
    GraphDefault,
    GraphEnumPopup, // the enumeration
    GraphSlider,    // least, most
    GraphMin,
    GraphMax,
    GraphShowIf,      // a bool field
    GraphShowIfEqual, // a field, its value
};

struct GraphHint {
    std::string_view Class; // as in definitions
    std::string_view Field; // of its arguments; empty: the class itself
    GraphAttribute Attribute;
    std::vector<std::string_view> Arguments;
};
const std::vector<GraphHint>& GraphHints();

} // namespace Ostrel
