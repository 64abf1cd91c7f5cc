#include "app/ui/flyouts/menu_flyout_items.h"

#include "veltramond/platform/input/key_events.h"
#include "veltramond/platform/windows/popup.h"

#include <algorithm>

namespace veltramond::app {

using base::As;
using platform::VirtualKey;

DEFINE_PROPERTY(ExtendedMenuFlyoutItem, Description, {}, platform::Affects::Nothing,
                &ExtendedMenuFlyoutItem::OnDescriptionChanged)
DEFINE_READ_ONLY_PROPERTY(ExtendedMenuFlyoutItem, HasDescription, false)
DEFINE_PROPERTY(TwoColumnMenuFlyoutItem, Header, {})
DEFINE_PROPERTY(KeyBindingMenuFlyoutItem, KeyboardShortcut, {})
DEFINE_PROPERTY(GalleryFlyoutItem, ImageSource, {})

// --- Keys

void AccessMenuFlyoutItem::OnKeyDown(platform::KeyRoutedEventArgs& arguments) {
    auto key = arguments.Key();
    if (Siblings() && !arguments.Handled()) {
        if (key == VirtualKey::Up || key == VirtualKey::Down) {
            LeaveRow(key == VirtualKey::Down ? 1 : -1);
            arguments.SetHandled(true);
        } else if ((key == VirtualKey::Left || key == VirtualKey::Right) && CanInterceptLeftRightKeys()) {
            arguments.SetHandled(MoveFocusFromHere(key == VirtualKey::Right ? 1 : -1, false));
        } else if (key >= VirtualKey::A && key <= VirtualKey::Z) {
            arguments.SetHandled(ExecuteByLetter(static_cast<char16_t>(key)));
        }
    }
    MenuFlyoutItem::OnKeyDown(arguments);
}

void AccessMenuFlyoutItem::LeaveRow(int step) const {
    if (MoveFocusFromHere(step, true)) return;
    MoveFocus(step > 0 ? 0 : static_cast<int>(Siblings()->VisualChildren().size()) - 1, step, true);
}

bool AccessMenuFlyoutItem::MoveFocusFromHere(int step, bool isSkippingRow) const {
    const auto& children = Siblings()->VisualChildren();
    auto here = std::ranges::find(children, this, &base::Ref<UIElement>::get);
    return MoveFocus(static_cast<int>(here - children.begin()) + step, step, isSkippingRow);
}

bool AccessMenuFlyoutItem::MoveFocus(int start, int step, bool isSkippingRow) const {
    const auto& children = Siblings()->VisualChildren();
    bool isInOtherRow = !isSkippingRow;
    for (int i = start; i >= 0 && i < static_cast<int>(children.size()); i += step) {
        auto item = As<platform::MenuFlyoutItem>(children[i]);
        bool isPicture = As<GalleryFlyoutItem>(children[i]) != nullptr;
        if (!isPicture) isInOtherRow = true;
        if (item && item->IsEnabled() && isInOtherRow) return item->Focus(platform::FocusState::Keyboard);
    }
    return false;
}

bool AccessMenuFlyoutItem::ExecuteByLetter(char16_t letter) const {
    for (const auto& child : Siblings()->VisualChildren()) {
        auto item = As<AccessMenuFlyoutItem>(child);
        if (item && item->AccessKey() == std::u16string_view(&letter, 1)) return Execute(*item);
    }
    return false;
}

bool AccessMenuFlyoutItem::Execute(platform::MenuFlyoutItem& item) {
    if (!item.IsEnabled()) return false;
    auto command = item.Command();
    auto parameter = item.CommandParameter();
    // First, so that the focus is back where the command works.
    if (auto* menu = platform::Popup::Around(item)) menu->SetIsOpen(false);
    if (command) command->Execute(parameter);
    return true;
}

// --- Rows

std::vector<GalleryFlyoutPresenterPanel::Row> GalleryFlyoutPresenterPanel::Rows() const {
    std::vector<Row> rows;
    bool isInGallery = false;
    for (const auto& child : VisualChildren()) {
        if (child->Visibility() != platform::Visibility::Visible) continue;
        bool isPicture = As<GalleryFlyoutItem>(child) != nullptr;
        if (!isPicture || !isInGallery) rows.emplace_back();
        rows.back().push_back(child);
        isInGallery = isPicture;
    }
    return rows;
}

platform::Size GalleryFlyoutPresenterPanel::MeasureOverride(platform::Size available) {
    platform::Size desired;
    columnCount = 0;
    for (const auto& row : Rows()) {
        platform::Size cell;
        for (const auto& child : row) {
            child->Measure(available);
            cell.width = std::max(cell.width, child->DesiredSize().width);
            cell.height = std::max(cell.height, child->DesiredSize().height);
        }
        int length = static_cast<int>(row.size());
        desired.width = std::max(desired.width, length * cell.width);
        desired.height += cell.height;
        columnCount = std::max(columnCount, length);
    }
    return desired;
}

platform::Size GalleryFlyoutPresenterPanel::ArrangeOverride(platform::Size finalSize) {
    double y = 0;
    for (const auto& row : Rows()) {
        double height = 0;
        for (const auto& child : row) height = std::max(height, child->DesiredSize().height);
        int length = static_cast<int>(row.size());
        // Rows that fit a whole number of times are stretched, so that the edges stay in line.
        double width = finalSize.width / (columnCount % length == 0 ? length : columnCount);
        for (int i = 0; i < length; ++i) row[i]->Arrange({i * width, y, width, height});
        y += height;
    }
    return finalSize;
}

}  // namespace veltramond::app
