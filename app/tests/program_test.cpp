/*
 * Drives the whole program through files on disk, commands, keys and typed text, and checks what
 * is shown, what is asked and what the files hold afterwards. A test writes its files, starts the
 * program, waits for a document and then acts. Reading, saving, closing and dialogs take turns of
 * the program to come about, so a test waits for a condition with RunUntil before it looks.
 * Several tests close the program and start it again within one folder, because what the first run
 * kept is what the second has to show. Where a test must show that something does not happen, it
 * lets the program run for a while and looks then.
 */
#include "app/tests/running_program.h"
#include "app/ui/controls/command_auto_complete_box.h"
#include "veltramond/base/unicode.h"
#include "veltramond/editor/view/selection/editor_view_selection.h"
#include "veltramond/platform/controls/text_box.h"
#include "veltramond/platform/native/desktop.h"
#include "veltramond/text/model/undo_history.h"

#include <algorithm>
#include <set>

namespace veltramond::app {
namespace {

using platform::VirtualKey;
using namespace std::string_literals;

// The second start is given no files, so whatever it shows was kept by the first. Three documents
// come back: the two files and the new one that has no file.
TEST_F(ProgramTest, HasEverythingAgainAfterItWasClosed) {
    auto first = Write("first.cpp", "int a;\nint b;\n");
    auto second = Write("second.txt", "words\n");
    Start({first, second});
    ASSERT_TRUE(RunUntilShown(u"second.txt"));
    Type(u"new ");
    Do(program->Application().Commands().New);
    ASSERT_TRUE(RunUntil([&] { return Shown() && !Shown()->HasFile(); }));
    // The name is taken before closing because a document without a file has nothing else by which
    // the second run could be waited for.
    auto name = Shown()->Name();
    Type(u"a note");
    Close();

    Start();
    ASSERT_TRUE(RunUntilShown(name));
    EXPECT_EQ(Text(), u"a note");
    EXPECT_EQ(program->Application().Documents().Count(), 3);
    // The next document is the one that was shown before the new one, which is second.txt and not
    // first.cpp.
    Do(program->Application().Commands().SelectNextDocument);
    ASSERT_TRUE(RunUntilShown(u"second.txt"));
    // The text typed at the start of the file comes back as an unsaved change, while the file
    // itself still holds what Write put there.
    EXPECT_EQ(Text(), u"new words\n");
    EXPECT_TRUE(Shown()->IsModified());
    EXPECT_EQ(base::ReadFile(second), "words\n");
}

TEST_F(ProgramTest, ShowsAFileInItsLanguage) {
    Start({Write("main.cpp", "int a;\r\n")});
    ASSERT_TRUE(RunUntilShown(u"main.cpp"));
    EXPECT_EQ(program->Page().Editor().Document()->Language()->Key(), u"C++");
    // The focus may come some turns after the document is shown, so it is waited for and not
    // checked at once.
    EXPECT_TRUE(RunUntil([&] { return program->Page().Editor().ActiveView()->HasFocus(); }));
    EXPECT_EQ(program->Page().ViewModel().LineEndText(), u"CRLF");
}

TEST_F(ProgramTest, HearsItsKeysWhenNothingHasTheFocus) {
    Start();
    auto& view = program->Window().View();
    // With the focus cleared no element is there to get the keys, so the window itself has to find
    // the command that belongs to them.
    view.Focus().Clear();
    // Both keys go down and neither comes up, so P arrives while Control is still held.
    for (auto key : {platform::VirtualKey::LeftControl, platform::VirtualKey::P}) view.Post(platform::KeyInput{.key = key});
    EXPECT_TRUE(RunUntil([&] { return !view.OpenPopups().empty(); }));
}

TEST_F(ProgramTest, LetsThePaletteChangeByItsKeys) {
    Start({Write("a.txt", "text")});
    ASSERT_TRUE(RunUntilShown(u"a.txt"));
    auto& view = program->Window().View();
    // The box is looked up at each call, since a popup may be closed and another opened between
    // two turns. It is null while no popup is open, which is why the conditions below test box()
    // before they ask for its mode.
    auto box = [&] {
        const auto& popups = view.OpenPopups();
        return popups.empty() ? nullptr
                              : platform::VisualTreeHelper::GetDescendant<CommandAutoCompleteBox>(
                                    *popups.back()->Child(), [](const auto&) { return true; });
    };
    auto press = [&](platform::VirtualKey key) {
        for (auto each : {platform::VirtualKey::LeftControl, key}) view.Post(platform::KeyInput{.key = each});
        // Control has to come up again, or the next press would begin with the key already held.
        view.Post(platform::KeyInput{.isDown = false, .key = platform::VirtualKey::LeftControl});
    };
    press(VirtualKey::P);
    ASSERT_TRUE(RunUntil([&] { return box() != nullptr; }));
    press(VirtualKey::G);
    EXPECT_TRUE(RunUntil([&] { return box() && box()->Mode() == AutoCompleteMode::GoToLine; }));
    press(VirtualKey::P);
    EXPECT_TRUE(RunUntil([&] { return box() && box()->Mode() == AutoCompleteMode::GoToFile; }));
    // This key leaves the palette altogether: the popup closes, the side bar goes to the search,
    // and the focus must end in a text box there.
    press(VirtualKey::F);
    EXPECT_TRUE(RunUntil([&] { return view.OpenPopups().empty(); }));
    EXPECT_EQ(program->Page().ViewModel().CurrentSideBarKind(), SideBarKind::Search);
    EXPECT_TRUE(base::As<platform::TextBox>(view.Focus().FocusedElement()));
}

TEST_F(ProgramTest, SaysWhichFileCannotBeRead) {
    auto unreadable = Write("folder", "");
    std::filesystem::remove(unreadable);
    // A folder now has the place of the file, so the path exists but has no text that could be
    // read.
    std::filesystem::create_directory(unreadable);
    // One folder is given in two spellings, and the dialog must tell of both: the first by its
    // last part alone, the second by a path that ends in a slash.
    Start({unreadable, unreadable / "."});
    ASSERT_TRUE(RunUntil([&] { return Dialog() != nullptr; }));
    for (auto text : {u"\n- folder: It is a folder.", u"/folder/: It is a folder."})
        EXPECT_NE(Dialog()->Content().find(text), std::u16string::npos) << base::ToUtf8(Dialog()->Content());
    EXPECT_EQ(program->Application().Documents().Count(), 0);
    EXPECT_EQ(program->Page().ViewModel().StatusText(), u"0 documents opened");
}

TEST_F(ProgramTest, ShowsTheLastFileWhileItReadsTheOthers) {
    std::vector<Path> files;
    for (int i = 0; i < 40; ++i) files.push_back(Write(("file" + std::to_string(i)).c_str(), std::to_string(i)));
    // The folder stands last and cannot be read, so a dialog comes up. The loop below uses that
    // dialog as the sign that it can stop watching.
    std::filesystem::create_directory(folder / "folder");
    files.push_back(folder / "folder");
    Start(files);
    std::set<std::u16string> shown;
    ASSERT_TRUE(RunUntil([&] {
        // The condition also collects: it is asked again and again while the program runs, so a
        // document that was shown only in passing leaves its name in the set. The set must hold
        // file39 alone, the last one that was read.
        if (Shown()) shown.insert(Shown()->Name());
        return Dialog() != nullptr;
    }));
    EXPECT_EQ(shown, std::set<std::u16string>{u"file39"});
    const auto& documents = program->Application().Documents();
    ASSERT_EQ(documents.Count(), 40);
    // Documents are listed backwards: file39 has index 0 and file38 index 1. Other tests count on
    // this when they take documents[1].
    EXPECT_EQ(documents[1]->Name(), u"file38");
    EXPECT_TRUE(std::ranges::all_of(documents, [](const auto& document) { return document->IsLoaded(); }));
    EXPECT_EQ(program->Application().MostRecentlyUsed().Entries()[0]->Name(), u"file39");
}

TEST_F(ProgramTest, WritesLikeTheFile) {
    // A null content means that the file does not exist before the start, an empty one that it
    // exists with nothing in it. The typed text goes before the content: "x" becomes "a\nb\nx". In
    // the last case the file's own line ends decide, so the typed "\n" is saved as "\r\n".
    struct {
        const char* content;
        const char* saved;
    } cases[] = {
        {nullptr, "a\nb\n"},
        {"", "a\nb\n"},
        {"x", "a\nb\nx"},
        {"x\r\n\ty\r\n", "a\r\nb\r\nx\r\n\ty\r\n"},
    };
    int number = 0;
    for (const auto& [content, saved] : cases) {
        // Each case has a path of its own, from written1.txt to written4.txt, so nothing kept from
        // one case comes back in the next.
        auto path = folder / ("written" + std::to_string(++number) + ".txt");
        if (content) base::WriteFileSafely(path, content);
        Start({path});
        ASSERT_TRUE(RunUntilShown(path.filename().u16string()));
        Type(u"a\nb\n");
        Do(program->Application().Commands().Save);
        // A dialog ends the wait too, so a save that fails shows up in the comparison below and
        // not as a wait that runs out.
        ASSERT_TRUE(RunUntil([&] { return !Shown()->IsModified() || Dialog(); }));
        EXPECT_EQ(base::ReadFile(path), saved);
    }
}

TEST_F(ProgramTest, KeepsWhatIsTypedWhileAClosingDocumentIsSaved) {
    // Two million characters make the save last long enough for the "2" below to be typed while it
    // is going on.
    std::string content(2'000'000, 'x');
    auto path = Write("large.txt", content);
    Start({path});
    ASSERT_TRUE(RunUntilShown(u"large.txt"));
    Type(u"1");
    Do(program->Application().Commands().Close);
    ASSERT_TRUE(RunUntil([&] { return Dialog() != nullptr; }));
    // Enter agrees to save, and the text at this moment has only the "1" in front.
    Press(VirtualKey::Enter);
    ASSERT_TRUE(RunUntil([&] { return !Dialog(); }));
    Type(u"2");
    auto isClosed = [&] { return program->Application().Documents().Count() == 0; };
    // Whether a second question comes depends on how far the save was when the "2" arrived, so
    // either way is accepted. What counts is that the file has both characters in the end.
    ASSERT_TRUE(RunUntil([&] { return isClosed() || Dialog(); }));
    if (Dialog()) Press(VirtualKey::Enter);
    ASSERT_TRUE(RunUntil(isClosed));
    // A plain comparison inside EXPECT_TRUE keeps two million characters out of the message when
    // it fails.
    EXPECT_TRUE(base::ReadFile(path) == "12" + content);
}

TEST_F(ProgramTest, HasOneDocumentForAFileThatIsReplacedByAnother) {
    auto old = Write("old.txt", "old");
    Start({old, Write("new.txt", "new")});
    ASSERT_TRUE(RunUntilShown(u"new.txt"));
    auto& documents = program->Application().Documents();
    // Saves the shown document under the path of old.txt. The path is posted as text and needs
    // some turns to arrive before Enter is pressed. The pauses are fixed times because the second
    // question does not come up in each case.
    auto saveOverOld = [&] {
        Do(program->Application().Commands().SaveAs);
        ASSERT_TRUE(RunUntil([&] { return Dialog() != nullptr; }));
        program->Window().View().Post(platform::TextInput{old.u16string()});
        RunFor(std::chrono::milliseconds(50));
        for (int i = 0; i < 2; ++i) {  // and agree to replace the file, when asked
            Press(VirtualKey::Enter);
            RunFor(std::chrono::milliseconds(200));
        }
    };
    ASSERT_TRUE(RunUntilAllAreRead());
    // This is old.txt: new.txt was given last and has index 0.
    auto other = documents[1];
    {
        // The document is changed directly and not through posted input, so the view's context has
        // to be made the current one for as long as the change takes.
        platform::ViewContext::Scope scope(program->Window().View());
        other->EditorDocument()->InsertText(text::TextChangeTypes::Typing, 0, u"unsaved ");
    }
    // The file to be replaced is open with unsaved text, so the save must be refused and the file
    // left as it was.
    saveOverOld();
    ASSERT_TRUE(RunUntil([&] { return Dialog() && Dialog()->Title() == u"DOCUMENT SAVE ERROR"; }));
    PressButton(u"OK");
    EXPECT_EQ(base::ReadFile(old), "old");
    {
        platform::ViewContext::Scope scope(program->Window().View());
        // Undoing the insertion leaves old.txt with nothing unsaved. Now the same save may go
        // through, and the document that had the file before must go, so one is left.
        other->EditorDocument()->UndoHistory().Undo();
    }
    ASSERT_TRUE(RunUntil([&] { return !Dialog(); }));
    saveOverOld();
    EXPECT_TRUE(RunUntil([&] { return documents.Count() == 1; }));
    EXPECT_EQ(base::ReadFile(old), "new");
}

TEST_F(ProgramTest, LetsAStartWaitUntilItsFileIsClosed) {
    Start({Write("other.txt", "")});
    ASSERT_TRUE(RunUntilShown(u"other.txt"));
    StartRequest request({Write("message.txt", "")});
    // The pointer stands for whoever waits for the file. What it points to does not matter, only
    // how long somebody holds it.
    request.caller = std::make_shared<int>();
    std::weak_ptr<const void> caller = request.caller;
    // The request is moved, so the test keeps no owner of its own. With a copy left here the weak
    // pointer could not expire, whatever the program does.
    program->Open(std::move(request));
    ASSERT_TRUE(RunUntilShown(u"message.txt"));
    // Showing the file is not enough to let the caller go. The program runs on for a while so that
    // an answer given too early would be seen.
    RunFor(std::chrono::milliseconds(100));
    EXPECT_FALSE(caller.expired());
    Do(program->Application().Commands().Close);
    EXPECT_TRUE(RunUntil([&] { return caller.expired(); }));
}

/// Git would take the message as it was.
TEST_F(ProgramTest, DoesNotAnswerAStartWhoseTextWasNotSaved) {
    // The first round leaves the typed text unsaved, the second saves it. The caller must be let
    // go in the second round only.
    for (bool isSaved : {false, true}) {
        StartRequest request({Write("message.txt", "old")});
        request.caller = std::make_shared<int>();
        std::weak_ptr<const void> caller = request.caller;
        Start();
        program->Open(std::move(request));
        ASSERT_TRUE(RunUntilShown(u"message.txt"));
        Type(u"new ");
        if (isSaved) {
            Do(program->Application().Commands().Save);
            ASSERT_TRUE(RunUntil([&] { return !Shown()->IsModified(); }));
            // After the save a blank is typed and taken away again. The text equals what was
            // saved, so this must still count as saved although it was edited since.
            auto saved = Text();
            Type(u" ");
            Press(VirtualKey::Back);
            ASSERT_TRUE(RunUntil([&] { return Text() == saved; }));
        }
        Close();
        Forget();
        // The two values must agree: expired when the text was saved, still held by somebody when
        // it was not.
        EXPECT_EQ(caller.expired(), isSaved);
    }
}

TEST_F(ProgramTest, AsksOnceAboutADocumentThatIsToBeClosed) {
    auto path = Write("a.txt", "old");
    Start({path});
    ASSERT_TRUE(RunUntilShown(u"a.txt"));
    Type(u"x");
    // The second command comes before the first question has been answered, and must not lead to a
    // question of its own.
    for (int i = 0; i < 2; ++i) Do(program->Application().Commands().Close);
    ASSERT_TRUE(RunUntil([&] { return Dialog() != nullptr; }));
    PressButton(u"No");
    ASSERT_TRUE(RunUntil([&] { return program->Application().Documents().Count() == 0; }));
    // A second dialog would need some turns to come up, so the program gets them before its
    // absence is checked.
    RunFor(std::chrono::milliseconds(50));
    EXPECT_FALSE(Dialog());
    EXPECT_EQ(base::ReadFile(path), "old");

    // A question whose turn comes when its document is closed is not asked.
    Start({path});
    ASSERT_TRUE(RunUntilShown(u"a.txt"));
    Type(u"x");
    // The file is put there anew with other content, so the save has reason to ask before it
    // overwrites. Close and Save are both given before any answer, and "No" to the first question
    // closes the document that the second would be about.
    std::filesystem::remove(path);
    base::WriteFileSafely(path, "theirs");
    Do(program->Application().Commands().Close);
    Do(program->Application().Commands().Save);
    ASSERT_TRUE(RunUntil([&] { return Dialog() != nullptr; }));
    PressButton(u"No");
    ASSERT_TRUE(RunUntil([&] { return program->Application().Documents().Count() == 0; }));
    RunFor(std::chrono::milliseconds(50));
    EXPECT_FALSE(Dialog());
    EXPECT_EQ(base::ReadFile(path), "theirs");
}

TEST_F(ProgramTest, ClosesWithoutAQuestionWhatIsBeingSaved) {
    auto path = Write("a.txt", "a");
    // The file under test is given last because the last one is shown, and Type and the commands
    // go to the shown document.
    Start({Write("b.txt", "b"), path});
    ASSERT_TRUE(RunUntilShown(u"a.txt"));
    ASSERT_TRUE(RunUntilAllAreRead());
    Type(u"new ");
    Do(program->Application().Commands().Save);
    Do(program->Application().Commands().Close);
    // The wait ends on a dialog as well as on the close, so an unwanted question fails at once at
    // the check below.
    ASSERT_TRUE(RunUntil([&] { return Dialog() || program->Application().Documents().Count() == 1; }));
    EXPECT_FALSE(Dialog());
    EXPECT_EQ(base::ReadFile(path), "new a");
}

TEST_F(ProgramTest, ShowsAnOpenDocumentWhenTheNextCannotBeRead) {
    Start({Write("first.txt", "1"), Write("second.txt", "2"), Write("third.txt", "3")});
    ASSERT_TRUE(RunUntilShown(u"third.txt"));
    ASSERT_TRUE(RunUntilAllAreRead());
    auto& documents = program->Application().Documents();
    auto unreadable = documents[1];
    // The unsaved copy now names a file that does not exist, so second.txt cannot be read when its
    // turn comes. It is the next one after third.txt, which is closed below.
    unreadable->SetUnsavedCopy({folder / "missing"});
    Do(program->Application().Commands().Close);
    ASSERT_TRUE(RunUntil([&] { return Dialog() != nullptr; }));
    EXPECT_EQ(documents.Count(), 2);
    // The program must go on to first.txt. The document that failed stays in the list, which is
    // why two are left, but it must not be the one shown.
    ASSERT_TRUE(RunUntil([&] { return Shown() == program->Application().SelectedDocument(); }));
    EXPECT_TRUE(documents.Contains(Shown()));
    EXPECT_NE(Shown(), unreadable);
}

TEST_F(ProgramTest, TellsAndAsksAboutOtherFilesWhenNobodyTypes) {
    auto path = Write("shared.txt", "mine");
    // Two things are going to be told while somebody types in notes.txt: the folder cannot be
    // read, and shared.txt was changed by others.
    Start({folder, path, Write("notes.txt", "")});
    ASSERT_TRUE(RunUntilShown(u"notes.txt"));
    auto other = program->Application().Documents()[1];
    ASSERT_TRUE(RunUntil([&] { return other->IsLoaded(); }));
    {
        platform::ViewContext::Scope scope(program->Window().View());
        other->EditorDocument()->InsertText(text::TextChangeTypes::Typing, 0, u"x");
    }
    base::WriteFileSafely(path, "theirs");
    Do(program->Application().Commands().Save, other);
    std::u16string typed;
    // One character each 100 ms makes about a second and a half of typing. Any dialog that took
    // the focus meanwhile would also take characters, and the text would be shorter than the
    // fifteen typed.
    for (int i = 0; i < 15; ++i) {
        program->Window().View().Post(platform::TextInput{u"x"});
        typed += u'x';
        RunFor(std::chrono::milliseconds(100));
    }
    EXPECT_EQ(Text(), typed);
    std::set<std::u16string> said;
    while (said.size() < 2) {
        // Inserting gives true only for a title that is not in the set yet, so a dialog that is
        // still closing is not counted twice. The loop ends after two different titles.
        ASSERT_TRUE(RunUntil([&] { return Dialog() && said.insert(Dialog()->Title()).second; }));
        Press(VirtualKey::Escape);
    }
    EXPECT_TRUE(said.contains(u"Overwrite shared.txt?"));
}

TEST_F(ProgramTest, AsksBeforeItOverwritesWhatOthersWrote) {
    auto path = Write("shared.txt", "mine");
    Start({path});
    ASSERT_TRUE(RunUntilShown(u"shared.txt"));
    Type(u"x");
    base::WriteFileSafely(path, "theirs");
    // The time is moved on by a second, so the change can be told by the file's time even when
    // both writes fall into one tick of the file system's clock.
    std::filesystem::last_write_time(path, std::filesystem::last_write_time(path) + std::chrono::seconds(1));
    Do(program->Application().Commands().Save);
    ASSERT_TRUE(RunUntil([&] { return Dialog() != nullptr; }));
    // Whoever types on answers nothing.
    for (auto key : {VirtualKey::A, VirtualKey::Space, VirtualKey::Enter}) Press(key);
    RunFor(std::chrono::milliseconds(50));
    // Enter was among the keys, so a dialog that took keys at once would have been answered by
    // now.
    ASSERT_TRUE(Dialog());
    Press(VirtualKey::Escape);
    ASSERT_TRUE(RunUntil([&] { return !Dialog(); }));
    EXPECT_EQ(base::ReadFile(path), "theirs");
    EXPECT_EQ(Text(), u"xmine");
    EXPECT_TRUE(Shown()->IsModified());
}

TEST_F(ProgramTest, ClosesWhileItAsks) {
    // Each command brings up a question of its own: Save because the file was changed by others,
    // Close because the text is unsaved. Closing the program has to cope with either one open.
    for (auto command : {&DocumentCommands::Save, &DocumentCommands::Close}) {
        auto path = Write("shared.txt", "mine");
        Start({path});
        ASSERT_TRUE(RunUntilShown(u"shared.txt"));
        Type(u"x");
        base::WriteFileSafely(path, "theirs");
        Do(program->Application().Commands().*command);
        ASSERT_TRUE(RunUntil([&] { return Dialog() != nullptr; }));
        // The question is left without an answer. The file must stay as the others wrote it, and
        // the typed text must come back with the next start.
        Close();
        EXPECT_EQ(base::ReadFile(path), "theirs");
        Start();
        ASSERT_TRUE(RunUntilShown(u"shared.txt"));
        EXPECT_EQ(Text(), u"xmine");
        // "No" throws the kept text away. Otherwise the second round, which uses the same path,
        // would begin with what the first one left.
        Do(program->Application().Commands().Close);
        ASSERT_TRUE(RunUntil([&] { return Dialog() != nullptr; }));
        PressButton(u"No");
        ASSERT_TRUE(RunUntil([&] { return !Shown(); }));
        Close();
    }
}

/// As when Git goes to another branch, and new files get the places of old ones.
TEST_F(ProgramTest, OpensTheFileThatWasAskedForWhereverTheOthersAreNow) {
    auto old = Write("old.txt", "old");
    Start({old, Write("b.txt", "b")});
    ASSERT_TRUE(RunUntilShown(u"b.txt"));
    ASSERT_TRUE(RunUntilAllAreRead());
    Close();
    Start();
    ASSERT_TRUE(RunUntilShown(u"b.txt"));
    // The document was kept under the name old.txt, but its file is now moved.txt and another file
    // has the old name. Asking for moved.txt must show "old", the content that went along with the
    // file, and not "new".
    std::filesystem::rename(old, folder / "moved.txt");
    Write("old.txt", "new");
    program->Open(StartRequest({folder / "moved.txt"}));
    ASSERT_TRUE(RunUntilShown(u"moved.txt"));
    EXPECT_EQ(Text(), u"old");

    // One that is open by another name is the same.
    std::filesystem::create_symlink("b.txt", folder / "link.txt");
    program->Open(StartRequest({folder / "link.txt"}));
    // The link leads to b.txt, so the document that is already open is shown and keeps its name.
    EXPECT_TRUE(RunUntilShown(u"b.txt"));
}

TEST_F(ProgramTest, ReadsAFileThatCouldNotBeReadBefore) {
    auto path = Write("a.txt", "old");
    Start({path});
    ASSERT_TRUE(RunUntilShown(u"a.txt"));
    Close();
    std::filesystem::remove(path);
    std::filesystem::create_symlink("/proc/self/mem", path);  // begins with nothing that can be read
    Start();
    ASSERT_TRUE(RunUntil([&] { return Dialog() != nullptr; }));
    Press(VirtualKey::Escape);
    std::filesystem::remove(path);
    Write("a.txt", "new");
    // The document is already in the list from the start that failed. Opening its path again must
    // read it again and not only select it, and the text must be free to edit afterwards.
    program->Open(StartRequest({path}));
    EXPECT_TRUE(RunUntil([&] { return Text() == u"new" && !Shown()->EditorDocument()->IsReadOnly(); }));
}

TEST_F(ProgramTest, PutsIntoTheTextWhatWasTypedWhileItWasRead) {
    std::string content;
    while (content.size() < 5'000'000) content += "int number;\n";
    auto path = Write("large.cpp", content);
    Start({path});
    auto& view = program->Window().View();
    // The text is posted right after the start, without waiting for the document. The file has
    // five million characters, so reading it takes a while.
    view.Post(platform::TextInput{u"x"});
    ASSERT_TRUE(RunUntil([&] { return Shown() && Shown()->IsModified(); }));
    // Thirteen characters are the typed one and the whole first line: 1 + 11 for "int number;" + 1
    // for the line end.
    EXPECT_EQ(Text().substr(0, 13), u"xint number;\n");
    Do(program->Application().Commands().Save);
    ASSERT_TRUE(RunUntil([&] { return !Shown()->IsModified(); }));
    EXPECT_TRUE(base::ReadFile(path) == "x" + content);
}

/// What a crash leaves behind is what the copies held.
TEST_F(ProgramTest, HasUnsavedTextsAfterACrash) {
    auto file = Write("kept.txt", "old\n");
    Start({file});
    ASSERT_TRUE(RunUntilShown(u"kept.txt"));
    Type(u"new ");
    auto workspace = folder / "state" / "workspaces" / "Default" / "workspace.xml";
    std::error_code error;
    // The program must have written the name of the text's copy into the workspace by itself,
    // while it runs. Dropping it earlier would leave nothing to come back. The error code keeps
    // exists() from throwing.
    ASSERT_TRUE(RunUntil([&] {
        return std::filesystem::exists(workspace, error) &&
               base::ReadFile(workspace).find("CurrentTextFileName") != std::string::npos;
    }));
    // The program is let go without being closed, so nothing that is written on closing can help
    // here.
    Forget();

    Start();
    ASSERT_TRUE(RunUntilShown(u"kept.txt"));
    EXPECT_EQ(Text(), u"new old\n");
    EXPECT_EQ(base::ReadFile(file), "old\n");

    // The workspace's own file is cut short: it is told, and the program starts.
    Close();
    // The file is read after Close, when it is complete, and only its first half is written back.
    // This leaves XML that breaks off in the middle.
    auto half = base::ReadFile(workspace);
    base::WriteFileSafely(workspace, half.substr(0, half.size() / 2));
    Start();
    ASSERT_TRUE(RunUntil([&] { return Dialog() != nullptr; }));
}

TEST_F(ProgramTest, HasItsPlaceAndSideBarsAfterACrash) {
    Start();
    auto isKept = [&](std::string_view setting) {
        std::error_code error;
        auto settings = folder / "settings" / "settings.xml";
        return std::filesystem::exists(settings, error) && base::ReadFile(settings).find(setting) != std::string::npos;
    };
    EXPECT_FALSE(isKept("WindowWidth"));
    // No real window is moved here, so the event is raised by hand. The width must then reach the
    // settings file without the program being closed.
    platform::Desktop::PlaceChanged(program->Window()).Raise(program->Window(), nullptr);
    EXPECT_TRUE(RunUntil([&] { return isKept("WindowWidth"); }));
    Do(program->Page().ViewModel().ToggleSideBarCommand);
    EXPECT_TRUE(RunUntil([&] { return isKept("IsSideBarDocked"); }));
}

TEST_F(ProgramTest, TakesKeysForWhatItSaysAboutAFile) {
    // The length is given because the content has zeros in it, at which a plain C string would
    // end: 1 + 3 + 3 + 3 = 10 bytes. The literal is split after \x7F because the E that follows
    // would be read as another hexadecimal digit.
    Start({Write("picture.bin", std::string_view("\x7F"
                                                 "ELF\1\1\1\0\0\0",
                                                 10))});
    ASSERT_TRUE(RunUntil([&] { return Dialog() != nullptr; }));
    Press(VirtualKey::Escape);
    ASSERT_TRUE(RunUntil([&] { return !Dialog(); }));
    EXPECT_TRUE(RunUntilShown(u"picture.bin"));
}

TEST_F(ProgramTest, HasNothingUnsavedWhenItIsClosedRightAfterASave) {
    auto path = Write("saved.txt", "");
    Start({path});
    ASSERT_TRUE(RunUntilShown(u"saved.txt"));
    Type(u"x");
    Do(program->Application().Commands().Save);
    // Close follows the command with no wait between them, so the save may still be going on. The
    // file must hold the text all the same, and the next start must not bring it back as unsaved.
    Close();
    EXPECT_EQ(base::ReadFile(path), "x");
    Start();
    ASSERT_TRUE(RunUntilShown(u"saved.txt"));
    EXPECT_FALSE(Shown()->IsModified());
}

TEST_F(ProgramTest, TakesKeysFromTheStart) {
    Start();
    Do(program->Application().Commands().New);
    // One turn is all the new document gets before text arrives. The character must find its way
    // although nothing was waited for.
    program->Window().View().RunTurn();
    program->Window().View().Post(platform::TextInput{u"x"});
    EXPECT_TRUE(RunUntil([&] { return Text() == u"x"; }));
}

TEST_F(ProgramTest, KeepsWhatIsTypedWhileItCloses) {
    Start({Write("late.txt", "")});
    ASSERT_TRUE(RunUntilShown(u"late.txt"));
    // This only begins to close the window. The three characters are posted while that goes on and
    // must be among what is kept for the next start.
    program->Window().Close();
    for (int i = 0; i < 3; ++i) program->Window().View().Post(platform::TextInput{u"x"});
    ASSERT_TRUE(RunUntil([&] { return isClosed; }));
    Start();
    ASSERT_TRUE(RunUntilShown(u"late.txt"));
    EXPECT_EQ(Text(), u"xxx");
}

TEST_F(ProgramTest, TellsOfDeletedFilesWithoutAskingAnything) {
    Start({Write("gone.txt", "")});
    ASSERT_TRUE(RunUntilShown(u"gone.txt"));
    Close();
    std::filesystem::remove(folder / "gone.txt");
    Start({Write("a.txt", "")});
    // A deleted file without unsaved text is named in the status bar and left out of the list, so
    // only a.txt is counted.
    EXPECT_TRUE(RunUntil([&] { return program->Page().ViewModel().StatusText() == u"No longer there: gone.txt"; }));
    EXPECT_FALSE(Dialog());
    EXPECT_EQ(program->Application().Documents().Count(), 1);
}

TEST_F(ProgramTest, PutsTheCaretWhereANewDocumentGoesOn) {
    Start();
    auto& application = program->Application();
    // The typed x marks where the caret was. In the types with a frame it stands on a line between
    // the frame's parts, as in "<?php\nx\n".
    struct {
        const char16_t* type;
        const char* expected;
    } cases[] = {
        {u"XML", "<?xml version=\"1.0\" encoding=\"utf-8\" ?>\nx\n"},
        {u"PHP", "<?php\nx\n\n\n?>"},
        {u"XAML", "<Page\n\txmlns=\"platform\"\n\txmlns:x=\"markup\"\n\t>\nx\n</Page>\n"},
        // No frame, but a sample.
        {u"Markdown", "x"},
        {u"CSS", "x"},
        {u"Text", "x"},
    };
    for (const auto& each : cases) {
        Do(application.Commands().New, application.KnownFileTypes().GetFileTypeByName(each.type));
        ASSERT_TRUE(RunUntil([&] { return Shown() == application.SelectedDocument(); }));
        // Lines count from 0, so the caret must be within the first ten.
        EXPECT_LT(program->Page().Editor().ActiveView()->Selection().CaretPosition().line, 10);
        Type(u"x");
        EXPECT_EQ(base::ToUtf8(Text()), each.expected);
    }
}

TEST_F(ProgramTest, HasNoTextWithoutADocument) {
    Start({Write("last.txt", "words")});
    ASSERT_TRUE(RunUntilShown(u"last.txt"));
    Do(program->Application().Commands().Close);
    ASSERT_TRUE(RunUntil([&] { return !Shown(); }));
    // No document is left that could take the character, and it must not turn up in a text that
    // nobody could save.
    program->Window().View().Post(platform::TextInput{u"x"});
    program->Window().View().RunTurn();
    EXPECT_EQ(Text(), u"");
}

TEST_F(ProgramTest, GoesThroughItsDocumentsByKey) {
    Start({Write("a.txt", "a"), Write("b.txt", "b")});
    program->Application().UsageData()->SetHasViewedIntroTutorial(true);  // which would take a key
    ASSERT_TRUE(RunUntilShown(u"b.txt"));
    ASSERT_TRUE(RunUntil([&] { return program->Page().Editor().ActiveView()->HasFocus(); }));
    // The side bar takes the focus away from the editor, so the arrow keys below go through its
    // list, where a.txt stands above b.txt.
    Do(program->Page().ViewModel().ActivateExplorerSideBarCommand);
    ASSERT_TRUE(RunUntil([&] { return !program->Page().Editor().ActiveView()->HasFocus(); }));
    Press(VirtualKey::Up);
    ASSERT_TRUE(RunUntilShown(u"a.txt"));
    Press(VirtualKey::Down);
    ASSERT_TRUE(RunUntilShown(u"b.txt"));
    // Going through the list shows each document but leaves the focus in the list, or the second
    // arrow key would have moved the caret. Enter is what goes to the editor.
    EXPECT_FALSE(program->Page().Editor().ActiveView()->HasFocus());
    Press(VirtualKey::Enter);
    EXPECT_TRUE(RunUntil([&] { return program->Page().Editor().ActiveView()->HasFocus(); }));
}

TEST_F(ProgramTest, OpensThePaletteByItsKeys) {
    Start({Write("main.cpp", "one\ntwo\nthree\n")});
    ASSERT_TRUE(RunUntilShown(u"main.cpp"));
    ASSERT_TRUE(RunUntil([&] { return program->Page().Editor().ActiveView()->HasFocus(); }));
    Do(program->Page().ViewModel().OpenGoToLineFlyoutCommand);
    auto& view = program->Window().View();
    ASSERT_TRUE(RunUntil([&] { return base::As<platform::TextBox>(view.Focus().FocusedElement()) != nullptr; }));
    view.Post(platform::TextInput{u"3"});
    Press(VirtualKey::Enter);
    ASSERT_TRUE(RunUntil([&] { return program->Page().Editor().ActiveView()->Selection().CaretPosition().line == 2; }));
    EXPECT_TRUE(program->Page().Editor().ActiveView()->HasFocus());
}

TEST_F(ProgramTest, ReadsAFileAnewInAnotherEncoding) {
    // The single byte E9 is a different letter in each encoding: U+0418 in koi8-r and U+00E9 in
    // Windows-1252. So the text tells which one was used to read it.
    auto path = Write("a.txt", "caf\xE9");
    Start({path});
    ASSERT_TRUE(RunUntilShown(u"a.txt"));
    auto& application = program->Application();
    // The call is forgotten, not awaited, because it goes on only after the dialog is answered,
    // and the answer comes from this same thread further down.
    auto reopen = [&](std::u16string_view encoding) {
        {
            platform::ViewContext::Scope scope(program->Window().View());
            application.ChangeCharacterEncodingAsync(Shown(), CharacterEncoding::FromName(encoding)).Forget();
        }
        ASSERT_TRUE(RunUntil([&] { return Dialog() && Dialog()->Title() == u"CHANGE CHARACTER ENCODING"; }));
        PressButton(u"Re-open");
    };
    auto isRead = [&](std::u16string_view text, std::u16string_view encoding) {
        return RunUntil([&] { return Text() == text && Shown()->CharacterEncoding().Name() == encoding; });
    };
    reopen(u"koi8-r");
    ASSERT_TRUE(isRead(u"caf\u0418", u"koi8-r"));
    reopen(u"");
    ASSERT_TRUE(isRead(u"caf\u00E9", u"Windows-1252"));

    // With the file gone the third reading has to fail. Text and encoding must both stay as they
    // were, and not only one of them change.
    std::filesystem::remove(path);
    reopen(u"koi8-r");
    ASSERT_TRUE(RunUntil([&] { return Dialog() && Dialog()->Title() == u"DOCUMENT OPEN ERROR"; }));
    EXPECT_EQ(Text(), u"caf\u00E9");
    EXPECT_EQ(Shown()->CharacterEncoding().Name(), u"Windows-1252");
}

}  // namespace
}  // namespace veltramond::app
