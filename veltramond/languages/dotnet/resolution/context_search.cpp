/*
 * Finds out what the caret in a code snapshot refers to: the expression before a dot, the
 * expression under the caret, or the call around it. DotNetContext::Find fills in the basics and
 * runs ContextSearch once, which walks backwards over tokens, parses the text it cuts out as a
 * small tree of its own, and links that into the document's tree at the containing node. Results
 * go straight into the shared context, and later steps read what earlier ones wrote, so their
 * order matters. The free functions at the end answer questions about the surroundings from the
 * tree, the tokens, or both.
 */
#include "veltramond/base/unicode.h"
#include "veltramond/languages/dotnet/resolution/expression_bounds.h"
#include "veltramond/languages/dotnet/resolution/node_family.h"
#include "veltramond/languages/dotnet/syntax/expressions.h"
#include "veltramond/languages/dotnet/syntax/member_declarations.h"
#include "veltramond/languages/dotnet/syntax/patterns.h"
#include "veltramond/languages/dotnet/syntax/statements.h"
#include "veltramond/text/lexing/structure/token_kinds.h"
#include "veltramond/text/model/code_document.h"

#include <algorithm>

// Finds the expression that a place belongs to.
namespace veltramond::languages::dotnet {
namespace {

using text::BackwardSteps;
using text::parsing::IAstNode;
using Id = DotNetAstNodeId;

// Relies on the order of the enumerators: whatever is declared between Name and Number counts as a
// word, so adding a kind there changes the search.
bool IsWord(CaretToken token) {
    return token >= CaretToken::Name && token <= CaretToken::Number;
}

class ContextSearch {
public:
    explicit ContextSearch(DotNetContext& context)
        : context(context),
          table(*context.table),
          snapshot(context.snapshotOffset.Snapshot()),
          caret(context.snapshotOffset.Offset()),
          reader(snapshot, caret),
          bounds(reader, table) {}

    // A caret in a comment or a literal ends the search with just a location, without a node or a
    // target. For ContainingInvocation that check is not made, and the arguments are looked for at
    // once.
    void Run() {
        int32_t start = caret;
        if (context.kind == DotNetContextKind::ContainingInvocation) {
            if (!FindCall()) return;
        } else {
            if (FindTextAround()) return;
            start = FindWord();
            if (context.kind == DotNetContextKind::Self) {
                FindSelf(start);
            } else {
                start = FindOwner(start);
            }
        }
        // FindOwner, FindSelf and SetTarget may have chosen a node already, at a place that suits
        // their target better. Only if none did is it looked up at the start.
        if (!context.containingAstNode) SetNode(start);
        bool hasSiblings =
            context.kind != DotNetContextKind::Self && context.kind != DotNetContextKind::ContainingInvocation;
        if (!hasSiblings) return;
        // Behind FindOwner, the start is that of the whole expression: for `a.b.Na` the steps
        // begin before `a`, so the location tells where the expression stands and not that a dot
        // comes before the word.
        BackwardSteps steps = bounds.StepsFrom(start);
        context.location = table.findLocation(steps, caret, context);
        if (context.location != DotNetContextLocation::ObjectCreationExpressionMemberName) return;
        // Trades the innermost node for the object or pattern whose member is being named.
        context.containingAstNode = FindObjectAround(context.containingAstNode);
        if (context.targetExpression) SetPartOfPattern();
    }

private:
    template <class T>
    CaretToken KindOf(const T& token) const {
        return bounds.KindOf(token);
    }
    std::u16string GetText(int32_t start, int32_t end) const {
        // An end before the start gives an empty text instead of a negative length.
        return snapshot->GetSubstring(start, std::max(end - start, 0), text::LineTerminator::Newline);
    }

