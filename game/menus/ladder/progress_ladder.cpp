/*
 * Builds the ladder's rows, keeps those in sight switched on and handles the opening and closing
 * of the page. BuildRows runs in OnCreate and again when a profile has been loaded; a row's index
 * in m_generatedProgressList is its level, so a level without a row keeps an empty entry.
 * PageEnter starts the climb and the culling, PageExit stops both and settles what wasn't shown.
 * Rows are set up and refreshed with the experience the player has seen, not with what he has
 * earned.
 */
#include "game/menus/ladder/progress_ladder.h"
#include "engine/objects/objects.h"
#include "game/foundation/event_dispatch.h"
#include "game/foundation/platform.h"
#include "game/menus/ladder/progress_ladder_friends.h"
#include "game/run/global_settings.h"
#include "game/ui/overlay_system.h"
#include "game/ui/page_identifiers.h"
#include "game/ui/page_registry.h"
#include "game/ui/page_systems.h"
#include "game/ui/parts.h"
#include "game/vaz/server_dispatch.h"
#include "game/vaz/server_dispatch_friends.h"

namespace Krell {

DESCRIBE(ProgressLadder, Component)
{
    MEMBERS(m_scrollContainer, m_clipArea, m_scrollRect, m_rectFocus, m_regularHint, m_vadiriviHint, m_topHint,
            templateList, m_levelAchievedFxTemplate, m_allowOptimisation, m_onLevelUp_Started, m_onLevelUp_Complete,
            m_progressTickerSound, m_levelUpSound, m_rewardSound, m_initialDisplayItemY, m_singleLevelFillSpeedSeconds,
            m_levelUpAnimationLength)
    MEMBERS(PageEnter, PageExit, StartProgressAnimation, ProgressLadderExiting, Action_ShowHint, ToggleHintActive)
    READONLY(IsAddFriendAvailable, IsAddFriendAvailable)
    READONLY(IsAtRest, IsAtRest)
    PRIVATE_MEMBERS(Event_PlayerStateLoadComplete)
}

using RewardType = ProgressLadderRewardType;

// Without a profile this is 0, and the ladder is drawn as for someone who has just begun.
static int SeenXP()
{
    auto profile = PlayerState::Instance();
    return profile ? (*profile)->ProgressLadderAnimatedXPAmount : 0;
}

void ProgressLadder::OnCreate()
{
    QXEventDispatch::RegisterInterest("PlayerStateLoadComplete", this, QXEventDispatch::Priority::Low);
    m_audioEnabled = GlobalSettings::Instance()->SfxVolume() > 0;
    BuildRows();
}

// Another profile has another way to go.
void ProgressLadder::Event_PlayerStateLoadComplete(PlayerState*)
{
    // Asked before StopRoutines ends the climb. The routines have to stop before BuildRows
    // destroys the rows they work on; a climb that was cut off starts anew with the loaded
    // profile.
    bool climbing = bool(m_fill);
    StopRoutines();
    BuildRows();
    CenterOnLevel(ProgressLadderManager::GetLevelForXp(SeenXP()), true);
    if (climbing) PageEnter();
}

// --- rows ------------------------------------------------------------------------------------------------------------

void ProgressLadder::BuildRows()
{
    auto ladder = ProgressLadderManager::Instance();
    if (!ladder || !m_scrollContainer) return;
    // The member is emptied first, so that it never holds rows that are already destroyed.
    for (auto& row : std::exchange(m_generatedProgressList, {}))
        if (row) DestroyNow(row->Owner());
    auto& levels = ladder->ProgressLadderItemList();
    int count = int(levels.size()), xp = SeenXP();
    // Rows are stacked upwards from here and moved down together at the end. With a start of 0 and
    // three rows of height 100 they get 100, 200 and 300; the container becomes 300 high, and the
    // shift leaves them at -200, -100 and 0, the first level lowest.
    float y = m_initialDisplayItemY;
    for (int i = 0; i < count; ++i) {
        // If there is a single level, it counts as First, not as End.
        auto type = i == 0           ? DisplayEntryType::First
                    : i == count - 1 ? DisplayEntryType::End
                                     : DisplayEntryType::ItemDisplay;
        auto* best = GetBestTemplate(levels[size_t(i)], type);
        // Added before the template is checked, since the index has to stay the level. A level
        // without a template leaves an empty entry and takes no height.
        auto& row = m_generatedProgressList.emplace_back();
        if (!best || !best->m_template) continue;
        auto& object = Copy(best->m_template, m_scrollContainer.Get());
        y += object.GetRect()->Height();
        object.GetRect()->SetAnchoredPosition({0, y});
        row = object.Get<ProgressLadderDisplayItem>();
        if (row) row->Setup(i, levels[size_t(i)], xp, float(best->m_slotSize));
        // Rows start switched off; Cull or, without culling, PageEnter switches them on.
        object.SetActive(false);
    }
    m_scrollContainer->GetRect()->SetExtent(1, std::abs(y));
    for (auto& row : m_generatedProgressList)
        if (row) {
            auto& rect = *row->Owner().GetRect();
            rect.SetAnchoredPosition(rect.AnchoredPosition() - Vector2(0, std::abs(y)));
        }
}

const ProgressLadder::ProgressLadderTemplate* ProgressLadder::GetBestTemplate(const ProgressLadderItem& level,
                                                                              DisplayEntryType type) const
{
    // Three rewards, one of them disabled by migration, ask for a template with 2, provided that
    // MaxRewards allows three. The disabled ones are counted over the whole list, also beyond
    // MaxRewards, so the difference could fall below 0 and is held there.
    auto& rewards = level.m_levelRewardList;
    int room = std::min(int(rewards.size()), ProgressLadderDisplayItem::MaxRewards);
    int shown =
        std::max(room - int(std::ranges::count(rewards, true, &ProgressLadderReward::m_disabledByMigration)), 0);
    int items = level.Has(RewardType::Feature) || level.Has(RewardType::CharacterAvailability) ? -1 : shown;
    const ProgressLadderTemplate* ofType = nullptr;
    for (auto& one : templateList) {
        if (one.m_itemType != type) continue;
        // For First and End the first template of the type will do. Other rows want the exact
        // count and otherwise get the first ItemDisplay in the list, so the order of templateList
        // matters.
        if (type != DisplayEntryType::ItemDisplay || one.m_itemCount == items) return &one;
        if (!ofType) ofType = &one;
    }
    return ofType;
}

Ref<ProgressLadderDisplayItem> ProgressLadder::GetDisplayItemForLevel(int level) const
{
    return level >= 0 && size_t(level) < m_generatedProgressList.size() ? m_generatedProgressList[size_t(level)]
                                                                        : nullptr;
}
std::pair<Ref<ProgressLadderDisplayItem>, int> ProgressLadder::GetDisplayItemForXP(int xp) const
{
    // Experience beyond the ladder's end counts as its end.
    xp = std::min(xp, ProgressLadderManager::GetMaxXP());
    for (size_t i = 0; i < m_generatedProgressList.size(); ++i)
        if (auto& row = m_generatedProgressList[i]; row && row->Holds(xp)) return {row, int(i)};
    return {nullptr, 0};
}

void ProgressLadder::CenterOnLevel(int level, bool instant)
{
    if (!m_scrollContainer || !m_scrollRect || !m_rectFocus || m_generatedProgressList.empty()) return;
    level = std::clamp(level, 0, int(m_generatedProgressList.size()) - 1);
    constexpr int kShownFromTheStart = 3;
    // Levels 0 to 2 focus the lowest row, so that the ladder is seen from its start; level 3 is
    // the first to be focused itself.
    if (level < kShownFromTheStart) level = 0;
    if (auto row = GetDisplayItemForLevel(level)) m_rectFocus->SetSelectedItem(&row->Owner(), instant);
}

// Only rows in sight are alive.
Routine ProgressLadder::CullRows()
{
    for (;;) {
        Cull();
        co_await NextFrame();
    }
}
void ProgressLadder::Cull()
{
    // The clip area's edges are brought into the container's space, where the rows' local
    // positions can be compared with them. Scrolling moves the container, so this has to be done
    // anew each time.
    auto corners = m_clipArea->GetRect()->WorldCorners();
    float low = m_scrollContainer->PointToLocal(corners[0]).y, high = m_scrollContainer->PointToLocal(corners[1]).y;
    int xp = SeenXP(), level = ProgressLadderManager::GetLevelForXp(xp);
    for (auto& row : m_generatedProgressList) {
        if (!row) continue;
        auto& object = row->Owner();
        Rect rect = object.GetRect()->GetRect();
        float bottom = object.LocalPosition().y + rect.y;
        // Any overlap is enough. With a window from 0 to 500 a row from -50 to 50 is visible, one
        // from -120 to -20 isn't.
        bool visible = bottom < high && bottom + rect.height > low;
        if (visible == object.IsActiveSelf()) continue;
        // Refreshed before it is switched on, so that it doesn't appear with old content. Rows
        // that stay in sight aren't refreshed here.
        if (visible) row->UpdateContent(level, xp);
        object.SetActive(visible);
    }
}

bool ProgressLadder::IsAddFriendAvailable() const
{
    auto friends = ServerDispatchFriends::Instance();
    return friends && friends->IsAddFriendAvailable();
}

// --- the page --------------------------------------------------------------------------------------------------------

void ProgressLadder::PageEnter()
{
    auto ladder = ProgressLadderManager::Instance();
    if (!ladder) return;
    // Read again at each opening, as the volume may have changed since OnCreate.
    m_audioEnabled = GlobalSettings::Instance()->SfxVolume() > 0;
    ladder->UpdatePrizeBoxImages();
    StartProgressAnimation();
    if (m_allowOptimisation && m_clipArea && m_scrollContainer)
        StartRoutine(CullRows());
    else
        for (auto& row : m_generatedProgressList)
            if (row) row->Owner().SetActive(true);
    if (auto friends = ProgressLadderFriendsListManager::Instance()) friends->PopulateFriendsList();
}

void ProgressLadder::PageExit()
{
    // Comes first, so that the climb can't go on giving levels while GiveReachedLevels deals with
    // the rest.
    StopRoutines();
    // From any other page the way home leads here again, to what he hasn't seen yet.
    int32_t next = MenuSystem::Instance().NextPageID();
    // If the next page is 0 or landing, the reached levels are given now; with any other they wait
    // for the climb at the next opening.
    bool comesBack = next && next != int32_t(MenuPageIdentifier::landing);
    if (auto ladder = ProgressLadderManager::Instance(); ladder && !comesBack) ladder->GiveReachedLevels();
    // The climb may have been stopped while it had the bar locked, and can no longer unlock it
    // itself.
    SetInfoOverlayInteractability(true);
    if (auto friends = ProgressLadderFriendsListManager::Instance()) friends->StopUpdatingFriends();
    StopTicker();
}

void ProgressLadder::SetInfoOverlayInteractability(bool interactable)
{
    auto page = GuiPageRegistry::GetGuiPageIfLoaded(int32_t(OverlayPageIdentifier::info));
    // An overlay that is loaded but not open is left alone.
    if (page && OverlaySystem::Instance().IsOpen(OverlayPageIdentifier::info)) page->SetInteractable(interactable);
}

void ProgressLadder::SetPagesInteractable(bool interactable)
{
    // This page is touched only while it is showing; the bar above is handled in either case.
    if (auto page = Get<MenuPage>(); page && page->IsShowing()) page->SetInteractable(interactable);
    SetInfoOverlayInteractability(interactable);
}

bool ProgressLadder::IsAtRest() const
{
    auto isShown = [](auto& hint) { return hint && hint->IsActive(); };
    // A hint that isn't assigned counts as not shown.
    return !m_fill && !isShown(m_regularHint) && !isShown(m_vadiriviHint) && !isShown(m_topHint);
}

void ProgressLadder::ToggleHintActive(bool active)
{
    // At most one hint is on: at maximum experience the top one, whatever the platform, else one
    // of the other two. With active false all three go off.
    bool isAtTop = ProgressLadderManager::HasMaxXP(), kids = Platform::IsVuzuzeVadirivi();
    SafeSetActive(m_topHint, active && isAtTop);
    SafeSetActive(m_regularHint, active && !isAtTop && !kids);
    SafeSetActive(m_vadiriviHint, active && !isAtTop && kids);
}

} // namespace Krell
