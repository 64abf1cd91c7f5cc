/*
 * Keeps a short list of recent files without duplicates: Add takes out an entry with the same
 * path, puts the new one in front and cuts the list off at MaxCount from the end.
 */
#include "app/core/services/most_recently_used.h"

namespace veltramond::app {

void MostRecentlyUsedService::Add(std::filesystem::path path, std::u16string encodingName) {
    // Has to come before the next line, which moves the path away.
    Remove(path);
    entries.Insert(0, base::Make<RecentFile>(std::move(path), std::move(encodingName)));
    while (entries.Count() > MaxCount) entries.RemoveAt(entries.Count() - 1);
}

void MostRecentlyUsedService::Remove(const std::filesystem::path& path) {
    for (int i = 0; i < entries.Count(); ++i) {
        // Paths are compared as written, so two spellings of one file make two entries.
        if (entries[i]->Path() == path) return entries.RemoveAt(i);
    }
}

bool MostRecentlyUsedService::Clear() {
    if (entries.Count() == 0) return false;
    entries.Clear();
    return true;
}

}  // namespace veltramond::app
