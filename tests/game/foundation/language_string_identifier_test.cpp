#include "game/foundation/language_string_identifier.h"
#include "game/core/crc32.h"
#include <gtest/gtest.h>

namespace Ostrel::Localisation {

TEST(LanguageStringIdentifier, ValuesAreTheHashesOfTheNames)
{
    auto members = engine::EnumOf<LanguageStringIdentifier>().Members();
    for (auto& member : members.subspan(1)) {
        EXPECT_EQ(member.value, Ostrel::QXCRC32::GenerateInt(member.name)) << member.name;
        EXPECT_EQ(engine::ValueOf<LanguageStringIdentifier>(member.name), LanguageStringIdentifier(member.value));
        EXPECT_EQ(OstrelEnumExtensions::GetString(LanguageStringIdentifier(member.value)), member.name);
    }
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
