/*
 * Builds what a pie chart shows and finds the largest pie that its labels and legend leave room
 * for. LayOut runs the steps: series become rings, rings become slice and text elements, the
 * legend is measured, the pie gets its place, and then outlines, texts and tethers follow from it.
 * The steps go through rings and slices in the same order, so a running number is enough to find
 * the element of a slice. Labels point into the rings, so both have to be made anew together.
 * Elements are kept and used again.
 */
#include "veltramond/charts/pies/pie_panel.h"

#include "veltramond/charts/clip_to_bounds.h"
#include "veltramond/charts/ground.h"
#include "veltramond/charts/layout/chart_marker.h"
#include "veltramond/charts/logical_children.h"
#include "veltramond/charts/measure_anew.h"
#include "veltramond/charts/percentage_text.h"
#include "veltramond/charts/pies/pie_chart.h"
#include "veltramond/charts/pies/pie_slice.h"
#include "veltramond/platform/controls/tool_tip_service.h"
#include "veltramond/platform/drawing/brush.h"
#include "veltramond/platform/elements/canvas.h"
#include "veltramond/platform/elements/grid.h"
#include "veltramond/platform/elements/shapes.h"
#include "veltramond/platform/elements/text_block.h"
#include "veltramond/platform/markup/resource_dictionary.h"
#include "veltramond/platform/markup/style.h"
#include "veltramond/plotting/fixed_geometry.h"
#include "veltramond/ui/drawing/geometry_extensions.h"

#include <algorithm>
#include <cmath>

