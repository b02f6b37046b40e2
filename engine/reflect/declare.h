// How a class becomes reachable by name. One declaration, in two places:
//
//     class SpeedPad : public engine::Component {
//         TYPE(SpeedPad)
//         ...
//     };
//
//     DESCRIBE(SpeedPad, engine::Component)   // in the source file, in the class's namespace; then bases and interfaces
//     {
//         MEMBERS(m_boost, m_seconds, OnTeamEntered)   // data: loaded and copied. Functions: callable by name.
//         STATES(m_teams)                              // data: reachable by name, neither loaded nor copied
//         PROPERTY(Speed, GetSpeed, SetSpeed)          // read and written through functions
//         READONLY(Hits, GetHits)                      // takes and ignores what is written
//         MEMBER_AS(speed, m_speed)                    // data under another name
//         WRITTEN_BY(speed, SetSpeed)                  // loaded and copied as data, but written by name through this
//         OVERLOAD(Show, void(int))                    // one of several functions of one name
//         PRIVATE_MEMBERS(Event_StartRunning)          // functions that derived classes don't answer with
//     }
//
// Also: ORDER(n) places the class early (below 0) or late within each pass of the frame; MARK("text") leaves a note for
// those who walk the types; FIELD_MARK(m_x, "text") one on a field. EXTEND(SpeedPad) { ... } adds public members from
// another file.
//
// A plain struct: RECORD(Lane, start, end) beside it, in its namespace. An enumeration: see enumeration.h.
//
// The registered name is the class's name behind the text that REFLECTED_NAMESPACE declares for the namespace.
#pragma once
#include "engine/reflect/type.h"
#include <cstring>

// The registered name of the namespace in which it stands; inner namespaces without their own use the same.
#define REFLECTED_NAMESPACE(text) inline constexpr std::string_view ReflectedNamespace = text;

REFLECTED_NAMESPACE("") // the engine's own types are known by their short names

namespace engine {
namespace detail {
// Independent of the class: one instantiation for each type of member.
struct DescriberBase {
    TypeInfo& type;

    template<class T> void Put(std::string_view name, T Object::* member, Field::Use use, bool own)
    {
        if constexpr (std::is_function_v<T>)
            PutMethod(name, member, own);
        else {
            ptrdiff_t offset;
            static_assert(sizeof offset == sizeof member);
            std::memcpy(&offset, &member, sizeof offset);
            type.AddField({name, &ValueTypeOf<T>(), use, offset});
        }
    }
    template<class R, class... A> void PutMethod(std::string_view name, R (Object::*m)(A...), bool own)
    {
        using S = Signature<decltype(m), R, A...>;
        type.AddMethod({name, S::parameters, &ResultType<R>, std::bit_cast<AnyMethod>(m), &S::Call, own});
    }
    template<class R, class... A> void PutMethod(std::string_view name, R (Object::*m)(A...) const, bool own)
    {
        using S = Signature<decltype(m), R, A...>;
        type.AddMethod({name, S::parameters, &ResultType<R>, std::bit_cast<AnyMethod>(m), &S::Call, own});
    }
};
} // namespace detail

template<class T> struct Describer : detail::DescriberBase {
    using Self = T;
    template<class M, class C>
    void Add(std::string_view name, M C::* member, Field::Use use = Field::Authored, bool own = false)
    {
        M T::* mine = member;
        Put(name, static_cast<M Object::*>(mine), use, own);
    }
    // A part of a plain struct that the class holds, as if it were a member itself. Reachable by name, not loaded.
    template<class M, class S> void AddPart(std::string_view name, S T::* holder, M S::* part)
    {
        S Object::* mine = static_cast<S Object::*>(holder);
        ptrdiff_t outer, inner;
        std::memcpy(&outer, &mine, sizeof outer);
        std::memcpy(&inner, &part, sizeof inner);
        type.AddField({name, &ValueTypeOf<M>(), Field::State, outer + inner});
    }
    template<class S> void Overload(std::string_view name, S T::* member)
    {
        Put(name, static_cast<S Object::*>(member), Field::Authored, false);
    }
};

template<class T, class... Bases> TypeInfo& DescribeType(std::string_view space, std::string_view name)
{
    static TypeInfo type;
    static const bool done = [&] {
        static_assert((std::is_base_of_v<Bases, T> && ...), "not a base class");
        type.Name(space, name);
        (type.AddBase(TypeOf<Bases>()), ...);
        if constexpr (!std::is_abstract_v<T> && std::is_default_constructible_v<T>)
            type.create = []() -> Object* { return new T; };
        Describer<T> d{{type}};
        T::Describe(d);
        type.Finish();
        return true;
    }();
    (void)done;
    return type;
}

template<class T> struct RecordDescriber {
    TypeInfo& type;
    template<class M, class C> void Add(std::string_view name, M C::* inherited)
    {
        M T::* member = inherited;
        ptrdiff_t offset;
        static_assert(sizeof offset == sizeof member);
        std::memcpy(&offset, &member, sizeof offset);
        type.AddField({name, &ValueTypeOf<M>(), Field::Authored, offset});
    }
};

} // namespace engine

