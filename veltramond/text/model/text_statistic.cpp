/*
 * Formats the value of a figure for the current culture, with two decimals if it holds a double.
 */
#include "veltramond/text/model/text_statistic.h"

#include "veltramond/base/composite_format.h"
#include "veltramond/base/culture.h"

namespace veltramond::text {

std::u16string TextStatistic::StringValue() const {
    return base::FormatValue(value, value.Is<double>() ? u"###,###,##0.00" : u"", base::Culture::Current());
}

}  // namespace veltramond::text
