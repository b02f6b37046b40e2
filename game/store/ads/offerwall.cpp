/*
 * Runs the Tapjoy offerwall: connects, keeps its placements filled, and turns the balance held
 * there into rings. The server's switches, the legal flow and the player's age decide whether it
 * runs at all. A timer in OnEachFrame renews connection, content and balance, and the service
 * answers through two listener components. A balance becomes one inbox item; claiming it first
 * spends the amount at the service and grants it only when that has succeeded. The claim under way
 * is kept in the property store, so that one cut off by the end of the game can be settled at the
 * next start.
 */
#include "game/store/ads/offerwall.h"
#include "engine/app/time.h"
#include "engine/base/number.h"
#include "engine/base/text.h"
#include "engine/bridge/bridge.h"
#include "engine/log/guard.h"
#include "game/core/output.h"
#include "game/foundation/event_dispatch.h"
#include "game/foundation/game_clock.h"
#include "game/foundation/language_string_identifier.h"
#include "game/foundation/property_store.h"
#include "game/platform/compliance/legal_plugin.h"
#include "game/platform/native/native_classes.h"
#include "game/profile/inventory/inbox_manager.h"
#include "game/ui/page_identifiers.h"
#include "game/ui/page_systems.h"
#include "game/vaz/server_dispatch.h"
#include "game/views/tutorial_view.h"

