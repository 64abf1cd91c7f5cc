#pragma once

#include "veltramond/charts/names.h"
#include "veltramond/platform/drawing/thickness.h"
#include "veltramond/plotting/data_type_helper.h"

#include <cmath>
#include <span>
#include <vector>

namespace veltramond::charts {

/// What a series says about the label of one point.
struct PointLabel : ui::LabelInfo {
    /// How long the part of a stack is in whose middle the label stands. Missing for a label beside its point.
    double segment = plotting::Missing;

    bool IsInside() const { return !std::isnan(segment); }
};

/// A label on its way to its place: what it says, how large it is, and then where it stands.
struct PlacedLabel {
    const PointLabel* info;
    Size size;

    bool isMovedUp = false;
    /// Where the line from the data point ends. The label turns about it.
    Point anchor = {};
    /// The same from the label's own corner.
    Point anchorInLabel = {};
    Rect bounds = {};
    /// There was no room for it.
    bool isHidden = false;
};

/// Puts labels beside their data points: above or below them, or left or right for horizontal bars.
class LabelPlacer {
public:
    static void Place(std::span<PlacedLabel> labels);
    /// How far labels reach out of an area.
    static platform::Thickness ExcessOf(std::span<const PlacedLabel> labels, const Rect& area);
    /// Stacks labels that would cover each other or the others, as far as the area allows. What finds no room is hidden.
    static void FixCollisions(std::span<PlacedLabel> labels, std::span<const PlacedLabel> others, const Rect& area);
};

}  // namespace veltramond::charts
