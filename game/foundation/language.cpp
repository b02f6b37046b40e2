/*
 * Finds the game's texts by the CRC of their names, and writes numbers with the language's
 * separators. QXLanguageStrings loads a table when it starts and falls back to English_UK; the
 * QXStrings in it answers from a map built out of two parallel lists, with live texts taking
 * precedence. QXLanguage holds the session's references, where the strings and utilities enter
 * themselves in OnStart. The separators are texts too, so a table should be there before the first
 * number is formatted.
 */
#include "game/foundation/language.h"
#include "engine/content/resources.h"
#include "game/core/crc32.h"
#include "game/core/output.h"
#include "game/foundation/language_string_identifier.h"

namespace Ostrel::Localisation {

DESCRIBE(QXStrings, Component) { MEMBERS(m_identifiers, m_contents) }
DESCRIBE(QXLanguageStrings, Component) { MEMBERS(m_stringFile, ReloadAll, ResetAll) }
DESCRIBE(QXLanguageUtilities, Component) { MEMBERS(m_separatorStringID, m_decimalSeparatorStringID) }
DESCRIBE(QXLanguageFontManager, SingletonComponent) { MEMBERS(m_baseFonts) }

// --- one table -------------------------------------------------------------------------------------------------------

std::string_view QXStrings::GetStringID(std::string_view name)
{
    // Line ends are cut only at the back, blanks on both sides: " YES\r\n" becomes "YES". The
    // table's names and the names asked for both pass through here, so that they give the same
    // CRC.
    while (!name.empty() && std::string_view("\r\n ").find(name.back()) != std::string_view::npos)
        name.remove_suffix(1);
    while (name.starts_with(' ')) name.remove_prefix(1);
    return name;
}
uint32_t QXStrings::CalculateIdentifier(std::string_view stringFile) { return QXCRC32::Generate(stringFile); }

void QXStrings::GenerateStringLookUp(bool force)
{
    // Without names the map is never made, and lookups by name or CRC answer kNotLoaded.
    if (m_identifiers.empty() || (m_strings && !force)) return;
    m_strings.emplace();
    m_strings->reserve(m_identifiers.size());
    // Stops at the end of the shorter list. If two names give the same CRC, the later text wins.
    for (size_t i = 0; i < m_identifiers.size() && i < m_contents.size(); ++i)
        (*m_strings)[QXCRC32::Generate(GetStringID(m_identifiers[i]))] = m_contents[i];
}

static constexpr const char* kNotLoaded = "Localisation file not loaded";

std::string QXStrings::GetString(std::string_view id) const
{
    if (!m_strings) return kNotLoaded;
    if (id.empty()) return "";
    auto key = GetStringID(id);
    uint32_t crc = QXCRC32::Generate(key);
    // By name a live text counts even where the table has none.
    if (m_liveStrings)
        if (auto live = m_liveStrings->GetString(key, crc)) return *live;
    return GetString(crc);
}
std::string QXStrings::GetString(LanguageStringIdentifier id) const
{
    // None gives an empty text even when no table is loaded.
    return id == LanguageStringIdentifier::None ? "" : GetString(uint32_t(id));
}
std::string QXStrings::GetString(uint32_t crc) const
{
    if (!m_strings) return kNotLoaded;
    auto text = m_strings->find(crc);
    // Comes before the live texts: by CRC alone, one of them counts only if the table knows the
    // CRC as well.
    if (text == m_strings->end()) return "CRC: " + ToText(crc) + " NOT FOUND";
    if (m_liveStrings)
        if (auto live = m_liveStrings->GetString(crc)) return *live;
    return text->second;
}

// --- the table in use ------------------------------------------------------------------------------------------------

static Session<bool> s_isLoaded;
bool QXLanguageStrings::IsLoaded() { return *s_isLoaded; }

void QXLanguageStrings::OnStart()
{
    QXLanguage::SetStrings(this);
    ReloadAll();
}
void QXLanguageStrings::ReloadAll()
{
    // Needed because a load that finds no file leaves m_table as it was, and the old language
    // would stay in use.
    ResetAll();
    if (auto state = QXLanguage::State()) LoadAllStringFiles(state->CurrentLanguage());
}

void QXLanguageStrings::LoadAllStringFiles(QXLanguageState::Language language)
{
    auto load = [this](QXLanguageState::Language one) {
        std::string path =
            std::string(QXStrings::LocalisationResourcePath) + m_stringFile + "_" + std::string(NameOf(one));
        // A table is kept only if it is whole. Otherwise m_table ends up empty, which is the sign
        // for trying English_UK below.
        if (auto table = Resources::Load<Template>(path)) m_table = table;
        auto strings = Table();
        if (strings && strings->IsWhole()) return strings->GenerateStringLookUp(false);
        if (strings) QXOutput::LogError(path + ": names and texts must be as many");
        m_table = nullptr;
    };
    load(language);
    if (!Table()) load(QXLanguageState::Language::English_UK); // the log tells what is wrong with the other one
    s_isLoaded = true;
}

void QXLanguageStrings::SetLiveStrings(std::shared_ptr<const QXLiveStrings> liveStrings)
{
    // The live texts are handed to the table in use and not kept here, so without a table the call
    // has no effect.
    if (auto strings = Table()) strings->SetLiveStrings(std::move(liveStrings));
}
void QXLanguageStrings::OverridesAppliedHandler()
{
    // Forced, because the map holds copies of the texts and would otherwise keep the old ones.
    if (auto strings = Table()) strings->GenerateStringLookUp(true);
}

// --- numbers ---------------------------------------------------------------------------------------------------------

void QXLanguageUtilities::OnStart() { QXLanguage::SetUtilities(this); }

// The first call settles the separators. If it comes before there is a table, both are empty and
// remain so.
const NumberStyle& QXLanguageUtilities::NumberFormatter()
{
    if (!m_numberFormatter) {
        auto look = [](const std::string& name) {
            auto strings = QXLanguage::Strings();
            std::string text = strings ? strings->GetString(name).value_or("") : "";
            return text == "*" ? " " : text; // a blank would be lost in the tables
        };
        m_separator = look(m_separatorStringID);
        m_decimalSeparator = look(m_decimalSeparatorStringID);
        m_numberFormatter = NumberStyle{.point = m_decimalSeparator, .group = m_separator};
    }
    return *m_numberFormatter;
}
std::string QXLanguageUtilities::FormatNumber(int64_t number, int decimalPlaces)
{
    std::string text = ToGrouped(number, NumberFormatter());
    // A whole number has no fraction to show, so the places are filled with zeros: 5 with two
    // places and the point "." gives "5.00". Zero or fewer places add nothing.
    if (decimalPlaces > 0) text += std::string(NumberFormatter().point) + std::string(size_t(decimalPlaces), '0');
    return text;
}
std::string QXLanguageUtilities::FormatNumber(double number, int decimalPlaces)
{
    return ToGrouped(number, decimalPlaces, NumberFormatter());
}

// --- where everybody finds them --------------------------------------------------------------------------------------

namespace {
struct Parts {
    Ref<QXLanguageState> state;
    Ref<QXLanguageStrings> strings;
    Ref<QXLanguageUtilities> utilities;
    // The object on which FindLanguageBehaviour last found a component by searching. It is asked
    // first the next time, before another search.
    Ref<SceneObject> object;
};
Session<Parts> s_parts;
} // namespace

Ref<QXLanguageState> QXLanguage::State() { return s_parts->state; }
Ref<QXLanguageStrings> QXLanguage::Strings() { return s_parts->strings; }
Ref<QXLanguageUtilities> QXLanguage::Utilities() { return s_parts->utilities; }
void QXLanguage::SetState(QXLanguageState* state) { s_parts->state = state; }
void QXLanguage::SetStrings(QXLanguageStrings* strings) { s_parts->strings = strings; }
void QXLanguage::SetUtilities(QXLanguageUtilities* utilities) { s_parts->utilities = utilities; }
// Returned by reference, because FindLanguageBehaviour also stores the object it finds through it.
Ref<SceneObject>& QXLanguage::LanguageObject() { return s_parts->object; }

} // namespace Ostrel::Localisation
