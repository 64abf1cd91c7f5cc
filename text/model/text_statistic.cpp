/*
 * Formats the value of a statistic for the current culture, a double with two decimals.
 */
#include "text/model/text_statistic.h"

#include "base/composite_format.h"
#include "base/culture.h"

namespace veltramond::text {

std::u16string TextStatistic::StringValue() const {
    return base::FormatValue(value, value.Is<double>() ? u"###,###,##0.00" : u"", base::Culture::Current());
}

}  // namespace veltramond::text
