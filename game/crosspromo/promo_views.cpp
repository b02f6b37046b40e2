/*
 * Drives the button that advertises one game at a time and the full-screen carousel behind it. A
 * tap on the button goes to KQXPromo, and a placement then fills its view through WillShow before
 * switching it on. The carousel has three pages for any number of ads: the current one sits in the
 * middle, its neighbours on either side. When a movement ends on an outer page, RefreshContent
 * makes that ad the current one and jumps back to the middle. Pictures are requested from KQXPromo
 * and have to be released once for each request, which happens before replacing them and on
 * disabling.
 */
#include "game/crosspromo/promo_views.h"
#include "engine/app/time.h"
#include "engine/base/number.h"
#include "engine/input/input.h"
#include "engine/ui/layout.h"
#include "game/crosspromo/promo.h"

namespace Ostrel {

DESCRIBE(KQXPromoUI_LaunchButton, Component) { MEMBERS(m_Content, m_IconImage, LaunchButtonClicked) }
DESCRIBE(KQXPromoUI_FullScreenView, Component)
{
    MEMBERS(m_ImagePrev, m_Image, m_ImageNext, m_pipHorizontalGroup, m_emptyPip, m_fullPip, m_scrolledContent,
            m_previousAdButton, m_nextAdButton, m_buttonTextField, LeftButtonClicked, RightButtonClicked,
            PlayForFreeButtonClicked, MoveToPage)
}
DESCRIBE(KQXPromoUI_FullScreenPlacement, Component) { MEMBERS(m_FullScreenView, CloseButtonClicked) }

// --- the button ------------------------------------------------------------------------------------------------------

void KQXPromoUI_LaunchButton::OnEnable()
{
    if (m_Content) m_Content->SetActive(false);
    m_impressionCount = 0;
    // Comes last, so that a call back into this button finds the content hidden and the count at
    // 0.
    KQXPromo::LaunchButtonPlacementActive(*this);
}
void KQXPromoUI_LaunchButton::OnDisable()
{
    if (m_Content) m_Content->SetActive(false);
    ReleaseIcon();
    KQXPromo::LaunchButtonPlacementInactive(*this);
}
void KQXPromoUI_LaunchButton::ReleaseIcon()
{
    // Takes the picture out of the image in the same step, so one request isn't given back twice.
    if (m_IconImage) KQXPromo::ReleaseIconTexture(std::exchange(m_IconImage->picture, nullptr));
}

void KQXPromoUI_LaunchButton::TryActivateLaunchButton(const KQXPromoIconConfig& config,
                                                      const std::vector<KQXPromoAd>& ads)
{
    m_ads = ads;
    if (ads.empty()) return;
    auto first = std::ranges::find(m_ads, config.FirstAd, &KQXPromoAd::Name);
    // An unknown FirstAd leads to the first ad. With the ads "boats" and "kites", "kites" gives 1.
    m_currentAd = first == m_ads.end() ? 0 : int(first - m_ads.begin());
    TryShow();
}
// Shows the icon of the current ad, or hides the content and returns false when there is no
// picture for it yet. m_currentAd must be a valid index into m_ads.
bool KQXPromoUI_LaunchButton::TryShow()
{
    if (!m_IconImage || !m_Content) return false;
    ReleaseIcon();
    auto& ad = m_ads[size_t(m_currentAd)];
    m_IconImage->picture = KQXPromo::RequestIconTexture(ad.IconTexture);
    m_Content->SetActive(bool(m_IconImage->picture));
    if (!m_IconImage->picture) return false;
    // Counts from 0, and an attempt without an icon isn't counted.
    KQXPromo::OnShowLaunchButton(ad, m_impressionCount++);
    return true;
}
void KQXPromoUI_LaunchButton::LaunchButtonClicked()
{
    // Comes before the button moves on, so the view is asked for with the ad that was tapped.
    KQXPromo::FullScreenViewRequestedFromLaunchButton(m_currentAd);
    if (m_ads.size() < 2) return;
    // Goes on to the next ad that has an icon. From 2 of three ads it tries 0, 1 and at last 2
    // again; if none has an icon the button stays hidden.
    for (size_t tried = 0; tried < m_ads.size(); ++tried) {
        m_currentAd = (m_currentAd + 1) % int(m_ads.size());
        if (TryShow()) return;
    }
}

// --- the placement ---------------------------------------------------------------------------------------------------

void KQXPromoUI_FullScreenPlacement::OnCreate() { KQXPromo::RegisterFullScreenView(*this); }
void KQXPromoUI_FullScreenPlacement::OnDestroy() { KQXPromo::UnregisterFullScreenView(*this); }
void KQXPromoUI_FullScreenPlacement::OnEnable()
{
    if (m_FullScreenView) m_FullScreenView->Owner().SetActive(false);
}
void KQXPromoUI_FullScreenPlacement::OnFrame()
{
    if (IsShowing() && Input::WentUp(Key::Escape)) CloseButtonClicked();
}
void KQXPromoUI_FullScreenPlacement::Show(const std::vector<KQXPromoAd>& ads, int indexFirstAdToShow,
                                          const std::optional<std::string>& localisedText)
{
    if (!m_FullScreenView) return;
    // The view is filled while it is still switched off, so that it doesn't appear with old pages.
    m_FullScreenView->WillShow(ads, indexFirstAdToShow, localisedText);
    m_FullScreenView->Owner().SetActive(true);
}
void KQXPromoUI_FullScreenPlacement::CloseButtonClicked()
{
    KQXPromo::CloseFullScreenViewClicked();
    if (m_FullScreenView) m_FullScreenView->Owner().SetActive(false);
}

// --- the carousel ----------------------------------------------------------------------------------------------------

static constexpr int m_pageCount = 3;
static constexpr float m_paginator = 2;             // steps from the first page to the last
static constexpr float m_spacing = 1 / m_paginator; // the way of one
// The snap distance is about a third of the way from one page to the next.
static constexpr float m_snapDistance = 0.16665f, accuracy = 0.0001f, m_transitionDuration = 0.25f;
static constexpr auto m_defualtButtonLocalisation = "PLAY FOR FREE";

static bool CloseEnough(float a, float b) { return std::abs(a - b) < accuracy; }
// Cubic in both halves: 0.25 gives 0.0625, 0.5 gives 0.5 and 0.75 gives 0.9375.
static float ApplyEasingStyle(float t) // slow, fast, slow
{
    float a = 2 * t;
    return a < 1 ? 0.5f * a * a * a : 0.5f * ((a - 2) * (a - 2) * (a - 2) + 2);
}

// Needs at least one ad and a valid index, because RefreshContent reads m_ads without a check. The
// owner must also carry a ScrollView.
void KQXPromoUI_FullScreenView::WillShow(const std::vector<KQXPromoAd>& ads, int indexFirstAdToShow,
                                         const std::optional<std::string>& localisedText)
{
    m_ads = ads;
    m_currentAd = indexFirstAdToShow;
    m_contentScroller = Get<ScrollView>();
    bool hasSeveral = ads.size() > 1;
    for (auto& object : {m_previousAdButton, m_nextAdButton, m_pipHorizontalGroup})
        if (object) object->SetActive(hasSeveral);
    m_contentScroller->horizontal = hasSeveral;
    for (auto& label : m_buttonTextField)
        if (label) label->text = localisedText.value_or(m_defualtButtonLocalisation);
    FitPages();
    // The pips have to exist before RefreshContent, which fills the one of the current ad.
    BuildPips();
    RefreshContent(m_currentAd);
}

// Makes the content three viewports wide, 3240 for a viewport of 1080, and returns the scroller to
// the page it was last heading for.
void KQXPromoUI_FullScreenView::FitPages()
{
    if (!m_scrolledContent || !m_contentScroller) return;
    float width = m_contentScroller->Viewport().GetRect()->Width();
    if (m_scrolledContent->GetRect()->Width() == m_pageCount * width) return;
    m_scrolledContent->GetRect()->SetExtent(0, m_pageCount * width);
    m_contentScroller->SetHorizontalPosition(m_endPosition);
}

void KQXPromoUI_FullScreenView::BuildPips()
{
    // The list refers to images of the pips destroyed below, so it is emptied first.
    m_pips.clear();
    if (!m_pipHorizontalGroup || !m_emptyPip) return;
    while (m_pipHorizontalGroup->ChildCount()) DestroyNow(*m_pipHorizontalGroup->Child(0));
    Vector2 size(float(m_emptyPip->Width()), float(m_emptyPip->Height()));
    for (size_t i = 0; i < m_ads.size(); ++i) {
        auto& pip = SceneObject::Create("Ad Pip " + ToText(i), m_pipHorizontalGroup.Get());
        pip.SetLayer(m_pipHorizontalGroup->Layer());
        pip.MakeRect().SetSize(size);
        auto& image = pip.Add<Image>();
        image.picture = m_emptyPip;
        image.rayTarget = false;
        m_pips.push_back(&image);
    }
    auto row = m_pipHorizontalGroup->Get<RowLayout>();
    float count = float(m_ads.size());
    // One gap fewer than pips: three of width 20 with a spacing of 10 need 80.
    m_pipHorizontalGroup->GetRect()->SetExtent(0, (row ? row->spacing : 0) * (count - 1) + count * size.x);
}
void KQXPromoUI_FullScreenView::ShowPip(int index, const Asset<Picture>& picture)
{
    // A negative index turns into a huge one in the cast, so a single comparison covers both ends.
    if (size_t(index) < m_pips.size() && m_pips[size_t(index)]) m_pips[size_t(index)]->picture = picture;
}

// Makes the given ad the current one and loads it and its neighbours. The old pip is emptied
// before m_currentAd changes, and the pages are worked out after it.
void KQXPromoUI_FullScreenView::RefreshContent(int index)
{
    ShowPip(m_currentAd, m_emptyPip);
    m_currentAd = index;
    ShowPip(m_currentAd, m_fullPip);
    const std::pair<Ref<Image>, int> pages[] = {
        {m_ImagePrev, PreviousAd()}, {m_Image, m_currentAd}, {m_ImageNext, NextAd()}};
    for (auto& [image, ad] : pages) {
        if (!image) continue;
        KQXPromo::ReleaseFullScreenTexture(std::exchange(image->picture, nullptr)); // before the next: room for three
        image->picture = KQXPromo::RequestFullScreenTexture(m_ads[size_t(ad)].FullScreenTexture);
        image->SetEnabled(bool(image->picture)); // else it would be a white page
    }
    // After a move to the last page its ad now sits in the middle, so the jump from 1 to 0.5 keeps
    // the same ad in sight and leaves a page free on both sides.
    m_contentScroller->SetHorizontalPosition(m_spacing);
    m_startPosition = m_endPosition = m_spacing;
    m_pageNumber = 2;
    // Told even when the picture of the ad isn't here yet.
    KQXPromo::OnShowFullScreenView(m_ads[size_t(m_currentAd)]);
}
void KQXPromoUI_FullScreenView::OnDisable()
{
    for (auto& image : {m_ImagePrev, m_Image, m_ImageNext})
        if (image) KQXPromo::ReleaseFullScreenTexture(std::exchange(image->picture, nullptr));
}
void KQXPromoUI_FullScreenView::PlayForFreeButtonClicked()
{
    // During a scroll this is still the ad that the movement started from, since m_currentAd
    // changes at its end.
    KQXPromo::PlayForFreeButtonClicked(m_ads[size_t(m_currentAd)]);
}

// --- moving from game to game ----------------------------------------------------------------------------------------

int KQXPromoUI_FullScreenView::DockedToPageNumber() const
{
    for (int page = 1; page <= m_pageCount; ++page)
        if (CloseEnough(m_contentScroller->Position().x, m_spacing * float(page - 1))) return page;
    return 0;
}

void KQXPromoUI_FullScreenView::OnBeginDrag() { m_startDragPostion = m_contentScroller->Position().x; }
void KQXPromoUI_FullScreenView::OnEndDrag()
{
    if (m_ads.size() < 2) return;
    // Stops the scroller's own movement, so that it doesn't work against the position read and set
    // below.
    m_contentScroller->StopMovement();
    if (int page = DockedToPageNumber()) {
        m_pageNumber = page;
        return m_contentScroller->SetHorizontalPosition(m_spacing * float(page - 1));
    }
    float position = m_contentScroller->Position().x, way = position - m_startDragPostion;
    bool isForward = way >= 0;
    if (std::abs(way) >= m_snapDistance) {
        // A long swipe goes one page on, counted from 0 here while m_pageNumber counts from 1.
        // From page 2 a drag from 0.5 to 0.7 gives 2 - 1 + 1 = 2 and the target 1.
        int page = m_pageNumber - 1 + (isForward ? 1 : -1);
        if (page >= 0 && page < m_pageCount) StartScrollAnimation(m_spacing * float(page));
        return;
    }
    // A short swipe falls back to the page it came from. The windows around the pages are shifted
    // by direction: going forward, page 2 covers 0.16665 to 0.66665, so 0.6 returns to 0.5; going
    // backward it covers 0.33335 to 0.83335, so 0.4 does too.
    float behind = isForward ? m_spacing - m_snapDistance : m_snapDistance, ahead = m_spacing - behind;
    for (int page = 0; page < m_pageCount; ++page) {
        float end = m_spacing * float(page);
        if (position < end - behind || position > end + ahead) continue;
        m_endPosition = end;
        break;
    }
    if (!CloseEnough(position, m_endPosition)) StartScrollAnimation(m_endPosition);
}

// Pages count from 1, so page 3 lies at 0.5 * 2 = 1. Numbers out of range and the present page are
// ignored.
void KQXPromoUI_FullScreenView::MoveToPage(int page)
{
    if (page >= 1 && page <= m_pageCount && page != m_pageNumber) StartScrollAnimation(m_spacing * float(page - 1));
}
void KQXPromoUI_FullScreenView::StartScrollAnimation(float target)
{
    // Scroll reads both ends from the members, so they are set before it starts. Beginning at the
    // present position lets a new movement take over from an interrupted one without a jump.
    m_endPosition = target;
    m_startPosition = m_contentScroller->Position().x;
    // Otherwise two routines would move the scroller at once.
    Routines::Stop(m_positionAnimator);
    m_positionAnimator = StartRoutine(Scroll());
}

Routine KQXPromoUI_FullScreenView::Scroll()
{
    // The duration grows with the way: one page is 0.5 * 0.25 = 0.125. Without any way it is 0,
    // and the loop is skipped before it could divide by it.
    float way = m_endPosition - m_startPosition, duration = std::abs(way) * m_transitionDuration;
    for (float progress = 0; progress <= duration && duration > 0; progress += Time::Delta()) {
        float share = std::clamp(ApplyEasingStyle(progress / duration), 0.f, 1.f);
        m_contentScroller->SetHorizontalPosition(m_startPosition + share * way);
        co_await NextFrame();
    }
    // The last step of the loop usually falls short of the end, and DockedToPageNumber needs the
    // exact place.
    m_contentScroller->SetHorizontalPosition(m_endPosition);
    m_pageNumber = DockedToPageNumber();
    // RefreshContent sets m_pageNumber back to 2, so the line below doesn't move on a second time.
    if (m_pageNumber == 3) RefreshContent(NextAd());
    if (m_pageNumber == 1) RefreshContent(PreviousAd());
}

} // namespace Ostrel
