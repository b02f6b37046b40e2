// QXVazSimpleWWW: the hidden object on which requests wait, so that they depend on nobody's scene.
#pragma once
#include "engine/routines/routine.h"
#include "game/vaz/http/http_request.h"

namespace Krell {

class QXVazSimpleWWW : public Component {
    TYPE(QXVazSimpleWWW)
public:
    static Ref<QXVazSimpleWWW> Instance(); // never none

    void OnCreate() override;

    using Component::OnQuit;
    void OnQuit(std::function<void()> fn) { onQuit.push_back(std::move(fn)); } // called when the game quits

    // Sends the request and, at the end of the frame in which it is done, hands it on; or its reply, if nothing went
    // wrong: that would be logged.
    void Send(QXVazHTTPRequest::Shared request, std::function<void(QXVazHTTPRequest&)> requestDelegate);
    void Send(QXVazHTTPRequest::Shared request, std::function<void(QXVazHTTPResponse&)> responseDelegate);

private:
    void ApplicationQuit();
    std::vector<std::function<void()>> onQuit;
    Connection m_quit;
};

} // namespace Krell
