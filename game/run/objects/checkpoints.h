// SlowdownCheckpoint: a lesson on the track. The game slows down to a standstill until the player has done what is
// being taught; a hint shows what. All other gestures are locked meanwhile.
//
// RewindCheckpoint only marks a place.
#pragma once
#include "game/track/object_kinds.h"
#include "game/util/visitor.h"
#include "game/views/ftue_action_telemetry_event.h"

namespace Krell {

class SlowdownCheckpoint : public Component, public Visitable {
    TYPE(SlowdownCheckpoint)
public:
    static Ref<SlowdownCheckpoint> Spawn(SlowdownCheckpoint& source, const ObjectPlacement& placement);
    void OnPlayerEnter();
    void Accept(Visitor& visitor) override { visitor.Visit(*this); }
    bool IsActive() const { return m_active; }

    bool m_tutorialEndCheckpoint = false;                       // the last lesson: it waits at full speed
    float m_DialogueBeforeSlowDownTime = 0, m_slowDownTime = 2; // real seconds
    // What is being taught; one of them is enough.
    bool m_endOnLunge = true;
    bool m_endOnSwipeLeft = false, m_endOnSwipeRight = false, m_endOnSwipeUp = false, m_endOnSwipeDown = false;
    bool m_ignoreLane1 = false, m_ignoreLane2 = false, m_ignoreLane3 = false; // runners on them, from the left
    bool m_SetToMiddleLane = false, m_CancelLungeOnEnter = false, m_ignoreIfActionPerformedThisRun = false;
    bool m_rewindTextCyclers = false;

    void OnInput() override;
    void OnFrame() override;
    void OnDisable() override { GiveUp(); } // its segment may go while the player still thinks

private:
    bool IsIgnored() const;
    int64_t TimesDone() const; // what is being taught, in this run
    bool Engage();
    void Leave();  // time goes on
    void GiveUp(); // as if nobody had come
    void RestoreLocks() const;
    void LockAllButLesson() const;
    void SlowDown();
    void ShowHints() const;
    static void CloseHints();
    bool IsDone() const;
    void Complete();
    void ForceJump();
    void ForceRoll();
    void Event_EndRunning(const Value&, const Value&) { GiveUp(); }

    bool m_active = false;
    int64_t m_doneBefore = 0; // on the way here, not for this lesson
    float m_timer = 0; // real seconds since the runner came
    double m_completedAt = -1; // game time; a roll makes him touch the place once more
    bool m_ForceJumpNextFrame = false, m_ForceRollNextFrame = false;
    bool m_LeftDisabledBackup = false, m_RightDisabledBackup = false; // as they were before
    bool m_JumpDisabledBackup = false, m_RollDisabledBackup = false;
    Ref<FTUEActionTelemetryEvent> m_ftueEvent;
};

class RewindCheckpoint : public Component, public Visitable {
    TYPE(RewindCheckpoint)
public:
    static Ref<RewindCheckpoint> Spawn(RewindCheckpoint& source, const ObjectPlacement& placement);
    void OnPlayerEnter() {}
    void Accept(Visitor& visitor) override { visitor.Visit(*this); }
};

} // namespace Krell
