// What the newsletter's service is told, and what it answers. The values of all codes are hashes of their names.
#pragma once
#include "game/newsletter/network_buffer.h"
#include "game/util/enum_text.h"

namespace MParticleAPI {
using namespace Ostrel;

#define ERRORS                                                                                                         \
    None, CachedResult, AlreadyRewardedErrorCode, AlreadySubscribedErrorCode, AlreadyVerifiedErrorCode,                \
        InternetNotReachableErrorCode, InvalidDateOfBirthErrorCode, InvalidEmailErrorCode, MalformedMessage,           \
        ServerError, UnderageDatOfBirthErrorCode, MparticleError, UserNotKnown
enum class EmailRegistrationErrorCode : int32_t { FOR_EACH(HASHED_MEMBER, ERRORS) };
ENUM(EmailRegistrationErrorCode, ERRORS)
enum class MparticleEmailStatus : int32_t { FOR_EACH(HASHED_MEMBER, NotKnown, Registered, Verified) };
ENUM(MparticleEmailStatus, NotKnown, Registered, Verified)
// How the service uses HTTP. To the game everything but 200 is a failure.
enum class MparticleHttpResponseCodes : int32_t {
    HASHED_MEMBER(UnknownError) Registered = 202,
    BadRequest = 400,
    Unauthorized = 401,
    Forbidden = 403,
    TooManyRequests = 429,
    ServiceUnavailable = 503
};
#undef ERRORS

namespace EnumExtentions {
// The member's name; "0x" and eight hexadecimal digits for a value that is no member.
inline std::string_view GetString(EmailRegistrationErrorCode code) { return EnumToString(code, 8); }
} // namespace EnumExtentions

namespace MParticleUtils {
std::string MParticleEmailRegistrationURL();
std::string MParticleCheckEmailRegistrationStatusURL();
} // namespace MParticleUtils

// Each text has to be there: encode throws std::logic_error otherwise.
struct EmailRegistrationRequest final : EncodableMessage {
    NetworkBuffer::Text EmailAddress, DateOfBirth, CountryCode, Language, AcquisitionSource; // the date as yyyy-MM-dd
    std::vector<NetworkBuffer::Text> PreferredPlatforms;
    Bytes encode() const override;
    void Reset() { *this = {}; }
};
struct EmailRegistrationStatusRequest final : EncodableMessage {
    NetworkBuffer::Text EmailAddress;
    Bytes encode() const override;
    void Reset() { *this = {}; }
};
// The answer to both. A code that isn't sent stays 0, which is an error without a name.
struct EmailRegistrationStatus final : DecodableMessage {
    EmailRegistrationErrorCode ErrorCode{};
    MparticleEmailStatus Status{};
    void decodeInto(NetworkBuffer buffer) override;
    void Reset() { *this = {}; }
};

} // namespace MParticleAPI
