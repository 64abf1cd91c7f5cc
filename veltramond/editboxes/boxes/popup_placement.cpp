/*
 * Works out where a popup goes relative to its box, and notices when that place is out of date.
 * The placing sizes the popup's child, measures it and turns its position in the window into
 * offsets from the box. The following compares bounds after each layout and calls back only when
 * they differ.
 */
#include "veltramond/editboxes/boxes/popup_placement.h"

#include "veltramond/platform/windows/popup.h"
#include "veltramond/platform/windows/view_context.h"
#include "veltramond/platform/windows/window.h"

#include <algorithm>
#include <utility>

namespace veltramond::editboxes {

void PlaceEditBoxPopup(platform::Popup& popup, const platform::FrameworkElement& element, double gap, bool isAsWide) {
    double horizontal = 0;
    double vertical = element.ActualHeight() + gap;
    auto* view = element.View();
    auto child = std::dynamic_pointer_cast<platform::FrameworkElement>(popup.Child());
    if (child && view) {
        Size window = view->Window().Bounds().Size();
        Rect box = element.TransformToVisual(nullptr).TransformBounds(Rect({}, element.RenderSize()));
        double width = std::min(box.width, window.width);
        isAsWide ? child->SetWidth(width) : child->SetMinWidth(width);
        // Drops the height that an earlier placement may have fixed, as the measuring would
        // otherwise return that one.
        child->SetHeight(platform::Auto);
        child->Measure({isAsWide ? width : window.width, window.height});
        Size size = child->DesiredSize();
        // An open popup is as high as its content likes to be.
        if (size.height >= window.height) child->SetHeight(window.height);

        if (box.Left() + size.width >= window.width) horizontal = window.width - size.width - box.Left();
        if (box.Left() + horizontal < 0) horizontal = -box.Left();

        double below = window.height - (box.Top() + vertical + size.height);
        // In a window 600 high, take a box at 500 that is 30 high, a gap of 4 and a popup of 200.
        // Below lack 134, above remain 296, so the offset becomes -204 and the popup starts at
        // 296.
        if (below < 0) {
            double above = box.Top() - gap - size.height;
            vertical = above > below ? -(size.height + gap) : vertical + below;
        }
        // The box itself may be out of sight.
        vertical = std::max(0.0, std::min(box.Top() + vertical, window.height - size.height)) - box.Top();
    }
    popup.SetHorizontalOffset(horizontal);
    popup.SetVerticalOffset(vertical);
}

base::Subscription FollowPlace(platform::FrameworkElement& box, std::function<void()> place) {
    if (!box.View()) return {};
    auto find = [&box] {
        return std::pair(box.TransformToVisual(nullptr).TransformBounds(Rect({}, box.RenderSize())),
                         box.View()->Window().Bounds());
    };
    // The handler holds the box by reference, so the subscription must end before the box does.
    // Layouts of other views arrive here, too, and are passed over.
    return platform::UIElement::LayoutUpdated().Subscribe(
        [&box, find, place = std::move(place), former = find()](platform::ViewContext& view, auto) mutable {
            if (box.View() == &view && std::exchange(former, find()) != former) place();
        });
}

}  // namespace veltramond::editboxes
