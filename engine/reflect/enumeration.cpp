#include "engine/reflect/enumeration.h"
#include <algorithm>
#include <charconv>

namespace engine {

EnumInfo::EnumInfo(std::string_view name, std::span<const EnumMember> members, int bytes, bool isSigned)
    : m_name(name), m_members(members), m_bytes(bytes), m_signed(isSigned)
{
    if (auto inner = name.rfind("::"); inner != name.npos) m_name = name.substr(inner + 2);
    for (auto& member : members) m_byName.push_back(&member);
    m_byValue = m_byName;
    std::stable_sort(m_byName.begin(), m_byName.end(), [](auto* a, auto* b) { return a->name < b->name; });
    std::stable_sort(m_byValue.begin(), m_byValue.end(),
                     [this](auto* a, auto* b) { return Unsigned(a->value) < Unsigned(b->value); });
}

uint64_t EnumInfo::Unsigned(int64_t value) const
{
    return m_bytes == 8 ? uint64_t(value) : uint64_t(value) & ((uint64_t(1) << (8 * m_bytes)) - 1);
}

const EnumMember* EnumInfo::Find(std::string_view exactName) const
{
    auto member = std::lower_bound(m_byName.begin(), m_byName.end(), exactName,
                                   [](auto* m, std::string_view name) { return m->name < name; });
    return member != m_byName.end() && (*member)->name == exactName ? *member : nullptr;
}

const EnumMember* EnumInfo::Find(int64_t value) const
{
    auto member = std::lower_bound(m_byValue.begin(), m_byValue.end(), Unsigned(value),
                                   [this](auto* m, uint64_t v) { return Unsigned(m->value) < v; });
    return member != m_byValue.end() && Unsigned((*member)->value) == Unsigned(value) ? *member : nullptr;
}

std::optional<int64_t> EnumInfo::Parse(std::string_view text) const
{
    int64_t result = 0;
    for (;;) {
        auto comma = text.find(',');
        auto part = text.substr(0, comma);
        while (!part.empty() && part.front() == ' ') part.remove_prefix(1);
        while (!part.empty() && part.back() == ' ') part.remove_suffix(1);
        if (auto* member = Find(part))
            result |= member->value;
        else {
            int64_t number = 0;
            if (part.starts_with('+')) part.remove_prefix(1);
            auto [end, error] = std::from_chars(part.data(), part.data() + part.size(), number);
            if (part.empty() || error != std::errc() || end != part.data() + part.size()) return std::nullopt;
            if (m_bytes < 8) {
                int64_t low = m_signed ? -(int64_t(1) << (8 * m_bytes - 1)) : 0;
                int64_t high = (int64_t(1) << (8 * m_bytes - (m_signed ? 1 : 0))) - 1;
                if (number < low || number > high) return std::nullopt;
            }
            result |= number;
        }
        if (comma == text.npos) return result;
        text.remove_prefix(comma + 1);
    }
}

std::string EnumInfo::ToText(int64_t value) const
{
    if (auto* member = Find(value)) return std::string(member->name);
    // Take the largest members first, as long as each still fits into what is left.
    uint64_t left = Unsigned(value);
    std::string text;
    for (auto member = m_byValue.rbegin(); member != m_byValue.rend() && left; ++member) {
        uint64_t bits = Unsigned((*member)->value);
        if (!bits || (left & bits) != bits) continue;
        left &= ~bits;
        text.insert(0, std::string((*member)->name) + (text.empty() ? "" : ", "));
    }
    return left || text.empty() ? std::to_string(value) : text;
}

} // namespace engine
