/*
 * Turns resolved results into the markup and the pictures of tips. A ResolvedPlace resolves its
 * context once and holds what its results are described with: table, model and styles.
 * ResultContent writes one result of such a place, by kind, as picture, signature and
 * documentation, and can tell which parameter an argument of a call belongs to. SnippetContent
 * does the simpler job for code snippets.
 */
#include "veltramond/languages/dotnet/completion/result_content.h"

#include "veltramond/base/type.h"
#include "veltramond/base/unicode.h"
#include "veltramond/editor/popups/html_content_provider.h"
#include "veltramond/editor/view/editor_view.h"
#include "veltramond/languages/dotnet/completion/documentation_markup.h"
#include "veltramond/languages/dotnet/completion/signature_markup.h"
#include "veltramond/languages/dotnet/completion/string_resources.h"
#include "veltramond/languages/dotnet/syntax/expressions.h"

#include <algorithm>
#include <charconv>

namespace veltramond::languages::dotnet {
namespace {

using editor::CommonImageKind;
using editor::HtmlContentProvider;
using editor::TipMarkup;

/// Pictures come in fours, from private to public.
CommonImageKind WithAccess(CommonImageKind privateKind, Access access) {
    // Any access other than these three takes the third picture. The sum below is right only while
    // the four enumerators of a kind stand together in this order.
    int step = access == Access::Private ? 0 : access == Access::Assembly ? 1 : access == Access::Public ? 3 : 2;
    return CommonImageKind(int(privateKind) + step);
}

std::optional<CommonImageKind> ImageOf(const TypeDefinition& type) {
    // Type parameters and standard modules are settled before the kind is looked at, since they
    // have pictures of their own.
    if (type.form == TypeForm::Parameter) return CommonImageKind::GenericArgument;
    if (type.isStandardModule) {
        // Modules have two pictures instead of four, so private and assembly share one and the
        // rest share the other.
        bool isInternal = type.access == Access::Private || type.access == Access::Assembly;
        return isInternal ? CommonImageKind::StandardModuleInternal : CommonImageKind::StandardModulePublic;
    }
    switch (type.kind) {
        case TypeDefinitionKind::Class:
            return WithAccess(CommonImageKind::ClassPrivate, type.access);
        case TypeDefinitionKind::Delegate:
            return WithAccess(CommonImageKind::DelegatePrivate, type.access);
        case TypeDefinitionKind::Enumeration:
            return WithAccess(CommonImageKind::EnumerationPrivate, type.access);
        case TypeDefinitionKind::Interface:
            return WithAccess(CommonImageKind::InterfacePrivate, type.access);
        case TypeDefinitionKind::Structure:
            return WithAccess(CommonImageKind::StructurePrivate, type.access);
        case TypeDefinitionKind::Unknown:
            break;
    }
    return std::nullopt;
}

std::optional<CommonImageKind> ImageOf(const TypeMemberDefinition& member) {
    switch (member.kind) {
        case TypeMemberDefinitionKind::Constructor:
        case TypeMemberDefinitionKind::Method:
            return WithAccess(member.isExtension ? CommonImageKind::ExtensionMethodPrivate : CommonImageKind::MethodPrivate,
                              member.access);
        case TypeMemberDefinitionKind::Event:
            return WithAccess(CommonImageKind::EventPrivate, member.access);
        case TypeMemberDefinitionKind::Field:
            // An item of an enumeration has one picture, whatever its access.
            if (member.declaringType && member.declaringType->kind == TypeDefinitionKind::Enumeration)
                return CommonImageKind::EnumerationItem;
            return WithAccess(member.isLiteral ? CommonImageKind::ConstantPrivate : CommonImageKind::FieldPrivate,
                              member.access);
        case TypeMemberDefinitionKind::Operator:
            return CommonImageKind::Operator;
        case TypeMemberDefinitionKind::Property:
            return WithAccess(CommonImageKind::PropertyPrivate, member.access);
        case TypeMemberDefinitionKind::Unknown:
            break;
    }
    return std::nullopt;
}

std::u16string PictureOf(CommonImageKind kind) {
    // Looks the name up by its number, as the markup refers to pictures by name. A kind that is
    // not among the members gives no picture.
    for (const auto& member : base::EnumerationOf<CommonImageKind>::Members)
        if (member.value == int64_t(kind)) return TipMarkup::Picture(member.name);
    return {};
}

/// " = 255 (0x000000FF)" for an integer; nothing for other literals.
std::u16string ValueOf(const LiteralExpression& literal, std::u16string_view typeName, const CompletionTable& table,
                       const TipMarkup& markup) {
    // Tests the end of the name, so `Int32` and `UInt32` both give 32. Other types give 0, which
    // leads to an empty result below.
    int bits = typeName.ends_with(u"Int16") ? 16 : typeName.ends_with(u"Int32") ? 32 : typeName.ends_with(u"Int64") ? 64 : 0;
    int base = literal.kind == LiteralExpressionKind::DecimalInteger       ? 10
               : literal.kind == LiteralExpressionKind::HexadecimalInteger ? 16
               : literal.kind == LiteralExpressionKind::BinaryInteger      ? 2
                                                                           : 0;
    std::string digits = base::ToUtf8(literal.StringValue());
    // Digit separators have to go, because from_chars would stop at them: `1_000` would end at 1.
    std::erase(digits, '_');
    // Drops the two characters of a prefix such as `0x`, `0b` or `&H`. The suffix letters removed
    // next are no hexadecimal digits, so `0xFFu` leaves `FF`.
    if (base != 10) digits.erase(0, 2);
    while (!digits.empty() && std::string_view("uUlLsSiI").find(digits.back()) != std::string_view::npos) digits.pop_back();
    uint64_t value = 0;
    // from_chars needs a base of at least 2, so 10 stands in for a literal that is no integer. Its
    // result is rejected in the next line.
    auto [end, error] = std::from_chars(digits.data(), digits.data() + digits.size(), value, base == 0 ? 10 : base);
    bool isValue = bits > 0 && base > 0 && !digits.empty() && error == std::errc() && end == digits.data() + digits.size();
    // Rejects what does not fit: 70000 as Int16 leaves 1 after the shift by 16. The width is
    // tested first because shifting a 64-bit value by 64 is undefined.
    if (!isValue || (bits < 64 && value >> bits != 0)) return {};
    // Behind &H, the first bit is a sign.
    bool isNegative = !typeName.starts_with(u'U') && value >> (bits - 1) != 0;
    // Takes the two's complement: `&HFFFF` as Int16 is 65535, its top bit is set, and 65536 -
    // 65535 gives 1, shown as -1. For 64 bits, 1 << 64 is not possible, but the unsigned
    // subtraction from 0 wraps around to the same size.
    uint64_t size = isNegative ? (bits < 64 ? (uint64_t(1) << bits) - value : 0 - value) : value;
    std::string text = std::to_string(size);
    // Works from the right, so that the places still to come do not shift: 1234567 becomes
    // 1234,567 and then 1,234,567.
    for (int place = int(text.size()) - 3; place > 0; place -= 3) text.insert(size_t(place), ",");
    // Room for the 16 digits of a 64-bit value and the closing zero.
    char hexadecimal[17];
    // Pads to the full width of the type, four bits to a digit: 255 as Int32 gives 000000FF. A
    // negative number shows its bits here, not its size.
    std::snprintf(hexadecimal, sizeof hexadecimal, "%0*llX", bits / 4, static_cast<unsigned long long>(value));
    std::u16string prefix = table.notation.isTypeFirst ? u"(0x" : u"(&H";
    return u" = " + base::FromUtf8((isNegative ? "-" : "") + text) + u" " +
           markup.Neutral(prefix + base::FromUtf8(hexadecimal) + u")");
}

}  // namespace

std::optional<CommonImageKind> ImageOf(const ResolverResult& result) {
    switch (result.kind) {
        case ResolverResultKind::Namespace:
            return CommonImageKind::Namespace;
        case ResolverResultKind::Type: {
            const TypeDefinition* type = result.type ? result.type->AsDefinition() : nullptr;
            // A type without a definition has no picture.
            return type ? ImageOf(*type) : std::nullopt;
        }
        case ResolverResultKind::TypeMember:
            return ImageOf(*result.member);
        case ResolverResultKind::Parameter:
            return CommonImageKind::Parameter;
        case ResolverResultKind::Variable:
            // Variables have no picture of their own here and borrow that of a public field.
            return CommonImageKind::FieldPublic;
        case ResolverResultKind::Other:
            break;
    }
    return std::nullopt;
}

// The parameter is moved from, so model and set have to read the field, hence `this->`. Fields are
// initialized in the order of their declaration, so context has to be declared before both.
ResolvedPlace::ResolvedPlace(editor::EditorView& view, const CompletionTable& table, DotNetContext context)
    : table(table),
      context(std::move(context)),
      model(this->context.project ? this->context.project->Model() : nullptr),
      set(this->context.Resolve()),
      markup(view.ReadableStyles(), view.DefaultFont().family) {}

const ResolverResult* ResolvedPlace::FindNativeType(std::u16string_view keyword) {
    std::u16string_view name = table.notation.nativeTypes.GetResolvedNativeType(keyword);
    // A keyword without a native type gives an empty name, and a place without a project has no
    // model; both end in null.
    const TypeDefinition* type = model && !name.empty() ? model->FindType(name) : nullptr;
    if (!type) return nullptr;
    nativeTypes.push_back({.kind = ResolverResultKind::Type, .name = keyword, .type = type});
    // The pointer leads into nativeTypes, so it is good only as long as this place lives and the
    // element stays where it is when more are added.
    return &nativeTypes.back();
}

std::optional<int> ResultContent::FindParameter(const DotNetContext& call) const {
    if (!call.argumentIndex || !result.member || result.member->parameters.empty()) return std::nullopt;
    const auto& parameters = result.member->parameters;
    // The first parameter of an extension method is the object in front of the dot, which is not
    // among the arguments.
    int first = result.member->extensionType ? 1 : 0, last = int(parameters.size()) - 1;
    // Gives the number of parameters if no name matches, which is one more than last and thus easy
    // to tell from a hit.
    auto find = [&](std::u16string_view name) {
        bool isCaseSensitive = place->table.contexts.rules.isCaseSensitive;
        auto isNamed = [&](const ParameterDefinition& parameter) {
            return isCaseSensitive ? parameter.name == name : base::EqualsIgnoreCase(parameter.name, name);
        };
        return int(std::ranges::find_if(parameters, isNamed) - parameters.begin());
    };
    // A named argument is found by its name alone, wherever it stands.
    if (!call.argumentName.empty()) {
        int named = find(call.argumentName);
        return named <= last ? std::optional(named) : std::nullopt;
    }
    // For an extension method, argument 0 belongs to parameter 1.
    int index = first + *call.argumentIndex;
    // Behind a named argument, all that is left has to be named.
    const auto* invocation = dynamic_cast<const InvocationExpression*>(call.targetExpression);
    const auto* creation = dynamic_cast<const ObjectCreationExpression*>(call.targetExpression);
    // Invocations and object creations are the two forms whose arguments are checked. For others
    // this is null and the loop does not run.
    const AstList<Argument*>* arguments = invocation ? &invocation->arguments : creation ? &creation->arguments : nullptr;
    // The list may hold fewer arguments than the index says, hence the minimum.
    for (int i = 0; arguments && i < std::min(int(arguments->size()), *call.argumentIndex); ++i) {
        std::u16string_view name = (*arguments)[size_t(i)]->name;
        // A named argument that stands in its own position changes nothing. With parameters a and
        // b, `f(a: 1, ` goes on to b, but after `f(b: 1, ` the position no longer tells which one
        // is meant.
        if (!name.empty() && find(name) != first + i) return std::nullopt;
    }
    // It takes all that is left.
    if (index > last && parameters.back().isParameterArray) index = last;
    // With two parameters and no array, a third argument has index 2 and belongs to none. With an
    // array as the second, the line above has already brought it back to 1.
    return index <= last ? std::optional(index) : std::nullopt;
}

std::u16string ResultContent::Markup() const {
    const SymbolNotation& notation = place->table.notation;
    const TipMarkup& markup = place->markup;
    SignatureMarkup signature(markup, notation);
    DocumentationMarkup documentation(markup, notation.typeArgumentsStart, notation.typeArgumentsEnd);
    auto image = hasPicture ? ImageOf(result) : std::nullopt;
    std::u16string picture = image ? PictureOf(*image) : std::u16string();
    auto remark = [&](SRName name) { return markup.Remark(SR::GetString(name)) + u" "; };
    // Generic, because types and members are looked up in the same way. Without documentation it
    // adds nothing.
    auto describe = [&](const auto& definition) {
        auto found = FindDocumentation(*place->model, definition);
        return found ? documentation.Summary(*found) : std::u16string();
    };
    // Parameters and variables have no summary of their own here, so that of their type is shown,
    // if it has a definition.
    auto describeType = [&] {
        const TypeDefinition* type = result.type ? result.type->AsDefinition() : nullptr;
        return type ? describe(*type) : std::u16string();
    };
    std::u16string deprecated = markup.Neutral(SR::GetString(SRName::VessimarPopupContentDeprecated)) + u" ";

    switch (result.kind) {
        case ResolverResultKind::Namespace:
            return picture + markup.Code(markup.Keyword(notation.isTypeFirst ? u"namespace" : u"Namespace") + u" " +
                                         HtmlContentProvider::Escape(result.namespaces.front()->FullName()));
        case ResolverResultKind::Type: {
            const TypeDefinition* type = result.type ? result.type->AsDefinition() : nullptr;
            if (!type) return {};
            // Shown as the name and its owner, such as `T` in the type or in one method of it. The
            // cast relies on the form: only a type parameter may carry this one.
            if (type->form == TypeForm::Parameter) {
                const auto& parameter = static_cast<const TypeParameterDefinition&>(*type);
                std::u16string owner = parameter.declaringMember
                                           ? signature.Type(type->declaringType) + u"." +
                                                 HtmlContentProvider::Escape(parameter.declaringMember->name)
                                           : signature.Type(type->declaringType);
                return picture + markup.Code(HtmlContentProvider::Escape(type->name)) + u" " +
                       markup.Neutral(SR::GetString(SRName::VessimarPopupContentIn)) + u" " + markup.Code(owner);
            }
            // The target is what the tip describes only if the context was asked for the place
            // itself. In a context of another kind, such as the call around it, a literal would
            // not belong to this type.
            const auto* literal = place->context.kind == DotNetContextKind::Self
                                      ? dynamic_cast<const LiteralExpression*>(place->context.targetExpression)
                                      : nullptr;
            std::u16string value = literal ? ValueOf(*literal, type->name, place->table, markup) : std::u16string();
            return (type->isObsolete ? deprecated : u"") + picture + markup.Code(signature.Declaration(*type) + value) +
                   describe(*type);
        }
        case ResolverResultKind::TypeMember: {
            const TypeMemberDefinition& member = *result.member;
            std::u16string text = member.extensionType ? remark(SRName::VessimarPopupContentExtensionPrefix) : u"";
            if (member.isObsolete) text += deprecated;
            // The index goes to the signature as well, so the signature and the text below speak
            // of the same parameter.
            text += picture + markup.Code(signature.Member(member, parameterIndex));
            auto found = FindDocumentation(*place->model, member);
            if (!found) return text;
            text += documentation.Summary(*found);
            // Reached only if the member is documented. The index has to lie within its
            // parameters, which holds for one from FindParameter on the same member.
            if (parameterIndex) text += documentation.Parameter(*found, member.parameters[size_t(*parameterIndex)].name);
            return text;
        }
        case ResolverResultKind::Parameter:
            return remark(SRName::VessimarPopupContentParameterPrefix) + picture +
                   markup.Code(signature.Variable(result.name, result.type, result.parameter->isDynamicType)) +
                   describeType();
        case ResolverResultKind::Variable: {
            // Range variables of a query differ from locals in the remark alone.
            bool isOfQuery = result.variable->isRangeVariable;
            return remark(isOfQuery ? SRName::VessimarPopupContentRangeVariablePrefix
                                    : SRName::VessimarPopupContentLocalVariablePrefix) +
                   picture + markup.Code(signature.Variable(result.name, result.type, result.variable->isDynamicType)) +
                   describeType();
        }
        case ResolverResultKind::Other:
            break;
    }
    return {};
}

base::Ref<platform::FrameworkElement> ResultContent::GetContent() {
    std::u16string markup = Markup();
    // Nothing to say means no element at all, not an empty one.
    return markup.empty() ? nullptr : HtmlContentProvider(markup).GetContent();
}

std::u16string SnippetContent::Markup() const {
    TipMarkup markup(registry);
    // The title is escaped because it is put into markup as plain text.
    return markup.Remark(SR::GetString(SRName::VessimarPopupContentCodeSnippetPrefix)) + u" " +
           HtmlContentProvider::Escape(snippet->title) + markup.Documentation(snippet->description);
}

base::Ref<platform::FrameworkElement> SnippetContent::GetContent() {
    // Needs no test for emptiness, unlike a result: the space behind the remark is there in any
    // case.
    return HtmlContentProvider(Markup()).GetContent();
}

}  // namespace veltramond::languages::dotnet
