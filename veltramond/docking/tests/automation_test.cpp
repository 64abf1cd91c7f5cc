/*
 * Checks what automation clients get from docking windows: peers found by walking down from the
 * dock site or the switcher, their names and ids, and the patterns that act on a window. The tests
 * act through a pattern and then compare the state of the site or the switcher itself.
 */
#include "veltramond/docking/automation/switcher_automation_peers.h"
#include "veltramond/docking/tests/docking_test.h"

namespace veltramond::docking {
namespace {

using platform::AutomationControlType;
using platform::AutomationPeer;

class AutomationTest : public DockingTest {
protected:
    /// The first one in the tree of peers that says this of itself.
    static Ref<AutomationPeer> Find(const Ref<AutomationPeer>& root, std::u16string_view localizedControlType) {
        // Depth first, and a peer before its children: with several of one type, the first branch
        // that has one wins.
        if (root->GetLocalizedControlType() == localizedControlType) return root;
        for (const auto& child : root->GetChildren()) {
            if (auto found = Find(child, localizedControlType)) return found;
        }
        return nullptr;
    }
    Ref<AutomationPeer> Find(std::u16string_view localizedControlType) {
        return Find(site->GetOrCreateAutomationPeer(), localizedControlType);
    }
};

TEST_F(AutomationTest, LeadsFromTheDockSiteToEachWindow) {
    auto document = OpenDocument(u"doc");
    auto files = DockedTool(u"files", site, Side::Left);
    auto hidden = DockedTool(u"hidden", site, Side::Right);
    hidden->AutoHide(Side::Right);
    host.RunUntilIdle();
    for (auto type : {u"dock site", u"dock host", u"split container", u"workspace", u"tool window container",
                      u"tabbed MDI container", u"document window", u"auto-hide tab group", u"auto-hide tab item"}) {
        EXPECT_TRUE(Find(type)) << base::ToUtf8(type);
    }
    // The id is a path through the parents, so a level renamed above the container changes it.
    EXPECT_EQ(Find(u"tool window container")->GetAutomationId(),
              u"DockSite.PART_DockHost__SplitContainer[0]__ToolWindowContainer");
    auto tab = Find(u"auto-hide tab item");
    EXPECT_EQ(tab->GetName(), u"hidden");
    EXPECT_EQ(tab->GetAutomationId(), u"DockSite.PART_DockHost.RightAutoHideTabGroup[0].AutoHideTabItem[0]");
    // Asked before and after, so that the popup is known to come from the invocation.
    EXPECT_FALSE(Find(u"auto-hide popup panel"));
    tab->GetPattern<platform::IInvokeProvider>()->Invoke();
    host.Advance(std::chrono::milliseconds(300));
    EXPECT_EQ(site->ActiveWindow(), hidden);
    EXPECT_TRUE(Find(u"auto-hide popup panel"));
    Find(u"document window")->GetPattern<platform::IInvokeProvider>()->Invoke();
    EXPECT_EQ(site->ActiveWindow(), document);
}

TEST_F(AutomationTest, ChoosesInTheSwitcher) {
    auto one = OpenDocument(u"one");
    OpenDocument(u"two");
    host.KeyDown(platform::VirtualKey::LeftControl);
    host.KeyDown(platform::VirtualKey::Tab);
    auto switcher = base::As<StandardSwitcher>(site->Switcher());
    auto peer = switcher->GetOrCreateAutomationPeer();
    EXPECT_EQ(peer->GetName(), u"Switcher");
    ASSERT_EQ(peer->GetChildren().size(), 2u);
    auto selection = peer->GetPattern<platform::ISelectionProvider>()->GetSelection();
    ASSERT_EQ(selection.size(), 1u);
    // The peers list the latest window first, but Ctrl+Tab begins at the one before it: "two" was
    // opened last, so "one" is selected.
    EXPECT_EQ(selection[0]->GetName(), u"one");
    // Selecting through the peer must move the switcher itself, while Ctrl is still down.
    peer->GetChildren()[0]->GetPattern<platform::ISelectionItemProvider>()->Select();
    EXPECT_EQ(*switcher->SelectedWindow()->Title(), u"two");
    host.KeyUp(platform::VirtualKey::LeftControl);
}

}  // namespace
}  // namespace veltramond::docking
