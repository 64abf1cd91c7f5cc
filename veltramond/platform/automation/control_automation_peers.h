/*
 * Declares the automation peers of the stock controls, each pairing a base peer with the provider
 * interfaces that tell clients what the control can do. LabelAutomationPeer serves controls named
 * by their content, and ItemsControlAutomationPeer those that list items; the text box and the
 * scrolling peers build on FrameworkElementAutomationPeer directly. Constructors take the concrete
 * control, which the implementation relies on when it casts the owner back. Peers that watch
 * further properties override OnConstructed and call the base version first.
 */
#pragma once

#include "veltramond/platform/automation/automation_providers.h"
#include "veltramond/platform/automation/framework_element_automation_peer.h"
#include "veltramond/platform/automation/text_content_provider.h"

namespace veltramond::platform {

// Forward declarations are enough, since the controls appear here only as references or inside
// Ref; the source file includes their full headers.
class ButtonBase;
class ComboBox;
class ItemsControl;
class MenuFlyoutItem;
class ScrollBar;
class ScrollViewer;
class Selector;
class SelectorItem;
class TextBox;
class TextBoxView;
class ToggleButton;
class ToggleMenuFlyoutItem;

// How the stock controls present themselves.

/// Something that says what it is by the text that it shows. Without any, a tool tip may name it.
class LabelAutomationPeer : public FrameworkElementAutomationPeer {
    CLASS(LabelAutomationPeer, FrameworkElementAutomationPeer)
public:
    using FrameworkElementAutomationPeer::FrameworkElementAutomationPeer;

protected:
    std::u16string GetNameCore() const override;
    std::vector<Ref<AutomationPeer>> GetChildrenCore() const override;
};

class ButtonAutomationPeer : public LabelAutomationPeer, public IInvokeProvider {
    CLASS(ButtonAutomationPeer, LabelAutomationPeer)
public:
    explicit ButtonAutomationPeer(ButtonBase& owner);
    void Invoke() override;
};

class ToggleButtonAutomationPeer : public LabelAutomationPeer, public IToggleProvider {
    CLASS(ToggleButtonAutomationPeer, LabelAutomationPeer)
public:
    // The control type is left to the caller, so that one peer class can present different kinds
    // of toggles.
    ToggleButtonAutomationPeer(ToggleButton& owner, AutomationControlType controlType);
    void Toggle() override;
    // The namespace is needed because the method has the same name as the enumeration and hides it
    // within the class.
    platform::ToggleState ToggleState() const override;

protected:
    void OnConstructed() override;
};

class MenuFlyoutItemAutomationPeer : public LabelAutomationPeer, public IInvokeProvider {
    CLASS(MenuFlyoutItemAutomationPeer, LabelAutomationPeer)
public:
    explicit MenuFlyoutItemAutomationPeer(MenuFlyoutItem& owner);
    void Invoke() override;
};

class ToggleMenuFlyoutItemAutomationPeer : public LabelAutomationPeer, public IToggleProvider {
    CLASS(ToggleMenuFlyoutItemAutomationPeer, LabelAutomationPeer)
public:
    explicit ToggleMenuFlyoutItemAutomationPeer(ToggleMenuFlyoutItem& owner);
    void Toggle() override;
    platform::ToggleState ToggleState() const override;

protected:
    void OnConstructed() override;
};

// Offers the text in two ways: whole, through IValueProvider, and by offsets, through
// ITextContentProvider. Offsets count UTF-16 code units, as they index the std::u16string from
// Value(), and the end of a span is exclusive.
class TextBoxAutomationPeer : public FrameworkElementAutomationPeer, public IValueProvider, public ITextContentProvider {
    CLASS(TextBoxAutomationPeer, FrameworkElementAutomationPeer)
public:
    explicit TextBoxAutomationPeer(TextBox& owner);
    std::u16string Value() const override;
    bool IsReadOnly() const override;
    void SetValue(std::u16string value) override;

