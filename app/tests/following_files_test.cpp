/*
 * Checks how an open document keeps up with its file while other programs overwrite, replace,
 * delete, move or restore it. Open writes the file and starts the program with it; the tests then
 * change the file directly and run the program until text, message or modified state have
 * followed. The rule behind them: a document without changes of its own takes over what the file
 * holds, and one with changes keeps its text, shows a message and asks on saving. Most waits are
 * bounded by RunUntil, which returns false if the state never comes.
 */
#include "app/tests/running_program.h"
#include "veltramond/base/unicode.h"
#include "veltramond/editor/view/selection/editor_view_selection.h"
#include "veltramond/text/model/undo_history.h"

#include <fstream>

namespace veltramond::app {
namespace {

/// The program with one file open, which other programs change.
class FollowingFiles : public ProgramTest {
protected:
    // The file is written before the program starts, as it is opened from the start request.
    // WriteOver needs the path that is set here, so this comes first in each test.
    void Open(std::string_view text) {
        path = Write("shared.txt", text);
        Start({path});
        ASSERT_TRUE(RunUntilShown(u"shared.txt"));
    }
    /// Over the old content, as plain programs do.
    void WriteOver(std::string_view text) { std::ofstream(path) << text; }
    // The page's status message, by which the tests tell a conflict or a deletion from "Ready".
    std::u16string Message() const { return program->Page().ViewModel().ReadyMessage(); }
    void Undo() { Do(program->Page().ViewModel().UndoCommand); }

