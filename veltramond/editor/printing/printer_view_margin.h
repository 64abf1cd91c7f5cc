#pragma once

#include "veltramond/editor/names.h"
#include "veltramond/platform/elements/control.h"
#include "veltramond/text/model/ordering.h"

#include <string>
#include <vector>

namespace veltramond::editor {

class PrinterView;
class TextViewDrawContext;

/// On which side of the text.
enum class PrinterViewMarginPlacement { Left = 0, Top = 1, Right = 2, Bottom = 3 };

namespace PrinterViewMarginKeys {
inline constexpr std::u16string_view DocumentTitle = u"Document Title";
inline constexpr std::u16string_view LineNumber = u"Line Number";
inline constexpr std::u16string_view PageNumber = u"Page Number";
inline constexpr std::u16string_view WordWrapGlyph = u"Word-Wrap Glyph";
}  // namespace PrinterViewMarginKeys

/// A strip beside the text of a page. Its style says how it looks, and it draws itself onto the page.
class PrinterViewMargin : public platform::Control, public text::IKeyedObject, public text::IOrderable {
    CLASS(PrinterViewMargin, platform::Control)
public:
    PrinterView& View() const { return view; }
    const std::u16string& Key() const override { return key; }
    const std::vector<text::Ordering>& Orderings() const override { return orderings; }
    PrinterViewMarginPlacement Placement() const { return placement; }

    /// The context's bounds are those of the margin.
    virtual void Draw(TextViewDrawContext& /*context*/) {}
    /// The print settings say whether the margin is shown.
    virtual void UpdateVisibility() {}

protected:
    PrinterViewMargin(PrinterView& view, std::u16string_view key, PrinterViewMarginPlacement placement,
                      std::vector<text::Ordering> orderings = {});
    void OnConstructed() override;
    void SetIsVisible(bool value);

private:
    PrinterView& view;
    std::u16string key;
    PrinterViewMarginPlacement placement;
    std::vector<text::Ordering> orderings;
};

/// Makes the margins of each page: print settings have a list of these.
class IPrinterViewMarginFactory {
    INTERFACE(IPrinterViewMarginFactory)
public:
    virtual ~IPrinterViewMarginFactory() = default;
    virtual std::vector<Ref<PrinterViewMargin>> CreateMargins(PrinterView& view) = 0;
};

/// Title, line numbers, page number, and marks at lines that go on in the next row.
class DefaultPrinterViewMarginFactory final : public Object, public IPrinterViewMarginFactory {
    CLASS(DefaultPrinterViewMarginFactory, Object)
public:
    std::vector<Ref<PrinterViewMargin>> CreateMargins(PrinterView& view) override;
};

}  // namespace veltramond::editor
