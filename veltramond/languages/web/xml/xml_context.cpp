/*
 * Works out what is being edited at a place in an XML text: the kind of place, the elements around
 * it, the namespaces in force and the range that completion replaces. CreateContext compares the
 * snapshot that was parsed last with the present one, and follows the syntax tree only as far as
 * both agree. FollowTree yields the elements open there and an offset, from which Scan reads the
 * present text token by token. Scan keeps the open elements as a stack, classifies the last token
 * in front of the place, finishes its start tag, and resolves prefixes last, when the stack is
 * final.
 */
#include "veltramond/languages/web/xml/xml_context.h"

#include "veltramond/base/unicode.h"
#include "veltramond/languages/web/xml/syntax_tree.h"
#include "veltramond/languages/web/xml/token_ids.h"
#include "veltramond/languages/web/xml/xml_language.h"
#include "veltramond/languages/web/xml/xml_parser.h"
#include "veltramond/languages/web/xml/xml_schema_resolver.h"
#include "veltramond/languages/web/xml/xml_token_reader.h"
#include "veltramond/text/model/code_document.h"
#include "veltramond/text/model/text_version.h"

#include <algorithm>

namespace veltramond::languages::xml {
namespace {

using text::TextRange;
using Type = XmlContextType;

/// Up to here, two versions of a text are the same.
int32_t FindFirstDifference(const text::TextSnapshot& left, const text::TextSnapshot& right) {
    // Walks from the older version to the newer and keeps the smallest start of an edit. Each edit
    // counts in the offsets of its own version, but text in front of the smallest one was moved by
    // none of them, so the result holds in both snapshots. Edits at 40, 12 and 30 give 12.
    const text::TextVersion* version = left.Version().get();
    const text::TextVersion* last = right.Version().get();
    if (last->IsBefore(*version)) std::swap(version, last);
    int32_t first = std::min(left.Length(), right.Length());
    for (; version && version != last; version = version->Next())
        for (const auto& operation : version->Operations()) first = std::min(first, operation.StartOffset());
    return first;
}

using NamespacesByPrefix = std::map<std::u16string, std::u16string>;

/// Each that is listed costs time with every key.
constexpr size_t MostElements = 5'000;

// The default namespace is kept under the empty prefix, which is what Prefix() returns for a name
// without a colon. "xmlns:x" is cut behind its sixth character and declares "x"; "xmlnsx" declares
// nothing.
void Declare(NamespacesByPrefix& namespaces, std::u16string_view attribute, const std::u16string& value) {
    if (attribute == u"xmlns") namespaces[u""] = value;
    if (attribute.starts_with(u"xmlns:")) namespaces[std::u16string(attribute.substr(6))] = value;
}

// The content must have a start offset, which is read here without a check.
XmlElementContext ContextOf(const Element& element) {
    XmlElementContext context;
    context.name = {std::u16string(element.name), element.NameRange(), {}};
    context.contentOffset = *element.content->StartOffset();
    context.hadEndTag = element.endTag != nullptr;
    for (const auto* attribute : element.attributes) {
        int32_t start = attribute->StartOffset().value_or(0);
        TextRange range(start, start + static_cast<int32_t>(attribute->name.size()));
        // Values of other attributes stay empty for elements from the tree, unlike those that Scan
        // reads itself.
        bool isDeclaration = attribute->name.starts_with(u"xmlns");
        context.attributes.push_back({{std::u16string(attribute->name), range, {}},
                                      isDeclaration ? attribute->textValue.ToString() : std::u16string()});
    }
    return context;
}

const Element* AsElement(const IAstNode* node) {
    return node->Id() == static_cast<int32_t>(XmlAstNodeId::Element) ? static_cast<const Element*>(node) : nullptr;
}

/// The way through the tree to the last node that begins in front of a place.
struct TreePath {
    /// Where that node begins: from there on the text is to be read, in the elements that were passed.
    int32_t start = 0;
    std::vector<const Element*> elements;
    /// That node, if it is an element whose start tag reaches to the place.
    const Element* last = nullptr;
};

// Goes down one level with each round, into the content of the last element that begins in front
// of the offset.
TreePath FollowTree(const CompilationUnit& document, int32_t offset) {
    TreePath path;
    const AstList<IAstNode*>* nodes = &document.nodes;
    while (true) {
        // A binary search, so the nodes must be sorted by their start. With starts at 0, 10 and 20
        // and an offset of 20, the node at 10 is taken.
        auto next = std::ranges::partition_point(
            *nodes, [&](const IAstNode* node) { return node->StartOffset().value_or(0) < offset; });
        if (next == nodes->begin()) return path;
        const IAstNode* node = *std::prev(next);
        path.start = node->StartOffset().value_or(0);
        const auto* element = AsElement(node);
        // The place is not yet in the content, so the node is read again from its own start. It
        // must not be in the path as well, or Scan would open it twice.
        if (!element || !element->content || element->content->StartOffset().value_or(offset) >= offset) {
            path.last = element;
            return path;
        }
        path.elements.push_back(element);
        path.start = *element->content->StartOffset();
        nodes = &element->content->nodes;
        if (!element->endTag || element->endTag->StartOffset().value_or(offset) >= offset) continue;
        // Those without an end tag reach to the one of the element around them.
        path.start = *element->endTag->StartOffset();
        // Scan reads the end tag itself, so the path must look as it does directly in front of
        // that tag. For <a><b>x</a> it is a and b, and reading </a> then closes both.
        while (!nodes->empty()) {
            const auto* last = AsElement(nodes->back());
            if (!last || !last->content || last->endTag) break;
            path.elements.push_back(last);
            nodes = &last->content->nodes;
        }
        return path;
    }
}

/// Reads on from a place between tags.
class Scan {
public:
    // The walker has to exist before the token reader that is built on it. Members are initialized
    // in the order of their declaration, so that order must be kept below.
    Scan(const base::Ref<text::TextSnapshot>& snapshot, base::Ref<text::IMergableLexer> lexer, const TreePath& path,
         NamespacesByPrefix namespaces)
        : snapshot(snapshot),
          characters(snapshot->GetBufferReader(path.start)),
          tokens(characters, std::move(lexer)),
          parsedTag(path.last) {
        // With 5,003 elements, first is 3: the outer three leave only their namespace
        // declarations, and the other 5,000 are listed. Going from the outside in lets an inner
        // declaration replace an outer one of the same prefix.
        size_t first = path.elements.size() - std::min(path.elements.size(), MostElements);
        context.elementHierarchy.reserve(path.elements.size() - first + 1);
        for (size_t i = 0; i < path.elements.size(); ++i) {
            if (i >= first) {
                context.elementHierarchy.push_back(ContextOf(*path.elements[i]));
            } else {
                for (const auto* attribute : path.elements[i]->attributes)
                    if (attribute->name.starts_with(u"xmlns"))
                        Declare(namespaces, attribute->name, attribute->textValue.ToString());
            }
        }
        context.namespaceDeclarations = std::move(namespaces);
        tokens.Initialize();
    }

