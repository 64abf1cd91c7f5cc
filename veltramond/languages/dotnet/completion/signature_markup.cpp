#include "veltramond/languages/dotnet/completion/signature_markup.h"

#include "veltramond/editor/popups/html_content_provider.h"
#include "veltramond/languages/dotnet/completion/string_resources.h"
#include "veltramond/languages/dotnet/syntax/names.h"

#include <algorithm>

namespace veltramond::languages::dotnet {
namespace {

using editor::HtmlContentProvider;
using editor::TipMarkup;
using Kind = TypeMemberDefinitionKind;

constexpr std::u16string_view Unknown = u"??";

}  // namespace

bool IsVoid(const TypeReference* type) {
    const auto* name = type ? type->qualifiedName : nullptr;
    return !name || (name->identifiers.size() == 2 && name->identifiers[0]->text == u"System" &&
                     name->identifiers[1]->text == u"Void");
}

std::u16string SignatureMarkup::Keyword(std::u16string_view text, bool isColored) const {
    return isColored ? markup.Keyword(text) : HtmlContentProvider::Escape(text);
}

std::u16string SignatureMarkup::TypeArguments(const AstList<QualifiedName*>& arguments, bool isFull, bool isColored) const {
    if (arguments.empty()) return {};
    std::u16string text = notation.isTypeFirst ? u"&lt;" : u"(" + markup.Keyword(u"Of") + u" ";
    bool isFirst = true;
    for (const QualifiedName* argument : arguments) {
        if (!isFirst) text += u", ";
        text += argument ? Name(*argument, isFull, isColored) : std::u16string(Unknown);
        isFirst = false;
    }
    return text + (notation.isTypeFirst ? u"&gt;" : u")");
}

std::u16string SignatureMarkup::Elements(const SimpleName& tuple, bool isFull, bool isColored) const {
    std::u16string text = u"(";
    for (const QualifiedName* element : tuple.typeArguments) {
        if (text.size() > 1) text += u", ";
        if (!element) continue;
        std::u16string type = Name(*element, isFull, isColored), name = HtmlContentProvider::Escape(element->elementName);
        if (name.empty()) {
            text += type;
        } else {
            text += notation.isTypeFirst ? type + u" " + name : name + u" " + markup.Keyword(u"As") + u" " + type;
        }
    }
    return text + u")";
}

std::u16string SignatureMarkup::Name(const QualifiedName& name, bool isFull, bool isColored, bool isDeclared) const {
    std::u16string text;
    const auto& identifiers = name.identifiers;
    const SimpleName* last = identifiers.empty() ? nullptr : identifiers[identifiers.size() - 1];
    if (!last) return std::u16string(Unknown);
    bool isSystemType = identifiers.size() == 2 && identifiers[0]->text == u"System";
    std::u16string_view keyword;
    if (name.isDynamic && notation.isTypeFirst) {
        keyword = u"dynamic";
    } else if (isSystemType && !isDeclared && last->typeArguments.empty()) {
        keyword = notation.nativeTypes.GetNativeTypeKeyword(u"System." + std::u16string(last->text));
    }
    if (!keyword.empty()) {
        text = Keyword(keyword, isColored);
    } else if (isSystemType && last->text == u"Nullable" && last->typeArguments.size() == 1 && last->typeArguments[0]) {
        text = Name(*last->typeArguments[0], isFull, isColored, isDeclared) + u"?";
    } else if (isSystemType && last->text == u"ValueTuple" && !last->typeArguments.empty()) {
        text = Elements(*last, isFull, isColored);
    } else if (last->text == u"__AnonymousType") {
        text = markup.Neutral(SR::GetString(SRName::VessimarPopupContentAnonymousType));
    } else if (last->text == u"__AnonymousFunction") {
        text = markup.Neutral(SR::GetString(SRName::VessimarPopupContentAnonymousFunction));
    } else {
        for (const SimpleName* identifier : identifiers) {
            if (identifier == last || !isFull) continue;
            text += HtmlContentProvider::Escape(identifier->text) +
                    TypeArguments(identifier->typeArguments, isFull, isColored) + u".";
        }
        text += (isColored ? markup.TypeName(last->text) : HtmlContentProvider::Escape(last->text)) +
                TypeArguments(last->typeArguments, isFull, isColored);
    }
    if (notation.isTypeFirst) text.append(size_t(std::clamp(name.pointerLevel, 0, TypeReference::SizeLimit)), u'*');
    for (int32_t rank : name.arrayRankSpecifiers) {
        text += notation.arrayStart;
        text.append(size_t(std::max(rank, 1) - 1), u',');
        text += notation.arrayEnd;
    }
    return text;
}

std::u16string SignatureMarkup::Type(const TypeReference* type, bool isFull) const {
    if (!type) return std::u16string(Unknown);
    if (type->IsTypeParameter()) return HtmlContentProvider::Escape(type->AsDefinition()->name);
    return Name(*type->qualifiedName, isFull, true);
}

std::u16string SignatureMarkup::Declaration(const TypeDefinition& type) const {
    constexpr std::u16string_view CSharpWords[] = {u"", u"class", u"delegate", u"enum", u"interface", u"struct"};
    constexpr std::u16string_view VBWords[] = {u"", u"Class", u"Delegate", u"Enum", u"Interface", u"Structure"};
    std::u16string_view word = (notation.isTypeFirst ? CSharpWords : VBWords)[size_t(type.kind)];
    if (type.isStandardModule && !notation.isTypeFirst) word = u"Module";
    std::u16string start = word.empty() ? std::u16string() : markup.Keyword(word) + u" ";
    return start + Name(*type.qualifiedName, true, true, true);
}

std::u16string SignatureMarkup::Variable(std::u16string_view name, const TypeReference* type, bool isDynamic) const {
    std::u16string text = HtmlContentProvider::Escape(name);
    if (isDynamic && notation.isTypeFirst) return markup.Keyword(u"dynamic") + u" " + text;
    if (notation.isTypeFirst) return (type ? Type(type, true) : markup.Keyword(u"var")) + u" " + text;
    return text + u" " + markup.Keyword(u"As") + u" " + (type ? Type(type, true) : markup.Keyword(u"Object"));
}

std::u16string SignatureMarkup::TypeOf(const ParameterDefinition& parameter, bool isColored) const {
    if (parameter.isDynamicType && notation.isTypeFirst) return Keyword(u"dynamic", isColored);
    if (!parameter.type) return std::u16string(Unknown);
    return isColored ? Type(parameter.type) : Name(*parameter.type->qualifiedName, false, false);
}

std::u16string SignatureMarkup::Parameter(const ParameterDefinition& parameter, bool isReceiver, bool isColored) const {
    std::u16string name = parameter.name.empty() ? std::u16string(Unknown) : HtmlContentProvider::Escape(parameter.name);
    std::u16string type = TypeOf(parameter, isColored);
    if (notation.isTypeFirst) {
        std::u16string_view word = isReceiver                   ? u"this"
                                   : parameter.isOutput         ? u"out"
                                   : parameter.isByReference    ? u"ref"
                                   : parameter.isParameterArray ? u"params"
                                                                : u"";
        std::u16string text = type + u" " + name;
        if (parameter.isOptional) text = u"[" + text + u"]";
        return word.empty() ? text : Keyword(word, isColored) + u" " + text;
    }
    std::u16string start;
    if (parameter.isOptional) start += Keyword(u"Optional", isColored) + u" ";
    if (parameter.isByReference || parameter.isOutput) {
        start += Keyword(u"ByRef", isColored) + u" ";
    } else if (parameter.isParameterArray) {
        start += Keyword(u"ParamArray", isColored) + u" ";
    }
    return start + name + u" " + Keyword(u"As", isColored) + u" " + type;
}

std::u16string SignatureMarkup::Parameters(const TypeMemberDefinition& member, std::optional<int> current) const {
    // What an extension method is called on is no argument.
    size_t first = member.extensionType ? 1 : 0;
    std::vector<std::u16string> parameters;
    for (size_t i = first; i < member.parameters.size(); ++i)
        parameters.push_back(Parameter(member.parameters[i], i == 0 && member.isExtension, current != int(i)));
    if (current) *current -= int(first);
    return TipMarkup::Parameters(parameters, current);
}

std::u16string SignatureMarkup::ArgumentsOf(const TypeMemberDefinition& member) const {
    std::vector<std::u16string> arguments;
    if (member.typeArguments.empty()) {
        for (const auto* parameter : member.typeParameters)
            arguments.push_back(HtmlContentProvider::Escape(parameter->name));
    } else {
        for (const auto* argument : member.typeArguments) arguments.push_back(Type(argument));
    }
    if (arguments.empty()) return {};
    std::u16string text = TipMarkup::Parameters(arguments, std::nullopt);
    return notation.isTypeFirst ? u"&lt;" + text + u"&gt;" : u"(" + markup.Keyword(u"Of") + u" " + text + u")";
}

std::u16string SignatureMarkup::Member(const TypeMemberDefinition& member, std::optional<int> parameterIndex) const {
    return notation.isTypeFirst ? CSharpMember(member, parameterIndex) : VBMember(member, parameterIndex);
}

std::u16string SignatureMarkup::CSharpMember(const TypeMemberDefinition& member, std::optional<int> parameterIndex) const {
    bool isIndexer = member.kind == Kind::Property && !member.parameters.empty();
    std::u16string text = member.isLiteral ? markup.Keyword(u"const") + u" " : u"";
    if (member.kind == Kind::Constructor)
        return text + Type(member.declaringType) + u"(" + Parameters(member, parameterIndex) + u")";
    if (member.isDynamicReturnType) {
        text += markup.Keyword(u"dynamic") + u" ";
    } else if (member.returnType) {
        text += Type(member.returnType) + u" ";
    }
    if (member.declaringType) text += Type(member.declaringType) + u".";
    text += isIndexer ? markup.Keyword(u"this") : HtmlContentProvider::Escape(member.name);
    text += ArgumentsOf(member);
    if (member.kind == Kind::Method || member.kind == Kind::Operator)
        return text + u"(" + Parameters(member, parameterIndex) + u")";
    if (member.kind != Kind::Property) return text;
    if (isIndexer) text += u"[" + Parameters(member, parameterIndex) + u"]";
    if (member.isWriteOnly) return text;
    text += u" { " + markup.Keyword(u"get") + u"; ";
    if (!member.isReadOnly) text += markup.Keyword(u"set") + u"; ";
    return text + u"}";
}

std::u16string SignatureMarkup::VBMember(const TypeMemberDefinition& member, std::optional<int> parameterIndex) const {
    bool hasResult = !IsVoid(member.returnType);
    std::u16string_view word;
    switch (member.kind) {
        case Kind::Constructor:
            return markup.Keyword(u"Sub") + u" " + markup.Keyword(u"New") + u"(" + Parameters(member, parameterIndex) + u")";
        case Kind::Event:
            word = u"Event";
            break;
        case Kind::Field:
            word = member.isLiteral ? u"Constant" : u"";
            break;
        case Kind::Method:
            word = hasResult ? u"Function" : u"Sub";
            break;
        case Kind::Operator:
            word = u"Operator";
            break;
        case Kind::Property:
            word = member.isReadOnly ? u"ReadOnly Property" : u"Property";
            break;
        case Kind::Unknown:
            break;
    }
    std::u16string text = word.empty() ? std::u16string() : markup.Keyword(word) + u" ";
    if (member.declaringType) text += Type(member.declaringType) + u".";
    text += HtmlContentProvider::Escape(member.name) + ArgumentsOf(member);
    bool isCalled = member.kind == Kind::Method || member.kind == Kind::Operator;
    if (isCalled || (member.kind == Kind::Property && !member.parameters.empty()))
        text += u"(" + Parameters(member, parameterIndex) + u")";
    return hasResult ? text + u" " + markup.Keyword(u"As") + u" " + Type(member.returnType) : text;
}

}  // namespace veltramond::languages::dotnet
