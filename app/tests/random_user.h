#pragma once

#include "app/core/document_file.h"
#include "veltramond/base/log.h"
#include "veltramond/editor/editing/edit_action_base.h"
#include "veltramond/editor/editing/editor_commands.h"
#include "veltramond/editor/view/corvanta.h"
#include "veltramond/editor/view/lines/spacer_tags.h"
#include "veltramond/platform/elements/grid.h"
#include "veltramond/platform/windows/headless_host.h"

#include <filesystem>
#include <random>
#include <string>
#include <vector>

namespace veltramond::app {

/// Somebody who works on one file in two editors at once, and does anything that a user can do. What happens in a step
/// depends on the seed, on the step's number and on what was done before it, so that a story can be told again, also
/// without some of its steps.
class RandomUser {
public:
    /// The story receives one line for each step, before that happens.
    RandomUser(unsigned seed, std::string& story);
    ~RandomUser();

    void Do(int step);
    /// Back to the first text, and again to the last one.
    void UndoAndRedoEverything();
    /// What the program did wrong first; empty for nothing.
    const std::string& Fault() const { return fault; }
    /// Texts that grow without end only take time.
    bool IsTired() const { return document->CurrentSnapshot()->Length() > 30'000; }

private:
    struct Deed {
        int weight;
        void (RandomUser::*run)();
    };
    static const Deed Deeds[];

    // What the user does
    void UseCommand();
    void Type();
    void PressKeys();
    /// Lists, tips and the fields of snippets.
    void UsePopup();
    void Click();
    void Drag();
    void TurnWheel();
    void SelectAnything();
    void UndoAndRedo();
    void Wait();
    void ResizeWindow();
    void ChangeSetting();
    void SplitView();
    void ChangeLanguage();
    void HideText();
    void ShowHiddenText();
    /// A caret that is led into hidden text opens it.
    void ShowCarets(editor::EditorView& view);
    void TakeEditorOut();
    void Save();
    void Load();
    void LetOthersWrite();
    /// Other parts of the program may edit the text as well.
    void ReplaceText();

    // What must be true
    void Expect(bool isTrue, std::string_view otherwise);
    void CheckViews();
    void CheckCarets(editor::EditorView& view);
    void CheckRows(editor::EditorView& view);
    /// What is on the screen must be what somebody sees who has just opened the file.
    void CheckPicture();
    /// Until all searches and the like are done.
    void WaitForBackground();
    /// A fresh view has no folded text.
    void UnfoldAll();
    /// Into the folder that RANDOM_USER_PICTURES names, if it does.
    void TakePicture(const char* name);
    /// A text area, and the colours of each small piece of it.
    struct Look {
        platform::Rect area;
        std::vector<double> colors;
    };
    std::vector<Look> LookAtTexts();

    void Note(std::string_view what);
    int32_t Below(size_t limit) { return static_cast<int32_t>(random() % limit); }
    template <class Range>
    const auto& AnyOf(const Range& range) {
        return std::data(range)[Below(std::size(range))];
    }
    std::u16string AnyText();
    platform::Point AnyPlace();
    /// The first selected character, in the window.
    platform::Point SelectedPlace();
    int32_t AnyOffset() { return Below(static_cast<size_t>(document->CurrentSnapshot()->Length()) + 1); }
    editor::EditorView& View() { return *editors[active]->ActiveView(); }
    std::u16string Text() const { return document->CurrentSnapshot()->GetText(text::LineTerminator::Newline); }
    /// While a file is read or written, the user goes on.
    template <class Result>
    Result WorkUntil(const base::Task<Result>& task);
    void HoldKeys(bool areDown);

    unsigned seed;
    std::mt19937 random;
    std::string& story;
    std::string fault;
    base::LogListener log;
    std::vector<platform::VirtualKey> heldKeys;

    platform::HeadlessHost host;
    platform::ViewContext::Scope scope{host.View()};
    base::Ref<platform::Grid> grid;
    base::Ref<editor::Corvanta> editors[2];
    base::Subscription selectionChanged[2];
    int active = 0;
    base::Ref<editor::EditorDocument> document;
    std::filesystem::path path;
    base::Ref<DocumentFile> file;
    std::u16string firstText;
    std::u16string savedText;
};

}  // namespace veltramond::app
