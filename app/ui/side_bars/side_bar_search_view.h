#pragma once

#include "veltramond/editor/search/editor_search_view.h"
#include "veltramond/editor/search/typed_search.h"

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
protected:
    void OnApplyTemplate() override;
    void OnFindSearchOptionsChanged() override;

private:
    struct Snippet;
    static const std::vector<Snippet> FindSnippets;
    static const std::vector<Snippet> ReplaceSnippets;

    /// The buttons do what the keys do, and only while there is a document.
    void UsePageCommands();
    void Connect(const base::Ref<ExtendedTextBox>& box, const std::vector<Snippet>& snippets);
    /// Behind what is selected there.
    void Insert(ExtendedTextBox& box, int place, const std::u16string& text);
    /// Goes to the first match from where somebody stood who began to type here.
    base::Task<> FindWhatIsTyped();
    /// Why the expression cannot be searched for; mostly nothing.
    void TellProblem(std::u16string value);

    base::Ref<SideBarSearchViewModel> viewModel;
    editor::TypedSearch typedSearch;
    bool ignoreNextTextBoxGotFocus = false;
    std::u16string problem;
    std::vector<base::Subscription> subscriptions;
};

}  // namespace veltramond::app
