// DistanceBarHandler: how far the runner of one team slot has come in all his runs, on the way to the next prize. After
// a run the bar counts what that run added, past the prizes that DistancePrizeManager has put into the inbox.
#pragma once
#include "engine/objects/callback_list.h"
#include "game/foundation/character_defines.h"
#include "game/ui/property_reference.h"

namespace Krell {

class DistanceBarHandler : public Component {
    TYPE(DistanceBarHandler)
public:
    static constexpr int m_kToKiometers = 1000;

    void StartCounter() { m_isCounting = true; } // bound to the page's animation
    void SkipCounter();
    bool IsCounting() const { return m_isCounting; }
    bool PastLastThresold() const { return m_nextDistanceThreshold == 0; }
    bool HasPrizeAhead() const { return HasCharacter() && !PastLastThresold(); }
    Asset<Picture> PrizeImage() const { return m_prizeImage; } // of the next one
    CharacterDefines::Type Character() const;                  // who stands in the slot
    Asset<Picture> Face() const;
    bool HasCharacter() const { return Character() != CharacterDefines::Type::None; }

    void OnEnable() override;
    void OnFrame() override;

private:
    void FindLevel();
    void Count();
    void GoOn(); // to the next prize
    void Finish();
    void ShowValues() const;

    int m_slot = 0;              // of the saved team
    float m_counterDuration = 1; // seconds from one prize to the next
    PropertyReference m_progressBar, m_progressTarget, m_progressValue;
    CallbackList m_onFinished, m_onPrize; // the second one when the bar passes a prize

    // Metres.
    float m_progressIncrement = 0; // a second
    float m_currentDistance = 0;
    int m_startDistance = 0, m_targetDistance = 0;
    int m_barStartFrom = 0, m_nextDistanceThreshold = 0; // the prize before and the next one; 0: there is none
    Asset<Picture> m_prizeImage;
    bool m_isCounting = false;
    CharacterDefines::Type m_character{};
};

} // namespace Krell
