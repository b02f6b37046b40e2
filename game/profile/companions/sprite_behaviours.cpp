/*
 * Tells the object system which members each companion ability has and which class it extends. The
 * valued abilities differ in class and getter but share one layout of values. Only the free revive
 * follows an event, to refill its count for each run.
 */
#include "game/profile/companions/sprite_behaviours.h"
#include "game/foundation/event_dispatch.h"

namespace Krell {

DESCRIBE(SpriteBehaviour, Component) {}
DESCRIBE(RingMultiplierBehaviour, SpriteBehaviour) { MEMBERS(m_behaviourValues) }
DESCRIBE(BankDroppedRingsBehaviour, SpriteBehaviour) { MEMBERS(m_behaviourValues) }
DESCRIBE(ComboWindowBehaviour, SpriteBehaviour) { MEMBERS(m_behaviourValues) }
DESCRIBE(LungeBarFillBehaviour, SpriteBehaviour) { MEMBERS(m_behaviourValues) }
DESCRIBE(LungeDurationBehaviour, SpriteBehaviour) { MEMBERS(m_behaviourValues) }
DESCRIBE(GrapnelChanceBehaviour, SpriteBehaviour) { MEMBERS(m_behaviourValues) }
DESCRIBE(GrapnelDurationBehaviour, SpriteBehaviour) { MEMBERS(m_behaviourValues) }
DESCRIBE(RingMagnetChanceBehaviour, SpriteBehaviour) { MEMBERS(m_behaviourValues) }
DESCRIBE(RingMagnetDurationBehaviour, SpriteBehaviour) { MEMBERS(m_behaviourValues) }
DESCRIBE(ShieldChanceBehaviour, SpriteBehaviour) { MEMBERS(m_behaviourValues) }
DESCRIBE(ShieldDurationBehaviour, SpriteBehaviour) { MEMBERS(m_behaviourValues) }
DESCRIBE(TwoTimesMultiplierChanceBehaviour, SpriteBehaviour) { MEMBERS(m_behaviourValues) }
DESCRIBE(TwoTimesMultiplierDurationBehaviour, SpriteBehaviour) { MEMBERS(m_behaviourValues) }
DESCRIBE(GlobalMultiplierBehaviour, SpriteBehaviour) { MEMBERS(m_behaviourValues) }
// The remaining revives aren't listed, being set anew by each run. The handler is, as registration
// passes just the event's name and the object.
DESCRIBE(FreeReviveBehaviour, SpriteBehaviour)
{
    MEMBERS(m_numRevives)
    PRIVATE_MEMBERS(Event_StartRunning)
}
DESCRIBE(BossDamageMultiplier, SpriteBehaviour) { MEMBERS(m_behaviourValues) }
// No values here or in the next one: having the component is the whole ability.
DESCRIBE(HeadStartBehaviour, SpriteBehaviour) {}
DESCRIBE(IncreasePowerupChancesMax, SpriteBehaviour) {}

// Until the first StartRunning there are no revives. Each one resets the count, so unused revives
// don't add up.
void FreeReviveBehaviour::OnCreate() { QXEventDispatch::RegisterInterest("StartRunning", this); }

} // namespace Krell
