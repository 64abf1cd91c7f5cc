/*
 * Formats by the current culture, then takes out the blank before a percent sign, be it a plain,
 * no-break or narrow no-break space.
 */
#include "veltramond/charts/percentage_text.h"

#include "veltramond/base/composite_format.h"
#include "veltramond/base/culture.h"

namespace veltramond::charts {

std::u16string FormatPercentage(std::u16string_view format, std::initializer_list<Value> arguments) {
    std::u16string text = base::FormatComposite(format, arguments, base::Culture::Current());
    constexpr std::u16string_view Blanks = u" \u00A0\u202F";
    // Begins at 1, so that there is a character before the sign to look at.
    for (size_t sign = 1; (sign = text.find(u'%', sign)) != text.npos; ++sign) {
        // Stepping back first leaves the index on the sign after the removal: in "5 %" it goes
        // from 2 to 1, and the loop goes on behind the sign in "5%".
        if (Blanks.find(text[sign - 1]) != Blanks.npos) text.erase(--sign, 1);
    }
    return text;
}

}  // namespace veltramond::charts
