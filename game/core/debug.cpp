/*
 * Formats memory sizes and, in development builds, reports failed assertions, keeps a stack of
 * time marks and filters log messages by class. The value checks all lead to QXAssert::True, which
 * alone decides how a failure is logged. Conditional messages pass only if their class is switched
 * on in a lookup that Initialise fills and ToggleLog changes.
 */
#include "game/core/debug.h"
#include "engine/app/time.h"
#include "engine/base/number.h"

namespace Ostrel {

std::string QXDebug::FormatMemorySize(int64_t sizeInBytes)
{
    constexpr std::pair<int, const char*> units[] = {{30, "GB"}, {20, "MB"}, {10, "KB"}};
    // The largest unit must come first, as the first one exceeded wins: 1536 gives "1.50KB".
    // Negative sizes exceed none and stay in bytes.
    for (auto [bits, unit] : units)
        if (sizeInBytes > int64_t(1) << bits) return ToFixed(float(sizeInBytes) / float(1 << bits), 2) + unit;
    return ToText(sizeInBytes) + "B";
}

#ifdef BUILD_DEVELOPMENT
static std::string NameOfContext(const Object& object)
{
    if (auto* asset = dynamic_cast<const AssetObject*>(&object)) return asset->Name();
    // A component is named after its owner, which is easier to find in a scene than a class name.
    if (auto* component = dynamic_cast<const Component*>(&object)) return component->Owner().Name();
    auto* scene = dynamic_cast<const SceneObject*>(&object);
    return scene ? scene->Name() : std::string(object.GetType().Name());
}

void QXAssert::True(bool test, std::string_view message, const Object* context)
{
    if (test) return;
    // A destroyed context is neither asked for its name nor passed on; the message is logged
    // alone.
    if (context && !context->IsDestroyed())
        QXOutput::LogError(Format("{0} - context: {1}", message, NameOfContext(*context)), context);
    else
        QXOutput::LogError(message);
}

void QXAssert::NotInvalidFloat(float value, std::string_view message, const Object* context)
{
    True(std::isfinite(value), message, context);
}
void QXAssert::NotInvalid(Vector3 value, std::string_view message, const Object* context)
{
    True(std::isfinite(value.x) && std::isfinite(value.y) && std::isfinite(value.z), message, context);
}
void QXAssert::NotInvalid(const Quaternion& value, std::string_view message, const Object* context)
{
    // One test covers four parts, because an infinite or undefined part can't yield a finite sum;
    // opposite infinities add up to not-a-number.
    True(std::isfinite(value.x + value.y + value.z + value.w), message, context);
}
void QXProfile::Begin(std::string_view) { m_profileTimeStack.push_back(float(Time::Real())); }
void QXProfile::End(std::string_view)
{
    // A surplus End is ignored.
    if (!m_profileTimeStack.empty()) m_profileTimeStack.pop_back();
}

void ConditionalOutput::Initialise()
{
    for (auto* type : Types::DerivedFrom(TypeOf<IConditionalLogger>()))
        if (!type->IsAbstract()) s_conditionalLoggerLookup->emplace(type, false);
}
void ConditionalOutput::ToggleLog(const TypeInfo& type)
{
    // A class not yet listed is added as off and so ends up on.
    auto& on = (*s_conditionalLoggerLookup)[&type];
    on = !on;
    s_onConditionalLoggerToggled->Fire();
}
void ConditionalOutput::ConditionalLog(const IConditionalLogger& logger, bool condition, std::string_view message,
                                       const Object* context)
{
    auto* object = dynamic_cast<const Object*>(&logger);
    // The lookup uses the exact runtime class, so switching on a base class doesn't affect derived
    // ones. A logger that is not an Object has no entry and stays silent.
    auto known = object ? s_conditionalLoggerLookup->find(&object->GetType()) : s_conditionalLoggerLookup->end();
    if (condition && known != s_conditionalLoggerLookup->end() && known->second)
        QXOutput::Log(message, context ? context : object);
}
#endif

} // namespace Ostrel
