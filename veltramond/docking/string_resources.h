/*
 * Keeps captions, tool tips and error messages in one macro list, from which DECLARE_STRINGS makes
 * the declarations. DOCKING_STRINGS takes another macro as STRING and applies it to each pair of
 * name and UTF-16 text. Each line of the list except the last must end in a backslash with nothing
 * after it, or the list stops there; a line comment inside would swallow the entries that follow.
 * Neighbouring literals without a comma between them join into one text, which is why the first
 * part of ExDockSiteNoTargetDockHost ends with a blank.
 */
#pragma once

#include "veltramond/base/sr_base.h"

/// The texts of the docking library.
#define DOCKING_STRINGS(STRING)                                                                                    \
    STRING(UIAdvancedTabControlScrollBackwardButtonToolTip, u"Scroll backward")                                    \
    STRING(UIAdvancedTabControlScrollForwardButtonToolTip, u"Scroll forward")                                      \
    STRING(UIAdvancedTabItemCloseButtonToolTip, u"Close")                                                          \
    STRING(UIAdvancedTabItemKeepOpenButtonToolTip, u"Keep open")                                                   \
    STRING(UIAdvancedTabItemToggleLayoutKindButtonToolTip, u"Pin or unpin")                                        \
    STRING(UICommandActivateNextDocumentText, u"Next Document")                                                    \
    STRING(UICommandActivatePreviousDocumentText, u"Previous Document")                                            \
    STRING(UICommandActivatePrimaryDocumentText, u"Go to Document")                                                \
    STRING(UICommandCloseAllDocumentsText, u"Close All Documents")                                                 \
    STRING(UICommandCloseAllInContainerText, u"Close All in This Group")                                           \
    STRING(UICommandCloseOthersText, u"Close Others")                                                              \
    STRING(UICommandClosePrimaryDocumentText, u"Close Document")                                                   \
    STRING(UICommandCloseWindowText, u"Close")                                                                     \
    STRING(UICommandKeepTabOpenText, u"Keep Open")                                                                 \
    STRING(UICommandMakeDockedWindowText, u"Dock")                                                                 \
    STRING(UICommandMakeDocumentWindowText, u"Dock as Document")                                                   \
    STRING(UICommandMakeFloatingWindowText, u"Float")                                                              \
    STRING(UICommandMoveToNewHorizontalContainerText, u"New Horizontal Group")                                     \
    STRING(UICommandMoveToNewVerticalContainerText, u"New Vertical Group")                                         \
    STRING(UICommandMoveToNextContainerText, u"Move to Next Group")                                                \
    STRING(UICommandMoveToPreviousContainerText, u"Move to Previous Group")                                        \
    STRING(UICommandMoveToPrimaryMdiHostText, u"Move to Main Documents")                                           \
    STRING(UICommandPinTabText, u"Pin Tab")                                                                        \
    STRING(UICommandToggleWindowAutoHideStateText, u"Auto Hide")                                                   \
    STRING(UIStandardSwitcherDocumentsText, u"Documents")                                                          \
    STRING(UIStandardSwitcherToolWindowsText, u"Tool Windows")                                                     \
    STRING(UIToolWindowContainerCloseButtonToolTip, u"Close")                                                      \
    STRING(UIToolWindowContainerMaximizeButtonToolTip, u"Maximize")                                                \
    STRING(UIToolWindowContainerMinimizeButtonToolTip, u"Minimize")                                                \
    STRING(UIToolWindowContainerOptionsButtonToolTip, u"Window options")                                           \
    STRING(UIToolWindowContainerRestoreButtonToolTip, u"Restore")                                                  \
    STRING(UIToolWindowContainerToggleAutoHideButtonToolTip, u"Auto hide")                                         \
    STRING(UIWindowControlCloseButtonToolTip, u"Close")                                                            \
    STRING(UIWindowControlMaximizeButtonToolTip, u"Maximize")                                                      \
    STRING(UIWindowControlMinimizeButtonToolTip, u"Minimize")                                                      \
    STRING(UIWindowControlRestoreButtonToolTip, u"Restore")                                                        \
    STRING(ExDockingWindowNoDockSiteRegistered,                                                                    \
           u"The window belongs to no dock site. Add it to ToolWindows or DocumentWindows of one first.")          \
    STRING(ExDockingWindowTargetNotLinked, u"The other dock site is not linked to the window's own.")              \
    STRING(ExDockSiteDockingWindowAlreadyRegistered, u"The window \"{0}\" belongs to another dock site.")          \
    STRING(ExDockSiteNoMdiHost,                                                                                    \
           u"There is no place for documents. Give the dock site a Workspace with a TabbedMdiHost in it.")         \
    STRING(ExDockSiteNoTargetDockHost,                                                                             \
           u"The dock site has no dock host: its template is missing, or has no PART_DockHost. "                   \
           u"Call docking::RegisterTypes before you make the dock site.")                                          \
    STRING(ExDockSiteRegistryAlreadyContainsDockingWindow, u"A window with the id {0} is there already.")          \
    STRING(ExSplitContainerChildrenCollectionReset, u"The children of a split container cannot be reset at once.") \
    STRING(ExSplitContainerSlotResizeRatioMustBeGreaterThanZero, u"Ratios must be greater than zero.")             \
    STRING(ExToolWindowRequired, u"Only tool windows can be added, and {0} is none.")                              \
    STRING(ExWorkspaceCannotRemoveFromParent, u"The workspace cannot be taken out of {0}.")

namespace veltramond::docking {

// The list is passed by name, without parentheses, so it is not expanded until the macro from
// sr_base.h applies it to a STRING of its own. It stands inside the namespace so that the
// declarations belong to the docking library. Where a text contains {0}, as in
// ExToolWindowRequired, the code that uses it has to supply one value; adding or removing a
// placeholder means changing those places as well. Several names share the text "Close", so each
// of these can be reworded without touching the others.
DECLARE_STRINGS(DOCKING_STRINGS)

}  // namespace veltramond::docking
