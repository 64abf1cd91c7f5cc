/*
 * Numbers lines by adding the document's origin to the zero-based line index, both for a single
 * line and for the largest number.
 */
#include "veltramond/editor/view/text_view_line_number_provider.h"

#include "veltramond/base/number_text.h"
#include "veltramond/editor/view/editor_document.h"
#include "veltramond/editor/view/text_view.h"

namespace veltramond::editor {

// A document that is no EditorDocument has no origin of its own and counts from 1.
static int32_t GetLineNumberOrigin(const text::TextSnapshot& snapshot) {
    auto document = base::As<EditorDocument>(snapshot.Document());
    return document ? document->LineNumberOrigin() : 1;
}

const Ref<ITextViewLineNumberProvider>& DefaultTextViewLineNumberProvider::Instance() {
    static const Ref<ITextViewLineNumberProvider> instance = Make<DefaultTextViewLineNumberProvider>();
    return instance;
}

std::u16string DefaultTextViewLineNumberProvider::GetLargestLineNumberText(TextView& view) const {
    const text::TextSnapshot& snapshot = *view.CurrentSnapshot();
    // The index of the last line is the count less one: 120 lines from origin 1 end at 120, from
    // origin 0 at 119.
    return base::ToText(GetLineNumberOrigin(snapshot) + snapshot.Lines().Count() - 1);
}

std::u16string DefaultTextViewLineNumberProvider::GetLineNumberText(const ITextViewLine& viewLine) const {
    // Wrapped lines stay blank.
    if (viewLine.IsWrapped()) return {};
    return base::ToText(GetLineNumberOrigin(*viewLine.Snapshot()) + viewLine.VisibleStartPosition().line);
}

}  // namespace veltramond::editor
