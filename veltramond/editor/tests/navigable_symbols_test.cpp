/*
 * Drives a symbol selector attached to an editor and checks both directions: the selected root and
 * member follow the caret, and choosing a symbol moves the caret to it. The tests place the caret
 * by searching the text, let the host's clock run and then read the selection as one string.
 * Besides the fixture's language, a small provider whose answer depends on the caret shows when
 * symbols are asked for again.
 */
#include "veltramond/editor/popups/navigable_symbol_selector.h"
#include "veltramond/editor/tests/steps_fixture.h"
#include "veltramond/platform/controls/combo_box.h"
#include "veltramond/platform/elements/grid.h"
#include "veltramond/platform/elements/visual_tree_helper.h"

#include <gtest/gtest.h>

namespace veltramond::editor {
namespace {

struct SymbolsFixture : StepsFixture {
    // The "|" in the text marks where the caret starts, here in the body of One.
    SymbolsFixture()
        : StepsFixture(
              u"group A {\n task One() {\n|  x\n }\n\n task Two() {\n }\n}\ngroup B {\n task Three() { }\n task Four() { "
              u"}\n}\n") {
        selector->SetCorvanta(corvanta);
    }
    static std::u16string NameOf(const Ref<NavigableSymbol>& symbol) { return symbol ? *symbol->GetText() : u"none"; }
    /// In brackets when the caret is not inside.
    std::u16string Selected() {
        auto show = [](const auto& symbol, bool isInside) {
            return isInside ? NameOf(symbol) : u"(" + NameOf(symbol) + u")";
        };
        return show(selector->SelectedRootSymbol(), selector->IsInSelectedRootSymbol()) + u" " +
               show(selector->SelectedMemberSymbol(), selector->IsInSelectedMemberSymbol());
    }
    void MoveTo(std::u16string_view text) {
        // The text must occur in the document, since a failed search would turn into offset -1.
        // The first match counts, and line ends are read as one character so that the index fits
        // the document's offsets.
        Selection().SetCaretOffset(
            static_cast<int32_t>(Document().CurrentSnapshot()->GetText(text::LineTerminator::Newline).find(text)));
        // Work that the selector puts off gets its turn here, before a test reads the selection.
        host.Advance(std::chrono::milliseconds(1100));
    }
    Ref<NavigableSymbolSelector> selector = Make<NavigableSymbolSelector>();
};

TEST(NavigableSymbols, FollowTheCaret) {
    SymbolsFixture editor;
    EXPECT_EQ(editor.Selected(), u"A One");
    // This match begins on the empty line between the two tasks, so the caret is in neither and
    // the one that follows is shown.
    editor.MoveTo(u"\n task Two");
    EXPECT_EQ(editor.Selected(), u"A (Two)");
    // No task follows the caret in group A here, so the last one before it stays.
    editor.MoveTo(u"}\ngroup B");
    EXPECT_EQ(editor.Selected(), u"A (Two)");
    editor.MoveTo(u"Three");
    EXPECT_EQ(editor.Selected(), u"B Three");
    editor.host.Type(u"Not");
    editor.host.Advance(std::chrono::milliseconds(1500));
    EXPECT_EQ(editor.Selected(), u"B NotThree");
    editor.Document().SetLanguage(text::SyntaxLanguage::PlainText());
    EXPECT_FALSE(editor.selector->RootSymbols());
    EXPECT_EQ(editor.Selected(), u"(none) (none)");
}

/// Knows but the line of the caret.
class LineSymbols final : public Object, public INavigableSymbolProvider {
public:
    NavigableSymbolSet GetSymbols(const NavigableRequestContext&, const text::TextSnapshotOffset& offset,
                                  const Ref<NavigableSymbol>& parentSymbol) override {
        if (parentSymbol) return {};
        auto line = offset.Line();
        // The range is the whole line of the caret, so the answer goes stale as soon as the caret
        // reaches another line; the true goes with such an answer.
        return {{Make<NavigableSymbol>(line.SnapshotRange(), Make<HtmlContentProvider>(line.Text()))}, true};
    }
};

TEST(NavigableSymbols, AreAskedForAgainWhereTheyDependOnTheCaret) {
    SymbolsFixture editor;
    auto language = Make<text::SyntaxLanguage>(u"Lines");
    language->RegisterService<INavigableSymbolProvider>(Make<LineSymbols>());
    editor.Document().SetLanguage(language);
    editor.MoveTo(u"group B");
    EXPECT_EQ(editor.Selected(), u"group B { (none)");
    // The text has not changed since the last check, so a kept answer would still show group B.
    editor.MoveTo(u"group A");
    EXPECT_EQ(editor.Selected(), u"group A { (none)");
}

TEST(NavigableSymbols, LeadToTheirPlaces) {
    SymbolsFixture editor;
    editor.selector->SetSelectedRootSymbol((*editor.selector->RootSymbols())[1]);
    EXPECT_EQ(editor.Line(), u"|group B {");
    EXPECT_EQ(editor.Selected(), u"B (Three)");
    EXPECT_TRUE(editor.View().HasFocus());
    // Index 1 is Four. The caret lands on its name and not at the start of its line.
    editor.selector->SetSelectedMemberSymbol((*editor.selector->MemberSymbols())[1]);
    EXPECT_EQ(editor.Line(), u"task |Four() { }");

    // So does the one that is selected already.
    editor.host.SetContent(nullptr);
    auto page = Make<platform::Grid>();
    for (const Ref<platform::UIElement>& part : std::vector<Ref<platform::UIElement>>{editor.corvanta, editor.selector})
        page->Children().Add(part);
    editor.host.SetContent(page);
    editor.host.RunUntilIdle();
    // The caret goes one character behind the start of Four, so choosing Four again has a visible
    // effect: it must go back in front of the F.
    editor.MoveTo(u"our()");
    ASSERT_EQ(editor.Selected(), u"B Four");
    auto isMembers = [](const platform::ComboBox& box) { return box.Name() == u"Members"; };
    auto members = platform::VisualTreeHelper::GetDescendant<platform::ComboBox>(*editor.selector, isMembers);
    ASSERT_TRUE(members);
    members->Focus(platform::FocusState::Keyboard);
    editor.host.PressKey(platform::VirtualKey::Space);
    editor.host.PressKey(platform::VirtualKey::Enter);
    EXPECT_EQ(editor.Line(), u"task |Four() { }");
    EXPECT_TRUE(editor.View().HasFocus());

    std::vector<Ref<NavigableSymbol>> symbols;
    for (auto markup : {u"<b>Zeta</b>", u"alpha"})
        symbols.push_back(Make<NavigableSymbol>(text::TextSnapshotRange(), Make<HtmlContentProvider>(markup)));
    // A symbol without content is put first and must end up behind the two named ones. Zeta after
    // alpha shows that neither tags nor case decide the order.
    symbols.insert(symbols.begin(), Make<NavigableSymbol>(text::TextSnapshotRange(), nullptr));
    NavigableSymbol::Sort(symbols);
    EXPECT_EQ(*symbols[0]->GetText(), u"alpha");
    EXPECT_EQ(*symbols[1]->GetText(), u"Zeta");
}

}  // namespace
}  // namespace veltramond::editor
