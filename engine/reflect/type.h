// TypeInfo: a class or record by name, with its fields and methods. Built once from the declarations of declare.h.
#pragma once
#include "engine/reflect/value.h"
#include <bit>
#include <deque>
#include <span>

namespace engine {

enum class CallResult { Ok, WrongCount, WrongArgument };

struct AnyMethod { // a pointer to any member function of Object, as bytes
    uintptr_t word[2];
};

struct Method {
    using Thunk = CallResult (*)(Object*, AnyMethod, const Value* arguments, Value* result);
    using Parameter = const ValueType* (*)(); // none in the list: takes any Value

    std::string_view name;
    std::span<const Parameter> parameters;
    const ValueType* (*result)(); // none: nothing, or a routine
    AnyMethod pointer;
    Thunk thunk;
    bool own = false; // not found on derived classes

    int Count() const { return int(parameters.size()); }
    // Exceptions of the method come through. A routine is started on the object.
    CallResult Call(Object& object, std::span<const Value> arguments, Value* result = nullptr) const
    {
        if (arguments.size() != parameters.size()) return CallResult::WrongCount;
        return thunk(&object, pointer, arguments.data(), result);
    }
};

struct Field {
    enum Use : uint8_t {
        Authored, // loaded from content, copied, overridable
        State,    // reachable by name, neither loaded nor copied
        Property, // computed by a getter; written through a setter when it has one
    };
    std::string_view name;
    const ValueType* type;
    Use use;
    ptrdiff_t offset = 0; // from the Object, or from the start of a record
    const Method *getter = nullptr, *setter = nullptr; // a stored field with a setter: see WRITTEN_BY
    std::string_view mark; // free text for those who walk the fields
    const TypeInfo* owner = nullptr;

    bool IsStored() const { return use != Property; }
    bool IsWritable() const { return IsStored() || setter; }
    void* At(void* self) const { return static_cast<char*>(self) + offset; }
    const void* At(const void* self) const { return static_cast<const char*>(self) + offset; }
    Value Get(Object& object) const;
    // False when the value does not fit. A property without a setter takes and ignores what is written.
    bool Set(Object& object, const Value& value) const;
};

// Puts a value into a place of the given type by the rules of Value; false when it does not fit.
bool AssignValue(const ValueType& type, void* at, const Value& value);

class TypeInfo {
public:
    std::string_view Name() const { return m_name; }            // "Door"
    const std::string& FullName() const { return m_fullName; } // "House.Rooms.Door"

    bool Is(const TypeInfo& other) const
    {
        for (auto* type : m_lineage)
            if (type == &other) return true;
        return false;
    }
    std::span<const TypeInfo* const> Bases() const { return m_bases; } // as declared, interfaces included
    bool IsAbstract() const { return !create; }

    // Exact names; inherited members included, a derived class's own first.
    const Field* FindField(std::string_view name) const;
    const Method* FindMethod(std::string_view name, int parameters) const;
    const Method* FindMethod(std::string_view name) const; // whatever it takes; of overloads the first declared

    const std::deque<Field>& OwnFields() const { return m_fields; } // declared here, in order
    const std::deque<Method>& OwnMethods() const { return m_methods; }
    std::span<const Field* const> Fields() const { return m_allFields; } // bases first, in order of declaration

    bool HasMark(std::string_view mark) const;

    Object* (*create)() = nullptr; // none for abstract classes, interfaces and records
    int order = 0;                 // place within a pass of the frame; 0 unless a class must come early or late
    // Which frame hooks the class overrides; found when its first component is made, see engine/objects/component.h.
    mutable std::optional<uint32_t> hooks;

    // For the declarations.
    void Name(std::string_view space, std::string_view name);
    void AddBase(const TypeInfo& base) { m_bases.push_back(&base); }
    Field& AddField(Field field);
    Method& AddMethod(Method method);
    void MarkField(std::string_view field, std::string_view mark);
    void AddMark(std::string_view mark) { m_marks.push_back(mark); }
    void AddProperty(std::string_view name, std::string_view getter, std::string_view setter);
    void AddWriter(std::string_view field, std::string_view setter);
    void Finish(); // once all members are known

private:
    struct Entry {
        uint64_t key;
        const void* member;
        std::string_view name;
    };
    const void* Find(uint64_t key, std::string_view name) const;

