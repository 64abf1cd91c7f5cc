/*
 * Tests that text, line ends and encodings survive reading and writing, that a failed load or save
 * leaves the document as it was, and that its modified state follows its own file. The tests work
 * on real files in a folder that the fixture makes and removes. Asynchronous calls are waited for
 * at once, except in the last test, whose own scheduler lets it change the text in the middle of a
 * save.
 */
#include "base/errors.h"
#include "base/files.h"
#include "text/model/stored_text.h"
#include "text/model/text_document.h"
#include "text/model/text_file.h"
#include "text/model/undo_history.h"

#include <condition_variable>
#include <gtest/gtest.h>
#include <unistd.h>

namespace veltramond::text {
namespace {

using base::Encoding;

// Each test gets a new fixture, and so an unnamed document and a new folder.
class DocumentFilesTest : public testing::Test {
protected:
    DocumentFilesTest() { std::filesystem::create_directory(folder); }
    ~DocumentFilesTest() override { std::filesystem::remove_all(folder); }

    // Stands before path, which is built from it. The process id keeps test runs at the same time
    // apart.
    std::filesystem::path folder =
        std::filesystem::temp_directory_path() / ("veltramond-document-" + std::to_string(getpid()));
    std::filesystem::path path = folder / "a.txt";
    base::Ref<TextDocument> document = base::Make<TextDocument>();
};

TEST_F(DocumentFilesTest, KeepTheirTextThroughDecodingAndEncoding) {
    // Longer than a piece that is read at once, with line ends and wide characters at every distance from its border.
    std::u16string text;
    while (text.size() < 150000) text += std::u16string(text.size() % 7, u'x') + u"\u00e9\U0001F600\r\n";
    for (const Encoding* encoding : {&Encoding::Utf8(), &Encoding::Utf8WithMark(), &Encoding::Utf16(), &Encoding::Utf32()}) {
        std::string bytes = std::string(encoding->Mark()) + encoding->Encode(text);
        base::WriteFileSafely(path, bytes);
        // No encoding is given, so the encodings other than the default must be recognised by
        // their marks.
        TextFileContent content = ReadTextFile(path);
        EXPECT_EQ(content.encoding, encoding);
        // The text was built with two characters for each line end, so it is compared in its
        // stored form.
        EXPECT_EQ(content.text.ToString(), ToStoredText(text).ToString());
        WriteTextFile(path, content.text, content.lineTerminator, *encoding);
        // Holds only if the line ends and the mark come back as they were.
        EXPECT_EQ(base::ReadFile(path), bytes);
    }
}

TEST_F(DocumentFilesTest, TellHowTheyEndLines) {
    struct Case {
        std::string bytes;
        LineTerminator lineTerminator;
    };
    // The first line end decides, even if others follow. In "a\r" the file ends before it is clear
    // whether a line feed belongs to the carriage return.
    for (const Case& each : {Case{"none", LineTerminator::CarriageReturnNewline},
                             {"", LineTerminator::CarriageReturnNewline},
                             {"a\nb\r\n", LineTerminator::Newline},
                             {"a\r", LineTerminator::CarriageReturn},
                             {"a\r\nb\n", LineTerminator::CarriageReturnNewline}}) {
        base::WriteFileSafely(path, each.bytes);
        EXPECT_EQ(ReadTextFile(path).lineTerminator, each.lineTerminator) << each.bytes;
    }
}

TEST_F(DocumentFilesTest, AreLoadedAndSaved) {
    base::WriteFileSafely(path, "one\ntwo, and more than that");
    EXPECT_EQ(document->LoadFileAsync(path).Wait(), LineTerminator::Newline);
    EXPECT_EQ(document->FileName(), base::FromPath(path));
    EXPECT_FALSE(document->IsModified());

    document->SetText(TextChangeTypes::Typing, u"x\ny");
    document->SaveFileAsync(folder / "copy.txt", LineTerminator::Newline).Wait();
    EXPECT_TRUE(document->IsModified()) << "a copy is not the document's file";
    // The line end that is asked for wins over the one the file had when it was loaded.
    document->SaveFileAsync(path, LineTerminator::CarriageReturnNewline).Wait();
    EXPECT_FALSE(document->IsModified());
    EXPECT_EQ(base::ReadFile(path), "x\r\ny");
}

TEST_F(DocumentFilesTest, KeepTheirEncoding) {
    // The file starts as bytes, typed goes in front of its text, and saved is what the file must
    // hold afterwards. A mark stays in front of the typed text. In the last case the arrow doesn't
    // exist in the Western European encoding, so the file becomes UTF-8.
    struct {
        std::string_view bytes;
        std::u16string_view typed;
        std::string_view saved;
    } cases[] = {
        {"caf\xC3\xA9", u"\u2192",
         "\xE2\x86\x92"
         "caf\xC3\xA9"},
        {"\xEF\xBB\xBF"
         "a",
         u"b",
         "\xEF\xBB\xBF"
         "ba"},
        {std::string_view("\xFF\xFE"
                          "a\0",
                          4),
         u"b",
         std::string_view("\xFF\xFE"
                          "b\0a\0",
                          6)},
        // No UTF-8, so it is Western European, as long as that has all its characters.
        {"caf\xE9 \x81\x9D", u"\u20AC",
         "\x80"
         "caf\xE9 \x81\x9D"},
        {"caf\xE9", u"\u2192",
         "\xE2\x86\x92"
         "caf\xC3\xA9"},
    };
    for (const auto& [bytes, typed, saved] : cases) {
        base::WriteFileSafely(path, bytes);
        // One document serves all cases, so each load must also replace the encoding of the case
        // before.
        document->LoadFileAsync(path).Wait();
        document->InsertText(TextChangeTypes::Typing, 0, typed);
        document->SaveFileAsync(path, LineTerminator::Newline).Wait();
        EXPECT_EQ(base::ReadFile(path), saved);
    }
}

TEST_F(DocumentFilesTest, KeepAnEncodingThatWasChosenWhenSaving) {
    // Makes path the document's own file without loading it.
    document->SetFileName(base::FromPath(path));
    document->SetText(TextChangeTypes::Typing, u"a");
    document->SaveFileAsync(path, LineTerminator::Newline, Encoding::Utf8WithMark()).Wait();
    // A copy in another encoding must not change the one the document keeps.
    document->SaveFileAsync(folder / "copy.txt", LineTerminator::Newline, Encoding::Utf32()).Wait();
    // Without an encoding, the one from the last save to the document's own file is used.
    document->SaveFileAsync(path, LineTerminator::Newline).Wait();
    EXPECT_EQ(base::ReadFile(path), std::string(Encoding::Utf8WithMark().Mark()) + "a");
}

TEST_F(DocumentFilesTest, KeepTheirEncodingWhereverTheLeavesOfTheTextEnd) {
    const Encoding& chinese = *Encoding::ForCodePage(54936);
    // The last character takes two units, and the x's leave room for just one of them in a leaf of
    // full length. If each half were encoded by itself, the character would be lost, or CanEncode
    // would report a loss and the file would turn into UTF-8.
    const std::string bytes = chinese.Encode(std::u16string(StringTree::MaxLeafCreationLength - 1, u'x') + u"\U0001F600");
    base::WriteFileSafely(path, bytes);
    document->LoadFileAsync(path, chinese).Wait();
    document->SaveFileAsync(path, LineTerminator::Newline).Wait();
    EXPECT_EQ(base::ReadFile(path), bytes);
}

TEST_F(DocumentFilesTest, LeaveTheDocumentAloneWhenTheyCannotBeRead) {
    document->SetText(TextChangeTypes::Typing, u"mine");
    document->SetFileName(u"mine.txt");
    // This test has not written the file, so there is nothing to read.
    EXPECT_THROW(document->LoadFileAsync(path).Wait(), base::InputOutputException);
    EXPECT_EQ(document->FileName(), u"mine.txt");
    EXPECT_EQ(document->CurrentSnapshot()->Text(), u"mine");
    EXPECT_TRUE(document->IsModified());
    // The folder in between doesn't exist, so the file can't be written.
    EXPECT_THROW(document->SaveFileAsync(folder / "missing" / "a.txt", LineTerminator::Newline).Wait(),
                 base::InputOutputException);
    EXPECT_TRUE(document->IsModified());
}

/// Holds back what comes after an awaited operation until the test lets it go on.
class Pending : public base::Scheduler {
public:
    // Can be called from another thread while RunOne waits, hence the lock and the wake-up.
    void Post(std::function<void()> function) override {
        std::lock_guard guard(lock);
        functions.push_back(std::move(function));
        posted.notify_all();
    }
    // Waits until something is posted, then runs the function posted last.
    void RunOne() {
        std::unique_lock guard(lock);
        posted.wait(guard, [this] { return !functions.empty(); });
        auto function = std::move(functions.back());
        functions.pop_back();
        // The function may post again, which would block for ever on a lock still held here.
        guard.unlock();
        function();
    }

private:
    std::mutex lock;
    std::condition_variable posted;
    std::vector<std::function<void()>> functions;
};

TEST_F(DocumentFilesTest, StayModifiedWhenTheTextChangesDuringTheSave) {
    auto scheduler = std::make_shared<Pending>();
    // Must be in place before a save starts, so that the rest of the save is posted to it.
    base::Scheduler::Scope scope(scheduler);
    document->SetFileName(base::FromPath(path));
    // Starts a save, edits the text and only then lets the save go on. The file must hold the text
    // from the start of the save, and the document must stay modified.
    auto saveDuring = [&](auto edit) {
        auto saving = document->SaveFileAsync(path, LineTerminator::Newline);
        edit();
        // A completed save may have nothing left to post, and RunOne would wait for ever.
        if (!saving.IsCompleted()) scheduler->RunOne();
        saving.Wait();
        EXPECT_EQ(base::ReadFile(path), "saved");
        EXPECT_TRUE(document->IsModified());
    };
    document->InsertText(TextChangeTypes::Typing, 0, u"saved");
    saveDuring([&] { document->InsertText(TextChangeTypes::Typing, 0, u"not "); });
    // Goes back to the empty text, which was the unmodified one until the save.
    while (document->UndoHistory().Undo()) {
    }
    EXPECT_TRUE(document->IsModified()) << "the text before the first edit is no longer in the file";

    // Makes the empty text the unmodified one again for the second round.
    document->SetIsModified(false);
    document->InsertText(TextChangeTypes::Typing, 0, u"saved");
    // This time the undo during the save leads back to that empty text, while the file receives
    // "saved".
    saveDuring([&] { document->UndoHistory().Undo(); });
}

}  // namespace
}  // namespace veltramond::text
