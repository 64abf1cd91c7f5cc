/*
 * Sets up a text view on a headless host so that tests can look at the layout of its lines.
 * TextViewFixture makes the host, a Corvanta with the text and a BareTextView whose size is given
 * in columns and rows. Changes of tags and collapsed regions reach the view as events, which make
 * the lines concerned invalid. Tests can then scroll, replace text and read back the rows in view.
 */
#pragma once

#include "veltramond/editor/highlighting/highlighting_style_registry.h"
#include "veltramond/editor/view/corvanta.h"
#include "veltramond/editor/view/lines/collapsed_region_manager.h"
#include "veltramond/editor/view/lines/text_view_line_manager.h"
#include "veltramond/editor/view/text_view.h"
#include "veltramond/platform/windows/headless_host.h"
#include "veltramond/platform/windows/view_context.h"
#include "veltramond/text/lexing/tagging/collection_tagger.h"
#include "veltramond/text/lexing/tagging/tagger_provider.h"

#include <string>
#include <vector>

namespace veltramond::editor {

/// A view without scroll bars and margins, as large as a test wants it.
class BareTextView final : public TextView {
    CLASS(BareTextView, TextView)
public:
    explicit BareTextView(editor::Corvanta& corvanta) : TextView(corvanta, corvanta.Document()->CurrentSnapshot()) {}

    Size area{400, 100};
    editor::WordWrapMode wordWrapMode = editor::WordWrapMode::None;

    Size TextAreaSize() const override { return area; }
    Rect TextAreaViewportBounds() const override { return {0, 0, area.width, area.height}; }
    Rect ScrollableContentHostBounds() const override { return TextAreaViewportBounds(); }
    Ref<editor::HighlightingStyleRegistry> HighlightingStyleRegistry() const override { return registry; }
    editor::WordWrapMode WordWrapMode() const override { return wordWrapMode; }
    bool IsWhitespaceVisible() const override { return false; }
    bool UseCorvantaDisplayItemProperties() const override { return false; }

    Ref<editor::HighlightingStyleRegistry> registry = Make<editor::HighlightingStyleRegistry>();

protected:
    void OnConstructed() override {
        TextView::OnConstructed();
        // Whichever of the four sources changes, the lines of the reported range are made invalid;
        // otherwise they would keep their old layout.
        auto follow = [this](auto&, const text::TextSnapshotRangeEventArgs& arguments) {
            ViewLineManager().InvalidateTextRange(arguments.snapshotRange);
        };
        tagEvents.push_back(ClassificationTags()->TagsChanged().Subscribe(follow));
        tagEvents.push_back(IntraTextSpacerTags()->TagsChanged().Subscribe(follow));
        tagEvents.push_back(IntraLineSpacerTags()->TagsChanged().Subscribe(follow));
        tagEvents.push_back(CollapsedRegionManager()->RegionsChanged().Subscribe(follow));
    }

private:
    std::vector<Subscription> tagEvents;
};

/// Tags that a test puts on text.
template <class T>
class TestTagger final : public text::CollectionTagger<T> {
public:
    explicit TestTagger(const Ref<text::CodeDocument>& document) : text::CollectionTagger<T>(u"Test", {}, document) {}
};

/// The document's tags of one type.
template <class T>
Ref<TestTagger<T>> AddTestTagger(const Ref<EditorDocument>& document) {
    auto provider = Make<text::CodeDocumentTaggerProvider<TestTagger<T>>>(&base::TypeOf<T>());
    // The provider is put on the language under the tag's type, so other documents that share the
    // language get it as well.
    document->Language()->RegisterService(Value(&base::TypeOf<T>()), provider);
    // Asks the provider itself, so that the test gets the concrete tagger to fill.
    return base::As<TestTagger<T>>(provider->GetTagger(base::TypeOf<T>(), document));
}

/// A document in such a view. Distances are in lines and columns.
struct TextViewFixture {
    explicit TextViewFixture(std::u16string_view text, int columns = 40, double rows = 5,
                             WordWrapMode wordWrapMode = WordWrapMode::None) {
        // The text comes first because BareTextView takes the current snapshot when it is made.
        corvanta->Document()->SetText(text);
        view = Make<BareTextView>(*corvanta);
        view->wordWrapMode = wordWrapMode;
        // A text that wraps keeps clear of the right edge.
        view->area = {columns * Column() + 1, rows * Row()};
        host.SetContent(view);
    }

    const Ref<EditorDocument> Document() const { return corvanta->Document(); }
    TextViewLineManager& Manager() { return view->ViewLineManager(); }
    double Row() { return view->DefaultLineHeight(); }
    double Column() { return view->DefaultCharacterWidth(); }

    template <class T>
    Ref<TestTagger<T>> AddTagger() {
        return AddTestTagger<T>(Document());
    }
    text::TextSnapshotRange RangeOf(int start, int end) { return {Document()->CurrentSnapshot(), start, end}; }

    void ScrollTo(int line, double rowsAbove = 0, bool canScrollPastDocumentEnd = false) {
        // `rowsAbove` is converted to a height, so 0.5 stands for half a row.
        view->SetScrollState({.verticalAnchorTextPosition = {line, 0},
                              .verticalAmountOffset = rowsAbove * Row(),
                              .canScrollPastDocumentEnd = canScrollPastDocumentEnd});
    }
    void Replace(int offset, int length, std::u16string_view text) {
        Document()->ReplaceText(text::TextChangeTypes::Typing, offset, length, text);
        // Brings the line manager to the new snapshot at once, so that the rows can be checked
        // right after.
        Manager().UpdateCurrentSnapshot();
    }
    /// The text of each row in view.
    std::vector<std::u16string> VisibleTexts() {
        std::vector<std::u16string> texts;
        for (const auto& line : view->VisibleViewLines()) texts.push_back(TextOf(*line));
        return texts;
    }
    static std::u16string TextOf(const ITextViewLine& line) {
        return line.SnapshotRange().GetText(text::LineTerminator::Newline);
    }
    /// The top of each row in view, in rows.
    std::vector<double> VisibleTops() {
        std::vector<double> tops;
        // Divided by the row height, so expected values do not depend on the font: a top of two
        // line heights gives 2.
        for (const auto& line : view->VisibleViewLines()) tops.push_back(line->Bounds().Top() / Row());
        return tops;
    }

    // The order of the members matters: the scope needs the host, and Corvanta and the view are
    // made within the scope. They are destroyed in reverse, so the view goes first and the host
    // last.
    platform::HeadlessHost host;
    platform::ViewContext::Scope scope{host.View()};
    Ref<Corvanta> corvanta = Make<Corvanta>();
    Ref<BareTextView> view;
};

}  // namespace veltramond::editor
