#pragma once

#include "veltramond/base/date_time.h"
#include "veltramond/base/guid.h"
#include "veltramond/docking/docking_types.h"
#include "veltramond/ui/data/xml_object_base.h"

#include <optional>
#include <string>
#include <vector>

namespace veltramond::docking {

/// What a layout remembers. Tool windows only: the documents stay as they are when it is restored.
enum class DockSiteSerializationBehavior { ToolWindowsOnly = 0, All = 1 };
/// What becomes of a window in a layout that the dock site does not have: nothing, it is made, or its place waits for it.
enum class DockingWindowDeserializationBehavior { Discard = 0, AutoCreate = 1, LazyLoad = 2 };
/// Floating is found in old layouts only.
enum class XmlDockingWindowState { Docked = 0, Document = 1, AutoHide = 2, Floating = 3 };

// A layout as plain data, between the living one and its XML. The windows stand in lists of their own; the tree refers to
// them by their ids.

using ui::XmlObjectBase;

/// What a layout knows of one window.
class XmlDockingWindow : public XmlObjectBase {
    CLASS(XmlDockingWindow, XmlObjectBase)
public:
    base::Guid uniqueId;
    // How the window is found again. Without either it cannot be.
    std::u16string serializationId;
    std::u16string name;
    Size containerDockedSize = DefaultDockedSize;
    bool isOpen = false;
    base::DateTime lastActiveDateTime;
    std::optional<Rect> standardMdiBounds;
    std::optional<Rect> standardMdiRestoreBounds;
    docking::WindowState standardMdiWindowState = docking::WindowState::Normal;
    XmlDockingWindowState state = XmlDockingWindowState::Docked;
    TabLayoutKind tabbedMdiLayoutKind = TabLayoutKind::Normal;
    /// Of windows with a class of their own.
    const Type* type = nullptr;

    /// Takes the window's settings, and gives them back.
    virtual void Serialize(const DockingWindow& window);
    virtual void Deserialize(DockingWindow& window) const;
    /// Null when no such window can be made.
    Ref<DockingWindow> CreateInstance() const;

protected:
    virtual const Type& DefaultType() const = 0;
};

class XmlToolWindow : public XmlDockingWindow {
    CLASS(XmlToolWindow, XmlDockingWindow)
public:
    Size containerAutoHideSize = DefaultDockedSize;

    void Serialize(const DockingWindow& window) override;
    void Deserialize(DockingWindow& window) const override;

protected:
    const Type& DefaultType() const override;
};

class XmlDocumentWindow : public XmlDockingWindow {
    CLASS(XmlDocumentWindow, XmlDockingWindow)
public:
    std::u16string fileName;

