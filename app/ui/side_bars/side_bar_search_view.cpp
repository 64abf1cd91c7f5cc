/*
 * Connects the search pane to the page's editor, options and commands, and searches while the user
 * types. Each text box gets a menu of snippets that are inserted where the caret stood before the
 * menu opened. A typed search runs as a coroutine, and a failure is reported in the application's
 * status line, from which only this view's own message is removed again.
 */
#include "app/ui/side_bars/side_bar_search_view.h"

#include "app/ui/controls/extended_text_box.h"
#include "app/ui/editor_page_view_model.h"
#include "app/ui/flyouts/menu_flyout_items.h"
#include "veltramond/editor/search/editor_view_searcher.h"
#include "veltramond/editor/view/editor_view.h"
#include "veltramond/platform/controls/button.h"
#include "veltramond/platform/controls/menu_flyout.h"
#include "veltramond/platform/properties/binding.h"
#include "veltramond/ui/elements/visual_tree_helper_extended.h"

namespace veltramond::app {

using base::Make;
using base::Ref;

// The text is what gets inserted and the description explains it in the menu. Both are views, so
// they have to refer to literals or other lasting strings.
struct SideBarSearchView::Snippet {
    std::u16string_view text;
    std::u16string_view description;
};

// Backslashes are doubled for C++ only: the entry written with four inserts two characters, the
// pattern for one backslash.
const std::vector<SideBarSearchView::Snippet> SideBarSearchView::FindSnippets = {
    {u".", u"Any character"},
    {u"*", u"Any number of times"},
    {u"+", u"Once or more often"},
    {u"?", u"Once or not at all"},
    {u"{2,3}", u"Two or three times"},
    {u"^", u"Beginning of the line"},
    {u"$", u"End of the line"},
    {u"\\b", u"Edge of a word"},
    {u"\\n", u"Line end"},
    {u"[abc]", u"One of these characters"},
    {u"[^abc]", u"None of these characters"},
    {u"[a-f]", u"A character in this range"},
    {u"a|b", u"One or the other"},
    {u"()", u"Group, for use in the replacement"},
    {u"\\d", u"Digit"},
    {u"\\w", u"Letter, digit or underscore"},
    {u"\\s", u"White space"},
    {u"\\\\", u"Takes its meaning from a sign"},
};

const std::vector<SideBarSearchView::Snippet> SideBarSearchView::ReplaceSnippets = {
    {u"$0", u"What was found"},
    {u"$1", u"The first group"},
    {u"$$", u"A dollar sign"},
};

void SideBarSearchView::OnApplyTemplate() {
    subscriptions.clear();
    viewModel = base::As<SideBarSearchViewModel>(DataContext().Object());
    if (viewModel) {
        // Editor, options and commands are set before the base class applies its template, so that
        // it finds them in place.
        SetCorvanta(RefTo(&viewModel->Page().Editor()));
        SetSearchOptions(viewModel->Application().SearchOptions());
        SetBinding(IsReplaceVisibleProperty(),
                   Make<platform::Binding>(platform::Binding::Settings{
                       .path = u"IsExpanded", .source = viewModel, .mode = platform::BindingMode::TwoWay}));
        UsePageCommands();
    }
    EditorSearchView::OnApplyTemplate();
    Connect(GetTemplateChild<ExtendedTextBox>(u"PART_FindWhatTextBox"), FindSnippets);
    Connect(GetTemplateChild<ExtendedTextBox>(u"PART_ReplaceWithTextBox"), ReplaceSnippets);
}

void SideBarSearchView::OnFindSearchOptionsChanged() {
    // Options that change while the focus is elsewhere start no search, so the editor's view is
    // not moved by them.
    if (ui::VisualTreeHelperExtended::IsFocusWithin(*this)) FindWhatIsTyped().Forget();
}

void SideBarSearchView::UsePageCommands() {
    // One command serves both directions. The parameter "Up" searches backwards and any other
    // string forwards; without a string the SearchUp option decides.
    auto find = Make<ui::DelegateCommand>(
        RefTo(this),
        [this](const base::Value& direction) {
            const auto* name = direction.TryGet<std::u16string>();
            bool isUp = name ? *name == u"Up" : SearchOptions()->SearchUp();
            (isUp ? viewModel->FindPreviousCommand() : viewModel->FindNextCommand())->Execute();
        },
        [this](auto&) { return viewModel->FindNextCommand()->CanExecute(); });
    // The wrapper asks the next command whether it can run, so it must also pass on that command's
    // change notices. The plain pointer keeps the handler from owning the wrapper.
    subscriptions.push_back(viewModel->FindNextCommand()->CanExecuteChanged().Subscribe(
        [find = find.get()](auto&, auto) { find->RaiseCanExecuteChanged(); }));
    SetValue(FindNextCommandProperty(), Ref<platform::ICommand>(find));
    SetValue(ReplaceNextCommandProperty(), Ref<platform::ICommand>(viewModel->ReplaceNextCommand()));
    SetValue(ReplaceAllCommandProperty(), Ref<platform::ICommand>(viewModel->ReplaceAllCommand()));
    if (auto button = GetTemplateChild<platform::Button>(u"PART_ReplaceInAllDocumentsButton")) {
        button->SetCommand(viewModel->Page().ReplaceInAllDocumentsCommand);
    }
}

void SideBarSearchView::Connect(const Ref<ExtendedTextBox>& box, const std::vector<Snippet>& snippets) {
    if (!box) return;
    subscriptions.push_back(box->GotFocus().Subscribe([this](auto& sender, auto&) {
        // Reading the flag also resets it, so exactly one focus change goes by without selecting
        // the whole text.
        if (!std::exchange(ignoreNextTextBoxGotFocus, false)) dynamic_cast<platform::TextBox&>(sender).SelectAll();
    }));
    auto menu = Make<platform::MenuFlyout>();
    // Shared by the menu's opening handler, which stores the caret's place, and the item handlers,
    // which read it after the focus has moved. A selection that starts at 2 and is 3 long gives 5,
    // so the snippet goes behind the selected text.
    auto place = std::make_shared<int>(0);
    subscriptions.push_back(menu->Opening().Subscribe([box = box.get(), place](auto&, auto) {
        *place = box->SelectionStart() + box->SelectionLength();  // the menu gives the focus back, which selects all
    }));
    for (const auto& snippet : snippets) {
        auto item = Make<TwoColumnMenuFlyoutItem>();
        item->SetHeader(std::u16string(snippet.text));
        item->SetText(std::u16string(snippet.description));
        subscriptions.push_back(item->Click().Subscribe([this, box = box.get(), place](auto& sender, auto) {
            Insert(*box, *place, dynamic_cast<TwoColumnMenuFlyoutItem&>(sender).Header());
        }));
        menu->Items().Add(item);
    }
    box->SetPopupButtonFlyout(menu);
}

void SideBarSearchView::Insert(ExtendedTextBox& box, int place, const std::u16string& text) {
    // The flag is set only when the focus is really about to come back. Set for a box that has it
    // already, it would be used up by some later focus change instead.
    if (box.FocusState() == platform::FocusState::Unfocused) {
        ignoreNextTextBoxGotFocus = true;
        box.Focus(platform::FocusState::Programmatic);
    }
    // An empty selection makes the next line insert the text instead of replacing what was
    // selected.
    box.Select(place, 0);
    box.SetSelectedText(text);
}

base::Task<> SideBarSearchView::FindWhatIsTyped() {
    // The caller does not wait for the task, so this reference keeps the view alive until the
    // search is done.
    auto keep = RefTo(this);
    auto view = TargetView();
    if (!view || !viewModel || !viewModel->Page().HasDocument()) co_return;
    // Read before the wait, so the result is judged by the text the search began with, even if the
    // user has typed on.
    bool isEmpty = SearchOptions()->FindText().empty();
    try {
        // Typing searches forwards, whatever direction was used last.
        if (!isEmpty) SearchOptions()->SetSearchUp(false);
        auto searching = typedSearch.Find(*view, *SearchOptions());
        auto found = co_await searching;
        if (isEmpty) ChangeValue(HasNoSearchResultsProperty(), false);
        // Takes back an earlier problem when the text is empty or something was found. Otherwise
        // the message stays as it is.
        if (isEmpty || found) TellProblem({});
    } catch (const base::Exception& exception) {
        // A search that throws, for instance over its pattern, counts as one without results, and
        // its message goes to the status line.
        ChangeValue(HasNoSearchResultsProperty(), true);
        TellProblem(exception.Message());
    }
}

void SideBarSearchView::TellProblem(std::u16string value) {
    auto& status = viewModel->Application().Status();
    std::u16string former = std::exchange(problem, std::move(value));
    if (!problem.empty()) {
        status.ReportStatus(problem);
    } else if (!former.empty() && status.CurrentMessage() == former) {
        status.ReportStatus(u"");
    }
}

}  // namespace veltramond::app
