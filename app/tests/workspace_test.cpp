/*
 * Runs the handling of documents on a headless host with real files and checks that unsaved texts,
 * encodings and notices outlive the end of the program. The fixture makes an ApplicationViewModel
 * over a folder for settings and one for state. Keep writes the state, StartAgain drops the model
 * and loads another from the same folders, and what that load had to tell is in last. Wait and
 * WaitUntil turn the host while work goes on, and Advance moves its clock, so a test decides what
 * has been written when the program dies.
 */
#include "app/core/application_view_model.h"
#include "app/register_types.h"
#include "app/tests/sleeping_disk.h"
#include "veltramond/base/files.h"
#include "veltramond/base/unicode.h"
#include "veltramond/platform/windows/headless_host.h"
#include "veltramond/text/model/undo_history.h"

#include <gtest/gtest.h>
#include <random>
#include <unistd.h>

namespace veltramond::app {
namespace {

using base::Make;
using base::Ref;
using namespace std::string_literals;
using TextList = std::vector<std::u16string>;

/// The program without its pages, which can crash at any moment.
class WorkspaceTest : public testing::Test {
protected:
    using Path = std::filesystem::path;

    // The members are there before this body runs, so types are registered and the view's scope is
    // open when the model is made.
    WorkspaceTest() {
        std::filesystem::create_directories(folder);
        application = Start();
    }
    // The model goes first, while the host that it uses still lives.
    ~WorkspaceTest() override {
        application = nullptr;
        // Settings may still be written on another thread.
        std::error_code error;
        // A file written meanwhile can make a removal fail, hence the further tries. Errors go
        // into a variable, as a destructor must not throw.
        for (int i = 0; i < 100 && std::filesystem::exists(folder, error); ++i) std::filesystem::remove_all(folder, error);
    }

    Ref<ApplicationViewModel> Start() {
        auto started =
            Make<ApplicationViewModel>(host.Window(), ApplicationViewModel::Folders{folder / "settings", folder / "state"});
        // Every start overwrites this, also that of a second program beside the first.
        last = started->Load();
        return started;
    }
    void StartAgain() {
        // The old model must be gone before the next one starts, or the two would be like programs
        // running side by side, which don't share a folder.
        application = nullptr;
        application = Start();
    }
    // Turns the host between short waits, since a task may need a turn of this thread to go on;
    // just blocking could last forever. The last call fetches the result.
    template <class T>
    T Wait(const base::Task<T>& task) {
        while (!task.Wait(std::chrono::milliseconds(1))) host.RunTurn();
        return task.Wait();
    }
    void WaitUntil(const std::function<bool()>& hasHappened) {
        // Real time, for the host's clock moves only when a test advances it. A failed assertion
        // leaves this function but not the test that called it.
        auto deadline = std::chrono::steady_clock::now() + std::chrono::seconds(60);
        while (!hasHappened()) {
            ASSERT_LT(std::chrono::steady_clock::now(), deadline);
            host.RunTurn();
        }
    }
    // The result is an error message, and empty when all was written.
    void Keep() { EXPECT_EQ(Wait(application->SaveAsync()), u""); }

    Ref<Document> New(std::u16string_view text) {
        return application->DocumentManager().New(application->KnownFileTypes().Text(), text);
    }
    // Relies on opening to select the document. After a failure the test goes on with whatever was
    // selected before.
    Ref<Document> Open(const Path& path) {
        EXPECT_TRUE(Wait(application->DocumentManager().OpenAsync(path)));
        return application->SelectedDocument();
    }
    // Inserts at the very beginning, so what is typed last stands first: "new " typed into "old"
    // gives "new old".
    static void Type(Document& document, std::u16string_view text) {
        document.EditorDocument()->InsertText(text::TextChangeTypes::Typing, 0, text);
    }
    // Loads first, as a document taken from the last run may not have its text yet. Line ends come
    // out as "\n" whatever the file has.
    std::u16string TextOf(Document& document) {
        Wait(document.LoadAsync());
        return document.EditorDocument()->CurrentSnapshot()->GetText(text::LineTerminator::Newline);
    }
    // Sorted, so that tests don't depend on the order of the documents.
    std::vector<std::u16string> Texts() {
        std::vector<std::u16string> texts;
        for (const auto& document : application->Documents()) texts.push_back(TextOf(*document));
        std::ranges::sort(texts);
        return texts;
    }
    Path Write(const char* name, std::string_view text) {
        base::WriteFileSafely(folder / name, text);
        return folder / name;
    }