    Path path;
};

TEST_F(FollowingFiles, ShowWhatOthersWriteAndKeepTheCaret) {
    Open("one\ntwo\nthree\n");
    auto caret = [&] { return program->Page().Editor().ActiveView()->Selection().CaretPosition(); };
    Do(program->Page().ViewModel().GoToCommand, 3);
    WriteOver("zero\none\ntwo\nthree\n");
    ASSERT_TRUE(RunUntil([&] { return Text() == u"zero\none\ntwo\nthree\n"; }));
    base::WriteFileSafely(path, "zero\none\n2\nthree\n");  // which puts another file in its place
    ASSERT_TRUE(RunUntil([&] { return Text() == u"zero\none\n2\nthree\n"; }));
    // The caret stays with its line through both kinds of change, the overwritten file and the
    // replaced one.
    EXPECT_EQ(caret(), text::TextPosition(3, 0));
    EXPECT_FALSE(Shown()->IsModified());
    // One step takes back both readings of the file. The text then differs from the file, and so
    // it counts as modified.
    Undo();
    EXPECT_EQ(Text(), u"one\ntwo\nthree\n");
    EXPECT_TRUE(Shown()->IsModified());
    // Whoever did not notice that the file was read would take back what others have written.
    Type(u"mine ");
    Do(program->Application().Commands().Save);
    // Nobody has written since the file was last read, yet saving has to ask: the text on the
    // screen lacks what others wrote.
    ASSERT_TRUE(RunUntil([&] { return Dialog() != nullptr; }));
    PressButton(u"Overwrite");
    EXPECT_TRUE(RunUntil([&] { return !Shown()->IsModified(); }));
}

TEST_F(FollowingFiles, WaitUntilTheWriterIsDone) {
    Open("old");
    {
        // Opening empties the file, and the flush puts "half" on the disk while the writer still
        // holds it open.
        std::ofstream writer(path);
        writer << "half" << std::flush;
        // Long enough for a hasty reading to show. The text must be neither empty nor "half" until
        // the stream closes at the end of the block.
        RunFor(std::chrono::milliseconds(200));
        EXPECT_EQ(Text(), u"old");
        writer << " and half";
    }
    EXPECT_TRUE(RunUntil([&] { return Text() == u"half and half"; }));
}

TEST_F(FollowingFiles, ShowALogThatIsStillWrittenWhenTheWindowComesToTheFront) {
    Open("start");
    // This stream stays open to the end of the test, so waiting for the writer to finish would
    // never show anything.
    std::ofstream service(path, std::ios::app);
    service << " first" << std::flush;
    {
        // The call comes from the test and not from a turn of the window, so the window's view
        // context is entered for it.
        platform::ViewContext::Scope scope(program->Window().View());
        program->Application().Files().LookAtAll();
    }
    // Each look at the condition adds a dot, so the file keeps growing while it is read. That is
    // why only the beginning of the text is compared.
    EXPECT_TRUE(RunUntil([&] {
        service << '.' << std::flush;
        return Text().starts_with(u"start first");
    }));
}

TEST_F(FollowingFiles, LeaveUnsavedTextAlone) {
    Open("theirs");
    Type(u"mine ");
    EXPECT_EQ(Message(), u"Ready");
    WriteOver("new");
    ASSERT_TRUE(RunUntil([&] { return Message() == u"Another program has changed this file"; }));
    // The message is all that changes: the unsaved text stays as it was.
    EXPECT_EQ(Text(), u"mine theirs");

    Do(program->Application().Commands().Save);
    ASSERT_TRUE(RunUntil([&] { return Dialog() != nullptr; }));
    PressButton(u"Re-open");
    ASSERT_TRUE(RunUntil([&] { return Message() == u"Ready"; }));
    EXPECT_EQ(Text(), u"new");
    // Re-opening goes into the undo history, so the text that was given up can be brought back.
    Undo();
    EXPECT_EQ(Text(), u"mine theirs");
}

/// As when Git goes to another branch and comes back.
TEST_F(FollowingFiles, AreNoConflictWhenOthersTakeTheirChangesBack) {
    Open("theirs");
    Type(u"mine ");
    WriteOver("new");
    ASSERT_TRUE(RunUntil([&] { return Message() == u"Another program has changed this file"; }));
    // The file holds again what the text was based on, so the conflict is over although the file
    // was written twice.
    WriteOver("theirs");
    ASSERT_TRUE(RunUntil([&] { return Message() == u"Ready"; }));
    // Puts another file with the same content in its place: the content has to decide, not which
    // file it is.
    base::WriteFileSafely(path, "theirs");
    Do(program->Application().Commands().Save);
    // Waits for either outcome, so that an unwanted question fails at the next line and not by
    // running out of time.
    ASSERT_TRUE(RunUntil([&] { return Dialog() || !Shown()->IsModified(); }));
    EXPECT_FALSE(Dialog());
    EXPECT_EQ(base::ReadFile(path), "mine theirs");
}

/// As a program does that formats whatever is saved.
TEST_F(FollowingFiles, ShowWhatOthersWriteRightAfterASave) {
    Open("theirs");
    Type(u"mine ");
    Do(program->Application().Commands().Save);
    ASSERT_TRUE(RunUntil([&] { return base::ReadFile(path) == "mine theirs"; }));  // the window has hardly heard of it
    // Comes so soon after the program's own save that it could be taken for a part of it. It still
    // has to be read as a change by others.
    WriteOver("formatted");
    EXPECT_TRUE(RunUntil([&] { return Text() == u"formatted"; }));
    EXPECT_FALSE(Shown()->IsModified());
}

TEST_F(FollowingFiles, AreReadOnceTheirTextHasNoChangesOfItsOwn) {
    Open("theirs");
    Type(u"mine ");
    WriteOver("new");
    ASSERT_TRUE(RunUntil([&] { return Message() == u"Another program has changed this file"; }));
    // Without its own change the text is free to follow the file, so the reading that was held
    // back happens now.
    Undo();
    EXPECT_TRUE(RunUntil([&] { return Text() == u"new" && Message() == u"Ready"; }));

    Type(u"mine ");
    std::filesystem::remove(path);
    ASSERT_TRUE(RunUntil([&] { return Message() == u"This file was deleted"; }));
    Undo();
    // Undo leads back to the text as it was read, which would normally count as unmodified. With
    // the file gone it must count as modified.
    ASSERT_TRUE(RunUntil([&] { return Shown()->IsModified(); })) << "its text stands nowhere else";

    Type(u"mine ");
    // Writes exactly what the window shows, so that file and text agree although neither has read
    // the other.
    WriteOver(base::ToUtf8(Text()));
    EXPECT_TRUE(RunUntil([&] { return !Shown()->IsModified() && Message() == u"Ready"; })) << "both have written the same";
}

TEST_F(FollowingFiles, AreNoConflictWhenTheyComeBackAsTheyWere) {
    Open("text\r\n");
    // To the program a file that is moved away looks like a deleted one.
    std::filesystem::rename(path, folder / "away");
    ASSERT_TRUE(RunUntil([&] { return Shown()->IsModified(); }));
    Close();
    // Starts without a path: the document has to come back from what the program has kept.
    Start();
    ASSERT_TRUE(RunUntilShown(u"shared.txt"));
    // The file returns as it was before the deletion, so saving has nothing to ask, even though
    // the program was restarted in between.
    std::filesystem::rename(folder / "away", path);
    Do(program->Application().Commands().Save);
    EXPECT_TRUE(RunUntil([&] { return Dialog() || !Shown()->IsModified(); }));
    EXPECT_FALSE(Dialog());
}

TEST_F(FollowingFiles, SaveTheOthersBesideAConflict) {
    Open("a");
    Start({path, Write("b.txt", "b"), Write("c.txt", "c")});
    ASSERT_TRUE(RunUntilShown(u"c.txt"));
    ASSERT_TRUE(RunUntilAllAreRead());
    // Gives each document a change of its own: "c" becomes "xc".
    for (const auto& document : program->Application().Documents()) {
        platform::ViewContext::Scope scope(program->Window().View());
        document->EditorDocument()->InsertText(text::TextChangeTypes::Typing, 0, u"x");
    }
    // Now two of the three are in conflict, and only c.txt can be saved without a question.
    for (auto name : {"shared.txt", "b.txt"}) Write(name, "other");
    Do(program->Application().Commands().SaveAll);
    // One round for each conflict. Which file is asked about first doesn't matter to the checks.
    for (int i = 0; i < 2; ++i) {
        ASSERT_TRUE(RunUntil([&] { return Dialog() != nullptr; }));
        // Holds in the first round already: the file without a conflict doesn't wait for the
        // answers about the others.
        EXPECT_EQ(base::ReadFile(folder / "c.txt"), "xc");
        PressButton(i == 0 ? u"Cancel" : u"Overwrite");
        ASSERT_TRUE(RunUntil([&] { return !Dialog(); }));
    }
    // Cancel leaves its document modified and Overwrite saves the other, so one of three remains.
    EXPECT_TRUE(RunUntil([&] { return program->Application().DocumentManager().ModifiedDocuments().size() == 1; }));
}

TEST_F(FollowingFiles, HoldTheTextOfADeletedFileForUnsaved) {
    Open("text");
    std::filesystem::rename(path, folder / "away");
    ASSERT_TRUE(RunUntil([&] { return Shown()->IsModified(); }));
    EXPECT_EQ(Message(), u"This file was deleted");
    std::filesystem::rename(folder / "away", path);
    ASSERT_TRUE(RunUntil([&] { return Message() == u"Ready"; }));
    EXPECT_FALSE(Shown()->IsModified());

    // Many programs delete a file and write it anew.
    std::vector<bool> modified;
    // Notes each change of the modified state, so that even a short flicker between deletion and
    // rewriting would be seen.
    auto listening =
        Shown()->EditorDocument()->IsModifiedChanged().Subscribe([&](auto&, auto&) { modified.push_back(true); });
    // The program doesn't run between these two steps, so it meets the file with its new content
    // already in place.
    std::filesystem::remove(path);
    WriteOver("anew");
    ASSERT_TRUE(RunUntil([&] { return Text() == u"anew"; }));
    EXPECT_TRUE(modified.empty());

    // With its folder, which comes back.
    std::filesystem::create_directories(folder / "project");
    Start({Write("project/b.txt", "b")});
    ASSERT_TRUE(RunUntilShown(u"b.txt"));
    std::filesystem::rename(folder / "project", folder / "away");
    ASSERT_TRUE(RunUntil([&] { return Shown()->IsModified(); }));
    std::filesystem::rename(folder / "away", folder / "project");
    {
        platform::ViewContext::Scope scope(program->Window().View());
        // Looks at the files again after the whole folder has come back, as the test for the log
        // does.
        program->Application().Files().LookAtAll();
    }
    ASSERT_TRUE(RunUntil([&] { return !Shown()->IsModified(); }));
    // A further change proves that the file is followed again after its folder was away.
    Write("project/b.txt", "c");
    EXPECT_TRUE(RunUntil([&] { return Text() == u"c"; }));

    Start({path});
    ASSERT_TRUE(RunUntilShown(u"shared.txt"));
    std::filesystem::remove(path);
    ASSERT_TRUE(RunUntil([&] { return Shown()->IsModified(); }));
    // The text exists in no file now, so only what the program keeps over a restart can bring
    // "anew" back.
    Close();
    Start();
    ASSERT_TRUE(RunUntilShown(u"shared.txt"));
    EXPECT_EQ(Text(), u"anew");
}

}  // namespace
}  // namespace veltramond::app
