#include "veltramond/editor/highlighting/syntax_language_definition_serializer.h"

#include "veltramond/editor/highlighting/language_definition_reader.h"
#include "veltramond/editor/string_resources.h"

namespace veltramond::editor {

SyntaxLanguageDefinitionSerializer::SyntaxLanguageDefinitionSerializer(Ref<HighlightingStyleRegistry> registry)
    : registry(std::move(registry)) {}

void SyntaxLanguageDefinitionSerializer::InitializeFromStream(const Ref<text::SyntaxLanguage>& language,
                                                              std::string_view stream, std::u16string fileName) const {
    if (!language) throw base::ArgumentNullException(u"language");
    try {
        LanguageDefinitionContext context{registry, {{stream.data(), nullptr}}};
        LanguageDefinitionReader(context, stream, std::move(fileName)).ReadInto(language);
    } catch (const base::MarkupException& failure) {
        throw base::ArgumentException(u"stream",
                                      SR::GetString(SRName::ExInvalidLanguageDefinitionStream, {failure.Message()}),
                                      std::current_exception());
    }
}

}  // namespace veltramond::editor
