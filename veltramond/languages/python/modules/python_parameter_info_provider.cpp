/*
 * Finds the Python call around the caret and turns each function it may reach into a signature for
 * the parameter tip. FindCall builds a context from the caret, the Call it returns resolves that
 * context when signatures are asked for, and the ResultContent behind a signature then says which
 * parameter the caret is at.
 */
#include "veltramond/languages/python/modules/python_parameter_info_provider.h"

#include "veltramond/editor/popups/parameter_info_session.h"
#include "veltramond/editor/view/editor_view.h"
#include "veltramond/editor/view/selection/editor_view_selection.h"

namespace veltramond::languages::python {

class PythonParameterInfoProvider::Call final : public editor::CallAtCaret {
public:
    Call(const PythonParameterInfoProvider& provider, PythonContext context)
        : provider(provider), context(std::move(context)) {}

    text::TextRange TextRange() const override { return context.initializationRange.TextRange(); }

    std::vector<base::Ref<editor::SignatureItem>> FindSignatures(editor::EditorView& view) const override {
        std::vector<base::Ref<editor::SignatureItem>> signatures;
        auto set = Resolve(context, provider.project);
        editor::TipMarkup markup(view.ReadableStyles(), view.DefaultFont().family);
        for (const auto& result : set->Results()) {
            // The set goes along with each result, because results are views and pointers that
            // live no longer than the set.
            auto content = base::Make<ResultContent>(set, result, markup, provider.docstrings);
            signatures.push_back(base::Make<editor::SignatureItem>(std::move(content)));
        }
        return signatures;
    }

    std::optional<int> FindParameter(const editor::SignatureItem& signature) const override {
        // The cast relies on FindSignatures having put a ResultContent in each item, so only
        // signatures made there may come in.
        return base::As<ResultContent>(signature.ContentProvider())->FindParameter(context);
    }

private:
    // A plain reference: the provider must outlive each call that it hands out.
    const PythonParameterInfoProvider& provider;
    PythonContext context;
};

std::unique_ptr<editor::CallAtCaret> PythonParameterInfoProvider::FindCall(editor::EditorView& view) const {
    auto context =
        CreateContext({view.CurrentSnapshot(), view.Selection().EndOffset()}, PythonContextKind::ContainingInvocation);
    // With an empty target, Resolve would collect plain names instead of called functions, so such
    // a call counts as none.
    if (!context || context->target.empty()) return nullptr;
    return std::make_unique<Call>(*this, *std::move(context));
}

}  // namespace veltramond::languages::python
