/*
 * Lets the user pick files, a name to save under or a folder, with a path box and a list that
 * follow each other. A change of the text leads to OnPathChanged, which reads another folder or
 * filters the listing at hand. Accept goes into a selected folder, answers with selected files, or
 * has the typed path looked up on the disk before AcceptFound decides. Disk work runs in
 * coroutines, so shownFolder and asked record what is still wanted, and late results for anything
 * else are dropped. An empty answer means that the user cancelled.
 */
#include "veltramond/platform/controls/file_dialog.h"

#include "veltramond/base/description.h"
#include "veltramond/base/disk_work.h"
#include "veltramond/base/files.h"
#include "veltramond/base/home_folder.h"
#include "veltramond/base/observable_collection.h"
#include "veltramond/base/text_comparison.h"
#include "veltramond/platform/automation/automation_peer.h"
#include "veltramond/platform/automation/selection_announcement.h"
#include "veltramond/platform/controls/button.h"
#include "veltramond/platform/controls/combo_box.h"
#include "veltramond/platform/controls/list_box.h"
#include "veltramond/platform/controls/text_box.h"
#include "veltramond/platform/controls/toggle_button.h"
#include "veltramond/platform/drawing/geometry.h"
#include "veltramond/platform/elements/text_block.h"
#include "veltramond/platform/windows/view_context.h"

#include <algorithm>
#include <system_error>

namespace veltramond::platform {

/// A file or folder as a row of the list.
class FileDialog::Entry : public Object {
    CLASS(FileDialogEntry, Object)
public:
    Entry(std::u16string name, bool isFolder) : name(std::move(name)), isFolder(isFolder) {}

    const std::u16string& Name() const { return name; }
    bool IsFolder() const { return isFolder; }
    Ref<Geometry> Icon() const {
        // Parsed once and shared by all rows.
        static const Ref<Geometry> folder =
            Geometry::Parse(u"M2.5 4.5a1 1 0 0 1 1-1h2.8l1.5 1.5h4.7a1 1 0 0 1 1 1v5.5a1 1 0 0 1-1 1h-9a1 1 0 0 1-1-1z");
        static const Ref<Geometry> file = Geometry::Parse(u"M4.5 2.5h4l3 3v8h-7z M8.5 2.5v3h3");
        return isFolder ? folder : file;
    }

