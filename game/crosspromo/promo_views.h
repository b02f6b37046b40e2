// What the player sees of the promotions: a button on a menu, and the games themselves, one beside the other.
#pragma once
#include "engine/ui/image.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/text.h"
#include "game/crosspromo/promo_metadata.h"

namespace Ostrel {

// Shows one game's icon; each tap opens that game and moves on to the next whose icon is here.
class KQXPromoUI_LaunchButton : public Component {
    TYPE(KQXPromoUI_LaunchButton)
public:
    bool IsShowing() const { return m_Content && m_Content->IsActive(); }
    void TryActivateLaunchButton(const KQXPromoIconConfig& config, const std::vector<KQXPromoAd>& ads);
    void LaunchButtonClicked();

    void OnEnable() override;
    void OnDisable() override;

private:
    bool TryShow();
    void ReleaseIcon();

    Ref<SceneObject> m_Content; // hidden while there is nothing to show
    Ref<Image> m_IconImage;
    std::vector<KQXPromoAd> m_ads;
    int m_currentAd = 0, m_impressionCount = 0;
};

// A carousel without an end: three pages, of which the middle one is in view. Whoever has moved to another finds it in
// the middle again. It stands beside a ScrollView that moves sideways.
class KQXPromoUI_FullScreenView : public Component {
    TYPE(KQXPromoUI_FullScreenView)
public:
    void WillShow(const std::vector<KQXPromoAd>& ads, int indexFirstAdToShow,
                  const std::optional<std::string>& localisedText);
    void RefreshContent(int index);
    void MoveToPage(int page); // 1 to 3
    void LeftButtonClicked() { StartScrollAnimation(0); }
    void RightButtonClicked() { StartScrollAnimation(1); }
    void PlayForFreeButtonClicked();
    int CurrentAd() const { return m_currentAd; }

    void OnDragBegin(PointerEvent&) override { OnBeginDrag(); }
    void OnDragEnd(PointerEvent&) override { OnEndDrag(); }
    void OnEnable() override { FitPages(); }
    void OnRectChanged() override { FitPages(); }
    void OnDisable() override;

private:
    void OnBeginDrag();
    void OnEndDrag();
    int DockedToPageNumber() const; // 0: between two
    void StartScrollAnimation(float target);
    Routine Scroll();
    void FitPages();
    void BuildPips();
    void ShowPip(int index, const Asset<Picture>& picture);
    int PreviousAd() const { return m_currentAd > 0 ? m_currentAd - 1 : int(m_ads.size()) - 1; }
    int NextAd() const { return m_currentAd + 1 < int(m_ads.size()) ? m_currentAd + 1 : 0; }

    Ref<Image> m_ImagePrev, m_Image, m_ImageNext;
    Ref<SceneObject> m_pipHorizontalGroup; // one mark for each game
    Asset<Picture> m_emptyPip, m_fullPip;
    Ref<SceneObject> m_scrolledContent, m_previousAdButton, m_nextAdButton;
    std::vector<Ref<Text>> m_buttonTextField;

    Ref<ScrollView> m_contentScroller;
    float m_startDragPostion = 0, m_startPosition = 0, m_endPosition = 0; // shares of the way, 0 to 1
    RoutineHandle m_positionAnimator;
    int m_pageNumber = 2, m_currentAd = 0;
    std::vector<KQXPromoAd> m_ads;
    std::vector<Ref<Image>> m_pips;
};

// Opens and closes the carousel. It stands above the view and stays active.
class KQXPromoUI_FullScreenPlacement : public Component {
    TYPE(KQXPromoUI_FullScreenPlacement)
public:
    bool IsShowing() const { return m_FullScreenView && m_FullScreenView->Owner().IsActive(); }
    void Show(const std::vector<KQXPromoAd>& ads, int indexFirstAdToShow,
              const std::optional<std::string>& localisedText);
    void CloseButtonClicked();

    void OnCreate() override;
    void OnEnable() override;
    void OnFrame() override;
    void OnDestroy() override;

private:
    Ref<KQXPromoUI_FullScreenView> m_FullScreenView;
};

} // namespace Ostrel
