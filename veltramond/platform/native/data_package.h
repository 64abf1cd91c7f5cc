#pragma once

#include "veltramond/base/object.h"
#include "veltramond/base/task.h"
#include "veltramond/base/value.h"

#include <concepts>
#include <functional>
#include <string>
#include <string_view>
#include <vector>

namespace veltramond::platform {

enum class DataPackageOperation : uint32_t { None = 0, Copy = 1, Move = 2, Link = 4 };

constexpr DataPackageOperation operator|(DataPackageOperation left, DataPackageOperation right) {
    return static_cast<DataPackageOperation>(static_cast<uint32_t>(left) | static_cast<uint32_t>(right));
}
constexpr bool Has(DataPackageOperation set, DataPackageOperation any) {
    return (static_cast<uint32_t>(set) & static_cast<uint32_t>(any)) != 0;
}

/// The formats that other programs understand too.
struct StandardDataFormats {
    static constexpr std::u16string_view Text = u"Text";
    /// With the header that counts bytes, as if it came from a clipboard.
    static constexpr std::u16string_view Html = u"HTML Format";
    static constexpr std::u16string_view Rtf = u"Rich Text Format";
    /// One in a line, such as "file:///home/me/notes.txt". File managers give files so.
    static constexpr std::u16string_view Addresses = u"Addresses";
};

/// Data on their way between programs or within one: the same content in several formats. Values are texts or truth values.
class DataPackageView : public base::Object {
    CLASS(DataPackageView, base::Object)
public:
    using Read = std::function<base::Value(std::u16string_view format)>;

    /// Data are read when they are asked for, since their owner may have to make them first.
    DataPackageView(std::vector<std::u16string> formats, DataPackageOperation requestedOperation, Read read);

    const std::vector<std::u16string>& AvailableFormats() const { return formats; }
    bool Contains(std::u16string_view format) const;
    /// A format that is not there is a KeyNotFoundException.
    base::Task<base::Value> GetDataAsync(std::u16string format) const;
    base::Task<std::u16string> GetTextAsync() const;
    /// What the source would like to happen with the data.
    DataPackageOperation RequestedOperation() const { return requestedOperation; }

private:
    std::vector<std::u16string> formats;
    DataPackageOperation requestedOperation;
    Read read;
};

class DataPackage : public base::Object {
    CLASS(DataPackage, base::Object)
public:
    void SetText(std::u16string text) { SetData(StandardDataFormats::Text, std::move(text)); }
    void SetData(std::u16string_view format, base::Value value);
    /// The function makes the value whenever somebody asks for it: what is large need not be there before.
    void SetData(std::u16string_view format, std::invocable auto make) { Store({std::u16string(format), make, true}); }
    void SetRequestedOperation(DataPackageOperation value) { requestedOperation = value; }
    DataPackageOperation RequestedOperation() const { return requestedOperation; }

    /// The content as it is now.
    base::Ref<DataPackageView> GetView() const;
    /// A value that other programs could not read is an InvalidCastException.
    void Check() const;

private:
    using Make = std::function<base::Value()>;
    struct Item {
        std::u16string format;
        Make make;
        bool isReadable;
    };

    void Store(Item item);

    std::vector<Item> items;
    DataPackageOperation requestedOperation = DataPackageOperation::None;
};

}  // namespace veltramond::platform

FLAGS(veltramond::platform::DataPackageOperation, u"DataPackageOperation", {u"None", 0}, {u"Copy", 1}, {u"Move", 2},
      {u"Link", 4})
