// QXOutput: the one door for messages, errors and breadcrumbs.
//
// Errors go to the engine's log and, once QXCore exists, to those who report crashes. Breadcrumbs, the trail that helps
// to read a crash report, go only to the latter. A release switches the log off at start: there an error that comes
// before QXCore reaches nobody, and nothing is printed. What ends the game goes through App::Fail, which always speaks.
//
// Information and warnings are for developers. They exist in development builds alone, so wrap what uses them:
//
//     DEVELOPMENT(QXOutput::Log("Loaded " + name);)     // a release doesn't even build the text
#pragma once
#include "engine/base/format.h"
#include "game/namespaces.h"
#include <source_location>

#ifdef BUILD_DEVELOPMENT
#define DEVELOPMENT(...) __VA_ARGS__
#else
#define DEVELOPMENT(...)
#endif

namespace Ostrel {

// Collects a longer message. What it does with the text happens at the end of its scope, or with Dispose.
class ScopedStringBuilder {
public:
    using DisposeCallback = void (*)(std::unique_ptr<std::string> text);
    ScopedStringBuilder() = default; // inert: takes nothing
    ScopedStringBuilder(std::unique_ptr<std::string> stringBuilder, DisposeCallback disposeCallback);
    ScopedStringBuilder(ScopedStringBuilder&& other) = default;
    ~ScopedStringBuilder(); // a failure of a listener is logged here, and thrown by Dispose

    int Length() const; // in UTF-16 units
    void Append(std::string_view text);
    void AppendLine(std::string_view text = {});
    void Dispose();

private:
    std::unique_ptr<std::string> m_stringBuilder;
    DisposeCallback m_disposeCallback = nullptr;
};

class QXOutput {
    using Place = std::source_location;

public:
    // --- always there ------------------------------------------------------------------------------------------------
    static void LogError(std::string_view message, const Object* context = nullptr, Place place = Place::current());
    static void Breadcrumb(const std::string& message);
    static void DevBreadcrumb(const std::string& message);
    // The forms with a condition first. Templates, because a text would pass for a bool.
    template<std::same_as<bool> C>
    static void LogError(C condition, std::string_view message, const Object* context = nullptr,
                         Place place = Place::current())
    {
        if (condition) LogError(message, context, place);
    }
    template<std::same_as<bool> C> static void Breadcrumb(C condition, const std::string& message)
    {
        if (condition) Breadcrumb(message);
    }
    template<std::same_as<bool> C> static void DevBreadcrumb(C condition, const std::string& message)
    {
        if (condition) DevBreadcrumb(message);
    }
    // Logged as one error when it ends, unless it is empty.
    static ScopedStringBuilder GetErrorScopedStringBuilder();
    static ScopedStringBuilder GetLogScopedStringBuilder();     // inert in a release
    static ScopedStringBuilder GetWarningScopedStringBuilder(); // likewise
    static void TestNativeLogError();                           // the native side logs an error of its own

#ifdef BUILD_DEVELOPMENT
    // --- for developers ----------------------------------------------------------------------------------------------
    static void Log(std::string_view message, const Object* context = nullptr, Place place = Place::current());
    static void Log(std::string_view message, std::string_view colour, Place place = Place::current())
    {
        Log(message, nullptr, colour, place);
    }
    static void Log(std::string_view message, const Object* context, std::string_view colour,
                    Place place = Place::current());
    template<class... A> static void LogFormat(std::string_view format, const A&... arguments)
    {
        Log(Format(format, arguments...));
    }
    static void LogWarning(std::string_view message, const Object* context = nullptr, Place place = Place::current());

    template<std::same_as<bool> C>
    static void Log(C condition, std::string_view message, const Object* context = nullptr,
                    Place place = Place::current())
    {
        if (condition) Log(message, context, place);
    }
    template<std::same_as<bool> C, class... A>
    static void LogFormat(C condition, std::string_view format, const A&... arguments)
    {
        if (condition) LogFormat(format, arguments...);
    }
    template<std::same_as<bool> C>
    static void LogWarning(C condition, std::string_view message, const Object* context = nullptr,
                           Place place = Place::current())
    {
        if (condition) LogWarning(message, context, place);
    }
#endif
};

// What the native side of the phone is told about logging.
class QXOutputPlugin {
public:
    virtual ~QXOutputPlugin() = default;
    virtual void InternalSetDevelopmentBuild(bool isDevelopmentBuild) = 0;
    virtual void InternalTestNativeLogError() = 0;
};
class QXOutputPluginAndroid : public QXOutputPlugin {
public:
    void InternalSetDevelopmentBuild(bool isDevelopmentBuild) override;
    void InternalTestNativeLogError() override;
};
class QXOutputPluginUnsupported : public QXOutputPlugin {
public:
    void InternalSetDevelopmentBuild(bool isDevelopmentBuild) override;
    void InternalTestNativeLogError() override;
};

} // namespace Ostrel
