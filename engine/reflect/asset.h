// Asset<T>: a shared hold on something loaded from content. It lives as long as anybody holds it.
//
// Derive from AssetObject what content files of their own describe: templates, curves, pictures, settings.
#pragma once
#include "engine/reflect/object.h"
#include <memory>
#include <string>

namespace engine {

template<class T> struct Describer;

class AssetObject : public Object, public std::enable_shared_from_this<AssetObject> {
public:
    using Self = AssetObject;
    static void Describe(Describer<AssetObject>&);
    static TypeInfo& StaticType();
    const TypeInfo& GetType() const override { return StaticType(); }

    // The resource path it was loaded from, or the name given to one made by code.
    const std::string& Name() const { return m_name; }
    void SetName(std::string name) { m_name = std::move(name); }

private:
    std::string m_name;
};

template<class T> class Asset {
public:
    using Target = T;

    Asset() = default;
    Asset(std::nullptr_t) {}
    template<class U>
        requires std::is_convertible_v<U*, T*>
    Asset(std::shared_ptr<U> object) : m_object(std::move(object))
    {
    }
    template<class U>
        requires(!std::is_same_v<U, T> && std::is_convertible_v<U*, T*>)
    Asset(const Asset<U>& other) : m_object(other.Shared())
    {
    }
    template<class... A> static Asset Make(A&&... arguments) { return std::make_shared<T>(std::forward<A>(arguments)...); }
    // A further hold on an asset that is already held somewhere.
    static Asset Share(T* object)
    {
        return object ? Asset(std::static_pointer_cast<T>(object->shared_from_this())) : Asset();
    }

    T* Get() const { return m_object.get(); }
    T* operator->() const { return &**this; }
    T& operator*() const
    {
        if (!m_object) [[unlikely]]
            detail::ThrowNone<T>();
        return *m_object;
    }
    explicit operator bool() const { return m_object != nullptr; }
    const std::shared_ptr<T>& Shared() const { return m_object; }
    template<class U> Asset<U> As() const { return std::dynamic_pointer_cast<U>(m_object); }
    friend bool operator==(const Asset& a, const Asset& b) { return a.m_object == b.m_object; }
    friend bool operator==(const Asset& a, std::nullptr_t) { return !a.m_object; }

private:
    std::shared_ptr<T> m_object;
};

} // namespace engine
