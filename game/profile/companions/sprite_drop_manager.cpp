/*
 * Times the next free companion from one moment kept in the player's profile,
 * LastSpriteDropRefresh: the time left, the readiness and the price are computed from it whenever
 * they are asked for. SetupNewSpriteDrop draws a companion and moves that moment to the present
 * through RestartWait, which also raises the refresh event. OnFrame begins a wait where the
 * profile has none, lets m_begin correct the start, and then sees to the inbox.
 * SpriteDropAvailabilityHelper polls the readiness and fires its callbacks when the answer
 * changes.
 */
#include "game/profile/companions/sprite_drop_manager.h"
#include "game/foundation/event_dispatch.h"
#include "game/foundation/language_string_identifier.h"
#include "game/profile/companions/sprite_database.h"
#include "game/profile/inventory/inbox_manager.h"
#include "game/store/vip_manager.h"
#include "game/ui/page_identifiers.h"
#include "game/views/tutorial_view.h"

namespace Krell {

DESCRIBE(SpriteDropManager, SingletonComponent)
{
    MEMBERS(m_spriteDropRefreshTimeInSeconds, m_vipSpriteDropRefreshTimeInSeconds, m_priceThresholdsInMinutes)
    READONLY(IsSpriteDropReady, IsSpriteDropReady)
    PRIVATE_MEMBERS(Event_PlayerStateCreated, Event_PlayerStateLoadComplete)
}
DESCRIBE(SpriteDropAvailabilityHelper, Component) { MEMBERS(m_onSpriteDropReady, m_onSpriteDropNotReady) }

void SpriteDropManager::OnStart()
{
    QXEventDispatch::RegisterInterest("PlayerStateCreated", this);
    QXEventDispatch::RegisterInterest("PlayerStateLoadComplete", this);
}

// --- the wait --------------------------------------------------------------------------------------------------------

static QXTime::QXDateTime LastRefresh()
{
    auto profile = PlayerState::Instance();
    return profile ? (*profile)->LastSpriteDropRefresh : QXTime::QXDateTime{};
}
static bool HasBegun() { return LastRefresh().CurrentTime != DateTime::Min(); }

TimeSpan SpriteDropManager::Waited() const { return m_begin.Elapsed(LastRefresh()); }

float SpriteDropManager::CurrentRefreshTime() const
{
    auto vip = VipManager::Instance();
    // VIP status is asked anew at each call, so a change counts in the middle of a wait: with 420
    // and 240 seconds, a player who has waited 300 is ready as soon as VIP begins.
    return vip && vip->IsVip() ? m_vipSpriteDropRefreshTimeInSeconds : m_spriteDropRefreshTimeInSeconds;
}
TimeSpan SpriteDropManager::VipTimeReduction() const
{
    return TimeSpan::FromSeconds(m_spriteDropRefreshTimeInSeconds - m_vipSpriteDropRefreshTimeInSeconds);
}
bool SpriteDropManager::IsTimeTrusted() const
{
    return QXTime::GetCurrentTime().IsTrustedTime || LastRefresh().IsTrustedTime;
}

TimeSpan SpriteDropManager::GetTimeUntilNextSpriteDrop() const
{
    return HasBegun() ? TimeSpan::FromSeconds(CurrentRefreshTime()) - Waited() : TimeSpan();
}
bool SpriteDropManager::IsSpriteDropReady() const
{
    // Strictly more than the wait: at exactly 420 of 420 seconds the time left is zero, but the
    // drop is not ready yet.
    return HasBegun() && Waited().TotalSeconds() > CurrentRefreshTime();
}

int SpriteDropManager::GetCurrentPurchaseIndex() const
{
    double minutes = GetTimeUntilNextSpriteDrop().TotalMinutes();
    // Goes down from the highest threshold, so the first one reached is the right one. With
    // thresholds 0, 2 and 5, three minutes left give 1, and one minute gives 0. Place 0 needs no
    // test: it also serves an overdue drop and an empty list.
    for (int i = int(m_priceThresholdsInMinutes.size()) - 1; i > 0; --i)
        if (minutes >= m_priceThresholdsInMinutes[size_t(i)]) return i;
    return 0;
}

void SpriteDropManager::RestartWait(PlayerState::EditablePlayerState& profile, QXTime::QXDateTime begin)
{
    profile.SetLastSpriteDropRefresh(m_begin.Note(begin));
    QXEventDispatch::GenerateEvent("OnSpriteDropRefresh");
}

void SpriteDropManager::DecreaseSpriteDropTime(TimeSpan span)
{
    if (!HasBegun()) return;
    WithPlayerStateWriter("DecreaseSpriteDropTime", [&](PlayerStateWriter& writer) {
        auto begin = LastRefresh();
        // Moving the start back lengthens the time waited: a start at 12:00 less two minutes
        // becomes 11:58. The flag of the old start goes along unchanged.
        RestartWait(writer.PlayerState(), {begin.CurrentTime - span, begin.IsTrustedTime});
    });
}

// --- the companion ---------------------------------------------------------------------------------------------------

void SpriteDropManager::PrepareSprite()
{
    auto inventory = SpriteInventory::Instance();
    m_awardedSprite = inventory ? inventory->CreateRandomSpriteInstance() : nullptr;
    // Both flags make TellInbox claim the note of the previous drop first and then allow one for
    // this drop.
    m_sentInboxMessage = false;
    m_shouldRemoveInboxMessage = true;
}
void SpriteDropManager::SetupNewSpriteDrop(PlayerStateWriter& writer)
{
    PrepareSprite();
    RestartWait(writer.PlayerState(), QXTime::GetCurrentTime());
}
void SpriteDropManager::SetupFTUESpriteDrop(bool durable)
{
    auto inventory = SpriteInventory::Instance();
    auto database = SpriteDatabase::Instance();
    if (!inventory || !database) return;
    auto wanted = durable ? database->GetDurableFTUESprite() : database->GetCosumeableFTUESprite();
    m_awardedSprite = inventory->CreateSpriteInstance(wanted);
}

void SpriteDropManager::Event_PlayerStateCreated(PlayerStateWriter* writer)
{
    writer->PlayerState().SetLastSpriteDropRefresh(QXTime::GetCurrentTime());
}
void SpriteDropManager::Event_PlayerStateLoadComplete(PlayerState*) { StartRoutine(PrepareOnceLoaded()); }
Routine SpriteDropManager::PrepareOnceLoaded()
{
    // The draw needs the catalogue, which may load later than the profile. The wait itself is not
    // touched, so time since the stored start still counts.
    co_await Until([] { return SpriteDatabase::Instance() && SpriteDatabase::Instance()->IsLoaded(); });
    PrepareSprite();
}

// --- each frame ------------------------------------------------------------------------------------------------------

void SpriteDropManager::OnFrame()
{
    if (!PlayerState::Instance()) return;
    if (!HasBegun())
        WithPlayerStateWriter("SpriteDropManagerUpdate",
                              [this](PlayerStateWriter& writer) { SetupNewSpriteDrop(writer); });
    // A corrected start is written and announced like a new one, but the prepared companion stays.
    // This comes before TellInbox, which depends on the start.
    if (auto begin = m_begin.Correct(LastRefresh())) {
        NonCriticalPlayerStateWriter writer;
        RestartWait(writer.PlayerState(), *begin);
    }
    TellInbox();
}

void SpriteDropManager::TellInbox()
{
    auto inbox = InboxManager::Instance();
    auto page = MenuPageIdentifier::sprite_drop;
    if (std::exchange(m_shouldRemoveInboxMessage, false) && inbox)
        if (int note = inbox->FindItemLinkedToMenuPage(page); note >= 0) inbox->ClaimPrize(inbox->GetItem(note));
    // During the tutorial the sent flag stays down, so the note follows in a later frame if the
    // drop is still ready.
    if (m_sentInboxMessage || !IsSpriteDropReady() || TutorialView::Current().IsFTUEActive()) return;
    m_sentInboxMessage = true;
    if (inbox && inbox->FindItemLinkedToMenuPage(page) < 0)
        inbox->AddItem(LanguageStringIdentifier::INBOX_SPRITE_DROP_TITLE,
                       LanguageStringIdentifier::INBOX_SPRITE_DROP_DESC, page, AnalyticsReason::SpriteDrop);
}

void SpriteDropAvailabilityHelper::Tell(bool always)
{
    auto drop = SpriteDropManager::Instance();
    bool ready = drop && drop->IsSpriteDropReady();
    // The exchange comes first so that the remembered state is brought up to date even when always
    // is set. OnEnable needs always: a drop that isn't ready equals the initial false and would
    // otherwise fire nothing.
    if (std::exchange(m_spriteDropReadyPreviously, ready) == ready && !always) return;
    (ready ? m_onSpriteDropReady : m_onSpriteDropNotReady).Fire();
}

} // namespace Krell
