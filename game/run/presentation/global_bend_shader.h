// GlobalBendShader: lets the straight track look curved, and hands bend and fog to all shaders. The bend is moved by
// clips of the zone, which animate the two offsets; they are played at the runner's pace.
//
// A clip whose name ends in "_3" belongs to difficulty 3, one that ends in "_X" to all.
#pragma once
#include "engine/animation/clip_player.h"
#include "engine/maths/colour.h"
#include "game/core/scene_singleton.h"

namespace Krell {

class GlobalBendShader : public SceneSingleton<GlobalBendShader> {
    TYPE(GlobalBendShader)
public:
    float HorizontalOffset = 0, VerticalOffset = 0; // units aside and up at a distance of ten times the DistanceOffset
    float DistanceOffset = 10;
    float SpeedMultiplier = 1;
    float FogStartDistance = 60, FogFadeDistance = 140;
    Colour FogColour{0.7f, 0.82f, 0.93f};

    void StopAndRegenerate(const Asset<Template>& animation); // none: the clips that its own ClipPlayer started with

    void OnCreate() override;
    void OnStart() override;
    void OnFrame() override;

private:
    void GenerateClipsForDifficulty(int difficulty);
    void Publish() const;
    void PlayNext();
    void Event_ResetRunning();

    Ref<ClipPlayer> m_animator;
    std::vector<Asset<Clip>> m_defaultClips;
    std::vector<std::string> m_allAnimationNames, m_currentDifficultyAnimationNames;
    int m_currentDiff = 1;
    Ref<ClipState> m_originalAnimationState; // of the run's first clip
    bool m_firstAnimInRunStarted = false;
    Connection m_zoneLoaded;
};

} // namespace Krell
