/*
 * Holds what a search needs to know and reports changes to listeners. The values lie together in
 * one struct, so that copying and comparing cover them as a whole and leave the listeners out.
 * Setters pass through SetProperty with the name of the property, while a search takes a copy that
 * later edits do not touch.
 */
#pragma once

#include "veltramond/base/notify.h"
#include "veltramond/editor/names.h"
#include "veltramond/text/lexing/search/search_options.h"
#include "veltramond/text/lexing/search/search_pattern_provider.h"

#include <limits>
#include <string>

namespace veltramond::editor {

// The enumeration entry at the end of the file repeats these names and numbers; change both
// together.
enum class EditorSearchScope { Document = 0, Selection = 1 };

/// What the user wants to find and put in its place. Search boxes edit it, and views search with it.
class EditorSearchOptions final : public base::ObservableObject, public text::ISearchOptions {
    CLASS(EditorSearchOptions, base::ObservableObject)
public:
    // Has to be asked for, because declaring the copy constructor takes away the implicit default
    // constructor.
    EditorSearchOptions() = default;
    /// The same values, without the listeners.
    EditorSearchOptions(const EditorSearchOptions& other);

    const std::u16string& FindText() const override { return values.findText; }
    void SetFindText(std::u16string value) { SetProperty(values.findText, std::move(value), u"FindText"); }
    const std::u16string& ReplaceText() const override { return values.replaceText; }
    void SetReplaceText(std::u16string value) { SetProperty(values.replaceText, std::move(value), u"ReplaceText"); }
    bool MatchCase() const override { return values.matchCase; }
    void SetMatchCase(bool value) { SetProperty(values.matchCase, value, u"MatchCase"); }
    bool MatchWholeWord() const override { return values.matchWholeWord; }
    void SetMatchWholeWord(bool value) { SetProperty(values.matchWholeWord, value, u"MatchWholeWord"); }
    bool SearchUp() const override { return values.searchUp; }
    void SetSearchUp(bool value) { SetProperty(values.searchUp, value, u"SearchUp"); }
    int32_t MaximumResultCount() const override { return values.maximumResultCount; }
    /// At least 1.
    void SetMaximumResultCount(int32_t value);
    Ref<text::ISearchPatternProvider> PatternProvider() const override { return values.patternProvider; }
    void SetPatternProvider(Ref<text::ISearchPatternProvider> value);
    EditorSearchScope Scope() const { return values.scope; }
    void SetScope(EditorSearchScope value) { SetProperty(values.scope, value, u"Scope"); }

    // The copy has its own values but shares the pattern provider.
    Ref<const text::ISearchOptions> Clone() const override { return Make<EditorSearchOptions>(*this); }
    // Listeners do not count. A repeated search is recognized by this comparison, even though each
    // request has its own copy.
    bool operator==(const EditorSearchOptions& other) const { return values == other.values; }

private:
    // A setting added here is copied and compared without further code; it still needs its getter
    // and setter.
    struct Values {
        std::u16string findText;
        std::u16string replaceText;
        bool matchCase = false;
        bool matchWholeWord = false;
        bool searchUp = false;
        // In effect no limit, and within the setter's rule of at least 1.
        int32_t maximumResultCount = std::numeric_limits<int32_t>::max();
        // Set from the start, as the setter also replaces null.
        Ref<text::ISearchPatternProvider> patternProvider = text::SearchPatternProviders::Normal();
        EditorSearchScope scope = EditorSearchScope::Document;

        bool operator==(const Values&) const = default;
    };
    Values values;
};

}  // namespace veltramond::editor

ENUMERATION(veltramond::editor::EditorSearchScope, u"EditorSearchScope", {u"Document", 0}, {u"Selection", 1})
