#include "game/profile/state/player_state_manager.h"
#include "engine/base/number.h"
#include "engine/log/guard.h"
#include "game/core/output.h"
#include "game/foundation/event_dispatch.h"
#include "game/foundation/platform.h"
#include "game/foundation/property_store.h"
#include "game/platform/analytics/tracking_event.h"
#include "game/platform/compliance/legal_plugin.h"
#include "game/platform/plugin_controller.h"
#include "game/profile/progression/achievement.h"
#include "game/profile/progression/player_stats.h"
#include "game/profile/state/profile_copies.h"
#include "game/store/vendor.h"
#include "game/ui/page_identifiers.h"
#include "game/ui/page_systems.h"
#include "game/vaz/server_dispatch.h"
#include "game/views/tutorial_view.h"

namespace Krell {

using namespace VJVazTypes;

DESCRIBE(PlayerStateManager, SingletonComponent) { MEMBERS(Event_OnPropertyStoreSave, Event_OnPropertyStoreLoad) }

static constexpr const char *kBase = "PSM_BasePlayerState", *kVersion = "PSM_BaseVersion",
                            *kCount = "PSM_TransactionCount";
static std::string TransactionKey(int index) { return "PSM_TransactionCount_" + ToText(index); }

static Session<Signal<>> s_wiped;
Signal<>& PlayerStateManager::OnProfileWiped() { return *s_wiped; }

void PlayerStateManager::OnCreate()
{
    SceneSingleton::OnCreate();
    m_quit = QXPluginController::OnGameApplicationQuit().Add([this] { ApplicationQuit(); });
}
void PlayerStateManager::OnStart()
{
    QXEventDispatch::RegisterInterest(QXPropertyStore::PropertyStore_SaveEvent, this);
    QXEventDispatch::RegisterInterest(QXPropertyStore::PropertyStore_LoadEvent, this);
    QXPropertyStore::SetCheck(&FindFault);
}
void PlayerStateManager::OnFrame() { QXPropertyStore::ResetState(); }
// What no writer has recorded yet, a volume for example, would be gone if the device ended the game now.
void PlayerStateManager::OnPause(bool paused)
{
    if (paused && PlayerState::Instance()) WithPlayerStateWriter("Pausing Game", [](PlayerStateWriter&) {});
}
void PlayerStateManager::OnDestroy()
{
    QXPropertyStore::SetCheck(nullptr);
    m_quit.Cut();
    QXEventDispatch::UnregisterAllInterests(this);
    SceneSingleton::OnDestroy();
}

// --- recording -------------------------------------------------------------------------------------------------------

std::optional<PlayerStateDataTransaction> PlayerStateManager::GenerateTransaction(std::string description,
                                                                                  const PlayerStateDictionary& from,
                                                                                  const PlayerStateDictionary& to,
                                                                                  bool createIfNoDiff)
{
    auto additions = PlayerStateDictionary::GetDifference_Additions(from, to);
    auto removals = PlayerStateDictionary::GetDifference_Removals(from, to);
    auto updates = PlayerStateDictionary::GetDifference_Edits(from, to);
    if (!createIfNoDiff && !additions.HasContents() && !removals.HasContents() && !updates.HasContents())
        return std::nullopt;
    Transaction transaction;
    transaction.TransactionName = std::move(description);
    transaction.Additions = additions.ToPlayerStateDataDictionary();
    transaction.Removals = removals.ToPlayerStateDataDictionary();
    transaction.Updates = updates.ToPlayerStateDataDictionary();
    return transaction;
}

// A purchase without its signature, for example. It would make the whole transaction unreadable, and what the player
// got for it would be gone at the next start.
template<class T> static void DropIfIncomplete(std::optional<T>& attachment, const PlayerStateWriter& writer)
{
    if (!attachment || ToObject(*attachment)) return;
    QXOutput::LogError("What was attached to \"" + writer.TransactionDescription() + "\" is incomplete and left out");
    attachment.reset();
}

void PlayerStateManager::PostTransaction(PlayerStateWriter& writer)
{
    if (!writer.IsMigrationWriter()) {
        if (auto stats = PlayerStats::Instance()) stats->WriteValuesToPlayerState(writer);
        if (auto achievements = AchievementsManager::Instance()) achievements->Record(writer);
    }
    bool force = writer.IapData || writer.EventScoreData || writer.HiScoreData;
    auto snapshot = PlayerStateDictionary::FromPlayerState(*PlayerState::Instance());
    snapshot.TakeStrangersOf(m_current);
    static const PlayerStateDictionary kNothing;
    ProfileCopies::CountChange(m_isCounted ? m_current : kNothing, snapshot, writer);
    m_isCounted = true;
    auto transaction = GenerateTransaction(writer.TransactionDescription(), m_current, snapshot, force);
    if (!transaction) return;
    transaction->IapInfo = writer.IapData;
    transaction->EventScore = writer.EventScoreData;
    transaction->HiScore = writer.HiScoreData;
    transaction->MessageClaim = writer.MessageClaim;
    DropIfIncomplete(transaction->IapInfo, writer);
    DropIfIncomplete(transaction->EventScore, writer);
    DropIfIncomplete(transaction->HiScore, writer);
    auto& view = writer.PlayerState();
    auto difference = [](int now, int then) { return Saturate<int32_t>(int64_t(now) - then); };
    transaction->GarnetRingsFreeDelta = difference(view.GetGarnetRingsFree(), writer.InitialFreeGarnetRingCount);
    transaction->GarnetRingsPurchasedDelta =
        difference(view.GetGarnetRingsPurchased(), writer.InitialPurchasedGarnetRingCount);
    transaction->GoldRingsDelta = difference(view.GetGoldRings(), writer.InitialGoldRingCount);
    m_pending.push_back({std::move(*transaction), {}});
    m_current = std::move(snapshot);
    if (!m_isReplacing && QXPropertyStore::CanSave()) QXPropertyStore::Save();
}

bool PlayerStateManager::HasTransactionsPending() const
{
    return m_pending.size() > 1 ||
           (m_pending.size() == 1 && m_pending[0].transaction.TransactionName != StateCreationTransactionName);
}

static int64_t CountIn(const PlayerStateDictionary& flat, std::string_view key)
{
    return Parse<int64_t>(flat.ExtractData(key)).value_or(0);
}

bool PlayerStateManager::HasProgressPending() const
{
    if (m_pending.size() == 1 && !HasTransactionsPending()) return false;
    if (m_conflict && HasServerForgotten()) return true;
    if (std::ranges::any_of(m_pending, [](auto& pending) {
            auto& change = pending.transaction;
            // No MessageClaim: if it is dropped, its gift goes with it, and the server shows the letter again.
            return change.IapInfo || change.EventScore || change.HiScore;
        }))
        return true;
    PlayerState confirmed;
    m_base.ToPlayerState(confirmed);
    // As it is now: not all has been recorded yet.
    return ProfileCopies::HasProgress(PlayerStateDictionary::FromPlayerState(confirmed),
                                      PlayerStateDictionary::FromPlayerState(*PlayerState::Instance()));
}
bool PlayerStateManager::IsScorePending(int eventId) const
{
    return std::ranges::any_of(m_pending, [=](auto& pending) {
        return pending.transaction.EventScore && pending.transaction.EventScore->EventId == eventId;
    });
}

std::vector<PlayerStateDataTransaction> PlayerStateManager::GetPlayerStateDataTransactions(int max) const
{
    std::vector<Transaction> transactions;
    for (auto& pending : m_pending)
        if (int(transactions.size()) < max) transactions.push_back(pending.transaction);
    return transactions;
}

// One transaction for several neighbours; the state goes on to what it is after them.
PlayerStateDataTransaction PlayerStateManager::MergeInto(PlayerStateDictionary& state,
                                                         std::span<const Pending> neighbours)
{
    PlayerStateDictionary before = state;
    int64_t free = 0, purchased = 0, gold = 0;
    std::optional<HiScoreReport> best;
    for (auto& [transaction, text] : neighbours) {
        state.ApplyTransaction(transaction);
        if (transaction.HiScore && (!best || transaction.HiScore->Score > best->Score)) best = transaction.HiScore;
        free += transaction.GarnetRingsFreeDelta;
        purchased += transaction.GarnetRingsPurchasedDelta;
        gold += transaction.GoldRingsDelta;
    }
    auto one = *GenerateTransaction(neighbours.back().transaction.TransactionName.value_or(""), before, state, true);
    one.GarnetRingsFreeDelta = Saturate<int32_t>(free);
    one.GarnetRingsPurchasedDelta = Saturate<int32_t>(purchased);
    one.GoldRingsDelta = Saturate<int32_t>(gold);
    one.HiScore = std::move(best);
    return one;
}

// Without a server nobody takes the transactions away, and nearly every closed writer adds one. Neighbours become one:
// what a load makes of them stays the same. Of their scores a later server gets the highest; what stands for money, an
// event or a message stays as it is, and so does what a post has sent: its answer counts them.
void PlayerStateManager::MergePending()
{
    const size_t mostPending = Platform::IsVuzuzeVadirivi() ? 32 : 200,
                 posted = size_t(ServerDispatch::PostedTransactions());
    if (m_pending.size() <= mostPending) return;
    auto isPlain = [](const Transaction& t) {
        return !t.IapInfo && !t.EventScore && !t.MessageClaim && t.ConflictLocalBaseVersion == -1;
    };
    std::vector<Pending> merged;
    PlayerStateDictionary state = m_base;
    for (size_t i = 0, end; i < m_pending.size(); i = end) {
        // The first one tells a fresh profile from one with real changes: it stays alone.
        for (end = i; end > 0 && end >= posted && end < m_pending.size() && isPlain(m_pending[end].transaction);) ++end;
        if (end - i < 2) {
            end = i + 1;
            state.ApplyTransaction(m_pending[i].transaction);
            merged.push_back(std::move(m_pending[i]));
        } else
            merged.push_back({MergeInto(state, std::span(m_pending).subspan(i, end - i)), {}});
    }
    m_pending = std::move(merged);
}

// --- the saved state -------------------------------------------------------------------------------------------------

void PlayerStateManager::Event_OnPropertyStoreSave(QXPropertyList* list)
{
    MergePending();
    if (m_baseText.empty()) m_baseText = QXVazJSONSerializer::Encode(ToObject(m_base.ToPlayerStateDataDictionary()));
    list->AddProperty(kBase, m_baseText);
    list->AddProperty(kVersion, m_baseVersion);
    list->AddProperty(kCount, int(m_pending.size()));
    for (size_t i = 0; i < m_pending.size(); ++i) {
        auto& pending = m_pending[i];
        if (pending.text.empty()) pending.text = QXVazJSONSerializer::Encode(ToObject(pending.transaction));
        list->AddProperty(TransactionKey(int(i)), pending.text);
    }
}

static std::optional<PlayerStateDataPairArray> ReadBase(const std::string& text)
{
    auto map = QXVazJSONSerializer::DecodeMap(text);
    return map ? FromObject<PlayerStateDataPairArray>(*map) : std::nullopt;
}
static std::optional<PlayerStateDataTransaction> ReadTransaction(const std::optional<std::string>& text)
{
    auto map = text ? QXVazJSONSerializer::DecodeMap(*text) : nullptr;
    return map ? FromObject<PlayerStateDataTransaction>(*map) : std::nullopt;
}

// What would be lost of the profile in this list; empty when all of it can be read.
std::string PlayerStateManager::FindFault(const QXPropertyList& list)
{
    if (auto text = list.AsString(kBase); text && !ReadBase(*text)) return "the profile's base can't be read";
    int count = Parse<int>(list.AsString(kCount).value_or("0")).value_or(INT32_MAX);
    for (int i = 0; i < count; ++i)
        if (!ReadTransaction(list.AsString(TransactionKey(i))))
            return "change " + ToText(i) + " of the profile can't be read";
    return {};
}

// False when nothing can be made of the saved profile: a new one begins.
bool PlayerStateManager::LoadPending(const QXPropertyList& list)
{
    m_pending.clear();
    m_baseText.clear();
    m_base = {};
    if (auto text = list.AsString(kBase)) {
        auto pairs = ReadBase(*text);
        if (!pairs) return false;
        m_base = PlayerStateDictionary::FromPlayerStateDataDictionary(*pairs);
    }
    m_baseVersion = list.AsInt(kVersion);
    for (int i = 0, count = list.AsInt(kCount); i < count; ++i) {
        auto text = list.AsString(TransactionKey(i));
        auto transaction = ReadTransaction(text);
        if (transaction) {
            m_pending.push_back({std::move(*transaction), std::move(*text)});
            continue;
        }
        QXOutput::LogError("Change " + ToText(i) + " of the saved profile can't be read and is left out");
        // The first change of a profile that the server never saw holds all of it: without it the rest is rubble.
        if (i == 0 && !m_base.HasContents()) return false;
        if (!text) break; // the count is damaged
    }
    return true;
}

void PlayerStateManager::Event_OnPropertyStoreLoad(QXPropertyList* list)
{
    if (!LoadPending(*list)) {
        m_base = {};
        m_baseVersion = 0;
        m_pending.clear();
    }
    m_current = m_base;
    for (auto& pending : m_pending) m_current.ApplyTransaction(pending.transaction);
    m_isCounted = ProfileCopies::IsCounted(m_current);
    auto flat = m_current;
    bool keep = true;
    // Whoever fails here, what the player owns has been read and goes on being saved.
    Guard("the building of the profile", [&] { keep = PlayerState::Submit(flat); });
    if (keep) return;
    QXOutput::LogError("The saved profile is of another development version: it is wiped and a new one begins");
    StartRoutine(ScheduleReset());
}

// --- the server's session --------------------------------------------------------------------------------------------

void PlayerStateManager::OnSeverTransactionUploadComplete(int count, int newBaseVersion)
{
    size_t confirmed = size_t(std::clamp(count, 0, int(m_pending.size())));
    for (size_t i = 0; i < confirmed; ++i) m_base.ApplyTransaction(m_pending[i].transaction);
    m_pending.erase(m_pending.begin(), m_pending.begin() + ptrdiff_t(confirmed));
    m_baseVersion = newBaseVersion;
    m_baseText.clear();
    QXPropertyStore::Save();
}

bool PlayerStateManager::IsBaseCounted() const { return ProfileCopies::IsCounted(m_base); }
void PlayerStateManager::OnConflict(PlayerStateDictionary state, int version)
{
    m_conflict = std::move(state);
    m_conflictVersion = version;
    m_areBothCounted = IsBaseCounted() && ProfileCopies::IsCounted(*m_conflict);
}

int PlayerStateManager::CountArrived() const
{
    if (!m_conflict || !m_areBothCounted) return 0;
    int64_t ours = ProfileCopies::OwnCount(m_base), theirs = ProfileCopies::OwnCount(*m_conflict);
    auto state = m_base;
    int arrived = 0;
    for (int i = 0; i < int(m_pending.size()); ++i) {
        auto before = state;
        state.ApplyTransaction(m_pending[size_t(i)].transaction);
        if (!ProfileCopies::Includes(*m_conflict, state)) break;
        if (ProfileCopies::Includes(before, state)) continue; // what isn't counted proves nothing
        // Nor does a higher count of this device's: another one was set up from a copy, and counts under its name.
        int64_t own = ProfileCopies::OwnCount(state);
        if (own == ours || own == theirs) arrived = i + 1;
    }
    return arrived;
}

void PlayerStateManager::OnDownloadedNewState(PlayerStateDictionary state, int version)
{
    Replace([&] { TakeState(std::move(state), version); });
}
void PlayerStateManager::TakeState(PlayerStateDictionary state, int version)
{
    m_baseVersion = version;
    m_base = std::move(state);
    m_baseText.clear();
    m_current = m_base;
    m_isCounted = ProfileCopies::IsCounted(m_current);
    m_pending.clear();
    auto flat = m_current;
    PlayerState::Submit(flat);
}

void PlayerStateManager::Replace(const std::function<void()>& replace, const PlayerState* own)
{
    auto dropped = m_pending;
    m_isReplacing = true; // nothing is saved before what was paid with money has come along
    Guard("the building of the profile", replace);
    for (auto& [transaction, text] : dropped)
        if (auto vendor = Vendor::Instance(); vendor && transaction.IapInfo)
            Guard("what was bought before", [&] { vendor->GrantAgain(transaction); });
    // A server that was restored from a backup has forgotten payments that it had confirmed.
    if (auto vendor = Vendor::Instance(); vendor && own)
        Guard("what was confirmed before", [&] { vendor->GrantPaidElsewhere(*own); });
    m_isReplacing = false;
    QXPropertyStore::Save();
}

// First the way back from the server's state to the one our own changes began from, then these: uploading them makes
// the server's copy equal to ours.
void PlayerStateManager::ResolveConflictAcceptLocalVersion()
{
    if (!m_conflict) return;
    std::string description =
        "conflict: reverting from version " + ToText(m_baseVersion) + " to " + ToText(m_conflictVersion);
    if (!HasServerForgotten()) // or what only a later version knows would be older than ours
        for (auto* own : {&m_base, &m_current}) own->TakeStrangersOf(*m_conflict);
    m_isCounted = ProfileCopies::IsCounted(m_current);
    if (auto revert = GenerateTransaction(description, *m_conflict, m_base, false)) {
        auto difference = [this](const char* key) {
            auto count = [key](const PlayerStateDictionary& d) {
                return ParseSaturated32(d.ExtractData(key)).value_or(0);
            };
            return Saturate<int32_t>(int64_t(count(m_base)) - count(*m_conflict));
        };
        revert->ConflictLocalBaseVersion = m_baseVersion;
        revert->GoldRingsDelta = difference("Rings");
        revert->GarnetRingsFreeDelta = difference("GarnetRingsFree");
        revert->GarnetRingsPurchasedDelta = difference("GarnetRingsPurchased");
        m_pending.insert(m_pending.begin(), {std::move(*revert), {}});
    }
    m_base = std::move(*m_conflict);
    m_baseText.clear();
    m_baseVersion = m_conflictVersion;
    m_conflict.reset();
    auto servers = std::make_shared<PlayerState>();
    m_base.ToPlayerState(*servers);
    if (auto vendor = Vendor::Instance()) vendor->GrantPaidElsewhere(*servers);
    ProfileCopies::Settle(m_base);
    QXPropertyStore::Save();
}

void PlayerStateManager::ResolveConflictAcceptServerVersion()
{
    if (!m_conflict) return;
    auto state = std::move(*m_conflict);
    m_conflict.reset();
    auto own = std::make_shared<PlayerState>();
    m_current.ToPlayerState(*own);
    auto confirmed = m_base; // only this can have come to other devices, too
    Replace([&] { TakeState(std::move(state), m_conflictVersion); }, own.get());
    ProfileCopies::Settle(confirmed);
}

// Where not all changes are counted, what the copies hold and the numbers of versions and runs have to do.
bool PlayerStateManager::HasServerForgotten() const
{
    return !m_conflict->HasContents() || !ProfileCopies::Includes(*m_conflict, m_base) ||
           (!m_areBothCounted && ProfileCopies::RunsIn(*m_conflict) < ProfileCopies::RunsIn(m_base));
}
bool PlayerStateManager::HoldsMoreThanServer() const
{
    if (!m_conflict) return false;
    if (!m_conflict->HasContents() || m_conflict->getDictionary() == m_base.getDictionary()) return true;
    if (m_areBothCounted)
        return ProfileCopies::Includes(m_base, *m_conflict) && !ProfileCopies::Includes(*m_conflict, m_current);
    // Right after an update: he has played here, and on the other device perhaps only opened the game.
    if (ProfileCopies::HasProgress(m_base, m_current) && !ProfileCopies::HasProgress(m_base, *m_conflict) &&
        CountIn(*m_conflict, "Tickets") <= std::max(CountIn(m_base, "Tickets"), CountIn(m_current, "Tickets")))
        return true;
    return m_conflictVersion < m_baseVersion && ProfileCopies::RunsIn(*m_conflict) <= ProfileCopies::RunsIn(m_current);
}

bool PlayerStateManager::AutoResolveConflict()
{
    constexpr auto phase = TutorialView::Phase::FTUE_Run_With_Second_Character;
    // On a phone that has never had a copy from the server, a returning player has just begun.
    bool hasJustBegun = m_baseVersion == 0 && !TutorialView::Current().IsPhaseComplete(phase);
    if (HasProgressPending() && !hasJustBegun) return false;
    ResolveConflictAcceptServerVersion();
    return true;
}

// --- resets and the end ----------------------------------------------------------------------------------------------

void PlayerStateManager::ResetPlayerState()
{
    Replace([] { QXPropertyStore::Reset(); });
}

Routine PlayerStateManager::ScheduleReset()
{
    co_await Until([] { return QXPropertyStore::CanSave(); });
    QXPropertyStore::DebugWipeSaveFile();
    QXPropertyStore::Reset();
    WithPlayerStateWriter("Debug reset", [](PlayerStateWriter& writer) {
        Vendor::Instance()->RewardContent(RewardContext("GoldRing", 1, AnalyticsReason::Debug), writer);
    });
    ServerDispatch::DebugAutoSelectDeviceInConflict = true; // or the old profile would come back
    OnProfileWiped().Fire();
    MenuSystem::Instance().MoveToPage(MenuPageIdentifier::splash, true);
    LungeLegalPlugin::DeleteSaveData();
}

void PlayerStateManager::ApplicationQuit()
{
    m_quit.Cut();
    auto profile = PlayerState::Instance();
    if (!profile) return; // quit before the first load
    WithPlayerStateWriter("Closing Game", [](PlayerStateWriter&) {});
    auto stats = PlayerStats::Instance();
    int64_t runs = stats ? stats->GetStat(PlayerStats::Stat::NumberOfRuns_TotalProfile) : 0;
    TrackingEvent::Send("tq_session_end", {{"goldRingsBalance", ToText(profile->Values().Rings)},
                                           {"garnetRingsBalance", ToText(profile->GetGarnetRings())},
                                           {"pveRunCount", ToText(runs)}});
}

} // namespace Krell
