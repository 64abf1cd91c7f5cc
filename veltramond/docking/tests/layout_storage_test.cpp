/*
 * Saves the layout of a dock site as XML, disturbs the site, loads the text again and compares the
 * trees. The serializer works on a live site, while LayoutXml turns the nodes between the two into
 * text and back, so some tests need no windows at all. Windows are matched with their records by
 * serialization id, and places in the tree refer to them by unique id. Event handlers step in
 * halfway, to throw or to open windows, and the site must still end in a whole state. Text that
 * cannot be read must leave the present layout as it was.
 */
#include "veltramond/base/description.h"
#include "veltramond/docking/serialization/dock_site_layout_serializer.h"
#include "veltramond/docking/serialization/layout_xml.h"
#include "veltramond/docking/tests/docking_test.h"

namespace veltramond::docking {
namespace {

/// A class of windows that a program may have, and one that it keeps to itself.
class OwnWindow : public ToolWindow {
    CLASS(OwnWindow, ToolWindow)
};
// Stays unregistered on purpose, unlike OwnWindow, which a test describes before use. Describing
// it anywhere would spoil the check that such a class cannot be created from a file.
class SecretWindow : public ToolWindow {
    CLASS(SecretWindow, ToolWindow)
};

/// What a program may want to remember beside the layout.
class XmlBookmark : public XmlObjectBase {
    CLASS(XmlBookmark, XmlObjectBase)
public:
    const std::u16string& File() const { return file; }
    void SetFile(const std::u16string& value) { file = value; }
    Side Edge() const { return edge; }
    void SetEdge(Side value) { edge = value; }

private:
    std::u16string file;
    Side edge = Side::Left;
};

class LayoutStorage : public DockingTest {
protected:
    // Documents are saved and loaded, too, unless a test chooses another behavior for itself.
    LayoutStorage() { serializer->SetSerializationBehavior(DockSiteSerializationBehavior::All); }

    std::string Save() { return serializer->SaveToText(*site); }
    // If the text is refused, the exception leaves before the host runs. Tests that look at the
    // site before it is idle call the serializer directly instead.
    void Load(const std::string& text) {
        serializer->LoadFromText(text, *site);
        host.RunUntilIdle();
    }
    /// A layout with these lines inside.
    static std::string File(const std::string& content, const std::string& attributes = "SerializationFormat='All'") {
        return "<DockSiteLayout xmlns:xsi='http://www.w3.org/2001/XMLSchema-instance' " + attributes + ">" + content +
               "</DockSiteLayout>";
    }
    static std::string IdText(const DockingWindow& window) { return base::ToUtf8(window.UniqueId().ToString()); }

