/*
 * Keeps what the margins of a printed page have in common and makes the default set of them for a
 * view.
 */
#include "veltramond/editor/printing/printer_view_margin.h"

#include "veltramond/editor/printing/printer_margins.h"

namespace veltramond::editor {

PrinterViewMargin::PrinterViewMargin(PrinterView& view, std::u16string_view key, PrinterViewMarginPlacement placement,
                                     std::vector<text::Ordering> orderings)
    : view(view), key(key), placement(placement), orderings(std::move(orderings)) {}

void PrinterViewMargin::OnConstructed() {
    Control::OnConstructed();
    // Called here and not in the constructor, where a virtual call would reach the empty base
    // version instead of the derived margin's own.
    UpdateVisibility();
}

void PrinterViewMargin::SetIsVisible(bool value) {
    SetVisibility(value ? platform::Visibility::Visible : platform::Visibility::Collapsed);
}

std::vector<Ref<PrinterViewMargin>> DefaultPrinterViewMarginFactory::CreateMargins(PrinterView& view) {
    return {Make<PrinterDocumentTitleMargin>(view), Make<PrinterLineNumberMargin>(view), Make<PrinterPageNumberMargin>(view),
            Make<PrinterWordWrapGlyphMargin>(view)};
}

}  // namespace veltramond::editor
