#pragma once

#include "veltramond/plotting/names.h"

#include <compare>
#include <map>
#include <optional>

namespace veltramond::platform {
class Brush;
}

namespace veltramond::plotting {

/// What a series is drawn with: its markers are controls, its lines and areas are shapes, and its bars are borders or
/// shapes.
enum class SeriesElement { Marker, Shape, Border };

/// Gives colours to the styles of a series, where these leave them open. The same question has the same answer, so that an
/// element keeps its style from plot to plot.
class StyleSettersCache {
public:
    struct Setters {
        Ref<platform::Brush> stroke;
        std::optional<double> strokeThickness;
        Ref<platform::Brush> fill;

        auto operator<=>(const Setters&) const = default;
    };

    /// A style that is based on the given one, which may be null. A fill there gives way unless the style sets it itself.
    Ref<const platform::Style> CreateStyle(const Ref<const platform::Style>& style, SeriesElement element,
                                           const Setters& setters);
    void Clear() { styles.clear(); }

private:
    struct Question {
        Ref<const platform::Style> style;
        SeriesElement element;
        Setters setters;

        auto operator<=>(const Question&) const = default;
    };

    std::map<Question, Ref<const platform::Style>> styles;
};

}  // namespace veltramond::plotting
