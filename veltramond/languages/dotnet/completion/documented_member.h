#pragma once

#include "veltramond/text/model/text_snapshot_range.h"

#include <optional>
#include <string>
#include <vector>

namespace veltramond::languages::dotnet {

/// The declaration that a documentation comment stands above, as far as the comment has to speak of it.
struct DocumentedMember {
    enum class Result : uint8_t {
        None,
        /// What a method gives back.
        Returned,
        /// What a property or a field holds.
        Value,
    };

    std::vector<std::u16string> typeParameters;
    std::vector<std::u16string> parameters;
    Result result = Result::None;

    /// The one at an offset. Nothing inside a body, and where no declaration is.
    static std::optional<DocumentedMember> Find(const text::TextSnapshotOffset& offset);
};

}  // namespace veltramond::languages::dotnet
