/*
 * Puts together what requests to the game server need: the address, the header with the session
 * token, and the enciphered body with its mark for compression. It also keeps the log of this
 * traffic in a file, which distribution builds neither write nor read.
 */
#include "game/vaz/request/vjvaz.h"
#include "engine/base/text.h"
#include "engine/files/files.h"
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

// Without a token the header is still there, with an empty value.
static QXVazHTTPRequest::Headers Authentication() { return {{"QX-Auth", VJVaz::AuthenticationToken().value_or("")}}; }

QXVazHTTPRequest::Shared VJVaz::CreatePostRequest(std::string_view url, std::string_view jsonString, bool authHeader)
{
    bool isCompressed = false;
    // Encode has to run before the headers are complete, as it decides `isCompressed`.
    auto body = QXVazCrypto::Encode(jsonString, isCompressed);
    auto headers = authHeader ? Authentication() : QXVazHTTPRequest::Headers();
    // Gives the length before zipping in UTF-16 units, not bytes: an é counts 1, though it takes 2
    // bytes in UTF-8.
    if (isCompressed) headers.emplace_back("QX-Ctrl", ToText(Utf16Length(jsonString)));
    return QXVazHTTPRequest::CreatePostRequest(url, body, headers);
}

QXVazHTTPRequest::Shared VJVaz::CreateGetRequest(std::string_view url)
{
    return QXVazHTTPRequest::CreateGetRequest(url, Authentication());
}

// --- the log ---------------------------------------------------------------------------------------------------------

static Files::Path DumpFile() { return Files::Persistent().string() + std::string(VJVaz::m_dumpFile); }

void VJVaz::InitLogJSON()
{
    if (!IsDistributionBuild) Files::Delete(DumpFile());
}

void VJVaz::LogJSON(std::string_view op, std::string_view text)
{
    if (IsDistributionBuild) return;
    DEVELOPMENT(QXOutput::LogFormat("Game server: {0}: {1}", op, text);)
    std::string line[] = {std::string(op) + ": " + std::string(text)};
    (void)Files::AppendLines(DumpFile(), line);
}

void VJVaz::RecordJSON(std::string_view requestName, std::string_view jsonText)
{
    // Only the size goes into the log, not the text, which may hold a session token or a profile.
    LogJSON(requestName, ToText(jsonText.size()) + " letters");
}

std::string VJVaz::GetLogFileAsWholeString()
{
    if (IsDistributionBuild) return "Use BUILD_DEVELOPMENT";
    constexpr size_t mostLetters = 10'000;
    auto log = Files::ReadText(DumpFile()).value_or("");
    // Cuts at a line's end, so the rest begins with a whole line: of 10,500 letters with a line
    // break at 520, the first 521 go. Without a break from there on, npos + 1 is 0 and nothing is
    // cut.
    if (log.size() > mostLetters) log.erase(0, log.find('\n', log.size() - mostLetters) + 1);
    return log;
}

} // namespace Krell
