// ProgressLadder: the page with all levels, one row each, from the bottom up. When it opens, its bar climbs from the
// experience that the player has seen to what he has, and each level on the way gives what it brings:
//
//     page shown → PageEnter → the bar fills → a level is reached: the row bursts → ProgressLevelAchieved (rewards are
//     given and stored) → its dialogs → on with the bar → UpdateLastProgressSeen
//
// What has been seen is stored with the rewards. Whoever leaves gets the rest at once; who is killed finds it the next
// time. Page and top bar are locked as long as the bar climbs.
#pragma once
#include "engine/audio/audio_source.h"
#include "engine/ui/scroll_view.h"
#include "game/menus/ladder/progress_ladder_display_item.h"
#include "game/ui/widgets/scroll_helpers.h"

namespace Krell {

class ProgressLadder : public Component {
    TYPE(ProgressLadder)
public:
    enum class DisplayEntryType { None, First, End, ItemDisplay };
    struct ProgressLadderTemplate {
        std::string m_name = "ProgressTemplate";
        DisplayEntryType m_itemType{};
        int m_itemCount = 0; // of rewards that it shows; -1: for a feature or a character
        Asset<Template> m_template;
        int m_slotSize = 1; // how long its bar takes to fill, beside others
    };

    // --- for the page
    void PageEnter();
    void PageExit();
    void StartProgressAnimation();
    void ProgressLadderExiting() {}
    void Action_ShowHint() { ToggleHintActive(true); } // how to earn experience, or what comes in its place
    void ToggleHintActive(bool active);
    bool IsAddFriendAvailable() const;
    bool IsAtRest() const; // all that was reached has been seen, and no hint lies above it

    // --- rows
    void CenterOnLevel(int level, bool instant);
    Ref<ProgressLadderDisplayItem> GetDisplayItemForLevel(int level) const;
    // The first row that holds it, its end included, and the row's level; none and 0 beyond all.
    std::pair<Ref<ProgressLadderDisplayItem>, int> GetDisplayItemForXP(int xp) const;

    static void SetInfoOverlayInteractability(bool interactable); // the bar above the pages

    void OnCreate() override;

private:
    void BuildRows();
    const ProgressLadderTemplate* GetBestTemplate(const ProgressLadderItem& level, DisplayEntryType type) const;
    Routine CullRows();
    void Cull();

    // The climb
    struct Climb {
        float current;         // experience shown
        int start, celebrated; // levels
        float timer = 0;       // within the level
    };
    Routine FillBar();
    Routine HoldWhileClimbing();
    void SetPagesInteractable(bool interactable); // this one, and the bar above it
    Routine LevelUp(int previousXP, int newXP);
    float FillTime(int level, float xp) const;
    void Advance(Climb& climb);
    void GiveLevel(const Climb& climb, int level);
    void ShowXP(float xp);
    void StartTicker();
    void StopTicker();
    void Event_PlayerStateLoadComplete(PlayerState* profile);

    Ref<SceneObject> m_scrollContainer, m_clipArea;
    Ref<ScrollView> m_scrollRect;
    Ref<UIScrollRectFocus> m_rectFocus;
    Ref<SceneObject> m_regularHint, m_vadiriviHint, m_topHint; // the last one for who has reached the last level
    std::vector<ProgressLadderTemplate> templateList;
    Asset<Template> m_levelAchievedFxTemplate;
    bool m_allowOptimisation = true;
    CallbackList m_onLevelUp_Started, m_onLevelUp_Complete;
    Ref<AudioSource> m_progressTickerSound, m_levelUpSound, m_rewardSound;
    float m_initialDisplayItemY = 0;
    float m_singleLevelFillSpeedSeconds = 1, m_levelUpAnimationLength = 1.5f;

    std::vector<Ref<ProgressLadderDisplayItem>> m_generatedProgressList; // by level
    bool m_audioTickerPlaying = false, m_audioEnabled = true;
    RoutineHandle m_fill;
};
ENUM(ProgressLadder::DisplayEntryType, None, First, End, ItemDisplay)
RECORD(ProgressLadder::ProgressLadderTemplate, m_name, m_itemType, m_itemCount, m_template, m_slotSize)

} // namespace Krell
