#include "app/core/languages/built_in_folding.h"

#include "veltramond/editor/marks/delimiter_highlight_tagger.h"
#include "veltramond/editor/outlining/outlining_source.h"
#include "veltramond/editor/popups/tag_quick_info_providers.h"
#include "veltramond/text/lexing/structure/structure_matcher.h"
#include "veltramond/text/model/classification_type.h"
#include "veltramond/text/model/syntax_language.h"

#include <algorithm>
#include <string_view>
#include <vector>

namespace veltramond::app {
namespace {

using editor::OutliningNodeAction;

/// What the definitions call a curly brace that stands in code, and not in a text or a comment.
constexpr std::u16string_view OpenBraces[] = {u"OpenCurlyBrace", u"PropertyStart"};
constexpr std::u16string_view CloseBraces[] = {u"CloseCurlyBrace", u"PropertyEnd"};

OutliningNodeAction GetAction(const text::Token& token) {
    if (token.Length() != 1) return OutliningNodeAction::None;
    std::u16string_view key = token.Key();
    if (std::ranges::find(OpenBraces, key) != std::end(OpenBraces)) return OutliningNodeAction::Start;
    if (std::ranges::find(CloseBraces, key) != std::end(CloseBraces)) return OutliningNodeAction::End;
    return OutliningNodeAction::None;
}

/// A region for each pair of braces, unless both stand on one line.
class BraceOutliningSource final : public editor::TokenOutliningSourceBase {
    CLASS(BraceOutliningSource, editor::TokenOutliningSourceBase)
public:
    explicit BraceOutliningSource(base::Ref<text::TextSnapshot> snapshot) : TokenOutliningSourceBase(std::move(snapshot)) {}

protected:
    TokenAction GetNodeActionForToken(const text::Token& token) override {
        OutliningNodeAction action = GetAction(token);
        if (action == OutliningNodeAction::None || IsClosedOnLine(token)) return {};
        static const base::Ref<const editor::OutliningNodeDefinition> Braces = [] {
            auto definition = base::Make<editor::OutliningNodeDefinition>(u"CurlyBraces");
            definition->SetDefaultCollapsedContent(u"{\u2026}");
            return definition;
        }();
        return {action, Braces};
    }

private:
    /// Nobody folds the lines of a file that was made for machines.
    static constexpr int32_t LongestLineToLookAt = 2'000;

    bool IsClosedOnLine(const text::Token& token) {
        if (!line.Contains(token.StartOffset())) {
            auto lines = Snapshot()->Lines();
            line = lines.GetLineTextRange(lines.IndexOf(token.StartOffset()));
            FindPairs();
        }
        return std::ranges::binary_search(pairs, token.StartOffset());
    }

    void FindPairs() {
        pairs.clear();
        if (line.Length() > LongestLineToLookAt) return;
        std::u16string text = Snapshot()->GetSubstring(line.startOffset, line.Length(), text::LineTerminator::Newline);
        bool mayHavePair = text.find(u'{') < text.rfind(u'}') && text.rfind(u'}') != text.npos;
        if (!mayHavePair) return;

        std::vector<int32_t> open;
        text::TextSnapshotReader& reader = Reader();
        reader.SetOffset(line.startOffset);
        while (reader.Offset() < line.endOffset) {
            auto token = reader.ReadToken();
            OutliningNodeAction action = token ? GetAction(*token) : OutliningNodeAction::None;
            if (action == OutliningNodeAction::Start) open.push_back(token->StartOffset());
            if (action != OutliningNodeAction::End || open.empty()) continue;
            pairs.push_back(open.back());
            pairs.push_back(token->StartOffset());
            open.pop_back();
        }
        std::ranges::sort(pairs);
    }

    text::TextRange line = text::TextRange::Deleted;  // that of the last brace
    std::vector<int32_t> pairs;                       // the braces on it that have their partner there
};

/// The definitions have one classification for all of a comment or a text, such as "CssComment"; in a value, a text has a
/// key of its own. Where "<" compares, it begins no tag.
bool HasNoBrackets(const text::Token& token) {
    const auto& type = token.ClassificationType();
    bool isText = token.Key().ends_with(u"String") || (type && type->Key().ends_with(u"String"));
    return isText || (type && type->Key().ends_with(u"Comment")) || token.Key() == u"Operator";
}

}  // namespace

void RegisterBracketServices(text::SyntaxLanguage& language) {
    auto matcher = base::Make<text::StructureMatcher>();
    matcher->hasNoBrackets = HasNoBrackets;
    constexpr std::u16string_view LanguagesWithTags[] = {u"ASP", u"ASP.NET", u"HTML", u"PHP"};
    matcher->angleBraces.canMatch = std::ranges::find(LanguagesWithTags, language.Key()) != std::end(LanguagesWithTags);
    language.RegisterService<text::IStructureMatcher>(matcher);
    language.RegisterService(&base::TypeOf<editor::DelimiterHighlightTagger>(),
                             base::As<base::Object>(editor::DelimiterHighlightTagger::CreateProvider()));

    constexpr std::u16string_view LanguagesWithBraces[] = {u"ASP",  u"ASP.NET", u"C",    u"C++", u"C#",        u"CSS",
                                                           u"HTML", u"Java",    u"Perl", u"PHP", u"PowerShell"};
    if (std::ranges::find(LanguagesWithBraces, language.Key()) == std::end(LanguagesWithBraces)) return;
    language.RegisterService<editor::IOutliner>(base::Make<editor::TokenOutliner<BraceOutliningSource>>());
    // Resting on a fold shows what is in it.
    using Preview = editor::CollapsedRegionQuickInfoProvider;
    language.RegisterService<Preview>(base::Make<Preview>());
}

}  // namespace veltramond::app
