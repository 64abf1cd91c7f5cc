#pragma once

#include "veltramond/text/model/ordering.h"
#include "veltramond/text/parsing/parse_data.h"

namespace veltramond::base {
class Guid;
}

namespace veltramond::text::parsing {

class ParseRequest;

/// Turns the text of a request into parse data. Called from any thread, also from several at once.
class IParser {
    INTERFACE(IParser)
public:
    virtual ~IParser() = default;
    virtual base::Ref<IParseData> Parse(ParseRequest& request) = 0;
};

/// What every parser starts from.
class ParserBase : public base::Object, public IParser, public IKeyedObject {
    CLASS(ParserBase, base::Object)
public:
    const std::u16string& Key() const override { return key; }

protected:
    explicit ParserBase(std::u16string key) : key(std::move(key)) {}
    void SetKey(std::u16string value) { key = std::move(value); }

private:
    std::u16string key;
};

/// Takes what a parser made, on the thread that parsed.
class IParseTarget {
    INTERFACE(IParseTarget)
public:
    virtual ~IParseTarget() = default;
    /// A parse begins: time to let go of what its result will replace.
    virtual void NotifyParseStarting(ParseRequest&) {}
    virtual void NotifyParseComplete(ParseRequest& request, const base::Ref<IParseData>& parseData) = 0;
    /// Never changes: requests for one source and one target are one job.
    virtual const base::Guid& UniqueId() const = 0;
};

}  // namespace veltramond::text::parsing
