#pragma once

#include "veltramond/editor/names.h"
#include "veltramond/platform/native/data_package.h"
#include "veltramond/text/model/text_range.h"

#include <optional>
#include <span>
#include <string>
#include <string_view>

namespace veltramond::platform {
class DragEventArgs;
}
namespace veltramond::text {
class StringTree;
class TextSnapshot;
}  // namespace veltramond::text

namespace veltramond::editor {

class Corvanta;

/// How a text goes in again: in the place of the selection, as rows of a block, or as lines of their own.
enum class DataStoreTextKind { Default = 0, Block = 1, FullLine = 2 };

/// A text on its way between editors or programs, in several formats. It lives for one transfer.
class DataStore final : public Object {
    CLASS(DataStore, Object)
public:
    /// An empty one, to be filled and sent.
    DataStore() : package(Make<platform::DataPackage>()) {}
    /// What came from somewhere. It cannot be written to.
    explicit DataStore(Ref<platform::DataPackageView> received) : received(std::move(received)) {}

    DataStoreTextKind TextKind() const;
    std::optional<std::u16string> GetText() const;
    bool Contains(std::u16string_view format) const { return Content()->Contains(format); }
    /// Null when there is nothing in the format.
    Value GetData(std::u16string_view format) const;

    void SetText(std::u16string text, DataStoreTextKind kind);
    /// For a text of any length: it is written only for those who want it.
    void SetText(const text::StringTree& text, DataStoreTextKind kind);
    /// A text or a truth value. For what came from somewhere, it is a NotSupportedException.
    void SetData(std::u16string_view format, Value value);
    /// Adds the text with its colours, in the formats that the control wants. A text of many thousand lines goes without.
    void ApplyTextExporters(const Corvanta& corvanta, const Ref<text::TextSnapshot>& snapshot,
                            std::span<const text::TextRange> textRanges);

    /// Null for what came from somewhere.
    const Ref<platform::DataPackage>& Package() const { return package; }

private:
    void SetTextKind(DataStoreTextKind kind);
    platform::DataPackage& Writable();
    Ref<platform::DataPackageView> Content() const { return package ? package->GetView() : received; }

    Ref<platform::DataPackage> package;
    Ref<platform::DataPackageView> received;
};

/// The way from and to the clipboard.
class ClipboardAccessor {
public:
    /// Null when the clipboard holds nothing that we understand.
    static Ref<DataStore> GetDataStore();
    /// Answers whether the clipboard has taken the data.
    static bool SetDataStore(const DataStore& dataStore);
};

enum class CutCopyDragAction { Copy = 0, Cut = 1, Drag = 2 };

/// Text is about to leave a control. Handlers may add formats to the data.
struct CutCopyDragEventArgs {
    CutCopyDragAction action;
    DataStore& dataStore;
};

enum class PasteDragDropAction { CanPaste = 0, Paste = 1, PasteComplete = 2, DragEnter = 3, DragOver = 4, DragDrop = 5 };

/// Text comes into a control. Handlers may change it, or take it away to keep the document as it is.
struct PasteDragDropEventArgs {
    PasteDragDropAction action;
    const DataStore& dataStore;
    std::optional<std::u16string> text;
    /// Where the text is dragged, and what is to happen with it. Null for a paste.
    platform::DragEventArgs* drag = nullptr;
};

}  // namespace veltramond::editor
