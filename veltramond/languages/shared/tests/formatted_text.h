#pragma once

#include "veltramond/editor/view/editor_document.h"
#include "veltramond/text/model/text_formatter.h"
#include "veltramond/text/model/text_position_range_collection.h"

#include <optional>
#include <string>

namespace veltramond::languages {

/// What a formatter makes of a text, or of a selected range of it, with two blanks for each level.
inline std::u16string FormatText(const text::ITextFormatter& formatter, std::u16string_view text,
                                 std::optional<text::TextRange> selection) {
    auto document = base::Make<editor::EditorDocument>();
    document->SetTabSize(2);
    document->SetAutoConvertTabsToSpaces(true);
    document->SetText(text);
    auto snapshot = document->CurrentSnapshot();
    auto range = snapshot->TextRangeToPositionRange(selection.value_or(text::TextRange(0)));
    formatter.Format(snapshot, *text::TextPositionRange::CreateCollection(range, false),
                     selection ? text::TextFormatMode::Ranges : text::TextFormatMode::All);
    return document->CurrentSnapshot()->GetText(text::LineTerminator::Newline);
}

}  // namespace veltramond::languages
