// AnimatedMember: a member of a scene object or component that clips can change, as numbers.
#pragma once
#include "engine/objects/component.h"

namespace engine {

class AnimatedMember {
public:
    struct Numbers {
        float at[4] = {};
        bool operator==(const Numbers&) const = default;
    };

    // Members of the object itself (position and the like), or declared ones of its first component of a type. When
    // there can never be such a member, `why` tells; none without a reason: the component isn't there yet.
    static AnimatedMember Find(SceneObject& owner, std::string_view componentType, std::string_view member,
                               std::string& why);

    explicit operator bool() const { return static_cast<bool>(m_object); } // false also once it was destroyed
    bool operator==(const AnimatedMember& other) const
    {
        return m_channel == other.m_channel && m_field == other.m_field && m_object.Id() == other.m_object.Id();
    }
    int Count() const;

    std::optional<Numbers> Read() const;
    void Write(const Numbers& numbers) const; // only what differs; whoever hears of animated values is told
    Numbers Blend(const Numbers& from, const Numbers& to, float weight, bool isFlag) const;

private:
    struct Channel;        // reads and writes one kind of member
    struct ObjectChannels; // position and the like
    struct ValueChannels;  // types of declared members
    template<class F> bool Access(F&& use) const;

    Ref<Object> m_object;
    SceneObject* m_owner = nullptr; // lives as long as the object above
    const Field* m_field = nullptr; // none for the members of scene objects
    const Channel* m_channel = nullptr;
};

} // namespace engine
