/*
 * Runs the program with files in a folder named "asleep", whose disk can be put to sleep, and
 * checks that the window goes on working and that no text is lost or mixed up. Making a
 * SleepingDisk stops the disk, and setting its pointer to null wakes it. What a test proves
 * depends on the order of these steps: what was read, typed or asked for before the disk fell
 * asleep, and what has to wait until it wakes.
 */
#include "app/tests/sleeping_disk.h"

#include "app/tests/running_program.h"

namespace veltramond::app {
namespace {

/// The program with files of this machine and of a share.
class FilesOfAShare : public ProgramTest {
protected:
    FilesOfAShare() { std::filesystem::create_directories(folder / "asleep"); }

    void Show(std::u16string_view name) {
        const auto& documents = program->Application().Documents();
        auto document = std::ranges::find(documents, name, [](const auto& each) { return each->Name(); });
        // A failure here ends only this helper. The test itself goes on, with another document in
        // view.
        ASSERT_TRUE(document != documents.end());
        Do(program->Application().Commands().SelectDocument, *document);
        ASSERT_TRUE(RunUntilShown(name));
    }
    void EnterWindow() {
        platform::ViewContext::Scope scope(program->Window().View());
        program->Application().TakeOthersSettings();
        program->Application().Files().LookAtAll();
    }
    bool RunUntilKept() {
        return RunUntil([&] { return program->Application().HasKeptTexts(); });
    }
};

TEST_F(FilesOfAShare, KeepNobodyElseWaiting) {
    Start({Write("asleep/a.txt", "a"), Write("asleep/b.txt", "b"), Write("c.txt", "c"), Write("d.txt", "d")});
    ASSERT_TRUE(RunUntilShown(u"d.txt"));
    ASSERT_TRUE(RunUntilAllAreRead());
    auto sleeping = std::make_unique<SleepingDisk>();
    for (auto name : {u"a.txt", u"d.txt"}) {
        Show(name);
        Type(u"new ");
    }
    // Many looks at a disk that does not answer. If they piled up, they could keep d.txt below
    // from being saved.
    for (int i = 0; i < 20; ++i) EnterWindow();
    EXPECT_TRUE(RunUntilKept());
    Do(program->Application().Commands().SaveAll);
    // One command saves both files. The one on this machine must not wait for a.txt, which cannot
    // be written now.
    EXPECT_TRUE(RunUntil([&] { return base::ReadFile(folder / "d.txt") == "new d"; }));
    Show(u"a.txt");
    EXPECT_TRUE(RunUntil([&] { return program->Page().ViewModel().FolderName().ends_with(u"asleep does not answer"); }));
    Forget();

    // The unsaved text is there, and so is the window, whatever it is to open.
    Start();
    Write("e.txt", "e");
    program->Open(StartRequest(folder, {"asleep/b.txt:1", "e.txt"}));
    ASSERT_TRUE(RunUntilShown(u"e.txt"));
    Show(u"a.txt");
    EXPECT_EQ(Text(), u"new a");
    Show(u"b.txt");
    // After the new start b.txt could not be read, so it has no text yet. What is typed is dropped
    // and cannot take the place of what the file holds.
    Type(u"lost");
    EXPECT_EQ(Text(), u"");
    Show(u"c.txt");
    Type(u"new ");
    Close();
    // Lists what the main thread has asked about the share since the disk fell asleep. On a real
    // share each such call could have frozen the window.
    EXPECT_EQ(SleepingDisk::QuestionsOfWindow(), "");

    sleeping = nullptr;
    Start();
    ASSERT_TRUE(RunUntilShown(u"c.txt"));
    EXPECT_EQ(Text(), u"new c");
    Show(u"b.txt");
    EXPECT_EQ(Text(), u"b");
}

TEST_F(FilesOfAShare, HoldWhatWasSavedBeforeTheyWereClosed) {
    auto path = Write("asleep/a.txt", "a");
    Start({path, Write("b.txt", "b")});
    ASSERT_TRUE(RunUntilShown(u"b.txt"));
    ASSERT_TRUE(RunUntilAllAreRead());
    Show(u"a.txt");
    auto sleeping = std::make_unique<SleepingDisk>();
    Type(u"new ");
    Do(program->Application().Commands().Save);
    // The text is now "new refused a", while the save that waits still has "new a". Answering No
    // gives up the later word, but not that save.
    Type(u"refused ");
    Do(program->Application().Commands().Close);
    ASSERT_TRUE(RunUntil([&] { return Dialog() != nullptr; }));
    PressButton(u"No");
    ASSERT_TRUE(RunUntilShown(u"b.txt"));
    sleeping = nullptr;
    ASSERT_TRUE(RunUntil([&] { return program->Application().Saves()->ExpectedFiles().empty(); }));
    EXPECT_EQ(base::ReadFile(path), "new a");
}

TEST_F(FilesOfAShare, AreClosedBeforeTheNextFileIsTyped) {
    // In the fast round the disk wakes soon: Enter answers the question to come, "new a" is saved
    // and the "x" goes to b.txt, giving "xb". In the slow round it sleeps until the keys are let
    // go: the "x" still lands in a.txt, "new xa" is saved after Yes, and b.txt stays "b".
    for (bool isSlow : {false, true}) {
        // The round before leaves its program and a changed a.txt behind.
        Forget();
        std::filesystem::remove_all(folder);
        std::filesystem::create_directories(folder / "asleep");
        auto path = Write("asleep/a.txt", "a");
        Start({path, Write("b.txt", "b")});
        ASSERT_TRUE(RunUntilShown(u"b.txt"));
        ASSERT_TRUE(RunUntilAllAreRead());
        Show(u"a.txt");
        Type(u"new ");
        auto sleeping = std::make_unique<SleepingDisk>();
        Do(program->Application().Commands().Close);
        Press(platform::VirtualKey::Enter);  // before anybody is asked
        program->Window().View().Post(platform::TextInput{u"x"});
        if (isSlow) {
            ASSERT_TRUE(RunUntil([&] { return Text() == u"new xa"; })) << "the mouse waits behind the keys";
            sleeping = nullptr;
            ASSERT_TRUE(RunUntil([&] { return Dialog() != nullptr; }));
            PressButton(u"Yes");
        }
        RunFor(std::chrono::milliseconds(50));
        sleeping = nullptr;
        ASSERT_TRUE(RunUntilShown(u"b.txt"));
        EXPECT_TRUE(RunUntil([&] { return Text() == (isSlow ? u"b" : u"xb"); }));
        EXPECT_EQ(base::ReadFile(path), isSlow ? "new xa" : "new a");
    }
}

TEST_F(FilesOfAShare, StayBehindWhatWasOpenedAfterThem) {
    Start({Write("a.txt", "a")});
    ASSERT_TRUE(RunUntilShown(u"a.txt"));
    auto asleep = Write("asleep/b.txt", "b");
    auto sleeping = std::make_unique<SleepingDisk>();
    program->Open(StartRequest({asleep}));
    // Typed between the two requests, while the first still waits. It belongs in c.txt, which is
    // opened last, and gives "xc".
    program->Window().View().Post(platform::TextInput{u"x"});
    program->Open(StartRequest({Write("c.txt", "c")}));
    RunFor(std::chrono::milliseconds(100));
    sleeping = nullptr;
    ASSERT_TRUE(RunUntil([&] { return program->Application().Documents().Count() == 3; }));
    ASSERT_TRUE(RunUntilAllAreRead());
    ASSERT_TRUE(RunUntil([&] { return Shown()->IsModified(); }));
    EXPECT_EQ(Shown()->Name(), u"c.txt");
    EXPECT_EQ(Text(), u"xc");
    EXPECT_EQ(program->Application().Documents()[0], Shown());
}

TEST_F(FilesOfAShare, AreThereWhenItAnswersAgain) {
    auto path = Write("asleep/a.txt", "one\ntwo");
    auto sleeping = std::make_unique<SleepingDisk>();
    Start({path});
    // The name is shown before the text can be read, so a document in view need not be loaded.
    ASSERT_TRUE(RunUntilShown(u"a.txt"));
    sleeping = nullptr;
    ASSERT_TRUE(RunUntil([&] { return Shown()->IsLoaded(); }));
    EXPECT_EQ(Text(), u"one\ntwo");
    Type(u"new ");
    Do(program->Application().Commands().Save);
    EXPECT_TRUE(RunUntil([&] { return base::ReadFile(path) == "new one\ntwo"; }));
    EXPECT_EQ(program->Page().ViewModel().ReadyMessage(), u"Ready");
}

TEST_F(FilesOfAShare, AreSavedBeforeTheProgramEnds) {
    auto path = Write("asleep/a.txt", "a");
    Start({path});
    ASSERT_TRUE(RunUntilShown(u"a.txt"));
    Type(u"new ");
    auto slow = std::make_unique<SleepingDisk>();
    // Two saves of the same file wait now, but the dialog has to name its path once. That is why
    // its first and last place are compared, after a check that it is there at all: two searches
    // in vain would be equal too.
    for (int i = 0; i < 2; ++i) Do(program->Application().Commands().Save);
    program->Window().Close();
    ASSERT_TRUE(RunUntil([&] { return Dialog() != nullptr; }));
    auto said = Dialog()->Content();
    EXPECT_NE(said.find(base::FromPath(path)), std::u16string::npos);
    EXPECT_EQ(said.find(base::FromPath(path)), said.rfind(base::FromPath(path))) << "named twice";
    slow = nullptr;
    // No button is pressed. The program ends by itself once the disk has woken and the file is
    // written.
    ASSERT_TRUE(RunUntil([&] { return isClosed; }));
    EXPECT_EQ(base::ReadFile(path), "new a");
}

TEST_F(FilesOfAShare, LetTheUserLeaveBeforeTheyAreSaved) {
    Start({Write("asleep/a.txt", "a")});
    ASSERT_TRUE(RunUntilShown(u"a.txt"));
    Type(u"new ");
    auto sleeping = std::make_unique<SleepingDisk>();
    Do(program->Application().Commands().Save);
    // "Stay" leaves the program running, so closing asks a second time. "Close now" ends it with
    // the save still waiting.
    for (auto answer : {u"Stay", u"Close now"}) {
        program->Window().Close();
        ASSERT_TRUE(RunUntil([&] { return Dialog() != nullptr; }));
        PressButton(answer);
        RunFor(std::chrono::milliseconds(50));
    }
    ASSERT_TRUE(RunUntil([&] { return isClosed; }));
    Start();
    ASSERT_TRUE(RunUntilShown(u"a.txt"));
    // The disk is still asleep, so this text cannot come from the file. The program has kept it
    // itself.
    EXPECT_EQ(Text(), u"new a");
}

}  // namespace
}  // namespace veltramond::app
