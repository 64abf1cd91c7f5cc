#pragma once

#include "text/lexing/lexers/id_provider.h"

namespace veltramond::text::parsing {

/// Base of a language's node ids: it names the kinds of node in the language's syntax trees.
class AstNodeIdProviderBase : public base::Object, public IIdProvider {
    CLASS(AstNodeIdProviderBase, base::Object)
public:
    bool ContainsId(int32_t id) const { return MinId() <= id && id <= MaxId(); }
};

}  // namespace veltramond::text::parsing
