// EmailRegistrationModule: signs players up to the studio's newsletter, and asks whether they have confirmed their
// address. What it has to know of player and game stands in IEmailRegistrationPlugin; the game keeps what comes out.
#pragma once
#include "engine/base/culture.h"
#include "engine/base/date_time.h"
#include "game/newsletter/newsletter_messages.h"

namespace Ostrel {
using MParticleAPI::EmailRegistrationErrorCode;
using MParticleAPI::MparticleEmailStatus;

#define PLATFORMS AppStore, Epic, GooglePlay, Nintendo, Playstation, Steam, Xbox
enum class EmailRegistrationPreferredPlatform : int32_t { None = 0, FOR_EACH(HASHED_MEMBER, PLATFORMS) };
ENUM(EmailRegistrationPreferredPlatform, None, PLATFORMS)
#undef PLATFORMS
using PreferredPlatforms = std::vector<EmailRegistrationPreferredPlatform>;

struct OstrelEnumExtensions {
    // The member's name; "0x" and eight hexadecimal digits for a value that is no member.
    static std::string_view GetString(EmailRegistrationPreferredPlatform value) { return EnumToString(value, 8); }
};

class IEmailRegistrationPlugin {
public:
    virtual ~IEmailRegistrationPlugin() = default;
    virtual std::string AcquisitionSourceValue() const = 0; // where the player came from
    virtual const Culture& SystemCulture() const = 0;       // of the device: how he writes a date
    virtual int CountryOverAge() const = 0;                 // in years; younger ones can't sign up
    virtual bool IsRewarded() const = 0;
    virtual bool IsVerified() const = 0;

    // --- what the player fills in
    std::string Email; // its domain is brought into ASCII when it is looked at
    std::string DateOfBirth;
    std::string CountryCode; // two capitals
    const Culture* Language = nullptr;
    Ostrel::PreferredPlatforms PreferredPlatforms;
};

class IEmailRegistrationController {
public:
    struct ValidationResult { // Error: None for a field that is empty, else a code or the hash of a failure's name
        bool IsCountryCodeInvalid = false, IsLanguageInvalid = false, ArePreferredPlatformsInvalid = false;
        bool IsEmailInvalid = false, IsDateOfBirthInvalid = false;
        EmailRegistrationErrorCode EmailErrorCode = EmailRegistrationErrorCode::None;
        EmailRegistrationErrorCode DateOfBirthErrorCode = EmailRegistrationErrorCode::None;
        bool Success() const
        {
            return !IsCountryCodeInvalid && !IsLanguageInvalid && !ArePreferredPlatformsInvalid && !IsEmailInvalid &&
                   !IsDateOfBirthInvalid;
        }
    };
    struct SubscribeResult {
        SubscribeResult(bool success, EmailRegistrationErrorCode errorCode, bool isVerified)
            : Success(success), IsVerified(success && isVerified), SubscribeErrorCode(errorCode)
        {}
        bool Success, IsVerified; // the player has confirmed his address
        EmailRegistrationErrorCode SubscribeErrorCode;
    };
    using EmailRegistrationCallback = std::function<void(const ValidationResult&, const SubscribeResult&)>;
    using EmailRegistrationStatusCallback = std::function<void(const SubscribeResult&)>;

    virtual ~IEmailRegistrationController() = default;
    virtual const std::string& DatePattern() const = 0; // "DD/MM/YYYY", to be shown

    // Both call back once: within the call when there is nothing to ask, else when the service has answered or 10
    // seconds have passed. Nobody has to listen, and nobody hears what was asked before ForgetPlayer.
    virtual void Subscribe(bool onlyValidate, EmailRegistrationCallback callback) = 0;
    virtual void CheckSubscriptionStatus(EmailRegistrationStatusCallback callback) = 0;
    virtual bool IsWaiting() const = 0; // for the service
    virtual void ForgetPlayer() = 0;    // another one plays from now on
};

class EmailRegistrationModule final : public IEmailRegistrationController {
public:
    explicit EmailRegistrationModule(IEmailRegistrationPlugin& plugin); // outlives this

    const std::string& DatePattern() const override { return m_datePattern; }
    void Subscribe(bool onlyValidate, EmailRegistrationCallback callback) override;
    void CheckSubscriptionStatus(EmailRegistrationStatusCallback callback) override;
    bool IsWaiting() const override { return *m_requestsUnderWay > 0; }
    void ForgetPlayer() override { m_requestsUnderWay = std::make_shared<int>(0); }

private:
    // --- what the player filled in
    bool CanSubscribe(const EmailRegistrationCallback& callback, ValidationResult& result, DateTime& dateOfBirth);
    bool IsCountryCodeValid() const;
    bool IsLanguageValid() const;
    bool ArePreferredPlatformsValid() const { return !m_emailRegistrationPlugin.PreferredPlatforms.empty(); }
    bool IsEmailValid(EmailRegistrationErrorCode& errorCode);
    bool IsDateOfBirthValid(DateTime& date, EmailRegistrationErrorCode& errorCode) const;

    // --- the service
    using PostEventCallback = std::function<void(MparticleEmailStatus, EmailRegistrationErrorCode)>;
    void SendRequestToSubscribe(DateTime dateOfBirth, const ValidationResult& validation,
                                EmailRegistrationCallback callback);
    void PostEmailRequest(const EncodableMessage& message, const std::string& uri, PostEventCallback callback);
    std::vector<NetworkBuffer::Text> GetPlatforms() const;

    IEmailRegistrationPlugin& m_emailRegistrationPlugin;
    std::string m_datePattern;
    std::shared_ptr<int> m_requestsUnderWay = std::make_shared<int>(0); // of this player
};

} // namespace Ostrel