namespace Krell {

DESCRIBE(OfferwallManager, Object, ISystem) {}
DESCRIBE(TapjoyOfferwallManager, OfferwallManager)
{
    MEMBERS(Event_PlayerStatePreLoadCompleteCheck, Event_LegalAccessGranted, Event_OnPropertyStoreSave,
            Event_OnPropertyStoreLoad)
}
DESCRIBE(OfferwallConfiguration, AssetObject)
{
    MEMBERS(m_tapjoyAndroidSDKKey, m_tapjoyIOSSDKKey, m_offerwallPlacements, m_rewardBoxId, m_rewardHeader,
            m_rewardDescription)
}

static constexpr auto kRewardTitle =
    Localisation::LanguageStringIdentifier::OFFER_WALL_REWARD_HEADER; // by which its item is found
static constexpr const char* kClaimProperty = "Offerwall_Claim"; // rings that the service was asked to spend
static NativeClass Tapjoy() { return Bridge::Class(kOfferwall); }

// --- the server's switches -------------------------------------------------------------------------------------------

static Session<OfferwallConfiguration::SystemState> s_systemState;

const std::map<std::string_view, OfferwallPlacementLocation> OfferwallConfiguration::SettingNameToPlacementLocation = {
    {"offerWallLandingEnable", OfferwallPlacementLocation::MainMenu},
    {"offerWallStoreEnable", OfferwallPlacementLocation::Store},
    {"offerWallStoreBackoutEnable", OfferwallPlacementLocation::StoreBackout},
    {"offerWallCurrencyShortfallEnable", OfferwallPlacementLocation::Shortfall}};

// Anything but Enabled closes the whole wall.
bool OfferwallConfiguration::HardKillSwitch() { return *s_systemState != SystemState::Enabled; }
bool OfferwallPlacementConfiguration::SoftKillSwitch() const
{
    auto& switches = *OfferwallConfiguration::PlacementKillSwitches;
    auto known = switches.find(m_placementLocation);
    // The other way round from the hard switch: a location the server hasn't mentioned stays open.
    return known != switches.end() && known->second;
}

void OfferwallConfiguration::OnLogin(const VJVazTypes::LoginResponse& answer)
{
    if (!answer.CustomParams) return;
    bool isConcerned = false;
    for (auto& [key, value] : *answer.CustomParams) {
        // A value that is missing or other than True counts as off.
        bool isOn = value == True;
        auto location = SettingNameToPlacementLocation.find(key.value_or(""));
        if (key == OfferWallEnable)
            s_systemState = isOn ? SystemState::Enabled : SystemState::Disabled;
        else if (location != SettingNameToPlacementLocation.end())
            (*PlacementKillSwitches)[location->second] = !isOn;
        else
            continue;
        isConcerned = true;
    }
    auto wall = ProcessManager::GetSystemSafe<TapjoyOfferwallManager>();
    // Done once, after the whole answer has been read, so the order of the settings doesn't
    // matter. An answer without any offerwall setting leaves the placements alone.
    if (isConcerned && wall) wall->InitialiseFromGameData();
}

// --- start and end ---------------------------------------------------------------------------------------------------

// Hears the service.
class TapjoyListener : public Component {
    TYPE(TapjoyListener)
public:
    Ref<TapjoyOfferwallManager> wall;

private:
    void OnConnectSuccess() { wall->OfferwallConnectionSucceeded(); }
    void OnConnectFailure() { wall->OfferwallConnectionFailed(); }
    void OnSpendCurrencyResponse() { wall->RewardSpent(true); }
    void OnSpendCurrencyResponseFailure(const std::string& message)
    {
        QXOutput::LogError(message);
        wall->RewardSpent(false);
    }
    void OnRequestFailure(const std::string& placement)
    {
        // A failed request may be the first sign of a lost connection, so the service is asked
        // before the state is changed.
        if (!Tapjoy().Call<bool>("IsConnected")) wall->OfferwallConnectionFailed();
        wall->TellPlacementReady(false, placement);
    }
    void OnContentReady(const std::string& placement) { wall->TellPlacementReady(true, placement); }
    void OnContentDismiss(const std::string& placement)
    {
        wall->TellPlacementReady(false, placement);
        // Content that has been shown is used up. The placement counts as not ready until
        // OnContentReady reports the new request.
        Tapjoy().Call("RequestContent", placement);
    }
};
DESCRIBE(TapjoyListener, Component)
{
    MEMBERS(OnConnectSuccess, OnConnectFailure, OnSpendCurrencyResponse, OnSpendCurrencyResponseFailure,
            OnRequestFailure, OnContentReady, OnContentDismiss)
}

class TapjoyRewardListener : public Component {
    TYPE(TapjoyRewardListener)
public:
    Ref<TapjoyOfferwallManager> wall;

private:
    void OnGetCurrencyBalanceResponse(const std::string& message) // currency, amount
    {
        auto fields = Split(message, "|");
        // Taking the last field means a separator inside the currency's name does no harm:
        // "Rings|120" gives 120.
        wall->BalanceKnown(Parse<int>(fields.back()));
    }
    // No value means that the question failed, which is not the same as a balance of zero:
    // BalanceKnown then leaves an interrupted claim unsettled.
    void OnGetCurrencyBalanceResponseFailure() { wall->BalanceKnown(std::nullopt); }
};
DESCRIBE(TapjoyRewardListener, Component) { MEMBERS(OnGetCurrencyBalanceResponse, OnGetCurrencyBalanceResponseFailure) }

TapjoyOfferwallManager::TapjoyOfferwallManager(Asset<OfferwallConfiguration> configuration)
    : m_configuration(std::move(configuration))
{
    SetSystemKillswitch(false);
    ProcessManager::SubscribeToAction(this, SystemAction::Initialise, [this](Object*) { Initialise(); });
    ProcessManager::SubscribeToAction(this, SystemAction::Update, [this](Object*) { OnEachFrame(); });
    ProcessManager::SubscribeToAction(this, SystemAction::Shutdown, [this](Object*) { Shutdown(); });
}

void TapjoyOfferwallManager::Initialise()
{
    OfferwallManager::Initialise();
    QXEventDispatch::RegisterInterest("PlayerStatePreLoadCompleteCheck", this);
    QXEventDispatch::RegisterInterest("LegalAccessGranted", this);
    QXEventDispatch::RegisterInterest(QXPropertyStore::PropertyStore_SaveEvent, this);
    QXEventDispatch::RegisterInterest(QXPropertyStore::PropertyStore_LoadEvent, this);
}
void TapjoyOfferwallManager::Shutdown()
{
    OfferwallManager::Shutdown();
    QXEventDispatch::UnregisterAllInterests(this);
}

SceneObject& TapjoyOfferwallManager::Listener()
{
    // Made on first use and kept when scenes change, so that a late answer still finds it. Both
    // listeners sit on this one object, and unbinding removes only the component.
    if (!m_listener) {
        m_listener = &SceneObject::Create("Tapjoy");
        Scenes::KeepAcrossLoads(*m_listener);
    }
    return *m_listener;
}
void TapjoyOfferwallManager::BindOfferwallCallbacks() { Listener().Add<TapjoyListener>().wall = this; }
void TapjoyOfferwallManager::UnbindOfferwallCallbacks() { Destroy(Listener().Get<TapjoyListener>()); }
void TapjoyOfferwallManager::BindOfferwallRewardCallbacks() { Listener().Add<TapjoyRewardListener>().wall = this; }
void TapjoyOfferwallManager::UnbindOfferwallRewardCallbacks() { Destroy(Listener().Get<TapjoyRewardListener>()); }

void TapjoyOfferwallManager::Event_LegalAccessGranted()
{
    if (!Bridge::HasClass(kOfferwall)) return; // this device has no offerwall
    InitialiseFromCompletedLegalFlow();
    // Tries at once instead of waiting for the timer's next turn.
    HandleConnectionRefresh();
}
void TapjoyOfferwallManager::InitialiseLegalParameters()
{
    SetUserUnderage(LungeLegalPlugin::RestrictedAgeMode());
    // For an underage player nothing is passed on, as IsDisabled keeps the wall shut. Whoever gets
    // past this line is not below the age, hence the fixed false further down.
    if (UserUnderage()) return;
    Tapjoy().Call("SetSubjectToGDPR", LungeLegalPlugin::IsCountryGDPR());
    Tapjoy().Call("SetBelowConsentAge", false);
    Tapjoy().Call("SetUserConsent", LungeLegalPlugin::ConsentedBehaviouralAds() ? "1" : "0");
}

bool TapjoyOfferwallManager::IsDisabled() const { return UserUnderage() || OfferwallManager::IsDisabled(); }
void TapjoyOfferwallManager::InitialiseFromGameData()
{
    SetSystemKillswitch(OfferwallConfiguration::HardKillSwitch());
    ClearPlacements();
    // Each placement holds a copy of its soft switch, so changed switches take effect only by
    // building the placements again. Without a connection that is left to
    // OfferwallConnectionSucceeded.
    if (OfferwallConnected()) CreatePlacements();
}

void TapjoyOfferwallManager::OnEachFrame()
{
    // The timer stands still while the wall is off or the legal flow is open.
    if (IsDisabled() || !LegalFlowComplete()) return;
    m_currentRefreshTimer += Time::Delta();
    if (m_currentRefreshTimer <= RefreshTimerFrequency) return;
    m_currentRefreshTimer = 0;
    HandleConnectionRefresh();
    // Asked after the refresh, which may just have found the connection gone.
    if (!OfferwallConnected()) return;
    for (auto& placement : m_tapjoyBackendPlacements)
        if (!Tapjoy().Call<bool>("IsContentAvailable", placement)) Tapjoy().Call("RequestContent", placement);
    if (m_claim) return; // the balance is about to change
    // A pending reward was put off by RewardPlayerIfRewardDue because of the page or a
    // transaction. It is tried again with the amount already known.
    if (RewardState() == OfferwallRewardState::RewardPending)
        RewardPlayerIfRewardDue();
    else
        CheckForPendingReward(); // also when the last question was never answered
}

// --- the connection --------------------------------------------------------------------------------------------------

void TapjoyOfferwallManager::HandleConnectionRefresh()
{
    if (IsDisabled() || !LegalFlowComplete()) return;
    if (!QXTime::IsTrustedTime() || !ServerDispatch::IsOnline()) return OfferwallConnectionFailed();
    // From the connecting state no new attempt starts below, since that needs
    // OfferwallNotConnected. The service's callback has to move the state on.
    if (OfferwallConnected() && !Tapjoy().Call<bool>("IsConnected")) SetStateConnecting();
    bool isPlayerReady = TutorialView::Current().IsPhaseComplete(TutorialView::Phase::FTUE_Run_With_Second_Character);
    if (m_configuration && isPlayerReady && OfferwallNotConnected()) AttemptOfferwallConnection();
}
void TapjoyOfferwallManager::AttemptOfferwallConnection()
{
    Tapjoy().Call("SetDebugEnabled", false);
    // If the service is already connected, success is taken from here instead of waiting for a
    // callback.
    if (Tapjoy().Call<bool>("IsConnected")) return OfferwallConnectionSucceeded();
    Tapjoy().Call("Connect", m_configuration->TapjoySDKKey());
    SetStateConnecting();
}
void TapjoyOfferwallManager::OfferwallConnectionSucceeded()
{
    OfferwallManager::OfferwallConnectionSucceeded();
    // Without clearing, CreatePlacements would find the names already in its set and not create
    // them at the service again.
    ClearPlacements();
    CreatePlacements();
}

// --- placements ------------------------------------------------------------------------------------------------------

void TapjoyOfferwallManager::ClearPlacements()
{
    m_tapjoyBackendPlacements.clear();
    m_gameOfferwallPlacements.clear();
}
void TapjoyOfferwallManager::CreatePlacements()
{
    if (IsDisabled() || !m_configuration) return;
    for (auto& placement : m_configuration->m_offerwallPlacements) {
        auto& name = placement.m_backendPlacementName;
        // Locations may share a backend name: if Store and Shortfall both use one, it is created
        // and requested once but has two entries in the map.
        if (m_tapjoyBackendPlacements.insert(name).second) Tapjoy().Call("CreatePlacement", name);
        m_gameOfferwallPlacements[placement.m_placementLocation] = {placement.SoftKillSwitch(), name};
    }
    for (auto& name : m_tapjoyBackendPlacements) Tapjoy().Call("RequestContent", name);
}
const std::string* TapjoyOfferwallManager::GetTapjoyPlacementForLocation(Location location) const
{
    auto placement = m_gameOfferwallPlacements.find(location);
    bool isChild = LungeLegalPlugin::AgeType() == ComplianceManager::AgeType::Under; // perhaps since a moment ago
    bool isOn = !isChild && placement != m_gameOfferwallPlacements.end() && !placement->second.SoftKillSwitch;
    // Points into the map, so it holds only until the placements are cleared or built again; use
    // it at once and don't keep it.
    return isOn ? &placement->second.BackendPlacement : nullptr;
}

void TapjoyOfferwallManager::TellPlacementReady(bool ready, const std::string& backendPlacement)
{
    auto placements = m_gameOfferwallPlacements; // a listener may bring others
    // One backend placement may serve several locations, and each of them is told.
    for (auto& [location, placement] : placements)
        if (placement.BackendPlacement == backendPlacement) m_placementReadyChangeCallbacks.Fire(ready, location);
}

bool TapjoyOfferwallManager::OfferwallContentReadyToDisplay(Location location)
{
    auto wall = ProcessManager::GetSystemSafe<TapjoyOfferwallManager>();
    if (!wall || !ServerDispatch::IsOnline() || !wall->OfferwallConnected()) return false;
    auto* placement = wall->GetTapjoyPlacementForLocation(location);
    return placement && Tapjoy().Call<bool>("IsContentReady", *placement);
}
void TapjoyOfferwallManager::DisplayPlacement(Location location)
{
    auto wall = ProcessManager::GetSystemSafe<TapjoyOfferwallManager>();
    auto* placement = wall ? wall->GetTapjoyPlacementForLocation(location) : nullptr;
    // Asked again at the moment of showing, because the content may have gone since the page last
    // checked.
    if (placement && Tapjoy().Call<bool>("IsContentReady", *placement)) Tapjoy().Call("ShowContent", *placement);
}

// --- what the player has earned --------------------------------------------------------------------------------------

void TapjoyOfferwallManager::CheckForPendingReward()
{
    // Set before the question goes out, as BalanceKnown drops any answer that arrives in another
    // state.
    SetRewardState(OfferwallRewardState::CheckingReward);
    Tapjoy().Call("GetCurrencyBalance");
}
void TapjoyOfferwallManager::BalanceKnown(std::optional<int> amount)
{
    // RewardSpent leaves the checking state, so a balance asked for before a spend and delivered
    // after it is dropped. Otherwise 50 rings just spent could be offered a second time.
    if (RewardState() != OfferwallRewardState::CheckingReward) return;
    SetRewardState(OfferwallRewardState::NoRewardDue);
    // Leaves before the interrupted claim is taken, so it is still there for the next answer.
    if (!amount || PlayerStateWriter::TransationActive()) return; // it is asked for again soon
    // What is no longer there has been spent, though the game ended before it heard so.
    int claimed = std::exchange(m_interruptedClaim, 0).value_or(0);
    // With a claim of 50 and a balance of 0 the spending went through, so the 50 are granted now.
    // With a balance still at 50 it never happened, and the amount is simply offered again below.
    if (claimed > *amount) GrantSpent(claimed);
    if (*amount < 1 || !m_configuration) return;
    m_pendingRewardAmount = *amount;
    SetRewardState(OfferwallRewardState::RewardPending);
    // Mostly a first try: off the landing page or during a transaction the amount stays pending,
    // and OnEachFrame comes back to it.
    RewardPlayerIfRewardDue();
}
void TapjoyOfferwallManager::RewardPlayerIfRewardDue()
{
    if (RewardState() != OfferwallRewardState::RewardPending ||
        MenuSystem::Instance().CurrentPageID() != int32_t(MenuPageIdentifier::landing) ||
        PlayerStateWriter::TransationActive())
        return;
    SetRewardState(OfferwallRewardState::RewardAwarding);
    AwardPlayerReward({}, std::exchange(m_pendingRewardAmount, 0));
    SetRewardState(OfferwallRewardState::NoRewardDue);
}

// The inbox shows what stands at the service: one item with all of it.
void TapjoyOfferwallManager::AwardPlayerReward(const std::string& /*storeRewardType*/, int amount)
{
    auto inbox = InboxManager::Instance();
    int index = inbox->FindItemByTitleId(kRewardTitle);
    // Saves a write to the player's state each time the balance is looked at and hasn't changed.
    if (index >= 0 && inbox->GetItem(index).RewardInteger == amount) return;
    WithPlayerStateWriter("Add Offerwall Inbox Item", [&](PlayerStateWriter& writer) {
        // The old item is replaced, not added to: one of 50 with a balance of 80 becomes one of
        // 80. An amount of zero only removes it.
        if (index >= 0) writer.PlayerState().RemoveFromInbox(index);
        if (amount != 0)
            inbox->AddItem(m_configuration->m_rewardHeader, m_configuration->m_rewardDescription,
                           m_configuration->m_rewardBoxId, amount, writer, AnalyticsReason::Offerwall);
    });
}

// The next look at the balance brings it back.
void TapjoyOfferwallManager::Event_PlayerStatePreLoadCompleteCheck(PlayerState* profile)
{
    auto& items = (*profile)->LocalInboxItems;
    auto item = std::ranges::find(items, kRewardTitle, &InboxItem::TitleId);
    if (item == items.end()) return;
    // The item's position is worked out here and copied into the lambda, because the writer
    // removes by index.
    WithPlayerStateWriter("Offerwall Initialise", [index = int(item - items.begin())](PlayerStateWriter& writer) {
        writer.PlayerState().RemoveFromInbox(index);
    });
}

// --- claiming --------------------------------------------------------------------------------------------------------

void TapjoyOfferwallManager::ClaimReward(int garnetRings, TapjoyClaimRewardCallback callback)
{
    auto wall = ProcessManager::GetSystemSafe<TapjoyOfferwallManager>();
    // A second claim is refused at once, and the first goes on undisturbed.
    if (!wall || wall->m_claim) return callback(false); // the answers don't say which claim they are for
    wall->Spend(garnetRings, std::move(callback));
}
void TapjoyOfferwallManager::Spend(int amount, TapjoyClaimRewardCallback callback)
{
    // Has to be set before the save below, which writes the amount from m_claim through
    // Event_OnPropertyStoreSave.
    m_claim = TapjoyClaimRewardHandler{amount, std::move(callback)};
    m_claimTimeout = StartRoutine(GiveUpWaiting());
    QXPropertyStore::Save(); // the game may be killed before the answer comes
    try {
        Tapjoy().Call("SpendCurrency", amount);
    } catch (const BridgeError& error) {
        QXOutput::LogError(error.what());
        // If the call itself fails, no answer will come, so the claim is ended as a failed one.
        RewardSpent(false);
    }
}
void TapjoyOfferwallManager::Event_OnPropertyStoreSave(QXPropertyList* list)
{
    // Without a claim under way, an interrupted one that isn't settled yet is written again;
    // otherwise any save before the first balance would wipe it. Zero stands for none.
    list->AddProperty(kClaimProperty, m_claim ? m_claim->amount : m_interruptedClaim.value_or(0));
}
void TapjoyOfferwallManager::Event_OnPropertyStoreLoad(QXPropertyList* list)
{
    // Once there is a value, later loads don't replace it. BalanceKnown leaves 0 behind, not an
    // empty optional, so a settled claim can't come back from the store.
    if (!m_interruptedClaim) m_interruptedClaim = list->AsInt(kClaimProperty);
}
Routine TapjoyOfferwallManager::GiveUpWaiting()
{
    co_await RealSeconds(10);
    // Only the callback is given up after ten seconds. The claim itself stays, so a late success
    // is still granted and no second claim can start in between. RewardSpent stops this routine
    // before it empties m_claim, so there is a claim to look into here.
    if (auto callback = std::exchange(m_claim->m_callback, nullptr)) callback(false);
}

void TapjoyOfferwallManager::RewardSpent(bool success)
{
    SetRewardState(OfferwallRewardState::NoRewardDue);
    m_pendingRewardAmount = 0;
    Routines::Stop(m_claimTimeout);
    // Taken out before anything else happens: the save below then no longer writes its amount, and
    // the callback may start a new claim.
    auto claim = std::exchange(m_claim, std::nullopt);
    // An answer with no claim behind it grants nothing.
    if (!claim) return;
    if (success)
        GrantSpent(claim->amount);
    else
        QXPropertyStore::Save(); // the next start must not take it for interrupted
    // Empty if GiveUpWaiting has already answered, so nobody is called twice.
    if (claim->m_callback) claim->m_callback(success);
}
void TapjoyOfferwallManager::GrantSpent(int amount)
{
    Guard("the offerwall's reward", [&] { // whoever waits for the answer gets it in any case
        // Puts in an item of exactly the spent amount, or keeps one that already matches, so that
        // the lookup below finds what is to be claimed.
        AwardPlayerReward({}, amount);    // the item may have gone meanwhile, with another profile or balance
        auto inbox = InboxManager::Instance();
        inbox->ClaimPrize(inbox->GetItem(inbox->FindItemByTitleId(kRewardTitle)));
    });
}

} // namespace Krell
