/*
 * Supplies a language whose regions come straight from brackets in the text, so tests need no
 * parser. The fixture registers the outliner with the language and gives that language to a
 * document; the document's outlining manager then gets a source for a snapshot and asks it, offset
 * by offset, where regions start and end. Describe turns the resulting tree into a string that
 * tests compare.
 */
#pragma once

#include "veltramond/editor/outlining/outlining_manager.h"
#include "veltramond/editor/view/editor_document.h"

#include <map>
#include <string>

namespace veltramond::editor {

/// Finds regions between brackets of the text itself: {}, [] and () are three kinds. Those in [] are folded at first, those
/// in
/// () are implementations.
class BracketSource final : public Object, public IOutliningSource {
    CLASS(BracketSource, Object)
public:
    explicit BracketSource(Ref<text::TextSnapshot> snapshot) : snapshot(std::move(snapshot)) {}

    OutliningAnswer GetNodeAction(int32_t offset) override {
        static const std::u16string_view Brackets = u"{}[]()";
        // The position in the string encodes both answers: even ones open, odd ones close, and
        // half of it is the kind. "]" is at 3, so it ends a region of kind 1.
        size_t kind = Brackets.find((*snapshot)[offset]);
        if (kind == Brackets.npos) return {.nextOffset = offset + 1};
        auto action = kind % 2 == 0 ? OutliningNodeAction::Start : OutliningNodeAction::End;
        return {action, Definition(kind / 2), -1, offset + 1};
    }
    static Ref<const OutliningNodeDefinition> Definition(size_t kind) {
        // Made once and shared by all sources. The index must be 0, 1 or 2, as it is not checked.
        static const auto definitions = [] {
            std::vector<Ref<OutliningNodeDefinition>> made;
            for (const char16_t* key : {u"{}", u"[]", u"()"}) made.push_back(Make<OutliningNodeDefinition>(key));
            made[1]->SetIsDefaultCollapsed(true);
            made[2]->SetIsImplementation(true);
            return made;
        }();
        return definitions[kind];
    }

private:
    Ref<text::TextSnapshot> snapshot;
};

class BracketOutliner final : public Object, public IOutliner {
    CLASS(BracketOutliner, Object)
public:
    // Regions follow the text itself, so a test can read them right after an edit.
    AutomaticOutliningUpdateTrigger UpdateTrigger() const override { return AutomaticOutliningUpdateTrigger::TextChanged; }
    Ref<IOutliningSource> GetOutliningSource(const Ref<text::TextSnapshot>& snapshot) const override {
        return Make<BracketSource>(snapshot);
    }
};

/// The regions as text: "{}(2-9 []*(3-5))" is a region of kind {} from 2 up to 9 with a folded one of kind [] in it.
inline std::u16string Describe(const OutliningNode& node) {
    // The node passed in is not printed itself, only what is below it, so the root of a document
    // without regions gives an empty string.
    std::u16string text;
    for (int i = 0; i < node.Count(); ++i) {
        auto child = *node[i];
        auto range = child.SnapshotRange();
        auto number = [](int32_t value) {
            std::string digits = std::to_string(value);
            return std::u16string(digits.begin(), digits.end());
        };
        text += (text.empty() ? u"" : u" ") + child.Definition().Key() + (child.IsCollapsed() ? u"*(" : u"(") +
                number(range.StartOffset()) + u"-" + number(range.EndOffset());
        if (child.Count() > 0) text += u" " + Describe(child);
        text += u")";
    }
    return text;
}

/// A document whose brackets fold.
struct OutliningFixture {
    explicit OutliningFixture(std::u16string_view text = u"", const Ref<IOutliner>& outliner = Make<BracketOutliner>()) {
        language = Make<text::SyntaxLanguage>(u"Brackets");
        // Without an outliner the language has no regions until a test registers one later.
        if (outliner) language->RegisterService<IOutliner>(outliner);
        document->SetLanguage(language);
        document->SetText(text);
    }

    OutliningManager& Outlining() { return *document->OutliningManager(); }
    std::u16string Regions() { return Describe(Outlining().RootNode()); }
    // Offsets count in the text as it is at the time of the call, so make a new range after an
    // edit.
    text::TextSnapshotRange RangeOf(int32_t start, int32_t end) { return {document->CurrentSnapshot(), start, end}; }
    text::TextSnapshotOffset OffsetOf(int32_t offset) { return {document->CurrentSnapshot(), offset}; }
    void Replace(int32_t offset, int32_t length, std::u16string_view text) {
        document->ReplaceText(text::TextChangeTypes::Typing, offset, length, text);
    }

    // Kept within reach so that tests can register or remove an outliner while the document uses
    // the language.
    Ref<text::SyntaxLanguage> language;
    Ref<EditorDocument> document = Make<EditorDocument>();
};

}  // namespace veltramond::editor
