#pragma once

#include "veltramond/base/type.h"

namespace veltramond::grids {

/// How far an expansion reaches: one item, everything below it, or the whole tree.
enum class TreeExpansionKind { Single = 0, Branch = 1, All = 2 };

/// Where on a row something would be dropped.
enum class TreeItemDropArea { None = 0, Before = 1, On = 2, After = 3 };

/// Auto: an item can be expanded when it has children, or may have some.
enum class TreeItemExpandability { Auto = 0, Never = 1 };

/// When an item is asked for its children: as soon as its row is shown, or not before somebody expands it.
enum class TreeItemChildrenQueryMode { OnDisplay = 0, OnExpansion = 1 };

/// Which items may be dragged together.
enum class TreeMultiDragKind { None = 0, Any = 1, SameType = 2, SameDepth = 3, Siblings = 4 };

/// Which items may be selected together.
enum class TreeMultiSelectionKind { Any = 0, SameType = 1, SameDepth = 2, Siblings = 3 };

/// What a filter has decided about an item: itself included, kept for what is below it, or excluded.
enum class TreeItemFilterState { None = 0, Included = 1, DescendantIncluded = 2, Excluded = 3 };

/// What moving the focus to a row does to the selection.
enum class SelectionUpdateMode { None = 0, Replace = 1, Extend = 2 };

}  // namespace veltramond::grids

ENUMERATION(veltramond::grids::TreeExpansionKind, u"TreeExpansionKind", {u"Single", 0}, {u"Branch", 1}, {u"All", 2})
ENUMERATION(veltramond::grids::TreeItemDropArea, u"TreeItemDropArea", {u"None", 0}, {u"Before", 1}, {u"On", 2},
            {u"After", 3})
ENUMERATION(veltramond::grids::TreeItemExpandability, u"TreeItemExpandability", {u"Auto", 0}, {u"Never", 1})
ENUMERATION(veltramond::grids::TreeItemChildrenQueryMode, u"TreeItemChildrenQueryMode", {u"OnDisplay", 0},
            {u"OnExpansion", 1})
ENUMERATION(veltramond::grids::TreeMultiDragKind, u"TreeMultiDragKind", {u"None", 0}, {u"Any", 1}, {u"SameType", 2},
            {u"SameDepth", 3}, {u"Siblings", 4})
ENUMERATION(veltramond::grids::TreeMultiSelectionKind, u"TreeMultiSelectionKind", {u"Any", 0}, {u"SameType", 1},
            {u"SameDepth", 2}, {u"Siblings", 3})
