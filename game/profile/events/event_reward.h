// EventReward: one tier of an event's prizes, by progress or by rank.
#pragma once
#include "game/namespaces.h"
#include <optional>
#include <string>
#include <vector>

namespace VJVazTypes {
struct EventRewardDef;
}

namespace Krell {

class QXPropertyList;

class EventReward {
public:
    struct Prize {
        std::string ProductId = "GoldRing";
        int Quantity = 0;
    };
    int Threshold() const { return m_threshold; } // the progress it needs, or the last rank that gets it
    int NumRewards() const { return int(m_prizes.size()); }
    std::string GetReward(int index) const; // a product; "GoldRing" beyond the list
    int GetRewardQuantity(int index) const;
    Prize GetTopPrize() const; // the one that a page shows

    static EventReward CreateFromServerData(const VJVazTypes::EventRewardDef& from);
    void OnPropertyStoreSave(QXPropertyList& list, const std::string& prefix) const;
    static EventReward OnPropertyStoreLoad(const QXPropertyList& list, const std::string& prefix);

private:
    const Prize* At(int index) const { return index >= 0 && index < NumRewards() ? &m_prizes[size_t(index)] : nullptr; }
    int m_threshold = 0;
    std::vector<Prize> m_prizes;
};

using EventRewards = std::vector<EventReward>; // by ascending threshold

} // namespace Krell
