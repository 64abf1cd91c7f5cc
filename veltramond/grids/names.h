/*
 * Forward declares platform and grid classes, so that headers can name them in references without
 * including their definitions.
 */
#pragma once

#include "veltramond/ui/names.h"

namespace veltramond::platform {
class DataTemplate;
class DataTemplateSelector;
class MenuFlyout;
class Style;
class StyleSelector;
}  // namespace veltramond::platform

namespace veltramond::grids {

BARE_NAMES

class TreeListBox;
class TreeListBoxItem;
class TreeListBoxItemAdapter;
class TreeNode;
class TreeNodeItemCollection;

}  // namespace veltramond::grids
