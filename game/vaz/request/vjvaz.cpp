#include "game/vaz/request/vjvaz.h"
#include "engine/base/text.h"
#include "game/core/output.h"
#include "game/settings.h"
#include "game/vaz/http/http_request.h"
#include "game/vaz/request/crypto.h"

namespace Krell {

std::string ServerURLs::MainServer()
{
    auto host = Settings::Text("serverHost");
    if (host.empty()) return {};
    return "https://" + host + ":" + ToText(Settings::Number("serverPort", 443)) + "/VeloxKrell" +
           ToText(VJVaz::Version) + "/";
}

static QXVazHTTPRequest::Headers Authentication() { return {{"QX-Auth", VJVaz::AuthenticationToken().value_or("")}}; }

QXVazHTTPRequest::Shared VJVaz::CreatePostRequest(std::string_view url, std::string_view jsonString, bool authHeader)
{
    bool isCompressed = false;
    auto body = QXVazCrypto::Encode(jsonString, isCompressed);
    auto headers = authHeader ? Authentication() : QXVazHTTPRequest::Headers();
    if (isCompressed) headers.emplace_back("QX-Ctrl", ToText(Utf16Length(jsonString)));
    return QXVazHTTPRequest::CreatePostRequest(url, body, headers);
}

QXVazHTTPRequest::Shared VJVaz::CreateGetRequest(std::string_view url)
{
    return QXVazHTTPRequest::CreateGetRequest(url, Authentication());
}

// --- the log ---------------------------------------------------------------------------------------------------------

void VJVaz::InitLogJSON() { s_log->clear(); }

void VJVaz::LogJSON([[maybe_unused]] std::string_view op, [[maybe_unused]] std::string_view text)
{
#ifdef BUILD_DEVELOPMENT
    constexpr size_t mostLetters = 10'000;
    QXOutput::LogFormat("Game server: {0}: {1}", op, text);
    *s_log += std::string(op) + ": " + std::string(text) + "\n";
    if (s_log->size() > mostLetters) s_log->erase(0, s_log->find('\n', s_log->size() - mostLetters) + 1);
#endif
}

void VJVaz::RecordJSON(std::string_view requestName, std::string_view jsonText)
{
    LogJSON(requestName, ToText(jsonText.size()) + " letters");
}

std::string VJVaz::GetLogFileAsWholeString()
{
#ifdef BUILD_DEVELOPMENT
    return *s_log;
#else
    return "Use BUILD_DEVELOPMENT";
#endif
}

} // namespace Krell