    int TextLength() const override;
    std::u16string TextIn(TextSpan span) const override;
    bool IsMultiLine() const override { return false; }
    TextSpan LineAt(int offset) const override { return ParagraphAt(offset); }
    // The whole text is one paragraph and, through LineAt, one line, whatever the offset: "hello"
    // gives {0, 5} for each. This has to agree with IsMultiLine.
    TextSpan ParagraphAt(int) const override { return {0, TextLength()}; }
    int CaretOffset() const override;
    std::vector<TextSpan> SelectedSpans() const override;
    void SelectSpan(TextSpan span) override;
    Rect CharacterArea(int offset) const override;
    int OffsetAt(Point windowPosition) const override;
    // Puts the caret at the start of the span, which also replaces the present selection: {5, 9}
    // ends as Select(5, 0).
    void ShowSpan(TextSpan span) override { SelectSpan({span.start, span.start}); }
    void ReplaceSpan(TextSpan span, const std::u16string& replacement) override;

protected:
    void OnConstructed() override;
    std::u16string GetNameCore() const override;

private:
    Ref<TextBoxView> View() const;
    void TellOfSelection();
    void TellOfText();

    // The text as last reported to the handlers of ContentChanged. TellOfText finds the changed
    // stretch by comparing with it, and TellOfSelection uses it to notice a text change that has
    // not been told yet.
    std::u16string toldText;
    // Holds the subscriptions to the box's events, whose callbacks point back to this peer.
    std::vector<Subscription> events;
};

class ScrollBarAutomationPeer : public FrameworkElementAutomationPeer {
    CLASS(ScrollBarAutomationPeer, FrameworkElementAutomationPeer)
public:
    explicit ScrollBarAutomationPeer(ScrollBar& owner);

protected:
    AutomationOrientation GetOrientationCore() const override;
};

class ScrollViewerAutomationPeer : public FrameworkElementAutomationPeer, public IScrollProvider {
    CLASS(ScrollViewerAutomationPeer, FrameworkElementAutomationPeer)
public:
    explicit ScrollViewerAutomationPeer(ScrollViewer& owner);
    bool HorizontallyScrollable() const override;
    bool VerticallyScrollable() const override;
    double HorizontalScrollPercent() const override;
    double VerticalScrollPercent() const override;
    // Percent of the content that is in view, 100 if the axis cannot be scrolled; the scroll
    // percents above answer NoScroll in that case.
    double HorizontalViewSize() const override;
    double VerticalViewSize() const override;
    void Scroll(ScrollAmount horizontal, ScrollAmount vertical) override;
    void SetScrollPercent(double horizontal, double vertical) override;
};

/// Lists the containers of the items, whatever the template puts around them.
class ItemsControlAutomationPeer : public FrameworkElementAutomationPeer {
    CLASS(ItemsControlAutomationPeer, FrameworkElementAutomationPeer)
public:
    // Derived peers pass their own type, as ComboBoxAutomationPeer does; List is just the default.
    explicit ItemsControlAutomationPeer(ItemsControl& owner,
                                        AutomationControlType controlType = AutomationControlType::List);

protected:
    std::vector<Ref<AutomationPeer>> GetChildrenCore() const override;
};

class SelectorAutomationPeer : public ItemsControlAutomationPeer, public ISelectionProvider {
    CLASS(SelectorAutomationPeer, ItemsControlAutomationPeer)
public:
    explicit SelectorAutomationPeer(Selector& owner, AutomationControlType controlType = AutomationControlType::List);
    bool CanSelectMultiple() const override;
    bool IsSelectionRequired() const override { return false; }
    std::vector<Ref<AutomationPeer>> GetSelection() const override;
};

class SelectorItemAutomationPeer : public LabelAutomationPeer, public ISelectionItemProvider {
    CLASS(SelectorItemAutomationPeer, LabelAutomationPeer)
public:
    explicit SelectorItemAutomationPeer(SelectorItem& owner);
    bool IsSelected() const override;
    void Select() override;
    void AddToSelection() override;
    void RemoveFromSelection() override;
    // Null if the item stands in no items control.
    Ref<AutomationPeer> SelectionContainer() const override;

protected:
    void OnConstructed() override;
};

/// The value is the text of what is selected.
class ComboBoxAutomationPeer : public SelectorAutomationPeer, public IExpandCollapseProvider, public IValueProvider {
    CLASS(ComboBoxAutomationPeer, SelectorAutomationPeer)
public:
    explicit ComboBoxAutomationPeer(ComboBox& owner);
    void Expand() override;
    void Collapse() override;
    platform::ExpandCollapseState ExpandCollapseState() const override;
    std::u16string Value() const override;
    // Goes together with SetValue, which throws on each call: the value changes only by selecting
    // an item.
    bool IsReadOnly() const override { return true; }
    void SetValue(std::u16string value) override;

protected:
    void OnConstructed() override;
};

}  // namespace veltramond::platform
