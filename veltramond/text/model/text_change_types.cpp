/*
 * Finds the readable name of a kind of change; without its own description, Cut is looked up as
 * UITextChangeTypeCut.
 */
#include "veltramond/text/model/text_change_types.h"

#include "veltramond/text/model/string_resources.h"

namespace veltramond::text {

std::u16string TextChangeType::Description() const {
    if (!description.empty()) return std::u16string(description);
    return SR::Table().GetString(u"UITextChangeType" + std::u16string(key));
}

}  // namespace veltramond::text
