/*
 * Drives the running program through the requests it gets from outside, which are file names and
 * veltramond links, and through failures inside it. A test starts the program in a folder of its
 * own, opens a request and then waits for a document, a dialog or a status text. Effects are
 * awaited with RunUntil, since they need not be there when Open returns.
 */
#include "app/tests/running_program.h"
#include "veltramond/base/errors.h"
#include "veltramond/editor/view/selection/editor_view_selection.h"
#include "veltramond/platform/windows/application.h"

namespace veltramond::app {
namespace {

using platform::VirtualKey;

class LinksFromOutside : public ProgramTest {
protected:
    // A link takes the same way as a file name: it is the argument of a start request.
    void Follow(const std::string& uri) { program->Open(StartRequest(folder, {uri})); }
    bool HasDialog(std::u16string_view title) {
        return RunUntil([&] { return Dialog() && Dialog()->Title() == title; });
    }
    /// Cancel is preselected.
    void Refuse() {
        Press(VirtualKey::Enter);
        // A failed assertion here leaves only Refuse, not the test that called it, so the checks
        // after the call still run.
        ASSERT_TRUE(RunUntil([&] { return !Dialog(); }));
    }
};

TEST_F(LinksFromOutside, AskBeforeTheyChangeAnything) {
    Start({Write("a.txt", "a"), Write("b.txt", "b")});
    ASSERT_TRUE(RunUntilShown(u"b.txt"));
    // The 7 is a mark that must outlive the refused reset below.
    program->Application().EditorOptions()->SetTabSize(7);

    Follow("veltramond://close-all");
    ASSERT_TRUE(HasDialog(u"CLOSE ALL DOCUMENTS"));
    Refuse();
    EXPECT_EQ(program->Application().Documents().Count(), 2);

    Follow("veltramond://reset-settings");
    ASSERT_TRUE(HasDialog(u"RESET SETTINGS"));
    Refuse();
    EXPECT_EQ(program->Application().EditorOptions()->TabSize(), 7);
}

TEST_F(LinksFromOutside, OpenFiles) {
    auto path = Write("linked file.txt", "words");
    Start();
    // The plus sign in the query stands for the space in the file name.
    Follow("veltramond://open?path=" + folder.string() + "/linked+file.txt");
    EXPECT_TRUE(RunUntilShown(u"linked file.txt"));
    Follow("veltramond://open?path=/no/such/file");
    ASSERT_TRUE(HasDialog(u"DOCUMENT OPEN ERROR"));
    // The path that does not exist must end in the dialog and add no document to the one opened
    // before.
    EXPECT_EQ(program->Application().Documents().Count(), 1);
}

// A file that bears the whole name wins over a line number, even when the shorter name exists as
// well. If neither exists, the name is kept whole, as with new.txt:2.
TEST_F(ProgramTest, GoesToTheLineBehindAName) {
    Write("a.txt", "1\n2\n3");
    Write("b.txt:2", "whole name");
    Start();
    program->Open(StartRequest(folder, {"a.txt:2"}));
    ASSERT_TRUE(RunUntilShown(u"a.txt"));
    auto line = [this] { return program->Page().Editor().ActiveView()->Selection().CaretPosition().line; };
    EXPECT_TRUE(RunUntil([&] { return line() == 1; }));
    Write("b.txt", "");
    program->Open(StartRequest(folder, {"b.txt:2"}));
    EXPECT_TRUE(RunUntilShown(u"b.txt:2"));
    program->Open(StartRequest(folder, {"new.txt:2"}));
    EXPECT_TRUE(RunUntilShown(u"new.txt:2"));
}

TEST_F(LinksFromOutside, NeverEndTheProgram) {
    Start();
    Follow("veltramond://exception");
    EXPECT_TRUE(RunUntil([&] { return program->Page().ViewModel().StatusText() == u"Logging an exception..."; }));
    auto reports = folder / "state" / "reports" / "queue.jsonl";
    std::error_code error;
    ASSERT_TRUE(RunUntil([&] { return std::filesystem::exists(reports, error); }));
    // The file may exist before the report is written to it, so its content is awaited as well.
    EXPECT_TRUE(RunUntil([&] { return base::ReadFile(reports).find("This is a test exception.") != std::string::npos; }));
}

TEST_F(ProgramTest, SaysWhatHasFailedAndGoesOn) {
    Start({Write("a.txt", "a")});
    auto says = [this](std::u16string_view text) {
        return RunUntil([&] { return program->Page().ViewModel().StatusText() == text; });
    };
    // Waits for the message about opening first, so that it cannot come later and replace the
    // error.
    ASSERT_TRUE(says(u"1 document opened"));
    {
        platform::ViewContext::Scope scope(program->Window().View());
        // The exception must not get past Guard; it has to turn up as status text instead.
        platform::Application::Current().Guard(u"Test", [] { throw base::Exception(u"broken"); });
    }
    EXPECT_TRUE(says(u"Error: broken"));
    // Typing at the start of the text proves that the editor still takes input after the error.
    Type(u"b");
    EXPECT_EQ(Text(), u"ba");
}

}  // namespace
}  // namespace veltramond::app
