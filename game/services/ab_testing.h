// ABTesting: lets the server try out other settings on some of the players. It stands on every scene object whose
// components may be changed, and writes what the test file names into their declared fields.
//
//     ABTesting::SetOverrides(ABFileParser::ParseABTestFile(bytes));
//
// A path leads to a field by name: "m_speed", "m_prices[2]", "m_reminder.m_triggerAfterDays". Lists grow as far as they
// have to. What doesn't fit is an error in the log, and the other overrides go on. After a change the object gets the
// message "OnABOverrideSet".
#pragma once
#include "engine/base/date_time.h"
#include "engine/base/signal.h"
#include "game/namespaces.h"

namespace Krell {

class ABTesting : public Component {
    TYPE(ABTesting)
public:
    using Text = std::optional<std::string>; // none writes the type's empty value
    struct PropertyOverride {
        std::string m_property;
        Text m_value;
        std::optional<DateTime> m_endTime; // of the game's clock; from then on the other value holds
        Text m_expiredValue;
    };
    struct ABComponent {
        std::string m_componentType;  // without its namespace
        int32_t m_componentIndex = 0; // of several of that type
        std::vector<PropertyOverride> m_properties;
        const PropertyOverride* FindProperty(std::string_view path) const;
    };
    struct ABObject {
        std::string m_objectIdentifier;
        std::vector<ABComponent> m_components;
        const ABComponent* FindComponent(std::string_view type, int32_t index) const;
    };
    using Overrides = std::optional<std::vector<ABObject>>;
    static constexpr int kMaxIndex = 65'535; // a file can't ask for more memory than that

    // Both answer when the next override expires; none: never.
    static std::optional<DateTime> SetOverrides(Overrides overrides);
    static std::optional<DateTime> ApplyAllOverrides();
    static std::optional<DateTime> GetSoonestExpiryTime();
    static Signal<>& OnOverridesApplied();

    static void RegisterABTests(const std::vector<Ref<Component>>& components); // for objects that are not active yet
    // What the object is set to now, as a file would have it.
    ABObject SnapshotAllFields();

    const std::string& ObjectIdentifier() const { return m_objectIdentifier; }
    void SetObjectIdentifier(std::string identifier) { m_objectIdentifier = std::move(identifier); }
    // For authoring tools.
    const std::vector<std::string>& PropertiesToExpose() const { return m_propertiesToExpose; }
    const std::vector<std::string>& ExposedProperties() const { return m_propertiesToExpose; }

    void OnCreate() override { Register(); }
    void OnDestroy() override;

private:
    void Register();
    void Identify();
    void Apply(const ABObject& object);
    Component* FindComponent(const ABComponent& wanted);

    std::string m_objectIdentifier; // empty: the object's path, joined with "_"
    std::vector<std::string> m_propertiesToExpose;
};

// Lets a test take a whole object away.
class ABSceneObjectDestroyer : public Component {
    TYPE(ABSceneObjectDestroyer)
public:
    void OnFrame() override
    {
        if (m_destroySceneObject) Destroy(Owner());
    }

private:
    bool m_destroySceneObject = false;
};

} // namespace Krell
