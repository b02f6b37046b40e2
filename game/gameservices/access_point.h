// GameCenterAccessPoint: the platform's own overlay over the game, and the small badge in a corner that opens it.
//
// A port puts its plug-in where access_point.cpp makes the unsupported one.
#pragma once
#include <string>

namespace Ostrel::GameServices {

// What a port implements. GameCenterAccessPoint passes its calls on unchanged, but for the
// location, which arrives as a plain int.
class GameCenterAccessPointPlugin {
public:
    virtual ~GameCenterAccessPointPlugin() = default;
    virtual void Show() = 0;
    virtual void ShowAchievements() = 0;
    virtual bool IsAccessPointAvailable() = 0;
    virtual void ShowAccessPoint(int location, bool showHighlights) = 0;
    virtual bool IsAccessPointShown() = 0;
    virtual void HideAccessPoint() = 0;
    virtual float GetAccessPointOriginX() = 0;
    virtual float GetAccessPointOriginY() = 0;
    virtual float GetAccessPointSizeHeight() = 0;
    virtual float GetAccessPointSizeWidth() = 0;
    virtual bool IsPresentingGameCenter() = 0;
    virtual void SetAccessPointFocused(bool focused) = 0;
    virtual bool IsAccessPointFocused() = 0;
    virtual void SetShowHighlights(bool showHighlights) = 0;
};

// Static front for the plug-in: it keeps no state of its own, and each call fetches the plug-in
// anew through Plugin(), so the first call of whatever kind creates it.
class GameCenterAccessPoint {
public:
    // These numbers reach the plug-in through ShowAccessPoint, so renumbering them changes the
    // corner a plug-in is asked for.
    enum class AccessPointLocation { TopLeading = 0, TopTrailing = 1, BottomLeading = 2, BottomTrailing = 3 };

    static void ShowGameCenter() { Plugin().Show(); }
    static void ShowAchievements() { Plugin().ShowAchievements(); }
    static bool IsPresentingGameCenter() { return Plugin().IsPresentingGameCenter(); }

    static bool IsAccessPointAvailable() { return Plugin().IsAccessPointAvailable(); }
    static void ShowAccessPoint(AccessPointLocation accessPointLocation, bool showHighlights)
    {
        Plugin().ShowAccessPoint(int(accessPointLocation), showHighlights);
    }
    static bool IsAccessPointShown() { return Plugin().IsAccessPointShown(); }
    static void HideAccessPoint() { Plugin().HideAccessPoint(); }
    static float GetAccessPointOriginX() { return Plugin().GetAccessPointOriginX(); }
    static float GetAccessPointOriginY() { return Plugin().GetAccessPointOriginY(); }
    static float GetAccessPointSizeHeight() { return Plugin().GetAccessPointSizeHeight(); }
    static float GetAccessPointSizeWidth() { return Plugin().GetAccessPointSizeWidth(); }
    static void SetAccessPointFocused(bool focused) { Plugin().SetAccessPointFocused(focused); }
    static bool IsAccessPointFocused() { return Plugin().IsAccessPointFocused(); }
    static void SetShowHighlights(bool showHighlights) { Plugin().SetShowHighlights(showHighlights); }

private:
    // Hands out a reference to an object that a session-held pointer owns; the callers here use it
    // at once and don't keep it.
    static GameCenterAccessPointPlugin& Plugin();
};

// Says why at each call, unless it is only to warn, and answers with nothing.
class GameCenterAccessPointPluginUnsupported : public GameCenterAccessPointPlugin {
public:
    // Logs the reason once by itself, before a call is made, unless warning is true.
    GameCenterAccessPointPluginUnsupported(std::string unsupportedReason, bool warning);

    void Show() override { Log(); }
    void ShowAchievements() override { Log(); }
    bool IsAccessPointAvailable() override { return Refuse(false); }
    void ShowAccessPoint(int, bool) override { Log(); }
    bool IsAccessPointShown() override { return Refuse(false); }
    void HideAccessPoint() override { Log(); }
    // -1 stands for no position or size, so a caller that lays things out around the badge must
    // test for it before using it as a coordinate.
    float GetAccessPointOriginX() override { return Refuse(-1.0f); }
    float GetAccessPointOriginY() override { return Refuse(-1.0f); }
    float GetAccessPointSizeHeight() override { return Refuse(-1.0f); }
    float GetAccessPointSizeWidth() override { return Refuse(-1.0f); }
    bool IsPresentingGameCenter() override { return Refuse(false); }
    void SetAccessPointFocused(bool) override { Log(); }
    bool IsAccessPointFocused() override { return Refuse(false); }
    void SetShowHighlights(bool) override { Log(); }

private:
    void Log() const;
    // T follows from the argument: false gives a bool, -1.0f a float, so the answer needs no
    // conversion.
    template<class T> T Refuse(T answer) const
    {
        Log();
        return answer;
    }
    std::string m_unsupportedReason;
    // Silences the log altogether: Log passes its opposite as the condition.
    bool m_warning;
};

} // namespace Ostrel::GameServices
