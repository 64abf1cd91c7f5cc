/*
 * Turns one resolver result into the markup of a tip, and finds the parameter that an argument of
 * a call belongs to. Markup picks a layout by the kind of the result and fills it with such parts
 * as picture, name, parameters, docstring and module path; GetContent hands the finished markup to
 * the HTML provider. FindParameter and DescribeParameters both count in the function's full
 * parameter list, receiver included, so an index from the one fits the other.
 */
#include "veltramond/languages/python/modules/result_content.h"

#include "veltramond/base/guid.h"
#include "veltramond/base/unicode.h"
#include "veltramond/editor/popups/html_content_provider.h"
#include "veltramond/editor/popups/tip_markup.h"
#include "veltramond/languages/python/syntax/string_resources.h"

#include <algorithm>

namespace veltramond::languages::python {
namespace {

using editor::CommonImageKind;
using editor::HtmlContentProvider;
using editor::TipMarkup;

/// What a text literal says, with line feeds between its lines.
std::u16string ReadDocstring(std::u16string_view literal, PythonDocstringDisplayMode mode) {
    // What stands before the first quote is the prefix, such as r. Without a quote the prefix
    // takes the whole literal and the text is empty.
    size_t quote = std::min(literal.find_first_of(u"'\""), literal.size());
    bool isRaw = literal.substr(0, quote).find_first_of(u"rR") != literal.npos;
    std::u16string_view text = literal.substr(quote);
    // Triple quotes must be tried first: a single one would match them too and leave two behind on
    // each side.
    for (std::u16string_view quotes : {u"\"\"\"", u"'''", u"\"", u"'"}) {
        if (!text.starts_with(quotes)) continue;
        text.remove_prefix(quotes.size());
        if (text.ends_with(quotes)) text.remove_suffix(quotes.size());
        break;
    }
    // Without this, a docstring that begins on the line below its quotes would have a blank first
    // line, and Summary would stop there with nothing.
    text = base::Trim(text);
    std::u16string result;
    for (size_t start = 0; start < text.size();) {
        size_t end = std::min(text.find(u'\n', start), text.size());
        std::u16string_view line = base::Trim(text.substr(start, end - start));
        // In Summary, a first paragraph, a blank line and a second paragraph give the first
        // paragraph only.
        if (line.empty() && mode == PythonDocstringDisplayMode::Summary) break;
        if (start > 0) result += u'\n';
        for (size_t i = 0; i < line.size(); ++i) {
            // A backslash that ends a line has no partner there and stays as it is.
            bool isEscape = !isRaw && line[i] == u'\\' && i + 1 < line.size();
            if (!isEscape) {
                result += line[i];
            } else if (line[i + 1] == u'\\' || line[i + 1] == u'\'' || line[i + 1] == u'"') {
                result += line[++i];
            } else if (std::u16string_view(u"abfnrtv").find(line[i + 1]) != std::u16string_view::npos) {
                ++i;  // signs that nobody sees
            } else {
                // Any other escape, such as \d, keeps its backslash; the sign behind it follows in
                // the next round.
                result += line[i];
            }
        }
        // Steps over the line feed. After the last line this lands behind the size, which ends the
        // loop.
        start = end + 1;
    }
    return result;
}

// Has a case for each image that ImageOf returns except the field's, which is the default. A new
// image there needs a case here, or it shows as a public field.
std::u16string_view KeyOf(CommonImageKind image) {
    switch (image) {
        case CommonImageKind::Assembly:
            return u"Assembly";
        case CommonImageKind::StandardModulePublic:
            return u"StandardModulePublic";
        case CommonImageKind::ClassPublic:
            return u"ClassPublic";
        case CommonImageKind::ClassPrivate:
            return u"ClassPrivate";
        case CommonImageKind::MethodPublic:
            return u"MethodPublic";
        case CommonImageKind::MethodPrivate:
            return u"MethodPrivate";
        case CommonImageKind::Parameter:
            return u"Parameter";
        case CommonImageKind::ConstantPublic:
            return u"ConstantPublic";
        default:
            return u"FieldPublic";
    }
}

// Reads the variable unchecked, so only results that carry one may come here. A field of the
// builtins module is not a constant; a variable of it is.
bool IsConstant(const ResolverResult& result) {
    const auto& module = result.variable->declaringModule;
    return result.kind == ResolverResultKind::Variable && module && module->path == u"[builtins]/builtins";
}

}  // namespace

// Public or private follows the name in the definition, not the one used at this place, so an
// import under another name keeps its image.
CommonImageKind ImageOf(const ResolverResult& result) {
    switch (result.kind) {
        case ResolverResultKind::Package:
            return CommonImageKind::Assembly;
        case ResolverResultKind::Module:
            return CommonImageKind::StandardModulePublic;
        case ResolverResultKind::Type:
            return IsPublicName(result.type->name) ? CommonImageKind::ClassPublic : CommonImageKind::ClassPrivate;
        case ResolverResultKind::Function:
            return IsPublicName(result.function->name) ? CommonImageKind::MethodPublic : CommonImageKind::MethodPrivate;
        case ResolverResultKind::Parameter:
            return CommonImageKind::Parameter;
        default:
            return IsConstant(result) ? CommonImageKind::ConstantPublic : CommonImageKind::FieldPublic;
    }
}

// Gives an index in the full parameter list, or nothing if no parameter takes the argument. For a
// method (self, a, *rest) called on an object, first is 1: argument 0 gives 1, and arguments 1 and
// 2 both give 2.
std::optional<int> ResultContent::FindParameter(const PythonContext& call) const {
    if (!result.function || !call.argumentIndex) return std::nullopt;
    const auto& parameters = result.function->parameters;
    int count = int(parameters.size()), first = result.IsBound() ? 1 : 0;
    // A name wins over the position, so the whole list is searched for it before places are
    // counted.
    for (int i = first; i < count && !call.argumentName.empty(); ++i)
        if (parameters[size_t(i)]->name == call.argumentName) return i;
    // A bare * has no name and ends a search by position with nothing, since what follows it can
    // only be given by name.
    for (int i = first; i < count; ++i) {
        auto kind = parameters[size_t(i)]->kind;
        // Takes a named argument that no parameter bears, which is why this stands before the
        // check for names.
        if (kind == ParameterDefinitionKind::Dictionary) return i;
        if (!call.argumentName.empty()) continue;
        // It takes all that is left.
        if (kind == ParameterDefinitionKind::Tuple)
            return parameters[size_t(i)]->name.empty() ? std::nullopt : std::optional(i);
        // Counted from first, because the caller does not write the receiver among the arguments.
        if (i - first == *call.argumentIndex) return i;
    }
    return std::nullopt;
}

// Optional parameters nest in brackets: (a, b=1, c=2) becomes a, [b, [c]].
std::u16string ResultContent::DescribeParameters() const {
    std::u16string text;
    int optionalCount = 0, index = 0;
    for (const auto* parameter : result.function->parameters) {
        if (index > 0) text += u", ";
        // Once one parameter is optional, each later one opens a bracket too, even a * or ** one.
        if (optionalCount > 0 || parameter->kind == ParameterDefinitionKind::Optional) {
            ++optionalCount;
            text += u"[";
        }
        std::u16string name(parameter->kind == ParameterDefinitionKind::Tuple        ? u"*"
                            : parameter->kind == ParameterDefinitionKind::Dictionary ? u"**"
                                                                                     : u"");
        name += parameter->name;
        bool isReceiver = index == 0 && result.IsBound();
        text += isReceiver                ? markup.Remark(name)
                : index == parameterIndex ? TipMarkup::Bold(name)
                                          : HtmlContentProvider::Escape(name);
        ++index;
    }
    // Closes as many brackets as were opened, all at the end.
    return text + std::u16string(size_t(optionalCount), u']');
}

std::u16string ResultContent::DescribeDocstring(std::u16string_view docstring) const {
    return markup.Documentation(ReadDocstring(docstring, docstrings));
}

// Each kind reads its own pointer without a check, so a result must carry the definition or module
// that fits its kind.
std::u16string ResultContent::Markup() const {
    std::u16string picture = hasPicture ? TipMarkup::Picture(KeyOf(ImageOf(result))) : std::u16string();
    // The name as used at this place. Types, functions and fields show the name of their
    // definition instead.
    std::u16string name = markup.Code(HtmlContentProvider::Escape(result.name));
    // An unsaved document has an id in place of a path.
    auto describePath = [&](std::u16string_view path) {
        return path.empty() || base::Guid::Parse(path) ? std::u16string() : u"<br/>" + markup.Neutral(path);
    };
    auto describeModule = [&](const ModuleDefinition* module) {
        return module ? describePath(module->path) : std::u16string();
    };
    // Puts the class and a dot before a method or field; a function outside a class gets nothing.
    auto describeOwner = [&](const TypeDefinition* type) { return type ? markup.TypeName(type->name) + u"." : u""; };
    auto remark = [&](SRName label) { return markup.Remark(SR::GetString(label)) + u" "; };

    switch (result.kind) {
        case ResolverResultKind::Package:
        case ResolverResultKind::Module:
            return picture + name + describePath(result.module->path);
        case ResolverResultKind::Type:
            return picture + markup.Code(markup.Keyword(u"class") + u" " + markup.TypeName(result.type->name)) +
                   DescribeDocstring(result.type->docstring) + describeModule(result.type->declaringModule);
        case ResolverResultKind::Function: {
            const auto& function = *result.function;
            std::u16string decorator = function.isClassMethod    ? markup.Code(u"@classmethod") + u"<br/>"
                                       : function.isStaticMethod ? markup.Code(u"@staticmethod") + u"<br/>"
                                                                 : u"";
            return decorator + picture +
                   markup.Code(markup.Keyword(u"def") + u" " + describeOwner(function.declaringType) +
                               HtmlContentProvider::Escape(function.name) + u"(" + DescribeParameters() + u")") +
                   DescribeDocstring(function.docstring) + describeModule(function.declaringModule);
        }
        case ResolverResultKind::Parameter:
            return remark(SRName::VessimarPopupContentParameterPrefix) + picture + name;
        case ResolverResultKind::Field:
            return picture +
                   markup.Code(describeOwner(result.variable->declaringType) +
                               HtmlContentProvider::Escape(result.variable->name)) +
                   DescribeDocstring(result.variable->docstring) + describeModule(result.variable->declaringModule);
        // The label follows the same test as the picture in ImageOf, so the two agree.
        case ResolverResultKind::Variable:
            return remark(IsConstant(result) ? SRName::VessimarPopupContentConstantPrefix
                                             : SRName::VessimarPopupContentVariablePrefix) +
                   picture + name + describeModule(result.variable->declaringModule);
    }
    return {};
}

// Builds the markup anew on each call, so it shows the parameter index of that moment.
base::Ref<platform::FrameworkElement> ResultContent::GetContent() {
    return HtmlContentProvider(Markup()).GetContent();
}

}  // namespace veltramond::languages::python
