#pragma once

#include <filesystem>
#include <vector>

namespace veltramond::platform {
class DragEventArgs;
}

namespace veltramond::app {

/// The files that are being dragged over an element which would open them. Whatever else is dragged is left to others.
class FileDrop {
public:
    void OnDragEnter(platform::DragEventArgs& arguments);
    void OnDragOver(platform::DragEventArgs& arguments) const;
    /// Those that were dropped.
    std::vector<std::filesystem::path> OnDrop(platform::DragEventArgs& arguments);

private:
    std::vector<std::filesystem::path> files;
};

}  // namespace veltramond::app
