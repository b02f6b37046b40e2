// Rounding with named rules, angles, and smoothing of single numbers.
#pragma once
#include <cstdint>

namespace engine {

inline constexpr float kDegrees = 57.29578f;    // degrees in a radian
inline constexpr float kRadians = 0.017453292f; // radians in a degree

// To an integer. What is out of range, infinite or not a number gives the smallest integer.
int32_t RoundEven(double value); // halves to the even neighbour
int32_t Truncate(double value);
int32_t RoundHalfUp(double value);
int32_t RoundAwayFromZero(double value);
int32_t FloorToInt(double value);
int32_t CeilToInt(double value);

float Repeat(float value, float length); // into [0, length)
float DeltaAngle(float from, float to);  // the shortest turn in degrees, in (-180, 180]

// Critically damped smoothing towards the target, without overshoot. The velocity is kept between calls; a duration of
// 0 changes nothing.
float SmoothDamp(float current, float target, float& velocity, float smoothTime, float seconds);
float SmoothDampAngle(float current, float target, float& velocity, float smoothTime, float seconds);

} // namespace engine
