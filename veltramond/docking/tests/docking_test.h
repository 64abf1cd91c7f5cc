#pragma once

#include "veltramond/base/unicode.h"
#include "veltramond/docking/dock_site.h"
#include "veltramond/docking/layout/split_container.h"
#include "veltramond/docking/layout/standard_mdi_host.h"
#include "veltramond/docking/layout/tabbed_mdi_container.h"
#include "veltramond/docking/layout/tool_window_container.h"
#include "veltramond/docking/layout/workspace.h"
#include "veltramond/docking/logic/layout_change_processor.h"
#include "veltramond/docking/register_types.h"
#include "veltramond/platform/controls/text_box.h"
#include "veltramond/platform/windows/headless_host.h"
#include "veltramond/platform/windows/view_context.h"

#include <gtest/gtest.h>

namespace veltramond::docking {

/// A dock site with a place for documents, in a window without a screen. Each window shows a text box, and has one letter or
/// word as its title:
///
///     auto files = Tool(u"files");
///     files->Dock(site, Side::Left);
///     EXPECT_EQ(Layout(), "([files*] | <>)");
class DockingTest : public testing::Test {
protected:
    explicit DockingTest(Size size = {1000, 800}) : host(size) {
        site->SetAreNewTabsInsertedBeforeExistingTabs(false);
        workspace->SetContent(mdiHost);
        site->SetChild(workspace);
        host.SetContent(site);
    }

    /// Registered, and closed.
    Ref<ToolWindow> Tool(std::u16string title) {
        return ToolWindow::Create(site, title, title, nullptr, Make<platform::TextBox>());
    }
    /// Open.
    Ref<ToolWindow> DockedTool(std::u16string title, const Ref<IDockTarget>& target, Side side) {
        auto window = Tool(std::move(title));
        window->Dock(target, side);
        host.RunUntilIdle();
        return window;
    }
    Ref<DocumentWindow> Document(std::u16string title) {
        return DocumentWindow::Create(site, title, title, nullptr, Make<platform::TextBox>());
    }
    Ref<DocumentWindow> OpenDocument(std::u16string title) {
        auto window = Document(std::move(title));
        window->Activate();
        host.RunUntilIdle();
        return window;
    }

    /// A dock host's tree on one line: (side | by side), (above / below), [tool windows], {documents}, ~documents in
    /// frames~, <workspace>. A star follows the selected window, a dot stands for the place of one that is away. Auto-hidden
    /// containers come first, behind the first letter of their side.
    static std::string Layout(const DockHost& dockHost) {
        std::string text;
        for (auto side : {Side::Left, Side::Top, Side::Right, Side::Bottom}) {
            for (const auto& container : dockHost.AutoHideContainers(side)) {
                text += std::string(1, "LTRB"[static_cast<int>(side)]) + Describe(container.get()) + " ";
            }
        }
        return text + Describe(dockHost.Child().get());
    }
    std::string Layout() const { return Layout(*site->PrimaryDockHost()); }
    /// Of all floating hosts, the first one first.
    std::string FloatingLayout() const {
        std::string text;
        for (const auto& dockHost : site->FloatingDockHosts()) text += (text.empty() ? "" : " ") + Layout(*dockHost);
        return text;
    }

private:
    static std::string Describe(const Object* node) {
        if (auto* split = dynamic_cast<const SplitContainer*>(node)) {
            std::string text;
            const char* between = split->Orientation() == platform::Orientation::Horizontal ? " | " : " / ";
            for (const auto& child : const_cast<SplitContainer*>(split)->Children()) {
                text += (text.empty() ? "" : between) + Describe(child.get());
            }
            return "(" + text + ")";
        }
        if (auto* container = dynamic_cast<const DockingWindowContainerBase*>(node)) {
            std::string text;
            for (const auto& child : container->Children()) {
                auto window = std::dynamic_pointer_cast<DockingWindow>(child);
                text += text.empty() ? "" : " ";
                text += window ? base::ToUtf8(window->Title().value_or(u"?")) : ".";
                if (window && window == container->SelectedWindow()) text += "*";
            }
            bool holdsTools = dynamic_cast<const ToolWindowContainer*>(node);
            return holdsTools ? "[" + text + "]" : "{" + text + "}";
        }
        if (auto* workspace = dynamic_cast<const Workspace*>(node)) {
            return "<" + Describe(workspace->Content().Object().get()) + ">";
        }
        if (auto* mdiHost = dynamic_cast<const TabbedMdiHost*>(node)) return Describe(mdiHost->Child().get());
        if (auto* mdiHost = dynamic_cast<const StandardMdiHost*>(node)) {
            std::string text;
            for (const auto& window : mdiHost->Windows()) {
                text += (text.empty() ? "" : " ") + base::ToUtf8(*window->Title());
                if (window == mdiHost->PrimaryWindow()) text += "*";
            }
            return "~" + text + "~";
        }
        return node ? base::ToUtf8(node->GetType().Name()) : "";
    }

protected:
    // Before everything that asks for a type.
    const int types = (RegisterTypes(), 0);
    platform::HeadlessHost host;
    platform::ViewContext::Scope scope{host.View()};
    Ref<DockSite> site = Make<DockSite>();
    Ref<TabbedMdiHost> mdiHost = Make<TabbedMdiHost>();
    Ref<Workspace> workspace = Make<Workspace>();
};

}  // namespace veltramond::docking
