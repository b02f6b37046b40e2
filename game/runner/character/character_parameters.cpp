#include "game/runner/character/character_parameters.h"
#include "game/runner/character/grapnel_controller.h"
#include "game/runner/track_runner.h"

namespace Velox::Player {

DESCRIBE(CharacterDefaultParameters, SingletonComponent)
{
    MEMBERS(m_characterParameters, m_mainTrackMovementControllerParameters, m_animationControllerParameters,
            m_characterSwapControllerParameters, m_grapnelControllerParameters, m_invincibilityParameters,
            m_characterCollidables)
}
DESCRIBE(CharacterParametersOverride, Component) { MEMBERS(m_characterParameters) }
DESCRIBE(MainTrackMovementControllerParametersOverride, Component) { MEMBERS(m_mainTrackMovementParameters) }
DESCRIBE(AnimationControllerParametersOverride, Component) { MEMBERS(m_animationParameters) }
DESCRIBE(CharacterSwapControllerParametersOverride, Component) { MEMBERS(m_characterSwapParameters) }
DESCRIBE(GrapnelControllerParametersOverride, Component) { MEMBERS(m_grapnelParameters) }
DESCRIBE(InvincibilityParametersOverride, Component) { MEMBERS(m_invincibilityParameters) }

void CharacterDefaultParameters::OnCreate()
{
    SceneSingleton::OnCreate();
    if (Instance() != this) return;
    TrackRunner::s_fallUnderTrack = m_characterParameters.m_fallUnderTrack;
    auto& beam = m_grapnelControllerParameters;
    *RunnerView::s_beamDefaults = {
        .hangingDistance = beam.m_grapnelHangingDistance,
        .pullTime = beam.m_grapnelLaunchTime + beam.m_grapnelLaunchPull,
        .length = [] { return GrapnelController::TrackLength(Instance()->m_grapnelControllerParameters); }};
}

template<class Set, class Override>
static std::pair<Ref<Component>, const Set*> Choose(const SceneObject& character, Set Override::*own,
                                                    Set CharacterDefaultParameters::*shared)
{
    if (auto found = character.GetBelow<Override>(true)) return {found, &(*found.*own)};
    auto defaults = CharacterDefaultParameters::Instance();
    if (!defaults) throw std::logic_error("A character needs CharacterDefaultParameters in one of the loaded scenes");
    return {defaults, &(*defaults.*shared)};
}

#define SET_(Set, Override, own, shared)                                                                               \
    template<> ParametersOf<Set>::ParametersOf(const SceneObject& character)                                           \
    {                                                                                                                  \
        std::tie(m_keeper, m_set) = Choose(character, &Override::own, &CharacterDefaultParameters::shared);            \
    }
SET_(CharacterParameters, CharacterParametersOverride, m_characterParameters, m_characterParameters)
SET_(MainTrackMovementControllerParameters, MainTrackMovementControllerParametersOverride,
     m_mainTrackMovementParameters, m_mainTrackMovementControllerParameters)
SET_(AnimationControllerParameters, AnimationControllerParametersOverride, m_animationParameters,
     m_animationControllerParameters)
SET_(CharacterSwapControllerParameters, CharacterSwapControllerParametersOverride, m_characterSwapParameters,
     m_characterSwapControllerParameters)
SET_(GrapnelControllerParameters, GrapnelControllerParametersOverride, m_grapnelParameters,
     m_grapnelControllerParameters)
SET_(InvincibilityParameters, InvincibilityParametersOverride, m_invincibilityParameters, m_invincibilityParameters)
#undef SET_

} // namespace Velox::Player
