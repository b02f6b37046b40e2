// How texts travel between the game and its server: packed when that pays, enciphered, as Base64. Written apart from
// the game's own code for it, so that a fault in one of them shows.
#pragma once
#include <optional>
#include <string>

namespace Standin {

std::string Encipher(const std::string& key, const std::string& plain); // AES-128, ECB, PKCS #7
std::optional<std::string> Decipher(const std::string& key, const std::string& enciphered);
std::string EncipherFile(const std::string& key, const std::string& vector,
                         std::string plain); // CBC, filled up with zeros

std::string ToBase64(const std::string& bytes);
std::optional<std::string> FromBase64(const std::string& text);

std::string Pack(const std::string& plain); // gzip
std::optional<std::string> Unpack(const std::string& packed);

} // namespace Standin
