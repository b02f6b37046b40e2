// FOR_EACH(macro, a, b, ...) expands to macro(a) macro(b) ...; up to 340 arguments.
#pragma once
// Each EXPAND_ reads the whole text once more, so every reading takes four arguments.
#define FOR_EACH(f, ...) __VA_OPT__(EXPAND_4_(FOR_EACH_1_(f, __VA_ARGS__)))
#define FOR_EACH_1_(f, a, ...) f(a) __VA_OPT__(FOR_EACH_2_(f, __VA_ARGS__))
#define FOR_EACH_2_(f, a, ...) f(a) __VA_OPT__(FOR_EACH_3_(f, __VA_ARGS__))
#define FOR_EACH_3_(f, a, ...) f(a) __VA_OPT__(FOR_EACH_4_(f, __VA_ARGS__))
#define FOR_EACH_4_(f, a, ...) f(a) __VA_OPT__(FOR_EACH_AGAIN_ EXPAND_PARENS_ (f, __VA_ARGS__))
#define FOR_EACH_AGAIN_() FOR_EACH_1_
#define EXPAND_PARENS_ ()
#define EXPAND_4_(...) EXPAND_3_(EXPAND_3_(EXPAND_3_(EXPAND_3_(__VA_ARGS__))))
#define EXPAND_3_(...) EXPAND_2_(EXPAND_2_(EXPAND_2_(EXPAND_2_(__VA_ARGS__))))
#define EXPAND_2_(...) EXPAND_1_(EXPAND_1_(EXPAND_1_(EXPAND_1_(__VA_ARGS__))))
#define EXPAND_1_(...) __VA_ARGS__
#define JOIN_(a, b) JOIN_2_(a, b)
#define JOIN_2_(a, b) a##b
