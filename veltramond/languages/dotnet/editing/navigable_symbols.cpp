/*
 * Answers the symbol selector from the parse data of a document: without a parent symbol it gives
 * the types, with one it gives the members of the type around that symbol. SymbolList walks the
 * syntax tree and picks the nodes, and SymbolWriter turns each into an image key, a text in the
 * notation of the language and the name to navigate to. The offset of a type symbol is what a
 * later request uses to find that type again, so it has to lie inside the declaration. Offsets and
 * ranges belong to the snapshot that was parsed, and a parent from another snapshot is translated
 * to it first.
 */
#include "veltramond/languages/dotnet/editing/navigable_symbols.h"

#include "veltramond/base/errors.h"
#include "veltramond/editor/popups/html_content_provider.h"
#include "veltramond/editor/popups/tip_markup.h"
#include "veltramond/languages/dotnet/parsing/dotnet_parser.h"
#include "veltramond/languages/dotnet/syntax/member_declarations.h"
#include "veltramond/text/model/code_document.h"

#include <algorithm>

namespace veltramond::languages::dotnet {
namespace {

using editor::NavigableSymbol;
using Id = DotNetAstNodeId;

// A kind without a case gives an empty text. Describe still lists such an operator, only without a
// sign.
std::u16string_view SignOf(OperatorKind kind) {
    switch (kind) {
        case OperatorKind::Addition:
            return u"+";
        case OperatorKind::Subtraction:
            return u"-";
        case OperatorKind::Multiplication:
            return u"*";
        case OperatorKind::Division:
            return u"/";
        case OperatorKind::Modulus:
            return u"%";
        case OperatorKind::BitwiseAnd:
            return u"&";
        case OperatorKind::BitwiseOr:
            return u"|";
        case OperatorKind::ExclusiveOr:
            return u"^";
        case OperatorKind::Negation:
            return u"!";
        case OperatorKind::OnesComplement:
            return u"~";
        case OperatorKind::LessThan:
            return u"<";
        case OperatorKind::GreaterThan:
            return u">";
        case OperatorKind::PostIncrement:
            return u"++";
        case OperatorKind::PostDecrement:
            return u"--";
        case OperatorKind::LeftShift:
            return u"<<";
        case OperatorKind::RightShift:
            return u">>";
        case OperatorKind::ValueEquality:
            return u"==";
        case OperatorKind::ValueInequality:
            return u"!=";
        case OperatorKind::LessThanOrEqual:
            return u"<=";
        case OperatorKind::GreaterThanOrEqual:
            return u">=";
        case OperatorKind::IsTrue:
            return u"true";
        case OperatorKind::IsFalse:
            return u"false";
        default:
            return u"";
    }
}

// The tail of an image key. The first match wins, so Assembly together with Family gives
// `Internal`, and a declaration with none of the three flags counts as `Public`.
std::u16string_view AccessOf(Modifiers modifiers) {
    return Has(modifiers, Modifiers::Private)    ? u"Private"
           : Has(modifiers, Modifiers::Assembly) ? u"Internal"
           : Has(modifiers, Modifiers::Family)   ? u"Protected"
                                                 : u"Public";
}

// Skips null items and empty parts together with their separator: the parts `a`, an empty one and
// `b` become `a, b`. Writers rely on this and return an empty text to leave an item out.
template <class Items, class Write>
std::u16string Join(const Items& items, std::u16string_view separator, Write write) {
    std::u16string text;
    bool isFirst = true;
    for (const auto* item : items) {
        std::u16string part = item ? write(*item) : std::u16string();
        if (part.empty()) continue;
        if (!isFirst) text += separator;
        text += part;
        isFirst = false;
    }
    return text;
}

/// Writes declarations as their language does.
class SymbolWriter {
public:
    explicit SymbolWriter(const SymbolNotation& notation) : notation(notation) {}

