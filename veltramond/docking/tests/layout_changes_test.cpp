/*
 * Follows changes of the layout from the call to the events they raise and on to the final tree.
 * The first tests pin down which events come and in what order; later ones let handlers veto,
 * throw, or move windows in the middle of a change, and then require each window to be open in
 * exactly one place or properly closed. The last ones swap templates, lose the focus halfway and
 * clear the layout. In the layout texts square brackets are tool window containers, a dot is a
 * place that a window has left, and L marks the left edge with its hidden windows.
 */
#include "veltramond/docking/tests/docking_test.h"
#include "veltramond/platform/markup/control_template.h"
#include "veltramond/platform/markup/markup.h"

#include <utility>

namespace veltramond::docking {
namespace {

/// Notes what the dock site tells, as "opened a, b".
class LayoutChanges : public DockingTest {
protected:
    LayoutChanges() {
        auto note = [&](std::string name, auto& event) {
            // The handler outlives this call, so it takes the name by value. Titles are joined by
            // spaces, so two windows read "opened a b".
            subscriptions.push_back(event.Subscribe([this, name](auto&, auto& arguments) {
                std::string text = name;
                for (const auto& window : arguments.windows) text += " " + base::ToUtf8(*window->Title());
                events.push_back(text);
            }));
        };
        note("opening", site->WindowsOpening());
        note("opened", site->WindowsOpened());
        note("closing", site->WindowsClosing());
        note("closed", site->WindowsClosed());
        note("host", site->WindowsDockHostChanged());
        note("state", site->WindowsStateChanged());
    }

    // Hands the events over and starts afresh, so a test sees what came since the last call.
    std::vector<std::string> TakeEvents() { return std::exchange(events, {}); }

