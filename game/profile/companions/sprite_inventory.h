// SpriteInventory: the companions that the player owns, and the three that come along.
// So far only what a new profile starts with, and nobody comes along.
#pragma once
#include "game/core/scene_singleton.h"
#include "game/profile/companions/sprite_behaviours.h"
#include "game/profile/state/player_state_writer.h"

namespace Krell {

class SpriteInventory : public SceneSingleton<SpriteInventory> {
    TYPE(SpriteInventory)
public:
    // The ability of the first companion in this run that has it, and that companion; none when nobody has.
    template<class T> static Ref<T> GetEquippedBehaviour(Ref<SpriteInstance>& companion)
    {
        companion = nullptr;
        auto inventory = Instance();
        if (!inventory) return nullptr;
        for (auto& running : inventory->m_runningSprites) {
            auto ability = running->Behaviour();
            if (!ability || &ability->GetType() != &TypeOf<T>()) continue;
            companion = running.get();
            return ability.template As<T>();
        }
        return nullptr;
    }

    // Who comes along in that slot, 0 to 2; none when it is empty.
    Ref<SpriteInstance> GetSpriteInSlot(int slot) const
    {
        return size_t(slot) < m_runningSprites.size() ? Ref(m_runningSprites[size_t(slot)].get()) : nullptr;
    }

    // --- new companions; none where nothing fits
    using Companion = std::shared_ptr<SpriteInstance>;
    Companion CreateSpriteInstance(const SpriteDefinition&) { return nullptr; }
    Companion CreateRandomSpriteInstance() { return nullptr; }
    Companion CreateRandomConsumableSpriteInstance() { return nullptr; } // of a rank drawn by the weights
    Companion CreateRandomConsumableSpriteInstance(int) { return nullptr; }
    Companion CreateRandomDurableSpriteInstance() { return nullptr; } // at a level drawn by the weights
    Companion CreateRandomDurableSpriteInstance(int) { return nullptr; }
    bool Add(const Companion&, PlayerStateWriter&) { return false; }
    int GetNumSpritesOfBehaviour(const SpriteInstance&) const { return 0; }

    void OnStart() override;
    void OnDestroy() override;

private:
    void Event_PlayerStateCreated(PlayerStateWriter* writer);
    int m_numInitialUnlockedSlots = 8;
    std::vector<std::shared_ptr<SpriteInstance>> m_runningSprites; // in the order of their slots
};

} // namespace Krell
