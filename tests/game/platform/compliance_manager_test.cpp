// Which questions a player is asked in which country, without the game around them.
#include "engine/driver/loopback_server.h"
#include "engine/files/files.h"
#include "game/core/qx_core.h"
#include "game/platform/compliance/legal_module.h"
#include "game/util/coroutine_utils.h"
#include "tests/engine/game_loop.h"

namespace Ostrel {
namespace {

// A grown-up who agrees to everything at once, unless he thinks about adverts.
class Agreeable : public Object, public ICompliancePlugin, public IAdCompliancePlugin {
    TYPE(Agreeable)
public:
    using Callback = std::function<void()>;
    std::string story, documents;
    bool isThinking = false;

    void RequestPlayerAge(std::function<void(int age)> answer) override
    {
        story += "age ";
        answer(30);
    }
    void RequestConsent(bool, Callback accept) override
    {
        story += "terms ";
        accept();
    }
    void RequestConsent(bool underAge, Callback accept, Callback) override { RequestConsent(underAge, accept); }
    void OnDataChange(const ComplianceManager::RequestAccessData&) override {}
    void OnAccessGranted(bool restrictedMode) override { story += restrictedMode ? "restricted " : "granted "; }
    void OnAccessRevoked(bool dueToOptOut) override { story += dueToOptOut ? "opted out " : "revoked "; }
    std::string GetLegalDocumentsFileURL() override { return documents; }
    void RequestAdImprovementConsent(Callback accept, Callback) override
    {
        story += "adverts ";
        if (!isThinking) accept();
    }
    void RequestAdImprovementConfirmation(Callback accept, Callback) override { accept(); }
    void RequestAdType(std::function<void(ComplianceManager::AdType type)>, Callback) override {}
    void OnAdTypeSelectionChanged(ComplianceManager::AdType) override {}
};
DESCRIBE(Agreeable) {}

struct ComplianceManagerTest : testing::Test {
    ComplianceManagerTest()
    {
        auto& object = SceneObject::Create("library");
        object.Add<QXCore>();
        object.Add<CoroutineUtils>();
    }
    template<class Manager> std::unique_ptr<Manager> Create(std::optional<std::string> country)
    {
        ComplianceManager::InitialisationData data;
        data.m_cacheFileName = "cache.json";
        data.m_versionFileURL = data.m_countryRegulationIndexFileURL = server.Address("/");
        data.m_packagedVersionJSON = packagedVersion;
        data.m_packageCountryRegulationIndexJSON = packagedCountries;
        data.m_appUsesBehaviouralAds = true;
        data.m_appVersion = "1";
        data.m_isoCountryCode = country;
        auto manager = Manager::CreateAndInitialise(std::move(data));
        manager->RegisterPlugin(&player);
        return manager;
    }
    std::string Story() // since the last question
    {
        loop.Frames(10);
        return std::exchange(player.story, "");
    }
    std::string packagedVersion = R"({"L":1,"C":1})";
    std::string packagedCountries =
        R"({"countries":[{"id":"FR","age":13,"type":"consent"},{"id":"US","age":13,"type":"ccpa","overAge":16},
            {"id":"BR","age":13,"type":"none"}]})";
    std::string body; // of every answer
    LoopbackServer server{[this](const std::string&) {
        return "HTTP/1.1 200 OK\r\nContent-Length: " + std::to_string(body.size()) + "\r\n\r\n" + body;
    }};
    GameLoop loop;
    Agreeable player;
    std::shared_ptr<ComplianceManager::RequestAccessData> record =
        std::make_shared<ComplianceManager::RequestAccessData>();
};

TEST_F(ComplianceManagerTest, EachCountrysAgesCountFromTheBirthdayOn)
{
    using enum ComplianceManager::AgeType;
    const struct {
        const char* country;
        int age;
        ComplianceManager::AgeType type;
    } players[] = {{"FR", 12, Under}, {"FR", 13, Over}, {"US", 12, Under},
                   {"US", 13, Mid},   {"US", 15, Mid},  {"US", 16, Over}};
    for (auto& [country, age, type] : players) {
        auto manager = Create<ComplianceManager>(country);
        record->m_playerAge = record->m_lastConsentedAdAge = age;
        manager->SetRequestAccessData(record);
        EXPECT_EQ(manager->GetAgeType(), type) << country << " " << age;
        EXPECT_EQ(manager->CanShowOptOutAdsButton(), type != Under) << country << " " << age;
    }
}

TEST_F(ComplianceManagerTest, WhoAgreedBeforeCountriesWereNotedIsNotAskedAgain)
{
    for (auto& country : {std::optional<std::string>("FR"), {}}) {
        *record = {.m_playerAge = 30,
                   .m_lastConsentedAge = 30,
                   .m_lastConsentedLegalVersion = 1,
                   .m_lastConsentedAdAge = 30,
                   .m_adType = ComplianceManager::AdType::Behavioural};
        auto manager = Create<ComplianceManager>(country);
        manager->RequestAccess(record, false, true, false);
        EXPECT_EQ(Story(), "granted ") << country.value_or("no country");
        EXPECT_EQ(record->m_lastConsentedAppVersion, "1");
    }
}