    std::vector<std::string> events;
    std::vector<Subscription> subscriptions;
};

using Events = std::vector<std::string>;

TEST_F(LayoutChanges, AreToldOnceAndInOrder) {
    auto a = DockedTool(u"a", site, Side::Left);
    EXPECT_EQ(TakeEvents(), (Events{"opening a", "opened a", "host a"}));
    OpenDocument(u"doc");
    TakeEvents();
    a->Float();
    // Floating changes the dock host but not the state, as a floating tool window still counts as
    // docked.
    EXPECT_EQ(TakeEvents(), Events{"host a"});
    a->MoveToMdi(site->PrimaryDockHost().get());
    EXPECT_EQ(TakeEvents(), (Events{"host a", "state a"}));
    // Moves within the container and activation are not changes of the layout, and none of the
    // noted events comes.
    a->MoveToFirst();
    a->MoveToFirst();
    a->Activate();
    EXPECT_EQ(TakeEvents(), Events{});
    a->Close();
    EXPECT_EQ(TakeEvents(), (Events{"closing a", "closed a", "host a"}));
}

TEST_F(LayoutChanges, AreTheSameWhenTheStateIsWritten) {
    auto a = DockedTool(u"a", site, Side::Left);
    auto b = DockedTool(u"b", a, Side::Bottom);
    OpenDocument(u"doc");
    // Gives the window a former place among the documents, so that both passes below return it to
    // places it already knows.
    b->MoveToMdi();
    b->Dock();
    struct Case {
        DockingWindowState state;
        std::function<void()> operation;
    };
    using enum DockingWindowState;
    std::vector<std::string> results[2];
    for (auto& result : results) {
        // The loop runs over references, so the address tells the passes apart: the first calls
        // the methods, the second writes the state.
        bool isWritten = &result == &results[1];
        for (const auto& [state, operate] : {Case{AutoHide, [&] { b->AutoHide(); }},
                                             {Docked, [&] { b->Dock(); }},
                                             {Document, [&] { b->MoveToMdi(); }},
                                             {Docked, [&] { b->Dock(); }}}) {
            // Drops what the previous step left behind, as the activation below comes after the
            // state is written.
            TakeEvents();
            isWritten ? b->SetState(state) : operate();
            if (state == Document) b->Activate();
            EXPECT_EQ(b->State(), state);
            // Layout, events and primary document go into one text, so a difference in any of them
            // makes the passes unequal.
            result.push_back(Layout() + testing::PrintToString(TakeEvents()) +
                             base::ToUtf8(*site->PrimaryDocument()->Title()));
        }
    }
    EXPECT_EQ(results[1], results[0]);
}

TEST_F(LayoutChanges, CanBePrevented) {
    auto a = DockedTool(u"a", site, Side::Left);
    const auto before = Layout();
    auto closing = site->WindowsClosing().Subscribe([](auto&, auto& arguments) { arguments.cancel = true; });
    auto hiding = site->WindowsAutoHiding().Subscribe([](auto&, auto& arguments) { arguments.cancel = true; });
    EXPECT_FALSE(a->Close());
    // The property is written, but the veto holds, and it must go back to true.
    a->SetIsOpen(false);
    EXPECT_TRUE(a->IsOpen());
    a->AutoHide();
    a->SetState(DockingWindowState::AutoHide);
    EXPECT_EQ(a->State(), DockingWindowState::Docked);
    EXPECT_EQ(Layout(), before);
    a->Destroy();  // nobody is asked
    EXPECT_EQ(Layout(), "<>");
    EXPECT_EQ(a->GetDockSite(), nullptr);
}

TEST_F(LayoutChanges, HandTheActivationOn) {
    auto a = DockedTool(u"a", site, Side::Left);
    auto b = DockedTool(u"b", site, Side::Right);
    auto one = OpenDocument(u"one");
    auto two = OpenDocument(u"two");
    a->Activate();
    two->Activate();
    EXPECT_EQ(site->PrimaryDocument(), two);
    two->Close();
    EXPECT_EQ(site->ActiveWindow(), a);  // it was active last
    EXPECT_EQ(site->PrimaryDocument(), one);
    // Now b was active later than any document, but it is hidden. When a closes, the activation
    // passes over b and goes to the document.
    b->AutoHide();
    b->Activate();
    a->Activate();
    a->Close();
    EXPECT_EQ(site->ActiveWindow(), one);  // b is hidden
    one->Close();
    EXPECT_EQ(site->PrimaryDocument(), nullptr);
}

TEST_F(LayoutChanges, LeaveNoMarksWhenAHandlerThrows) {
    auto a = DockedTool(u"a", site, Side::Left);
    auto b = Tool(u"b");
    b->Attach(a);
    auto fail = [](auto&, auto&) { throw base::FormatException(u"A handler fails"); };
    struct Case {
        std::function<Subscription()> subscribe;
        std::function<void()> change;
    };
    // The rows share one dock site and build on each other. The third closes b although its
    // handler throws, and the fourth opens it again.
    for (const auto& row : {
             Case{[&] { return site->WindowsOpening().Subscribe(fail); }, [&] { Tool(u"c")->Open(); }},
             Case{[&] { return site->WindowsOpened().Subscribe(fail); }, [&] { Tool(u"c")->Open(); }},
             Case{[&] { return site->WindowsClosed().Subscribe(fail); }, [&] { b->Close(); }},
             Case{[&] { return site->WindowsDockHostChanged().Subscribe(fail); }, [&] { b->Open(); }},
             Case{[&] { return site->WindowsStateChanged().Subscribe(fail); }, [&] { a->AutoHide(); }},
             Case{[&] { return site->FloatingWindowOpening().Subscribe(fail); }, [&] { b->Float(); }},
             Case{[&] { return site->WindowDeactivated().Subscribe(fail); }, [&] { site->ActiveWindow()->Close(); }},
         }) {
        auto subscription = row.subscribe();
        EXPECT_THROW(row.change(), base::FormatException);
        // A mark left standing here would make later changes believe that one is still going on.
        for (const auto& dockHost : site->AllDockHosts()) EXPECT_FALSE(dockHost->IsInLayoutChange());
        auto placed = HierarchyHelper::FindAll<DockingWindow>(*site);
        for (const auto& window : site->AllDockingWindows()) {
            // An open window stands in the tree exactly once and a closed one not at all.
            EXPECT_EQ(window->IsOpen(), std::ranges::count(placed, window) == 1);
        }
    }
}

/// A handler may send the window elsewhere before it has arrived.
TEST_F(LayoutChanges, LeaveTheLastWordToHandlers) {
    using Act = void (*)(ToolWindow&);
    struct Case {
        Act act;
        const char* layout;
        const char* floating;
    };
    auto other = DockedTool(u"other", site, Side::Right);
    // Each act runs while the floating window is about to open. What it does must stand at the
    // end, and the floating that was begun must not undo it.
    for (const auto& [act, layout, floating] :
         {Case{[](ToolWindow& tool) { tool.Close(); }, "([.] | <> | [other*])", "[.]"},
          Case{[](ToolWindow& tool) { tool.Destroy(); }, "(<> | [other*])", ""},
          Case{[](ToolWindow& tool) { tool.Dock(); }, "([tool*] | <> | [other*])", "[.]"},
          Case{[](ToolWindow& tool) { tool.AutoHide(Side::Left); }, "([.] | <> | [other*])", "L[tool*] [.]"},
          Case{[](ToolWindow& tool) { tool.MoveToMdi(); }, "([.] | <{tool*}> | [other*])", "[.]"},
          Case{[](ToolWindow& tool) { tool.Float(Point(10, 20), Size(300, 200)); }, "([.] | <> | [other*])", "[tool*]"}}) {
        // Floating a docked window and opening a closed one straight into the air take different
        // ways to the same event.
        for (bool isOpen : {true, false}) {
            auto tool = DockedTool(u"tool", site, Side::Left);
            if (!isOpen) tool->Close();
            int calls = 0;
            auto handler = site->FloatingWindowOpening().Subscribe([&](auto&, auto&) {
                // The act that floats raises this event again, so it must run just once, or it
                // would call itself without end.
                if (++calls == 1) act(*tool);
            });
            tool->Float();
            host.RunUntilIdle();
            EXPECT_EQ(Layout(), layout);
            EXPECT_EQ(FloatingLayout(), floating);
            // A floating layout that holds nothing but a breadcrumb has no window on screen.
            EXPECT_EQ(site->GetHostedFloatingWindows().size(), tool->IsOpen() && tool->IsFloating() ? 1 : 0);
            EXPECT_EQ(tool->IsOpen(), tool->IsCurrentlyOpen());
            EXPECT_TRUE(!site->ActiveWindow() || site->ActiveWindow()->IsOpen());
            // Removes the window with its breadcrumbs, so the next run starts with the other one
            // alone.
            tool->Destroy();
        }
    }
}

TEST_F(LayoutChanges, LeaveTheLastWordToWhoeverIsToldOfTheActiveWindow) {
    auto one = DockedTool(u"one", site, Side::Left);
    auto other = DockedTool(u"other", site, Side::Right);
    other->Activate();
    // Activating one deactivates the other, whose handler activates it again before the first call
    // is done. The inner call came later, so it wins.
    auto floating = site->WindowDeactivated().Subscribe([&](auto&, auto& arguments) {
        if (arguments.window == other) other->Float();  // which activates it
    });
    one->Activate();
    host.RunUntilIdle();
    EXPECT_EQ(site->ActiveWindow(), other);
    EXPECT_TRUE(other->IsActive());
    EXPECT_FALSE(one->IsActive());
}

TEST_F(LayoutChanges, TellOnceOfAWindowThatStoodBehindAnother) {
    auto front = DockedTool(u"front", site, Side::Right);
    auto behind = Tool(u"behind");
    behind->Attach(front);
    // Makes front the selected tab. Activating behind then changes both the selection and the
    // active window, which must still be told as one event.
    front->Activate(false);
    OpenDocument(u"document");
    std::string told;
    auto activated = site->WindowActivated().Subscribe(
        [&](auto&, auto& arguments) { told += base::ToUtf8(*arguments.window->Title()) + " "; });
    behind->Activate();
    host.RunUntilIdle();
    EXPECT_EQ(told, "behind ");
    EXPECT_TRUE(behind->ParentContainer()->IsActive());
}

/// Closed documents leave the dock site, unless a handler has opened them again.
TEST_F(LayoutChanges, LeaveNoWindowBehindThatBelongsToNobody) {
    // The document is opened again while it is being closed, so the clean-up that follows a close
    // has to leave it in the dock site.
    auto opening = site->WindowsClosed().Subscribe([](auto&, auto& arguments) { arguments.windows[0]->Activate(); });
    auto one = OpenDocument(u"one");
    one->Close();
    host.RunUntilIdle();
    EXPECT_EQ(Layout(), "<{one*}>");
    EXPECT_EQ(one->GetDockSite(), site.get());
    // Destroying is final: the same handler is still attached, and the window does not return.
    one->Destroy();
    host.RunUntilIdle();
    EXPECT_EQ(Layout(), "<>");
    EXPECT_FALSE(one->GetDockSite());
    EXPECT_FALSE(site->ActiveWindow() || site->PrimaryDocument());
}

/// Ctrl+F4 and its like mean the document that the user sees as the current one.
TEST_F(LayoutChanges, LeaveAPrimaryDocumentThatIsOne) {
    auto one = OpenDocument(u"one");
    auto tool = DockedTool(u"tool", site, Side::Left);
    tool->MoveToMdi();
    tool->Activate();
    // A tool window among the documents counts as the primary document, until it floats and the
    // place goes back to the last real one.
    EXPECT_EQ(site->PrimaryDocument(), tool);
    tool->Float();
    EXPECT_EQ(site->PrimaryDocument(), one);

    auto other = Make<DockSite>();
    site->LinkDockSite(other);
    auto two = OpenDocument(u"two");
    two->MoveToLinkedDockSite(*other);
    EXPECT_EQ(site->PrimaryDocument(), one);

    // The window is closed in the midst of its activation, so it must not be left behind as the
    // primary document.
    auto closing = site->WindowsOpened().Subscribe([](auto&, auto& arguments) { arguments.windows[0]->Close(); });
    Document(u"three")->Activate();
    EXPECT_EQ(site->PrimaryDocument(), one);
    site->ClosePrimaryDocument();
    EXPECT_FALSE(one->IsOpen());
    EXPECT_EQ(site->PrimaryDocument(), nullptr);
}

TEST_F(LayoutChanges, KeepWhatFloatsInAnotherTemplate) {
    auto tool = DockedTool(u"tool", site, Side::Left);
    tool->Float();
    OpenDocument(u"doc")->Float();
    host.RunUntilIdle();
    auto content = base::As<platform::TextBox>(tool->Content().Object());
    ASSERT_TRUE(content->View());
    // The new template has the named parts that the dock site looks for. The two-way binding lets
    // the dock host pass a new root back to the dock site when docking replaces it.
    site->SetTemplate(std::static_pointer_cast<platform::ControlTemplate>(platform::Markup::Build(R"(
        <ControlTemplate xmlns="platform" xmlns:x="markup" xmlns:d="docking" TargetType="d:DockSite">
            <Grid>
                <d:DockHost x:Name="PART_DockHost" Child="{Binding Child, RelativeSource=TemplatedParent, Mode=TwoWay}"/>
                <Canvas x:Name="PART_AdornmentHost"/>
            </Grid>
        </ControlTemplate>)")));
    host.RunUntilIdle();
    // The floating content has to be on view again without having been docked in between.
    EXPECT_TRUE(content->View());
    EXPECT_EQ(FloatingLayout(), "[tool*] <{doc*}>");
    tool->Dock();
    EXPECT_EQ(Layout(), "([tool*] | <{.}>)");
}

/// Someone may hold the former dock host, as the focus does.
TEST_F(LayoutChanges, StayInTheDockHostOfTheLatestTemplate) {
    auto tool = DockedTool(u"tool", site, Side::Left);
    // Keeps the former dock host alive, so a stale link to it would still lead somewhere instead
    // of being empty.
    auto former = site->PrimaryDockHost();
    auto look = site->Template();
    // Taking the template away and setting it again makes new parts, and with them another primary
    // dock host.
    site->SetTemplate(nullptr);
    site->SetTemplate(look);
    host.RunUntilIdle();
    ASSERT_NE(site->PrimaryDockHost(), former);
    tool->Dock(site, Side::Right);
    // The second docking has to take the window out of the place of the first. A window left in
    // the former dock host would not show up in this layout.
    tool->Dock(site, Side::Top);
    EXPECT_EQ(Layout(), "([tool*] / <>)");
    EXPECT_TRUE(tool->IsOpen());
}

TEST_F(LayoutChanges, LoseNoWindowThatAHandlerOpens) {
    // The late document is closed and opened again in each round, so closing must not destroy it.
    site->SetAreDocumentWindowsDestroyedOnClose(false);
    DockedTool(u"tool", site, Side::Left);  // takes over while documents are on their way
    auto a = OpenDocument(u"a");
    auto b = OpenDocument(u"b");
    auto late = Document(u"late");
    const std::pair<const char*, std::function<void()>> changes[] = {
        {"tile", [&] { site->TileDocumentsVertically(); }},
        {"cascade", [&] { site->CascadeDocuments(); }},
    };
    for (const auto& [name, change] : changes) {
        late->Close();
        // With b active, rearranging the documents deactivates it, and that is the moment when the
        // handler opens another.
        b->Activate();
        host.RunUntilIdle();
        bool isDone = false;
        auto handler = site->WindowDeactivated().Subscribe([&](auto&, auto&) {
            if (!std::exchange(isDone, true)) late->Open();
        });
        change();
        host.RunUntilIdle();
        for (const auto& window : {a, b, late}) {
            EXPECT_TRUE(window->IsOpen() && window->IsCurrentlyOpen()) << name << " " << base::ToUtf8(*window->Title());
        }
        // The tool window and three documents, each standing in the tree once.
        EXPECT_EQ(HierarchyHelper::FindAll<DockingWindow>(*site).size(), 4u) << name;
    }
}

/// A search pane goes when its box loses the focus, which it does while the layout gets a new side.
TEST_F(LayoutChanges, KeepAllWindowsWhenAPaneGoesMeanwhile) {
    OpenDocument(u"document");
    struct Case {
        std::function<void(ToolWindow&)> act;
        const char* layout;
    };
    for (const auto& [act, layout] : {
             Case{[](ToolWindow& search) { search.Close(); }, "(([.] | <{document*}>) / [output*])"},
             Case{[](ToolWindow& search) { search.AutoHide(); }, "L[search*] (([.] | <{document*}>) / [output*])"},
             Case{[](ToolWindow& search) { search.Destroy(); }, "(<{document*}> / [output*])"},
             Case{[this](ToolWindow& search) { search.Dock(site, Side::Right); },
                  "((<{document*}> / [output*]) | [search*])"},
         }) {
        auto search = DockedTool(u"search", site, Side::Left);
        auto output = Tool(u"output");
        auto box = base::As<platform::TextBox>(search->Content().Object());
        host.Click(*box);
        bool isDone = false;
        // The act can itself move the focus, so it is limited to the first loss.
        auto leaving = box->LostFocus().Subscribe([&](auto&, auto&) {
            if (!std::exchange(isDone, true)) act(*search);
        });
        // Docking at the side of the whole site puts a new split around the present content. The
        // box loses the focus on the way, and the search pane changes the tree in the middle of
        // it.
        output->Dock(site, Side::Bottom);
        host.RunUntilIdle();
        EXPECT_EQ(Layout(), layout);
        auto shown = site->Child();
        ASSERT_TRUE(shown && shown->VisualParent()) << layout;
        // The child that the dock site names must also be the one on show, first under its visual
        // parent, with no former root left in front of it.
        EXPECT_EQ(shown->VisualParent()->VisualChildren().front(), shown) << "something else lies there: " << layout;
        // One of the acts has already destroyed the pane, and then it belongs to no dock site.
        if (search->GetDockSite()) search->Destroy();
        output->Destroy();
    }
}

TEST_F(LayoutChanges, ClearEverything) {
    auto a = DockedTool(u"a", site, Side::Left);
    auto doc = OpenDocument(u"doc");
    a->AutoHide();
    a->Float();
    // The first flag spares the documents when false. The tool window goes with the breadcrumbs of
    // its docked and hidden places, and the floating window with it.
    LayoutChangeProcessor(*site).ClearLayout(false, true);
    EXPECT_EQ(Layout(), "<{doc*}>");
    EXPECT_EQ(FloatingLayout(), "");
    LayoutChangeProcessor(*site).ClearLayout(true, false);
    EXPECT_EQ(Layout(), "<>");
}

}  // namespace
}  // namespace veltramond::docking
