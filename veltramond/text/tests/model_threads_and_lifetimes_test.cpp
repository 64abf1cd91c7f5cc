/*
 * Checks the document's versions under threads and at the end of their lives. One test lets three
 * readers take snapshots while the main thread edits, undoes and cancels changes. The other two
 * release a document while snapshots or undo entries are still held, and measure what remains.
 */
#include "veltramond/text/model/undo_history.h"
#include "veltramond/text/tests/model_fixture.h"

#include <atomic>
#include <gtest/gtest.h>
#include <malloc.h>
#include <thread>

namespace veltramond::text {
namespace {

TEST(TextDocumentThreads, ReadSnapshotsWhileTheDocumentIsEdited) {
    auto document = base::Make<TextDocument>();
    document->SetText(std::u16string(30000, u'x') + u"\n");
    std::atomic<bool> isDone = false;
    auto read = [&] {
        auto first = document->CurrentSnapshot();
        auto place = first->Version()->CreateRange({100, 200});
        // Readers leave only by this flag or by a failed ASSERT, so the main thread must set it
        // before it joins them.
        while (!isDone) {
            auto snapshot = document->CurrentSnapshot();
            auto reader = snapshot->GetBufferReader(snapshot->Length() / 2);
            int32_t lineFeeds = 0;
            for (int count = 0; count < 500 && !reader.IsAtEnd(); ++count) lineFeeds += reader.Read() == u'\n';
            ASSERT_LE(lineFeeds, snapshot->Lines().Count());
            ASSERT_EQ(snapshot->Version()->Length(), snapshot->Length());
            auto translated = place.Translate(snapshot).TextRange();
            ASSERT_EQ(translated, TextSnapshotRange(first, 100, 200).TranslateTo(snapshot, {}).TextRange());
            ASSERT_GT(snapshot->TabSize() + document->IsModified(), 0);
        }
    };
    std::thread readers[] = {std::thread(read), std::thread(read), std::thread(read)};
    // Cancelled changes leave versions that readers may just be looking at.
    int changeCount = 0;
    auto changing = document->AddTextChangingEventHandler(
        [&](auto&, auto& arguments) { arguments.cancel = ++changeCount % 3 == 0; }, EventHandlerPriority::Medium);
    for (int edit = 0; edit < 1500; ++edit) {
        // Even edits insert and odd ones replace one character: edit 3 replaces {21, 22}.
        int32_t offset = edit * 7 % document->CurrentSnapshot()->Length();
        document->ReplaceText(TextChangeTypes::Typing, {offset, offset + edit % 2}, u"a\nb");
        if (edit % 10 == 0) document->UndoHistory().Undo();
        document->SetTabSize(1 + edit % 8);
    }
    isDone = true;
    for (auto& reader : readers) reader.join();
}

TEST(TextDocumentLifetime, ALongHistoryEndsWithoutRecursionAndGivesItsMemoryBack) {
    // Large blocks are mapped outside the heap and counted in hblkhd alone, hence the sum.
    auto usedMemory = [] { return mallinfo2().uordblks + mallinfo2().hblkhd; };
    auto before = usedMemory();
    {
        auto document = base::Make<TextDocument>();
        // It keeps every version from the first one on.
        auto first = document->CurrentSnapshot();
        int32_t edits = EditCount(100000);
        for (int32_t edit = 0; edit < edits; ++edit) {
            document->InsertText(TextChangeTypes::Typing, edit, edit % 50 == 0 ? u"\n" : u"x");
        }
        EXPECT_EQ(document->CurrentSnapshot()->Version()->Number(), edits);
        // With the document gone, `first` alone holds the chain of versions. Its reset then frees
        // them all, which would take one nested call for each version if done recursively.
        document.reset();
        first.reset();
    }
    // One mebibyte of slack allows for what the allocator and the library keep.
    EXPECT_LT(usedMemory(), before + (1 << 20));
}

TEST(TextDocumentLifetime, NothingKeepsADocumentAlive) {
    auto document = base::Make<TextDocument>();
    document->InsertText(TextChangeTypes::Typing, 0, u"x");
    base::WeakRef<TextDocument> link = document;
    // Snapshot and undo entry are still held when the link is tested, so neither may own the
    // document.
    auto snapshot = document->CurrentSnapshot();
    auto entry = document->UndoHistory().UndoStack().GetTextChange(0);
    document.reset();
    EXPECT_TRUE(link.expired());
}

}  // namespace
}  // namespace veltramond::text
