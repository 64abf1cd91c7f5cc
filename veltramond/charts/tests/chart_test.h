/*
 * Gives the chart tests a window without a screen, ways to fill it from markup, and ways to read
 * back what is seen. Show builds a chart and makes it the host's content, GiveItems hands it data,
 * and the other helpers walk the visual tree of the current chart. They measure the layout as it
 * stands, so after changing a property a test lets the host run until idle first. Show replaces
 * the chart, and references to the earlier one no longer describe what the helpers see.
 */
#pragma once

#include "veltramond/base/culture.h"
#include "veltramond/base/unicode.h"
#include "veltramond/charts/layout/axis_visual.h"
#include "veltramond/charts/layout/chart_canvas.h"
#include "veltramond/charts/layout/chart_marker.h"
#include "veltramond/charts/layout/chart_panel.h"
#include "veltramond/charts/register_types.h"
#include "veltramond/charts/tests/sample.h"
#include "veltramond/charts/xy_chart.h"
#include "veltramond/platform/elements/text_block.h"
#include "veltramond/platform/elements/visual_tree_helper.h"
#include "veltramond/platform/markup/markup.h"
#include "veltramond/platform/windows/headless_host.h"
#include "veltramond/platform/windows/view_context.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <list>
#include <string>
#include <vector>

namespace veltramond::charts {

using testing::DoubleNear;
using testing::ElementsAre;
using testing::IsEmpty;

/// A chart in a window without a screen, and what is seen of it.
class ChartTest : public testing::Test {
protected:
    // Runs once before the first test of a suite, as markup can build chart types and paths can
    // read samples only after they are registered.
    static void SetUpTestSuite() {
        RegisterTypes();
        Sample::Register();
    }

    /// The markup of series and axes. The chart is 500 by 300, and keeps nothing free around its values.
    Ref<XYChart> Show(const std::string& content, const std::string& attributes = "") {
        // Both arguments are pasted in as they are and must be valid markup. PaddingPercentage is
        // already set here, so the attributes may not name it again.
        std::string text = "<XYChart xmlns='charts' PaddingPercentage='0' " + attributes + ">" + content + "</XYChart>";
        // A list keeps its strings in place when more are added, so texts from earlier calls stay
        // valid. A vector could move them.
        chart = base::As<XYChart>(platform::Markup::Build(*texts.insert(texts.end(), text)));
        host.SetContent(chart);
        return chart;
    }
    /// The same with items for the first series.
    void ShowItems(const std::string& content, const std::vector<std::pair<Value, Value>>& items) {
        Show(content);
        GiveItems(0, items);
    }
    // Sets the paths to suit the direction of the series, then the items, and lets the host run,
    // so that a test can measure right afterwards.
    void GiveItems(int index, const std::vector<std::pair<Value, Value>>& items) {
        auto series = chart->Series()[index];
        bool isHorizontal = series->LogicalOrientation() == platform::Orientation::Horizontal;
        series->SetXPath(isHorizontal ? u"Category" : u"Amount");
        series->SetYPath(isHorizontal ? u"Amount" : u"Category");
        series->SetItemsSource(Samples(items));
        host.RunUntilIdle();
    }

    static bool IsShown(const platform::UIElement& element) { return platform::VisualTreeHelper::IsVisible(element); }
    static std::vector<std::string> TextsIn(const platform::UIElement& element) {
        std::vector<std::string> shown;
        for (const auto& text : platform::VisualTreeHelper::GetAllDescendants<platform::TextBlock>(element)) {
            // Collapsed and empty texts are skipped, so a test compares just what a person could
            // read.
            if (IsShown(*text) && !text->Text().empty()) shown.push_back(base::ToUtf8(text->Text()));
        }
        return shown;
    }
    /// The labels of an axis, in the order of their places.
    template <class Visual>
    std::vector<std::string> Labels(int index = 0) const {
        // The index picks one of several axes of the same kind. If there is none, the list is
        // empty and the test does not crash.
        auto visual = platform::VisualTreeHelper::GetDescendant<Visual>(*chart, nullptr, index);
        if (!visual) return {};
        std::vector<std::pair<double, std::string>> labels;
        for (const auto& text : platform::VisualTreeHelper::GetAllDescendants<platform::TextBlock>(*visual)) {
            if (!IsShown(*text) || text->Text().empty()) continue;
            Rect place = PlaceOf(*text);
            // The x axis is sorted from left to right. For y the sign is turned, as y grows
            // downwards: labels at 200 and 100 become -200 and -100, so the lower one comes first
            // and values read upwards.
            labels.emplace_back(std::is_same_v<Visual, XAxisVisual> ? place.x : -place.y, base::ToUtf8(text->Text()));
        }
        std::ranges::sort(labels);
        std::vector<std::string> sorted;
        for (auto& label : labels) sorted.push_back(std::move(label.second));
        return sorted;
    }

    // The result is relative to the chart's corner and not to the element's parent, so places of
    // elements from different parts can be compared.
    Rect PlaceOf(const platform::UIElement& element) const {
        return element.TransformToVisual(chart.get()).TransformBounds(Rect({}, element.RenderSize()));
    }
    // The first canvas found in the chart stands for the plot. One must exist.
    Rect Plot() const { return PlaceOf(*platform::VisualTreeHelper::GetDescendant<ChartCanvas>(*chart)); }
    /// In the plot, in the order in which they were drawn.
    template <class Element>
    std::vector<Rect> Places() const {
        std::vector<Rect> places;
        // Taken off each place, so that results are relative to the plot. Add Plot().x and
        // Plot().y to compare them with PlaceOf.
        Point corner = Plot().Position();
        for (const auto& layer : platform::VisualTreeHelper::GetAllDescendants<ChartCanvas>(*chart)) {
            for (const auto& element : platform::VisualTreeHelper::GetAllDescendants<Element>(*layer)) {
                places.push_back(PlaceOf(*element).Offset({-corner.x, -corner.y}));
            }
        }
        return places;
    }

    // The order of these members matters: the scope is made from the host's view, so the host
    // comes first and, as members are destroyed in reverse, also outlives it.
    platform::HeadlessHost host{{500, 300}};
    platform::ViewContext::Scope scope{host.View()};
    // Fixes how numbers and dates are written, so expected texts do not depend on the settings of
    // the machine.
    base::CultureScope culture{u"en-US"};
    std::list<std::string> texts;  // markup reads them later, too
    Ref<XYChart> chart;
};

}  // namespace veltramond::charts
