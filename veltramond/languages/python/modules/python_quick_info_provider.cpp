/*
 * Shows a tip for the name at an offset: GetContext makes a context only where there is a word,
 * and Open resolves that context and shows the first result in a session.
 */
#include "veltramond/languages/python/modules/python_quick_info_provider.h"

#include "veltramond/editor/popups/quick_info_session.h"
#include "veltramond/editor/view/corvanta.h"

namespace veltramond::languages::python {

PythonQuickInfoProvider::PythonQuickInfoProvider(base::Ref<const Project> project)
    : QuickInfoProvider(u"Python",
                        {{u"CollapsedRegion", text::OrderPlacement::After}, {u"SquiggleTag", text::OrderPlacement::After}}),
      project(std::move(project)) {}

base::Value PythonQuickInfoProvider::GetContext(editor::EditorView& view, int32_t offset) {
    auto context = CreateContext({view.CurrentSnapshot(), offset}, PythonContextKind::Self);
    // An empty value stands for no context. An empty word must not get through, since ResultList
    // takes it as a wish for all names and Open would show the first of them.
    return context && !context->word.empty() ? base::Value(*std::move(context)) : base::Value();
}

bool PythonQuickInfoProvider::Open(editor::EditorView& view, const PythonContext& context) {
    auto set = Resolve(context, project);
    // The call of front() below needs at least one result.
    if (set->Results().empty()) return false;
    editor::TipMarkup markup(view.ReadableStyles(), view.DefaultFont().family);
    // Results come nearest first, so the front one is what the name means at this place.
    ResultContent content(set, set->Results().front(), std::move(markup), docstrings);
    auto session = base::Make<editor::QuickInfoSession>();
    session->SetContext(base::Value(context));
    session->SetContent(base::Value(content.GetContent()));
    session->Open(view, context.initializationRange.TextRange());
    return session->IsOpen();
}

}  // namespace veltramond::languages::python
