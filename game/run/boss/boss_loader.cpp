#include "game/run/boss/boss_loader.h"
#include "engine/content/resources.h"
#include "engine/log/log.h"

namespace Krell {

DESCRIBE(BossLoader, SingletonComponent) { READONLY(IsBossLoaded, IsBossLoaded) }

Asset<Template> BossLoader::Load() { return Resources::Load<Template>("Boss/Vorbald/s_boss_Vorbald"); }

Routine BossLoader::LoadBoss(bool)
{
    UnLoadBoss();
    co_await NextFrame();
    if (auto source = Load())
        m_currentBoss = &Copy(source, &Owner());
    else
        Log::Error("There is no boss to load: the run goes on without.");
}

void BossLoader::UnLoadBoss()
{
    if (m_currentBoss) Destroy(*m_currentBoss);
    m_currentBoss = nullptr;
}

Ref<Velox::Utils::SpeedDescriptor> BossLoader::GetSpeedDescriptor() const
{
    return m_currentBoss ? m_currentBoss->GetBelow<Velox::Utils::SpeedDescriptor>(true) : nullptr;
}

} // namespace Krell
