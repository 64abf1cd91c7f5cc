/*
 * Follows edits through a text document: the handlers that are asked before a change, the new
 * snapshot and version, the undo history, and the handlers that are told afterwards. Many tests
 * let handlers cancel, edit or throw in the middle of this and check that text, snapshots and
 * history still agree. Others queue operations on a TextChange, apply it to a text that may have
 * moved on since, and look at the offsets and positions that it recorded. Two small subclasses
 * override hooks of the document, for read-only regions and for replaced text.
 */
#include "veltramond/base/errors.h"
#include "veltramond/text/model/undo_history.h"
#include "veltramond/text/tests/model_fixture.h"

#include <gtest/gtest.h>
#include <random>
#include <utility>

namespace veltramond::text {
namespace {

TEST(TextDocument, StartsEmptyAndUnmodified) {
    auto document = base::Make<TextDocument>();
    EXPECT_EQ(document->CurrentSnapshot()->Version()->Number(), 0);
    EXPECT_FALSE(document->IsModified());
    // Without a change type, SetText counts as loading: the version goes up, but the document is
    // not modified. With a type, as below, it is an edit.
    document->SetText(u"loaded");
    EXPECT_FALSE(document->IsModified());
    EXPECT_EQ(document->CurrentSnapshot()->Version()->Number(), 1);
    document->SetText(TextChangeTypes::Paste, u"pasted");
    EXPECT_TRUE(document->IsModified());
    EXPECT_THROW(document->SetTabSize(0), base::ArgumentOutOfRangeException);
}

TEST(TextDocument, RunsHandlersByPriority) {
    auto document = DocumentOf(u"");
    std::string log;
    std::vector<base::Subscription> subscriptions;
    for (auto [priority, name] : {std::pair(EventHandlerPriority::Low, 'L'),
                                  {EventHandlerPriority::Immediate, 'I'},
                                  {EventHandlerPriority::Medium, 'M'},
                                  {EventHandlerPriority::High, 'H'}}) {
        // Captures the name by value, since the loop variable is gone when the handlers run.
        auto write = [&log, name](auto&, auto&) { log += name; };
        subscriptions.push_back(document->AddTextChangingEventHandler(write, priority));
        subscriptions.push_back(document->AddTextChangedEventHandler(write, priority));
    }
    // A plain subscription ranks as Medium. It comes after "M", which subscribed earlier with the
    // same priority.
    subscriptions.push_back(document->TextChanged().Subscribe([&log](auto&, auto&) { log += 'm'; }));
    document->InsertText(TextChangeTypes::Typing, 0, u"x");
    // Before the change the priorities run from Low up to Immediate, so the most urgent handler
    // has the last word; after it they run the other way.
    EXPECT_EQ(log,
              "LMHI"
              "IHMmL");
}

TEST(TextDocument, LeavesNoTraceOfACancelledChange) {
    auto document = DocumentOf(u"text");
    auto before = document->CurrentSnapshot();
    bool wasChanged = false;
    auto changing = document->AddTextChangingEventHandler([](auto&, auto& arguments) { arguments.cancel = true; },
                                                          EventHandlerPriority::Medium);
    auto changed = document->TextChanged().Subscribe([&](auto&, auto&) { wasChanged = true; });
    // A cancelled change must end before a version is made: the snapshot stays the same object,
    // its version gets no successor, and neither the undo history nor the later handlers hear of
    // it.
    EXPECT_FALSE(document->InsertText(TextChangeTypes::Typing, 0, u"x"));
    EXPECT_EQ(document->CurrentSnapshot(), before);
    EXPECT_EQ(before->Version()->Next(), nullptr);
    EXPECT_FALSE(document->IsModified());
    EXPECT_FALSE(document->UndoHistory().CanUndo());
    EXPECT_FALSE(wasChanged);
}

TEST(TextDocument, KeepsWhatAHandlerTypesIntoAPendingChange) {
    auto document = DocumentOf(u"ab");
    bool isFirst = true;
    auto changing = document->AddTextChangingEventHandler(
        [&](TextDocument& sender, auto&) {
            // The handler's own insertion raises the event again, and without this guard it would
            // insert without end.
            if (!std::exchange(isFirst, false)) return;
            sender.InsertText(TextChangeTypes::AutoCorrect, 0, u"__");
        },
        EventHandlerPriority::Medium);
    auto before = document->CurrentSnapshot();
    EXPECT_TRUE(document->InsertText(TextChangeTypes::Typing, 1, u"x"));
    // The handler turns "ab" into "__ab" first. The pending insertion at 1 then moves to 3, still
    // between "a" and "b".
    EXPECT_EQ(TextOf(*document), u"__axb");
    EXPECT_EQ(TextSnapshotRange(before, 1, 2).TranslateTo(document->CurrentSnapshot(), {}).Text(), u"b");
    // Takes back the "x" alone; what the handler typed is an entry of its own.
    document->UndoHistory().Undo();
    EXPECT_EQ(TextOf(*document), u"__ab");

    // The handler now types while the undo is pending. The entry to be undone was made for "__ab",
    // but the text has become "____ab", so the undo gives up and leaves the handler's text in
    // place.
    isFirst = true;
    EXPECT_FALSE(document->UndoHistory().Undo()) << "the entry no longer fits the text";
    EXPECT_EQ(TextOf(*document), u"____ab");
}

TEST(TextDocument, TellsOfOneChangeAfterAnotherWhenHandlersEdit) {
    auto document = DocumentOf(u"");
    auto& stack = document->UndoHistory().UndoStack();
    bool isEditing = false;
    // Armed by insert below and good for one edit, as that edit calls the handlers again.
    auto editOnce = [&](std::u16string_view text) {
        if (!std::exchange(isEditing, false)) return;
        document->InsertText(TextChangeTypes::AutoCorrect, 0, text);
    };
    auto undoing = document->AddTextChangedEventHandler(
        [&](TextDocument& sender, const auto& arguments) {
            if (arguments.textChange->Type() == TextChangeTypes::Paste) sender.UndoHistory().Undo();
        },
        EventHandlerPriority::Immediate);
    auto early = document->AddTextChangedEventHandler([&](auto&, auto&) { editOnce(u"1"); }, EventHandlerPriority::High);
    auto followed = document->CurrentSnapshot();
    // Checks that the events form a chain without gaps: each starts at the snapshot where the one
    // before ended, and the document shows the new snapshot while handlers are told of it.
    auto following = document->TextChanged().Subscribe([&](TextDocument& sender, const auto& arguments) {
        EXPECT_EQ(arguments.oldSnapshot, followed);
        followed = arguments.newSnapshot;
        EXPECT_EQ(sender.CurrentSnapshot(), followed);
    });
    auto insert = [&](const TextChangeType& type) {
        isEditing = true;
        document->InsertText(type, 0, u"x");
        // When the outermost edit returns, the edits made by handlers have been told of as well.
        EXPECT_EQ(document->CurrentSnapshot(), followed);
    };
    insert(TextChangeTypes::Typing);
    EXPECT_EQ(TextOf(*document), u"1x");
    early.End();
    // This time the extra edit comes from a handler of the undo stack, and "x1x" becomes "2x1x".
    auto ofStack = stack.StackChanged().Subscribe([&](auto&, auto&) { editOnce(u"2"); });
    insert(TextChangeTypes::Typing);
    EXPECT_EQ(TextOf(*document), u"2x1x");
    ofStack.End();
    // The first handler's undo finds another text than the one that it was meant for.
    auto late = document->AddTextChangedEventHandler([&](auto&, auto&) { editOnce(u"3"); }, EventHandlerPriority::Low);
    insert(TextChangeTypes::Paste);
    EXPECT_EQ(TextOf(*document), u"3x2x1x");
}

TEST(TextDocument, StaysRightWhenHandlersThrow) {
    auto document = DocumentOf(u"");
    bool wasLastCalled = false;
    auto first = document->TextChanged().Subscribe([](auto&, auto&) { throw base::InvalidOperationException(u"first"); });
    auto second = document->TextChanged().Subscribe([](auto&, auto&) { throw base::NotSupportedException(u"second"); });
    auto last = document->TextChanged().Subscribe([&](auto&, auto&) { wasLastCalled = true; });
    // All handlers are called although two of them throw, and the first exception is the one that
    // reaches the caller. The edit itself stands.
    EXPECT_THROW(document->InsertText(TextChangeTypes::Typing, 0, u"x"), base::InvalidOperationException);
    EXPECT_TRUE(wasLastCalled);
    EXPECT_TRUE(document->IsModified());
    // The same holds for an undo: it throws, yet the text is back, the document is unmodified
    // again and a redo is possible.
    EXPECT_THROW(document->UndoHistory().Undo(), base::InvalidOperationException);
    EXPECT_EQ(TextOf(*document), u"");
    EXPECT_FALSE(document->IsModified());
    EXPECT_TRUE(document->UndoHistory().CanRedo());

    first.End();
    second.End();
    // Unlike those above, this handler runs before the change, so its exception keeps the version
    // from being made. The throwing handlers were ended first, which leaves this one as the source
    // of the exception.
    auto changing = document->AddTextChangingEventHandler([](auto&, auto&) { throw base::NotSupportedException(u""); },
                                                          EventHandlerPriority::Medium);
    EXPECT_THROW(document->InsertText(TextChangeTypes::Typing, 0, u"x"), base::NotSupportedException);
    EXPECT_EQ(document->CurrentSnapshot()->Version()->Next(), nullptr);
}

/// One region, at a fixed place.
class DocumentWithRegion : public TextDocument {
public:
    // Public, so that a test can change whether the edges count.
    ReadOnlyRegion region{{5, 10}};

protected:
    // Ignores the range that is asked for, so it may return a region that does not touch it; the
    // document has to compare the two itself.
    std::vector<ReadOnlyRegion> GetReadOnlyRegions(const TextRange&) const override { return {region}; }
};

TEST(TextDocument, ProtectsReadOnlyText) {
    auto document = base::Make<DocumentWithRegion>();
    // Loads the text anew each time, so the region always covers "56789". Loading does not ask for
    // the read-only check, the insertion does.
    auto insert = [&](int32_t offset) {
        document->SetText(u"0123456789abcdef");
        return document->InsertText(TextChangeTypes::Typing, offset, u"x", {.checkReadOnly = true});
    };
    // Both edges are open at first: text may go in at 5 and at 10, but not between them. With
    // includeLastEdge the insertion at 10 is refused as well.
    EXPECT_TRUE(insert(5));
    EXPECT_FALSE(insert(7));
    EXPECT_TRUE(insert(10));
    document->region.includeLastEdge = true;
    EXPECT_FALSE(insert(10));
    // Overlapping the region is enough, while {0, 5} merely touches it.
    EXPECT_TRUE(document->IsTextRangeReadOnly({8, 12}));
    EXPECT_FALSE(document->IsTextRangeReadOnly({0, 5}));

    // What counts is where an operation lands.
    document->SetText(u"0123456789abcdef");
    auto snapshot = document->CurrentSnapshot();
    // Takes five characters from the front, so that offset 12 of the older snapshot now means 7,
    // inside the region.
    document->DeleteText(TextChangeTypes::Delete, 0, 5);
    auto change = snapshot->CreateTextChange(TextChangeTypes::Typing, {.checkReadOnly = true});
    change->InsertText(12, u"x");
    EXPECT_FALSE(change->Apply());
    EXPECT_EQ(change->Operations()[0].StartOffset(), 12) << "a refused change keeps what was queued";

    document->SetIsReadOnly(true);
    EXPECT_FALSE(insert(1));
    EXPECT_TRUE(document->InsertText(TextChangeTypes::Typing, 1, u"x")) << "only the user is kept from editing";
}

TEST(TextChange, RecordsWhatItHasDone) {
    auto document = DocumentOf(u"ab\ncdef");
    // With SequentialOnly the offsets are those of the original text, whatever the earlier
    // operations did to its length. In return they must ascend, so the deletion at 0 is refused.
    auto change =
        document->CreateTextChange(TextChangeTypes::Replace, {.offsetDelta = TextChangeOffsetDelta::SequentialOnly});
    change->ReplaceText(1, 3, u"1\r\n2\r3");
    change->InsertText(5, u"__");
    EXPECT_THROW(change->DeleteText(0, 1), base::ArgumentException);
    ASSERT_TRUE(change->Apply());
    EXPECT_EQ(TextOf(*document), u"a1\n2\n3d__ef");
    const auto& first = change->Operations()[0];
    EXPECT_EQ(first.DeletedText(), u"b\nc");
    // Line breaks become "\n" on the way in, so the six characters given count as five from here
    // on.
    EXPECT_EQ(first.InsertedText(), u"1\n2\n3");
    EXPECT_EQ(first.StartPosition(), (TextPosition{0, 1}));
    EXPECT_EQ(first.DeletionEndPosition(), (TextPosition{1, 1}));
    EXPECT_EQ(first.InsertionEndPosition(), (TextPosition{2, 1}));
    // The first operation put five characters in place of three, so the original offset 5 became
    // 7.
    EXPECT_EQ(change->Operations()[1].StartOffset(), 7);
    EXPECT_EQ(change->Operations()[1].ToString(), u"{TextInsertOp: StartOffset=7, InsertedText=__}");
    TextSnapshotChangedEventArgs arguments{change->Snapshot(), document->CurrentSnapshot(), change};
    // Spans from the start of the first operation to the end of the last insertion, 7 + 2.
    EXPECT_EQ(arguments.ChangedSnapshotRange().TextRange(), TextRange(1, 9));
}

TEST(TextChange, PutsTextIntoTheDocumentsLetterCase) {
    auto document = DocumentOf(u"");
    document->SetAutoCharacterCasing(CharacterCasing::Upper);
    auto change = document->CreateTextChange(TextChangeTypes::Typing);
    document->SetAutoCharacterCasing(CharacterCasing::Normal);
    change->InsertText(0, u"stra\u00dfe");
    change->Apply();
    EXPECT_EQ(TextOf(*document), u"STRA\u00dfE") << "the setting at the creation counts, and the length never changes";

    document->SetAutoCharacterCasing(CharacterCasing::Lower);
    // Loaded text takes on the document's letter case, too.
    document->SetText(StringTree(u"FROM A FILE"));
    EXPECT_EQ(TextOf(*document), u"from a file");
}

TEST(TextChange, CountsAsWholeReplacementOnlyWhenItIsOne) {
    auto document = DocumentOf(u"a1");
    auto change =
        document->CreateTextChange(TextChangeTypes::ReplaceAll, {.offsetDelta = TextChangeOffsetDelta::SequentialOnly});
    // Together the two operations touch the whole text, but neither does so alone, so the change
    // has no replacement of the whole text.
    change->ReplaceText(0, 1, u"a");
    change->ReplaceText(1, 1, u"");
    change->Apply();
    EXPECT_EQ(TextOf(*document), u"a");
    EXPECT_EQ(change->LastTextReplacementOperationIndex(), -1);
    document->UndoHistory().Undo();
    EXPECT_EQ(TextOf(*document), u"a1");

    // Lines that change places leave nothing for a moment.
    change = document->CreateTextChange(TextChangeTypes::MoveSelectedLinesUp);
    change->DeleteText(0, 2);
    change->InsertText(0, u"a1");
    change->Apply();
    EXPECT_EQ(change->LastTextReplacementOperationIndex(), -1);

    // It would have been the whole text of its snapshot.
    change = document->CreateTextChange(TextChangeTypes::Replace);
    change->ReplaceText(0, 2, u"b");
    // Comes between the queuing and the applying. Were the change still taken for a whole
    // replacement, "kept" would be lost.
    document->InsertText(TextChangeTypes::Typing, 2, u"kept");
    change->Apply();
    EXPECT_EQ(TextOf(*document), u"bkept");
}

/// Inserts something else than it was told to, as an editor does that trims blanks.
class ReplacingDocument : public TextDocument {
protected:
    std::optional<std::u16string> GetTextReplacementInsertText(const TextChangeOperation&) override { return u"other"; }
};

TEST(TextChange, RestoresExactlyWhatWasThere) {
    auto document = base::Make<ReplacingDocument>();
    document->InsertText(TextChangeTypes::Typing, 0, u"typed  ");
    // The hook steps in here, where the whole text is replaced; the insertion above kept its own
    // text, as the undo shows.
    document->SetText(TextChangeTypes::Paste, u"pasted");
    EXPECT_EQ(TextOf(*document), u"other");
    // Set between the edit and its undo, to show that undo and redo put back the recorded text
    // without the hook or the letter case having a say.
    document->SetAutoCharacterCasing(CharacterCasing::Upper);
    document->UndoHistory().Undo();
    EXPECT_EQ(TextOf(*document), u"typed  ");
    document->UndoHistory().Redo();
    EXPECT_EQ(TextOf(*document), u"other");
}

TEST(TextChange, MovesThePendingSelection) {
    auto document = DocumentOf(u"0123456789\nabc");
    auto apply = [&](const TextPositionRange& range) {
        auto change = document->CreateTextChange(TextChangeTypes::Typing);
        change->InsertText(11, u"x");
        change->Apply(*TextPositionRange::CreateCollection(range, false), TextRangeTrackingModes::Default);
        return change->PostSelectionPositionRanges()->Primary();
    };
    EXPECT_EQ(apply({0, 2, 0, 20}), TextPositionRange(0, 2, 0, 20)) << "characters beyond the end of the line are kept";
    EXPECT_EQ(apply({0, 20, 0, 2}), TextPositionRange(0, 20, 0, 2)) << "so is the direction";
    EXPECT_EQ(apply({1, 1, 1, 1}), TextPositionRange(1, 2, 1, 2));
    EXPECT_EQ(apply({4, 3, 4, 3}), TextPositionRange(4, 3, 4, 3)) << "and lines below the text";

    auto change = document->CreateTextChange(TextChangeTypes::Typing);
    change->InsertText(0, u"\n");
    const TextRange ranges[] = {{0, 1}, {2, 3}};
    change->Apply(ranges, 1, std::nullopt);
    EXPECT_EQ(change->PostSelectionPositionRanges()->Primary(), TextPositionRange(1, 1, 1, 2));
}

/// Each operation of a change that was made on an older snapshot lands between the characters that it was meant for. All
/// characters are different, so neighbours tell the place.
TEST(TextChange, LandsWhereItWasMeantAlsoOnAnOlderSnapshot) {
    unsigned seed = std::random_device()();
    // Shows the seed with a failure, so that the same run can be repeated with it.
    SCOPED_TRACE("seed " + std::to_string(seed));
    std::mt19937 random(seed);
    auto number = [&](int32_t low, int32_t high) { return std::uniform_int_distribution(low, high)(random); };
    for (int round = 0; round < 300; ++round) {
        std::u16string text;
        // These characters differ from one another and from the letters inserted below, so a
        // search finds the one place that is meant.
        for (char16_t character = 0x4E00; text.size() < 60; ++character) text += character;
        auto document = DocumentOf(text);
        auto snapshot = document->CurrentSnapshot();

        // The change replaces the characters at the fives, others meanwhile edit those at the tens.
        std::vector<int32_t> places = {5, 15, 25, 35, 45, 55};
        std::shuffle(places.begin(), places.end(), random);
        auto change = snapshot->CreateTextChange(TextChangeTypes::Replace);
        std::u16string expected = text;
        char16_t marker = u'A';
        for (int32_t place : places) {
            // In this mode an offset counts in the text as the change's earlier operations leave
            // it. At this point the expected text holds just those, so the place found in it is
            // the offset to queue.
            size_t queuedAt = expected.find(text[place]);
            // Zero to three copies of a letter of its own for each operation; zero makes it a
            // plain deletion.
            std::u16string inserted(number(0, 3), marker++);
            change->ReplaceText(static_cast<int32_t>(queuedAt), 1, inserted);
            expected.replace(queuedAt, 1, inserted);
        }
        for (int edit = number(1, 4); edit > 0; --edit) {
            char16_t anchor = text[10 * number(0, 5)];
            auto edited = TextOf(*document);
            // An earlier edit may have replaced this character already.
            if (edited.find(anchor) == std::u16string::npos) continue;
            std::u16string typed(number(0, 4), u'z');
            document->ReplaceText(TextChangeTypes::Typing, static_cast<int32_t>(edited.find(anchor)), 1, typed);
            // The document lacks the queued operations and the expected text has them, so the same
            // edit sits at different offsets and is found by its character in both.
            expected.replace(expected.find(anchor), 1, typed);
        }
        ASSERT_TRUE(change->Apply());
        ASSERT_EQ(TextOf(*document), expected);
        // Undo and redo of the applied change must land in the right places too, among the edits
        // made by others.
        document->UndoHistory().Undo();
        document->UndoHistory().Redo();
        ASSERT_EQ(TextOf(*document), expected);
    }
}

/// Many operations are applied in one pass over the text, and taken back in one: with the same records as one by one.
TEST(TextChange, AppliesAndUndoesManyOperationsAtOnce) {
    std::u16string text, replaced;
    for (int line = 0; line < 2000; ++line) {
        text += u"a\nkey=1;\n";
        replaced += u"a";
        replaced += line % 3 == 0 ? u"" : u"\n\n";
        replaced += u"=1;\n";
    }
    auto document = DocumentOf(text);
    auto change =
        document->CreateTextChange(TextChangeTypes::ReplaceAll, {.offsetDelta = TextChangeOffsetDelta::SequentialOnly});
    // A line has nine characters, and the four from its second on are "\nkey". One line in three
    // loses them, the others get two line breaks instead, given as "\r\n\n". The offsets are those
    // of the original text.
    for (int line = 0; line < 2000; ++line) change->ReplaceText(line * 9 + 1, 4, line % 3 == 0 ? u"" : u"\r\n\n");
    ASSERT_TRUE(change->Apply());
    ASSERT_EQ(TextOf(*document), replaced);

    base::Ref<TextChange> undo;
    // An undo is a change with operations of its own, which can be had from the event.
    auto changed = document->TextChanged().Subscribe([&](auto&, const auto& arguments) { undo = arguments.textChange; });
    ASSERT_TRUE(document->UndoHistory().Undo());
    ASSERT_EQ(TextOf(*document), text);
    ASSERT_EQ(undo->Operations().size(), 2000u);
    for (size_t index : {0, 700, 1999}) {
        // The undo goes from the last operation to the first. When its turn comes, all operations
        // before it are still in effect, so the recorded offset holds without correction;
        // insertion and deletion have changed places.
        const auto& done = change->Operations()[1999 - index];
        const auto& operation = undo->Operations()[index];
        EXPECT_EQ(operation.StartOffset(), done.StartOffset()) << "from the last one to the first";
        EXPECT_EQ(operation.StartPosition(), done.StartPosition());
        EXPECT_EQ(operation.DeletionEndPosition(), done.InsertionEndPosition());
        EXPECT_EQ(operation.InsertionEndPosition(), done.DeletionEndPosition());
        EXPECT_EQ(operation.DeletedText(), done.InsertedText());
        EXPECT_EQ(operation.InsertedText(), u"\nkey");
        EXPECT_FALSE(operation.IsTextReplacement());
    }
    document->UndoHistory().Redo();
    EXPECT_EQ(TextOf(*document), replaced);
}

TEST(TextChange, RefusesOffsetsOutsideTheText) {
    auto document = DocumentOf(u"abc");
    EXPECT_THROW(document->InsertText(TextChangeTypes::Typing, 4, u"x"), base::ArgumentOutOfRangeException);
    // The start lies within the text, but the end, 4, is beyond its length of 3.
    EXPECT_THROW(document->DeleteText(TextChangeTypes::Delete, 2, 2), base::ArgumentOutOfRangeException);
    EXPECT_EQ(TextOf(*document), u"abc");
    // A change without operations has nothing to apply and says so.
    EXPECT_FALSE(document->CreateTextChange(TextChangeTypes::Typing)->Apply());
}

}  // namespace
}  // namespace veltramond::text
