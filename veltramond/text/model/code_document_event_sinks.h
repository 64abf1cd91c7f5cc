#pragma once

#include "veltramond/text/parsing/parse_data.h"

namespace veltramond::text {

class CodeDocument;

/// A service that hears when documents take up its language and when they leave it.
class ICodeDocumentLifecycleEventSink {
    INTERFACE(ICodeDocumentLifecycleEventSink)
public:
    virtual ~ICodeDocumentLifecycleEventSink() = default;
    virtual void NotifyDocumentAttached(CodeDocument& document) = 0;
    /// Also when the document ends, on whatever thread that happens: nobody can keep it any more then.
    virtual void NotifyDocumentDetached(CodeDocument& document) = 0;
};

/// A service that hears of new file names and new parse data of the documents of its language. Parse data come on the
/// thread that parsed.
class ICodeDocumentPropertyChangeEventSink {
    INTERFACE(ICodeDocumentPropertyChangeEventSink)
public:
    virtual ~ICodeDocumentPropertyChangeEventSink() = default;
    virtual void NotifyFileNameChanged(CodeDocument& document, const StringPropertyChangedEventArgs& arguments) = 0;
    virtual void NotifyParseDataChanged(CodeDocument& document,
                                        const parsing::ParseDataPropertyChangedEventArgs& arguments) = 0;
};

}  // namespace veltramond::text
