/*
 * Holds up the caller for at most 30 ms while the document's parse request is pending; without a
 * dispatcher, or above 100,000 characters, it returns at once.
 */
#include "veltramond/languages/shared/wait_for_tree.h"

#include "veltramond/editor/view/corvanta.h"
#include "veltramond/text/parsing/parse_request.h"
#include "veltramond/text/parsing/parse_request_dispatcher.h"

namespace veltramond::languages {

void WaitForTree(editor::EditorView& view) {
    constexpr std::chrono::milliseconds LongestWait{30};
    constexpr int32_t LongestTextToWaitFor = 100'000;
    auto dispatcher = text::parsing::AmbientParseRequestDispatcherProvider::Dispatcher();
    if (!dispatcher || view.CurrentSnapshot()->Length() > LongestTextToWaitFor) return;
    auto key = text::parsing::ParseRequest::GetParseHashKey(*view.Corvanta().Document());
    // Callers are not told whether the tree came in time.
    dispatcher->WaitForParse(key, LongestWait);
}

}  // namespace veltramond::languages
