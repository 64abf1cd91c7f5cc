/*
 * Shows one of several pages in a pane, chosen by tabs. Clicks, SetKind and the template all lead
 * to Update, which brings pane, tabs and title in line with kind and IsPaneOpen. Pages must be
 * added before the template is applied, since only then are their tabs put into the panels.
 */
#include "app/ui/side_bar.h"

#include "platform/controls/tool_tip_service.h"
#include "platform/elements/border.h"
#include "platform/elements/stack_panel.h"
#include "platform/elements/text_block.h"

#include <algorithm>
#include <utility>

namespace veltramond::app {

DEFINE_PROPERTY(SideBar, IsPaneOpen, true, platform::Affects::Nothing, &SideBar::OnIsPaneOpenChanged)

void SideBar::Add(Page page) {
    auto tab = base::Make<SideBarTab>();
    tab->SetContent(page.icon);
    platform::ToolTipService::SetToolTip(*tab, base::Value(page.toolTip));
    platform::ToolTipService::SetPlacement(*tab, platform::PlacementMode::Left);
    // The kind is copied into the handler, because page is moved away on the next line.
    auto clicked = tab->Click().Subscribe([this, kind = page.kind](auto&, auto) { OnTabClick(kind); });
    entries.push_back({std::move(page), std::move(tab), nullptr, std::move(clicked)});
}

void SideBar::SetKind(SideBarKind value) {
    if (std::exchange(kind, value) != value) Update();
}

// Null for an unknown kind, and also for a page that has not been shown yet.
base::Ref<platform::FrameworkElement> SideBar::ViewOf(SideBarKind wanted) const {
    auto entry = std::ranges::find(entries, wanted, [](const Entry& each) { return each.page.kind; });
    return entry == entries.end() ? nullptr : entry->view;
}

void SideBar::OnTabClick(SideBarKind clicked) {
    // The tab of the open page closes it.
    bool isOpen = IsPaneOpen() && kind == clicked;
    kind = clicked;
    SetIsPaneOpen(!isOpen);
    // From one open page to another IsPaneOpen stays true, so the property has no change to report
    // and Update must be called here.
    Update();
}

void SideBar::OnApplyTemplate() {
    ContentControl::OnApplyTemplate();
    auto tabs = GetTemplateChild<platform::StackPanel>(u"PART_Tabs");
    auto secondaryTabs = GetTemplateChild<platform::StackPanel>(u"PART_SecondaryTabs");
    for (const auto& entry : entries) {
        const auto& panel = entry.page.isSecondary ? secondaryTabs : tabs;
        if (panel) panel->Children().Add(entry.tab);
    }
    Update();
}

void SideBar::Update() {
    auto pane = GetTemplateChild<platform::FrameworkElement>(u"PART_Pane");
    auto view = GetTemplateChild<platform::Border>(u"PART_View");
    if (!pane || !view) return;
    pane->SetVisibility(IsPaneOpen() ? platform::Visibility::Visible : platform::Visibility::Collapsed);
    for (auto& entry : entries) {
        bool isShown = IsPaneOpen() && entry.page.kind == kind;
        entry.tab->SetIsChecked(isShown);
        if (!isShown) continue;
        // A view is made when its page is first shown and then kept, so it still has its state
        // when its tab is chosen again.
        if (!entry.view) entry.view = entry.page.makeView();
        view->SetChild(entry.view);
        if (auto title = GetTemplateChild<platform::TextBlock>(u"PART_Title")) title->SetText(entry.page.title);
    }
    changed.Raise(*this, nullptr);
}

}  // namespace veltramond::app
