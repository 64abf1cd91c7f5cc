/*
 * Writes a range as text, such as {Min=2,Max=5}, and checks an index against both ends before it
 * reaches the vector, whose own operator[] checks nothing.
 */
#include "veltramond/text/model/range_collection.h"

#include "veltramond/base/errors.h"
#include "veltramond/base/number_text.h"

namespace veltramond::text {

std::u16string Range::ToString() const {
    return u"{Min=" + base::ToText(min) + u",Max=" + base::ToText(max) + u"}";
}

const Range& RangeCollection::operator[](int32_t index) const {
    if (index < 0 || index >= Count()) throw base::ArgumentOutOfRangeException(u"index");
    return ranges[index];
}

}  // namespace veltramond::text
