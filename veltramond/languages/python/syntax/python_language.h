#pragma once

#include "veltramond/languages/python/syntax/python_version.h"
#include "veltramond/text/model/syntax_language.h"

namespace veltramond::languages::python {

/// Python with all that the editor does for it. One object serves all documents, which can import each other. What else they
/// can import is told by a project of one's own: see RegisterProject.
class PythonSyntaxLanguage : public text::SyntaxLanguage {
    CLASS(PythonSyntaxLanguage, text::SyntaxLanguage)
public:
    explicit PythonSyntaxLanguage(PythonVersion version = PythonVersion::Version3);

    PythonVersion Version() const { return version; }

private:
    const PythonVersion version;
};

}  // namespace veltramond::languages::python
