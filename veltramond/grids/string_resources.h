/*
 * Keeps the names and wording of the texts in one list macro, which applies the macro it is given
 * to each pair of name and text. A single list can so feed whatever is generated from it, and a
 * name cannot drift away from its text. A new text is one more line, and the lines before the last
 * need their backslash, as the macro is one logical line.
 */
#pragma once

#include "veltramond/base/sr_base.h"

/// The texts of the tree lists and the property grid.
#define GRIDS_STRINGS(STRING)                                                   \
    STRING(UICommandCopyNameText, u"Copy Name")                                 \
    STRING(UICommandCopyValueText, u"Copy Value")                               \
    STRING(UICommandDescriptionText, u"Description")                            \
    STRING(UICommandPasteValueText, u"Paste Value")                             \
    STRING(UICommandResetText, u"Reset")                                        \
    STRING(UICommandSizeAllColumnsToFitText, u"Fit All Columns")                \
    STRING(UICommandSizeColumnToFitText, u"Fit Column")                         \
    STRING(UIExpandableCollectionConverterIndexFormat, u"[{0}]")                \
    STRING(UIExpandableCollectionConverterMultipleItemsFormat, u"{0} items")    \
    STRING(UIExpandableCollectionConverterNoItemsText, u"No items")             \
    STRING(UIExpandableCollectionConverterNullText, u"(none)")                  \
    STRING(UIExpandableCollectionConverterOneItemText, u"1 item")               \
    STRING(UIPropertyGridColumnHeaderNameText, u"Name")                         \
    STRING(UIPropertyGridColumnHeaderValueText, u"Value")                       \
    STRING(UIPropertyGridAddChildButtonToolTip, u"Add an item")                 \
    STRING(UIPropertyGridRemoveButtonToolTip, u"Remove this item")              \
    STRING(UIPropertyGridSummaryNoDescriptionText, u"There is no description.") \
    STRING(UIPropertyGridSummaryNoDisplayNameText, u"Nothing is selected")      \
    STRING(UIPropertyGridExtendedStringButtonText, u"More")

namespace veltramond::grids {

// Expanded inside the namespace, so that what it declares belongs to it. In the formats {0} is the
// place of the number: two words in a list read "2 items".
DECLARE_STRINGS(GRIDS_STRINGS)

}  // namespace veltramond::grids
