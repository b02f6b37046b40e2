/*
 * Holds the player's companions in m_places, in the order of the list in the profile, and keeps
 * the two in step. The slots in the profile are positions in that list, so whatever removes a
 * place must shift the slots too, and Write hands over both together. Loading a profile rebuilds
 * the places; later changes to the companions reach Write through the function that Hold gives
 * them. New companions are drawn by weight and belong to nobody until Add. When a run starts, the
 * equipped ones are remembered for it and the consumables among them leave the inventory.
 */
#include "game/profile/companions/sprite_inventory.h"
#include "engine/app/random.h"
#include "game/foundation/event_dispatch.h"
#include "game/profile/companions/sprite_database.h"
#include "game/views/tutorial_view.h"

namespace Krell {

using SpriteType = SpriteDefines::SpriteType;
using Companion = SpriteInventory::Companion;

DESCRIBE(SpriteInventory, SingletonComponent)
{
    MEMBERS(m_numInitialUnlockedSlots, m_ConsumeableSpriteRankProbabilities, m_ConsumeableSpriteProbability,
            m_DurableSpriteProbability, m_DurableSpriteLevelProbabilities)
    PRIVATE_MEMBERS(Event_PlayerStateCreated, Event_PlayerStateLoadComplete, Event_StartRunning)
}

void SpriteInventory::OnStart()
{
    QXEventDispatch::RegisterInterest("PlayerStateCreated", this);
    QXEventDispatch::RegisterInterest("PlayerStateLoadComplete", this);
    // The handler takes consumables out of the inventory, so listeners of higher priority should
    // still find them there.
    QXEventDispatch::RegisterInterest("StartRunning", this, QXEventDispatch::Priority::Lowest);
}

// --- the profile -----------------------------------------------------------------------------------------------------

SpriteInventory::Slots SpriteInventory::CurrentSlots()
{
    Slots slots;
    auto profile = PlayerState::Instance();
    for (int slot = 0; slot < int(slots.size()); ++slot)
        slots[size_t(slot)] = profile ? profile->GetSpriteInventoryIndexInSlot(slot) : -1;
    return slots;
}

void SpriteInventory::TakeOutOfSlots(Slots& slots, int index)
{
    // Slots behind the removed place move up by one: with index 2 gone, the slots 2, 0, 3 become
    // -1, 0, 2. An empty slot stays at -1. The caller must remove the place itself.
    for (int& slot : slots) slot = slot == index ? -1 : slot > index ? slot - 1 : slot;
}

template<class Writer> void SpriteInventory::Write(Writer& writer, const Slots& slots) const
{
    std::vector<PackedSpriteState> packed;
    for (auto& [companion, stored] : m_places) {
        // Starts from what the profile held, so a place without a companion goes back unchanged.
        packed.push_back(stored);
        if (!companion) continue;
        // The constructor cuts levels down to LastLevel, 14. If the profile held 20, the companion
        // packs 14, and the larger of the two, 20, is written back. Below the top the stored value
        // is ignored, so a reset or an ordinary level is written as it is.
        bool isAtTop =
            companion->PackData() == DurableSpriteInstance::LastLevel; // a later version may know higher ones
        packed.back() = {companion->Definition(), std::max(companion->PackData(), isAtTop ? stored.PackedData : 0)};
    }
    writer.PlayerState().SetSpriteInventory(std::move(packed), slots);
}

void SpriteInventory::Hold(const Companion& companion)
{
    // The function refers to this inventory, so it must be taken away when the companion leaves:
    // others may share the companion and keep it longer.
    companion->OnChangedFunc = [this](PlayerStateWriter& writer) { Write(writer, CurrentSlots()); };
    m_places.push_back({companion, {}});
}
void SpriteInventory::LetGo()
{
    for (auto& place : m_places)
        if (place.companion) place.companion->OnChangedFunc = nullptr;
    m_places.clear();
}

void SpriteInventory::Event_PlayerStateCreated(PlayerStateWriter* writer)
{
    writer->PlayerState().SetNumUnlockedSpriteInventorySlots(m_numInitialUnlockedSlots);
    ClearInventory(*writer);
}

// Companions that the catalogue doesn't know came with a later version, on another device of the player: they keep
// their places. Gaps in a damaged list go, and whoever stands behind them moves up, in the profile as well: the slots
// hold positions.
void SpriteInventory::Event_PlayerStateLoadComplete(PlayerState* profile)
{
    LetGo();
    Slots slots = CurrentSlots();
    auto stored = (*profile)->SpriteInventoryState;
    // When a gap is met, the size of m_places is the position it would have had after the earlier
    // gaps went. For the list A, gap, B and a slot holding 2, the gap is at 1, the slot becomes 1,
    // and B is then placed at 1.
    for (auto& [definition, data] : stored) {
        bool durable = definition.Type == SpriteType::Durable;
        if (auto sprite = durable ? CreateSpriteInstance(definition, {data}) : CreateSpriteInstance(definition)) {
            Hold(sprite);
            // Keeps the original number beside the companion, whose level may have been cut, so
            // that Write can restore it.
            m_places.back().stored = {definition, data};
        } else if (!definition.Name.value_or("").empty()) {
            Log::Warning("The profile has a companion that this version doesn't know: " + *definition.Name);
            m_places.push_back({nullptr, {definition, data}});
        } else
            TakeOutOfSlots(slots, int(m_places.size()));
    }
    // Equal sizes mean that there was no gap, so no slot moved and the profile needs no writing.
    if (m_places.size() == stored.size()) return;
    NonCriticalPlayerStateWriter writer;
    Write(writer, slots);
}

// --- new companions --------------------------------------------------------------------------------------------------

Companion SpriteInventory::CreateSpriteInstance(const SpriteDefinition& definition) const
{
    if (definition.Type == SpriteType::Durable) return CreateSpriteInstance(definition, {});
    auto database = SpriteDatabase::Instance();
    auto sprite = database ? database->GetConsumableSprite(definition) : nullptr;
    // Loading relies on this null to recognise a companion that the catalogue doesn't know.
    if (!sprite) return nullptr;
    return std::make_shared<ConsumableSpriteInstance>(sprite, sprite->Get<SpriteBehaviour>());
}
Companion SpriteInventory::CreateSpriteInstance(const SpriteDefinition& definition, DurableSpriteData data) const
{
    auto database = SpriteDatabase::Instance();
    auto sprite = database ? database->GetDurableSprite(definition) : nullptr;
    if (!sprite) return nullptr;
    return std::make_shared<DurableSpriteInstance>(sprite, sprite->Get<SpriteBehaviour>(), data);
}

// The position of the weight that was drawn. Without any weights the first.
static int Draw(const std::vector<float>& weights)
{
    float sum = 0;
    for (float weight : weights) sum += weight;
    float rest = Random::Float(0, sum);
    int last = int(weights.size()) - 1;
    // Weights needn't add up to 1. For 1, 3 and 6 a draw of 3.5 leaves 2.5 after the first and
    // -0.5 after the second, so the result is 1. The last weight isn't tested but takes whatever
    // remains, rounding errors included.
    for (int i = 0; i < last; ++i)
        if ((rest -= weights[size_t(i)]) <= 0) return i;
    return std::max(last, 0);
}

SpriteDefinition SpriteInventory::SelectRandomSpriteFromList(const std::vector<SpriteDefinition>& definitions) const
{
    auto database = SpriteDatabase::Instance();
    // Draw returns 0 even for an empty list, which would then be read out of bounds.
    if (definitions.empty() || !database) return SpriteDefinition::CreateEmpty();
    std::vector<float> weights;
    for (auto& definition : definitions) {
        auto sprite = database->GetSprite(definition);
        // An unknown companion still gets an entry, because the position drawn among the weights
        // is used in the definitions.
        weights.push_back(sprite ? sprite->DropRate : 0);
    }
    return definitions[size_t(Draw(weights))];
}

Companion SpriteInventory::CreateRandomSpriteInstance() const
{
    // The two values are shares of their sum: 3 and 1 give a consumable in about three draws of
    // four.
    float drawn = Random::Float(0, m_ConsumeableSpriteProbability + m_DurableSpriteProbability);
    return drawn <= m_ConsumeableSpriteProbability ? CreateRandomConsumableSpriteInstance()
                                                   : CreateRandomDurableSpriteInstance();
}
Companion SpriteInventory::CreateRandomConsumableSpriteInstance() const
{
    return CreateRandomConsumableSpriteInstance(Draw(m_ConsumeableSpriteRankProbabilities));
}
Companion SpriteInventory::CreateRandomConsumableSpriteInstance(int rank) const
{
    auto database = SpriteDatabase::Instance();
    if (!database) return nullptr;
    return CreateSpriteInstance(SelectRandomSpriteFromList(database->GetEnabledConsumeableSpritesInDatabase(rank)));
}
Companion SpriteInventory::CreateRandomDurableSpriteInstance() const
{
    // The position drawn is the level itself, from 0, so the first weight belongs to the lowest
    // level.
    return CreateRandomDurableSpriteInstance(Draw(m_DurableSpriteLevelProbabilities));
}
Companion SpriteInventory::CreateRandomDurableSpriteInstance(int level) const
{
    auto database = SpriteDatabase::Instance();
    if (!database) return nullptr;
    return CreateSpriteInstance(SelectRandomSpriteFromList(database->GetAllEnabledDurableSprites()), {level});
}

// --- changes ---------------------------------------------------------------------------------------------------------

bool SpriteInventory::Add(const Companion& companion, PlayerStateWriter& writer)
{
    if (!companion) return false;
    Hold(companion);
    // The new place is the last one, so the slots still point to the right companions.
    Write(writer, CurrentSlots());
    return true;
}

void SpriteInventory::Remove(int index, PlayerStateWriter& writer)
{
    // Leaves places alone that hold a companion this version doesn't know, as well as positions
    // outside the list.
    if (!GetSprite(index)) return;
    Slots slots = CurrentSlots();
    TakeOutOfSlots(slots, index);
    m_places[size_t(index)].companion->OnChangedFunc = nullptr;
    m_places.erase(m_places.begin() + index);
    Write(writer, slots);
}

void SpriteInventory::ClearInventory(PlayerStateWriter& writer)
{
    LetGo();
    Write(writer, {-1, -1, -1});
}

void SpriteInventory::SetSpriteSlots(std::span<const int> slots, PlayerStateWriter& writer)
{
    Slots all = {-1, -1, -1}, before = CurrentSlots();
    std::copy_n(slots.begin(), std::min(slots.size(), all.size()), all.begin());
    // The caller can't see such a companion and passes -1 for its slot, which would unequip it. If
    // the slots were 4, -1, 1 with a stranger at 4, a request for -1, 2, -1 ends as 4, 2, -1. A
    // slot that the caller fills is overwritten all the same.
    for (size_t i = 0; i < all.size(); ++i) // a stranger's place looks empty
        if (bool isStranger = before[i] >= 0 && before[i] < GetNumSprites() && !GetSprite(before[i]);
            isStranger && all[i] < 0)
            all[i] = before[i];
    Write(writer, all);
}

void SpriteInventory::UnlockSlots(int count, PlayerStateWriter& writer)
{
    writer.PlayerState().UnlockSpriteInventorySlots(count);
}

// --- what there is ---------------------------------------------------------------------------------------------------

Ref<SpriteInstance> SpriteInventory::GetSprite(int index) const
{
    return index >= 0 && index < GetNumSprites() ? m_places[size_t(index)].companion.get() : nullptr;
}
Ref<DurableSpriteInstance> SpriteInventory::GetSpriteAsDurable(int index) const
{
    return GetSprite(index).As<DurableSpriteInstance>();
}
Ref<ConsumableSpriteInstance> SpriteInventory::GetSpriteAsConsumable(int index) const
{
    return GetSprite(index).As<ConsumableSpriteInstance>();
}
int SpriteInventory::Find(const std::function<bool(const SpriteInstance&)>& isWanted) const
{
    auto found =
        std::ranges::find_if(m_places, [&](auto& place) { return place.companion && isWanted(*place.companion); });
    return found == m_places.end() ? -1 : int(found - m_places.begin());
}
int SpriteInventory::FindFirstIndexOf(const SpriteDefinition& definition) const
{
    return Find([&](auto& companion) { return companion.Definition() == definition; });
}
int SpriteInventory::FindSprite(const SpriteInstance& instance) const
{
    // Compares the object, not the definition: the player may own several companions of one kind.
    return Find([&](auto& companion) { return &companion == &instance; });
}

int SpriteInventory::GetNumSpritesOfBehaviour(const SpriteInstance& instance) const
{
    if (!instance.Behaviour()) return 0;
    // Abilities are compared by the name of their owner, so companions of different entries can
    // count together. The given one counts too if it is held here.
    auto& name = instance.Behaviour()->Owner().Name();
    return int(std::ranges::count_if(m_places, [&](auto& place) {
        auto behaviour = place.companion ? place.companion->Behaviour() : nullptr;
        return behaviour && behaviour->Owner().Name() == name;
    }));
}

Ref<SpriteInstance> SpriteInventory::GetSpriteInSlot(int slot) const
{
    auto profile = PlayerState::Instance();
    bool exists = profile && slot >= 0 && slot < SpriteDefines::MaxLoadedSprites;
    return exists ? GetSprite(profile->GetSpriteInventoryIndexInSlot(slot)) : nullptr;
}
Ref<SpriteInstance> SpriteInventory::GetRunningSpriteInSlot(int slot) const
{
    // Still answers for a consumable during its run, when GetSpriteInSlot no longer finds it.
    return slot >= 0 && slot < int(m_runningSlots.size()) ? m_runningSlots[size_t(slot)] : nullptr;
}
int SpriteInventory::NumUnlockedSlots() const
{
    auto profile = PlayerState::Instance();
    // A stored profile may hold any number, and the companions' page builds each place.
    return profile ? std::clamp((*profile)->NumUnlockedSpriteInventorySlots, 0, MostPlaces) : 0;
}

// --- the run ---------------------------------------------------------------------------------------------------------

void SpriteInventory::ChooseForRun()
{
    m_runningSprites.clear();
    m_runningSlots = {};
    for (int slot = 0; slot < SpriteDefines::MaxLoadedSprites; ++slot)
        if (auto equipped = GetSpriteInSlot(slot)) {
            // Takes the shared pointer from the place, so that a consumable lives on after Remove
            // has erased it there. The search can't fail, since the companion has just come from
            // m_places.
            m_runningSprites.push_back(m_places[size_t(FindSprite(*equipped))].companion);
            m_runningSlots[size_t(slot)] = equipped;
        }
}

void SpriteInventory::Event_StartRunning()
{
    // Must come before the removal, which empties the slots that the choice is read from.
    ChooseForRun();
    WithPlayerStateWriter("Removing Consumable Sprites", [this](PlayerStateWriter& writer) {
        auto& tutorial = TutorialView::Current();
        if (tutorial.IsPhaseActive(TutorialView::Phase::FTUE_Run_With_Sprite))
            tutorial.CompletePhaseImmediately(TutorialView::Phase::FTUE_Run_With_Sprite, writer);
        for (auto& companion : m_runningSprites) {
            if (companion->Type() != SpriteType::Consumable) continue;
            // The position is looked up for each companion because every removal shifts those
            // behind it: with consumables at 1 and 3, the second is at 2 once the first has gone.
            // One equipped in two slots isn't found the second time, and Remove ignores the -1.
            Remove(FindSprite(*companion), writer);
            tutorial.ActivatePhase(writer, TutorialView::Phase::FTUE_Sprite_Get_Second_Drop);
        }
    });
}

} // namespace Krell