    /// The names of all that the type stands in, and its own.
    std::u16string FullName(const TypeDeclaration& type) const {
        // Walks outwards through the parents and puts each part in front, so `C` with parameter
        // `T`, inside `A` in namespace `N.M`, becomes `N.M.A.C<T>` in CSharpNotation. Bodies and
        // unnamed types on the way give an empty part and leave no stray dot.
        std::u16string name;
        for (const IAstNode* node = &type; node; node = node->Parent()) {
            std::u16string part;
            if (const auto* outer = dynamic_cast<const TypeDeclaration*>(node); outer && outer->name) {
                part = std::u16string(outer->name->text) + TypeParametersOf(*outer);
            } else if (const auto* space = dynamic_cast<const NamespaceDeclaration*>(node); space && space->name) {
                // One declaration can carry several identifiers, as `namespace N.M` does.
                part =
                    Join(space->name->identifiers, u".", [](const SimpleName& each) { return std::u16string(each.text); });
            }
            if (!part.empty()) name = name.empty() ? part : part + u"." + name;
        }
        return name;
    }

    // What SymbolList::Add needs for one entry. The name points into the syntax tree and is not
    // owned, so a Symbol must not outlive the parse data.
    struct Symbol {
        /// That of the image.
        std::u16string key;
        std::u16string text;
        // Null where there is no name to go to; navigation then falls back to the start of the
        // node.
        const SimpleName* name = nullptr;
    };

    /// An empty key for a member that is not listed.
    Symbol Describe(const TypeMemberDeclaration& member) const {
        // The casts are tried in turn and the first that fits decides. The general test for
        // NamedTypeMember has to stay last, or it could take members that have a form of their
        // own.
        std::u16string access(AccessOf(member.modifiers));
        auto nameOf = [](const SimpleName* name) { return std::u16string(name ? name->text : u""); };
        if (const auto* field = dynamic_cast<const FieldDeclaration*>(&member)) {
            // One constant declarator is enough to give the whole declaration the image of a
            // constant.
            bool isConstant = std::ranges::any_of(field->declarators, [](const VariableDeclarator* each) {
                return each->kind == VariableDeclaratorKind::Constant;
            });
            // A declaration with several declarators is one entry: `int a, b` is listed as `a, b`
            // and leads to `a`.
            return {(isConstant ? u"Constant" : u"Field") + access, NamesOf(field->declarators, u""),
                    FirstNameOf(field->declarators)};
        }
        if (const auto* event = dynamic_cast<const EventDeclaration*>(&member)) {
            // Here the implemented name goes in front of each declarator's name, while for methods
            // and properties it takes the place of the name.
            std::u16string prefix = ImplementedBy(event->implements);
            return {u"Event" + access, NamesOf(event->declarators, prefix.empty() ? prefix : prefix + u"."),
                    FirstNameOf(event->declarators)};
        }
        // Without a name node the notation's own word is written, as in `New(count As Integer)`.
        if (const auto* constructor = dynamic_cast<const ConstructorDeclaration*>(&member))
            return {u"Method" + access,
                    (constructor->name ? nameOf(constructor->name) : std::u16string(notation.constructorName)) + u"(" +
                        Parameters(constructor->parameters) + u")",
                    constructor->name};
        if (const auto* method = dynamic_cast<const MethodDeclaration*>(&member)) {
            std::u16string name = ImplementedBy(method->implements);
            // Type parameters are added to the method's own name only. Navigation goes to that
            // name in either case, even where the text shows the implemented one.
            if (name.empty()) name = nameOf(method->name) + TypeParameters(method->typeParameters);
            return {u"Method" + access, name + u"(" + Parameters(method->parameters) + u")", method->name};
        }
        if (const auto* method = dynamic_cast<const InterfaceMethodDeclaration*>(&member))
            return {
                u"Method" + access,
                nameOf(method->name) + TypeParameters(method->typeParameters) + u"(" + Parameters(method->parameters) + u")",
                method->name};
        if (const auto* property = dynamic_cast<const PropertyDeclaration*>(&member)) {
            std::u16string name = ImplementedBy(property->implements);
            if (name.empty()) name = nameOf(property->name);
            // Parameters of a property stand in the brackets of arrays, and without any there are
            // no brackets, whereas a method keeps its empty parentheses.
            return {u"Property" + access, name + Indexes(property->parameters), property->name};
        }
        if (const auto* property = dynamic_cast<const InterfacePropertyDeclaration*>(&member))
            return {u"Property" + access, nameOf(property->name) + Indexes(property->parameters), property->name};
        if (const auto* operation = dynamic_cast<const OperatorDeclaration*>(&member)) {
            // The empty key makes SymbolList::Add drop the operator.
            if (!notation.hasOperators) return {};
            std::u16string sign(SignOf(operation->operatorKind));
            // The name stays null, so navigation goes to the start of the declaration. The key
            // carries no access, unlike those of the other members with modifiers.
            return {u"Operator", u"operator " + sign + u"(" + Parameters(operation->parameters) + u")"};
        }
        // Whatever else has a name is either an enumeration item or gets the image of an event. A
        // new kind of named member that needs another image must be handled above this line.
        const auto* named = dynamic_cast<const NamedTypeMember*>(&member);
        if (!named) return {};
        bool isItem = member.Kind() == TypeMemberDeclarationKind::EnumerationMember;
        return {isItem ? std::u16string(u"EnumerationItem") : u"Event" + access, nameOf(named->name), named->name};
    }

private:
    using Declarators = AstList<VariableDeclarator*>;

