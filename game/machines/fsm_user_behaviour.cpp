#include "game/machines/fsm_user_behaviour.h"

namespace Ostrel {

DESCRIBE(FSMUserBehaviour, Component)
{
    MEMBERS(m_finiteStateMachine, m_initialiseUserOnActivation, m_initialiseUserOnActivationIfNoActiveState,
            m_clearUserOnDeactivate)
}
DESCRIBE(FSMUserBehaviourSceneObject, FSMUserBehaviour, IFSMUser) {}

Ref<IFSMUser> FSMUserBehaviour::AcquireUserInstance()
{
    m_ownUser = std::make_unique<FSMUser>();
    return m_ownUser.get();
}
void FSMUserBehaviour::ReleaseUserInstance()
{
    if (m_user) m_user->DestroyUser();
}

void FSMUserBehaviour::OnEnable()
{
    if (m_finiteStateMachine)
        m_finiteStateMachine->AddUser(m_user, m_initialiseUserOnActivation,
                                      m_initialiseUserOnActivationIfNoActiveState);
}
void FSMUserBehaviour::OnDisable()
{
    if (m_finiteStateMachine) m_finiteStateMachine->RemoveUser(m_user, m_clearUserOnDeactivate);
}

} // namespace Ostrel
