/*
 * Holds one content in several formats. DataPackage collects a function for each format, and
 * GetView hands copies of these to a DataPackageView, which calls them only when data are asked
 * for.
 */
#include "veltramond/platform/native/data_package.h"

#include <algorithm>

namespace veltramond::platform {

DataPackageView::DataPackageView(std::vector<std::u16string> formats, DataPackageOperation requestedOperation, Read read)
    : formats(std::move(formats)), requestedOperation(requestedOperation), read(std::move(read)) {}

bool DataPackageView::Contains(std::u16string_view format) const {
    return std::ranges::find(formats, format) != formats.end();
}

base::Task<base::Value> DataPackageView::GetDataAsync(std::u16string format) const {
    // Must come before the read: the function from GetView dereferences what it finds without
    // checking for the end.
    if (!Contains(format)) throw base::KeyNotFoundException(u"There are no data in the format \"" + format + u"\".");
    co_return read(format);
}

base::Task<std::u16string> DataPackageView::GetTextAsync() const {
    base::Value text = co_await GetDataAsync(std::u16string(StandardDataFormats::Text));
    co_return text.As<std::u16string>();
}

void DataPackage::SetData(std::u16string_view format, base::Value value) {
    // Worked out before the value is moved into the function below.
    bool isReadable = value.TryGet<std::u16string>() || value.TryGet<bool>();
    Store({std::u16string(format), [value = std::move(value)] { return value; }, isReadable});
}

void DataPackage::Store(Item item) {
    // Keeps one item for each format. A replaced one stays in its position, so the order of first
    // setting remains.
    auto former = std::ranges::find(items, item.format, &Item::format);
    if (former != items.end()) {
        *former = std::move(item);
    } else {
        items.push_back(std::move(item));
    }
}

void DataPackage::Check() const {
    auto unreadable = std::ranges::find(items, false, &Item::isReadable);
    if (unreadable == items.end()) return;
    throw base::InvalidCastException(u"The data in the format \"" + unreadable->format + u"\" are neither text nor truth.");
}

base::Ref<DataPackageView> DataPackage::GetView() const {
    std::vector<std::u16string> formats;
    for (const Item& item : items) formats.push_back(item.format);
    // The items are copied, so later changes to the package do not reach this view.
    return base::Make<DataPackageView>(std::move(formats), requestedOperation, [items = items](std::u16string_view format) {
        return std::ranges::find(items, format, &Item::format)->make();
    });
}

}  // namespace veltramond::platform