    // The prefix is added only to a declarator that has a name. Otherwise the part would not be
    // empty, and Join would list the bare prefix.
    static std::u16string NamesOf(const Declarators& declarators, std::u16string_view prefix) {
        return Join(declarators, u", ", [prefix](const VariableDeclarator& each) {
            return each.name ? std::u16string(prefix) + std::u16string(each.name->text) : std::u16string();
        });
    }
    // Null for an empty list and for a first declarator without a name.
    static const SimpleName* FirstNameOf(const Declarators& declarators) {
        return declarators.empty() ? nullptr : declarators[0]->name;
    }

    // Only the first implemented name is shown, without alias or global prefix. An empty result
    // tells Describe to use the member's own name.
    std::u16string ImplementedBy(const AstList<QualifiedName*>& implements) const {
        return notation.showsImplemented && !implements.empty() ? Name(*implements[0], false) : std::u16string();
    }

    // Gives no brackets at all for an empty list; two parameters become `<T,U>` or `(Of T,U)`.
    std::u16string TypeParameters(const AstList<TypeParameter*>& parameters) const {
        if (parameters.empty()) return {};
        auto nameOf = [](const TypeParameter& each) { return std::u16string(each.name); };
        return std::u16string(notation.typeArgumentsStart) + Join(parameters, u",", nameOf) +
               std::u16string(notation.typeArgumentsEnd);
    }
    // Each kind of declaration keeps its own list, so the concrete type has to be found first.
    // Types of other kinds, such as enumerations, add nothing to the name.
    std::u16string TypeParametersOf(const TypeDeclaration& type) const {
        if (const auto* declaration = dynamic_cast<const ClassDeclaration*>(&type))
            return TypeParameters(declaration->typeParameters);
        if (const auto* declaration = dynamic_cast<const StructureDeclaration*>(&type))
            return TypeParameters(declaration->typeParameters);
        if (const auto* declaration = dynamic_cast<const InterfaceDeclaration*>(&type))
            return TypeParameters(declaration->typeParameters);
        if (const auto* declaration = dynamic_cast<const DelegateDeclaration*>(&type))
            return TypeParameters(declaration->typeParameters);
        return {};
    }

    // Empty for a plain property, so that its name stands alone.
    std::u16string Indexes(const AstList<ParameterDeclaration*>& parameters) const {
        if (parameters.empty()) return {};
        return std::u16string(notation.arrayStart) + Parameters(parameters) + std::u16string(notation.arrayEnd);
    }

    std::u16string Parameters(const AstList<ParameterDeclaration*>& parameters) const {
        return Join(parameters, u", ", [this](const ParameterDeclaration& each) { return Parameter(each); });
    }

