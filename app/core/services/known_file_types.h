#pragma once

#include "app/core/models/file_type.h"

#include <set>

namespace veltramond::app {

/// All file types. Files that belong to none are of the type "Text".
class KnownFileTypeService : public base::ObservableObject {
    CLASS(KnownFileTypeService, base::ObservableObject)
public:
    KnownFileTypeService();

    using FileTypes = std::vector<base::Ref<FileType>>;
    /// As the user's language sorts their names.
    const FileTypes& All() const { return all; }
    /// At least plain text.
    FileTypes Enabled() const;
    /// Side by side, their colours are a rainbow.
    FileTypes AllByColor() const;
    const base::Ref<FileType>& Text() const { return text; }

    /// In any letter case.
    const base::Ref<FileType>& GetFileTypeByName(std::u16string_view name) const;
    /// By the extension of a file's name: what the user has added wins.
    const base::Ref<FileType>& GetFileTypeFromExtension(std::u16string_view fileName) const;
    std::set<std::u16string> GetExtensions(bool ofEnabledTypesOnly) const;
    /// Something to begin with when the user adds one.
    std::u16string GetNextUnusedExtension() const;
    static bool IsValidExtension(std::u16string_view extension);
    /// All types enabled, without extensions of the user.
    void Reset();

private:
    FileTypes all;
    base::Ref<FileType> text;
    std::vector<base::Subscription> subscriptions;
};

}  // namespace veltramond::app