    /// Comments and texts have no code in them, nor behind what runs to the end of its line.
    bool FindTextAround() {
        using Location = DotNetContextLocation;
        auto token = reader.Token();
        // A caret right at the start of a token is not inside it; what lies before the caret
        // decides then.
        bool isInside = token && token->StartOffset() < caret;
        // Behind its last character, a line comment, documentation or a directive still holds the
        // caret, as it runs on to the end of the line. A block comment, a character or a text is
        // closed there and holds it no longer.
        auto locate = [](CaretToken kind, bool isBehind) {
            switch (kind) {
                case CaretToken::LineComment:
                    return Location::Comment;
                case CaretToken::Documentation:
                    return Location::DocumentationComment;
                case CaretToken::Directive:
                    return Location::PreprocessorDirective;
                case CaretToken::BlockComment:
                    return isBehind ? Location::None : Location::Comment;
                case CaretToken::Character:
                    return isBehind ? Location::None : Location::LiteralCharacter;
                case CaretToken::Text:
                    return isBehind ? Location::None : Location::LiteralString;
                default:
                    return Location::None;
            }
        };
        if (isInside) context.location = locate(KindOf(token), false);
        bool isAtLineEnd = reader.IsAtSnapshotLineEnd();
        if (!isInside) {
            CaretToken before = KindOf(reader.PeekTokenReverse());
            // These are several tokens.
            bool goesOn = before == CaretToken::Documentation || before == CaretToken::Directive;
            if (before == CaretToken::TextPart) context.location = Location::LiteralString;
            if (isAtLineEnd || goesOn) context.location = locate(before, true);
        } else if (KindOf(token) == CaretToken::TextPart) {
            context.location = Location::LiteralString;
        }
        return context.location != Location::None;
    }

    /// Where the word at the caret begins, or the caret itself.
    int32_t FindWord() {
        // A word counts if the caret is inside it or right at its end. In `a.Name` with the caret
        // at 6, the token before it spans 2 to 6, so 2 is returned. Only for Self does a word that
        // starts at the caret count too, since nothing is being typed there.
        auto token = reader.Token();
        bool isInside = token && token->StartOffset() < caret && IsWord(KindOf(token));
        if (!isInside && !(context.kind == DotNetContextKind::Self && IsWord(KindOf(token)))) {
            token = reader.PeekTokenReverse();
            if (!IsWord(KindOf(token)) || token->EndOffset() != caret) token.reset();
        }
        text::TextRange range = token ? text::TextRange(token->StartOffset(), token->EndOffset()) : text::TextRange(caret);
        // Without a word this is an empty range at the caret.
        context.initializationSnapshotRange = text::TextSnapshotRange(snapshot, range);
        return range.startOffset;
    }

    /// What stands before the dot. Answers where the expression begins.
    int32_t FindOwner(int32_t wordStart) {
        // `a..c` is no range when the name between the dots is to be typed.
        bool isBetweenDots = wordStart > 0 && wordStart < snapshot->Length() && (*snapshot)[wordStart - 1] == u'.' &&
                             (*snapshot)[wordStart] == u'.';
        // For `a..c` with the caret between the dots, wordStart is 2. The steps then begin at 1,
        // before the first dot, and the owner is the text from 0 to 1, which is `a`.
        BackwardSteps steps = bounds.StepsFrom(isBetweenDots ? wordStart - 1 : wordStart);
        bounds.SkipContinuation(steps);
        auto step = steps.Peek();
        // Lets the dot stand at the end of the line above the word. Only one such step is passed.
        if (KindOf(step) == CaretToken::LineEnd) {
            steps.Next();
            step = steps.Peek();
        }
        if (KindOf(step) == CaretToken::Qualifier) {
            // `global::`
            auto start = bounds.FindStart(step->startOffset);
            if (start) SetTarget(GetText(*start, wordStart), *start, true);
            return start.value_or(wordStart);
        }
        // Without a dot there is no owner, and the word itself is the start. Run then looks up the
        // node.
        if (!isBetweenDots && KindOf(step) != CaretToken::Dot) return wordStart;
        int32_t end = isBetweenDots ? wordStart - 1 : step->startOffset;
        if (!isBetweenDots) steps.Next();
        auto before = steps.Peek();
        // In `a?.B` the dot is at 2 and the question mark at 1, so the owner ends at 1 and is `a`.
        // The changed kind keeps the fact that the access was conditional, which the parsed text
        // no longer shows.
        if (KindOf(before) == CaretToken::QuestionMark) {
            end = before->startOffset;
            context.kind = DotNetContextKind::NullConditionalSelfAndSiblings;
        }
        // In VB, `If .Name` is no call.
        bool isFunction = KindOf(bounds.StepBefore(end)) == CaretToken::Function;
        auto start = isFunction ? std::nullopt : bounds.FindStart(end);
        if (!start) {
            // A dot alone belongs to the new object around it, or to the `With`.
            SetNode(end);
            // The node has to be set before this, because IsBetweenMembers looks for an object
            // around it.
            BackwardSteps outer = bounds.StepsFrom(end);
            auto last = outer.Next();
            bool isInObject = last && IsBetweenMembers(outer, *last, context);
            // An empty text is parsed as `.x`, an access without a target, which then stands for
            // the object of the `With`.
            if (table.canBeginWithDot && !isInObject) SetTarget({}, end);
            return end;
        }
        SetTarget(GetText(*start, end), *start);
        return *start;
    }

