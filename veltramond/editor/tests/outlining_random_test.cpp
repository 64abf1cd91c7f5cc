// Regions that follow thousands of edits must be those that the text alone would have.
#include "veltramond/base/unicode.h"
#include "veltramond/editor/tests/outlining_fixture.h"
#include "veltramond/editor/tests/typing_fixture.h"
#include "veltramond/editor/view/lines/collapsed_region_manager.h"
#include "veltramond/text/model/undo_history.h"

#include <gtest/gtest.h>
#include <random>

namespace veltramond::editor {
namespace {

/// Without what is folded.
std::u16string Shape(std::u16string regions) {
    // Folds depend on what happened before and not on the text alone, so a document made afresh
    // cannot have the same ones. "[]*(3-5)" becomes "[](3-5)".
    std::erase(regions, u'*');
    return regions;
}

std::u16string RandomText(std::mt19937& random, int maximumLength) {
    // Braces stand here twice, so they come up twice as often as other characters, and 8 of 12 are
    // brackets. That gives deep nesting as well as many brackets without a partner.
    static constexpr std::u16string_view Letters = u"{{}}[]()ab \n";
    std::u16string text;
    for (int length = static_cast<int>(random() % (maximumLength + 1)); length > 0; --length) {
        text += Letters[random() % Letters.size()];
    }
    return text;
}

// The parameter is the seed, so a failing run can be repeated exactly.
class OutliningRandom : public testing::TestWithParam<unsigned> {};

TEST_P(OutliningRandom, EditsLeaveTheRegionsOfTheText) {
    std::mt19937 random(GetParam());
    OutliningFixture fixture(RandomText(random, 60));
    for (int step = 0; step < 400; ++step) {
        int32_t length = fixture.document->CurrentSnapshot()->Length();
        // Anything may be folded while the text changes.
        if (random() % 3 == 0) fixture.Outlining().ToggleOutliningExpansion(fixture.OffsetOf(random() % (length + 1)));
        if (random() % 50 == 0) fixture.Outlining().ToggleAllOutliningExpansion();

        std::u16string former = fixture.document->Text();
        std::u16string formerRegions = fixture.Regions();
        auto change = fixture.document->CreateTextChange(text::TextChangeTypes::Typing);
        // One to three replacements go into a single change. Each offset counts in the text that
        // the earlier ones have left, which is why length is kept up to date below.
        for (int i = static_cast<int>(random() % 3); i >= 0; --i) {
            int32_t start = static_cast<int32_t>(random() % (length + 1));
            int32_t deleted = random() % 2 == 0 ? 0 : static_cast<int32_t>(random() % 8);
            // Keeps the deletion within the text: with length 10 and start 8, at most 2 characters
            // can go.
            deleted = std::min(deleted, length - start);
            // Beyond 300 characters at most one is inserted, while deletions still take up to 7,
            // so the text tends to shrink again.
            std::u16string text = RandomText(random, length > 300 ? 1 : 5);
            change->ReplaceText(start, deleted, text);
            length += static_cast<int32_t>(text.size()) - deleted;
        }
        change->Apply();
        // The reference: a new document reads the same text from scratch, without any edits to
        // follow.
        OutliningFixture fresh(fixture.document->Text());
        ASSERT_EQ(base::ToUtf8(Shape(fixture.Regions())), base::ToUtf8(Shape(fresh.Regions())))
            << "step " << step << "\nbefore: " << base::ToUtf8(former) << "\n"
            << base::ToUtf8(formerRegions) << "\nafter:  " << base::ToUtf8(fixture.document->Text()) << "\n"
            << base::ToUtf8(change->ToString());
    }
}
/// What an editor hides is what is folded, and no caret gets lost in it.
TEST_P(OutliningRandom, AnEditorHidesWhatIsFolded) {
    std::mt19937 random(GetParam());
    TypingFixture editor(u"|", {300, 200});
    auto language = Make<text::SyntaxLanguage>(u"Brackets");
    language->RegisterService<IOutliner>(Make<BracketOutliner>());
    editor.Document().SetLanguage(language);
    editor.Document().SetText(RandomText(random, 300));
    auto& outlining = *editor.Document().OutliningManager();
    auto& regions = *editor.View().CollapsedRegionManager();
    // Keys that move the caret, delete and break lines, so the caret meets folds from several
    // sides.
    const platform::VirtualKey keys[] = {
        platform::VirtualKey::Up,   platform::VirtualKey::Down,   platform::VirtualKey::Left,  platform::VirtualKey::Right,
        platform::VirtualKey::Back, platform::VirtualKey::Delete, platform::VirtualKey::Enter, platform::VirtualKey::End};
    for (int step = 0; step < 200; ++step) {
        const auto& snapshot = editor.View().CurrentSnapshot();
        auto place = static_cast<int32_t>(random() % (snapshot->Length() + 1));
        // Cases 4 and 5 both fall to the keys, which makes them a third of the steps.
        switch (random() % 6) {
            case 0:
                outlining.ToggleOutliningExpansion({snapshot, place});
                break;
            case 1:
                // The leading letter makes sure that something is inserted even when the random
                // part is empty.
                editor.Document().InsertText(text::TextChangeTypes::Typing, place, u"b" + RandomText(random, 3));
                break;
            case 2:
                editor.Document().UndoHistory().Undo();
                break;
            case 3:
                editor.host.KeyDown(platform::VirtualKey::X, RandomText(random, 1));
                break;
            default:
                editor.host.PressKey(keys[random() % std::size(keys)]);
        }
        // Work still waiting in the host must be done before the view is compared with the
        // outlining.
        editor.host.RunUntilIdle();

        std::vector<text::TextSnapshotRange> folded;
        text::NormalizedTextSnapshotRangeCollection whole(editor.View().CurrentSnapshot()->SnapshotRange());
        outlining.VisitCollapsedNodes(whole, [&](const auto& collapsed) {
            folded.push_back(collapsed.snapshotRange);
            // Returning true goes on to the next folded region.
            return true;
        });
        auto hidden = regions.GetCollapsedRanges(editor.View().CurrentSnapshot()->SnapshotRange());
        // Both sides must agree in number, order and extent, so a fold that the view missed or
        // kept too long shows up.
        ASSERT_EQ(std::vector<text::TextSnapshotRange>(hidden.begin(), hidden.end()), folded) << "step " << step;
        int32_t caret = editor.Selection().CaretOffset();
        auto around = regions.GetCollapsedRange(caret);
        // Right at the start of a fold the caret is still in front of the hidden text. With 3-9
        // folded, 3 passes and 5 fails.
        ASSERT_TRUE(around.IsDeleted() || around.startOffset == caret) << "step " << step;
    }
}

// The upper bound is excluded, so seeds 1 to 40 run, each through both tests.
INSTANTIATE_TEST_SUITE_P(Seeds, OutliningRandom, testing::Range(1u, 41u));

}  // namespace
}  // namespace veltramond::editor
