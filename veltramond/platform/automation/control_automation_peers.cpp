/*
 * Answers accessibility clients such as screen readers about the stock controls and turns their
 * requests into changes of those controls. Getters read the owner on each call; the only state
 * copied here is the text that the text box last reported. OnConstructed ties owner properties to
 * automation properties, so a change is announced in the same way whoever made it, and actions
 * such as toggling need not announce it themselves.
 */
#include "veltramond/platform/automation/control_automation_peers.h"

#include "veltramond/platform/automation/automation_properties.h"
#include "veltramond/platform/controls/combo_box.h"
#include "veltramond/platform/controls/menu_flyout_item.h"
#include "veltramond/platform/controls/scroll_bar.h"
#include "veltramond/platform/controls/scroll_viewer.h"
#include "veltramond/platform/controls/text_box.h"
#include "veltramond/platform/controls/text_box_view.h"
#include "veltramond/platform/controls/toggle_button.h"
#include "veltramond/platform/elements/inline_text.h"
#include "veltramond/platform/elements/text_block.h"
#include "veltramond/platform/elements/visual_tree_helper.h"

#include <algorithm>

namespace veltramond::platform {
namespace {

// The cast is unchecked; it holds because each peer's constructor takes the control type asked for
// here or one derived from it. The strong reference from Owner() ends on return, so the result may
// be used only while something else keeps the element alive.
template <class T>
T& OwnerAs(const FrameworkElementAutomationPeer& peer) {
    return static_cast<T&>(*peer.Owner());
}

void RequireEnabled(const AutomationPeer& peer) {
    if (!peer.IsEnabled()) throw base::InvalidOperationException(u"The element is disabled.");
}

/// All text blocks at and below an element, one after the other.
void AddText(const UIElement& element, std::u16string& text) {
    if (element.Visibility() == Visibility::Collapsed) return;
    if (const auto* block = dynamic_cast<const TextBlock*>(&element)) {
        if (!text.empty()) text += u' ';
        text += block->Content().Text();
    }
    for (const auto& child : element.VisualChildren()) AddText(*child, text);
}

std::u16string TextOf(const UIElement& element) {
    std::u16string text;
    AddText(element, text);
    std::erase(text, u'\uFFFC');  // where elements stand among the letters
    return text;
}

ToggleState ToToggleState(std::optional<bool> isChecked) {
    if (!isChecked) return ToggleState::Indeterminate;
    return *isChecked ? ToggleState::On : ToggleState::Off;
}

}  // namespace

// --- What is named by its text

std::u16string LabelAutomationPeer::GetNameCore() const {
    // An explicit name wins, then the text found in the visual tree, then the help text. A button
    // that shows just an icon and has the string "Delete" as its tool tip is thus named "Delete".
    auto name = FrameworkElementAutomationPeer::GetNameCore();
    if (name.empty()) name = TextOf(*Owner());
    return name.empty() ? GetHelpText() : name;
}

/// Nothing but text, however it is put together.
static bool IsPlainText(const Ref<AutomationPeer>& peer) {
    // A text without children passes, as all_of is true for an empty range. A text with, say, a
    // button inside fails and stays in the tree, so the button remains reachable.
    return peer->GetAutomationControlType() == AutomationControlType::Text &&
           std::ranges::all_of(peer->GetChildren(), &IsPlainText);
}

std::vector<Ref<AutomationPeer>> LabelAutomationPeer::GetChildrenCore() const {
    // Its texts are its name already.
    auto children = FrameworkElementAutomationPeer::GetChildrenCore();
    std::erase_if(children, &IsPlainText);
    return children;
}

// --- Buttons

ButtonAutomationPeer::ButtonAutomationPeer(ButtonBase& owner) : LabelAutomationPeer(owner, AutomationControlType::Button) {}

void ButtonAutomationPeer::Invoke() {
    RequireEnabled(*this);
    // Invoking may run handlers that drop the button and this peer, so keep holds the peer until
    // the event is raised. If Invoke throws, no event goes out.
    auto keep = RefTo(this);
    OwnerAs<ButtonBase>(*this).Invoke();
    RaiseAutomationEvent(AutomationEvents::Invoked);
}

ToggleButtonAutomationPeer::ToggleButtonAutomationPeer(ToggleButton& owner, AutomationControlType controlType)
    : LabelAutomationPeer(owner, controlType) {}

void ToggleButtonAutomationPeer::OnConstructed() {
    LabelAutomationPeer::OnConstructed();
    Watch(ToggleButton::IsCheckedProperty(), AutomationProperty::ToggleState);
}

void ToggleButtonAutomationPeer::Toggle() {
    RequireEnabled(*this);
    // Goes through the control's own Invoke instead of setting IsChecked, so the control decides
    // which state comes next. The watch on IsChecked announces it.
    OwnerAs<ToggleButton>(*this).Invoke();
}

ToggleState ToggleButtonAutomationPeer::ToggleState() const {
    return ToToggleState(OwnerAs<ToggleButton>(*this).IsChecked());
}

// --- Menus

MenuFlyoutItemAutomationPeer::MenuFlyoutItemAutomationPeer(MenuFlyoutItem& owner)
    : LabelAutomationPeer(owner, AutomationControlType::MenuItem) {}

void MenuFlyoutItemAutomationPeer::Invoke() {
    RequireEnabled(*this);
    // As with buttons, the action may release this peer, which is still needed for the event.
    auto keep = RefTo(this);
    OwnerAs<MenuFlyoutItem>(*this).Invoke();
    RaiseAutomationEvent(AutomationEvents::Invoked);
}

ToggleMenuFlyoutItemAutomationPeer::ToggleMenuFlyoutItemAutomationPeer(ToggleMenuFlyoutItem& owner)
    : LabelAutomationPeer(owner, AutomationControlType::MenuItem) {}

void ToggleMenuFlyoutItemAutomationPeer::OnConstructed() {
    LabelAutomationPeer::OnConstructed();
    Watch(ToggleMenuFlyoutItem::IsCheckedProperty(), AutomationProperty::ToggleState);
}

void ToggleMenuFlyoutItemAutomationPeer::Toggle() {
    RequireEnabled(*this);
    OwnerAs<ToggleMenuFlyoutItem>(*this).Invoke();
}

ToggleState ToggleMenuFlyoutItemAutomationPeer::ToggleState() const {
    return ToToggleState(OwnerAs<ToggleMenuFlyoutItem>(*this).IsChecked());
}

// --- Text box

TextBoxAutomationPeer::TextBoxAutomationPeer(TextBox& owner)
    : FrameworkElementAutomationPeer(owner, AutomationControlType::Edit) {}

void TextBoxAutomationPeer::OnConstructed() {
    FrameworkElementAutomationPeer::OnConstructed();
    Watch(TextBox::TextProperty(), AutomationProperty::Value);
    Watch(TextBox::IsReadOnlyProperty(), AutomationProperty::ValueIsReadOnly);
    auto& box = OwnerAs<TextBox>(*this);
    // Without this the first change would be compared with an empty text, and all of the text
    // reported as inserted.
    toldText = box.Text();
    // The callbacks capture the bare this, so they rely on events, a member of the peer, to end
    // the subscriptions along with it.
    events.push_back(box.SelectionChanged().Subscribe([this](auto&, auto) { TellOfSelection(); }));
    events.push_back(box.TextChanged().Subscribe([this](auto&, auto) { TellOfText(); }));
}

std::u16string TextBoxAutomationPeer::GetNameCore() const {
    auto name = FrameworkElementAutomationPeer::GetNameCore();
    if (!name.empty()) return name;
    // It may be the part of a control that has the name.
    if (auto* around = VisualTreeHelper::GetAncestor<Control>(*Owner())) {
        auto peer = around->GetOrCreateAutomationPeer();
        // A control whose peer offers a value, as ComboBoxAutomationPeer does, can be asked for
        // its full name. From others only the explicit name is taken: a LabelAutomationPeer would
        // answer with the text shown inside it, which may include what is typed in this very box.
        name = As<IValueProvider>(peer.get()) ? peer->GetName() : AutomationProperties::GetName(*around);
    }
    return name.empty() ? OwnerAs<TextBox>(*this).PlaceholderText() : name;
}

std::u16string TextBoxAutomationPeer::Value() const {
    return OwnerAs<TextBox>(*this).Text();
}

bool TextBoxAutomationPeer::IsReadOnly() const {
    return OwnerAs<TextBox>(*this).IsReadOnly();
}

void TextBoxAutomationPeer::SetValue(std::u16string value) {
    RequireEnabled(*this);
    if (IsReadOnly()) throw base::InvalidOperationException(u"The text can only be read.");
    OwnerAs<TextBox>(*this).ChangeValue(TextBox::TextProperty(), std::move(value));
}

Ref<TextBoxView> TextBoxAutomationPeer::View() const {
    // Null while the box has no such descendant, so callers check for it and fall back to the
    // box's own properties or an empty result.
    return VisualTreeHelper::GetDescendant<TextBoxView>(*Owner());
}

int TextBoxAutomationPeer::TextLength() const {
    return static_cast<int>(Value().size());
}

std::u16string TextBoxAutomationPeer::TextIn(TextSpan span) const {
    // A start beyond the text makes substr throw std::out_of_range, while an end beyond it is cut
    // off. In "hello", {1, 3} gives "el".
    return Value().substr(span.start, span.end - span.start);
}

int TextBoxAutomationPeer::CaretOffset() const {
    const auto& box = OwnerAs<TextBox>(*this);
    auto view = View();
    // The view knows at which end of the selection the caret stands. Without a view the end is
    // assumed: start 3 and length 4 give 7.
    return view ? view->Selection().caret : box.SelectionStart() + box.SelectionLength();
}

std::vector<TextSpan> TextBoxAutomationPeer::SelectedSpans() const {
    const auto& box = OwnerAs<TextBox>(*this);
    if (box.SelectionLength() == 0) return {};
    return {{box.SelectionStart(), box.SelectionStart() + box.SelectionLength()}};
}

void TextBoxAutomationPeer::SelectSpan(TextSpan span) {
    // Accepts spans given backwards: {7, 3} becomes Select(3, 4). The braces matter, as this form
    // of std::minmax returns copies and the one with two arguments returns references.
    auto [start, end] = std::minmax({span.start, span.end});
    OwnerAs<TextBox>(*this).Select(start, end - start);
}

Rect TextBoxAutomationPeer::CharacterArea(int offset) const {
    auto view = View();
    if (!view || !view->UIElement::View()) return Rect::Empty;
    Rect area = view->CharacterArea(offset);
    return area.IsEmpty() ? area : view->TransformToVisual(nullptr).TransformBounds(area);
}

int TextBoxAutomationPeer::OffsetAt(Point windowPosition) const {
    auto view = View();
    // The rectangle is that of the whole box, so a point beside the text but within the box is
    // still passed on to the view. Outside it, or without a view, the answer is -1.
    if (!view || !GetBoundingRectangle().Contains(windowPosition)) return -1;
    Point origin = view->TransformToVisual(nullptr).Transform({});
    return view->CharacterAt({windowPosition.x - origin.x, windowPosition.y - origin.y});
}

void TextBoxAutomationPeer::ReplaceSpan(TextSpan span, const std::u16string& replacement) {
    if (IsReadOnly() || !IsEnabled()) return;
    auto keep = RefTo(this);
    // SetSelectedText works on the selection, so the span has to be selected first. Handlers run
    // by that may release the peer, hence keep.
    SelectSpan(span);
    OwnerAs<TextBox>(*this).SetSelectedText(replacement);
}

void TextBoxAutomationPeer::TellOfSelection() {
    // A caret that has moved with the text is told of after that.
    if (ContentChanged().HasHandlers() && Value() == toldText) ContentChanged().Raise(*this, nullptr);
}

void TextBoxAutomationPeer::TellOfText() {
    if (!ContentChanged().HasHandlers()) return;
    auto text = Value();
    // toldText takes the new text before any handler runs, so a selection change made by a handler
    // passes the test in TellOfSelection.
    auto former = std::exchange(toldText, text);
    // Skips the common beginning; the loop below then takes off the common end, which leaves one
    // replaced stretch. From "abcd" to "abXd", start is 2 and the rests "cd" and "Xd" shrink to
    // "c" and "X".
    auto start = std::ranges::mismatch(former, text).in1 - former.begin();
    auto rest = [start](const std::u16string& whole) { return std::u16string_view(whole).substr(start); };
    std::u16string_view removed = rest(former), inserted = rest(text);
    // Both rests begin at start, so the common end cannot overlap the common beginning: "aa" to
    // "aaa" has start 2 and comes out as one inserted "a" with nothing removed.
    while (!removed.empty() && !inserted.empty() && removed.back() == inserted.back()) {
        removed.remove_suffix(1);
        inserted.remove_suffix(1);
    }
    constexpr auto Limit = TextReplacement::MaximumLength;
    TextReplacement change{static_cast<int>(start), std::u16string(removed.substr(0, Limit)),
                           std::u16string(inserted.substr(0, Limit))};
    if (change.IsEmpty()) return;
    ContentChanged().Raise(*this, &change);
    // This second call, without a change, makes up for the caret move that TellOfSelection held
    // back while the text differed from toldText.
    ContentChanged().Raise(*this, nullptr);
}

// --- Scrolling

ScrollBarAutomationPeer::ScrollBarAutomationPeer(ScrollBar& owner)
    : FrameworkElementAutomationPeer(owner, AutomationControlType::ScrollBar) {}

AutomationOrientation ScrollBarAutomationPeer::GetOrientationCore() const {
    bool isVertical = OwnerAs<ScrollBar>(*this).Orientation() == Orientation::Vertical;
    return isVertical ? AutomationOrientation::Vertical : AutomationOrientation::Horizontal;
}

ScrollViewerAutomationPeer::ScrollViewerAutomationPeer(ScrollViewer& owner)
    : FrameworkElementAutomationPeer(owner, AutomationControlType::Pane) {}

bool ScrollViewerAutomationPeer::HorizontallyScrollable() const {
    return OwnerAs<ScrollViewer>(*this).ScrollableWidth() > 0;
}

bool ScrollViewerAutomationPeer::VerticallyScrollable() const {
    return OwnerAs<ScrollViewer>(*this).ScrollableHeight() > 0;
}

static double PercentOf(double part, double whole) {
    return 100 * part / whole;
}

double ScrollViewerAutomationPeer::HorizontalScrollPercent() const {
    const auto& viewer = OwnerAs<ScrollViewer>(*this);
    // Measured against the scrollable width, not the extent: offset 50 of 200 gives 25. Answering
    // NoScroll first also keeps a zero width out of the division.
    return HorizontallyScrollable() ? PercentOf(viewer.HorizontalOffset(), viewer.ScrollableWidth()) : NoScroll;
}

double ScrollViewerAutomationPeer::VerticalScrollPercent() const {
    const auto& viewer = OwnerAs<ScrollViewer>(*this);
    return VerticallyScrollable() ? PercentOf(viewer.VerticalOffset(), viewer.ScrollableHeight()) : NoScroll;
}

double ScrollViewerAutomationPeer::HorizontalViewSize() const {
    const auto& viewer = OwnerAs<ScrollViewer>(*this);
    // Here the extent is the whole: a viewport of 300 in an extent of 1200 gives 25. What cannot
    // be scrolled counts as fully in view.
    return HorizontallyScrollable() ? PercentOf(viewer.ViewportWidth(), viewer.ExtentWidth()) : 100;
}

double ScrollViewerAutomationPeer::VerticalViewSize() const {
    const auto& viewer = OwnerAs<ScrollViewer>(*this);
    return VerticallyScrollable() ? PercentOf(viewer.ViewportHeight(), viewer.ExtentHeight()) : 100;
}

void ScrollViewerAutomationPeer::Scroll(ScrollAmount horizontal, ScrollAmount vertical) {
    auto& viewer = OwnerAs<ScrollViewer>(*this);
    auto distance = [](ScrollAmount amount, double line, double page) {
        switch (amount) {
            case ScrollAmount::LargeDecrement:
                return -page;
            case ScrollAmount::SmallDecrement:
                return -line;
            case ScrollAmount::SmallIncrement:
                return line;
            case ScrollAmount::LargeIncrement:
                return page;
            case ScrollAmount::NoAmount:
                break;
        }
        // An axis with NoAmount is asked to stay at its current offset. It has to be 0.0, since
        // all returns of the lambda must deduce double.
        return 0.0;
    };
    Size line = viewer.LineSize();
    viewer.ChangeView(viewer.HorizontalOffset() + distance(horizontal, line.width, viewer.ViewportWidth()),
                      viewer.VerticalOffset() + distance(vertical, line.height, viewer.ViewportHeight()));
}

void ScrollViewerAutomationPeer::SetScrollPercent(double horizontal, double vertical) {
    auto& viewer = OwnerAs<ScrollViewer>(*this);
    auto place = [](double percent, double length) {
        // NoScroll is sorted out before the clamp, which could otherwise make an offset of it. On
        // a length of 200, 25 percent gives 50, and 150 percent is taken as 100 and gives 200.
        return percent == NoScroll ? std::nullopt : std::optional(length * std::clamp(percent, 0.0, 100.0) / 100);
    };
    viewer.ChangeView(place(horizontal, viewer.ScrollableWidth()), place(vertical, viewer.ScrollableHeight()));
}

// --- Lists

ItemsControlAutomationPeer::ItemsControlAutomationPeer(ItemsControl& owner, AutomationControlType controlType)
    : FrameworkElementAutomationPeer(owner, controlType) {}

std::vector<Ref<AutomationPeer>> ItemsControlAutomationPeer::GetChildrenCore() const {
    const auto& panel = OwnerAs<ItemsControl>(*this).ItemsPanelRoot();
    return panel ? PeersOf(panel->VisualChildren()) : std::vector<Ref<AutomationPeer>>();
}

SelectorAutomationPeer::SelectorAutomationPeer(Selector& owner, AutomationControlType controlType)
    : ItemsControlAutomationPeer(owner, controlType) {}

bool SelectorAutomationPeer::CanSelectMultiple() const {
    return !OwnerAs<Selector>(*this).IsSingleSelection();
}

std::vector<Ref<AutomationPeer>> SelectorAutomationPeer::GetSelection() const {
    const auto& owner = OwnerAs<Selector>(*this);
    std::vector<Ref<UIElement>> containers;
    // Should an index have no container, PeersOf passes over the null, as it does over collapsed
    // elements, so the result can be shorter than the list of indexes.
    for (int index : owner.SelectedIndexes()) containers.push_back(owner.ContainerFromIndex(index));
    return PeersOf(containers);
}

SelectorItemAutomationPeer::SelectorItemAutomationPeer(SelectorItem& owner)
    : LabelAutomationPeer(owner, AutomationControlType::ListItem) {}

void SelectorItemAutomationPeer::OnConstructed() {
    LabelAutomationPeer::OnConstructed();
    Watch(SelectorItem::IsSelectedProperty(), AutomationProperty::IsSelected);
}

bool SelectorItemAutomationPeer::IsSelected() const {
    return OwnerAs<SelectorItem>(*this).IsSelected();
}

void SelectorItemAutomationPeer::Select() {
    RequireEnabled(*this);
    auto* list = ItemsControl::ItemsControlFromItemContainer(*Owner());
    if (auto* owner = As<Selector>(list)) {
        // Sets the list's one SelectedIndex, while the two methods below set just this item's own
        // flag. In an items control that is no Selector nothing happens.
        owner->ChangeValue(Selector::SelectedIndexProperty(), owner->IndexFromContainer(*Owner()));
    }
}

void SelectorItemAutomationPeer::AddToSelection() {
    RequireEnabled(*this);
    OwnerAs<SelectorItem>(*this).ChangeValue(SelectorItem::IsSelectedProperty(), true);
}

void SelectorItemAutomationPeer::RemoveFromSelection() {
    RequireEnabled(*this);
    OwnerAs<SelectorItem>(*this).ChangeValue(SelectorItem::IsSelectedProperty(), false);
}

Ref<AutomationPeer> SelectorItemAutomationPeer::SelectionContainer() const {
    auto* list = ItemsControl::ItemsControlFromItemContainer(*Owner());
    return list ? list->GetOrCreateAutomationPeer() : nullptr;
}

// --- Combo box

ComboBoxAutomationPeer::ComboBoxAutomationPeer(ComboBox& owner)
    : SelectorAutomationPeer(owner, AutomationControlType::ComboBox) {}

void ComboBoxAutomationPeer::OnConstructed() {
    SelectorAutomationPeer::OnConstructed();
    Watch(ComboBox::IsDropDownOpenProperty(), AutomationProperty::ExpandCollapseState);
    // Value() is gathered from the shown text and has no property of its own, so a change of the
    // selected item is what announces it.
    Watch(ComboBox::SelectedItemProperty(), AutomationProperty::Value);
}

void ComboBoxAutomationPeer::Expand() {
    RequireEnabled(*this);
    OwnerAs<ComboBox>(*this).ChangeValue(ComboBox::IsDropDownOpenProperty(), true);
}

void ComboBoxAutomationPeer::Collapse() {
    // Unlike Expand, this does not ask for an enabled box, so a list that is open when the box is
    // disabled can still be closed.
    OwnerAs<ComboBox>(*this).ChangeValue(ComboBox::IsDropDownOpenProperty(), false);
}

ExpandCollapseState ComboBoxAutomationPeer::ExpandCollapseState() const {
    bool isOpen = OwnerAs<ComboBox>(*this).IsDropDownOpen();
    return isOpen ? ExpandCollapseState::Expanded : ExpandCollapseState::Collapsed;
}

std::u16string ComboBoxAutomationPeer::Value() const {
    // The open list is no part of the box.
    return TextOf(*Owner());
}

void ComboBoxAutomationPeer::SetValue(std::u16string) {
    throw base::InvalidOperationException(u"One of the items has to be selected.");
}

}  // namespace veltramond::platform
