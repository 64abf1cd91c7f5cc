/*
 * Drives incremental search through key presses and looks at the selection it leaves, written as
 * brackets around the selected text and a bar at the caret. Results may arrive after the key
 * press, so the tests wait with ComesTo or RunUntil before they go on. Typed text extends the
 * search text while a search is active, and goes into the document once it has ended.
 */
#include "veltramond/editor/tests/search_fixture.h"

#include <gtest/gtest.h>

namespace veltramond::editor {
namespace {

using platform::VirtualKey;
using platform::VirtualKeyModifiers;

// Starts a search before each test. The text ends with a character of two UTF-16 units.
struct IncrementalSearches : testing::Test, SearchFixture {
    IncrementalSearches() : SearchFixture(u"|ab abc ab\U0001F600") {
        host.PressKey(VirtualKey::I, VirtualKeyModifiers::Control);
    }
    bool IsActive() { return corvanta->IncrementalSearch().IsActive(); }
    const std::u16string& FindText() { return corvanta->IncrementalSearch().SearchOptions()->FindText(); }
};

TEST_F(IncrementalSearches, FindWhatIsTyped) {
    host.Type(u"ab");
    EXPECT_TRUE(ComesTo(u"[ab|] abc ab\U0001F600"));
    host.Type(u"c");
    EXPECT_TRUE(ComesTo(u"ab [abc|] ab\U0001F600"));
    // The shorter text is found where the longer one was, not back at the first "ab".
    host.PressKey(VirtualKey::Back);
    EXPECT_TRUE(ComesTo(u"ab [ab|]c ab\U0001F600"));
    host.PressKey(VirtualKey::I, VirtualKeyModifiers::Control);
    EXPECT_TRUE(ComesTo(u"ab abc [ab|]\U0001F600"));
    host.PressKey(VirtualKey::I, VirtualKeyModifiers::Control | VirtualKeyModifiers::Shift);
    EXPECT_TRUE(ComesTo(u"ab [ab|]c ab\U0001F600"));
    host.PressKey(VirtualKey::Escape);
    EXPECT_FALSE(IsActive());
    EXPECT_EQ(Text(), u"ab ab|c ab\U0001F600");
    host.Type(u"x");
    EXPECT_EQ(Text(), u"ab abx|c ab\U0001F600");
}

TEST_F(IncrementalSearches, EndWithEnterAtWhatIsFound) {
    for (auto key : {VirtualKey::Enter, VirtualKey::Tab}) {
        host.Type(u"abc");
        host.PressKey(key);
        EXPECT_FALSE(IsActive());
        EXPECT_TRUE(ComesTo(u"ab [abc|] ab\U0001F600"));
        host.PressKey(VirtualKey::I, VirtualKeyModifiers::Control);
    }
}

TEST_F(IncrementalSearches, IgnoreWhatLeadsNowhere) {
    int searches = 0;
    auto search = corvanta->ViewSearch().Subscribe([&](auto&, auto&) { ++searches; });
    host.Type(u"\U0001F600");
    EXPECT_TRUE(ComesTo(u"ab abc ab[\U0001F600|]"));
    host.Type(u"x");
    EXPECT_TRUE(RunUntil([&] { return searches == 2; }));
    // Nothing is added once the text has no match, so a single Back takes off the x. This needs
    // the failed search to have reported, which is why its event is awaited first. The second Back
    // removes both halves of the surrogate pair.
    host.Type(u"yz");
    EXPECT_EQ(FindText(), u"\U0001F600x");
    host.PressKey(VirtualKey::Back);
    host.PressKey(VirtualKey::Back);
    EXPECT_EQ(FindText(), u"");
    host.PressKey(VirtualKey::Back);
    EXPECT_TRUE(IsActive());
}

TEST_F(IncrementalSearches, EndWithAnythingElse) {
    std::function<void()> ends[] = {
        [&] { host.PressKey(VirtualKey::Right); },
        [&] { Document().InsertText(text::TextChangeTypes::Paste, 0, u"x"); },
        [&] { host.PressKey(VirtualKey::F, VirtualKeyModifiers::Control); },
    };
    // Ctrl+F has to come last, because no incremental search starts after it.
    for (const auto& end : ends) {
        EXPECT_TRUE(IsActive());
        end();
        EXPECT_FALSE(IsActive());
        host.PressKey(VirtualKey::I, VirtualKeyModifiers::Control);
    }
    // The search box is there for it.
    EXPECT_FALSE(IsActive());
}

TEST_F(IncrementalSearches, MayEndWhileSomebodyHearsOfTheirText) {
    for (auto key : {VirtualKey::B, VirtualKey::Back}) {
        host.Type(u"a");
        // Moving the caret ends the search from within the change of its own text, while the key
        // is still being handled. Switching between 3 and 4 makes sure that the caret moves.
        auto change = corvanta->IncrementalSearch().SearchOptions()->PropertyChanged().Subscribe(
            [&](auto&, auto&) { Selection().SetCaretOffset(Selection().EndOffset() == 3 ? 4 : 3); });
        key == VirtualKey::Back ? host.PressKey(key) : host.Type(u"b");
        EXPECT_FALSE(IsActive());
        host.PressKey(VirtualKey::I, VirtualKeyModifiers::Control);
    }
}

}  // namespace
}  // namespace veltramond::editor
