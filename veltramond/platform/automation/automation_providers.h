#pragma once

#include "veltramond/platform/drawing/rect.h"
#include "veltramond/platform/properties/property_metadata.h"

#include <string>
#include <vector>

namespace veltramond::platform {

class AutomationPeer;

enum class PatternInterface {
    ExpandCollapse,
    Invoke,
    Scroll,
    Selection,
    SelectionItem,
    Text,
    Text2,
    Toggle,
    Value,
    MultipleView = 9,
    Transform,
    Window,
};

// What an element can do for an assistive program beyond being there. A peer derives from the interfaces that fit, and is
// found through AutomationPeer::GetPattern.

/// Does its one thing: a button, an item of a menu.
class IInvokeProvider {
public:
    static constexpr auto Pattern = PatternInterface::Invoke;
    virtual ~IInvokeProvider() = default;
    virtual void Invoke() = 0;
};

enum class ToggleState { Off, On, Indeterminate };

class IToggleProvider {
public:
    static constexpr auto Pattern = PatternInterface::Toggle;
    virtual ~IToggleProvider() = default;
    virtual void Toggle() = 0;
    virtual platform::ToggleState ToggleState() const = 0;
};

/// Has a text that stands for it.
class IValueProvider {
public:
    static constexpr auto Pattern = PatternInterface::Value;
    virtual ~IValueProvider() = default;
    virtual std::u16string Value() const = 0;
    virtual bool IsReadOnly() const = 0;
    virtual void SetValue(std::u16string value) = 0;
};

enum class ExpandCollapseState { Collapsed, Expanded, PartiallyExpanded, LeafNode };

class IExpandCollapseProvider {
public:
    static constexpr auto Pattern = PatternInterface::ExpandCollapse;
    virtual ~IExpandCollapseProvider() = default;
    virtual void Expand() = 0;
    virtual void Collapse() = 0;
    virtual platform::ExpandCollapseState ExpandCollapseState() const = 0;
};

class ISelectionProvider {
public:
    static constexpr auto Pattern = PatternInterface::Selection;
    virtual ~ISelectionProvider() = default;
    virtual bool CanSelectMultiple() const = 0;
    virtual bool IsSelectionRequired() const = 0;
    virtual std::vector<Ref<AutomationPeer>> GetSelection() const = 0;
};

class ISelectionItemProvider {
public:
    static constexpr auto Pattern = PatternInterface::SelectionItem;
    virtual ~ISelectionItemProvider() = default;
    virtual bool IsSelected() const = 0;
    /// Ends the selection of all others.
    virtual void Select() = 0;
    virtual void AddToSelection() = 0;
    virtual void RemoveFromSelection() = 0;
    virtual Ref<AutomationPeer> SelectionContainer() const = 0;
};

enum class ScrollAmount { LargeDecrement, SmallDecrement, NoAmount, LargeIncrement, SmallIncrement };

/// All numbers are percents of the whole content.
class IScrollProvider {
public:
    static constexpr auto Pattern = PatternInterface::Scroll;
    /// Given or answered for a direction that does not scroll.
    static constexpr double NoScroll = -1;

