/*
 * Lets a test write a program with a caret in it and ask what the resolver offers there. SetText
 * takes the caret's mark out of the text and remembers its place; each question then builds a
 * context from the document's current snapshot and that place, so tests may change text, caret or
 * project between two questions.
 */
#pragma once

#include "veltramond/base/unicode.h"
#include "veltramond/editor/view/editor_document.h"
#include "veltramond/languages/python/modules/module_loader.h"
#include "veltramond/languages/python/modules/resolver.h"
#include "veltramond/languages/python/syntax/python_language.h"
#include "veltramond/languages/python/syntax/python_parser.h"

#include <algorithm>
#include <string>
#include <string_view>

namespace veltramond::languages::python {

/// A document of a project. The last | in its text is the caret.
struct ProjectText {
    explicit ProjectText(std::u16string text, PythonVersion version = PythonVersion::Version3)
        : project(base::Make<Project>(version)), language(base::Make<PythonSyntaxLanguage>(version)) {
        // The project is registered with the language before the document gets that language and
        // its first text.
        RegisterProject(*language, project);
        document->SetLanguage(language);
        SetText(std::move(text));
    }

    void SetText(std::u16string text) {
        // Looks for the last bar, since others may be code, as in `def f(x: str | None): x.|`.
        // Without a bar `place` is npos, and the caret goes to the end of the text.
        size_t place = text.rfind(u'|');
        if (place != text.npos) text.erase(place, 1);
        caret = int32_t(std::min(place, text.size()));
        document->SetText(text);
    }

    base::Ref<ResolverResultSet> Resolve(PythonContextKind kind = PythonContextKind::SelfAndSiblings) const {
        auto context = CreateContext({document->CurrentSnapshot(), caret}, kind);
        return context ? python::Resolve(*context, project) : nullptr;
    }
    /// The names that are offered, but for those of `object` and the built-in ones.
    std::string Offered() const {
        std::string names;
        auto set = Resolve();
        for (const auto& result : set->Results()) {
            // Goes by the module that declares the result. An imported module such as `sys`
            // therefore stays in the list, though it is built in. A variable may have no declaring
            // module, so that is checked first.
            bool isBuiltIn = (result.function && result.function->declaringModule->path.starts_with(u"[builtins]/b")) ||
                             (result.type && result.type->declaringModule->path.starts_with(u"[builtins]/b")) ||
                             (result.variable && result.variable->declaringModule &&
                              result.variable->declaringModule->path.starts_with(u"[builtins]/b")) ||
                             result.name.starts_with(u"__");
            if (!isBuiltIn) names += base::ToUtf8(result.name) + " ";
        }
        return names;
    }
    bool Offers(std::u16string_view name) const {
        auto set = Resolve();
        return std::ranges::any_of(set->Results(), [&](const auto& each) { return each.name == name; });
    }

    base::Ref<Project> project;
    base::Ref<PythonSyntaxLanguage> language;
    base::Ref<editor::EditorDocument> document = base::Make<editor::EditorDocument>();
    int32_t caret = 0;
};

}  // namespace veltramond::languages::python
