#pragma once

#include "veltramond/editor/search/editor_search_view.h"

namespace veltramond::platform {
class MenuFlyout;
}

namespace veltramond::app {

class ExtendedTextBox;
class SideBarSearchViewModel;

/// Find and replace beside the text. What somebody types or chooses here is found at once. Regular expressions come with a
/// list of their signs.
class SideBarSearchView : public editor::EditorSearchView {
    CLASS(SideBarSearchView, editor::EditorSearchView)
public:
    SideBarSearchView();
    ~SideBarSearchView() override;

protected:
    void OnApplyTemplate() override;
    void OnFindSearchOptionsChanged() override;

private:
    struct Snippet;
    struct Start;
    static const std::vector<Snippet> FindSnippets;
    static const std::vector<Snippet> ReplaceSnippets;

    /// The buttons do what the keys do, and only while there is a document.
    void UsePageCommands();
    void Connect(const base::Ref<ExtendedTextBox>& box, const std::vector<Snippet>& snippets);
    /// Behind what is selected there.
    void Insert(ExtendedTextBox& box, int place, const std::u16string& text);
    /// Goes to the first match from where somebody stood who began to type here.
    base::Task<> FindWhatIsTyped();
    void SelectStart(editor::EditorView& view);
    void ScrollToStart();
    /// Why the expression cannot be searched for; mostly nothing.
    void TellProblem(std::u16string value);

    base::Ref<SideBarSearchViewModel> viewModel;
    std::unique_ptr<Start> start;
    bool ignoreNextTextBoxGotFocus = false;
    std::u16string problem;
    std::vector<base::Subscription> subscriptions;
};

}  // namespace veltramond::app
