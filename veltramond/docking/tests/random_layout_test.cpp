/*
 * Drives a dock site through random docking operations and checks after each one that the layout
 * still obeys its rules. The test at the end builds a fresh RandomLayout for a seed and calls
 * Work, which alternates Step and Check until 2000 steps are done or something fails. Choices come
 * from one seeded generator, including those made inside drags and failing event handlers, so an
 * extra draw anywhere changes what follows for that seed. The first half of a run is calm; in the
 * second half handlers may throw and steps may follow each other before pending work has run.
 */
#include "veltramond/docking/guides/dock_guide_panel.h"
#include "veltramond/docking/logic/focus_helper.h"
#include "veltramond/docking/serialization/dock_site_layout_serializer.h"
#include "veltramond/docking/tabs/advanced_tab_item.h"
#include "veltramond/docking/tests/docking_test.h"
#include "veltramond/ui/elements/visual_tree_helper_extended.h"

#include <chrono>
#include <cstdlib>
#include <functional>
#include <map>
#include <random>

namespace veltramond::docking {
namespace {

/// Does what somebody might who cannot decide, and looks after each step whether the layout is sound.
class RandomLayout : public DockingTest {
public:
    explicit RandomLayout(unsigned seed) : random(seed) {
        site->SetAreDocumentWindowsDestroyedOnClose(false);
        // Else those that were pushed out of the window come back a little when they are restored.
        site->SetIsFloatingWindowSnapToScreenEnabled(false);
        serializer->SetSerializationBehavior(DockSiteSerializationBehavior::All);
        // The flag is tested before the draw, so a calm step spends no random numbers on events.
        // Otherwise one call in fifteen throws into the middle of whatever layout operation raised
        // the event.
        auto failAtTimes = [this](auto& event) {
            handlers.push_back(event.Subscribe([this](auto&, auto&) {
                if (areHandlersBad && Pick(15) == 0) throw base::InvalidOperationException(u"A handler fails");
            }));
        };
        failAtTimes(site->WindowActivated());
        failAtTimes(site->WindowDeactivated());
        failAtTimes(site->PrimaryDocumentChanged());
        failAtTimes(site->WindowsOpening());
        failAtTimes(site->WindowsOpened());
        failAtTimes(site->WindowsClosing());
        failAtTimes(site->WindowsClosed());
        failAtTimes(site->WindowsStateChanged());
        failAtTimes(site->WindowsDragging());
        failAtTimes(site->FloatingWindowOpening());
        // Eight tools from a to h and five documents from A to E; the case of a title tells them
        // apart in the history.
        for (char16_t name = u'a'; name < u'i'; ++name) tools.push_back(Tool(std::u16string(1, name)));
        for (char16_t name = u'A'; name < u'F'; ++name) documents.push_back(Document(std::u16string(1, name)));
    }

    void Work() {
        for (int step = 0; step < 2000 && !HasFailure(); ++step) {
            // Steps 0 to 999 are calm, 1000 to 1999 are not.
            isCalm = step < 1000;
            Step();
            // The trace text is built after the step: history holds the layout from before the
            // action, and the part after "now" shows what became of it.
            SCOPED_TRACE("step " + std::to_string(step) + ", " + history + "\nnow\n" + Layout() + "\n" + FloatingLayout());
            Check();
        }
    }

private:
    // The test framework leaves TestBody pure virtual; without this override the class could not
    // be created by hand with a seed.
    void TestBody() override {}

    // Gives 0 to count - 1. The count must not be 0, because the remainder would be undefined.
    int Pick(size_t count) { return static_cast<int>(random() % count); }
    template <class Window>
    Window PickOf(const std::vector<Window>& windows) {
        // The list must not be empty.
        return windows[Pick(windows.size())];
    }

