/*
 * Keeps the overlay panes of one view and ties each pane's place in the list to its element in the
 * layer, its transparency and its events. InsertItem and RemoveItem do that work; replacing,
 * clearing, requests by key and a pane's own Closed event lead to them. closed runs parallel to
 * the list, index by index. Collections that hold panes listen to one static event, so a request
 * made in one view can close panes in others.
 */
#include "veltramond/editor/popups/overlay_pane_collection.h"

#include "veltramond/base/errors.h"
#include "veltramond/editor/popups/element_transparency_manager.h"
#include "veltramond/editor/popups/overlay_pane_layer.h"
#include "veltramond/editor/search/search_overlay_pane.h"
#include "veltramond/editor/view/adornments/text_area_layer_stack.h"
#include "veltramond/editor/view/corvanta.h"
#include "veltramond/ui/elements/visual_tree_helper_extended.h"

#include <algorithm>
#include <ranges>
#include <string>
#include <utility>

namespace veltramond::editor {

static Event<std::nullptr_t, const std::u16string&>& CloseRequested() {
    static Event<std::nullptr_t, const std::u16string&> closeRequested;
    return closeRequested;
}

void OverlayPaneCollection::RequestClose(std::u16string_view key) {
    CloseRequested().Raise(nullptr, std::u16string(key));
}

Ref<IOverlayPane> OverlayPaneCollection::Find(std::u16string_view key) const {
    auto place = std::ranges::find_if(*this, [&](const auto& pane) { return pane->Key() == key; });
    return place == end() ? nullptr : *place;
}

bool OverlayPaneCollection::Remove(std::u16string_view key) {
    auto pane = Find(key);
    return pane && Remove(pane);
}

Ref<SearchOverlayPane> OverlayPaneCollection::AddSearch(bool isReplaceVisible) {
    auto pane = Make<SearchOverlayPane>(view);
    pane->SetIsReplaceVisible(isReplaceVisible);
    pane->Open();
    Add(pane);
    return pane;
}

Size OverlayPaneCollection::Extent() const {
    Size extent;
    for (const auto& pane : *this) {
        auto element = pane->VisualElement();
        if (!element) continue;
        // Width and height are taken separately: panes of 200 by 40 and 120 by 90 give 200 by 90.
        extent = {std::max(extent.width, element->DesiredSize().width),
                  std::max(extent.height, element->DesiredSize().height)};
    }
    return extent;
}

TextAreaOverlayPaneLayer& OverlayPaneCollection::Layer() {
    auto layer = view.TextArea()->GetOrCreateLayer(AdornmentLayerDefinitions::OverlayPanes().Key(),
                                                   [] { return Make<TextAreaOverlayPaneLayer>(); });
    // Throws std::bad_cast if the layer under this key is of another type.
    return dynamic_cast<TextAreaOverlayPaneLayer&>(*layer);
}

void OverlayPaneCollection::InsertItem(int index, Ref<IOverlayPane> pane) {
    if (!pane) throw base::ArgumentNullException(u"item");
    // One that is in the way goes first: it may be in this very list.
    if (!pane->Key().empty()) {
        if (pane->InstanceKind() == OverlayPaneInstanceKind::Single) RequestClose(pane->Key());
        if (pane->InstanceKind() == OverlayPaneInstanceKind::SinglePerView) Remove(pane->Key());
    }
    // Closing the one in the way may have shortened the list, so the index that was asked for may
    // lie past its end.
    index = std::min(index, Count());
    if (Count() == 0) {
        closeRequested = CloseRequested().Subscribe([this](std::nullptr_t, const std::u16string& key) {
            if (key.empty()) {
                Clear();
            } else {
                Remove(key);
            }
        });
    }
    // Stands before the insertion, so that a listener who removes the pane at once finds its
    // subscription at the same index.
    closed.insert(closed.begin() + index, pane->Closed().Subscribe([this, closedPane = pane.get()](auto&, std::nullptr_t) {
        auto place = std::ranges::find(*this, closedPane, &Ref<IOverlayPane>::get);
        if (place != end()) RemoveItem(static_cast<int>(place - begin()));
    }));
    if (auto element = pane->VisualElement()) {
        Layer().Panel().Open(element);
        view.Corvanta().ElementTransparencyManager().RegisterElement(element, pane->ControlKeyDownOpacity());
    }
    ObservableCollection::InsertItem(index, pane);
    // Whoever heard of it may have closed it.
    if (Contains(pane)) view.Corvanta().OnOverlayPaneOpened({view, *pane});
}

void OverlayPaneCollection::RemoveItem(int index) {
    Ref<IOverlayPane> pane = (*this)[index];
    Subscription paneClosed = std::move(closed[static_cast<size_t>(index)]);
    closed.erase(closed.begin() + index);
    // Ended before the pane's Close below, so that a Closed event raised there does not lead back
    // here.
    paneClosed.End();
    ObservableCollection::RemoveItem(index);

    if (auto element = pane->VisualElement()) {
        // Asked while the element is still in the layer; afterwards it could no longer tell
        // whether the focus has to go back to the view.
        if (ui::VisualTreeHelperExtended::IsFocusWithin(*element)) view.Focus(platform::FocusState::Programmatic);
        Layer().Panel().Close(element);
        view.Corvanta().ElementTransparencyManager().UnregisterElement(*element);
    }
    // An empty collection stops listening for requests; InsertItem subscribes again with the next
    // first pane.
    if (Count() == 0) closeRequested = {};
    pane->Close();
    view.Corvanta().OnOverlayPaneClosed({view, *pane});
}

void OverlayPaneCollection::SetItem(int index, Ref<IOverlayPane> pane) {
    // Checked before anything is removed, so that a null leaves the old pane in place.
    if (!pane) throw base::ArgumentNullException(u"item");
    RemoveItem(index);
    InsertItem(index, std::move(pane));
}

// Works on a copy, from the last pane to the first. Panes opened meanwhile are not in it, so the
// loop leaves them open.
void OverlayPaneCollection::ClearItems() {
    // Whoever hears of it may close others, or open new ones.
    for (const auto& pane : std::views::reverse(std::vector(begin(), end()))) Remove(pane);
}

}  // namespace veltramond::editor
