// QXVazHTTPHeaders: the headers of a request or a reply, in the order in which they came. Names are found whatever
// their case, and written as they were first given.
#pragma once
#include "game/namespaces.h"

namespace Krell {

class QXVazHTTPHeaders {
public:
    using Values = std::vector<std::string>;
    Values& GetAll(std::string_view name);  // an unknown name is there from now on, without a value
    std::string Get(std::string_view name); // the first value; empty when there is none
    void Add(std::string_view name, std::string value) { GetAll(name).push_back(std::move(value)); }
    void Set(std::string_view name, std::string value) { GetAll(name) = {std::move(value)}; }
    bool Contains(std::string_view name) const; // with a value, even if that is empty
    void Pop(std::string_view name);            // here the case counts
    Values Keys() const;
    void Clear() { m_headers.clear(); }

    // One line for each value. Throws when one holds a line break: the rest of it would pass for a header of its own.
    std::string Write() const;

private:
    std::vector<std::pair<std::string, Values>> m_headers;
};

// What requests and replies have in common.
struct QXVazHTTPMessage {
    QXVazHTTPHeaders headers;

    void AddHeader(std::string_view name, std::string value) { headers.Add(name, std::move(value)); }
    void SetHeader(std::string_view name, std::string value) { headers.Set(name, std::move(value)); }
    std::string GetHeader(std::string_view name) { return headers.Get(name); }
    QXVazHTTPHeaders::Values& GetHeaders(std::string_view name) { return headers.GetAll(name); }
    QXVazHTTPHeaders::Values AvailableHeaders() const { return headers.Keys(); }
    bool HasHeader(std::string_view name) const { return headers.Contains(name); }
    void PopHeader(std::string_view name) { headers.Pop(name); }
};

} // namespace Krell