    // Draws the windows and the side before it picks an action, so these five draws happen whether
    // or not the action uses them. An action whose conditions are not met does nothing, and Check
    // still follows.
    void Step() {
        auto tool = PickOf(tools);
        auto otherTool = PickOf(tools);
        auto document = PickOf(documents);
        auto otherDocument = PickOf(documents);
        auto side = static_cast<Side>(Pick(4));
        // A partner must be open and must not be the window that is moved.
        bool hasOtherTool = otherTool->IsOpen() && otherTool != tool;
        bool hasOtherDocument = otherDocument->IsOpen() && otherDocument != document;
        // The action is picked by its index in this table, so adding, removing or reordering
        // entries changes what every seed does.
        const std::pair<const char*, std::function<void()>> steps[] = {
            {"dock at the edge", [&] { tool->Dock(site, side); }},
            {"dock beside",
             [&] {
                 // A partner that is auto-hidden is passed over here, though attaching to one is
                 // tried below.
                 if (hasOtherTool && otherTool->State() != DockingWindowState::AutoHide) tool->Dock(otherTool, side);
             }},
            {"attach",
             [&] {
                 if (hasOtherTool) tool->Attach(otherTool);
             }},
            {"attach to a document",
             [&] {
                 if (document->IsOpen()) tool->Attach(document);
             }},
            {"hide", [&] { tool->AutoHide(); }},
            {"hide at a side", [&] { tool->AutoHide(side); }},
            {"close", [&] { tool->Close(); }},
            {"open", [&] { tool->Open(); }},
            {"dock again", [&] { tool->Dock(); }},
            {"float", [&] { tool->Float(); }},
            {"make a document", [&] { tool->MoveToMdi(); }},
            {"move among the tabs",
             [&] {
                 // The index runs from 0 to 3 whatever the number of tabs, so a place beyond the
                 // last one is tried too.
                 if (tool->IsOpen()) tool->MoveToIndex(Pick(4));
             }},
            {"drop the floating window", [&] { Drop(*tool, *otherTool, side); }},
            {"drag a tool window", [&] { DragAround(*tool); }},
            {"drag a document", [&] { DragAround(*document); }},
            {"open a document", [&] { document->Open(); }},
            {"close a document", [&] { document->Close(); }},
            {"split the documents",
             [&] {
                 if (hasOtherDocument) document->Dock(otherDocument, side);
             }},
            {"float a document", [&] { document->Float(); }},
            {"bring a document back", [&] { document->MoveToMdi(site->PrimaryDockHost().get()); }},
            {"move to the next documents", [&] { document->MoveToNextContainer(); }},
            {"show documents in frames, or as tabs",
             [&] { site->SetMdiKind(Pick(3) ? MdiKind::Tabbed : MdiKind::Standard); }},
            {"tile", [&] { site->TileDocumentsHorizontally(); }},
            {"cascade", [&] { site->CascadeDocuments(); }},
            {"save and restore",
             [&] {
                 // Saving, loading and saving again must give the same text. With throwing
                 // handlers the comparison is waived, as they may change how the load goes.
                 const auto saved = serializer->SaveToText(*site);
                 serializer->LoadFromText(saved, *site);
                 EXPECT_TRUE(areHandlersBad || serializer->SaveToText(*site) == saved);
             }},
            {"activate", [&] { (Pick(2) ? Ref<DockingWindow>(tool) : document)->Activate(Pick(2)); }},
        };
        const auto& [name, act] = steps[Pick(std::size(steps))];
        // Starts the history afresh before the action runs, because afterwards the layout that led
        // to a failure is gone. With tools a and c, documents B and D and side 1 it begins "acBD:
        // attach 1".
        history = base::ToUtf8(*tool->Title() + *otherTool->Title() + *document->Title() + *otherDocument->Title()) + ": " +
                  name + " " + std::to_string(static_cast<int>(side)) + "\n" + Layout() + "\n" + FloatingLayout();
        // Handlers may throw only while the action runs. Try swallows their exception, so the flag
        // is reset below even when one did.
        areHandlersBad = !isCalm;
        Try(act);
        areHandlersBad = false;
        // After a calm step all pending work runs. Otherwise this happens one time in three, so
        // the work of several steps can pile up before it is handled.
        if (isCalm || Pick(3) == 0) host.RunUntilIdle();
    }

    // Catches this one exception type; any other leaves the step and fails the test.
    static void Try(const std::function<void()>& act) {
        try {
            act();
        } catch (const base::InvalidOperationException&) {  // from a handler
        }
    }

    /// What a drag allows.
    void Drop(const DockingWindow& dragged, const DockingWindow& other, Side side) {
        // The dragged window must be in a floating dock host, and the target in another one.
        auto source = RefOf(dragged.GetDockHost());
        auto target = other.ParentContainer();
        if (!source || !source->IsFloatingDockHost() || !target || target->GetDockHost() == source.get()) return;
        bool isSide = Pick(2);
        // The target is asked first, as the processor is to be given only drops that it supports.
        if (!(isSide ? target->SupportsInnerSideDock(source.get()) : target->SupportsAttach(source.get()))) return;
        // A side docks the floating content beside the target's windows; no side attaches it to
        // them.
        LayoutChangeProcessor(*site).Dock(source, target, isSide ? std::optional(side) : std::nullopt);
    }

