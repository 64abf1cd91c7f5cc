/*
 * Drives a dock site through up to 2000 random operations and checks after each whether the layout
 * still keeps its rules. Step draws the windows, a side and an operation from one generator, notes
 * them with the layout as it was, and then acts. Check compares what the hierarchy holds with what
 * the windows say of themselves. A failed check shows the seed, the step and the layout before and
 * after, and ends the run.
 */
#include "docking/tests/docking_test.h"

#include <cstdlib>
#include <functional>
#include <map>
#include <random>

namespace veltramond::docking {
namespace {

/// Does what somebody might who cannot decide, and looks after each step whether the layout is sound.
class RandomLayout : public DockingTest {
protected:
    RandomLayout() {
        // Closed documents have to live on, since later steps open the same objects again.
        site->SetAreDocumentWindowsDestroyedOnClose(false);
        // The end is left out: eight tools, a to h, and five documents, A to E. Case tells the two
        // kinds apart in the history.
        for (char16_t name = u'a'; name < u'i'; ++name) tools.push_back(Tool(std::u16string(1, name)));
        for (char16_t name = u'A'; name < u'F'; ++name) documents.push_back(Document(std::u16string(1, name)));
    }

    // From 0 to count - 1. The count must not be 0, as the remainder would be undefined.
    int Pick(size_t count) { return static_cast<int>(random() % count); }
    template <class Window>
    Window PickOf(const std::vector<Window>& windows) {
        return windows[Pick(windows.size())];
    }

    void Step() {
        // Both draws may give the same window, so the two flags below also ask that the other one
        // differs.
        auto tool = PickOf(tools);
        auto otherTool = PickOf(tools);
        auto document = PickOf(documents);
        auto otherDocument = PickOf(documents);
        auto side = static_cast<Side>(Pick(4));
        bool hasOtherTool = otherTool->IsOpen() && otherTool != tool;
        bool hasOtherDocument = otherDocument->IsOpen() && otherDocument != document;
        // Built anew in each step, because the actions refer to the locals of this call.
        const std::pair<const char*, std::function<void()>> steps[] = {
            {"dock at the edge", [&] { tool->Dock(site, side); }},
            {"dock beside",
             [&] {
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
                 if (tool->IsOpen()) tool->MoveToIndex(Pick(4));
             }},
            {"drop the floating window", [&] { Drop(*tool, *otherTool, side); }},
            {"open a document", [&] { document->Open(); }},
            {"close a document", [&] { document->Close(); }},
            {"split the documents",
             [&] {
                 if (hasOtherDocument) document->Dock(otherDocument, side);
             }},
            {"float a document", [&] { document->Float(); }},
            {"bring a document back", [&] { document->MoveToMdi(site->PrimaryDockHost().get()); }},
            {"move to the next documents", [&] { document->MoveToNextContainer(); }},
            {"tile", [&] { site->TileDocumentsHorizontally(); }},
            {"cascade", [&] { site->CascadeDocuments(); }},
            {"activate", [&] { (Pick(2) ? Ref<DockingWindow>(tool) : document)->Activate(Pick(2)); }},
        };
        const auto& [name, act] = steps[Pick(std::size(steps))];
        // Noted before the action, as the starting layout is gone afterwards. Attaching tool a to
        // b with documents C and D and side 2 drawn reads "abCD: attach 2". The side is drawn and
        // noted even where the action has no use for it.
        history = base::ToUtf8(*tool->Title() + *otherTool->Title() + *document->Title() + *otherDocument->Title()) + ": " +
                  name + " " + std::to_string(static_cast<int>(side)) + "\n" + Layout() + "\n" + FloatingLayout();
        act();
        // Only one step in three lets waiting work finish, so operations also meet a layout that
        // has not settled.
        if (Pick(3) == 0) host.RunUntilIdle();
    }

    /// What a drag allows.
    void Drop(const DockingWindow& dragged, const DockingWindow& other, Side side) {
        auto source = RefOf(dragged.GetDockHost());
        auto target = other.ParentContainer();
        // Only a floating host can be dropped, and not on a container of its own.
        if (!source || !source->IsFloatingDockHost() || !target || target->GetDockHost() == source.get()) return;
        bool isSide = Pick(2);
        // The container is asked first, as in a drag. Without a side the windows join its tabs.
        if (!(isSide ? target->SupportsInnerSideDock(source.get()) : target->SupportsAttach(source.get()))) return;
        LayoutChangeProcessor(*site).Dock(source, target, isSide ? std::optional(side) : std::nullopt);
    }

    void Check() {
        std::map<const DockingWindow*, int> places;
        // Counts how often each window stands in the hierarchy. One that is not found reads as 0
        // below, which is right for a closed window.
        for (const auto& window : HierarchyHelper::FindAll<DockingWindow>(*site)) ++places[window.get()];
        for (const auto& window : site->AllDockingWindows()) {
            SCOPED_TRACE(base::ToUtf8(*window->Title()));
            ASSERT_EQ(places[window.get()], window->IsOpen() ? 1 : 0);
            if (!window->IsOpen()) continue;
            ASSERT_EQ(window->ParentContainer()->State(), window->State());
            ASSERT_EQ(window->IsFloating(), window->GetDockHost()->IsFloatingDockHost());
        }
        for (const auto& dockHost : site->AllDockHosts()) {
            ASSERT_FALSE(dockHost->IsInLayoutChange());
            for (const auto& split : HierarchyHelper::SearchHierarchy<SplitContainer>(*dockHost)) {
                // A split with a single child should have given way to that child.
                ASSERT_GE(split.node->Children().Count(), 2);
                auto around = std::dynamic_pointer_cast<SplitContainer>(split.parentNode);
                // A split directly inside one of the same orientation should have been merged into
                // it.
                ASSERT_TRUE(!around || around->Orientation() != split.node->Orientation());
            }
            for (const auto& container : HierarchyHelper::FindAll<DockingWindowContainerBase>(*dockHost)) {
                ASSERT_GT(container->Children().Count(), 0);
                ASSERT_EQ(container->GetDockHost(), dockHost.get());
                // Something is selected exactly when there are windows to select from.
                ASSERT_EQ(container->SelectedWindow() != nullptr, container->ContainsDockingWindows());
            }
        }
        ASSERT_TRUE(!site->ActiveWindow() || site->ActiveWindow()->IsOpen());
    }

    std::mt19937 random;
    std::vector<Ref<ToolWindow>> tools;
    std::vector<Ref<DocumentWindow>> documents;
    std::string history;
};

TEST_F(RandomLayout, KeepsEachWindowInOnePlace) {
    const char* wanted = std::getenv("SEED");
    // Set SEED to the number from a failed run to get the same draws again. Text that is no number
    // counts as 0.
    unsigned seed = wanted ? static_cast<unsigned>(std::atoi(wanted)) : std::random_device()();
    random.seed(seed);
    // A fatal assertion only leaves Check, so the loop has to look for it and stop.
    for (int step = 0; step < 2000 && !HasFatalFailure(); ++step) {
        Step();
        // Made after the step, so that "now" shows the layout that Check is about to judge.
        SCOPED_TRACE("SEED=" + std::to_string(seed) + ", step " + std::to_string(step) + ", " + history + "\nnow\n" +
                     Layout() + "\n" + FloatingLayout());
        Check();
    }
}

}  // namespace
}  // namespace veltramond::docking
