/*
 * Carries out actions that rest on services of the document's language: matching brackets, blocks
 * of code, comments and formatting. Each use looks the service up again through the view's current
 * document, so nothing is kept that another language could make stale. CanExecute tests for the
 * service, and the bracket, comment and format actions test once more when they run, doing nothing
 * without it.
 */
#include "veltramond/editor/editing/language_actions.h"

#include "veltramond/editor/view/corvanta.h"
#include "veltramond/editor/view/selection/editor_view_selection.h"
#include "veltramond/text/lexing/structure/structure_matcher.h"
#include "veltramond/text/model/line_commenter.h"
#include "veltramond/text/model/text_formatter.h"
#include "veltramond/text/parsing/code_block_finder.h"

#include <algorithm>
#include <optional>

namespace veltramond::editor {

template <class Service>
static Ref<Service> GetLanguageService(EditorView& view) {
    // Null if the language does not offer the service, which callers have to test for.
    return view.Corvanta().Document()->Language()->GetService<Service>();
}

// Brackets

/// The way from the bracket at the caret to the next one that belongs to it.
static std::optional<text::TextRange> FindMatchingBracket(EditorView& view) {
    auto matcher = GetLanguageService<text::IStructureMatcher>(view);
    if (!matcher) return {};
    auto brackets = matcher->Match(view.Selection().EndSnapshotOffset(), true);
    // One result alone is a bracket without a partner.
    if (brackets.size() < 2) return {};

    auto source = std::ranges::find_if(brackets, &text::StructureMatchResult::isSource);
    bool hasSource = source != brackets.end();
    int32_t start = view.Selection().StartOffset();
    if (hasSource) {
        // If the source is gone, the way starts where the selection does.
        if (!source->navigationSnapshotOffset.IsDeleted()) start = source->navigationSnapshotOffset.Offset();
        // Puts the source first and keeps the cycle: of A, B and C with B as the source, it makes
        // B, C, A. The search then goes on from the source and wraps round. The iterator is read
        // before this, as another bracket may be in its place afterwards.
        std::ranges::rotate(brackets, source);
    }
    // Without a source there is none to skip, so the first bracket is a candidate too. Deleted
    // ones are passed over, and if no other is left there is no way.
    for (size_t i = hasSource ? 1 : 0; i < brackets.size(); ++i) {
        const auto& target = brackets[i].navigationSnapshotOffset;
        if (!target.IsDeleted()) return text::TextRange(start, target.Offset());
    }
    return {};
}

bool MatchingBracketActionBase::CanExecute(EditorView& view) const {
    return GetLanguageService<text::IStructureMatcher>(view) != nullptr;
}

void MoveToMatchingBracketAction::Execute(EditorView& view) {
    if (auto way = FindMatchingBracket(view)) view.Selection().SetCaretPosition(view.OffsetToPosition(way->endOffset));
}

void SelectToMatchingBracketAction::Execute(EditorView& view) {
    if (auto way = FindMatchingBracket(view)) view.Selection().SelectRange(*way);
}

// Blocks

bool CodeBlockActionBase::CanExecute(EditorView& view) const {
    return TextChangeActionBase::CanExecute(view) && GetLanguageService<text::ICodeBlockFinder>(view);
}

void CodeBlockSelectionExpandAction::Execute(EditorView& view) {
    // The selection does this itself, so no service is fetched here as it is for comments and
    // formatting.
    view.Selection().CodeBlockExpand();
}

void CodeBlockSelectionContractAction::Execute(EditorView& view) {
    view.Selection().CodeBlockContract();
}

// Comments

bool CommentActionBase::CanExecute(EditorView& view) const {
    return TextChangeActionBase::CanExecute(view) && GetLanguageService<text::ILineCommenter>(view);
}

static text::TextChangeOptions GetCommentOptions(EditorView& view) {
    return {.checkReadOnly = true, .source = Value(view.shared_from_this())};
}

void CommentLinesAction::Execute(EditorView& view) {
    auto commenter = GetLanguageService<text::ILineCommenter>(view);
    if (commenter) commenter->Comment(view.CurrentSnapshot(), view.Selection().Ranges(), GetCommentOptions(view));
}

void UncommentLinesAction::Execute(EditorView& view) {
    auto commenter = GetLanguageService<text::ILineCommenter>(view);
    if (commenter) commenter->Uncomment(view.CurrentSnapshot(), view.Selection().Ranges(), GetCommentOptions(view));
}

// Formatting

bool FormatActionBase::CanExecute(EditorView& view) const {
    return TextChangeActionBase::CanExecute(view) && GetLanguageService<text::ITextFormatter>(view);
}

void FormatDocumentAction::Execute(EditorView& view) {
    auto formatter = GetLanguageService<text::ITextFormatter>(view);
    // A single range that is no block, whatever else is selected. FormatSelection hands over all
    // the ranges instead.
    auto primary = text::TextPositionRange::CreateCollection(view.Selection().PositionRange(), false);
    if (formatter) formatter->Format(view.CurrentSnapshot(), *primary, text::TextFormatMode::All);
}

void FormatSelectionAction::Execute(EditorView& view) {
    auto formatter = GetLanguageService<text::ITextFormatter>(view);
    if (formatter) formatter->Format(view.CurrentSnapshot(), view.Selection().Ranges(), text::TextFormatMode::Ranges);
}

}  // namespace veltramond::editor
