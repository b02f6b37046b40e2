/*
 * Checks what the player filled in and asks the newsletter service to register the address or to
 * report its state. The form is read from the plug-in, which the module refers to but does not
 * own. Subscribe runs the checks first and sends nothing unless they pass. Both kinds of request
 * go through PostEmailRequest, where ReadReply turns the HTTP outcome into a status and an error
 * code, and GetSubscriptionResult makes these into what the callback hears. A counter shared with
 * the pending answers tracks the requests under way.
 */
#include "game/newsletter/email_registration_module.h"
#include "engine/app/time.h"
#include "engine/base/text.h"
#include "engine/base/url.h"
#include "game/core/output.h"
#include "game/newsletter/newsletter_rest.h"
#include "game/util/string_extensions.h"

namespace Ostrel {

using Module = EmailRegistrationModule;
using enum EmailRegistrationErrorCode;

EmailRegistrationModule::EmailRegistrationModule(IEmailRegistrationPlugin& plugin)
    : m_emailRegistrationPlugin(plugin), m_datePattern(ToUpper(plugin.SystemCulture().shortDatePattern))
{}

// --- what the player filled in ---------------------------------------------------------------------------------------

bool Module::IsCountryCodeValid() const
{
    auto& code = m_emailRegistrationPlugin.CountryCode;
    // Tests the form alone, two capitals from A to Z; whether such a country exists is not asked.
    return code.size() == 2 && std::ranges::all_of(code, [](char c) { return c >= 'A' && c <= 'Z'; });
}
bool Module::IsLanguageValid() const
{
    auto* language = m_emailRegistrationPlugin.Language;
    // The invariant culture counts as no choice.
    return language && *language != Culture::Invariant();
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

static EmailRegistrationErrorCode GetCRC32TypeName(std::string_view type)
{
    return EmailRegistrationErrorCode(QXCRC32::GenerateInt(type));
}

// Parts of the domain that were in ASCII already stay as the player wrote them.
static std::string KeepLetterCase(std::string_view ascii, std::string_view domain)
{
    // For "Bücher.Example" the ASCII form is "xn--bcher-kva.example"; the second part differs in
    // case alone, so the result is "xn--bcher-kva.Example". If the numbers of parts differ they
    // cannot be matched, and the ASCII form stays as it is.
    auto parts = Split(ascii, "."), typed = Split(domain, ".");
    for (size_t i = 0; i < parts.size() && parts.size() == typed.size(); ++i)
        if (EqualIgnoringCase(parts[i], typed[i])) parts[i] = typed[i];
    return Join(parts, ".");
}

// Does more than test: a domain with other letters is replaced in the plug-in by its ASCII form,
// and that is what gets sent.
bool Module::IsEmailValid(EmailRegistrationErrorCode& errorCode)
{
    auto& email = m_emailRegistrationPlugin.Email;
    errorCode = None;
    // Blank is invalid without an error code, so the menu marks the field but shows no text.
    if (IsBlank(email)) return false;
    // Without an @, npos + 1 wraps around to 0, and the domain step is skipped, as it is for "a@".
    // LooksLikeEmail then refuses both.
    if (size_t at = email.find('@') + 1; at != 0 && at < email.size()) {
        std::string reason, domain = email.substr(at);
        auto ascii = DomainToAscii(domain, &reason);
        if (!ascii) {
            QXOutput::LogError("EmailRegistrationModule - Email validation, domain normalisation.\nEmail:" + email +
                               "\nException:" + reason);
            errorCode = GetCRC32TypeName("DomainError");
            return false;
        }
        email.replace(at, email.npos, KeepLetterCase(*ascii, domain));
    }
    if (LooksLikeEmail(email)) return true;
    errorCode = InvalidEmailErrorCode;
    return false;
}

// Three numbers in the order of the device's own dates, whatever stands between them: "3.1.1990", "1990年1月3日".
static std::optional<DateTime> ReadBirthday(std::string_view text, std::string_view pattern)
{
    std::string digits;
    for (char32_t c : Characters(text)) {
        // Full-width digits, as East Asian keyboards type them, count like ordinary ones.
        c = Krell::StringExtensions::ToHalfWidth(c);
        digits += c >= '0' && c <= '9' ? char(c) : ' ';
    }
    auto numbers = Split(digits, " ", Empty::Drop);
    if (numbers.size() != 3) return {};
    std::string order = "dMy";
    // Sorts the three letters by their place in the pattern: "M/d/yyyy" gives "Mdy", so in
    // "1/3/1990" the first number is the month and the second the day.
    std::ranges::sort(order, {}, [=](char field) { return pattern.find(field); });
    // A number that cannot be parsed becomes 0.
    auto number = [&](char field) { return Parse<int>(numbers[order.find(field)]).value_or(0); };
    int year = number('y'), month = number('M'), day = number('d');
    if (year < 1000 || !DateTime::IsValidDate(year, month, day)) return {}; // "90" is no year
    return DateTime(year, month, day);
}

static int AgeToday(DateTime birth)
{
    auto today = Time::DeviceUtc();
    // Compares month first, then day. Someone born on 29 February 2000 is still 12 on 28 February
    // 2013 and turns 13 on 1 March.
    bool hadBirthday = std::pair(today.Month(), today.Day()) >= std::pair(birth.Month(), birth.Day());
    return today.Year() - birth.Year() - (hadBirthday ? 0 : 1);
}
bool Module::IsDateOfBirthValid(DateTime& date, EmailRegistrationErrorCode& errorCode) const
{
    auto& plugin = m_emailRegistrationPlugin;
    errorCode = None;
    if (IsBlank(plugin.DateOfBirth)) return false;
    // The culture's own pattern, not the capitals in m_datePattern: ReadBirthday looks for a small
    // d and y.
    auto typed = ReadBirthday(plugin.DateOfBirth, plugin.SystemCulture().shortDatePattern);
    date = typed.value_or(DateTime());
    // A date in the future is tested first, or it would be reported as too young.
    if (!typed || date > Time::DeviceUtc())
        errorCode = InvalidDateOfBirthErrorCode;
    else if (AgeToday(date) < plugin.CountryOverAge())
        errorCode = UnderageDatOfBirthErrorCode;
    return errorCode == None;
}

// False once the callback has heard why.
bool Module::CanSubscribe(const EmailRegistrationCallback& callback, ValidationResult& result, DateTime& dateOfBirth)
{
    // All of it, so that the player sees every mistake at once.
    result.IsCountryCodeInvalid = !IsCountryCodeValid();
    result.IsLanguageInvalid = !IsLanguageValid();
    result.ArePreferredPlatformsInvalid = !ArePreferredPlatformsValid();
    result.IsEmailInvalid = !IsEmailValid(result.EmailErrorCode);
    result.IsDateOfBirthInvalid = !IsDateOfBirthValid(dateOfBirth, result.DateOfBirthErrorCode);

    auto& plugin = m_emailRegistrationPlugin;
    // A faultless form is still refused if the player was rewarded or is verified already.
    if (result.Success() && !plugin.IsRewarded() && !plugin.IsVerified()) return true;
    // With mistakes in the form the reason stays None, so a callback has to look at the validation
    // before it takes None for success.
    auto reason = !result.Success() ? None : plugin.IsRewarded() ? AlreadyRewardedErrorCode : AlreadyVerifiedErrorCode;
    if (callback) callback(result, {false, reason, false});
    return false;
}

// --- the service -----------------------------------------------------------------------------------------------------

void Module::Subscribe(bool onlyValidate, EmailRegistrationCallback callback)
{
    ValidationResult validation;
    DateTime dateOfBirth;
    // CanSubscribe has called back already; a second call would report the same attempt twice.
    if (!CanSubscribe(callback, validation, dateOfBirth)) return;
    if (!onlyValidate) return SendRequestToSubscribe(dateOfBirth, validation, std::move(callback));
    if (callback) callback(validation, {false, None, false});
}

std::vector<NetworkBuffer::Text> Module::GetPlatforms() const
{
    std::vector<NetworkBuffer::Text> names;
    for (auto platform : m_emailRegistrationPlugin.PreferredPlatforms)
        if (platform != EmailRegistrationPreferredPlatform::None)
            names.emplace_back(Krell::StringExtensions::ToSnake(OstrelEnumExtensions::GetString(platform)));
    return names;
}

// The first value says whether the service knows the address, registered or verified, and is false
// whenever there is an error.
static Module::SubscribeResult GetSubscriptionResult(MparticleEmailStatus status, EmailRegistrationErrorCode errorCode)
{
    bool isVerified = status == MparticleEmailStatus::Verified;
    bool isKnown = isVerified || status == MparticleEmailStatus::Registered;
    return {errorCode == None && isKnown, errorCode, isVerified};
}

void Module::SendRequestToSubscribe(DateTime dateOfBirth, const ValidationResult& validation,
                                    EmailRegistrationCallback callback)
{
    auto& plugin = m_emailRegistrationPlugin;
    MParticleAPI::EmailRegistrationRequest request;
    request.EmailAddress = plugin.Email;
    // A fixed format for the service, whatever order the player's device uses.
    request.DateOfBirth = dateOfBirth.ToText("yyyy-MM-dd");
    request.CountryCode = plugin.CountryCode;
    // Not null here, since IsLanguageValid has passed.
    request.Language = plugin.Language->name;
    request.AcquisitionSource = plugin.AcquisitionSourceValue();
    request.PreferredPlatforms = GetPlatforms();
    // The answer comes after Subscribe has returned, so the lambda holds a copy of the validation,
    // not a reference to a local.
    PostEmailRequest(request, MParticleAPI::MParticleUtils::MParticleEmailRegistrationURL(),
                     [=, callback = std::move(callback)](auto status, auto errorCode) {
                         if (callback) callback(validation, GetSubscriptionResult(status, errorCode));
                     });
}
void Module::CheckSubscriptionStatus(EmailRegistrationStatusCallback callback)
{
    MParticleAPI::EmailRegistrationStatusRequest request;
    request.EmailAddress = m_emailRegistrationPlugin.Email;
    PostEmailRequest(request, MParticleAPI::MParticleUtils::MParticleCheckEmailRegistrationStatusURL(),
                     [callback = std::move(callback)](auto status, auto errorCode) {
                         if (callback) callback(GetSubscriptionResult(status, errorCode));
                     });
}

static std::pair<MparticleEmailStatus, EmailRegistrationErrorCode> ReadReply(HTTPRequestBehaviour::Status status,
                                                                             std::optional<Bytes> data)
{
    using enum MparticleEmailStatus;
    // Tested from the outside in: the transport, then the message, then the service's own error,
    // then the status. The first failure decides the code.
    if (status != HTTPRequestBehaviour::Status::Success) return {NotKnown, ServerError};
    auto reply =
        QXNewsLetterRESTHandler::BinaryResponseHandler<MParticleAPI::EmailRegistrationStatus>(status, std::move(data));
    if (!reply) return {NotKnown, MalformedMessage};
    // CachedResult is no failure; the status that comes with it is used.
    if (reply->ErrorCode != None && reply->ErrorCode != CachedResult) return {NotKnown, reply->ErrorCode};
    if (reply->Status != Verified && reply->Status != Registered) return {NotKnown, UserNotKnown};
    return {reply->Status, None};
}

void Module::PostEmailRequest(const EncodableMessage& message, const std::string& uri, PostEventCallback callback)
{
    // Remembers the address that was sent, because the player may edit the one in the plug-in
    // before the answer arrives.
    auto answered = [this, underWay = m_requestsUnderWay, email = m_emailRegistrationPlugin.Email,
                     callback = std::move(callback)](HTTPRequestBehaviour::Status status, std::optional<Bytes> data) {
        // Counted down before the test and the callback, so the count is right even when the
        // answer is dropped. The lambda's own pointer keeps the counter alive.
        --*underWay;
        if (underWay != m_requestsUnderWay) return; // somebody else asked
        auto [emailStatus, errorCode] = ReadReply(status, std::move(data));
        if (errorCode == None) m_emailRegistrationPlugin.Email = email; // it is this one that the service knows
        callback(emailStatus, errorCode);
    };
    auto body = message.encode();
    // Counted before post, so that the answer has something to take back whenever it comes.
    ++*m_requestsUnderWay;
    // The lambda is passed as a copy, since it is needed again if post refuses. It then runs at
    // once, takes the count back and reports ServerError, so the caller gets an answer in this
    // case too.
    if (!QXNewsLetterRESTClient::post(uri, std::move(body), answered, 10))
        answered(HTTPRequestBehaviour::Status::ConnectionFailure, {});
}

} // namespace Ostrel
