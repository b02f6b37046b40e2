#include "game/foundation/language_string_identifier.h"
#include "game/core/crc32.h"
#include <gtest/gtest.h>

namespace Ostrel::Localisation {

TEST(LanguageStringIdentifier, ValuesAreTheHashesOfTheNames)
{
    auto members = engine::EnumOf<LanguageStringIdentifier>().Members();
    int known = 0, negative = 0;
    uint32_t exclusiveOr = 0, sum = 0;
    for (auto& member : members.subspan(1)) {
        EXPECT_EQ(member.value, Ostrel::QXCRC32::GenerateInt(member.name)) << member.name;
        EXPECT_EQ(engine::ValueOf<LanguageStringIdentifier>(member.name), LanguageStringIdentifier(member.value));
        EXPECT_EQ(OstrelEnumExtensions::GetString(LanguageStringIdentifier(member.value)), member.name);
        if (member.name.starts_with("TEXT_")) continue;
        ++known;
        negative += member.value < 0;
        exclusiveOr ^= uint32_t(member.value);
        sum += uint32_t(member.value);
    }
    // Servers know these names. One lost, added or changed by one letter shows here: new texts are called TEXT_...
    EXPECT_EQ(known, 1705);
    EXPECT_EQ(negative, 850);
    EXPECT_EQ(exclusiveOr, 0x475AE079u);
    EXPECT_EQ(sum, 0x5874EF3Du);
    EXPECT_EQ(int(LanguageStringIdentifier::ACTION_YES), 474998295);
}

TEST(LanguageStringIdentifier, UnknownValuesShowTheirBits)
{
    EXPECT_EQ(OstrelEnumExtensions::GetString(LanguageStringIdentifier::None), "None");
    EXPECT_EQ(OstrelEnumExtensions::GetString(LanguageStringIdentifier(42)), "0x0000002A");
    auto first = OstrelEnumExtensions::GetString(LanguageStringIdentifier(-1));
    EXPECT_EQ(first, "0xFFFFFFFF");
    EXPECT_EQ(OstrelEnumExtensions::GetString(LanguageStringIdentifier(-1)).data(), first.data());
}

} // namespace Ostrel::Localisation
