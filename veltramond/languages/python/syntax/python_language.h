#pragma once

#include "veltramond/languages/python/syntax/python_version.h"
#include "veltramond/text/model/syntax_language.h"

namespace veltramond::languages::python {

/// Python with all that the editor does for it without knowing other modules. One object serves all documents.
class PythonSyntaxLanguage : public text::SyntaxLanguage {
    CLASS(PythonSyntaxLanguage, text::SyntaxLanguage)
public:
    explicit PythonSyntaxLanguage(PythonVersion version = PythonVersion::Version3);

    PythonVersion Version() const { return version; }

private:
    const PythonVersion version;
};

}  // namespace veltramond::languages::python
