#pragma once

#include "veltramond/platform/controls/scroll_viewer.h"
#include "veltramond/platform/elements/stack_panel.h"
#include "veltramond/platform/windows/dispatcher_timer.h"
#include "veltramond/taskboard/names.h"
#include "veltramond/ui/input/input_event_args.h"

#include <functional>
#include <optional>

namespace veltramond::taskboard {

/// Scrolls while something is dragged near an edge: first the viewer around its own panel, else the one further out. After
/// each step the drag goes on under a pointer that rests, so that the drop follows what is below. Belongs to one drag.
class TaskBoardDragScrollManager {
public:
    using ScrollCallback = std::function<void(const ui::InputPointerEventArgs&)>;

    /// The secondary panel may be null.
    TaskBoardDragScrollManager(const platform::Panel& panel, platform::Orientation primaryOrientation,
                               const platform::Panel* secondaryPanel, platform::Orientation secondaryOrientation,
                               ScrollCallback scrollCallback);
    ~TaskBoardDragScrollManager() { Stop(); }

    void NotifyMove(const ui::InputPointerEventArgs& arguments);
    /// The drag goes on in another panel.
    void NotifyPanelChange(const platform::Panel& panel);
    /// Gives the scroll viewers back as they were.
    void Stop();

private:
    /// A scroll viewer, and what a finger may do with it after the drag.
    struct Viewer {
        explicit Viewer(const platform::Panel* panel);
        void Disable() const;
        void Restore() const;
        bool CheckForScroll(platform::Orientation orientation, bool mustBeInside, Point location) const;

        Ref<platform::ScrollViewer> element;  // may be null
        platform::ScrollMode horizontalMode = {};
        platform::ScrollMode verticalMode = {};
    };

    void AttachToScrollViewers();
    void CheckForScroll();

    Viewer primary;
    platform::Orientation primaryOrientation;
    Viewer secondary;
    platform::Orientation secondaryOrientation;
    ScrollCallback scrollCallback;
    std::optional<Point> location;  // in the primary scroll viewer
    Ref<platform::PointerRoutedEventArgs> lastEventArgs;
    platform::DispatcherTimer timer{std::chrono::milliseconds(10)};
    Subscription ticks;
    Subscription holding;
};

}  // namespace veltramond::taskboard
