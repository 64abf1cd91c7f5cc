#pragma once

#include "veltramond/platform/controls/flyout.h"

namespace veltramond::app {

/// The frame of a vertical flyout. Template parts: "PART_UpArrow" and "PART_DownArrow", which point to what it belongs to.
class VerticalFlyoutPresenter : public platform::FlyoutPresenter {
    CLASS(VerticalFlyoutPresenter, platform::FlyoutPresenter)
public:
    enum class Arrow { None, Up, Down };
    /// At a distance from the left edge.
    void ShowArrow(Arrow arrow, double offset);
};

/// A flyout that hands data to its content. It belongs to an element, to which a small arrow points, or to the whole page;
/// then it stands in the middle of that, at its upper edge. Made for one showing.
class VerticalFlyout : public platform::Flyout {
    CLASS(VerticalFlyout, platform::Flyout)
public:
    explicit VerticalFlyout(base::Value dataContext = {}) : dataContext(std::move(dataContext)) {}

    PROPERTY(base::Ref<platform::FrameworkElement>, PlacementTarget)
    /// The content may outlive its data.
    PROPERTY(bool, CanClearDataContextOnClose)

    /// Whichever was opened last, so that the keys can go elsewhere.
    static void EnsureLastFlyoutClosed();

protected:
    void OnConstructed() override;
    base::Ref<platform::FrameworkElement> CreatePresenter() override;

private:
    void OnOpened();
    void OnClosed();
    void CenterAbovePage() const;
    void PointToTarget(const platform::FrameworkElement& target) const;

    base::Value dataContext;
    base::WeakRef<VerticalFlyoutPresenter> presenter;
    std::vector<base::Subscription> events;
};

}  // namespace veltramond::app
