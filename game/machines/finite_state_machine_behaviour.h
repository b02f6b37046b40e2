// Loads a state machine and steps its users: each frame, each physics step, or both. Users come by components of their
// own (fsm_user_behaviour.h). Without a machine it does nothing; what was wrong stands in the log.
#pragma once
#include "game/machines/finite_state_machine_data_asset.h"
#include "game/machines/fsm_storage.h"

namespace Ostrel {

class FiniteStateMachineBehaviour : public Component {
    TYPE(FiniteStateMachineBehaviour)
public:
    enum class UpdateType { Update, PhysicsUpdate, All };

    // A user that comes before the machine is initialised with it, whichever of the two was asked for.
    void AddUser(Ref<IFSMUser> user, bool initialiseUser, bool initialiseUserIfNoActiveState);
    void RemoveUser(Ref<IFSMUser> user, bool clearUser);
    bool UpdatesOnType(UpdateType type) const { return type == m_updateType || m_updateType == UpdateType::All; }

    void OnEnable() override;
    void OnStart() override { Begin(); }
    void OnFrame() override;
    void OnStep() override;
    void OnDestroy() override;

private:
    void Begin();
    Routine StartUp();
    void UpdateUsers(const FSMUpdateContext& context);
    template<class F> void GuardUser(IFSMUser& user, F call) const;
    void ReportChangeWhileUpdating(std::string_view what) const;

    Asset<FiniteStateMachineDataAsset> m_fsmAsset;
    std::string m_overrideFSMName; // the asset's own machine when empty
    UpdateType m_updateType = UpdateType::Update;

    FSMRef m_fsm;
    FSMHold m_acquired;
    RoutineHandle m_startUp;
    std::vector<Ref<IFSMUser>> m_fsmUsers, m_fsmUsersPendingInitialise;
    bool m_hasStartedUp = false, m_isUpdating = false;
};
ENUM(FiniteStateMachineBehaviour::UpdateType, Update, PhysicsUpdate, All)

} // namespace Ostrel
