#pragma once

#include "docking/logic/split_drag_processor.h"
#include "platform/elements/control.h"

namespace veltramond::docking {

/// A bar that is dragged to give room from one side to the other. Follows the pointer, and leaves the rest to a processor.
class SplitterBase : public platform::Control, public ISplitter {
    CLASS(SplitterBase, platform::Control)
protected:
    /// Null when there is nothing to drag.
    virtual std::unique_ptr<ISplitDragProcessor> CreateSplitDragProcessor() = 0;
};

}  // namespace veltramond::docking