TEST_F(ComplianceManagerTest, WhoHasAgreedIsAskedAgainOnlyWhenHeMovesToOtherRules)
{
    std::pair<const char*, const char*> starts[] = {{"FR", "age terms adverts granted "},
                                                    {"fr", "granted "},
                                                    {"CA", "terms granted "},
                                                    {"CA", "granted "},
                                                    {"IN", "granted "},
                                                    {"", "granted "},
                                                    {"FR", "terms adverts granted "}};
    for (auto& [country, story] : starts) {
        SCOPED_TRACE(country);
        auto manager = Create<ComplianceManager>(*country ? std::optional<std::string>(country) : std::nullopt);
        manager->RequestAccess(record, false, true, false);
        EXPECT_EQ(Story(), story);
    }
}

TEST_F(ComplianceManagerTest, NewerRulesMayComeWithAnUpdateOfTheGame)
{
    auto start = [&] {
        auto manager = Create<ComplianceManager>("BR");
        manager->RequestAccess(record, false, true, false);
        return Story();
    };
    EXPECT_EQ(start(), "restricted ");
    packagedVersion = R"({"L":1,"C":2})";
    packagedCountries = R"({"countries":[{"id":"BR","age":13,"type":"consent"}]})";
    EXPECT_EQ(start(), "age terms adverts granted ");
    EXPECT_EQ(start(), "granted ");
}

TEST_F(ComplianceManagerTest, WhoQuitsWhileNewRulesComeIsAskedAtTheNextStart)
{
    auto manager = Create<ComplianceManager>("FR");
    manager->RequestAccess(record, false, true, false);
    EXPECT_EQ(Story(), "age terms adverts granted ");
    body = R"({"L":1,"C":2,"countries":[{"id":"FR","age":16,"type":"consent"}]})";
    manager = Create<ComplianceManager>("FR");
    loop.Frames(10); // the game is still loading
    manager = Create<ComplianceManager>("FR");
    manager->RequestAccess(record, false, true, false);
    EXPECT_EQ(Story(), "terms adverts granted ");
}

TEST_F(ComplianceManagerTest, WhatHeSaidAtAnotherAgeDoesntCount)
{
    auto manager = Create<ComplianceManager>("FR");
    player.isThinking = true;
    manager->RequestAccess(record, false, true, false);
    EXPECT_EQ(Story(), "age terms adverts ");
    manager->ChangeAge(10);
    EXPECT_EQ(Story(), "revoked terms restricted ");

    *record = {.m_playerAge = 10,
               .m_lastConsentedAdAge = 30,
               .m_lastConsentedCountryCode = "BR",
               .m_adType = ComplianceManager::AdType::Behavioural};
    manager = Create<ComplianceManager>("BR");
    manager->RequestAccess(record, false, true, false);
    EXPECT_EQ(Story(), "restricted ");
}

TEST_F(ComplianceManagerTest, TheOlderFormTakesAnyCountryAndEverythingBack)
{
    auto module = Create<LegalModule>("US");
    EXPECT_THROW(LegalModule::CreateAndInitialise({}), std::invalid_argument);
    module->RequestAccess(record, "", false, true, false);
    EXPECT_EQ(Story(), "age terms adverts granted ");
    EXPECT_EQ(record->m_lastConsentedCountryCode, "US");
    module->OptOut();
    EXPECT_EQ(Story(), "") << "there he can only refuse adverts";

    module->RequestAccess(record, "fr", false, true, false);
    EXPECT_EQ(Story(), "terms adverts granted ");
    EXPECT_TRUE(module->IsCountryGDPR() && module->CanShowSetAgeButton());
    module->OptOut();
    EXPECT_EQ(Story(), "opted out ");
    EXPECT_EQ(record->m_lastConsentedAge + record->m_lastConsentedAdAge, 0);

    auto cache = Files::Persistent() / "cache.json";
    EXPECT_TRUE(Files::Exists(cache));
    module->ClearCache();
    EXPECT_FALSE(Files::Exists(cache));
}

TEST_F(ComplianceManagerTest, FindsTheAddressOfEachDocument)
{
    using enum ComplianceManager::LegalDocumentType;
    auto manager = Create<ComplianceManager>("FR");
    player.documents = server.Address("/documents");
    struct {
        const char *body, *privacy, *terms;
    } const cases[] = {{R"({"PP":"p","TOU":"t"})", "found p", "found t"},
                       {R"({"PP":"p"})", "found p", "found "},
                       {R"({"PP":"p","TOU":5})", "found p", "none"},
                       {"[]", "none", "none"},
                       {"", "none", "none"}};
    for (auto& c : cases) {
        body = c.body;
        for (auto& [type, expected] : {std::pair(PrivacyPolicy, c.privacy), {TermsOfUse, c.terms}}) {
            std::string answer;
            manager->RetrieveLegalDocumentURL(type, [&](bool success, const std::string& address) {
                answer = success ? "found " + address : "none";
            });
            loop.Frames(10);
            EXPECT_EQ(answer, expected) << body;
        }
    }
}

} // namespace
} // namespace Ostrel
