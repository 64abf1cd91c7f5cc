#pragma once

#include "app/core/services/workspace.h"

#include <span>
#include <string>

namespace veltramond::app {

/// Says beside the program's icon how many documents are not saved, where the desktop has room for it. The tile lists the
/// open documents for launchers that show more.
class LiveTileService {
public:
    explicit LiveTileService(const Workspace::Documents& documents) : documents(documents) {}

    void UpdateBadgeWithUnsavedDocumentCount();
    /// Up to 100 is shown.
    void UpdateBadgeWithCount(int count);
    int Badge() const { return badge; }

    /// As XML; empty without a document.
    std::u16string Tile() const;
    static std::u16string DescribeTile(std::span<const base::Ref<Document>> documents);

private:
    const Workspace::Documents& documents;
    int badge = 0;
};

}  // namespace veltramond::app
