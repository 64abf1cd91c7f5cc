/*
 * Keeps the adornments of one layer in a list whose order is also the drawing order. Both kinds
 * come in through Add: an element becomes a child of the canvas, while a drawn one waits for Draw
 * to call it back. Removals all end in RemoveAdornments, which tells the owner through its
 * callback. After a layout, UpdateLayout carries the anchored ranges to the new snapshot and drops
 * those that no longer touch the visible text.
 */
#include "veltramond/editor/view/adornments/adornment_layer.h"

#include "veltramond/editor/view/text_view.h"

#include <algorithm>
#include <set>

namespace veltramond::editor {

AdornmentLayer::AdornmentLayer(TextView& view, const AdornmentLayerDefinition& definition)
    : view(view), definition(definition) {}

// Adding

Ref<Adornment> AdornmentLayer::AddAdornment(AdornmentChangeReason reason, Adornment::DrawCallback drawCallback,
                                            const Rect& bounds, AdornmentAnchor anchor,
                                            Adornment::RemovedCallback removedCallback) {
    return Add(reason, {std::move(drawCallback), bounds, std::move(anchor), std::move(removedCallback)});
}

Ref<Adornment> AdornmentLayer::AddAdornment(AdornmentChangeReason reason, Ref<platform::UIElement> visualElement,
                                            Point location, AdornmentAnchor anchor,
                                            Adornment::RemovedCallback removedCallback) {
    return Add(reason, {std::move(visualElement), location, std::move(anchor), std::move(removedCallback)});
}

Ref<Adornment> AdornmentLayer::Add(AdornmentChangeReason reason, Adornment adornment) {
    const auto& range = adornment.anchor.snapshotRange;
    // `range` refers into `adornment`, so it has to be checked before the move below. A refused
    // adornment leaves no trace: no child, no frame, and no call of its removed callback.
    if (range && !range->TextRange().IntersectsWith(view.CurrentSnapshot()->TextRange())) return nullptr;
    auto added = std::make_shared<Adornment>(std::move(adornment));
    adornments.push_back(added);
    if (added->VisualElement()) Children().Add(added->VisualElement());
    RequestFrame(reason, *added);
    return added;
}

void AdornmentLayer::RequestFrame(AdornmentChangeReason reason, const Adornment& adornment) {
    // These two reasons come up while lines are being laid out, so asking for another frame then
    // is needless. Elements never ask for one here.
    bool happensInLayout =
        reason == AdornmentChangeReason::ViewLineAddedOrUpdated || reason == AdornmentChangeReason::ViewLineRemoved;
    if (adornment.Callback() && !happensInLayout) view.InvalidateRender();
}

// Removing

bool AdornmentLayer::RemoveAdornment(AdornmentChangeReason reason, const Ref<Adornment>& adornment) {
    return RemoveAdornments(reason, {adornment});
}

bool AdornmentLayer::RemoveAdornments(AdornmentChangeReason reason, const std::vector<Ref<Adornment>>& adornmentsToRemove) {
    // All at once, since a line full of mistakes has thousands. They are gone before any callback, which may remove others.
    std::set<Ref<Adornment>> wanted(adornmentsToRemove.begin(), adornmentsToRemove.end());
    // Holds the adornments alive through the loop below, when the layer's own list has let go of
    // them. Callbacks run in the layer's order, not in that of the argument, and once for an
    // adornment that was passed twice.
    std::vector<Ref<Adornment>> removed;
    std::erase_if(adornments, [&](const Ref<Adornment>& adornment) {
        if (!wanted.contains(adornment)) return false;
        removed.push_back(adornment);
        return true;
    });
    for (const auto& adornment : removed) {
        // The callback comes first, so it still finds the element among the layer's children.
        if (adornment->removedCallback) adornment->removedCallback(*adornment);
        if (adornment->VisualElement()) Children().Remove(*adornment->VisualElement());
        RequestFrame(reason, *adornment);
    }
    return !removed.empty();
}

void AdornmentLayer::RemoveAllAdornments(AdornmentChangeReason reason) {
    // All go in one step, so the first callback already finds the list empty.
    RemoveAdornments(reason, std::vector(adornments));
}

// Finding

std::vector<Ref<Adornment>> AdornmentLayer::FindAdornments(const ITextViewLine& viewLine) const {
    std::vector<Ref<Adornment>> found;
    // Lines are compared by identity: a new line object for the same text finds nothing. The
    // result is a copy, so callers can remove what it holds.
    std::ranges::copy_if(adornments, std::back_inserter(found),
                         [&](const auto& adornment) { return adornment->Anchor().viewLine.get() == &viewLine; });
    return found;
}

std::vector<Ref<Adornment>> AdornmentLayer::FindAdornments(const Value& tag) const {
    std::vector<Ref<Adornment>> found;
    std::ranges::copy_if(adornments, std::back_inserter(found),
                         [&](const auto& adornment) { return adornment->Anchor().tag == tag; });
    return found;
}

// In the view

void AdornmentLayer::Draw(TextViewDrawContext& context) {
    // Goes over the list itself, so a draw callback must not add or remove adornments of this
    // layer.
    for (const auto& adornment : adornments) {
        if (adornment->Callback()) adornment->Callback()(context, *adornment);
    }
}

void AdornmentLayer::UpdateLayout(const Ref<text::TextSnapshot>& snapshot) {
    text::TextRange visibleRange = view.VisibleViewLines().SnapshotRange().TextRange();
    // A copy, since the removals below change the list. One that a callback has removed meanwhile
    // is still visited, and its removal is then ignored.
    for (const auto& adornment : std::vector(adornments)) {
        auto& range = adornment->anchor.snapshotRange;
        // Without a range it stays until somebody removes it.
        if (!range) continue;
        // Ranges can only be translated between versions of one document.
        if (!range->Snapshot()->Version()->IsOfSameDocument(*snapshot->Version())) {
            RemoveAdornment(AdornmentChangeReason::DocumentChanged, adornment);
            continue;
        }
        // The result is stored, so the next layout goes on from this snapshot and not from the
        // first one.
        range = range->TranslateTo(snapshot, adornment->anchor.trackingModes);
        if (!range->TextRange().IntersectsWith(visibleRange)) {
            RemoveAdornment(AdornmentChangeReason::ViewLineRemoved, adornment);
        }
    }
}

}  // namespace veltramond::editor
