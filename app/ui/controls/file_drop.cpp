/*
 * Reads the dragged addresses once, when the drag enters, and keeps the files for the drag-over
 * and drop events that follow. An empty list means that the drag is of no use here, and the
 * handlers then leave the event unhandled for others.
 */
#include "app/ui/controls/file_drop.h"

#include "app/core/start_request.h"
#include "veltramond/base/unicode.h"
#include "veltramond/platform/input/drag_events.h"

#include <utility>

namespace veltramond::app {

using platform::DataPackageOperation;
using platform::StandardDataFormats;

/// None when there is anything else among them.
static std::vector<std::filesystem::path> FilesOf(const std::string& addresses) {
    std::vector<std::filesystem::path> files;
    for (size_t start = 0; start < addresses.size();) {
        size_t end = std::min(addresses.find_first_of("\r\n", start), addresses.size());
        auto address = addresses.substr(start, end - start);
        start = end + 1;
        // A "\r\n" ends a line at "\r" and then gives an empty line before "\n", which is skipped
        // here like the comment lines that begin with '#'.
        if (address.empty() || address.front() == '#') continue;
        auto file = FileOfAddress(address);
        if (!file) return {};
        files.push_back(*file);
    }
    return files;
}

void FileDrop::OnDragEnter(platform::DragEventArgs& arguments) {
    // The files of an earlier drag must not survive, since the returns below leave the list as it
    // is here.
    files.clear();
    const auto& data = *arguments.DataView();
    if (!data.Contains(StandardDataFormats::Addresses)) return;
    auto addresses = data.GetDataAsync(std::u16string(StandardDataFormats::Addresses)).Wait();
    if (const auto* text = addresses.TryGet<std::u16string>()) files = FilesOf(base::ToUtf8(*text));
    if (!files.empty()) arguments.SetHandled(true);
}

void FileDrop::OnDragOver(platform::DragEventArgs& arguments) const {
    if (files.empty()) return;
    arguments.SetHandled(true);
    arguments.SetAcceptedOperation(DataPackageOperation::Copy);
}

std::vector<std::filesystem::path> FileDrop::OnDrop(platform::DragEventArgs& arguments) {
    if (!files.empty()) arguments.SetHandled(true);
    // Leaves the list empty, so that these files cannot be taken for those of a later drag.
    return std::exchange(files, {});
}

}  // namespace veltramond::app
