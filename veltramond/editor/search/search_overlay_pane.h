#pragma once

#include "veltramond/editor/popups/overlay_pane.h"
#include "veltramond/editor/search/search_view_base.h"
#include "veltramond/editor/search/typed_search.h"

namespace veltramond::editor {

/// The search box over a view's text. It finds while one types. The view owns it while it is open.
class SearchOverlayPane final : public SearchViewBase, public IOverlayPane {
    CLASS(SearchOverlayPane, SearchViewBase)
public:
    explicit SearchOverlayPane(EditorView& view);

    OVERRIDING_PROPERTY(double, ControlKeyDownOpacity)

    /// Before it is shown.
    void Open();
    /// Takes the focus, and the selection if the search is limited to it.
    void Activate();
    Ref<EditorView> TargetView() const override { return view.lock(); }

    const std::u16string& Key() const override;
    void Close() override;
    Ref<platform::ICommand> CloseCommand() const override { return SearchViewBase::CloseCommand(); }
    ClosedEvent& Closed() override { return closed; }
    OverlayPaneInstanceKind InstanceKind() const override { return OverlayPaneInstanceKind::Single; }
    Ref<platform::UIElement> VisualElement() override { return RefTo(this); }

protected:
    void OnConstructed() override;
    void OnPropertyChanged(const platform::PropertyChange& change) override;
    void OnFindSearchOptionsChanged() override;
    void OnGotFocus(platform::RoutedEventArgs& arguments) override;
    void OnKeyDown(platform::KeyRoutedEventArgs& arguments) override;
    void OnPointerPressed(platform::PointerRoutedEventArgs& arguments) override;

private:
    void FixScope();
    void MarkMatches();
    base::Task<> FindWhileTyping();
    bool ProcessKey(platform::VirtualKey key);

    WeakRef<EditorView> view;
    TypedSearch typedSearch;
    bool isOpen = false;
    /// The user has selected something else meanwhile.
    bool isScopeOutdated = false;
    std::vector<Subscription> viewEvents;  // while open
    ClosedEvent closed;
};

}  // namespace veltramond::editor
