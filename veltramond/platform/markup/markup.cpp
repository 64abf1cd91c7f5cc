/*
 * Reads markup text into new objects or into an existing dictionary, and remembers for each class
 * which property takes its content.
 */
#include "veltramond/platform/markup/markup.h"

#include "veltramond/platform/markup/markup_reader.h"
#include "veltramond/platform/register_types.h"

namespace veltramond::platform {

static std::unordered_map<const Type*, std::u16string_view>& ContentProperties() {
    // Made at the first call, so it is ready however early a class registers. The names are views,
    // whose text must outlive the table.
    static std::unordered_map<const Type*, std::u16string_view> properties;
    return properties;
}

void Markup::SetContentProperty(const Type& type, std::u16string_view name) {
    ContentProperties()[&type] = name;
}

std::u16string_view Markup::ContentProperty(const Type& type) {
    // Goes from the class up to its bases: the nearest entry wins, and a class without one
    // inherits.
    for (const Type* each = &type; each; each = each->BaseType()) {
        auto entry = ContentProperties().find(each);
        if (entry != ContentProperties().end()) return entry->second;
    }
    return {};
}

void Markup::ReadResources(std::string_view text, std::u16string file, ResourceDictionary& into) {
    base::XmlReader xml(text, std::move(file));
    xml.Read();
    if (xml.Name().localName != u"ResourceDictionary") xml.Fail(u"A ResourceDictionary was expected.");
    // The dictionary must already be owned by a Ref, or shared_from_this throws.
    MarkupReader::ReadDictionary(xml, std::static_pointer_cast<ResourceDictionary>(into.shared_from_this()), {});
    xml.Read();
}

Ref<Object> Markup::Build(std::string_view text, std::u16string file) {
    LinkedLibrary::RegisterAll();
    base::XmlReader xml(text, std::move(file));
    xml.Read();
    auto root = MarkupReader(xml, {}).ReadResource().Object();
    xml.Read();  // nothing may follow
    return root;
}

}  // namespace veltramond::platform
