/*
 * Opens editor windows on a temporary file and checks what reaches the document, the title and the
 * bytes on disk when text is typed, saved, undone or the window is closed. Loading, saving and
 * asking go on across turns of the window, so a test starts an action and then calls RunUntil,
 * which runs those turns until the outcome is visible. Questions appear as popups: Dialog finds
 * them, and Press answers them with a key.
 */
#include "app/core/editor_window.h"

#include "base/files.h"
#include "editor/register_types.h"
#include "editor/view/corvanta.h"
#include "platform/controls/content_dialog.h"
#include "platform/controls/message_dialog.h"
#include "platform/windows/popup.h"
#include "platform/windows/window.h"
#include "text/model/undo_history.h"

#include <chrono>
#include <functional>
#include <gtest/gtest.h>
#include <thread>
#include <unistd.h>

namespace veltramond::app {
namespace {

using platform::VirtualKey;

class EditorWindows : public testing::Test {
protected:
    EditorWindows() {
        editor::RegisterTypes();
        // The file ends its line with a carriage return and a newline, which later tests use to
        // tell whether line ends are kept.
        base::WriteFileSafely(path, "int a;\r\n");
    }
    ~EditorWindows() override { std::filesystem::remove(path); }

    /// Lets the window work until something has come about.
    bool RunUntil(const std::function<bool()>& hasHappened) {
        // The limit keeps a test from hanging if the event does not come; the condition is then
        // evaluated once more for the result.
        auto deadline = std::chrono::steady_clock::now() + std::chrono::seconds(20);
        while (!hasHappened() && std::chrono::steady_clock::now() < deadline) {
            // Posted input and answers are handled in these turns, so a window must have been
            // opened before RunUntil is called.
            opened->Window().View().RunTurn();
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        return hasHappened();
    }
    // Replaces the window and the subscription of an earlier call but leaves isClosed as it is, so
    // a test that opens several windows resets the flag itself.
    void Open(const std::filesystem::path& file, ThemeName theme = ThemeName::Light) {
        opened = EditorWindow::Open(theme, file);
        closed = opened->Window().Closed().Subscribe([this](auto&, auto) { isClosed = true; });
        // A file that cannot be read leads to a dialog instead of focus in the text, so either one
        // ends the wait.
        ASSERT_TRUE(RunUntil([&] { return opened->Editor().ActiveView()->HasFocus() || Dialog(); }));
    }
    void Type(std::u16string_view text) {
        platform::ViewContext::Scope scope(opened->Window().View());
        // Inserts at offset 0 whatever the caret is, so later text stands before earlier text: "x"
        // gives "xint a;". No key input is involved.
        opened->Editor().Document()->InsertText(text::TextChangeTypes::Typing, 0, text);
    }
    base::Ref<platform::ModalDialog> Dialog() {
        const auto& popups = opened->Window().View().OpenPopups();
        // Looks only at the first open popup and gives null when there is none.
        return popups.empty() ? nullptr : base::As<platform::ModalDialog>(popups[0]->Child());
    }
    // Only queues the key; the dialog sees it when RunUntil runs the next turns.
    void Press(VirtualKey key) {
        platform::KeyInput input;
        input.key = key;
        input.isDown = true;
        opened->Window().View().Post(input);
    }

    // The process id keeps test processes running at the same time from sharing a file, and the
    // ending .cpp decides the language that is expected.
    std::filesystem::path path = std::filesystem::path(testing::TempDir()) / ("window" + std::to_string(getpid()) + ".cpp");
    base::Ref<EditorWindow> opened;
    base::Subscription closed;
    bool isClosed = false;
};

TEST_F(EditorWindows, ShowAFileInItsLanguage) {
    Open(path, ThemeName::Dark);
    EXPECT_EQ(opened->Window().Title(), base::FromPath(path.filename()) + u" - Veltramond");
    EXPECT_EQ(opened->Editor().Document()->Text(), u"int a;\r\n");
    EXPECT_EQ(opened->Editor().Document()->Language()->Key(), u"C++");
    EXPECT_FALSE(opened->Editor().ActiveView()->IsDefaultBackgroundColorLight());
}

TEST_F(EditorWindows, SayWhichFileCannotBeReadAndNeverOverwriteIt) {
    Open("/nowhere/missing.cpp");
    ASSERT_TRUE(RunUntil([&] { return Dialog() != nullptr; }));
    EXPECT_NE(Dialog()->Content().find(u"/nowhere/missing.cpp"), std::u16string::npos);
    // The text was not loaded, so a save must report failure instead of writing an empty document
    // under that name.
    EXPECT_FALSE(opened->SaveAsync().Wait());
}

TEST_F(EditorWindows, UndoBackToTheFirstLetter) {
    Open(path);
    for (int i = 0; i < 500; ++i) Type(u"x");  // each in front of the one before
    auto& history = opened->Editor().Document()->UndoHistory();
    platform::ViewContext::Scope scope(opened->Window().View());
    // How many letters one undo takes back is left open, so the loop runs until nothing remains
    // and compares only the two ends.
    while (history.Undo()) {
    }
    EXPECT_EQ(opened->Editor().Document()->Text(), u"int a;\r\n");
    while (history.Redo()) {
    }
    EXPECT_EQ(opened->Editor().Document()->Text(), std::u16string(500, u'x') + u"int a;\r\n");
}

TEST_F(EditorWindows, SaveWithTheLineEndsOfTheFile) {
    Open(path);
    Type(u"int b;\n");
    // The bullet in front of the name marks a modified document.
    EXPECT_EQ(opened->Window().Title(), u"\u2022 " + base::FromPath(path.filename()) + u" - Veltramond");
    opened->SaveAsync().Forget();
    ASSERT_TRUE(RunUntil([&] { return !opened->Editor().Document()->IsModified(); }));
    // The typed newline is written as a carriage return and newline, since the file already used
    // those.
    EXPECT_EQ(base::ReadFile(path), "int b;\r\nint a;\r\n");
}

TEST_F(EditorWindows, WriteLikeTheFile) {
    // A null content means that there is no file at all. With no line end to copy, as in the first
    // three cases, a plain newline is written. Tabs are converted only in the last case, where two
    // lines are indented with two blanks and one with a tab; the tab already there is still saved
    // unchanged.
    struct {
        const char* content;
        bool convertsTabs;
        const char* saved;
    } cases[] = {
        {nullptr, false, "a\nb\n"},
        {"", false, "a\nb\n"},
        {"x", false, "a\nb\nx"},
        {"x\r\n\ty\r\n /* */\r\n", false, "a\r\nb\r\nx\r\n\ty\r\n /* */\r\n"},
        {"  x\n  y\n\tz", true, "a\nb\n  x\n  y\n\tz"},
    };
    for (const auto& [content, convertsTabs, saved] : cases) {
        std::filesystem::remove(path);
        if (content) base::WriteFileSafely(path, content);
        Open(path);
        // A missing file in an existing folder opens as an empty document, without the message
        // that an unreadable path gives.
        EXPECT_EQ(Dialog(), nullptr);
        EXPECT_EQ(opened->Editor().Document()->AutoConvertTabsToSpaces(), convertsTabs) << saved;
        Type(u"a\nb\n");
        opened->SaveAsync().Forget();
        ASSERT_TRUE(RunUntil([&] { return !opened->Editor().Document()->IsModified(); }));
        EXPECT_EQ(base::ReadFile(path), saved);
    }
}

TEST_F(EditorWindows, AskBeforeTheyOverwriteWhatOthersWrote) {
    Open(path);
    Type(u"x");
    base::WriteFileSafely(path, "theirs");
    // Moves the time of the file on by a second, so the foreign change is noticed even where file
    // times are too coarse to tell two quick writes apart.
    std::filesystem::last_write_time(path, std::filesystem::last_write_time(path) + std::chrono::seconds(1));
    // Escape leaves the other text on disk and the document unsaved, so the second save has to ask
    // again; Enter then overwrites.
    for (auto [answer, content] : {std::pair(VirtualKey::Escape, "theirs"), std::pair(VirtualKey::Enter, "xint a;\r\n")}) {
        auto saving = opened->SaveAsync();
        ASSERT_TRUE(RunUntil([&] { return Dialog() != nullptr; }));
        Press(answer);
        // Waits for the save itself, because the document stays modified when the answer is
        // Escape.
        ASSERT_TRUE(RunUntil([&] { return saving.IsCompleted(); }));
        EXPECT_EQ(base::ReadFile(path), content);
    }
    // After the overwrite the window must know the new state of the file. If it asked again here,
    // nobody would answer and the wait would fail.
    Type(u"y");
    opened->SaveAsync().Forget();
    ASSERT_TRUE(RunUntil([&] { return !opened->Editor().Document()->IsModified(); }));
}

TEST_F(EditorWindows, AskBeforeAModifiedTextIsLost) {
    struct {
        VirtualKey answer;
        bool closes;
        const char* content;
    } cases[] = {{VirtualKey::Escape, false, "int a;\r\n"}, {VirtualKey::Enter, true, "xint a;\r\n"}};
    for (const auto& [answer, closes, content] : cases) {
        Open(path);
        // Reset for each case, after Open, so that only the window of this round is counted.
        isClosed = false;
        Type(u"x");
        opened->Window().Close();
        // Close on a modified text must not take effect at once; the question comes in a later
        // turn.
        EXPECT_FALSE(isClosed);
        ASSERT_TRUE(RunUntil([&] { return Dialog() != nullptr; }));
        Press(answer);
        // Both conditions matter: after Escape isClosed is false from the start, so only the
        // vanished dialog shows that the answer was taken.
        ASSERT_TRUE(RunUntil([&] { return isClosed == closes && !Dialog(); }));
        EXPECT_EQ(base::ReadFile(path), content);
    }
}

TEST_F(EditorWindows, AskAboutLettersThatCameBeforeTheClose) {
    Open(path);
    // The letter is still in the queue when Close is called, so the document counts as unmodified
    // at that moment. The close has to take in what came earlier before it decides.
    opened->Window().View().Post(platform::TextInput{u"x"});
    opened->Window().Close();
    ASSERT_TRUE(RunUntil([&] { return Dialog() || isClosed; }));
    EXPECT_FALSE(isClosed);
}

TEST_F(EditorWindows, AskAgainWhenSomethingWasTypedDuringTheSave) {
    Open(path);
    Type(u"x");
    // Types a letter at the very moment the save clears the modified state. The insertion makes
    // the document modified again, so the handler does not repeat itself.
    auto saved = opened->Editor().Document()->IsModifiedChanged().Subscribe([&](auto& document, auto&) {
        if (!document.IsModified()) Type(u"y");
    });
    opened->Window().Close();
    ASSERT_TRUE(RunUntil([&] { return Dialog() != nullptr; }));
    Press(VirtualKey::Enter);
    ASSERT_TRUE(RunUntil([&] { return !Dialog(); }));
    // Waits for either outcome, so a window that closes without asking fails the next check at
    // once instead of after the time limit.
    ASSERT_TRUE(RunUntil([&] { return Dialog() || isClosed; }));
    EXPECT_FALSE(isClosed);
    EXPECT_EQ(base::ReadFile(path), "xint a;\r\n");
}

TEST_F(EditorWindows, AskWhenTheFileHoldsWhatWasUndone) {
    Open(path);
    Type(u"x");
    opened->SaveAsync().Forget();
    {
        platform::ViewContext::Scope scope(opened->Window().View());
        // No turn is run between starting the save and this undo. The text is again what was first
        // read, but the file will hold the "x", so the two differ and closing has to ask.
        opened->Editor().Document()->UndoHistory().Undo();
    }
    opened->Window().Close();
    ASSERT_TRUE(RunUntil([&] { return Dialog() || isClosed; }));
    EXPECT_FALSE(isClosed);
    EXPECT_EQ(base::ReadFile(path), "xint a;\r\n");
}

TEST_F(EditorWindows, PutIntoTheTextWhatWasTypedWhileItWasRead) {
    std::string content;
    while (content.size() < 5'000'000) content += "int number;\n";
    // Lines of 12 bytes up to 5,000,004 bytes make the reading take long enough for input to
    // arrive meanwhile.
    base::WriteFileSafely(path, content);
    // Opens the window directly, since the helper Open would wait for the focus and the input
    // below would come too late.
    opened = EditorWindow::Open(ThemeName::Light, path);
    auto& view = opened->Window().View();
    view.Post(platform::TextInput{u"x"});
    for (auto key : {VirtualKey::LeftControl, VirtualKey::S}) view.Post(platform::KeyInput{.key = key});
    auto document = opened->Editor().Document();
    // An unread document is unmodified too, so CanUndo is needed to show that the letter went in
    // before the save finished.
    ASSERT_TRUE(RunUntil([&] { return document->UndoHistory().CanUndo() && !document->IsModified(); }));
    EXPECT_EQ(Dialog(), nullptr);
    // Compared inside EXPECT_TRUE so that a failure does not print both texts of five million
    // characters.
    EXPECT_TRUE(base::ReadFile(path) == "x" + content);
}

}  // namespace
}  // namespace veltramond::app
