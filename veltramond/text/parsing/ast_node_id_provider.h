#pragma once

#include "veltramond/text/lexing/lexers/id_provider.h"

#include <mutex>
#include <string>
#include <vector>

namespace veltramond::text::parsing {

/// Base of a language's node ids: it names the kinds of node in the language's syntax trees.
class AstNodeIdProviderBase : public base::Object, public IIdProvider {
    CLASS(AstNodeIdProviderBase, base::Object)
public:
    bool ContainsId(int32_t id) const { return MinId() <= id && id <= MaxId(); }
    /// The key in words: "For each statement".
    std::u16string_view GetDescription(int32_t id) const override;

private:
    /// Written out when somebody asks for the first one.
    mutable std::vector<std::u16string> descriptions;
    mutable std::once_flag hasDescriptions;
};

}  // namespace veltramond::text::parsing
