/*
 * Fits one axis into a strip beside the plot. Refresh measures labels and title first, adds up
 * from them how broad the strip is, and only then places texts and lines, because at the top and
 * the left places are counted back from that breadth. Outward, At and IsFar hide which of the four
 * edges it is, so the rest reckons in a place along the axis and a distance from the plot. They
 * read the plotter, which is set only while Refresh runs. Text blocks are kept from one refresh to
 * the next and used again by their number.
 */
#include "veltramond/charts/layout/axis_visual.h"

#include "veltramond/charts/axes/xy_axis_base.h"
#include "veltramond/charts/layout/stroke.h"
#include "veltramond/charts/measure_anew.h"
#include "veltramond/platform/drawing/brush.h"
#include "veltramond/platform/elements/canvas.h"
#include "veltramond/platform/elements/content_control.h"
#include "veltramond/platform/elements/text_block.h"
#include "veltramond/platform/elements/transform.h"
#include "veltramond/platform/markup/style.h"
#include "veltramond/plotting/fixed_geometry.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace veltramond::charts {

using platform::Canvas;

DEFINE_PROPERTY(AxisVisual, TickMajorBrush, nullptr)
DEFINE_PROPERTY(AxisVisual, TickMinorBrush, nullptr)

namespace {

constexpr double MajorTickSize = 10;
constexpr double MinorTickSize = 5;
constexpr double LabelMargin = 3;
constexpr double TitleMargin = 4;

void ShowTicks(platform::Path& path, const platform::CanvasPathBuilder& lines, const Ref<const platform::Style>& style,
               const Ref<platform::Brush>& brush) {
    path.SetData(Make<plotting::FixedGeometry>(lines.Build()));
    path.SetStyle(style);
    // A brush set on the path itself would win over the style's, so one left from an earlier
    // refresh has to go.
    if (style && style->Find(platform::Shape::StrokeProperty())) {
        path.ClearValue(platform::Shape::StrokeProperty());
    } else {
        path.SetStroke(brush);
    }
}

void AddLine(platform::CanvasPathBuilder& lines, Point start, Point end) {
    lines.BeginFigure(start);
    lines.AddLine(end);
    lines.EndFigure(false);
}

}  // namespace

void AxisVisual::OnApplyTemplate() {
    Control::OnApplyTemplate();
    drawingSurface = GetTemplateChild<Canvas>(u"PART_DrawingSurface");
    if (!drawingSurface) return;
    if (!title) title = Make<platform::ContentControl>();
    // These parts outlive a template. An element has one parent at a time, so each leaves its
    // former panel before the new canvas takes it.
    for (const Ref<platform::UIElement>& part :
         std::initializer_list<Ref<platform::UIElement>>{title, minorTicks, majorTicks}) {
        if (auto* former = dynamic_cast<platform::Panel*>(part->VisualParent())) former->Children().Remove(*part);
        drawingSurface->Children().Add(part);
    }
    // The old texts belong to the old canvas. MeasureLabel makes new ones in the new canvas as it
    // needs them.
    texts.clear();
}

