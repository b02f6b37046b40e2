#pragma once
#include "engine/base/callback.h"

namespace Krell::TypeExtensions {

namespace detail {
template<class T> inline constexpr bool isFunction = false;
template<class R, class... A> inline constexpr bool isFunction<std::function<R(A...)>> = true;
template<class... A> inline constexpr bool isFunction<engine::Callback<A...>> = true;
} // namespace detail

// Whether values of the type are functions to be called back.
template<class T> constexpr bool IsDelegate() { return detail::isFunction<std::remove_cv_t<T>>; }

} // namespace Krell::TypeExtensions
