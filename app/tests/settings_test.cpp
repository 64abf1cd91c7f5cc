/*
 * Checks that settings survive from one run of the program to the next, that damaged files do
 * little harm, and that file names lead to the right file type. Each Kept stands for one run: it
 * loads from the test's folder when it is made and writes only when SaveAllAsync is called. Two of
 * them on one folder act as consecutive runs, or as two programs that are open at once. Tests wait
 * for each save, so that the next Kept reads a finished file.
 */
#include "app/core/services/settings_service.h"
#include "app/register_types.h"
#include "veltramond/base/files.h"
#include "veltramond/editor/search/editor_search_options.h"

#include <gtest/gtest.h>
#include <unistd.h>

namespace veltramond::app {
namespace {

/// Everything that one run of the program would keep.
struct Kept {
    explicit Kept(const std::filesystem::path& folder)
        : service({*editor, *general, *usage, *search, *fileTypes, recentFiles}, folder, folder) {
        problem = service.LoadAll();
    }

    // The service is given references to these objects, so they must stay declared before it:
    // members are made in this order and destroyed in reverse.
    base::Ref<EditorOptions> editor = base::Make<EditorOptions>();
    base::Ref<GeneralOptions> general = base::Make<GeneralOptions>();
    base::Ref<UsageData> usage = base::Make<UsageData>();
    base::Ref<editor::EditorSearchOptions> search = base::Make<editor::EditorSearchOptions>();
    base::Ref<KnownFileTypeService> fileTypes = base::Make<KnownFileTypeService>();
    MostRecentlyUsedService recentFiles;
    SettingsService service;
    std::u16string problem;
};

class SettingsTest : public testing::Test {
protected:
    SettingsTest() {
        RegisterTypes();
        std::filesystem::create_directories(folder);
    }
    ~SettingsTest() override { std::filesystem::remove_all(folder); }

