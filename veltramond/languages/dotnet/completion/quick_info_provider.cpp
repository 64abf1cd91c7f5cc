/*
 * Shows what the word under the pointer stands for. GetContext reduces an offset to the range of
 * the word, and Open starts again from that range, resolves it and fills a session with the first
 * result. Both go through FindNamed, so they agree on what counts as a name.
 */
#include "veltramond/languages/dotnet/completion/quick_info_provider.h"

#include "veltramond/editor/popups/quick_info_session.h"
#include "veltramond/editor/view/corvanta.h"
#include "veltramond/languages/dotnet/completion/result_content.h"
#include "veltramond/languages/dotnet/syntax/declarators.h"

namespace veltramond::languages::dotnet {

std::optional<DotNetContext> FindNamed(const text::TextSnapshotOffset& offset, const CompletionTable& table) {
    auto context = DotNetContext::Find(offset, DotNetContextKind::Self, table.contexts);
    if (!context || !(context->targetExpression || context->implicitVariable)) return std::nullopt;
    const auto* node = context->containingAstNode;
    // A name in a declaration may be a node of its own, and the declarator is then its parent.
    if (node && node->Id() == DotNetAstNodeId::SimpleName) node = node->Parent();
    const auto* variable = dynamic_cast<const VariableDeclarator*>(node);
    // The offsets have to match, because the initializer lies in the declarator too: in `var x =
    // y`, only `x` is being declared. For it, the target moves to the end of the declarator, where
    // `x` can be resolved.
    bool isDeclared = variable && variable->name && variable->name->StartOffset() == context->targetOffset;
    // Behind its declaration, a variable has its name.
    if (isDeclared) context->targetOffset = variable->EndOffset().value_or(context->targetOffset);
    return context;
}

DotNetQuickInfoProvider::DotNetQuickInfoProvider(const CompletionTable& table)
    : QuickInfoProvider(std::u16string(table.languageKey),
                        {{u"CollapsedRegion", text::OrderPlacement::After}, {u"SquiggleTag", text::OrderPlacement::After}}),
      table(table) {}

base::Value DotNetQuickInfoProvider::GetContext(editor::EditorView& view, int32_t offset) {
    auto context = FindNamed({view.CurrentSnapshot(), offset}, table);
    return context ? base::Value(NamedPlace{*context->initializationSnapshotRange}) : base::Value();
}

bool DotNetQuickInfoProvider::Open(editor::EditorView& view, const NamedPlace& place) {
    // Searches the snapshot that the word was found in, because its offsets belong to that one.
    auto context = FindNamed({place.word.Snapshot(), place.word.StartOffset()}, table);
    if (!context) return false;
    auto resolved = base::Make<ResolvedPlace>(view, table, *std::move(context));
    // Has to precede the use of the first result below.
    if (resolved->Results().empty()) return false;
    auto session = base::Make<editor::QuickInfoSession>();
    session->SetContext(base::Value(place));
    session->SetContent(base::Value(ResultContent(resolved, resolved->Results().front()).GetContent()));
    session->Open(view, place.word.TextRange());
    // Opening may fail, so the session itself is asked.
    return session->IsOpen();
}

}  // namespace veltramond::languages::dotnet
