/*
 * Drives a dock site whose documents stand in overlapping frames, and compares the bounds, states
 * and layout text that result. A document keeps its own StandardMdiBounds and window state, while
 * the Bounds of its frame tell where it stands on the canvas, and the tests hold the two against
 * each other. Many checks of a frame come after the host has run until idle, which gives layout
 * the time to carry a change over. The later tests put another MDI host, or a whole page built
 * from markup, in place of what the fixture made.
 */
#include "veltramond/docking/frames/standard_mdi_window_control.h"
#include "veltramond/docking/serialization/dock_site_layout_serializer.h"
#include "veltramond/docking/tests/docking_test.h"
#include "veltramond/platform/elements/canvas.h"
#include "veltramond/platform/elements/content_presenter.h"
#include "veltramond/platform/elements/visual_tree_helper.h"
#include "veltramond/platform/markup/markup.h"

namespace veltramond::docking {
namespace {

/// Documents in frames, on a canvas of 1000 by 800.
class StandardMdi : public DockingTest {
protected:
    // The kind is set before the host is fetched, since the cast needs a site that already has a
    // standard host. The idle run lets layout give the canvas its 1000 by 800.
    StandardMdi() {
        site->SetMdiKind(MdiKind::Standard);
        documents = base::As<StandardMdiHost>(site->PrimaryMdiHost());
        host.RunUntilIdle();
    }
    Ref<StandardMdiWindowControl> FrameOf(const DockingWindow& window) {
        return base::As<StandardMdiWindowControl>(window.ParentActiveContainer());
    }

