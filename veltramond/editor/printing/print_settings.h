#pragma once

#include "veltramond/editor/names.h"

#include <string>
#include <vector>

namespace veltramond::platform {
class CanvasPrintDocument;
}

namespace veltramond::editor {

class Corvanta;
class HighlightingStyleRegistry;
class IPrinterViewMarginFactory;

/// What the text of a control looks like on paper. Each page reads it anew.
class PrintSettings : public Object {
    CLASS(PrintSettings, Object)
public:
    /// Of the page's size, in each direction, what is left free at least.
    static constexpr double MarginPercent = 0.075;

    /// Stands above the text of each page.
    std::u16string documentTitle;
    /// Otherwise folded text is printed in full.
    bool areCollapsedOutliningNodesAllowed = false;
    bool areIndentationGuidesVisible = false;
    bool areSquiggleLinesVisible = false;
    bool isDocumentTitleMarginVisible = true;
    bool isLineNumberMarginVisible = false;
    bool isPageNumberMarginVisible = true;
    /// Otherwise everything is black and gray.
    bool isSyntaxHighlightingEnabled = true;
    bool isWhitespaceVisible = false;
    bool isWordWrapGlyphMarginVisible = true;
    /// Null for that of the control.
    Ref<editor::HighlightingStyleRegistry> highlightingStyleRegistry;
    /// Who makes the margins of each page.
    std::vector<Ref<IPrinterViewMarginFactory>> viewMarginFactories;

    PrintSettings();
    ~PrintSettings() override;

    /// Prints what the control's document says when a printer or a preview asks. Text that was never lexed has no colours
    /// yet: await text::WhenLexed first.
    Ref<platform::CanvasPrintDocument> CreatePrintDocument(Corvanta& corvanta);

    /// What these settings ask for.
    Ref<editor::HighlightingStyleRegistry> ResolveHighlightingStyleRegistry(const Corvanta& corvanta) const;
};

}  // namespace veltramond::editor
