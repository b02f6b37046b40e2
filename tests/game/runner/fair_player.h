// A player for tests: sees the track as a person does, plans a way through it, and swipes.
//
// He notices a thing some time after it has come into sight, and his thumb needs a moment between two swipes. For every
// lane and every unit of way ahead he works out, from the far end back, what it costs to get through from there:
// running on, a jump, a roll or a change of lanes. What remains deadly for him is unfair to people.
#pragma once
#include "engine/input/input.h"
#include "game/run/objects/enemy.h"
#include "game/run/objects/ring_streak.h"
#include "game/run/objects/track_furniture.h"
#include "game/runner/character/character.h"
#include "game/runner/movement/main_track_movement_controller.h"
#include "game/track/track_object.h"
#include "game/track/track_segment.h"
#include <map>
#include <numeric>

namespace Krell {

class FairPlayer {
public:
    using Character = Velox::Player::Character;
    double m_reaction = 0.3, m_betweenSwipes = 0.18; // seconds
    float m_greed = 0; // what a ring is worth to him, in lane changes; a hoop counts as ten

    // What he wants besides getting through, in lane changes, too.
    struct Wish {
        Vector3 place;
        float running = 0, jumping = 0, rolling = 0; // into it, or over it
    };
    std::function<std::vector<Wish>()> m_wishes;
    std::function<bool(const Component&)> m_runsInto; // on purpose
    float m_lovesJumps = 0, m_lovesRolls = 0, m_lovesLanes = 0;
    bool m_isDaring = false; // leaves a lane at the last moment

    // Once a frame.
    void Play(Character& runner, double now)
    {
        m_now = now;
        if (auto key = std::exchange(m_swipe, std::nullopt)) {
            Input::Feed(*key, true);
            Input::Feed(*key, false);
        }
        if (!runner.EnableInput() || !runner.TrackRunner() || !runner.CurrentTrack()) return;
        Look(runner);
        if (now < m_nextSwipe || runner.IsChangingLanes()) return;
        using State = Velox::Player::MainTrackMovementController::State;
        auto state = runner.m_MainTrackMovementController->CurrentState();
        bool isRolling = state == State::Rolling || state == State::LungePadding;
        Move move = Move::None;
        if (state == State::Jumping || state == State::Falling)
            move = SteerInTheAir(runner);
        else if (state == State::Running || state == State::RailGrinding || isRolling)
            move = Plan(runner);
        if (move == Move::None || (move == Move::Roll && isRolling)) return;
        constexpr Key keys[] = {Key::Escape, Key::Left, Key::Right, Key::Up, Key::Down};
        m_swipe = keys[int(move)];
        m_nextSwipe = now + m_betweenSwipes;
    }

private:
    enum class Move { None, Left, Right, Jump, Roll };
    enum Demand { Nothing = 0, ToJump = 1, ToDuck = 2, ToAvoid = 4, ToSmash = 8 }; // the last by a jump or a roll
    struct Danger {
        float from, to; // ahead of him
        int demand;
    };
    static constexpr int kSight = 64, kBeyond = 64; // units
    static constexpr float kEarly = 0.5f, kDeadly = 1000, kLane = 1.6f;

