#include "game/machines/graph_hints.h"

namespace Ostrel {

const std::vector<GraphHint>& GraphHints()
{
    using enum GraphAttribute;
    static constexpr std::string_view kState = "Ostrel.FSMStateGraphNode",
                                      kTransition = "Ostrel.FSMTransitionGraphNode";
    static const std::vector<GraphHint> hints = {
        {"FSMState", "", GraphNodeMenuFormat, {"Core/{0}"}}, // and so for all that derive from these two
        {"FSMTransition", "", GraphNodeMenuFormat, {"Core/{0}"}},

        {"FSMStateDiceRoll", "", GraphNodeDefaultName, {"DiceRoll"}},
        {"FSMStateDiceRoll",
         "",
         GraphTooltip,
         {"Simulates a random dice roll using the provided `Low` & `High` parameters."}},
        {"FSMStateFinished", "", GraphNodeDefaultName, {"Finished"}},
        {"FSMStateMoveSceneObject", "", GraphNodeDefaultName, {"MoveSceneObject"}},
        {"FSMStateUsesDataAsset", "", GraphNodeDefaultName, {"UsesDataAsset"}},
        {"FSMStateUsesDataAsset", "DataAssetNameA", GraphEngineObject, {"AssetObject"}},
        {"FSMStateUsesDataAsset", "DataAssetNameB", GraphEngineObjectPopup, {"AssetObject", "true"}},
        {"FSMStateGroup", "", GraphNodeDefaultName, {"StateGroup"}},
        {"FSMStateGroup", "", GraphNodeColour, {"0", "0.75", "1"}},
        {"FSMStateGroup", "States", GraphNodePopup, {kState}},
        {"FSMStateGroup", "States", GraphNodeFocus, {kState}},
        {"FSMStateSubFSM", "", GraphNodeColour, {"0", "1", "0"}},
        {"FSMStateSubFSM", "ManualNameEntry", GraphHorizontalBreak, {}},
        {"FSMStateSubFSM", "SubFSMName", FiniteStateMachinePopup, {"ManualNameEntry"}},
        {"FSMStateSubFSM", "SubFSMName", FiniteStateMachineOpen, {}},
        {"FSMStateSubFSM", "DefaultState", FiniteStateMachineChildStatePopup, {"SubFSMName", "true"}},

        {"FSMTransitionAlways", "", GraphNodeDefaultName, {"Always"}},
        {"FSMTransitionCheckBool", "", GraphNodeDefaultName, {"CheckBool"}},
        {"FSMTransitionCheckBool", "Compare", GraphEnumPopup, {"FSMCompareBool"}},
        {"FSMTransitionCheckExists", "", GraphNodeDefaultName, {"CheckExists"}},
        {"FSMTransitionCheckFloat", "", GraphNodeDefaultName, {"CheckFloat"}},
        {"FSMTransitionCheckFloatInRange", "", GraphNodeDefaultName, {"CheckFloatInRange"}},
        {"FSMTransitionCheckInt", "", GraphNodeDefaultName, {"CheckInt"}},
        {"FSMTransitionCheckIntInRange", "", GraphNodeDefaultName, {"CheckIntInRange"}},
        {"FSMTransitionCheckString", "", GraphNodeDefaultName, {"CheckString"}},
        {"FSMTransitionHasFinished", "", GraphNodeDefaultName, {"HasFinished"}},
        {"FSMTransitionHasFinished", "State", GraphNodePopup, {kState}},
        {"FSMTransitionHasFinished", "State", GraphNodeFocus, {kState}},
        {"FSMTransitionLogicOp", "", GraphNodeDefaultName, {"LogicOp"}},
        {"FSMTransitionLogicOp", "LogicOp", GraphEnumPopup, {"FSMLogicOp"}},
        {"FSMTransitionLogicOp", "ChildTransitionNames", GraphDisplayName, {"Transitions"}},
        {"FSMTransitionLogicOp", "ChildTransitionNames", GraphNodePopup, {kTransition}},
        {"FSMTransitionLogicOp", "ChildTransitionNames", GraphNodeFocus, {kTransition}},
        {"FSMTransitionTimeout", "", GraphNodeDefaultName, {"Timeout"}},
        {"FSMTransitionTimeoutRandom", "", GraphNodeDefaultName, {"TimeoutRandom"}},
        {"FSMTransitionWithChildren", "", GraphNodeDefaultName, {"TransitionWithChildren"}},
        {"FSMTransitionWithChildren", "ChildTransitionNames", GraphNodePopup, {kTransition}},
        {"FSMTransitionWithChildren", "ChildTransitionNames", GraphNodeFocus, {kTransition}},
    };
    return hints;
}

} // namespace Ostrel
