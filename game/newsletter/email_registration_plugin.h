// KrellEmailRegistrationPlugin: the game's side of the newsletter. It holds what the player fills in, remembers an
// address that he has yet to confirm, and gives the reward.
//
// The profile knows whether the address is confirmed and the reward given, the saved state the address until then. One
// object lives as long as the game: QXPluginController::EmailRegistrationPlugin.
#pragma once
#include "game/foundation/property_list.h"
#include "game/newsletter/country_provider.h"
#include "game/newsletter/email_registration_module.h"
#include "game/newsletter/language_provider.h"

namespace Krell {

class PlayerState;

class KrellEmailRegistrationPlugin : public Object, public IEmailRegistrationPlugin {
    TYPE(KrellEmailRegistrationPlugin)
public:
    static constexpr int RewardQuantity = 30;
    static constexpr auto RewardProductId = "GRN_One";
    static constexpr auto IsEmailRegistrationSubscribedProperty = "IsEmailRegistrationSubscribed";
    using SubscribeResult = EmailRegistrationModule::SubscribeResult;

    KrellEmailRegistrationPlugin();

    std::string AcquisitionSourceValue() const override { return "JorrinKrellMobile"; }
    const Culture& SystemCulture() const override;
    int CountryOverAge() const override;
    bool IsRewarded() const override; // both also without a profile
    bool IsVerified() const override;
    bool IsSubscribed() const { return IsVerified() || m_subscribed; }
    bool IsButtonVisible() const; // to grown-ups who know their way and haven't signed up, if there is a service

    IEmailRegistrationController& Controller() { return m_controller; }
    const OstrelProject::EmailRegistrationLanguageProvider& LanguageProvider() const { return m_languages; }
    const OstrelProject::EmailRegistrationCountryProvider& CountryProvider();

    void CheckIfVerified(EmailRegistrationModule::EmailRegistrationStatusCallback action)
    {
        m_controller.CheckSubscriptionStatus(std::move(action));
    }
    void SubscribePlayer(const SubscribeResult& result); // what the service has said
    void ChangeEmail();
    static void MarkVerified(bool verified);
    static void RewardPlayer(); // once, and only who is verified

private:
    void Event_OnPropertyStoreSave(QXPropertyList* list);
    void Event_OnPropertyStoreLoad(QXPropertyList* list);
    void Event_PlayerStateLoadComplete(PlayerState* profile);

    bool m_subscribed = false;
    EmailRegistrationModule m_controller{*this};
    OstrelProject::EmailRegistrationLanguageProvider m_languages;
    std::optional<OstrelProject::EmailRegistrationCountryProvider> m_countries; // once there are texts
};

} // namespace Krell
