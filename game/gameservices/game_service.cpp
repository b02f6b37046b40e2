/*
 * Carries a request from question to answer: the routine checks once a frame a flag that the
 * request's own handler sets, while texts, pictures and calls from other threads are turned into
 * what the main thread can use.
 */
#include "game/gameservices/game_service.h"
#include "engine/app/guid.h"
#include "engine/app/main_thread.h"
#include "engine/base/text.h"
#include "engine/device/device.h"
#include "game/core/output.h"

namespace Ostrel::GameServices {

std::optional<std::vector<std::string>> SplitFields(std::string_view text, size_t count)
{
    auto fields = Split(text, Separator);
    if (text.empty() || fields.size() != count) return std::nullopt;
    return std::vector<std::string>(fields.begin(), fields.end());
}

void LogUnsupported(std::string_view format) { QXOutput::LogError(Format(format, Device().platform)); }

Request::Request() : m_hashCode(Guid::New().Hash()) {}

Routine Ask(std::function<bool(Request&)> begin, std::function<void(bool)> end)
{
    Request request;
    if (begin(request))
        while (!request.m_completed) co_await NextFrame();
    // Handlers go before the callback runs, so a late answer can't change a finished request. With
    // nobody to ask, the callback hears false without any wait.
    request.m_handlers.clear();
    end(request.m_success);
}

bool TryGetImageTexture(const std::string& imageDataString, int height, int width, Asset<Picture>& texture)
{
    texture = Picture::FromAstc(AsBytes(imageDataString), width, height);
    return bool(texture);
}

void OnMainThread(std::function<void()> call)
{
    if (MainThread::IsCurrent())
        call();
    else
        MainThread::Post(std::move(call));
}

} // namespace Ostrel::GameServices
