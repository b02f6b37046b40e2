// OpString: builds a text from pieces without throwaway texts in between.
//
//     std::string label = OpString::i() + "Lane " + lane + ": " + speed;
//
// OpString::i() is one shared builder, emptied at every call: take the finished text before anything else asks for it.
// Copies of an OpString work on the same text.
#pragma once
#include "engine/base/number.h"
#include "engine/base/text.h"
#include "game/namespaces.h"

namespace Krell {

class OpString {
public:
    explicit OpString(int capacity);
    static OpString Create(int capacity) { return OpString(capacity); }
    static OpString small() { return OpString(64); }
    static OpString medium() { return OpString(256); }
    static OpString large() { return OpString(1024); }
    // The shared builder belongs to the first thread that asks. Every other thread gets a new small one at each call.
    static OpString i();

    int Capacity() const { return int(sb->capacity()); }
    void SetCapacity(int capacity);
    // Lengths and places count UTF-16 units. A text that is made longer is filled up with zeros.
    int Length() const { return int(Utf16Length(*sb)); }
    void SetLength(int length);

    OpString& Remove(int start, int length); // std::out_of_range when there is no such range
    OpString& Replace(std::string_view oldText, std::string_view newText);
    OpString& ToLower();
    OpString& ToUpper();
    // Nothing but white space stays as it is.
    OpString& Trim() { return TrimEnd().TrimStart(); }
    OpString& TrimStart();
    OpString& TrimEnd();
    void Clear(); // gives the memory back; i() and SetLength(0) keep it

    const std::string& ToString() const { return *sb; }
    operator std::string() const { return *sb; }
    bool IsSameAs(const OpString& other) const { return sb == other.sb; }

    friend OpString operator+(OpString text, std::string_view piece) { return text.Append(piece); }
    friend OpString operator+(OpString text, const std::string& piece) { return text.Append(piece); }
    friend OpString operator+(OpString text, const char* piece) { return text.Append(piece); }
    friend OpString operator+(OpString text, const OpString& piece) { return text.Append(std::string(*piece.sb)); }
    friend OpString operator+(OpString text, char piece) { return text.Append({&piece, 1}); }
    friend OpString operator+(OpString text, char32_t piece)
    {
        AppendCharacter(*text.sb, piece);
        return text;
    }
    friend OpString operator+(OpString text, char16_t unit) // the second half of a character joins the first
    {
        *text.sb = ToUtf8(ToUtf16(*text.sb) + unit);
        return text;
    }
    friend OpString operator+(OpString text, float piece) { return text.Append(ToText(piece)); }
    template<std::same_as<bool> T> friend OpString operator+(OpString text, T piece)
    {
        return text.Append(piece ? "True" : "False");
    }
    template<std::integral T>
    friend OpString operator+(OpString text, T piece) requires(!std::same_as<T, bool> && !std::same_as<T, char> &&
                                                               !std::same_as<T, char16_t> && !std::same_as<T, char32_t>)
    {
        return text.AppendNumber(piece);
    }

private:
    OpString& Append(std::string_view piece)
    {
        *sb += piece;
        return *this;
    }
    OpString& AppendNumber(int64_t number);

    std::shared_ptr<std::string> sb;
};

} // namespace Krell
