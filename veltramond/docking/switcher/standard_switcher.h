#pragma once

#include "veltramond/docking/switcher/switcher.h"
#include "veltramond/platform/elements/content_control.h"
#include "veltramond/platform/elements/grid.h"
#include "veltramond/ui/input/delegate_command.h"
#include "veltramond/ui/input/input_adapter.h"

namespace veltramond::docking {

/// One window in the switcher; its data are the window. Visual states: "Normal", "Selected".
class StandardSwitcherItem : public platform::ContentControl {
    CLASS(StandardSwitcherItem, platform::ContentControl)
public:
    PROPERTY(bool, IsSelected)
    Ref<docking::DockingWindow> DockingWindow() const;

protected:
    void OnConstructed() override;
    void OnApplyTemplate() override;
    Ref<platform::AutomationPeer> OnCreateAutomationPeer() override;

private:
    void OnIsSelectedChanged();

    std::unique_ptr<ui::InputAdapter> adapter;
    std::vector<Subscription> subscriptions;
};

/// Lists the windows, the latest first: tool windows in one column, documents in up to three. What does not fit is scrolled.
/// Arrow keys, Enter and the pointer work, too. Template part: "PART_ItemsPanel", a grid that is filled here.
class StandardSwitcher : public SwitcherBase {
    CLASS(StandardSwitcher, SwitcherBase)
public:
    StandardSwitcher() : SwitcherBase(true) {}

    PROPERTY(bool, AreDocumentsVisible)
    PROPERTY(bool, AreToolWindowsVisible)
    PROPERTY(std::u16string, DocumentsColumnTitle)
    PROPERTY(std::u16string, ToolWindowsColumnTitle)
    PROPERTY(Ref<platform::DataTemplate>, FooterTemplate)
    PROPERTY(Ref<platform::DataTemplate>, HeaderTemplate)
    PROPERTY(Ref<const platform::Style>, ItemContainerStyle)
    PROPERTY(Ref<platform::DataTemplate>, ItemTemplate)
    PROPERTY(int, MaxDocumentColumnCount)
    PROPERTY(int, MaxRowCount)
    PROPERTY(Ref<const platform::Style>, ScrollButtonStyle)
    PROPERTY(Ref<platform::DataTemplate>, ScrollDownButtonContentTemplate)
    PROPERTY(Ref<platform::DataTemplate>, ScrollUpButtonContentTemplate)

    // For the items and their automation peers
    Ref<StandardSwitcherItem> GetSelectedControl() const;
    std::vector<Ref<StandardSwitcherItem>> GetItems() const;
    void NotifyItemPressed(const StandardSwitcherItem& item);

protected:
    void OnConstructed() override;
    void OnApplyTemplate() override;
    void OnOpened() override;
    void OnClosed() override;
    void OnKeyDown(platform::KeyRoutedEventArgs& arguments) override;
    void OnWindowsChanged() override { UpdateItemsPanel(); }
    void OnSelectedWindowChanged(const Ref<DockingWindow>& oldValue, const Ref<DockingWindow>& newValue) override;
    Ref<platform::AutomationPeer> OnCreateAutomationPeer() override;

private:
    /// The columns of one kind of windows.
    struct Group {
        int firstColumn = 0;
        int columnCount = 0;
        int firstVisibleIndex = 0;
        bool isOverflowed = false;
        Ref<ui::DelegateCommand> scrollUp;
        Ref<ui::DelegateCommand> scrollDown;
    };
    int CountOf(const Group& group) const;
    /// How many cells hold windows: an overflowed group gives two of them to its buttons.
    int CapacityOf(const Group& group) const;
    void CreateCommands(Group& group);

    void ClearItemsPanel();
    void UpdateItemsPanel();
    void AddHeader(Group& group, const std::u16string& title);
    void UpdateItemsPanelItems();
    void UpdateSelectedItem();
    void EnsureWindowVisible(Group& group, int index);
    void Scroll(Group& group, int firstVisibleIndex);
    void SelectInNextColumn(int direction);
    void SelectInList(int direction);

    Ref<platform::Grid> itemsPanel;
    int itemRowCount = 0;
    Group toolGroup;
    Group documentGroup;
};

}  // namespace veltramond::docking
