/*
 * Registers a header with a template and a template selector for it, all null until set.
 */
#include "veltramond/ui/controls/headered_items_control.h"

#include "veltramond/platform/markup/data_template.h"

namespace veltramond::ui {

DEFINE_PROPERTY(HeaderedItemsControl, Header, nullptr)
DEFINE_PROPERTY(HeaderedItemsControl, HeaderTemplate, nullptr)
DEFINE_PROPERTY(HeaderedItemsControl, HeaderTemplateSelector, nullptr)

}  // namespace veltramond::ui
