#pragma once

#include "veltramond/text/model/line_commenter.h"

namespace veltramond::text {
class SyntaxLanguage;
}

namespace veltramond::app {

/// Comments what is selected in a page as the language does that stands there: its scripts and style sheets have comments of
/// their own.
class PageCommenter final : public base::Object, public text::ILineCommenter {
    CLASS(PageCommenter, base::Object)
public:
    /// The language owns this.
    explicit PageCommenter(const text::SyntaxLanguage& page) : page(page) {}

    void Comment(const base::Ref<text::TextSnapshot>& snapshot, const text::ITextPositionRangeCollection& selection,
                 const text::TextChangeOptions& options) const override;
    void Uncomment(const base::Ref<text::TextSnapshot>& snapshot, const text::ITextPositionRangeCollection& selection,
                   const text::TextChangeOptions& options) const override;

private:
    const ILineCommenter& Find(const base::Ref<text::TextSnapshot>& snapshot,
                               const text::ITextPositionRangeCollection& selection) const;
    /// Empty for the page itself.
    std::u16string_view LanguageAt(const base::Ref<text::TextSnapshot>& snapshot, int32_t offset) const;

    const text::SyntaxLanguage& page;
};

}  // namespace veltramond::app
