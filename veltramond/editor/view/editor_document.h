#pragma once

#include "veltramond/editor/names.h"
#include "veltramond/editor/outlining/outlining_mode.h"
#include "veltramond/text/model/code_document.h"

#include <memory>
#include <optional>
#include <string>

namespace veltramond::editor {

class IndicatorManager;
class OutliningManager;

/// What the document removes from inserted text by itself.
enum class WhitespaceTrimModes { None = 0, TrailingOnPaste = 1, TrailingOnTextReplacement = 2 };
constexpr bool Has(WhitespaceTrimModes set, WhitespaceTrimModes mode) {
    return (static_cast<int>(set) & static_cast<int>(mode)) != 0;
}

/// The document that editors show. Any number of controls may show it at once; it knows none of them.
class EditorDocument : public text::CodeDocument {
    CLASS(EditorDocument, text::CodeDocument)
public:
    EditorDocument();
    ~EditorDocument() override;

    /// With a carriage return and a line feed between the lines. To replace the text as a user does, so that it can be
    /// undone: `SetText(TextChangeTypes::TextReplacement, text)`.
    std::u16string Text() const { return CurrentSnapshot()->Text(); }

    /// The number that the first line shows.
    int32_t LineNumberOrigin() const { return lineNumberOrigin; }
    void SetLineNumberOrigin(int32_t value) { SetProperty(lineNumberOrigin, value, u"LineNumberOrigin"); }

    editor::WhitespaceTrimModes WhitespaceTrimModes() const { return whitespaceTrimModes; }
    void SetWhitespaceTrimModes(editor::WhitespaceTrimModes value) { whitespaceTrimModes = value; }

    /// Who says what can be folded.
    editor::OutliningMode OutliningMode() const { return outliningMode; }
    void SetOutliningMode(editor::OutliningMode value);
    /// The regions that can be folded.
    const Ref<editor::OutliningManager>& OutliningManager() const { return outliningManager; }
    /// Bookmarks, breakpoints and the like.
    editor::IndicatorManager& IndicatorManager() { return *indicatorManager; }

protected:
    void OnConstructed() override;
    std::optional<std::u16string> GetTextReplacementInsertText(const text::TextChangeOperation& operation) override;

private:
    int32_t lineNumberOrigin = 1;
    editor::WhitespaceTrimModes whitespaceTrimModes = editor::WhitespaceTrimModes::None;
    editor::OutliningMode outliningMode = editor::OutliningMode::Default;
    Ref<editor::OutliningManager> outliningManager;
    std::unique_ptr<editor::IndicatorManager> indicatorManager;
};

}  // namespace veltramond::editor

FLAGS(veltramond::editor::WhitespaceTrimModes, u"WhitespaceTrimModes", {u"None", 0}, {u"TrailingOnPaste", 1},
      {u"TrailingOnTextReplacement", 2})
