// EmailRegistrationModule: signs players up to the studio's newsletter, and asks whether they have confirmed their
// address. What it has to know of player and game stands in IEmailRegistrationPlugin; the game keeps what comes out.
#pragma once
#include "engine/base/culture.h"
#include "engine/base/date_time.h"
#include "game/core/http_request.h"
#include "game/newsletter/newsletter_messages.h"

namespace Ostrel {
using MParticleAPI::EmailRegistrationErrorCode;
using MParticleAPI::MparticleEmailStatus;

#define PLATFORM_(name) name = QXCRC32::GenerateInt(#name),
#define PLATFORMS AppStore, Epic, GooglePlay, Nintendo, Playstation, Steam, Xbox
enum class EmailRegistrationPreferredPlatform : int32_t { None = 0, FOR_EACH(PLATFORM_, PLATFORMS) };
ENUM(EmailRegistrationPreferredPlatform, None, PLATFORMS)
#undef PLATFORM_
#undef PLATFORMS
using PreferredPlatforms = std::vector<EmailRegistrationPreferredPlatform>;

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

class EmailRegistrationModule {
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
        bool Success = false;
        EmailRegistrationErrorCode SubscribeErrorCode = EmailRegistrationErrorCode::None;
        bool IsVerified = false; // the player has confirmed his address
    };
    using EmailRegistrationCallback = std::function<void(const ValidationResult&, const SubscribeResult&)>;
    using EmailRegistrationStatusCallback = std::function<void(const SubscribeResult&)>;

    explicit EmailRegistrationModule(IEmailRegistrationPlugin& plugin); // outlives this

    const std::string& DatePattern() const { return m_datePattern; } // "DD/MM/YYYY", to be shown

    // Both call back once: within the call when there is nothing to ask, else when the service has answered or 10
    // seconds have passed.
    void Subscribe(bool onlyValidate, EmailRegistrationCallback callback);
    void CheckSubscriptionStatus(EmailRegistrationStatusCallback callback);

private:
    ValidationResult Validate(DateTime& dateOfBirth);
    EmailRegistrationErrorCode CheckEmail(bool& isInvalid);
    EmailRegistrationErrorCode CheckDateOfBirth(bool& isInvalid, DateTime& date) const;
    void PostEmailRequest(const EncodableMessage& message, const char* path, EmailRegistrationStatusCallback callback);

    IEmailRegistrationPlugin& m_emailRegistrationPlugin;
    std::string m_datePattern;
};

} // namespace Ostrel
