#pragma once

#include "veltramond/editor/search/search_view_base.h"

#include <vector>

namespace veltramond::editor {

class Corvanta;

/// A search box that stands beside an editor, wherever the program puts it.
class EditorSearchView : public SearchViewBase {
    CLASS(EditorSearchView, SearchViewBase)
public:
    /// Whose active view is searched.
    PROPERTY(Ref<editor::Corvanta>, Corvanta)

    Ref<EditorView> TargetView() const override;

protected:
    void OnKeyDown(platform::KeyRoutedEventArgs& arguments) override;

private:
    void OnCorvantaChanged();

    std::vector<Subscription> editorEvents;
};

}  // namespace veltramond::editor
