// PowerUp: something to pick up. Its template names a fixed type or a random family; either way it is a chance and not
// a promise, see PowerUpManager.
#pragma once
#include "game/track/object_kinds.h"
#include "game/util/visitor.h"
#include "game/views/power_up_type.h"

namespace Krell {

class PowerUp : public Component, public Visitable, public SideTrackEntrance {
    TYPE(PowerUp)
public:
    using Type = PowerUpType;

    static Ref<PowerUp> Spawn(PowerUp& source, const ObjectPlacement& placement);
    static void Despawn(PowerUp& powerUp);
    void Collect() { Owner().SetActive(false); }
    std::optional<Track::Type> LeadsTo() const override;
    void Accept(Visitor& visitor) override { visitor.Visit(*this); }
    void OnFrame() override;

    Type m_powerUpType = Type::RandomPowerUp; // of a spawned one: what it has become
    bool m_randomIncludesGrapnel = true, m_randomIncludesMagnet = true, m_randomIncludesShield = true;
    bool m_randomIncludesScoreDoubler = true;
    bool m_alwaysSpawnSuringFTUEIfNotRandom = false;
    // Children, one for each type that can show up; any may be missing.
    Ref<SceneObject> m_magnetModel, m_smashModeModel, m_shieldModel, m_ringsSmallModel, m_ringsLargeModel, m_grnModel,
        m_grapnelModel, m_orbMagnetModel, m_scoreDoublerModel;

private:
    std::optional<Type> ChooseType(bool isMainTrack) const;
    void ShowCompanionEffect(bool active) const; // of the companion that made this kind more likely
    void ShowModel();
    Ref<SceneObject> m_shownModel;
};

} // namespace Krell
