// RateUs: when to ask whether the player likes the game, and what he said.
#pragma once
#include "game/core/scene_singleton.h"
#include "game/namespaces.h"

namespace Krell {

class RateUs : public SceneSingleton<RateUs> {
    TYPE(RateUs)
public:
    bool TryShowRateUsDialog(); // true: the question is on its way

    // --- the answers
    void UserRequest_Rate();      // opens the app's page in the store
    void UserRequest_DontRate();  // never asked again
    void UserRequest_RateLater(); // asked again after a week
    const std::string& StoreURL() const { return m_storeURL_GooglePlay; }

private:
    std::string m_storeURL_GooglePlay, m_storeURL_iTunes;
    int m_numberOfRunsBeforeAsking = 2; // since the start
};

} // namespace Krell
