/*
 * Registers the header and its template as properties, both null until they are set.
 */
#include "veltramond/ui/controls/headered_content_control.h"

#include "veltramond/platform/markup/data_template.h"

namespace veltramond::ui {

DEFINE_PROPERTY(HeaderedContentControl, Header, nullptr)
DEFINE_PROPERTY(HeaderedContentControl, HeaderTemplate, nullptr)

}  // namespace veltramond::ui
