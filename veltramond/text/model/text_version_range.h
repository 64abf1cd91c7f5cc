#pragma once

#include "veltramond/base/object.h"
#include "veltramond/text/model/text_range.h"

namespace veltramond::text {

class TextDocument;
class TextSnapshot;
class TextSnapshotRange;
class TextVersion;

/// A range that follows its document, such as a bookmark. It keeps the version that it was last translated to, and with it
/// all later ones: translate it now and then. It belongs to one thread at a time.
class TextVersionRange {
public:
    TextVersionRange(base::Ref<const TextVersion> version, const TextRange& textRange, TextRangeTrackingModes trackingModes);

    /// Null when the document is gone.
    base::Ref<TextDocument> Document() const;
    TextRangeTrackingModes TrackingModes() const { return trackingModes; }
    /// From here on the range follows in another way.
    void SetTrackingModes(TextRangeTrackingModes value) { trackingModes = value; }

    /// The range in another version. A newer one becomes the version that is kept.
    TextRange Translate(const base::Ref<TextVersion>& toVersion);
    TextSnapshotRange Translate(const base::Ref<TextSnapshot>& toSnapshot);

    friend bool operator==(const TextVersionRange& left, const TextVersionRange& right) {
        return left.trackedVersion == right.trackedVersion && left.textRange == right.textRange;
    }

private:
    base::Ref<const TextVersion> trackedVersion;
    text::TextRange textRange;
    TextRangeTrackingModes trackingModes;
};

}  // namespace veltramond::text
