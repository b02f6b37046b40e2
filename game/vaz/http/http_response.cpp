/*
 * Reads a web server's reply: the status line, the headers, then a body that comes in chunks or
 * with an announced length. ReadFromStream takes these in order, as each step goes on just where
 * the one before left the stream. Body pieces pass through WriteOutput, which holds the size
 * limit. A stream that ends within a line throws, while one that ends within the body just stops
 * the reading.
 */
#include "game/vaz/http/http_response.h"
#include "engine/base/number.h"
#include "engine/base/text.h"

namespace Krell {

static constexpr size_t LongestLine = 64 << 10, MostHeaders = 256, LargestBody = 4 << 20;

// Takes single bytes, so that nothing behind the line feed is lost to the body. An overlong line
// throws another type than a broken connection, so a caller can tell them apart.
std::string QXVazHTTPResponse::ReadLine(Stream& stream)
{
    std::string line;
    for (uint8_t byte = 0;;) {
        try {
            if (!stream.Read({&byte, 1})) throw QXVazHTTPException("Unterminated Stream");
        } catch (const NetError&) {
            throw QXVazHTTPException("Terminated Stream");
        }
        if (byte == '\n') return std::string(Trim(line));
        if (line.size() == LongestLine) throw std::length_error("A line of the reply is too long");
        line += byte < 128 ? char(byte) : '?';
    }
}

QXVazHTTPResponse::KeyValue QXVazHTTPResponse::ReadKeyValue(Stream& stream)
{
    auto line = ReadLine(stream);
    size_t colon = line.find(':');
    // The empty line after the headers has no colon and so ends them, as does any other line
    // without one.
    if (colon == line.npos) return std::nullopt;
    return std::pair(std::string(Trim(std::string_view(line).substr(0, colon))),
                     std::string(Trim(std::string_view(line).substr(colon + 1))));
}

void QXVazHTTPResponse::ReadHeaders(Stream& stream)
{
    for (size_t count = 0; auto header = ReadKeyValue(stream); ++count) {
        if (count == MostHeaders) throw std::length_error("The reply has too many headers");
        AddHeader(header->first, std::move(header->second));
    }
}

void QXVazHTTPResponse::ReadFromStream(Stream* inputStream, std::atomic<float>& progress)
{
    progress = 0;
    if (!inputStream) throw QXVazHTTPException("Cannot read from server, server probably dropped the connection.");
    auto line = ReadLine(*inputStream);
    auto parts = Split(line, " ");
    auto code = parts.size() < 2 ? std::nullopt : Parse<int32_t>(parts[1]);
    status = code.value_or(-1);
    if (!code) throw QXVazHTTPException("Bad Status Code, server probably dropped the connection.");
    // "HTTP/1.1 404 Not Found" gives the status 404 and the message "Not Found".
    message = Join(std::span(parts).subspan(2), " ");
    headers.Clear();
    bytes.clear();

    ReadHeaders(*inputStream);
    cacheable = !GetHeader("Etag").empty();
    chunked = EqualIgnoringCase(GetHeader("Transfer-Encoding"), "chunked");
    zipped = EqualIgnoringCase(GetHeader("Content-Encoding"), "gzip");
    chunked ? ReadChunks(*inputStream, progress) : ReadLength(*inputStream, progress);
}

void QXVazHTTPResponse::WriteOutput(ByteView buffer)
{
    if (bytes.size() + buffer.size() > LargestBody) throw std::length_error("The reply is too long");
    bytes.insert(bytes.end(), buffer.begin(), buffer.end());
}

bool QXVazHTTPResponse::ReadPiece(Stream& stream, size_t wanted)
{
    uint8_t buffer[1024];
    size_t count = stream.Read(std::span(buffer).first(std::min(wanted, sizeof buffer)));
    WriteOutput(ByteView(buffer, count));
    return count > 0;
}

void QXVazHTTPResponse::ReadChunks(Stream& stream, std::atomic<float>& progress)
{
    for (;;) {
        auto size = ParseHex(ReadLine(stream));
        if (!size) throw std::invalid_argument("The length of a chunk is no number");
        if (*size == 0) return ReadHeaders(stream); // trailers
        // A size line "5dc" means 1500 bytes, which take at least two pieces, as ReadPiece gets up
        // to 1024. Asking for no more than the rest keeps the chunk's closing line end out of the
        // body.
        for (size_t start = bytes.size(), read = 0; read < *size; read = bytes.size() - start) {
            progress = float(double(read) / double(*size));
            if (!ReadPiece(stream, *size - read)) return;
        }
        progress = 1;
        ReadLine(stream); // its end
    }
}

void QXVazHTTPResponse::ReadLength(Stream& stream, std::atomic<float>& progress)
{
    // Without a readable length no body is read. Of 1500 announced bytes, a first piece of 1024
    // makes the progress about 0.68.
    auto length = Parse<int64_t>(GetHeader("Content-Length")).value_or(0);
    // As much as comes is taken, even if it is more than was announced.
    while (int64_t(bytes.size()) < length && ReadPiece(stream, LargestBody))
        progress = std::min(1.f, float(double(bytes.size()) / double(length)));
}

} // namespace Krell
