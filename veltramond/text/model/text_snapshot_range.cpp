/*
 * Binds offsets and ranges to the snapshot whose text they index, and carries them from one
 * version of that text to another. The constructors clamp to the snapshot, so lookups of lines,
 * positions and text can pass the offsets on unchecked. On the way to another snapshot the two
 * versions map the offsets first, then a line-based range is widened to a line of the target, and
 * the constructor clamps last. Snapshot-bound values stay as they are and return new ones, while a
 * version range advances its own version and offsets.
 */
#include "veltramond/text/model/text_snapshot_range.h"

#include "veltramond/base/errors.h"
#include "veltramond/base/number_text.h"
#include "veltramond/text/model/text_snapshot.h"

namespace veltramond::text {

const TextSnapshotOffset TextSnapshotOffset::Deleted;
const TextSnapshotRange TextSnapshotRange::Deleted;

namespace {

/// A line-based range is the whole line that holds its end.
TextRange SnapToLine(const TextSnapshot& snapshot, const TextRange& textRange, TextRangeTrackingModes trackingModes) {
    if (textRange.IsDeleted() || !HasFlag(trackingModes, TextRangeTrackingModes::LineBased)) return textRange;
    const StringTree& text = snapshot.TextData();
    return text.GetLineTextRange(text.GetLineIndex(textRange.endOffset));
}

// Reads the version through the snapshot, so callers rule out a missing one first. Offset 12 in
// version 3 gives {Ver=3,Offset=12}.
std::u16string Describe(const base::Ref<TextSnapshot>& snapshot, const std::u16string& place) {
    return u"{Ver=" + base::ToText(snapshot->Version()->Number()) + place + u"}";
}

}  // namespace

TextSnapshotOffset::TextSnapshotOffset(base::Ref<TextSnapshot> textSnapshot, int32_t place)
    : snapshot(std::move(textSnapshot)) {
    if (!snapshot) throw base::ArgumentNullException(u"snapshot");
    // A place of -1 becomes 0, so an offset made here is never a deleted one.
    offset = std::clamp(place, 0, snapshot->Length());
}

TextPosition TextSnapshotOffset::Position() const {
    return snapshot->OffsetToPosition(offset);
}

TextSnapshotLine TextSnapshotOffset::Line() const {
    auto lines = snapshot->Lines();
    return lines[lines.IndexOf(offset)];
}

int32_t TextSnapshotOffset::Column() const {
    if (IsDeleted()) return 0;
    int32_t tabSize = snapshot->TabSize();
    int32_t column = 0;
    // A tab runs to the next multiple of the tab size. With size 4 and the text a, tab, b, the a
    // gives column 1 and the tab adds 4 - 1 % 4 = 3, so b is in column 4.
    auto reader = snapshot->GetBufferReader(Line().StartOffset());
    while (reader.Offset() < offset) column += reader.Read() == u'\t' ? tabSize - column % tabSize : 1;
    return column;
}

TextSnapshotOffset TextSnapshotOffset::TranslateTo(const base::Ref<TextSnapshot>& toSnapshot,
                                                   TextOffsetTrackingMode trackingMode) const {
    // Tested before the target, so a deleted offset comes back unchanged even for a null snapshot.
    if (IsDeleted()) return *this;
    if (!toSnapshot) throw base::ArgumentNullException(u"toSnapshot");
    return {toSnapshot, Translate(*snapshot->Version(), *toSnapshot->Version(), offset, trackingMode)};
}

int32_t TextSnapshotOffset::Translate(const TextVersion& fromVersion, const TextVersion& toVersion, int32_t offset,
                                      TextOffsetTrackingMode trackingMode, bool isClamped) {
    int32_t translated = TextVersion::Translate(fromVersion, toVersion, offset, trackingMode);
    return isClamped ? std::clamp(translated, 0, toVersion.Length()) : translated;
}

std::u16string TextSnapshotOffset::ToString() const {
    return IsDeleted() ? u"{Deleted}" : Describe(snapshot, u",Offset=" + base::ToText(offset));
}

TextSnapshotRange::TextSnapshotRange(base::Ref<TextSnapshot> textSnapshot, const text::TextRange& range)
    : snapshot(std::move(textSnapshot)), textRange(range) {
    if (!snapshot) throw base::ArgumentNullException(u"snapshot");
    if (range.IsDeleted()) return;
    // In a text of length 5, the range from 8 to 3 becomes 3 to 5: ordered first, then cut to the
    // text.
    textRange = {std::clamp(range.FirstOffset(), 0, snapshot->Length()),
                 std::clamp(range.LastOffset(), 0, snapshot->Length())};
}

TextPosition TextSnapshotRange::StartPosition() const {
    return snapshot->OffsetToPosition(StartOffset());
}

TextPosition TextSnapshotRange::EndPosition() const {
    return snapshot->OffsetToPosition(EndOffset());
}

TextSnapshotLine TextSnapshotRange::StartLine() const {
    return TextSnapshotOffset(snapshot, StartOffset()).Line();
}

TextSnapshotLine TextSnapshotRange::EndLine() const {
    return TextSnapshotOffset(snapshot, EndOffset()).Line();
}

std::u16string TextSnapshotRange::GetText(LineTerminator lineTerminator) const {
    return IsDeleted() ? std::u16string() : snapshot->GetSubstring(textRange, lineTerminator);
}

TextRange TextSnapshotRange::InThisSnapshot(const TextSnapshotRange& other) const {
    if (!snapshot || !other.snapshot || other.snapshot == snapshot) return other.textRange;
    return other.TranslateTo(snapshot, TextRangeTrackingModes::Default).textRange;
}

bool TextSnapshotRange::Contains(const TextSnapshotRange& other) const {
    return textRange.Contains(InThisSnapshot(other));
}

bool TextSnapshotRange::IntersectsWith(const TextSnapshotRange& other, bool includeFirstEdge, bool includeLastEdge) const {
    return textRange.IntersectsWith(InThisSnapshot(other), includeFirstEdge, includeLastEdge);
}

bool TextSnapshotRange::OverlapsWith(const TextSnapshotRange& other) const {
    // Versions of different documents have no edits in common to translate by, so their bare
    // offsets are compared: 0 to 5 here overlaps 3 to 8 there.
    bool isOfOtherDocument =
        snapshot && other.snapshot && !snapshot->Version()->IsOfSameDocument(*other.snapshot->Version());
    return textRange.OverlapsWith(isOfOtherDocument ? other.textRange : InThisSnapshot(other));
}

TextSnapshotRange TextSnapshotRange::TranslateTo(const base::Ref<TextSnapshot>& toSnapshot,
                                                 TextRangeTrackingModes trackingModes) const {
    if (IsDeleted()) return *this;
    if (!toSnapshot) throw base::ArgumentNullException(u"toSnapshot");
    auto translated = text::TextRange::Translate(*snapshot->Version(), *toSnapshot->Version(), textRange, trackingModes);
    return {toSnapshot, SnapToLine(*toSnapshot, translated, trackingModes)};
}

std::optional<TextVersionRange> TextSnapshotRange::ToVersionRange(TextRangeTrackingModes trackingModes) const {
    // Only the snapshot is tested, so a deleted range that has one still gives a version range.
    if (!snapshot) return std::nullopt;
    return snapshot->Version()->CreateRange(textRange, trackingModes);
}

std::u16string TextSnapshotRange::ToString() const {
    if (IsDeleted()) return u"{Deleted}";
    return Describe(snapshot, u",StartOffset=" + base::ToText(StartOffset()) + u",EndOffset=" + base::ToText(EndOffset()));
}

TextVersionRange::TextVersionRange(base::Ref<const TextVersion> version, const text::TextRange& range,
                                   TextRangeTrackingModes trackingModes)
    : trackedVersion(std::move(version)), textRange(range.NormalizedTextRange()), trackingModes(trackingModes) {
    if (!trackedVersion) throw base::ArgumentNullException(u"version");
}

base::Ref<TextDocument> TextVersionRange::Document() const {
    return trackedVersion->Document();
}

TextRange TextVersionRange::Translate(const base::Ref<TextVersion>& toVersion) {
    if (!toVersion) throw base::ArgumentNullException(u"toVersion");
    if (toVersion == trackedVersion) return textRange;
    auto translated = text::TextRange::Translate(*trackedVersion, *toVersion, textRange, trackingModes);
    // Only a later version is stored. Tracked at 3, a call for 7 moves the range to 7; a call for
    // 5 after that translates back from 7 and leaves 7 stored. Because calls can change the
    // object, threads that share it must take turns.
    if (trackedVersion->IsBefore(*toVersion)) {
        trackedVersion = toVersion;
        textRange = translated;
    }
    return translated;
}

TextSnapshotRange TextVersionRange::Translate(const base::Ref<TextSnapshot>& toSnapshot) {
    if (!toSnapshot) throw base::ArgumentNullException(u"toSnapshot");
    // The widened line goes only into the result. The tracked range keeps its own offsets, so the
    // next translation does not start from a whole line.
    return {toSnapshot, SnapToLine(*toSnapshot, Translate(toSnapshot->Version()), trackingModes)};
}

}  // namespace veltramond::text
