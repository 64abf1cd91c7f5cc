#pragma once

#include "veltramond/base/task.h"
#include "veltramond/platform/input/pointer_events.h"
#include "veltramond/platform/native/data_package.h"

namespace veltramond::platform {

class CanvasBitmap;

/// Lets a handler that waits for something answer later: the drag goes on when all deferrals are complete.
class Deferral {
public:
    explicit Deferral(base::TaskSource<> source) : source(std::move(source)) {}
    void Complete() { source.SetResult(); }

private:
    base::TaskSource<> source;
};

/// What an event's handlers have asked to be waited for.
class Deferrals {
public:
    Deferral Get();
    base::Task<> Complete();

private:
    std::vector<base::Task<>> pending;
};

/// What the user sees at the pointer while dragging.
class DragUI {
public:
    /// The first lines of the text, for instance. That is also what shows when nobody says anything.
    void SetContentFromDataPackage() { content = nullptr; }
    void SetContentFromBitmap(Ref<CanvasBitmap> bitmap) { content = std::move(bitmap); }
    const Ref<CanvasBitmap>& Content() const { return content; }

private:
    Ref<CanvasBitmap> content;
};

/// Somebody has asked for a drag: the source fills the package, or cancels.
class DragStartingEventArgs : public RoutedEventArgs {
    CLASS(DragStartingEventArgs, RoutedEventArgs)
public:
    using RoutedEventArgs::RoutedEventArgs;

    DataPackage& Data() const { return *data; }
    platform::DragUI& DragUI() { return dragUI; }
    bool Cancel() const { return isCancelled; }
    void SetCancel(bool value) { isCancelled = value; }
    Deferral GetDeferral() { return deferrals.Get(); }
    platform::Deferrals& Deferrals() { return deferrals; }

private:
    Ref<DataPackage> data = Make<DataPackage>();
    platform::DragUI dragUI;
    bool isCancelled = false;
    platform::Deferrals deferrals;
};

/// A drag that started here has ended. None says that nobody took the data.
class DropCompletedEventArgs : public RoutedEventArgs {
    CLASS(DropCompletedEventArgs, RoutedEventArgs)
public:
    DropCompletedEventArgs(const Ref<UIElement>& originalSource, DataPackageOperation dropResult)
        : RoutedEventArgs(originalSource), dropResult(dropResult) {}

    DataPackageOperation DropResult() const { return dropResult; }

private:
    DataPackageOperation dropResult;
};

/// Data are dragged over an element, or dropped on it. The element says what it would do with them.
class DragEventArgs : public RoutedEventArgs {
    CLASS(DragEventArgs, RoutedEventArgs)
public:
    DragEventArgs(const Ref<UIElement>& originalSource, Ref<DataPackageView> data, Point windowPosition)
        : RoutedEventArgs(originalSource), data(std::move(data)), windowPosition(windowPosition) {}

    const Ref<DataPackageView>& DataView() const { return data; }
    /// Relative to the element, or to the window for null.
    Point GetPosition(const UIElement* relativeTo) const;
    DataPackageOperation AcceptedOperation() const { return acceptedOperation; }
    void SetAcceptedOperation(DataPackageOperation value) { acceptedOperation = value; }
    Deferral GetDeferral() { return deferrals.Get(); }
    platform::Deferrals& Deferrals() { return deferrals; }

private:
    Ref<DataPackageView> data;
    Point windowPosition;
    DataPackageOperation acceptedOperation = DataPackageOperation::None;
    platform::Deferrals deferrals;
};

}  // namespace veltramond::platform
