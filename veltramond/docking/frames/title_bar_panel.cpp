/*
 * Lays out a title bar in one row: unmarked children from the right, icon and header from the
 * left, and the filler in what remains between them. Attached properties mark the role of a child.
 * Measure gives header and filler only what the other children leave, and arrange relies on the
 * desired sizes found there. Both walk the children backwards and overwrite what they found, so
 * the first child of a role wins.
 */
#include "veltramond/docking/frames/title_bar_panel.h"

#include "veltramond/platform/elements/image.h"

#include <algorithm>
#include <cmath>
#include <ranges>

namespace veltramond::docking {

using platform::FrameworkElement;

DEFINE_PROPERTY(TitleBarPanel, ContextContentAlignment, docking::ContextContentAlignment::Far, platform::Affects::Measure)
DEFINE_ATTACHED_PROPERTY(TitleBarPanel, IsContextContent, false)
DEFINE_ATTACHED_PROPERTY(TitleBarPanel, IsFiller, false)
DEFINE_ATTACHED_PROPERTY(TitleBarPanel, IsHeader, false)
DEFINE_ATTACHED_PROPERTY(TitleBarPanel, IsIcon, false)
DEFINE_ATTACHED_PROPERTY(TitleBarPanel, IsReadOnlyContextContent, false)

static bool IsCollapsed(const FrameworkElement& element) {
    return element.Visibility() == platform::Visibility::Collapsed;
}

static bool IsMissingIcon(const FrameworkElement& element) {
    auto* image = dynamic_cast<const platform::Image*>(&element);
    // An image without a source counts as missing even while it is visible; an element of another
    // type only when it is collapsed.
    return IsCollapsed(element) || (image && !image->Source());
}

Size TitleBarPanel::MeasureOverride(Size available) {
    double remaining = available.width;
    double total = 0;
    double tallest = 0;
    auto count = [&](const FrameworkElement& element) {
        auto desired = element.DesiredSize();
        remaining = std::max(0.0, remaining - desired.width);
        total += desired.width;
        tallest = std::max(tallest, desired.height);
    };
    FrameworkElement* header = nullptr;
    FrameworkElement* filler = nullptr;
    for (const auto& child : VisualChildren() | std::views::reverse) {
        auto* element = dynamic_cast<FrameworkElement*>(child.get());
        if (!element) continue;
        if (GetIsHeader(*element)) {
            header = element;
        } else if (GetIsFiller(*element)) {
            filler = element;
        } else {
            element->Measure({platform::Infinity, available.height});
            // A missing icon takes up no width, in step with ArrangeOverride, which moves it out
            // of the way.
            if (!IsCollapsed(*element) && !(GetIsIcon(*element) && IsMissingIcon(*element))) count(*element);
        }
    }
    // The header has first claim: with 300 available and 90 counted above, it is offered 210, and
    // if it takes 150, the filler is offered 60.
    for (auto* element : {header, filler}) {
        if (!element) continue;
        element->Measure({remaining, available.height});
        if (!IsCollapsed(*element)) count(*element);
    }
    // An even height has a middle.
    double height = std::ceil(std::min(available.height, tallest));
    // An odd height grows by one: 22.4 becomes 23 and then 24.
    return {std::ceil(std::min(available.width, total)), height + std::fmod(height, 2)};
}

Size TitleBarPanel::ArrangeOverride(Size finalSize) {
    auto place = [&](FrameworkElement& element, double x, double width) {
        double height = element.DesiredSize().height;
        element.Arrange({x, (finalSize.height - height) / 2, width, height});
    };
    // Of each kind the first one.
    FrameworkElement* icon = nullptr;
    FrameworkElement* context = nullptr;
    FrameworkElement* readOnlyContext = nullptr;
    FrameworkElement* header = nullptr;
    FrameworkElement* filler = nullptr;
    double right = finalSize.width;
    for (const auto& child : VisualChildren() | std::views::reverse) {
        auto* element = dynamic_cast<FrameworkElement*>(child.get());
        if (!element) continue;
        if (GetIsIcon(*element)) {
            icon = element;
        } else if (GetIsContextContent(*element)) {
            context = element;
        } else if (GetIsReadOnlyContextContent(*element)) {
            readOnlyContext = element;
        } else if (GetIsHeader(*element)) {
            header = element;
        } else if (GetIsFiller(*element)) {
            filler = element;
        } else {
            // Later children stand farther right: in a width of 200, three children of 30 land at
            // 170, 140 and 110, beginning with the last.
            right -= element->DesiredSize().width;
            place(*element, right, element->DesiredSize().width);
        }
    }
    if (readOnlyContext && !IsCollapsed(*readOnlyContext)) {
        double width = std::min(readOnlyContext->DesiredSize().width, std::max(0.0, right));
        right -= width;
        place(*readOnlyContext, right, width);
    }
    double left = 0;
    // Aligned far, the context content takes its full desired width at the right; otherwise it
    // starts at 0 and is limited to the space that is left.
    if (context && ContextContentAlignment() == docking::ContextContentAlignment::Far) {
        right -= context->DesiredSize().width;
        place(*context, right, context->DesiredSize().width);
    } else if (context) {
        left = std::min(context->DesiredSize().width, std::max(0.0, right));
        place(*context, 0, left);
    }
    if (icon && IsMissingIcon(*icon)) {
        // No size and a place left of the bar keep a missing icon from showing. The left edge does
        // not advance, so the header moves into its place.
        icon->Arrange({-100, 0, 0, 0});
    } else if (icon) {
        double width = std::min(icon->DesiredSize().width, std::max(0.0, right - left));
        place(*icon, left, width);
        left += width;
    }
    if (header) {
        double width = std::min(header->DesiredSize().width, std::max(0.0, right - left));
        place(*header, left, width);
        left += width;
    }
    // The width stops at 0, even when the elements at the right have used up more than there is.
    if (filler) place(*filler, left, std::max(0.0, right - left));
    return finalSize;
}

}  // namespace veltramond::docking
