// The JSON in which state machines are written: a file or text is one JSONMultipleFSMs. Each record is an object with
// just these keys; what is left out keeps its default. docs/developer.md shows one.
#pragma once
#include "engine/app/guid.h"
#include "engine/json/json.h"
#include "engine/maths/colour.h"
#include "engine/maths/vector.h"
#include "game/namespaces.h"

namespace Ostrel {

// --- where the graph editor drew things; only carried along ----------------------------------------------------------
struct NodeMetadata {
    NodeMetadata() = default;
    NodeMetadata(Vector2 position, const engine::Guid& guid, int32_t inDirection, int32_t outDirection)
        : Position(position), Guid(guid.ToText()), InDirection(inDirection), OutDirection(outDirection)
    {}
    engine::Guid GetGuid() // a new one takes the place of a text that is none
    {
        auto parsed = engine::Guid::Parse(Guid);
        if (!parsed) Guid = (parsed = engine::Guid::New())->ToText();
        return *parsed;
    }
    Vector2 Position;
    std::string Guid;
    int32_t InDirection = 0, OutDirection = 0;
    bool Flipped = false;
};
RECORD(NodeMetadata, Position, Guid, InDirection, OutDirection, Flipped)
struct NodeMetadataWithRouting : NodeMetadata {
    std::vector<NodeMetadata> StateRoutingMetadata, TransitionRoutingMetadata;
};
RECORD(NodeMetadataWithRouting, Position, Guid, InDirection, OutDirection, Flipped, StateRoutingMetadata,
       TransitionRoutingMetadata)
struct BackgroundMetadata : NodeMetadata {
    std::string Title;
    Vector2 Size;
    engine::Colour Colour;
    bool MoveOverlaidNodes = false;
};
RECORD(BackgroundMetadata, Position, Guid, InDirection, OutDirection, Flipped, Title, Size, Colour, MoveOverlaidNodes)
struct ViewMetadata {
    Vector2 Translation;
    float Zoom = 1;
};
RECORD(ViewMetadata, Translation, Zoom)

// --- machines --------------------------------------------------------------------------------------------------------
struct JSONStateTransition {
    std::string Transition, ToState; // names within the machine
    NodeMetadataWithRouting NodeMetadata;
};
RECORD(JSONStateTransition, Transition, ToState, NodeMetadata)
struct JSONStateClass {
    std::string Class, Name;
    std::string CtorArgs;                              // a JSON text within the text: the arguments of that class
    std::vector<JSONStateTransition> StateTransitions; // asked in this order
    Ostrel::NodeMetadata NodeMetadata;
};
RECORD(JSONStateClass, Class, Name, CtorArgs, StateTransitions, NodeMetadata)
struct JSONTransitionClass {
    std::string Class, Name, CtorArgs;
    Ostrel::NodeMetadata NodeMetadata;
};
RECORD(JSONTransitionClass, Class, Name, CtorArgs, NodeMetadata)
struct JSONFiniteStateMachineClass {
    std::string Name;
    std::string DefaultState; // where users begin; may be empty
    bool DoMultipleTransitions = false, UpdateTransientStates = false;
    std::vector<JSONTransitionClass> Transitions; // each may serve several states
    std::vector<JSONStateClass> States;
    Ostrel::NodeMetadata NodeMetadata;
    Ostrel::ViewMetadata ViewMetadata;
    std::vector<Ostrel::BackgroundMetadata> BackgroundMetadata;
};
RECORD(JSONFiniteStateMachineClass, Name, DefaultState, DoMultipleTransitions, UpdateTransientStates, Transitions,
       States, NodeMetadata, ViewMetadata, BackgroundMetadata)
struct JSONMultipleFSMs {
    std::vector<std::string> Includes; // further files, relative to this one; their machines are there first
    std::vector<JSONFiniteStateMachineClass> FSMs;
    Ostrel::ViewMetadata ViewMetadata;
};
RECORD(JSONMultipleFSMs, Includes, FSMs, ViewMetadata)

} // namespace Ostrel
