/*
 * Builds a chart from markup, draws it in a headless window and gives back what appeared, either
 * as pixels or as the bars in its visual tree. Show replaces whatever the page held and runs the
 * host until it is idle. A test that changes the chart afterwards has to call host.RunUntilIdle
 * itself before it looks at pixels again. Coordinates passed to PixelAt and returned by Painted
 * count from the chart's corner, not from the window's.
 */
#pragma once

#include "veltramond/base/observable_collection.h"
#include "veltramond/base/unicode.h"
#include "veltramond/microcharts/primitives/plot_shapes.h"
#include "veltramond/microcharts/register_types.h"
#include "veltramond/microcharts/tests/reading.h"
#include "veltramond/microcharts/xy/micro_xy_chart.h"
#include "veltramond/platform/drawing/brush.h"
#include "veltramond/platform/drawing/canvas_bitmap.h"
#include "veltramond/platform/elements/canvas.h"
#include "veltramond/platform/markup/markup.h"
#include "veltramond/platform/windows/headless_host.h"
#include "veltramond/platform/windows/view_context.h"
#include "veltramond/ui/elements/visual_tree_helper_extended.h"

#include <gtest/gtest.h>

namespace veltramond::platform {

// GoogleTest finds this by argument-dependent lookup, so it has to stay in the namespace of Rect.
// A failed comparison then prints 0,0 100x40.
inline void PrintTo(const Rect& rect, std::ostream* out) {
    *out << rect.x << "," << rect.y << " " << rect.width << "x" << rect.height;
}

}  // namespace veltramond::platform

namespace veltramond::microcharts {

using ReadingList = base::ObservableCollection<Ref<Reading>>;

/// Micro charts on a white page without a screen, 20 pixels from its corner. What they drew is found by its pixels.
class MicroChartTest : public testing::Test {
protected:
    // Runs once for each test suite. A program with several aliases of this fixture repeats it, so
    // both registrations must bear being called again.
    static void SetUpTestSuite() {
        RegisterTypes();
        Reading::Register();
    }

    MicroChartTest() {
        page->SetBackground(Make<platform::SolidColorBrush>(platform::Colors::White));
        page->SetRequestedTheme(platform::ElementTheme::Light);
        host.SetContent(page);
    }

    /// Attributes and content of one element: Show<MicroXYChart>("MicroXYChart Width='100'", "<m:MicroLineSeries/>").
    template <class Chart>
    Ref<Chart> Show(const std::string& start, const std::string& content = {}, const Value& data = {}) {
        // The closing tag takes the name up to the first space; without a space, substr takes all
        // of start.
        auto chart = base::As<Chart>(platform::Markup::Build("<m:" + start +
                                                             " xmlns='platform' xmlns:x='markup' xmlns:m='microcharts'>" +
                                                             content + "</m:" + start.substr(0, start.find(' ')) + ">"));
        chart->SetDataContext(data);
        platform::Canvas::SetLeft(*chart, Origin);
        platform::Canvas::SetTop(*chart, Origin);
        // Earlier charts have to go, or a loop of cases would find their pixels too.
        page->Children().Clear();
        page->Children().Add(chart);
        host.RunUntilIdle();
        return chart;
    }

    /// The smallest rectangle in the chart with everything that is not white, or of one colour only.
    Rect Painted(std::optional<Color> color = std::nullopt) const {
        const auto& picture = host.Picture();
        // Stays Empty if no pixel matches. The whole window is searched, so neighbours on the page
        // count as well, and anything left of or above the chart gives negative coordinates.
        Rect painted = Rect::Empty;
        for (int y = 0; y < picture.PixelHeight(); ++y) {
            for (int x = 0; x < picture.PixelWidth(); ++x) {
                Color pixel = picture.PixelAt(x, y);
                if (color ? pixel == *color : pixel != platform::Colors::White) {
                    painted = painted.Union(Rect(x - Origin, y - Origin, 1, 1));
                }
            }
        }
        return painted;
    }
    Color PixelAt(int x, int y) const { return host.Picture().PixelAt(x + Origin, y + Origin); }
    /// Of all series, from left to right.
    static std::vector<Rect> Bars(const platform::UIElement& chart) {
        // These are the rectangles the shapes hold, not pixels, so a bar without height is listed
        // although nothing of it can be seen.
        std::vector<Rect> bars;
        for (const auto& shape : ui::VisualTreeHelperExtended::GetAllDescendants<PlotBars>(chart)) {
            bars.insert(bars.end(), shape->Bars().begin(), shape->Bars().end());
        }
        std::ranges::sort(bars, {}, [](const Rect& bar) { return std::pair(bar.x, bar.y); });
        return bars;
    }

    static constexpr int Origin = 20;
    static constexpr Color Blue = Color::FromRgb(0x4978b1);

    // The order of these members matters: scope takes its view from host, and page is made after
    // scope and released before it. From Origin, 180 by 120 pixels remain for a chart.
    platform::HeadlessHost host{{200, 140}};
    platform::ViewContext::Scope scope{host.View()};
    Ref<platform::Canvas> page = Make<platform::Canvas>();
};

}  // namespace veltramond::microcharts