    Ref<StandardMdiHost> documents;
};

TEST_F(StandardMdi, CascadesNewDocuments) {
    ASSERT_EQ(documents->GetCanvasSize(), Size(1000, 800));
    for (int i = 0; i < 9; ++i) {
        // The step wraps after eight documents: i = 7 gives 2 + 266 = 268, and i = 8 starts again
        // at 2. The size fits the same steps, as 1000 - 7 * 38 = 734 and 800 - 7 * 38 = 534.
        double place = 2 + i % 8 * 38;
        auto document = OpenDocument(u"document");
        EXPECT_EQ(document->StandardMdiBounds(), Rect(place, place, 734, 534)) << i;
        ASSERT_TRUE(FrameOf(*document));
        EXPECT_EQ(FrameOf(*document)->Bounds(), document->StandardMdiBounds());
        EXPECT_EQ(documents->PrimaryWindow(), document);
    }
    // The latest one on top, and the one before it below.
    documents->GetDocuments()[3]->Activate();
    // Nine documents are laid out from the back to the front, so the order is 0, 1, 2, 4, 5, 6, 7,
    // 8, 3. Document 8 gets step 7, and document 3 gets step 8, which wraps to 2.
    documents->Cascade();
    EXPECT_EQ(documents->GetDocuments()[3]->StandardMdiBounds().x, 2);
    EXPECT_EQ(documents->GetDocuments()[8]->StandardMdiBounds().x, 2 + 7 * 38);
}

TEST_F(StandardMdi, HoldsDocumentsThatCannotFloat) {
    auto document = OpenDocument(u"document");
    // The request is dropped without an error: the property still reads false and the document
    // stays in its host.
    document->SetIsFloating(true);
    EXPECT_FALSE(document->IsFloating());
    EXPECT_EQ(Layout(), "<~document*~>");
}

TEST_F(StandardMdi, LocksTheFrameOfWhatCannotBeEdited) {
    auto document = OpenDocument(u"document");
    // Runs until idle first, so that a change of IsReadOnly has reached the layout. The presenter
    // is part of the frame in both states, so its width tells whether the lock shows, not whether
    // it can be found.
    auto isLockVisible = [&] {
        host.RunUntilIdle();
        auto lock = platform::VisualTreeHelper::GetDescendant<platform::ContentPresenter>(
            *FrameOf(*document), [](const auto& each) { return each.Name() == u"ReadOnlyContent"; });
        return lock->ActualWidth() > 0;
    };
    EXPECT_FALSE(isLockVisible());
    document->SetIsReadOnly(true);
    EXPECT_TRUE(isLockVisible());
}

TEST_F(StandardMdi, TilesDocuments) {
    std::vector<Ref<DocumentWindow>> opened;
    for (int i = 0; i < 5; ++i) opened.push_back(OpenDocument(u"document"));
    site->TileDocumentsVertically();
    // Five documents make a row of two and a row of three. A third of 1000 is cut to 333, and the
    // last one takes the remaining 334, so no strip of the canvas is left over.
    const Rect rows[] = {
        {0, 0, 500, 400}, {500, 0, 500, 400}, {0, 400, 333, 400}, {333, 400, 333, 400}, {666, 400, 334, 400}};
    for (int i = 0; i < 5; ++i) EXPECT_EQ(opened[i]->StandardMdiBounds(), rows[i]) << i;
    site->TileDocumentsHorizontally();
    // The same split in columns: two documents of 400 in the first, three in the second. A third
    // of 800 is cut to 266, so the last begins at 532 and gets 268.
    EXPECT_EQ(opened[1]->StandardMdiBounds(), Rect(0, 400, 500, 400));
    EXPECT_EQ(opened[4]->StandardMdiBounds(), Rect(500, 532, 500, 268));
}

TEST_F(StandardMdi, KeepsMinimizedDocumentsAtTheLowerEdge) {
    auto one = OpenDocument(u"one");
    auto two = OpenDocument(u"two");
    auto three = OpenDocument(u"three");
    documents->MinimizePrimaryWindow();
    host.RunUntilIdle();
    // The minimized window was three, the latest one opened. Activity passes to the document used
    // before it.
    EXPECT_EQ(site->ActiveWindow(), two);
    two->SetStandardMdiWindowState(WindowState::Minimized);
    host.RunUntilIdle();
    // The height is measured and not written down, since it comes from the look of the frame.
    double height = FrameOf(*two)->ActualHeight();
    // Minimized frames are 200 wide and line up from the left in the order in which they were
    // minimized: three, then two.
    EXPECT_EQ(FrameOf(*three)->Bounds(), Rect(0, 800 - height, 200, height));
    EXPECT_EQ(FrameOf(*two)->Bounds(), Rect(200, 800 - height, 200, height));
    host.Resize({1000, 500});
    EXPECT_EQ(FrameOf(*two)->Top(), 500 - height);
    one->SetStandardMdiWindowState(WindowState::Minimized);
    host.RunUntilIdle();
    host.Resize({500, 500});
    // Three frames of 200 need 600, more than the 500 there are, so a second row is made and three
    // moves up by one height.
    documents->ArrangeMinimizedWindows();
    EXPECT_EQ(FrameOf(*three)->Bounds(), Rect(0, 500 - 2 * height, 200, height));
    // A restored frame takes its place from the bounds of its document again, not from the row at
    // the lower edge.
    two->SetStandardMdiWindowState(WindowState::Normal);
    host.RunUntilIdle();
    EXPECT_EQ(FrameOf(*two)->Bounds(), two->StandardMdiBounds());
}

TEST_F(StandardMdi, MaximizesWhateverComesToTheFront) {
    auto one = OpenDocument(u"one");
    auto two = OpenDocument(u"two");
    documents->MaximizePrimaryWindowCommand()->Execute();
    // Being maximized belongs to the host as a whole. The command was given for two, yet one is
    // maximized as well when it is activated below.
    EXPECT_TRUE(documents->AreWindowsMaximized());
    EXPECT_FALSE(documents->IsExternalMaximizedUIRequired());
    // Without visible frames there are no title bar buttons on the documents, and the host then
    // reports that somebody else has to show them.
    documents->SetAreMaximizedWindowFramesVisible(false);
    EXPECT_TRUE(documents->IsExternalMaximizedUIRequired());
    one->Activate();
    host.RunUntilIdle();
    EXPECT_EQ(one->StandardMdiWindowState(), WindowState::Maximized);
    EXPECT_EQ(FrameOf(*one)->Bounds().Size(), documents->GetCanvasSize());
    EXPECT_GT(platform::Canvas::GetZIndex(*FrameOf(*one)), platform::Canvas::GetZIndex(*FrameOf(*two)));
    // Restoring acts on one, the primary window, but two returns to its normal state and bounds
    // too.
    documents->RestorePrimaryWindow();
    host.RunUntilIdle();
    EXPECT_EQ(two->StandardMdiWindowState(), WindowState::Normal);
    EXPECT_EQ(FrameOf(*two)->Bounds(), two->StandardMdiBounds());
    documents->ClosePrimaryWindow();
    EXPECT_EQ(Layout(), "<~two*~>");
    EXPECT_EQ(site->ActiveWindow(), two);
}

/// A program reads the layout of the last run before it shows its window.
TEST_F(StandardMdi, StandsAsItDidWhenTheLayoutWasSaved) {
    // The settings are pasted in as attributes of the host. The ids are the same in each page, so
    // a layout saved from one page can be applied to another.
    auto build = [](const char* settings) {
        auto page = platform::Markup::Build<DockSite>(std::string(R"(
            <DockSite xmlns="docking"><Workspace><StandardMdiHost )") +
                                                      settings + R"(>
                <DocumentWindow Title="a" SerializationId="a"/>
                <DocumentWindow Title="b" SerializationId="b"/>
                <DocumentWindow Title="c" SerializationId="c"/>
            </StandardMdiHost></Workspace></DockSite>)");
        return page;
    };
    // Writes a page as text: title, number of the state, a star for the primary window, then x, y,
    // width and height cut to whole numbers. The second that passes first lets layout settle, so
    // two texts can be compared.
    auto tell = [this](DockSite& shown) {
        host.Advance(std::chrono::seconds(1));
        auto mdiHost = base::As<StandardMdiHost>(shown.PrimaryMdiHost());
        std::string text = mdiHost->AreWindowsMaximized() ? "maximized " : "";
        for (const auto& window : mdiHost->Windows()) {
            auto bounds = FrameOf(*window)->Bounds();
            text += base::ToUtf8(*window->Title()) + std::to_string(static_cast<int>(window->StandardMdiWindowState())) +
                    (window == mdiHost->PrimaryWindow() ? "*" : "");
            for (double each : {bounds.x, bounds.y, bounds.width, bounds.height})
                text += " " + std::to_string(static_cast<int>(each));
            text += "; ";
        }
        return text;
    };
    auto serializer = Make<DockSiteLayoutSerializer>();
    serializer->SetSerializationBehavior(DockSiteSerializationBehavior::All);

    auto former = build("");
    host.SetContent(former);
    EXPECT_EQ(tell(*former), "a0 2 2 734 534; b0 40 40 734 534; c0* 78 78 734 534; ");
    auto window = [](DockSite& shown, int index) { return shown.DocumentWindows()[index]; };
    // One document with a place of its own and one minimized, so that the saved layout differs
    // from what a new page would do by itself.
    window(*former, 0)->SetStandardMdiBounds({300, 50, 400, 300});
    window(*former, 1)->SetStandardMdiWindowState(WindowState::Minimized);
    for (bool isMaximized : {false, true}) {
        if (isMaximized) window(*former, 2)->SetStandardMdiWindowState(WindowState::Maximized);
        const auto saved = tell(*former);
        // The new page asks for maximized windows. In the first round the loaded layout says
        // otherwise and has to win.
        auto next = build("AreWindowsMaximized='True'");
        serializer->LoadFromText(serializer->SaveToText(*former), *next);
        host.SetContent(next);
        EXPECT_EQ(tell(*next), saved);
        // The former page is shown again, because the next round changes it and reads its frames.
        host.SetContent(former);
    }

    // With no layout loaded, the attribute alone maximizes the latest document, and then the one
    // that is activated.
    auto maximized = build("AreWindowsMaximized='True'");
    host.SetContent(maximized);
    EXPECT_TRUE(tell(*maximized).ends_with("c2* 0 0 1000 800; ")) << tell(*maximized);
    window(*maximized, 0)->Activate();
    EXPECT_TRUE(tell(*maximized).starts_with("maximized a2* 0 0 1000 800; ")) << tell(*maximized);
}

/// A program that places its documents itself may do so before it shows its window.
TEST_F(StandardMdi, LeavesDocumentsWhereTheProgramPutsThem) {
    constexpr double automatic = std::numeric_limits<double>::quiet_NaN();
    // A size at the origin is a place, and so is a position with an automatic size. Only the
    // rectangle of zeros and the empty one count as no place, and those documents start at 2, 2.
    for (const auto& [given, isPlace] : {std::pair(Rect(300, 50, 400, 300), true), std::pair(Rect(0, 0, 300, 200), true),
                                         std::pair(Rect(100, 90, automatic, automatic), true),
                                         std::pair(Rect(0, 0, 0, 0), false), std::pair(Rect::Empty, false)}) {
        auto page = platform::Markup::Build<DockSite>(R"(
            <DockSite xmlns="docking" xmlns:x="markup"><Workspace><StandardMdiHost IsAutoCascadeEnabled="False">
                <DocumentWindow x:Name="a"/><DocumentWindow x:Name="b"/>
            </StandardMdiHost></Workspace></DockSite>)");
        auto a = platform::Markup::FindName<DocumentWindow>(*page, u"a");
        a->SetStandardMdiBounds(given);
        host.SetContent(page);
        host.RunUntilIdle();
        EXPECT_EQ(a->StandardMdiBounds().Position(), isPlace ? given.Position() : Point(2, 2));
        // NaN is unequal even to itself, so an automatic size cannot be compared with what was
        // given.
        if (isPlace && !std::isnan(given.width)) {
            EXPECT_EQ(a->StandardMdiBounds().Size(), given.Size());
        }
        EXPECT_EQ(platform::Markup::FindName<DocumentWindow>(*page, u"b")->StandardMdiBounds().width, 734);
    }
}

/// Nobody has used the tabs yet: the title bar of each document can be seen all the same.
TEST_F(StandardMdi, CascadesWhatStoodInTabs) {
    site->SetMdiKind(MdiKind::Tabbed);
    for (const char16_t* title : {u"a", u"b", u"c"}) Document(title)->Open();
    host.RunUntilIdle();
    site->SetMdiKind(MdiKind::Standard);
    host.RunUntilIdle();
    // The host is asked for again, as the kind has changed twice since the fixture stored its own.
    auto frames = base::As<StandardMdiHost>(site->PrimaryMdiHost())->GetMdiWindows();
    ASSERT_EQ(frames.size(), 3u);
    // Sorted from back to front, each frame must stand 38 lower than the one behind it. In another
    // order a frame in front could hide a title bar.
    std::ranges::sort(frames, {}, [](const auto& frame) { return platform::Canvas::GetZIndex(*frame); });
    for (size_t i = 0; i < 3; ++i) EXPECT_EQ(frames[i]->Top(), 2 + 38.0 * static_cast<double>(i));
}

/// Also before the first frame is made.
TEST_F(StandardMdi, LetsDocumentsGoElsewhere) {
    workspace->SetContent(nullptr);
    auto next = Make<StandardMdiHost>();
    workspace->SetContent(next);
    auto one = Document(u"one");
    auto two = Document(u"two");
    auto tool = Tool(u"tool");
    for (const Ref<DockingWindow>& window : {Ref<DockingWindow>(one), Ref<DockingWindow>(two)}) window->Open();
    // A tool window can join the documents as a frame. When it docks again, two becomes the
    // primary document, while the tool keeps a star in its own container.
    tool->Attach(one);
    EXPECT_EQ(Layout(), "<~one two tool*~>");
    tool->Dock();
    EXPECT_EQ(Layout(), "(<~one two*~> | [tool*])");
    one->Close();
    EXPECT_EQ(Layout(), "(<~two*~> | [tool*])");
    site->SetMdiKind(MdiKind::Tabbed);
    EXPECT_EQ(Layout(), "(<{two*}> | [tool*])");
    // The list of windows can be read by anyone, but changing it directly is refused with an
    // exception.
    EXPECT_THROW(next->Windows().Clear(), base::NotSupportedException);
}

}  // namespace
}  // namespace veltramond::docking
