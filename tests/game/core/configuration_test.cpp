/*
 * Checks how configuration assets and build settings are found, layered and read, together with
 * the key and value parser and the choice of classes by name. The tests write JSON or text into
 * the content of their GameLoop and then ask SystemConfiguration, Resources or BuildMetaData for
 * it, so the writing has to come first. Each test has a fixture and a loop of its own. Errors that
 * a step should log are named through ExpectError right after it.
 */
#include "engine/content/resources.h"
#include "game/core/authoring_types.h"
#include "game/core/key_value_parser.h"
#include "game/core/qx_core_configuration_asset.h"
#include "tests/engine/game_loop.h"

namespace Ostrel {
namespace {

struct ConfigurationTest : testing::Test {
    GameLoop loop;
};

TEST_F(ConfigurationTest, TheLaterAssetOfAClassCountsAndAnOverrideCanGoAgain)
{
    loop.content.Write("resources/ActiveRuntimeConfiguration.asset.json",
                       R"({"type": "ActiveRuntimeConfiguration", "ActiveConfig": "Config/Shipped"})");
    // The null between the two assets must cost no more than the error expected below; the asset
    // after it still counts.
    loop.content.Write("resources/Config/Shipped.asset.json", R"({"type": "RuntimeConfiguration",
        "m_configurationAssets": ["Config/One", null, "Config/Two"]})");
    for (auto& [name, seconds] : std::map<std::string, std::string>{{"One", "1"}, {"Two", "2"}})
        loop.content.Write("resources/Config/" + name + ".asset.json",
                           R"({"type": "QXCoreConfigurationAsset", "m_lowMemoryConfiguration":
                               {"m_minimumLogIntervalSeconds": )" +
                               seconds + "}}");

    auto interval = [] {
        return SystemConfiguration::GetConfig<QXCoreConfigurationAsset>()
            ->LowMemoryConfig()
            .MinimumLogIntervalSeconds();
    };
    EXPECT_EQ(interval(), 2);
    loop.ExpectError("Null config asset in ActiveRuntimeConfiguration");
    // An asset with nothing set brings its default of 5 seconds, which shows that an override goes
    // before both listed assets. Its handle is what takes it away again.
    auto handle = SystemConfiguration::AddConfig(Asset<QXCoreConfigurationAsset>::Make());
    EXPECT_EQ(interval(), 5);
    SystemConfiguration::RemoveConfig(handle);
    EXPECT_EQ(interval(), 2);

    auto made = SystemConfiguration::GetConfig<AndroidConfigurationAsset>();
    EXPECT_EQ(SystemConfiguration::GetConfig<AndroidConfigurationAsset>(), made) << "the default is made once";
}

TEST_F(ConfigurationTest, BuildSettings)
{
    // Only the second of the two paths is written below, so Validate has one error to report and
    // not two.
    loop.content.Write("resources/Build/Android.asset.json", R"({"type": "AndroidConfigurationAsset",
        "m_gradleTemplateFileOverride": "/missing.gradle", "m_gradleFileOverride": "/there.gradle"})");
    loop.content.Write("there.gradle", "");
    auto android = Resources::Load<AndroidConfigurationAsset>("Build/Android");
    android->Validate();
    loop.ExpectError("Path to QXCore Gradle template file not valid: /missing.gradle");
    // A new object names no files, and no error is expected of it.
    AndroidConfigurationAsset().Validate();

    // The last colon divides the name from the version, so the name may hold colons itself. The
    // version is read as numbers, which turns 01.2 into 1.2.
    AndroidGradleDependency dependency("com.example:library:extra:01.2");
    EXPECT_EQ(dependency.Name(), "com.example:library:extra");
    EXPECT_EQ(dependency.ToString(), "com.example:library:extra:1.2");
    EXPECT_EQ((AndroidManifestMetadata{"icon", "@drawable/i", MetadataValueType::Resource}.FormatMetadataString("  ")),
              R"(  <meta-data android:name="icon" android:resource="@drawable/i" />)");

    // The later commit wins. Its line is split at the first equals sign only, and the spaces and
    // the carriage return are trimmed. A key without a sign has no value.
    loop.content.Write("resources/BuildMetaData/BuildMetaData.txt", "commit=a\ncommit = b=c\r\nflag\n");
    auto data = BuildMetaData::Create();
    EXPECT_EQ(data.GetValue("commit"), "b=c");
    EXPECT_EQ(data.GetValue("flag"), std::nullopt);
}

TEST_F(ConfigurationTest, KeysAndValues)
{
    using Values = KeyValueParser::Values;
    // The empty line yields no entry, while "=x" yields one with an empty key. Only "c" has no
    // value, so it alone goes when null values are trimmed.
    constexpr auto text = "a = 1\r\nb=2=3\n\n=x\nc";
    EXPECT_EQ(KeyValueParser().Parse(text), (Values{{"a", "1"}, {"b", "2=3"}, {"", "x"}, {"c", std::nullopt}}));
    EXPECT_EQ(KeyValueParser().TrimNullValues(true).Parse(text), (Values{{"a", "1"}, {"b", "2=3"}, {"", "x"}}));
    EXPECT_EQ(
        KeyValueParser().TrimWhiteSpace(false).SetEntrySeparator(';').SetKeyValueSeparator(':').Parse("a :1; b:2"),
        (Values{{"a ", "1"}, {" b", "2"}}));
}

TEST_F(ConfigurationTest, ClassesChosenInContent)
{
    InspectableType chosen(&TypeOf<QXCoreConfigurationAsset>());
    EXPECT_EQ(chosen.m_serializedType, "Ostrel.QXCoreConfigurationAsset, krell");
    EXPECT_EQ(chosen.Type(), &TypeOf<QXCoreConfigurationAsset>());
    // A name that fits no class is read as no choice.
    chosen.m_serializedType = "Ostrel.Gone, krell";
    EXPECT_EQ(chosen.ToString(), "(None)");

    ImplementsTypeAttribute gradle(TypeOf<IGradleFileConfig>());
    EXPECT_TRUE(gradle.IsConstraintSatisfied(&TypeOf<AndroidConfigurationAsset>()));
    EXPECT_FALSE(gradle.IsConstraintSatisfied(&TypeOf<iOSConfigurationAsset>()));
    EXPECT_FALSE(gradle.IsConstraintSatisfied(&TypeOf<IGradleFileConfig>())) << "nothing can be made of it";
}

} // namespace
} // namespace Ostrel
