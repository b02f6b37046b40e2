/*
 * Drives the users of one state machine from a component. Start-up waits for the asset's machine
 * in a routine; until that ends, updates do nothing and users who ask to be initialised are
 * queued. From then on each frame or step walks the list of users, who may come and go meanwhile:
 * a removed one leaves an empty place until the walk ends, an added one gets his first turn in the
 * next.
 */
#include "game/machines/finite_state_machine_behaviour.h"
#include "engine/app/time.h"
#include "engine/log/guard.h"
#include "engine/objects/describe.h"
#include "game/core/output.h"

namespace Ostrel {

DESCRIBE(FiniteStateMachineBehaviour, Component) { MEMBERS(m_fsmAsset, m_overrideFSMName, m_updateType) }

// --- start -----------------------------------------------------------------------------------------------------------

void FiniteStateMachineBehaviour::OnEnable()
{
    if (WasStarted()) Begin(); // it was switched off while its machine was loading
}
void FiniteStateMachineBehaviour::Begin()
{
    if (!m_hasStartedUp && !m_startUp) m_startUp = StartRoutine(StartUp());
}

Routine FiniteStateMachineBehaviour::StartUp()
{
    if (!m_fsmAsset) {
        m_hasStartedUp = true;
        QXOutput::LogError("You must specify a FSM asset to use. Behaviour: " + Owner().Name(), this);
        co_return;
    }
    // Made before the wait, so that a routine which is dropped while waiting still gives its count
    // back when its locals are destroyed.
    FSMHold acquired(m_fsmAsset);
    co_await m_fsmAsset->AcquireFSM();
    m_acquired = std::move(acquired);
    m_hasStartedUp = true;
    m_fsm = m_overrideFSMName.empty() ? m_fsmAsset->FSM() : m_fsmAsset->GetFSMByName(m_overrideFSMName);
    if (!m_fsm) co_return;
    // The queue is taken out first: a state entered here may call RemoveUser, which erases from
    // the member and would upset a loop over it.
    for (auto& user : std::exchange(m_fsmUsersPendingInitialise, {}))
        if (user) GuardUser(*user, [&] { m_fsm->InitialiseUser(*user); });
}

// The assignment swaps, so the temporary ends up with the asset and releases it at the end of this
// statement.
void FiniteStateMachineBehaviour::OnDestroy() { m_acquired = {}; }

// --- users -----------------------------------------------------------------------------------------------------------

void FiniteStateMachineBehaviour::AddUser(Ref<IFSMUser> user, bool initialiseUser, bool initialiseUserIfNoActiveState)
{
    if (m_isUpdating) ReportChangeWhileUpdating("added");
    m_fsmUsers.push_back(user);
    if (!initialiseUser && !initialiseUserIfNoActiveState) return;
    // Without a machine nobody can be asked for his active state, so both requests wait in the
    // queue for StartUp.
    if (!m_fsm)
        m_fsmUsersPendingInitialise.push_back(user);
    else if (initialiseUser || !m_fsm->GetActiveState(*user))
        m_fsm->InitialiseUser(*user);
}

void FiniteStateMachineBehaviour::RemoveUser(Ref<IFSMUser> user, bool clearUser)
{
    if (m_isUpdating) ReportChangeWhileUpdating("removed");
    if (auto place = std::ranges::find(m_fsmUsers, user); place != m_fsmUsers.end()) {
        *place = nullptr; // the update under way passes over it, and closes the gap
        if (!m_isUpdating) m_fsmUsers.erase(place);
    }
    std::erase(m_fsmUsersPendingInitialise, user);
    if (clearUser && m_fsm) m_fsm->ClearUser(*user);
}

// Only logs: the change itself still goes through. It needs m_fsm, which is there because
// m_isUpdating is set only after UpdateUsers has checked it.
void FiniteStateMachineBehaviour::ReportChangeWhileUpdating(std::string_view what) const
{
    QXOutput::LogError(Format("A user of the state machine '{0}' was {1} by one of its states or transitions. Let them "
                              "do so a frame later. Behaviour: {2}",
                              m_fsm->ToString(), what, Owner().Name()),
                       this);
}

// --- updates ---------------------------------------------------------------------------------------------------------

void FiniteStateMachineBehaviour::OnFrame()
{
    if (UpdatesOnType(UpdateType::Update)) UpdateUsers({Time::Delta(), FSMUpdateType::Update});
}
void FiniteStateMachineBehaviour::OnStep()
{
    if (UpdatesOnType(UpdateType::PhysicsUpdate)) UpdateUsers({Time::Delta(), FSMUpdateType::PhysicsUpdate});
}

void FiniteStateMachineBehaviour::UpdateUsers(const FSMUpdateContext& context)
{
    if (!m_fsm) return;
    struct Updating {
        FiniteStateMachineBehaviour& host;
        explicit Updating(FiniteStateMachineBehaviour& host) : host(host) { host.m_isUpdating = true; }
        ~Updating() // also when a state fails
        {
            host.m_isUpdating = false;
            std::erase(host.m_fsmUsers, nullptr);
        }
    } updating(*this);
    // Walks by index up to the count at the start, as AddUser may grow the vector. With three
    // users of whom one adds a fourth, count stays 3 and the new one is not reached.
    for (size_t i = 0, count = m_fsmUsers.size(); i < count; ++i)
        if (auto user = m_fsmUsers[i]) GuardUser(*user, [&] { m_fsm->Update(*user, context); });
}

// A user whose state fails doesn't keep the others from their turn.
template<class F> void FiniteStateMachineBehaviour::GuardUser(IFSMUser& user, F call) const
{
    try {
        call();
    } catch (...) {
        PublishException(std::current_exception(),
                         Format("the state machine '{0}' of {1}, for {2}", m_fsm->ToString(), DescribeObject(this),
                                DescribeObject(dynamic_cast<Object*>(&user))));
    }
}

} // namespace Ostrel
