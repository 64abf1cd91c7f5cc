#pragma once

#include "veltramond/base/event.h"
#include "veltramond/text/lexing/tagging/tag_range.h"
#include "veltramond/text/model/normalized_text_snapshot_range_collection.h"
#include "veltramond/text/model/ordering.h"

#include <concepts>
#include <mutex>
#include <string>
#include <vector>

namespace veltramond::text {

class CodeDocument;

/// The text whose tags somebody wants.
struct TagRequest {
    NormalizedTextSnapshotRangeCollection snapshotRanges;
    /// Whether a view asks that will draw the ranges. It is told when the answer gives other tags to what lies behind them.
    bool isForView = false;
};

/// Whatever publishes tags of type T for a document. One tagger may publish several types. It derives from Tagger, too.
template <class T>
class ITagger {
    INTERFACE(ITagger)
public:
    virtual ~ITagger() = default;
    /// Hands the tags that lie on the ranges to the sink, until that has enough. Answers false if it had.
    virtual bool GetTags(const TagRequest& request, const TagSink<T>& sink) = 0;
};

/// The tag types that a tagger class publishes.
template <class... Tags>
struct TagTypeList {
    static std::vector<const base::Type*> Types() { return {&base::TypeOf<Tags>()...}; }
    template <class TaggerClass>
    static constexpr bool ArePublishedBy = (std::derived_from<TaggerClass, ITagger<Tags>> && ...);
};

/// What taggers have in common, whatever they publish: a place among others, and notices. A tagger belongs to one document
/// and does not keep it alive. One that was made for the document's language closes when the document gets another.
class Tagger : public base::Object, public IKeyedObject, public IOrderable {
    CLASS(Tagger, base::Object)
public:
    using TagsChangedEvent = base::Event<Tagger&, const TagsChangedEventArgs&>;
    using ClosedEvent = base::Event<Tagger&, const base::EventArgs&>;

    const std::u16string& Key() const override { return key; }
    const std::vector<Ordering>& Orderings() const override { return orderings; }
    /// Null when the tagger is closed or the document is gone. Any thread may ask.
    base::Ref<CodeDocument> Document() const;

    /// Ends the tagger: it leaves its document, whose next request for such a tagger makes a new one.
    void Close();
    ClosedEvent& Closed() { return closed; }
    /// Raised on any thread.
    TagsChangedEvent& TagsChanged() { return tagsChanged; }

protected:
    Tagger(std::u16string key, std::vector<Ordering> orderings, const base::Ref<CodeDocument>& document,
           bool isForLanguage = true);

    void OnConstructed() override;
    /// Moves the tagger to another document; null leaves it without one.
    virtual void ChangeDocument(const base::Ref<CodeDocument>& newDocument);
    virtual void OnClosed() {}
    virtual void OnTagsChanged(const TagsChangedEventArgs& arguments) { tagsChanged.Raise(*this, arguments); }

private:
    void ListenToLanguage();

    std::u16string key;
    std::vector<Ordering> orderings;
    mutable std::mutex documentLock;
    base::WeakRef<CodeDocument> document;
    bool isForLanguage;
    bool isOpen = true;
    ClosedEvent closed;
    TagsChangedEvent tagsChanged;
    base::Subscription languageChanged;
};

/// The base of taggers for one type of tag.
template <class T>
class TaggerBase : public Tagger, public ITagger<T> {
    CLASS(TaggerBase, Tagger)
public:
    /// What the class publishes. A class that implements ITagger for further types lists all of them again.
    using TagTypes = TagTypeList<T>;

protected:
    using Tagger::Tagger;
};

/// The keys by which taggers say before or after which others they come.
namespace TaggerKeys {
inline constexpr std::u16string_view BookmarkIndicator = u"BookmarkIndicator";
inline constexpr std::u16string_view BreakpointIndicator = u"BreakpointIndicator";
inline constexpr std::u16string_view CurrentStatementIndicator = u"CurrentStatementIndicator";
inline constexpr std::u16string_view FindMatchHighlight = u"FindMatchHighlight";
inline constexpr std::u16string_view Token = u"Token";
}  // namespace TaggerKeys

}  // namespace veltramond::text
