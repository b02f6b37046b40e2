#include "game/services/ab_file.h"
#include "engine/base/text.h"
#include "engine/crypto/crypto.h"
#include "engine/files/files.h"
#include "engine/web/web.h"
#include "game/core/output.h"
#include "game/foundation/game_clock.h"
#include "game/foundation/platform.h"
#include "game/settings.h"
#include "game/ui/page_identifiers.h"
#include "game/ui/page_systems.h"
#include "game/vaz/messages/object_map.h"
#include "game/vaz/request/login.h"

namespace Krell {

DESCRIBE(ABFileUpdater, SingletonComponent) {}

// --- the file --------------------------------------------------------------------------------------------------------

namespace ABFileParser {

static std::string Key() { return Settings::Text("abKey"); }
static std::string Vector() { return Settings::Text("saveVector"); }

std::string DecryptABTest(ByteView file)
{
    auto key = Key(), vector = Vector();
    auto text = DecipherCbcZeros(AsBytes(key), AsBytes(vector), file);
    return text ? std::string(text->begin(), text->end()) : "";
}
Bytes EncryptABTest(std::string_view text)
{
    auto key = Key(), vector = Vector();
    return EncipherCbcZeros(AsBytes(key), AsBytes(vector), AsBytes(text)).value_or(Bytes());
}

template<class T> static const T& Need(const T* value, const std::string& what)
{
    return value ? *value : throw std::invalid_argument("An A/B test lacks " + what);
}
static std::optional<std::string> TextIn(const QXVazObjectMap& map, std::string_view name)
{
    auto* value = map.Find(name);
    return value ? std::optional(Need(value->As<std::string>(), "a text for " + std::string(name))) : std::nullopt;
}

static ABTesting::PropertyOverride ReadOverride(const std::string& path, const QXVazObjectMap& map)
{
    ABTesting::PropertyOverride one{path, TextIn(map, "value"), {}, TextIn(map, "expiredValue")};
    if (!one.m_value) throw std::invalid_argument("An A/B test lacks the value of " + path);
    if (auto end = TextIn(map, "endTime")) {
        one.m_endTime = DateTime::ParseExact(*end, QXTime::QXDateTimeStringFormat);
        if (!one.m_endTime) throw std::invalid_argument("An A/B test ends at no moment: " + *end);
    }
    return one;
}
static ABTesting::ABComponent ReadComponent(const QXVazObjectMap& map)
{
    ABTesting::ABComponent component;
    for (auto& [key, value] : map.members) {
        if (key == "component_type")
            component.m_componentType = Need(value.As<std::string>(), "the type of a component");
        else if (key == "component_index") {
            if (auto* wide = value.As<int64_t>())
                component.m_componentIndex = int32_t(*wide);
            else
                component.m_componentIndex = Need(value.As<int32_t>(), "the number of a component");
        } else
            component.m_properties.push_back(ReadOverride(key, Need(value.AsMap(), "an object for " + key)));
    }
    return component;
}

std::vector<ABTesting::ABObject> ParseUnencryptedABTestFile(std::string_view text)
{
    bool success = false;
    auto root = QXVazJSONSerializer::Decode(text, success);
    std::vector<ABTesting::ABObject> objects;
    if (!success || !root.AsMap()) return objects;
    for (auto& [identifier, components] : root.AsMap()->members) {
        auto& object = objects.emplace_back(ABTesting::ABObject{identifier, {}});
        for (auto& [name, component] : Need(components.AsMap(), "the components of " + identifier).members)
            object.m_components.push_back(ReadComponent(Need(component.AsMap(), "an object for " + name)));
    }
    return objects;
}

ABTesting::Overrides ParseABTestFile(ByteView file)
{
    auto text = DecryptABTest(file);
    if (text.empty()) return {};
    try {
        return ParseUnencryptedABTestFile(text);
    } catch (const std::exception& error) {
        DEVELOPMENT(QXOutput::LogWarning(error.what());)
        return {};
    }
}

} // namespace ABFileParser

#ifdef BUILD_DEVELOPMENT
// Makes a file readable for whoever wants to see what a group gets.
class DEV_ABTestingFileDecrypt : public Component {
    TYPE(DEV_ABTestingFileDecrypt)
public:
    std::string Decrypt(Bytes file) { return ABFileParser::DecryptABTest(file); }
};
DESCRIBE(DEV_ABTestingFileDecrypt, Component) { MEMBERS(Decrypt) }
#endif

// --- fetching it -----------------------------------------------------------------------------------------------------

static Files::Path LocalFile() { return Files::Persistent() / ABFileUpdater::FileName; }

void ABFileUpdater::OnStart()
{
    m_login = VJVazLogin::OnResponse->Add([this](const VJVazTypes::LoginResponse& login) {
        StartRoutine(RequestFileFromServer(login.UrlAB.value_or(""), login.CohortData.value_or("")));
    });
}

Routine ABFileUpdater::RequestFileFromServer(std::string address, std::string cohort)
{
    if (!Platform::IsVuzuzeVadirivi()) co_await RequestFileFromServerInternal(address, cohort);
}

// No price changes while the player looks at it.
static bool IsNothingForSale()
{
    auto& menus = MenuSystem::Instance();
    return menus.IsOpen() && menus.CurrentPageID() == int32_t(MenuPageIdentifier::landing) &&
           DialogSystem::Instance().Empty();
}

Routine ABFileUpdater::RequestFileFromServerInternal(std::string address, std::string cohort)
{
    std::optional<Bytes> fetched;
    if (!cohort.empty()) {
        auto request = Web::Get(ReplaceAll(address + cohort + ".json", " ", "%20"));
        co_await request;
        if (!request.HasFailed()) fetched = request.Data();
    }
    std::string reason;
    if (fetched && !Files::WriteAtomic(LocalFile(), *fetched, &reason)) QXOutput::LogError(reason);
    co_await Until(&IsNothingForSale);
    if (!fetched) {
        GetLocalABFile();
        co_return;
    }
    s_timeToUpdate = ABTesting::SetOverrides(ABFileParser::ParseABTestFile(*fetched));
    IsUpToDate = true;
}

void ABFileUpdater::GetLocalABFile()
{
    if (auto file = Files::ReadBytes(LocalFile()))
        s_timeToUpdate = ABTesting::SetOverrides(ABFileParser::ParseABTestFile(*file));
    else
        ABTesting::SetOverrides({});
}

void ABFileUpdater::OnFrame()
{
    if (*s_timeToUpdate && **s_timeToUpdate <= QXTime::GetCurrentTime().CurrentTime && IsNothingForSale())
        s_timeToUpdate = ABTesting::ApplyAllOverrides();
}

} // namespace Krell
