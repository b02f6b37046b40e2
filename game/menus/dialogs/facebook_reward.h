// Signing in to Facebook, and the prize for it, given once: the dialog that gives it, and the panels that promise it.
#pragma once
#include "game/menus/inbox/inbox_prize_icon.h"
#include "game/platform/social/social_plugin.h"

namespace Krell {

// Asks for the sign-in, and tells the player what came of it. It stands where no page takes it along; the buttons that
// ask are FacebookButtonHandler (game/devtools/debugmenu/sign_in_buttons.h).
class FacebookSignIn : public SceneSingleton<FacebookSignIn> {
    TYPE(FacebookSignIn)
public:
    static void Start();
    static void OfferReward(); // opens the dialog that gives the prize, unless he has it or the dialog is there
    void OnStart() override;

private:
    Routine OfferRewardSoon();
    void Event_OnSocialLoginSuccess(const WQSocialUser* user);
    void Event_OnSocialLoginFail(WQSocialNetworkType network);
    bool m_isAsked = false; // by the player, not by the game's start
};

class DialogFacebookLoginConfirm : public Component {
    TYPE(DialogFacebookLoginConfirm)
public:
    void AwardFacebookLogin(); // into the inbox
    void OnEnable() override;

private:
    Ref<Text> m_prizeText;
    Ref<Velox::UI::Content::PrizeIconController> m_prizeIcon;
};

// On the settings page.
class SettingsFacebookPanelContent : public Component {
    TYPE(SettingsFacebookPanelContent)
public:
    void OnStart() override;
    void OnEnable() override { Refresh(); }

private:
    void Refresh();
    Routine RefreshSoon(); // the player sees first what he has got
    void Event_FacebookRewardClaimed();
    Ref<SceneObject> m_rewardContent;
    Ref<Text> m_prizeText;
    Localisation::LanguageStringIdentifier m_localisationId{}; // "Earn {0}"
    Ref<Velox::UI::Content::PrizeIconController> m_prizeIcon;
};

// On the strip below the leaderboard; one of two contents.
class SocialBarFacebookContent : public Component {
    TYPE(SocialBarFacebookContent)
public:
    void OnEnable() override;
    void OnDisable() override;

private:
    void Refresh();
    void Event_FacebookRewardClaimed() { Refresh(); }
    Ref<SceneObject> m_rewardContent, m_nonRewardContent;
};

} // namespace Krell
