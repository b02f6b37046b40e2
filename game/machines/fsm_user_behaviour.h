// A user of a state machine while it is enabled. FSMUserBehaviourSceneObject is its own user, so that states can act on
// its object.
#pragma once
#include "game/machines/finite_state_machine_behaviour.h"

namespace Ostrel {

class FSMUserBehaviour : public Component {
    TYPE(FSMUserBehaviour)
public:
    void OnCreate() override { m_user = AcquireUserInstance(); }
    void OnEnable() override;
    void OnDisable() override;
    void OnDestroy() override { ReleaseUserInstance(); }

protected:
    virtual Ref<IFSMUser> AcquireUserInstance();
    virtual void ReleaseUserInstance();
    Ref<IFSMUser> m_user;

private:
    Ref<FiniteStateMachineBehaviour> m_finiteStateMachine;
    // Whether it begins anew each time it is enabled, or only when it has no state; and forgets its state when
    // disabled.
    bool m_initialiseUserOnActivation = true, m_initialiseUserOnActivationIfNoActiveState = true;
    bool m_clearUserOnDeactivate = true;
    std::unique_ptr<FSMUser> m_ownUser;
};

class FSMUserBehaviourSceneObject : public FSMUserBehaviour, public IFSMUser {
    TYPE(FSMUserBehaviourSceneObject)
public:
    IFSMStorage& Storage() override { return m_storage; }
    void DestroyUser() override { m_storage.Clear(); }

protected:
    Ref<IFSMUser> AcquireUserInstance() override { return this; }

private:
    FSMStorage m_storage;
};

} // namespace Ostrel
