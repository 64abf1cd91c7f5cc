/*
 * Answers file dialogs by keyboard in a window without a screen, on a small folder made anew for
 * each test. A dialog returns a task at once; the tests then type, press Enter or Escape and look
 * at whether the task is completed and with what. Since folders are read on the thread pool, the
 * helpers wait after each input until the results are back in the window. Only the test about a
 * slow disk leaves out that wait on purpose.
 */
#include "veltramond/platform/controls/file_dialog.h"

#include "veltramond/base/files.h"
#include "veltramond/base/thread_pool.h"
#include "veltramond/platform/controls/combo_box.h"
#include "veltramond/platform/controls/text_box.h"
#include "veltramond/platform/elements/visual_tree_helper.h"
#include "veltramond/platform/register_types.h"
#include "veltramond/platform/tests/box.h"
#include "veltramond/platform/windows/headless_host.h"
#include "veltramond/platform/windows/popup.h"

#include <cstdlib>
#include <future>
#include <gtest/gtest.h>

namespace veltramond::platform {
namespace {

namespace fs = std::filesystem;

class FileDialogTest : public testing::Test {
protected:
    // The folder is emptied first, in case an earlier run has left something. It holds a hidden
    // file and a subfolder besides plain files, for the tests on filters and on moving between
    // folders.
    FileDialogTest() {
        RegisterTypes();
        fs::remove_all(folder);
        fs::create_directories(folder / "source");
        for (auto name : {"readme.md", "notes.txt", "main.cpp", ".hidden", "source/editor.cpp"}) {
            base::WriteFileSafely(folder / name, "text");
        }
        host.SetContent(Make<Box>());
    }
    ~FileDialogTest() override { fs::remove_all(folder); }

    /// Folders are read on another thread.
    void Wait() {
        // The first run lets the dialog start its reading, the wait lets that finish, and the
        // second run brings the results into the window.
        host.RunUntilIdle();
        base::WaitForThreadPool();
        host.RunUntilIdle();
    }
    void Type(std::u16string text) {
        host.Type(std::move(text));
        Wait();
    }
    void PressEnter() {
        host.PressKey(VirtualKey::Enter);
        Wait();
    }

