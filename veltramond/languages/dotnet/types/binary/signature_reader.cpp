/*
 * Turns the types that signatures and tables name into TypeReference objects in the arena.
 * ReadType takes off what may stand before a type, and Read then follows the signature down,
 * calling itself for elements and arguments. Types given by a token go through GetType, which
 * answers with a definition of the file itself, a reference made earlier, or a new one from
 * MakeNamedType. All of them draw on one budget of steps that is never refilled. The lists of
 * definitions and outer types are held by reference and indexed by TypeDef row, so they must
 * outlive the reader and have a place for row 0.
 */
#include "veltramond/languages/dotnet/types/binary/signature_reader.h"

#include "veltramond/base/unicode.h"

#include <algorithm>

namespace veltramond::languages::dotnet {
namespace {

// The first byte of a type in a signature
enum ElementType : uint8_t {
    Void = 0x01,
    Pointer = 0x0F,
    ByReference = 0x10,
    ValueType = 0x11,
    Class = 0x12,
    TypeParameterOfType = 0x13,
    Array = 0x14,
    GenericInstance = 0x15,
    FunctionPointer = 0x1B,
    Vector = 0x1D,
    TypeParameterOfMethod = 0x1E,
    RequiredModifier = 0x1F,
    OptionalModifier = 0x20,
    Pinned = 0x45,
};

// Indexed by the byte from the signature: 0x08 gives System.Int32. An empty entry is no type of
// this kind, and Read refuses it.
constexpr std::u16string_view NativeTypeNames[] = {
    {},
    u"System.Void",
    u"System.Boolean",
    u"System.Char",
    u"System.SByte",
    u"System.Byte",
    u"System.Int16",
    u"System.UInt16",
    u"System.Int32",
    u"System.UInt32",
    u"System.Int64",
    u"System.UInt64",
    u"System.Single",
    u"System.Double",
    u"System.String",
    {},
    {},
    {},
    {},
    {},
    {},
    {},
    u"System.TypedReference",
    {},
    u"System.IntPtr",
    u"System.UIntPtr",
    {},
    {},
    u"System.Object",
};

/// The number behind "`".
size_t CountTypeParameters(std::string_view name) {
    // "Dictionary`2" gives 2. A name without the mark, or with anything but digits behind it,
    // gives 0, and the limit on the count keeps a long row of digits from overflowing.
    size_t mark = name.rfind('`');
    if (mark == name.npos) return 0;
    size_t count = 0;
    for (char digit : name.substr(mark + 1)) {
        if (digit < '0' || digit > '9' || count > 1000) return 0;
        count = count * 10 + size_t(digit - '0');
    }
    return count;
}

}  // namespace

SignatureReader::SignatureReader(const Metadata& metadata, AstArena& arena, const std::vector<TypeDefinition*>& definitions,
                                 const std::vector<uint32_t>& outerTypes)
    : metadata(metadata), arena(arena), definitions(definitions), outerTypes(outerTypes), stepsLeft(10'000) {
    // The budget grows with the file, so that a large assembly may take more steps than a small
    // one.
    for (size_t table = 0; table < size_t(Table::Count); ++table) stepsLeft += 4ULL * metadata.RowCount(Table(table));
}

void SignatureReader::CountStep() {
    if (stepsLeft == 0) throw DamagedAssembly();
    --stepsLeft;
}

// Each offset is copied into the arena once, and later calls get the same view.
std::u16string_view SignatureReader::KeepName(uint32_t offset) {
    auto [place, isNew] = names.try_emplace(offset);
    if (!isNew) return place->second;
    // Where the ends of names are damaged, a single one reaches to the end of the file.
    std::string_view name = metadata.NameAt(offset);
    if (name.size() > 1024) throw DamagedAssembly();
    return place->second = arena.MakeName(base::FromUtf8(name));
}

// Looks ahead with a copy and moves the signature only past what is dealt with, because Read must
// still find the first byte of the type. The bytes 0x10 0x08 give System.Int32 with isByReference
// set.
SignatureReader::Type SignatureReader::ReadType(ByteReader& signature, const GenericContext& context) {
    Type type;
    ByteReader ahead = signature;
    uint8_t first = ahead.Byte();
    while (first == RequiredModifier || first == OptionalModifier || first == Pinned) {
        // Modifiers carry the token of a type behind them; Pinned stands alone.
        if (first != Pinned) ahead.Compressed();
        signature = ahead;
        first = ahead.Byte();
    }
    if (first == ByReference) {
        type.isByReference = true;
        signature = ahead;
    }
    type.reference = Read(signature, context, 0);
    return type;
}

const TypeReference* SignatureReader::Read(ByteReader& signature, const GenericContext& context, int depth) {
    CountStep();
    if (depth == DepthLimit) throw DamagedAssembly();
    // The number comes from the file, while the list may be shorter or empty, as when a type
    // without parameters is read.
    auto parameterAt = [](TypeParameters parameters, uint32_t index) {
        if (index >= parameters.size()) throw DamagedAssembly();
        return parameters[index];
    };
    uint8_t kind = signature.Byte();
    switch (kind) {
        case Pointer:
        case Vector: {
            const TypeReference* element = Read(signature, context, depth + 1);
            // AddSuffix takes rank 0 for a pointer and rank 1 for a plain array.
            return &AddSuffix(*element, kind == Vector ? 1 : 0);
        }
        case Array: {
            const TypeReference* element = Read(signature, context, depth + 1);
            // Only the rank is kept. Sizes and lower bounds are read just to get past them, and as
            // each takes at least one byte, a false count ends at the end of the signature.
            uint32_t rank = signature.Compressed();
            if (rank == 0 || rank > 32) throw DamagedAssembly();
            // Sizes, then lower bounds.
            for (int list = 0; list < 2; ++list)
                for (uint32_t count = signature.Compressed(); count > 0; --count) signature.Compressed();
            return &AddSuffix(*element, int32_t(rank));
        }
        case ByReference:
        case Pinned:
            // Below the outermost level these marks are dropped, since only ReadType has a place
            // to report one.
            return Read(signature, context, depth + 1);
        case RequiredModifier:
        case OptionalModifier:
            signature.Compressed();
            return Read(signature, context, depth + 1);
        case ValueType:
        case Class:
            return &GetType(metadata.ReadTypeToken(signature), context, depth + 1);
        case TypeParameterOfType:
            return parameterAt(context.ofType, signature.Compressed());
        case TypeParameterOfMethod:
            return parameterAt(context.ofMethod, signature.Compressed());
        case GenericInstance:
            return ReadGenericType(signature, context, depth);
        // Becomes a pointer to void. The types inside are read only so that the signature stands
        // behind them afterwards.
        case FunctionPointer: {
            uint8_t convention = signature.Byte();
            if (convention & 0x10) signature.Compressed();
            // One more than the parameters, for the return type: two parameters mean three types.
            for (uint32_t left = signature.Compressed() + 1; left > 0; --left) Read(signature, context, depth + 1);
            return &AddSuffix(MakeTypeReference(arena, u"System.Void"), 0);
        }
        default: {
            if (kind >= std::size(NativeTypeNames) || NativeTypeNames[kind].empty()) throw DamagedAssembly();
            // A reference to the slot, so the type made on first use is found there by the next.
            const TypeReference*& native = nativeTypes[kind];
            if (!native) native = &MakeTypeReference(arena, NativeTypeNames[kind]);
            return native;
        }
    }
}

const TypeReference* SignatureReader::ReadGenericType(ByteReader& signature, const GenericContext& context, int depth) {
    // Passes the byte that tells a class from a value type, which makes no difference here.
    signature.Skip(1);
    Token token = metadata.ReadTypeToken(signature);
    uint32_t count = signature.Compressed();
    // An argument takes at least one byte, so a greater count is false. A TypeSpec has no name of
    // its own, and MakeNamedType could not follow it outwards.
    if (count > signature.BytesLeft() || token.table == Table::TypeSpec) throw DamagedAssembly();
    std::vector<const TypeReference*> arguments;
    for (uint32_t i = 0; i < count; ++i) arguments.push_back(Read(signature, context, depth + 1));
    return &MakeNamedType(token, arguments);
}

const TypeReference& SignatureReader::GetType(Token token, const GenericContext& context) {
    return GetType(token, context, 0);
}

// A TypeSpec is read anew each time, because its type parameters depend on the context. Other
// types do not, so one reference serves all uses.
const TypeReference& SignatureReader::GetType(Token token, const GenericContext& context, int depth) {
    if (token.table == Table::TypeSpec) {
        ByteReader signature = metadata.BlobAt(metadata.Get(Table::TypeSpec, token.row, 0));
        return *Read(signature, context, depth + 1);
    }
    if (token.table == Table::TypeDef && definitions[token.row]) return *definitions[token.row];
    // The table lies above the row: row 5 of TypeRef, which is table 1, has the key 0x100000005.
    const TypeReference*& named = namedTypes[uint64_t(token.table) << 32 | token.row];
    if (!named) named = &MakeNamedType(token, {});
    return *named;
}

// A nested TypeRef has its outer type as its scope. Any other scope, such as an assembly, gives
// row 0, and that ends the chain in MakeNamedType.
Token SignatureReader::OuterTypeOf(Token token) const {
    if (token.table == Table::TypeDef) return {Table::TypeDef, outerTypes[token.row]};
    Token scope = metadata.GetToken(Table::TypeRef, token.row, 0);
    return scope.table == Table::TypeRef ? scope : Token();
}

// Works from the outermost type inwards, since the arguments of all levels come in one list. For
// "Outer`1" with "Inner`1" inside and the arguments A and B, Outer takes A and Inner takes B. The
// innermost type takes whatever is left.
const TypeReference& SignatureReader::MakeNamedType(Token token, std::span<const TypeReference* const> arguments) {
    // The outermost type comes last.
    std::vector<Token> chain;
    for (; token.row != 0; token = OuterTypeOf(token)) {
        CountStep();
        // Damaged rows may name each other as outer types, and this ends such a circle.
        if (chain.size() == DepthLimit) throw DamagedAssembly();
        chain.push_back(token);
    }
    if (chain.empty()) throw DamagedAssembly();
    // Only the outermost type is asked for its namespace; the nested ones take over its
    // identifiers.
    std::u16string_view namespaceName = KeepName(metadata.Get(chain.back().table, chain.back().row, 2));
    const QualifiedName* outerName = &QualifiedName::Make(arena, namespaceName);
    const TypeReference* type = nullptr;
    bool hasArguments = false;
    for (size_t i = chain.size(); i-- > 0;) {
        uint32_t nameOffset = metadata.Get(chain[i].table, chain[i].row, 1);
        size_t count =
            i == 0 ? arguments.size() : std::min(CountTypeParameters(metadata.NameAt(nameOffset)), arguments.size());
        std::u16string_view text = KeepName(nameOffset);
        auto& last = SimpleName::Make(arena, text.substr(0, text.rfind(u'`')));
        auto& name = arena.MakeNode<QualifiedName>();
        name.isGlobal = true;
        // The identifiers are shared with the outer name and not copied, so the outer type's
        // arguments show in this name too.
        for (SimpleName* identifier : outerName->identifiers) name.identifiers.Add(arena, identifier);
        name.identifiers.Add(arena, &last);

        auto& reference = arena.Make<TypeReference>();
        reference.qualifiedName = outerName = &name;
        // Set only if a type further out took arguments. The flag is updated at the end of the
        // round, so here it does not yet speak of this type.
        if (hasArguments) reference.outerType = type;
        if (chain[i].table == Table::TypeDef) reference.stem = definitions[chain[i].row];
        std::vector<const TypeReference*> own(arguments.begin(), arguments.begin() + ptrdiff_t(count));
        for (const TypeReference* argument : own) {
            last.typeArguments.Add(arena, const_cast<QualifiedName*>(argument->qualifiedName));
            reference.size = std::min(reference.size + argument->size, TypeReference::SizeLimit);
        }
        reference.typeArguments = KeepIn(arena, own);
        arguments = arguments.subspan(count);
        hasArguments |= count > 0;
        type = &reference;
    }
    return *type;
}

// Makes a new reference and leaves the given one as it was, since others may share it.
const TypeReference& SignatureReader::AddSuffix(const TypeReference& type, int32_t arrayRank) {
    const QualifiedName& old = *type.qualifiedName;
    auto& name = arena.MakeNode<QualifiedName>();
    name.isGlobal = old.isGlobal;
    name.pointerLevel = old.pointerLevel + (arrayRank == 0);
    for (SimpleName* identifier : old.identifiers) name.identifiers.Add(arena, identifier);
    // The new rank goes before the old ones. A plain array of arrays of rank 2 gets the ranks 1,
    // 2, as in int[][,].
    if (arrayRank > 0) name.arrayRankSpecifiers.Add(arena, arrayRank);
    for (int32_t rank : old.arrayRankSpecifiers) name.arrayRankSpecifiers.Add(arena, rank);
    auto& reference = arena.Make<TypeReference>();
    // A definition becomes the stem of the new reference. From any other type all is copied, and
    // the name must be replaced after that or the copy would overwrite it.
    if (const auto* definition = type.AsDefinition()) {
        reference.stem = definition;
    } else {
        reference = type;
    }
    reference.qualifiedName = &name;
    return reference;
}

}  // namespace veltramond::languages::dotnet
