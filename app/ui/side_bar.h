#pragma once

#include "app/ui/editor_page_view_model.h"
#include "platform/controls/toggle_button.h"
#include "platform/elements/content_control.h"

#include <functional>
#include <map>

namespace veltramond::app {

/// One of the tabs at the window's edge. Its content is the icon's outline.
class SideBarTab : public platform::ToggleButton {
    CLASS(SideBarTab, platform::ToggleButton)
};

/// A strip of tabs at the window's edge and, beside it, the side bar whose tab is chosen. Its content stands in the strip
/// below the tabs. Template parts: "PART_Pane", "PART_Title", "PART_View", "PART_Tabs", "PART_SecondaryTabs".
class SideBar : public platform::ContentControl {
    CLASS(SideBar, platform::ContentControl)
public:
    struct Page {
        SideBarKind kind;
        std::u16string title;
        std::u16string toolTip;
        std::u16string icon;
        /// Stands at the lower end of the strip.
        bool isSecondary = false;
        /// Called when the page is first shown.
        std::function<base::Ref<platform::FrameworkElement>()> makeView;
    };
    void Add(Page page);

    /// Whose page was shown last; the pane may be hidden.
    SideBarKind Kind() const { return kind; }
    void SetKind(SideBarKind value);
    PROPERTY(bool, IsPaneOpen)
    /// Null for a page that was never shown.
    base::Ref<platform::FrameworkElement> ViewOf(SideBarKind kind) const;

    /// Another page is shown, or none.
    base::Event<SideBar&, std::nullptr_t>& Changed() { return changed; }

protected:
    void OnApplyTemplate() override;

private:
    struct Entry {
        Page page;
        base::Ref<SideBarTab> tab;
        base::Ref<platform::FrameworkElement> view;
        base::Subscription clicked;
    };

    void OnIsPaneOpenChanged() { Update(); }
    void OnTabClick(SideBarKind clicked);
    void Update();

    std::vector<Entry> entries;
    SideBarKind kind = SideBarKind::None;
    base::Event<SideBar&, std::nullptr_t> changed;
};

}  // namespace veltramond::app
