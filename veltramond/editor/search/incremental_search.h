#pragma once

#include "veltramond/base/task.h"
#include "veltramond/editor/search/editor_search_options.h"
#include "veltramond/platform/input/virtual_key.h"

#include <string_view>
#include <vector>

namespace veltramond::editor {

class Corvanta;
class EditorView;

/// Finds what the user types, letter by letter, without a search box. It ends with Enter or Escape, and as soon as the
/// user does anything else in the view. Part of its control.
class IncrementalSearch {
public:
    explicit IncrementalSearch(Corvanta& corvanta) : corvanta(corvanta) {}
    IncrementalSearch(const IncrementalSearch&) = delete;

    bool IsActive() const { return view != nullptr; }
    bool IsActiveIn(const EditorView& other) const { return view == &other; }
    /// Null while there is no search.
    const Ref<EditorSearchOptions>& SearchOptions() const { return options; }

    /// Where a search is active, this goes on to the next match in the direction.
    void Start(EditorView& searchedView, bool searchUp);
    void Stop(bool cancels = true);

    // What the view offers first. The answers say whether the search has taken it.
    bool ProcessKey(const EditorView& source, platform::VirtualKey key);
    bool ProcessTyping(const EditorView& source, std::u16string_view text);

private:
    void ListenToView();
    void SetFindText(std::u16string text);
    void Find(bool canFindCurrent);
    base::Task<> FindAsync(bool canFindCurrent);

    Corvanta& corvanta;
    EditorView* view = nullptr;  // while active
    Ref<EditorSearchOptions> options;
    /// Nothing has been found: further letters would not help.
    bool ignoresTyping = false;
    std::vector<Subscription> subscriptions;  // while active
};

}  // namespace veltramond::editor
