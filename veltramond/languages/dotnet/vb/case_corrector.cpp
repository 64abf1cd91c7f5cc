/*
 * Corrects the case of VB keywords: ranges that begin behind an open text are dropped, the base
 * class works through the rest, and the spelling comes from the description of the token's id.
 */
#include "veltramond/languages/dotnet/vb/case_corrector.h"

#include "veltramond/languages/dotnet/vb/open_texts.h"
#include "veltramond/languages/dotnet/vb/token_ids.h"
#include "veltramond/text/model/text_snapshot_range.h"

#include <algorithm>
#include <iterator>

namespace veltramond::languages::vb {

void VBAutoCaseCorrector::AutoCorrectAll(const std::vector<text::TextSnapshotRange>& snapshotRanges) {
    // The first range names the snapshot for the whole list, so the list must not be empty.
    OpenTexts openTexts(snapshotRanges.front().Snapshot());
    std::vector<text::TextSnapshotRange> inCode;
    std::ranges::copy_if(snapshotRanges, std::back_inserter(inCode),
                         [&](const auto& range) { return !openTexts.IsBehindOne(range.StartOffset()); });
    if (!inCode.empty()) AutoCaseCorrector::AutoCorrectAll(inCode);
}

std::u16string VBAutoCaseCorrector::GetCaseCorrectText(const text::TextSnapshot&, const text::Token& token) const {
    // A word that is a name here has the id of a name.
    bool isWord =
        VBTokenId::IsKeywordClassificationType(token.Id()) || VBTokenId::IsPreprocessorKeywordClassificationType(token.Id());
    // Empty text stands for a token that has no correction.
    if (!isWord || !token.HasFlag(text::MergableLexerFlags::LooseMatch)) return {};
    return std::u16string(VBTokenId().GetDescription(token.Id()));
}

}  // namespace veltramond::languages::vb
