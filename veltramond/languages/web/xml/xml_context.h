#pragma once

#include "veltramond/base/value.h"
#include "veltramond/text/model/text_snapshot_range.h"

#include <map>
#include <optional>
#include <string>
#include <vector>

namespace veltramond::languages::xml {

/// What stands at a place, or is about to be typed there.
enum class XmlContextType {
    /// Where nothing can be said, such as in a comment.
    None = 0,
    /// Between tags.
    Default = 1,
    StartTagName = 2,
    StartTagDefault = 3,
    StartTagAttributeName = 4,
    StartTagAttributeValue = 5,
    StartTagOther = 6,
    EndTagName = 7,
};

/// A name as it is written, and the namespace that its prefix stands for.
struct XmlName {
    std::u16string text;
    text::TextRange range;
    std::u16string namespaceUri;

    std::u16string Prefix() const;
    std::u16string LocalName() const;
};

struct XmlAttributeContext {
    XmlName name;
    std::u16string value;
};

struct XmlElementContext {
    XmlName name;
    std::vector<XmlAttributeContext> attributes;
    /// Behind the start tag; 0 for one that has no end yet.
    int32_t contentOffset = 0;
    /// Whether it had an end tag when the text was parsed last.
    bool hadEndTag = false;
};

/// What somebody edits at a place, whom completion, tips and end tags ask first. It knows the present text: what was parsed
/// last tells about everything in front of the first edit since, and from there on the text is read again.
struct XmlContext {
    XmlContextType type = XmlContextType::None;
    /// What completion replaces; deleted for nothing.
    text::TextSnapshotRange initializationRange;
    /// The elements around the place, outermost first; of many thousands, the innermost. The one whose start tag holds the
    /// place is not among them.
    std::vector<XmlElementContext> elementHierarchy;
    std::optional<XmlElementContext> targetElement;
    /// By prefix; that of the empty one is the default namespace.
    std::map<std::u16string, std::u16string> namespaceDeclarations;
    /// The one whose name or value is at the place.
    std::optional<XmlAttributeContext> targetAttribute;

    /// One place is like another where the same thing would be completed.
    friend bool operator==(const XmlContext& left, const XmlContext& right) {
        return left.type == right.type && left.initializationRange == right.initializationRange;
    }
};

class XmlContextFactory {
public:
    /// A text whose document is gone, or has another language, has no context.
    static std::optional<XmlContext> CreateContext(const text::TextSnapshotOffset& snapshotOffset);
};

}  // namespace veltramond::languages::xml

VALUE_TYPE(veltramond::languages::xml::XmlContext, u"XmlContext")