    /// The expression that ends with the word, with the arguments behind it.
    void FindSelf(int32_t wordStart) {
        reader.SetOffset(wordStart);
        auto word = reader.Token();
        CaretToken kind = KindOf(word);
        if (kind == CaretToken::ImplicitType) {
            FindImplicitVariable(wordStart);
            return;
        }
        bool isExpression = kind == CaretToken::Name || kind == CaretToken::Value || kind == CaretToken::Function ||
                            kind == CaretToken::Number || kind == CaretToken::Text;
        if (!isExpression) return;
        int32_t end = word->EndOffset();
        // The end of the call is only a first choice. The attempts below go from the longest text
        // to the shortest, and the first that parses is kept, so `Foo<int>(1)` is tried with its
        // arguments, then as `Foo<int>`, then as `Foo`.
        auto callEnd = bounds.FindCallEnd(end);
        auto start = bounds.FindStart(end);
        if (!start) return;
        // Drops the dot, so that `.Name` is looked up as the plain name of a member.
        if (IsInObject(*start, wordStart)) start = wordStart;
        if (callEnd) {
            // `new` belongs to the call.
            auto before = bounds.StepBefore(*start);
            int32_t callStart = KindOf(before) == CaretToken::New ? before->startOffset : *start;
            if (SetTarget(GetText(callStart, *callEnd), callStart)) return;
        }
        // `List<int>` is no `List`.
        auto argumentsEnd = bounds.FindTypeArgumentsEnd(end);
        if (argumentsEnd && SetTarget(GetText(*start, *argumentsEnd), *start)) return;
        SetTarget(GetText(*start, end), *start);
    }

    /// In VB, `With {.Name = ""}` names a member of the new object. The dot says no more than that.
    bool IsInObject(int32_t start, int32_t wordStart) {
        // Holds only if the expression is nothing but a dot and the word. The node is then taken
        // from just before the dot, clamped to 0 at the start of the text.
        if (!table.canBeginWithDot || start + 1 != wordStart || (*snapshot)[start] != u'.') return false;
        SetNode(std::max(start - 1, 0));
        BackwardSteps steps = bounds.StepsFrom(start);
        auto last = steps.Next();
        return last && IsBetweenMembers(steps, *last, context);
    }

    void FindImplicitVariable(int32_t offset) {
        SetNode(offset);
        const IAstNode* node = context.containingAstNode;
        // Climbs from the word to the declaration around it. The declaration is tested for before
        // the statement, so reaching another statement first means that the word declares nothing
        // here.
        while (node && node->Id() != Id::LocalVariableDeclaration && node->Id() != Id::VariableDeclarationExpression) {
            if (FamilyOf(*node) == NodeFamily::Statement) return;
            node = node->Parent();
        }
        if (!node) return;
        const auto& declarators = node->Id() == Id::LocalVariableDeclaration
                                      ? static_cast<const LocalVariableDeclaration*>(node)->declarators
                                      : static_cast<const VariableDeclarationExpression*>(node)->declarators;
        if (declarators.empty()) return;
        // With several variables, the first one stands for the type.
        context.implicitVariable = declarators.front();
        context.location = DotNetContextLocation::ImplicitLocalVariableType;
    }

