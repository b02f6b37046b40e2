// Texts are UTF-8 in std::string. Where the game counts "characters" it means UTF-16 units, as its saved files and
// peers do: a character beyond U+FFFF counts as two. Halves of such a pair that stand alone are kept in three bytes and
// survive every trip; bytes that are no UTF-8 at all read as U+FFFD.
//
// Nothing here depends on the device's language.
#pragma once
#include <concepts>
#include <cstdint>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace engine {

// --- characters ------------------------------------------------------------------------------------------------------
char32_t NextCharacter(std::string_view text, size_t& at); // `at` < size; moves behind the character
void AppendCharacter(std::string& text, char32_t character);

// for (char32_t c : Characters(text)) ...
class Characters {
public:
    explicit Characters(std::string_view text) : m_text(text) {}
    template<std::same_as<std::string> T> explicit Characters(T&&) = delete; // the loop would outlive it: name it first
    struct End {};
    class Iterator {
    public:
        explicit Iterator(std::string_view text) : m_text(text) { ++*this; }
        char32_t operator*() const { return m_character; }
        Iterator& operator++()
        {
            m_done = m_next >= m_text.size();
            if (!m_done) m_character = NextCharacter(m_text, m_next);
            return *this;
        }
        bool operator!=(End) const { return !m_done; }

    private:
        std::string_view m_text;
        size_t m_next = 0;
        char32_t m_character = 0;
        bool m_done = false;
    };
    Iterator begin() const { return Iterator(m_text); }
    End end() const { return {}; }

private:
    std::string_view m_text;
};

bool IsLetter(char32_t character);
bool IsDigit(char32_t character); // decimal digits of every script
inline bool IsLetterOrDigit(char32_t character) { return IsLetter(character) || IsDigit(character); }
bool IsUpper(char32_t character);
bool IsLower(char32_t character);
bool IsBlank(char32_t character);     // white space of every kind, line breaks included
char32_t ToUpper(char32_t character); // one character always gives one
char32_t ToLower(char32_t character);

// --- UTF-16 units ----------------------------------------------------------------------------------------------------
std::u16string ToUtf16(std::string_view text);
std::string ToUtf8(std::u16string_view units);
size_t Utf16Length(std::string_view text);
// The part from one unit on, at most so many units long. A cut never splits a character: it is left out whole.
std::string_view Utf16Part(std::string_view text, size_t start, size_t length = std::string_view::npos);

// --- case and comparison ---------------------------------------------------------------------------------------------
std::string ToUpper(std::string_view text);
std::string ToLower(std::string_view text);
// Below 0, 0, above 0: by character numbers, upper-cased first in the second form.
int CompareOrdinal(std::string_view a, std::string_view b);
int CompareIgnoringCase(std::string_view a, std::string_view b);
inline bool EqualIgnoringCase(std::string_view a, std::string_view b) { return CompareIgnoringCase(a, b) == 0; }
// The order for names shown in lists: letters without regard to case first, then small before capital letters.
int CompareNames(std::string_view a, std::string_view b);
bool Contains(std::string_view text, std::string_view part);

// --- cutting and joining ---------------------------------------------------------------------------------------------
std::string_view Trim(std::string_view text); // white space as IsBlank has it
std::string_view TrimStart(std::string_view text);
std::string_view TrimEnd(std::string_view text);
bool IsBlank(std::string_view text); // also when empty

enum class Empty { Keep, Drop };
// Views into the text, which has to outlive them. An empty text gives one empty piece, or none with Drop.
std::vector<std::string_view> Split(std::string_view text, std::string_view separator, Empty empty = Empty::Keep);
std::string ReplaceAll(std::string_view text, std::string_view what, std::string_view with);

template<class L> std::string Join(const L& texts, std::string_view separator)
{
    std::string joined;
    bool first = true;
    for (const auto& text : texts) {
        if (!std::exchange(first, false)) joined += separator;
        joined += text;
    }
    return joined;
}

} // namespace engine
