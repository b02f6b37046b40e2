// Texts of numbers that are shown in every frame and change seldom: made anew only when the number differs from last
// time. The returned text stays valid until then.
#pragma once
#include "engine/base/format.h"
#include "game/namespaces.h"
#include <tuple>

namespace Krell {

namespace detail {
template<class... A> class CachedTextBase {
protected:
    template<class F> const std::string& Cached(F make, A... arguments)
    {
        if (!m_cachedString || m_cachedArguments != std::tuple(arguments...)) {
            m_cachedString = make();
            m_cachedArguments = {arguments...};
        }
        return *m_cachedString;
    }
    void Forget() { m_cachedString.reset(); }

private:
    std::tuple<A...> m_cachedArguments;
    std::optional<std::string> m_cachedString;
};

std::string ToLanguageText(float value, std::string_view format); // with the current language's separators
std::string ToLanguageText(int value, std::string_view format);
} // namespace detail

// The number as it is.
template<class T> class CachedNumber : detail::CachedTextBase<T> {
public:
    const std::string& GetString(T value)
    {
        return this->Cached([&] { return ToText(value); }, value);
    }
};
using CachedInt = CachedNumber<int>;
using CachedFloat = CachedNumber<float>;

// In a form of engine/base/number.h with the separators of the current language: 1,234 by default.
template<class T> class CachedFormattedNumber : detail::CachedTextBase<T> {
public:
    const std::string& GetString(T value)
    {
        return this->Cached([&] { return detail::ToLanguageText(value, m_format); }, value);
    }
    const std::string& GetString(std::string_view format, T value) // from now on in this form
    {
        if (format != m_format) {
            m_format = format;
            this->Forget();
        }
        return GetString(value);
    }

private:
    std::string m_format = "n0";
};
using CachedFormattedInt = CachedFormattedNumber<int>;
using CachedFormattedFloat = CachedFormattedNumber<float>;

// Put into a text: CachedStringFormatInt distance("{0}m").
template<class... A> class CachedStringFormat : detail::CachedTextBase<A...> {
public:
    CachedStringFormat() = default;
    explicit CachedStringFormat(std::string format, std::optional<NumberStyle> formatInfo = {})
        : m_format(std::move(format)), m_formatInfo(formatInfo.value_or(NumberStyle()))
    {}
    const std::string& GetString(A... arguments)
    {
        return this->Cached(
            [&] {
                const FormatArgument list[] = {FormatArgument(arguments)...};
                return FormatWith(m_format, list, m_formatInfo);
            },
            arguments...);
    }

private:
    std::string m_format;
    NumberStyle m_formatInfo;
};
using CachedStringFormatInt = CachedStringFormat<int>;
using CachedStringFormatIntTwoArgs = CachedStringFormat<int, int>;
using CachedStringFormatFloat = CachedStringFormat<float>;
using CachedStringFormatFloatTwoArgs = CachedStringFormat<float, float>;

} // namespace Krell
