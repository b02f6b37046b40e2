#include "game/core/property_text.h"
#include "engine/base/number.h"
#include "engine/crypto/crypto.h"
#include "game/settings.h"

namespace Ostrel::PropertyText {

using namespace engine;

// --- lines ----------------------------------------------------------------------------------------------------------

namespace {
// Only a value with a line break, or one that begins with the mark itself, is written with escapes: all others stay
// byte for byte as older versions wrote them.
void AppendValue(std::string& text, const std::string& value)
{
    if (value.find_first_of("\n\r") == value.npos && !value.starts_with(kEscaped)) {
        text += value;
        return;
    }
    text += kEscaped;
    for (char c : value) {
        if (c == '\\')
            text += "\\\\";
        else if (c == '\n')
            text += "\\n";
        else if (c == '\r')
            text += "\\r";
        else
            text += c;
    }
}
std::string ReadValue(std::string_view line)
{
    if (!line.starts_with(kEscaped)) return std::string(line);
    std::string value;
    for (size_t i = 1; i < line.size(); ++i) {
        if (line[i] != '\\' || i + 1 == line.size()) {
            value += line[i];
            continue;
        }
        char c = line[++i];
        value += c == 'n' ? '\n' : c == 'r' ? '\r' : c;
    }
    return value;
}

// The text up to the next line break, which is taken off with it.
std::optional<std::string_view> TakeLine(std::string_view& text)
{
    auto end = text.find('\n');
    if (end == text.npos) return std::nullopt;
    auto line = text.substr(0, end);
    text.remove_prefix(end + 1);
    if (line.ends_with('\r')) line.remove_suffix(1);
    return line;
}
template<class T> std::optional<T> TakeNumber(std::string_view& text)
{
    auto line = TakeLine(text);
    return line ? Parse<T>(*line) : std::nullopt;
}
} // namespace

std::string Write(int32_t clientVersion, const std::vector<SavedProperty>& properties)
{
    std::string text = ToText(clientVersion) + "\n" + ToText(properties.size()) + "\n";
    for (auto& property : properties) {
        text += ToText(property.m_nameCRC) + "\n";
        AppendValue(text, property.m_value);
        text += '\n';
    }
    return text;
}

std::optional<std::vector<SavedProperty>> Read(std::string_view text, int32_t clientVersion)
{
    auto version = TakeNumber<int32_t>(text);
    auto count = TakeNumber<int32_t>(text);
    if (version != clientVersion || !count || *count < 0) return {};
    std::vector<SavedProperty> properties;
    for (int32_t i = 0; i < *count; ++i) {
        auto hash = TakeNumber<uint32_t>(text);
        auto value = TakeLine(text);
        if (!hash || !value) return {};
        properties.push_back({std::nullopt, *hash, ReadValue(*value)});
    }
    return properties;
}

// --- cipher ---------------------------------------------------------------------------------------------------------

namespace {
std::string KeyFrom(std::string_view passphrase)
{
    std::string key = ToBase64(AsBytes(passphrase));
    key.resize(16, '=');
    return key;
}
std::string StartVector()
{
    std::string vector = Krell::Settings::Text("saveVector");
    vector.resize(16, '0');
    return vector;
}
} // namespace

Bytes Encipher(std::string_view passphrase, std::string_view text)
{
    auto ciphertext = EncipherCbcZeros(AsBytes(KeyFrom(passphrase)), AsBytes(StartVector()), AsBytes(text));
    if (!ciphertext) throw std::runtime_error("The saved state could not be enciphered");
    return std::move(*ciphertext);
}

std::optional<std::string> Decipher(std::string_view passphrase, ByteView ciphertext)
{
    auto text = DecipherCbcZeros(AsBytes(KeyFrom(passphrase)), AsBytes(StartVector()), ciphertext);
    return text ? std::optional(std::string(AsText(*text))) : std::nullopt;
}

void AppendBlock(Bytes& file, ByteView ciphertext)
{
    for (int shift = 0; shift < 32; shift += 8) file.push_back(uint8_t(ciphertext.size() >> shift));
    file.insert(file.end(), ciphertext.begin(), ciphertext.end());
}

std::optional<ByteView> ReadBlock(ByteView file)
{
    if (file.size() < 4) return {};
    uint32_t length = 0;
    for (size_t i = 0; i < 4; ++i) length |= uint32_t(file[i]) << (8 * i);
    if (int32_t(length) < 0) return {};
    return file.subspan(4, std::min<size_t>(length, file.size() - 4));
}

} // namespace Ostrel::PropertyText
