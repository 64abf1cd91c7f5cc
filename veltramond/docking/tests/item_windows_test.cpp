/*
 * Binds lists of items to a dock site and checks that windows and items stay in step in both
 * directions, also when a window moves to a linked dock site. A list change makes or clears
 * windows through the overrides of the test's own dock site, which log it as text, with a plus for
 * a registered window and a minus for a cleared one. Closing, removing or moving a window changes
 * the list in turn. Tests take the log after each step, which empties it.
 */
#include "veltramond/docking/tests/docking_test.h"
#include "veltramond/platform/elements/grid.h"
#include "veltramond/platform/markup/data_template.h"
#include "veltramond/platform/markup/style.h"

namespace veltramond::docking {
namespace {

// The fields are constant, and lookups go by the object, so two files of the same name are
// different items.
class File : public base::Object {
    CLASS(File, base::Object)
public:
    explicit File(std::u16string name, bool isOpen = true) : name(std::move(name)), isOpen(isOpen) {}
    const std::u16string name;
    const bool isOpen;
};

/// Gives windows the names of their files, and opens some of them.
class FileSite : public DockSite {
    CLASS(FileSite, DockSite)
public:
    std::string registered;
    int documentChanges = 0;
    int unregistered = 0;

protected:
    void PrepareContainerForItemOverride(DockingWindow& container, const Value& item, DockingWindowItemKind kind) override {
        // The base prepares the window first, so the title and the open state set below have the
        // last word.
        DockSite::PrepareContainerForItemOverride(container, item, kind);
        auto file = base::As<File>(item.Object());
        // Items may be windows themselves. Those keep their own title and are not opened here.
        if (!file) return;
        container.SetTitle(file->name);
        container.SetIsOpen(file->isOpen);
    }
    void ClearContainerForItemOverride(DockingWindow& container, const Value& item, DockingWindowItemKind kind) override {
        DockSite::ClearContainerForItemOverride(container, item, kind);
        // Noted when the container is cleared, not when the window is unregistered; the latter has
        // its own counter.
        registered += "-" + base::ToUtf8(container.Title().value_or(u"?"));
    }
    void OnWindowRegistered(DockingWindowEventArgs& arguments) override {
        registered += "+" + base::ToUtf8(arguments.window->Title().value_or(u"?"));
    }
    void OnWindowUnregistered(DockingWindowEventArgs&) override { ++unregistered; }
    void OnPrimaryDocumentChanged(DockingWindowEventArgs&) override { ++documentChanges; }
};

using Files = base::ObservableCollection<Ref<Object>>;

class ItemWindows : public DockingTest {
protected:
    ItemWindows() {
        // The workspace must leave the dock site of the base fixture before it can become the
        // child of another.
        site->SetChild(nullptr);
        files = Make<FileSite>();
        files->SetAreNewTabsInsertedBeforeExistingTabs(false);
        files->SetChild(workspace);
        // The helpers of the base fixture work on this member, so from here on they use the new
        // dock site.
        site = files;
        host.SetContent(site);
    }
    std::string TakeRegistered() { return std::exchange(files->registered, {}); }

