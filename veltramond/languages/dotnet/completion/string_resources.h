#pragma once

#include "veltramond/base/sr_base.h"

/// What the lists and tips for code say.
#define DOTNET_COMPLETION_STRINGS(STRING)                                  \
    STRING(VessimarCompletionFilterButtonCodeSnippetsToolTip, u"Snippets") \
    STRING(VessimarCompletionFilterButtonKeywordsToolTip, u"Keywords")     \
    STRING(VessimarCompletionFilterButtonNamespacesToolTip, u"Namespaces") \
    STRING(VessimarCompletionFilterButtonTypeMembersToolTip, u"Members")   \
    STRING(VessimarCompletionFilterButtonTypesToolTip, u"Types")           \
    STRING(VessimarCompletionFilterButtonVariablesToolTip, u"Variables")   \
    STRING(VessimarPopupContentAnonymousFunction, u"function")             \
    STRING(VessimarPopupContentAnonymousType, u"anonymous type")           \
    STRING(VessimarPopupContentCodeSnippetPrefix, u"snippet")              \
    STRING(VessimarPopupContentDeprecated, u"deprecated")                  \
    STRING(VessimarPopupContentExtensionPrefix, u"extension")              \
    STRING(VessimarPopupContentIn, u"in")                                  \
    STRING(VessimarPopupContentLocalVariablePrefix, u"variable")           \
    STRING(VessimarPopupContentParameterPrefix, u"parameter")              \
    STRING(VessimarPopupContentRangeVariablePrefix, u"query variable")

namespace veltramond::languages::dotnet {

DECLARE_STRINGS(DOTNET_COMPLETION_STRINGS)

}  // namespace veltramond::languages::dotnet