    // Made before the constructor's body runs, which already needs it. The process id keeps test
    // processes that run side by side apart.
    const std::filesystem::path folder = std::filesystem::path(testing::TempDir()) / ("settings" + std::to_string(getpid()));
};

TEST_F(SettingsTest, AreThereInTheNextRun) {
    Kept first(folder);
    first.editor->SetTheme(ThemeName::Obsidian);
    first.editor->SetFontFamily({u"Courier"});
    first.editor->SetCharacterEncoding(CharacterEncoding::FromName(u"koi8-r"));
    first.editor->SetLineEnd(text::LineTerminator::CarriageReturnNewline);
    first.editor->SetTabSize(2);
    first.general->SetIsSideBarDocked(false);
    first.search->SetFindText(u"a <b>");
    first.search->SetPatternProvider(text::SearchPatternProviders::RegularExpression());
    first.fileTypes->GetFileTypeByName(u"Markdown")->CustomFileExtensions()->Add(u".notes");
    first.recentFiles.Add(u"/one");
    // Added last, so it is expected at the front of the list below, together with its encoding.
    first.recentFiles.Add(u"/two", u"koi8-r");
    first.service.SaveAllAsync().Wait();

    Kept second(folder);
    EXPECT_EQ(second.problem, u"");
    EXPECT_EQ(second.editor->Theme(), ThemeName::Obsidian);
    EXPECT_EQ(second.editor->FontFamily().source, u"Courier");
    EXPECT_EQ(second.editor->CharacterEncoding().Name(), u"koi8-r");
    EXPECT_EQ(second.editor->LineEnd(), text::LineTerminator::CarriageReturnNewline);
    EXPECT_EQ(second.editor->TabSize(), 2);
    EXPECT_FALSE(second.general->IsSideBarDocked());
    EXPECT_EQ(*second.search, *first.search);
    EXPECT_EQ(second.fileTypes->GetFileTypeFromExtension(u"/a/b.notes")->Name(), u"Markdown");
    ASSERT_EQ(second.recentFiles.Entries().Count(), 2);
    EXPECT_EQ(second.recentFiles.Entries()[0]->Path(), u"/two");
    EXPECT_EQ(second.recentFiles.Entries()[0]->EncodingName(), u"koi8-r");
}

/// Whoever edits the file by hand, or loses half of it, still gets a program that can be used.
TEST_F(SettingsTest, SurviveNonsense) {
    Kept first(folder);
    first.editor->SetTabSize(2);
    first.editor->SetFontSize(20);
    first.editor->SetTheme(ThemeName::Light);
    first.service.SaveAllAsync().Wait();
    std::string content = base::ReadFile(folder / "settings.xml");

    // Works on a copy of the intact content and changes the first match only, so each case has a
    // single damage. A text that isn't found fails the test instead of quietly testing an
    // undamaged file.
    auto replaced = [&](std::string_view old, std::string_view with) {
        std::string result = content;
        auto place = result.find(old);
        EXPECT_NE(place, result.npos) << old << " in " << content;
        return place == result.npos ? result : result.replace(place, old.size(), with);
    };
    // An unknown theme name costs only the theme, which becomes Dark; the tab size of 2 from the
    // same file still arrives.
    base::WriteFileSafely(folder / "settings.xml", replaced("Light", "Purple"));
    Kept withoutTheme(folder);
    EXPECT_EQ(withoutTheme.editor->Theme(), ThemeName::Dark);
    EXPECT_EQ(withoutTheme.editor->TabSize(), 2);

    // This is a readable number but an absurd size, so it has to be limited on loading.
    base::WriteFileSafely(folder / "settings.xml", replaced("\"20\"", "\"1e300\""));
    EXPECT_LE(Kept(folder).editor->FontSize(), 100);

    // Half a file is no longer well-formed, so nothing is taken from it: the tab size is 4 and not
    // the saved 2, and the problem is reported.
    base::WriteFileSafely(folder / "settings.xml", content.substr(0, content.size() / 2));
    Kept half(folder);
    EXPECT_NE(half.problem, u"");
    EXPECT_EQ(half.editor->TabSize(), 4);
}

TEST_F(SettingsTest, HoldWhatSeveralHaveWritten) {
    Kept first(folder);
    first.editor->SetTabSize(2);
    first.recentFiles.Add(u"/first");
    first.service.SaveAllAsync().Wait();
    Kept second(folder);
    second.editor->SetTabSize(4);
    second.editor->SetFontSize(20);
    second.recentFiles.Add(u"/second");
    second.service.SaveAllAsync().Wait();
    // The first one still holds the tab size of 2 that it saved itself, and has changed only the
    // theme since. Its save must not put the 2 back over the 4 of the second, and must also bring
    // the second's 4 and 20 into its own objects. Hence the first is checked below as well as a
    // fresh reader.
    first.editor->SetTheme(ThemeName::Light);
    first.service.SaveAllAsync().Wait();
    Kept third(folder);
    for (Kept* kept : {&first, &third}) {
        EXPECT_EQ(kept->editor->TabSize(), 4);
        EXPECT_EQ(kept->editor->FontSize(), 20);
        EXPECT_EQ(kept->editor->Theme(), ThemeName::Light);
        EXPECT_EQ(kept->recentFiles.Entries().Count(), 2);
    }

    // Nothing that somebody has written by hand is lost, and neither are the settings.
    auto file = folder / "settings.xml";
    base::WriteFileSafely(file, "<Settings>\n  my notes");
    // Taking changes only reads, so the unreadable file stays as it is. The save that follows
    // keeps that text under another name before it writes the settings from memory, and the font
    // size of 20 is there again.
    first.service.TakeOthersChangesAsync().Wait();
    EXPECT_EQ(base::ReadFile(file), "<Settings>\n  my notes");
    first.service.SaveAllAsync().Wait();
    EXPECT_EQ(base::ReadFile(folder / "settings.xml.broken"), "<Settings>\n  my notes");
    EXPECT_EQ(Kept(folder).editor->FontSize(), 20);
}

TEST_F(SettingsTest, LeavePlainTextWhenAllTypesAreSwitchedOff) {
    KnownFileTypeService types;
    for (const auto& type : types.All()) type->SetIsEnabled(false);
    // Plain text is still offered although the loop has switched off whatever All returns, so the
    // list of enabled types doesn't become empty.
    EXPECT_EQ(types.Enabled(), std::vector{types.Text()});
}

TEST_F(SettingsTest, KnowTheTypeOfEachFile) {
    auto types = base::Make<KnownFileTypeService>();
    // Case doesn't matter, and a missing or unknown extension means plain text. In "a.b/readme"
    // the dot belongs to the folder, so the file has no extension.
    struct {
        std::u16string_view file;
        std::u16string_view type;
    } cases[] = {{u"/a/main.CPP", u"C++"},
                 {u"page.htm", u"HTML"},
                 {u"README", u"Text"},
                 {u"a.b/readme", u"Text"},
                 {u"x.unknown", u"Text"}};
    for (const auto& [file, type] : cases) EXPECT_EQ(types->GetFileTypeFromExtension(file)->Name(), type);
    for (auto extension : {u".a", u".my_ext2"}) EXPECT_TRUE(KnownFileTypeService::IsValidExtension(extension));
    for (auto extension : {u"", u".", u"a", u".Txt", u".a b"})
        EXPECT_FALSE(KnownFileTypeService::IsValidExtension(extension));
    // An extension added by the user wins over a built-in one: "main.CPP" was C++ above, and now
    // "main.cpp" is Python.
    types->GetFileTypeByName(u"Python")->CustomFileExtensions()->Add(u".cpp");
    EXPECT_EQ(types->GetFileTypeFromExtension(u"main.cpp")->Name(), u"Python");
}

}  // namespace
}  // namespace veltramond::app
