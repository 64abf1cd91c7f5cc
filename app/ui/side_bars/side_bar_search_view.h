#pragma once

#include "veltramond/editor/search/editor_search_view.h"

namespace veltramond::platform {
class MenuFlyout;
}

namespace veltramond::app {

class ExtendedTextBox;
class SideBarSearchViewModel;

/// Find and replace beside the text. What somebody types is found at once. Regular expressions come with a list of their
/// signs.
class SideBarSearchView : public editor::EditorSearchView {
    CLASS(SideBarSearchView, editor::EditorSearchView)
protected:
    void OnApplyTemplate() override;

private:
    struct Snippet;
    static const std::vector<Snippet> FindSnippets;
    static const std::vector<Snippet> ReplaceSnippets;

    /// The buttons do what the keys do, and only while there is a document.
    void UsePageCommands();
    void Connect(const base::Ref<ExtendedTextBox>& box, const std::vector<Snippet>& snippets);
    /// Behind what is selected there.
    void Insert(ExtendedTextBox& box, int place, const std::u16string& text);
    /// Goes to the first match from where the selection begins.
    base::Task<> FindWhatIsTyped();

    base::Ref<SideBarSearchViewModel> viewModel;
    base::Ref<ExtendedTextBox> findWhatTextBox;
    bool ignoreNextTextBoxGotFocus = false;
    std::vector<base::Subscription> subscriptions;
};

}  // namespace veltramond::app
