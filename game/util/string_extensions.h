// Small questions and changes to texts. Places and lengths count UTF-16 units; nothing depends on the device's
// language.
#pragma once
#include "engine/base/culture.h"
#include "engine/base/text.h"
#include "game/namespaces.h"

namespace Krell {

namespace StringExtensions {

bool IsUpper(std::string_view text); // no small letter in it
bool IsLower(std::string_view text); // no capital in it
bool IsBlank(std::string_view text);
bool HasSpecialChars(std::string_view text, std::string_view allowed = {}); // other than letters, digits and these

// "PlayerStateHTMLParser" to "player_state_html_parser". The two switches set digits apart from the letters before and
// after them: "Level2Boss" to "level_2_boss" instead of "level2boss".
std::string ToSnake(std::string_view text, const Culture* culture = nullptr, bool snakeBeforeDigitGroup = false,
                    bool snakeAfterDigitGroup = false);
std::string AddSpaces(std::string_view text); // "myHTMLParser" to "my HTML Parser"
std::string RemoveWhitespace(std::string_view text);
std::string MakeAlphanumeric(std::string_view text, std::string_view allowed = {}); // letters, digits and these alone

// "Ａ" to "A": East Asian keyboards write letters, digits and signs wide, too.
inline char32_t ToHalfWidth(char32_t character)
{
    return character >= U'！' && character <= U'～' ? character - U'！' + U'!' : character;
}

float ToFloatInvariant(std::string_view text); // 0 when blank; std::invalid_argument when it is no number
std::string Get0PlaceholderFormat(int number, int digitCount); // without its sign, filled up with zeros: -7 to "07"
std::string Format0PlaceholderTime(std::string_view prefix, int minutes, int seconds, bool addNegativeSign); // "03:07"

bool IsIndexValid(std::string_view text, int index);
bool TryGetCharacter(std::string_view text, int index, char16_t& character); // 0 when there is none
int GetIndentSize(std::string_view text);                                    // white space at the start
int GetLastNonWhiteSpaceIndex(std::string_view text);                        // 0 when there is none

// The output starts as the input; false when nothing was changed.
bool TryRemoveFirstSubstring(std::string_view text, std::string_view substring, std::string& output);
bool TryRemoveLastSubstring(std::string_view text, std::string_view substring, std::string& output);
bool TryInsertFirstText(std::string_view text, std::string_view insert, std::string& output); // behind leading blanks
bool TryInsertLastText(std::string_view text, std::string_view insert, std::string& output);  // before trailing blanks
// For texts from outside: one line of so many letters, and "…" where there are more.
std::string Shortened(std::string_view text, int letters);
std::string_view TrimEndString(std::string_view text, std::string_view ending);

} // namespace StringExtensions

// Append when the condition holds.
namespace StringBuilderExtensions {

inline void Append(std::string& builder, bool condition, char32_t character)
{
    if (condition) AppendCharacter(builder, character);
}
inline void Append(std::string& builder, bool condition, std::string_view text)
{
    if (condition) builder += text;
}
inline void AppendLine(std::string& builder, bool condition, std::string_view text = {})
{
    if (condition) (builder += text) += '\n';
}

} // namespace StringBuilderExtensions

} // namespace Krell
