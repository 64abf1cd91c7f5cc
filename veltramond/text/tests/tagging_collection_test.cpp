/*
 * Checks a tagger that stores tags on ranges of a document and carries them along as the text
 * changes. One group of tests covers the notices for adding, removing, batching and changing the
 * document; the other covers where tags end up after edits, undo, refused changes and requests for
 * older snapshots. Most tests edit the fixture's document, ask for tags through Find and compare
 * plain offsets. The last one compares the tagger with ranges that are translated independently.
 */
#include "veltramond/text/lexing/tagging/collection_tagger.h"
#include "veltramond/text/model/code_document.h"
#include "veltramond/text/model/undo_history.h"

#include <gtest/gtest.h>
#include <random>
#include <utility>

namespace veltramond::text {
namespace {

struct MarkTagger : CollectionTagger<IClassificationTag> {
    CLASS(MarkTagger, CollectionTagger<IClassificationTag>)
public:
    explicit MarkTagger(const base::Ref<CodeDocument>& document) : CollectionTagger(u"Mark", {}, document) {}
    using CollectionTagger::ChangeDocument;
};

class TaggingCollection : public testing::Test {
protected:
    // The lines start at 0, 11, 15 and 16, the third is empty, and the text ends at 19. The tagger
    // and the subscription already exist when this body runs.
    TaggingCollection() { document->SetText(u"0123456789\nabc\n\nxyz"); }

    static base::Ref<IClassificationTag> MakeTag() { return base::Make<ClassificationTag>(); }
    TextSnapshotRange Range(int32_t start, int32_t end) const { return {document->CurrentSnapshot(), start, end}; }
    TextSnapshotLine Line(int32_t index) const { return document->CurrentSnapshot()->Lines()[index]; }
    /// The ranges of the tags that a request for the range gives.
    std::vector<TextRange> Find(const TextSnapshotRange& range) {
        std::vector<TextRange> found;
        tagger->GetTags({NormalizedTextSnapshotRangeCollection(range)}, [&](const auto& tag) {
            found.push_back(tag.snapshotRange.TextRange());
            return true;
        });
        return found;
    }
    // Hands over the notices and empties the list, so the next expectation sees only what came
    // after.
    std::vector<TextRange> TakeChanges() { return std::exchange(changes, {}); }

