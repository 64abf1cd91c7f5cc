/*
 * Moves tool windows and documents around a live dock site and compares the resulting tree,
 * written as one line of text, with the expected one. In that text square brackets hold docked
 * tool windows, braces hold document tabs, and angle brackets mark the workspace. A bar splits
 * side by side and a slash one above the other. A star marks the selected tab, and a dot is the
 * place kept for a window that is now elsewhere.
 */
#include "veltramond/docking/tests/docking_test.h"

namespace veltramond::docking {
namespace {

using DockingPlaces = DockingTest;

TEST_F(DockingPlaces, GoBesideAnythingOnAnySide) {
    auto a = DockedTool(u"a", site, Side::Left);
    auto document = OpenDocument(u"doc");
    ASSERT_EQ(Layout(), "([a*] | <{doc*}>)");
    struct Case {
        Ref<IDockTarget> target;
        Side side;
        std::string layout;
    };
    // The target decides how far out the split happens. On the right of the site, t joins the
    // existing row as its last part, while at the bottom of the dock host it wraps the whole row
    // in a new vertical split. Beside a document it becomes a document tab inside the workspace.
    for (const auto& row : {
             Case{a, Side::Left, "([t*] | [a*] | <{doc*}>)"},
             Case{a, Side::Right, "([a*] | [t*] | <{doc*}>)"},
             Case{a, Side::Top, "(([t*] / [a*]) | <{doc*}>)"},
             Case{a->ParentContainer(), Side::Bottom, "(([a*] / [t*]) | <{doc*}>)"},
             Case{site, Side::Right, "([a*] | <{doc*}> | [t*])"},
             Case{site->PrimaryDockHost(), Side::Bottom, "(([a*] | <{doc*}>) / [t*])"},
             Case{workspace, Side::Top, "([a*] | ([t*] / <{doc*}>))"},
             Case{mdiHost, Side::Left, "([a*] | [t*] | <{doc*}>)"},
             Case{document, Side::Right, "([a*] | <({doc*} | {t*})>)"},
             Case{document, Side::Top, "([a*] | <({t*} / {doc*})>)"},
         }) {
        auto window = DockedTool(u"t", row.target, row.side);
        EXPECT_EQ(Layout(), row.layout);
        // Each row expects the plain starting tree, so the window and the split made for it must
        // be gone before the next one.
        window->Destroy();
        host.RunUntilIdle();
        EXPECT_EQ(Layout(), "([a*] | <{doc*}>)");  // nothing is left behind
    }
}

TEST_F(DockingPlaces, PartFromTheirNeighbours) {
    auto a = DockedTool(u"a", site, Side::Left);
    Tool(u"b")->Attach(a);
    auto one = OpenDocument(u"one");
    OpenDocument(u"two");
    // In the first pass a leaves b, and one leaves two. Docking one at its own container, where it
    // is by then alone, changes nothing, nor does the whole second pass.
    for (int again = 0; again < 2; ++again) {  // alone, they stay
        a->Dock(a, Side::Bottom);
        one->Dock(one, Side::Right);
        one->Dock(one->ParentContainer(), Side::Left);
        EXPECT_EQ(Layout(), "(([b*] / [a*]) | <({two*} | {one*})>)");
    }
    site->SetMdiKind(MdiKind::Standard);
    const auto before = Layout();
    one->Dock(one, Side::Left);
    EXPECT_EQ(Layout(), before);
}

TEST_F(DockingPlaces, BecomeTabsInTheirOrder) {
    auto a = DockedTool(u"a", site, Side::Left);
    std::vector<Ref<DockingWindow>> more{Tool(u"b"), Tool(u"c"), Tool(u"d")};
    // The three go in behind a in the order of the list, and the first of them is selected.
    LayoutChangeProcessor(*site).Dock(more, DockingWindowState::Docked, a);
    EXPECT_EQ(Layout(), "([a b* c d] | <>)");
    std::static_pointer_cast<ToolWindow>(more[0])->Attach(OpenDocument(u"doc"));
    EXPECT_EQ(Layout(), "([a . c* d] | <{doc b*}>)");
    EXPECT_EQ(more[0]->State(), DockingWindowState::Document);
    site->SetAreNewTabsInsertedBeforeExistingTabs(true);
    Tool(u"e")->Attach(a);
    EXPECT_EQ(Layout(), "([e a . c* d] | <{doc b*}>)");
    // The dot of b takes part in the order: c goes to the front, a to the end, and the dot stays
    // between e and d.
    more[1]->MoveToFirst();
    a->MoveToLast();
    EXPECT_EQ(Layout(), "([c* e . d a] | <{doc b*}>)");
}

TEST_F(DockingPlaces, AreFoundAgain) {
    auto a = DockedTool(u"a", site, Side::Left);
    auto b = DockedTool(u"b", a, Side::Bottom);
    auto c = Tool(u"c");
    c->Attach(a);
    auto one = OpenDocument(u"one");
    auto two = OpenDocument(u"two");
    // A document must outlive Close here, because Activate has to reopen the same object.
    site->SetAreDocumentWindowsDestroyedOnClose(false);
    const auto before = Layout();
    for (const auto& window : std::vector<Ref<DockingWindow>>{a, b, c, one, two}) {
        // The selected tabs change from round to round, so the rounds compare sizes; the tree is
        // compared once, after the loop.
        auto size = window->ParentContainer()->RenderSize();
        EXPECT_TRUE(window->Close());
        host.RunUntilIdle();
        EXPECT_FALSE(window->IsOpen());
        window->Activate();
        host.RunUntilIdle();
        EXPECT_EQ(window->ParentContainer()->RenderSize(), size) << Layout();
    }
    a->Activate();
    one->Activate();
    EXPECT_EQ(Layout(), "(([a* c] / [b*]) | <{one* two}>)") << before;

    // Also the place at an edge and the one in a floating window.
    b->AutoHide(Side::Right);
    EXPECT_EQ(Layout(), "R[b*] (([a* c] / [.]) | <{one* two}>)");
    b->Close();
    b->Open();
    EXPECT_EQ(b->AutoHideSide(), Side::Right);
    b->Dock();
    EXPECT_EQ(Layout(), "R[.] (([a* c] / [b*]) | <{one* two}>)");
    b->Float();
    auto floating = b->GetDockHost();
    b->Dock();
    b->Float();
    // The floating host is remembered while b is docked, so the second Float returns to it instead
    // of making another.
    EXPECT_EQ(b->GetDockHost(), floating);
    b->Close();
    b->Open();
    EXPECT_EQ(b->GetDockHost(), floating);
}

TEST_F(DockingPlaces, ComeFromHandlersAndGroupsWhenNobodyRemembersOne) {
    auto a = DockedTool(u"a", site, Side::Left);
    auto b = Tool(u"b");
    b->SetWindowGroupName(u"group");
    b->Dock(site, Side::Right);
    auto grouped = Tool(u"g");
    grouped->SetWindowGroupName(u"group");
    grouped->Open();
    EXPECT_EQ(grouped->ParentContainer(), b->ParentContainer());

    auto left = Tool(u"l");
    left->SetDefaultDockSide(Side::Left);
    left->Open();
    EXPECT_EQ(left->ParentContainer(), a->ParentContainer());

    // The subscription lasts as long as this variable, so it must be held until t has opened.
    auto asked = site->WindowDefaultLocationRequested().Subscribe([&](auto&, auto& arguments) {
        arguments.target = a;
        arguments.side = Side::Top;
    });
    Tool(u"t")->Open();
    EXPECT_EQ(Layout(), "(([t*] / [a* l]) | <> | [b* g])");
}

TEST_F(DockingPlaces, StayWhenThereIsNoOther) {
    auto a = DockedTool(u"a", site, Side::Left);
    auto b = Tool(u"b");
    b->Attach(a);
    workspace->SetContent(nullptr);
    const auto before = Layout();
    EXPECT_THROW(a->MoveToMdi(), base::InvalidOperationException);
    EXPECT_EQ(Layout(), before);
    EXPECT_TRUE(a->IsOpen());
    EXPECT_EQ(a->State(), DockingWindowState::Docked);

    // A handler that throws is one of many ways out.
    {
        auto asked = site->WindowDefaultLocationRequested().Subscribe(
            [&](auto&, auto&) { throw base::FormatException(u"No place"); });
        EXPECT_THROW(a->AutoHide(Side::Left), base::FormatException);
    }
    EXPECT_EQ(Layout(), before);
    // The exception must also end the layout change that AutoHide began; the same call then
    // succeeds once the handler is gone.
    EXPECT_FALSE(site->PrimaryDockHost()->IsInLayoutChange());
    a->AutoHide(Side::Left);
    EXPECT_EQ(a->State(), DockingWindowState::AutoHide);
}

}  // namespace
}  // namespace veltramond::docking
