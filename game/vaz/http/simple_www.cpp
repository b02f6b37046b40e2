/*
 * Waits for requests on an object that outlives scene loads, created when it is first asked for.
 * Both forms of Send start the routine Follow, which sends the request, looks at isDone once a
 * frame and then calls the delegate.
 */
#include "game/vaz/http/simple_www.h"
#include "engine/app/session.h"
#include "engine/log/guard.h"
#include "engine/log/log.h"
#include "game/platform/plugin_controller.h"

namespace Krell {

DESCRIBE(QXVazSimpleWWW, Component) {}

Ref<QXVazSimpleWWW> QXVazSimpleWWW::Instance()
{
    static Session<Ref<QXVazSimpleWWW>> s_instance;
    if (!*s_instance) {
        auto& object = SceneObject::Create("QXVazSimpleWWW");
        Scenes::KeepAcrossLoads(object);
        s_instance = Ref<QXVazSimpleWWW>(&object.Add<QXVazSimpleWWW>());
    }
    return *s_instance;
}

void QXVazSimpleWWW::OnCreate()
{
    m_quit = QXPluginController::OnGameApplicationQuit().Add([this] { ApplicationQuit(); });
}

void QXVazSimpleWWW::ApplicationQuit()
{
    m_quit.Cut();
    // The list is emptied before its functions run, so one that calls OnQuit again doesn't change
    // the list being walked.
    for (auto& fn : std::exchange(onQuit, {})) Guard("what waits for the end of the game", fn);
}

// Both parameters are taken by value: the routine goes on after Send has returned, when references
// to its arguments would dangle.
static Routine Follow(QXVazHTTPRequest::Shared request, std::function<void(QXVazHTTPRequest&)> requestDelegate)
{
    request->Send();
    while (!request->isDone) co_await EndOfFrame();
    requestDelegate(*request);
}
void QXVazSimpleWWW::Send(QXVazHTTPRequest::Shared request, std::function<void(QXVazHTTPRequest&)> requestDelegate)
{
    StartRoutine(Follow(std::move(request), std::move(requestDelegate)));
}
void QXVazSimpleWWW::Send(QXVazHTTPRequest::Shared request, std::function<void(QXVazHTTPResponse&)> responseDelegate)
{
    auto take = [responseDelegate = std::move(responseDelegate)](QXVazHTTPRequest& request) {
        if (request.exception)
            Log::Error(*request.exception);
        else if (request.response)
            responseDelegate(*request.response);
    };
    StartRoutine(Follow(std::move(request), take));
}

} // namespace Krell
