/*
 * Declares the quick info provider for Python, which makes a context from an offset and opens a
 * tip from that context, using the project and docstring mode it keeps.
 */
#pragma once

#include "veltramond/editor/popups/quick_info_provider.h"
#include "veltramond/languages/python/modules/result_content.h"

namespace veltramond::languages::python {

/// Says what the name under the pointer stands for.
class PythonQuickInfoProvider final : public editor::QuickInfoProvider<PythonContext> {
    CLASS(PythonQuickInfoProvider, editor::QuickInfoProvider<PythonContext>)
public:
    explicit PythonQuickInfoProvider(base::Ref<const Project> project);

    PythonDocstringDisplayMode DocstringDisplayMode() const { return docstrings; }
    void SetDocstringDisplayMode(PythonDocstringDisplayMode value) { docstrings = value; }

    using QuickInfoProviderBase::GetContext;
    // The using line above keeps the other GetContext overloads of the base visible, which this
    // override would otherwise hide.
    base::Value GetContext(editor::EditorView& view, int32_t offset) override;

protected:
    bool Open(editor::EditorView& view, const PythonContext& context) override;

private:
    base::Ref<const Project> project;
    // Read when a tip is opened, so a change counts from the next Open.
    PythonDocstringDisplayMode docstrings = PythonDocstringDisplayMode::Summary;
};

}  // namespace veltramond::languages::python
