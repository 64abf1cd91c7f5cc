/*
 * Plays short stories, written as text, against the running program and checks where each text
 * ends up. A story is a list of steps parted by semicolons; Take looks each one up by its first
 * word and either acts at once or runs the program until something has come about. SaveAs and
 * Answer drive the dialogs by keys and buttons as a user would. The disk member decides whether
 * the disk sleeps, and it carries over from one step to the next.
 */
#include "app/tests/running_program.h"
#include "app/tests/sleeping_disk.h"
#include "veltramond/base/unicode.h"
#include "veltramond/platform/elements/text_block.h"

#include <map>
#include <sstream>

namespace veltramond::app {
namespace {

/// Somebody who works with files, while others do, and disks sleep.
class FileStories : public ProgramTest {
protected:
    ApplicationViewModel& Application() const { return program->Application(); }

    // Runs the command, waits for its dialog, enters the path and confirms. Returns false as soon
    // as one of the waits fails, and true once this dialog is gone, even if another one has taken
    // its place.
    bool SaveAs(const Path& path) {
        Do(Application().Commands().SaveAs);
        if (!RunUntil([&] { return Dialog() != nullptr; })) return false;
        auto dialog = Dialog();
        auto isWarned = [](const platform::TextBlock& text) { return text.Text().starts_with(u"There is a file"); };
        // After the first Enter either the dialog closes, or it stays and warns that the file
        // exists. Waiting for whichever comes first avoids pressing Enter again in a dialog that
        // asks something else.
        auto isAnswered = [&] {
            return Dialog() != dialog || platform::VisualTreeHelper::GetDescendant<platform::TextBlock>(*dialog, isWarned);
        };
        // The whole path arrives as one text input, not key by key.
        program->Window().View().Post(platform::TextInput{base::FromPath(path)});
        Press(platform::VirtualKey::Enter);
        if (!RunUntil(isAnswered)) return false;
        if (Dialog() == dialog) Press(platform::VirtualKey::Enter);  // once more replaces it
        return RunUntil([&] { return Dialog() != dialog; });
    }
    // Waits for a dialog that has a button with exactly this text before pressing it. A dialog
    // without that button doesn't count, so an earlier question can still be open when this is
    // called.
    bool Answer(const std::u16string& text) {
        auto isMeant = [&](const platform::Button& button) { return button.Content() == base::Value(text); };
        auto isAsked = [&] {
            return Dialog() && platform::VisualTreeHelper::GetDescendant<platform::Button>(*Dialog(), isMeant);
        };
        if (!RunUntil(isAsked)) return false;
        PressButton(text);
        return true;
    }

    /// Answers whether that was possible.
    bool Take(const std::string& step) {
        // Splits "others-write b.txt theirs" into what, name and rest. Without a third word
        // getline reads nothing and rest stays empty. Button texts may have blanks, so "answer
        // Make alike" is split into "Make" and "alike" and joined again below.
        std::istringstream words(step);
        std::string what, name, rest;
        words >> what >> name;
        std::getline(words >> std::ws, rest);
        // The lambdas refer to the local words, so the table is built anew for each step and only
        // the chosen entry runs. In "action, true" the comma drops the result of the action: such
        // steps always count as possible, while the others return whether their wait succeeded.
        const std::map<std::string, std::function<bool()>> steps = {
            {"new", [&] { return Do(Application().Commands().New), true; }},
            {"type", [&] { return Type(base::FromUtf8(name)), true; }},
            {"open", [&] { return program->Open(StartRequest({folder / name})), true; }},
            {"save", [&] { return Do(Application().Commands().Save), true; }},
            {"save-as", [&] { return SaveAs(folder / name); }},
            {"answer", [&] { return Answer(base::FromUtf8(name + (rest.empty() ? "" : " " + rest))); }},
            {"others-write", [&] { return Write(name.c_str(), rest), true; }},
            {"sleeps", [&] { return disk = std::make_unique<SleepingDisk>(), true; }},
            {"wakes", [&] { return disk = nullptr, true; }},
            {"restart", [&] { return Close(), Start(), true; }},
            // What comes about by itself
            {"shows", [&] { return RunUntilShown(base::FromUtf8(name)) && RunUntilAllAreRead(); }},
            {"has",
             [&] {
                 // "has 3" waits for exactly three documents; a name that isn't a number makes
                 // stoi throw.
                 return RunUntil([&] { return Application().Documents().Count() == std::stoi(name); }) &&
                        RunUntilAllAreRead();
             }},
            {"asks", [&] { return RunUntil([&] { return Dialog() != nullptr; }); }},
            {"is-kept", [&] { return RunUntil([&] { return Application().HasKeptTexts(); }); }},
            {"is-written", [&] { return RunUntil([&] { return Application().Saves()->ExpectedFiles().empty(); }); }},
            {"is-saved", [&] { return RunUntil([&] { return Dialog() || !Shown()->IsModified(); }); }},
        };
        // An unknown step makes at() throw, so a misspelt story fails instead of skipping the
        // step.
        return steps.at(what)();
    }

