// QXLanguage: the texts of the game in the current language.
//
//     label->SetText(QXLanguage::Strings()->GetString(LanguageStringIdentifier::ACTION_YES));
//
// Texts of the server take precedence while they are attached. What is missing shows as "CRC: ... NOT FOUND".
#pragma once
#include "engine/base/number.h"
#include "game/core/scene_singleton.h"
#include "game/foundation/language_state.h"
#include "game/foundation/live_strings.h"
#include "game/foundation/long_enumerations.h"

namespace Ostrel::Localisation {

// The texts of one language, on the root of its table.
class QXStrings : public Component {
    TYPE(QXStrings)
public:
    static constexpr std::string_view LocalisationResourcePath = "Language Strings/";

    std::string GetString(std::string_view id) const;
    std::string GetString(LanguageStringIdentifier id) const;
    std::string GetString(uint32_t crc) const;
    static uint32_t CalculateIdentifier(std::string_view stringFile);
    static std::string_view GetStringID(std::string_view name); // without blanks around it

    bool IsWhole() const { return !m_identifiers.empty() && m_identifiers.size() == m_contents.size(); }
    void GenerateStringLookUp(bool force);
    void SetLiveStrings(std::shared_ptr<const QXLiveStrings> liveStrings) { m_liveStrings = std::move(liveStrings); }

    void OnCreate() override { GenerateStringLookUp(false); }

private:
    std::vector<std::string> m_identifiers, m_contents; // name i has text i
    std::optional<std::unordered_map<uint32_t, std::string>> m_strings;
    std::shared_ptr<const QXLiveStrings> m_liveStrings;
};

// Loads the table of the current language.
class QXLanguageStrings : public Component {
    TYPE(QXLanguageStrings)
public:
    static bool IsLoaded(); // once the first load has been tried, whether or not there was a table
    const std::string& StringFile() const { return m_stringFile; }

    // None without a table.
    std::optional<std::string> GetString(LanguageStringIdentifier id) const { return Find(id); }
    std::optional<std::string> GetString(std::string_view name) const { return Find(name); }

    void SetLiveStrings(std::shared_ptr<const QXLiveStrings> liveStrings);
    void ReloadAll();
    void ResetAll() { m_table = nullptr; }
    void LoadAllStringFiles(QXLanguageState::Language language);
    void OverridesAppliedHandler();

    void OnStart() override;

private:
    template<class K> std::optional<std::string> Find(K key) const
    {
        auto strings = Table();
        return strings ? std::optional(strings->GetString(key)) : std::nullopt;
    }
    Ref<QXStrings> Table() const { return m_table ? m_table->Get<QXStrings>() : Ref<QXStrings>(); }
    std::string m_stringFile;
    Asset<Template> m_table;
};

// Numbers with the language's separators.
class QXLanguageUtilities : public Component {
    TYPE(QXLanguageUtilities)
public:
    std::string FormatNumber(int64_t number, int decimalPlaces = 0);
    std::string FormatNumber(double number, int decimalPlaces = 0);

    const NumberStyle& NumberFormatter(); // made once: a later change of language does not count

    void OnStart() override;

private:
    std::string m_separatorStringID, m_decimalSeparatorStringID;
    std::string m_separator, m_decimalSeparator;
    std::optional<NumberStyle> m_numberFormatter;
};

class QXLanguageFontManager : public SceneSingleton<QXLanguageFontManager> {
    TYPE(QXLanguageFontManager)
private:
    std::vector<std::string> m_baseFonts;
};

class QXLanguage {
public:
    static Ref<QXLanguageState> State();
    static Ref<QXLanguageStrings> Strings();
    static Ref<QXLanguageUtilities> Utilities();
    static void SetState(QXLanguageState* state);
    static void SetStrings(QXLanguageStrings* strings);
    static void SetUtilities(QXLanguageUtilities* utilities);

    // A component of the language object.
    template<class T> static Ref<T> FindLanguageBehaviour()
    {
        auto& object = LanguageObject();
        if (object)
            if (auto found = object->Get<T>()) return found;
        auto found = Objects::FindFirst<T>();
        if (found) object = &found->Owner();
        return found;
    }

private:
    static Ref<SceneObject>& LanguageObject();
};

} // namespace Ostrel::Localisation

namespace Krell {
using Ostrel::Localisation::LanguageStringIdentifier;
using Ostrel::Localisation::QXLanguage;
using Ostrel::Localisation::QXLanguageStrings;
} // namespace Krell
