/*
 * Puts documents through tiling, cascading, docking, floating and a change of host, and compares
 * the resulting tree with a short text from the fixture. In these texts angle brackets hold the
 * MDI host, braces a tab container, a bar means side by side, a slash means one above the other,
 * and a star marks the selected tab. The order of calls matters within a test, because activation
 * decides which container takes the next document.
 */
#include "veltramond/docking/tests/docking_test.h"

namespace veltramond::docking {
namespace {

using Documents = DockingTest;

TEST_F(Documents, AreTiledAndCascaded) {
    struct Case {
        int documents;
        bool isHorizontal;
        int maxColumns;
        std::string layout;
    };
    // Five documents with room for four columns give two columns, and the last takes the
    // remainder: 0 and 1, then 2, 3 and 4. A limit of one column stacks all four documents.
    for (const auto& row : {
             Case{1, true, 4, "<{0*}>"},
             Case{2, true, 4, "<({0*} / {1*})>"},
             Case{4, true, 1, "<({0*} / {1*} / {2*} / {3*})>"},
             Case{4, false, 4, "<(({0*} | {1*}) / ({2*} | {3*}))>"},
             Case{5, true, 4, "<(({0*} / {1*}) | ({2*} / {3*} / {4*}))>"},
         }) {
        for (int i = 0; i < row.documents; ++i) OpenDocument(base::FromUtf8(std::to_string(i)));
        auto active = site->ActiveWindow();
        row.isHorizontal ? mdiHost->TileHorizontally(row.maxColumns) : mdiHost->TileVertically(row.maxColumns);
        EXPECT_EQ(Layout(), row.layout);
        EXPECT_EQ(site->ActiveWindow(), active);
        mdiHost->Cascade();
        EXPECT_EQ(mdiHost->GetDocuments().size(), static_cast<size_t>(row.documents));
        EXPECT_EQ(HierarchyHelper::FindAll<TabbedMdiContainer>(*mdiHost).size(), 1u);
        // Cascading puts the active document first, whatever its number was.
        EXPECT_EQ(mdiHost->GetDocuments().front(), active);
        // The next row counts its documents from 0 again, so it needs an empty host.
        LayoutChangeProcessor(*site).ClearLayout(true, true);
    }
}

TEST_F(Documents, GoAlongWhenTheirHostIsReplaced) {
    auto one = OpenDocument(u"one");
    auto two = OpenDocument(u"two");
    one->Activate();
    auto next = Make<TabbedMdiHost>();
    workspace->SetContent(next);
    EXPECT_EQ(Layout(), "<{one* two}>");
    EXPECT_EQ(next->PrimaryWindow(), one);
    EXPECT_EQ(mdiHost->GetDockHost(), nullptr);
    EXPECT_TRUE(two->IsOpen());
    // A text cannot hold documents, so they close instead of moving on.
    workspace->SetContent(u"Something else");
    EXPECT_FALSE(one->IsOpen());
    EXPECT_FALSE(site->ActiveWindow());
}

TEST_F(Documents, KnowTheOneInFront) {
    EXPECT_TRUE(mdiHost->IsEmpty());
    auto one = OpenDocument(u"one");
    auto two = OpenDocument(u"two");
    two->Dock(one, Side::Right);
    EXPECT_EQ(Layout(), "<({one*} | {two*})>");
    EXPECT_EQ(mdiHost->PrimaryWindow(), two);
    EXPECT_FALSE(mdiHost->IsEmpty());
    DockedTool(u"tool", site, Side::Left)->Activate();
    EXPECT_EQ(mdiHost->PrimaryWindow(), two);
    one->Activate();
    EXPECT_EQ(mdiHost->PrimaryWindow(), one);
    // New ones come to the one in front.
    OpenDocument(u"three");
    EXPECT_EQ(Layout(), "([tool*] | <({one three*} | {two*})>)");
    // The move goes from the first container to the second. From there it fails, as the search
    // does not wrap around.
    EXPECT_TRUE(site->PrimaryDocument()->MoveToNextContainer());
    EXPECT_EQ(Layout(), "([tool*] | <({one*} | {two three*})>)");
    EXPECT_FALSE(site->PrimaryDocument()->MoveToNextContainer());
}

TEST_F(Documents, FloatAsDocumentsWithTheSettingsOfTheMainOnes) {
    auto one = OpenDocument(u"one");
    OpenDocument(u"two");
    one->Float();
    EXPECT_EQ(FloatingLayout(), "<{one*}>");
    EXPECT_EQ(one->State(), DockingWindowState::Document);
    auto floating = std::static_pointer_cast<TabbedMdiHost>(one->GetDockHost()->MdiHost());
    mdiHost->SetTabStripPlacement(Side::Bottom);
    EXPECT_EQ(floating->TabStripPlacement(), Side::Bottom);
    // While attached, the floating host follows the main one to Bottom. Detached, it falls back to
    // Top.
    floating->DetachFromPrimaryDockHost();
    EXPECT_EQ(floating->TabStripPlacement(), Side::Top);
    one->MoveToMdi(site->PrimaryDockHost().get());
    EXPECT_EQ(Layout(), "<{one* two}>");
}

}  // namespace
}  // namespace veltramond::docking
