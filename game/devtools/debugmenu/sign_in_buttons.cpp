/*
 * Keeps sign-in buttons in step with the state of their network. The base class hooks the click
 * and registers for the login event. OnEnable then asks IsSignedIn() afresh, because a button that
 * was disabled has heard nothing in between. The subclasses supply Click and IsSignedIn, and their
 * event handlers change the label when the network answers. Facebook also listens for logouts and
 * offers a reward after a login, for which it tells logins asked for with this button from the
 * others.
 */
#include "game/devtools/debugmenu/sign_in_buttons.h"
#include "game/foundation/event_dispatch.h"
#include "game/menus/dialogs/facebook_reward.h"
#include "game/profile/state/player_state.h"
#include "game/ui/parts.h"

namespace Velox::DebugMenu {

DESCRIBE(SignInButton, Component) { MEMBERS(m_logInText, m_logOutText, m_onlyShowIfLoggedOut, Click) }
DESCRIBE(FacebookButtonHandler, SignInButton)
{
    PRIVATE_MEMBERS(Event_OnSocialLoginSuccess, Event_OnSocialLogoutSuccess)
}
DESCRIBE(GooglePlayButtonHandler, SignInButton) { PRIVATE_MEMBERS(Event_OnSocialLoginSuccess) }

void SignInButton::OnCreate()
{
    if (auto button = Get<Button>()) button->onClick.Add(*this, &SignInButton::Click);
    Listen();
}
void SignInButton::OnEnable()
{
    // OnCreate has registered already, so the old interests go first; otherwise the object would
    // be entered twice for one event.
    QXEventDispatch::UnregisterAllInterests(this);
    Listen();
    ShowOrHide(IsSignedIn());
}
void SignInButton::OnDisable() { QXEventDispatch::UnregisterAllInterests(this); }
void SignInButton::Listen() { QXEventDispatch::RegisterInterest("OnSocialLoginSuccess", this); }

void SignInButton::Show(bool signedIn)
{
    SafeSetActive(m_logInText, !signedIn);
    SafeSetActive(m_logOutText, signedIn);
}
void SignInButton::ShowOrHide(bool signedIn)
{
    Show(signedIn);
    // This only hides. Nothing here switches the object on again when the player is signed out.
    if (signedIn && m_onlyShowIfLoggedOut) Owner().SetActive(false);
}

// --- Facebook --------------------------------------------------------------------------------------------------------

void FacebookButtonHandler::Listen()
{
    SignInButton::Listen();
    QXEventDispatch::RegisterInterest("OnSocialLogoutSuccess", this);
}

void FacebookButtonHandler::Click()
{
    if (IsSignedIn()) return WQPluginSocial::Logout();
    // Set before the sign-in starts, so that the success event finds it even if the answer comes
    // at once.
    m_buttonClicked = true;
    FacebookSignIn::Start();
}

bool FacebookButtonHandler::HasPlayerBeenRewardedBefore()
{
    auto profile = PlayerState::Instance();
    return profile && (*profile)->FacebookLoginRewarded;
}

void FacebookButtonHandler::HandlePlayersNotRewarded()
{
    // The exchange stands first on purpose: the first login of the session marks itself as handled
    // even if the button was clicked. With the operands swapped, a clicked login would leave the
    // mark unset.
    if (!std::exchange(*s_loginHandled, true) && !m_buttonClicked) FacebookSignIn::OfferReward();
}

Routine FacebookButtonHandler::RewardFacebookLogin()
{
    co_await Seconds(0.5);
    FacebookSignIn::OfferReward();
}

void FacebookButtonHandler::Event_OnSocialLoginSuccess(const WQSocialUser* user)
{
    if (user->network != WQSocialNetworkType::Facebook) return;
    // Reads m_buttonClicked, so it has to run before the branches below clear it.
    HandlePlayersNotRewarded();
    Show(true);
    if (Owner().IsActive()) {
        StartRoutine(RewardFacebookLogin());
        m_buttonClicked = false;
    } else if (m_buttonClicked && !HasPlayerBeenRewardedBefore()) {
        FacebookSignIn::OfferReward();
        m_buttonClicked = false;
    }
}

void FacebookButtonHandler::Event_OnSocialLogoutSuccess(const WQSocialUser* user)
{
    if (user->network != WQSocialNetworkType::Facebook) return;
    Show(false);
    Owner().SetActive(true);
}

// --- Google Play -----------------------------------------------------------------------------------------------------

void GooglePlayButtonHandler::Click()
{
    if (!IsSignedIn()) return WQPluginSocial::GooglePlayLogin();
    WQPluginSocial::GooglePlayLogout();
    // This class doesn't register for logouts, so the label is changed right here.
    Show(false);
}

} // namespace Velox::DebugMenu
