/*
 * Carries options, file types and recent files between the live objects in groups and two stores,
 * settings.xml and recent.xml. The Load methods go from store to objects, the Save and Collect
 * methods from objects to store, both in memory. Synchronize ties them to the disk: it reads both
 * files, collects what the objects hold, takes over what others have changed, loads again if
 * needed and then writes. Its calls take turns through lastWork, and after each wait it checks
 * that the service still exists.
 */
#include "app/core/services/settings_service.h"

#include "app/core/services/stored_path.h"
#include "veltramond/base/description.h"
#include "veltramond/base/disk_work.h"
#include "veltramond/base/errors.h"
#include "veltramond/base/files.h"
#include "veltramond/base/home_folder.h"
#include "veltramond/base/turn.h"
#include "veltramond/editor/search/editor_search_options.h"

#include <algorithm>
#include <cstdlib>

namespace veltramond::app {

using base::CompositeValue;
using base::SettingsContainer;
using base::Value;

SettingsService::SettingsService(Groups groups, const std::filesystem::path& settingsFolder,
                                 const std::filesystem::path& stateFolder)
    : groups(groups), settings(settingsFolder / "settings.xml"), state(stateFolder / "recent.xml") {}

std::filesystem::path SettingsService::DefaultFolder() {
    const char* configured = std::getenv("XDG_CONFIG_HOME");
    // An empty variable counts like one that is not set.
    if (configured && *configured) return std::filesystem::path(configured) / "veltramond";
    return base::HomeFolder() / ".config" / "veltramond";
}

// --- Options

/// As the file holds it: what is neither a number nor a text has a name.
static Value ToStored(const Value& value) {
    // Enumerations are stored by the name of their member, so the file keeps its meaning if the
    // numbers behind them change.
    if (const auto* font = value.TryGet<platform::FontFamily>()) return font->source;
    if (const auto* encoding = value.TryGet<CharacterEncoding>()) return std::u16string(encoding->Name());
    const auto* type = value.Type();
    if (!type || !type->IsEnumeration()) return value;
    return type->FormatMember(*value.ToInteger());
}

static Value FromStored(const Value& stored, const base::Type& type) {
    const auto* text = stored.TryGet<std::u16string>();
    // Numbers and the like come back as they are, and so does text for a property that is text.
    // Other text is converted to the property's type; Load catches the exception if that fails.
    if (!text || type == base::TypeOf<std::u16string>()) return stored;
    if (type == base::TypeOf<platform::FontFamily>()) return platform::FontFamily{*text};
    if (type == base::TypeOf<CharacterEncoding>()) return CharacterEncoding::FromName(*text);
    return base::ParseValue(type, *text);
}

// Replaces the values rather than merging them: a property that is missing in the container goes
// back to its default. That is needed because Save leaves defaults out.
void SettingsService::Load(Options& options, const SettingsContainer& from) {
    for (const auto* property : base::PropertiesOf(options.GetType())) {
        // Save makes the same test, so both cover the same properties. One without a setter or a
        // default is not stored.
        if (!property->set || !property->defaultValue) continue;
        Value stored = from.Find(property->name);
        try {
            property->set(options, stored.IsNull() ? property->defaultValue() : FromStored(stored, *property->type));
        } catch (const base::Exception&) {
            property->set(options, property->defaultValue());  // somebody wrote nonsense into the file
        }
    }
}

void SettingsService::Save(const Options& options, SettingsContainer& to) {
    // Cleared first, or a property that has returned to its default would keep its old entry.
    to.Clear();
    for (const auto* property : base::PropertiesOf(options.GetType())) {
        if (!property->set || !property->defaultValue) continue;
        Value value = property->get(options);
        // As defaults are not written, a changed default reaches everybody who never chose another
        // value.
        if (value != property->defaultValue()) to.Set(property->name, ToStored(value));
    }
}

// --- File types

static Value Find(const CompositeValue& values, std::u16string_view name) {
    auto place = std::ranges::find(values, name, &base::NamedValue::name);
    return place == values.end() ? Value() : place->value;
}

// A value of another type counts as missing and gives the fallback, so a damaged entry does no
// more harm than an absent one.
template <class T>
static T Get(const CompositeValue& values, std::u16string_view name, T otherwise) {
    Value value = Find(values, name);
    return value.TryGet<T>() ? value.As<T>() : otherwise;
}

// --- Searching

static constexpr std::u16string_view RegularExpressionKey = u"RegularExpression";

// The fallback is an empty text or false, which is just what SaveSearchOptions leaves out.
template <class T>
static T Get(const SettingsContainer& values, std::u16string_view name) {
    Value value = values.Find(name);
    return value.TryGet<T>() ? value.As<T>() : T();
}

// Sets each option whether or not it is stored, so an empty container resets them all; ResetAll
// relies on that. A provider other than "RegularExpression" means the normal search.
void SettingsService::LoadSearchOptions(const SettingsContainer& from) {
    auto& options = groups.search;
    options.SetFindText(Get<std::u16string>(from, u"FindText"));
    options.SetReplaceText(Get<std::u16string>(from, u"ReplaceText"));
    options.SetMatchCase(Get<bool>(from, u"MatchCase"));
    options.SetMatchWholeWord(Get<bool>(from, u"MatchWholeWord"));
    bool isRegularExpression = Get<std::u16string>(from, u"PatternProvider") == RegularExpressionKey;
    options.SetPatternProvider(isRegularExpression ? text::SearchPatternProviders::RegularExpression()
                                                   : text::SearchPatternProviders::Normal());
}

void SettingsService::SaveSearchOptions() {
    auto& container = settings.Root().Container(u"Search Options");
    container.Clear();
    const auto& options = groups.search;
    if (!options.FindText().empty()) container.Set(u"FindText", options.FindText());
    if (!options.ReplaceText().empty()) container.Set(u"ReplaceText", options.ReplaceText());
    if (options.MatchCase()) container.Set(u"MatchCase", true);
    if (options.MatchWholeWord()) container.Set(u"MatchWholeWord", true);
    if (options.PatternProvider() == text::SearchPatternProviders::RegularExpression()) {
        container.Set(u"PatternProvider", std::u16string(RegularExpressionKey));
    }
}

void SettingsService::LoadFileTypes() {
    // Comes before the container is looked for, so a file without one gives plain defaults. It
    // also keeps a repeated load from adding the user's extensions a second time.
    groups.fileTypes.Reset();
    const auto* container = settings.Root().FindContainer(u"File Types");
    if (!container) return;
    for (const auto& type : groups.fileTypes.All()) {
        Value stored = container->Find(type->Name());
        const auto* values = stored.TryGet<CompositeValue>();
        if (!values) continue;
        // Without a stored date the present one stays, as Reset does not touch it. The clamp keeps
        // an edited number within what DateTime can hold.
        auto ticks = std::clamp(Get<int64_t>(*values, u"LastUsedDateTime", type->lastUsedDateTime.Ticks()), int64_t{0},
                                base::DateTime::MaxValue.Ticks());
        type->lastUsedDateTime = base::DateTime::FromTicks(ticks);
        type->SetIsEnabled(Get(*values, u"IsEnabled", true));
        type->newDocumentUsageCount = Get(*values, u"NewDocumentUsageCount", 0);
        type->openDocumentUsageCount = Get(*values, u"OpenDocumentUsageCount", 0);
        // The added semicolon gives the last extension an end like the others: ".foo;.bar" becomes
        // ".foo;.bar;" and yields two pieces. An empty text yields one empty piece, which
        // IsValidExtension refuses.
        std::u16string extensions = Get(*values, u"CustomFileExtensions", std::u16string()) + u";";
        for (size_t start = 0, end; (end = extensions.find(u';', start)) != extensions.npos; start = end + 1) {
            std::u16string extension = extensions.substr(start, end - start);
            if (KnownFileTypeService::IsValidExtension(extension)) type->CustomFileExtensions()->Add(extension);
        }
    }
}

void SettingsService::SaveFileTypes() {
    auto& container = settings.Root().Container(u"File Types");
    container.Clear();
    for (const auto& type : groups.fileTypes.All()) {
        // The date is written for each type, so each gets an entry. The other values are added
        // only where they differ from what LoadFileTypes assumes when they are missing.
        CompositeValue values{{u"LastUsedDateTime", type->lastUsedDateTime.Ticks()}};
        std::u16string extensions;
        for (const auto& extension : *type->CustomFileExtensions())
            extensions += (extensions.empty() ? u"" : u";") + extension;
        if (!extensions.empty()) values.push_back({u"CustomFileExtensions", extensions});
        if (!type->IsEnabled()) values.push_back({u"IsEnabled", false});
        if (type->newDocumentUsageCount > 0) values.push_back({u"NewDocumentUsageCount", type->newDocumentUsageCount});
        if (type->openDocumentUsageCount > 0) values.push_back({u"OpenDocumentUsageCount", type->openDocumentUsageCount});
        container.Set(type->Name(), values);
    }
}

// --- All

std::u16string SettingsService::LoadAll() {
    LoadSettings();
    LoadRecentFiles();
    // A problem with the settings comes first; one with the recent files is reported only if there
    // is no other.
    return settings.Problem().empty() ? state.Problem() : settings.Problem();
}

void SettingsService::LoadSettings() {
    auto load = [this](Options& options, std::u16string_view name) {
        // A group whose container is missing keeps its present values.
        if (const auto* container = settings.Root().FindContainer(name)) Load(options, *container);
    };
    load(groups.editor, u"Editor");
    load(groups.general, u"General");
    load(groups.usage, u"Usage");
    if (const auto* search = settings.Root().FindContainer(u"Search Options")) LoadSearchOptions(*search);
    LoadFileTypes();
    // Whatever stands in the file, the text can be read.
    groups.editor.SetFontSize(std::clamp(groups.editor.FontSize(), 6.0, 100.0));
    groups.editor.SetTabSize(std::clamp(groups.editor.TabSize(), 1, 32));
}

void SettingsService::LoadRecentFiles() {
    const auto* recent = state.Root().FindContainer(u"MRU");
    if (!recent) return;
    groups.recentFiles.Clear();
    // Backwards, because Add puts each file in front: stored as A, B, C, they are added as C, B,
    // A, and A is first again.
    for (auto file = recent->Values().rbegin(); file != recent->Values().rend(); ++file) {
        const auto* values = file->value.TryGet<CompositeValue>();
        auto path = values ? ReadPath(*values) : std::filesystem::path();
        // Entries without a usable path are skipped; the rest of the list still loads.
        if (!path.empty()) groups.recentFiles.Add(path, Get(*values, u"CharacterEncodingName", std::u16string()));
    }
}

base::Task<> SettingsService::Synchronize(std::vector<base::SettingsStore*> written) {
    // The service may be gone when the coroutine goes on after a wait. This pointer does not keep
    // it alive but tells, so each wait must be followed by a check before members are used.
    std::weak_ptr<const bool> life = lifetime;
    // Held until the coroutine ends, so that two calls do not mix their reading and writing.
    auto turn = co_await base::TakeTurn(lastWork);
    if (life.expired()) co_return;
    auto read = [](const base::SettingsStore& store) {
        return base::AskDisk(store.File(), [file = store.File()] { return base::SettingsStore::Read(file); });
    };
    // Both reads are started before the first is awaited, so neither has to wait for the other to
    // begin. Each takes a copy of the file's path along instead of the store.
    auto readingSettings = read(settings), readingState = read(state);
    auto presentSettings = co_await readingSettings;
    auto presentState = co_await readingState;
    if (life.expired()) co_return;
    // Has to come before the merge. Otherwise LoadSettings would overwrite whatever the user has
    // changed since the last save with the older values of the store. There is no wait from here
    // to the end of the merge.
    CollectSettings();
    if (settings.TakeOthersChanges(std::move(presentSettings))) LoadSettings();
    CollectRecentFiles();
    if (state.TakeOthersChanges(std::move(presentState))) {
        LoadRecentFiles();
        // Once more, because loading goes through Add, which drops repeated paths and everything
        // beyond MaxCount. The store should hold the list as it is now.
        CollectRecentFiles();
    }
    for (auto* store : written) {
        auto writing = store->BeginSave();
        if (!writing) continue;
        // The work gets its own copy of what is to be written, so it can finish even if the
        // service ends meanwhile. EndSave follows when it has ended and the service is still
        // there.
        auto running = base::RunOnThreadPool([writing = *writing] { writing.Run(); });
        co_await running;
        if (life.expired()) co_return;
        store->EndSave(std::move(*writing));
    }
}

// The empty list means that both files are read and merged but neither is written.
base::Task<> SettingsService::TakeOthersChangesAsync() {
    // Whoever works at the files takes them over anyway.
    return lastWork.IsCompleted() ? Synchronize({}) : base::CompletedTask();
}

base::Task<> SettingsService::SaveAllAsync() {
    return Synchronize({&settings, &state});
}

base::Task<> SettingsService::SaveRecentFilesAsync() {
    // Settings are still collected and merged, but their changes stay in memory until
    // SaveAllAsync.
    return Synchronize({&state});
}

// The counterpart of LoadSettings. A new group needs a line in both, under the same container
// name.
void SettingsService::CollectSettings() {
    Save(groups.editor, settings.Root().Container(u"Editor"));
    Save(groups.general, settings.Root().Container(u"General"));
    Save(groups.usage, settings.Root().Container(u"Usage"));
    SaveSearchOptions();
    SaveFileTypes();
}

void SettingsService::CollectRecentFiles() {
    auto& container = state.Root().Container(u"MRU");
    container.Clear();
    for (const auto& file : groups.recentFiles.Entries()) {
        CompositeValue values{{u"CharacterEncodingName", file->EncodingName()}};
        StorePath(file->Path(), values);
        // Names that are no UTF-8 may look alike.
        bool isText = base::ToPath(base::FromPath(file->Path())) == file->Path();
        // The name merely has to be unique, since a second entry of the same name would replace
        // the first. LoadRecentFiles takes the path from the values that StorePath adds, so an
        // escaped name need not be turned back.
        container.Set(isText ? base::FromPath(file->Path()) : base::EscapePath(file->Path()), values);
    }
}

// Usage data and recent files are left alone, and nothing is written to disk here.
void SettingsService::ResetAll() {
    groups.editor.Reset();
    groups.general.Reset();
    groups.fileTypes.Reset();
    LoadSearchOptions(SettingsContainer(u""));
}

}  // namespace veltramond::app
