// Value: one argument, result or bound value of any type. Up to a 4 x 4 matrix it needs no memory of its own.
//
// A Value converts only where nothing can be lost: the same type, an object to its base class or an interface, none to
// any reference. "4" is no 4 and a float is no double; such conversions belong to whoever wants them.
#pragma once
#include "engine/reflect/value_type.h"

namespace engine {

class Value {
public:
    Value() = default; // none
    Value(std::nullptr_t) {}
    Value(const char* text) { Put(std::string(text)); }
    Value(std::string_view text) { Put(std::string(text)); }
    template<class T>
        requires(!std::is_same_v<std::decay_t<T>, Value> && !std::is_convertible_v<T, const char*> &&
                 !std::is_same_v<std::decay_t<T>, std::string_view>)
    Value(T&& value)
    {
        using D = std::decay_t<T>;
        if constexpr (detail::Shape<D>::kind == Kind::Reference)
            PutObject(value.Get());
        else if constexpr (std::is_pointer_v<D> && std::is_class_v<std::remove_pointer_t<D>>) {
            if constexpr (std::is_base_of_v<Object, std::remove_cv_t<std::remove_pointer_t<D>>>)
                PutObject(value);
            else if (value)
                Put(value);
        } else
            Put(std::forward<T>(value));
    }
    Value(const ValueType& type, const void* from) { Copy(type, from); }
    Value(const Value& other)
    {
        if (other.m_type) Copy(*other.m_type, other.Data());
    }
    Value& operator=(const Value& other)
    {
        if (this != &other) {
            Clear();
            if (other.m_type) Copy(*other.m_type, other.Data());
        }
        return *this;
    }
    ~Value() { Clear(); }

    bool IsNone() const { return !m_type; }
    const ValueType* Type() const { return m_type; } // none for none; handles of any class read as Ref<Object>
    const void* Data() const { return IsBoxed() ? m_box : m_data; }
    template<class T> const T* As() const
    {
        return m_type == &ValueTypeOf<T>() ? static_cast<const T*>(Data()) : nullptr;
    }
    // The object behind a handle or asset; none for everything else.
    Object* AsObject() const { return m_type && m_type->getObject ? m_type->getObject(Data()) : nullptr; }

    friend bool operator==(const Value& a, const Value& b)
    {
        return a.m_type == b.m_type && (!a.m_type || (a.m_type->equal && a.m_type->equal(a.Data(), b.Data())));
    }

private:
    static constexpr size_t kInline = 64;
    bool IsBoxed() const { return m_type && m_type->size > kInline; }
    void* Room(const ValueType& type)
    {
        m_type = &type;
        return type.size > kInline ? m_box = ::operator new(type.size) : m_data;
    }
    void Copy(const ValueType& type, const void* from) { type.copy(Room(type), from); }
    template<class T> void Put(T&& value)
    {
        using D = std::decay_t<T>;
        new (Room(ValueTypeOf<D>())) D(std::forward<T>(value));
    }
    void PutObject(const Object* object)
    {
        if (object) Put(Ref<Object>(const_cast<Object*>(object)));
    }
    void Clear()
    {
        if (!m_type) return;
        if (!m_type->trivial) m_type->destroy(const_cast<void*>(Data()));
        if (IsBoxed()) ::operator delete(m_box);
        m_type = nullptr;
    }

    const ValueType* m_type = nullptr;
    union {
        alignas(8) unsigned char m_data[kInline];
        void* m_box;
    };
};

} // namespace engine