namespace veltramond::charts {
namespace {

Ref<platform::Geometry> MakeOutline(const PieSliceInfo& slice, const PiePlace& pie, double innerRadius, double outerRadius) {
    using platform::CanvasGeometry;
    // An arc cannot end where it begins.
    constexpr double AlmostWhole = 1 - 1e-6;
    // A single slice may miss 1 by a rounding error, so anything this close is drawn as full
    // circles, the inner one only where there is a hole.
    if (slice.percentage > AlmostWhole) {
        const CanvasGeometry circles[] = {CanvasGeometry::Ellipse(pie.center, outerRadius, outerRadius),
                                          CanvasGeometry::Ellipse(pie.center, innerRadius, innerRadius)};
        return Make<plotting::FixedGeometry>(CanvasGeometry::Group(std::span(circles).first(innerRadius > 0 ? 2 : 1)));
    }
    platform::CanvasPathBuilder builder;
    // Two arcs of the same radius and direction join the same two points; the flag picks the one
    // longer than half a circle.
    bool isLarge = slice.percentage > 0.5;
    builder.BeginFigure(pie.At(slice.start, outerRadius));
    builder.AddArc(pie.At(slice.End(), outerRadius), outerRadius, outerRadius, 0, platform::SweepDirection::Clockwise,
                   isLarge);
    // With an inner radius of 0 this ends at the centre, and closing the figure draws the other
    // side of the wedge. Otherwise the inner arc leads back to the starting side first.
    builder.AddLine(pie.At(slice.End(), innerRadius));
    if (innerRadius > 0) {
        builder.AddArc(pie.At(slice.start, innerRadius), innerRadius, innerRadius, 0,
                       platform::SweepDirection::Counterclockwise, isLarge);
    }
    builder.EndFigure(true);
    return Make<plotting::FixedGeometry>(builder.Build());
}

}  // namespace

void PiePanel::SetChart(PieChart* newChart) {
    chart = newChart;
    // The elements belong to the old layers, so they go along with them. Without a chart the panel
    // stays empty, and the layout methods do nothing.
    slices.clear();
    texts.clear();
    Children().Clear();
    if (!chart) return;
    logicalGrid = Make<platform::Canvas>();
    tethers = Make<platform::Path>();
    sliceLayer = Make<platform::Grid>();
    labelLayer = Make<platform::Canvas>();
    legend = Make<Legend>();
    // The order is that of painting: tethers over the slices, texts over both.
    for (const Ref<platform::UIElement>& part :
         std::initializer_list<Ref<platform::UIElement>>{logicalGrid, sliceLayer, tethers, labelLayer, legend}) {
        Children().Add(part);
    }
    // The pointer has to reach the slices below, which carry the tool tips.
    tethers->SetIsHitTestVisible(false);
    labelLayer->SetIsHitTestVisible(false);
}

void PiePanel::SetLogicalParts(const std::vector<Ref<platform::UIElement>>& parts) {
    // Needs a chart to have been set before, since SetChart makes the canvas.
    SetLogicalChildren(*logicalGrid, parts);
}

// --- Layout

Size PiePanel::MeasureOverride(Size available) {
    Size size = ui::SizeExtensions::GetNonInfiniteSize(available);
    if (chart) LayOut(size);
    return size;
}

Size PiePanel::ArrangeOverride(Size finalSize) {
    if (!chart) return finalSize;
    // Everything is placed for one exact size, so a different final size needs the whole layout
    // again.
    if (finalSize != laidOutSize) LayOut(finalSize);
    ClipToBounds(*this, finalSize);
    logicalGrid->Arrange({});
    for (const Ref<platform::UIElement>& part :
         std::initializer_list<Ref<platform::UIElement>>{sliceLayer, tethers, labelLayer}) {
        part->Arrange(Rect({}, finalSize));
    }
    legend->Arrange(legendPlace);
    return finalSize;
}

void PiePanel::OnRender(platform::DrawingSession& session) {
    Panel::OnRender(session);
    // The edges of slices and the legend are painted with the ground found during layout. If the
    // chart stands on another one by now, they have to be made anew.
    if (chart && !IsOnGround(*chart, ground)) InvalidateMeasure();
}

void PiePanel::LayOut(Size size) {
    // Set before the steps, since the legend and the layers are measured with it.
    laidOutSize = size;
    ground = FindGround(*chart);
    // The logical parts take no room; they are arranged in an empty rectangle, too.
    logicalGrid->Measure({});
    ReadSeries();
    MakeSlices();
    MakeLabels();
    MeasureLegend();
    PlacePie(size);
    ShowSlices();
    ShowTethers();
}

/// Elements stay from one layout to the next.
template <class T>
Ref<T> PiePanel::Reuse(std::vector<Ref<T>>& pool, size_t number, platform::Panel& layer) {
    // One element is added at most, so callers have to count up from 0 without gaps. An element
    // used before may have been collapsed, hence the visibility below.
    if (number == pool.size()) {
        pool.push_back(Make<T>());
        layer.Children().Add(pool.back());
    }
    pool[number]->SetVisibility(platform::Visibility::Visible);
    return pool[number];
}

void PiePanel::ReadSeries() {
    // From here until MakeLabels the labels of the last layout point to slices that are gone, so
    // no step in between may read them.
    rings.clear();
    for (const auto& series : chart->Series()) {
        if (series->Visibility() != platform::Visibility::Visible) continue;
        for (auto& ring : CreatePieRings(*series)) rings.push_back(std::move(ring));
    }
}

void PiePanel::MakeSlices() {
    size_t count = 0;
    for (const auto& ring : rings) {
        // A ring of children needs the number of slices in its parents' ring. CreatePieRings
        // returns that ring for each series, so the search finds one.
        auto isParent = [&](const PieRing& other) { return other.series == ring.series && !other.isOfChildren; };
        int parentCount = static_cast<int>(std::ranges::find_if(rings, isParent)->slices.size());
        for (const auto& info : ring.slices) {
            auto slice = Reuse(slices, count++, *sliceLayer);
            // The style comes first, since ShowEdge looks at what it sets.
            slice->SetStyle(ring.StyleOf(info, parentCount));
            ShowEdge(*slice);
            std::u16string tip = ring.ToolTipOf(info);
            // An empty value takes away the tip that the element may have from an earlier slice.
            platform::ToolTipService::SetToolTip(*slice, tip.empty() ? Value() : Value(tip));
        }
    }
    // Left over from a layout with more slices.
    for (size_t i = count; i < slices.size(); ++i) slices[i]->SetVisibility(platform::Visibility::Collapsed);
}

void PiePanel::ShowEdge(PieSlice& slice) const {
    auto brush = chart->BorderBrush();
    ShowGround(slice, PieSlice::BorderBrushProperty(), slice.Style(), brush ? brush : ground);
    auto thickness = chart->BorderThickness();
    // A value set on the element would win over its style, so the chart's thickness is set only
    // where the style has none. In the other cases it is cleared, which also removes what an
    // earlier layout set. A chart thickness of zero counts as not given.
    bool isOpen = !slice.Style() || !slice.Style()->Find(PieSlice::BorderThicknessProperty());
    if (isOpen && thickness != platform::Thickness()) {
        slice.SetBorderThickness(thickness);
    } else {
        slice.ClearValue(PieSlice::BorderThicknessProperty());
    }
}

void PiePanel::MakeLabels() {
    labels.clear();
    for (const auto& ring : rings) {
        if (!ring.AreLabelsVisible()) continue;
        bool isInside = ring.LabelPosition() == PieSliceLabelPosition::Inside;
        auto brush = ring.LabelBrush();
        // The colours of slices are the same in each theme, so the text on them is, too.
        if (!brush && isInside) brush = Make<platform::SolidColorBrush>(platform::Colors::Black);
        for (const auto& info : ring.slices) {
            // The number is that of the label added below, so texts[i] belongs to labels[i].
            // ShortenLabels and ShowTethers rely on this.
            auto text = Reuse(texts, labels.size(), *labelLayer);
            // ShortenLabels may have set both in the last layout; the text has to be measured at
            // its full width first.
            text->ClearValue(platform::TextBlock::MaxWidthProperty());
            text->ClearValue(platform::TextBlock::TextTrimmingProperty());
            text->SetStyle(ring.LabelStyle());
            text->SetText(ring.LabelOf(info));
            if (brush) {
                text->SetForeground(brush);
            } else {
                text->ClearValue(platform::TextBlock::ForegroundProperty());
            }
            text->Measure({platform::Infinity, platform::Infinity});
            labels.push_back({.slice = &info,
                              .size = text->DesiredSize(),
                              .isInside = isInside,
                              .isKeptInside = ring.series->LabelInsideFitMode() == PieSliceLabelInsideFitMode::Hide});
        }
    }
}

void PiePanel::MeasureLegend() {
    legend->SetVisibility(chart->IsLegendVisible() ? platform::Visibility::Visible : platform::Visibility::Collapsed);
    if (chart->IsLegendVisible()) {
        auto find = [&](std::u16string_view key) {
            auto style = platform::ResourceDictionary::FindFor(*this, key);
            return style ? style->As<Ref<const platform::Style>>() : nullptr;
        };
        auto keyStyle = find(u"ChartBarLegendMarkerStyle");
        std::vector<Ref<LegendKey>> keys;
        size_t number = 0;
        for (const auto& ring : rings) {
            for (const auto& info : ring.slices) {
                // Counts slices that are not in the legend, too, or else the following keys would
                // get the colours of other slices. The fill is read from the element, so
                // MakeSlices has to come first.
                auto fill = slices[number++]->Background();
                if (!ring.IsVisibleInLegend()) continue;
                // A slice without a title is listed by its value.
                auto label = info.title.empty() ? FormatPercentage(u"{0}", {info.value}) : info.title;
                keys.push_back(Make<LegendKey>(
                    label, keyStyles.CreateStyle(keyStyle, plotting::SeriesElement::Marker, {.fill = fill})));
            }
        }
        legend->SetStyle(chart->LegendStyle() ? chart->LegendStyle() : find(u"OutsideLegendStyle"));
        ShowGround(*legend, Legend::BackgroundProperty(), legend->Style(), ground);
        legend->SetMargin(chart->LegendMargin());
        legend->SetOrientation(Legend::OrientationAt(chart->LegendVerticalPosition()));
        legend->SetKeys(keys);
    }
    // Also when it is collapsed: its desired size is then zero, and PlacePie gives the pie all the
    // room.
    MeasureAnew(*legend, laidOutSize);
}

void PiePanel::PlacePie(Size size) {
    auto horizontal = chart->LegendHorizontalPosition();
    auto vertical = chart->LegendVerticalPosition();
    Rect room = Legend::RoomBeside(size, legend->DesiredSize(), {}, horizontal, vertical);
    bool hasLegendRoom = Legend::LeavesRoom(size, room);
    legend->ShowIf(hasLegendRoom);
    // The legend is given up before the pie is, and the room it would have taken goes back to the
    // pie.
    if (!hasLegendRoom) room = Rect({}, size);

    // A small pie says more than its labels.
    constexpr double MinimumChartSize = 80;
    // In a room of 600 by 300 the pie claims a width of 200 and the labels may take 400. In one of
    // 200 by 300 a third would be 67, so 80 is claimed and 120 is left.
    ShortenLabels(room.width - std::max(MinimumChartSize, std::min(room.width / 3, room.height)));
    platform::Thickness around = PieLabelPlacer::RoomBeside(labels);
    Size pie = around.Inside(room.Size());
    // Labels inside the slices take no room and stay. Those beside the pie are hidden all
    // together, and the room is shared out again without them.
    if (std::min(pie.width, pie.height) < MinimumChartSize) {
        for (auto& label : labels) label.isHidden = !label.isInside;
        around = {};
        pie = room.Size();
    }
    // The whole stands in the middle, with the legend next to the pie.
    double diameter = std::floor(std::min(pie.width, pie.height));
    Size block = around.Around({diameter, diameter});
    // What the legend takes, plus the pie with its labels. If a legend takes 200 of a width of 800
    // and the block is 560 wide, the whole is 760, and 20 stay free on either side.
    Size whole(size.width - room.width + block.width, size.height - room.height + block.height);
    Point corner = {std::floor((size.width - whole.width) / 2), std::floor((size.height - whole.height) / 2)};
    Rect plot(corner + room.Position(), block);
    double edge = std::max(1.0, chart->BorderThickness().left);  // half of it lies outside
    // A diameter of 360 with an edge of 2 gives a radius of 179, so the outer half of the edge
    // isn't cut off.
    place = {{plot.x + around.left + diameter / 2, plot.y + around.top + diameter / 2},
             std::max(0.0, (diameter - edge) / 2)};
    // The legend is placed within the whole, as if that began at 0, and then moved along with it.
    legendPlace = Legend::BoundsIn(whole, plot.Offset({-corner.x, -corner.y}), legend->DesiredSize(), horizontal, vertical)
                      .Offset(corner);
    // It may be longer than the pie.
    legendPlace.y = std::max(0.0, std::min(legendPlace.y, size.height - legendPlace.height));
}

void PiePanel::ShortenLabels(double room) {
    constexpr double SmallestWidth = 24;
    auto [left, right] = PieLabelPlacer::LongestBeside(labels, room);
    for (size_t i = 0; i < labels.size(); ++i) {
        PieLabel& label = labels[i];
        double width = std::floor(label.IsOnRight() ? right : left);
        // Below the smallest width nothing is shortened, as hardly a letter would be left;
        // PlacePie then finds out whether the pie is still large enough beside the full texts.
        if (label.isInside || label.size.width <= width || width < SmallestWidth) continue;
        texts[i]->SetTextTrimming(platform::TextTrimming::MiddleEllipsis);
        texts[i]->SetMaxWidth(width);
        // The trimmed text may be narrower than its limit, and the pie gets the difference.
        texts[i]->Measure({platform::Infinity, platform::Infinity});
        label.size = texts[i]->DesiredSize();
    }
}

void PiePanel::ShowSlices() {
    double lengths = 0;
    for (const auto& ring : rings) lengths += ring.length;
    // Rings share the radius outside the hole by their lengths. With a radius of 100, a hole of
    // 0.4 and lengths of 1 and 2, they reach from 40 to 60 and from 60 to 100.
    double start = place.radius * chart->HoleRadius();
    double broadness = lengths > 0 ? (place.radius - start) / lengths : 0;
    size_t number = 0;
    auto label = labels.begin();
    for (const auto& ring : rings) {
        double end = start + ring.length * broadness;
        for (const auto& info : ring.slices) {
            slices[number++]->Show(info, MakeOutline(info, place, start, end));
            // The same condition as in MakeLabels. If the two differed, labels would get the radii
            // of other slices.
            if (!ring.AreLabelsVisible()) continue;
            label->innerRadius = start;
            label->outerRadius = end;
            ++label;
        }
        start = end;
    }
}

void PiePanel::ShowTethers() {
    // Only now do the labels have the radii that their places depend on.
    PieLabelPlacer::Place(labels, place, laidOutSize.height);
    platform::CanvasPathBuilder lines;
    // There may be more texts than labels, left from earlier layouts; those are collapsed like the
    // hidden ones.
    for (size_t i = 0; i < texts.size(); ++i) {
        bool isShown = i < labels.size() && !labels[i].isHidden;
        if (!isShown) {
            texts[i]->SetVisibility(platform::Visibility::Collapsed);
            continue;
        }
        platform::Canvas::SetLeft(*texts[i], std::round(labels[i].bounds.x));
        platform::Canvas::SetTop(*texts[i], std::round(labels[i].bounds.y));
        // A text on its slice needs no line.
        if (labels[i].isInside) continue;
        auto points = PieLabelPlacer::TetherOf(labels[i], place);
        lines.BeginFigure(points[0]);
        for (Point point : std::span(points).subspan(1)) lines.AddLine(point);
        lines.EndFigure(false);
    }
    tethers->SetData(Make<plotting::FixedGeometry>(lines.Build()));
    tethers->SetStroke(chart->TetherBrush() ? chart->TetherBrush() : chart->Foreground());
    // Measured last, when the outlines, texts and lines in them are complete; an element has to be
    // measured before it is arranged.
    for (const Ref<platform::UIElement>& part :
         std::initializer_list<Ref<platform::UIElement>>{sliceLayer, tethers, labelLayer}) {
        part->Measure(laidOutSize);
    }
}

}  // namespace veltramond::charts
