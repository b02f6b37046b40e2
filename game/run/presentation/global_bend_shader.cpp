#include "game/run/presentation/global_bend_shader.h"
#include "engine/app/random.h"
#include "engine/objects/template.h"
#include "engine/render/render_settings.h"
#include "game/foundation/device_classes.h"
#include "game/foundation/event_dispatch.h"
#include "game/track/tracks_manager.h"

namespace Krell {

DESCRIBE(GlobalBendShader, SingletonComponent)
{
    MEMBERS(HorizontalOffset, VerticalOffset, DistanceOffset, SpeedMultiplier)
    PRIVATE_MEMBERS(Event_ResetRunning)
}

// --- life ------------------------------------------------------------------------------------------------------------

void GlobalBendShader::OnCreate()
{
    SceneSingleton::OnCreate();
    m_animator = Get<ClipPlayer>();
    if (m_animator) m_defaultClips = m_animator->clips;
}

void GlobalBendShader::OnStart()
{
    QXEventDispatch::RegisterInterest("ResetRunning", this, QXEventDispatch::Priority::Highest);
    StopAndRegenerate(nullptr);
    m_zoneLoaded = TrackResourcesManager::OnZoneLoaded([this](auto& zone) { StopAndRegenerate(zone.m_bendAnimation); });
}

void GlobalBendShader::Event_ResetRunning()
{
    if (m_animator) m_animator->Stop();
    m_firstAnimInRunStarted = false;
}

// --- clips -----------------------------------------------------------------------------------------------------------

void GlobalBendShader::StopAndRegenerate(const Asset<Template>& animation)
{
    if (!m_animator) return;
    m_animator->Stop();
    for (auto& name : m_allAnimationNames) m_animator->Remove(name);
    m_originalAnimationState = nullptr;
    auto source = animation ? animation->Get<ClipPlayer>() : nullptr;
    for (auto& clip : source ? source->clips : m_defaultClips)
        if (clip) m_animator->Add(clip);
    m_allAnimationNames.clear();
    for (auto& state : m_animator->States()) m_allAnimationNames.push_back(state->Name());
    GenerateClipsForDifficulty(m_currentDiff);
}

void GlobalBendShader::GenerateClipsForDifficulty(int difficulty)
{
    std::string own = "_" + std::to_string(difficulty);
    m_currentDifficultyAnimationNames.clear();
    for (auto& name : m_allAnimationNames)
        if (name.ends_with(own) || name.ends_with("_X")) m_currentDifficultyAnimationNames.push_back(name);
    if (m_animator && !m_currentDifficultyAnimationNames.empty())
        m_animator->clip = m_animator->Find(m_currentDifficultyAnimationNames[0])->GetClip();
}

void GlobalBendShader::PlayNext()
{
    if (m_currentDifficultyAnimationNames.empty()) return; // the bend stays as it is
    auto& name = *Random::Pick(m_currentDifficultyAnimationNames);
    m_animator->Rewind();
    auto state = m_animator->Find(name);
    if (!std::exchange(m_firstAnimInRunStarted, true)) {
        m_originalAnimationState = state;
        state->time = state->Length() / 2;
    }
    m_animator->Play(name);
}

// --- each frame ------------------------------------------------------------------------------------------------------

void GlobalBendShader::OnFrame()
{
    Publish();
    auto manager = TracksManager::Instance();
    auto runner = RunnerView::Current();
    if (!manager || !runner || !m_animator) return;
    if (int difficulty = int(manager->GetDifficultyAtCharacterPoint()); difficulty != m_currentDiff) {
        m_currentDiff = difficulty;
        GenerateClipsForDifficulty(difficulty);
    }
    float speed = SpeedMultiplier * runner->GetMovementSpeedMultiplier();
    if (m_originalAnimationState) m_originalAnimationState->speed = speed;
    if (speed != 0 && !m_animator->IsPlaying()) PlayNext();
}

void GlobalBendShader::Publish() const
{
    auto& rendering = Rendering();
    rendering.SetVector("_FogParameters", {FogStartDistance, 1 / std::max(1.f, FogFadeDistance), 0, 0});
    rendering.SetColour("_FogColor", FogColour);
    bool bends = SupportedFeatures::IsFeatureSupported(SupportedFeatures::FeatureType::TrackBendShader);
    rendering.SetKeyword("TRACKBEND_ON", bends);
    if (bends) rendering.SetVector("_Bend", {HorizontalOffset, VerticalOffset, 1 / DistanceOffset, 0});
}

} // namespace Krell
