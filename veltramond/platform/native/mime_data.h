#pragma once

#include "veltramond/platform/native/data_package.h"

#include <memory>

class QMimeData;

namespace veltramond::platform {

/// The data as other programs know them, made when one asks.
std::unique_ptr<QMimeData> ToMimeData(base::Ref<DataPackageView> package);
/// What this program has made them of, without a way through the formats of others. Null when they are not its own.
base::Ref<DataPackageView> OwnDataIn(const QMimeData* data);
/// Null when there is nothing that we understand. The function answers null once the data are gone.
base::Ref<DataPackageView> FromMimeData(std::function<const QMimeData*()> data, DataPackageOperation requestedOperation);

/// Adds the header that counts bytes to a piece of HTML, or takes header and marks away.
std::u16string WrapHtml(std::string_view html);
std::string UnwrapHtml(std::u16string_view wrapped);

}  // namespace veltramond::platform
