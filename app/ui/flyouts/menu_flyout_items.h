#pragma once

#include "veltramond/platform/controls/menu_flyout_item.h"
#include "veltramond/platform/elements/panel.h"

#include <vector>

namespace veltramond::app {

/// A heading above the items of a menu.
class TitleMenuFlyoutItem : public platform::MenuFlyoutItem {
    CLASS(TitleMenuFlyoutItem, platform::MenuFlyoutItem)
};

/// An item with a second line that says more about it.
class ExtendedMenuFlyoutItem : public platform::MenuFlyoutItem {
    CLASS(ExtendedMenuFlyoutItem, platform::MenuFlyoutItem)
public:
    PROPERTY(std::u16string, Description)
    READ_ONLY_PROPERTY(bool, HasDescription)

private:
    void OnDescriptionChanged() { SetValue(HasDescriptionProperty(), !Description().empty()); }
};

/// An item with a second column.
class TwoColumnMenuFlyoutItem : public platform::MenuFlyoutItem {
    CLASS(TwoColumnMenuFlyoutItem, platform::MenuFlyoutItem)
public:
    PROPERTY(std::u16string, Header)
};

/// An item that is found by the arrow keys also among pictures, and chosen by its letter. Up and Down leave a row of
/// pictures.
class AccessMenuFlyoutItem : public platform::MenuFlyoutItem {
    CLASS(AccessMenuFlyoutItem, platform::MenuFlyoutItem)
public:
    /// What the letter does. Answers whether that was possible.
    static bool Execute(platform::MenuFlyoutItem& item);

protected:
    /// Whether Left and Right go to the neighbours, and not to other menus.
    virtual bool CanInterceptLeftRightKeys() const { return false; }
    void OnKeyDown(platform::KeyRoutedEventArgs& arguments) override;

private:
    platform::Panel* Siblings() const { return dynamic_cast<platform::Panel*>(VisualParent()); }
    /// From a place on, in steps of 1 or -1. Answers whether an item took the focus.
    bool MoveFocus(int start, int step, bool isSkippingRow) const;
    bool MoveFocusFromHere(int step, bool isSkippingRow) const;
    /// Around the ends of the menu.
    void LeaveRow(int step) const;
    bool ExecuteByLetter(char16_t letter) const;
};

/// An item that names the keys for the same command.
class KeyBindingMenuFlyoutItem : public AccessMenuFlyoutItem {
    CLASS(KeyBindingMenuFlyoutItem, AccessMenuFlyoutItem)
public:
    PROPERTY(std::u16string, KeyboardShortcut)
};

/// A picture with its name. Several of them stand in one row.
class GalleryFlyoutItem : public AccessMenuFlyoutItem {
    CLASS(GalleryFlyoutItem, AccessMenuFlyoutItem)
public:
    /// The outline of the picture, 16 by 16.
    PROPERTY(std::u16string, ImageSource)

protected:
    bool CanInterceptLeftRightKeys() const override { return true; }
};

/// Puts neighbouring gallery items into rows, and everything else below each other.
class GalleryFlyoutPresenterPanel : public platform::Panel {
    CLASS(GalleryFlyoutPresenterPanel, platform::Panel)
protected:
    platform::Size MeasureOverride(platform::Size available) override;
    platform::Size ArrangeOverride(platform::Size finalSize) override;

private:
    using Row = std::vector<base::Ref<platform::UIElement>>;
    std::vector<Row> Rows() const;

    int columnCount = 0;  // of the longest row, when it was last measured
};

}  // namespace veltramond::app