    // The context is moved out at the end, so a Scan is good for one call.
    XmlContext FindContext(int32_t offset) {
        // Afterwards Token() is the last token that begins in front of the offset. One that begins
        // exactly there remains the look-ahead, which ClassifyValue depends on.
        while (!tokens.IsAtEnd() && tokens.LookAheadToken().StartOffset() < offset) {
            tokens.Advance();
            Take(*tokens.Token(), offset);
        }
        if (const auto* last = tokens.Token()) {
            // In "</a |" the place has left the name, so the element is closed even without a ">".
            // In "</a|" it stays open, since its end tag is still being written.
            if (last->EndOffset() < offset) CloseElement();
            Classify(*last, offset);
        } else {
            SetType(Type::Default, TextRange(offset));
        }
        if (context.type == Type::Default) TakeWord(tokens.Token() ? tokens.Token()->EndOffset() : 0);
        // With this offset each token counts as lying behind the place, so the tag stays the
        // target while its remaining attributes are gathered. The next "<" or "</" ends the loop
        // if the tag has no end.
        while (isInStartTag && !tokens.IsAtEnd()) {
            tokens.Advance();
            Take(*tokens.Token(), INT32_MIN);
        }
        if (!context.targetElement) context.targetAttribute.reset();
        ResolveNamespaces();
        return std::move(context);
    }

private:
    std::u16string TextOf(const text::Token& token) const { return tokens.GetTokenText(token); }

