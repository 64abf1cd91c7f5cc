#pragma once

#include "docking/docking_types.h"
#include "ui/shared/controls/headered_content_control.h"
#include "ui/shared/input/input_event_args.h"

namespace veltramond::docking {

/// One tab. Its content is a window, or whatever else it stands for.
class AdvancedTabItem : public ui::HeaderedContentControl {
    CLASS(AdvancedTabItem, ui::HeaderedContentControl)
public:
    /// Starts to drag what the tab shows.
    void DragMove(const ui::InputPointerButtonEventArgs& sourceEventArgs);
};

}  // namespace veltramond::docking
