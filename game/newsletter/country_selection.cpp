/*
 * Shows countries in a recycled list, two names to a row, and carries the name a player taps back
 * to whoever opened the dialog. The dialog's Show pairs the names into rows and gives them to the
 * composer together with a callback. The composer hands that callback to its elements, and an
 * element calls it with the text of the tapped label. HideComplete empties the list and the
 * parameters again.
 */
#include "game/newsletter/country_selection.h"
#include "game/newsletter/country_provider.h"

namespace OstrelProject {

DESCRIBE(CountrySelector, Ostrel::UI::QXRecyclingElement)
{
    MEMBERS(m_leftCountry, m_rightCountry, m_leftCountrySceneObject, m_rightCountrySceneObject,
            Action_SelectLeftCountry, Action_SelectRightCountry)
}
DESCRIBE(CountryComposer, Ostrel::UI::QXVerticalRecyclingList) {}
DESCRIBE(CountrySelectionDialog, DialogPage) { MEMBERS(m_countryComposer) }

std::vector<CountryRow> GenerateLeftRightCountryList(const std::vector<std::string>& names)
{
    constexpr size_t frequent = EmailRegistrationCountryProvider::NumFrequentOnes;
    std::vector<CountryRow> rows;
    // Were frequent 3, five names would give (0, 1), (2, empty), an empty row, (3, 4). The third
    // name stands alone so that no pair straddles the border and i lands on frequent exactly.
    for (size_t i = 0; i < names.size();) {
        bool isAlone = i + 1 == frequent || i + 1 == names.size();
        rows.push_back({names[i], isAlone ? "" : names[i + 1]});
        i += isAlone ? 1 : 2;
        if (i == frequent) rows.emplace_back();
    }
    return rows;
}

void CountrySelector::Initialise(const CountryRow& row)
{
    // An element is reused for other rows, so the empty half has to be set as well, or an old name
    // would stay.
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
    // Stored before SetEntries, because HandOnSelection copies it as soon as elements exist.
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
    // An element that has a callback keeps it. The dialog's callback looks up its parameters when
    // called, so an older copy serves as well.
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
    // Called before Close, since HideComplete empties the parameters that hold this callback.
    if (auto& select = m_countrySelectionParameters.OnCountrySelection) select(name);
    Close();
}

} // namespace OstrelProject