// Without a canvas the axis takes no room and the answer is 0. Otherwise the breadth is the larger
// of ticks and labels, plus the title: ticks of 10, a margin of 3 and a label 15.2 high make 10 +
// 3 + 16 = 29 below the plot.
double AxisVisual::Refresh(const XYAxisPlotterBase& newPlotter) {
    ApplyTemplate();
    if (!drawingSurface) return 0;
    plotter = &newPlotter;
    const XYAxisBase& axis = plotter->Axis();
    auto major = plotter->TickMajorPositions();
    UpdateLabels(axis.AreLabelsVisible() ? major : std::vector<AxisTick>());

    bool areTicksVisible = axis.AreMajorTicksVisible() || axis.AreMinorTicksVisible();
    bool hasTicks = areTicksVisible && (!major.empty() || !plotter->TickMinorPositions().empty());
    double labelStart = (hasTicks ? MajorTickSize : 0) + LabelMargin;
    double breadth = hasTicks ? MajorTickSize : 0;
    bool isX = plotter->IsXAxis();
    for (const Label& label : labels) {
        breadth = std::max(breadth, labelStart + std::ceil(isX ? label.bounds.height : label.bounds.width));
    }
    double titleBreadth = TitleBreadth();
    breadth += titleBreadth;

    overhangAtStart = overhangAtEnd = 0;
    for (const Label& label : labels) {
        // Only now is the breadth complete. Placed before the title was added, labels at the top
        // and the left would stand too near the outer edge.
        Point place = At(label.position, labelStart, breadth);
        // The side of the turned text that is next to the plot begins there.
        if (isX) {
            // Turning can move the bounds away from the text's own corner, so their offset is
            // taken off again. Below the plot, bounds that begin at -8 put the corner at 13 + 8 =
            // 21, and the visible top is back at 13.
            place = {place.x - label.pivot.x, IsFar() ? place.y - label.bounds.Bottom() : place.y - label.bounds.y};
        } else {
            place = {IsFar() ? place.x - label.bounds.x : place.x - label.bounds.Right(), place.y - label.pivot.y};
        }
        Canvas::SetLeft(*label.text, std::round(place.x));
        Canvas::SetTop(*label.text, std::round(place.y));
        Rect shown = label.bounds.Offset(place);
        // A label 30 wide with its middle at 5 begins at -10 and so reaches out by 10. One that
        // stays inside gives a negative number, which the 0 from above outweighs.
        overhangAtStart = std::max(overhangAtStart, isX ? -shown.x : -shown.y);
        overhangAtEnd = std::max(overhangAtEnd, (isX ? shown.Right() : shown.Bottom()) - plotter->Length());
    }
    // A missing breadth stands for no lines. The call is still needed, as it empties both paths.
    UpdateTicks(hasTicks ? major : std::vector<AxisTick>(), hasTicks ? breadth : Missing);
    PlaceTitle(breadth);
    plotter = nullptr;
    return breadth;
}

// --- Places

bool AxisVisual::IsFar() const {
    return plotter->Axis().Position() == AxisPosition::FarEdge;
}

Point AxisVisual::Outward() const {
    if (plotter->IsXAxis()) return {0, IsFar() ? -1.0 : 1.0};
    return {IsFar() ? 1.0 : -1.0, 0};
}

// On the left, in a strip 40 broad, a distance of 13 from the plot is x = 27; on the right it is x
// = 13. Negative distances lie inside the plot.
Point AxisVisual::At(double along, double distance, double breadth) const {
    if (plotter->IsXAxis()) return {along, IsFar() ? breadth - distance : distance};
    return {IsFar() ? distance : breadth - distance, along};
}

// --- Labels

