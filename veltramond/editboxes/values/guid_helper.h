#pragma once

#include "veltramond/base/guid.h"
#include "veltramond/editboxes/parts/incremental_change.h"
#include "veltramond/editboxes/parts/part.h"

#include <optional>
#include <string>
#include <string_view>

namespace veltramond::editboxes {

/// Ids in boxes. A capital letter as the format gives capital digits.
class GuidHelper {
public:
    static constexpr std::u16string_view DefaultFormat = u"D";
    /// One of the letters N, D, B and P in either case; D for anything else.
    static std::u16string GetResolvedFormat(std::u16string_view format);
    static std::u16string ConvertToString(const base::Guid& value, std::u16string_view format);
    static PartList GenerateParts(std::u16string_view format);
};

/// The whole id. Every step makes a new one.
class GuidPart : public FormattedPartBase, public ISpinnablePart<std::optional<base::Guid>> {
public:
    std::optional<int> TryParseText(const PartList& parts, std::u16string_view text, int startOffset,
                                    const base::Culture& culture) const override;
    bool ApplyIncrementalChange(IncrementalChangeRequest<std::optional<base::Guid>>& request) const override;
};

}  // namespace veltramond::editboxes
