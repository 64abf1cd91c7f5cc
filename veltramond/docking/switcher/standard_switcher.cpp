/*
 * Draws the open windows as a grid of titles and lets keys and the pointer choose one.
 * UpdateItemsPanel builds the whole grid when the template is applied, the switcher opens or
 * windows close: it fixes rows and columns, then AddHeader decides whether a group overflows, then
 * UpdateItemsPanelItems makes an item for each visible window. That order matters, since the
 * capacity depends on the overflow flag. Arrow keys and presses just change SelectedWindow;
 * OnSelectedWindowChanged then scrolls to the window and marks its item.
 */
#include "veltramond/docking/switcher/standard_switcher.h"

#include "veltramond/docking/automation/switcher_automation_peers.h"
#include "veltramond/docking/string_resources.h"
#include "veltramond/platform/controls/repeat_button.h"
#include "veltramond/platform/elements/text_block.h"
#include "veltramond/platform/elements/visual_tree_helper.h"
#include "veltramond/platform/markup/data_template.h"
#include "veltramond/platform/markup/style.h"
#include "veltramond/platform/markup/visual_state.h"

#include <algorithm>

namespace veltramond::docking {

using platform::Grid;
using platform::VirtualKey;

// Windows start in this row, so the last row of the grid has the index itemRowCount, not
// itemRowCount - 1.
static constexpr int HeaderRowCount = 1;

// The limits and titles are read while the grid is built and name no change handler, so a new
// value shows at the next rebuild. With 3 document columns and 15 rows, 45 documents fit without
// scrolling.
DEFINE_PROPERTY(StandardSwitcher, AreDocumentsVisible, true)
DEFINE_PROPERTY(StandardSwitcher, AreToolWindowsVisible, true)
DEFINE_PROPERTY(StandardSwitcher, DocumentsColumnTitle, SR::GetString(SRName::UIStandardSwitcherDocumentsText))
DEFINE_PROPERTY(StandardSwitcher, ToolWindowsColumnTitle, SR::GetString(SRName::UIStandardSwitcherToolWindowsText))
DEFINE_PROPERTY(StandardSwitcher, FooterTemplate, nullptr)
DEFINE_PROPERTY(StandardSwitcher, HeaderTemplate, nullptr)
DEFINE_PROPERTY(StandardSwitcher, ItemContainerStyle, nullptr)
DEFINE_PROPERTY(StandardSwitcher, ItemTemplate, nullptr)
DEFINE_PROPERTY(StandardSwitcher, MaxDocumentColumnCount, 3)
DEFINE_PROPERTY(StandardSwitcher, MaxRowCount, 15)
DEFINE_PROPERTY(StandardSwitcher, ScrollButtonStyle, nullptr)
DEFINE_PROPERTY(StandardSwitcher, ScrollDownButtonContentTemplate, nullptr)
DEFINE_PROPERTY(StandardSwitcher, ScrollUpButtonContentTemplate, nullptr)
DEFINE_PROPERTY(StandardSwitcherItem, IsSelected, false, platform::Affects::Nothing,
                &StandardSwitcherItem::OnIsSelectedChanged)

// --- Item

void StandardSwitcherItem::OnConstructed() {
    ContentControl::OnConstructed();
    adapter = std::make_unique<ui::InputAdapter>(RefOf(this));
    // Looked up at each event and not here, because the item joins the panel only after it has
    // been constructed.
    auto findSwitcher = [this] { return RefOf(platform::VisualTreeHelper::GetAncestor<StandardSwitcher>(*this)); };
    subscriptions.push_back(adapter->PointerPressed().Subscribe([this, findSwitcher](auto&, auto&) {
        if (auto switcher = findSwitcher()) switcher->NotifyItemPressed(*this);
    }));
    // The press has already selected this item's window, so closing on the tap activates that one.
    subscriptions.push_back(adapter->Tapped().Subscribe([findSwitcher](auto&, auto&) {
        if (auto switcher = findSwitcher()) switcher->Close();
    }));
    adapter->SetAttachedEventKinds(ui::InputAdapterEventKinds::PointerPressed | ui::InputAdapterEventKinds::Tapped);
}

// UpdateSelectedItem may set IsSelected before the template exists, so the visual state is set
// again once there is a template to show it.
void StandardSwitcherItem::OnApplyTemplate() {
    ContentControl::OnApplyTemplate();
    OnIsSelectedChanged();
}

void StandardSwitcherItem::OnIsSelectedChanged() {
    platform::VisualStateManager::GoToState(*this, IsSelected() ? u"Selected" : u"Normal", true);
}

Ref<DockingWindow> StandardSwitcherItem::DockingWindow() const {
    // Null when the data context holds something other than a docking window.
    return base::As<docking::DockingWindow>(DataContext().Object());
}

Ref<platform::AutomationPeer> StandardSwitcherItem::OnCreateAutomationPeer() {
    return Make<StandardSwitcherItemAutomationPeer>(*this);
}

// --- Switcher

void StandardSwitcher::OnConstructed() {
    SwitcherBase::OnConstructed();
    CreateCommands(toolGroup);
    CreateCommands(documentGroup);
}

Ref<platform::AutomationPeer> StandardSwitcher::OnCreateAutomationPeer() {
    return Make<StandardSwitcherAutomationPeer>(*this);
}

void StandardSwitcher::OnApplyTemplate() {
    SwitcherBase::OnApplyTemplate();
    itemsPanel = GetTemplateChild<Grid>(u"PART_ItemsPanel");
    UpdateItemsPanel();
}

void StandardSwitcher::OnOpened() {
    UpdateItemsPanel();
    SwitcherBase::OnOpened();
}

void StandardSwitcher::OnClosed() {
    SwitcherBase::OnClosed();
    ClearItemsPanel();
}

// --- The grid: a row of headers, and an empty column between each two with windows

int StandardSwitcher::CountOf(const Group& group) const {
    // Groups are told apart by address, so a copy of toolGroup would be counted as documents. A
    // hidden group counts 0, which also keeps it from being filled.
    if (&group == &toolGroup) return AreToolWindowsVisible() ? ToolWindows().Count() : 0;
    return AreDocumentsVisible() ? Documents().Count() : 0;
}

int StandardSwitcher::CapacityOf(const Group& group) const {
    // 15 rows and 3 columns give 45 cells, or 43 with the two scroll buttons. The result depends
    // on isOverflowed, so that flag has to be settled before anything is placed.
    return itemRowCount * group.columnCount - (group.isOverflowed ? 2 : 0);
}

void StandardSwitcher::ClearItemsPanel() {
    if (itemsPanel) {
        itemsPanel->Children().Clear();
        itemsPanel->RowDefinitions().Clear();
        itemsPanel->ColumnDefinitions().Clear();
    }
    // Back to the unscrolled state even without a panel. AddHeader relies on the flag being false
    // here, as it compares the count with the full capacity.
    for (auto* group : {&toolGroup, &documentGroup}) {
        group->isOverflowed = false;
        group->firstVisibleIndex = 0;
    }
}

void StandardSwitcher::UpdateItemsPanel() {
    if (!itemsPanel) return;
    ClearItemsPanel();
    int toolCount = CountOf(toolGroup);
    int documentCount = CountOf(documentGroup);
    // At least 3 rows, whatever MaxRowCount says: a single overflowed column loses two cells to
    // its buttons and still shows one window. 20 tool windows and 4 documents with a limit of 15
    // give 15 rows.
    itemRowCount = std::max(3, std::min(MaxRowCount(), std::max(toolCount, documentCount)));
    toolGroup.columnCount = AreToolWindowsVisible() ? 1 : 0;
    // Rounded up: 40 documents in 15 rows want (40 + 14) / 15 = 3 columns. 50 want 4, are held to
    // 3 by the default limit, and so overflow.
    int wantedColumns = (documentCount + itemRowCount - 1) / itemRowCount;
    documentGroup.columnCount =
        AreDocumentsVisible() ? std::max(1, std::min(std::max(1, MaxDocumentColumnCount()), wantedColumns)) : 0;
    // Documents follow the tool column, or start at 0 when that is hidden. toolGroup.firstColumn
    // stays 0.
    documentGroup.firstColumn = toolGroup.columnCount;

    for (int row = 0; row < itemRowCount + HeaderRowCount; ++row) {
        itemsPanel->RowDefinitions().Add(Make<platform::RowDefinition>());
    }
    constexpr double separatorWidth = 5;
    for (int column = 0; column < toolGroup.columnCount + documentGroup.columnCount; ++column) {
        // A separator precedes each column but the first, so column n of the groups is grid column
        // 2 * n. The placing code and SelectInNextColumn count on this.
        if (column > 0) {
            auto separator = Make<platform::ColumnDefinition>();
            separator->SetWidth(platform::GridLength(separatorWidth));
            itemsPanel->ColumnDefinitions().Add(separator);
        }
        // As wide as its longest title.
        auto titles = Make<platform::ColumnDefinition>();
        titles->SetWidth(platform::GridLength::Auto());
        itemsPanel->ColumnDefinitions().Add(titles);
    }
    if (AreToolWindowsVisible()) AddHeader(toolGroup, ToolWindowsColumnTitle());
    if (AreDocumentsVisible()) AddHeader(documentGroup, DocumentsColumnTitle());
    UpdateItemsPanelItems();
}

/// And the buttons for scrolling, in the first and the last cell.
void StandardSwitcher::AddHeader(Group& group, const std::u16string& title) {
    auto add = [&](const Ref<platform::FrameworkElement>& element, int column, int row) {
        Grid::SetColumn(*element, 2 * column);
        Grid::SetRow(*element, row);
        itemsPanel->Children().Add(element);
    };
    auto header = Make<platform::TextBlock>();
    header->SetText(title);
    header->SetFontWeight(platform::FontWeight::Bold);
    header->SetMargin({8, 0, 8, 3});
    header->SetMinWidth(180);
    header->SetTextTrimming(platform::TextTrimming::CharacterEllipsis);
    add(header, group.firstColumn, 0);

    // Measured while the flag is still false, hence against every cell of the group: 45 documents
    // in 45 cells need no buttons, 46 do.
    group.isOverflowed = CountOf(group) > CapacityOf(group);
    if (!group.isOverflowed) return;
    auto addButton = [&](const Ref<ui::DelegateCommand>& command, const Ref<platform::DataTemplate>& contentTemplate,
                         int column, int row) {
        auto button = Make<platform::RepeatButton>();
        button->SetCommand(command);
        button->SetContentTemplate(contentTemplate);
        if (auto style = ScrollButtonStyle()) button->SetStyle(style);
        add(button, column, row);
    };
    addButton(group.scrollUp, ScrollUpButtonContentTemplate(), group.firstColumn, HeaderRowCount);
    // The last row of the group's last column. In a group of one column both buttons share that
    // column, the upper one in the first row below the title.
    addButton(group.scrollDown, ScrollDownButtonContentTemplate(), group.firstColumn + group.columnCount - 1, itemRowCount);
}

void StandardSwitcher::UpdateItemsPanelItems() {
    if (!itemsPanel) return;
    // Titles and scroll buttons stay, so a repeat button that is being held is not replaced while
    // it scrolls. GetItems returns its own vector, which lets the panel change during the loop.
    for (const auto& item : GetItems()) itemsPanel->Children().Remove(*item);
    auto fill = [&](const Group& group, const auto& windows) {
        int end = std::min(CountOf(group), group.firstVisibleIndex + CapacityOf(group));
        for (int index = group.firstVisibleIndex; index < end; ++index) {
            // An overflowed group leaves cell 0 to the upper button. With 15 rows and no
            // scrolling, window 0 goes to cell 1, the second row, and window 14 to cell 15, the
            // top of the next column.
            int cell = index - group.firstVisibleIndex + (group.isOverflowed ? 1 : 0);
            auto item = Make<StandardSwitcherItem>();
            if (auto style = ItemContainerStyle()) item->SetStyle(style);
            item->SetContentTemplate(ItemTemplate());
            item->SetDataContext(Ref<DockingWindow>(windows[index]));
            Grid::SetColumn(*item, 2 * (group.firstColumn + cell / itemRowCount));
            Grid::SetRow(*item, HeaderRowCount + cell % itemRowCount);
            itemsPanel->Children().Add(item);
        }
    };
    fill(toolGroup, ToolWindows());
    fill(documentGroup, Documents());
    UpdateSelectedItem();
    // The position or the overflow flag may have changed, and the buttons learn of it only through
    // this.
    for (auto* group : {&toolGroup, &documentGroup}) {
        group->scrollUp->RaiseCanExecuteChanged();
        group->scrollDown->RaiseCanExecuteChanged();
    }
}

std::vector<Ref<StandardSwitcherItem>> StandardSwitcher::GetItems() const {
    std::vector<Ref<StandardSwitcherItem>> items;
    if (!itemsPanel) return items;
    // Skips the titles and the buttons, which are children of the same panel.
    for (const auto& child : itemsPanel->VisualChildren()) {
        if (auto item = base::As<StandardSwitcherItem>(child)) items.push_back(item);
    }
    return items;
}

Ref<StandardSwitcherItem> StandardSwitcher::GetSelectedControl() const {
    auto items = GetItems();
    auto selected = std::ranges::find_if(items, [](const auto& item) { return item->IsSelected(); });
    return selected == items.end() ? nullptr : *selected;
}

void StandardSwitcher::UpdateSelectedItem() {
    // Compares windows, not items, because scrolling makes new items for the same windows. No item
    // is marked when the selected window is out of view.
    for (const auto& item : GetItems()) item->SetIsSelected(item->DockingWindow() == SelectedWindow());
}

void StandardSwitcher::OnSelectedWindowChanged(const Ref<DockingWindow>&, const Ref<DockingWindow>& newValue) {
    // Both groups are asked; the one that does not list the window gets a negative index and stays
    // where it is.
    EnsureWindowVisible(documentGroup, Documents().IndexOf(newValue));
    EnsureWindowVisible(toolGroup, ToolWindows().IndexOf(base::As<ToolWindow>(newValue)));
    // Needed even after scrolling was considered, since nothing is refilled when the window was
    // already in view.
    UpdateSelectedItem();
    if (!platform::AutomationPeer::ListenerExists()) return;
    auto peer = base::As<StandardSwitcherAutomationPeer>(GetOrCreateAutomationPeer());
    if (peer) peer->RaiseSelectionEvents();
}

// --- Scrolling

void StandardSwitcher::CreateCommands(Group& group) {
    // The group is captured by reference, so the commands see its current position; it is a member
    // and lives as long as the switcher.
    auto canScrollUp = [&group](auto&) { return group.isOverflowed && group.firstVisibleIndex > 0; };
    auto canScrollDown = [this, &group](auto&) {
        // With 50 documents and room for 43, the first index runs from 0 to 7, where the last
        // document comes into view.
        return group.isOverflowed && group.firstVisibleIndex < CountOf(group) - CapacityOf(group);
    };
    group.scrollUp = Make<ui::DelegateCommand>(
        RefTo(this), [this, &group](auto&) { Scroll(group, group.firstVisibleIndex - 1); }, canScrollUp);
    group.scrollDown = Make<ui::DelegateCommand>(
        RefTo(this), [this, &group](auto&) { Scroll(group, group.firstVisibleIndex + 1); }, canScrollDown);
}

// Does not limit the index: the commands' conditions and the arithmetic in EnsureWindowVisible
// keep it in range. An unchanged index returns early and spares refilling the grid.
void StandardSwitcher::Scroll(Group& group, int firstVisibleIndex) {
    if (firstVisibleIndex == group.firstVisibleIndex) return;
    group.firstVisibleIndex = firstVisibleIndex;
    UpdateItemsPanelItems();
}

void StandardSwitcher::EnsureWindowVisible(Group& group, int index) {
    if (index < 0 || !group.isOverflowed) return;
    // The smallest first index that still shows the window. With room for 43 and the list at 0,
    // window 45 gives 3, so 3 to 45 are shown. With the list at 5, window 2 gives 2, and window 20
    // leaves it at 5.
    int last = index - CapacityOf(group) + 1;
    Scroll(group, std::max(last, std::min(index, group.firstVisibleIndex)));
}

// --- Choosing

void StandardSwitcher::NotifyItemPressed(const StandardSwitcherItem& item) {
    auto window = item.DockingWindow();
    // A window that has meanwhile left both lists is not selected. The pressed item is in view, so
    // selecting it does not scroll.
    if (Documents().Contains(window) || ToolWindows().Contains(base::As<ToolWindow>(window)))
        ChangeValue(SelectedWindowProperty(), window);
}

void StandardSwitcher::OnKeyDown(platform::KeyRoutedEventArgs& arguments) {
    auto key = arguments.Key();
    bool isTaken = true;
    if (key == VirtualKey::Enter || key == VirtualKey::Escape) {
        Close();
    } else if (key == VirtualKey::Left || key == VirtualKey::Right) {
        SelectInNextColumn(key == VirtualKey::Right ? 1 : -1);
    } else if (key == VirtualKey::Up || key == VirtualKey::Down) {
        SelectInList(key == VirtualKey::Down ? 1 : -1);
    } else {
        isTaken = false;
    }
    // Set before the base class runs, which looks for its own gestures only in keys that are not
    // handled yet.
    if (isTaken) arguments.SetHandled(true);
    SwitcherBase::OnKeyDown(arguments);
}

/// In the same row, or the nearest one above that holds a window.
void StandardSwitcher::SelectInNextColumn(int direction) {
    auto selected = GetSelectedControl();
    // Without a marked item, for example when the selected window is scrolled out of view, there
    // is no row to start from.
    if (!selected) return;
    int count = toolGroup.columnCount + documentGroup.columnCount;
    // Halving turns the grid column back into a group column. Adding count keeps the remainder
    // from going negative: left from 0 of 4 columns gives 3.
    int column = (Grid::GetColumn(*selected) / 2 + direction + count) % count;
    int row = Grid::GetRow(*selected);
    Ref<StandardSwitcherItem> nearest;
    for (const auto& item : GetItems()) {
        int itemRow = Grid::GetRow(*item);
        if (Grid::GetColumn(*item) != 2 * column) continue;
        // Below the button for scrolling there is none in the first row.
        bool isNear = itemRow <= row || (row == HeaderRowCount && itemRow == row + 1);
        // Takes the lowest item at or above the row, and an item below it only until a better one
        // turns up. From row 5 into a column filled down to row 3, row 3 is chosen.
        if (isNear && (!nearest || (itemRow <= row && itemRow > Grid::GetRow(*nearest)) || Grid::GetRow(*nearest) > row)) {
            nearest = item;
        }
    }
    // A column without windows leaves the selection alone.
    if (nearest) ChangeValue(SelectedWindowProperty(), nearest->DockingWindow());
}

/// Through the tool windows, then through the documents, and around.
void StandardSwitcher::SelectInList(int direction) {
    // Built from the lists and not from the items, so windows scrolled out of view are reached
    // too; the change of selection then brings them into view.
    std::vector<Ref<DockingWindow>> windows;
    if (AreToolWindowsVisible()) windows.assign(ToolWindows().begin(), ToolWindows().end());
    if (AreDocumentsVisible()) windows.insert(windows.end(), Documents().begin(), Documents().end());
    auto place = std::ranges::find(windows, SelectedWindow());
    if (place == windows.end()) return;
    int count = static_cast<int>(windows.size());
    int index = static_cast<int>(place - windows.begin());
    // Up from the first of 3 windows gives (0 - 1 + 3) % 3 = 2, the last one. The count is not 0
    // here, as the selected window was found.
    ChangeValue(SelectedWindowProperty(), windows[(index + direction + count) % count]);
}

}  // namespace veltramond::docking
