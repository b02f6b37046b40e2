#include "game/newsletter/newsletter_messages.h"
#include "game/settings.h"
#include <stdexcept>

namespace MParticleAPI {

using Text = NetworkBuffer::Text;

static std::string AddressOf(const char* path) { return Krell::Settings::Text("newsletterHost") + path; }
std::string MParticleUtils::MParticleEmailRegistrationURL() { return AddressOf("/mparticle/emailRegistration"); }
std::string MParticleUtils::MParticleCheckEmailRegistrationStatusURL()
{
    return AddressOf("/mparticle/checkEmailRegistrationStatus");
}

// The texts are the fields 0 and on; the list is the one behind them.
static Bytes Encode(std::initializer_list<const Text*> texts, const std::vector<Text>* list = nullptr)
{
    size_t length = texts.size();
    for (auto* text : texts) {
        if (!*text) throw std::logic_error("A field of the newsletter's request is missing");
        length += NetworkBuffer::stringLength(*text);
    }
    if (list) length += 1 + NetworkBuffer::varInt32Length(int32_t(list->size()));
    for (auto& text : list ? *list : std::vector<Text>()) length += NetworkBuffer::stringLength(text);

    Bytes bytes(length);
    NetworkBuffer buffer(bytes);
    int32_t tag = 0;
    for (auto* text : texts) {
        buffer.writeVarInt32(tag++);
        buffer.writeString(*text);
    }
    if (list) {
        buffer.writeVarInt32(tag);
        buffer.writeStringArray(*list);
    }
    return bytes;
}

Bytes EmailRegistrationRequest::encode() const
{
    return Encode({&EmailAddress, &DateOfBirth, &CountryCode, &Language, &AcquisitionSource}, &PreferredPlatforms);
}
Bytes EmailRegistrationStatusRequest::encode() const { return Encode({&EmailAddress}); }

void EmailRegistrationStatus::decodeInto(NetworkBuffer buffer)
{
    for (int32_t tag = 0; buffer.Remaining() > 0;) {
        int32_t last = std::exchange(tag, buffer.readVarInt32());
        if (tag < last) throw std::invalid_argument("The fields of the message are out of order");
        if (tag > 1) return; // of a later version
        int32_t value = buffer.readInt32();
        if (tag == 0)
            ErrorCode = EmailRegistrationErrorCode(value);
        else
            Status = MparticleEmailStatus(value);
    }
}

} // namespace MParticleAPI
