// ResultsPage: what the last run has brought. So far only its sums, without counting up to them.
#pragma once
#include "engine/objects/component.h"
#include "game/namespaces.h"

namespace Krell {

class ResultsPage : public Component {
    TYPE(ResultsPage)
public:
    int64_t Score() const;
    int64_t BestScore() const;
    std::string Distance() const; // as a text
    int64_t RingsBanked() const;
};

} // namespace Krell
