#pragma once

#include "veltramond/languages/dotnet/types/binary/metadata.h"

#include <functional>
#include <string>
#include <vector>

namespace veltramond::languages::dotnet {

/// The attributes that say something to an editor.
enum class KnownAttribute : uint8_t {
    None,
    DefaultMember,
    Dynamic,
    EditorBrowsable,
    Extension,
    Obsolete,
    ParamArray,
    StandardModule,
    TupleElementNames,
};

/// Finds the known attributes of types, members and parameters.
class AttributeTable {
public:
    explicit AttributeTable(const Metadata& metadata);

    using Read = std::function<void(KnownAttribute attribute, ByteReader& arguments)>;
    /// The arguments stand behind each other, as ReadText and the numbers of the reader read them.
    void ForEach(Token owner, const Read& read) const;

    static std::string_view ReadText(ByteReader& arguments);

private:
    struct Entry {
        Token owner;
        KnownAttribute attribute;
        uint32_t blob;
    };

    std::vector<Entry> entries;
    const Metadata& metadata;
};

}  // namespace veltramond::languages::dotnet
