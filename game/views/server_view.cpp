#include "game/views/server_view.h"
#include "engine/device/device.h"
#include "game/foundation/platform.h"

namespace Krell {

static Session<Ref<ServerView>> s_current;

ServerView* ServerView::Current() { return s_current->Get(); }
void ServerView::SetCurrent(Ref<ServerView> server) { s_current = server; }

static bool HasInternet() { return Device().reachability != Reachability::None; }

ServerView::ConnectionState ServerView::GetConnectionState()
{
    if (Platform::IsVuzuzeVadirivi()) return ConnectionState::Disabled;
    if (!HasInternet()) return ConnectionState::NoInternet;
    auto server = Current();
    return server ? server->Connection() : ConnectionState::Connected;
}
bool ServerView::IsServerContactable()
{
    auto server = Current();
    return HasInternet() && !(server && server->IsInError());
}
bool ServerView::IsServerOnline()
{
    auto server = Current();
    return server && IsOnline() && !server->IsInError();
}
int64_t ServerView::SafeLocalPlayerID()
{
    auto server = Current();
    return server ? server->PlayerID() : -1;
}
void ServerView::ForceKeepAlive()
{
    if (auto server = Current()) server->WantKeepAlive();
}
void ServerView::RequestResendPushToken()
{
    if (auto server = Current()) server->WantPushToken();
}

} // namespace Krell
