#pragma once

#include "veltramond/editor/editing/delimiter_auto_completer.h"
#include "veltramond/languages/dotnet/editing/indent_provider.h"
#include "veltramond/languages/dotnet/editing/navigable_symbols.h"
#include "veltramond/languages/dotnet/editing/outlining.h"
#include "veltramond/languages/dotnet/editing/text_formatter.h"

namespace veltramond::languages::dotnet {

class DotNetSyntaxLanguage;

/// What the services for layout, folds and symbols know of their language.
struct EditingTable {
    const LayoutRules& layout;
    const IndentRules& indentation;
    FoldedPart foldedPart;
    const SymbolNotation& notation;
    editor::DelimiterAutoCompleter::Settings completedBrackets;
    /// Whether a quote may begin the token.
    bool (*isText)(int32_t tokenId);
    /// Whether one more quote behind the text before the reader would be a sign of that text.
    bool (*doublesQuotes)(text::TextSnapshotReader& behindText);
    /// Whether a backslash in the text takes the next quote with it.
    bool (*hasEscapes)(int32_t tokenId);
};
extern const EditingTable CSharpEditing;
extern const EditingTable VBEditing;

/// Adds the services to a language that has its lexer and its parser.
void RegisterEditingServices(DotNetSyntaxLanguage& language, const EditingTable& table);

}  // namespace veltramond::languages::dotnet
