/*
 * Builds a tag's text from its runtime type name, adding the classification key only if the tag
 * has a non-null classification type.
 */
#include "veltramond/text/lexing/tagging/tag.h"

namespace veltramond::text {

std::u16string TagToString(const base::Object& tag) {
    std::u16string text(tag.GetType().Name());
    const auto* classification = dynamic_cast<const IClassificationTag*>(&tag);
    if (classification && classification->ClassificationType())
        text += u"{Type=" + classification->ClassificationType()->Key() + u"}";
    return text;
}

}  // namespace veltramond::text
