/*
 * Holds the requests that the templates in requests.h can't make alone: two add a query to the
 * address, and one hands its callback the request along with the answer.
 */
#include "game/vaz/request/requests.h"
#include "engine/base/url.h"
#include "game/platform/device_utils.h"

namespace Krell {

Routine VJVazGetLiveStrings::send(Callback callback)
{
    auto query = "?locale=" + EscapeUrlPart(QXPlugin::Utils::GetDeviceLocale());
    return Start({.query = query}, std::move(callback));
}

Routine VJVazRedeemPromoCode::send(const std::string& promoCode, Callback callback)
{
    auto query = "?guid=1&code=" + EscapeUrlPart(promoCode);
    return Start({.query = query}, std::move(callback));
}

Routine QBVazPostPlayerState::send(VJVazTypes::PostPlayerStateRequest request, PostPlayerStateCallback callback)
{
    // Shared with the callback, since the answer may come after this function has returned and its
    // parameter is gone.
    auto original = std::make_shared<VJVazTypes::PostPlayerStateRequest>(std::move(request));
    return VazPost::send(*original, [original, callback = std::move(callback)](int status, auto* response) {
        callback(status, response, *original);
    });
}

} // namespace Krell
