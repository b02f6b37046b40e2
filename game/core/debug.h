// Help for developers: assertions, time marks, loggers that can be switched on by class. Except QXDebug all of it exists
// in development builds alone; wrap it in DEVELOPMENT(...), see output.h.
#pragma once
#include "engine/app/session.h"
#include "engine/base/signal.h"
#include "game/core/exclusion_list.h"
#include "game/core/output.h"
#include "game/util/lightweight_transform.h"
#include <map>

namespace Ostrel {

class QXDebug {
public:
    static constexpr std::string_view DebugConditional = "BUILD_DEVELOPMENT";
    static constexpr std::string_view EditorConditional = "BUILD_EDITOR"; // there is no editor: never defined
#ifdef BUILD_DEVELOPMENT
    static constexpr bool IsDevelopmentBuild = true;
#else
    static constexpr bool IsDevelopmentBuild = false;
#endif
    static constexpr bool IsEditor = false;

    static std::string FormatMemorySize(int64_t sizeInBytes); // "1.00KB"; exactly 1024 is still "1024B"
};

// Marks a class whose messages can be switched on and off.
class IConditionalLogger {
public:
    virtual ~IConditionalLogger() = default;
};

#ifdef BUILD_DEVELOPMENT
// Nothing stops: a test that fails is logged as an error.
class QXAssert {
public:
    static void True(bool test, std::string_view message, const Object* context = nullptr);
    static void False(bool test, std::string_view message, const Object* context = nullptr)
    {
        True(!test, message, context);
    }
    static void Error(bool test, std::string_view message, const Object* context = nullptr)
    {
        if (!test) QXOutput::LogError(message, context);
    }
    static void Warn(bool test, std::string_view message, const Object* context = nullptr) // only a warning
    {
        if (!test) QXOutput::LogWarning(message, context);
    }
    static void Fail(std::string_view message, const Object* context = nullptr) { True(false, message, context); }

    // The same with a function that is the test.
#define TEST_FUNCTION_(Check)                                                                                          \
    template<std::invocable F> static void Check(F test, std::string_view message, const Object* context = nullptr)    \
    {                                                                                                                  \
        Check(bool(test()), message, context);                                                                         \
    }
    TEST_FUNCTION_(True)
    TEST_FUNCTION_(False)
    TEST_FUNCTION_(Error)
    TEST_FUNCTION_(Warn)
#undef TEST_FUNCTION_

    // Infinite or not a number.
    static void NotInvalidFloat(float value, std::string_view message, const Object* context = nullptr);
    static void NotInvalid(Vector3 value, std::string_view message, const Object* context = nullptr);
    static void NotInvalid(const Quaternion& value, std::string_view message, const Object* context = nullptr);
    static void NotInvalid(const SceneObject& placement, std::string_view message, const Object* context = nullptr)
    {
        NotInvalid(Krell::LightweightTransform(placement), message, context);
    }
    static void NotInvalid(const Krell::LightweightTransform& placement, std::string_view message,
                           const Object* context = nullptr)
    {
        NotInvalid(placement.m_location, message, context);
        NotInvalid(placement.m_orientation, message, context);
    }
};

// Nested marks in real time, for whoever looks on with a debugger.
class QXProfile {
public:
    static void Begin(std::string_view message);
    static void End(std::string_view message);

private:
    static inline std::vector<float> m_profileTimeStack;
};

class ConditionalOutput {
public:
    using Lookup = std::map<const TypeInfo*, bool>;
    static const Lookup& ConditionalLoggerLookup() { return *s_conditionalLoggerLookup; }
    static Signal<>& OnConditionalLoggerToggled() { return *s_onConditionalLoggerToggled; }

    static void Initialise(); // finds the classes, all switched off
    static void ToggleLog(const TypeInfo& type);
    template<class T> static void ToggleLog() { ToggleLog(TypeOf<T>()); }
    static void ConditionalLog(const IConditionalLogger& logger, std::string_view message,
                               const Object* context = nullptr)
    {
        ConditionalLog(logger, true, message, context);
    }
    static void ConditionalLog(const IConditionalLogger& logger, bool condition, std::string_view message,
                               const Object* context = nullptr);

private:
    static inline Session<Lookup> s_conditionalLoggerLookup;
    static inline Session<Signal<>> s_onConditionalLoggerToggled;
};
#endif

} // namespace Ostrel
