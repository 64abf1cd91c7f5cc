/*
 * Finds the call around the caret and builds the signatures that can be meant by it. FindCall
 * works on the tree as it is and yields a Call that keeps the context it found. Its signatures are
 * resolved later, from an updated tree, while the current parameter is worked out from the kept
 * context.
 */
#include "veltramond/languages/dotnet/completion/parameter_info_provider.h"

#include "veltramond/editor/popups/parameter_info_session.h"
#include "veltramond/languages/dotnet/completion/code_at_caret.h"
#include "veltramond/languages/dotnet/completion/result_content.h"

namespace veltramond::languages::dotnet {
namespace {

/// Events and fields have no parameters; an indexer does.
bool IsCalled(const ResolverResult& result) {
    // Hidden members are left out before their kind is looked at.
    if (!result.member || result.member->isHidden) return false;
    switch (result.member->kind) {
        case TypeMemberDefinitionKind::Constructor:
        case TypeMemberDefinitionKind::Method:
        case TypeMemberDefinitionKind::Operator:
            return true;
        case TypeMemberDefinitionKind::Property:
            return !result.member->parameters.empty();
        default:
            return false;
    }
}

// Without a target expression there is nothing to resolve, so such a call counts as none.
std::optional<DotNetContext> FindContext(const CodeAtCaret& code) {
    auto call = code.Find(DotNetContextKind::ContainingInvocation);
    return call && call->targetExpression ? std::move(call) : std::nullopt;
}

class Call final : public editor::CallAtCaret {
public:
    Call(const CompletionTable& table, DotNetContext context) : table(table), context(std::move(context)) {}

    text::TextRange TextRange() const override { return context.initializationSnapshotRange->TextRange(); }

    std::vector<base::Ref<editor::SignatureItem>> FindSignatures(editor::EditorView& view) const override {
        std::vector<base::Ref<editor::SignatureItem>> signatures;
        // What was typed last may declare what is called. Nobody waits for that while the caret only moves.
        CodeAtCaret code(view, table);
        // The update has to come before the search below, or the context would still describe the
        // old tree.
        code.UpdateTree(view);
        // If the call cannot be found again after the update, the context from FindCall serves
        // instead. One resolved place is shared by all signatures made from it.
        auto place = base::Make<ResolvedPlace>(view, table, FindContext(code).value_or(context));
        for (const ResolverResult& result : place->Results())
            if (IsCalled(result))
                signatures.push_back(base::Make<editor::SignatureItem>(base::Make<ResultContent>(place, result)));
        return signatures;
    }

    std::optional<int> FindParameter(const editor::SignatureItem& signature) const override {
        // Relies on the signature being one that FindSignatures made, since only those are known
        // to carry a ResultContent.
        return base::As<ResultContent>(signature.ContentProvider())->FindParameter(context);
    }

private:
    const CompletionTable& table;
    DotNetContext context;
};

}  // namespace

std::unique_ptr<editor::CallAtCaret> DotNetParameterInfoProvider::FindCall(editor::EditorView& view) const {
    auto context = FindContext(CodeAtCaret(view, table));
    return context ? std::make_unique<Call>(table, *std::move(context)) : nullptr;
}

bool DotNetParameterInfoProvider::BeginsArgument(editor::EditorView& view, char16_t typed) const {
    // The cheap test comes first, so ordinary letters end here and the code at the caret is not
    // examined.
    if (typed != u'(' && typed != u',' && !(typed == u'[' && table.hasSquareIndexes)) return false;
    // The character alone is not enough: the code has to read what stands before the caret as a
    // bracket or a comma too.
    CaretToken kind = CodeAtCaret(view, table).Before();
    return kind == CaretToken::OpenRound || kind == CaretToken::OpenSquare || kind == CaretToken::Comma;
}

}  // namespace veltramond::languages::dotnet
