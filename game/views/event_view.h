// EventView: what pages need to know of the timed event that a run belongs to.
#pragma once

namespace Krell {

class EventView {
public:
    virtual bool HasSpecialBoss() const = 0; // another than the usual one

protected:
    ~EventView() = default;
};

} // namespace Krell
