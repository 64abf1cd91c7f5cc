/*
 * Checks two ways of searching the tree of a dock site: by a point, which yields the innermost
 * dock target there, and by type, which yields nodes with their parent and depth. Breadcrumbs, the
 * marks that a window leaves at its former places, are found by type as well.
 */
#include "veltramond/docking/tests/docking_test.h"

namespace veltramond::docking {
namespace {

using Hierarchy = DockingTest;

TEST_F(Hierarchy, FindsTheTargetUnderThePointer) {
    auto a = DockedTool(u"a", site, Side::Left);
    auto b = DockedTool(u"b", a, Side::Bottom);
    auto at = [&](Point point) {
        return HierarchyHelper::SearchHierarchyForDockTargetAtLocation(*site->PrimaryDockHost(), point);
    };
    EXPECT_EQ(at({100, 10}), a->ParentContainer());
    EXPECT_EQ(at({100, 790}), b->ParentContainer());
    EXPECT_EQ(at({500, 400}), mdiHost);
    EXPECT_EQ(at({500, 900}), nullptr);
    auto document = OpenDocument(u"doc");
    // The container of the document lies deeper than the MDI host and now wins at the same point.
    EXPECT_EQ(at({500, 400}), document->ParentContainer());
    b->ParentContainer()->SetVisibility(platform::Visibility::Collapsed);
    EXPECT_EQ(at({100, 790}), nullptr);
}

TEST_F(Hierarchy, IsSearchedFromAboveAndTheLatestPlacesFirst) {
    auto a = DockedTool(u"a", site, Side::Left);
    // The second window stays docked, so the container outlives the departure of the first.
    Tool(u"b")->Attach(a);
    a->AutoHide(Side::Left);
    a->Float();
    a->Close();
    auto places = HierarchyHelper::SearchHierarchy<DockingWindowBreadcrumb>(*site);
    ASSERT_EQ(places.size(), 3u);
    std::vector<DockingWindowState> states;
    for (const auto& place : places) {
        EXPECT_EQ(place.node->UniqueId(), a->UniqueId());
        states.push_back(std::dynamic_pointer_cast<IBreadcrumbContainer>(place.parentNode)->State());
    }
    using enum DockingWindowState;
    // Docking, hiding and floating left one breadcrumb each. Two read Docked, because floating
    // does not change the state of a tool window.
    EXPECT_EQ(states, (std::vector{Docked, AutoHide, Docked}));
    auto containers = HierarchyHelper::SearchHierarchy<ToolWindowContainer>(*site->PrimaryDockHost());
    ASSERT_EQ(containers.size(), 2u);
    EXPECT_EQ(containers[0].depth, 1);  // at the edge
    EXPECT_EQ(containers[1].depth, 2);
    EXPECT_NE(
        base::ToUtf8(site->ToHierarchyString()).find("\t\t\t\tBreadcrumb for ToolWindow (a)\n\t\t\t\tToolWindow (b)\n"),
        std::string::npos);
}

}  // namespace
}  // namespace veltramond::docking
