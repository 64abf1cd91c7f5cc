#pragma once

#include "veltramond/editor/popups/completion_item.h"
#include "veltramond/platform/controls/list_box.h"
#include "veltramond/platform/input/tap_counter.h"
#include "veltramond/ui/data/string_filter.h"

#include <optional>
#include <vector>

namespace veltramond::platform {
class DataTemplate;
class DataTemplateSelector;
class ScrollViewer;
class StyleSelector;
}  // namespace veltramond::platform

namespace veltramond::editor {

class CompletionSession;
class VessimarCompletionListBox;

/// The control in the popup of a completion session: its items, and its filters below. It never gets narrower while it is
/// open. Template part: "PART_ItemListBox". Visual states: "HasItems", "NoItems" where filters hide all,
/// "NothingFits" where there is nothing to show.
class VessimarCompletionList final : public platform::Control {
    CLASS(VessimarCompletionList, platform::Control)
public:
    VessimarCompletionList() = default;
    /// The session owns the list.
    explicit VessimarCompletionList(const Ref<CompletionSession>& session) : session(session) {}

    Ref<CompletionSession> Session() const { return session.lock(); }

    /// Added to the popup's place, so that the words of the list stand under the typed one.
    PROPERTY(double, HorizontalOffset)
    PROPERTY(Ref<platform::UIElement>, FilterElement)
    PROPERTY(Ref<const platform::Style>, FilterSeparatorStyle)
    PROPERTY(Ref<const platform::Style>, FilterTabPanelStyle)
    PROPERTY(Ref<const platform::Style>, FilterToggleButtonStyle)
    PROPERTY(Ref<const platform::Style>, ItemListItemContainerStyle)
    PROPERTY(Ref<platform::StyleSelector>, ItemListItemContainerStyleSelector)
    PROPERTY(Ref<platform::DataTemplate>, ItemListItemTemplate)
    PROPERTY(Ref<platform::DataTemplateSelector>, ItemListItemTemplateSelector)
    PROPERTY(Ref<platform::DataTemplate>, NoItemsTemplate)

    void SelectItem(const std::optional<CompletionSelection>& selection, bool scrollToMiddle);
    /// The typed text has found other parts of the items.
    void UpdateHighlights();
    /// Where the page keys lead from the selected item; null for nowhere.
    Ref<CompletionItem> GetSelectionPageUpDownItem(bool down) const;
    /// What the description stands beside, in this control's coordinates; none when the selected item is out of view.
    std::optional<Rect> FindDescriptionTipPlacement() const;

protected:
    void OnConstructed() override;
    Ref<platform::AutomationPeer> OnCreateAutomationPeer() override;
    void OnApplyTemplate() override;
    Size MeasureOverride(Size available) override;

private:
    void UpdateVisualState();
    double MeasureWidestText() const;

    WeakRef<CompletionSession> session;
    Ref<VessimarCompletionListBox> itemListBox;
    double widestSoFar = 0;
    Subscription itemsChanged;
    Subscription listScrolled;
};

/// The items of a completion list. It scrolls by whole rows.
class VessimarCompletionListBox final : public platform::ListBox {
    CLASS(VessimarCompletionListBox, platform::ListBox)
public:
    static constexpr int MaxVisibleItemCount = 9;

    /// Whether the selected item is only a suggestion.
    PROPERTY(bool, IsPartialSelection)
    using Selector::ScrollIntoView;
    void ScrollIntoView(const Value& item, bool scrollToMiddle);
    void UpdateHighlights();
    /// Null before the template is there.
    platform::ScrollViewer* ScrollViewer() const { return Viewer(); }

protected:
    bool IsItemItsOwnContainerOverride(const Value& item) const override;
    Ref<platform::UIElement> GetContainerForItemOverride() const override;
    void PrepareContainerForItemOverride(platform::UIElement& container, const Value& item) override;
    void OnSelectionChanged(const platform::SelectionChangedEventArgs&) override { UpdatePartialSelection(); }
    Size MeasureOverride(Size available) override;

private:
    void UpdatePartialSelection();
};

/// A row of a completion list. A press selects it, a double press takes it. Visual states beside the usual ones:
/// "PartialSelected", "PartialUnselected".
class VessimarCompletionListBoxItem final : public platform::ListBoxItem {
    CLASS(VessimarCompletionListBoxItem, platform::ListBoxItem)
public:
    PROPERTY(bool, IsPartialSelection)
    /// The parts of the text that the typed text has found.
    READ_ONLY_PROPERTY(std::vector<ui::StringFilterCapture>, HighlightedCaptures)
    /// Suits the theme.
    READ_ONLY_PROPERTY(Ref<platform::ImageSource>, ImageSource)

    void UpdateHighlights();

protected:
    void OnApplyTemplate() override;
    void OnPropertyChanged(const platform::PropertyChange& change) override;
    void OnPointerPressed(platform::PointerRoutedEventArgs& arguments) override;

private:
    Ref<CompletionSession> Session() const;
    void UpdateVisualState();
    void UpdateImage();

    platform::TapCounter presses;
};

}  // namespace veltramond::editor