    static void Describe(std::u16string_view library) {
        base::Describe<Entry>(library).Property(u"Name", &Entry::Name).Property(u"Icon", &Entry::Icon);
    }

private:
    std::u16string name;
    bool isFolder;
};

namespace {

/// The folder around the one that is shown.
const std::u16string Up = u"..";

std::filesystem::path Expand(const std::u16string& text) {
    // "~" gives the home folder and "~/a" the "a" in it, while "~a" remains an ordinary name.
    if (text == u"~" || text.starts_with(u"~/"))
        return base::HomeFolder() / base::ToPath(std::u16string_view(text).substr(text.size() > 1 ? 2 : 1));
    return base::ToPath(text);
}

std::u16string TitleOf(FileDialog::Kind kind) {
    switch (kind) {
        case FileDialog::Kind::Open:
            return u"OPEN";
        case FileDialog::Kind::Save:
            return u"SAVE AS";
        default:
            return u"CHOOSE A FOLDER";
    }
}

}  // namespace

FileDialog::FileDialog(Kind kind) : FileDialog(kind, Settings(), {}) {}

FileDialog::FileDialog(Kind kind, Settings givenSettings, std::u16string name)
    : ModalDialog({}, TitleOf(kind)), kind(kind), settings(std::move(givenSettings)), initialName(std::move(name)) {
    // The static makes the description happen once, with the first dialog, before any row is
    // shown.
    [[maybe_unused]] static const bool isDescribed = (Entry::Describe(u"platform"), true);
}

FileDialog::~FileDialog() = default;

base::Task<std::vector<FileDialog::Path>> FileDialog::OpenFilesAsync(Settings settings) {
    return Make<FileDialog>(Kind::Open, std::move(settings), u"")->ShowAsync();
}

static std::optional<std::filesystem::path> FirstOf(std::vector<std::filesystem::path> paths) {
    // A cancelled dialog answers with no paths, which becomes nullopt here.
    return paths.empty() ? std::nullopt : std::optional(std::move(paths.front()));
}

base::Task<std::optional<FileDialog::Path>> FileDialog::SaveFileAsync(Settings settings, std::u16string suggestedName) {
    co_return FirstOf(co_await Make<FileDialog>(Kind::Save, std::move(settings), std::move(suggestedName))->ShowAsync());
}

base::Task<std::optional<FileDialog::Path>> FileDialog::ChooseFolderAsync(Settings settings) {
    co_return FirstOf(co_await Make<FileDialog>(Kind::Folder, std::move(settings), u"")->ShowAsync());
}

base::Task<std::vector<FileDialog::Path>> FileDialog::ShowAsync() {
    Open();
    // Without a template there is no box to select in.
    if (pathBox) SelectName(initialName);
    return answered.Result();
}

// Expects the text of the box to end with the name. For "~/a/report.txt" and "report.txt", start
// is 4 and length 6: "report" is selected, namedFolder is "~/a/" and keptEnding ".txt". Typing
// then replaces the name and leaves the extension.
void FileDialog::SelectName(const std::u16string& name) {
    pathBox->Focus(FocusState::Keyboard);  // selects all of the path
    int start = static_cast<int>(pathBox->Text().size() - name.size());
    size_t dot = name.rfind(u'.');
    // A dot in front, as in ".profile", begins a name and not an extension, so all of it is
    // selected.
    size_t length = dot == name.npos || dot == 0 ? name.size() : dot;
    namedFolder = pathBox->Text().substr(0, static_cast<size_t>(start));
    keptEnding = name.substr(length);
    pathBox->Select(start, static_cast<int>(length));
}

// Tells whether the text stops at a folder. If "b/" is typed over the selected "report" in
// "~/a/report.txt", the box holds "~/a/b/.txt": longer than "~/a/" and ".txt" together, with the
// caret before the end, so ".txt" is only the ending left over and no name.
bool FileDialog::IsNameless() const {
    const auto& text = pathBox->Text();
    // Whoever has typed the extension, too, stands behind it.
    bool isTyped = pathBox->SelectionStart() == static_cast<int>(text.size());
    bool isLonger = text.starts_with(namedFolder) && text.size() > namedFolder.size() + keptEnding.size();
    return text.ends_with(u'/') || (isLonger && !isTyped && text.ends_with(u'/' + keptEnding));
}

void FileDialog::OnApplyTemplate() {
    ModalDialog::OnApplyTemplate();
    // A template can be applied again, and the parts of the former one must no longer call back.
    subscriptions.clear();
    pathBox = GetTemplateChild<TextBox>(u"PathBox");
    entryList = GetTemplateChild<ListBox>(u"Entries");
    message = GetTemplateChild<TextBlock>(u"Message");
    allFilesBox = GetTemplateChild<CheckBox>(u"AllFilesBox");
    acceptButton = GetTemplateChild<Button>(u"AcceptButton");
    auto cancelButton = GetTemplateChild<Button>(u"CancelButton");
    if (!pathBox || !entryList || !message || !allFilesBox || !acceptButton || !cancelButton) return;

    entryList->SetSelectionMode(kind == Kind::Open ? SelectionMode::Extended : SelectionMode::Single);
    allFilesBox->SetVisibility(settings.extensions.empty() || kind == Kind::Folder ? Visibility::Collapsed
                                                                                   : Visibility::Visible);
    // Set before its handler is connected, so this does not filter the list yet.
    allFilesBox->SetIsChecked(settings.showsAllFiles);
    if (auto typeBox = GetTemplateChild<ComboBox>(u"TypeBox")) OfferTypes(*typeBox);
    acceptButton->SetContent(kind == Kind::Open ? u"Open" : kind == Kind::Save ? u"Save" : u"Choose");
    subscriptions.push_back(pathBox->TextChanged().Subscribe([this](auto&, auto) { OnPathChanged(); }));
    subscriptions.push_back(allFilesBox->IsCheckedChanged().Subscribe([this](auto&, auto) { ShowEntries(); }));
    subscriptions.push_back(acceptButton->Click().Subscribe([this](auto&, auto) { Accept(); }));
    subscriptions.push_back(cancelButton->Click().Subscribe([this](auto&, auto) { Answer({}); }));
    subscriptions.push_back(entryList->DoubleTapped().Subscribe([this](auto&, auto& arguments) {
        arguments.SetHandled(true);
        Accept();
    }));

    std::error_code error;
    Path folder = settings.folder.empty() ? std::filesystem::current_path(error) : settings.folder;
    std::u16string text = base::ShortenPath(folder);
    if (!text.ends_with(u'/')) text += u'/';
    // The handlers are connected by now, so this text goes through OnPathChanged and starts the
    // reading of the first folder.
    pathBox->SetText(text + initialName);
}

// --- The list

FileDialog::Path FileDialog::TypedPath() const {
    // An absolute right side replaces the left one, so a whole path stands for itself, and a bare
    // name such as "b.txt" lands in lastWholeFolder.
    return lastWholeFolder / Expand(pathBox->Text());
}

// Looks only at the text up to the caret for a new beginning. With "/etc" pasted behind
// "/home/x/", the "//" is at 7, the first 8 characters go and "/etc" is left. What stood behind
// the caret is dropped as well.
void FileDialog::OnPathChanged() {
    // Whoever types or pastes a whole path means nothing of what stands around it.
    std::u16string typed = pathBox->Text().substr(0, static_cast<size_t>(pathBox->SelectionStart()));
    size_t start = typed.rfind(u"//");
    // A "/~/" counts if it comes after the last "//". In "/home/x/~/d" it is at 7, and "~/d"
    // remains, a path from the home folder.
    if (size_t home = typed.rfind(u"/~/"); home != typed.npos && (start == typed.npos || home > start)) {
        // Unless the folder that stands there has one of this name.
        bool isShown = lastWholeFolder / Expand(typed.substr(0, home + 1)) == shownFolder / "";
        if (isShown && !std::ranges::count(listing.entries, u"~", &Entry::Name)) start = home;
    }
    if (start != typed.npos) {
        typed.erase(0, start + 1);
        pathBox->SetText(typed);
        return pathBox->Select(static_cast<int>(typed.size()), 0);
    }
    Say(u"");
    // Another text makes a pending lookup obsolete and takes back the consent to replace a file.
    asked.clear();
    agreedToReplace.clear();
    // A name that is typed in place of a path belongs to the folder that was shown before.
    if (Path whole = Expand(pathBox->Text()); whole.is_absolute()) lastWholeFolder = whole.parent_path();
    Path folder = TypedPath().parent_path();
    if (folder != shownFolder) {
        ReadFolder(folder).Forget();
    } else {
        ShowEntries();
    }
}

base::Task<> FileDialog::ReadFolder(Path folder) {
    // Outside any window nobody sees the list, and there is no thread to come back to.
    if (!ViewContext::Current()) co_return;
    // The dialog may be closed and released while the disk is still at work.
    auto keep = RefTo(this);
    // Set before the reading ends, so further typing within this folder only filters and does not
    // read it again.
    shownFolder = folder;
    listing = {};
    ShowEntries();
    // The work holds a copy of the path and nothing of the dialog.
    auto reading = base::AskDisk(folder, [folder] { return List(folder); });
    auto isAnswered = base::EndsUnlessStuck(reading, {folder});
    // A disk that is stuck gets a message, but the reading is still awaited below, so a late
    // listing is shown after all.
    if (!co_await isAnswered && folder == shownFolder) {
        listing.problem = u"The disk does not answer.";
        ShowEntries();
    }
    Listing read = co_await reading;
    if (folder != shownFolder) co_return;  // the user is elsewhere by now
    listing = std::move(read);
    ShowEntries();
}

FileDialog::Listing FileDialog::List(const Path& folder) {
    Listing result;
    std::error_code error;
    // A failed increment ends the loop with the error set; the entries found so far stay in the
    // result.
    for (std::filesystem::directory_iterator next(folder, error), end; !error && next != end; next.increment(error)) {
        std::error_code unknown;
        // Has an error code of its own: an entry whose kind cannot be found out counts as a file
        // and does not stop the listing.
        result.entries.push_back(Make<Entry>(base::FromPath(next->path().filename()), next->is_directory(unknown)));
    }
    if (error) result.problem = u"The folder cannot be read.";
    std::ranges::sort(result.entries, [](const auto& left, const auto& right) {
        if (left->IsFolder() != right->IsFolder()) return left->IsFolder();
        return base::CompareText(left->Name(), right->Name(), base::StringComparison::CurrentCultureIgnoreCase) < 0;
    });
    // Added after sorting, so it stays on top. The root "/" has no relative part and gets no way
    // up.
    if (folder.has_relative_path()) result.entries.insert(result.entries.begin(), Make<Entry>(Up, true));
    return result;
}

void FileDialog::ShowEntries() {
    std::u16string typed = base::FromPath(TypedPath().filename());
    bool showsAll = settings.extensions.empty() || allFilesBox->IsChecked() == true;
    // While a name for a new file is typed, the list stays as it is.
    std::u16string wanted = kind == Kind::Save ? u"" : typed;
    auto isShown = [&](const Entry& entry) {
        bool isHidden = entry.Name().starts_with(u'.') && entry.Name() != Up;
        // Hidden names appear only once a dot has been typed; ".." is exempt from this.
        if (isHidden && !typed.starts_with(u'.')) return false;
        if (!entry.IsFolder()) {
            std::string extension = base::ToPath(entry.Name()).extension().string();
            if (kind == Kind::Folder || (!showsAll && !std::ranges::count(settings.extensions, extension))) return false;
        }
        return base::FindText(entry.Name(), wanted, base::StringComparison::OrdinalIgnoreCase).has_value();
    };
    auto beginsSo = [&](const Ref<Entry>& entry) {
        return base::FindPrefix(entry->Name(), wanted, base::StringComparison::OrdinalIgnoreCase).has_value();
    };
    std::vector<Ref<Entry>> shown;
    std::ranges::copy_if(listing.entries, std::back_inserter(shown), [&](const auto& entry) { return isShown(*entry); });
    // Names that begin with the typed text come first, and both groups keep their order: for "re",
    // the rows "are", "read", "tree" become "read", "are", "tree".
    std::ranges::stable_partition(shown, beginsSo);
    entryList->SetItemsSource(Make<base::ObservableCollection<Ref<Entry>>>(std::move(shown)));
    // Typing selects the best match, so that Enter takes it. With nothing wanted, as when saving,
    // no row may be selected, since Accept would prefer it to the typed name.
    entryList->SetSelectedIndex(wanted.empty() || entryList->Items().Count() == 0 ? -1 : 0);
    // OnPathChanged clears the message each time, so a lasting problem has to be said again.
    if (!listing.problem.empty()) Say(listing.problem);
    Announce();
}

void FileDialog::Announce() {
    // Spares the layout pass when nobody listens.
    if (!AutomationPeer::ListenerExists()) return;
    entryList->UpdateLayout();  // the selected row may be new
    AnnounceSelectedItem(*entryList);
}

void FileDialog::OfferTypes(ComboBox& box) {
    bool hasChoice = kind == Kind::Save && !settings.types.empty();
    box.SetVisibility(hasChoice ? Visibility::Visible : Visibility::Collapsed);
    if (!hasChoice) return;
    for (const auto& type : settings.types) box.Items().Add(type.name);
    // Selected before the handler is connected, so the suggested name keeps its own extension
    // until the user picks a type.
    box.SetSelectedIndex(0);
    subscriptions.push_back(box.SelectionChanged().Subscribe([this](auto& sender, auto&) {
        int index = static_cast<const ComboBox&>(sender).SelectedIndex();
        if (index < 0 || settings.types[static_cast<size_t>(index)].extensions.empty()) return;
        Path path = base::ToPath(pathBox->Text());
        if (!path.has_filename()) return;
        path.replace_extension(settings.types[static_cast<size_t>(index)].extensions.front());
        // Keeps IsNameless in step: after a change from ".txt" to ".md" it has to look for ".md"
        // as the ending left over.
        keptEnding = base::FromPath(path.extension());
        pathBox->SetText(base::FromPath(path));
    }));
}

void FileDialog::MoveSelection(int step) {
    int count = entryList->Items().Count();
    if (count == 0) return;
    // Stops at both ends. With nothing selected the index is -1, so Down gives 0 and Up is raised
    // from -2 to 0.
    int index = std::clamp(entryList->SelectedIndex() + step, 0, count - 1);
    entryList->SetSelectedIndex(index);
    entryList->ScrollIntoView(index);
    Announce();
}

// --- Answers

void FileDialog::OnPreviewKeyDown(KeyRoutedEventArgs& arguments) {
    ModalDialog::OnPreviewKeyDown(arguments);
    // In the box, the arrows belong to the list.
    if (arguments.Handled() || arguments.OriginalSource() != pathBox) return;
    if (arguments.Key() != VirtualKey::Up && arguments.Key() != VirtualKey::Down) return;
    MoveSelection(arguments.Key() == VirtualKey::Up ? -1 : 1);
    arguments.SetHandled(true);
}

void FileDialog::OnAnswerKey(VirtualKey key) {
    if (key == VirtualKey::Enter) Accept();
    if (key == VirtualKey::Escape) Answer({});
}

void FileDialog::GoTo(const Path& folder, const std::u16string& name) {
    // Resolves the ".." row: from "/a/b" the path "/a/b/.." becomes "/a/". Otherwise the text
    // would grow with each step up.
    std::u16string text = base::ShortenPath(folder.lexically_normal());
    if (!text.ends_with(u'/')) text += u'/';
    pathBox->SetText(text + name);
    // Needs the text set just before, as it counts the name back from the end.
    SelectName(name);
}

void FileDialog::Accept() {
    // Who goes elsewhere to save a file keeps its name, unless that is a folder: then it was typed to get there.
    std::u16string name = kind == Kind::Save ? base::FromPath(TypedPath().filename()) : u"";
    auto isWay = [&](const Ref<Entry>& entry) { return entry->IsFolder() && entry->Name() == name; };
    if (IsNameless() || std::ranges::any_of(listing.entries, isWay)) name.clear();
    std::vector<Path> files;
    for (int index : entryList->SelectedIndexes()) {
        auto entry = entryList->Items()[index].As<Ref<Entry>>();
        Path path = shownFolder / base::ToPath(entry->Name());
        // One folder among the selected rows is enough to go there instead of answering.
        if (entry->IsFolder()) return GoTo(path, name);
        files.push_back(path);
    }
    if (kind == Kind::Open && !files.empty()) return Answer(std::move(files));
    // A selected file only fills the box here. The lookup below then finds that it exists and asks
    // before replacing it.
    if (kind == Kind::Save && !files.empty()) {
        pathBox->SetText(base::ShortenPath(files.front()));
        // The next Accept is to go by the text in the box and not by this row.
        entryList->SetSelectedIndex(-1);
    }
    AcceptTyped().Forget();
}

base::Task<> FileDialog::AcceptTyped() {
    auto keep = RefTo(this);
    Path path = TypedPath();
    if (path == asked) co_return;  // the answer is on its way
    // OnPathChanged clears this on any change of the text, so an answer that comes after further
    // typing no longer matches. It is emptied before AcceptFound, so the same path can be accepted
    // again to confirm a replacement.
    asked = path;
    auto answer = base::AskDisk(path, [path] { return Find(path); });
    Found found = co_await answer;
    // Whoever has typed on means something else.
    if (path == asked) AcceptFound(std::exchange(asked, {}), found);
}

FileDialog::Found FileDialog::Find(const Path& path) {
    std::error_code error;
    if (std::filesystem::is_directory(path, error)) return Found::Folder;
    if (std::filesystem::exists(path, error)) return Found::File;
    // For "/a/new.txt" the folder "/a" has to exist. A missing "/a/b/" has "/a/b" as its parent,
    // so it is Nothing and not a new name.
    return std::filesystem::is_directory(path.parent_path(), error) ? Found::NewName : Found::Nothing;
}

void FileDialog::AcceptFound(const Path& path, Found found) {
    if (kind == Kind::Folder) {
        // "/a/b/" has no file name, and its parent path is the same folder without the slash at
        // the end.
        if (found == Found::Folder) return Answer({path.has_filename() ? path : path.parent_path()});
        return Say(u"There is no such folder.");
    }
    // "/a/b" without a slash is entered first. With the slash, the list shows that folder already,
    // and opening has nothing more to do.
    if (found == Found::Folder && path.has_filename()) return GoTo(path);
    if (found == Found::Folder && kind == Kind::Open) return;
    if (kind == Kind::Open) {
        if (found == Found::File) return Answer({path});
        return Say(u"There is no such file.");
    }
    if (found == Found::Nothing) return Say(u"There is no such folder.");
    if (found == Found::Folder || (found == Found::NewName && IsNameless())) return Say(u"The file has no name yet.");
    // The first attempt only remembers the path and warns; a second one with the same path falls
    // through to the answer.
    if (found == Found::File && agreedToReplace != path) {
        agreedToReplace = path;
        Say(u"There is a file of this name. Save again to replace it.");
        return;
    }
    Answer({path});
}

void FileDialog::Say(std::u16string text) {
    message->SetVisibility(text.empty() ? Visibility::Collapsed : Visibility::Visible);
    message->SetText(std::move(text));
}

void FileDialog::Answer(std::vector<Path> paths) {
    // Closing may release the last other reference, and answered is still needed afterwards.
    auto keep = RefTo(this);
    // Only the call that really dismisses the dialog sets the result, so the task is not completed
    // twice.
    if (Dismiss()) answered.SetResult(std::move(paths));
}

}  // namespace veltramond::platform
