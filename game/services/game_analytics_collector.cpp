#include "game/platform/analytics/game_analytics_collector.h"
#include "engine/base/text.h"
#include "engine/device/device.h"
#include "game/foundation/language_string_identifier.h"
#include "game/foundation/platform.h"
#include "game/foundation/text_of.h"
#include "game/platform/compliance/legal_plugin.h"
#include "game/profile/companions/sprite_inventory.h"
#include "game/profile/events/event.h"
#include "game/profile/progression/mission_manager.h"
#include "game/services/analytics_events.h"
#include "game/store/vendor_product.h"
#include "game/track/track_resources_manager.h"

namespace Krell {

ENUM(GameAnalyticsCollector::FTUEEventTypes, Phase, Step)
using Collector = GameAnalyticsCollector;

// Nobody listens in the kids' edition, nor where no receiver is set: nothing is made then.
template<class T, class Fill>
static void Tell(const Fill& fill, std::function<bool()> isLateDataReady = {}, std::function<void(T&)> setLateData = {})
{
    if (Platform::IsVuzuzeVadirivi() || !Analytics::GetAnalyticsSettings()) return;
    auto event = T::Create(std::move(isLateDataReady), std::move(setLateData));
    fill(*event);
    Analytics::PushAnalyticsEventToAutomaticQueue(std::move(event));
}

// --- the player ------------------------------------------------------------------------------------------------------

void Collector::NewPlayerEvent()
{
    Tell<NewPlayer>([](NewPlayer&) {});
}

void Collector::SessionStartedEvent(int sessionID)
{
    if (!Platform::IsVuzuzeVadirivi()) Analytics::ResetEventIndex();
    Tell<SessionStarted>(
        [&](SessionStarted& event) {
            event.SessionNumber = sessionID;
            event.OSVersion = Device().operatingSystem;
            event.DeviceMemorySize = Device().memoryMegabytes;
        },
        &LungeLegalPlugin::AccessGranted, [](SessionStarted& event) { event.Age = LungeLegalPlugin::UserAge(); });
}

void Collector::SessionEndedEvent(int sessionID, int64_t sessionLength)
{
    Tell<SessionEnded>([&](SessionEnded& event) {
        event.SessionNumber = sessionID;
        event.SessionLength = sessionLength;
    });
}

void Collector::FTUEEventFromPhase(TutorialView::Phase phase, Text raceId)
{
    Tell<FTUE>([&](FTUE& event) {
        event.Type = NameOf(FTUEEventTypes::Phase);
        event.Name = ToLower(NameOf(phase));
        event.RaceID = raceId;
    });
}

void Collector::FTUEEventFromStep(Text stepName, Text stepId, Text raceId)
{
    Tell<FTUE>([&](FTUE& event) {
        event.Type = NameOf(FTUEEventTypes::Step);
        event.Name = stepName;
        event.StepID = stepId;
        event.RaceID = raceId;
    });
}

void Collector::UnlockCharacterEvent(CharacterDefines::Type character, AnalyticsReason reason)
{
    Tell<UnlockCharacter>([&](UnlockCharacter& event) {
        event.Character = NameOf(character);
        event.Reason = EnumToString(reason, 8);
    });
}

// --- runs ------------------------------------------------------------------------------------------------------------

static std::string MissionName(bool chainA)
{
    auto missions = MissionManager::Instance();
    auto mission = missions ? missions->GetCurrentMission(chainA) : nullptr;
    return mission ? std::string(NameOf(mission->DescriptionId())) : "";
}

void Collector::RunStartEvent(const Guid& raceId, RunType type)
{
    Tell<RunStart>([&](RunStart& event) {
        event.RaceID = raceId.ToText();
        event.RunMode = NameOf(type);
        auto profile = PlayerState::Instance();
        auto companions = SpriteInventory::Instance();
        event.BaseMultiplier = profile ? (*profile)->GlobalMultiplier : 1;
        for (size_t place = 0; place < 3; ++place) {
            int slot = std::array{1, 0, 2}[place]; // who runs comes first
            auto character = profile ? profile->GetCharacterSlot(slot) : CharacterDefines::Type::None;
            event.CharacterSlots[place] = ToLower(NameOf(character));
            event.CharacterLevels[place] = character == CharacterDefines::Type::None
                                               ? -1
                                               : profile->GetCharacterState(character).UpgradableLevel + 1;
            auto companion = companions ? companions->GetSpriteInSlot(slot) : nullptr;
            auto ability = companion ? companion->Behaviour() : nullptr;
            event.SpriteSlots[place] = ability ? ability->Owner().Name() : "";
            event.SpriteLevels[place] = companion ? companion->GetAbstractLevel() + 1 : -1;
        }
        event.Mission1 = MissionName(true);
        event.Mission2 = MissionName(false);
        if (auto track = TrackResourcesManager::Instance()) event.Zone = track->CurrentZoneID();
    });
}

void Collector::EventRunStartEvent(const Guid& raceId, const Event& currentEvent,
                                   const EventDefinition& eventDefinition, int64_t startTime, int64_t endTime,
                                   Text prize)
{
    Tell<EventRunStart>([&](EventRunStart& event) {
        event.RaceID = raceId.ToText();
        event.EventTitle = currentEvent.Title();
        event.EventID = ToText(currentEvent.EventId()) + "_" + ToText(startTime);
        event.EventStart = startTime;
        event.EventEnd = endTime;
        event.EventTimeRemaining = int(currentEvent.TimeRemaining().TotalSeconds());
        event.EventPrize = prize;
        if (auto* criterion = eventDefinition.Criteria()) event.EventMethod = criterion->m_key;
        event.EventTokensTotal = currentEvent.Progress();
        event.EventGoal = currentEvent.Target() > 0 ? currentEvent.Target() : -1;
    });
}

// --- what is given, spent and bought ---------------------------------------------------------------------------------

template<class T>
static void TellResource(std::string_view itemID, AnalyticsReason reason, int quantity, int64_t totalQuantity)
{
    Tell<T>([&](T& event) {
        event.Resource = itemID;
        event.Reason = EnumToString(reason, 8);
        event.Quantity = quantity;
        event.TotalQuantity = totalQuantity;
    });
}
void Collector::ResourceGivenEvent(Text itemID, AnalyticsReason reason, int quantity, int64_t totalQuantity)
{
    TellResource<ResourceGiven>(itemID, reason, quantity, totalQuantity);
}
void Collector::ResourceUsedEvent(Text itemID, AnalyticsReason reason, int quantity, int64_t totalQuantity)
{
    TellResource<ResourceUsed>(itemID, reason, quantity, totalQuantity);
}

void Collector::IAPCompleteEvent(const VendorProduct& product, bool wasPromptPurchase,
                                 const VJVazTypes::IAPTransactionInfo& iapData)
{
    Tell<IAPComplete>([&](IAPComplete& event) {
        event.Item = TextOf(product.StoreDescription());
        auto& items = product.InventoryItems();
        event.ItemType = items.empty() ? "Null" : items.front().m_inventoryId;
        event.TransactionID = iapData.TransactionId.value_or("");
        event.TransactionSource = wasPromptPurchase ? "Prompt" : "Store";
        event.UsdCost = product.GetFixedUSDCost();
    });
}

// --- pages and adverts -----------------------------------------------------------------------------------------------

void Collector::ButtonPressedEvent(Text buttonName)
{
    Tell<ButtonPressed>([&](ButtonPressed& event) { event.ButtonName = buttonName; });
}

void Collector::InterstitialShownEvent(Text name, Text menu)
{
    Tell<InterstitialShown>([&](InterstitialShown& event) {
        event.Name = name;
        event.Menu = menu;
    });
}

void Collector::AdFullscreenImpressionEvent(Text adType, double revenue, Text revenuePrecision, Text networkName,
                                            Text placement, bool isCrossPromo, std::function<bool()> isRewardReceived,
                                            std::function<void(AdFullscreenImpression&)> setReward)
{
    Tell<AdFullscreenImpression>(
        [&](AdFullscreenImpression& event) {
            event.Placement = placement;
            event.AdType = adType;
            event.AdRevenue = revenue;
            event.AdRevenuePrecision = revenuePrecision;
            event.AdNetwork = networkName;
            event.IsCrossPromo = isCrossPromo;
        },
        std::move(isRewardReceived), std::move(setReward));
}

void Collector::AdBannerImpressionEvent(double revenue, Text revenuePrecision, Text networkName, Text placement)
{
    Tell<AdBannerImpression>([&](AdBannerImpression& event) {
        event.Placement = placement;
        event.AdRevenue = revenue;
        event.AdRevenuePrecision = revenuePrecision;
        event.AdNetwork = networkName;
    });
}

} // namespace Krell