    // The disk sleeps as long as this object exists: "sleeps" makes it and "wakes" destroys it.
    // The loop over the stories doesn't reset it, so a story that sends the disk to sleep has to
    // wake it, too.
    std::unique_ptr<SleepingDisk> disk;
};

TEST_F(FileStories, EndWithEachTextInItsFile) {
    // One story with its expected end: the document that is shown, and one file on the disk.
    struct {
        const char* steps;
        const char16_t* name;
        // The text in the window, which may differ from the file below when that belongs to
        // another document.
        const char16_t* text;
        // Not always the file of the shown document: the last two stories check that a file beside
        // it has kept its content.
        const char* file;
        const char* content;
    } cases[] = {
        {"new; type new; save-as b.txt; is-saved", u"b.txt", u"new", "b.txt", "new"},
        // What is kept of a text goes back to what its file holds by now.
        {"open asleep/a.txt; shows a.txt; type x; sleeps; save; type y; is-kept; wakes; is-written; restart; shows a.txt; "
         "save; is-saved",
         u"a.txt", u"xyold", "asleep/a.txt", "xyold"},
        {"new; sleeps; open asleep/a.txt; new; type x; wakes; has 3", u"Document2.txt", u"x", "asleep/a.txt", "old"},
        // The first question leaves others the time to write.
        {"open b.txt; shows b.txt; open mixed.txt; shows mixed.txt; type x; save-as b.txt; asks; others-write b.txt theirs; "
         "answer Make alike; answer Re-open; has 1",
         u"b.txt", u"theirs", "mixed.txt", "a\r\nb\n"},
    };
    for (const auto& [steps, name, text, file, content] : cases) {
        SCOPED_TRACE(steps);
        Forget();
        // Each story begins with an empty folder and the same three files, so that none depends on
        // the one before it.
        std::filesystem::remove_all(folder);
        std::filesystem::create_directories(folder / "asleep");
        // This is where "old" in the expected texts comes from: typing x and y before it gives
        // "xyold".
        for (const char* old : {"b.txt", "asleep/a.txt"}) Write(old, "old");
        // The two lines end differently on purpose, which is what brings up the question with
        // "Make alike".
        Write("mixed.txt", "a\r\nb\n");
        Start();
        std::istringstream story(steps);
        // std::ws skips the blank after a semicolon, so each step begins with its word. The last
        // step needs no semicolon. The first step that fails ends the test and is named in the
        // message.
        for (std::string step; std::getline(story >> std::ws, step, ';');) ASSERT_TRUE(Take(step)) << step;
        // A story has to answer each question that it raises.
        EXPECT_FALSE(Dialog());
        // The window may lag behind the selection, so the checks wait until both agree.
        ASSERT_TRUE(RunUntil([&] { return Shown() == Application().SelectedDocument(); }));
        EXPECT_EQ(Shown()->Name(), name);
        EXPECT_EQ(Text(), text);
        EXPECT_EQ(base::ReadFile(folder / file), content);
    }
}

}  // namespace
}  // namespace veltramond::app
