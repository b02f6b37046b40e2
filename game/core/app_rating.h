// AppRating: asks the platform to show its own form for a review. On this platform nothing is shown.
#pragma once
#include "game/namespaces.h"

namespace Ostrel {

class AppRatingPlugin {
public:
    virtual ~AppRatingPlugin() = default;
    virtual void RequestReview() = 0;
};

class AppRatingPluginUnsupported : public AppRatingPlugin {
public:
    AppRatingPluginUnsupported(std::string unsupportedReason, bool warning);
    void RequestReview() override { Log(); }

private:
    void Log() const; // the reason as an error, unless it is only a warning
    std::string m_unsupportedReason;
    bool m_warning;
};

class AppRating {
public:
    static void RequestReview();
};

} // namespace Ostrel
