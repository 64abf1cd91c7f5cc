/*
 * Sends files through a temporary folder and checks what ReadTextFile, WriteTextFile and a
 * document make of them: the encoding and line ends they detect, the bytes they write back, and
 * the name, text and modified state a document is left with. Later tests make edits, loads and
 * saves overlap. For that they install Pending as the scheduler, which queues the step that
 * follows the file work, so that the test decides when it runs.
 */
#include "veltramond/base/errors.h"
#include "veltramond/base/files.h"
#include "veltramond/base/unicode.h"
#include "veltramond/text/model/stored_text.h"
#include "veltramond/text/model/text_document.h"
#include "veltramond/text/model/text_file.h"
#include "veltramond/text/model/undo_history.h"

#include <condition_variable>
#include <gtest/gtest.h>
#include <unistd.h>

namespace veltramond::text {
namespace {

using namespace std::string_literals;

using base::Encoding;

// Gives each test a new document and an empty folder, which is removed with everything in it when
// the test ends, even after a failed expectation.
class DocumentFilesTest : public testing::Test {
protected:
    DocumentFilesTest() { std::filesystem::create_directory(folder); }
    ~DocumentFilesTest() override { std::filesystem::remove_all(folder); }

    // The process id keeps test programs that run at the same time out of each other's folder.
    // path is built from folder, so folder must stay declared before it.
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
        // Encode gives the text without a mark, so the mark is put in front by hand.
        std::string bytes = std::string(encoding->Mark()) + encoding->Encode(text);
        base::WriteFileSafely(path, bytes);
        TextFileContent content = ReadTextFile(path);
        // Encodings are compared by address, here and below: an accessor has to hand out the same
        // object every time.
        EXPECT_EQ(content.format.encoding, encoding);
        EXPECT_EQ(content.text.ToString(), ToStoredText(text).ToString());
        // Written back with the line end that was detected, the file must be the same to the byte,
        // mark included.
        WriteTextFile(path, content.text, content.format.lineTerminator, *encoding);
        EXPECT_EQ(base::ReadFile(path), bytes);
    }
}

TEST_F(DocumentFilesTest, TellHowTheyEndLines) {
    // The first line end in the file decides, and the file is mixed as soon as another kind
    // follows. In "a\r\r\n" the first \r stands alone and the second belongs to \r\n, so the
    // answer is CarriageReturn and mixed. A text without a line end counts as
    // CarriageReturnNewline.
    struct {
        std::string bytes;
        LineTerminator lineTerminator;
        bool isMixed;
    } cases[] = {{"none", LineTerminator::CarriageReturnNewline, false},
                 {"", LineTerminator::CarriageReturnNewline, false},
                 {"a\nb\r\n", LineTerminator::Newline, true},
                 {"a\n\nb\n", LineTerminator::Newline, false},
                 {"a\r", LineTerminator::CarriageReturn, false},
                 {"a\r\r\n", LineTerminator::CarriageReturn, true},
                 {"a\r\nb\n", LineTerminator::CarriageReturnNewline, true},
                 {"a\r\n\r\nb\r\n", LineTerminator::CarriageReturnNewline, false}};
    for (const auto& [bytes, lineTerminator, isMixed] : cases) {
        base::WriteFileSafely(path, bytes);
        auto format = ReadTextFile(path).format;
        EXPECT_EQ(format.lineTerminator, lineTerminator) << bytes;
        EXPECT_EQ(format.hasMixedLineTerminators, isMixed) << bytes;
    }
}

TEST_F(DocumentFilesTest, TellWhatTheyAre) {
    // Adds no mark, so UTF-16 has to be recognised from the bytes alone.
    auto inUtf16 = [](std::u16string_view text) { return Encoding::Utf16().Encode(text); };
    // A mark settles the encoding even if invalid bytes follow, such as the lone surrogate D800 in
    // front of "a". Without a mark, one wrong byte among valid UTF-8 sequences leaves the text
    // UTF-8 with hasInvalidBytes set, while a text whose only bytes beyond ASCII are wrong is read
    // as windows-1252. A null character must be found even behind 70,000 others. The s suffix
    // keeps the zero bytes, which would otherwise end the literal.
    struct {
        std::string bytes;
        const Encoding& encoding;
        bool hasInvalidBytes;
        bool hasNullCharacters;
    } cases[] = {
        {"", Encoding::Utf8(), false, false},
        {inUtf16(u"one\r\ntwo\r\n"), Encoding::Utf16WithoutMark(), false, false},
        {inUtf16(u"\u041f\u0440\u0438\u0432\u0435\u0442, \u043c\u0438\u0440\n"), Encoding::Utf16WithoutMark(), false, false},
        {inUtf16(u"\u4f60\u597d\uff0c\u4e16\u754c\u3002\u4e0a\u4e0b\u5de6\u53f3\n"), Encoding::Utf16WithoutMark(), false,
         false},
        {Encoding::Utf16BigEndian().Encode(u"a\n"), Encoding::Utf16BigEndianWithoutMark(), false, false},
        {inUtf16(std::u16string(70'000, u'x') + u'\0'), Encoding::Utf16WithoutMark(), false, true},
        {"hello\0world"s, Encoding::Utf8(), false, true},
        {"\x7F"
         "ELF\2\1\1\0\0\0\0\0"s,
         Encoding::Utf8(), false, true},
        // A byte that went wrong in a text that is UTF-8 otherwise, and a text that is not.
        {"gr\xC3\xBC\xC3\x9F"
         "e \xFF",
         Encoding::Utf8(), true, false},
        {"\xEF\xBB\xBF"
         "a\xFF",
         Encoding::Utf8WithMark(), true, false},
        {"\xFF\xFE\0\xD8"
         "a\0"s,
         Encoding::Utf16(), true, false},
        {"gr\xFC\xDF"
         "e",
         *Encoding::ForCodePage(1252), false, false},
    };
    for (const auto& [bytes, encoding, hasInvalidBytes, hasNullCharacters] : cases) {
        base::WriteFileSafely(path, bytes);
        auto format = ReadTextFile(path).format;
        EXPECT_EQ(format.encoding, &encoding) << bytes << ": " << base::ToUtf8(format.encoding->Name());
        EXPECT_EQ(format.hasInvalidBytes, hasInvalidBytes) << bytes;
        EXPECT_EQ(format.hasNullCharacters, hasNullCharacters) << bytes;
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
    // The line end asked for takes the place of the \n in the text, hence the \r\n in the file.
    document->SaveFileAsync(path, LineTerminator::CarriageReturnNewline).Wait();
    EXPECT_FALSE(document->IsModified());
    EXPECT_EQ(base::ReadFile(path), "x\r\ny");
}

// No save here names an encoding, so each has to use the one found when loading. Typing at offset
// 0 shows that the mark is no part of the text: "b" lands behind EF BB BF, not in front of it.
TEST_F(DocumentFilesTest, KeepTheirEncoding) {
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
        {std::string_view("a\0\r\0\n\0", 6), u"b", std::string_view("b\0a\0\r\0\n\0", 8)},
        // No UTF-8, so it is Western European.
        {"caf\xE9 \x81\x9D", u"\u20AC",
         "\x80"
         "caf\xE9 \x81\x9D"},
    };
    // All cases share one document, so a load must also replace the encoding left from the case
    // before.
    for (const auto& [bytes, typed, saved] : cases) {
        base::WriteFileSafely(path, bytes);
        document->LoadFileAsync(path).Wait();
        document->InsertText(TextChangeTypes::Typing, 0, typed);
        document->SaveFileAsync(path, document->FileFormat().lineTerminator).Wait();
        // In windows-1252 the euro sign becomes the single byte 80. The bytes 81 and 9D stand for
        // no character there, yet must come through loading and saving unchanged.
        EXPECT_EQ(base::ReadFile(path), saved);
    }
}

TEST_F(DocumentFilesTest, StayAsTheyAreWhenTheirEncodingLacksACharacter) {
    base::WriteFileSafely(path, "caf\xE9");
    document->LoadFileAsync(path).Wait();
    // Behind the end of the first leaf.
    document->InsertText(TextChangeTypes::Typing, 4, std::u16string(StringTree::MaxLeafCreationLength, u'x') + u"\u0436!");
    // The result is an offset in the whole text, not in the leaf where the character lies: 4 for
    // the loaded word, then the run of x.
    EXPECT_EQ(FindMissingCharacter(document->CurrentSnapshot()->TextData(), *document->FileFormat().encoding),
              4 + StringTree::MaxLeafCreationLength);
    try {
        document->SaveFileAsync(path, LineTerminator::Newline).Wait();
        ADD_FAILURE() << "the character is lost";
    } catch (const MissingCharacterException& exception) {
        EXPECT_EQ(exception.Message(), u"The encoding windows-1252 has no \"\u0436\".");
    }
    // The missing character must turn up before the file is touched, or the old text would be lost
    // along with the new.
    EXPECT_EQ(base::ReadFile(path), "caf\xE9");
    EXPECT_TRUE(document->IsModified());
    // The same text can be saved once another encoding is chosen. As this is the document's own
    // file, the choice also becomes its format.
    document->SaveFileAsync(path, LineTerminator::Newline, Encoding::Utf8()).Wait();
    EXPECT_FALSE(document->IsModified());
    EXPECT_EQ(document->FileFormat().encoding, &Encoding::Utf8());
}

TEST_F(DocumentFilesTest, GiveTheirNameToTheirTextWhateverAListenerThrows) {
    document->SetFileName(u"old.txt");
    base::WriteFileSafely(path, "new");
    auto listening = document->TextChanged().Subscribe([](auto&, auto&) { throw base::InvalidOperationException(u"no"); });
    // The listener is called while the load puts in the new text, and its exception comes out of
    // Wait. The text has changed by then, so the name must change as well, or the new text would
    // go by the name old.txt.
    EXPECT_THROW(document->LoadFileAsync(path).Wait(), base::InvalidOperationException);
    EXPECT_EQ(document->CurrentSnapshot()->Text(), u"new");
    EXPECT_EQ(document->FileName(), base::FromPath(path));
}

TEST_F(DocumentFilesTest, KeepAnEncodingThatWasChosenWhenSaving) {
    // Makes path the document's own file without loading it.
    document->SetFileName(base::FromPath(path));
    document->SetText(TextChangeTypes::Typing, u"a");
    document->SaveFileAsync(path, LineTerminator::Newline, Encoding::Utf8WithMark()).Wait();
    // A copy does not settle the document's encoding: UTF-8 with mark stays in force for the last
    // save.
    document->SaveFileAsync(folder / "copy.txt", LineTerminator::Newline, Encoding::Utf32()).Wait();
    document->SaveFileAsync(path, LineTerminator::Newline).Wait();
    EXPECT_EQ(base::ReadFile(path), std::string(Encoding::Utf8WithMark().Mark()) + "a");
}

TEST_F(DocumentFilesTest, KeepTheirEncodingWhereverTheLeavesOfTheTextEnd) {
    const Encoding& chinese = *Encoding::ForCodePage(54936);
    // The x fill all but one place of a leaf, so the two halves of the surrogate pair lie at
    // MaxLeafCreationLength - 1 and MaxLeafCreationLength, across the point where a leaf may end.
    // Encoded one by one, the halves would not give the character.
    const std::string bytes = chinese.Encode(std::u16string(StringTree::MaxLeafCreationLength - 1, u'x') + u"\U0001F600");
    base::WriteFileSafely(path, bytes);
    document->LoadFileAsync(path, chinese).Wait();
    document->SaveFileAsync(path, LineTerminator::Newline).Wait();
    EXPECT_EQ(base::ReadFile(path), bytes);
}

TEST_F(DocumentFilesTest, LeaveTheDocumentAloneWhenTheyCannotBeRead) {
    document->SetText(TextChangeTypes::Typing, u"mine");
    document->SetFileName(u"mine.txt");
    // Nothing has been written to path in this test, so there is no file to read.
    EXPECT_THROW(document->LoadFileAsync(path).Wait(), base::InputOutputException);
    EXPECT_EQ(document->FileName(), u"mine.txt");
    EXPECT_EQ(document->CurrentSnapshot()->Text(), u"mine");
    EXPECT_TRUE(document->IsModified());
    // The folder "missing" does not exist. A save that fails must not mark the text as saved.
    EXPECT_THROW(document->SaveFileAsync(folder / "missing" / "a.txt", LineTerminator::Newline).Wait(),
                 base::InputOutputException);
    EXPECT_TRUE(document->IsModified());
}

/// Holds back what comes after an awaited operation until the test lets it go on.
class Pending : public base::Scheduler {
public:
    // May be called on a worker thread while the test waits, hence the lock and the wake-up.
    void Post(std::function<void()> function) override {
        std::lock_guard guard(lock);
        functions.push_back(std::move(function));
        posted.notify_all();
    }
    // Waits until something is queued and runs the step that was posted last: with A and then B
    // queued, B runs before A. It waits for ever if nothing is posted, so callers look at
    // IsCompleted first where an operation may have ended already.
    void RunOne() {
        std::unique_lock guard(lock);
        posted.wait(guard, [this] { return !functions.empty(); });
        auto function = std::move(functions.back());
        functions.pop_back();
        // The step may post another one, and Post takes the same lock, so it must be free by now.
        guard.unlock();
        function();
    }
    // Waits for steps to pile up without running them. What RunOne has taken no longer counts.
    void WaitFor(size_t count) {
        std::unique_lock guard(lock);
        posted.wait(guard, [&] { return functions.size() >= count; });
    }

private:
    std::mutex lock;
    std::condition_variable posted;
    std::vector<std::function<void()>> functions;
};

TEST_F(DocumentFilesTest, StayModifiedWhenTheTextChangesDuringTheSave) {
    auto scheduler = std::make_shared<Pending>();
    base::Scheduler::Scope scope(scheduler);
    document->SetFileName(base::FromPath(path));
    // Starts a save, edits, and only then lets the save end. The file must get the text from the
    // time of the call.
    auto saveDuring = [&](auto edit) {
        auto saving = document->SaveFileAsync(path, LineTerminator::Newline);
        edit();
        bool isTold = false;
        // Subscribed after the edit, so that only what the end of the save reports is counted.
        auto told = document->IsModifiedChanged().Subscribe([&](auto&, auto&) { isTold = true; });
        // A worker may have ended the save already. RunOne could then wait for ever, and the event
        // may have come before anyone listened.
        bool wasFaster = saving.IsCompleted();
        if (!wasFaster) scheduler->RunOne();
        saving.Wait();
        EXPECT_EQ(base::ReadFile(path), "saved");
        EXPECT_TRUE(document->IsModified());
        EXPECT_TRUE(isTold || wasFaster) << "views show which lines differ from the file";
    };
    document->InsertText(TextChangeTypes::Typing, 0, u"saved");
    // The document is modified before and after this save, but the event must come all the same,
    // since the text in the file is another one now.
    saveDuring([&] { document->InsertText(TextChangeTypes::Typing, 0, u"not "); });
    // Goes back to the empty text, which counted as unmodified until the save.
    while (document->UndoHistory().Undo()) {
    }
    EXPECT_TRUE(document->IsModified()) << "the text before the first edit is no longer in the file";

    document->SetIsModified(false);
    document->InsertText(TextChangeTypes::Typing, 0, u"saved");
    // Undo returns to the empty text that was marked unmodified, but the file gets "saved", so the
    // end of the save has to make the document modified again.
    saveDuring([&] { document->UndoHistory().Undo(); });
}

TEST_F(DocumentFilesTest, KeepTextInEncodingsThatSwitchBetweenSetsOfCharacters) {
    std::u16string text;
    while (text.size() < 100'000) text += u"\u65E5\u672C\u8A9E abc\n\u3072\u3089\u304C\u306A";
    // ISO-2022-JP switches between ASCII and Japanese characters by escape sequences, so what a
    // byte means depends on the last sequence before it. That state must be carried along wherever
    // the text is cut into pieces, or what follows would be read in the wrong set.
    const Encoding& japanese = *Encoding::ForCodePage(50220, "ISO-2022-JP");
    WriteTextFile(path, StringTree(text), LineTerminator::Newline, japanese);
    TextFileContent read = ReadTextFile(path, &japanese);
    EXPECT_FALSE(read.format.hasInvalidBytes);
    // Compared inside EXPECT_TRUE, so that a failure does not print more than 100,000 characters.
    EXPECT_TRUE(read.text.ToString() == text);
}

TEST_F(DocumentFilesTest, EndAsAskedForLast) {
    auto scheduler = std::make_shared<Pending>();
    base::Scheduler::Scope scope(scheduler);
    // Runs queued steps, the newest first, until both operations have ended. The later request can
    // thus end before the earlier one, which is when an old result could cover the new one.
    auto finish = [&](const auto& first, const auto& second) {
        while (!first.IsCompleted() || !second.IsCompleted()) scheduler->RunOne();
    };
    // Ten million characters give the first save far more to do than the five of the second, which
    // must have the last word all the same.
    const std::u16string large(10'000'000, u'a');
    document->SetText(large);
    auto savingLarge = document->SaveFileAsync(path, LineTerminator::Newline);
    document->SetText(u"short");
    finish(savingLarge, document->SaveFileAsync(path, LineTerminator::Newline));
    EXPECT_EQ(base::ReadFile(path), "short");

    // A save that fails stands in nobody's way.
    document->SetFileName(base::FromPath(path));
    document->InsertText(TextChangeTypes::Typing, 0, u"\u0436 ");
    // This save fails, as windows-1252 lacks the first character, but the next one must still be
    // carried out and clear the modified state.
    auto savingInVain = document->SaveFileAsync(path, LineTerminator::Newline, *Encoding::ForCodePage(1252));
    finish(savingInVain, document->SaveFileAsync(path, LineTerminator::Newline, Encoding::Utf8()));
    EXPECT_THROW(savingInVain.Wait(), MissingCharacterException);
    EXPECT_EQ(base::ReadFile(path), "\xD0\xB6 short");
    EXPECT_FALSE(document->IsModified());
    base::WriteFileSafely(path, "short");

    base::WriteFileSafely(folder / "large.txt", std::string(large.size(), 'a'));
    auto loadingLarge = document->LoadFileAsync(folder / "large.txt");
    finish(loadingLarge, document->LoadFileAsync(path));
    // A later load takes the place of one that is still under way, which ends as cancelled and
    // does not put in its text.
    EXPECT_THROW(loadingLarge.Wait(), base::OperationCanceledException);
    EXPECT_EQ(document->CurrentSnapshot()->Text(), u"short");

    // What cannot be read takes nobody's place, whichever is there first.
    for (bool isReadFirst : {false, true}) {
        // Emptied so that the length checked below can come only from this round's load.
        document->SetText(u"");
        loadingLarge = document->LoadFileAsync(folder / "large.txt");
        // Once a step is queued, the large file has been read but not yet put into the document
        // when the missing ones are asked for.
        if (isReadFirst) scheduler->WaitFor(1);
        auto loadingNothing = document->LoadFileAsync(folder / "missing.txt");
        auto loadingNothingElse = document->LoadFileAsync(folder / "missing too.txt");
        if (isReadFirst) scheduler->RunOne();
        finish(loadingLarge, loadingNothing);
        EXPECT_THROW(loadingNothing.Wait(), base::InputOutputException);
        EXPECT_THROW(loadingNothingElse.Wait(), base::InputOutputException);
        // The large file has no line end, so this is the default.
        EXPECT_EQ(loadingLarge.Wait(), LineTerminator::CarriageReturnNewline);
        EXPECT_EQ(document->CurrentSnapshot()->Length(), large.size());
        EXPECT_EQ(document->FileName(), base::FromPath(folder / "large.txt"));
    }
}

TEST_F(DocumentFilesTest, AreReadAgainUnlessTheTextIsEditedMeanwhile) {
    base::WriteFileSafely(path, "one\ntwo\n");
    document->LoadFileAsync(path).Wait();
    base::WriteFileSafely(path, "one\r\n2\r\n");
    // Reloading brings in the new text as an edit that can be undone, and takes over the new line
    // ends.
    EXPECT_EQ(document->ReloadFileAsync(path).Wait(), LineTerminator::CarriageReturnNewline);
    EXPECT_EQ(document->FileFormat().lineTerminator, LineTerminator::CarriageReturnNewline);
    EXPECT_EQ(document->CurrentSnapshot()->GetText(LineTerminator::Newline), u"one\n2\n");
    EXPECT_TRUE(document->UndoHistory().CanUndo());

    auto scheduler = std::make_shared<Pending>();
    base::Scheduler::Scope scope(scheduler);
    auto reloading = document->ReloadFileAsync(path);
    while (reloading.IsCompleted()) reloading = document->ReloadFileAsync(path);  // a worker may be that fast
    // Typed after the reload was asked for and before its text is put in. What was typed wins, and
    // the reload is cancelled.
    document->InsertText(TextChangeTypes::Typing, 0, u"mine ");
    scheduler->RunOne();
    EXPECT_THROW(reloading.Wait(), base::OperationCanceledException);
    EXPECT_EQ(document->CurrentSnapshot()->GetText(LineTerminator::Newline), u"mine one\n2\n");
}

TEST_F(DocumentFilesTest, AreReadOnceMoreWhenTheyAreSavedMeanwhile) {
    auto scheduler = std::make_shared<Pending>();
    base::Scheduler::Scope scope(scheduler);
    for (bool isReloading : {true, false}) {
        document->SetFileName(base::FromPath(path));
        base::WriteFileSafely(path, "theirs");
        // Sets the text anew at each try, since a load that ended at once has replaced it with
        // "theirs".
        auto load = [&] {
            document->SetText(TextChangeTypes::Typing, u"mine");
            return isReloading ? document->ReloadFileAsync(path) : document->LoadFileAsync(path);
        };
        auto loading = load();
        while (loading.IsCompleted()) loading = load();  // a worker may be that fast
        // From here on "theirs" has been read and waits to be put in.
        scheduler->WaitFor(1);
        auto saving = document->SaveFileAsync(path, LineTerminator::Newline);
        if (!saving.IsCompleted()) {
            // RunOne takes the newest step, so with two queued the save ends first, and the load
            // goes on with bytes older than the file. It has to read again and find "mine"; using
            // what it has would bring back "theirs".
            scheduler->WaitFor(2);
            scheduler->RunOne();
        }
        while (!loading.IsCompleted()) scheduler->RunOne();
        EXPECT_EQ(base::ReadFile(path), "mine");
        EXPECT_EQ(document->CurrentSnapshot()->Text(), u"mine");
        EXPECT_FALSE(document->IsModified());
    }
}

}  // namespace
}  // namespace veltramond::text
