/*
 * Brings a tree's layout to rest in rounds: measure the root, measure what is dirty below, find
 * the slot from the desired size, then arrange in the same way. Later steps can make elements
 * dirty again, so the rounds repeat until IsNeeded says no or the limit is reached.
 */
#include "veltramond/platform/elements/layout_pass.h"

#include "veltramond/base/log.h"

namespace veltramond::platform {

// Elements that disturb each other for ever get no more than this at a time.
static constexpr int MaximumRounds = 100;

bool LayoutPass::IsNeeded(const UIElement& root) {
    return root.Visibility() == Visibility::Visible &&
           (!root.isPlaced || root.IsDirty(UIElement::MeasureDirt) || root.IsDirty(UIElement::ArrangeDirt));
}

bool LayoutPass::Settle(UIElement& root, Size available, const FindSlot& findSlot) {
    // A call from within a running layout does nothing and answers true; the outer pass goes on
    // with its own rounds.
    if (IsRunning()) return true;
    Scope running;
    // The first round runs even when nothing is dirty, as the available size or the slot may
    // differ from last time.
    for (int round = 0; round == 0 || IsNeeded(root); ++round) {
        if (round == MaximumRounds) {
            base::Log(u"The layout of a " + std::u16string(root.GetType().Name()) + u" does not settle.");
            return false;
        }
        root.Measure(available);
        MeasureBranch(root);
        root.Arrange(findSlot(root.DesiredSize()));
        ArrangeBranch(root);
    }
    return true;
}

void LayoutPass::SettleAlone(UIElement& element) {
    bool wasPutByHand = element.isPlaced && !element.isPlacedAlone;
    Size available = element.isMeasured ? element.lastAvailable : Size(Infinity, Infinity);
    // Copied before the rounds begin, so that each of them uses the same slot.
    Rect formerSlot = element.lastSlot;
    Settle(element, available, [&](Size desired) { return wasPutByHand ? formerSlot : Rect({}, desired); });
    element.isPlacedAlone = !wasPutByHand;
}

void LayoutPass::MeasureBranch(UIElement& element) {
    if (!element.IsDirty(UIElement::MeasureDirt)) return;
    // Whoever never asked for its size will ask when it is needed.
    if (!element.isMeasured || element.Visibility() == Visibility::Collapsed) return;

    // Cleared before the descent, so that dirt which arises during it is not wiped out and the
    // next round finds it.
    element.dirtBelow &= ~UIElement::MeasureDirt;
    if (element.dirt & UIElement::MeasureDirt) element.Measure(element.lastAvailable);
    // By index and with a reference of its own to the child, because measuring may change the list
    // of children.
    for (size_t i = 0; i < element.children.size(); ++i) {
        auto child = element.children[i];
        MeasureBranch(*child);
    }
    // A child that wants another size now has made its parent dirty.
    if (element.dirt & UIElement::MeasureDirt) element.Measure(element.lastAvailable);
}

void LayoutPass::ArrangeBranch(UIElement& element) {
    if (!element.IsDirty(UIElement::ArrangeDirt)) return;
    if (!element.isPlaced || element.Visibility() == Visibility::Collapsed) return;

    element.dirtBelow &= ~UIElement::ArrangeDirt;
    if (element.dirt & UIElement::ArrangeDirt) element.Arrange(element.lastSlot);
    for (size_t i = 0; i < element.children.size(); ++i) {
        auto child = element.children[i];
        ArrangeBranch(*child);
    }
}

}  // namespace veltramond::platform
