/*
 * Lets generic code treat plain numbers, points, sizes, rectangles, thicknesses and corner radii
 * alike, as short rows of numbers. Each specialisation takes a value apart with Of and puts it
 * together again with Make, so both must keep the same order of components. Count has to equal the
 * length of their array, because Uniform builds an array of that length and hands it to Make.
 * Minimum and Maximum are whole values of the edited type, so a bound can differ from component to
 * component. A type without a specialisation of its own uses the primary template and counts as
 * one number.
 */
#pragma once

#include "veltramond/editboxes/values/numeric_helper.h"
#include "veltramond/platform/drawing/thickness.h"

#include <array>

namespace veltramond::editboxes {

/// The numbers that a value consists of, in the order in which people write them. Specialised for each type that the boxes
/// edit; a plain number has itself.
template <class T>
struct Components {
    using Number = T;
    static constexpr int Count = 1;
    static constexpr T Minimum = NumericHelper<T>::DefaultMinimum;
    static constexpr T Maximum = NumericHelper<T>::DefaultMaximum;
    static std::array<T, 1> Of(T value) { return {value}; }
    static T Make(const std::array<T, 1>& numbers) { return numbers[0]; }
};

template <>
struct Components<Point> {
    using Number = double;
    static constexpr int Count = 2;
    static constexpr Point Minimum{-100000, -100000};
    static constexpr Point Maximum{100000, 100000};
    static std::array<double, 2> Of(Point value) { return {value.x, value.y}; }
    static Point Make(const std::array<double, 2>& numbers) { return {numbers[0], numbers[1]}; }
};

template <>
struct Components<Size> {
    using Number = double;
    static constexpr int Count = 2;
    static constexpr Size Minimum{0, 0};
    static constexpr Size Maximum{100000, 100000};
    static std::array<double, 2> Of(Size value) { return {value.width, value.height}; }
    static Size Make(const std::array<double, 2>& numbers) { return {numbers[0], numbers[1]}; }
};

template <>
struct Components<Rect> {
    using Number = double;
    static constexpr int Count = 4;
    // The position may lie below zero, but width and height start at zero.
    static constexpr Rect Minimum{-100000, -100000, 0, 0};
    static constexpr Rect Maximum{100000, 100000, 100000, 100000};
    static std::array<double, 4> Of(const Rect& value) { return {value.x, value.y, value.width, value.height}; }
    static Rect Make(const std::array<double, 4>& numbers) { return {numbers[0], numbers[1], numbers[2], numbers[3]}; }
};

template <>
struct Components<platform::Thickness> {
    using Number = double;
    static constexpr int Count = 4;
    static constexpr platform::Thickness Minimum{0, 0, 0, 0};
    static constexpr platform::Thickness Maximum{100, 100, 100, 100};
    static std::array<double, 4> Of(const platform::Thickness& value) {
        return {value.left, value.top, value.right, value.bottom};
    }
    static platform::Thickness Make(const std::array<double, 4>& numbers) {
        return {numbers[0], numbers[1], numbers[2], numbers[3]};
    }
};

template <>
struct Components<platform::CornerRadius> {
    using Number = double;
    static constexpr int Count = 4;
    static inline const platform::CornerRadius Minimum{0};
    static inline const platform::CornerRadius Maximum{50};
    static std::array<double, 4> Of(const platform::CornerRadius& value) {
        // Clockwise from the top left, so index 2 is the bottom right corner and not the bottom
        // left.
        return {value.topLeft, value.topRight, value.bottomRight, value.bottomLeft};
    }
    static platform::CornerRadius Make(const std::array<double, 4>& numbers) {
        return {numbers[0], numbers[1], numbers[2], numbers[3]};
    }
};

/// A value with the same number everywhere.
template <class T>
T Uniform(typename Components<T>::Number number) {
    // T cannot be deduced from the number, so callers have to name it: Uniform<Size>(5) fills {5,
    // 5} and makes a Size of 5 by 5. Minimum and Maximum are not applied here.
    std::array<typename Components<T>::Number, Components<T>::Count> numbers;
    numbers.fill(number);
    return Components<T>::Make(numbers);
}

}  // namespace veltramond::editboxes
