#pragma once

#include "veltramond/base/type.h"

namespace veltramond::platform {

enum class PenLineCap { Flat = 0, Square = 1, Round = 2 };
enum class PenLineJoin { Miter = 0, Bevel = 1, Round = 2 };
enum class DashStyle { Solid = 0, Dash = 1, Dot = 2, DashDot = 3 };

/// How an outline looks apart from its colour and thickness. Dashes grow with the thickness.
struct StrokeStyle {
    platform::DashStyle dashStyle = platform::DashStyle::Solid;
    PenLineCap lineCap = PenLineCap::Flat;
    PenLineJoin lineJoin = PenLineJoin::Miter;
    /// How far a pointed corner may reach, in half thicknesses. 0 stands for the usual limit.
    double miterLimit = 0;

    bool operator==(const StrokeStyle&) const = default;
};

}  // namespace veltramond::platform

ENUMERATION(veltramond::platform::PenLineCap, u"PenLineCap", {u"Flat", 0}, {u"Square", 1}, {u"Round", 2})
ENUMERATION(veltramond::platform::PenLineJoin, u"PenLineJoin", {u"Miter", 0}, {u"Bevel", 1}, {u"Round", 2})
ENUMERATION(veltramond::platform::DashStyle, u"DashStyle", {u"Solid", 0}, {u"Dash", 1}, {u"Dot", 2}, {u"DashDot", 3})