AxisVisual::Label AxisVisual::MeasureLabel(const AxisTick& tick, const AxisTick* former, int number) {
    // The number is an index into the kept texts and may be at most one past the last. A label
    // that is dropped leaves its number, and with it its text block, to the next one.
    const XYAxisBase& axis = plotter->Axis();
    if (number == static_cast<int>(texts.size())) {
        texts.push_back(Make<platform::TextBlock>());
        // At the front of the children, so that ticks and title are drawn over the texts.
        drawingSurface->Children().Insert(0, texts.back());
    }
    const auto& text = texts[number];
    text->SetVisibility(platform::Visibility::Visible);
    text->SetStyle(axis.LabelStyle());
    // The day is a second line, shown where it differs from that of the former label. So the
    // former one has to be a label that is really shown, not just the tick before.
    bool isNewDay = !tick.day.empty() && (!former || former->day != tick.day);
    text->SetText(isNewDay ? tick.label + u'\n' + tick.day : tick.label);
    text->SetTextAlignment(plotter->IsXAxis() ? platform::TextAlignment::Center
                           : IsFar()          ? platform::TextAlignment::Left
                                              : platform::TextAlignment::Right);
    text->Measure({platform::Infinity, platform::Infinity});
    Size size = text->DesiredSize();

    double angle = axis.LabelAngle() * std::numbers::pi / 180;
    Point outward = Outward();
    // How much the text's direction points away from the plot: 1 straight away, -1 towards it, 0
    // along the axis. A level text is 0 below the plot, 1 at its right and -1 at its left, where
    // it therefore ends at the tick.
    double away = std::cos(angle) * outward.x + std::sin(angle) * outward.y;
    // The cosine of a right angle does not come out as exactly 0, hence the tolerance.
    bool isAlong = std::abs(away) < 1e-6;
    // A text along the axis has its middle at the tick. Any other begins or ends there, and leads away from the plot.
    Point pivot = {isAlong ? size.width / 2 : away > 0 ? 0 : size.width, size.height / 2};
    Rect bounds = Rect({}, size);
    Ref<platform::RotateTransform> turn;
    if (angle != 0) {
        turn = Make<platform::RotateTransform>();
        turn->SetAngle(axis.LabelAngle());
        turn->SetCenterX(pivot.x);
        turn->SetCenterY(pivot.y);
        bounds = turn->Matrix().TransformBounds(bounds);
    }
    text->SetRenderTransform(turn);
    // Slanting texts may stand closer than they are wide.
    double along = std::sqrt(std::max(0.0, 1 - away * away));
    // Parallel texts are clear of each other as soon as either their heights or their widths are.
    // A text of 60 by 12 below the plot needs 60 when level, but at 45 degrees the smaller of 12 /
    // 0.71 and 60 / 0.71, about 17. The small bounds keep the divisions from dividing by 0.
    double room = std::min(size.height / std::max(std::abs(away), 1e-6), size.width / std::max(along, 1e-6));
    return {text, tick.position, pivot, bounds, room};
}

void AxisVisual::UpdateLabels(const std::vector<AxisTick>& ticks) {
    constexpr double BetweenLabels = 4;
    constexpr double SmallestRoom = 12;
    std::vector<const AxisTick*> labelled;
    for (const auto& tick : ticks) {
        if (!tick.label.empty()) labelled.push_back(&tick);
    }

    // Those that would touch are left out at even steps. Nobody measures what cannot fit anyway.
    int count = static_cast<int>(labelled.size());
    int step = 1;
    // Where some stand close together and others far apart, each that has room is shown instead.
    bool areUneven = false;
    if (count > 1) {
        // The mean gap. For 41 labels over 200 it is 5, so steps 1 and 2 are passed over
        // unmeasured, since 5 and 10 are less than 12.
        double distance = std::abs(labelled.back()->position - labelled.front()->position) / (count - 1);
        for (int i = 1; i < count; ++i) {
            // Uneven means that some gap is less than half the mean one: at 0, 50, 60 and 150 the
            // mean is 50, and twice the gap of 10 is less.
            areUneven |= 2 * std::abs(labelled[i]->position - labelled[i - 1]->position) < distance;
        }
        while (!areUneven && step < count && step * distance < SmallestRoom) step = plotter->NextLabelStep(step);
    }
    // Each round starts again at the first label with the next step, until no neighbours touch. It
    // ends because a step of at least the count leaves a single label, so NextLabelStep has to
    // keep growing. Uneven labels need one round only.
    for (bool doTouch = true; doTouch; step = plotter->NextLabelStep(step)) {
        labels.clear();
        doTouch = false;
        const AxisTick* former = nullptr;
        for (int i = 0; i < count && !doTouch; i += step) {
            Label label = MeasureLabel(*labelled[i], former, static_cast<int>(labels.size()));
            // Each label takes half its room to either side: with rooms of 30 and 20, anything
            // closer than 25 + 4 = 29 touches.
            bool touches = !labels.empty() && std::abs(label.position - labels.back().position) <
                                                  (label.room + labels.back().room) / 2 + BetweenLabels;
            if (touches && areUneven) continue;
            doTouch = touches;
            former = labelled[i];
            labels.push_back(std::move(label));
        }
    }
    // Texts left from a fuller refresh, and that of a candidate dropped last, would otherwise stay
    // visible.
    for (size_t i = labels.size(); i < texts.size(); ++i) texts[i]->SetVisibility(platform::Visibility::Collapsed);
}

