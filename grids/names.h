#pragma once

#include "ui/names.h"

namespace veltramond::platform {
class DataTemplate;
class DataTemplateSelector;
class MenuFlyout;
class Style;
class StyleSelector;
}  // namespace veltramond::platform

namespace veltramond::grids {

// What every file of this library needs, by its bare name. Everything else of the libraries below wears its namespace.
using base::Event;
using base::Make;
using base::Object;
using base::Ref;
using base::Subscription;
using base::Type;
using base::Value;
using base::WeakRef;
using platform::Color;
using platform::Point;
using platform::Rect;
using platform::Size;

class TreeListBox;
class TreeListBoxItem;
class TreeListBoxItemAdapter;
class TreeNode;
class TreeNodeItemCollection;

}  // namespace veltramond::grids
