/*
 * Drives the docking commands, by key and by direct call, and checks their effect on a dock site.
 * The tests compare the one-line text from the fixture's layout helpers, or the text that Describe
 * makes of a context menu. Command requests and activation finish when the headless host runs
 * until idle, so that call stands between an action and a check that depends on it. One test drops
 * the whole site and asks through weak references whether anything survived.
 */
#include "veltramond/docking/tests/docking_test.h"
#include "veltramond/platform/controls/menu_flyout.h"

namespace veltramond::docking {
namespace {

using platform::VirtualKey;
using platform::VirtualKeyModifiers;

class Commands : public DockingTest {
protected:
    /// The names of the items without "MenuItem", and a line for each separator. What cannot be done stands in brackets, and
    /// what is checked has a mark.
    static std::string Describe(const Ref<platform::MenuFlyout>& menu) {
        std::string text;
        // A null menu gives an empty text, since the condition tests it before asking for the
        // items.
        for (int i = 0; menu && i < menu->Items().Count(); ++i) {
            text += text.empty() ? "" : " ";
            auto item = base::As<platform::MenuFlyoutItem>(menu->Items()[i]);
            if (!item) {
                text += "|";
                continue;
            }
            auto name = base::ToUtf8(item->Name());
            // Cuts the last eight characters without looking at them, so an item's name must end
            // in "MenuItem"; with a shorter name the unsigned size would wrap round.
            name.resize(name.size() - std::string("MenuItem").size());
            auto toggle = base::As<platform::ToggleMenuFlyoutItem>(item);
            if (toggle && toggle->IsChecked()) name = "x" + name;
            // Asks with the item's own parameter, as a click would pass it. The mark is already in
            // the name here, so a checked item that cannot be done reads "(xPinTab)".
            text += item->Command()->CanExecute(item->CommandParameter()) ? name : "(" + name + ")";
        }
        return text;
    }
};

TEST_F(Commands, GoFromDocumentToDocument) {
    EXPECT_FALSE(site->ActivateNextDocumentCommand()->CanExecute());
    auto one = OpenDocument(u"one");
    auto two = OpenDocument(u"two");
    auto three = OpenDocument(u"three");
    auto tool = DockedTool(u"tool", site, Side::Left);
    tool->Activate();
    host.RunUntilIdle();
    // Escape leaves the tool for the document used last. Ctrl+F6 goes forward and wraps from three
    // to one, with Shift it goes back and wraps from one to three. Ctrl+F4 closes three, and one,
    // active just before it, takes over. The rows build on each other, so their order counts.
    const std::tuple<VirtualKey, VirtualKeyModifiers, Ref<DockingWindow>> steps[] = {
        {VirtualKey::Escape, VirtualKeyModifiers::None, three},
        {VirtualKey::F6, VirtualKeyModifiers::Control, one},
        {VirtualKey::F6, VirtualKeyModifiers::Control, two},
        {VirtualKey::F6, VirtualKeyModifiers::Control | VirtualKeyModifiers::Shift, one},
        {VirtualKey::F6, VirtualKeyModifiers::Control | VirtualKeyModifiers::Shift, three},
        {VirtualKey::F4, VirtualKeyModifiers::Control, one},
    };
    for (const auto& [key, modifiers, expected] : steps) {
        host.PressKey(key, modifiers);
        EXPECT_EQ(site->ActiveWindow(), expected) << static_cast<int>(key);
    }
    EXPECT_FALSE(three->IsOpen());

    site->SetCanDocumentWindowsClose(false);
    EXPECT_FALSE(site->CloseAllDocumentsCommand()->CanExecute());
    EXPECT_FALSE(site->ClosePrimaryDocumentCommand()->CanExecute());
    // The window's own value beats the site's. One still follows the site and stays, so closing
    // all documents takes two alone.
    two->SetCanClose(true);
    site->CloseAllDocumentsCommand()->Execute();
    EXPECT_EQ(Layout(), "([tool*] | <{one*}>)");
}

TEST_F(Commands, ShowDocumentsInFramesOrAsTabs) {
    int changes = 0;
    auto changed = site->MdiKindChanged().Subscribe([&](auto&, auto) { ++changes; });
    OpenDocument(u"one");
    // A kind may come as a number or as the enum value. A string is not read as a kind, even if it
    // spells one, and ends in None. Each row differs from the kind before it, starting from
    // Tabbed, which makes four changes.
    for (const auto& [parameter, kind] : {std::pair<Value, MdiKind>{2, MdiKind::Standard},
                                          {MdiKind::Tabbed, MdiKind::Tabbed},
                                          {MdiKind::Standard, MdiKind::Standard},
                                          {u"Tabbed", MdiKind::None}}) {
        site->SetMdiKindCommand()->Execute(parameter);
        EXPECT_EQ(site->MdiKind(), kind);
        EXPECT_EQ(site->CascadeDocumentsCommand()->CanExecute(), kind != MdiKind::None);
    }
    EXPECT_EQ(changes, 4);
}

TEST_F(Commands, OfWindowsWorkWhereTheyMakeSense) {
    auto tool = Tool(u"tool");
    // Never given to a dock site, so there is nowhere to open it. Its layout kind is its own
    // property and can be set all the same.
    auto lonely = Make<ToolWindow>();
    EXPECT_FALSE(lonely->ActivateCommand()->CanExecute() || lonely->OpenCommand()->CanExecute() ||
                 lonely->MoveToMdiCommand()->CanExecute());
    lonely->SetTabbedMdiLayoutKindCommand()->Execute(TabLayoutKind::Pinned);
    EXPECT_EQ(lonely->TabbedMdiLayoutKind(), TabLayoutKind::Pinned);
    // Without a parameter the command falls back to Normal.
    lonely->SetTabbedMdiLayoutKindCommand()->Execute();
    EXPECT_EQ(lonely->TabbedMdiLayoutKind(), TabLayoutKind::Normal);

    tool->ActivateCommand()->Execute();
    // The command puts the work off: the window is still closed here and opens when the host runs
    // until idle.
    EXPECT_FALSE(tool->IsOpen());
    host.RunUntilIdle();
    EXPECT_TRUE(tool->IsActive());
    EXPECT_FALSE(tool->CloseOthersCommand()->CanExecute());
    int asked = 0;
    auto requery = tool->FloatCommand()->CanExecuteChanged().Subscribe([&](auto&, auto) { ++asked; });
    tool->SetCanFloat(false);
    EXPECT_GT(asked, 0);
    EXPECT_FALSE(tool->FloatCommand()->CanExecute());
    // An empty value withdraws the window's own answer, and the site decides again.
    tool->SetCanFloat(std::nullopt);
    tool->FloatCommand()->Execute();
    EXPECT_EQ(FloatingLayout(), "[tool*]");
    EXPECT_FALSE(tool->FloatCommand()->CanExecute());
    tool->DestroyCommand()->Execute();

    auto one = OpenDocument(u"one");
    auto two = OpenDocument(u"two");
    // The one other document may not close, which leaves CloseOthers on one with nothing to do.
    two->SetCanClose(false);
    EXPECT_FALSE(one->CloseOthersCommand()->CanExecute());
    one->MoveToNewVerticalContainerCommand()->Execute();
    EXPECT_EQ(Layout(), "<({two*} | {one*})>");
    // Now alone in its container, one would gain nothing from a further split.
    EXPECT_FALSE(one->MoveToNewHorizontalContainerCommand()->CanExecute());
    one->MoveToPreviousContainerCommand()->Execute();
    EXPECT_EQ(Layout(), "<{two one*}>");
    // Called on two but meant for its container: one closes, while two stays because it may not
    // close.
    two->CloseAllInContainerCommand()->Execute();
    EXPECT_EQ(Layout(), "<{two*}>");
}

TEST_F(Commands, FollowTheDockSiteUntilTheWindowSaysOtherwise) {
    auto tool = DockedTool(u"tool", site, Side::Left);
    auto document = OpenDocument(u"document");
    EXPECT_FALSE(document->CanFloatResolved());
    site->SetCanToolWindowsAttach(false);
    EXPECT_FALSE(tool->CanAttachResolved());
    tool->SetCanAttach(true);
    EXPECT_TRUE(tool->CanAttachResolved());
    tool->SetCanAttach(std::nullopt);
    // Among documents, their host decides.
    tool->MoveToMdi();
    // The site still says no to tool windows, yet the answer is yes, because the tool now asks
    // mdiHost.
    EXPECT_TRUE(tool->CanAttachResolved());
    mdiHost->SetCanDocumentsAttach(false);
    EXPECT_FALSE(tool->CanAttachResolved() || document->CanAttachResolved());
    site->SetMdiKind(MdiKind::Standard);
    // The change of kind has put another host in the primary place, hence the cast. Maximizing and
    // minimizing are decided apart from each other.
    base::As<StandardMdiHost>(site->PrimaryMdiHost())->SetCanWindowsMaximize(false);
    EXPECT_FALSE(document->CanStandardMdiMaximizeResolved());
    EXPECT_TRUE(document->CanStandardMdiMinimizeResolved());
}

TEST_F(Commands, KeepNobodyAlive) {
    auto tool = DockedTool(u"tool", site, Side::Left);
    DockedTool(u"hidden", site, Side::Left)->AutoHide(Side::Right);
    DockedTool(u"afloat", site, Side::Left)->Float();
    OpenDocument(u"document");
    site->SetMdiKind(MdiKind::Standard);
    OpenDocument(u"another");
    // The menu outlives the site on purpose: if its commands owned a window or the site, the links
    // below would not expire.
    auto menu = DockSite::CreateToolWindowContextMenu(tool);
    std::vector<WeakRef<Object>> links{site};
    for (const auto& window : site->AllDockingWindows()) links.push_back(window);
    for (const auto& dockHost : site->AllDockHosts()) links.push_back(dockHost);
    tool = nullptr;
    host.SetContent(nullptr);
    mdiHost = nullptr;
    workspace = nullptr;
    site = nullptr;
    // Lets delayed work and timers run out, which might otherwise still hold a reference.
    host.Advance(std::chrono::seconds(1));
    for (const auto& link : links) {
        EXPECT_TRUE(link.expired()) << base::ToUtf8(link.expired() ? u"" : link.lock()->GetType().Name());
    }
    // An item that can be done and has another after it would read "MakeFloatingWindow ", with the
    // space right behind the word. In brackets a ")" comes between.
    EXPECT_EQ(Describe(menu).find("Window "), std::string::npos) << "nothing can be done any more";
}

TEST_F(Commands, StandInMenus) {
    auto files = DockedTool(u"files", site, Side::Left);
    // The tool is docked already, hence the brackets round MakeDockedWindow.
    EXPECT_EQ(Describe(DockSite::CreateToolWindowContextMenu(files)),
              "MakeFloatingWindow (MakeDockedWindow) MakeDocumentWindow ToggleWindowAutoHideState CloseWindow");
    site->SetMdiKind(MdiKind::None);
    EXPECT_EQ(Describe(DockSite::CreateToolWindowContainerContextMenu(files->ParentToolWindowContainer())),
              "MakeFloatingWindow (MakeDockedWindow) ToggleWindowAutoHideState CloseWindow");
    site->SetMdiKind(MdiKind::Tabbed);

    auto one = OpenDocument(u"one");
    EXPECT_EQ(Describe(site->CreateTabbedMdiWindowContextMenu(one)),
              "CloseWindow (CloseOthers) CloseAllInContainer CloseAllDocuments | PinTab");
    OpenDocument(u"two");
    one->SetTabbedMdiLayoutKind(TabLayoutKind::Pinned);
    site->SetCanDocumentWindowsFloat(true);
    // The second document enables CloseOthers and brings the items for new containers, the site's
    // permission brings the one for floating.
    EXPECT_EQ(Describe(site->CreateTabbedMdiWindowContextMenu(one)),
              "CloseWindow CloseOthers CloseAllInContainer CloseAllDocuments | MakeFloatingWindow | xPinTab | "
              "MoveToNewHorizontalContainer MoveToNewVerticalContainer");
    // Afloat, one is alone in its container again, so CloseOthers is off, and the items for new
    // containers give way to the one that leads back. The preview state adds KeepTabOpen.
    one->Float();
    one->SetTabbedMdiLayoutKind(TabLayoutKind::Preview);
    EXPECT_EQ(
        Describe(site->CreateTabbedMdiWindowContextMenu(one)),
        "CloseWindow (CloseOthers) CloseAllInContainer CloseAllDocuments | (MakeFloatingWindow) | PinTab KeepTabOpen | "
        "MoveToPrimaryMdiHost");
    EXPECT_EQ(Describe(site->CreateStandardMdiWindowContextMenu(one)), "CloseWindow (CloseOther) CloseAllDocuments");

    DockedTool(u"more", site, Side::Left)->Attach(files);
    files->ParentToolWindowContainer()->AutoHide(Side::Left);
    DockedTool(u"other", site, Side::Right)->AutoHide(Side::Left);
    // The numbers start anew in each container: files and more share the first one and get 1 and
    // 2, other sits in the second and gets 1.
    EXPECT_EQ(Describe(DockSite::CreateAutoHideContextMenu(site->PrimaryDockHost(), Side::Left)),
              "Activate1 Activate2 Activate1");
}

}  // namespace
}  // namespace veltramond::docking
