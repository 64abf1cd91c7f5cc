/*
 * Builds the diagnostic text behind ToString of each TagSnapshotRange, whatever its tag type: the
 * template passes its tag as a plain object, and a null one leaves the text after "Tag=" empty.
 */
#include "veltramond/text/lexing/tagging/tag_range.h"

#include "veltramond/base/number_text.h"

namespace veltramond::text {

std::u16string TagSnapshotRangeToString(const TextSnapshotRange& snapshotRange, const base::Object* tag) {
    if (snapshotRange.IsDeleted()) return u"{Deleted}";
    return u"TagSnapshotRange{Ver=" + base::ToText(snapshotRange.Snapshot()->Version()->Number()) + u",StartOffset=" +
           base::ToText(snapshotRange.StartOffset()) + u",EndOffset=" + base::ToText(snapshotRange.EndOffset()) + u",Tag=" +
           (tag ? TagToString(*tag) : std::u16string()) + u"}";
}

}  // namespace veltramond::text
