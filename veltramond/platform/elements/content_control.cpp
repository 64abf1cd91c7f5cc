/*
 * Passes a change of content on to the virtual OnContentChanged, after handing the old object to
 * ReleaseLater. A new template or selector calls no handler here.
 */
#include "veltramond/platform/elements/content_control.h"

#include "veltramond/platform/markup/data_template.h"

namespace veltramond::platform {

DEFINE_PROPERTY(ContentControl, Content, nullptr, Affects::Nothing, &ContentControl::ContentHasChanged)
DEFINE_PROPERTY(ContentControl, ContentTemplate, nullptr)
DEFINE_PROPERTY(ContentControl, ContentTemplateSelector, nullptr)

void ContentControl::ContentHasChanged(const PropertyChange& change) {
    base::ReleaseLater(change.oldValue.Object());
    OnContentChanged(change.oldValue, change.newValue);
}

}  // namespace veltramond::platform
