#include "game/newsletter/email_registration_module.h"
#include "engine/app/time.h"
#include "engine/base/text.h"
#include "engine/base/url.h"
#include "game/core/output.h"
#include "game/settings.h"
#include "game/util/string_extensions.h"

namespace Ostrel {

using Module = EmailRegistrationModule;
using HTTPStatus = HTTPRequestBehaviour::Status;
using enum EmailRegistrationErrorCode;

EmailRegistrationModule::EmailRegistrationModule(IEmailRegistrationPlugin& plugin)
    : m_emailRegistrationPlugin(plugin), m_datePattern(ToUpper(plugin.SystemCulture().shortDatePattern))
{}

// --- what the player filled in ---------------------------------------------------------------------------------------

static bool IsCountryCode(std::string_view code)
{
    return code.size() == 2 && std::ranges::all_of(code, [](char c) { return c >= 'A' && c <= 'Z'; });
}

// One @, no blanks, and a dot behind it with something on both sides.
static bool LooksLikeEmail(std::string_view address)
{
    size_t at = address.find('@');
    if (at == 0 || at == address.npos || address.find('@', at + 1) != address.npos) return false;
    for (char32_t c : Characters(address))
        if (IsBlank(c)) return false;
    auto domain = address.substr(at + 1);
    size_t dot = domain.find('.', 1);
    return dot != domain.npos && dot + 1 < domain.size();
}

EmailRegistrationErrorCode Module::CheckEmail(bool& isInvalid)
{
    auto& email = m_emailRegistrationPlugin.Email;
    isInvalid = true;
    if (IsBlank(email)) return None;
    if (size_t domain = email.find('@') + 1; domain != 0 && domain < email.size()) {
        std::string reason;
        auto ascii = DomainToAscii(std::string_view(email).substr(domain), &reason);
        if (!ascii) {
            QXOutput::LogError("EmailRegistrationModule - Email validation, domain normalisation.\nEmail:" + email +
                               "\nException:" + reason);
            return EmailRegistrationErrorCode(QXCRC32::GenerateInt("DomainError"));
        }
        email.replace(domain, email.npos, *ascii);
    }
    isInvalid = !LooksLikeEmail(email);
    return isInvalid ? InvalidEmailErrorCode : None;
}

static int AgeToday(DateTime birth)
{
    auto today = Time::DeviceUtc();
    bool hadBirthday = std::pair(today.Month(), today.Day()) >= std::pair(birth.Month(), birth.Day());
    return today.Year() - birth.Year() - (hadBirthday ? 0 : 1);
}
EmailRegistrationErrorCode Module::CheckDateOfBirth(bool& isInvalid, DateTime& date) const
{
    auto& plugin = m_emailRegistrationPlugin;
    isInvalid = true;
    if (IsBlank(plugin.DateOfBirth)) return None;
    auto& culture = plugin.SystemCulture();
    auto typed =
        DateTime::ParseExact(plugin.DateOfBirth, culture.shortDatePattern, DateTime::Blanks::Allowed, &culture);
    if (!typed || *typed > Time::DeviceUtc()) return InvalidDateOfBirthErrorCode;
    date = *typed;
    isInvalid = AgeToday(date) < plugin.CountryOverAge();
    return isInvalid ? UnderageDatOfBirthErrorCode : None;
}

// All of it, so that the player sees every mistake at once.
Module::ValidationResult Module::Validate(DateTime& dateOfBirth)
{
    auto& plugin = m_emailRegistrationPlugin;
    ValidationResult result;
    result.IsCountryCodeInvalid = !IsCountryCode(plugin.CountryCode);
    result.IsLanguageInvalid = !plugin.Language || *plugin.Language == Culture::Invariant();
    result.ArePreferredPlatformsInvalid = plugin.PreferredPlatforms.empty();
    result.EmailErrorCode = CheckEmail(result.IsEmailInvalid);
    result.DateOfBirthErrorCode = CheckDateOfBirth(result.IsDateOfBirthInvalid, dateOfBirth);
    return result;
}

// --- the service -----------------------------------------------------------------------------------------------------

static std::vector<NetworkBuffer::Text> GetPlatforms(const PreferredPlatforms& platforms)
{
    std::vector<NetworkBuffer::Text> names;
    for (auto platform : platforms)
        if (platform != EmailRegistrationPreferredPlatform::None)
            names.emplace_back(Krell::StringExtensions::ToSnake(NameOf(platform)));
    return names;
}

void Module::Subscribe(bool onlyValidate, EmailRegistrationCallback callback)
{
    auto& plugin = m_emailRegistrationPlugin;
    DateTime dateOfBirth;
    auto validation = Validate(dateOfBirth);
    auto refuse = [&](EmailRegistrationErrorCode code) { callback(validation, {.SubscribeErrorCode = code}); };
    if (!validation.Success()) return refuse(None);
    if (plugin.IsRewarded()) return refuse(AlreadyRewardedErrorCode);
    if (plugin.IsVerified()) return refuse(AlreadyVerifiedErrorCode);
    if (onlyValidate) return refuse(None);

    MParticleAPI::EmailRegistrationRequest request;
    request.EmailAddress = plugin.Email;
    request.DateOfBirth = dateOfBirth.ToText("yyyy-MM-dd");
    request.CountryCode = plugin.CountryCode;
    request.Language = plugin.Language->name;
    request.AcquisitionSource = plugin.AcquisitionSourceValue();
    request.PreferredPlatforms = GetPlatforms(plugin.PreferredPlatforms);
    PostEmailRequest(request, "/mparticle/emailRegistration",
                     [=, callback = std::move(callback)](auto& result) { callback(validation, result); });
}

void Module::CheckSubscriptionStatus(EmailRegistrationStatusCallback callback)
{
    MParticleAPI::EmailRegistrationStatusRequest request;
    request.EmailAddress = m_emailRegistrationPlugin.Email;
    PostEmailRequest(request, "/mparticle/checkEmailRegistrationStatus", std::move(callback));
}

static Module::SubscribeResult ReadAnswer(HTTPStatus status, std::optional<Bytes> data)
{
    if (status != HTTPStatus::Success) return {.SubscribeErrorCode = ServerError};
    MParticleAPI::EmailRegistrationStatus answer;
    try {
        answer.decodeInto(NetworkBuffer(*data));
    } catch (const std::exception& failure) {
        QXOutput::LogError(
            "HTTP server gave 'Success' code but response data could not be parsed. Decoding exception: " +
            std::string(failure.what()));
        return {.SubscribeErrorCode = MalformedMessage};
    }
    if (answer.ErrorCode != None && answer.ErrorCode != CachedResult) return {.SubscribeErrorCode = answer.ErrorCode};
    bool isVerified = answer.Status == MparticleEmailStatus::Verified;
    if (!isVerified && answer.Status != MparticleEmailStatus::Registered) return {.SubscribeErrorCode = UserNotKnown};
    return {.Success = true, .IsVerified = isVerified};
}

void Module::PostEmailRequest(const EncodableMessage& message, const char* path,
                              EmailRegistrationStatusCallback callback)
{
    auto answered = [this, email = m_emailRegistrationPlugin.Email,
                     callback = std::move(callback)](HTTPStatus status, std::optional<Bytes> data) {
        auto result = ReadAnswer(status, std::move(data));
        if (result.Success) m_emailRegistrationPlugin.Email = email; // the player may have typed on meanwhile
        callback(result);
    };
    HTTPRequestBehaviour::post(Krell::Settings::Text("newsletterHost") + path, message.encode(), 10,
                               HTTPRequestBehaviour::BinaryResponseCallback(std::move(answered)));
}

} // namespace Ostrel
