// SpriteInventory: the companions that the player owns, and the three that come along.
//
// The profile holds them in packed form: instances are made from it whenever it has loaded, and every change is written
// back within the caller's writer. "StartRunning" takes the equipped ones into the run. Consumables leave the inventory
// at that moment, after everybody else has heard the event.
#pragma once
#include "game/core/scene_singleton.h"
#include "game/profile/companions/sprite_behaviours.h"
#include "game/profile/state/player_state_writer.h"

namespace Krell {

class SpriteInventory : public SceneSingleton<SpriteInventory> {
    TYPE(SpriteInventory)
public:
    using Companion = std::shared_ptr<SpriteInstance>;

    // --- the run
    void ChooseForRun(); // who comes along: before its track is built, and once more as it starts
    // The ability of the first companion that has exactly this one, and that companion; none when nobody has.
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
    Ref<SpriteInstance> GetRunningSpriteInSlot(int slot) const; // also after the run, until the next one

    // --- new companions; none where nothing fits. They aren't in the inventory yet.
    Companion CreateSpriteInstance(const SpriteDefinition& definition) const; // a durable one at level 0
    Companion CreateSpriteInstance(const SpriteDefinition& definition, DurableSpriteData data) const; // durable only
    Companion CreateRandomSpriteInstance() const;
    Companion CreateRandomConsumableSpriteInstance() const; // of a rank drawn by the weights
    Companion CreateRandomConsumableSpriteInstance(int rank) const;
    Companion CreateRandomDurableSpriteInstance() const; // at a level drawn by the weights
    Companion CreateRandomDurableSpriteInstance(int level) const;
    SpriteDefinition SelectRandomSpriteFromList(const std::vector<SpriteDefinition>& definitions) const;

    // --- changes
    bool Add(const Companion& companion, PlayerStateWriter& writer); // false for none; however many there are
    void Remove(int index, PlayerStateWriter& writer);
    void ClearInventory(PlayerStateWriter& writer);
    void SetSpriteSlots(std::span<const int> slots, PlayerStateWriter& writer); // three indices, or -1 for nobody
    void UnlockSlots(int count, PlayerStateWriter& writer);                     // more room

    // --- what there is. An index is a position in the inventory; -1: not there.
    int GetNumSprites() const { return int(m_places.size()); }
    Ref<SpriteInstance> GetSprite(int index) const; // none also for one that only a later version knows
    Ref<DurableSpriteInstance> GetSpriteAsDurable(int index) const;
    Ref<ConsumableSpriteInstance> GetSpriteAsConsumable(int index) const;
    int FindFirstIndexOf(const SpriteDefinition& definition) const;
    int FindSprite(const SpriteInstance& instance) const;
    bool Contains(const SpriteDefinition& definition) const { return FindFirstIndexOf(definition) >= 0; }
    int GetNumSpritesOfBehaviour(const SpriteInstance& instance) const; // of the same name
    Ref<SpriteInstance> GetSpriteInSlot(int slot) const;
    int NumInitialUnlockedSlots() const { return m_numInitialUnlockedSlots; }
    int NumUnlockedSlots() const; // how many the player may use

    void OnStart() override;

private:
    using Slots = std::array<int, SpriteDefines::MaxLoadedSprites>;
    static constexpr int MostPlaces = 200;
    static Slots CurrentSlots();
    static void TakeOutOfSlots(Slots& slots, int index);
    template<class Writer> void Write(Writer& writer, const Slots& slots) const;
    void Hold(const Companion& companion);
    void LetGo(); // of all
    int Find(const std::function<bool(const SpriteInstance&)>& isWanted) const;
    void Event_PlayerStateCreated(PlayerStateWriter* writer);
    void Event_PlayerStateLoadComplete(PlayerState* profile);
    void Event_StartRunning();

    int m_numInitialUnlockedSlots = 8;
    std::vector<float> m_ConsumeableSpriteRankProbabilities = {70, 25, 5}; // weights, as all of these
    float m_ConsumeableSpriteProbability = 60, m_DurableSpriteProbability = 40;
    std::vector<float> m_DurableSpriteLevelProbabilities = std::vector<float>(15);

    struct Place {
        Companion companion;      // none: a stranger
        PackedSpriteState stored; // as the profile held him when it was loaded
    };
    std::vector<Place> m_places;
    std::vector<Companion> m_runningSprites; // of this run or the last one, in the order of their slots
    std::array<Ref<SpriteInstance>, SpriteDefines::MaxLoadedSprites> m_runningSlots;
};

} // namespace Krell
