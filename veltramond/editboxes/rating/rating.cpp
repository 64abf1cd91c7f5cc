/*
 * Shows a rating as a row or column of items and lets pointer and keyboard change it. Rating owns
 * the items and puts them into the template's panel; ItemCount and the list follow each other,
 * with isUpdatingItems stopping the echo. Changes of value, average, orientation or hovered item
 * meet in UpdateItems, which gives each item its state and fraction. The item turns these into a
 * visual state, a glyph and a clip. Before the template supplies a panel, there is nothing to
 * update.
 */
#include "veltramond/editboxes/rating/rating.h"

#include "veltramond/base/temporarily.h"
#include "veltramond/editboxes/boxes/edit_box_automation_peers.h"
#include "veltramond/platform/drawing/geometry.h"
#include "veltramond/platform/elements/content_presenter.h"
#include "veltramond/platform/markup/data_template.h"
#include "veltramond/ui/input/delegate_command.h"

#include <algorithm>

namespace veltramond::editboxes {

using platform::Affects;

// --- One star

DEFINE_READ_ONLY_PROPERTY(RatingItem, State, RatingItemState::Normal)
DEFINE_READ_ONLY_PROPERTY(RatingItem, Fraction, 1.0)
DEFINE_PROPERTY(RatingItem, NormalGlyphTemplate, nullptr)
DEFINE_PROPERTY(RatingItem, ActiveGlyphTemplate, nullptr, Affects::Nothing, &RatingItem::UpdateGlyph)
DEFINE_PROPERTY(RatingItem, AverageGlyphTemplate, nullptr, Affects::Nothing, &RatingItem::UpdateGlyph)
DEFINE_PROPERTY(RatingItem, SelectedGlyphTemplate, nullptr, Affects::Nothing, &RatingItem::UpdateGlyph)

void RatingItem::OnConstructed() {
    Control::OnConstructed();
    // The clip is measured in the item's rendered size, so it has to be made again when that
    // changes.
    sizeChanged = SizeChanged().Subscribe([this](auto&, const auto&) { UpdateClip(); });
}

void RatingItem::OnApplyTemplate() {
    Control::OnApplyTemplate();
    foreground = GetTemplateChild<platform::ContentPresenter>(u"PART_ForegroundGlyphContentPresenter");
    // A new template brings a new presenter, which needs the stored state applied again.
    Show(State(), Fraction(), isInColumn);
}

// The properties and isInColumn are set first, because UpdateGlyph and UpdateClip read them back.
// The visual state is named after the enum member, so templates must use the same names.
void RatingItem::Show(RatingItemState state, double fraction, bool isNowInColumn) {
    SetValue(StateProperty(), state);
    SetValue(FractionProperty(), fraction);
    isInColumn = isNowInColumn;
    platform::VisualStateManager::GoToState(*this, base::TypeOf<RatingItemState>().FormatMember(static_cast<int>(state)),
                                            true);
    UpdateGlyph();
    UpdateClip();
}

void RatingItem::UpdateGlyph() {
    if (!foreground) return;
    // Indexed by the number behind State(), so the order must follow RatingItemState. The first
    // entry is null: that state has no foreground glyph.
    const Ref<platform::DataTemplate> glyphs[] = {nullptr, ActiveGlyphTemplate(), AverageGlyphTemplate(),
                                                  SelectedGlyphTemplate()};
    foreground->SetContentTemplate(glyphs[static_cast<int>(State())]);
}

// Cuts the foreground to the item's fraction, from the left in a row and from the bottom in a
// column. An item of 20 by 20 with a fraction of 0.25 keeps 5 units of width, or in a column the
// area from y = 15 down. A full item has no clip.
void RatingItem::UpdateClip() {
    if (!foreground) return;
    Size size = RenderSize();
    double rest = 1 - Fraction();
    Rect area = isInColumn ? Rect(0, size.height * rest, size.width, size.height * Fraction())
                           : Rect(0, 0, size.width * Fraction(), size.height);
    foreground->SetClip(rest > 0 ? Make<platform::RectangleGeometry>(area) : nullptr);
}

// Stacks a column from the bottom up, so that the first item is lowest. The extra spacing at the
// start cancels the one taken off for the first child: with a height of 100, a spacing of 4 and
// children of 20, they land at 80, 56 and so on.
Size RatingPanel::ArrangeOverride(Size finalSize) {
    if (Orientation() == platform::Orientation::Horizontal) return StackPanel::ArrangeOverride(finalSize);
    double y = finalSize.height + Spacing();
    for (const auto& child : VisualChildren()) {
        double height = child->DesiredSize().height;
        y -= height + Spacing();
        child->Arrange({0, y, finalSize.width, height});
    }
    return finalSize;
}

// --- All of them

DEFINE_PROPERTY(Rating, Value, std::nullopt, Affects::Nothing, &Rating::ValueHasChanged)
DEFINE_PROPERTY(Rating, AverageValue, 0.0, Affects::Nothing, &Rating::UpdateItems)
DEFINE_PROPERTY(Rating, ItemCount, 0, Affects::Nothing, &Rating::OnItemCountChanged)
DEFINE_PROPERTY(Rating, Orientation, platform::Orientation::Horizontal, Affects::Nothing, &Rating::UpdateItems)

Ref<platform::AutomationPeer> Rating::OnCreateAutomationPeer() {
    return Make<NamedControlAutomationPeer>(*this, platform::AutomationControlType::Slider);
}

void Rating::OnConstructed() {
    Interactive::OnConstructed();
    // Null leaves the rating without a value, and the average shows again.
    clearValueCommand =
        Make<ui::DelegateCommand>(RefTo(this), [this](const base::Value&) { ChangeValue(ValueProperty(), nullptr); });
}

void Rating::OnApplyTemplate() {
    Interactive::OnApplyTemplate();
    // The items must leave the former panel before they join a new one, as an element can have
    // only one parent.
    if (itemPanel) itemPanel->Children().Clear();
    itemPanel = GetTemplateChild<RatingPanel>(u"PART_ItemPanel");
    // With no items yet, the count is tried again: now that there is a panel, a number from the
    // theme counts too.
    items.Count() > 0 ? ShowItems() : OnItemCountChanged();
}

void Rating::ValueHasChanged() {
    UpdateItems();
    valueChanged.Raise(*this, nullptr);
}

void Rating::OnItemCountChanged() {
    // The theme's number is for a rating that is shown without any.
    bool isSetHere = ReadLocalValue(ItemCountProperty()) != platform::DependencyProperty::UnsetValue();
    // Without a panel, only a count set on this very control creates items. The flag also ends the
    // call that comes back when OnItemsChanged writes ItemCount.
    if (isUpdatingItems || (!itemPanel && !isSetHere)) return;
    base::Temporarily updating(isUpdatingItems, true);
    // A negative count is treated as 0. Items are added and removed at the end, so the ones before
    // keep their place and settings.
    int count = std::max(0, ItemCount());
    while (items.Count() > count) items.RemoveAt(items.Count() - 1);
    while (items.Count() < count) items.Add(Make<RatingItem>());
    ShowItems();
}

// The opposite direction: the list leads and ItemCount follows. The flag keeps OnItemCountChanged
// from answering that write.
void Rating::OnItemsChanged() {
    if (isUpdatingItems) return;
    base::Temporarily updating(isUpdatingItems, true);
    ChangeValue(ItemCountProperty(), items.Count());
    ShowItems();
}

void Rating::ShowItems() {
    if (!itemPanel) return;
    auto shown = itemPanel->Children();
    shown.Clear();
    for (const auto& item : items) shown.Add(item);
    UpdateItems();
}

// The hovered item goes before the value, and the value before the average.
void Rating::UpdateItems() {
    if (!itemPanel) return;
    itemPanel->SetOrientation(Orientation());
    int index = 0;
    for (const auto& item : items) {
        auto state = RatingItemState::Normal;
        double fraction = 1;
        if (pointerOverIndex >= 0) {
            // While the pointer is over an item, those after it look normal, even if the value
            // reaches further.
            if (index <= pointerOverIndex) state = RatingItemState::Active;
        } else if (auto value = Value()) {
            // A started item is shown whole: a value of 2.5 selects three items.
            if (*value > index) state = RatingItemState::Selected;
        } else if (AverageValue() > index) {
            state = RatingItemState::Average;
            // An average of 3.4 fills the first three items, gives the fourth about 0.4 and leaves
            // the fifth normal.
            fraction = std::min(1.0, AverageValue() - index);
        }
        item->Show(state, fraction, Orientation() == platform::Orientation::Vertical);
        index++;
    }
}

// --- Input

int Rating::HitTest(const platform::PointerRoutedEventArgs& arguments) const {
    int index = 0;
    for (const auto& item : items) {
        // The position is relative to each item, so orientation doesn't matter. A point in the
        // space between items hits none and gives -1.
        if (Rect({}, item->RenderSize()).Contains(arguments.GetPosition(item.get()))) return index;
        index++;
    }
    return -1;
}

void Rating::SetPointerOverIndex(int value) {
    // Moves within the same item end here, without a pass over all items.
    if (value == pointerOverIndex) return;
    pointerOverIndex = value;
    UpdateItems();
}

void Rating::OnPointerMoved(platform::PointerRoutedEventArgs& arguments) {
    Interactive::OnPointerMoved(arguments);
    SetPointerOverIndex(HitTest(arguments));
}

void Rating::OnPointerExited(platform::PointerRoutedEventArgs& arguments) {
    Interactive::OnPointerExited(arguments);
    SetPointerOverIndex(-1);
}

void Rating::OnPointerPressed(platform::PointerRoutedEventArgs& arguments) {
    Interactive::OnPointerPressed(arguments);
    if (arguments.Handled()) return;
    int index = HitTest(arguments);
    // The index starts at 0, the value at 1. A press beside the items keeps the value but still
    // takes the focus and is marked as handled.
    if (index >= 0) ChangeValue(ValueProperty(), index + 1.0);
    Focus(platform::FocusState::Pointer);
    arguments.SetHandled(true);
}

void Rating::OnKeyDown(platform::KeyRoutedEventArgs& arguments) {
    using platform::VirtualKey;
    Interactive::OnKeyDown(arguments);
    if (arguments.Handled() || ItemCount() <= 0) return;
    int step = 0;
    switch (arguments.Key()) {
        case VirtualKey::PageUp:
        case VirtualKey::Up:
        case VirtualKey::Right:
        case VirtualKey::Add:
        case VirtualKey::Equal:
            step = 1;
            break;
        case VirtualKey::PageDown:
        case VirtualKey::Down:
        case VirtualKey::Left:
        case VirtualKey::Subtract:
        case VirtualKey::Minus:
            step = -1;
            break;
        default:
            return;
    }
    // Without a value, a step up starts at the highest rating and a step down at 1.
    double first = step > 0 ? ItemCount() : 1;
    // Steps stay between 1 and ItemCount, so the keys can't clear the rating. A fraction survives
    // until a bound is reached: 3.5 becomes 4.5, then 5 of 5.
    ChangeValue(ValueProperty(), Value() ? std::max(1.0, std::min<double>(ItemCount(), *Value() + step)) : first);
    arguments.SetHandled(true);
}

}  // namespace veltramond::editboxes