    /// Behind the offset, only the attributes of the tag that holds it are of interest.
    void Take(const text::Token& token, int32_t offset) {
        bool isBehind = token.EndOffset() > offset;
        // An end tag may lack its end.
        if (token.Id() != XmlTokenId::EndTagEndDelimiter || !isBehind) CloseElement();
        if (token.Id() == XmlTokenId::StartTagStartDelimiter) {
            isInStartTag = offset != INT32_MIN;
            if (isInStartTag) context.targetElement.emplace().name.range = TextRange(token.EndOffset());
        } else if (isInStartTag) {
            TakePart(token, isBehind);
        }
        // The name is noted at "</" but takes effect only with the text token. Set at once, it
        // would make the CloseElement call for that text token close the element while the place
        // may still be in the name.
        if (token.Id() == XmlTokenId::EndTagStartDelimiter) nextEndTagName = tokens.EndTagName();
        if (token.Id() == XmlTokenId::EndTagText) endTagName = nextEndTagName;
    }

    void TakePart(const text::Token& token, bool isBehind) {
        // The flag isInStartTag guards this access: it is set together with the target element,
        // and cleared before the element is given up.
        auto& element = *context.targetElement;
        switch (token.Id()) {
            case XmlTokenId::StartTagName:
                element.name = {TextOf(token), token.TextRange(), {}};
                break;
            case XmlTokenId::StartTagAttributeName:
                element.attributes.push_back({{TextOf(token), token.TextRange(), {}}, {}});
                break;
            case XmlTokenId::StartTagAttributeValueText:
                if (!element.attributes.empty()) element.attributes.back().value = TextOf(token);
                break;
            case XmlTokenId::StartTagEndDelimiter:
                isInStartTag = false;
                element.contentOffset = token.EndOffset();
                // The parsed tag counts as the same one only if both range and name agree. A new
                // or renamed tag is taken to have had no end tag.
                element.hadEndTag = parsedTag && parsedTag->endTag && parsedTag->NameRange() == element.name.range &&
                                    parsedTag->name == element.name.text;
                if (isBehind) break;
                // A ">" has length 1 and opens an element, while "/>" has length 2 and leaves
                // nothing open. The target is dropped in both cases, because the place lies behind
                // the tag.
                if (token.Length() == 1) context.elementHierarchy.push_back(std::move(element));
                context.targetElement.reset();
                break;
            // In "<a </b>" the start tag is cut short by an end tag. Its contentOffset stays 0, by
            // which an unfinished tag is known, and it never enters the hierarchy.
            case XmlTokenId::EndTagStartDelimiter:
                isInStartTag = false;
                if (!isBehind) context.targetElement.reset();
                break;
        }
    }

    /// The one whose end tag was read last, if that was not done.
    void CloseElement() {
        if (endTagName.empty()) return;
        auto& elements = context.elementHierarchy;
        auto isClosed = [&](const XmlElementContext& element) { return element.name.text == endTagName; };
        // The innermost element of that name goes, with all that was left open in it: from a, b, c
        // an end tag </b> leaves a. One that matches nothing removes nothing.
        auto closed = std::find_if(elements.rbegin(), elements.rend(), isClosed);
        if (closed != elements.rend()) elements.erase(std::prev(closed.base()), elements.end());
        endTagName.clear();
    }

    void SetType(Type type, const TextRange& range) {
        context.type = type;
        context.initializationRange = {snapshot, range};
    }

    /// A word in the text may be the name of a tag to come.
    void TakeWord(int32_t textStart) {
        auto isInName = [](char16_t unit) {
            return base::IsLetterOrDigit(unit) || unit == u'_' || unit == u'-' || unit == u'.' || unit == u':';
        };
        TextRange word = context.initializationRange.TextRange();
        while (word.startOffset > textStart && isInName((*snapshot)[word.startOffset - 1])) --word.startOffset;
        // The word grows to the right only if part of it stands in front of the place. "fo|o"
        // gives the whole word; "|foo" gives an empty range, so that completion inserts there.
        while (!word.IsZeroLength() && word.endOffset < snapshot->Length() && isInName((*snapshot)[word.endOffset]))
            ++word.endOffset;
        context.initializationRange = {snapshot, word};
    }

