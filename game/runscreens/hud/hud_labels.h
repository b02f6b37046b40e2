// Small labels over a run.
//
// DistanceRunLabel: how far the runner has come; the HUD writes it.
// ComboScoreLabel: what one hit of a combo brought; shows its score each time it is switched on.
// GarnetRingsLabel: how many premium rings of today's were found.
// GenericTextBox: a page that shows a text.
#pragma once
#include "engine/ui/text.h"
#include "game/core/scene_singleton.h"
#include "game/ui/gui_group.h"
#include "game/ui/property_reference.h"

namespace Krell {

class DistanceRunLabel : public SceneSingleton<DistanceRunLabel> {
    TYPE(DistanceRunLabel)
public:
    std::string Distance;
    void Deactivate() { Owner().SetActive(false); }
};

class ComboScoreLabel : public Component {
    TYPE(ComboScoreLabel)
public:
    std::string Score;
    void Deactivate() { Owner().SetActive(false); }
    void OnCreate() override { m_text = Get<Text>(); }
    void OnEnable() override;

private:
    Ref<Text> m_text;
};

class GarnetRingsLabel : public Component {
    TYPE(GarnetRingsLabel)
public:
    void UpdateText();
    void OnEnable() override;

private:
    Ref<Text> m_Text;
};

class GenericTextBox : public OverlayPage {
    TYPE(GenericTextBox)
public:
    void SetText(const std::string& text) { m_textProperty.Set(Value(text)); }

private:
    PropertyReference m_textProperty;
};

} // namespace Krell
