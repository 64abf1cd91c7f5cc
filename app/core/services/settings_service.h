#pragma once

#include "app/core/models/options.h"
#include "app/core/services/known_file_types.h"
#include "app/core/services/most_recently_used.h"
#include "veltramond/base/settings_store.h"
#include "veltramond/base/task.h"

#include <filesystem>

namespace veltramond::editor {
class EditorSearchOptions;
}

namespace veltramond::app {

/// Brings the options, file types and recent files back from the last run, and keeps them. A value that cannot be understood
/// is passed over, and all others count. Only the start waits for the disk.
class SettingsService {
public:
    struct Groups {
        EditorOptions& editor;
        GeneralOptions& general;
        UsageData& usage;
        editor::EditorSearchOptions& search;
        KnownFileTypeService& fileTypes;
        MostRecentlyUsedService& recentFiles;
    };
    /// Settings are the user's wishes, state is what the program has seen.
    SettingsService(Groups groups, const std::filesystem::path& settingsFolder, const std::filesystem::path& stateFolder);

    /// What was wrong with the files, for the user; mostly nothing.
    std::u16string LoadAll();
    /// Writes only what has changed. An InputOutputException when that fails.
    base::Task<> SaveAllAsync();
    /// What others have written into the files since then holds here, too, unless it was changed here as well.
    base::Task<> TakeOthersChangesAsync();
    base::Task<> SaveRecentFilesAsync();
    /// The options, also those of the search, and the file types; what was used stays known.
    void ResetAll();

    /// Where the desktop keeps settings: such as ~/.config/veltramond.
    static std::filesystem::path DefaultFolder();

private:
    /// One after the other: reads both files, and writes those.
    base::Task<> Synchronize(std::vector<base::SettingsStore*> written);
    static void Load(Options& options, const base::SettingsContainer& from);
    static void Save(const Options& options, base::SettingsContainer& to);
    void LoadSettings();
    void LoadRecentFiles();
    void CollectSettings();
    void CollectRecentFiles();
    void LoadSearchOptions(const base::SettingsContainer& from);
    void SaveSearchOptions();
    void LoadFileTypes();
    void SaveFileTypes();

    Groups groups;
    base::SettingsStore settings;
    base::SettingsStore state;
    base::Task<> lastWork = base::CompletedTask();
    /// Ends with this object.
    std::shared_ptr<const bool> lifetime = std::make_shared<const bool>(true);
};

}  // namespace veltramond::app