    /// With the pointer: over guides, or anywhere.
    void DragAround(const DockingWindow& window) {
        site->SetUseDragFloatPreviews(Pick(3) == 0);
        // Brings the elements up to date, since the positions below are read from them.
        host.RunUntilIdle();
        auto container = window.ParentContainer();
        if (!container || !container->View()) return;
        auto tabs = container->GetVisibleTabs();
        // Starts from a random tab in about half the cases where there are any, otherwise from a
        // point near the container's top left corner.
        bool isByTab = !tabs.empty() && Pick(2);
        host.MovePointer(isByTab ? host.CenterOf(*PickOf(tabs)) : container->TransformToVisual(nullptr).Transform({30, 15}));
        host.PressPointer();
        for (int moves = Pick(5); moves > 0; --moves) {
            // Looked up again for each move, because the last move or an interruption may have
            // changed which guides there are.
            auto panel = site->HostedDockGuidePanel();
            auto guides = panel ? ui::VisualTreeHelperExtended::GetAllDescendants<DockGuideBase>(*panel)
                                : std::vector<Ref<DockGuideBase>>();
            // A guide without width takes no room, so its center would be no place to aim at.
            std::erase_if(guides, [](const auto& guide) { return guide->ActualWidth() == 0; });
            // The free points begin at -20 in both directions, so the pointer can also leave by
            // the left or the top.
            host.MovePointer(!guides.empty() && Pick(2) ? host.CenterOf(*PickOf(guides))
                                                        : Point(Pick(1040) - 20, Pick(840) - 20));
            host.Advance(std::chrono::milliseconds(50));
            if (Pick(8) == 0) Interrupt();
        }
        // One drag in five is cancelled before the button is released.
        if (Pick(5) == 0) host.PressKey(platform::VirtualKey::Escape);
        host.ReleasePointer();
        host.RunUntilIdle();
        // Whether dropped, cancelled or interrupted, a drag must leave neither its state nor its
        // guides behind.
        ASSERT_FALSE(site->IsWindowDragging());
        ASSERT_FALSE(site->HostedDockGuidePanel());
    }

    /// The program goes on while the hand holds a window.
    void Interrupt() {
        // Has its own Try, so an exception from a handler ends only the interruption and the drag
        // goes on.
        auto tool = PickOf(tools);
        const std::function<void()> steps[] = {
            [&] { tool->Close(); },
            [&] { tool->Dock(); },
            [&] { tool->AutoHide(); },
            [&] { tool->Float(); },
            [&] { PickOf(documents)->Close(); },
            [&] { PickOf(documents)->Activate(); },
            [&] { site->SetMdiKind(Pick(2) ? MdiKind::Tabbed : MdiKind::Standard); },
            [&] { serializer->LoadFromText(serializer->SaveToText(*site), *site); },
        };
        int chosen = Pick(std::size(steps));
        // Appends to the history that Step began, so a trace shows the interruptions in order,
        // each with the layout it left.
        history += "\ninterrupted by " + std::to_string(chosen) + " of " + base::ToUtf8(*tool->Title());
        Try(steps[chosen]);
        history += "\n" + Layout() + "\n" + FloatingLayout();
    }

    /// If there is any room.
    static bool ShowsItsWindow(const DockingWindowContainerBase& container) {
        auto selected = container.SelectedWindow();
        // Nothing is demanded of a container without a selection, of an auto-hidden one, or of one
        // that has no view.
        if (!selected || container.State() == DockingWindowState::AutoHide || !container.View()) return true;
        auto shorter = [](Size size) { return std::min(size.width, size.height); };
        // In a dock host less than 100 wide or high, panes may be squeezed to nothing.
        if (shorter(container.GetDockHost()->RenderSize()) < 100) return true;
        double room = shorter(container.RenderSize());
        // A pane of 300 by 50 passes without showing its window, as 50 is below 60; one of 300 by
        // 0 fails, as it has no room at all.
        return room > 0 && (selected->View() || room < 60);
    }

