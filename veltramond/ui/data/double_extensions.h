#pragma once

#include <cmath>
#include <limits>

namespace veltramond::ui {

class DoubleExtensions {
public:
    static constexpr double DoubleEpsilon = std::numeric_limits<double>::epsilon();

    /// From 0 to less than 360; 0 for what is infinite or no number.
    static double GetNormalizedDegreeAngle(double angle) {
        if (!std::isfinite(angle)) return 0;
        double rest = std::fmod(angle, 360);
        return rest < 0 ? rest + 360 : rest;
    }
    static bool IsAngleInDegreesVerticallyFlat(double angle) { return angle == 90 || angle == 270; }

    /// Whether two numbers differ by no more than the errors of a calculation.
    static bool IsEffectivelyEqual(double left, double right) {
        return left == right || std::abs(left - right) < (std::abs(left) + std::abs(right) + 10) * DoubleEpsilon;
    }
};

}  // namespace veltramond::ui
