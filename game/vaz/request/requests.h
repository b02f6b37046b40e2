// What the game asks its server, one class for each endpoint:
//
//     m_checksName = true;
//     StartRoutine(VJVazCheckName::send({name}, [self = Ref(this)](int status, const CheckNameResponse* response) {
//         if (self) self->OnName(response); // none: status tells why
//     }));
//
// The callback comes once, and perhaps at once, within StartRoutine; so set your flags before. `status` is 0 and there
// is a response, or it is one of those in status.h and there is none. A routine whose host goes never calls back,
// though the server may have heard it.
#pragma once
#include "game/vaz/messages/friend_messages.h"
#include "game/vaz/messages/inbox_messages.h"
#include "game/vaz/messages/live_strings_messages.h"
#include "game/vaz/request/road.h"

namespace Krell {

// The name of an endpoint as it stands in the address.
template<size_t N> struct VazEndpoint {
    consteval VazEndpoint(const char (&name)[N]) { std::copy_n(name, N, text); }
    char text[N];
};

template<VazEndpoint kEndpoint, class Response, unsigned kRules = 0> struct VazGet {
    using Callback = std::function<void(int status, const Response* response)>;
    static Routine send(Callback callback) { return Start({}, std::move(callback)); }

protected:
    // `call`: what there is besides the endpoint.
    static Routine Start(VazCall call, Callback callback)
    {
        call.endpoint = kEndpoint.text;
        call.fromObject = &VazCall::Read<Response>;
        call.rules = kRules;
        auto answered = [callback = std::move(callback), login = VJVaz::LoginNumber()](VazReply& reply) {
            auto* response = reply.As<Response>();
            if constexpr (kRules & VazCall::Renews)
                if (response) VJVaz::RenewAuthenticationToken(*response->AuthenticationToken, login);
            callback(reply.status, response);
        };
        return VazCall::Send(std::move(call), std::move(answered));
    }
};

template<VazEndpoint kEndpoint, class Request, class Response, unsigned kRules = 0>
struct VazPost : VazGet<kEndpoint, Response, kRules> {
    using typename VazGet<kEndpoint, Response, kRules>::Callback;
    static Routine send(const Request& request, Callback callback)
    {
        return VazPost::Start({.hasBody = true, .body = ToObject(request)}, std::move(callback));
    }
};

// --- the list --------------------------------------------------------------------------------------------------------
// The login stands in login.h. Nobody sends the last three posts.
#define GET(Class, endpoint, Response, ...)                                                                            \
    using Class = VazGet<endpoint, VJVazTypes::Response __VA_OPT__(, VazCall::__VA_ARGS__)>
#define POST(Class, endpoint, Request, Response, ...)                                                                  \
    using Class = VazPost<endpoint, VJVazTypes::Request, VJVazTypes::Response __VA_OPT__(, VazCall::__VA_ARGS__)>

GET(VJVazGetEvents, "GetEvents", EventsFetchResponse);
GET(VJVazGetFriendLeaderboard, "GetFriendLeaderboard", GetFriendLeaderboardResponse);
GET(VJVazGetMessages, "GetMessages", GetMessagesResponse);
POST(VJVazKeepAlive, "KeepAlive", KeepAliveRequest, KeepAliveResponse, Renews);
POST(VJVazCheckName, "CheckName", CheckNameRequest, CheckNameResponse);
POST(VJVazEventData, "EventData", EventDataRequest, EventDataResponse);
POST(VJVazEventEnter, "EventEnter", EventEnterRequest, EventEnterResponse);
POST(VJVazPostCustomFriend, "PostCustomFriend", CustomFriendRequest, CustomFriendResponse);
POST(VJVazUpdateFriends, "UpdateFriends", UpdateFriendsRequest, UpdateFriendsResponse);
POST(VJVazPostMessage, "PostMessage", PostMessageRequest, PostMessageResponse, Renews);
POST(VJVazPostNotification, "PostNotification", PostNotificationRequest, PostNotificationResponse, Renews);
POST(VJVazPostPNSToken, "PostPNSToken", PostPnsTokenRequest, PostPnsTokenResponse, Renews);
POST(VJVazPostDOBCurrency, "PostDOBCurrency", PostDOBCurrencyRequest, PostDOBCurrencyResponse, Renews);
POST(VJVazPostException, "PostException", PostExceptionRequest, PostTrackResponse, Renews);
POST(VJVazPostInvite, "PostInvite", PostTrackInviteRequest, PostTrackResponse, Renews);
#undef GET
#undef POST

struct VJVazGetLiveStrings : VazGet<"GetLiveStrings", VJVazTypes::GetLiveStringsResponse> {
    static Routine send(Callback callback); // those in the device's language
};

struct VJVazRedeemPromoCode : VazGet<"RedeemPromoCode", VJVazTypes::RedeemPromocodeResponse, VazCall::Renews> {
    static Routine send(const std::string& promoCode, Callback callback); // nobody does
};

struct QBVazGetPlayerState : VazGet<"GetPlayerState", VJVazTypes::GetPlayerStateResponse, VazCall::NeedsNoToken> {
    using GetPlayerStateCallback = Callback;
};

// There is a response with every status of the server: in a conflict it holds the server's copy of the profile. The
// callback gets back what was sent, too.
struct QBVazPostPlayerState : VazPost<"PostPlayerState", VJVazTypes::PostPlayerStateRequest,
                                      VJVazTypes::PostPlayerStateResponse, VazCall::NeedsNoToken | VazCall::AnyStatus> {
    using PostPlayerStateCallback = std::function<void(int status, const VJVazTypes::PostPlayerStateResponse* response,
                                                       const VJVazTypes::PostPlayerStateRequest& originalRequest)>;
    static Routine send(VJVazTypes::PostPlayerStateRequest request, PostPlayerStateCallback callback);
};

} // namespace Krell
