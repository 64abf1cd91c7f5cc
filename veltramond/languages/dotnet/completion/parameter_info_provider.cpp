#include "veltramond/languages/dotnet/completion/parameter_info_provider.h"

#include "veltramond/editor/popups/parameter_info_session.h"
#include "veltramond/editor/popups/vessimar_manager.h"
#include "veltramond/editor/view/corvanta.h"
#include "veltramond/editor/view/editor_view_scroller.h"
#include "veltramond/editor/view/selection/editor_view_selection.h"
#include "veltramond/languages/dotnet/completion/code_at_caret.h"
#include "veltramond/languages/dotnet/completion/result_content.h"

namespace veltramond::languages::dotnet {
namespace {

using editor::ParameterInfoSession;

std::optional<DotNetContext> FindCall(const CodeAtCaret& code) {
    auto call = code.Find(DotNetContextKind::ContainingInvocation);
    return call && call->targetExpression ? call : std::nullopt;
}

void MarkParameters(ParameterInfoSession& session, const DotNetContext& call) {
    session.MarkParameters([&](const editor::SignatureItem& item) {
        return base::As<ResultContent>(item.ContentProvider())->FindParameter(call);
    });
}

base::Ref<ParameterInfoSession> FindSession(editor::EditorView& view) {
    auto session = base::As<ParameterInfoSession>(
        view.Corvanta().Vessimar().Sessions().Find(editor::VessimarSessionTypes::ParameterInfo));
    return session && session->IsOpen() && session->View().get() == &view ? session : nullptr;
}

/// Events and fields have no parameters; an indexer does.
bool IsCalled(const ResolverResult& result) {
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

}  // namespace

bool DotNetParameterInfoProvider::RequestSession(editor::EditorView& view) {
    CodeAtCaret code(view, table);
    code.UpdateTree(view);
    auto call = FindCall(code);
    if (!call) return false;
    auto place = base::Make<ResolvedPlace>(view, table, *call);
    auto session = base::Make<ParameterInfoSession>();
    for (const ResolverResult& result : place->Results())
        if (IsCalled(result))
            session->Items().Add(base::Make<editor::SignatureItem>(base::Make<ResultContent>(place, result)));
    if (session->Items().Count() == 0) return false;
    MarkParameters(*session, *call);
    view.Scroller().ScrollToCaret();
    session->Open(view, call->initializationSnapshotRange->TextRange());
    return session->IsOpen();
}

void DotNetParameterInfoProvider::NotifyDocumentTextChanged(editor::Corvanta& corvanta,
                                                            editor::EditorSnapshotChangedEventArgs& arguments) {
    auto typed = !arguments.handled && arguments.IsTypedIn(corvanta) ? arguments.TypedText() : std::nullopt;
    if (!typed) return;
    // The closing bracket may have come with it.
    bool isOpening = *typed == u"(" || (table.hasSquareIndexes && *typed == u"[");
    if (!isOpening && *typed != u",") return;
    auto& view = *corvanta.ActiveView();
    CaretToken kind = CodeAtCaret(view, table).Before();
    if (kind != CaretToken::OpenRound && kind != CaretToken::OpenSquare && kind != CaretToken::Comma) return;
    auto session = FindSession(view);
    // With one more argument, another signature may fit better. One that the user has chosen stays.
    if (!session || (!isOpening && !session->HasSelectionChanged())) RequestSession(view);
}

void DotNetParameterInfoProvider::NotifySelectionChanged(editor::EditorView& view,
                                                         const editor::EditorViewSelectionEventArgs&) {
    auto session = FindSession(view);
    if (!session) return;
    auto call = FindCall(CodeAtCaret(view, table));
    bool isSameCall = call && call->initializationSnapshotRange->StartOffset() == session->SnapshotRange().StartOffset();
    if (isSameCall) return MarkParameters(*session, *call);
    session->Close(true);
    if (call) RequestSession(view);
}

}  // namespace veltramond::languages::dotnet
