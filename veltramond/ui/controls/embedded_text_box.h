#pragma once

#include "veltramond/platform/controls/text_box.h"
#include "veltramond/ui/names.h"

namespace veltramond::ui {

/// The text box inside a larger control, which draws the frame around it.
class EmbeddedTextBox : public platform::TextBox {
    CLASS(EmbeddedTextBox, platform::TextBox)
};

}  // namespace veltramond::ui