    HeadlessHost host{{900, 700}};
    ViewContext::Scope scope{host.View()};
    // The process number keeps runs at the same time out of each other's folder.
    fs::path folder = fs::temp_directory_path() / ("file-dialog-" + std::to_string(getpid()));
};

TEST_F(FileDialogTest, OpensWhatIsTypedInPart) {
    auto files = FileDialog::OpenFilesAsync({.folder = folder, .extensions = {".cpp"}});
    Wait();
    Type(u"sou");
    PressEnter();  // into the folder
    Type(u"edi");
    PressEnter();
    ASSERT_TRUE(files.IsCompleted());
    EXPECT_EQ(files.Wait(), std::vector{folder / "source" / "editor.cpp"});
}

TEST_F(FileDialogTest, TakesANameInPlaceOfThePath) {
    auto files = FileDialog::OpenFilesAsync({.folder = folder});
    Wait();
    // The box starts with the path of the folder. Selecting it all makes the name replace the path
    // and not continue it.
    host.PressKey(VirtualKey::A, VirtualKeyModifiers::Control);
    Type(u"sou");
    host.PressKey(VirtualKey::Tab);  // to the folder in the list
    PressEnter();
    Type(u"edi");  // behind the folder
    PressEnter();
    EXPECT_EQ(files.Wait(), std::vector{folder / "source" / "editor.cpp"});
}

TEST_F(FileDialogTest, HasTheKeysUntilItIsAnswered) {
    auto behind = Make<TextBox>();
    host.SetContent(behind);
    auto files = FileDialog::OpenFilesAsync({.folder = folder});
    Wait();
    behind->Focus(FocusState::Programmatic);  // as a document does that was being loaded
    for (char16_t letter : std::u16string(u"notes")) {
        auto key = static_cast<VirtualKey>(letter - u'a' + static_cast<int>(VirtualKey::A));
        // Posted to the view one after another, without waiting, as keys come from a real window.
        // The letters have to reach the dialog although the box behind has the focus.
        host.View().Post(KeyInput{.isDown = true, .key = key, .text = {letter}});
        host.View().Post(KeyInput{.isDown = false, .key = key});
    }
    Wait();
    EXPECT_EQ(behind->Text(), u"");
    PressEnter();
    ASSERT_TRUE(files.IsCompleted());
    EXPECT_EQ(files.Wait(), std::vector{folder / "notes.txt"});
    // The dialog must not take the focus away from the box that asked for it meanwhile.
    EXPECT_EQ(host.View().Focus().FocusedElement(), behind);
}

TEST_F(FileDialogTest, ShowsOtherAndHiddenFilesWhenAskedFor) {
    struct Case {
        std::vector<std::string> extensions;
        std::u16string typed;
        std::vector<fs::path> answer;
    };
    // Part of a name finds only what the filter lets through, but a name typed whole is accepted
    // in spite of it. A dot at the start brings up hidden files.
    for (const auto& row : {
             Case{{}, u"note", {folder / "notes.txt"}},
             Case{{".cpp"}, u"note", {}},
             Case{{".cpp"}, u"notes.txt", {folder / "notes.txt"}},  // typed whole
             Case{{}, u".hid", {folder / ".hidden"}},
         }) {
        auto files = FileDialog::OpenFilesAsync({.folder = folder, .extensions = row.extensions});
        Wait();
        Type(row.typed);
        PressEnter();
        // Closes the dialog where Enter found nothing, as in the second row; without it the wait
        // below would have no answer to come.
        host.PressKey(VirtualKey::Escape);
        EXPECT_EQ(files.Wait(), row.answer);
    }
}

TEST_F(FileDialogTest, AsksBeforeItReplacesAFile) {
    auto file = FileDialog::SaveFileAsync({.folder = folder}, u"new.md");
    Wait();
    // Only the name before the extension is replaced, so this gives "readme.md", which exists. The
    // first Enter then asks and the second agrees.
    Type(u"readme");  // in place of "new"
    PressEnter();
    EXPECT_FALSE(file.IsCompleted());
    PressEnter();
    ASSERT_TRUE(file.IsCompleted());
    EXPECT_EQ(file.Wait(), folder / "readme.md");
}

TEST_F(FileDialogTest, KeepsTheNameOnTheWayToAnotherFolder) {
    // The first text is typed before the folder is entered and the second once inside; an empty
    // one leaves the name as it is.
    struct {
        bool isPathReplaced;
        std::u16string typed, typedThere;
        const char* answer;
    } cases[] = {
        {false, u"", u"", "source/new.md"},
        {false, u"", u"main", "source/main.md"},
        {false, u"main", u"", "source/main.md"},
        {true, u"source", u"main.md", "source/main.md"},  // the way there is no name
    };
    for (const auto& [isPathReplaced, typed, typedThere, answer] : cases) {
        auto file = FileDialog::SaveFileAsync({.folder = folder}, u"new.md");
        Wait();
        if (isPathReplaced) host.PressKey(VirtualKey::A, VirtualKeyModifiers::Control);
        if (!typed.empty()) Type(typed);
        for (int i = 0; i < 2; ++i) host.PressKey(VirtualKey::Down);  // to the folder in the list
        PressEnter();
        if (!typedThere.empty()) Type(typedThere);
        PressEnter();
        ASSERT_TRUE(file.IsCompleted());
        EXPECT_EQ(file.Wait(), folder / answer);
    }
}

TEST_F(FileDialogTest, MakesNoFileWithoutAName) {
    // Gives the list inside "source" a folder as well, so that the round through the list has
    // something to go to.
    fs::create_directories(folder / "source/deep");
    for (bool isInList : {false, true}) {
        auto file = FileDialog::SaveFileAsync({.folder = folder}, u"new.md");
        Wait();
        Type(u"source/");  // in place of "new"
        for (int i = 0; isInList && i < 2; ++i) host.PressKey(VirtualKey::Down);
        // The first Enter may open the folder, but the second must not save either, as there is
        // still no name.
        for (int i = 0; i < 2; ++i) PressEnter();
        EXPECT_FALSE(file.IsCompleted());
        // The same for a box that is quite empty.
        host.PressKey(VirtualKey::A, VirtualKeyModifiers::Control);
        host.PressKey(VirtualKey::Delete);
        PressEnter();
        EXPECT_FALSE(file.IsCompleted());
        host.PressKey(VirtualKey::Escape);
        EXPECT_EQ(file.Wait(), std::nullopt);
    }
    // By itself, the extension can be a name.
    for (auto path : {folder / ".env", folder / "source/deep/.env"}) {
        auto file = FileDialog::SaveFileAsync({.folder = folder}, u"example.env");
        Wait();
        // Removes the selected "example" and leaves ".env", which is accepted as a whole name.
        host.PressKey(VirtualKey::Delete);
        if (path != folder / ".env") {
            host.PressKey(VirtualKey::A, VirtualKeyModifiers::Control);
            Type(base::FromPath(path));
        }
        PressEnter();
        ASSERT_TRUE(file.IsCompleted());
        EXPECT_EQ(file.Wait(), path);
    }
}

TEST_F(FileDialogTest, WaitsForNoDisk) {
    struct Case {
        std::vector<VirtualKey> keys;
        std::u16string typedOn;
        std::optional<fs::path> answer;
    };
    // Enter cannot be carried out until the disk answers. Typing on or Escape in the meantime
    // withdraws it. In the last row "new" becomes "ne", which exists, and the second Enter must
    // not count as consent to a question not yet shown.
    for (const auto& row : {
             Case{{VirtualKey::Enter}, u"", folder / "new"},
             Case{{VirtualKey::Enter}, u"er", std::nullopt},
             Case{{VirtualKey::Enter, VirtualKey::Escape}, u"", std::nullopt},
             // Nobody has been asked yet whether the file may go.
             Case{{VirtualKey::End, VirtualKey::Back, VirtualKey::Enter, VirtualKey::Enter}, u"", std::nullopt},
         }) {
        base::WriteFileSafely(folder / "ne", "text");
        auto file = FileDialog::SaveFileAsync({.folder = folder}, u"new");
        Wait();
        std::promise<void> diskWakes;
        auto waking = diskWakes.get_future().share();
        // Eight tasks that wait keep up to eight threads of the pool busy, so what the dialog
        // wants to know from the disk stays open while the keys arrive. The future is shared
        // because each task holds its own copy.
        for (int i = 0; i < 8; ++i) base::PostToThreadPool([waking] { waking.wait(); });
        for (VirtualKey key : row.keys) host.PressKey(key);
        host.Type(row.typedOn);
        // This has to come before Wait(), which would otherwise wait for tasks that cannot end.
        diskWakes.set_value();
        Wait();
        host.PressKey(VirtualKey::Escape);
        EXPECT_EQ(file.Wait(), row.answer);
    }
}

TEST_F(FileDialogTest, GivesTheNameTheExtensionOfTheChosenType) {
    auto file = FileDialog::SaveFileAsync({.folder = folder, .types = {{u"Text", {".txt", ".log"}}, {u"Markdown", {".md"}}}},
                                          u"new.txt");
    Wait();
    // The dialog is a popup and not part of the host's content, so the search starts at the popup
    // opened last.
    auto box = VisualTreeHelper::GetDescendant<ComboBox>(*host.View().OpenPopups().back()->Child());
    EXPECT_EQ(box->SelectedIndex(), 0);
    // Choosing "Markdown" turns the proposed "new.txt" into "new.md" without any typing.
    box->SetSelectedIndex(1);
    PressEnter();
    ASSERT_TRUE(file.IsCompleted());
    EXPECT_EQ(file.Wait(), folder / "new.md");
}

TEST_F(FileDialogTest, TakesAWholePathInPlaceOfTheName) {
    // Copied before the change, as setenv may make the pointer from getenv invalid.
    std::string home = std::getenv("HOME") ? std::getenv("HOME") : "";
    setenv("HOME", folder.c_str(), true);
    for (const auto& typed : {base::FromPath(folder / "source" / "new.cpp"), std::u16string(u"~/source/new.cpp")}) {
        // Starts at the root, so the right answer can come only from the typed path. It ends in
        // .cpp, without the proposed .md behind it.
        auto file = FileDialog::SaveFileAsync({.folder = "/"}, u"new.md");
        Wait();
        Type(typed);
        PressEnter();
        ASSERT_TRUE(file.IsCompleted());
        EXPECT_EQ(file.Wait(), folder / "source" / "new.cpp");
    }
    setenv("HOME", home.c_str(), true);
}

TEST_F(FileDialogTest, ChoosesAFolderOrNothing) {
    auto chosen = FileDialog::ChooseFolderAsync({.folder = folder});
    Wait();
    // With nothing typed, Enter chooses the folder that the dialog started in.
    PressEnter();
    EXPECT_EQ(chosen.Wait(), folder);
    auto nothing = FileDialog::ChooseFolderAsync({.folder = folder});
    Wait();
    host.SavePicture("build/file_dialog.png");
    host.PressKey(VirtualKey::Escape);
    EXPECT_EQ(nothing.Wait(), std::nullopt);
}

}  // namespace
}  // namespace veltramond::platform