    Ref<FileSite> files;
    Ref<Files> items = Make<Files>();
};

TEST_F(ItemWindows, FollowTheirItems) {
    auto make = [](const char16_t* name, bool isOpen = true) { return Make<File>(name, isOpen); };
    items->Add(make(u"a"));
    items->Add(make(u"b", false));
    items->Add(make(u"c"));
    site->SetDocumentItemsSource(items);
    // The closed b is registered like the others and merely does not appear in the layout.
    EXPECT_EQ(TakeRegistered(), "+a+b+c");
    EXPECT_EQ(Layout(), "<{a* c}>");
    EXPECT_EQ(site->ContainerFromItem((*items)[1])->Title(), u"b");
    EXPECT_FALSE(site->ContainerFromItem(Make<File>(u"b")));

    items->Insert(1, make(u"d"));
    EXPECT_EQ(TakeRegistered(), "+d");
    // The list goes from a, d, b, c to a, b, c, d. A move makes no window and clears none.
    items->Move(1, 3);
    EXPECT_EQ(TakeRegistered(), "");
    items->Set(3, make(u"e"));
    EXPECT_EQ(TakeRegistered(), "-d+e");
    items->RemoveAt(0);
    EXPECT_EQ(TakeRegistered(), "-a");
    // The list now holds b, c and e, of which b is closed.
    EXPECT_EQ(Layout(), "<{c* e}>");

    // A closed document takes its item along, and nothing else.
    site->ContainerFromItem((*items)[1])->Close();
    EXPECT_EQ(items->Count(), 2);
    EXPECT_EQ(TakeRegistered(), "-c");
    // Dropping the list clears all its windows, the closed b included.
    site->SetDocumentItemsSource(nullptr);
    EXPECT_EQ(TakeRegistered(), "-b-e");
    EXPECT_EQ(site->DocumentWindows().Count(), 0);
}

TEST_F(ItemWindows, TakeNoItemOfAnotherWindowAlong) {
    auto twice = Make<File>(u"a");
    items->Add(twice);
    items->Add(Make<File>(u"b"));
    items->Add(twice);
    site->SetDocumentItemsSource(items);
    // The same object stands at 0 and 2, and its first entry is replaced by itself. The window
    // that goes must not remove the other entry, so the count stays at three.
    items->Set(0, twice);
    EXPECT_EQ(items->Count(), 3);
    items->RemoveAt(0);
    EXPECT_EQ(items->Count(), 2);
    EXPECT_EQ(Layout(), "<{b* a}>");
    // One entry for the file is left, and closing its window takes exactly that one.
    site->ContainerFromItem(twice)->Close();
    EXPECT_EQ(items->Count(), 1);
    EXPECT_EQ(Layout(), "<{b*}>");
}

TEST_F(ItemWindows, MayBeTheItemsThemselves) {
    auto own = Make<ToolWindow>();
    own->SetTitle(u"own");
    own->SetContent(u"text");
    items->Add(own);
    items->Add(Make<File>(u"made"));
    site->SetToolItemsSource(items);
    // The window that is its own item has not been opened, so just the one made for the file
    // shows.
    EXPECT_EQ(Layout(), "(<> | [made*])");
    EXPECT_TRUE(own->IsContainerForItem());
    own->Open();
    // Its content remains the text; it is not replaced by the item, which would be the window
    // itself.
    EXPECT_EQ(own->Content(), Value(u"text"));
    EXPECT_EQ(site->ContainerFromToolItem(own), own);
}

TEST_F(ItemWindows, AreMadeAnewWithAnotherTemplate) {
    items->Add(Make<File>(u"a"));
    items->Add(Make<File>(u"b"));
    site->SetDocumentItemsSource(items);
    site->DocumentWindows()[1]->Activate();
    // Counters and log are emptied, so that what follows is due to the template alone.
    files->documentChanges = 0;
    TakeRegistered();
    auto shown = Make<platform::DataTemplate>();
    site->SetDocumentItemTemplate(shown);
    // All old windows are cleared before the first new one is registered, yet the primary document
    // changes just once.
    EXPECT_EQ(TakeRegistered(), "-a-b+a+b");
    EXPECT_EQ(files->documentChanges, 1);
    EXPECT_EQ(site->DocumentWindows()[0]->ContentTemplate(), shown);
}

TEST_F(ItemWindows, KeepAStyleThatSomebodyElseHasSet) {
    auto makeStyle = [] { return Make<platform::Style>(DockingWindow::StaticType()); };
    auto ofSite = makeStyle();
    auto other = makeStyle();
    site->SetToolItemContainerStyle(ofSite);
    items->Add(Make<File>(u"a", false));
    site->SetToolItemsSource(items);
    auto window = site->ToolWindows()[0];
    EXPECT_EQ(window->Style(), ofSite);
    items->Clear();
    // A style that came from the dock site goes with the item, while the one set by hand below
    // outlasts both adding and clearing.
    EXPECT_EQ(window->Style(), nullptr);

    window = Make<ToolWindow>();
    window->SetStyle(other);
    items->Add(window);
    EXPECT_EQ(window->Style(), other);
    items->Clear();
    EXPECT_EQ(window->Style(), other);
}

TEST_F(ItemWindows, TakeTheirItemsToALinkedDockSite) {
    auto away = Make<FileSite>();
    auto awayItems = Make<Files>();
    auto page = Make<platform::Grid>();
    // The page replaces the dock site as the content of the host first, which frees the dock site
    // to become a child of the page.
    host.SetContent(page);
    page->Children().Add(site);
    page->Children().Add(away);
    host.RunUntilIdle();
    site->SetToolItemsSource(items);
    away->SetToolItemsSource(awayItems);
    items->Add(Make<File>(u"a"));
    auto window = site->ToolWindows()[0];

    EXPECT_THROW(window->MoveToLinkedDockSite(*away), base::InvalidOperationException);
    site->LinkDockSite(away);
    // Linking twice or to itself adds nothing, and one call links both sides.
    site->LinkDockSite(away);
    site->LinkDockSite(site);
    EXPECT_EQ(away->LinkedDockSites(), std::vector{site});
    EXPECT_EQ(site->LinkedDockSites().size(), 1u);
    EXPECT_EQ(site->AllLinkedDockHosts().size(), 2u);

    // The item travels with the window: it leaves this list, enters the other, and still leads to
    // the same window there.
    window->SetDockSite(away);
    EXPECT_EQ(items->Count(), 0);
    EXPECT_EQ(awayItems->Count(), 1);
    EXPECT_EQ(away->ContainerFromItem((*awayItems)[0]), window);
    EXPECT_EQ(away->ToolWindows().Count(), 1);
    EXPECT_EQ(site->ToolWindows().Count(), 0);

    window->MoveToLinkedDockSite(*site);
    EXPECT_EQ(items->Count(), 1);
    EXPECT_EQ(awayItems->Count(), 0);
    EXPECT_EQ(site->ContainerFromItem((*items)[0]), window);
    TakeRegistered();
    site->ToolWindows().Remove(site->ToolWindows()[0]);
    EXPECT_EQ(items->Count(), 0);
    // Once when the window left for the other dock site, once for the removal just now.
    EXPECT_EQ(files->unregistered, 2);
    EXPECT_FALSE(window->GetDockSite());

    away->UnlinkDockSite(site);
    EXPECT_TRUE(site->LinkedDockSites().empty());
    site->LinkDockSite(away);
    page->Children().Remove(*away);
    // The exchange empties the variable, and its former value ends with this statement. The link
    // must not keep the other dock site alive, so the weak reference expires.
    WeakRef<DockSite> link = std::exchange(away, nullptr);
    host.RunUntilIdle();
    EXPECT_TRUE(link.expired());
    EXPECT_TRUE(site->LinkedDockSites().empty());
}

/// Programs keep their items in lists of their own kind, and some of them keep windows.
TEST_F(ItemWindows, TakeItemsOfAnyKindAlong) {
    auto away = Make<FileSite>();
    site->LinkDockSite(away);
    // A data context is handed down to the windows inside, and the check further below makes sure
    // that it is not taken for an item.
    for (const auto& each : {site, Ref<DockSite>(away)}) each->SetDataContext(u"data of the page");
    auto here = Make<base::ObservableCollection<Ref<File>>>(std::vector{Make<File>(u"a"), Make<File>(u"b")});
    auto there = Make<base::ObservableCollection<Ref<File>>>();
    site->SetToolItemsSource(here);
    away->SetToolItemsSource(there);
    // Held here, because the list drops the file when its window moves.
    auto file = (*here)[0];
    site->ContainerFromItem(file)->MoveToLinkedDockSite(*away);
    EXPECT_EQ(here->Count(), 1);
    ASSERT_EQ(there->Count(), 1);
    EXPECT_EQ((*there)[0], file);

    auto windows = Make<base::ObservableCollection<Ref<ToolWindow>>>(std::vector{Make<ToolWindow>()});
    site->SetToolItemsSource(windows);
    away->SetToolItemsSource(items);
    auto own = (*windows)[0];
    own->SetContent(u"text");
    // This list holds windows, the other one objects in general. The window is its own item and
    // enters the other list as itself.
    own->MoveToLinkedDockSite(*away);
    EXPECT_EQ(windows->Count(), 0);
    ASSERT_EQ(items->Count(), 1);
    EXPECT_EQ((*items)[0], own);
    EXPECT_FALSE(away->ContainerFromItem(u"data of the page"));
    away->SetToolItemsSource(nullptr);
    EXPECT_EQ(own->Content(), Value(u"text"));
}

TEST_F(ItemWindows, GoWhereAHandlerSendsThem) {
    auto away = Make<FileSite>();
    // The handler runs while the window is being destroyed and gives it a new owner, which must
    // survive the rest of the destruction.
    auto sending =
        site->WindowUnregistered().Subscribe([&](auto&, auto& arguments) { arguments.window->SetDockSite(away); });
    auto window = OpenDocument(u"a");
    window->Destroy();
    EXPECT_EQ(window->GetDockSite(), away.get());
    EXPECT_EQ(site->DocumentWindows().Count(), 0);
    EXPECT_EQ(away->DocumentWindows().Count(), 1);
}

}  // namespace
}  // namespace veltramond::docking