#define TYPE(C)                                                                                                        \
public:                                                                                                                \
    using Self = C;                                                                                                    \
    static engine::TypeInfo& StaticType();                                                                             \
    const engine::TypeInfo& GetType() const override { return StaticType(); }                                          \
    static void Describe(engine::Describer<C>&);                                                                       \
                                                                                                                       \
private:

#define DESCRIBE(C, ...)                                                                                               \
    engine::TypeInfo& C::StaticType()                                                                                  \
    {                                                                                                                  \
        return engine::DescribeType<C __VA_OPT__(, ) __VA_ARGS__>(ReflectedNamespace, #C);                             \
    }                                                                                                                  \
    static const engine::detail::Registration JOIN_(registration, __COUNTER__){&C::StaticType};                        \
    void C::Describe([[maybe_unused]] engine::Describer<C>& d)

#define EXTEND(C) EXTEND_(C, __COUNTER__)
#define EXTEND_(C, n)                                                                                                  \
    static void JOIN_(Extend, n)(engine::Describer<C> & d);                                                            \
    static const engine::detail::Extension JOIN_(extension, n){[] {                                                    \
        engine::Describer<C> d{{C::StaticType()}};                                                                     \
        JOIN_(Extend, n)(d);                                                                                           \
    }};                                                                                                                \
    static void JOIN_(Extend, n)([[maybe_unused]] engine::Describer<C> & d)

#define SELF_ std::remove_reference_t<decltype(d)>::Self
#define MEMBER_(m) d.Add(#m, &SELF_::m);
#define STATE_(m) d.Add(#m, &SELF_::m, engine::Field::State);
#define PRIVATE_(m) d.Add(#m, &SELF_::m, engine::Field::Authored, true);
#define MEMBERS(...) FOR_EACH(MEMBER_, __VA_ARGS__)
#define STATES(...) FOR_EACH(STATE_, __VA_ARGS__)
#define PRIVATE_MEMBERS(...) FOR_EACH(PRIVATE_, __VA_ARGS__)
#define MEMBER_AS(name, m) d.Add(#name, &SELF_::m);
#define WRITTEN_BY(name, set) MEMBER_(set) d.type.AddWriter(#name, #set);
#define OVERLOAD(m, ...) d.template Overload<__VA_ARGS__>(#m, &SELF_::m);
#define PROPERTY(name, get, set)                                                                                       \
    MEMBER_(get) MEMBER_(set) d.type.AddProperty(#name, #get, #set);
#define READONLY(name, get)                                                                                            \
    MEMBER_(get) d.type.AddProperty(#name, #get, "");
#define ORDER(n) d.type.order = n;
#define MARK(text) d.type.AddMark(text);
#define FIELD_MARK(m, text) d.type.MarkField(#m, text);

#define RECORD_MEMBER_(m) d.Add(#m, &R_::m);
// A template, so that only files that use the record compile what describes it.
#define RECORD(Type, ...)                                                                                              \
    template<class R_ = Type> const engine::TypeInfo& DescribeRecord(engine::RecordTag<Type>)                          \
    {                                                                                                                  \
        static engine::TypeInfo type;                                                                                  \
        static const bool done = [] {                                                                                  \
            engine::RecordDescriber<R_> d{type};                                                                       \
            type.Name(ReflectedNamespace, #Type);                                                                      \
            FOR_EACH(RECORD_MEMBER_, __VA_ARGS__)                                                                      \
            type.Finish();                                                                                             \
            return true;                                                                                               \
        }();                                                                                                           \
        (void)done;                                                                                                    \
        return type;                                                                                                   \
    }
