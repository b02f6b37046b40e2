// FOR_EACH(macro, a, b, ...) expands to macro(a) macro(b) ...; up to 340 arguments.
#pragma once
#define FOR_EACH(f, ...) __VA_OPT__(EXPAND_5_(FOR_EACH_STEP_(f, __VA_ARGS__)))
#define FOR_EACH_STEP_(f, a, ...) f(a) __VA_OPT__(FOR_EACH_AGAIN_ EXPAND_PARENS_ (f, __VA_ARGS__))
#define FOR_EACH_AGAIN_() FOR_EACH_STEP_
#define EXPAND_PARENS_ ()
#define EXPAND_5_(...) EXPAND_4_(EXPAND_4_(EXPAND_4_(EXPAND_4_(__VA_ARGS__))))
#define EXPAND_4_(...) EXPAND_3_(EXPAND_3_(EXPAND_3_(EXPAND_3_(__VA_ARGS__))))
#define EXPAND_3_(...) EXPAND_2_(EXPAND_2_(EXPAND_2_(EXPAND_2_(__VA_ARGS__))))
#define EXPAND_2_(...) EXPAND_1_(EXPAND_1_(EXPAND_1_(EXPAND_1_(__VA_ARGS__))))
#define EXPAND_1_(...) __VA_ARGS__
#define JOIN_(a, b) JOIN_2_(a, b)
#define JOIN_2_(a, b) a##b