    // The assertions leave this method at the first fault, and Work then stops because the test
    // has a failure.
    void Check() {
        std::map<const DockingWindow*, int> places;
        // Counts how often each window occurs in the tree. One that was not found reads as 0
        // below, which is right only for a closed window.
        for (const auto& window : HierarchyHelper::FindAll<DockingWindow>(*site)) ++places[window.get()];
        for (const auto& window : site->AllDockingWindows()) {
            SCOPED_TRACE(base::ToUtf8(*window->Title()));
            ASSERT_EQ(places[window.get()], window->IsOpen() ? 1 : 0);
            // Who types, types into the active window.
            bool canType = isCalm && site->ActiveWindow() && site->ActiveWindow()->View();
            if (canType && FocusHelper::IsFocusWithin(*window)) {
                ASSERT_EQ(*site->ActiveWindow()->Title(), *window->Title());
            }
            if (!window->IsOpen()) continue;
            auto container = window->ParentContainer();
            // An open window without a container must count as a document; otherwise it shares the
            // state of its container.
            ASSERT_EQ(container ? container->State() : DockingWindowState::Document, window->State());
            ASSERT_EQ(window->IsFloating(), window->GetDockHost()->IsFloatingDockHost());
        }
        for (const auto& dockHost : site->AllDockHosts()) {
            // A change that a throwing handler cut short must not leave its host marked as
            // changing.
            ASSERT_FALSE(dockHost->IsInLayoutChange());
            for (const auto& split : HierarchyHelper::SearchHierarchy<SplitContainer>(*dockHost)) {
                // A split with one child should have been replaced by that child.
                ASSERT_GE(split.node->Children().Count(), 2);
                auto around = std::dynamic_pointer_cast<SplitContainer>(split.parentNode);
                // A split directly inside another must run the other way; with the same
                // orientation their children belong in one split.
                ASSERT_TRUE(!around || around->Orientation() != split.node->Orientation());
            }
            for (const auto& container : HierarchyHelper::FindAll<DockingWindowContainerBase>(*dockHost)) {
                ASSERT_GT(container->Children().Count(), 0);
                ASSERT_EQ(container->GetDockHost(), dockHost.get());
                // A selection exists exactly when the container holds docking windows.
                ASSERT_EQ(container->SelectedWindow() != nullptr, container->ContainsDockingWindows());
                // The title is read only on failure, and that implies a selected window, since
                // ShowsItsWindow accepts a container without one.
                ASSERT_TRUE(!isCalm || ShowsItsWindow(*container)) << base::ToUtf8(*container->SelectedWindow()->Title());
            }
        }
        ASSERT_TRUE(!site->ActiveWindow() || site->ActiveWindow()->IsOpen());
    }

    Ref<DockSiteLayoutSerializer> serializer = Make<DockSiteLayoutSerializer>();
    std::mt19937 random;
    std::vector<Ref<ToolWindow>> tools;
    std::vector<Ref<DocumentWindow>> documents;
    // The last action with the layout before it, and any interruptions of its drag.
    std::string history;
    /// Each step is over before the next one begins, as with a user; a program may do many at once, and has bad handlers.
    bool isCalm = true;
    bool areHandlersBad = false;
    // Kept as a member, so the subscriptions outlast the constructor.
    std::vector<Subscription> handlers;
};

/// By hand: RANDOM_LAYOUT_SEED for where to begin, and RANDOM_LAYOUT_SECONDS for how long.
TEST(RandomLayouts, KeepEachWindowInOnePlace) {
    auto setting = [](const char* name, int otherwise) {
        // An unset variable gives the default; text that is not a number gives 0.
        const char* value = std::getenv(name);
        return value ? std::atoi(value) : otherwise;
    };
    auto seed = static_cast<unsigned>(setting("RANDOM_LAYOUT_SEED", 1));
    auto end = std::chrono::steady_clock::now() + std::chrono::seconds(setting("RANDOM_LAYOUT_SECONDS", 0));
    // Runs at least once, so the default of 0 seconds tries exactly one seed. With more time each
    // round takes the next seed and a new site.
    do {
        SCOPED_TRACE("RANDOM_LAYOUT_SEED=" + std::to_string(seed));
        RandomLayout(seed++).Work();
    } while (!testing::Test::HasFailure() && std::chrono::steady_clock::now() < end);
}

}  // namespace
}  // namespace veltramond::docking
