#pragma once

#include "veltramond/platform/elements/ui_element.h"
#include "veltramond/platform/input/drag_events.h"
#include "veltramond/platform/windows/dispatcher_timer.h"

#include <vector>

namespace veltramond::platform {

/// What a native window needs to carry data through the desktop.
struct DragContent {
    Ref<DataPackageView> data;
    /// Null for one that is made from the data.
    Ref<CanvasBitmap> picture;
};

/// Tells elements of data that are dragged over them, and starts drags for them.
class DragRouter {
public:
    explicit DragRouter(ViewContext& view);

    /// Goes on when the user has let go. The answer tells what happened to the data.
    base::Task<DataPackageOperation> Start(Ref<UIElement> source);

    // From the native window. The answer is what the element below would do with the data, or has done.
    DataPackageOperation Over(Point position, const Ref<DataPackageView>& data);
    DataPackageOperation Drop(Point position, const Ref<DataPackageView>& data);
    void Leave();

private:
    Ref<DragEventArgs> Describe(const Ref<UIElement>& source) const;
    std::vector<Ref<UIElement>> FindTargets(Point place) const;
    void Enter(const std::vector<Ref<UIElement>>& now);
    void Repeat();
    /// Takes the handlers' answer, now or when they have it.
    base::Task<> TakeAnswer(Ref<DragEventArgs> arguments);

    ViewContext& view;
    Point position;
    Ref<DataPackageView> dragged;
    std::vector<WeakRef<UIElement>> entered;  // the innermost first
    DataPackageOperation accepted = DataPackageOperation::None;
    DispatcherTimer repeatTimer;
    Subscription repeating;
};

}  // namespace veltramond::platform
