// The texts as players get them.
#include "engine/base/format.h"
#include <fstream>
#include <gtest/gtest.h>
#include <nlohmann/json.hpp>

using engine::Format;

class TextsTest : public testing::TestWithParam<const char*> {
protected:
    std::map<std::string, std::string> texts;

    void SetUp() override
    {
        std::ifstream file("content/resources/Language Strings/Texts_" + std::string(GetParam()) + ".template.json");
        auto strings = nlohmann::json::parse(file)["objects"][0]["components"][0];
        auto names = strings["m_identifiers"], contents = strings["m_contents"];
        ASSERT_EQ(names.size(), contents.size());
        for (size_t i = 0; i < names.size(); ++i) texts[names[i]] = contents[i];
    }
};

TEST_P(TextsTest, FormatsCanBeFilled)
{
    EXPECT_EQ(texts["LABEL_COUNTRY_SELECTION_COUNT"], "257");
    for (auto& [name, text] : texts) {
        EXPECT_FALSE(text.empty()) << name;
        EXPECT_EQ(Format(text, 1, 2, 3, 4).find('{'), text.npos) << name << ": " << text;
    }
    if (!std::string_view(GetParam()).starts_with("English")) return;
    EXPECT_EQ(Format(texts["LABEL_TIME_LEFT_SIMPLE"], 2, 5, 9), "02:05:09");
    EXPECT_EQ(Format(texts["LABEL_DAYS_LEFT"], 3, 4, 5, 6), "3 days and 4 h left");
    EXPECT_EQ(Format(texts["STORE_BUNDLE_DESCRIPTION_MIXED"], 50, 500), "50 garnet rings and 500 gold rings");
}

INSTANTIATE_TEST_SUITE_P(All, TextsTest,
                         testing::Values("English_UK", "English_US", "French", "Italian", "German", "Spanish",
                                         "Portuguese", "Portuguese_Brazil", "Russian", "Japanese", "Korean",
                                         "Chinese_Simplified"),
                         [](auto& info) { return info.param; });
