/*
 * Lays a list of parts over a text and finds the part that an offset belongs to. UpdateParts asks
 * the parts in turn how far they reach and stores place and text in them; FindPartByOffset reads
 * those places, so its answer holds for the text last laid out.
 */
#include "veltramond/editboxes/parts/part.h"

#include "veltramond/base/culture.h"
#include "veltramond/base/unicode.h"
#include "veltramond/ui/data/text_extensions.h"

#include <algorithm>

namespace veltramond::editboxes {

std::optional<int> LiteralPart::TryParseText(const PartList&, std::u16string_view in, int startOffset,
                                             const base::Culture&) const {
    // The full text goes first, so that ", " takes its space along; "," alone matches only after
    // that fails.
    for (std::u16string_view literal : {std::u16string_view(text), base::Trim(text)}) {
        if (ui::StringExtensions::IsSubstringAt(in, literal, startOffset, base::StringComparison::OrdinalIgnoreCase)) {
            return startOffset + static_cast<int>(literal.size());
        }
    }
    return std::nullopt;
}

PartBase* PartHelper::GetPart(const PartList& parts, int index) {
    return index >= 0 && index < static_cast<int>(parts.size()) ? parts[index].get() : nullptr;
}

int PartHelper::FindPartByOffset(const PartList& parts, int offset) {
    int count = static_cast<int>(parts.size());
    for (int i = 0; i < count; ++i) {
        const PartBase& part = *parts[i];
        auto* next = GetPart(parts, i + 1);
        bool isBeforeLiteral = next && next->IsLiteral();
        if (offset == part.startOffset) {
            // An empty part holds the caret only if it is required and a literal follows;
            // otherwise the search goes on to its neighbour.
            if (part.length > 0 || (!part.IsOptional() && isBeforeLiteral)) return i;
        } else if (offset == part.EndOffset()) {
            // In "12:30", offset 2 belongs to "12", since ":" follows; offset 3, the end of ":",
            // goes on to "30".
            if (isBeforeLiteral) return i;
        } else if (offset < part.EndOffset()) {
            return i;
        }
    }
    return count - 1;
}

void PartHelper::UpdateParts(const PartList& parts, std::u16string_view text) {
    const auto& culture = base::Culture::Current();
    int offset = 0;
    for (const auto& part : parts) {
        part->startOffset = offset;
        if (auto end = part->TryParseText(parts, text, offset, culture)) {
            // The offset never moves back or past the text, so substr below stays in range; a
            // missing part leaves it for the next.
            offset = std::max(offset, std::min(*end, static_cast<int>(text.size())));
        }
        part->length = offset - part->startOffset;
        part->stringValue = text.substr(part->startOffset, part->length);
    }
}

}  // namespace veltramond::editboxes
