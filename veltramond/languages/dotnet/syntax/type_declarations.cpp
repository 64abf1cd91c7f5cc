/*
 * Reads the text out of a documentation comment and tells whether a class stands for a VB module.
 */
#include "veltramond/languages/dotnet/syntax/type_declarations.h"

#include <algorithm>

namespace veltramond::languages::dotnet {

std::u16string DocumentationComment::Text() const {
    const std::u16string source = SourceText();
    // The comment's own start gives the delimiter, `///` or `'''`, so the language need not be
    // known.
    const auto delimiter = std::u16string_view(source).substr(0, 3);
    std::u16string text;
    for (std::u16string_view rest = source; !rest.empty();) {
        size_t lineEnd = rest.find(u'\n');
        std::u16string_view line = rest.substr(0, lineEnd);
        line.remove_prefix(std::min(line.find_first_not_of(u" \t"), line.size()));
        // On a last line without a break, npos + 1 would be 0 and the loop would not end.
        rest.remove_prefix(lineEnd == rest.npos ? rest.size() : lineEnd + 1);
        // Other lines may stand in between.
        if (line.starts_with(delimiter)) text.append(line.substr(delimiter.size())).append(u"\n");
    }
    return text;
}

bool ClassDeclaration::IsStandardModule() const {
    if (!Has(modifiers, Modifiers::Final)) return false;
    // The first attribute whose type has a name decides; later ones are not looked at.
    for (const AttributeSection* section : attributeSections)
        for (const Attribute* attribute : section->attributes)
            if (attribute->type && !attribute->type->identifiers.empty())
                return attribute->type->identifiers.back()->text == u"StandardModuleAttribute";
    return false;
}

}  // namespace veltramond::languages::dotnet
