/*
 * Gives classification types a diagnostic text and supplies the standard ones. Each accessor makes
 * its type at the first call and returns that same instance from then on.
 */
#include "veltramond/text/model/classification_type.h"

#include "veltramond/text/model/string_resources.h"

namespace veltramond::text {

std::u16string ClassificationType::ToString() const {
    return std::u16string(GetType().Name()) + u"[" + key + u"]";
}

// The name serves twice: Comment becomes the key u"Comment", as the empty u"" makes the joined
// literal UTF-16, and completes the resource name UIClassificationTypeComment.
#define STANDARD_TYPE(Name)                                                                               \
    const ClassificationTypes::Type& ClassificationTypes::Name() {                                        \
        static const Type type =                                                                          \
            base::Make<ClassificationType>(u"" #Name, SR::GetString(SRName::UIClassificationType##Name)); \
        return type;                                                                                      \
    }

STANDARD_TYPE(Comment)
STANDARD_TYPE(CompilerError)
STANDARD_TYPE(Identifier)
STANDARD_TYPE(Keyword)
STANDARD_TYPE(Number)
STANDARD_TYPE(OtherError)
STANDARD_TYPE(PreprocessorKeyword)
STANDARD_TYPE(ReadOnlyRegion)
STANDARD_TYPE(String)
STANDARD_TYPE(SyntaxError)
STANDARD_TYPE(Warning)

}  // namespace veltramond::text
