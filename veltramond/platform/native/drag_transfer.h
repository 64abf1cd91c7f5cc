#pragma once

#include "veltramond/platform/native/data_package.h"

class QDropEvent;
class QObject;

namespace veltramond::platform {

struct DragContent;
enum class ElementTheme;

/// Lets the user carry data from the window to another one, or to another program. Blocks, in a loop of the desktop's, until
/// they are dropped. What has no picture of its own gets one in the colours of the theme.
DataPackageOperation CarryData(QObject& window, const DragContent& content, ElementTheme theme);

/// What is being dragged. Data from this program are the very ones that were given away.
base::Ref<DataPackageView> DataOf(const QDropEvent& event);
/// Tells the desktop what would happen, or has happened, to the data.
void Answer(QDropEvent& event, DataPackageOperation operation);

}  // namespace veltramond::platform
