/*
 * Holds versions as text and reads the numbers out of it when they are first needed. Comparing,
 * hashing and writing go through Parts, which checks the text, puts it into normal form and
 * remembers what it has read. Const methods fill that cache, so threads that share one Version
 * need a lock even to read it. VersionChecker works apart from this, on plain texts, and throws
 * where Version logs.
 */
#include "game/util/version.h"
#include "engine/base/format.h"
#include "engine/base/text.h"
#include "game/core/output.h"

namespace Krell {

namespace {
constexpr std::string_view kSeparator(&Version::Separator, 1);

std::optional<uint32_t> ReadIdentifier(std::string_view piece)
{
    // The digits are checked first, so that "-1" gives nothing whatever Parse would make of it. An
    // empty piece would pass this check; callers drop those beforehand.
    return piece.find_first_not_of("0123456789") == piece.npos ? Parse<uint32_t>(piece) : std::nullopt;
}
} // namespace

Version::Version(std::string_view version)
{
    std::string errorText;
    if (IsVersionStringValid(version, &errorText))
        m_version = version;
    else
        QXOutput::LogError(errorText);
}
Version::Version(std::vector<uint32_t> numericIdentifiers)
{
    for (uint32_t identifier : numericIdentifiers) {
        if (!m_version.empty()) m_version += Separator;
        m_version += ToText(identifier);
    }
}

bool Version::IsVersionStringValid(std::string_view version, std::string* errorText)
{
    auto fail = [errorText](std::string text) {
        if (errorText) *errorText = std::move(text);
        return false;
    };
    if (errorText) errorText->clear();
    if (version.empty()) return fail("The version is null or empty");
    auto pieces = Split(version, kSeparator, Empty::Drop);
    // A text of dots alone, such as "..", has no pieces left and ends here.
    if (pieces.empty())
        return fail(Format("The version '{0}' can't be split using '{1}' as separator.", version, kSeparator));
    for (size_t i = 0; i < pieces.size(); ++i) {
        if (ReadIdentifier(pieces[i])) continue;
        return fail(Format("The numeric identifier in location {0} of version '{1}' split using '{2}' as separator, "
                           "which is '{3}', is not an unsigned digit only number.",
                           i + 1, version, kSeparator, pieces[i]));
    }
    return true;
}

// Content may write the text at any time, so the parts are read again whenever it is another one.
const std::vector<uint32_t>& Version::Parts() const
{
    // The check below refuses an empty text, so a version that was never set becomes "0" first and
    // causes no error.
    if (m_version.empty()) m_version = "0";
    if (m_parsed == m_version) return m_numericIdentifiers;
    m_numericIdentifiers.clear();
    // With this cleared, a text that fails is checked and logged again on each call. The empty
    // list that it returns compares as 0.
    m_parsed.clear();
    std::string errorText;
    if (!IsVersionStringValid(m_version, &errorText)) {
        QXOutput::LogError(errorText);
        return m_numericIdentifiers;
    }
    std::vector<std::string> texts;
    for (auto piece : Split(m_version, kSeparator, Empty::Drop)) {
        m_numericIdentifiers.push_back(*ReadIdentifier(piece));
        texts.push_back(ToText(m_numericIdentifiers.back()));
    }
    // Both take the joined text, so the next call finds them equal and reads nothing.
    m_parsed = m_version = Join(texts, kSeparator);
    return m_numericIdentifiers;
}

const std::string& Version::ToString() const
{
    Parts();
    return m_version;
}

int Version::CompareTo(const Version& other) const
{
    auto &mine = Parts(), &theirs = other.Parts();
    for (size_t i = 0; i < std::max(mine.size(), theirs.size()); ++i) {
        // 1.2 against 1.2.1 compares 0 with 1 in the third place and gives -1.
        uint32_t a = i < mine.size() ? mine[i] : 0, b = i < theirs.size() ? theirs[i] : 0;
        if (a != b) return a < b ? -1 : 1;
    }
    return 0;
}

size_t Version::GetHashCode() const
{
    auto& parts = Parts();
    // Zeros at the end are left out of the hash: 1.2 and 1.2.0 are equal, so they must hash alike.
    size_t count = parts.size(), hash = 0;
    while (count > 0 && parts[count - 1] == 0) --count;
    for (size_t i = 0; i < count; ++i) hash = hash * 1000003 + parts[i];
    return hash;
}

bool VersionChecker::IsVersionUpToDate(std::string_view current, std::string_view expected, VersionComponent& outOfDate)
{
    auto read = [](std::string_view version) {
        std::array<int32_t, 3> numbers{};
        auto pieces = Split(version, kSeparator);
        for (size_t i = 0; i < std::min(pieces.size(), numbers.size()); ++i) {
            auto number = Parse<int32_t>(pieces[i]);
            if (!number) throw std::invalid_argument("\"" + std::string(version) + "\" is no version");
            numbers[i] = *number;
        }
        return numbers;
    };
    auto have = read(current), need = read(expected);
    outOfDate = VersionComponent::None;
    // The first part that differs decides: 1.3.0 against 1.2.9 stops at the 3 and is recent
    // enough.
    auto [mine, theirs] = std::mismatch(have.begin(), have.end(), need.begin());
    if (mine == have.end() || *mine > *theirs) return true;
    // The index plus 1 is the enum's value: 1.2.3 against 1.4.0 differs at index 1, which gives
    // Minor.
    outOfDate = VersionComponent(mine - have.begin() + 1);
    return false;
}

} // namespace Krell
