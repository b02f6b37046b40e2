/*
 * Logs in with two requests, one after the other in a single routine. The first brings a number,
 * Answer turns it into the Hshake of the second, and the response to that one sets the token and
 * the player before the callback runs. Both share one VazReply.
 */
#include "game/vaz/request/login.h"
#include "engine/app/random.h"
#include "engine/base/url.h"
#include "game/settings.h"
#include "game/vaz/request/road.h"

namespace Krell {

using namespace VJVazTypes;

// Never below 2: with 1 the loop in calculateCheck wouldn't end, with 0 it would divide by zero.
static int64_t Base() { return std::max<int64_t>(2, Settings::Number("handshakeBase")); }

int64_t VJVazLogin::calculateCheck(int64_t input)
{
    // Dividing before the first addition leaves out the last digit: in base 10, 1234 gives 3 + 2 +
    // 1 = 6.
    int64_t sum = 0;
    while (input /= Base()) sum += input % Base();
    return sum % Base();
}

int64_t VJVazLogin::Answer(int64_t challenge, int64_t chance)
{
    // The division comes before the ^. With challenge 1000, divisor 10, chance 5 and base 10: 100
    // ^ 5 = 97, its last digit gives way to the check 9, and the answer is 99.
    int64_t sum = challenge / std::max<int64_t>(1, Settings::Number("handshakeDivisor")) ^ chance;
    return sum / Base() * Base() + calculateCheck(sum);
}

static VazCall FirstCall(const LoginRequest& request)
{
    auto query = "?version=" + ToText(request.Version) + "&deviceId=" + EscapeUrlPart(request.DeviceId.value_or(""));
    return {"First", &VazCall::Read<FirstResponse>, VazCall::IsAnonymous | VazCall::IsPlain, query};
}
static VazCall LoginCall(const LoginRequest& request)
{
    return {.endpoint = "Login",
            .fromObject = &VazCall::Read<LoginResponse>,
            .rules = VazCall::IsAnonymous,
            .hasBody = true,
            .body = ToObject(request),
            .timeout = 5};
}

Routine VJVazLogin::send(LoginRequest request, LoginCallback callback)
{
    auto reply = std::make_shared<VazReply>();
    auto first = VazCall::Travel(FirstCall(request), reply);
    co_await std::move(first);
    auto* challenge = reply->As<FirstResponse>();
    if (!challenge) {
        callback(reply->status, nullptr);
        co_return;
    }
    int bound = Saturate<int>(std::max<int64_t>(2, Settings::Number("handshakeBound")));
    // `challenge` points into `reply`, which the next Travel clears, so it has to be used before
    // that.
    request.Hshake = Answer(challenge->Hshake, Random::Int(1, bound));
    auto second = VazCall::Travel(LoginCall(request), reply);
    co_await std::move(second);
    auto* response = reply->As<LoginResponse>();
    if (response) {
        VJVaz::SetAuthenticationToken(response->AuthenticationToken);
        VJVaz::LocalPlayerId = response->PlayerId;
    }
    callback(reply->status, response);
}

} // namespace Krell
