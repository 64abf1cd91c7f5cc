#pragma once

#include "app/core/models/character_encoding.h"
#include "veltramond/base/files.h"
#include "veltramond/base/home_folder.h"
#include "veltramond/base/observable_collection.h"

#include <filesystem>
#include <string>

namespace veltramond::app {

/// A file that was opened or saved, and in which encoding: "" when that was found out.
class RecentFile : public base::Object {
    CLASS(RecentFile, base::Object)
public:
    RecentFile(std::filesystem::path path, std::u16string encodingName)
        : path(std::move(path)), encodingName(std::move(encodingName)) {}

    const std::filesystem::path& Path() const { return path; }
    std::u16string Name() const { return base::FromPath(path.filename()); }
    /// As people write it.
    std::u16string FolderName() const { return base::ShortenPath(path.parent_path()); }
    const std::u16string& EncodingName() const { return encodingName; }

private:
    std::filesystem::path path;
    std::u16string encodingName;
};

/// The files that were used last, the latest first.
class MostRecentlyUsedService {
public:
    static constexpr int MaxCount = 15;

    base::ObservableCollection<base::Ref<RecentFile>>& Entries() { return entries; }
    void Add(std::filesystem::path path, std::u16string encodingName = {});
    void Remove(const std::filesystem::path& path);
    /// Answers whether there was anything.
    bool Clear();

private:
    base::ObservableCollection<base::Ref<RecentFile>> entries;
};

}  // namespace veltramond::app
