/*
 * Ties the editor's parameter tip to the Python resolver: the provider keeps the project and the
 * docstring mode, and the calls it hands out read both from it.
 */
#pragma once

#include "veltramond/editor/popups/parameter_info_provider.h"
#include "veltramond/languages/python/modules/result_content.h"

namespace veltramond::languages::python {

/// Shows the parameters of the call that is being typed.
class PythonParameterInfoProvider final : public editor::CaretParameterInfoProvider {
    CLASS(PythonParameterInfoProvider, editor::CaretParameterInfoProvider)
public:
    explicit PythonParameterInfoProvider(base::Ref<const Project> project)
        : editor::CaretParameterInfoProvider(u"Python"), project(std::move(project)) {}

    PythonDocstringDisplayMode DocstringDisplayMode() const { return docstrings; }
    void SetDocstringDisplayMode(PythonDocstringDisplayMode value) { docstrings = value; }

protected:
    std::unique_ptr<editor::CallAtCaret> FindCall(editor::EditorView& view) const override;

private:
    // Nested, so that it can read the private project and docstring mode.
    class Call;

    base::Ref<const Project> project;
    // Read each time signatures are built; Summary ends a docstring at its first blank line.
    PythonDocstringDisplayMode docstrings = PythonDocstringDisplayMode::Summary;
};

}  // namespace veltramond::languages::python
