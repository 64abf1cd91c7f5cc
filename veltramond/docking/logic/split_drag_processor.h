#pragma once

#include "veltramond/docking/docking_types.h"
#include "veltramond/ui/controls/oriented_element.h"

#include <memory>

namespace veltramond::docking {

/// What a drag needs to know of a splitter.
class ISplitter : public ui::IOrientedElement {
    INTERFACE(ISplitter)
public:
    virtual Ref<platform::UIElement> ElementBefore() const = 0;
    virtual Ref<platform::UIElement> ElementAfter() const = 0;
    virtual Rect GetBounds() const = 0;
    virtual void SetIsHighlighted(bool value) = 0;
    /// How far from its place it is drawn, while a preview shows where it will go.
    virtual void SetTranslationOffset(double value) = 0;
};

/// One drag of a splitter. Locations are relative to the target element.
class ISplitDragProcessor {
public:
    virtual ~ISplitDragProcessor() = default;
    virtual platform::FrameworkElement& TargetElement() const = 0;
    virtual void Start(Point location) = 0;
    virtual void Adjust(Point location) = 0;
    virtual void Stop(Point location) = 0;
    /// Back to the sizes at the start.
    virtual void Cancel() = 0;
};

std::unique_ptr<ISplitDragProcessor> MakeSplitContainerSplitDragProcessor(const Ref<SplitContainerPanel>& panel,
                                                                          ISplitter& splitter, bool useLiveSplitting);
std::unique_ptr<ISplitDragProcessor> MakeAutoHideContainerSplitDragProcessor(const Ref<DockHost>& dockHost,
                                                                             ISplitter& splitter, Side side,
                                                                             bool useLiveSplitting);

}  // namespace veltramond::docking
