#pragma once

#include "veltramond/platform/drawing/rect.h"
#include "veltramond/platform/properties/property_metadata.h"

#include <string>
#include <vector>

namespace veltramond::platform {

/// What kind of thing something is to its user, whatever class it has.
enum class AutomationControlType {
    Button,
    CheckBox,
    ComboBox,
    Edit = 4,
    Group,
    List,
    ListItem,
    Menu,
    MenuItem,
    ScrollBar,
    Slider,
    Spinner = 16,
    Tab,
    TabItem,
    Text,
    Thumb,
    ToolTip,
    Tree,
    TreeItem,
    Custom = 25,
    Window,
    Pane = 33,
    RadioButton,
};

enum class PatternInterface;

enum class AutomationOrientation { None, Horizontal, Vertical };

enum class AutomationEvents {
    Invoked,
    SelectionInvalidated,
    ElementSelected,
    FocusChanged,
    StructureChanged,
    PropertyChanged,
};

/// What can change without the element becoming another one.
enum class AutomationProperty {
    All,
    Name,
    IsEnabled,
    Value,
    ValueIsReadOnly,
    ToggleState,
    ExpandCollapseState,
    IsSelected,
    CurrentView,
    SupportedViews,
    CanMaximize,
    CanMinimize,
    IsTopmost,
    WindowVisualState,
};

enum class AutomationStructureChangeType { ChildAdded = 0, ChildRemoved = 1, ChildrenInvalidated = 2 };

struct AutomationEventArgs {
    AutomationEvents kind;
    // Of PropertyChanged
    AutomationProperty property = AutomationProperty::All;
    Value oldValue;
    Value newValue;
    // Of StructureChanged
    AutomationStructureChangeType structureChange = AutomationStructureChangeType::ChildrenInvalidated;
};

/// How an element presents itself to assistive programs: screen readers, test tools, voice control. UIElement makes the
/// first peer when somebody asks for one, and keeps it.
///
/// A class of its own answers in the operations that end in Core; everybody else calls those without.
class AutomationPeer : public Object {
    CLASS(AutomationPeer, Object)
public:
    /// What the user would call it.
    std::u16string GetName() const { return GetNameCore(); }
    std::u16string GetClassName() const { return GetClassNameCore(); }
    AutomationControlType GetAutomationControlType() const { return GetAutomationControlTypeCore(); }
    /// The same in words. Some classes know better words than those of their type.
    std::u16string GetLocalizedControlType() const { return GetLocalizedControlTypeCore(); }
    static std::u16string WordsFor(AutomationControlType type);
    /// Names it to programs, in every language and session.
    std::u16string GetAutomationId() const { return GetAutomationIdCore(); }
    std::u16string GetHelpText() const { return GetHelpTextCore(); }
    std::u16string GetItemStatus() const { return GetItemStatusCore(); }
    std::u16string GetItemType() const { return GetItemTypeCore(); }
    AutomationOrientation GetOrientation() const { return GetOrientationCore(); }

    std::vector<Ref<AutomationPeer>> GetChildren() const;
    /// Null for one that stands directly in its window.
    Ref<AutomationPeer> GetParent() const { return GetParentCore(); }

    /// In the window's coordinates; empty when nothing of it is there.
    Rect GetBoundingRectangle() const { return GetBoundingRectangleCore(); }
    /// In the window's coordinates; NaN when a click there means nothing.
    Point GetClickablePoint() const { return GetClickablePointCore(); }

    bool IsEnabled() const { return IsEnabledCore(); }
    bool IsOffscreen() const { return IsOffscreenCore(); }
    bool IsKeyboardFocusable() const { return IsKeyboardFocusableCore(); }
    bool HasKeyboardFocus() const { return HasKeyboardFocusCore(); }
    void SetFocus() { SetFocusCore(); }

    /// The object that has the pattern's interface, usually the peer itself; null when it cannot do that.
    Ref<Object> GetPattern(PatternInterface pattern) const { return GetPatternCore(pattern); }
    template <class Provider>
    Ref<Provider> GetPattern() const {
        return std::dynamic_pointer_cast<Provider>(GetPattern(Provider::Pattern));
    }

    // What happens, for those who listen to the whole program.
    static Event<AutomationPeer&, const AutomationEventArgs&>& EventRaised();
    /// Whether it is worth while to raise anything.
    static bool ListenerExists() { return EventRaised().HasHandlers(); }
    void RaiseAutomationEvent(AutomationEvents kind) { Raise({kind}); }
    /// Does nothing when the two are equal.
    void RaisePropertyChangedEvent(AutomationProperty property, const Value& oldValue, const Value& newValue);
    void RaiseStructureChangedEvent(AutomationStructureChangeType change);
    /// All answers may be different now.
    void InvalidatePeer() { Raise({AutomationEvents::PropertyChanged}); }

    /// Belongs to whoever shows the peer to other programs, and ends with it.
    std::shared_ptr<void>& Presentation() { return presentation; }

protected:
    // As they stand, these describe something that can be seen and nothing else.
    virtual std::u16string GetNameCore() const { return {}; }
    virtual std::u16string GetClassNameCore() const { return {}; }
    virtual AutomationControlType GetAutomationControlTypeCore() const { return AutomationControlType::Custom; }
    virtual std::u16string GetLocalizedControlTypeCore() const;
    virtual std::u16string GetAutomationIdCore() const { return {}; }
    virtual std::u16string GetHelpTextCore() const { return {}; }
    virtual std::u16string GetItemStatusCore() const { return {}; }
    virtual std::u16string GetItemTypeCore() const { return {}; }
    virtual AutomationOrientation GetOrientationCore() const { return AutomationOrientation::None; }
    virtual std::vector<Ref<AutomationPeer>> GetChildrenCore() const { return {}; }
    /// The one that has listed it among its children.
    virtual Ref<AutomationPeer> GetParentCore() const { return parent.lock(); }
    virtual Rect GetBoundingRectangleCore() const { return Rect::Empty; }
    virtual Point GetClickablePointCore() const { return GetBoundingRectangle().Center(); }
    virtual bool IsEnabledCore() const { return true; }
    virtual bool IsOffscreenCore() const { return false; }
    virtual bool IsKeyboardFocusableCore() const { return false; }
    virtual bool HasKeyboardFocusCore() const { return false; }
    virtual void SetFocusCore() {}
    /// The peer itself for each interface that its class has.
    virtual Ref<Object> GetPatternCore(PatternInterface pattern) const;

private:
    void Raise(const AutomationEventArgs& arguments);

    WeakRef<AutomationPeer> parent;
    std::shared_ptr<void> presentation;
};

}  // namespace veltramond::platform

ENUMERATION(veltramond::platform::AutomationControlType, u"AutomationControlType", {u"Button", 0}, {u"CheckBox", 1},
            {u"ComboBox", 2}, {u"Edit", 4}, {u"Group", 5}, {u"List", 6}, {u"ListItem", 7}, {u"Menu", 8}, {u"MenuItem", 9},
            {u"ScrollBar", 10}, {u"Slider", 11}, {u"Spinner", 16}, {u"Tab", 17}, {u"TabItem", 18}, {u"Text", 19},
            {u"Thumb", 20}, {u"ToolTip", 21}, {u"Tree", 22}, {u"TreeItem", 23}, {u"Custom", 25}, {u"Window", 26},
            {u"Pane", 33}, {u"RadioButton", 34})
