// Texts on labels without code of their own page. Both components sit beside the label's Text.
//
//     label->Get<QXLocalisedString>()->FormatString(price); // "Buy for {0}"
#pragma once
#include "engine/base/format.h"
#include "engine/ui/text.h"
#include "game/foundation/language.h"
#include "game/foundation/platform.h"

namespace Ostrel::Localisation {

class QXLocalisedString : public Component {
    TYPE(QXLocalisedString)
public:
    enum class State { Start, Update }; // to show the text in any case, or only when it is another one

    LanguageStringIdentifier GetStringID() const { return m_stringID; }
    void SetStringID(LanguageStringIdentifier stringID) { m_stringID = stringID; } // shown from the next frame on
    void UpdateString(LanguageStringIdentifier stringID = {});                     // at once

    // Stays until another text is shown; that one is not formatted. Nothing before the component was first enabled.
    template<class... A> void FormatString(const A&... args)
    {
        if (m_targetLabel) m_targetLabel->text = Format(Text(), args...);
    }
    // For all texts that are shown from now on. On a label made in this frame also for its first one.
    template<class... A> void FormatStringOnFirstFrame(const A&... args)
    {
        m_format = [... kept = Kept(args)](std::string_view text) { return Format(text, kept...); };
        if (m_isFirstFrame) UpdateTarget(State::Start);
    }
    virtual void UpdateTarget(State currentState);

    void OnEnable() override;
    void OnFrame() override
    {
        m_isFirstFrame = false;
        UpdateTarget(State::Update);
    }

protected:
    Ref<engine::Text> m_targetLabel;

private:
    template<class T> static auto Kept(const T& value)
    {
        if constexpr (std::is_convertible_v<const T&, std::string_view>)
            return std::string(std::string_view(value));
        else
            return value;
    }
    std::string Text() const
    {
        auto strings = QXLanguage::Strings();
        return strings ? strings->GetString(m_stringID).value_or("") : "";
    }

    LanguageStringIdentifier m_stringID{}, m_oldStringID{};
    std::function<std::string(std::string_view)> m_format;
    bool m_isFirstFrame = true;
};
ENUM(QXLocalisedString::State, Start, Update)

// One of several texts, drawn by chance: tips beside a loading bar.
class QXLocalisedMultiString : public Component {
    TYPE(QXLocalisedMultiString)
public:
    struct PlatformStringFilter {
        OstrelProject::Platform::PlatformFlag m_excludePlatforms{}; // one or several
        std::vector<LanguageStringIdentifier> m_stringIDs;          // that these must not show
    };
    void OnEnable() override;
    void OnFrame() override
    {
        if (!m_stringSet) Update();
    }

private:
    void Update();
    std::vector<LanguageStringIdentifier> Available() const;

    std::vector<LanguageStringIdentifier> m_stringIDs;
    std::vector<PlatformStringFilter> m_platformExcludes; // the first one that names this edition counts
    Ref<engine::Text> m_targetLabel;
    bool m_stringSet = false;
};
RECORD(QXLocalisedMultiString::PlatformStringFilter, m_excludePlatforms, m_stringIDs)

} // namespace Ostrel::Localisation

namespace Krell {
using Ostrel::Localisation::QXLocalisedString;
}
