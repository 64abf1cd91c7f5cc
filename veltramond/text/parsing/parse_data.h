#pragma once

#include "veltramond/base/object.h"
#include "veltramond/base/type.h"
#include "veltramond/text/model/change_event_args.h"

#include <memory>
#include <vector>

namespace veltramond::text {
class TextSnapshot;
}

namespace veltramond::text::parsing {

struct ParseError;

/// What a parser made of a text. Constant once the parser has handed it over: any thread may read it. It keeps alive what it
/// points into, such as its snapshot and grammar; a document drops it when it leaves the language that made it.
class IParseData {
    INTERFACE(IParseData)
public:
    virtual ~IParseData() = default;

    /// Gives away the syntax tree, and keeps the rest. Only who alone has the parse data may ask for it: to all others they
    /// are constant.
    virtual std::shared_ptr<const void> TakeTree() { return nullptr; }
};

/// Parse data that tell what is wrong with the text.
class IParseErrorProvider {
    INTERFACE(IParseErrorProvider)
public:
    virtual ~IParseErrorProvider() = default;
    virtual const std::vector<ParseError>& Errors() const = 0;
    /// The snapshot that the positions of the errors refer to; may be null.
    virtual base::Ref<TextSnapshot> Snapshot() const = 0;
};

using ParseDataPropertyChangedEventArgs = PropertyChangedEventArgs<base::Ref<IParseData>>;

}  // namespace veltramond::text::parsing
