/*
 * A text builder over a UTF-8 string held by a shared pointer. Positions and lengths count UTF-16
 * units, whereas the capacity counts bytes. The editing methods change the text in place and
 * return the builder, so calls can be chained.
 */
#include "game/util/op_string.h"
#include <charconv>
#include <thread>

namespace Krell {

OpString::OpString(int capacity) : sb(std::make_shared<std::string>()) { SetCapacity(capacity); }

OpString OpString::i()
{
    // The first thread to call this owns the kept instance from then on; others get a separate
    // builder. On the owning thread each call empties the kept text, so finish with one before
    // asking again.
    static const std::thread::id singletonThread = std::this_thread::get_id();
    static const OpString instance = large();
    if (std::this_thread::get_id() != singletonThread) return small();
    instance.sb->clear();
    return instance;
}

void OpString::SetCapacity(int capacity)
{
    if (capacity < int(sb->size())) throw std::out_of_range("OpString: the capacity is smaller than the text");
    sb->reserve(capacity);
}

void OpString::SetLength(int length)
{
    if (length < 0) throw std::out_of_range("OpString: the length is below 0");
    int missing = length - Length();
    // A zero character is one byte and one UTF-16 unit, so the missing units equal the bytes to
    // append.
    if (missing >= 0)
        sb->append(missing, '\0');
    else
        sb->resize(Utf16Part(*sb, 0, length).size());
}

OpString& OpString::Remove(int start, int length)
{
    // The sum is formed in 64 bits so that large arguments can't wrap around and pass the test.
    if (start < 0 || length < 0 || start + int64_t(length) > Length())
        throw std::out_of_range("OpString: the range to remove lies outside the text");
    auto units = ToUtf16(*sb);
    *sb = ToUtf8(units.erase(start, length));
    return *this;
}
OpString& OpString::Replace(std::string_view oldText, std::string_view newText)
{
    *sb = ReplaceAll(*sb, oldText, newText);
    return *this;
}
OpString& OpString::ToLower()
{
    *sb = engine::ToLower(*sb);
    return *this;
}
OpString& OpString::ToUpper()
{
    *sb = engine::ToUpper(*sb);
    return *this;
}
OpString& OpString::TrimStart()
{
    size_t rest = engine::TrimStart(*sb).size();
    // A text that would trim to nothing is left as it was; TrimEnd does the same.
    if (rest > 0) sb->erase(0, sb->size() - rest);
    return *this;
}
OpString& OpString::TrimEnd()
{
    size_t rest = engine::TrimEnd(*sb).size();
    if (rest > 0) sb->resize(rest);
    return *this;
}
void OpString::Clear() { std::string().swap(*sb); }

OpString& OpString::AppendNumber(int64_t number)
{
    // The longest value, the lowest int64_t, takes 20 characters with its sign, so the conversion
    // can't run out of room.
    char digits[24];
    sb->append(digits, std::to_chars(digits, digits + sizeof digits, number).ptr);
    return *this;
}

} // namespace Krell
