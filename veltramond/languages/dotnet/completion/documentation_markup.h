#pragma once

#include "veltramond/editor/popups/tip_markup.h"
#include "veltramond/languages/dotnet/types/documentation.h"

#include <string>
#include <string_view>

namespace veltramond::languages::dotnet {

/// Makes markup for tips of what documentation says. References become names as the language writes them, code keeps its
/// lines, and what is no XML is shown as it is.
class DocumentationMarkup {
public:
    DocumentationMarkup(const editor::TipMarkup& markup, std::u16string_view typeArgumentsStart,
                        std::u16string_view typeArgumentsEnd)
        : markup(markup), typeArgumentsStart(typeArgumentsStart), typeArgumentsEnd(typeArgumentsEnd) {}

    /// On lines of their own. Nothing where there is nothing to say.
    std::u16string Summary(const Documentation& documentation) const;
    std::u16string Parameter(const Documentation& documentation, std::u16string_view name) const;

    /// "T:System.Collections.Generic.List`1" as `System.Collections.Generic.List<T>`.
    std::u16string FormatReference(std::u16string_view reference) const;

private:
    std::u16string Transform(std::u16string_view xml) const;

    const editor::TipMarkup& markup;
    std::u16string_view typeArgumentsStart;
    std::u16string_view typeArgumentsEnd;
};

}  // namespace veltramond::languages::dotnet
