// The prize for signing in to Facebook, given once: the dialog that gives it, and the panel that promises it.
#pragma once
#include "game/menus/inbox/inbox_prize_icon.h"

namespace Krell {

class DialogFacebookLoginConfirm : public Component {
    TYPE(DialogFacebookLoginConfirm)
public:
    void AwardFacebookLogin(); // into the inbox
    void OnEnable() override;

private:
    Ref<Velox::UI::Content::InboxPrizeIcon> m_prizeIcon;
};

// On the strip below the leaderboard; one of two contents.
class SocialBarFacebookContent : public Component {
    TYPE(SocialBarFacebookContent)
public:
    void Login();
    void OnEnable() override;
    void OnDisable() override;

private:
    void Refresh();
    void Event_FacebookRewardClaimed() { Refresh(); }
    Ref<SceneObject> m_rewardContent, m_nonRewardContent;
};

} // namespace Krell