    // The same parameter reads `ref int count` or `ByRef count As Integer`, depending on
    // isTypeFirst. A missing name or type is shown as `?`, which keeps the number of parameters in
    // an unfinished signature visible.
    std::u16string Parameter(const ParameterDeclaration& parameter) const {
        using enum ParameterModifiers;
        auto has = [&](ParameterModifiers modifier) { return Has(parameter.modifiers, modifier); };
        std::u16string name(parameter.name ? parameter.name->text : u"?"),
            type = parameter.type ? Name(*parameter.type, true) : u"?";
        std::u16string text;
        if (notation.isTypeFirst) {
            if (has(Extension)) text += u"this ";
            if (has(ByReference)) text += u"ref ";
            if (has(Output)) text += u"out ";
            if (has(ParameterArray)) text += u"params ";
            return text + type + u" " + name;
        }
        if (has(Optional)) text += u"Optional ";
        // Visual Basic has no keyword of its own for output parameters, so both kinds are written
        // alike.
        if (has(ByReference) || has(Output)) text += u"ByRef ";
        if (has(ParameterArray)) text += u"ParamArray ";
        return text + name + u" As " + type;
    }

    /// With what stands before it, `alias::` or `global::`.
    std::u16string Name(const QualifiedName& name, bool hasQualifiers) const {
        // An empty list of identifiers gives an empty text, without prefix or suffixes, and Join
        // then skips the item.
        if (name.identifiers.empty()) return {};
        std::u16string text;
        if (hasQualifiers && !name.alias.empty()) {
            text = std::u16string(name.alias) + std::u16string(notation.aliasEnd);
        } else if (hasQualifiers && name.isGlobal) {
            // Keywords are looked for only in names marked as global and without an alias. With a
            // keyword found, `global::System.Int32[]` is written as `int[]`.
            text = NativeType(name);
            if (text.empty()) text = notation.globalPrefix;
            // A text other than the prefix is a keyword that stands for the whole name, so the
            // identifiers must not follow it. With the prefix itself, the full name is written
            // below.
            if (text != notation.globalPrefix) return text + Suffixes(name);
        }
        return text + Join(name.identifiers, u".", [this](const SimpleName& each) { return Name(each); }) + Suffixes(name);
    }

    std::u16string Name(const SimpleName& name) const {
        std::u16string text(name.text);
        if (name.typeArguments.empty()) return text;
        // Type arguments are qualified names, so this calls the other overload, which comes back
        // here for each identifier. Nested arguments such as `A<B<C>>` are written by that
        // recursion.
        auto write = [this](const QualifiedName& each) { return Name(each, true); };
        return text + std::u16string(notation.typeArgumentsStart) + Join(name.typeArguments, u",", write) +
               std::u16string(notation.typeArgumentsEnd);
    }

    // Empty when no keyword stands for the name. Only `System` and one more identifier without
    // type arguments is looked up; longer or generic names are written in full.
    std::u16string NativeType(const QualifiedName& name) const {
        if (name.isDynamic) return u"dynamic";
        const auto& identifiers = name.identifiers;
        bool isSystemType =
            identifiers.size() == 2 && identifiers[0]->text == u"System" && identifiers[1]->typeArguments.empty();
        if (!isSystemType) return {};
        return std::u16string(notation.nativeTypes.GetNativeTypeKeyword(u"System." + std::u16string(identifiers[1]->text)));
    }

    std::u16string Suffixes(const QualifiedName& name) const {
        // Stars are written only in the notation with the type first, and they come before the
        // brackets, as in `int*[]`.
        std::u16string text(notation.isTypeFirst ? size_t(name.pointerLevel) : 0, u'*');
        // A rank of 3 gives two commas, `[,,]`, and a rank of 1 gives `[]`. Ranks below 1 are
        // raised to 1, because the subtraction on size_t would otherwise wrap to a huge count.
        for (int32_t rank : name.arrayRankSpecifiers)
            text += std::u16string(notation.arrayStart) + std::u16string(size_t(std::max(rank, 1)) - 1, u',') +
                    std::u16string(notation.arrayEnd);
        return text;
    }

    // Held by reference, so the notation has to outlive the writer.
    const SymbolNotation& notation;
};

// Collects the symbols for one request. The caller runs AddTypes or AddMembers, then sorts and
// takes the list. Both need parse data with a tree and a snapshot, which GetSymbols checks
// beforehand.
class SymbolList {
public:
    SymbolList(const SymbolNotation& notation, const DotNetParseData& data) : writer(notation), data(data) {}

