// ProgressLadder takes the player up: the bar fills, and each level on the way gives what it brings.
#include "engine/app/time.h"
#include "engine/objects/objects.h"
#include "game/menus/ladder/progress_ladder_friends.h"
#include "game/ui/page_systems.h"

namespace Krell {

static int LevelOf(float xp) { return ProgressLadderManager::GetLevelForXp(int(xp)); }
static PlayerState& Profile() { return *PlayerState::Instance(); }
static Wait NoDialogs()
{
    return Until([] { return DialogSystem::Instance().Empty(); });
}

// Two climbs at a time would give everything twice.
void ProgressLadder::StartProgressAnimation()
{
    if (m_fill || !PlayerState::Instance() || !ProgressLadderManager::Instance()) return;
    m_fill = StartRoutine(FillBar());
    if (Profile()->ProgressLadderAnimatedXPAmount < Profile()->XP) StartRoutine(HoldWhileClimbing());
}

// Nobody leaves by a quick tap what he hasn't seen yet. The page and the bar above it come in later than the climb
// begins, and each dialog that closes lets go of the page.
Routine ProgressLadder::HoldWhileClimbing()
{
    while (m_fill) {
        SetPagesInteractable(false);
        co_await NextFrame();
    }
}

Routine ProgressLadder::FillBar()
{
    int seen = Profile()->ProgressLadderAnimatedXPAmount;
    Climb climb{float(seen), LevelOf(float(seen)), LevelOf(float(seen))};
    CenterOnLevel(climb.start + (Profile().GetXPLevel() > climb.start), true);
    ShowXP(climb.current);
    co_await Seconds(1);
    climb.timer = FillTime(climb.start, climb.current);

    while (climb.current < float(std::min(Profile()->XP, ProgressLadderManager::GetMaxXP()))) {
        m_scrollRect->StopMovement();
        if (!DialogSystem::Instance().Empty()) {
            StopTicker();
            co_await NextFrame();
            continue;
        }
        int before = LevelOf(climb.current);
        Advance(climb);
        int level = LevelOf(climb.current);
        if (level != before && level != climb.celebrated) {
            climb.timer = 0;
            climb.celebrated = level;
            StopTicker();
            co_await LevelUp(seen, int(climb.current));
            co_await NoDialogs(); // the level's own ones need the stack for themselves
            GiveLevel(climb, level);
            co_await NoDialogs();
            if (Profile().GetXPLevel() > level) CenterOnLevel(level + 1, false);
        }
        co_await NextFrame();
    }

    ProgressLadderManager::Instance()->UpdateLastProgressSeen(int(climb.current));
    StopTicker();
    ProgressLadderFriendsListManager::UpdateFriendsList();
    SetPagesInteractable(DialogSystem::Instance().Empty());
}

static const ProgressLadderItem& Entry(int level)
{
    return ProgressLadderManager::Instance()->ProgressLadderItemList()[size_t(level)];
}

// Seconds that the level's bar takes as far as there.
float ProgressLadder::FillTime(int level, float xp) const
{
    float min = float(Entry(level).m_levelXpMin), max = float(Entry(level).m_levelXpMax);
    auto row = GetDisplayItemForLevel(level);
    float whole = m_singleLevelFillSpeedSeconds * (row ? row->DisplaySlotSize() : 1);
    return max > min ? whole * std::clamp((xp - min) / (max - min), 0.f, 1.f) : 0;
}

// Never beyond the end of a level: each one is reached on its own.
void ProgressLadder::Advance(Climb& climb)
{
    int level = LevelOf(climb.current);
    float min = float(Entry(level).m_levelXpMin);
    float target = float(std::min(Entry(level).m_levelXpMax, Profile()->XP));
    float duration = FillTime(level, target);
    climb.timer += Time::Delta();
    climb.current = min + (target - min) * (duration > 0 ? std::clamp(climb.timer / duration, 0.f, 1.f) : 1);
    StartTicker();
    ShowXP(climb.current);
}

Routine ProgressLadder::LevelUp(int previousXP, int newXP)
{
    co_await NextFrame();
    m_onLevelUp_Started.Fire();
    if (m_audioEnabled && m_levelUpSound) m_levelUpSound->Play();
    int level = ProgressLadderManager::GetLevelForXp(newXP);
    Ref<SceneObject> burst;
    if (auto row = GetDisplayItemForLevel(level); row && m_levelAchievedFxTemplate)
        burst = &Copy(m_levelAchievedFxTemplate, &row->Owner());
    for (int i = ProgressLadderManager::GetLevelForXp(previousXP); i <= level + 1; ++i)
        if (auto row = GetDisplayItemForLevel(i)) row->UpdateContent(level, newXP);
    co_await Seconds(m_levelUpAnimationLength);
    if (burst) Destroy(*burst);
    m_onLevelUp_Complete.Fire();
}

void ProgressLadder::GiveLevel(const Climb& climb, int level)
{
    if (LevelOf(float(Profile()->ProgressLadderAnimatedXPAmount)) >= level) return; // it has been given
    if (m_audioEnabled && m_rewardSound) m_rewardSound->Play();
    ProgressLadderManager::Instance()->ProgressLevelAchieved(int(climb.current), climb.start, level);
}

void ProgressLadder::ShowXP(float xp)
{
    for (auto& row : m_generatedProgressList)
        if (row) row->UpdateProgressSlider(xp);
    ProgressLadderFriendsListManager::MovePlayer(int(xp));
}

void ProgressLadder::StartTicker()
{
    if (!m_audioEnabled || !m_progressTickerSound || std::exchange(m_audioTickerPlaying, true)) return;
    m_progressTickerSound->Play();
}
void ProgressLadder::StopTicker()
{
    if (std::exchange(m_audioTickerPlaying, false) && m_progressTickerSound) m_progressTickerSound->Stop();
}

} // namespace Krell
