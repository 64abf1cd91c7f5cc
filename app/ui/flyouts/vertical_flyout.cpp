/*
 * Shows a flyout's content in a presenter sized to the window, then places it when the opened
 * event comes. CreatePresenter runs first and leaves a weak reference, through which OnOpened
 * reaches the presenter to aim an arrow or centre it on the page. One weak reference shared by all
 * flyouts names the last one opened, for EnsureLastFlyoutClosed.
 */
#include "app/ui/flyouts/vertical_flyout.h"

#include "veltramond/platform/windows/popup.h"
#include "veltramond/platform/windows/window.h"

#include <algorithm>

namespace veltramond::app {

using base::As;
using platform::FrameworkElement;

DEFINE_PROPERTY(VerticalFlyout, PlacementTarget, nullptr)
DEFINE_PROPERTY(VerticalFlyout, CanClearDataContextOnClose, false)

static base::WeakRef<VerticalFlyout>& LastOpened() {
    static base::WeakRef<VerticalFlyout> flyout;
    return flyout;
}

void VerticalFlyout::EnsureLastFlyoutClosed() {
    // The locked reference keeps the flyout alive during Hide. When none is open or it is already
    // gone, nothing is hidden.
    if (auto flyout = LastOpened().lock()) flyout->Hide();
    LastOpened() = {};
}

void VerticalFlyoutPresenter::ShowArrow(Arrow arrow, double offset) {
    auto part = GetTemplateChild<FrameworkElement>(arrow == Arrow::Up ? u"PART_UpArrow" : u"PART_DownArrow");
    // Arrow::None gets as far as the lookup, but changes nothing. No arrow is hidden again here,
    // which suits a flyout made for one showing.
    if (!part || arrow == Arrow::None) return;
    part->SetMargin({offset, 0, 0, 0});
    part->SetVisibility(platform::Visibility::Visible);
}

void VerticalFlyout::OnConstructed() {
    Flyout::OnConstructed();
    events.push_back(Opened().Subscribe([this](auto&, auto) { OnOpened(); }));
    events.push_back(Closed().Subscribe([this](auto&, auto) { OnClosed(); }));
}

base::Ref<FrameworkElement> VerticalFlyout::CreatePresenter() {
    auto content = As<FrameworkElement>(Content());
    if (!content) return nullptr;
    if (!dataContext.IsNull()) content->SetDataContext(dataContext);
    if (auto* window = platform::Window::Current()) {
        constexpr double Frame = 58;  // with the margins
        constexpr double TitleBar = 36;
        // A window of 1000 by 700 leaves 942 by 606 for the content. The lower bound of 0 keeps a
        // tiny window from giving a negative size.
        content->SetMaxWidth(std::max(0.0, window->Bounds().width - Frame));
        content->SetMaxHeight(std::max(0.0, window->Bounds().height - Frame - TitleBar));
    }
    auto made = base::Make<VerticalFlyoutPresenter>();
    made->SetContent(content);
    constexpr double ArrowHeight = 8;
    made->SetMargin(PlacementTarget() ? platform::Thickness(0, ArrowHeight, 0, ArrowHeight)
                                      : platform::Thickness(20, 20, 20, 20));
    presenter = made;
    return made;
}

void VerticalFlyout::OnOpened() {
    if (auto target = PlacementTarget()) {
        PointToTarget(*target);
    } else {
        CenterAbovePage();
    }
    LastOpened() = WeakRefTo(this);
}

void VerticalFlyout::CenterAbovePage() const {
    auto shown = presenter.lock();
    auto page = Target();
    if (!shown || !page) return;
    auto* popup = platform::Popup::Around(*shown);
    auto corner = page->TransformToVisual(nullptr).Transform({});
    double room = page->ActualWidth() - shown->DesiredSize().width;
    // A page 800 wide and a flyout of 301 leave 499, so it starts 249 from the page's left edge. A
    // flyout wider than the page starts at that edge.
    popup->SetHorizontalOffset(corner.x + std::max(0.0, std::floor(room / 2)));
    popup->SetVerticalOffset(corner.y);
}

void VerticalFlyout::PointToTarget(const FrameworkElement& target) const {
    auto shown = presenter.lock();
    auto content = As<FrameworkElement>(Content());
    if (!shown || !content) return;
    auto boundsOf = [](const FrameworkElement& element) {
        return platform::Rect(element.TransformToVisual(nullptr).Transform({}), element.RenderSize());
    };
    constexpr double HalfArrow = 9.5;
    constexpr double Corner = 5;
    auto around = boundsOf(*content);
    auto pointedTo = boundsOf(target);
    double start = around.Left() + HalfArrow;
    double last = around.Right() - 1 - HalfArrow - start - Corner;
    // Content from 100 to 300 and a target from 150 to 190 give start 109.5, last 175 and offset
    // 60.5, which puts the arrow's middle at 170, below or above that of the target. Targets
    // further out are held between 5 and 175. In very narrow content the 5 wins, as max comes
    // last.
    double offset = std::max(Corner, std::min(last, pointedTo.Left() + pointedTo.width / 2 - start));
    using enum VerticalFlyoutPresenter::Arrow;
    // When the two overlap in height, neither case holds and no arrow is shown.
    if (around.Top() > pointedTo.Bottom()) {
        shown->ShowArrow(Up, offset);
    } else if (pointedTo.Top() > around.Bottom()) {
        shown->ShowArrow(Down, offset);
    }
}

void VerticalFlyout::OnClosed() {
    auto content = As<FrameworkElement>(Content());
    if (content && CanClearDataContextOnClose()) content->ClearValue(FrameworkElement::DataContextProperty());
    LastOpened() = {};
}

}  // namespace veltramond::app
