#pragma once

#include "veltramond/editboxes/names.h"
#include "veltramond/platform/controls/interactive.h"
#include "veltramond/platform/elements/stack_panel.h"
#include "veltramond/platform/properties/command.h"
#include "veltramond/platform/properties/owned_collection.h"

#include <optional>

namespace veltramond::platform {
class ContentPresenter;
}

namespace veltramond::editboxes {

enum class RatingItemState { Normal = 0, Active = 1, Average = 2, Selected = 3 };

/// One star. Template part: "PART_ForegroundGlyphContentPresenter", which shows the glyph of its state over the normal one,
/// cut to a fraction. Visual states: the names of its states.
class RatingItem : public platform::Control {
    CLASS(RatingItem, platform::Control)
public:
    READ_ONLY_PROPERTY(RatingItemState, State)
    /// How much of the star is full, from 0 to 1.
    READ_ONLY_PROPERTY(double, Fraction)
    PROPERTY(Ref<platform::DataTemplate>, NormalGlyphTemplate)
    PROPERTY(Ref<platform::DataTemplate>, ActiveGlyphTemplate)
    PROPERTY(Ref<platform::DataTemplate>, AverageGlyphTemplate)
    PROPERTY(Ref<platform::DataTemplate>, SelectedGlyphTemplate)

    /// A star in a column fills from below, any other from the left.
    void Show(RatingItemState state, double fraction, bool isInColumn);

protected:
    void OnConstructed() override;
    void OnApplyTemplate() override;

private:
    void UpdateGlyph();
    void UpdateClip();

    Ref<platform::ContentPresenter> foreground;
    Subscription sizeChanged;
    bool isInColumn = false;
};

/// In a column the first star is the lowest.
class RatingPanel : public platform::StackPanel {
    CLASS(RatingPanel, platform::StackPanel)
protected:
    Size ArrangeOverride(Size finalSize) override;
};

/// A row of stars to give by click or key. Without a value of its own it shows the average of others, down to part of a
/// star. Template part: "PART_ItemPanel".
class Rating : public platform::Interactive<platform::Control> {
    CLASS(Rating, platform::Control)
public:
    using DependencyObject::SetValue;
    PROPERTY(std::optional<double>, Value)
    PROPERTY(double, AverageValue)
    /// The stars: as many as ItemCount says, which follows when some are put in here.
    using ItemCollection = platform::OwnedCollection<RatingItem>;
    ItemCollection& Items() { return items; }
    PROPERTY(int, ItemCount)
    PROPERTY(platform::Orientation, Orientation)
    Ref<platform::ICommand> ClearValueCommand() const { return clearValueCommand; }
    Event<Rating&, std::nullptr_t>& ValueChanged() { return valueChanged; }

protected:
    Ref<platform::AutomationPeer> OnCreateAutomationPeer() override;
    void OnConstructed() override;
    void OnApplyTemplate() override;
    void OnKeyDown(platform::KeyRoutedEventArgs& arguments) override;
    void OnPointerMoved(platform::PointerRoutedEventArgs& arguments) override;
    void OnPointerExited(platform::PointerRoutedEventArgs& arguments) override;
    void OnPointerPressed(platform::PointerRoutedEventArgs& arguments) override;

private:
    void ValueHasChanged();
    void OnItemCountChanged();
    void OnItemsChanged();
    void ShowItems();
    void UpdateItems();
    void SetPointerOverIndex(int value);
    /// The star under the pointer, or -1.
    int HitTest(const platform::PointerRoutedEventArgs& arguments) const;

    ItemCollection items{[this] { OnItemsChanged(); }};
    bool isUpdatingItems = false;
    Ref<RatingPanel> itemPanel;
    int pointerOverIndex = -1;
    Ref<platform::ICommand> clearValueCommand;
    Event<Rating&, std::nullptr_t> valueChanged;
};

}  // namespace veltramond::editboxes

ENUMERATION(veltramond::editboxes::RatingItemState, u"RatingItemState", {u"Normal", 0}, {u"Active", 1}, {u"Average", 2},
            {u"Selected", 3})
