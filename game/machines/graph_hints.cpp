#include "game/machines/graph_hints.h"
#include "game/machines/fsm_transitions.h"

namespace Ostrel {

const std::vector<GraphHint>& GraphHints()
{
    static constexpr GraphNodeMenuFormatAttribute kCore{"Core/{0}"};
    static constexpr GraphNodePopupAttribute kPickState{"Ostrel.FSMStateGraphNode"},
        kPickTransition{"Ostrel.FSMTransitionGraphNode"};
    static constexpr GraphNodeFocusAttribute kFocusState{kPickState.TargetNodeType},
        kFocusTransition{kPickTransition.TargetNodeType};
    using DefaultName = GraphNodeDefaultNameAttribute;

    static const std::vector<GraphHint> hints = {
        {"FSMState", "", kCore}, // and so for all that derive from these two
        {"FSMTransition", "", kCore},

        {"FSMStateDiceRoll", "", DefaultName{"DiceRoll"}},
        {"FSMStateDiceRoll", "",
         GraphTooltipAttribute{"Simulates a random dice roll using the provided `Low` & `High` parameters."}},
        {"FSMStateFinished", "", DefaultName{"Finished"}},
        {"FSMStateMoveSceneObject", "", DefaultName{"MoveSceneObject"}},
        {"FSMStateUsesDataAsset", "", DefaultName{"UsesDataAsset"}},
        {"FSMStateUsesDataAsset", "DataAssetNameA", GraphEngineObjectAttribute{&TypeOf<AssetObject>()}},
        {"FSMStateUsesDataAsset", "DataAssetNameB", GraphEngineObjectPopupAttribute{&TypeOf<AssetObject>(), true}},
        {"FSMStateGroup", "", DefaultName{"StateGroup"}},
        {"FSMStateGroup", "", GraphNodeColourAttribute{{0, 0.75f, 1}}},
        {"FSMStateGroup", "States", kPickState},
        {"FSMStateGroup", "States", kFocusState},
        {"FSMStateSubFSM", "", GraphNodeColourAttribute{{0, 1, 0}}},
        {"FSMStateSubFSM", "ManualNameEntry", GraphHorizontalBreakAttribute{}},
        {"FSMStateSubFSM", "SubFSMName", FiniteStateMachinePopupAttribute{"ManualNameEntry"}},
        {"FSMStateSubFSM", "SubFSMName", FiniteStateMachineOpenAttribute{}},
        {"FSMStateSubFSM", "DefaultState", FiniteStateMachineChildStatePopupAttribute{{"SubFSMName", true}}},

        {"FSMTransitionAlways", "", DefaultName{"Always"}},
        {"FSMTransitionCheckBool", "", DefaultName{"CheckBool"}},
        {"FSMTransitionCheckBool", "Compare", GraphEnumPopupAttribute{&EnumOf<FSMCompareBool>()}},
        {"FSMTransitionCheckExists", "", DefaultName{"CheckExists"}},
        {"FSMTransitionCheckFloat", "", DefaultName{"CheckFloat"}},
        {"FSMTransitionCheckFloatInRange", "", DefaultName{"CheckFloatInRange"}},
        {"FSMTransitionCheckInt", "", DefaultName{"CheckInt"}},
        {"FSMTransitionCheckIntInRange", "", DefaultName{"CheckIntInRange"}},
        {"FSMTransitionCheckString", "", DefaultName{"CheckString"}},
        {"FSMTransitionHasFinished", "", DefaultName{"HasFinished"}},
        {"FSMTransitionHasFinished", "State", kPickState},
        {"FSMTransitionHasFinished", "State", kFocusState},
        {"FSMTransitionLogicOp", "", DefaultName{"LogicOp"}},
        {"FSMTransitionLogicOp", "LogicOp", GraphEnumPopupAttribute{&EnumOf<FSMLogicOp>()}},
        {"FSMTransitionLogicOp", "ChildTransitionNames", GraphDisplayNameAttribute{"Transitions"}},
        {"FSMTransitionLogicOp", "ChildTransitionNames", kPickTransition},
        {"FSMTransitionLogicOp", "ChildTransitionNames", kFocusTransition},
        {"FSMTransitionTimeout", "", DefaultName{"Timeout"}},
        {"FSMTransitionTimeoutRandom", "", DefaultName{"TimeoutRandom"}},
        {"FSMTransitionWithChildren", "", DefaultName{"TransitionWithChildren"}},
        {"FSMTransitionWithChildren", "ChildTransitionNames", kPickTransition},
        {"FSMTransitionWithChildren", "ChildTransitionNames", kFocusTransition},
    };
    return hints;
}

} // namespace Ostrel
