/*
 * Runs the Facebook sign-in from the request to the one-time prize. Start notes that the player
 * asked, the login handlers use that note up, and a success leads after a second to the confirm
 * dialog, whose award goes to the inbox. FacebookLoginRewarded in the player's state is what the
 * dialog, the settings panel and the social bar go by; the FacebookRewardClaimed event tells the
 * panels to read it again.
 */
#include "game/menus/dialogs/facebook_reward.h"
#include "engine/base/format.h"
#include "game/foundation/event_dispatch.h"
#include "game/foundation/language.h"
#include "game/foundation/language_string_identifier.h"
#include "game/profile/inventory/inbox_manager.h"
#include "game/profile/inventory/prize_box_manager.h"
#include "game/profile/state/player_state_writer.h"
#include "game/store/vendor.h"
#include "game/ui/general_information_helper.h"
#include "game/ui/page_identifiers.h"
#include "game/ui/parts.h"

namespace Krell {

DESCRIBE(FacebookSignIn, SingletonComponent) { PRIVATE_MEMBERS(Event_OnSocialLoginSuccess, Event_OnSocialLoginFail) }
DESCRIBE(DialogFacebookLoginConfirm, Component) { MEMBERS(m_prizeText, m_prizeIcon, AwardFacebookLogin) }
DESCRIBE(SettingsFacebookPanelContent, Component)
{
    MEMBERS(m_rewardContent, m_prizeText, m_localisationId, m_prizeIcon)
    PRIVATE_MEMBERS(Event_FacebookRewardClaimed)
}
DESCRIBE(SocialBarFacebookContent, Component)
{
    MEMBERS(m_rewardContent, m_nonRewardContent)
    PRIVATE_MEMBERS(Event_FacebookRewardClaimed)
}

// The same box is read for the prize on display and put into the inbox, so what is promised and
// what is given agree.
static constexpr const char* kBox = "FacebookBox";

// --- signing in ------------------------------------------------------------------------------------------------------

void FacebookSignIn::OnStart()
{
    QXEventDispatch::RegisterInterest("OnSocialLoginSuccess", this);
    QXEventDispatch::RegisterInterest("OnSocialLoginFail", this);
}

void FacebookSignIn::Start()
{
    // Set before Login and before the failure call below, since both handlers ignore an answer
    // nobody asked for.
    if (auto signIn = Instance()) signIn->m_isAsked = true;
    if (WQPluginSocial::IsActive()) return WQPluginSocial::Login();
    // Nobody would answer: the phone lacks what it takes.
    if (auto signIn = Instance()) signIn->Event_OnSocialLoginFail(WQSocialNetworkType::Facebook);
}

void FacebookSignIn::Event_OnSocialLoginSuccess(const WQSocialUser* user)
{
    // The network is tested first: an answer from another one, such as Game Center, stops there
    // and leaves the request open.
    if (user->network == WQSocialNetworkType::Facebook && std::exchange(m_isAsked, false))
        StartRoutine(OfferRewardSoon());
}

// The button that he pressed is earlier, if its page is still there.
Routine FacebookSignIn::OfferRewardSoon()
{
    co_await Seconds(1);
    OfferReward();
}

void FacebookSignIn::OfferReward()
{
    auto profile = PlayerState::Instance();
    auto& dialogs = DialogSystem::Instance();
    // Without a profile this is false and the dialog may be offered all the same;
    // AwardFacebookLogin then gives nothing until there is one.
    bool isRewarded = profile && (*profile)->FacebookLoginRewarded;
    if (!isRewarded && !dialogs.IsPageOpen(DialogPageIdentifier::facebook_login_confirm))
        dialogs.EnqueuePage(DialogPageIdentifier::facebook_login_confirm);
}

void FacebookSignIn::Event_OnSocialLoginFail(WQSocialNetworkType network)
{
    using enum LanguageStringIdentifier;
    if (network != WQSocialNetworkType::Facebook || !std::exchange(m_isAsked, false)) return;
    DialogGeneralInformationHelper::DisplayOkDialog(DIALOG_SERVER_ERROR_CONNECTION_TITLE,
                                                    DIALOG_SERVER_ERROR_CONNECTION_BODY, false);
}

// --- the prize -------------------------------------------------------------------------------------------------------

// `wording` has a place for the amount.
static void ShowPrize(const Ref<Velox::UI::Content::PrizeIconController>& icon, const Ref<Text>& label,
                      const std::string& wording)
{
    auto boxes = PrizeBoxManager::Instance();
    auto vendor = Vendor::Instance();
    auto box = boxes ? boxes->GetPrizeBoxByName(kBox) : nullptr;
    auto reward = box ? box->GetRewardByIndex(0) : nullptr;
    auto product = vendor && reward ? vendor->GetProduct(reward->ProductID()) : nullptr;
    // One missing link, from the managers to the product, ends up here as null, and icon and label
    // keep what they had. Past this line reward is known to be set. With "Earn {0}" and an amount
    // of 50 the label reads "Earn 50".
    if (!product) return;
    if (icon) icon->RefreshImageWithType(product->Category());
    Write(label, Format(wording, reward->RewardInteger()));
}

void DialogFacebookLoginConfirm::OnEnable() { ShowPrize(m_prizeIcon, m_prizeText, "{0}"); }

void DialogFacebookLoginConfirm::AwardFacebookLogin()
{
    using enum LanguageStringIdentifier;
    auto inbox = InboxManager::Instance();
    auto profile = PlayerState::Instance();
    if (!inbox || !profile || (*profile)->FacebookLoginRewarded) return;
    // Item and mark go through the same writer, so the prize is not handed out apart from the flag
    // that forbids a second one.
    WithPlayerStateWriter("Facebook Login Reward", [&](PlayerStateWriter& writer) {
        inbox->AddItem(LABEL_FACEBOOK_PRIZE, LABEL_FACEBOOK_INFO, kBox, 1, writer, AnalyticsReason::FacebookPrizeBox);
        writer.PlayerState().MarkFacebookLoginRewardAsReceived();
    });
    // Sent after the mark, as those who hear it read the flag; sent earlier, they could show the
    // offer again.
    QXEventDispatch::GenerateEvent("FacebookRewardClaimed");
}

void SettingsFacebookPanelContent::OnStart() { QXEventDispatch::RegisterInterest("FacebookRewardClaimed", this); }
void SettingsFacebookPanelContent::Event_FacebookRewardClaimed()
{
    // A panel that is switched off needs no refresh now, because OnEnable does it.
    if (Owner().IsActive()) StartRoutine(RefreshSoon());
}
Routine SettingsFacebookPanelContent::RefreshSoon()
{
    co_await Seconds(1.5);
    Refresh();
}
void SettingsFacebookPanelContent::Refresh()
{
    auto profile = PlayerState::Instance();
    if (!m_rewardContent || !profile) return;
    // Done before the prize is looked up, so the offer goes away even if the prize can't be found.
    m_rewardContent->SetActive(!(*profile)->FacebookLoginRewarded);
    auto strings = QXLanguage::Strings();
    ShowPrize(m_prizeIcon, m_prizeText, strings ? strings->GetString(m_localisationId).value_or("") : "");
}

void SocialBarFacebookContent::OnEnable()
{
    QXEventDispatch::RegisterInterest("FacebookRewardClaimed", this);
    // Catches a claim made while the bar was off and not registered.
    Refresh();
}
void SocialBarFacebookContent::OnDisable() { QXEventDispatch::UnregisterAllInterests(this); }

void SocialBarFacebookContent::Refresh()
{
    auto profile = PlayerState::Instance();
    if (!m_rewardContent || !m_nonRewardContent || !profile) return;
    m_rewardContent->SetActive(!(*profile)->FacebookLoginRewarded);
    m_nonRewardContent->SetActive((*profile)->FacebookLoginRewarded);
}

} // namespace Krell