    // Where no case sets a type, it stays None, as within a comment.
    void Classify(const text::Token& last, int32_t offset) {
        TextRange here(offset);
        // For "<ab" at the start of a text, offset 2 is inside the name and touches it, offset 3
        // only touches it, and offset 4 does neither.
        bool isInside = last.EndOffset() > offset, isTouching = last.EndOffset() >= offset;
        // Behind an end tag without an end, the lexer may still see attributes.
        bool isPart = last.Id() >= XmlTokenId::StartTagName && last.Id() <= XmlTokenId::StartTagAttributeValueEndDelimiter;
        // The cases for names and values below use the target element unchecked and rely on this
        // return. The test treats the ids as a range, so it depends on their order in XmlTokenId.
        if (isPart && !context.targetElement) return;
        switch (last.Id()) {
            case XmlTokenId::StartTagStartDelimiter:
                return SetType(Type::StartTagName, here);
            // "<ab|" replaces "ab", while "<ab |" begins an attribute with an empty range.
            case XmlTokenId::StartTagName:
                return isTouching ? SetType(Type::StartTagName, last.TextRange())
                                  : SetType(Type::StartTagAttributeName, here);
            case XmlTokenId::StartTagAttributeName:
                if (!isTouching) return SetType(Type::StartTagAttributeName, here);
                // This is a copy, taken before the value is read, so its value is empty here.
                context.targetAttribute = context.targetElement->attributes.back();
                return SetType(Type::StartTagAttributeName, last.TextRange());
            case XmlTokenId::StartTagAttributeValueStartDelimiter:
            case XmlTokenId::StartTagAttributeValueText:
                return isInside && last.Id() != XmlTokenId::StartTagAttributeValueText ? SetType(Type::StartTagOther, here)
                                                                                       : ClassifyValue(last, offset);
            // Directly behind the closing quote no name can begin; a blank has to come first.
            case XmlTokenId::StartTagAttributeValueEndDelimiter:
                return SetType(isTouching ? Type::StartTagOther : Type::StartTagAttributeName, here);
            case XmlTokenId::StartTagText:
                return SetType(Type::StartTagOther, here);
            case XmlTokenId::StartTagEndDelimiter:
                return SetType(isInside ? Type::StartTagOther : Type::Default, here);
            case XmlTokenId::InvalidStartTagStartDelimiter:
                return SetType(isTouching ? Type::StartTagName : Type::Default, here);
            case XmlTokenId::InvalidEndTagStartDelimiter:
                return isInside ? void() : SetType(isTouching ? Type::EndTagName : Type::Default, here);
            case XmlTokenId::EndTagText:
                if (isTouching) SetType(Type::EndTagName, last.TextRange());
                return;
            case XmlTokenId::EndTagEndDelimiter:
            case XmlTokenId::CommentEndDelimiter:
            case XmlTokenId::ProcessingInstructionEndDelimiter:
            case XmlTokenId::DeclarationEndDelimiter:
            case XmlTokenId::CDataSectionEndDelimiter:
            case XmlTokenId::DocTypeDeclarationEndDelimiter:
                // Between the characters of such an end, as in "--|>", the type stays None.
                if (!isInside) SetType(Type::Default, here);
                return;
        }
    }

    /// Of a value on several lines, the part on the caret's line.
    void ClassifyValue(const text::Token& last, int32_t offset) {
        // In a="|x" the value begins exactly at the offset, so it is still the look-ahead. In
        // a="|" the look-ahead is no value text, and the range stays empty.
        const auto& next = tokens.LookAheadToken();
        const auto& value = last.Id() == XmlTokenId::StartTagAttributeValueText ? last : next;
        TextRange range(offset);
        if (value.Id() == XmlTokenId::StartTagAttributeValueText && value.StartOffset() <= offset) {
            auto lines = snapshot->Lines();
            TextRange line = lines.GetLineTextRange(lines.IndexOf(offset));
            // A value from 10 to 40 with the caret on a line from 20 to 30 gives 20 to 30.
            range = {std::max(value.StartOffset(), line.startOffset), std::min(value.EndOffset(), line.endOffset)};
        }
        const auto& attributes = context.targetElement->attributes;
        if (!attributes.empty()) context.targetAttribute = attributes.back();
        SetType(attributes.empty() ? Type::StartTagOther : Type::StartTagAttributeValue, range);
    }

