#pragma once

#include "veltramond/base/date_time.h"
#include "veltramond/base/notify.h"
#include "veltramond/base/observable_collection.h"
#include "veltramond/platform/drawing/color.h"

#include <string>
#include <string_view>
#include <vector>

namespace veltramond::text {
class SyntaxLanguage;
}

namespace veltramond::app {

/// A kind of document: its name and colour, the files that belong to it, and its language. The user may add extensions, and
/// hide it from lists; it still claims its files.
class FileType : public base::ObservableObject {
    CLASS(FileType, base::ObservableObject)
public:
    enum class LineKind {
        Code,
        /// A tab among blanks would be a mistake.
        CodeWithBlanks,
        /// Sentences, which go on in the next line where there is no more room.
        Prose
    };
    struct Row {
        std::u16string_view name;
        std::u16string_view abbreviation;
        /// Among types that were never used, those with lower numbers come first.
        int priority;
        uint32_t primaryColor;
        /// Whether all documents have the same language object.
        bool canShareLanguage;
        /// The definition in app/core/languages; none for plain text.
        std::string_view definition;
        std::vector<std::u16string_view> extensions;
        LineKind lines = LineKind::Code;
    };
    explicit FileType(const Row& row);

    std::u16string Name() const { return std::u16string(row.name); }
    std::u16string Abbreviation() const { return std::u16string(row.abbreviation); }
    platform::Color PrimaryColor() const { return platform::Color::FromArgb(row.primaryColor); }

    LineKind Lines() const { return row.lines; }

    /// In lower case, each with its dot.
    const std::vector<std::u16string_view>& FileExtensions() const { return row.extensions; }
    std::u16string FileExtensionsString() const;
    using Extensions = base::ObservableCollection<std::u16string>;
    const base::Ref<Extensions>& CustomFileExtensions() const { return customFileExtensions; }
    std::vector<std::u16string> AllFileExtensions() const;

    bool IsEnabled() const { return isEnabled; }
    void SetIsEnabled(bool value) { SetProperty(isEnabled, value, u"IsEnabled"); }

    base::DateTime lastUsedDateTime;
    int32_t newDocumentUsageCount = 0;
    int32_t openDocumentUsageCount = 0;

    base::Ref<text::SyntaxLanguage> GetSyntaxLanguageForDocument();

private:
    base::Ref<text::SyntaxLanguage> MakeLanguage() const;

    const Row& row;
    base::Ref<Extensions> customFileExtensions = base::Make<Extensions>();
    bool isEnabled = true;
    base::Ref<text::SyntaxLanguage> sharedLanguage;
};

}  // namespace veltramond::app
