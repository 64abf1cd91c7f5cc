/*
 * Turns a row of fixed data into a file type that the user can extend, and loads its language when
 * a document first asks for it.
 */
#include "app/core/models/file_type.h"

#include "app/core/languages/built_in_languages.h"
#include "veltramond/text/model/syntax_language.h"

#include <algorithm>

namespace veltramond::app {

// A lower priority gives a later time: 0 is midnight of 1 January 2012, 5 is five seconds before.
// The row is kept by reference and must outlive the object.
FileType::FileType(const Row& row)
    : lastUsedDateTime(base::DateTime(2012, 1, 1).Add(-std::chrono::seconds(row.priority))), row(row) {}

std::u16string FileType::FileExtensionsString() const {
    std::u16string text;
    for (std::u16string_view extension : row.extensions) {
        if (!text.empty()) text += u", ";
        text += extension;
    }
    return text.empty() ? u"(none)" : text;
}

std::vector<std::u16string> FileType::AllFileExtensions() const {
    std::vector<std::u16string> all(row.extensions.begin(), row.extensions.end());
    for (const auto& extension : *customFileExtensions) {
        if (!std::ranges::count(all, extension)) all.push_back(extension);
    }
    return all;
}

base::Ref<text::SyntaxLanguage> FileType::MakeLanguage() const {
    // A definition that no built-in language has, such as an empty one, ends as plain text.
    auto place = std::ranges::find(BuiltInLanguage::All(), row.definition, &BuiltInLanguage::definition);
    return place == BuiltInLanguage::All().end() ? text::SyntaxLanguage::PlainText() : place->Load();
}

base::Ref<text::SyntaxLanguage> FileType::GetSyntaxLanguageForDocument() {
    // Types that cannot share get a new language object for each call.
    if (!row.canShareLanguage) return MakeLanguage();
    if (!sharedLanguage) sharedLanguage = MakeLanguage();
    return sharedLanguage;
}

}  // namespace veltramond::app