    void AddTypes() {
        // A stack replaces recursion, so deep nesting costs no call depth. Siblings come off it
        // last first; the order of the list is settled only by the sorting in GetSymbols.
        std::vector<const IAstNode*> waiting = {data.Ast()};
        while (!waiting.empty()) {
            const IAstNode& node = *waiting.back();
            waiting.pop_back();
            const auto* type = dynamic_cast<const TypeDeclaration*>(&node);
            if (type && type->name)
                Add(*type, {KeyOf(*type), writer.FullName(*type), type->name}, type->documentationComment);
            // A type is always entered, even an unnamed one that is not listed itself. Other nodes
            // are entered only if they can hold types, which keeps the walk out of the code of
            // members.
            if (!type && !HoldsTypes(node.Id())) continue;
            node.ForEachChild([&](const IAstNode& child) {
                waiting.push_back(&child);
                return true;
            });
        }
    }

    /// Of the type around a place.
    void AddMembers(int32_t offset) {
        // Starts at the innermost node and climbs to the nearest type, so a place within a nested
        // type gives the members of that one and not of the type around it.
        const IAstNode* node = data.Ast()->FindDescendantNode(offset);
        while (node && !dynamic_cast<const TypeDeclaration*>(node)) node = node->Parent();
        // No type around the place, or a type without a body such as a delegate, adds nothing.
        const IAstNode* body = node ? BodyOf(*node) : nullptr;
        if (!body) return;
        auto add = [&](const IAstNode& child) {
            const auto* member = dynamic_cast<const TypeMemberDeclaration*>(&child);
            if (member) Add(*member, writer.Describe(*member), member->documentationComment);
            return true;
        };
        body->ForEachChild([&](const IAstNode& child) {
            // What extends other types belongs to this one.
            const auto* block = dynamic_cast<const ClassDeclaration*>(&child);
            // An unnamed class block is opened one level deep, and its members join the same flat
            // list.
            if (block && !block->name && block->body) block->body->ForEachChild(add);
            return add(child);
        });
    }

    // Filled in the order of the walk, then sorted and moved out by GetSymbols.
    std::vector<base::Ref<NavigableSymbol>> symbols;

private:
    // The ids besides types through which AddTypes goes down. A new kind of container for types
    // must be added here, or the types in it are not listed.
    static bool HoldsTypes(int32_t id) {
        return id == Id::CompilationUnit || id == Id::NamespaceDeclaration || id == Id::NamespaceBody ||
               id == Id::ClassBody || id == Id::StructureBody || id == Id::InterfaceBody;
    }

    static const IAstNode* BodyOf(const IAstNode& node) {
        if (const auto* type = dynamic_cast<const ClassDeclaration*>(&node)) return type->body;
        if (const auto* type = dynamic_cast<const StructureDeclaration*>(&node)) return type->body;
        if (const auto* type = dynamic_cast<const InterfaceDeclaration*>(&node)) return type->body;
        if (const auto* type = dynamic_cast<const EnumerationDeclaration*>(&node)) return type->body;
        return nullptr;
    }

    static std::u16string KeyOf(const TypeDeclaration& type) {
        // Indexed by the value of Kind(), so the order must match the enumerators, and a new kind
        // needs its word here. A public class gets the key `ClassPublic`.
        constexpr std::u16string_view Kinds[] = {u"Class", u"Delegate", u"Enumeration", u"Interface", u"Structure"};
        return std::u16string(Kinds[size_t(type.Kind())]) + std::u16string(AccessOf(type.modifiers));
    }

