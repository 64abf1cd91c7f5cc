#pragma once

#include "veltramond/docking/names.h"
#include "veltramond/platform/elements/stack_panel.h"
#include "veltramond/ui/controls/sides.h"

#include <string_view>

namespace veltramond::docking {

using ui::Side;

/// Of windows, and of what holds them, until they have another one.
inline constexpr Size DefaultDockedSize{200, 200};

/// How a window takes part in the layout. Whether it floats is another question.
enum class DockingWindowState { Docked = 0, Document = 1, AutoHide = 2 };
enum class DockingWindowItemKind { Document = 0, Tool = 1 };
enum class DockingWindowCloseReason {
    Other = 0,
    Close = 1,
    CloseOthers = 2,
    CloseAllDocuments = 3,
    LayoutCleared = 4,
    FloatingDockHostClosed = 5,
};

/// How documents are shown: as tabs, or as windows on a canvas.
enum class MdiKind { None = 0, Tabbed = 1, Standard = 2 };
enum class WindowState { Normal = 0, Minimized = 1, Maximized = 2 };
/// Where a window is as large as its content wants when it comes.
enum class SizeToContentModes { None = 0, StandardMdi = 1, Floating = 2 };

enum class SingleTabLayoutBehavior { Hide = 0, Show = 1 };
enum class TabOverflowBehavior { None = 0, Menu = 1, Shrink = 2, ShrinkWithMenu = 3, Scroll = 4, ScrollWithMenu = 5 };
enum class TabLayoutKind { Normal = 0, Pinned = 1, Preview = 2 };
enum class TabFlashMode { None = 0, Blink = 1, Smooth = 2 };
enum class ContextContentAlignment { Near = 0, Far = 1 };

/// Which menu is about to open.
enum class DockingMenuKind {
    Unknown = 0,
    AutoHideContextMenu = 1,
    StandardMdiWindowControlContextMenu = 2,
    TabbedMdiContainerOverflowMenu = 3,
    TabbedMdiContainerTabContextMenu = 4,
    ToolWindowContainerOverflowMenu = 5,
    ToolWindowContainerTabContextMenu = 6,
    ToolWindowContainerTitleBarContextMenu = 7,
    ToolWindowContainerTitleBarOptionsMenu = 8,
    WindowControlContextMenu = 9,
};

/// What a dock host's tree consists of.
enum class DockHostLayoutKind {
    Default = 0,                    // nothing is docked
    SingleToolWindowContainer = 1,  // one container of tool windows, or a dragged one
    ToolWindowInnerFill = 2,        // several, or one that is auto-hidden
    WorkspaceOnly = 3,
    Normal = 4,  // a workspace and tool windows
};

/// Where a dragged window may go: to a side of the whole, to a side of what is under the pointer, or among its tabs.
enum class DockGuideKinds {
    None = 0,
    OuterLeft = 1,
    OuterTop = 2,
    OuterRight = 4,
    OuterBottom = 8,
    Outer = 15,
    InnerLeft = 16,
    InnerTop = 32,
    InnerRight = 64,
    InnerBottom = 128,
    Inner = 240,
    Center = 256,
};

/// Along which the elements at this side and the rest lie.
constexpr platform::Orientation OrientationOf(Side side) {
    return side == Side::Left || side == Side::Right ? platform::Orientation::Horizontal : platform::Orientation::Vertical;
}
constexpr bool IsLeading(Side side) {
    return side == Side::Left || side == Side::Top;
}
/// The visual state of a control with its tabs at this side.
constexpr std::u16string_view TabStripState(Side side) {
    constexpr std::u16string_view states[] = {u"TabStripLeft", u"TabStripTop", u"TabStripRight", u"TabStripBottom"};
    return states[static_cast<int>(side)];
}
constexpr DockGuideKinds operator|(DockGuideKinds left, DockGuideKinds right) {
    return static_cast<DockGuideKinds>(static_cast<int>(left) | static_cast<int>(right));
}
constexpr DockGuideKinds operator&(DockGuideKinds left, DockGuideKinds right) {
    return static_cast<DockGuideKinds>(static_cast<int>(left) & static_cast<int>(right));
}
constexpr bool Has(SizeToContentModes set, SizeToContentModes any) {
    return (static_cast<int>(set) & static_cast<int>(any)) != 0;
}

}  // namespace veltramond::docking

ENUMERATION(veltramond::docking::DockingWindowState, u"DockingWindowState", {u"Docked", 0}, {u"Document", 1},
            {u"AutoHide", 2})
ENUMERATION(veltramond::docking::MdiKind, u"MdiKind", {u"None", 0}, {u"Tabbed", 1}, {u"Standard", 2})
ENUMERATION(veltramond::docking::WindowState, u"WindowState", {u"Normal", 0}, {u"Minimized", 1}, {u"Maximized", 2})
FLAGS(veltramond::docking::SizeToContentModes, u"SizeToContentModes", {u"None", 0}, {u"StandardMdi", 1}, {u"Floating", 2})
ENUMERATION(veltramond::docking::SingleTabLayoutBehavior, u"SingleTabLayoutBehavior", {u"Hide", 0}, {u"Show", 1})
ENUMERATION(veltramond::docking::TabOverflowBehavior, u"TabOverflowBehavior", {u"None", 0}, {u"Menu", 1}, {u"Shrink", 2},
            {u"ShrinkWithMenu", 3}, {u"Scroll", 4}, {u"ScrollWithMenu", 5})
ENUMERATION(veltramond::docking::TabLayoutKind, u"TabLayoutKind", {u"Normal", 0}, {u"Pinned", 1}, {u"Preview", 2})
ENUMERATION(veltramond::docking::TabFlashMode, u"TabFlashMode", {u"None", 0}, {u"Blink", 1}, {u"Smooth", 2})
ENUMERATION(veltramond::docking::ContextContentAlignment, u"ContextContentAlignment", {u"Near", 0}, {u"Far", 1})
ENUMERATION(veltramond::docking::DockHostLayoutKind, u"DockHostLayoutKind", {u"Default", 0},
            {u"SingleToolWindowContainer", 1}, {u"ToolWindowInnerFill", 2}, {u"WorkspaceOnly", 3}, {u"Normal", 4})
ENUMERATION(veltramond::docking::DockingWindowCloseReason, u"DockingWindowCloseReason", {u"Other", 0}, {u"Close", 1},
            {u"CloseOthers", 2}, {u"CloseAllDocuments", 3}, {u"LayoutCleared", 4}, {u"FloatingDockHostClosed", 5})
