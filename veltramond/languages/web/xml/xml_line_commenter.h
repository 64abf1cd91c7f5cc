#pragma once

#include "veltramond/text/model/line_commenter.h"

namespace veltramond::languages::xml {

/// Comments what is selected, or else the text of the caret's line. A comment is found from anywhere inside.
class XmlLineCommenter final : public text::RangeLineCommenter {
    CLASS(XmlLineCommenter, text::RangeLineCommenter)
public:
    XmlLineCommenter() : RangeLineCommenter(u"<!--", u"-->") {}

    void Comment(const base::Ref<text::TextSnapshot>& snapshot, const text::ITextPositionRangeCollection& selection,
                 const text::TextChangeOptions& options) const override;

protected:
    std::optional<text::TextRange> FindCommentTextRange(const text::TextSnapshotRange& snapshotRange) const override;
};

}  // namespace veltramond::languages::xml
