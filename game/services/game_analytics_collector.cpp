#include "game/platform/analytics/game_analytics_collector.h"
#include "engine/base/text.h"
#include "engine/device/device.h"
#include "game/foundation/language_string_identifier.h"
#include "game/foundation/platform.h"
#include "game/foundation/text_of.h"
#include "game/platform/analytics/project_enums.h"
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

bool Collector::IsDisabled() { return Platform::IsVuzuzeVadirivi(); }

// Nothing is made where no receiver is set, either.
template<class T, class Fill>
static void Tell(const Fill& fill, std::function<bool()> isLateDataReady = {}, std::function<void(T&)> setLateData = {})
{
    if (Collector::IsDisabled() || !Analytics::GetAnalyticsSettings()) return;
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
    if (!IsDisabled()) Analytics::ResetEventIndex();
    Tell<SessionStarted>(
        [&](SessionStarted& event) {
            event.SessionNumber = sessionID;
            event.OSVersion = Device().operatingSystem;
            event.DeviceMemorySize = Device().memoryMegabytes;
        },
        &IsSessionStartedLateDataReadyAction, &SetSessionStartedLateDataFunc);
}
bool Collector::IsSessionStartedLateDataReadyAction() { return LungeLegalPlugin::AccessGranted(); }
void Collector::SetSessionStartedLateDataFunc(SessionStarted& event) { event.Age = LungeLegalPlugin::UserAge(); }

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
        event.Reason = OstrelProject::OstrelEnumExtensions::GetString(reason);
    });
}

// --- runs ------------------------------------------------------------------------------------------------------------

static std::string MissionName(bool chainA)
{
    auto missions = MissionManager::Instance();
    auto mission = missions ? missions->GetCurrentMission(chainA) : nullptr;
    return mission ? std::string(NameOf(mission->DescriptionId())) : "";
}

static void TellCharacter(int slot, std::string& name, int& level)
{
    auto profile = PlayerState::Instance();
    auto character = profile ? profile->GetCharacterSlot(slot) : CharacterDefines::Type::None;
    name = ToLower(NameOf(character));
    if (character != CharacterDefines::Type::None) level = profile->GetCharacterState(character).UpgradableLevel + 1;
}
static void TellCompanion(int slot, std::string& name, int& level)
{
    auto companions = SpriteInventory::Instance();
    auto companion = companions ? companions->GetSpriteInSlot(slot) : nullptr;
    if (!companion) return;
    if (auto ability = companion->Behaviour()) name = ability->Owner().Name();
    level = companion->GetAbstractLevel() + 1;
}

void Collector::RunStartEvent(const Guid& raceId, RunType type)
{
    Tell<RunStart>([&](RunStart& event) {
        event.RaceID = raceId.ToText();
        event.RunMode = NameOf(type);
        auto profile = PlayerState::Instance();
        event.BaseMultiplier = profile ? (*profile)->GlobalMultiplier : 1;
        TellCharacter(1, event.CharacterSlot1, event.CharacterLevel1); // who runs comes first
        TellCharacter(0, event.CharacterSlot2, event.CharacterLevel2);
        TellCharacter(2, event.CharacterSlot3, event.CharacterLevel3);
        TellCompanion(1, event.SpriteSlot1, event.SpriteLevel1);
        TellCompanion(0, event.SpriteSlot2, event.SpriteLevel2);
        TellCompanion(2, event.SpriteSlot3, event.SpriteLevel3);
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
        event.Reason = OstrelProject::OstrelEnumExtensions::GetString(reason);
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
