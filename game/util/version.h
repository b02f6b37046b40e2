// Version: numbers joined by dots, such as 1.2.3. Missing parts count as 0, so that 1.2 equals 1.2.0.
// VersionChecker: whether a program is recent enough, and which part of its version is behind.
#pragma once
#include "game/namespaces.h"

namespace Krell {

class Version {
public:
    static constexpr char Separator = '.';
    static constexpr std::string_view DefaultString = "0"; // a version that was never set

    Version() = default; // 0
    // A text that is no version is logged, and the value stays 0.
    explicit Version(std::string_view version);
    explicit Version(std::vector<uint32_t> numericIdentifiers); // most significant first; none means 0

    const std::string& ToString() const;       // without leading zeros and empty parts: "01.2..3" gives "1.2.3"
    int CompareTo(const Version& other) const; // -1, 0 or 1
    size_t GetHashCode() const;                // equal versions have equal ones

    std::strong_ordering operator<=>(const Version& other) const { return CompareTo(other) <=> 0; }
    bool operator==(const Version& other) const { return CompareTo(other) == 0; }

    static bool IsVersionStringValid(std::string_view version, std::string* errorText = nullptr);

    mutable std::string m_version; // what content holds; brought into its normal form on first use

private:
    const std::vector<uint32_t>& Parts() const;
    mutable std::vector<uint32_t> m_numericIdentifiers;
    mutable std::string m_parsed; // the text that they were read from
};
RECORD(Version, m_version)

class VersionChecker {
public:
    enum class VersionComponent { None = 0, Major = 1, Minor = 2, Point = 3 };

    // Looks at the first three parts, missing ones count as 0. Throws std::invalid_argument for what is no number.
    static bool IsVersionUpToDate(std::string_view current, std::string_view expected, VersionComponent& outOfDate);
};

} // namespace Krell

template<> struct std::hash<Krell::Version> {
    size_t operator()(const Krell::Version& version) const { return version.GetHashCode(); }
};