// --- Ticks

void AxisVisual::UpdateTicks(const std::vector<AxisTick>& major, double breadth) {
    const XYAxisBase& axis = plotter->Axis();
    platform::CanvasPathBuilder majorLines;
    platform::CanvasPathBuilder minorLines;
    auto add = [&](platform::CanvasPathBuilder& lines, const AxisTick& tick, double length, double middle) {
        // The last one lies inside, too. All begin on the line, which is the outermost pixel of the plot.
        double along = tick.position >= plotter->Length() ? plotter->Length() - middle : tick.position + middle;
        // With a middle of 0.5 and a length of 300, ticks at 0 and 300 are drawn at 0.5 and 299.5.
        // A major one runs from 1 inside the plot to 9 outside it.
        AddLine(lines, At(along, -1, breadth), At(along, length - 1, breadth));
    };
    if (!std::isnan(breadth)) {
        double middle = MiddleOfPixel(axis.TickMajorStyle());
        // The axis line is part of the major path, and is drawn also when only minor ticks are
        // visible.
        AddLine(majorLines, At(0, middle - 1, breadth), At(plotter->Length(), middle - 1, breadth));
        if (axis.AreMajorTicksVisible()) {
            for (const auto& tick : major) add(majorLines, tick, MajorTickSize, middle);
        }
        if (axis.AreMinorTicksVisible()) {
            middle = MiddleOfPixel(axis.TickMinorStyle());
            for (const auto& tick : plotter->TickMinorPositions()) add(minorLines, tick, MinorTickSize, middle);
        }
    }
    ShowTicks(*majorTicks, majorLines, axis.TickMajorStyle(), TickMajorBrush());
    ShowTicks(*minorTicks, minorLines, axis.TickMinorStyle(), TickMinorBrush());
}

// --- Title

double AxisVisual::TitleBreadth() {
    const XYAxisBase& axis = plotter->Axis();
    bool hasTitle = !axis.Title().IsNull();
    title->SetVisibility(hasTitle ? platform::Visibility::Visible : platform::Visibility::Collapsed);
    if (!hasTitle) return 0;
    title->SetStyle(axis.TitleStyle());
    title->SetContent(axis.Title());
    // The height counts for vertical axes, too, since PlaceTitle turns the title by a right angle
    // there. PlaceTitle relies on the size measured here.
    return MeasureAnew(*title).height + TitleMargin;
}

void AxisVisual::PlaceTitle(double breadth) {
    if (plotter->Axis().Title().IsNull()) return;
    Size size = title->DesiredSize();
    // The unturned title is centred where the turned one shall be. With 80 by 20 in a left strip
    // 60 broad, the middle is at x = 10 and the corner at -30; once turned, it covers 0 to 20.
    Point middle = At(plotter->Length() / 2, breadth - size.height / 2, breadth);
    Canvas::SetLeft(*title, std::round(middle.x - size.width / 2));
    Canvas::SetTop(*title, std::round(middle.y - size.height / 2));
    Ref<platform::RotateTransform> turn;
    if (!plotter->IsXAxis()) {
        // About the middle. The text of both sides reads away from the plot.
        turn = Make<platform::RotateTransform>();
        turn->SetAngle(IsFar() ? 90 : -90);
        turn->SetCenterX(size.width / 2);
        turn->SetCenterY(size.height / 2);
    }
    title->SetRenderTransform(turn);
}

}  // namespace veltramond::charts
