/*
 * Finds the XML documentation of a definition, first in its own comment and then in the file
 * beside its assembly. For the file, the definition is turned into a key, the key is looked up in
 * an index of byte ranges, and only that range is read. The index is built on the thread pool and
 * is replaced as a whole, so readers see either the old or the new one.
 */
#include "veltramond/languages/dotnet/types/documentation.h"

#include "veltramond/base/errors.h"
#include "veltramond/base/files.h"
#include "veltramond/base/task.h"
#include "veltramond/base/unicode.h"
#include "veltramond/base/xml_check.h"
#include "veltramond/base/xml_reader.h"
#include "veltramond/languages/dotnet/types/binary/binary_assembly.h"
#include "veltramond/languages/dotnet/types/project_model.h"

#include <fstream>

namespace veltramond::languages::dotnet {
namespace {

/// What stands between the tags of an element.
std::string_view ContentOf(std::string_view element) {
    // Holds the open quotation mark, so that a '>' inside an attribute value does not end the tag.
    char quote = 0;
    for (size_t i = 0; i < element.size(); ++i) {
        char unit = element[i];
        if (quote) {
            if (unit == quote) quote = 0;
        } else if (unit == '"' || unit == '\'') {
            quote = unit;
        } else if (unit == '>') {
            size_t end = element.rfind("</");
            // In `<summary>Hi</summary>` the tag ends at 8 and the closing one starts at 11, which
            // leaves two characters from 9. A self-closing element has no content.
            return element[i - 1] == '/' || end == element.npos || end < i ? "" : element.substr(i + 1, end - i - 1);
        }
    }
    return {};
}

}  // namespace

std::u16string Documentation::Find(std::u16string_view element, std::u16string_view name) const {
    try {
        // A comment may have several elements side by side, while XML wants a single root.
        std::string document = base::CheckXml("<doc>" + base::ToUtf8(content) + "</doc>");
        base::XmlReader reader(document);
        reader.Read();
        int depth = reader.Depth();
        while (reader.Read() != base::XmlReader::Piece::End) {
            if (reader.Current() != base::XmlReader::Piece::Element) continue;
            // An empty name accepts the first element of that kind, which is how Summary asks.
            if (reader.Name().localName != element || (!name.empty() && reader.Attribute(u"name") != name)) {
                reader.SkipTo(depth + 1);
                continue;
            }
            return std::u16string(base::Trim(base::FromUtf8(ContentOf(reader.ReadRaw()))));
        }
    } catch (const base::MarkupException&) {
        // People write "a < b" in their comments.
    }
    return {};
}

bool DocumentationFile::Update() {
    std::error_code error;
    // With an error code these calls do not throw. For a missing file they return fixed values,
    // which match again next time, so the search is not repeated on every call.
    Index now{std::filesystem::last_write_time(path, error), std::filesystem::file_size(path, error), {}};
    auto known = index.Load();
    // This also holds while the background job runs, because the placeholder has the same time and
    // size. Find then simply meets an empty index.
    if (known && known->writeTime == now.writeTime && known->size == now.size) return true;
    // An empty one says that somebody is at work.
    index.Store(base::Make<Index>(now));
    // The reference keeps this object alive until the job ends. The stamp was taken before
    // reading, so a later change of the file shows as a difference.
    base::RunOnThreadPool([self = RefTo(this), now] { self->index.Store(MakeIndex(self->path, now)); }).Forget();
    return false;
}

base::Ref<const DocumentationFile::Index> DocumentationFile::MakeIndex(const std::filesystem::path& path, Index index) {
    std::string text;
    try {
        text = base::ReadFile(path);
    } catch (const base::InputOutputException&) {
        // Most assemblies have no such file.
    }
    constexpr std::string_view Start = "<member name=", End = "</member>";
    for (size_t place = text.find(Start); place != text.npos; place = text.find(Start, place)) {
        place += Start.size();
        // The place is now at the opening quotation mark, and the same character is sought as its
        // end, so both kinds of quotes work.
        size_t nameEnd = place < text.size() ? text.find(text[place], place + 1) : text.npos;
        // A search that starts at npos gives npos again, so the one check of the end covers every
        // failure before it.
        size_t start = text.find('>', nameEnd), end = text.find(End, start);
        if (end == text.npos) break;
        // Of entries with the same name the first is kept. The offsets count bytes, as Find seeks
        // with them in the binary file.
        index.places.try_emplace(text.substr(place + 1, nameEnd - place - 1), Place{start + 1, end - start - 1});
    }
    return base::Make<Index>(std::move(index));
}

std::optional<Documentation> DocumentationFile::Find(std::u16string_view key) {
    if (!Update()) return std::nullopt;
    auto known = index.Load();
    auto place = known->places.find(base::ToUtf8(key));
    if (place == known->places.end() || place->second.size == 0) return std::nullopt;
    std::string content(place->second.size, '\0');
    std::ifstream file(path, std::ios::binary);
    file.seekg(std::streamoff(place->second.start));
    // The file may have become shorter since it was indexed, and a partial entry is not returned.
    if (!file.read(content.data(), std::streamsize(content.size()))) return std::nullopt;
    return Documentation(base::FromUtf8(content));
}

namespace {

template <class Definition>
std::optional<Documentation> Find(const ProjectModel& model, const Definition& definition,
                                  const AssemblyName* assemblyName) {
    if (!definition.documentationComment.empty()) return Documentation(std::u16string(definition.documentationComment));
    for (const auto& assembly : model.Assemblies()) {
        // Compares addresses and not contents, so the definition must point at the very name
        // object of the loaded assembly. Null matches none.
        if (&assembly->Name() != assemblyName) continue;
        const auto* binary = dynamic_cast<const BinaryAssembly*>(assembly.get());
        if (binary && binary->Documentation()) return binary->Documentation()->Find(GetDocumentationKey(definition));
    }
    return std::nullopt;
}

}  // namespace

std::optional<Documentation> FindDocumentation(const ProjectModel& model, const TypeDefinition& type) {
    return Find(model, type, type.assemblyName);
}

std::optional<Documentation> FindDocumentation(const ProjectModel& model, const TypeMemberDefinition& member) {
    // The key must be made from the parameter types as declared, not from those with type
    // arguments put in.
    const TypeMemberDefinition& declared = member.Declared();
    return Find(model, declared, declared.declaringType ? declared.declaringType->assemblyName : nullptr);
}

}  // namespace veltramond::languages::dotnet
