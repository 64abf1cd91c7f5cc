/*
 * Tests how a document and its file stay in step: loading, saving, asking the user, and noticing
 * what others write. The fixture makes a real file in the temporary folder, loads it and answers
 * the questions of DocumentFile from its own fields. The simpler tests wait for each task on the
 * spot. Those with overlapping work open a headless window and run its turns until a task is done,
 * so that edits can be made while a save or a read is still under way.
 */
#include "app/core/document_file.h"

#include "app/tests/sleeping_disk.h"
#include "veltramond/base/errors.h"
#include "veltramond/base/files.h"
#include "veltramond/platform/windows/headless_host.h"
#include "veltramond/text/model/text_document.h"
#include "veltramond/text/model/undo_history.h"

#include <fstream>
#include <gtest/gtest.h>
#include <unistd.h>

namespace veltramond::app {
namespace {

using namespace std::string_literals;

// A test sets agrees for the answer and reads the questions asked. Load makes a new document and a
// new DocumentFile, so several samples can run in one test.
class DocumentFiles : public testing::Test {
protected:
    // Takes away whatever path names at the end, so a test that changes path has to set it back. A
    // file that is already gone is no error.
    ~DocumentFiles() override { std::filesystem::remove(path); }

    /// Makes the file and reads it. Answers what the user is told.
    std::u16string Load(std::string_view bytes) {
        base::WriteFileSafely(path, bytes);
        document = base::Make<text::TextDocument>();
        file = base::Make<DocumentFile>(document, path, [this](const FileQuestion& question) {
            questions.push_back(question);
            // Taken out before it runs, so it acts during one question and not again at the next,
            // which its own change may bring about.
            if (auto act = std::exchange(whileAsking, nullptr)) act();
            return base::CompletedTask(agrees);
        });
        // Forgets the questions of the file before; those asked while loading are kept.
        questions.clear();
        return file->LoadAsync().Wait();
    }
    void Type(std::u16string_view text) {
        // Inserts at the front, so the last typed comes first: x and then y before "old" give
        // "yxold". Empty text is left out, so that the document stays unmodified.
        if (!text.empty()) document->InsertText(text::TextChangeTypes::Typing, 0, text);
    }

