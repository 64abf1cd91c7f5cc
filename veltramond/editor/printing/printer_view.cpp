/*
 * Builds the view of a single page and lays it out. Construction makes the text layers and two
 * nested hosts, then the margins that the print settings ask for, then the adornments. In layout,
 * the margins take their space from the edges inwards and the text area gets what is left. The
 * places noted there are what DrawMargins uses, so a page must be arranged before it is drawn.
 */
#include "veltramond/editor/printing/printer_view.h"

#include "veltramond/editor/marks/mark_adornment_managers.h"
#include "veltramond/editor/outlining/collapsed_region_adornment.h"
#include "veltramond/editor/printing/print_settings.h"
#include "veltramond/editor/view/adornments/text_area_layer_stack.h"
#include "veltramond/editor/view/corvanta.h"
#include "veltramond/editor/view/text_view_canvas.h"
#include "veltramond/ui/drawing/geometry_extensions.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace veltramond::editor {

using platform::Visibility;

DEFINE_PROPERTY(PrinterView, PageNumber, 0)
DEFINE_PROPERTY(PrinterView, PageCount, 0)

PrinterView::PrinterView(editor::Corvanta& corvanta, int pageNumber, Ref<editor::HighlightingStyleRegistry> registry)
    : TextView(corvanta, corvanta.Document()->CurrentSnapshot()),
      initialPageNumber(pageNumber),
      registry(std::move(registry)) {}

PrinterView::~PrinterView() = default;

void PrinterView::OnConstructed() {
    TextView::OnConstructed();
    SetPageNumber(initialPageNumber);
    // The hosts must exist before the margins, since InitializeMargins hands these to the inner
    // host.
    InitializeContent();
    InitializeMargins();
    InitializeAdornmentManagers();
}

void PrinterView::InitializeContent() {
    using Definitions = AdornmentLayerDefinitions;
    TextArea()->GetOrCreateLayer(Definitions::TextBackground().Key(), [] { return Make<TextAreaBackgroundLayer>(); });
    TextArea()->GetOrCreateLayer(Definitions::TextForeground().Key(), [] { return Make<TextAreaForegroundLayer>(); });
    scrollableContentHost = Make<PrinterViewScrollableContentHost>(*this);
    fixedContentHost = Make<PrinterViewFixedContentHost>(*this);
    fixedContentHost->InitializeChildren(scrollableContentHost);
    SetContent(fixedContentHost);
}

void PrinterView::InitializeMargins() {
    if (auto settings = Corvanta().PrintSettings()) {
        for (const auto& factory : settings->viewMarginFactories) {
            for (auto& margin : factory->CreateMargins(*this)) margins.push_back(std::move(margin));
        }
    }
    margins = text::OrderableHelper::Sort(margins);
    // Moves the margins with an even placement value to the front and keeps the sorted order
    // within both groups. Space is given out from the back, so the odd ones lie further out:
    // placements 1, 2, 3, 0 become 2, 0, 1, 3, and 3 is served first.
    std::ranges::stable_partition(margins,
                                  [](const auto& margin) { return static_cast<int>(margin->Placement()) % 2 == 0; });
    scrollableContentHost->InitializeChildren();
}

void PrinterView::InitializeAdornmentManagers() {
    // Collapsed regions are shown whatever the settings say. The other two need settings that ask
    // for them.
    AddAdornmentManager(Make<CollapsedRegionAdornmentManager>(*this));
    auto settings = Corvanta().PrintSettings();
    if (settings && settings->areIndentationGuidesVisible)
        AddAdornmentManager(Make<IndentationGuideAdornmentManager>(*this));
    if (settings && settings->areSquiggleLinesVisible) AddAdornmentManager(Make<SquiggleAdornmentManager>(*this));
}

void PrinterView::Close() {
    Corvanta().OnViewClosed(*this);
    TextView::Close();
    // Raised while the margins are still there, so that handlers can reach them.
    MarginsDestroyed().RaiseToAll(*this, {});
    SetContent({});
    margins.clear();
    // With the list empty, this leaves only the text area as a child, and the host lets go of the
    // margins too.
    scrollableContentHost->InitializeChildren();
}

bool PrinterView::IsWhitespaceVisible() const {
    auto settings = Corvanta().PrintSettings();
    return settings && settings->isWhitespaceVisible;
}

// Where things are

Size PrinterView::TextAreaSize() const {
    // Empty as long as InitializeContent has not made the hosts.
    return scrollableContentHost ? scrollableContentHost->TextAreaSize() : Size();
}

