#pragma once

#include "veltramond/editor/editing/auto_corrector.h"

namespace veltramond::languages::vb {

/// Writes keywords as the language likes to see them: "end if" becomes "End If".
class VBAutoCaseCorrector final : public editor::AutoCaseCorrector {
    CLASS(VBAutoCaseCorrector, editor::AutoCaseCorrector)
protected:
    void AutoCorrectAll(const std::vector<text::TextSnapshotRange>& snapshotRanges) override;
    std::u16string GetCaseCorrectText(const text::TextSnapshot& snapshot, const text::Token& token) const override;
};

}  // namespace veltramond::languages::vb