    /// The call whose arguments the caret is in. Those before it count, the others are still to come.
    bool FindCall() {
        // Walks backwards, so the first comma met is the last one written. In `f(a, b, ` with the
        // caret at 8, the comma at 6 sets argumentStart to 7 and argumentsEnd to 6, the one at 3
        // raises the index to 2, and the bracket at 1 ends the walk. SetCall then tries `f(a, b)`.
        BackwardSteps steps = bounds.StepsFrom(caret);
        int32_t argumentsEnd = caret, index = 0;
        std::optional<int32_t> argumentStart;
        while (auto step = steps.Next()) {
            CaretToken kind = table.kindOf(step->id);
            bool isOpening = kind == CaretToken::OpenRound || kind == CaretToken::OpenSquare;
            if (kind == CaretToken::Comma) {
                if (!argumentStart) {
                    argumentStart = step->endOffset;
                    argumentsEnd = step->startOffset;
                }
                ++index;
            } else if (isOpening) {
                // These fields are filled before the call has been parsed, so they can be set even
                // when no target comes of it. Whether there is a call is told by targetExpression.
                context.argumentListSnapshotOffset = text::TextSnapshotOffset(snapshot, step->endOffset);
                context.argumentSnapshotOffset = text::TextSnapshotOffset(snapshot, argumentStart.value_or(step->endOffset));
                context.argumentIndex = index;
                context.argumentName = FindArgumentName(argumentStart.value_or(step->endOffset));
                context.initializationSnapshotRange = text::TextSnapshotRange(snapshot, step->endOffset);
                // At index 0 no argument is finished yet, so the list is passed on as empty and
                // the half-typed first argument does not disturb the parse.
                return SetCall(*step, index > 0 ? argumentsEnd : step->endOffset);
            } else if (kind == CaretToken::OpenCurly || kind == CaretToken::Semicolon || kind == CaretToken::LineEnd) {
                return false;
            }
        }
        return false;
    }

    /// `count: 3`, `count := 3`
    std::u16string FindArgumentName(int32_t start) {
        // Moves the shared reader to the argument and skips blanks before both the name and the
        // sign. An argument without a name gives an empty text.
        reader.SetOffset(start);
        auto read = [this] {
            auto token = reader.ReadToken();
            while (token && table.tokenKinds.IsBlank(token->Id())) token = reader.ReadToken();
            return token;
        };
        auto name = read();
        auto sign = KindOf(name) == CaretToken::Name ? read() : std::nullopt;
        std::u16string text = sign ? GetText(sign->StartOffset(), sign->EndOffset()) : std::u16string();
        return text == u":" || text == u":=" ? GetText(name->StartOffset(), name->EndOffset()) : std::u16string();
    }

    bool SetCall(const BackwardSteps::Step& opening, int32_t argumentsEnd) {
        // `Point p = new(1, 2)`
        auto word = bounds.StepBefore(opening.startOffset);
        auto start =
            KindOf(word) == CaretToken::New ? std::optional(word->startOffset) : bounds.FindStart(opening.startOffset);
        if (!start) return false;
        // FindStart answers with the type in `new Point(1, 2)`. The `new` is added, as without it
        // the text would be a call of a method named `Point`.
        if (auto before = bounds.StepBefore(*start); KindOf(before) == CaretToken::New) start = before->startOffset;
        char16_t closing = table.kindOf(opening.id) == CaretToken::OpenSquare ? u']' : u')';
        std::u16string call = GetText(*start, opening.endOffset);
        std::u16string arguments = GetText(opening.endOffset, argumentsEnd);
        // Arguments that do not parse are given up for an empty list, which still tells what is
        // being called. A failed SetTarget returns before it touches the context, so trying twice
        // is harmless.
        if (!SetTarget(call + arguments + closing, *start) && !SetTarget(call + closing, *start)) return false;
        bool isName = KindOf(bounds.StepBefore(opening.startOffset)) == CaretToken::Name;
        // The parameters of a method look like arguments.
        if (isName && IsInDeclaration(context.containingAstNode)) context.targetExpression = nullptr;
        return context.targetExpression;
    }

