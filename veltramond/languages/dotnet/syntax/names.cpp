/*
 * Builds, copies, writes out and compares the names of types and namespaces. Each walk through
 * nested type arguments keeps its own stack in a vector, so depth costs heap memory and not call
 * stack. Both ToText methods go through WriteOut, and the Value methods wrap its result. New nodes
 * and their texts come from the arena that the caller passes, which has to outlive them.
 */
#include "veltramond/languages/dotnet/syntax/names.h"

#include "veltramond/text/parsing/ast_arena.h"

#include <algorithm>
#include <functional>
#include <tuple>
#include <utility>
#include <variant>
#include <vector>

// Type arguments nest as deep as somebody types them: nothing here recurses.
namespace veltramond::languages::dotnet {
namespace {

/// The pointer and array suffixes of a type.
struct Suffixes {
    // Wrapped in a struct so that the variant can tell "only the suffixes of this name" from "this
    // whole name", which is also a pointer to QualifiedName.
    const QualifiedName* name;
};
using NamePiece = std::variant<std::u16string_view, const SimpleName*, const QualifiedName*, Suffixes>;

// Pushes back to front, since the stack is read from its end: for A and B it pushes B, the
// separator, A, and they come off as A, separator, B. An empty list pushes nothing.
template <class TName>
void PushList(std::vector<NamePiece>& pieces, const AstList<TName*>& names, std::u16string_view separator) {
    for (size_t i = names.size(); i-- > 0;) {
        pieces.emplace_back(names[i]);
        if (i > 0) pieces.emplace_back(separator);
    }
}

void AppendSuffixes(std::u16string& text, const QualifiedName& name) {
    // Negative levels and ranks below 1 are clamped, because the cast to size_t would turn them
    // into huge counts. Level 1 with ranks 1 and 2 gives `*[][,]`.
    text.append(static_cast<size_t>(std::max(name.pointerLevel, 0)), u'*');
    for (int32_t rank : name.arrayRankSpecifiers) {
        text += u'[';
        text.append(static_cast<size_t>(std::max(rank - 1, 0)), u',');
        text += u']';
    }
}

// Replaces a piece by its parts until only text is left. `List<int>[]` first becomes `List<int>`
// and the suffixes; then "List<" is written, and `int` and ">" go on top of the suffixes.
std::u16string WriteOut(NamePiece whole) {
    std::u16string text;
    // The next one stands at the end.
    std::vector<NamePiece> pieces{whole};
    while (!pieces.empty()) {
        // Taken by value: the pointers from get_if point into it, and the pushes below may move
        // the contents of the vector.
        NamePiece piece = pieces.back();
        pieces.pop_back();
        if (auto* characters = std::get_if<std::u16string_view>(&piece)) {
            text += *characters;
        } else if (auto* suffixes = std::get_if<Suffixes>(&piece)) {
            AppendSuffixes(text, *suffixes->name);
        } else if (auto* simple = std::get_if<const SimpleName*>(&piece)) {
            text += (*simple)->text;
            if ((*simple)->typeArguments.empty()) continue;
            text += u'<';
            pieces.emplace_back(u">");
            PushList(pieces, (*simple)->typeArguments, u",");
        } else {
            const QualifiedName& name = *std::get<const QualifiedName*>(piece);
            if (!name.elementName.empty()) text.append(name.elementName).append(u": ");
            // An alias takes precedence, so a name that has both an alias and isGlobal is written
            // without `global::`.
            if (!name.alias.empty()) {
                text.append(name.alias).append(u"::");
            } else if (name.isGlobal) {
                text += u"global::";
            }
            // Pushed before the identifiers to come out after them and their type arguments.
            pieces.emplace_back(Suffixes{&name});
            PushList(pieces, name.identifiers, u".");
        }
    }
    return text;
}

// Copies the offsets and nothing else; the caller fills in the fields.
template <class TNode>
TNode& CopyPlace(AstArena& arena, const TNode& source) {
    auto& copy = arena.MakeNode<TNode>();
    copy.SetStartOffset(source.StartOffset());
    copy.SetEndOffset(source.EndOffset());
    return copy;
}

}  // namespace

SimpleName& SimpleName::Make(AstArena& arena, std::u16string_view text) {
    auto& name = arena.MakeNode<SimpleName>();
    name.text = arena.MakeName(text);
    return name;
}

std::u16string SimpleName::ToText() const {
    return WriteOut(this);
}

std::optional<std::u16string> SimpleName::Value() const {
    return u"SimpleName: \"" + ToText() + u"\"";
}

// Splits at dots alone: "System.Collections" gives "System", then "Collections" once no dot is
// left. Brackets and `::` get no special treatment and stay in the text, and "A..B" yields an
// empty identifier in the middle.
QualifiedName& QualifiedName::Make(AstArena& arena, std::u16string_view fullName) {
    auto& name = arena.MakeNode<QualifiedName>();
    // Without this the loop would add one identifier with empty text.
    if (fullName.empty()) return name;
    for (size_t dot = 0; dot != fullName.npos;) {
        dot = fullName.find(u'.');
        name.identifiers.Add(arena, &SimpleName::Make(arena, fullName.substr(0, dot)));
        if (dot != fullName.npos) fullName.remove_prefix(dot + 1);
    }
    return name;
}

QualifiedName& QualifiedName::MakeDynamic(AstArena& arena) {
    auto& name = Make(arena, u"System.Object");
    // Equality looks at isGlobal but not at isDynamic, so the result equals
    // `global::System.Object` and differs from Make(arena, u"System.Object").
    name.isGlobal = true;
    name.isDynamic = true;
    return name;
}

// Fields are copied one by one, so a field added to QualifiedName has to be added here too.
QualifiedName& QualifiedName::Clone(AstArena& arena) const {
    auto& clone = CopyPlace(arena, *this);
    std::vector<std::pair<const QualifiedName*, QualifiedName*>> unfinished{{this, &clone}};
    while (!unfinished.empty()) {
        auto [source, copy] = unfinished.back();
        unfinished.pop_back();
        copy->alias = arena.MakeName(source->alias);
        copy->elementName = arena.MakeName(source->elementName);
        copy->pointerLevel = source->pointerLevel;
        copy->isGlobal = source->isGlobal;
        copy->isDynamic = source->isDynamic;
        for (int32_t rank : source->arrayRankSpecifiers) copy->arrayRankSpecifiers.Add(arena, rank);
        for (const SimpleName* identifier : source->identifiers) {
            auto& simple = CopyPlace(arena, *identifier);
            simple.text = arena.MakeName(identifier->text);
            copy->identifiers.Add(arena, &simple);
            for (const QualifiedName* argument : identifier->typeArguments) {
                // The copy joins the list at once, with just its offsets, which keeps the
                // arguments in order; its fields follow when its pair comes off the stack.
                simple.typeArguments.Add(arena, &CopyPlace(arena, *argument));
                unfinished.emplace_back(argument, simple.typeArguments.back());
            }
        }
    }
    return clone;
}

std::u16string QualifiedName::ToText() const {
    return WriteOut(this);
}

std::optional<std::u16string> QualifiedName::Value() const {
    return u"QualifiedName: \"" + ToText() + u"\"";
}

// Covers identifier texts and their number, so `List<int>` and `List<string>[]` share a hash and
// operator== has to tell them apart. Anything added here must also count in operator==, or equal
// names could hash differently.
size_t QualifiedName::Hash() const {
    size_t hash = identifiers.size();
    for (const SimpleName* identifier : identifiers) hash = hash * 31 + std::hash<std::u16string_view>()(identifier->text);
    return hash;
}

// Compares one level at a time and puts the pairs of type arguments aside in `rest`. Element names
// count, so `count: int` differs from `int`.
bool operator==(const QualifiedName& left, const QualifiedName& right) {
    std::vector<std::pair<const QualifiedName*, const QualifiedName*>> rest;
    const auto* one = &left;
    const auto* other = &right;
    while (true) {
        if (one->alias != other->alias || one->elementName != other->elementName || one->isGlobal != other->isGlobal ||
            one->pointerLevel != other->pointerLevel || one->identifiers.size() != other->identifiers.size() ||
            !std::ranges::equal(one->arrayRankSpecifiers, other->arrayRankSpecifiers))
            return false;
        // The sizes were found equal above, which makes the index valid on both sides.
        for (size_t i = 0; i < one->identifiers.size(); ++i) {
            const SimpleName& part = *one->identifiers[i];
            const SimpleName& otherPart = *other->identifiers[i];
            if (part.text != otherPart.text || part.typeArguments.size() != otherPart.typeArguments.size()) return false;
            for (size_t k = 0; k < part.typeArguments.size(); ++k)
                rest.emplace_back(part.typeArguments[k], otherPart.typeArguments[k]);
        }
        // Reached when the current pair matches; with no pair left, the names are equal.
        if (rest.empty()) return true;
        std::tie(one, other) = rest.back();
        rest.pop_back();
    }
}

}  // namespace veltramond::languages::dotnet
