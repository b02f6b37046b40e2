#include "game/newsletter/newsletter_rest.h"
#include "game/core/output.h"

namespace Ostrel {

static std::string DescribeSilence(HTTPRequestBehaviour::Status status)
{
    using enum HTTPRequestBehaviour::Status;
    auto& uri = HTTPRequestBehaviour::LastUri();
    if (!uri) return "No URI specified. Are you connected to the server?";
    std::string place = "[" + *uri + "] HTTP ";
    switch (status) {
    case Timeout: return place + "request timed out before server responded.";
    case Success: return place + "server gave 'Success' code but response data was empty.";
    case Forbidden: return place + "request was forbidden";
    case LoginTimeOut: return place + "refused. Access Token invalid";
    default: return place + "server returned bad status code: " + std::string(NameOf(status));
    }
}

bool QXNewsLetterRESTHandler::Read(Status status, std::optional<Bytes> data, DecodableMessage& message)
{
    auto fail = [status](ResponseErrorTypes error, const std::string& why) {
        QXOutput::LogError(why);
        (*OnError)(status, error);
        return false;
    };
    if (!data) return fail(ResponseErrorTypes::None, DescribeSilence(status));
    bool isSuccess = status == Status::Success;
    std::string name(NameOf(status));
    try {
        message.decodeInto(NetworkBuffer(*data));
    } catch (const std::exception& failure) {
        return fail(ResponseErrorTypes::ResponseDecodingError,
                    isSuccess ? "HTTP server gave 'Success' code but response data could not be parsed. Decoding "
                                "exception: " +
                                    std::string(failure.what())
                              : "HTTP server returned invalid response data and a bad status code: " + name);
    }
    return isSuccess || fail(ResponseErrorTypes::Unknown,
                             "HTTP server returned valid response data, but a bad status code with error code: (" +
                                 name + ") and no error detail.");
}

} // namespace Ostrel
