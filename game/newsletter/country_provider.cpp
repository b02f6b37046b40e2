#include "game/newsletter/country_provider.h"
#include "engine/base/text.h"
#include "game/foundation/language.h"
#include "game/util/collections.h"

namespace OstrelProject {

using namespace engine;

// In the order of the texts LABEL_COUNTRY_SELECTION_0 and on.
static constexpr std::string_view kCodes =
    "GB FR DE IT ES TR US AF AL DZ AS AD AO AI AQ AG AR AM AW AC AU AT AZ BS BH BD BB BY BE BZ BJ BM BT BO BA BW BV "
    "BR IO VG BN BG BF BI KH CM CA IC CV BQ KY CF EA TD CL CN CX CP CC CO KM CG CD CK CR HR CU CW CY CZ CI DK DG DJ "
    "DM DO EC EG SV GQ ER EE SZ ET FK FO FJ FI GF PF TF GA GM GE GH GI GR GL GD GP GU GT GG GN GW GY HT HM HN HK HU "
    "IS IN ID IR IQ IE IM IL JM JP JE JO KZ KE KI XK KW KG LA LV LB LS LR LY LI LT LU MO MG MW MY MV ML MT MH MQ MR "
    "MU YT MX FM MD MC MN ME MS MA MZ MM NA NR NP NL AN NC NZ NI NE NG NU NF MP KP MK NO OM PK PW PS PA PG PY PE PH "
    "PN PL PT PR QA RO RU RW RE WS SM SA SN RS SC SL SG SX SK SI SB SO ZA GS KR SS LK BL SH KN LC MF PM VC SD SR SJ "
    "SE CH SY ST TW TJ TZ TH TL TG TK TO TT TA TN TM TC TV UM VI UG UA AE UY UZ VU VA VE VN WF EH YE ZM ZW AX";

// Letters count without their accents: Österreich stands between Oman and Pakistan.
static std::string WithoutAccents(std::string_view name)
{
    static constexpr std::u32string_view accented = U"ÀÁÂÃÄÅÇÈÉÊËÌÍÎÏÑÒÓÔÕÖØÙÚÛÜÝЁ",
                                         plain = U"AAAAAACEEEEIIIINOOOOOOUUUUYЕ";
    static_assert(accented.size() == plain.size());
    std::string upper = ToUpper(name), result;
    for (char32_t letter : Characters(upper)) {
        size_t at = accented.find(letter);
        AppendCharacter(result, at == accented.npos ? letter : plain[at]);
    }
    return result;
}

EmailRegistrationCountryProvider::EmailRegistrationCountryProvider()
{
    auto strings = Krell::QXLanguage::Strings();
    for (size_t at = 0; at < kCodes.size(); at += 3) {
        std::string id = "LABEL_COUNTRY_SELECTION_" + std::to_string(m_countries.size());
        m_countries.push_back({kCodes.substr(at, 2), strings ? strings->GetString(id).value_or("") : ""});
    }
    std::ranges::stable_sort(m_countries.begin() + NumFrequentOnes, m_countries.end(), {},
                             [](auto& country) { return WithoutAccents(country.name); });
}

std::vector<std::string> EmailRegistrationCountryProvider::GetCountryNames() const
{
    return Krell::ReadOnlyListExtensions::ConvertAll(m_countries, [](auto& country) { return country.name; });
}

std::optional<std::string> EmailRegistrationCountryProvider::GetCountryCode(std::string_view countryName) const
{
    for (auto& country : m_countries)
        if (country.name == countryName) return std::string(country.code);
    return std::nullopt;
}

std::optional<std::string> EmailRegistrationCountryProvider::GetCountryName(std::string_view countryCode) const
{
    for (auto& country : m_countries)
        if (country.code == countryCode) return country.name;
    return std::nullopt;
}

} // namespace OstrelProject
