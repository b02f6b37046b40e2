// QXVazHTTPResponse: reads one reply of a web server from a stream, on a worker, and keeps it.
//
// What no real reply reaches is refused: lines of 64 KiB, 256 headers, 4 MiB of body.
#pragma once
#include "engine/base/bytes.h"
#include "engine/net/stream.h"
#include "game/vaz/http/http_headers.h"
#include <atomic>

namespace Krell {

// The reply broke off within a line, or doesn't begin like one: worth another try.
class QXVazHTTPException : public std::runtime_error {
    using std::runtime_error::runtime_error;
};

class QXVazHTTPResponse : public QXVazHTTPMessage { // the headers: and trailers
public:
    // `progress`: of the body or of its present chunk, from 0 to 1. An end within the body leaves what has come.
    void ReadFromStream(Stream* inputStream, std::atomic<float>& progress);

    std::string Text() const { return std::string(AsText(bytes)); }

    int status = 200;
    std::string message = "OK";
    bool chunked = false;
    bool zipped = false;    // the body is: it stays as it came
    bool cacheable = false; // it has an "Etag"
    Bytes bytes;            // the body

    // --- the parts of reading ----------------------------------------------------------------------------------------
    using KeyValue = std::optional<std::pair<std::string, std::string>>;
    static std::string ReadLine(Stream& stream);
    static KeyValue ReadKeyValue(Stream& stream); // none: the headers end here
    void WriteOutput(ByteView buffer);            // to the end of the body

private:
    void ReadHeaders(Stream& stream);
    bool ReadPiece(Stream& stream, size_t wanted); // false at the end of the stream
    void ReadChunks(Stream& stream, std::atomic<float>& progress);
    void ReadLength(Stream& stream, std::atomic<float>& progress);
};

} // namespace Krell
