// The road to the newsletter's service: bytes go out, a message comes back, or the log tells why there is none.
#pragma once
#include "engine/app/session.h"
#include "game/core/http_request.h"
#include "game/newsletter/network_buffer.h"

namespace Ostrel {

class QXNewsLetterRESTClient {
public:
    static bool post(const std::string& uri, Bytes body, HTTPRequestBehaviour::BinaryResponseCallback callback,
                     float timeout)
    {
        return HTTPRequestBehaviour::post(uri, std::move(body), timeout, std::move(callback));
    }
};

class QXNewsLetterRESTHandler {
public:
    using Status = HTTPRequestBehaviour::Status;
    enum class ResponseErrorTypes : int32_t { None = 0, ResponseDecodingError = 1, Unknown = 2 };
    using ErrorCallback = std::function<void(Status, ResponseErrorTypes)>;

    // Hears of each reply that gives no message.
    static inline Session<ErrorCallback> OnError{[] { return ErrorCallback([](Status, ResponseErrorTypes) {}); }};

    template<std::derived_from<DecodableMessage> T>
    static std::optional<T> BinaryResponseHandler(Status status, std::optional<Bytes> data)
    {
        T message;
        return Read(status, std::move(data), message) ? std::optional(message) : std::nullopt;
    }

private:
    static bool Read(Status status, std::optional<Bytes> data, DecodableMessage& message);
};

} // namespace Ostrel