    /// Parses the text as what stands before a dot: some expressions stand nowhere else.
    bool SetTarget(std::u16string text, int32_t start, bool isQualifier = false) {
        // The invented name `x` completes the text: `a.b` becomes `a.b.x`, and `global::` becomes
        // `global::x`.
        text += isQualifier ? u"x" : u".x";
        int32_t length = int32_t(text.size());
        auto data = table.parseExpression(std::move(text));
        IAstNode* node = data ? data->Ast() : nullptr;
        // `(A)(b).` casts what comes of the dot.
        while (node && node->Id() == Id::CastExpression) node = static_cast<CastExpression*>(node)->childExpression;
        auto* access = dynamic_cast<MemberAccess*>(node);
        // The access must reach the end of the text. Otherwise the parser stopped early and the
        // tree stands for only a part of it.
        if (!access || access->EndOffset() != length) return false;
        // Comes before the parent is read below, because it is what sets containingAstNode.
        SetNode(start);
        // The target is a node of this tree, so the context has to keep the tree along with it.
        context.expressionTree = data;
        IAstNode* parent = const_cast<IAstNode*>(context.containingAstNode);
        if (!access->targetExpression) {
            // `base`, `global::`
            access->name = nullptr;
            context.targetExpression = access;
            access->SetParent(parent);
            return true;
        }
        // For Self and ContainingInvocation the target hangs directly below the document's node.
        // Otherwise the access stays between the two, so that the target is seen to stand before a
        // dot.
        context.targetExpression = access->targetExpression;
        // Before a dot, a name may stand for more.
        bool hasSiblings =
            context.kind != DotNetContextKind::Self && context.kind != DotNetContextKind::ContainingInvocation;
        (hasSiblings ? static_cast<IAstNode*>(access) : access->targetExpression)->SetParent(parent);
        return true;
    }

    /// `is { Place.` names a member of a part, as if its pattern stood there already.
    void SetPartOfPattern() {
        auto* path = dynamic_cast<Expression*>(context.expressionTree->Ast());
        // A root without a parent is not what SetTarget linked in, for instance a cast around the
        // access. Nothing is changed then.
        if (!path || !path->Parent() || context.containingAstNode->Id() != Id::CompoundPattern) return;
        // Made in the arena of the expression's own tree, so it lives as long as the path it names
        // and the document's arena is not written to.
        auto& part = const_cast<AstArena&>(AstArena::Of(*path)).MakeNode<CompoundPattern>();
        part.name = path;
        part.SetParent(const_cast<IAstNode*>(context.containingAstNode));
        path->SetParent(&part);
    }

    void SetNode(int32_t offset) {
        // Written first for the current snapshot, so the offset is there even without a tree, and
        // replaced below by its place in the parsed one.
        context.targetOffset = offset;
        if (!context.tree || !context.tree->Ast()) return;
        auto parsed = context.tree->Snapshot();
        if (!parsed) parsed = snapshot;
        // The tree may come from another snapshot than the caret, so the offset is carried over
        // before nodes are looked up. Between different documents there is nothing to translate,
        // and the number is used as it is.
        if (parsed->Document() == snapshot->Document())
            offset = text::TextSnapshotOffset(snapshot, offset)
                         .TranslateTo(parsed, text::TextOffsetTrackingMode::Negative)
                         .Offset();
        context.targetOffset = offset;
        const IAstNode* root = context.tree->Ast();
        const IAstNode* node = root->FindDescendantNode(offset);
        if (!node) node = root;
        while (const IAstNode* block = FindOpenBlockBefore(*node, offset)) node = block;
        // A place right before a closing bracket belongs to what ends there.
        if (offset > 0 && context.kind != DotNetContextKind::ContainingInvocation) {
            // Two readers start at the same place and pass over the blanks on either side, so the
            // nearest signs decide.
            auto ahead = parsed->GetBufferReader(offset), behind = parsed->GetBufferReader(offset);
            while (base::IsWhiteSpace(ahead.Peek())) ahead.Read();
            while (base::IsWhiteSpace(behind.PeekReverse())) behind.ReadReverse();
            char16_t next = ahead.Peek(), last = behind.PeekReverse();
            // In `F(a, b )` with the caret behind the blank, `)` is next and `b` is last, so the
            // node comes from the character before the caret. In `F()` the last sign is `(`, the
            // caret is in an empty list, and the node stays.
            bool isClosing = next == u')' || next == u']' || next == u',' || next == u';';
            bool isOpening = last == u'(' || last == u'[' || last == u',' || last == u';';
            if (isClosing && !isOpening)
                if (const IAstNode* before = root->FindDescendantNode(offset - 1)) node = before;
            // Has to follow the reads above, since it moves the reader on. An open query wins over
            // the node found so far.
            if (const IAstNode* query = FindOpenQuery(*root, behind, offset)) node = query;
        }
        context.containingAstNode = node;
    }