    base::Ref<CodeDocument> document = base::Make<CodeDocument>();
    base::Ref<MarkTagger> tagger = base::Make<MarkTagger>(document);
    std::vector<TextRange> changes;
    base::Subscription changed = tagger->TagsChanged().Subscribe(
        [this](auto&, const TagsChangedEventArgs& e) { changes.push_back(e.snapshotRange.TextRange()); });
};

using Ranges = std::vector<TextRange>;

TEST_F(TaggingCollection, ABatchTellsOnceOfAllChanges) {
    tagger->Add(Range(1, 2), MakeTag());
    EXPECT_EQ(TakeChanges(), (Ranges{{1, 2}}));
    {
        auto batch = tagger->CreateBatch();
        tagger->Add(Range(3, 5), MakeTag());
        {
            // Ending an inner batch tells nothing; only the end of the outermost one does. Its
            // single notice spans from the first change to the last: 3 to 5 and 8 to 9 become 3 to
            // 9, with the untouched text between them included.
            auto inner = tagger->CreateBatch();
            tagger->Add(Range(8, 9), MakeTag());
        }
        EXPECT_TRUE(changes.empty());
    }
    EXPECT_EQ(TakeChanges(), (Ranges{{3, 9}}));
    { auto empty = tagger->CreateBatch(); }
    // A batch without changes stays silent.
    EXPECT_TRUE(changes.empty());

    // Removing several tags needs no batch to be told once: the tags at 1, 3 and 8 give one range
    // from 1 to 9.
    EXPECT_EQ(tagger->RemoveAll([](const auto&) { return true; }), 3);
    EXPECT_EQ(TakeChanges(), (Ranges{{1, 9}}));
    // Nothing is left to remove, so there is nothing to tell.
    tagger->Clear();
    EXPECT_TRUE(changes.empty());
    // A default range belongs to no snapshot and is refused.
    EXPECT_THROW(tagger->Add(TextSnapshotRange(), MakeTag()), base::ArgumentNullException);
}

TEST_F(TaggingCollection, ToggleRemovesWhateverIsThere) {
    auto tag = MakeTag();
    tagger->Add(Range(1, 3), MakeTag());
    tagger->Add(Range(2, 5), MakeTag());
    TakeChanges();
    // Any tag that meets the range counts as being there, even if it is not the given one. Both go
    // as a whole, so the notice covers 1 to 5 and not just 2 to 3, and the empty result says that
    // nothing was added.
    EXPECT_FALSE(tagger->Toggle(Range(2, 3), tag));
    EXPECT_EQ(tagger->Count(), 0);
    EXPECT_EQ(TakeChanges(), (Ranges{{1, 5}}));
    EXPECT_EQ(tagger->Toggle(Range(2, 3), tag)->tag, tag);

    // An empty line can carry a tag of its own. It lies at 15 and the next line starts at 16, so
    // neither toggle touches the other's tag. Three tags less the one toggled off leave the tag at
    // 2 and the one on the last line.
    EXPECT_TRUE(tagger->Toggle(Line(2), tag)) << "an empty line";
    EXPECT_TRUE(tagger->Toggle(Line(3), tag));
    EXPECT_FALSE(tagger->Toggle(Line(2), tag));
    EXPECT_EQ(tagger->Count(), 2);
}

TEST_F(TaggingCollection, FindsTheNearestTagInEitherDirection) {
    // The tags are added out of text order, and two share the start 2, so the cases also settle
    // which of two equals comes first: the one added earlier.
    const int32_t starts[] = {7, 2, 2, 19};
    std::vector<base::Ref<IClassificationTag>> tags;
    for (int32_t start : starts) tags.push_back(tagger->Add(Range(start, start + 1), MakeTag()).tag);
    // This tag is missing from the list above, so a search that gave it would fail its case.
    tagger->Add(TextSnapshotRange(document->CurrentSnapshot(), 19, 19), MakeTag(), TextRangeTrackingModes::Default);

    struct Case {
        int32_t offset;
        bool searchUp;
        bool canWrap;
        int32_t found;
    };
    // The tag must start strictly beyond the offset: searching down from 2 skips both tags at 2
    // and gives the one at 7. Searching up from 2 with wrapping also gives the one at 7, not the
    // one at 19. A found of -1 means no result.
    const Case cases[] = {{0, false, false, 1},   {2, false, false, 0}, {7, false, false, 3},
                          {19, false, false, -1}, {19, false, true, 1}, {7, true, false, 1},
                          {2, true, false, -1},   {2, true, true, 0},   {7, false, true, 3}};
    for (const auto& [offset, searchUp, canWrap, found] : cases) {
        auto result = tagger->FindNext({document->CurrentSnapshot(), offset}, {searchUp, canWrap, {}});
        EXPECT_EQ(result ? result->tag : nullptr, found < 0 ? nullptr : tags[found]) << offset << searchUp << canWrap;
    }
    // Without the filter the equal tag added earlier would win, so this shows that the search goes
    // on past tags that the filter refuses.
    auto onlyThird = [&](const auto& range) { return range.tag == tags[2]; };
    EXPECT_EQ(tagger->FindNext(Line(0), {.searchUp = true, .canWrap = true, .filter = onlyThird})->tag, tags[2]);
}

TEST_F(TaggingCollection, TagsLeaveWithTheirText) {
    std::vector<std::pair<base::CollectionChange, int>> notices;
    auto listener = tagger->CollectionChanged().Subscribe([&](auto&, const base::CollectionChangedEventArgs& e) {
        // An addition has its index on the new side and a removal on the old one, so the larger
        // value serves for both.
        notices.emplace_back(e.action, std::max(e.newStartingIndex, e.oldStartingIndex));
    });
    tagger->Add(Range(2, 3), MakeTag());
    tagger->Add(Range(4, 5), MakeTag());
    TakeChanges();
    // Removes three characters from offset 1. The tag at 2 loses all its text and goes, while the
    // one at 4 moves to 1.
    document->DeleteText(TextChangeTypes::Delete, 1, 3);
    EXPECT_FALSE(tagger->FindNext({document->CurrentSnapshot(), 0}, {.searchUp = true}));
    EXPECT_EQ(Find(Range(0, 5)), (Ranges{{1, 2}}));
    using enum base::CollectionChange;
    EXPECT_EQ(notices, (decltype(notices){{Add, 0}, {Add, 1}, {Remove, 0}}));
    // Only the collection tells of a tag lost to an edit; TagsChanged stays silent.
    EXPECT_TRUE(changes.empty());

    auto other = base::Make<CodeDocument>();
    // A request for a foreign document finds nothing and leaves the tags as they are.
    EXPECT_TRUE(Find(other->CurrentSnapshot()->SnapshotRange()).empty());
    EXPECT_EQ(tagger->Count(), 1);
}

TEST_F(TaggingCollection, ALineKeepsItsTagWhetherSomebodyLooksOrNot) {
    for (bool looks : {false, true}) {
        document->SetText(u"a\nfoo\nc");
        tagger->Add(Line(1), MakeTag());
        // The tagged line grows from 2 to 5 into 2 to 9. Deleting four characters from 1 then
        // takes the line break and "foo", which leaves "a bar" at 0 to 5. The typed text has to
        // count as part of the line for the tag to survive.
        document->InsertText(TextChangeTypes::Typing, 5, u" bar");
        // A request between the edits makes the tagger deal with them one at a time instead of
        // both together, and the result must not differ.
        if (looks) Find(Range(0, 1));
        document->DeleteText(TextChangeTypes::Delete, 1, 4);
        EXPECT_EQ(Find(Range(0, 7)), (Ranges{{0, 5}})) << looks;
        tagger->Clear();
    }
}

TEST_F(TaggingCollection, AJoinedLineThatIsTakenApartKeepsItsTag) {
    struct Case {
        int32_t line;
        TextRange replaced;
        std::u16string_view text;
    };
    // The lines start at 0, 3, 7, 12, 14 and 15. The cases join the tagged line with the one after
    // or before it, replace text across a line break with the tag on either side, join an empty
    // line, and divide a line.
    const Case cases[] = {{0, {2, 3}, u""},  {1, {2, 3}, u""},   {1, {4, 9}, u"q"},
                          {2, {4, 9}, u"q"}, {4, {13, 14}, u""}, {1, {4, 4}, u"\n"}};
    for (const auto& [line, replaced, text] : cases) {
        document->SetText(u"ab\ncde\nfg x\ny\n\nz");
        tagger->Add(Line(line), MakeTag());
        // A copy that is translated apart from the tagger, to show that both follow the same
        // rules.
        auto tag = tagger->TagRanges()[0].versionRange;
        document->ReplaceText(TextChangeTypes::Replace, replaced, text);
        EXPECT_EQ(Find(document->CurrentSnapshot()->SnapshotRange()).size(), 1);
        // Stops at the edited text, so that the undo is followed from the joined or divided line
        // and not from the original one.
        tag.Translate(document->CurrentSnapshot());
        document->UndoHistory().Undo();
        EXPECT_EQ(Find(document->CurrentSnapshot()->SnapshotRange()), (Ranges{Line(line).TextRange()})) << line;
        EXPECT_EQ(tag.Translate(document->CurrentSnapshot()).TextRange(), Line(line).TextRange()) << line;
        tagger->Clear();
    }
}

/// It is the same line as long as some of it is left, whatever it was joined with or divided into before.
TEST_F(TaggingCollection, ALineKeepsItsTagUntilNothingOfItIsLeft) {
    struct Case {
        std::u16string_view text;
        int32_t line;
        std::vector<std::pair<TextRange, std::u16string_view>> edits;
        /// Nothing where the tag goes.
        std::u16string_view marked;
    };
    // Each edit applies to the text that the one before it left. In the first case "foo\nbar\nx"
    // loses the break at 3 and becomes "foobar\nx", and removing 2 to 6 leaves "fo\nx". The joined
    // line is now the marked one, so "fo" keeps the tag although nothing of "bar" remains. In the
    // fourth case removing 0 to 7 takes the whole joined line with its break, and the tag goes.
    const Case cases[] = {
        {u"foo\nbar\nx", 1, {{{3, 4}, u""}, {{2, 6}, u""}}, u"fo"},
        {u"foo\nbar\nx", 1, {{{3, 4}, u""}, {{2, 7}, u""}}, u"fox"},
        {u"foo\nbar\nx", 1, {{{3, 4}, u""}, {{3, 6}, u""}, {{3, 4}, u""}}, u"foox"},
        {u"foo\nbar\nx", 1, {{{3, 4}, u""}, {{0, 7}, u""}}, u""},
        {u"bar\nfoo\nx", 0, {{{3, 4}, u""}, {{0, 4}, u""}}, u"oo"},
        {u"a\n\nx", 1, {{{1, 2}, u""}, {{1, 1}, u"b"}, {{0, 1}, u""}}, u"b"},
        // The end of a divided line is the one that stays marked.
        {u"a\nfoobar\nx", 1, {{{5, 5}, u"\n"}, {{2, 6}, u""}}, u"bar"},
        {u"a\nfoobar\nx", 1, {{{5, 5}, u"\n"}, {{6, 10}, u""}}, u""},
        {u"a\nfoobar\nx", 1, {{{5, 5}, u" +\n  "}, {{8, 14}, u""}}, u""},
        {u"a\nfoobar\nx", 1, {{{5, 5}, u"\n"}, {{5, 6}, u""}, {{4, 9}, u""}}, u"fox"},
    };
    for (const Case& each : cases) {
        SCOPED_TRACE(&each - cases);
        document->SetText(each.text);
        tagger->Add(Line(each.line), MakeTag());
        // No request comes between the edits, so the tagger has to account for all of them when it
        // is asked below.
        for (const auto& [range, text] : each.edits) document->ReplaceText(TextChangeTypes::Custom, range, text);
        auto found = Find(document->CurrentSnapshot()->SnapshotRange());
        EXPECT_EQ(found.empty() ? u"" : document->CurrentSnapshot()->GetSubstring(found[0]), each.marked);
        tagger->Clear();
    }
}

TEST_F(TaggingCollection, TellsOfTheTagsThatItLeavesBehind) {
    auto other = base::Make<CodeDocument>();
    other->SetText(u"abc");
    int resets = 0;
    auto listener = tagger->CollectionChanged().Subscribe(
        [&](auto&, const auto& e) { resets += e.action == base::CollectionChange::Reset; });
    tagger->Add(Range(2, 3), MakeTag());
    {
        auto batch = tagger->CreateBatch();
        tagger->Add(Range(5, 6), MakeTag());
        // Discards the notice for the tag at 2; the one at 5 is still held back by the batch.
        TakeChanges();
        // Tells at once, even inside a batch, because the offsets belong to the text being left.
        // The notice covers both old tags, 2 to 6. The batch then goes on for the new document and
        // tells of 0 to 1 at its end.
        tagger->ChangeDocument(other);
        EXPECT_EQ(TakeChanges(), (Ranges{{2, 6}}));
        tagger->Add({other->CurrentSnapshot(), 0, 1}, MakeTag());
    }
    EXPECT_EQ(TakeChanges(), (Ranges{{0, 1}}));
    EXPECT_EQ(resets, 1);
    EXPECT_EQ(tagger->Count(), 1);
}

TEST_F(TaggingCollection, AChangeThatIsCancelledDoesNotMoveTags) {
    tagger->Add(Range(4, 5), MakeTag());
    auto refuse = document->AddTextChangingEventHandler(
        [&](auto&, TextSnapshotChangingEventArgs& e) {
            // Asking for the proposed text makes the tagger work out places in a snapshot that
            // never becomes current: 4 moves to 6 there. These places must not stick, so after the
            // single character typed later the tag is at 5.
            EXPECT_EQ(Find(e.newSnapshot->SnapshotRange()), (Ranges{{6, 7}}));
            e.cancel = true;
        },
        EventHandlerPriority::Medium);
    document->InsertText(TextChangeTypes::Typing, 0, u"xx");
    // Without this the next insertion would be refused as well.
    refuse.End();
    document->InsertText(TextChangeTypes::Typing, 0, u"x");
    EXPECT_EQ(Find(Range(0, 10)), (Ranges{{5, 6}}));
}

TEST_F(TaggingCollection, AgreesWithRangesThatAreTranslatedOneByOne) {
    // The seed goes into the failure message, so that a failing run can be repeated.
    const auto seed = std::random_device()();
    SCOPED_TRACE(seed);
    std::mt19937 random(seed);
    // Both ends are included, so pick(4) reaches all five modes and pick(19) gives 0 once in
    // twenty times.
    auto pick = [&random](int32_t limit) { return std::uniform_int_distribution<int32_t>(0, limit)(random); };
    const TextRangeTrackingModes modes[] = {
        TextRangeTrackingModes::Default, TextRangeTrackingModes::DeleteWhenZeroLength,
        TextRangeTrackingModes::ExpandBothEdges, TextRangeTrackingModes::DeleteWhenSurrounded,
        TextRangeTrackingModes::DeleteWhenSurrounded | TextRangeTrackingModes::LineBased};
    auto write = [&pick](int32_t length) {
        std::u16string text(length, u'x');
        for (char16_t& character : text) character = pick(9) == 0 ? u'\n' : u'x';
        return text;
    };
    document->SetText(write(4000));
    // The ranges in the order in which their tags were added. The lists are compared element by
    // element below, so the tagger must answer in that order too.
    std::vector<TextVersionRange> expected;
    std::vector<base::Ref<TextSnapshot>> snapshots;

    for (int step = 0; step < 400; ++step) {
        auto snapshot = document->CurrentSnapshot();
        // Then they are left alone for a while: what is known of them has to last through many edits.
        for (int count = step % 100 == 0 ? 200 : 0; count > 0; --count) {
            int32_t start = pick(snapshot->Length());
            TextSnapshotRange range(snapshot, start, std::min(start + pick(30), snapshot->Length()));
            expected.push_back(tagger->Add(range, MakeTag(), modes[pick(4)]).versionRange);
        }
        if (int action = pick(19); action == 0) {
            // Moves the first line below one of the following lines. The insertion lies behind the
            // deletion, so both use offsets of the old text. The moved text ends up at end less
            // its length: with a length of 5 and an end of 20 it is inserted at 21, and deleting 6
            // characters in front brings it to 15.
            auto moved = Line(0).TextRange();
            int32_t end = Line(pick(20) + 1).EndOffset();
            auto change = document->CreateTextChange(TextChangeTypes::MoveSelectedLinesDown);
            change->InsertText(end, u"\n" + snapshot->GetSubstring(moved));
            change->DeleteText({0, moved.endOffset + 1});
            change->AddMovedText(moved, end - moved.Length());
            change->Apply();
        } else if (action < 4) {
            document->UndoHistory().Undo();
        } else {
            int32_t offset = pick(snapshot->Length());
            document->ReplaceText(TextChangeTypes::Typing, offset, std::min(pick(8), snapshot->Length() - offset),
                                  write(pick(8)));
        }

        // Step 0 already stores a snapshot, so the pick from this list below has something to
        // choose from.
        if (step % 7 == 0) snapshots.push_back(document->CurrentSnapshot());
        const auto& asked =
            step % 10 == 0 ? snapshots[pick(static_cast<int32_t>(snapshots.size()) - 1)] : document->CurrentSnapshot();
        // Both go to the newest text first: what lies in an older one depends on where a range comes from.
        for (auto& range : expected) range.Translate(document->CurrentSnapshot());
        // The answer is of no interest; the request brings the tagger to the current text, as the
        // loop above does for the expected ranges.
        Find(Range(0, 0));
        int32_t start = pick(asked->Length());
        TextRange wanted(start, std::min(start + pick(200), asked->Length()));
        Ranges met;
        for (auto& range : expected) {
            auto place = range.Translate(asked).TextRange();
            if (!place.IsDeleted() && TrackedTags::AreMeeting(place, wanted)) met.push_back(place);
        }
        ASSERT_EQ(Find({asked, wanted}), met) << "step " << step;
        ASSERT_EQ(tagger->TagRanges(TextSnapshotRange(asked, wanted)).size(), met.size()) << "step " << step;
    }
}

}  // namespace
}  // namespace veltramond::text
