/*
 * Checks how containers of docked windows choose a selection, refuse, close, hide, resize, get
 * dragged out and hand over the focus. Most tests build a small layout through the fixture, act by
 * method, command or simulated pointer, and compare the layout text or the state of the windows.
 * Pointer tests use fixed positions in the title bar of a tool docked left, so they depend on the
 * layout having settled first. The last test builds the fixture by hand to watch what its end
 * leaves behind.
 */
#include "veltramond/docking/panels/split_container_panel.h"
#include "veltramond/docking/tabs/advanced_tab_item.h"
#include "veltramond/docking/tests/docking_test.h"

namespace veltramond::docking {
namespace {

using Containers = DockingTest;

TEST_F(Containers, SelectANeighbourForTheOneThatGoes) {
    auto a = DockedTool(u"a", site, Side::Left);
    auto container = a->ParentContainer();
    std::vector<Ref<ToolWindow>> more{Tool(u"b"), Tool(u"c")};
    // Adding opens the closed windows but leaves the selection with a.
    for (const auto& window : more) container->Windows().Add(window);
    EXPECT_EQ(container->SelectedWindow(), a);
    EXPECT_TRUE(container->IsTabStripVisible());
    container->SetSelectedWindow(more[0]);
    // The selected b goes from the middle of a, b, c, and its successor c is chosen. When c goes
    // it has no successor, so the selection falls back to a.
    container->RemoveWindow(*more[0]);
    EXPECT_EQ(container->SelectedWindow(), more[1]);
    EXPECT_TRUE(more[1]->IsSelected());
    EXPECT_FALSE(more[0]->IsOpen() || more[0]->IsSelected());
    container->RemoveWindow(*more[1]);
    EXPECT_EQ(container->SelectedWindow(), a);
    // A single window needs no tab strip; it shows from two windows on.
    EXPECT_FALSE(container->IsTabStripVisible());
    container->RemoveWindow(*a);
    EXPECT_EQ(container->SelectedWindow(), nullptr);
    EXPECT_EQ(container->Visibility(), platform::Visibility::Collapsed);
}

TEST_F(Containers, RefuseWithoutTakingAnything) {
    auto a = DockedTool(u"a", site, Side::Left);
    auto b = DockedTool(u"b", site, Side::Right);
    auto document = OpenDocument(u"doc");
    // Taken before the refused calls, to show that a failed change leaves the tree as it was.
    const auto before = Layout();
    auto& windows = a->ParentContainer()->Windows();
    EXPECT_THROW(windows.Add(document), base::ArgumentException);  // no tool window
    EXPECT_THROW(windows.Add(nullptr), base::ArgumentNullException);
    EXPECT_THROW(windows.Clear(), base::NotSupportedException);
    auto twin = Make<ToolWindow>();
    // Two windows of one site may not share an id. The check comes before the window is taken in,
    // so twin ends up neither open nor registered.
    twin->SetUniqueId(b->UniqueId());
    EXPECT_THROW(windows.Add(twin), base::InvalidOperationException);
    EXPECT_FALSE(twin->IsOpen() || twin->GetDockSite());
    EXPECT_EQ(Layout(), before);
    windows.Add(b);  // leaves its old place
    // a, b and the document. A fourth hit would mean that b still stood in its old container too.
    EXPECT_EQ(HierarchyHelper::FindAll<DockingWindow>(*site).size(), 3u);
}

TEST_F(Containers, CloseOnlyWhatMayClose) {
    auto a = DockedTool(u"a", site, Side::Left);
    auto container = std::static_pointer_cast<ToolWindowContainer>(a->ParentContainer());
    for (auto title : {u"b", u"c", u"d"}) Tool(title)->Attach(a);
    // The order is a, b, c, d, so index 2 is c. Closing takes it alone, leaves a dot in its place
    // and selects d.
    container->SetSelectedWindow(container->Windows()[2]);
    container->CloseCommand()->Execute();
    EXPECT_EQ(Layout(), "([a b . d*] | <>)");
    // From here on, closing means the whole container. b and d go, a may not, and with nothing
    // left to close both the command and the button are gone.
    site->SetClosePerContainer(true);
    a->SetCanClose(false);
    container->CloseCommand()->Execute();
    EXPECT_EQ(Layout(), "([a* . . .] | <>)");
    EXPECT_FALSE(container->CloseCommand()->CanExecute());
    EXPECT_FALSE(container->IsCloseButtonVisible());
}

TEST_F(Containers, HaveButtonsInTheirTitleBars) {
    auto a = DockedTool(u"a", site, Side::Left);
    // Tool windows docked here are 200 wide, so x at 160 and 184 hits buttons near the right end
    // of the title bar: the first hides, the second closes.
    host.Click({160, 16});
    EXPECT_EQ(a->State(), DockingWindowState::AutoHide);
    a->Dock();
    // The container has to be laid out in its docked place again before the next click can hit it.
    host.RunUntilIdle();
    host.Click({184, 16});
    EXPECT_FALSE(a->IsOpen());
}

TEST_F(Containers, AskTheDockSiteBeforeAMenuOpens) {
    auto tool = DockedTool(u"tool", site, Side::Left);
    Tool(u"b")->Attach(tool);
    auto document = OpenDocument(u"doc");
    std::vector<DockingMenuKind> kinds;
    auto opening = site->MenuOpening().Subscribe([&](auto&, DockingMenuEventArgs& arguments) {
        kinds.push_back(arguments.kind);
        // Cancelling keeps the menu shut, so that it cannot swallow the input of the next row.
        arguments.cancel = true;
    });
    auto rightClick = [&](Point position) {
        host.MovePointer(position);
        host.PressPointer(platform::PointerUpdateKind::RightButtonPressed);
        host.ReleasePointer(platform::PointerUpdateKind::RightButtonReleased);
    };
    auto pressLong = [&](Point position) {
        host.Touch(2, platform::PointerInput::Kind::Pressed, position);
        // Longer than the time after which a held touch counts as a request for the menu.
        host.Advance(std::chrono::milliseconds(600));
        host.Touch(2, platform::PointerInput::Kind::Released, position);
    };
    auto pressAltMinus = [&] { host.PressKey(platform::VirtualKey::Minus, platform::VirtualKeyModifiers::Menu); };
    using enum DockingMenuKind;
    struct Case {
        std::function<void()> act;
        DockingMenuKind kind;
    };
    // The order matters: Alt+Minus goes to the active window. Opening the document made that one
    // active, and the presses on the title bar in the first rows bring the tool back. The last row
    // activates the document itself.
    for (const auto& row : {
             Case{[&] {
                      rightClick({40, 16});
                  },
                  ToolWindowContainerTitleBarContextMenu},
             Case{[&] {
                      pressLong({40, 16});
                  },
                  ToolWindowContainerTitleBarContextMenu},
             Case{[&] {
                      host.Click({136, 16});
                  },
                  ToolWindowContainerTitleBarOptionsMenu},
             Case{pressAltMinus, ToolWindowContainerTitleBarOptionsMenu},
             Case{[&] { rightClick(host.CenterOf(*tool->ParentContainer()->GetVisibleTabs()[0])); },
                  ToolWindowContainerTabContextMenu},
             Case{[&] { rightClick(host.CenterOf(*document->ParentContainer()->GetVisibleTabs()[0])); },
                  TabbedMdiContainerTabContextMenu},
             Case{[&] { document->Activate(), pressAltMinus(); }, TabbedMdiContainerTabContextMenu},
         }) {
        kinds.clear();
        row.act();
        host.RunUntilIdle();
        // Compares the whole list, so an action that asks twice fails as well as one that does not
        // ask.
        EXPECT_EQ(kinds, std::vector{row.kind});
    }
}

TEST_F(Containers, HideAndDockAlone) {
    auto a = DockedTool(u"a", site, Side::Left);
    auto b = Tool(u"b");
    b->Attach(a);
    // With this off, the selected a hides alone. It leaves a dot in the old container, where b is
    // selected now.
    site->SetAutoHidePerContainer(false);
    auto container = std::static_pointer_cast<ToolWindowContainer>(a->ParentContainer());
    container->SetSelectedWindow(a);
    container->ToggleAutoHideCommand()->Execute();
    EXPECT_EQ(Layout(), "L[a*] ([. b*] | <>)");
    site->SetAutoHidePerContainer(true);
    container->ToggleAutoHideCommand()->Execute();
    EXPECT_EQ(b->State(), DockingWindowState::AutoHide);
    // a lives in another container since it was hidden, so the variable from above would toggle
    // the wrong one.
    auto hidden = std::static_pointer_cast<ToolWindowContainer>(a->ParentContainer());
    hidden->ToggleAutoHideCommand()->Execute();
    EXPECT_EQ(a->State(), DockingWindowState::Docked);
}

TEST_F(Containers, ShareTheRoom) {
    auto a = DockedTool(u"a", site, Side::Left);
    auto split = std::static_pointer_cast<SplitContainer>(site->PrimaryDockHost()->Child());
    auto widthOf = [](const Ref<ToolWindow>& window) { return window->ParentContainer()->ActualWidth(); };
    EXPECT_EQ(widthOf(a), 200);
    auto b = Tool(u"b");
    b->SetContainerDockedSize({300, 200});
    // Lands in the same split as a and the workspace, which makes three slots.
    b->Dock(a, Side::Right);
    host.RunUntilIdle();
    // The documents give all of it.
    EXPECT_EQ(widthOf(a), 200);
    EXPECT_EQ(widthOf(b), 300);

    // Three slots have two splitters between them, whose width is not shared out.
    double room = split->ActualWidth() - 2 * split->Panel()->GetSplitterExtent();
    // Two ratios for three slots: the widths below come out as if the last ratio held for the
    // third slot too, so the sum is 1 + 3 + 3 = 7. a gets one seventh and b three, each cut to a
    // whole number.
    std::vector<double> ratios{1, 3};
    split->ResizeSlots(ratios);
    host.RunUntilIdle();
    EXPECT_EQ(widthOf(a), std::floor(room / 7));
    EXPECT_EQ(widthOf(b), std::floor(room / 7 * 3));
    // A ratio must be above zero.
    ratios[1] = 0;
    EXPECT_THROW(split->ResizeSlots(ratios), base::ArgumentOutOfRangeException);
    EXPECT_THROW(split->Children().Clear(), base::InvalidOperationException);
}

TEST_F(Containers, AreTornOutByTheirTitleBars) {
    auto a = DockedTool(u"a", site, Side::Left);
    auto b = Tool(u"b");
    b->Attach(a);
    host.RunUntilIdle();
    Point title(40, 16);
    for (bool usesPreview : {true, false}) {
        site->SetUseDragFloatPreviews(usesPreview);
        host.MovePointer(title);
        host.PressPointer();
        // Ten units each way are still a press. At eleven, from (40, 16) to (51, 26), the drag
        // starts.
        host.MovePointer(title + Point(10, 10));
        EXPECT_EQ(Layout(), "([a* b] | <>)");
        host.MovePointer(title + Point(11, 10));
        ASSERT_GT(site->FloatingDockHosts().Count(), 0);
        auto floating = site->FloatingDockHosts()[site->FloatingDockHosts().Count() - 1];
        EXPECT_EQ(floating->DraggedFromDockHost(), site->PrimaryDockHost());
        // With a preview the windows keep their places while a transient host follows the pointer.
        // Without one they move out at once and leave two dots.
        EXPECT_EQ(Layout(), usesPreview ? "([a* b] | <>)" : "([. .] | <>)");
        EXPECT_EQ(floating->IsTransient(), usesPreview);
        if (!usesPreview) break;
        // Dropped where nothing takes it, the preview becomes a window.
        LayoutChangeProcessor(*site).FloatTransientDockHost(floating);
        EXPECT_EQ(Layout(), "([. .] | <>)");
        EXPECT_EQ(a->GetDockHost(), b->GetDockHost());
        EXPECT_TRUE(a->IsFloating());
        host.ReleasePointer();
        // Puts both back on the left for the second pass, which expects the same layout at its
        // start.
        LayoutChangeProcessor(*site).Dock(RefOf(a->GetDockHost()), workspace, Side::Left);
        EXPECT_FALSE(a->IsFloating());
        host.Advance(std::chrono::seconds(1));  // else the next press would be a double click
    }
    // Ends the drag of the second pass, which left the loop with the button still down.
    host.ReleasePointer();
}

TEST_F(Containers, PutTheFocusWhereItWas) {
    auto a = DockedTool(u"a", site, Side::Left);
    auto panel = Make<platform::StackPanel>();
    auto first = Make<platform::TextBox>();
    auto second = Make<platform::TextBox>();
    panel->Children().Add(first);
    panel->Children().Add(second);
    a->SetContent(panel);
    auto document = OpenDocument(u"doc");
    a->Activate();
    host.RunUntilIdle();
    EXPECT_NE(first->FocusState(), platform::FocusState::Unfocused);
    // The click moves the focus inside a, and the second activation has to bring it back here
    // rather than to the first box.
    host.Click(*second);
    document->Activate();
    host.RunUntilIdle();
    EXPECT_EQ(second->FocusState(), platform::FocusState::Unfocused);
    EXPECT_FALSE(a->IsActive());
    a->Activate();
    host.RunUntilIdle();
    EXPECT_NE(second->FocusState(), platform::FocusState::Unfocused);
    // Not in the tree yet: as soon as it is.
    auto b = Tool(u"b");
    b->Attach(a);
    b->Activate();
    host.RunUntilIdle();
    EXPECT_NE(b->Content().As<Ref<platform::TextBox>>()->FocusState(), platform::FocusState::Unfocused);
    EXPECT_EQ(site->ActiveWindow(), b);
    // Who comes last wins, also over one that is not there yet.
    document->Activate();
    host.RunUntilIdle();
    auto c = Tool(u"c");
    // Floating c asks for activation too, but the host has not run yet when the document asks
    // after it.
    c->Float();
    document->Activate();
    host.RunUntilIdle();
    EXPECT_EQ(site->ActiveWindow(), document);
    EXPECT_NE(document->Content().As<Ref<platform::TextBox>>()->FocusState(), platform::FocusState::Unfocused);
}

TEST(DockSiteEnd, FreesEverythingInIt) {
    WeakRef<Object> site, window, container;
    // Opens up protected members of the fixture, and supplies the TestBody that a class derived
    // from testing::Test must have before it can be created.
    struct Site : DockingTest {
        using DockingTest::OpenDocument, DockingTest::site, DockingTest::DockedTool;
        void TestBody() override {}
    };
    {
        Site test;
        auto tool = test.DockedTool(u"a", test.site, Side::Left);
        test.OpenDocument(u"doc");
        // Passes through a floating host and then an auto-hide container, so that references from
        // both would show up at the end.
        tool->Float();
        tool->AutoHide();
        site = test.site;
        window = tool;
        container = tool->ParentContainer();
    }
    // The block has ended, and with it tool and the fixture. Just weak references are left, so
    // anything still alive is held by a cycle or from outside the site.
    EXPECT_TRUE(site.expired() && window.expired() && container.expired());
}

}  // namespace
}  // namespace veltramond::docking
