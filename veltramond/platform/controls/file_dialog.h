#pragma once

#include "veltramond/base/task.h"
#include "veltramond/platform/controls/modal_dialog.h"

#include <filesystem>
#include <optional>
#include <string>
#include <vector>

namespace veltramond::platform {

class Button;
class CheckBox;
class ComboBox;
class ListBox;
class TextBlock;
class TextBox;

/// Asks the user for files or for a folder, by typing as well as by pointing: the list shows what fits the last part of the
/// typed path. Template parts: "PathBox", "Entries", "Message", "AllFilesBox", "TypeBox", "AcceptButton", "CancelButton".
class FileDialog : public ModalDialog {
    CLASS(FileDialog, ModalDialog)
public:
    using Path = std::filesystem::path;

    /// A kind of file that can be saved, with its extensions. The first one is the usual.
    struct Type {
        std::u16string name;
        std::vector<std::string> extensions;
    };
    struct Settings {
        /// Where the dialog begins.
        Path folder;
        /// With the dot. Other files are shown when the user asks for them, or when there are no extensions.
        std::vector<std::string> extensions;
        /// Whether the others are shown at first, too.
        bool showsAllFiles = false;
        /// Choosing one changes the extension of the name. The first one is chosen.
        std::vector<Type> types = {};
    };

    // Return at once; the task ends with the answer. No files when the user changed their mind. An InvalidOperationException
    // outside any window.
    static base::Task<std::vector<Path>> OpenFilesAsync(Settings settings);
    /// An existing file is named only after the user has agreed to replace it.
    static base::Task<std::optional<Path>> SaveFileAsync(Settings settings, std::u16string suggestedName);
    static base::Task<std::optional<Path>> ChooseFolderAsync(Settings settings);

    enum class Kind { Open, Save, Folder };
    explicit FileDialog(Kind kind = Kind::Open);
    FileDialog(Kind kind, Settings settings, std::u16string name);
    ~FileDialog() override;

protected:
    void OnApplyTemplate() override;
    void OnPreviewKeyDown(KeyRoutedEventArgs& arguments) override;
    void OnAnswerKey(VirtualKey key) override;

private:
    class Entry;
    struct Listing {
        std::vector<Ref<Entry>> entries;
        std::u16string problem;
    };
    enum class Found { Nothing, NewName, File, Folder };

    base::Task<std::vector<Path>> ShowAsync();
    void OnPathChanged();
    base::Task<> ReadFolder(Path folder);
    static Listing List(const Path& folder);
    void ShowEntries();
    void Announce();
    void OfferTypes(ComboBox& box);
    void MoveSelection(int step);
    void Accept();
    base::Task<> AcceptTyped();
    static Found Find(const Path& path);
    void AcceptFound(const Path& path, Found found);
    void GoTo(const Path& folder, const std::u16string& name = {});
    /// The name that the path ends with, without its extension, which mostly stays.
    void SelectName(const std::u16string& name);
    /// Whether the path ends with a folder, or one was typed over the name and only the extension is left.
    bool IsNameless() const;
    void Answer(std::vector<Path> paths);
    void Say(std::u16string text);
    Path TypedPath() const;

    Kind kind;
    Settings settings;
    std::u16string initialName;
    Path shownFolder;
    Path lastWholeFolder;
    Listing listing;
    /// What the disk is being asked about.
    Path asked;
    Path agreedToReplace;
    // What stands around the selected name.
    std::u16string namedFolder;
    std::u16string keptEnding;
    Ref<TextBox> pathBox;
    Ref<ListBox> entryList;
    Ref<TextBlock> message;
    Ref<CheckBox> allFilesBox;
    Ref<Button> acceptButton;
    std::vector<Subscription> subscriptions;
    base::TaskSource<std::vector<Path>> answered;
};

}  // namespace veltramond::platform