    // The process number keeps test programs that run side by side out of each other's file.
    std::filesystem::path path = std::filesystem::path(testing::TempDir()) / ("file" + std::to_string(getpid()) + ".txt");
    base::Ref<text::TextDocument> document;
    base::Ref<DocumentFile> file;
    std::vector<FileQuestion> questions;
    bool agrees = false;
    std::function<void()> whileAsking;
};

TEST_F(DocumentFiles, AskBeforeASaveChangesWhatNobodyTouched) {
    struct {
        std::string bytes;
        std::u16string typed;
        // The button expected in the question, or empty where the save needs none. A typed line
        // end is written as the file has them, and the euro sign fits the one-byte encoding of the
        // fourth row as \x80. The Cyrillic letter does not, so there the user is asked about
        // UTF-8. Mixed line ends bring a question even when nothing was typed, as in the third
        // row.
        std::u16string button;
        std::string saved;
    } cases[] = {
        {"a\r\nb\r\n", u"x\n", u"", "x\r\na\r\nb\r\n"},
        {"a\r\nb\n", u"x", u"Make alike", "xa\r\nb\r\n"},
        {"#!/bin/sh\necho \r\n", u"", u"Make alike", "#!/bin/sh\necho \n"},
        {"caf\xE9", u"\u20AC", u"",
         "\x80"
         "caf\xE9"},
        {"caf\xE9", u"\u0436", u"Save as UTF-8",
         "\xD0\xB6"
         "caf\xC3\xA9"},
        {"\xEF\xBB\xBF"
         "a\xFF",
         u"x", u"Save as UTF-8",
         "\xEF\xBB\xBF"
         "xa\xEF\xBF\xBD"},
        {"a\0\n\0"s, u"\u0436", u"",
         "\x36\x04"
         "a\0\n\0"s},
    };
    for (const auto& [bytes, typed, button, saved] : cases) {
        SCOPED_TRACE(bytes);
        EXPECT_EQ(Load(bytes), u"");
        Type(typed);
        if (!button.empty()) {
            // The user refuses first. The bytes on disk must then be untouched, and the document
            // exactly as modified as before.
            agrees = false;
            EXPECT_FALSE(file->SaveAsync().Wait());
            EXPECT_EQ(questions.back().confirmation, button);
            EXPECT_EQ(base::ReadFile(path), bytes);
            EXPECT_EQ(document->IsModified(), !typed.empty());
        }
        agrees = true;
        EXPECT_TRUE(file->SaveAsync().Wait());
        EXPECT_EQ(base::ReadFile(path), saved);
        EXPECT_FALSE(document->IsModified());

        // Once is enough.
        questions.clear();
        // After the first save the file has one kind of line end and an encoding that fits, so the
        // same typing brings no question.
        Type(typed);
        EXPECT_TRUE(file->SaveAsync().Wait());
        EXPECT_TRUE(questions.empty());
    }
}

TEST_F(DocumentFiles, AreComparedAgainWhenTheUserHasTakenTheirTime) {
    Load("a\r\nb\n");
    Type(u"x");
    agrees = true;
    // Somebody writes while the first question, about line ends, is still open. The file has to be
    // compared again after the answer, which brings the second question, about overwriting.
    whileAsking = [&] { base::WriteFileSafely(path, "theirs"); };
    EXPECT_TRUE(file->SaveAsync().Wait());
    ASSERT_EQ(questions.size(), 2u);
    EXPECT_EQ(questions[1].confirmation, u"Overwrite");
    EXPECT_EQ(base::ReadFile(path), "xa\r\nb\r\n");
}

TEST_F(DocumentFiles, StayReadOnlyWhenTheyAreNoText) {
    // The literal is split because \x would otherwise take the E as another hex digit. The s at
    // its end keeps the zero bytes.
    EXPECT_NE(Load("\x7F"
                   "ELF\1\1\1\0\0\0"s),
              u"");
    EXPECT_TRUE(document->IsReadOnly());
    EXPECT_THROW(file->SaveAsync().Wait(), base::InvalidOperationException);
    EXPECT_EQ(Load("text"), u"");
    EXPECT_FALSE(document->IsReadOnly());
}

TEST_F(DocumentFiles, KeepTheNewestTextWhenSavesOverlap) {
    Load("");
    platform::HeadlessHost window;
    platform::ViewContext::Scope code(window.View());
    std::vector<base::Task<bool>> saves;
    for (int i = 0; i < 20; ++i) {
        Type(u"x");
        // Not waited for, so twenty saves are under way with one more x in each. An older one must
        // not land on top of a newer.
        saves.push_back(file->SaveAsync());
    }
    while (!saves.back().IsCompleted()) window.RunTurn();
    for (const auto& save : saves) EXPECT_TRUE(save.Wait());
    EXPECT_EQ(base::ReadFile(path), std::string(20, 'x'));
    EXPECT_TRUE(questions.empty()) << "one's own saves are not those of others";
}

/// As a program does that formats whatever is saved.
TEST_F(DocumentFiles, AskAboutWhatOthersWroteRightBehindTheSaveBefore) {
    Load("old");
    platform::HeadlessHost window;
    platform::ViewContext::Scope code(window.View());
    // Puts the other program's text in place during the first save, so the second finds bytes that
    // are not its predecessor's. The fixture's answer is no by default, and the second save gives
    // way.
    SleepingDisk::BeforeNextSync([this] { std::ofstream(path) << "formatted"; });
    Type(u"x");
    auto first = file->SaveAsync();
    Type(u"y");
    auto second = file->SaveAsync();
    while (!second.IsCompleted()) window.RunTurn();
    EXPECT_TRUE(first.Wait());
    EXPECT_FALSE(second.Wait());
    EXPECT_EQ(questions.size(), 1u);
    EXPECT_EQ(base::ReadFile(path), "formatted");
}

TEST_F(DocumentFiles, HoldWhatWasThereWhenTheUserSaved) {
    Load("old");
    platform::HeadlessHost window;
    platform::ViewContext::Scope code(window.View());
    Type(u"x");
    auto saving = file->SaveAsync();
    // Back to "old" while "xold" is still being written. The save keeps the text of the moment it
    // was asked for, and the document is then modified against it.
    document->UndoHistory().Undo();
    while (!saving.IsCompleted()) window.RunTurn();
    EXPECT_EQ(base::ReadFile(path), "xold");
    EXPECT_TRUE(document->IsModified()) << "the file no longer holds what it held before";
}

TEST_F(DocumentFiles, BelongToTheirPathWhenADiskSleeps) {
    auto folder = std::filesystem::path(testing::TempDir()) / ("files" + std::to_string(getpid()));
    std::filesystem::create_directories(folder / "asleep");
    // Load writes to path, so the sleeping folder goes in there, and the usual file is kept as
    // local for the move.
    auto local = std::exchange(path, folder / "asleep" / "a.txt");
    Load("old");
    platform::HeadlessHost window;
    platform::ViewContext::Scope code(window.View());
    auto sleeping = std::make_unique<SleepingDisk>();
    Type(u"x");
    auto first = file->SaveAsync();
    Type(u"y");
    file->SetPath(local);
    auto second = file->SaveAsync();
    while (!second.IsCompleted()) window.RunTurn();
    EXPECT_EQ(base::ReadFile(local), "yxold");
    EXPECT_FALSE(document->IsModified());
    Type(u"z");
    // Waking the disk lets the first save finish at the old path. It must not mark the document as
    // saved, as that now belongs to local and has an unsaved z: "zyxold", six characters.
    sleeping = nullptr;
    while (!first.IsCompleted()) window.RunTurn();
    EXPECT_EQ(base::ReadFile(path), "xold");
    EXPECT_TRUE(document->IsModified());
    EXPECT_EQ(document->CurrentSnapshot()->Length(), 6);

    // Nor does the text that somebody wants back from a disk take the place of another file's.
    file->SetPath(path);
    sleeping = std::make_unique<SleepingDisk>();
    auto reading = file->LoadAsync();
    file->SetPath(local);
    Type(u"z");
    sleeping = nullptr;
    while (!reading.IsCompleted()) window.RunTurn();
    // Seven, with one more z. Had the late read been taken over, there would be the four of
    // "xold".
    EXPECT_EQ(document->CurrentSnapshot()->Length(), 7);
    std::filesystem::remove_all(folder);
    path = local;
}

TEST_F(DocumentFiles, AreKnownAgainWhenSomebodyHasOnlyTouchedThem) {
    for (const char* bytes : {"a\nb\n", "a\r\nb\n", "a\xFF\xC3\xA9"}) {
        SCOPED_TRACE(bytes);
        Load(bytes);
        Type(u"x");
        // An hour back changes the time and not the bytes. The samples include mixed line ends and
        // invalid bytes, where comparing text alone could mislead.
        std::filesystem::last_write_time(path, std::filesystem::last_write_time(path) - std::chrono::hours(1));
        EXPECT_TRUE(file->FollowAsync(true).Wait());
        EXPECT_EQ(file->OthersChange(), OthersChange::None);
        base::WriteFileSafely(path, "a\nb");
        EXPECT_TRUE(file->FollowAsync(true).Wait());
        EXPECT_EQ(file->OthersChange(), OthersChange::Written);
    }
}

TEST_F(DocumentFiles, AreNotReadWhileSomebodyMayBeWriting) {
    Load("old");
    base::WriteFileSafely(path, "half");
    // The file was written just now, and with false that is too fresh to read, so the three
    // characters of "old" stay. Setting the time two seconds back stands in for waiting.
    EXPECT_FALSE(file->FollowAsync(false).Wait());
    EXPECT_EQ(document->CurrentSnapshot()->Length(), 3);
    std::filesystem::last_write_time(path, std::filesystem::last_write_time(path) - std::chrono::seconds(2));
    EXPECT_TRUE(file->FollowAsync(false).Wait());
    EXPECT_EQ(document->CurrentSnapshot()->Length(), 4);
}

TEST_F(DocumentFiles, CanBeSavedAfterAFailure) {
    Load("old");
    Type(u"x");
    agrees = true;  // to write over what others have put there
    std::filesystem::remove(path);
    // A folder in the file's place makes the write fail. The text has to stay modified, and the
    // next save has to work once the folder is gone.
    std::filesystem::create_directory(path);
    EXPECT_THROW(file->SaveAsync().Wait(), base::InputOutputException);
    EXPECT_TRUE(document->IsModified());
    std::filesystem::remove(path);
    EXPECT_TRUE(file->SaveAsync().Wait());
    EXPECT_EQ(base::ReadFile(path), "xold");
}

}  // namespace
}  // namespace veltramond::app
