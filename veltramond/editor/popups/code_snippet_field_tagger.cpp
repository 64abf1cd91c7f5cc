/*
 * Marks the fields of snippets in a view and shows their tool tips. One tagger serves each view:
 * it lives in the view's properties under the address of its type, is made by Of and is closed and
 * dropped by Remove. The quick info provider asks this same tagger for the field at an offset,
 * wraps what it finds as a context and opens a session from that.
 */
#include "veltramond/editor/popups/code_snippet_field_tagger.h"

#include "veltramond/editor/highlighting/display_item_classification_types.h"
#include "veltramond/editor/popups/content_provider.h"
#include "veltramond/editor/popups/quick_info_session.h"
#include "veltramond/editor/view/corvanta.h"

namespace veltramond::editor {

// An inactive dependent field gets a null classification and so stays unmarked, while an
// independent one keeps the same mark in both states. Callers report the change to the view
// through the tagger's RaiseTagsChanged.
void CodeSnippetFieldTag::SetIsActive(bool value) {
    isActive = value;
    if (!isDependent) return SetClassificationType(DisplayItemClassificationTypes::CodeSnippetField());
    SetClassificationType(isActive ? DisplayItemClassificationTypes::CodeSnippetDependentField() : nullptr);
}

static Value TaggerKey() {
    return &base::TypeOf<CodeSnippetFieldTagger>();
}

Ref<CodeSnippetFieldTagger> CodeSnippetFieldTagger::Of(EditorView& view) {
    return view.Properties().GetOrCreateSingleton(TaggerKey(), [&] {
        // Without these, fields would look like any other text.
        DisplayItemClassificationTypeProvider types(view.HighlightingStyleRegistry());
        types.CodeSnippetField();
        types.CodeSnippetDependentField();
        return Make<CodeSnippetFieldTagger>(view);
    });
}

void CodeSnippetFieldTagger::Remove(EditorView& view) {
    // Looked up without creating, since Of would make a tagger only to close it.
    auto tagger = view.Properties().TryGetValue<Ref<CodeSnippetFieldTagger>>(TaggerKey());
    if (!tagger) return;
    (*tagger)->Close();
    view.Properties().Remove(TaggerKey());
}

CodeSnippetFieldTagger::CodeSnippetFieldTagger(EditorView& view)
    : CollectionTagger(u"CodeSnippetFieldTagger", {}, view.Corvanta().Document(), false) {
    // Tags belong to one document, so the tagger has to follow when the view gets another.
    documentChanged = view.Corvanta().DocumentChanged().Subscribe(
        [this](Corvanta& corvanta, auto&) { ChangeDocument(corvanta.Document()); });
}

bool CodeSnippetFieldTagger::GetTags(const text::TagRequest& request, const text::TagSink<text::IClassificationTag>& sink) {
    return CollectionTagger::GetTags(request, [&sink](const text::TagSnapshotRange<CodeSnippetFieldTag>& range) {
        return sink({range.snapshotRange, range.tag});
    });
}

Value CodeSnippetFieldQuickInfoProvider::GetContext(EditorView& view, int32_t offset) {
    Value context;
    text::TextSnapshotRange place(view.CurrentSnapshot(), offset);
    auto take = [&](const text::TagSnapshotRange<CodeSnippetFieldTag>& range) {
        // A field without a tip does not end the search, so another field at the same offset can
        // still answer.
        bool isFound = range.snapshotRange.TextRange().Contains(offset) && !range.tag->Declaration().toolTip.empty();
        if (isFound) context = CodeSnippetFieldTagContext{range};
        return !isFound;
    };
    CodeSnippetFieldTagger::Of(view)->GetTags({text::NormalizedTextSnapshotRangeCollection(place)},
                                              text::TagSink<CodeSnippetFieldTag>(take));
    return context;
}

bool CodeSnippetFieldQuickInfoProvider::Open(EditorView& view, const CodeSnippetFieldTagContext& context) {
    const auto& [range, tag] = context.tagRange;
    auto session = Make<QuickInfoSession>();
    session->SetContext(context);
    session->SetContent(Value(PlainTextContentProvider(tag->Declaration().toolTip).GetContent()));
    // The range was found in the snapshot of its time. The text may have changed since, so it is
    // translated before its offsets are used in the view.
    session->Open(view, range.TranslateTo(view.CurrentSnapshot(), text::TextRangeTrackingModes::Default).TextRange());
    return session->IsOpen();
}

}  // namespace veltramond::editor
