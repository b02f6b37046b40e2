// ServerView: what everybody may ask of the session with the game's server. ServerDispatch provides it and hands the
// same questions on to those above: `ServerView::IsServerOnline()` here, `ServerDispatch::IsServerOnline()` there.
#pragma once
#include "engine/app/session.h"
#include "game/namespaces.h"

namespace Krell {

class ServerView {
public:
    enum class ConnectionState { Connected, NoInternet, Connecting, ServerBusy, WrongVersion, Disabled };

    static ConnectionState GetConnectionState(); // Disabled: this edition has no server
    static bool IsServerContactable();           // there is internet, and the last request didn't fail
    static bool IsOnline() { return *s_isOnline; } // logged in
    static bool IsServerOnline();                // logged in, and the last request didn't fail
    static int64_t SafeLocalPlayerID(); // who is logged in, else who was last time; -1: nobody ever was
    static const char* GetPlatform() { return "android"; }

    static void ForceKeepAlive();         // a sign of life at the next idle moment: the server may have news
    static void RequestResendPushToken(); // the address for notifications, or the wish to have any, has changed

    static void SetCurrent(Ref<ServerView> server); // of a class derived from Object
    static inline engine::Session<bool> s_isOnline;

protected:
    ~ServerView() = default;

private:
    static ServerView* Current(); // none: all answers are those of a game without a session
    virtual ConnectionState Connection() const = 0; // when there is internet
    virtual bool IsInError() const = 0;             // waits after a failed request
    virtual int64_t PlayerID() const = 0;
    virtual void WantKeepAlive() = 0;
    virtual void WantPushToken() = 0;
};

} // namespace Krell
