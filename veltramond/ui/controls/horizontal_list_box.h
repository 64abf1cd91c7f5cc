#pragma once

#include "veltramond/platform/controls/list_box.h"
#include "veltramond/ui/names.h"

namespace veltramond::ui {

/// A list whose items stand in a row, like tabs. The left and right arrow go from one to the next.
class HorizontalListBox : public platform::ListBox {
    CLASS(HorizontalListBox, platform::ListBox)
protected:
    void OnKeyDown(platform::KeyRoutedEventArgs& arguments) override;
};

}  // namespace veltramond::ui
