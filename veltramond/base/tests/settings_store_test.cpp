/*
 * Saves settings to a real file and opens them again in fresh stores, so that what is compared has
 * passed through the disk. Besides plain round trips it covers two stores open on one file, a
 * relative path, and files that cannot be read. The fixture gives the tests a folder that is
 * removed before and after each of them.
 */
#include "veltramond/base/settings_store.h"

#include "veltramond/base/errors.h"
#include "veltramond/base/files.h"

#include <gtest/gtest.h>
#include <limits>

namespace veltramond::base {
namespace {

class SettingsStoreTest : public testing::Test {
protected:
    // Clears what an earlier run with the same process id may have left behind.
    SettingsStoreTest() { std::filesystem::remove_all(folder); }
    ~SettingsStoreTest() override { std::filesystem::remove_all(folder); }

    // The process id keeps test programs that run at the same time apart. This member must stay
    // before the next, which is built from it.
    std::filesystem::path folder = std::filesystem::temp_directory_path() / ("settings-" + std::to_string(getpid()));
    std::filesystem::path file = folder / "deep" / "settings.xml";
};

TEST_F(SettingsStoreTest, KeepsValuesOfEveryTypeInTheirOrder) {
    CompositeValue both{{u"Path", u"/a/b"}, {u"Inner", CompositeValue{{u"Line", 3}}}};
    // The names are out of alphabetical order to show that the order of insertion is kept. The
    // text holds a control character and half of a surrogate pair, neither of which XML can carry
    // as it is.
    std::vector<NamedValue> values{
        {u"z", true},
        {u"a", -5},
        {u"long", std::numeric_limits<int64_t>::min()},
        {u"double", 0.1},
        {u"text", std::u16string(u"<\\a\n\t\x1\xD800 \U0001F600>")},
        {u"", u""},
        {u"both", both},
    };
    {
        SettingsStore store(file);
        EXPECT_EQ(store.Problem(), u"");
        for (const auto& item : values) store.Root().Container(u"Editor").Set(item.name, item.value);
        // Asking for a container makes it if it is missing, which is why the checks below use
        // FindContainer to learn whether it was saved.
        store.Root().Container(u"Empty");
        store.Save();
    }
    SettingsStore store(file);
    ASSERT_TRUE(store.Root().FindContainer(u"Editor"));
    auto& editor = store.Root().Container(u"Editor");
    EXPECT_EQ(editor.Values(), values);
    EXPECT_EQ(editor.Get(u"a", 7), -5);
    EXPECT_EQ(editor.Get(u"text", 7), 7);  // another type
    EXPECT_EQ(editor.Get(u"missing", 7), 7);
    EXPECT_TRUE(store.Root().FindContainer(u"Empty"));
    editor.Remove(u"a");
    store.Root().RemoveContainer(u"Empty");
    store.Save();
    EXPECT_EQ(SettingsStore(file).Root().Container(u"Editor").Get(u"a", 7), 7);
}

TEST_F(SettingsStoreTest, SeveralProgramsMayRemoveContainers) {
    {
        SettingsStore store(file);
        for (const auto* name : {u"One", u"Two", u"Three"}) store.Root().Container(name).Set(u"a", 1);
        store.Save();
    }
    // Both are opened before either removes anything, so each starts with all three containers.
    SettingsStore first(file), second(file);
    first.Root().RemoveContainer(u"One");
    first.Save();
    second.Root().RemoveContainer(u"Two");
    // Must take over the removal of One without undoing this store's own removal of Two, which is
    // not saved yet.
    second.TakeOthersChanges();
    second.Save();
    first.TakeOthersChanges();
    for (const auto* root : {&first.Root(), &second.Root()}) {
        ASSERT_EQ(root->Containers().size(), 1u);
        EXPECT_EQ(root->Containers()[0]->Name(), u"Three");
    }
}

TEST_F(SettingsStoreTest, MayStandInTheWorkingFolder) {
    auto former = std::filesystem::current_path();
    std::filesystem::create_directories(folder);
    // The working folder belongs to the whole process, so it is restored straight after the store
    // is made. As saving happens later, the store must have settled its full path when it was
    // constructed.
    std::filesystem::current_path(folder);
    SettingsStore store("settings.xml");
    std::filesystem::current_path(former);
    store.Root().Set(u"a", 1);
    store.Save();
    EXPECT_EQ(SettingsStore(folder / "settings.xml").Root().Get(u"a", 7), 1);
}

TEST_F(SettingsStoreTest, BeginsEmptyWhenTheFileIsCutShortAndKeepsIt) {
    {
        SettingsStore store(file);
        store.Root().Set(u"a", 1);
        store.Save();
    }
    std::string text = ReadFile(file);
    // Half a file, binary data and nothing at all. The length is explicit because a string built
    // from a plain pointer would end at the leading zero byte.
    for (const std::string& broken : {text.substr(0, text.size() / 2), std::string("\0\xFF nonsense", 12), std::string()}) {
        WriteFileSafely(file, broken);
        SettingsStore store(file);
        EXPECT_NE(store.Problem(), u"");
        EXPECT_TRUE(store.Root().Values().empty());
        // The unreadable bytes are kept beside the file. Each round uses the same name, so an
        // older copy has to give way.
        EXPECT_EQ(ReadFile(file.string() + ".broken"), broken);
        store.Save();
        EXPECT_EQ(SettingsStore(file).Problem(), u"");
    }
    // A folder in its place is put aside as well.
    std::filesystem::remove(file);
    std::filesystem::create_directory(file);
    SettingsStore store(file);
    EXPECT_NE(store.Problem(), u"");
    EXPECT_NO_THROW(store.Save());
}

}  // namespace
}  // namespace veltramond::base
