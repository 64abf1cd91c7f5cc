#pragma once

#include "app/core/models/character_encoding.h"
#include "base/observable_collection.h"

#include <string>

namespace veltramond::app {

/// A file that was opened or saved, and in which encoding: "" when that was found out.
class RecentFile : public base::Object {
    CLASS(RecentFile, base::Object)
public:
    RecentFile(std::u16string path, std::u16string encodingName)
        : path(std::move(path)), encodingName(std::move(encodingName)) {}

    const std::u16string& Path() const { return path; }
    std::u16string Name() const { return path.substr(path.rfind(u'/') + 1); }
    std::u16string FolderPath() const { return path.substr(0, path.rfind(u'/') + 1); }
    const std::u16string& EncodingName() const { return encodingName; }

private:
    std::u16string path;
    std::u16string encodingName;
};

/// The files that were used last, the latest first.
class MostRecentlyUsedService {
public:
    static constexpr int MaxCount = 15;

    base::ObservableCollection<base::Ref<RecentFile>>& Entries() { return entries; }
    void Add(std::u16string path, std::u16string encodingName = {});
    void Remove(std::u16string_view path);
    /// Answers whether there was anything.
    bool Clear();

private:
    base::ObservableCollection<base::Ref<RecentFile>> entries;
};

}  // namespace veltramond::app