    // The process id keeps test programs that run at once apart. Tests within one process share
    // the name, which is why the destructor empties it.
    const Path folder = Path(testing::TempDir()) / ("workspace" + std::to_string(getpid()));
    // The value means nothing: the comma runs the registration, and its place before the host
    // makes it come first.
    const int types = (RegisterTypes(), 0);
    platform::HeadlessHost host;
    platform::ViewContext::Scope scope{host.View()};
    Ref<ApplicationViewModel> application;
    ApplicationViewModel::LastRun last;
};

TEST_F(WorkspaceTest, HoldsAnUnsavedTextForModifiedWhateverIsUndone) {
    Type(*Open(Write("a.txt", "old")), u"new ");
    Keep();
    StartAgain();
    auto document = application->Documents()[0];
    EXPECT_EQ(TextOf(*document), u"new old");
    Type(*document, u"x");
    // Takes back the "x" alone. The text is again as it was after the start, but that is "new old"
    // and not the "old" of the file.
    document->EditorDocument()->UndoHistory().Undo();
    EXPECT_TRUE(document->IsModified());
    Keep();
    StartAgain();
    EXPECT_EQ(Texts(), TextList{u"new old"});
}

TEST_F(WorkspaceTest, HasAllButTheLastSecondOfWhatIsTyped) {
    using std::chrono::milliseconds;
    auto document = New(u"");
    Keep();
    // What would be there after a crash now.
    auto keptLength = [&] {
        // The longest copy counts, since an older one may still lie beside it or vanish while the
        // folder is read.
        uintmax_t length = 0;
        std::error_code error;
        for (const auto& copy : std::filesystem::directory_iterator(folder / "state/workspaces/Default/copies", error)) {
            auto size = copy.file_size(error);
            if (!error) length = std::max(length, size);  // else it was an old one
        }
        return length;
    };
    constexpr uintmax_t LettersInASecond = 10;
    for (uintmax_t typed = 1; typed <= 30; ++typed) {
        Type(*document, u"x");
        host.Advance(milliseconds(1000 / LettersInASecond));
        // A letter takes 100 milliseconds, so after 11 letters at least one must be on the disk,
        // and after 30 at least 20. Keep is not called here: the copies must come with the clock.
        if (typed > LettersInASecond) WaitUntil([&] { return keptLength() >= typed - LettersInASecond; });
    }
}

TEST_F(WorkspaceTest, HasNoOlderCopyOfWhatIsSavedBesideASleepingDisk) {
    std::filesystem::create_directories(folder / "asleep");
    auto local = Open(Write("a.txt", "a"));
    auto remote = Open(Write("asleep/b.txt", "b"));
    for (const auto& document : {local, remote}) Type(*document, u"new ");
    Keep();
    // As long as this lives, the save into "asleep" can't end, while the other one can.
    auto sleeping = std::make_unique<SleepingDisk>();
    // Both texts have kept copies by now. That of a.txt is out of date once its file is saved, and
    // must not wait for b.txt to be replaced.
    auto saving = application->DocumentManager().SaveAllAsync({local, remote});
    // The clock stands still: nothing is kept for its time has come.
    WaitUntil([&] { return !local->IsModified() && application->HasKeptTexts(); });
    EXPECT_TRUE(remote->IsModified());
    // Lets the second save end, so that both are counted.
    sleeping = nullptr;
    EXPECT_EQ(Wait(saving), 2);
}

TEST_F(WorkspaceTest, LetsNobodyElseReadWhatIsNotSaved) {
    New(u"secret");
    Keep();
    namespace fs = std::filesystem;
    auto used = folder / "state/workspaces/Default";
    constexpr auto OwnerOnly = fs::perms::owner_read | fs::perms::owner_write;
    // A folder needs the right to execute to be entered, a file doesn't: 0700 here and 0600 for
    // the copies.
    for (const auto& path : {used, used / "copies"}) EXPECT_EQ(fs::status(path).permissions(), fs::perms::owner_all);
    for (const auto& copy : fs::directory_iterator(used / "copies")) EXPECT_EQ(copy.status().permissions(), OwnerOnly);
}

TEST_F(WorkspaceTest, ReadsAFileAgainAsTheUserHasReadIt) {
    const auto* russian = CharacterEncoding::FromName(u"koi8-r").GetEncoding();
    auto path = Write("a.txt", "\xD0\xD2\xC9");
    // These bytes are no valid UTF-8, so the chosen encoding has to be kept with the document for
    // the next start to read them alike.
    Wait(application->ReloadAsync(Open(path), russian));
    Keep();
    StartAgain();
    EXPECT_EQ(Texts(), TextList{u"при"});

    // Another program writes what it likes; Unicode is known by itself.
    auto later = std::filesystem::last_write_time(path);
    // The single byte is the letter in KOI8-R, the second text the same letter in UTF-8. Read in
    // the kept encoding, its two bytes would be two other letters.
    for (std::string_view bytes : {"\xC9", "и"}) {
        Write("a.txt", bytes);
        // An hour more each time, so that two quick writes can't have the same time.
        std::filesystem::last_write_time(path, later += std::chrono::hours(1));
        Wait(application->ReloadAsync(application->Documents()[0], nullptr));
        EXPECT_EQ(Texts(), TextList{u"и"});
    }
}

TEST_F(WorkspaceTest, TakesBytesThatAreNoUnicodeForTheUsualEncoding) {
    // Has to be set before the files are opened. It is for bytes that can't be UTF-8; the second
    // file is valid UTF-8 and keeps that encoding.
    application->EditorOptions()->SetCharacterEncoding(CharacterEncoding::FromName(u"koi8-r"));
    EXPECT_EQ(TextOf(*Open(Write("old.txt", "\xD0\xD2\xC9"))), u"при");
    auto document = Open(Write("new.txt", "при"));
    EXPECT_EQ(TextOf(*document), u"при");
    EXPECT_EQ(document->CharacterEncoding().Name(), u"utf-8-nosig");
}

TEST_F(WorkspaceTest, FindsFilesWhoseNamesAreNoUtf8) {
    // The byte E9 before a dot is no UTF-8. The name must pass through the kept state and the list
    // of recent files byte by byte, or the save would go to another file.
    auto path = folder / "caf\xE9.txt";
    base::WriteFileSafely(path, "old");
    Type(*Open(path), u"x");
    Keep();
    StartAgain();
    EXPECT_TRUE(Wait(application->DocumentManager().SaveAsync(application->Documents()[0])));
    EXPECT_EQ(base::ReadFile(path), "xold");
    EXPECT_EQ(application->MostRecentlyUsed().Entries()[0]->Path(), path);
}

TEST_F(WorkspaceTest, HoldsAFileForModifiedThatIsToBeEncodedAnew) {
    auto choose = [](Document& document) {
        document.SetLineEnd(text::LineTerminator::CarriageReturnNewline);
        document.SetCharacterEncoding(CharacterEncoding::FromName(u"utf-16"));
    };
    auto path = Write("a.txt", "a\nb\n");
    auto document = Open(path);
    auto former = document->CharacterEncoding();
    choose(*document);
    EXPECT_TRUE(document->IsModified());
    // One of two changes is taken back, and the line ends still differ from the file. Only with
    // both back is there nothing to save.
    document->SetCharacterEncoding(former);
    EXPECT_TRUE(document->IsModified());
    document->SetLineEnd(text::LineTerminator::Newline);
    EXPECT_FALSE(document->IsModified());
    choose(*document);
    // A second document without a file, as its choices have to be kept in the same way.
    choose(*New(u"new"));
    document = nullptr;
    // Makes the keeping due by the clock, before Keep asks for it outright.
    host.Advance(std::chrono::seconds(1));
    WaitUntil([&] { return application->HasKeptTexts(); });
    Keep();
    StartAgain();
    for (const auto& document : application->Documents()) {
        Wait(document->LoadAsync());
        EXPECT_EQ(document->LineEnd(), text::LineTerminator::CarriageReturnNewline) << document->HasFile();
        EXPECT_EQ(document->CharacterEncoding().Name(), u"utf-16") << document->HasFile();
        EXPECT_TRUE(document->IsModified()) << document->HasFile();
    }
    // The file is open already, so this selects its document with the choices from before the
    // start.
    document = Open(path);
    EXPECT_TRUE(Wait(application->DocumentManager().SaveAsync(document)));
    EXPECT_FALSE(document->IsModified());
    // A byte order mark and little-endian UTF-16 with "\r\n". The suffix keeps the zero bytes in
    // the string, and the mark is a literal of its own because the "a" would count as a digit of
    // its last escape.
    EXPECT_EQ(base::ReadFile(path), "\xFF\xFE"s + "a\0\r\0\n\0b\0\r\0\n\0"s);
}

TEST_F(WorkspaceTest, KnowsAFileAgainThatSomebodyHasOnlyTouched) {
    for (bool isTextSame : {true, false}) {
        auto path = Write("a.txt", "caf\xE9");
        Type(*Open(path), u"x");
        Keep();
        // Also four bytes long, so the size doesn't give the change away.
        if (!isTextSame) Write("a.txt", "cafe");
        // The time is new in both rounds; the content alone must decide whether somebody has
        // written.
        std::filesystem::last_write_time(path, std::filesystem::last_write_time(path) + std::chrono::hours(1));
        StartAgain();
        auto document = application->Documents()[0];
        Wait(document->LoadAsync());
        Wait(document->FollowFileAsync(true));
        EXPECT_EQ(document->OthersChange(), isTextSame ? OthersChange::None : OthersChange::Written);
        // The next round takes the first document for its own.
        application->DocumentManager().CloseAll();
    }
}

TEST_F(WorkspaceTest, KnowsThatAnUndoneTextLacksWhatOthersWrote) {
    auto path = Write("a.txt", "mine");
    auto document = Open(path);
    Write("a.txt", "theirs");
    // Following the file brings "theirs" into the text as a change that can be undone, and the
    // undo brings "mine" back.
    Wait(document->FollowFileAsync(true));
    document->EditorDocument()->UndoHistory().Undo();
    Keep();
    document = nullptr;
    StartAgain();
    document = application->Documents()[0];
    EXPECT_EQ(TextOf(*document), u"mine");
    Wait(document->FollowFileAsync(true));
    // The file is the same as before the start. That the text lacks its content must therefore
    // have been kept along with it.
    EXPECT_EQ(document->OthersChange(), OthersChange::Written);
}

TEST_F(WorkspaceTest, KnowsItsOwnSavesWhenItDiesRightAfterThem) {
    for (bool isTypedOn : {false, true}) {
        auto document = Open(Write("a.txt", "old"));
        Type(*document, u"kept ");
        Keep();
        Type(*document, u"saved ");
        // The kept copy says "kept old" while the file gets "saved kept old". The next start has
        // to see that the file is its own later save, not the work of others.
        auto saving = document->SaveAsync();  // of whose end the workspace does not hear
        if (isTypedOn) {
            Type(*document, u"new ");
            // Keeps a text that is newer than the save, perhaps before that save has ended.
            Keep();
        }
        Wait(saving);
        document = nullptr;
        StartAgain();
        document = application->Documents()[0];
        // Without further typing the file has everything and the older copy must be dropped;
        // otherwise the copy is ahead of the file by "new ".
        EXPECT_EQ(document->IsModified(), isTypedOn);
        EXPECT_EQ(TextOf(*document), isTypedOn ? u"new saved kept old" : u"saved kept old");
        Wait(document->FollowFileAsync(true));
        EXPECT_EQ(document->OthersChange(), OthersChange::None);
        application->DocumentManager().CloseAll();
    }
}

TEST_F(WorkspaceTest, KeepsATextThatItsEncodingLacksWhenTheFileIsGone) {
    // A byte that is no UTF-8 makes the file open in an encoding without the character typed
    // below.
    auto path = Write("a.txt", "caf\xE9");
    auto document = Open(path);
    Type(*document, u"\u65E5");
    Keep();
    auto saving = document->SaveAsync();
    WaitUntil([&] { return !host.View().OpenPopups().empty(); });  // whether to save as UTF-8
    host.PressKey(platform::VirtualKey::Escape);
    // Escape turns the question down, so nothing is saved and the copy alone has the new
    // character.
    EXPECT_FALSE(Wait(saving));
    document = nullptr;
    std::filesystem::remove(path);
    StartAgain();
    // With the file gone, the document must still be there, with its text from the copy.
    ASSERT_EQ(application->Documents().Count(), 1);
    EXPECT_EQ(TextOf(*application->Documents()[0]), u"\u65E5caf\u00E9");
}

TEST_F(WorkspaceTest, HasNoCopyFromBeforeASave) {
    // Its disk lets everybody wait.
    std::filesystem::create_directories(folder / "asleep");
    // Start always uses the other state folder, so this test makes its models itself.
    application = nullptr;
    application = Make<ApplicationViewModel>(host.Window(),
                                             ApplicationViewModel::Folders{folder / "settings", folder / "asleep/state"});
    application->Load();
    auto path = Write("a.txt", "");
    auto document = Open(path);
    Type(*document, u"old");
    auto sleeping = std::make_unique<SleepingDisk>();
    // Begins to keep "old" and is held up by the disk, while the save below goes to a folder that
    // is awake.
    auto keeping = application->SaveAsync();
    Type(*document, u"saved ");
    Wait(document->SaveAsync());
    Type(*document, u"new ");
    // The keeping ends after the save and the typing. It must leave the text as it is by then,
    // since a copy with just "old" would be older than the file.
    sleeping = nullptr;
    Wait(keeping);
    application = nullptr;
    application = Make<ApplicationViewModel>(host.Window(),
                                             ApplicationViewModel::Folders{folder / "settings", folder / "asleep/state"});
    application->Load();
    document = application->Documents()[0];
    EXPECT_EQ(TextOf(*document), u"new saved old");
    Wait(document->FollowFileAsync(true));
    EXPECT_EQ(document->OthersChange(), OthersChange::None);
}

TEST_F(WorkspaceTest, AsksAboutNewTextsThatSomebodyHasMade) {
    EXPECT_TRUE(New(u"from the clipboard")->IsModified());
    // An empty new text holds nothing to lose, so it isn't modified, before or after the start.
    New(u"");
    Keep();
    StartAgain();
    for (const auto& document : application->Documents()) {
        EXPECT_EQ(document->IsModified(), !TextOf(*document).empty());
    }
}

TEST_F(WorkspaceTest, KeepsTheIndentationOfFilesWhenTheTabSizeChanges) {
    auto& document = *Open(Write("a.py", "if a:\n    b\n    c\n"))->EditorDocument();
    application->EditorOptions()->SetTabSize(2);
    // The new size holds for the open document, but its lines begin with four blanks, and it must
    // not turn to tabs.
    EXPECT_EQ(document.TabSize(), 2);
    EXPECT_TRUE(document.AutoConvertTabsToSpaces());
}

TEST_F(WorkspaceTest, IndentsAsTheTextDoesWhereverItComesFrom) {
    auto usesBlanks = [](Document& document) { return document.EditorDocument()->AutoConvertTabsToSpaces(); };
    EXPECT_TRUE(usesBlanks(*New(u"if a:\n    b\n")));
    // Has no indentation to go by until the four blanks are typed.
    auto typed = New(u"");
    for (int i = 0; i < 4; ++i) Type(*typed, u" ");
    EXPECT_TRUE(usesBlanks(*typed));
    Type(*typed, u"\ta\n\tb\n");  // one that is there already stays the measure
    EXPECT_TRUE(usesBlanks(*typed));
    Keep();
    StartAgain();
    EXPECT_EQ(application->Documents().Count(), 2);
    for (const auto& document : application->Documents()) {
        // Called just to load the text, for its indentation is unknown before.
        TextOf(*document);
        // After a start each text is measured anew from its first lines. In the typed one these
        // begin with tabs now, so it alone changes sides.
        EXPECT_EQ(usesBlanks(*document), document->Name() != typed->Name());
    }
    application->EditorOptions()->SetAutoConvertTabsToSpaces(true);
    const auto& html = application->KnownFileTypes().GetFileTypeByName(u"HTML");
    // An empty text has nothing to measure and takes the option.
    EXPECT_TRUE(usesBlanks(*application->DocumentManager().New(html, u"")));
}

TEST_F(WorkspaceTest, IndentsPythonWithBlanksUnlessTheTextHasTabs) {
    auto usesBlanks = [](Document& document) { return document.EditorDocument()->AutoConvertTabsToSpaces(); };
    const auto& python = application->KnownFileTypes().GetFileTypeByName(u"Python");
    auto pythonText = application->DocumentManager().New(python);
    auto text = New(u"");
    auto tabs = Open(Write("tabs.py", "if a:\n\tb\n"));
    EXPECT_TRUE(usesBlanks(*pythonText));
    EXPECT_FALSE(usesBlanks(*text));
    EXPECT_FALSE(usesBlanks(*tabs));
    // Another type, and other options
    text->SetFileType(python);
    EXPECT_TRUE(usesBlanks(*text));
    // Turned on and off again: a change of the option must neither undo what the type asks for nor
    // what is found in a text.
    for (bool value : {true, false}) application->EditorOptions()->SetAutoConvertTabsToSpaces(value);
    EXPECT_TRUE(usesBlanks(*text));
    EXPECT_FALSE(usesBlanks(*tabs));
    // Back to a type without a wish of its own, the text follows the option, which is off.
    text->SetFileType(application->KnownFileTypes().Text());
    EXPECT_FALSE(usesBlanks(*text));
}

TEST_F(WorkspaceTest, GoesOnAsBeforeWhenAFileCannotBeRead) {
    for (const char* name : {"a.txt", "b.txt", "c.txt"}) Open(Write(name, "text"));
    application->SetSelectedDocument(application->Documents()[1]);
    std::filesystem::create_symlink("/proc/self/mem", folder / "broken.txt");  // begins with nothing that can be read
    // The failed document must neither stay in the list nor take the selection from the second
    // one.
    EXPECT_FALSE(Wait(application->DocumentManager().OpenAsync(folder / "broken.txt")));
    EXPECT_NE(application->DocumentManager().LastErrorMessage(), u"");
    EXPECT_EQ(application->Documents().Count(), 3);
    EXPECT_EQ(application->SelectedDocument()->Name(), u"b.txt");
}

TEST_F(WorkspaceTest, HasNoOlderCopyOfWhatWasSaved) {
    auto document = Open(Write("a.txt", ""));
    Type(*document, u"old");
    Keep();
    Type(*document, u"new ");
    // No Keep follows. The save itself has to see to it that the copy with "old" isn't taken for
    // unsaved work.
    EXPECT_TRUE(Wait(application->DocumentManager().SaveAsync(document)));
    document = nullptr;
    StartAgain();
    EXPECT_FALSE(application->Documents()[0]->IsModified());
    EXPECT_EQ(Texts(), TextList{u"new old"});
}

TEST_F(WorkspaceTest, BeginsWithTheDocumentThatWasInView) {
    for (const char* name : {"a.txt", "b.txt", "c.txt"}) Open(Write(name, "text"));
    // The middle one, which is neither the first in the list nor the last opened.
    application->SetSelectedDocument(application->Documents()[1]);
    std::u16string shown = application->SelectedDocument()->Name();
    Keep();
    StartAgain();
    EXPECT_EQ(application->SelectedDocument()->Name(), shown);
    EXPECT_EQ(application->Documents().Count(), 3);
}

TEST_F(WorkspaceTest, FindsTheCopiesWhoseListIsLost) {
    New(u"one");
    New(u"two");
    Keep();
    auto list = folder / "state" / "workspaces" / "Default" / "workspace.xml";
    const std::string whole = base::ReadFile(list);
    // Cut off after 100 bytes, the list is no whole XML any more, and the copies have to be found
    // by looking into their folder.
    base::WriteFileSafely(list, whole.substr(0, 100));
    StartAgain();
    EXPECT_NE(last.problem, u"");
    Keep();
    // A second start shows that the texts found were written into a new list.
    StartAgain();
    EXPECT_EQ(Texts(), (TextList{u"one", u"two"}));

    // Still XML, but one document, which also has a file, has lost the name of its copy.
    Type(*Open(Write("a.txt", "file")), u"unsaved ");
    Keep();
    std::string scrambled = base::ReadFile(list);
    // Both words have seven letters, so just the attribute's name changes. The document falls back
    // to the text of its file, and its copy, which no entry names now, comes back as a text of its
    // own.
    base::WriteFileSafely(list, scrambled.replace(scrambled.find("CurrentTextFileName"), 7, "Unknown"));
    StartAgain();
    EXPECT_EQ(Texts(), (TextList{u"file", u"one", u"two", u"unsaved file"}));
}

TEST_F(WorkspaceTest, TellsOnceOfAllFilesThatAreGone) {
    for (auto name : {"kept.txt", "gone1.txt", "gone2.txt"}) Open(Write(name, name));
    EXPECT_TRUE(
        Wait(application->DocumentManager().OpenAsync(folder / "new.txt", nullptr, false)));  // which never was there
    Keep();
    for (auto name : {"gone1.txt", "gone2.txt"}) std::filesystem::remove(folder / name);
    StartAgain();
    // The file that never was there is not told of, though its document stays, with an empty text.
    EXPECT_EQ(last.notice, u"No longer there: gone2.txt, gone1.txt");
    EXPECT_EQ(last.problem, u"");
    EXPECT_EQ(Texts(), (std::vector<std::u16string>{u"", u"kept.txt"}));
    // Writes the list without the lost files, so the next start has nothing to tell.
    Keep();
    StartAgain();
    EXPECT_EQ(last.notice, u"");
}

TEST_F(WorkspaceTest, TellsWhichUnsavedTextsWereDeleted) {
    std::u16string name = New(u"one")->Name();
    New(u"two");
    Keep();
    auto copies = folder / "state/workspaces/Default/copies";
    for (const auto& copy : std::filesystem::directory_iterator(copies)) {
        // The copy is found by its content, as a test can't know its name.
        if (base::ReadFile(copy) == "one") std::filesystem::remove(copy);
    }
    StartAgain();
    EXPECT_EQ(last.problem, u"Somebody has deleted the unsaved text of:\n- " + name);
    EXPECT_EQ(Texts(), TextList{u"two"});
    // The list now lacks the deleted text, which is told of once.
    Keep();
    StartAgain();
    EXPECT_EQ(last.problem, u"");
}

TEST_F(WorkspaceTest, KeepsTheTextOfADeletedFile) {
    std::filesystem::create_directories(folder / "project");
    auto document = Open(Write("project/a.txt", "text"));
    Keep();
    std::filesystem::remove_all(folder / "project");
    Wait(document->FollowFileAsync(false));
    // The text is in no file any more, so it counts as unsaved.
    EXPECT_TRUE(document->IsModified());
    // Keep is not called here: the text must be kept by itself when its time has come.
    host.Advance(std::chrono::seconds(6));
    while (!application->HasKeptTexts()) host.RunTurn();
    document = nullptr;
    StartAgain();
    EXPECT_EQ(Texts(), TextList{u"text"});
}

TEST_F(WorkspaceTest, TakesOnlyFilesForCopies) {
    New(u"one");
    New(u"two");
    // A folder, a path that leads out of the folder of copies, and a name longer than file systems
    // usually allow.
    for (const auto& wrongName : {"."s, "../lock"s, std::string(300, 'a')}) {
        Keep();
        auto list = folder / "state/workspaces/Default/workspace.xml";
        std::string text = base::ReadFile(list);
        // A copy's name has 32 characters before ".txt", so going back 32 from there finds its
        // start, and 36 characters are replaced.
        auto start = text.find(".txt", text.find("CurrentTextFileName")) - 32;
        base::WriteFileSafely(list, text.replace(start, 36, wrongName));
        // The first run finds the text by its copy, which no entry names; the second shows that
        // the first has written a good list.
        for (int run = 0; run < 2; ++run) {
            StartAgain();
            EXPECT_EQ(Texts(), (TextList{u"one", u"two"})) << wrongName;
            Keep();
        }
    }
}

TEST_F(WorkspaceTest, TellsOfAFolderThatCannotBeUsed) {
    New(u"first");
    Keep();
    // Lets go of the lock before it is exchanged.
    application = nullptr;
    auto used = folder / "state/workspaces/Default";
    std::filesystem::remove(used / "lock");
    std::filesystem::create_symlink("lock", used / "lock");  // nobody can open a link to itself
    application = Start();
    EXPECT_NE(last.problem.find(base::FromPath(used / "lock")), last.problem.npos) << base::ToUtf8(last.problem);
    // The program goes on in a folder beside the usual one, with " 2" after its name, and tells of
    // both.
    EXPECT_NE(last.problem.find(base::FromPath(used) + u" 2"), last.problem.npos) << base::ToUtf8(last.problem);
    New(u"second");
    Keep();
    std::filesystem::remove(used / "lock");
    // The usual folder can be opened again, and what was kept in the other one must be taken over
    // too.
    StartAgain();
    EXPECT_EQ(last.problem, u"");
    EXPECT_EQ(Texts(), (TextList{u"first", u"second"}));
}

TEST_F(WorkspaceTest, IsNotSharedByTwoPrograms) {
    New(u"first");
    // The first program still holds its folder, so this one has to use another.
    auto second = Start();
    second->DocumentManager().New(second->KnownFileTypes().Text(), u"second");
    Keep();
    Wait(second->SaveAsync());
    // Keeps once more after the other has written, which must not harm the other's text.
    Keep();
    second = nullptr;
    // The first start takes the second text over; the later ones show that it is neither lost nor
    // doubled by that.
    for (int i = 0; i < 3; ++i) {
        StartAgain();
        EXPECT_EQ(Texts(), (TextList{u"first", u"second"}));
        Keep();
    }
}

TEST_F(WorkspaceTest, UsesFoldersAgainWhenTwoProgramsStartTogether) {
    // Counts the folders for workspaces, of which each running program uses one.
    auto countFolders = [&] {
        std::filesystem::directory_iterator folders(folder / "state/workspaces");
        return std::distance(begin(folders), end(folders));
    };
    TextList texts;
    for (int i = 0; i < 6; ++i) {
        StartAgain();
        auto second = Start();  // while the first one still has all that it takes over
        texts.push_back(u"text " + base::FromUtf8(std::to_string(i)));
        second->DocumentManager().New(second->KnownFileTypes().Text(), texts.back());
        Keep();
        Wait(second->SaveAsync());
    }
    // Twelve programs were started, two at a time. Folders that have become free must be used
    // again, or there would be one more in each round.
    EXPECT_LE(countFolders(), 3);
    StartAgain();
    // The numbers have one digit, so the texts are in sorted order already.
    EXPECT_EQ(Texts(), texts);
}

TEST_F(WorkspaceTest, ReadsAFolderThatComesLaterBeforeItWritesIntoIt) {
    New(u"first");
    Keep();
    application = nullptr;
    auto all = folder / "state/workspaces";
    std::filesystem::rename(all, folder / "elsewhere");
    // A file where the folder should be makes every write fail, and the save has to say so.
    base::WriteFileSafely(all, "a disk that is not there yet");
    application = Start();
    New(u"second");
    EXPECT_NE(Wait(application->SaveAsync()), u"");
    std::filesystem::remove(all);
    std::filesystem::rename(folder / "elsewhere", all);
    // The folder is back with a list that names "first". It must be read before it is overwritten,
    // so the running program has both texts from here on.
    Keep();
    EXPECT_EQ(Texts(), (TextList{u"first", u"second"}));
    StartAgain();
    EXPECT_EQ(Texts(), (TextList{u"first", u"second"}));
}

TEST_F(WorkspaceTest, TakesTextsOverAfterACrashOrAFullDisk) {
    Keep();
    auto second = Start();
    second->DocumentManager().New(second->KnownFileTypes().Text(), u"second");
    Wait(second->SaveAsync());
    // Leaves a folder with a text that nobody is using.
    second = nullptr;
    StartAgain();  // which took the text over, but died before it had written its own list
    StartAgain();
    EXPECT_EQ(Texts(), TextList{u"second"});

    application = nullptr;
    auto copies = folder / "state/workspaces/Default/copies";
    // With a file in place of this folder a text can't be moved into it, so it must not be dropped
    // from where it lies.
    std::filesystem::remove_all(copies);
    base::WriteFileSafely(copies, "no folder, so that nothing can be written into it");
    application = Start();
    EXPECT_NE(last.problem, u"");
    Keep();
    std::filesystem::remove(copies);
    StartAgain();
    EXPECT_EQ(Texts(), TextList{u"second"});
}

TEST_F(WorkspaceTest, KnowsHowTheFileOfAnUnsavedTextWas) {
    struct {
        // What the file holds before, and after an "x" is typed and saved: UTF-16 without a mark,
        // UTF-8 with a mark, and a byte that is no UTF-8.
        std::string bytes, saved;
    } cases[] = {
        {"a\0\r\0\n\0"s, "x\0a\0\r\0\n\0"s},
        {"\xEF\xBB\xBF"
         "a\n",
         "\xEF\xBB\xBF"
         "xa\n"},
        {"caf\xE9", "xcaf\xE9"},
    };
    for (const auto& [bytes, saved] : cases) {
        auto path = Write("a.txt", bytes);
        Type(*Open(path), u"x");
        Keep();
        StartAgain();
        // The save comes after the start, so encoding, mark and line ends must have been kept with
        // the text; otherwise more than the "x" would change.
        EXPECT_TRUE(Wait(application->DocumentManager().SaveAsync(application->Documents()[0])));
        EXPECT_EQ(base::ReadFile(path), saved);
        application->DocumentManager().CloseAll();
    }
    // One line ends with "\r\n" and the other with "\n", which the text in memory no longer has to
    // show.
    Type(*Open(Write("a.txt", "a\r\nb\n")), u"x");
    Keep();
    StartAgain();
    EXPECT_TRUE(application->Documents()[0]->File().Format().hasMixedLineTerminators) << "the save would not ask";
}

/// Whatever is going on when the program dies: what it had kept is there.
TEST_F(WorkspaceTest, HasAllTextsAfterEveryCrash) {
    for (unsigned seed = 1; seed <= 6; ++seed) {
        SCOPED_TRACE(seed);
        // A fixed seed gives the same steps each time, and the trace names the one that failed.
        // Documents stay open from one seed to the next.
        std::mt19937 random(seed);
        for (int step = 0; step < 25; ++step) {
            auto& documents = application->Documents();
            // Makes a document if there is none, so that the remainder is never taken by zero.
            auto any = [&] {
                return documents.Count() == 0 ? New(u"") : documents[static_cast<int>(random() % documents.Count())];
            };
            // Different for each step: seed 2 and step 7 give 207. A text that is lost or mixed up
            // can thus be told from the others.
            auto number = base::FromUtf8(std::to_string(seed * 100 + static_cast<unsigned>(step)));
            switch (random() % 8) {
                case 0:
                    New(u"new " + number);
                    break;
                case 1:
                    // Just four names, so files are often written anew while they are open.
                    Open(Write(("f" + std::to_string(random() % 4) + ".txt").c_str(), "file " + base::ToUtf8(number)));
                    break;
                case 2:
                    application->SetSelectedDocument(any());
                    // Nobody waits for this, nor for the save below, so they may still be going on
                    // in later steps or when the program dies.
                    application->SelectedDocument()->LoadAsync().Forget();
                    break;
                case 3:
                    application->SaveAsync().Forget();
                    break;
                case 4:
                    if (documents.Count() > 5) application->DocumentManager().Close(any());
                    break;
                case 5:
                    host.Advance(std::chrono::seconds(random() % 8));
                    break;
                // Takes two of the eight numbers, so typing is twice as likely as any other step.
                default: {
                    auto document = any();
                    // A text that is still being loaded or can't be edited is left alone.
                    if (document->IsLoaded() && !document->EditorDocument()->IsReadOnly()) Type(*document, number + u" ");
                }
            }
        }
        Keep();
        while (!application->HasKeptTexts()) Keep();
        TextList texts;
        for (const auto& document : application->Documents()) {
            // Texts that are just as in their files are left out, for they are not kept and the
            // steps above may have rewritten those files.
            if (document->IsModified() || !document->HasFile()) texts.push_back(TextOf(*document));
        }
        std::ranges::sort(texts);
        // In about half the rounds the program dies while it is writing, which must not harm what
        // was kept before.
        if (random() % 2) application->SaveAsync().Forget();
        StartAgain();
        TextList found;
        for (const auto& document : application->Documents()) {
            if (document->IsModified() || !document->HasFile()) found.push_back(TextOf(*document));
        }
        std::ranges::sort(found);
        // Stops at the first difference, as the next seed goes on with these documents.
        ASSERT_EQ(found, texts);
    }
}

}  // namespace
}  // namespace veltramond::app