    /// The block in a node to which a place behind its last statement still belongs: one without a sign that ends it.
    static const IAstNode* FindOpenBlockBefore(const IAstNode& node, int32_t offset) {
        const IAstNode* last = nullptr;
        node.ForEachChild([&](const IAstNode& child) {
            // A child without an end counts as ending behind the offset, so it is never taken.
            if (child.EndOffset().value_or(offset + 1) <= offset) last = &child;
            return true;
        });
        bool isBlock = last && (last->Id() == Id::BlockStatement || last->Id() == Id::SwitchSection ||
                                last->Id() == Id::CatchClause || last->Id() == Id::ElseIfSection || Id::IsBody(last->Id()));
        // A block that begins with a brace also ends with one, so a place behind it is outside.
        // Sections and bodies without braces stay open.
        bool hasBraces = isBlock && AstArena::Of(*last).GetSourceText(last->StartOffset().value_or(0), 1) == u"{";
        return isBlock && !hasBraces ? last : nullptr;
    }

    /// The query that somebody goes on with when one of its words stands before the reader, and nothing behind that word.
    const IAstNode* FindOpenQuery(const IAstNode& root, text::ITextBufferReader& reader, int32_t offset) const {
        // Kept because reading the word moves the reader. The last letter of the word, at one
        // less, is where the query is looked for.
        int32_t end = reader.Offset();
        std::u16string word;
        while (base::IsLetter(reader.PeekReverse())) word.insert(word.begin(), reader.ReadReverse());
        word = base::ToLower(word);
        constexpr std::u16string_view Words[] = {u"where", u"orderby", u"by",    u"select",
                                                 u"on",    u"equals",  u"group", u"while"};
        if (std::ranges::find(Words, word) == std::end(Words)) return nullptr;
        const IAstNode* node = root.FindDescendantNode(end - 1);
        while (node && node->Id() != Id::QueryExpression) {
            // Stops at the statement the word stands in, so a query farther out is not mistaken
            // for the open one.
            if (FamilyOf(*node) == NodeFamily::Statement) return nullptr;
            node = node->Parent();
        }
        // A query that reaches past the offset is not being continued at its end. An empty end
        // offset compares as less than a number, so a query without one counts as open.
        return node && node->EndOffset() <= offset ? node : nullptr;
    }