    void Serialize(const DockingWindow& window) override;
    void Deserialize(DockingWindow& window) const override;

protected:
    const Type& DefaultType() const override;
};

// --- The tree

class XmlDockingWindowRef : public XmlObjectBase {
    CLASS(XmlDockingWindowRef, XmlObjectBase)
public:
    base::Guid uniqueId;
};
class XmlToolWindowRef : public XmlDockingWindowRef {
    CLASS(XmlToolWindowRef, XmlDockingWindowRef)
};
class XmlDocumentWindowRef : public XmlDockingWindowRef {
    CLASS(XmlDocumentWindowRef, XmlDockingWindowRef)
};

/// The place of a window that is elsewhere.
class XmlTrack : public XmlObjectBase {
    CLASS(XmlTrack, XmlObjectBase)
public:
    Size containerDockedSize = DefaultDockedSize;
    base::DateTime creationDateTime;
    base::Guid uniqueId;
};

class XmlDockingWindowContainer : public XmlObjectBase {
    CLASS(XmlDockingWindowContainer, XmlObjectBase)
public:
    std::vector<Ref<XmlObjectBase>> children;
    Size dockedSize = DefaultDockedSize;
    base::Guid selectedWindowUniqueId;
};
class XmlToolWindowContainer : public XmlDockingWindowContainer {
    CLASS(XmlToolWindowContainer, XmlDockingWindowContainer)
};
class XmlTabbedMdiContainer : public XmlDockingWindowContainer {
    CLASS(XmlTabbedMdiContainer, XmlDockingWindowContainer)
};
/// Documents in a floating window, as old layouts have them.
class XmlRaftedDocumentWindowContainer : public XmlDockingWindowContainer {
    CLASS(XmlRaftedDocumentWindowContainer, XmlDockingWindowContainer)
};

class XmlSplitContainer : public XmlObjectBase {
    CLASS(XmlSplitContainer, XmlObjectBase)
public:
    platform::Orientation orientation = platform::Orientation::Vertical;
    std::vector<Ref<XmlObjectBase>> children;
    Size dockedSize = DefaultDockedSize;
};

class XmlWorkspace : public XmlObjectBase {
    CLASS(XmlWorkspace, XmlObjectBase)
public:
    Ref<XmlObjectBase> content;
};

class XmlTabbedMdiHost : public XmlObjectBase {
    CLASS(XmlTabbedMdiHost, XmlObjectBase)
public:
    Ref<XmlObjectBase> content;
};

class XmlStandardMdiHost : public XmlObjectBase {
    CLASS(XmlStandardMdiHost, XmlObjectBase)
public:
    bool areWindowsMaximized = false;
    std::vector<Ref<XmlObjectBase>> children;
};

// --- Dock hosts

class XmlAutoHideTabStrip : public XmlObjectBase {
    CLASS(XmlAutoHideTabStrip, XmlObjectBase)
public:
    std::vector<Ref<XmlToolWindowContainer>> children;
    docking::Side side = docking::Side::Right;
};

class XmlAutoHideHost : public XmlObjectBase {
    CLASS(XmlAutoHideHost, XmlObjectBase)
public:
    std::vector<Ref<XmlAutoHideTabStrip>> children;
};

/// A floating one.
class XmlRaftingHost : public XmlObjectBase {
    CLASS(XmlRaftingHost, XmlObjectBase)
public:
    base::Guid uniqueId;
    Ref<XmlAutoHideHost> autoHideHost;
    Ref<XmlObjectBase> content;
    std::optional<Point> location;
    platform::Size size;
    docking::WindowState windowState = docking::WindowState::Normal;
};

/// A whole layout.
class XmlDockSiteLayout : public XmlObjectBase {
    CLASS(XmlDockSiteLayout, XmlObjectBase)
public:
    static constexpr int VersionNumber = 2;

    Ref<XmlAutoHideHost> autoHideHost;
    Ref<XmlObjectBase> content;
    std::vector<Ref<XmlDocumentWindow>> documentWindows;
    /// From back to front.
    std::vector<Ref<XmlRaftingHost>> raftingHosts;
    DockSiteSerializationBehavior serializationFormat = DockSiteSerializationBehavior::ToolWindowsOnly;
    std::vector<Ref<XmlToolWindow>> toolWindows;
    int version = VersionNumber;
};

}  // namespace veltramond::docking

ENUMERATION(veltramond::docking::DockSiteSerializationBehavior, u"DockSiteSerializationBehavior", {u"ToolWindowsOnly", 0},
            {u"All", 1})
ENUMERATION(veltramond::docking::DockingWindowDeserializationBehavior, u"DockingWindowDeserializationBehavior",
            {u"Discard", 0}, {u"AutoCreate", 1}, {u"LazyLoad", 2})
ENUMERATION(veltramond::docking::XmlDockingWindowState, u"XmlDockingWindowState", {u"Docked", 0}, {u"Document", 1},
            {u"AutoHide", 2}, {u"Floating", 3})

// The lists, as they are called in a file
VALUE_TYPE(std::vector<veltramond::base::Ref<veltramond::docking::XmlToolWindow>>, u"ArrayOfToolWindow")
VALUE_TYPE(std::vector<veltramond::base::Ref<veltramond::docking::XmlDocumentWindow>>, u"ArrayOfDocumentWindow")
VALUE_TYPE(std::vector<veltramond::base::Ref<veltramond::docking::XmlRaftingHost>>, u"ArrayOfRaftingHost")
VALUE_TYPE(std::vector<veltramond::base::Ref<veltramond::docking::XmlAutoHideTabStrip>>, u"ArrayOfAutoHideTabStrip")
VALUE_TYPE(std::vector<veltramond::base::Ref<veltramond::docking::XmlToolWindowContainer>>, u"ArrayOfToolWindowContainer")
VALUE_TYPE(std::vector<veltramond::base::Ref<veltramond::ui::XmlObjectBase>>, u"ArrayOfXmlObjectBase")