    Ref<DockSiteLayoutSerializer> serializer = Make<DockSiteLayoutSerializer>();
};

TEST_F(LayoutStorage, BringsEverythingBack) {
    auto files = DockedTool(u"files", site, Side::Left);
    DockedTool(u"search", site, Side::Left)->Attach(files);
    DockedTool(u"output", site, Side::Bottom);
    DockedTool(u"hidden", site, Side::Right)->AutoHide(Side::Right);
    auto afloat = DockedTool(u"afloat", site, Side::Right);
    afloat->Float(Point(40, 50), Size(300, 200));
    auto one = OpenDocument(u"one");
    OpenDocument(u"two")->Dock(one, Side::Right);
    OpenDocument(u"three");
    // Activated last, so that the active window differs from the one opened last and the load has
    // to restore it.
    one->Activate();
    host.RunUntilIdle();
    const auto layout = Layout();
    const auto floating = FloatingLayout();
    const auto saved = Save();

    files->Close();
    site->CascadeDocuments();
    afloat->Dock(site, Side::Top);
    site->SetMdiKind(MdiKind::Standard);
    host.RunUntilIdle();
    ASSERT_NE(Layout(), layout);
    // Not Load, because the site must save the same text even before the host has run. The second
    // Save further down shows that the pending work changes nothing either.
    serializer->LoadFromText(saved, *site);
    EXPECT_EQ(Save(), saved);
    host.RunUntilIdle();
    EXPECT_EQ(Layout(), layout);
    EXPECT_EQ(FloatingLayout(), floating);
    EXPECT_EQ(site->ActiveWindow(), one);
    EXPECT_TRUE(one->IsActive());
    EXPECT_EQ(afloat->GetDockHost()->FloatingWindowLocation(), Point(40, 50));
    EXPECT_EQ(Save(), saved);
}

TEST_F(LayoutStorage, ForgetsWhereAClosedWindowFloated) {
    auto tool = Tool(u"tool");
    // Saved before the window ever floated. Loading must drop the floating place it gets
    // afterwards, so Open falls back to docking at the right.
    const auto saved = Save();
    tool->Float(Point(40, 50), Size(300, 200));
    Load(saved);
    tool->Open();
    EXPECT_EQ(Layout(), "(<> | [tool*])");
}

TEST_F(LayoutStorage, LetsAWindowFloatAsTheProgramSaid) {
    auto tool = Tool(u"tool");
    // Set by the program and not by a move of the user, so it holds for a window that has never
    // been open and survives saving and loading.
    tool->SetIsFloating(true);
    Load(Save());
    tool->Open();
    EXPECT_EQ(FloatingLayout(), "[tool*]");
}

TEST_F(LayoutStorage, LeavesDocumentsAloneWhenItKnowsToolWindowsOnly) {
    auto tool = DockedTool(u"tool", site, Side::Left);
    auto asDocument = DockedTool(u"asDocument", site, Side::Left);
    // A tool window among the documents still belongs to the tool windows, so this behavior saves
    // it and brings it back there.
    asDocument->MoveToMdi();
    serializer->SetSerializationBehavior(DockSiteSerializationBehavior::ToolWindowsOnly);
    const auto saved = Save();
    OpenDocument(u"one");
    OpenDocument(u"two");
    tool->Dock(site, Side::Bottom);
    asDocument->Close();
    Load(saved);
    // The documents opened since keep their order and selection, and asDocument joins behind them.
    // The dot on the far left is the docked place it left for the workspace.
    EXPECT_EQ(Layout(), "([.] | [tool*] | <{one two* asDocument}>)");
    // Neither does one that was saved where there was no place for documents.
    Load(File("<Content xsi:type='ToolWindowContainer'/>", "SerializationFormat='ToolWindowsOnly'"));
    // The file has neither a workspace nor any windows, so the tool windows close, while both
    // documents stay in a workspace made for them.
    EXPECT_EQ(Layout(), "<{one two*}>");
}

TEST_F(LayoutStorage, KeepsThePresentLayoutWhenTheFileIsWrong) {
    auto tool = DockedTool(u"tool", site, Side::Left);
    OpenDocument(u"one");
    const auto before = Layout();
    std::string deep;
    for (int i = 0; i < 300; ++i) deep += "<Content xsi:type='Workspace'>";
    // Each entry breaks one kind of rule. Names of values must match in case, so 'all' is not All
    // and 'docked' is not Docked. A size needs two finite numbers that are not negative, which
    // rules out 200 alone, -1,5 and 1e999,5. The root must be closed, carry the right name and
    // have no namespace.
    for (const auto& file : {
             std::string("<Layout/>"),
             std::string("<DockSiteLayout xmlns='x'/>"),
             std::string("<DockSiteLayout>"),
             File("", "SerializationFormat='all'"),
             File("<ToolWindows><ToolWindow IsOpen='yes'/></ToolWindows>"),
             File("<ToolWindows><ToolWindow State='docked'/></ToolWindows>"),
             File("<ToolWindows><ToolWindow UniqueId='1'/></ToolWindows>"),
             File("<ToolWindows><ToolWindow ContainerDockedSize='200'/></ToolWindows>"),
             File("<ToolWindows><ToolWindow ContainerDockedSize='-1,5'/></ToolWindows>"),
             File("<ToolWindows><ToolWindow ContainerDockedSize='1e999,5'/></ToolWindows>"),
             File("<ToolWindows><ToolWindow LastActiveDateTime='yesterday'/></ToolWindows>"),
             File("<ToolWindows><ToolWindow xsi:type='DocumentWindow'/></ToolWindows>"),
             File("<Content/>"),
             File("<Content xsi:type='Button'/>"),
             File(deep),
         }) {
        // The message shows only the start of the file, since the nested one is thousands of
        // characters long.
        EXPECT_THROW(Load(file), base::FormatException) << file.substr(0, 200);
        EXPECT_EQ(Layout(), before);
    }
    // An exception of the program's own handler comes out with its type unchanged, not as a
    // FormatException, and the flag for loading must be cleared on this way out as well.
    auto failing = serializer->DockingWindowDeserializing().Subscribe(
        [](auto&, auto&) { throw base::InvalidOperationException(u"No."); });
    const auto saved = Save();
    EXPECT_THROW(Load(saved), base::InvalidOperationException);
    EXPECT_EQ(Layout(), before);
    EXPECT_FALSE(site->IsDeserializingLayout());
}

TEST_F(LayoutStorage, FinishesTheLayoutWhenAHandlerThrows) {
    DockedTool(u"left", site, Side::Left);
    DockedTool(u"right", site, Side::Right)->Float(Point(40, 50), Size(300, 200));
    OpenDocument(u"document");
    host.RunUntilIdle();
    const auto saved = Save();
    auto handler = site->WindowsOpening().Subscribe([](auto&, auto&) { throw std::runtime_error("handler"); });
    // Unlike a handler that throws while windows are read, one that throws at the opening does not
    // stop the load. The layout is completed first and the exception passed on afterwards, so
    // saving gives the same text.
    EXPECT_THROW(serializer->LoadFromText(saved, *site), std::runtime_error);
    // An empty value ends the subscription.
    handler = {};
    host.RunUntilIdle();
    EXPECT_EQ(Save(), saved);

    // Also for documents that the layout does not know, and that stay open.
    handler = {};
    auto one = OpenDocument(u"one");
    auto two = OpenDocument(u"two");
    serializer->SetCanKeepExistingDocumentWindowsOpen(true);
    // Throws only for the group that starts with one. The other document must be open all the
    // same, so one failing group may not hold up the rest.
    handler = site->WindowsOpening().Subscribe([&](auto&, const DockingWindowsEventArgs& arguments) {
        if (arguments.windows.front() == one) throw std::runtime_error("handler");
    });
    EXPECT_THROW(serializer->LoadFromText(saved, *site), std::runtime_error);
    EXPECT_TRUE(two->IsOpen());
}

TEST_F(LayoutStorage, LosesNoDocumentThatAHandlerOpensMeanwhile) {
    site->SetAreDocumentWindowsDestroyedOnClose(false);
    auto stored = OpenDocument(u"stored");
    OpenDocument(u"other");
    auto late = Document(u"late");
    for (auto kind : {MdiKind::Tabbed, MdiKind::Standard}) {
        site->SetMdiKind(kind);
        // From the second round on late is open again, and it has to be closed in the file for the
        // test to mean anything.
        late->Close();
        const auto saved = Save();
        // One that the layout does not have, and one that is on its way.
        int calls = 0;
        // The counter puts the two steps in order. The first close sees 0 and opens late, which
        // leaves 1.
        auto closed = site->WindowsClosed().Subscribe([&](auto&, auto&) {
            if (calls++ == 0) late->Open();
        });
        // At 1 the handler opens stored while the load is already opening it. The count is 2 by
        // then, so the event raised by that inner call does not open it again.
        auto opening = site->WindowsOpening().Subscribe([&](auto&, auto& arguments) {
            if (std::ranges::find(arguments.windows, stored) != arguments.windows.end() && calls++ == 1) stored->Open();
        });
        Load(saved);
        // Counts the windows in the tree, so it fails both when a document is lost and when one is
        // put in twice.
        EXPECT_EQ(HierarchyHelper::FindAll<DockingWindow>(*site).size(), 3u) << Layout();
        EXPECT_TRUE(late->IsOpen());
    }
}

TEST_F(LayoutStorage, SkipsWhatItDoesNotKnow) {
    auto layout = LayoutXml::Read(File(
        "text<Other><Content xsi:type='No'/></Other><Content xsi:type='Workspace'/><Content xsi:type='No'/>"
        "<ToolWindows><ToolWindow IsOpen='1' Other='2' StandardMdiBounds='1,2,3' Type='Nobody, x'/><Other/></ToolWindows>"
        "<ToolWindows><ToolWindow xsi:nil='true'/><ToolWindow ContainerDockedSize='300 , 250'/></ToolWindows>"));
    // Two elements named ToolWindows add up to one list, and the entry marked nil is left out. Of
    // the first section one window remains, of the second the one with a size.
    ASSERT_EQ(layout->toolWindows.size(), 2u);
    EXPECT_TRUE(layout->toolWindows[0]->isOpen);
    // Bounds with three numbers and a type nobody knows count as not given, whereas a wrong
    // ContainerDockedSize makes the whole file fail.
    EXPECT_FALSE(layout->toolWindows[0]->standardMdiBounds || layout->toolWindows[0]->type);
    // Blanks around the comma are allowed.
    EXPECT_EQ(layout->toolWindows[1]->containerDockedSize, Size(300, 250));
    EXPECT_TRUE(base::As<XmlWorkspace>(layout->content));

    // A text, a number and an enumeration value, each of which has to come back with its type and
    // not just as text.
    layout->SetTag(u"mine");
    layout->toolWindows[0]->SetTag(7);
    layout->content->SetTag(Side::Bottom);
    layout = LayoutXml::Read(LayoutXml::Write(*layout));
    EXPECT_EQ(layout->Tag(), Value(u"mine"));
    EXPECT_EQ(layout->toolWindows[0]->Tag(), Value(7));
    EXPECT_EQ(layout->content->Tag(), Value(Side::Bottom));
    EXPECT_EQ(LayoutXml::Read<XmlToolWindow>(LayoutXml::Write(*layout->toolWindows[1]))->containerDockedSize,
              Size(300, 250));
    // The whole text is compared, so a property that is not set must not appear, and any new
    // default that is written out will show here.
    EXPECT_EQ(LayoutXml::Write(*Make<XmlDockSiteLayout>()),
              "<?xml version=\"1.0\" encoding=\"utf-8\"?>\n"
              "<DockSiteLayout xmlns:xsi=\"http://www.w3.org/2001/XMLSchema-instance\" "
              "xmlns:xsd=\"http://www.w3.org/2001/XMLSchema\" SerializationFormat=\"ToolWindowsOnly\" Version=\"2\"/>");
}

TEST_F(LayoutStorage, WritesEachPartAsADocumentOfItsOwn) {
    auto window = Make<XmlToolWindow>();
    window->name = u"files";
    using Windows = std::vector<Ref<XmlToolWindow>>;
    // A null entry is written as nil but skipped when read, so two entries go out and one comes
    // back.
    const auto list = LayoutXml::Write(Windows{window, nullptr});
    EXPECT_NE(list.find("<ArrayOfToolWindow "), list.npos);
    EXPECT_NE(list.find("<ToolWindow xsi:nil=\"true\"/>"), list.npos);
    auto windows = LayoutXml::Read<Windows>(list);
    ASSERT_EQ(windows.size(), 1u);
    EXPECT_EQ(windows[0]->name, u"files");

    // The list is declared with the base class, and the entries must still return as the classes
    // they were, here a track in second place.
    const auto any = LayoutXml::Write(std::vector<Ref<XmlObjectBase>>{window, Make<XmlTrack>()});
    EXPECT_TRUE(base::As<XmlTrack>(LayoutXml::Read<std::vector<Ref<XmlObjectBase>>>(any).at(1)));
    // The declared class names the root element, while the class of the object is kept beside it
    // and decides what is created on reading.
    const auto asBase = LayoutXml::Write(Ref<XmlDockingWindow>(window));
    EXPECT_NE(asBase.find("<XmlDockingWindow "), asBase.npos);
    EXPECT_TRUE(base::As<XmlToolWindow>(LayoutXml::Read<XmlDockingWindow>(asBase)));
    // A null reference can be written as well, and reads back as null.
    EXPECT_FALSE(LayoutXml::Read(LayoutXml::Write(Ref<XmlDockSiteLayout>())));
    EXPECT_EQ(LayoutXml::Read<XmlDockingWindowState>(LayoutXml::Write(XmlDockingWindowState::AutoHide)),
              XmlDockingWindowState::AutoHide);

    serializer->SetRootNode(Make<XmlDockSiteLayout>());
    serializer->SetCanSerializeUnusedLazyLoadData(true);
    serializer->SetToolWindowDeserializationBehavior(DockingWindowDeserializationBehavior::LazyLoad);
    // The serializer itself is written here, with its settings and its root node.
    // CanKeepExistingDocumentWindowsOpen was not set and has to come back as false.
    auto settings = LayoutXml::Read<DockSiteLayoutSerializer>(LayoutXml::Write(serializer));
    EXPECT_TRUE(settings->RootNode());
    EXPECT_TRUE(settings->CanSerializeUnusedLazyLoadData());
    EXPECT_FALSE(settings->CanKeepExistingDocumentWindowsOpen());
    EXPECT_EQ(settings->SerializationBehavior(), DockSiteSerializationBehavior::All);
    EXPECT_EQ(settings->ToolWindowDeserializationBehavior(), DockingWindowDeserializationBehavior::LazyLoad);
    EXPECT_THROW(LayoutXml::Read<DockSiteLayoutSerializer>("<DockSiteLayoutSerializer><SerializationBehavior>Some"
                                                           "</SerializationBehavior></DockSiteLayoutSerializer>"),
                 base::FormatException);
}

TEST_F(LayoutStorage, KeepsTagsThatItDoesNotKnow) {
    // Holds what is easily lost on the way: a type with a foreign prefix, an attribute in a
    // namespace, an escaped character, a child with a default namespace of its own, and blanks
    // between text and elements.
    const std::string tag =
        "<Tag xmlns:a='urn:a' xsi:type='a:Note' a:x='1' xml:space='preserve' y='&lt;'>one <b xmlns='urn:b'><c/> "
        "</b>two</Tag>";
    auto layout = LayoutXml::Read(File(tag + "<Content xsi:type='Workspace'><Tag><Entry/> <Entry/></Tag></Content>"));
    ASSERT_FALSE(layout->Tag().IsNull());
    const auto saved = LayoutXml::Write(*layout);
    // Quotes may change from single to double, but the blank behind the inner element must stay.
    EXPECT_NE(saved.find(">one <b xmlns=\"urn:b\"><c/> </b>two</Tag>"), saved.npos) << saved;
    auto again = LayoutXml::Read(saved);
    EXPECT_EQ(again->Tag(), layout->Tag());
    EXPECT_EQ(again->content->Tag(), layout->content->Tag());
    // Writing what was read gives the same text again, so a tag does not change a little more with
    // each save.
    EXPECT_EQ(LayoutXml::Write(*again), saved);
    // A type that is unknown is kept as it stands, but the name of a known node class that does
    // not fit here is an error.
    EXPECT_THROW(LayoutXml::Read(File("<Tag xsi:type='XmlDockingWindow'/>")), base::FormatException);
}

TEST_F(LayoutStorage, HoldsNodesOfTheProgram) {
    // Taken before the class is described further down; the reference in CustomTypes must serve
    // after that, too.
    const auto& type = XmlBookmark::StaticType();
    auto bookmark = Make<XmlBookmark>();
    bookmark->SetFile(u"a < b");
    bookmark->SetEdge(Side::Bottom);
    // The event comes for the objects being saved, and only the node of the site gets the bookmark
    // as its tag.
    auto marking = serializer->ObjectSerialized().Subscribe([&](auto&, const auto& arguments) {
        if (arguments.item == site) arguments.node->SetTag(bookmark);
    });
    // The type needs both steps, an entry in CustomTypes and a description. Each one missing makes
    // Save throw instead of dropping the tag.
    EXPECT_THROW(Save(), base::InvalidOperationException);
    serializer->CustomTypes().push_back(&type);
    // Not before the program has registered it.
    EXPECT_THROW(Save(), base::InvalidOperationException);
    base::Describe<XmlBookmark>(u"docking_test")
        .Maker()
        .Property(u"File", &XmlBookmark::File, &XmlBookmark::SetFile)
        .Property(u"Edge", &XmlBookmark::Edge, &XmlBookmark::SetEdge);
    const auto saved = Save();
    Load(saved);
    // After a load the root node is the one that was read, so the program finds its bookmark
    // there.
    auto read = base::As<XmlBookmark>(serializer->RootNode()->Tag().Object());
    ASSERT_TRUE(read);
    EXPECT_EQ(read->File(), u"a < b");
    EXPECT_EQ(read->Edge(), Side::Bottom);
    // Both calls need the list of types: one to write the class, the other to create it.
    EXPECT_EQ(LayoutXml::Read<XmlBookmark>(LayoutXml::Write(*read, {&type}), {&type})->File(), u"a < b");
    // A program that does not know it hands it on.
    EXPECT_EQ(LayoutXml::Write(*LayoutXml::Read(saved)), saved);
}

TEST_F(LayoutStorage, PutsEachWindowInOnePlaceWithAnIdOfItsOwn) {
    auto a = Tool(u"a");
    auto b = Tool(u"b");
    auto c = Tool(u"c");
    // The name picks the window, and the id is what the file wants to give it, which may belong to
    // another window at present.
    auto window = [&](const std::string& name, const DockingWindow& id) {
        return "<ToolWindow SerializationId='" + name + "' UniqueId='" + IdText(id) + "'/>";
    };
    auto place = [&](const DockingWindow& id) {
        return "<UIElement xsi:type='ToolWindowRef' UniqueId='" + IdText(id) + "'/>";
    };
    auto container = [](const std::string& children) {
        return "<UIElement xsi:type='ToolWindowContainer'>" + children + "</UIElement>";
    };
    // a and b exchange their ids, and c wants one of them, too.
    Load(File("<Content xsi:type='SplitContainer' Orientation='Horizontal'>" + container(place(*a) + place(*a) + place(*c)) +
              container(place(*b) + place(*a)) + "</Content><ToolWindows>" + window("a", *b) + window("b", *a) +
              window("c", *a) + "</ToolWindows>"));
    // The places use the ids as they were before the load. The old id of a now means b, so the
    // first container gets b once in spite of the double entry. That id is taken when c asks for
    // it, so c keeps its own and is found by it. The second container gets a, and the last
    // reference is skipped because b already has a place.
    EXPECT_EQ(Layout(), "([b* c] | [a*] | <>)");
    EXPECT_NE(a->UniqueId(), b->UniqueId());
    EXPECT_NE(a->UniqueId(), c->UniqueId());
    EXPECT_NE(b->UniqueId(), c->UniqueId());
}

TEST_F(LayoutStorage, FindsAPlaceForEachWindowAlsoInFloatingHostsThatAreWrong) {
    std::string windows[2];
    std::vector<std::string> places;
    // The letters a and b become tool windows, c and d documents, all of them recorded as open.
    for (char16_t title : std::u16string(u"abcd")) {
        bool isTool = title < u'c';
        std::u16string name(1, title);
        auto window = isTool ? Ref<DockingWindow>(Tool(name)) : Document(name);
        const std::string kind = isTool ? "ToolWindow" : "DocumentWindow";
        windows[isTool ? 0 : 1] += "<" + kind + " SerializationId='" + base::ToUtf8(name) + "' UniqueId='" +
                                   IdText(*window) + "' IsOpen='true' State='" + (isTool ? "Docked" : "Document") + "'/>";
        // Starts in the middle of an element, with the quoted type, and leaves the end open. The
        // two helpers below put the opening in front and the matching end tag behind it, so the
        // same piece serves as the content of a host or as a part of a split.
        places.push_back(std::string(isTool ? "'ToolWindowContainer'>" : "'TabbedMdiContainer'>") + "<UIElement xsi:type='" +
                         kind + "Ref' UniqueId='" + IdText(*window) + "'/>");
    }
    auto floating = [](const std::string& content) {
        return "<RaftingHost UniqueId='9cb5ed0c-0000-4000-8000-000000000001' Location='9,9' Size='300,200' "
               "WindowState='Normal'><Content xsi:type=" +
               content + "</Content></RaftingHost>";
    };
    auto inside = [](const std::string& place) { return "<UIElement xsi:type=" + place + "</UIElement>"; };
    struct Case {
        std::string hosts;
        std::string layout;
        std::string floating;
    };
    // In the first case two hosts carry the same id, and each still gets a window of its own. In
    // the last one a floating split names two places for documents; c keeps the first, and d moves
    // to the main workspace. Documents without any place also go there, while tool windows without
    // one are closed.
    for (const auto& row : {Case{floating(places[0]) + floating(places[1]), "<{c* d}>", "[a*] [b*]"},
                            {floating(places[2]), "<{d*}>", "<{c*}>"},
                            {floating("'SplitContainer' Orientation='Horizontal'>" + inside(places[2]) + inside(places[0]) +
                                      inside(places[3])),
                             "<{d*}>", "(<{c*}> | [a*])"}}) {
        Load(File(
            "<ToolWindows>" + windows[0] + "</ToolWindows><DocumentWindows>" + windows[1] +
            "</DocumentWindows><Content xsi:type='Workspace'><Content xsi:type='TabbedMdiHost'/></Content><RaftingHosts>" +
            row.hosts + "</RaftingHosts>"));
        EXPECT_EQ(Layout(), row.layout);
        EXPECT_EQ(FloatingLayout(), row.floating);
        // Whatever the file says, a window may not count as open without a dock host, nor sit in a
        // host while it counts as closed.
        for (const auto& window : site->AllDockingWindows()) EXPECT_EQ(window->IsOpen(), window->GetDockHost() != nullptr);
    }
}

TEST_F(LayoutStorage, MakesRegisteredWindowsOnly) {
    // The description makes the class known by name, and Maker lets the loader create it.
    base::Describe<OwnWindow>(u"docking_test").Maker();
    auto own = Make<OwnWindow>();
    // The loader matches by this id, so it has to be set before the layout is saved.
    own->SetSerializationId(u"own");
    own->SetTitle(u"own");
    own->SetDockSite(site);
    own->Dock(site, Side::Left);
    const auto saved = Save();
    EXPECT_NE(saved.find("Type=\"OwnWindow, docking_test\""), saved.npos);
    // Gone before the load, so that AutoCreate has to make a new one from the type in the file.
    own->Destroy();
    serializer->SetToolWindowDeserializationBehavior(DockingWindowDeserializationBehavior::AutoCreate);
    // Runs while the new window is being loaded, which gives the program a chance to fill it in.
    // The title in the layout below proves that the handler received the window that ends up in
    // the tree.
    auto named = serializer->DockingWindowDeserializing().Subscribe(
        [](auto&, auto& arguments) { arguments.window->SetTitle(u"made"); });
    Load(saved);
    EXPECT_EQ(Layout(), "([made*] | <>)");
    EXPECT_TRUE(base::As<OwnWindow>(site->ToolWindows()[0]));

    // A document or a button is no tool window.
    auto layout = Make<XmlDockSiteLayout>();
    auto node = Make<XmlToolWindow>();
    node->serializationId = u"x";
    // One class is not registered, one is a window of the other kind, and one is no window at all.
    // CreateInstance answers with null for each and does not throw.
    for (const auto* type : {&SecretWindow::StaticType(), &DocumentWindow::StaticType(), &DockSite::StaticType()}) {
        node->type = type;
        EXPECT_FALSE(node->CreateInstance());
    }
}

TEST_F(LayoutStorage, AlwaysLeavesAPlaceForDocuments) {
    // The same document is opened after each load. The next load closes it, as the files do not
    // mention it, and it must not be destroyed by that.
    site->SetAreDocumentWindowsDestroyedOnClose(false);
    auto document = Document(u"document");
    for (const std::string content :
         {"", "<Content xsi:type='Workspace'/>", "<Content xsi:type='ToolWindowContainer'/>",
          "<Content xsi:type='SplitContainer' Orientation='Horizontal'/>",
          "<RaftingHosts><RaftingHost Location='9,9' Size='300,200'><Content xsi:type='Workspace'/></RaftingHost>"
          "</RaftingHosts>"}) {
        Load(File(content));
        EXPECT_NO_THROW(document->Open()) << content;
        // Even the last file, which has its workspace only in a floating host, must give one in
        // the main host and leave no empty floating window.
        EXPECT_EQ(Layout(), "<{document*}>") << content;
        EXPECT_EQ(FloatingLayout(), "") << content;
    }
}

TEST_F(LayoutStorage, KeepsPlacesForWindowsThatComeLater) {
    auto early = DockedTool(u"early", site, Side::Left);
    auto late = DockedTool(u"late", site, Side::Left);
    late->Attach(early);
    auto document = OpenDocument(u"document");
    OpenDocument(u"other");
    const auto saved = Save();
    late->Destroy();
    document->Destroy();
    // With LazyLoad, a record without a window waits on the site until a window with the same id
    // appears.
    serializer->SetToolWindowDeserializationBehavior(DockingWindowDeserializationBehavior::LazyLoad);
    serializer->SetDocumentWindowDeserializationBehavior(DockingWindowDeserializationBehavior::LazyLoad);
    Load(saved);
    // The dots are the places held for the two destroyed windows.
    EXPECT_EQ(Layout(), "([early* .] | <{. other*}>)");
    serializer->SetCanSerializeUnusedLazyLoadData(true);
    // By default waiting records are not written. With the option set, late appears in the text
    // although no such window exists now.
    const auto again = Save();
    EXPECT_NE(again.find("SerializationId=\"late\""), again.npos);

    // New objects with the old names take over the waiting records, and each lands in its old tab
    // position. The list of waiting data is empty once both are served.
    Tool(u"late")->Open();
    Document(u"document")->Open();
    EXPECT_EQ(Layout(), "([early* late] | <{document other*}>)");
    EXPECT_TRUE(site->LazyLayoutData().empty());

    // Without it, nobody waits.
    site->ToolWindows()[1]->Destroy();
    serializer->SetToolWindowDeserializationBehavior(DockingWindowDeserializationBehavior::Discard);
    Load(saved);
    EXPECT_TRUE(site->LazyLayoutData().empty());
    EXPECT_EQ(site->ToolWindows().Count(), 1);
}

/// A program that starts without some of its windows, saves its layout, and has them again the next time.
TEST_F(LayoutStorage, OpensWindowsThatWereMissingForAWhile) {
    // One window for each state in which a tool window can be saved: at an edge, docked, floating
    // and closed.
    auto hidden = DockedTool(u"hidden", site, Side::Left);
    hidden->AutoHide();
    DockedTool(u"docked", site, Side::Right);
    DockedTool(u"floating", site, Side::Left)->Float();
    DockedTool(u"closed", site, Side::Left)->Close();
    const auto saved = Save();
    serializer->SetToolWindowDeserializationBehavior(DockingWindowDeserializationBehavior::LazyLoad);
    serializer->SetCanSerializeUnusedLazyLoadData(true);
    while (site->ToolWindows().Count() > 0) site->ToolWindows()[0]->Destroy();
    Load(saved);
    // This second file is written while all four windows are missing, so what it knows of them
    // comes from the waiting records alone.
    const auto without = Save();
    for (auto title : {u"hidden", u"docked", u"floating", u"closed"}) Tool(title);
    Load(without);
    // The later a window was docked at the left, the further out it lies. The dots are therefore
    // closed, floating and hidden, from left to right.
    EXPECT_EQ(Layout(), "L[hidden*] ([.] | [.] | [.] | <> | [docked*])");
    EXPECT_EQ(FloatingLayout(), "[floating*]");
    // Neither load may leave an extra floating window behind for the one that was missing.
    EXPECT_EQ(site->GetHostedFloatingWindows().size(), 1u);
}

TEST_F(LayoutStorage, KeepsRoomForAWindowThatWasClosed) {
    OpenDocument(u"document");
    auto tool = DockedTool(u"tool", site, Side::Left);
    DockedTool(u"other", site, Side::Right);
    tool->Close();
    // The container of tool holds just a dot after this, and it has to stay in the tree
    // nevertheless.
    Load(Save());
    EXPECT_EQ(Layout(), "([.] | <{document*}> | [other*])");
    auto next = Tool(u"next");
    // Finds that container, the first in the tree, although it shows no window.
    next->Attach(HierarchyHelper::FindAll<ToolWindowContainer>(*site).front());
    host.RunUntilIdle();
    EXPECT_EQ(Layout(), "([. next*] | <{document*}> | [other*])");
    // The room takes part in the layout again as soon as a window arrives: it gets its width back,
    // and the new window gets a view.
    EXPECT_EQ(next->ParentContainer()->RenderSize().width, 200);
    EXPECT_TRUE(next->View());
}

TEST_F(LayoutStorage, ClosesDocumentsThatItDoesNotKnow) {
    OpenDocument(u"old");
    const auto saved = Save();
    auto open = OpenDocument(u"new");
    // The new document stays and goes behind the one from the file, whose selection wins.
    serializer->SetCanKeepExistingDocumentWindowsOpen(true);
    Load(saved);
    EXPECT_EQ(Layout(), "<{old* new}>");
    serializer->SetCanKeepExistingDocumentWindowsOpen(false);
    Load(saved);
    EXPECT_EQ(Layout(), "<{old*}>");
    // The document is not just closed but removed from its site; only the reference in this test
    // still holds it.
    EXPECT_FALSE(open->GetDockSite());
}

}  // namespace
}  // namespace veltramond::docking
