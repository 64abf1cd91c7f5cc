/*
 * Turns the colors of a text into one string that a test can compare. The text goes into a new
 * document of the given language, and the tagger reports its ranges for the whole snapshot to a
 * callback that appends them in the order they come.
 */
#pragma once

#include "veltramond/base/unicode.h"
#include "veltramond/editor/view/editor_document.h"
#include "veltramond/languages/web/javascript/token_tagger.h"

#include <string>

namespace veltramond::languages::javascript {

/// "if=Keyword a=Identifier " for each part of a text that has a colour of its own.
inline std::string DescribeColors(const base::Ref<text::SyntaxLanguage>& language, std::u16string_view text) {
    auto document = base::Make<editor::EditorDocument>();
    document->SetLanguage(language);
    document->SetText(text);
    auto tagger = base::Make<JavaScriptTokenTagger>(document, JavaScriptClassificationTypes());
    std::string colors;
    auto collect = [&](const text::TagSnapshotRange<text::IClassificationTag>& range) {
        colors += base::ToUtf8(range.snapshotRange.GetText(text::LineTerminator::Newline)) + "=" +
                  base::ToUtf8(range.tag->ClassificationType()->Key()) + " ";
        return true;
    };
    text::NormalizedTextSnapshotRangeCollection all(document->CurrentSnapshot()->SnapshotRange());
    // The callback writes to a local by reference, so the result is complete only because the tags
    // are delivered before this call returns.
    tagger->GetTags({all}, text::TagSink<text::IClassificationTag>(collect));
    return colors;
}

}  // namespace veltramond::languages::javascript
