#pragma once

#include "veltramond/base/clock.h"
#include "veltramond/base/value.h"
#include "veltramond/text/parsing/parser.h"

#include <atomic>
#include <chrono>
#include <string>

namespace veltramond::text {
class CodeDocument;
class ITextBufferReader;
class SyntaxLanguage;
}  // namespace veltramond::text

namespace veltramond::text::parsing {

enum class ParseRequestState {
    Created = 0,
    Queued = 1,
    Processing = 2,
    Processed = 3,
    /// A newer request for the same job took its place.
    Aborted = 4,
};

/// One parse job: a text, the parser for it, and who wants the result. Whoever builds it configures it before queueing it;
/// after that only its state changes. It owns the reader and keeps the parser alive, but not the target.
class ParseRequest : public base::Object {
    CLASS(ParseRequest, base::Object)
public:
    static constexpr int HighPriority = 300;
    static constexpr int MediumPriority = 200;
    static constexpr int LowPriority = 100;

    /// The target may be null.
    ParseRequest(std::u16string sourceKey, base::Ref<ITextBufferReader> textBufferReader, base::Ref<IParser> parser,
                 const base::Ref<IParseTarget>& parseTarget);
    /// Takes the parser that the language offers; one without a parser is an ArgumentNullException.
    ParseRequest(std::u16string sourceKey, base::Ref<ITextBufferReader> textBufferReader, base::Ref<SyntaxLanguage> language,
                 const base::Ref<IParseTarget>& parseTarget);

    /// The hash key of the requests that a document makes for itself.
    static std::u16string GetParseHashKey(const CodeDocument& document);

    /// Names the text: a file name, or the id of a document without one.
    const std::u16string& SourceKey() const { return sourceKey; }
    /// Requests with one hash key are the same job: the newest is enough.
    const std::u16string& ParseHashKey() const { return parseHashKey; }
    ITextBufferReader& TextBufferReader() const { return *textBufferReader; }
    const base::Ref<IParser>& Parser() const { return parser; }
    /// The language that offered the parser; null when the parser was given.
    const base::Ref<SyntaxLanguage>& Language() const { return language; }
    /// Null when there is no target or it is gone.
    base::Ref<IParseTarget> Target() const { return target.lock(); }
    /// Whether there was a target and it is gone, so that nobody wants the result.
    bool IsAbandoned() const { return hasTarget && target.expired(); }
    base::Clock::Wall CreatedDateTime() const { return createdDateTime; }

    /// Larger runs first.
    int Priority() const { return priority; }
    void SetPriority(int value) { priority = value; }
    /// How long the job must have been quiet before it is parsed again.
    std::chrono::milliseconds RepeatedRequestPause() const { return repeatedRequestPause; }
    void SetRepeatedRequestPause(std::chrono::milliseconds value) { repeatedRequestPause = value; }
    /// The snapshot being parsed, when there is one.
    const base::Ref<TextSnapshot>& Snapshot() const { return snapshot; }
    void SetSnapshot(base::Ref<TextSnapshot> value) { snapshot = std::move(value); }
    /// Whatever the builder wants to hand to the parser and the target.
    const base::Value& Tag() const { return tag; }
    void SetTag(base::Value value) { tag = std::move(value); }

    ParseRequestState State() const { return state; }
    void SetState(ParseRequestState value) { state = value; }

private:
    std::u16string sourceKey;
    std::u16string parseHashKey;
    base::Ref<ITextBufferReader> textBufferReader;
    base::Ref<IParser> parser;
    base::Ref<SyntaxLanguage> language;
    base::WeakRef<IParseTarget> target;
    bool hasTarget;
    base::Clock::Wall createdDateTime = base::Clock::Current().UtcNow();
    int priority = MediumPriority;
    std::chrono::milliseconds repeatedRequestPause{250};
    base::Ref<TextSnapshot> snapshot;
    base::Value tag;
    std::atomic<ParseRequestState> state = ParseRequestState::Created;
};

}  // namespace veltramond::text::parsing
