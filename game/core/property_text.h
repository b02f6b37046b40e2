// How properties are kept in a file: lines of text, enciphered. Both property stores write this form.
//
//     client version, count, then hash and value of each property, a line each
#pragma once
#include "engine/base/bytes.h"
#include <optional>
#include <string>
#include <vector>

namespace Ostrel {

struct SavedProperty {
    std::optional<std::string> m_name; // none for one read from a file until code writes it by name
    uint32_t m_nameCRC = 0;            // of the lower-cased name
    std::string m_value;
};

namespace PropertyText {

// Stands before a value that is written with escapes.
inline constexpr char kEscaped = '\x01';

std::string Write(int32_t clientVersion, const std::vector<SavedProperty>& properties);
// None when the text is cut off, damaged or of another version.
std::optional<std::vector<SavedProperty>> Read(std::string_view text, int32_t clientVersion);

// With the key derived from the passphrase and the start vector of the settings: neither may ever change for files that
// exist. Zeros fill the last block and stay at the end of the deciphered text.
engine::Bytes Encipher(std::string_view passphrase, std::string_view text);
std::optional<std::string> Decipher(std::string_view passphrase, engine::ByteView ciphertext);

// The ciphertext behind its length, as a file holds it. Reading looks at no more than the bytes that are there.
void AppendBlock(engine::Bytes& file, engine::ByteView ciphertext);
std::optional<engine::ByteView> ReadBlock(engine::ByteView file);

} // namespace PropertyText

} // namespace Ostrel
