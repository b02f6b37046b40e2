/*
 * Loads the boss's template, puts a copy below this object and keeps his controller as the current
 * boss. LoadBoss clears away the old boss and his projectiles first, so a failed load leaves the
 * run with none.
 */
#include "game/run/boss/boss_loader.h"
#include "engine/content/resources.h"
#include "engine/log/log.h"
#include "game/profile/themes/theme_controller.h"

namespace Krell {

DESCRIBE(BossLoader, SingletonComponent) { READONLY(IsBossLoaded, IsBossLoaded) }

void BossLoader::OnStart()
{
    // The boss and his projectiles hang below this object, so an offset, turn or scale left on it
    // would carry over to them.
    Owner().SetLocalPosition({});
    Owner().SetLocalRotation({});
    Owner().SetLocalScale({1, 1, 1});
    m_projectilesHolder = &SceneObject::Create("Projectiles", &Owner());
}

Asset<Template> BossLoader::Load()
{
    const std::string folder = "Boss/Vorbald/", name = "s_boss_Vorbald";
    auto* theme = ThemeController::Instance().GetCurrentTheme(ThemeType::Boss);
    bool isSpecial = theme && !theme->m_identifier.empty() && theme->m_identifier != "default";
    // A theme without a boss of its own falls back on the usual template.
    auto special = isSpecial ? Resources::Load<Template>(folder + theme->m_identifier + "/" + name) : nullptr;
    return special ? special : Resources::Load<Template>(folder + name);
}

Routine BossLoader::LoadBoss(bool startBehaviour)
{
    UnLoadBoss();
    auto source = Load();
    // During this frame IsBossLoaded is false, as UnLoadBoss has already cleared the old boss.
    co_await NextFrame();
    if (!source) {
        Log::Error("There is no boss to load: the run goes on without.");
        co_return;
    }
    auto& boss = Copy(source, &Owner());
    boss.SetActive(true);
    m_currentBoss = boss.Get<BossController>();
    if (m_currentBoss) m_currentBoss->Initialise(startBehaviour);
}

void BossLoader::UnLoadBoss()
{
    if (m_currentBoss) Destroy(m_currentBoss->Owner());
    // Cleared at once, so that CurrentBoss gives null to whatever asks from now on.
    m_currentBoss = nullptr;
    if (!m_projectilesHolder) return;
    for (auto& mine : m_projectilesHolder->Children()) Destroy(*mine);
}

Ref<Velox::Utils::SpeedDescriptor> BossLoader::GetSpeedDescriptor() const
{
    return m_currentBoss ? m_currentBoss->GetBelow<Velox::Utils::SpeedDescriptor>(true) : nullptr;
}

} // namespace Krell