    /// The documentation belongs to the declaration below it.
    void Add(const IAstNode& node, const SymbolWriter::Symbol& symbol, const DocumentationComment* documentation) {
        // A range needs both ends, so a declaration whose end is not known yet is left out, as is
        // a member with an empty key.
        if (symbol.key.empty() || !node.StartOffset() || !node.EndOffset()) return;
        int32_t start = *node.StartOffset();
        // With a comment from 10 and a declaration from 60 to 200, the range is 10 to 200. A
        // comment without a start leaves the range as it was.
        if (documentation) start = std::min(start, documentation->StartOffset().value_or(start));
        text::TextSnapshotRange range(data.Snapshot(), start, *node.EndOffset());
        // Names may contain `<` and `>`, which would be read as markup if they were not escaped.
        // The key is built from fixed words only.
        std::u16string markup = editor::TipMarkup::Picture(symbol.key) + editor::HtmlContentProvider::Escape(symbol.text);
        symbols.push_back(base::Make<NavigableSymbol>(range, base::Make<editor::HtmlContentProvider>(markup)));
        // Leads to the name, behind modifiers and documentation. For a type this is also the place
        // from which AddMembers climbs to the declaration, so it must not be moved into the
        // documentation above.
        int32_t offset = symbol.name ? symbol.name->StartOffset().value_or(*node.StartOffset()) : *node.StartOffset();
        symbols.back()->SetNavigationSnapshotOffset({data.Snapshot(), offset});
    }

    const SymbolWriter writer;
    // Borrowed: GetSymbols holds the reference that keeps the data alive while the list is in use.
    const DotNetParseData& data;
};

}  // namespace

// The designators must follow the order of the members in SymbolNotation. The word for
// constructors is left out here and is therefore empty.
const SymbolNotation CSharpNotation = {.nativeTypes = CSharpNativeTypes,
                                       .typeArgumentsStart = u"<",
                                       .typeArgumentsEnd = u">",
                                       .arrayStart = u"[",
                                       .arrayEnd = u"]",
                                       .aliasEnd = u"::",
                                       .globalPrefix = u"global::",
                                       .isTypeFirst = true,
                                       .hasOperators = true,
                                       .showsImplemented = true};
// Type arguments and arrays both use parentheses, and only `Of ` tells them apart: `List(Of T)`
// beside `T(,)`.
const SymbolNotation VBNotation = {.nativeTypes = VBNativeTypes,
                                   .typeArgumentsStart = u"(Of ",
                                   .typeArgumentsEnd = u")",
                                   .arrayStart = u"(",
                                   .arrayEnd = u")",
                                   .aliasEnd = u".",
                                   .globalPrefix = u"Global.",
                                   .constructorName = u"New",
                                   .isTypeFirst = false,
                                   .hasOperators = false,
                                   .showsImplemented = false};

editor::NavigableSymbolSet DotNetNavigableSymbolProvider::GetSymbols(const editor::NavigableRequestContext& context,
                                                                     const text::TextSnapshotOffset& snapshotOffset,
                                                                     const base::Ref<NavigableSymbol>& parentSymbol) {
    if (snapshotOffset.IsDeleted()) throw base::ArgumentException(u"snapshotOffset");
    // The given offset serves to find the document; it does not narrow the list to what lies
    // around it.
    auto document = base::As<text::CodeDocument>(snapshotOffset.Snapshot()->Document());
    auto data = document ? base::As<DotNetParseData>(document->ParseData()) : nullptr;
    bool isSelector = context.Key() == editor::NavigableRequestContexts::NavigableSymbolSelector.Key();
    // A request from another context, another kind of document or one that has not been parsed yet
    // gets an empty set and no exception.
    if (!isSelector || !data || !data->Ast() || !data->Snapshot()) return {};
    SymbolList list(notation, *data);
    if (parentSymbol) {
        const auto& range = parentSymbol->SnapshotRange();
        // Prefers the navigation offset, since the range may begin in the documentation above the
        // type.
        auto start = parentSymbol->NavigationSnapshotOffset().value_or(
            text::TextSnapshotOffset(range.Snapshot(), range.TextRange().startOffset));
        // The parent may come from an older snapshot than the parse data. If its place has been
        // deleted since, the set stays empty.
        start = start.TranslateTo(data->Snapshot(), text::TextOffsetTrackingMode::Positive);
        if (!start.IsDeleted()) list.AddMembers(start.Offset());
    } else {
        list.AddTypes();
    }
    NavigableSymbol::Sort(list.symbols);
    return {std::move(list.symbols)};
}

}  // namespace veltramond::languages::dotnet
