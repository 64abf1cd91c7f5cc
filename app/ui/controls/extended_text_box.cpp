/*
 * Defines the two properties of the text box: by default no button shows and no flyout is set.
 */
#include "app/ui/controls/extended_text_box.h"

#include "veltramond/platform/controls/flyout_base.h"

namespace veltramond::app {

DEFINE_PROPERTY(ExtendedTextBox, IsPopupButtonVisible, false)
DEFINE_PROPERTY(ExtendedTextBox, PopupButtonFlyout, nullptr)

}  // namespace veltramond::app
