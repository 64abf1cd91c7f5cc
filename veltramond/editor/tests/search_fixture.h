#pragma once

#include "veltramond/editor/editing/editor_commands.h"
#include "veltramond/editor/popups/overlay_pane_collection.h"
#include "veltramond/editor/search/editor_view_searcher.h"
#include "veltramond/editor/search/incremental_search.h"
#include "veltramond/editor/search/search_overlay_pane.h"
#include "veltramond/editor/tests/typing_fixture.h"

#include <chrono>
#include <functional>
#include <thread>

namespace veltramond::editor {

/// An editor that is searched. Workers take their time, so tests wait for what they expect.
struct SearchFixture : TypingFixture {
    using TypingFixture::TypingFixture;

    EditorSearchOptions& Options() { return *corvanta->SearchOptions(); }
    EditorViewSearcher& Searcher() { return View().Searcher(); }
    Ref<SearchOverlayPane> Pane() {
        return base::As<SearchOverlayPane>(View().OverlayPanes().Find(OverlayPaneKeys::Search));
    }

    bool RunUntil(const std::function<bool()>& hasHappened) {
        auto deadline = std::chrono::steady_clock::now() + std::chrono::seconds(20);
        while (!hasHappened() && std::chrono::steady_clock::now() < deadline) {
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
            host.RunUntilIdle();
        }
        return hasHappened();
    }
    /// Whether the editor comes to this text and selection.
    bool ComesTo(std::u16string_view markedText) {
        return RunUntil([&] { return Text() == markedText; });
    }
};

}  // namespace veltramond::editor