    virtual ~IScrollProvider() = default;
    virtual bool HorizontallyScrollable() const = 0;
    virtual bool VerticallyScrollable() const = 0;
    virtual double HorizontalScrollPercent() const = 0;
    virtual double VerticalScrollPercent() const = 0;
    virtual double HorizontalViewSize() const = 0;
    virtual double VerticalViewSize() const = 0;
    virtual void Scroll(ScrollAmount horizontal, ScrollAmount vertical) = 0;
    virtual void SetScrollPercent(double horizontal, double vertical) = 0;
};

/// Shows the same thing in one of several ways, which have numbers.
class IMultipleViewProvider {
public:
    static constexpr auto Pattern = PatternInterface::MultipleView;
    virtual ~IMultipleViewProvider() = default;
    virtual int CurrentView() const = 0;
    virtual std::vector<int> GetSupportedViews() const = 0;
    virtual std::u16string GetViewName(int viewId) const = 0;
    virtual void SetCurrentView(int viewId) = 0;
};

/// Can be moved and resized where it stands.
class ITransformProvider {
public:
    static constexpr auto Pattern = PatternInterface::Transform;
    virtual ~ITransformProvider() = default;
    virtual bool CanMove() const = 0;
    virtual bool CanResize() const = 0;
    virtual bool CanRotate() const = 0;
    virtual void Move(double x, double y) = 0;
    virtual void Resize(double width, double height) = 0;
    /// In degrees. An InvalidOperationException where that cannot be.
    virtual void Rotate(double degrees) = 0;
};

enum class WindowVisualState { Normal, Maximized, Minimized };
enum class WindowInteractionState { Running, Closing, ReadyForUserInteraction, BlockedByModalWindow, NotResponding };

/// A window, also one inside the program's own.
class IWindowProvider {
public:
    static constexpr auto Pattern = PatternInterface::Window;
    virtual ~IWindowProvider() = default;
    virtual void Close() = 0;
    virtual WindowInteractionState InteractionState() const = 0;
    virtual bool IsModal() const = 0;
    virtual bool IsTopmost() const = 0;
    virtual bool Maximizable() const = 0;
    virtual bool Minimizable() const = 0;
    virtual WindowVisualState VisualState() const = 0;
    virtual void SetVisualState(WindowVisualState state) = 0;
    /// Answers whether it is ready.
    virtual bool WaitForInputIdle(int milliseconds) = 0;
};

// --- Text

enum class SupportedTextSelection { None, Single, Multiple };
enum class TextPatternRangeEndpoint { Start, End };
enum class TextUnit { Character, Format, Word, Line, Paragraph, Page, Document };

/// A part of an element's text. It follows the text's changes.
class ITextRangeProvider {
public:
    virtual ~ITextRangeProvider() = default;
    virtual Ref<ITextRangeProvider> Clone() const = 0;
    virtual bool Compare(const Ref<ITextRangeProvider>& range) const = 0;
    /// Negative, zero or positive, as this end lies before, at or behind the other's.
    virtual int CompareEndpoints(TextPatternRangeEndpoint endpoint, const Ref<ITextRangeProvider>& targetRange,
                                 TextPatternRangeEndpoint targetEndpoint) const = 0;

    /// At most that many characters; -1 for all.
    virtual std::u16string GetText(int maxLength) const = 0;
    /// One for each line, in the coordinates of the element.
    virtual std::vector<Rect> GetBoundingRectangles() const = 0;
    virtual std::vector<Ref<AutomationPeer>> GetChildren() const = 0;
    virtual Ref<AutomationPeer> GetEnclosingElement() const = 0;
    virtual Value GetAttributeValue(int attributeId) const = 0;
    virtual Ref<ITextRangeProvider> FindText(std::u16string_view text, bool isBackward, bool ignoreCase) const = 0;
    virtual Ref<ITextRangeProvider> FindAttribute(int attributeId, const Value& value, bool isBackward) const = 0;

    virtual void ExpandToEnclosingUnit(TextUnit unit) = 0;
    /// Answers how many units it has moved.
    virtual int Move(TextUnit unit, int count) = 0;
    virtual int MoveEndpointByUnit(TextPatternRangeEndpoint endpoint, TextUnit unit, int count) = 0;
    virtual void MoveEndpointByRange(TextPatternRangeEndpoint endpoint, const Ref<ITextRangeProvider>& targetRange,
                                     TextPatternRangeEndpoint targetEndpoint) = 0;
    virtual void Select() = 0;
    virtual void AddToSelection() = 0;
    virtual void RemoveFromSelection() = 0;
    virtual void ScrollIntoView(bool alignToTop) = 0;
};

/// Shows text in which somebody moves and selects. Null stands for a range that there is not.
class ITextProvider {
public:
    static constexpr auto Pattern = PatternInterface::Text;
    virtual ~ITextProvider() = default;
    virtual Ref<ITextRangeProvider> DocumentRange() const = 0;
    virtual platform::SupportedTextSelection SupportedTextSelection() const = 0;
    virtual std::vector<Ref<ITextRangeProvider>> GetSelection() const = 0;
    virtual std::vector<Ref<ITextRangeProvider>> GetVisibleRanges() const = 0;
    virtual Ref<ITextRangeProvider> RangeFromChild(const Ref<AutomationPeer>& child) const = 0;
    virtual Ref<ITextRangeProvider> RangeFromPoint(Point windowPosition) const = 0;
};

class ITextProvider2 : public ITextProvider {
public:
    struct Caret {
        Ref<ITextRangeProvider> range;
        /// Whether what is typed goes there.
        bool isActive = false;
    };
    virtual Caret GetCaretRange() const = 0;
    virtual Ref<ITextRangeProvider> RangeFromAnnotation(const Ref<AutomationPeer>& annotation) const = 0;
};

}  // namespace veltramond::platform

ENUMERATION(veltramond::platform::WindowVisualState, u"WindowVisualState", {u"Normal", 0}, {u"Maximized", 1},
            {u"Minimized", 2})