    // Goes from the outermost element to the target, each adding its declarations to the same map
    // before its own names are looked up. So <x:a xmlns:x="u"> finds its own prefix, and an outer
    // name is not affected by an inner declaration. A prefix that is not found leaves the
    // namespace empty.
    void ResolveNamespaces() {
        auto& namespaces = context.namespaceDeclarations;
        auto resolve = [&](XmlName& name) {
            auto found = namespaces.find(name.Prefix());
            if (found != namespaces.end()) name.namespaceUri = found->second;
        };
        auto resolveAll = [&](XmlElementContext& element) {
            for (const auto& attribute : element.attributes) Declare(namespaces, attribute.name.text, attribute.value);
            resolve(element.name);
            // An attribute without a prefix has no namespace.
            for (auto& attribute : element.attributes)
                if (!attribute.name.Prefix().empty()) resolve(attribute.name);
        };
        for (auto& element : context.elementHierarchy) resolveAll(element);
        if (context.targetElement) resolveAll(*context.targetElement);
        // The target attribute is a copy, which the loops above did not reach.
        if (context.targetAttribute && !context.targetAttribute->name.Prefix().empty())
            resolve(context.targetAttribute->name);
    }

    base::Ref<text::TextSnapshot> snapshot;
    text::StringTreeWalker characters;
    XmlTokenReader tokens;
    const Element* parsedTag;
    XmlContext context;
    bool isInStartTag = false;
    /// Of the end tag that was read last, until its element is closed.
    std::u16string endTagName;
    std::u16string nextEndTagName;
};

}  // namespace

std::u16string XmlName::Prefix() const {
    size_t colon = text.find(u':');
    return colon == text.npos ? std::u16string() : text.substr(0, colon);
}

std::u16string XmlName::LocalName() const {
    // Without a colon, find returns npos, and adding 1 wraps to 0, so the whole text is the local
    // name.
    return text.substr(text.find(u':') + 1);
}

std::optional<XmlContext> XmlContextFactory::CreateContext(const text::TextSnapshotOffset& snapshotOffset) {
    const auto& snapshot = snapshotOffset.Snapshot();
    auto document = snapshot ? base::As<text::CodeDocument>(snapshot->Document()) : nullptr;
    auto language = document ? base::As<XmlSyntaxLanguage>(document->Language()) : nullptr;
    if (!language) return std::nullopt;
    TreePath path;
    auto parseData = base::As<XmlParseData>(document->ParseData());
    if (parseData && parseData->Ast() && parseData->Snapshot()) {
        // The tree's offsets hold only in front of the first edit. With the caret at 500 and an
        // edit at 300, the tree is followed to 300 and the rest is read as text. Without a parsed
        // tree the path stays empty, and reading begins at 0.
        int32_t known = std::min(snapshotOffset.Offset(), FindFirstDifference(*parseData->Snapshot(), *snapshot));
        path = FollowTree(static_cast<const CompilationUnit&>(*parseData->Ast()), known);
    }
    // Nobody who types waits until a long text is read.
    constexpr int32_t MostToRead = 100'000;
    // Only the distance that Scan has to read counts, so a place far down in a long text still
    // gets a context if the tree reaches near it.
    if (snapshotOffset.Offset() - path.start > MostToRead) return std::nullopt;
    auto resolver = language->GetService<XmlSchemaResolver>();
    Scan scan(snapshot, language->GetService<text::IMergableLexer>(), path,
              resolver ? resolver->DefaultNamespacePrefixMappings() : XmlSchemaResolver().DefaultNamespacePrefixMappings());
    return scan.FindContext(snapshotOffset.Offset());
}

}  // namespace veltramond::languages::xml
