/*
 * Writes ids in one of four layouts and supplies the single part that spans the whole text.
 * GenerateParts resolves its format itself, but ConvertToString reads the first letter directly
 * and needs a format that is not empty.
 */
#include "veltramond/editboxes/values/guid_helper.h"

#include "veltramond/base/culture.h"
#include "veltramond/base/unicode.h"

namespace veltramond::editboxes {

std::u16string GuidHelper::GetResolvedFormat(std::u16string_view format) {
    auto trimmed = base::Trim(format);
    // Exactly one letter counts, so "NN" falls back to the default.
    bool isKnown = trimmed.size() == 1 && std::u16string_view(u"NnDdBbPp").find(trimmed[0]) != trimmed.npos;
    return std::u16string(isKnown ? trimmed : DefaultFormat);
}

std::u16string GuidHelper::ConvertToString(const base::Guid& value, std::u16string_view format) {
    // Capitals lie below u'a'. Clearing bit 0x20 turns "n" into "N", so both cases choose the same
    // layout and differ only in their digits.
    bool isCapital = format[0] < u'a';
    auto text = value.ToString(static_cast<char>(format[0] & ~0x20));
    const auto& invariant = base::Culture::Invariant();
    return isCapital ? invariant.ToUpper(text) : invariant.ToLower(text);
}

PartList GuidHelper::GenerateParts(std::u16string_view format) {
    auto part = std::make_unique<GuidPart>();
    part->SetFormat(GetResolvedFormat(format));
    PartList parts;
    parts.push_back(std::move(part));
    return parts;
}

std::optional<int> GuidPart::TryParseText(const PartList&, std::u16string_view text, int startOffset,
                                          const base::Culture&) const {
    int end = static_cast<int>(text.size());
    return end > startOffset ? std::optional(end) : std::nullopt;
}

bool GuidPart::ApplyIncrementalChange(IncrementalChangeRequest<std::optional<base::Guid>>& request) const {
    // A step does not fill an empty box.
    if (!request.value) return false;
    request.value = base::Guid::NewGuid();
    return true;
}

}  // namespace veltramond::editboxes