    // --- what he sees
    void Look(Character& runner)
    {
        for (auto& lane : m_dangers) lane.clear();
        m_seenBefore = std::exchange(m_seen, {});
        m_here = runner.BodyPosition().z;
        for (auto& segment : runner.CurrentTrack()->m_segments) {
            if (!segment) continue;
            for (int lane = 0; lane < TrackPiece::kLanes; ++lane) LookAtLane(*segment, lane);
            for (auto& object : segment->m_objects)
                if (auto enemy = object && object->Owner().IsActive() ? object->Get<Enemy>() : nullptr)
                    LookAtEnemy(*enemy, *object);
        }
        if ((m_greed != 0 || m_wishes) && m_now >= m_nextGlance) LookForPrizes(runner);
    }
    // Where they lie, by lane and unit of way.
    void LookForPrizes(Character& runner)
    {
        m_nextGlance = m_now + 0.1;
        m_rings = m_hoops = {};
        m_joys = {};
        auto note = [&](auto& prizes, Vector3 place, float worth = 1) {
            int ahead = int(place.z - m_here), lane = int(std::lround((place.x - runner.BodyPosition().x) / kLane));
            lane += int(runner.TrackRunner()->GetCurrentLane());
            if (ahead >= 0 && ahead < kSight && lane >= 0 && lane < TrackPiece::kLanes)
                prizes[size_t(lane)][size_t(ahead)] += worth;
        };
        for (auto& wish : m_wishes ? m_wishes() : std::vector<Wish>()) {
            note(m_joys[0], wish.place, wish.running);
            note(m_joys[1], wish.place, wish.jumping);
            note(m_joys[2], wish.place, wish.rolling);
        }
        for (auto& streak : Objects::FindAll<LightWeightRingStreak>())
            for (auto& ring : streak->m_ringPoints)
                if (ring.Active) note(m_rings, ring.m_position);
        for (auto& hoop : Objects::FindAll<Hoop>()) note(m_hoops, hoop->Owner().Position());
    }
    void LookAtLane(TrackSegment& segment, int lane)
    {
        auto piece = segment.m_pieces[size_t(lane)];
        float start = segment.Owner().Position().z;
        if (piece && piece->m_type == TrackPiece::Type::Gap)
            Notice(lane, start + 11.8f, start + 18.2f, ToJump, piece.Get());
        if (!piece && !segment.IsFork()) Notice(lane, start, start + 30, ToAvoid, &segment.m_pieces[size_t(lane)]);
        for (auto& obstacle : segment.m_obstacles) {
            using enum TrackObstacle::WayPast;
            if (!obstacle || !obstacle->Owner().IsActive() || !obstacle->BlocksLane(TrackPiece::Lane(lane))) continue;
            auto wayPast = TrackObstacle::WayPastKind(obstacle->m_type);
            if (wayPast == Through) continue;
            bool isLow = wayPast == Over, isHigh = wayPast == Under;
            float z = obstacle->Owner().Position().z;
            bool canDuck = isHigh && !(piece && piece->m_isRail);
            float from = segment.IsFork() ? start - 1 : z - 1; // nobody changes lanes on a fork
            Notice(lane, from, z + 1,
                   isLow     ? ToJump
                   : canDuck ? ToDuck
                             : ToAvoid,
                   obstacle.Get(), m_runsInto && m_runsInto(*obstacle));
        }
    }
    void LookAtEnemy(Enemy& enemy, TrackObject& object)
    {
        float z = enemy.Owner().Position().z, reach = enemy.m_kind == Enemy::Kind::BeeWithAttack ? 8 : 1.2f;
        if (object.m_lane >= TrackPiece::Lane::Any) return;
        Notice(int(object.m_lane), z - reach, z + 1.2f, reach > 2 ? ToAvoid : ToSmash, &enemy,
               m_runsInto && m_runsInto(enemy));
    }
    void Notice(int lane, float from, float to, int demand, const void* thing, bool isWelcome = false)
    {
        if (to < m_here || from > m_here + kSight) return;
        auto known = m_seenBefore.find(thing);
        double first = m_seen[thing] = known == m_seenBefore.end() ? m_now : known->second;
        if (m_now - first >= m_reaction && !isWelcome)
            m_dangers[size_t(lane)].push_back({from - m_here, to - m_here, demand});
    }

