// What companions can do for a run. Each ability is a class of its own; whoever it concerns asks for the companion that
// has it, and shows its effect meanwhile:
//
//     Ref<SpriteInstance> companion;
//     auto ability = SpriteInventory::GetEquippedBehaviour<ShieldDurationBehaviour>(companion);
//     float extra = ability ? ability->GetExtraDuration(*companion) : 0;
//     if (companion) companion->SetEffectActive(true);
#pragma once
#include "game/profile/companions/sprite_instance.h"

namespace Krell {

class SpriteBehaviour : public Component {
    TYPE(SpriteBehaviour)
};

// By the companion's level, and one value for all that are used up.
template<class T> struct SpriteBehaviourValues {
    std::vector<T> m_durableLevelFactors = std::vector<T>(15);
    T m_consumableFactor{};

    T For(const SpriteInstance& companion, bool nextLevel, T neutral) const
    {
        if (companion.Type() == SpriteDefines::SpriteType::Consumable) return m_consumableFactor;
        if (companion.Type() != SpriteDefines::SpriteType::Durable || m_durableLevelFactors.empty()) return neutral;
        size_t last = m_durableLevelFactors.size() - 1;
        return m_durableLevelFactors[std::min(size_t(companion.GetAbstractLevel() + nextLevel), last)];
    }
};
using SpriteBehaviourValuesFloat = SpriteBehaviourValues<float>;
using SpriteBehaviourValuesInt = SpriteBehaviourValues<int>;
RECORD(SpriteBehaviourValuesFloat, m_durableLevelFactors, m_consumableFactor)
RECORD(SpriteBehaviourValuesInt, m_durableLevelFactors, m_consumableFactor)

#define VALUED_BEHAVIOUR(Class, Value, Getter, neutral)                                                                \
    class Class : public SpriteBehaviour {                                                                             \
        TYPE(Class)                                                                                                    \
    public:                                                                                                            \
        Value Getter(const SpriteInstance& companion, bool nextLevel = false) const                                    \
        {                                                                                                              \
            return m_behaviourValues.For(companion, nextLevel, neutral);                                               \
        }                                                                                                              \
                                                                                                                       \
    private:                                                                                                           \
        SpriteBehaviourValues<Value> m_behaviourValues;                                                                \
    };
VALUED_BEHAVIOUR(RingMultiplierBehaviour, float, GetMultiplier, 1)
VALUED_BEHAVIOUR(BankDroppedRingsBehaviour, float, GetMultiplier, 0)
VALUED_BEHAVIOUR(ComboWindowBehaviour, float, GetExtraDuration, 0)
VALUED_BEHAVIOUR(LungeBarFillBehaviour, float, GetFillMultiplier, 1)
VALUED_BEHAVIOUR(LungeDurationBehaviour, float, GetExtraDuration, 0)
VALUED_BEHAVIOUR(GrapnelChanceBehaviour, int, GetExtraChance, 0)
VALUED_BEHAVIOUR(GrapnelDurationBehaviour, int, GetExtraDuration, 0)
VALUED_BEHAVIOUR(RingMagnetChanceBehaviour, float, GetExtraChance, 0)
VALUED_BEHAVIOUR(RingMagnetDurationBehaviour, float, GetExtraDuration, 0)
VALUED_BEHAVIOUR(ShieldChanceBehaviour, float, GetExtraChance, 0)
VALUED_BEHAVIOUR(ShieldDurationBehaviour, float, GetExtraDuration, 0)
VALUED_BEHAVIOUR(TwoTimesMultiplierChanceBehaviour, float, GetFrequencyFactor, 0)
VALUED_BEHAVIOUR(TwoTimesMultiplierDurationBehaviour, float, GetDurationFactor, 0)
VALUED_BEHAVIOUR(GlobalMultiplierBehaviour, float, GetExtraMultiplier, 0)
#undef VALUED_BEHAVIOUR

// Revives the runner some times in each run.
class FreeReviveBehaviour : public SpriteBehaviour {
    TYPE(FreeReviveBehaviour)
public:
    bool HasFreeRevive() const { return m_revivesRemaining > 0; }
    void UseFreeRevive() { --m_revivesRemaining; }
    int RevivesRemaining() const { return m_revivesRemaining; }
    int InitialNumRevives() const { return m_numRevives; }

    void OnCreate() override;

private:
    void Event_StartRunning() { m_revivesRemaining = m_numRevives; }
    int m_numRevives = 0, m_revivesRemaining = 0;
};

// Each hit on a boss counts so many times, whatever the companion's kind and level.
class BossDamageMultiplier : public SpriteBehaviour {
    TYPE(BossDamageMultiplier)
public:
    int GetMultiplier(const SpriteInstance&) const { return int(m_behaviourValues.m_consumableFactor); }

private:
    SpriteBehaviourValuesFloat m_behaviourValues;
};

class HeadStartBehaviour : public SpriteBehaviour { // the run begins with a lunge
    TYPE(HeadStartBehaviour)
};
class IncreasePowerupChancesMax : public SpriteBehaviour { // no random power-up stays away
    TYPE(IncreasePowerupChancesMax)
};

} // namespace Krell
