// Drives a document and a plain string through the same random edits. A failure prints the seed; VELTRAMOND_TEST_SEED runs
// it again.

#include "veltramond/text/model/undo_history.h"
#include "veltramond/text/tests/model_fixture.h"

#include <gtest/gtest.h>
#include <random>

namespace veltramond::text {
namespace {

// Keeps text equal to what the document should hold. Edit makes one random step in both and
// CheckText compares them. Undo and Redo take their text back from the document and check it
// against the hash recorded when it was first reached.
class RandomEdits {
public:
    explicit RandomEdits(unsigned seed) : random(seed) {
        // Both stacks must keep all entries: done has a hash for each, and UndoAllAndRedoAll has
        // to get back to the empty text.
        document->UndoHistory().UndoStack().SetCapacity(-1);
        document->UndoHistory().RedoStack().SetCapacity(-1);
        done.push_back(Hash(text));
    }

    void Edit() {
        // Of 20 equally likely numbers, 9 type, 6 replace, 2 undo and 2 redo. The one left goes to
        // ReplaceEverything, which acts in only one of ten calls.
        int kind = Number(0, 19);
        if (kind < 9) {
            Type();
        } else if (kind < 15) {
            Replace();
        } else if (kind < 16) {
            ReplaceEverything();
        } else if (kind < 18) {
            Undo();
        } else {
            Redo();
        }
        TrackRanges();
    }

    void CheckText() const {
        auto snapshot = document->CurrentSnapshot();
        ASSERT_EQ(snapshot->GetText(LineTerminator::Newline), text);
        ASSERT_EQ(snapshot->Version()->Length(), static_cast<int32_t>(text.size()));
        // A break ends one line and starts another, so even an empty text has a line.
        ASSERT_EQ(snapshot->Lines().Count(), std::count(text.begin(), text.end(), u'\n') + 1);
    }

    void UndoAllAndRedoAll() {
        // The run may end with steps still to be redone. Redoing all then goes past this text, so
        // the last loop undoes until it is found again.
        std::u16string latest = text;
        while (document->UndoHistory().CanUndo()) Undo();
        CheckText();
        EXPECT_EQ(text, u"");
        EXPECT_FALSE(document->IsModified());
        while (document->UndoHistory().CanRedo()) Redo();
        CheckText();
        while (document->UndoHistory().CanUndo() && text != latest) Undo();
        EXPECT_EQ(text, latest);
    }

private:
    int32_t Number(int32_t low, int32_t high) { return std::uniform_int_distribution(low, high)(random); }
    static size_t Hash(const std::u16string& value) { return std::hash<std::u16string>()(value); }

    std::u16string Words() {
        std::u16string words;
        int32_t length = Number(0, 30) == 0 ? Number(0, 12000) : Number(0, 12);
        for (int32_t index = 0; index < length; ++index) words += u"ab \ncd\te\u00e9"[Number(0, 8)];
        return words;
    }

    void Recorded() {
        // A merged change has replaced the entry on top.
        auto count = static_cast<size_t>(document->UndoHistory().UndoStack().Count());
        // done holds one hash more than the stack has entries, the first being the text before
        // them all. If a change makes 3 entries out of 2, the 3 hashes stay and a fourth is added.
        // After a merge there are still 2, so the top hash is dropped and replaced.
        done.resize(count);
        done.push_back(Hash(text));
        undone.clear();
    }

    void Type() {
        // Mostly where the last character went, as people do.
        if (Number(0, 9) == 0 || caret > int32_t(text.size())) caret = Number(0, int32_t(text.size()));
        std::u16string typed(1, u"xyz\n"[Number(0, 3)]);
        ASSERT_TRUE(document->InsertText(TextChangeTypes::Typing, caret, typed));
        text.insert(caret++, typed);
        Recorded();
    }