    // Members are initialised in the order declared here: the reader needs the snapshot and the
    // caret, and bounds needs the reader and the table. The context is only referred to, and must
    // outlive the search.
    DotNetContext& context;
    const ContextTable& table;
    base::Ref<text::TextSnapshot> snapshot;
    int32_t caret;
    text::TextSnapshotReader reader;
    ExpressionBounds bounds;
};

}  // namespace

// Climbs as long as the nodes are names. Whatever else comes before the attribute, its arguments
// included, means that the node is not its name.
bool IsAttributeName(const IAstNode* node) {
    for (; node && node->Id() != Id::AttributeArgument; node = node->Parent()) {
        if (node->Id() == Id::Attribute || node->Id() == Id::AttributeSection) return true;
        if (node->Id() != Id::SimpleName && node->Id() != Id::QualifiedName) return false;
    }
    return false;
}

// Reads backwards from a step already taken: a round bracket first means arguments, a square one
// or a line end means a place for an attribute. Reaching the start of the text counts as such a
// place too.
bool IsBetweenAttributes(BackwardSteps& steps, BackwardSteps::Step step, const ContextTable& table) {
    for (std::optional next = step; next; next = steps.Next()) {
        CaretToken kind = table.kindOf(next->id);
        if (kind == CaretToken::OpenRound) return false;
        if (kind == CaretToken::OpenSquare || kind == CaretToken::LineEnd) return true;
    }
    return true;
}

// The nearest telling node decides on the way up. Bodies and statements lie within members, so
// meeting one first means code, and meeting the member, type or parameter first means a
// declaration.
bool IsInDeclaration(const IAstNode* node) {
    for (; node; node = node->Parent()) {
        NodeFamily family = FamilyOf(*node);
        // The name of a method is an expression as well.
        bool isCode = (family == NodeFamily::Expression && node->Id() != Id::SimpleName) ||
                      family == NodeFamily::Statement || node->Id() == Id::Argument || node->Id() == Id::Attribute ||
                      node->Id() == Id::MethodBody || node->Id() == Id::ConstructorBody || node->Id() == Id::AccessorBody ||
                      node->Id() == Id::OperatorBody || node->Id() == Id::VariableDeclarator;
        if (isCode) return false;
        if (family == NodeFamily::Member || family == NodeFamily::Type || node->Id() == Id::ParameterDeclaration)
            return true;
    }
    return false;
}

const IAstNode* FindObjectAround(const IAstNode* node) {
    // The name that is being typed may be a node already.
    while (node && (node->Id() == Id::SimpleName || node->Id() == Id::MemberAccess ||
                    node->Id() == Id::WithTargetExpression || node->Id() == Id::ConstantPattern))
        node = node->Parent();
    if (node && node->Id() == Id::InitializerExpression) {
        // `new Item { Place = { X = 1 } }`
        const IAstNode* owner = node->Parent();
        // Here the braces have no type of their own, so the initializer itself stands for the
        // object assigned to `Place`.
        if (owner && owner->Id() == Id::AssignmentExpression && owner->Parent() &&
            owner->Parent()->Id() == Id::InitializerExpression)
            return node;
        node = owner;
    }
    bool isObject = node && (node->Id() == Id::ObjectCreationExpression || node->Id() == Id::CompoundPattern);
    return isObject ? node : nullptr;
}

// The step must already have been taken from steps, and both are used up by the search. The tree
// must show an object around the place, and the tokens that the place is directly in its list.
bool IsBetweenMembers(BackwardSteps& steps, BackwardSteps::Step step, const DotNetContext& context) {
    while (context.table->kindOf(step.id) == CaretToken::LineEnd) {
        auto before = steps.Next();
        if (!before) return false;
        step = *before;
    }
    CaretToken kind = context.table->kindOf(step.id);
    if (kind != CaretToken::OpenCurly && kind != CaretToken::Comma) return false;
    if (!FindObjectAround(context.containingAstNode)) return false;
    // Arguments have commas as well.
    for (std::optional next = step; next; next = steps.Next()) {
        // In `{ A = 1, ` the walk from the comma meets the curly bracket and answers yes; in `{ A
        // = F(1, ` it meets the round one first and answers no.
        kind = context.table->kindOf(next->id);
        if (kind == CaretToken::OpenCurly) return true;
        if (kind == CaretToken::OpenRound || kind == CaretToken::OpenSquare || kind == CaretToken::Semicolon) return false;
    }
    return false;
}

// Empty only if the offset was deleted or its document holds no code. A search that finds nothing
// still returns a context, with no target set. The table is kept by pointer and must outlive the
// result.
std::optional<DotNetContext> DotNetContext::Find(const text::TextSnapshotOffset& offset, DotNetContextKind kind,
                                                 const ContextTable& table, base::Ref<const DotNetParseData> tree) {
    auto document = offset.IsDeleted() ? nullptr : base::As<text::CodeDocument>(offset.Snapshot()->Document());
    if (!document) return std::nullopt;
    DotNetContext context;
    context.kind = kind;
    context.snapshotOffset = offset;
    context.table = &table;
    context.project = document->Language()->GetService<ProjectAssembly>();
    // A given tree is preferred; otherwise the latest parse data of the document serves, which may
    // belong to another snapshot. SetNode allows for that.
    context.tree = tree ? std::move(tree) : base::As<DotNetParseData>(document->ParseData());
    context.fileKey = document->ParseSourceKey();
    ContextSearch(context).Run();
    return context;
}

}  // namespace veltramond::languages::dotnet
