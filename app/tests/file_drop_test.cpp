/*
 * Checks which dropped address lists FileDrop takes as files, by sending it an enter and a drop
 * event for the same package.
 */
#include "app/ui/controls/file_drop.h"

#include "veltramond/platform/input/drag_events.h"

#include <gtest/gtest.h>

namespace veltramond::app {
namespace {

TEST(FileDrops, TakeFilesAndLeaveTheRest) {
    // The first list shows that %20 becomes a blank, that a line with # is skipped and that
    // localhost counts as this computer. The last one shows that a single web address makes the
    // whole list unfit, even beside a file.
    struct {
        std::u16string addresses;
        // Empty means that the drop is left to others: the enter event must stay unhandled, too.
        std::vector<std::filesystem::path> files;
    } cases[] = {
        {u"file:///a%20b.txt\r\n# from a file manager\r\nfile://localhost/c.txt\r\n", {"/a b.txt", "/c.txt"}},
        {u"https://example.org/a.txt", {}},
        {u"file:///a.txt\nhttps://example.org", {}},
    };
    for (const auto& [addresses, files] : cases) {
        platform::DataPackage package;
        package.SetData(platform::StandardDataFormats::Addresses, addresses);
        FileDrop drop;
        platform::DragEventArgs entering(nullptr, package.GetView(), {});
        drop.OnDragEnter(entering);
        EXPECT_EQ(entering.Handled(), !files.empty());
        // The drop gets arguments of its own, so that the Handled of the enter event can't
        // influence it.
        platform::DragEventArgs dropping(nullptr, package.GetView(), {});
        EXPECT_EQ(drop.OnDrop(dropping), files);
    }
}

}  // namespace
}  // namespace veltramond::app