    void Replace() {
        // A sequential change takes offsets in the text before the change, and they only go
        // forward. Otherwise each offset counts in the text as the earlier operations have left
        // it.
        bool isSequential = Number(0, 1) == 0;
        TextChangeOptions options{.canMergeIntoPreviousChange = Number(0, 5) == 0};
        if (isSequential) options.offsetDelta = TextChangeOffsetDelta::SequentialOnly;
        auto change = document->CreateTextChange(TextChangeTypes::Replace, options);
        int32_t formerEnd = 0;
        int32_t delta = 0;
        auto formerLength = static_cast<int32_t>(text.size());
        for (int32_t count = Number(1, Number(0, 9) == 0 ? 40 : 3); count > 0; --count) {
            int32_t start =
                isSequential ? Number(formerEnd, std::min(formerLength, formerEnd + 300)) : Number(0, text.size());
            int32_t end = isSequential ? formerLength : static_cast<int32_t>(text.size());
            int32_t length = std::min(end - start, Number(0, 40) == 0 ? Number(0, 20000) : Number(0, 9));
            std::u16string words = Words();
            change->ReplaceText(start, length, words);
            // delta turns a former offset into one in the changed text: once 2 characters have
            // given way to 5, former offset 10 lies at 13. It stays 0 if the change is not
            // sequential.
            text.replace(start + delta, length, words);
            if (!isSequential) continue;
            formerEnd = start + length;
            delta += static_cast<int32_t>(words.size()) - length;
        }
        ASSERT_TRUE(change->Apply());
        Recorded();
    }

    void ReplaceEverything() {
        if (Number(0, 9) != 0) return;
        text = Words();
        ASSERT_TRUE(document->SetText(TextChangeTypes::Paste, text));
        Recorded();
    }

    void Undo() {
        if (!document->UndoHistory().Undo()) return;
        undone.push_back(done.back());
        done.pop_back();
        TakeText(done.back());
    }

    void Redo() {
        if (!document->UndoHistory().Redo()) return;
        done.push_back(undone.back());
        undone.pop_back();
        TakeText(done.back());
    }

    void TakeText(size_t expectedHash) {
        text = document->CurrentSnapshot()->GetText(LineTerminator::Newline);
        ASSERT_EQ(Hash(text), expectedHash);
    }

    /// Ranges that are translated at each change, and at once over many, end at the same place.
    void TrackRanges() {
        auto snapshot = document->CurrentSnapshot();
        // About one call in 51 starts over with new ranges, so they are followed over spans of
        // differing length.
        if (ranges.empty() || Number(0, 50) == 0) {
            ranges.clear();
            start = snapshot;
            for (int count = 0; count < 5; ++count) {
                TextRange range(Number(0, snapshot->Length()), Number(0, snapshot->Length()));
                // Mixes the four lowest bits at random or, at least half the time, sets none of
                // them; 32 is added half the time and 16 never.
                auto modes = static_cast<TextRangeTrackingModes>(Number(0, 1) * Number(0, 15) + Number(0, 1) * 32);
                ranges.push_back({snapshot->Version()->CreateRange(range, modes), range, modes});
            }
        }
        for (auto& [versionRange, range, modes] : ranges) {
            auto translated = versionRange.Translate(snapshot).TextRange();
            ASSERT_EQ(translated, TextSnapshotRange(start, range).TranslateTo(snapshot, modes).TextRange());
        }
    }

    struct TrackedRange {
        TextVersionRange versionRange;
        TextRange range;
        TextRangeTrackingModes modes;
    };

    std::mt19937 random;
    base::Ref<TextDocument> document = base::Make<TextDocument>();
    std::u16string text;
    // Replacements and undo do not move it, so Type first checks that it still lies within the
    // text.
    int32_t caret = 0;
    // The texts before and after each entry of the two stacks.
    std::vector<size_t> done;
    std::vector<size_t> undone;
    // The snapshot in which ranges were made, where the translation over many changes starts.
    base::Ref<TextSnapshot> start;
    std::vector<TrackedRange> ranges;
};

TEST(TextDocumentRandomEdits, AgreeWithAPlainString) {
    const char* givenSeed = std::getenv("VELTRAMOND_TEST_SEED");
    unsigned seed = givenSeed ? std::atoi(givenSeed) : std::random_device()() % 1000000;
    int32_t edits = EditCount(3000);
    SCOPED_TRACE("VELTRAMOND_TEST_SEED=" + std::to_string(seed));
    RandomEdits run(seed);
    for (int32_t edit = 0; edit < edits; ++edit) {
        run.Edit();
        if (edit % 50 == 0) run.CheckText();
        // A failed ASSERT leaves only the method it stands in, so the loop has to stop by itself.
        if (testing::Test::HasFatalFailure()) return;
    }
    run.CheckText();
    run.UndoAllAndRedoAll();
}

}  // namespace
}  // namespace veltramond::text
