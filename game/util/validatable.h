#pragma once

namespace Krell {

// Authored data that can check itself: Validate logs what an author should mend, and changes nothing.
class IValidatable {
public:
    virtual void Validate() = 0;

protected:
    ~IValidatable() = default;
};

} // namespace Krell
