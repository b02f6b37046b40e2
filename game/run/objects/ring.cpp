#include "game/run/objects/ring.h"
#include "game/profile/progression/player_stats.h"
#include "game/run/lungeing.h"
#include "game/run/presentation/ring_audio.h"
#include "game/run/scoring.h"
#include "game/runner/team/team.h"
#include "game/util/assets.h"

namespace Velox::Rings {

DESCRIBE(Settings, AssetObject) { PRIVATE_MEMBERS(m_ringYOffset, m_streakCullDistance, m_ringScale, m_animationSpeed) }

const Settings& Settings::Get()
{
    static Session<Asset<Settings>> s_settings([] {
        auto authored = Assets::Load<Settings>();
        return authored ? authored : Asset<Settings>(std::make_shared<Settings>());
    });
    return **s_settings;
}
Vector3 Settings::Scale(Ring::Type type) const
{
    return size_t(type) < m_ringScale.size() ? m_ringScale[size_t(type)] : Vector3(1, 1, 1);
}
float Settings::AnimationSpeed(Ring::Type type) const
{
    return size_t(type) < m_animationSpeed.size() ? m_animationSpeed[size_t(type)] : 25;
}

Ring::Type Ring::RingType() const
{
    if (m_type != Type::Blue) return m_type;
    auto lunge = Lungeing::Instance();
    return lunge && lunge->IsLungeing() ? Type::Gold : Type::Blue;
}

static void Score(ScoreCriteria criteria)
{
    if (auto scoring = Scoring::Instance()) scoring->AddScore(criteria, 1);
}

static void CollectGold(const Ring& ring, const Ref<Character>& runner)
{
    Audio::RingCollected();
    Score(ScoreCriteria::RingsCollected);
    auto stats = PlayerStats::Instance();
    if (ring.m_magnetized && stats) stats->IncreaseStatBy(GenericPlayerStat::RingsCollectedWithMagnet, 1);
    if (runner) runner->m_animationController.RingCollected();
}
static void CollectOrb(const Ref<Character>& runner)
{
    Audio::OrbCollected();
    Score(ScoreCriteria::OrbsCollected);
    if (!runner) return;
    runner->m_animationController.OrbCollected();
    if (auto lunge = Lungeing::Instance()) lunge->IncreaseCharge(runner->LungeingChargePerRing());
}

bool Ring::CheckCollection(Vector3 previousPosition, Vector3 currentPosition)
{
    constexpr float kReach = 0.9f;
    Vector3 above = m_up * Settings::Get().Offset();
    Vector3 before = m_position - previousPosition - above, now = m_position - currentPosition - above;
    // Within the ball around his last step, however long that was, or close to him.
    if (Dot(before, now) > 0 && Dot(now, now) > kReach * kReach) return false;
    Active = false;
    auto team = Velox::Player::Team::Instance();
    auto runner = team ? team->CurrentCharacter() : nullptr;
    if (RingType() == Type::Gold) CollectGold(*this, runner);
    if (RingType() == Type::Blue) CollectOrb(runner);
    return true;
}

void Ring::Magnetize(float seconds)
{
    m_magnetized = true;
    m_originalPosition = m_position;
    m_timeMoving = 0;
    m_attractionTime = 1 / seconds;
}
void Ring::MoveToRunner(Vector3 runner, float seconds)
{
    m_timeMoving += seconds;
    Vector3 target = runner + Vector3(0, Settings::Get().Offset(), 0);
    m_position = Lerp(m_originalPosition, target, std::clamp(m_timeMoving * m_attractionTime, 0.f, 1.f));
}

} // namespace Velox::Rings
