// 4 x 4 matrices: m[row][column], translation in column 3, points as columns.
#pragma once
#include "engine/maths/quaternion.h"

namespace engine {

struct Matrix4 {
    float m[4][4] = {{1, 0, 0, 0}, {0, 1, 0, 0}, {0, 0, 1, 0}, {0, 0, 0, 1}};

    static Matrix4 TRS(Vector3 position, const Quaternion& rotation, Vector3 scale);
    static Matrix4 Translation(Vector3 position) { return TRS(position, {}, {1, 1, 1}); }
    // Looks along +z of the viewer; depth from -1 (near) to 1 (far).
    static Matrix4 Perspective(float verticalDegrees, float aspect, float near, float far);
    static Matrix4 Orthographic(float left, float right, float bottom, float top, float near, float far);

    float operator()(int row, int column) const { return m[row][column]; }
    float& operator()(int row, int column) { return m[row][column]; }
    Matrix4 operator*(const Matrix4& o) const;
    bool operator==(const Matrix4&) const = default;

    Vector3 MultiplyPoint(Vector3 p) const // for matrices without perspective
    {
        return {m[0][0] * p.x + m[0][1] * p.y + m[0][2] * p.z + m[0][3],
                m[1][0] * p.x + m[1][1] * p.y + m[1][2] * p.z + m[1][3],
                m[2][0] * p.x + m[2][1] * p.y + m[2][2] * p.z + m[2][3]};
    }
    Vector3 MultiplyVector(Vector3 v) const // a direction: without the translation
    {
        return {m[0][0] * v.x + m[0][1] * v.y + m[0][2] * v.z, m[1][0] * v.x + m[1][1] * v.y + m[1][2] * v.z,
                m[2][0] * v.x + m[2][1] * v.y + m[2][2] * v.z};
    }
    Vector4 Multiply(Vector4 v) const;
    Vector4 Column(int i) const { return {m[0][i], m[1][i], m[2][i], m[3][i]}; }
    Vector3 Position() const { return {m[0][3], m[1][3], m[2][3]}; }
    Quaternion Rotation() const;
    Matrix4 Inverse() const; // general; identity when there is none
    float Determinant() const;
};

} // namespace engine
