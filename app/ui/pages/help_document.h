#pragma once

#include "veltramond/platform/elements/framework_element.h"

#include <string>
#include <string_view>
#include <vector>

namespace veltramond::app {

/// A help document as elements. The files in app/help/ are HTML that is also well-formed XML, with a title, headings,
/// paragraphs, lists, tables of two columns, `code`, `kbd`, and links.
class HelpDocument {
public:
    struct Heading {
        std::u16string text;
        /// The place that links name after "#".
        std::u16string id;
        base::Ref<platform::FrameworkElement> element;
    };

    /// What is wrong in the file is a MarkupException. Links run the command NavigateCommand of the data context.
    explicit HelpDocument(std::string_view html, std::u16string file = {});

    const std::u16string& Title() const { return title; }
    const base::Ref<platform::FrameworkElement>& Content() const { return content; }
    const std::vector<Heading>& Headings() const { return headings; }
    /// Links to all headings that have an id.
    const base::Ref<platform::FrameworkElement>& Contents() const { return contents; }

private:
    std::u16string title;
    // They outlive what is read from them.
    std::string markup;
    std::string contentsMarkup;
    base::Ref<platform::FrameworkElement> contents;
    base::Ref<platform::FrameworkElement> content;
    std::vector<Heading> headings;
};

}  // namespace veltramond::app
