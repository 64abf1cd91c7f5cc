/*
 * Holds the layers of the text area in order and ties the panel's layout to that of the lines.
 * Layers are sorted anew whenever one is added, and those with an element become children above a
 * see-through rectangle that carries the pointer. Arranging the panel tells the line manager about
 * a new size, has the lines laid out, and only then places the children, moved by the horizontal
 * scroll amount.
 */
#include "veltramond/editor/view/adornments/text_area_layer_stack.h"

#include "veltramond/editor/view/adornments/adornment_layer.h"
#include "veltramond/editor/view/automation/part_automation_peer.h"
#include "veltramond/editor/view/editor_view.h"
#include "veltramond/editor/view/lines/text_view_line_manager.h"
#include "veltramond/platform/drawing/brush.h"
#include "veltramond/platform/drawing/geometry.h"
#include "veltramond/ui/input/cursor_behavior.h"
#include "veltramond/ui/input/cursors.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace veltramond::editor {

TextAreaLayerStack::TextAreaLayerStack(TextView& view) : view(view) {}

void TextAreaLayerStack::OnConstructed() {
    Panel::OnConstructed();
    cursorLayer = Make<platform::Rectangle>();
    cursorLayer->SetFill(Make<platform::SolidColorBrush>(platform::Colors::Transparent));
    // This must stay the first child: AddLayer counts the places of the layers' elements from 1.
    Children().Add(cursorLayer);
    UpdateCursor();
}

Ref<platform::AutomationPeer> TextAreaLayerStack::OnCreateAutomationPeer() {
    return Make<PartAutomationPeer>(*this, platform::AutomationControlType::Pane, u"text area");
}

// Layers

Ref<ITextAreaLayer> TextAreaLayerStack::GetLayer(std::u16string_view key) const {
    auto place = std::ranges::find_if(layers, [&](const auto& layer) { return layer->Key() == key; });
    return place == layers.end() ? nullptr : *place;
}

Ref<ITextAreaLayer> TextAreaLayerStack::GetOrCreateLayer(std::u16string_view key,
                                                         const std::function<Ref<ITextAreaLayer>()>& create) {
    // The function runs only if the key is unknown. It must return a layer, not null, and one with
    // this same key, or the next call would add another.
    if (auto known = GetLayer(key)) return known;
    auto layer = create();
    AddLayer(layer);
    return layer;
}

void TextAreaLayerStack::AddLayer(Ref<ITextAreaLayer> layer) {
    layers.push_back(std::move(layer));
    layers = text::OrderableHelper::Sort(layers);
    std::ranges::reverse(layers);

    // Elements that are in their place stay in the tree: one of them may have the focus.
    int index = 1;
    for (const auto& each : layers) {
        auto element = each->VisualElement();
        if (!element) continue;
        // With A and C in place and B added between them, A matches, B is inserted at 2, and C
        // then matches at 3 without leaving the tree. Layers without an element take up no place.
        if (index >= Children().Count() || Children()[index] != element) {
            Children().Remove(*element);
            Children().Insert(index, element);
        }
        ++index;
    }
}

void TextAreaLayerStack::UpdateAdornmentLayout(const Ref<text::TextSnapshot>& snapshot) {
    for (const auto& layer : layers) {
        if (auto adornments = base::As<AdornmentLayer>(layer)) adornments->UpdateLayout(snapshot);
    }
}

// The pointer

void TextAreaLayerStack::SetCursor(Ref<const platform::CoreCursor> value) {
    appliedCursor = std::move(value);
    UpdateCursor();
}

void TextAreaLayerStack::SetIsPointerOverSelection(bool value) {
    // The pointer is set again only when the value really changes.
    if (std::exchange(isPointerOverSelection, value) != value) UpdateCursor();
}

void TextAreaLayerStack::UpdateCursor() {
    const auto& usual = isPointerOverSelection ? ui::Cursors::Arrow() : ui::Cursors::IBeam();
    ui::CursorBehavior::SetCursor(*cursorLayer, appliedCursor ? appliedCursor : usual);
}

// Layout

Size TextAreaLayerStack::MeasureOverride(Size available) {
    Size desired;
    for (const auto& child : Children()) {
        child->Measure(available);
        desired = {std::max(desired.width, child->DesiredSize().width),
                   std::max(desired.height, child->DesiredSize().height)};
    }
    auto* editorView = base::As<EditorView>(&view);
    if (editorView && editorView->IsViewLineMeasureEnabledResolved()) {
        // Where lines are measured, their size replaces that of the children. Only the vertical
        // padding is added to it.
        desired = view.ViewLineManager().MeasureAllViewLines(available);
        desired.height += view.TextAreaPadding().Vertical();
    }
    return {std::min(desired.width, available.width), std::min(desired.height, available.height)};
}

Size TextAreaLayerStack::ArrangeOverride(Size finalSize) {
    if (finalSize != lastArrangeSize) {
        SetClip(Make<platform::RectangleGeometry>(Rect({}, finalSize)));
        // The line manager needs both sizes, so the old one is overwritten only afterwards.
        view.ViewLineManager().InvalidateForTextAreaSizeChange(lastArrangeSize, finalSize);
        lastArrangeSize = finalSize;
    }
    view.ViewLineManager().PerformLayoutAndTell();
    double scrolled = view.ScrollState().horizontalAmount;
    // Children move left and grow by the same amount, so their right edge stays put: at 800 wide
    // and 120 scrolled, they run from -120 with a width of 920.
    for (const auto& child : Children()) child->Arrange({-scrolled, 0, finalSize.width + scrolled, finalSize.height});
    return finalSize;
}

}  // namespace veltramond::editor
