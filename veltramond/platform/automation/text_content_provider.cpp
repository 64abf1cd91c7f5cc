/*
 * Holds the one ContentChanged event that all providers share, built on the first call to its
 * accessor.
 */
#include "veltramond/platform/automation/text_content_provider.h"

namespace veltramond::platform {

Event<AutomationPeer&, const TextReplacement*>& ITextContentProvider::ContentChanged() {
    static Event<AutomationPeer&, const TextReplacement*> contentChanged;
    return contentChanged;
}

}  // namespace veltramond::platform