    // --- what he makes of it
    int Demands(int lane, float from, float to) const
    {
        int all = Nothing;
        for (auto& danger : m_dangers[size_t(lane)])
            if (danger.to > from && danger.from < to) all |= danger.demand;
        return all;
    }
    Move SteerInTheAir(Character& runner) const
    {
        float way = 0.65f * runner.CurrentActualSpeed();
        int lane = int(runner.TrackRunner()->GetTargetLane());
        if (!(Demands(lane, 0, way) & ToAvoid)) return Move::None;
        for (int side : {-1, 1})
            if (lane + side >= 0 && lane + side < TrackPiece::kLanes &&
                !(Demands(lane + side, -1, way) & (ToAvoid | ToDuck)))
                return side < 0 ? Move::Left : Move::Right;
        return Move::None;
    }
    Move Plan(Character& runner)
    {
        float speed = std::max(10.f, runner.CurrentActualSpeed());
        for (int ahead = kSight - 1; ahead >= 0; --ahead)
            for (int lane = 0; lane < TrackPiece::kLanes; ++lane)
                Weigh(lane, ahead, speed, runner.isOnRails() && ahead < 2);
        return m_moves[size_t(runner.TrackRunner()->GetTargetLane())][0];
    }
    // All moves rather sooner than later.
    void Weigh(int lane, int ahead, float speed, bool isOnRails)
    {
        float best = kDeadly + float(kSight - ahead), at = float(ahead);
        Move how = Move::None;
        auto consider = [&](Move move, int toLane, int way, float cost) {
            cost += m_costs[size_t(toLane)][size_t(ahead + way)];
            if (cost < best) best = cost, how = move;
        };
        if (!Demands(lane, at - kEarly, at + 1 + kEarly))
            consider(Move::None, lane, 1,
                     -m_greed * m_rings[size_t(lane)][size_t(ahead)] - m_joys[0][size_t(lane)][size_t(ahead)]);

        int jump = int(0.7f * speed + 0.5f), roll = int(0.78f * speed + 0.5f);
        float lift = 0.16f * speed; // on the ground at both ends
        if (!Demands(lane, at - 0.3f, at + lift) &&
            !Demands(lane, at + float(jump) - lift, at + float(jump) + kEarly) &&
            !(Demands(lane, at, at + float(jump)) & (ToDuck | ToAvoid)))
            consider(Move::Jump, lane, jump,
                     1 + 0.004f * at - 10 * m_greed * HoopsOnTheWay(lane, ahead, jump) - m_lovesJumps -
                         JoyOnTheWay(1, lane, ahead, jump));
        if (!isOnRails && !Demands(lane, at - 0.3f, at + 1 + kEarly) &&
            !(Demands(lane, at, at + float(roll)) & (ToJump | ToAvoid)))
            consider(Move::Roll, lane, roll, 1.2f + 0.004f * at - m_lovesRolls - JoyOnTheWay(2, lane, ahead, roll));
        int across = int(float(std::max(0.2, m_betweenSwipes + 0.02)) * speed) + 2;
        bool isTooEarly = m_isDaring && ahead == 0 && !Demands(lane, at, at + float(across) + 1.5f);
        for (int to : {lane - 1, lane + 1})
            if (to >= 0 && to < TrackPiece::kLanes && !isTooEarly &&
                !Demands(lane, at - kEarly, at + float(across) + (m_isDaring ? -0.5f : kEarly)) &&
                !Demands(to, at - kEarly, at + float(across) + kEarly))
                consider(to < lane ? Move::Left : Move::Right, to, across, 1.1f + 0.012f * at - m_lovesLanes);
        m_costs[size_t(lane)][size_t(ahead)] = best;
        m_moves[size_t(lane)][size_t(ahead)] = how;
    }

    float HoopsOnTheWay(int lane, int from, int jump) const
    {
        int middle = std::min(from + jump / 2, kSight - 2); // where he is high enough
        auto& hoops = m_hoops[size_t(lane)];
        return hoops[size_t(middle - 1)] + hoops[size_t(middle)] + hoops[size_t(middle + 1)];
    }

    float JoyOnTheWay(size_t how, int lane, int from, int length) const
    {
        auto& joys = m_joys[how][size_t(lane)];
        return std::accumulate(joys.begin() + from, joys.begin() + std::min(from + length, kSight), 0.f);
    }

    using Prizes = std::array<std::array<float, kSight>, TrackPiece::kLanes>;
    Prizes m_rings{}, m_hoops{};
    std::array<Prizes, 3> m_joys{}; // of running, jumping, rolling
    std::array<std::vector<Danger>, TrackPiece::kLanes> m_dangers;
    std::array<std::array<float, kSight + kBeyond>, TrackPiece::kLanes> m_costs{}; // from there to the end of his sight
    std::array<std::array<Move, kSight>, TrackPiece::kLanes> m_moves{};
    // What is in sight, and since when. The track lays the same things again and again: they have to be seen anew.
    std::map<const void*, double> m_seen, m_seenBefore;
    double m_now = 0, m_nextSwipe = 0, m_nextGlance = 0;
    std::optional<Key> m_swipe; // that his thumb has set out for: it takes a frame
    float m_here = 0;
};

} // namespace Krell
