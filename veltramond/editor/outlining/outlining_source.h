#pragma once

#include "veltramond/editor/outlining/outlining_node_definition.h"
#include "veltramond/text/model/text_range.h"
#include "veltramond/text/model/text_snapshot_reader.h"

#include <vector>

namespace veltramond::editor {

/// What a source has to say about one character.
enum class OutliningNodeAction { None = 0, Start = 1, End = 2 };

struct OutliningAnswer {
    OutliningNodeAction action = OutliningNodeAction::None;
    /// Of the region that starts or ends.
    Ref<const OutliningNodeDefinition> definition;
    /// Where the region starts that ends here, if the source knows. Otherwise it is the innermost one of that kind.
    int32_t startOffset = -1;
    /// The next character that may be worth a question. Without a better answer, the one that was asked about.
    int32_t nextOffset = 0;
};

/// Tells where the regions of one text start and end. It is asked in ascending order, from one thread.
class IOutliningSource {
    INTERFACE(IOutliningSource)
public:
    virtual ~IOutliningSource() = default;
    /// A region starts at its first character and ends at its last one. No character does both.
    virtual OutliningAnswer GetNodeAction(int32_t offset) = 0;
};

/// When an outliner has something new to say.
enum class AutomaticOutliningUpdateTrigger { TextChanged = 0, ParseDataChanged = 1 };

/// A service through which a language tells which regions its documents have. Any thread may ask.
class IOutliner {
    INTERFACE(IOutliner)
public:
    virtual ~IOutliner() = default;
    virtual AutomaticOutliningUpdateTrigger UpdateTrigger() const = 0;
    /// Null when there is nothing to say. When this is asked, the snapshot's document may be gone.
    virtual Ref<IOutliningSource> GetOutliningSource(const Ref<text::TextSnapshot>& snapshot) const = 0;
};

/// The base of sources that know their regions before they are asked, such as those of a syntax tree. Its outliner fills it
/// with what was parsed, then moves it to the text that it is asked about:
///
///     auto source = Make<MySource>(parseData.Snapshot());
///     source->AddNode(classDeclaration.TextRange(), classDefinition);
///     source->TranslateTo(snapshot);
class RangeOutliningSourceBase : public Object, public IOutliningSource {
    CLASS(RangeOutliningSourceBase, Object)
public:
    /// Regions of less than two characters are left out, and those that lie too deep inside others.
    void AddNode(const text::TextRange& textRange, Ref<const OutliningNodeDefinition> definition);
    /// A region that ends with the one around it.
    void AddOpenNode(int32_t startOffset, Ref<const OutliningNodeDefinition> definition);
    /// Takes the regions along to another version of the text; does nothing when there is none to start from.
    void TranslateTo(const Ref<text::TextSnapshot>& targetSnapshot);

    OutliningAnswer GetNodeAction(int32_t offset) override;

protected:
    /// The text that the regions are in; may be null.
    explicit RangeOutliningSourceBase(Ref<text::TextSnapshot> snapshot);

private:
    struct NodeActionData {
        int32_t offset;
        OutliningNodeAction action;
        int32_t regionStart;
        int32_t regionLength;  // as it was added: two regions may start together
        Ref<const OutliningNodeDefinition> definition;

        bool operator<(const NodeActionData& other) const;
    };

    void Clean();
    void RemoveBrokenNodes();

    Ref<text::TextSnapshot> snapshot;
    std::vector<NodeActionData> actions;
    bool isDirty = false;
    size_t next = 0;  // the first action that was not asked for yet
};

/// The base of sources that look at one token after the other.
class TokenOutliningSourceBase : public Object, public IOutliningSource {
    CLASS(TokenOutliningSourceBase, Object)
public:
    OutliningAnswer GetNodeAction(int32_t offset) final;

protected:
    struct TokenAction {
        OutliningNodeAction action = OutliningNodeAction::None;
        Ref<const OutliningNodeDefinition> definition;
    };

    /// A missing snapshot is an ArgumentNullException.
    explicit TokenOutliningSourceBase(Ref<text::TextSnapshot> snapshot);

    /// Whether a token starts a region or ends one.
    virtual TokenAction GetNodeActionForToken(const text::Token& token) = 0;
    const Ref<text::TextSnapshot>& Snapshot() const { return reader.Snapshot(); }
    /// For a look around: it may be moved, and what lies near the token has been lexed.
    text::TextSnapshotReader& Reader() { return reader; }

private:
    text::TextSnapshotReader reader;
    std::optional<text::Token> token;  // the one that was looked at last
};

/// An outliner for sources of class T, each of which is made from a snapshot alone.
template <class T>
class TokenOutliner : public Object, public IOutliner {
    CLASS(TokenOutliner, Object)
public:
    AutomaticOutliningUpdateTrigger UpdateTrigger() const override { return AutomaticOutliningUpdateTrigger::TextChanged; }
    Ref<IOutliningSource> GetOutliningSource(const Ref<text::TextSnapshot>& snapshot) const override {
        return Make<T>(snapshot);
    }
};

}  // namespace veltramond::editor
