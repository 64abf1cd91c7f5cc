/*
 * Checks the help window: its chapters and links, its keys, and whether its table of shortcuts
 * agrees with the commands. Show opens a place in the help through the navigation command and
 * works off everything that is waiting in the help window, so the tests can look at the laid out
 * document at once. The window has a view of its own, which has to be run apart from the main one.
 */
#include "app/tests/running_program.h"
#include "app/ui/controls/command_catalog.h"
#include "app/ui/pages/document_viewer_page.h"
#include "veltramond/base/resource.h"
#include "veltramond/base/unicode.h"
#include "veltramond/platform/controls/scroll_viewer.h"

#include <algorithm>
#include <map>

namespace veltramond::app {
namespace {

class HelpTest : public ProgramTest {
protected:
    // The result refers to the document inside the help window's page and is of use only as long
    // as that page keeps it. An empty name opens the help at its beginning.
    const HelpDocument& Show(std::u16string_view document) {
        Do(program->Application().Navigation().DocumentViewerPage, std::u16string(document));
        // The command leaves work for layout and scrolling in this view; positions are final only
        // when none is left.
        auto& view = program->HelpWindow()->View();
        while (view.HasWork()) view.RunTurn();
        return *base::As<DocumentViewerPage>(program->HelpWindow()->Content())->Document();
    }
};

TEST_F(HelpTest, HasAChapterForEachOfItsLinks) {
    Start();
    // The ids that links to the help may name. A new chapter that is linked to belongs here as
    // well.
    const char16_t* chapters[] = {u"concept",  u"live-tile", u"editor",    u"completion", u"saving",     u"undo",
                                  u"commands", u"explorer",  u"search",    u"print",      u"share",      u"editing",
                                  u"settings", u"help",      u"shortcuts", u"protocol",   u"file-types", u"notes"};
    const auto& document = Show(u"");
    EXPECT_EQ(program->HelpWindow()->Title(), u"Veltramond Help");
    for (const auto* chapter : chapters) {
        // Exactly one: with none a link leads nowhere, and with two it would be unclear where.
        EXPECT_EQ(std::ranges::count(document.Headings(), chapter, &HelpDocument::Heading::id), 1) << base::ToUtf8(chapter);
    }
    // The window stays, and goes to the place.
    auto window = program->HelpWindow();
    // The headings below are still read from the document of the first call, so this call must go
    // to the place without loading another one.
    Show(u"Documentation.html#search");
    EXPECT_EQ(program->HelpWindow(), window);
    auto heading = std::ranges::find(document.Headings(), u"search", &HelpDocument::Heading::id);
    // The position is relative to the window, so a heading that was scrolled to stands near its
    // top: anything from -4 to 76 will do.
    EXPECT_NEAR(heading->element->TransformToVisual(nullptr).Transform({}).y, 36, 40);
}

TEST_F(HelpTest, ScrollsAndEndsByKey) {
    Start();
    Show(u"");
    // Posts the key and runs the window until it is idle, so that scrolling or closing is done on
    // return.
    auto send = [this](platform::VirtualKey key) {
        platform::KeyInput input;
        input.key = key;
        auto window = program->HelpWindow();
        window->View().Post(input);
        while (window->View().HasWork()) window->View().RunTurn();
    };
    // The first heading's height in the window. Scrolling down moves it up, so the value falls.
    auto title = [this] {
        auto page = base::As<DocumentViewerPage>(program->HelpWindow()->Content());
        return page->Document()->Headings().front().element->TransformToVisual(nullptr).Transform({}).y;
    };
    double former = title();
    send(platform::VirtualKey::PageDown);
    // Asks for more than 100, so that a step of a line or two doesn't pass for a page.
    EXPECT_LT(title(), former - 100);
    send(platform::VirtualKey::Escape);
    EXPECT_FALSE(program->HelpWindow());
    // After Escape there is no window to reuse, so this has to make a new one. The place is given
    // without the name of the document.
    Show(u"#undo");
}

/// Whoever changes a key changes it there, too.
TEST_F(HelpTest, NamesTheKeysThatTheCommandsHave) {
    Start();
    auto html = std::string(*base::Resource("app", "help/Documentation.html"));
    for (const auto& command : MakeCommandCatalog(program->Page().ViewModel())) {
        // Commands without keys have no row in the table.
        if (command.keys.empty()) continue;
        auto name = base::ToUtf8(command.name);
        // The row has to match to the letter, tags included. A name is cut at its dots, so
        // "Find..." would be looked up as "Find"; without dots find gives npos and substr keeps
        // the whole name.
        auto row = "<td><kbd>" + base::ToUtf8(command.keys) + "</kbd></td><td>" + name.substr(0, name.find("...")) + "</td>";
        EXPECT_NE(html.find(row), html.npos) << row;
    }
}

}  // namespace
}  // namespace veltramond::app
