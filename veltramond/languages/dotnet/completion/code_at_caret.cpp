#include "veltramond/languages/dotnet/completion/code_at_caret.h"

#include "veltramond/editor/view/corvanta.h"
#include "veltramond/editor/view/selection/editor_view_selection.h"
#include "veltramond/languages/dotnet/resolution/node_family.h"
#include "veltramond/languages/dotnet/types/project_files.h"
#include "veltramond/languages/shared/wait_for_tree.h"

#include <algorithm>
#include <ranges>

namespace veltramond::languages::dotnet {
namespace {

using Id = DotNetAstNodeId;

/// Whether a line ends in code that began with a brace. Two of them are one character of the text.
bool EndsInCode(std::u16string_view line) {
    size_t brace = line.find_last_of(u"{}");
    if (brace == line.npos || line[brace] != u'{') return false;
    size_t before = line.find_last_not_of(u'{', brace);
    return (brace - (before == line.npos ? size_t(-1) : before)) % 2 == 1;
}

/// Null when no such code ends at the caret.
base::Ref<text::CodeDocument> CloseCodeInText(const text::CodeDocument& source, const text::TextSnapshotOffset& caret,
                                              const CompletionTable& table) {
    const auto& snapshot = caret.Snapshot();
    auto reader = snapshot->GetReader(caret.Offset());
    auto token = reader.PeekTokenReverse();
    if (!token || table.contexts.kindOf(token->Id()) != CaretToken::TextPart) return nullptr;
    int32_t lineStart = reader.SnapshotLine().StartOffset();
    std::u16string line = snapshot->GetSubstring(lineStart, caret.Offset() - lineStart, text::LineTerminator::Newline);
    if (!EndsInCode(line)) return nullptr;

    std::u16string before(size_t(lineStart), u' ');
    if (!before.empty()) before.back() = u'\n';
    auto document = base::Make<text::CodeDocument>();
    document->SetFileName(source.ParseSourceKey());
    document->SetText(before + line + u"}\"");
    document->SetLanguage(table.getLexingLanguage());
    return document;
}

/// The types and members that an offset does not lie in. What they declare is known without them.
std::vector<text::TextRange> FindOthers(const text::parsing::IAstNode& root, int32_t offset) {
    std::vector<text::TextRange> others;
    std::vector<const text::parsing::IAstNode*> open = {&root};
    while (!open.empty()) {
        const auto& node = *open.back();
        open.pop_back();
        int32_t start = node.StartOffset().value_or(0), end = node.EndOffset().value_or(INT32_MAX);
        bool isDeclaration = FamilyOf(node) == NodeFamily::Type || FamilyOf(node) == NodeFamily::Member;
        if (isDeclaration && (offset < start || end < offset)) {
            // A field may need the semicolon behind it.
            if (node.Id() != Id::FieldDeclaration && end != INT32_MAX) others.emplace_back(start, end);
        } else if (FamilyOf(node) != NodeFamily::Statement) {
            node.ForEachChild([&open](const auto& child) {
                open.push_back(&child);
                return true;
            });
        }
    }
    return others;
}

/// A tree of the text as it is now. Most of a long text are other members, which are left out: so it is there before anybody
/// notices. The document's own tree when that is new enough, or there is none yet.
base::Ref<const DotNetParseData> ParseAround(const text::CodeDocument& document, const text::TextSnapshotOffset& caret) {
    auto known = base::As<DotNetParseData>(document.ParseData());
    auto files = document.Language()->GetService<ProjectFiles>();
    const auto& snapshot = caret.Snapshot();
    bool isOld = known && known->Ast() && known->Snapshot() && known->Snapshot()->Version() != snapshot->Version();
    if (!isOld || !files) return known;
    std::u16string former = known->Snapshot()->GetText(text::LineTerminator::Newline);
    std::u16string text = snapshot->GetText(text::LineTerminator::Newline);
    // Whatever has changed lies between the same start and the same end.
    auto start = int32_t(std::ranges::mismatch(former, text).in1 - former.begin());
    auto rest = std::ranges::mismatch(std::views::reverse(former), std::views::reverse(text)).in1;
    int32_t end = std::max(start, int32_t(rest.base() - former.begin()));
    auto growth = int32_t(text.size()) - int32_t(former.size());
    int32_t place = caret.Offset() < end + growth ? std::min(caret.Offset(), start) : caret.Offset() - growth;
    auto others = FindOthers(*known->Ast(), place);
    std::erase_if(others, [&](const auto& other) { return other.startOffset < end && start < other.endOffset; });
    // Where brackets are missing, one member may hold all that follows.
    constexpr int32_t LongestTextToParse = 50'000;
    auto length = int32_t(text.size());
    for (const text::TextRange& other : others) length -= other.Length();
    if (length > LongestTextToParse) return known;
    for (const text::TextRange& other : others) {
        auto first = text.begin() + other.startOffset + (other.startOffset < end ? 0 : growth);
        auto isInLine = [](char16_t unit) { return unit != u'\n'; };
        std::replace_if(first, first + other.Length(), isInLine, u' ');
    }
    return ParseText(files->Parser(), std::move(text));
}

}  // namespace

CodeAtCaret::CodeAtCaret(editor::EditorView& view, const CompletionTable& table)
    : table(table), document(view.Corvanta().Document()), caret(view.Selection().EndSnapshotOffset()) {
    closed = CloseCodeInText(*document, caret, table);
    tree = base::As<DotNetParseData>(document->ParseData());
}

void CodeAtCaret::UpdateTree(editor::EditorView& view) {
    WaitForTree(view);
    tree = ParseAround(*document, caret);
}

CaretToken CodeAtCaret::Before() const {
    const auto& snapshot = closed ? closed->CurrentSnapshot() : caret.Snapshot();
    auto token = snapshot->GetReader(caret.Offset()).PeekTokenReverse();
    return token ? table.contexts.kindOf(token->Id()) : CaretToken::Other;
}

std::optional<DotNetContext> CodeAtCaret::Find(DotNetContextKind kind) const {
    auto place = closed ? text::TextSnapshotOffset(closed->CurrentSnapshot(), caret.Offset()) : caret;
    auto context = DotNetContext::Find(place, kind, table.contexts, tree);
    if (context) context->project = document->Language()->GetService<ProjectAssembly>();
    return context;
}

}  // namespace veltramond::languages::dotnet
