// The dialog in which players choose their country: two names a row, the most frequent countries first.
#pragma once
#include "engine/ui/text.h"
#include "game/ui/gui_group.h"
#include "game/ui/widgets/recycling_list.h"

namespace OstrelProject {
using namespace engine;
using Krell::DialogPage;

// One line of the list. With both sides empty it is a gap, as CountrySelector then hides both
// halves.
struct CountryRow {
    std::string left, right; // empty: nothing there
    bool operator==(const CountryRow&) const = default;
};
// In pairs; behind the frequent ones a row stays empty.
std::vector<CountryRow> GenerateLeftRightCountryList(const std::vector<std::string>& names);

class CountrySelector : public Ostrel::UI::QXRecyclingScrollRectElement<CountryRow> {
    TYPE(CountrySelector)
public:
    // Empty until the composer hands it on; until then a tap does nothing.
    std::function<void(const std::string&)> OnSelection;

    void Initialise(const CountryRow& row) override;
    void Action_SelectLeftCountry() { Select(m_leftCountry); }
    void Action_SelectRightCountry() { Select(m_rightCountry); }

private:
    void Select(const Ref<engine::Text>& country) const;
    // The labels are also the source of the answer: Select reports the text they show.
    Ref<engine::Text> m_leftCountry, m_rightCountry;
    // The halves of the row, switched off when their name is empty.
    Ref<SceneObject> m_leftCountrySceneObject, m_rightCountrySceneObject;
};

class CountryComposer : public Ostrel::UI::QXVerticalRecyclingScrollRect<CountrySelector, CountryRow> {
    TYPE(CountryComposer)
public:
    void SetupComposer(std::vector<CountryRow> rows, std::function<void(const std::string&)> onSelection);
    void ClearComposer();

private:
    void HandOnSelection();
    // Kept for elements that are made after SetupComposer has returned.
    std::function<void(const std::string&)> m_onSelection;
};

class CountrySelectionDialog : public DialogPage {
    TYPE(CountrySelectionDialog)
public:
    struct CountrySelectionDialogParameters {
        std::vector<std::string> CountryNames;
        // May be null; a choice then just closes the dialog.
        std::function<void(const std::string&)> OnCountrySelection;
    };
    void Show(const Value& parameters = {}) override;
    void HideComplete() override;

private:
    void OnConfirmCountrySelection(const std::string& name);
    // May be null, so Show and HideComplete test it first.
    Ref<CountryComposer> m_countryComposer;
    // Filled by Show and emptied by HideComplete, which also releases what the callback holds.
    CountrySelectionDialogParameters m_countrySelectionParameters;
};

} // namespace OstrelProject
