#pragma once

#include "veltramond/base/atomic_ref.h"
#include "veltramond/base/object.h"
#include "veltramond/languages/dotnet/types/documentation_key.h"

#include <filesystem>
#include <optional>
#include <string>
#include <string_view>
#include <unordered_map>

namespace veltramond::languages::dotnet {

class ProjectModel;

/// What a type or a member says about itself, in XML. Texts that are no XML answer nothing.
class Documentation {
public:
    /// The content of a documentation comment, or of an entry in a documentation file.
    explicit Documentation(std::u16string content) : content(std::move(content)) {}

    const std::u16string& Content() const { return content; }
    /// With its markup.
    std::u16string Summary() const { return Find(u"summary", {}); }
    std::u16string Parameter(std::u16string_view name) const {
        return name.empty() ? std::u16string() : Find(u"param", name);
    }

private:
    std::u16string Find(std::u16string_view element, std::u16string_view name) const;

    std::u16string content;
};

/// The documentation file of an assembly, as compilers write it. Only the places of its entries are kept in memory. They are
/// searched in the background, at first and whenever the file has changed: until then there is no documentation.
class DocumentationFile final : public base::Object {
public:
    explicit DocumentationFile(std::filesystem::path path) : path(std::move(path)) {}

    std::optional<Documentation> Find(std::u16string_view key);

protected:
    void OnConstructed() override { Update(); }

private:
    struct Place {
        size_t start;
        size_t size;
    };
    struct Index {
        std::filesystem::file_time_type writeTime;
        uintmax_t size = 0;
        std::unordered_map<std::string, Place> places;
    };

    /// Whether the index is that of the file as it is.
    bool Update();
    static base::Ref<const Index> MakeIndex(const std::filesystem::path& path, Index index);

    std::filesystem::path path;
    base::AtomicRef<const Index> index;
};

/// From the comment of a definition, or from the documentation file of its assembly.
std::optional<Documentation> FindDocumentation(const ProjectModel& model, const TypeDefinition& type);
std::optional<Documentation> FindDocumentation(const ProjectModel& model, const TypeMemberDefinition& member);

}  // namespace veltramond::languages::dotnet
