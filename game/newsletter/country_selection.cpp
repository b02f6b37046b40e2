#include "game/newsletter/country_selection.h"
#include "engine/base/text.h"
#include "game/foundation/language_string_identifier.h"
#include "game/foundation/text_of.h"
#include "game/newsletter/country_provider.h"

namespace OstrelProject {

DESCRIBE(CountrySelector, Ostrel::UI::QXRecyclingElement)
{
    MEMBERS(m_leftCountry, m_rightCountry, m_leftCountrySceneObject, m_rightCountrySceneObject,
            Action_SelectLeftCountry, Action_SelectRightCountry)
}
DESCRIBE(CountryComposer, Ostrel::UI::QXVerticalRecyclingList) {}
DESCRIBE(CountrySelectionDialog, DialogPage) { MEMBERS(m_countryComposer) }

static std::string LastFrequentOne()
{
    auto name = Krell::TextOf(Krell::LanguageStringIdentifier::LABEL_COUNTRY_SELECTION_6);
    return name.empty() ? "United States" : name;
}

std::vector<CountryRow> GenerateLeftRightCountryList(const std::vector<std::string>& names)
{
    std::vector<CountryRow> rows;
    bool hasGap = false;
    auto endsFrequentOnes = [&, last = LastFrequentOne()](size_t i) {
        return !hasGap && i < names.size() && names[i].find(last) != std::string::npos;
    };
    for (size_t i = 0; i < names.size();) {
        bool isAlone = endsFrequentOnes(i), isLast = isAlone || endsFrequentOnes(i + 1);
        rows.push_back({names[i], isAlone || i + 1 == names.size() ? "" : names[i + 1]});
        if (isLast) {
            rows.emplace_back();
            hasGap = true;
        }
        i += isAlone ? 1 : 2;
    }
    return rows;
}

// Letters count without their accents: Österreich stands between Oman and Pakistan.
static std::string WithoutAccents(std::string_view name)
{
    static constexpr std::u32string_view accented = U"ÀÁÂÃÄÅÇÈÉÊËÌÍÎÏÑÒÓÔÕÖØÙÚÛÜÝЁ", plain = U"AAAAAACEEEEIIIINOOOOOOUUUUYЕ";
    static_assert(accented.size() == plain.size());
    std::string upper = ToUpper(name), result;
    for (char32_t letter : Characters(upper)) {
        size_t at = accented.find(letter);
        AppendCharacter(result, at == accented.npos ? letter : plain[at]);
    }
    return result;
}
void SortCountries(std::vector<std::string>& names)
{
    auto last = std::ranges::find(names, LastFrequentOne());
    if (last != names.end()) std::ranges::sort(last + 1, names.end(), {}, WithoutAccents);
}

void CountrySelector::Initialise(const CountryRow& row)
{
    auto show = [](const Ref<SceneObject>& half, const Ref<engine::Text>& label, const std::string& name) {
        if (half) half->SetActive(!name.empty());
        if (label) label->text = name;
    };
    show(m_leftCountrySceneObject, m_leftCountry, row.left);
    show(m_rightCountrySceneObject, m_rightCountry, row.right);
}

void CountrySelector::Select(const Ref<engine::Text>& country) const
{
    if (OnSelection && country) OnSelection(std::string(country->text));
}

void CountryComposer::SetupComposer(std::vector<CountryRow> rows, std::function<void(const std::string&)> onSelection)
{
    m_onSelection = std::move(onSelection);
    OnObjectsInitialised.Add(*this, &CountryComposer::HandOnSelection); // the elements may come later
    SetEntries(std::move(rows), true);
}

void CountryComposer::ClearComposer()
{
    OnObjectsInitialised.Remove(*this, &CountryComposer::HandOnSelection);
    Clear();
    m_onSelection = nullptr;
}

void CountryComposer::HandOnSelection()
{
    for (auto& element : Objects())
        if (auto selector = element.As<CountrySelector>(); selector && !selector->OnSelection)
            selector->OnSelection = m_onSelection;
}

// Opened without parameters it shows the countries all the same.
void CountrySelectionDialog::Show(const Value& parameters)
{
    DialogPage::Show(parameters);
    if (auto* given = parameters.As<CountrySelectionDialogParameters>())
        m_countrySelectionParameters = *given;
    else
        m_countrySelectionParameters = {EmailRegistrationCountryProvider().GetCountryNames(), nullptr};
    SortCountries(m_countrySelectionParameters.CountryNames);
    if (m_countryComposer)
        m_countryComposer->SetupComposer(GenerateLeftRightCountryList(m_countrySelectionParameters.CountryNames),
                                         [this](const std::string& name) { OnConfirmCountrySelection(name); });
}

void CountrySelectionDialog::HideComplete()
{
    DialogPage::HideComplete();
    if (m_countryComposer) m_countryComposer->ClearComposer();
    m_countrySelectionParameters = {};
}

void CountrySelectionDialog::OnConfirmCountrySelection(const std::string& name)
{
    if (auto& select = m_countrySelectionParameters.OnCountrySelection) select(name);
    Close();
}

} // namespace OstrelProject