Rect PrinterView::TextAreaViewportBounds() const {
    if (!scrollableContentHost) return {};
    // The inner host knows the place in its own coordinates; its position turns that into the
    // view's.
    return scrollableContentHost->TextAreaViewportBounds().Offset(ScrollableContentHostBounds().Position());
}

Rect PrinterView::ScrollableContentHostBounds() const {
    return fixedContentHost ? fixedContentHost->ScrollableContentHostBounds() : Rect();
}

void PrinterView::DrawMargins(TextViewDrawContext& context) const {
    // Runs parallel to the margins, by index. Before the first arranging it is empty, and nothing
    // is drawn.
    const auto& places = scrollableContentHost->MarginBounds();
    for (size_t i = 0; i < places.size(); ++i) {
        const Rect& place = places[i];
        // Hidden margins have an empty place.
        if (place.width <= 0 || place.height <= 0) continue;
        // Both hold until the end of this pass. The margin finds its place in the context's
        // bounds, and cannot draw beyond it.
        auto bounds = context.PushBounds(place);
        auto clip = context.PushClip(place);
        margins[i]->Draw(context);
    }
}

void PrinterViewFixedContentHost::InitializeChildren(Ref<PrinterViewScrollableContentHost> host) {
    scrollableContentHost = std::move(host);
    Children().Add(view.Canvas());
    Children().Add(scrollableContentHost);
}

Size PrinterViewFixedContentHost::MeasureOverride(Size available) {
    for (const auto& child : Children()) child->Measure(available);
    return ui::SizeExtensions::GetNonInfiniteSize(available);
}

Size PrinterViewFixedContentHost::ArrangeOverride(Size finalSize) {
    // Canvas and inner host both cover the whole page area, so positions in one are positions in
    // the other.
    scrollableContentHostBounds = Rect({}, finalSize);
    // The text first: the canvas draws what it has become.
    scrollableContentHost->Arrange(scrollableContentHostBounds);
    view.Canvas()->Arrange(scrollableContentHostBounds);
    return finalSize;
}

void PrinterViewScrollableContentHost::InitializeChildren() {
    // Runs again when the view closes; without this the text area would be added twice.
    Children().Clear();
    Children().Add(view.TextArea());
    for (const auto& margin : view.Margins()) Children().Add(margin);
}

Size PrinterViewScrollableContentHost::MeasureOverride(Size available) {
    for (const auto& child : Children()) child->Measure(available);
    // Asks for no space of its own, as the outer host gives it the whole area anyway.
    return {};
}

Size PrinterViewScrollableContentHost::ArrangeOverride(Size finalSize) {
    Rect rest({}, finalSize);
    const auto& margins = view.Margins();
    // Starts afresh each time, so a margin that has been hidden since does not keep its old place.
    marginBounds.assign(margins.size(), {});
    // Each margin cuts a strip off what the ones before it left. On 700 by 1000, a top margin of
    // 40 leaves y 40 and height 960; a left one of 50 after it is 960 high, and the text area
    // becomes 650 by 960 at (50, 40).
    for (size_t i = margins.size(); i-- > 0;) {
        const auto& margin = margins[i];
        if (margin->Visibility() != Visibility::Visible) continue;
        // Never more than what is left, so the rest cannot become negative.
        Size size(std::min(rest.width, margin->DesiredSize().width), std::min(rest.height, margin->DesiredSize().height));
        Rect place = rest;
        switch (margin->Placement()) {
            case PrinterViewMarginPlacement::Left:
                place.width = size.width;
                rest.x += size.width;
                rest.width -= size.width;
                break;
            case PrinterViewMarginPlacement::Top:
                place.height = size.height;
                rest.y += size.height;
                rest.height -= size.height;
                break;
            case PrinterViewMarginPlacement::Right:
                // Made narrower first, since the new right edge is where the margin begins: x 50
                // and width 650 less 20 put it at 680. The bottom works the same way.
                rest.width -= size.width;
                place = {rest.Right(), rest.y, size.width, rest.height};
                break;
            case PrinterViewMarginPlacement::Bottom:
                rest.height -= size.height;
                place = {rest.x, rest.Bottom(), rest.width, size.height};
                break;
        }
        margin->Arrange(place);
        marginBounds[i] = place;
    }
    // Whatever is left belongs to the text, and decides how many lines the page holds.
    textAreaBounds = rest;
    view.TextArea()->Arrange(rest);
    return finalSize;
}

}  // namespace veltramond::editor
