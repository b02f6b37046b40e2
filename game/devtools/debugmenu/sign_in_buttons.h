// Buttons that sign in to a network and out again; their label tells which of the two. Players' builds have them, too.
#pragma once
#include "engine/ui/widget.h"
#include "game/devtools/debugmenu/namespace.h"
#include "game/platform/social/social_plugin.h"

namespace Velox::DebugMenu {

class SignInButton : public Component {
    TYPE(SignInButton)
public:
    virtual void Click() = 0;
    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;

protected:
    virtual bool IsSignedIn() const = 0;
    virtual void Listen();    // to what the network tells
    void Show(bool signedIn); // the label
    void ShowOrHide(bool signedIn);

private:
    Ref<SceneObject> m_logInText, m_logOutText;
    bool m_onlyShowIfLoggedOut = false;
};

class FacebookButtonHandler : public SignInButton {
    TYPE(FacebookButtonHandler)
public:
    void Click() override;
    static bool HasPlayerBeenRewardedBefore();

private:
    bool IsSignedIn() const override { return WQPluginSocial::IsSocialLoggedIn(); }
    void Listen() override;
    void HandlePlayersNotRewarded();
    Routine RewardFacebookLogin();
    void Event_OnSocialLoginSuccess(const WQSocialUser* user);
    void Event_OnSocialLogoutSuccess(const WQSocialUser* user);
    bool m_buttonClicked = false;
    static inline Session<bool> s_loginHandled;
};

class GooglePlayButtonHandler : public SignInButton {
    TYPE(GooglePlayButtonHandler)
public:
    void Click() override;

private:
    bool IsSignedIn() const override { return WQPluginSocial::IsGooglePlayLoggedIn(); }
    void Event_OnSocialLoginSuccess(const Value&) { ShowOrHide(IsSignedIn()); }
};

} // namespace Velox::DebugMenu