    std::string_view m_name;
    std::string m_fullName;
    std::vector<const TypeInfo*> m_bases, m_lineage;
    std::deque<Field> m_fields;
    std::deque<Method> m_methods;
    std::vector<const Field*> m_allFields;
    std::vector<Entry> m_index; // sorted by key
    std::vector<std::string_view> m_marks;
};

// All declared classes. Names are a file format: content, saved data and messages refer to them.
namespace Types {
void Build(); // once, before anything else is asked; repeated calls do nothing. Throws on two types of one name.
const TypeInfo* Find(std::string_view name); // full name, or the short one when only one type has it
std::span<const TypeInfo* const> All();      // sorted by full name
std::vector<const TypeInfo*> DerivedFrom(const TypeInfo& base); // without the base itself, sorted by full name
std::unique_ptr<Object> Make(std::string_view name); // none when unknown or abstract
} // namespace Types

// The full name of a registered class, for those who use it as a key.
template<class T> const std::string& FullNameOf() { return TypeOf<T>().FullName(); }

namespace detail {
struct Registration { // linked during static initialisation: no allocation, no order
    explicit Registration(TypeInfo& (*get)()) : get(get), next(first) { first = this; }
    TypeInfo& (*get)();
    Registration* next;
    static inline constinit Registration* first = nullptr;
};
struct Extension { // members declared in another file than the class
    explicit Extension(void (*add)()) : add(add), next(first) { first = this; }
    void (*add)();
    Extension* next;
    static inline constinit Extension* first = nullptr;
};

template<class A> constexpr bool IsObjectPointer()
{
    if constexpr (std::is_pointer_v<A> && std::is_class_v<std::remove_pointer_t<A>>)
        return std::is_base_of_v<Object, std::remove_cv_t<std::remove_pointer_t<A>>>;
    else
        return false;
}
// Whatever can refer to nothing. A text is a value, although the compiler would build one from nullptr.
template<class T> constexpr bool TakesNone()
{
    constexpr Kind kind = Shape<T>::kind;
    return kind == Kind::Pointer || kind == Kind::Asset ||
           (kind == Kind::Other && std::is_convertible_v<std::nullptr_t, T>);
}
template<class A> bool Fits(const Value& value)
{
    using T = std::decay_t<A>;
    if constexpr (std::is_same_v<T, Value>)
        return true;
    else if constexpr (Shape<T>::kind == Kind::Reference) {
        if (value.IsNone()) return true;
        auto* object = value.As<Ref<Object>>();
        return object && (!object->Get() || dynamic_cast<typename T::Target*>(object->Get()));
    } else if constexpr (IsObjectPointer<T>()) {
        if (value.IsNone()) return true;
        auto* object = value.As<Ref<Object>>();
        return object && (!object->Get() || dynamic_cast<T>(object->Get()));
    } else if constexpr (std::is_same_v<T, std::string_view>)
        return value.As<std::string>();
    else if constexpr (TakesNone<T>())
        return value.IsNone() || value.As<T>();
    else
        return value.As<T>();
}
template<class A> std::decay_t<A> Unpack(const Value& value)
{
    using T = std::decay_t<A>;
    if constexpr (std::is_same_v<T, Value>)
        return value;
    else if constexpr (Shape<T>::kind == Kind::Reference) {
        auto* object = value.As<Ref<Object>>();
        return T(object ? dynamic_cast<typename T::Target*>(object->Get()) : nullptr);
    } else if constexpr (IsObjectPointer<T>()) {
        auto* object = value.As<Ref<Object>>();
        return object ? dynamic_cast<T>(object->Get()) : nullptr;
    } else if constexpr (std::is_same_v<T, std::string_view>)
        return *value.As<std::string>();
    else if constexpr (TakesNone<T>())
        return value.IsNone() ? T(nullptr) : *value.As<T>();
    else
        return *value.As<T>();
}
// References are passed on without a copy where the value holds exactly that.
template<class A> decltype(auto) Pass(const Value& value)
{
    using T = std::decay_t<A>;
    if constexpr (std::is_same_v<T, Value>)
        return (value);
    else if constexpr (Shape<T>::kind == Kind::Text || Shape<T>::kind == Kind::Record || Shape<T>::kind == Kind::List)
        return (*value.As<T>());
    else
        return Unpack<A>(value);
}

template<class A> const ValueType* ParameterType()
{
    using T = std::decay_t<A>;
    if constexpr (std::is_same_v<T, Value>)
        return nullptr;
    else if constexpr (IsObjectPointer<T>())
        return &ValueTypeOf<Ref<std::remove_cv_t<std::remove_pointer_t<T>>>>();
    else if constexpr (std::is_same_v<T, std::string_view>)
        return &ValueTypeOf<std::string>();
    else
        return &ValueTypeOf<T>();
}
template<class R> const ValueType* ResultType()
{
    if constexpr (std::is_void_v<R> || std::is_same_v<R, Routine>)
        return nullptr;
    else
        return ParameterType<R>();
}
void StartOn(Object& object, Routine routine);

// One instantiation for each signature, not for each method or class.
template<class M, class R, class... A> struct Signature {
    static constexpr std::array<Method::Parameter, sizeof...(A)> parameters{&ParameterType<A>...};

    // The method may come from a second base, whose part of the object the checker of types takes for an Object.
    template<size_t... I>
    [[gnu::no_sanitize("vptr")]] static CallResult Do(Object* object, AnyMethod method, const Value* a, Value* result, std::index_sequence<I...>)
    {
        if (!(Fits<A>(a[I]) && ...)) return CallResult::WrongArgument;
        auto f = std::bit_cast<M>(method);
        if constexpr (std::is_void_v<R>)
            (object->*f)(Pass<A>(a[I])...);
        else if constexpr (std::is_same_v<R, Routine>)
            StartOn(*object, (object->*f)(Pass<A>(a[I])...));
        else if (result)
            *result = Value((object->*f)(Pass<A>(a[I])...));
        else
            (object->*f)(Pass<A>(a[I])...);
        return CallResult::Ok;
    }
    static CallResult Call(Object* object, AnyMethod method, const Value* a, Value* result)
    {
        return Do(object, method, a, result, std::index_sequence_for<A...>());
    }
};
} // namespace detail

const TypeInfo& ObjectType();

template<class T> const TypeInfo& TypeOf()
{
    using U = std::remove_const_t<T>;
    if constexpr (std::is_same_v<U, Object>)
        return ObjectType();
    else if constexpr (requires { U::StaticType(); }) {
        static_assert(std::is_same_v<typename U::Self, U>, "a class that derives from a registered one needs TYPE, too");
        return U::StaticType();
    }
    else if constexpr (DescribedRecord<U>)
        return DescribeRecord(RecordTag<U>());
    else {
        static const TypeInfo interface; // told apart by its address
        return interface;
    }
}

} // namespace engine
