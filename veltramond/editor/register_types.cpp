/*
 * Registers the editor's classes, their properties, strings and theme, so that they can be found
 * by name at run time. RegisterTypes is the way in: it runs RegisterAll a single time, however
 * often it is called. RegisterAll has the ui library register first, then describes the classes,
 * and then calls the helpers, which add properties that need more than a name. Most properties go
 * through getters and setters of their class; print settings are plain fields and go through
 * DescribeField.
 */
#include "veltramond/editor/register_types.h"

#include "veltramond/base/description.h"
#include "veltramond/base/observable_collection.h"
#include "veltramond/editor/highlighting/highlighting_style_registry.h"
#include "veltramond/editor/outlining/collapsed_region_adornment.h"
#include "veltramond/editor/popups/code_snippet_selector.h"
#include "veltramond/editor/popups/completion_filter_element.h"
#include "veltramond/editor/popups/completion_list.h"
#include "veltramond/editor/popups/navigable_symbol_selector.h"
#include "veltramond/editor/popups/overlay_pane_layer.h"
#include "veltramond/editor/popups/parameter_info_session.h"
#include "veltramond/editor/popups/quick_info_session.h"
#include "veltramond/editor/printing/print_settings.h"
#include "veltramond/editor/printing/printer_margins.h"
#include "veltramond/editor/printing/printer_view.h"
#include "veltramond/editor/search/editor_search_view.h"
#include "veltramond/editor/search/search_overlay_pane.h"
#include "veltramond/editor/string_resources.h"
#include "veltramond/editor/view/adornments/adornment_layer.h"
#include "veltramond/editor/view/adornments/text_area_layer_stack.h"
#include "veltramond/editor/view/corvanta.h"
#include "veltramond/editor/view/editor_view_content_hosts.h"
#include "veltramond/editor/view/editor_view_host.h"
#include "veltramond/editor/view/margins/editor_indicator_margin.h"
#include "veltramond/editor/view/margins/editor_line_number_margin.h"
#include "veltramond/editor/view/margins/editor_outlining_margin.h"
#include "veltramond/editor/view/margins/editor_ruler_margin.h"
#include "veltramond/editor/view/margins/editor_selection_margin.h"
#include "veltramond/editor/view/margins/editor_word_wrap_glyph_margin.h"
#include "veltramond/editor/view/margins/line_selection_margin.h"
#include "veltramond/editor/view/selection/editor_view_selection.h"
#include "veltramond/editor/view/selection/editor_view_selection_gripper.h"
#include "veltramond/editor/view/text_style_preview.h"
#include "veltramond/editor/view/text_view_canvas.h"
#include "veltramond/platform/markup/theme.h"
#include "veltramond/platform/register_types.h"
#include "veltramond/text/model/undoable_text_change_stack.h"
#include "veltramond/ui/register_types.h"

namespace veltramond::editor {
namespace {

// One name for the descriptions and the string table, so that all entries made here belong to the
// same library.
constexpr std::u16string_view Library = u"editor";

/// A field that anybody may set.
template <class T, class Field>
void DescribeField(std::u16string_view name, Field T::*field) {
    // Both lambdas capture the pointer to member, not an object, so one registration serves every
    // instance of T. The casts are to references: an object that is not a T throws std::bad_cast
    // instead of being read wrongly. Setting writes the field itself, with no setter in between
    // that could check the value or report a change.
    base::RegisterProperty(
        base::TypeOf<T>(),
        {.name = std::u16string(name),
         .type = &base::TypeOf<Field>(),
         .get = [field](const Object& object) { return Value(dynamic_cast<const T&>(object).*field); },
         .set = [field](Object& object, const Value& value) { dynamic_cast<T&>(object).*field = value.As<Field>(); }});
}

void DescribeSelection() {
    using Selection = EditorViewSelection;
    // CaretOffset has a setter, so a binding can move the caret through it. The others are
    // registered with a getter alone and can just be read.
    base::Describe<Selection>(Library)
        .Property(u"CaretOffset", &Selection::CaretOffset, &Selection::SetCaretOffset)
        .Property(u"CaretCharacterColumn", &Selection::CaretCharacterColumn)
        .Property(u"CaretDisplayCharacterColumn", &Selection::CaretDisplayCharacterColumn)
        .Property(u"CaretDisplayLine", &Selection::CaretDisplayLine)
        .Property(u"IsReadOnly", &Selection::IsReadOnly)
        .Property(u"IsZeroLength", &Selection::IsZeroLength)
        .Property(u"Length", &Selection::Length)
        .Property(u"Mode", &Selection::Mode);
    // This property belongs to EditorView, not to the selection, and RegisterAll has described
    // EditorView before this runs. It has no setter: a view's selection can be changed through its
    // own properties but not exchanged for another.
    base::RegisterProperty(base::TypeOf<EditorView>(),
                           {.name = u"Selection", .type = &base::TypeOf<Selection>(), .get = [](const Object& view) {
                                // Getters receive a const object, while Selection() is called on a
                                // view that may be changed, hence the const_cast.
                                auto& selection = const_cast<EditorView&>(dynamic_cast<const EditorView&>(view)).Selection();
                                // The value shares ownership of the selection instead of copying
                                // it, so what is set through it reaches the view. This needs a
                                // selection that is already held by a shared owner.
                                return Value(selection.shared_from_this());
                            }});
}

void DescribeStyles() {
    using Style = HighlightingStyle;
    // Each attribute is registered with its setter, so a style can be filled in completely by
    // name. A new attribute of the style needs a line here before it can be reached that way.
    base::Describe<Style>(Library)
        .Maker()
        .Property(u"Foreground", &Style::Foreground, &Style::SetForeground)
        .Property(u"Background", &Style::Background, &Style::SetBackground)
        .Property(u"BackgroundSpansVirtualSpace", &Style::BackgroundSpansVirtualSpace,
                  &Style::SetBackgroundSpansVirtualSpace)
        .Property(u"Bold", &Style::Bold, &Style::SetBold)
        .Property(u"Italic", &Style::Italic, &Style::SetItalic)
        .Property(u"FontFamilyName", &Style::FontFamilyName, &Style::SetFontFamilyName)
        .Property(u"FontSize", &Style::FontSize, &Style::SetFontSize)
        .Property(u"UnderlineKind", &Style::UnderlineKind, &Style::SetUnderlineKind)
        .Property(u"StrikethroughKind", &Style::StrikethroughKind, &Style::SetStrikethroughKind)
        .Property(u"BorderColor", &Style::BorderColor, &Style::SetBorderColor)
        .Property(u"BorderKind", &Style::BorderKind, &Style::SetBorderKind)
        .Property(u"BorderCornerKind", &Style::BorderCornerKind, &Style::SetBorderCornerKind)
        .Property(u"IsForegroundEditable", &Style::IsForegroundEditable, &Style::SetIsForegroundEditable)
        .Property(u"IsBackgroundEditable", &Style::IsBackgroundEditable, &Style::SetIsBackgroundEditable)
        .Property(u"IsBoldEditable", &Style::IsBoldEditable, &Style::SetIsBoldEditable)
        .Property(u"IsItalicEditable", &Style::IsItalicEditable, &Style::SetIsItalicEditable)
        .Property(u"IsBorderEditable", &Style::IsBorderEditable, &Style::SetIsBorderEditable)
        .Property(u"Tag", &Style::Tag, &Style::SetTag);
    // Unlike the style, a classification type gets no Maker and no setters: by name it can be
    // read, but neither made nor changed.
    base::Describe<text::ClassificationType>(Library)
        .Property(u"Key", &text::ClassificationType::Key)
        .Property(u"Description", &text::ClassificationType::Description);

    using Registry = HighlightingStyleRegistry;
    using Types = base::ObservableCollection<Ref<Object>>;
    base::Describe<Registry>(Library).Maker().Property(u"Description", &Registry::Description, &Registry::SetDescription);
    // Registered by hand because the registry's own list has another element type than the
    // collection of objects that is handed out.
    base::RegisterProperty(
        base::TypeOf<Registry>(),
        {.name = u"ClassificationTypes", .type = &base::TypeOf<Types>(), .get = [](const Object& registry) {
             // Each read builds a new collection. Adding to it does not change the registry, and a
             // collection read earlier does not show types that are registered later.
             auto types = Make<Types>();
             for (const auto& type : dynamic_cast<const Registry&>(registry).ClassificationTypes())
                 types->Add(base::As<Object>(type));
             // The collection lives on in the value; the registry keeps no reference to it.
             return Value(types);
         }});
}

void DescribePrinting() {
    using Settings = PrintSettings;
    // The names below are what markup and stored files refer to. Renaming a field in C++ is
    // harmless as long as its string here stays the same.
    base::Describe<Settings>(Library).Maker();
    DescribeField(u"DocumentTitle", &Settings::documentTitle);
    DescribeField(u"AreCollapsedOutliningNodesAllowed", &Settings::areCollapsedOutliningNodesAllowed);
    DescribeField(u"AreIndentationGuidesVisible", &Settings::areIndentationGuidesVisible);
    DescribeField(u"AreSquiggleLinesVisible", &Settings::areSquiggleLinesVisible);
    DescribeField(u"IsDocumentTitleMarginVisible", &Settings::isDocumentTitleMarginVisible);
    DescribeField(u"IsLineNumberMarginVisible", &Settings::isLineNumberMarginVisible);
    DescribeField(u"IsPageNumberMarginVisible", &Settings::isPageNumberMarginVisible);
    DescribeField(u"IsSyntaxHighlightingEnabled", &Settings::isSyntaxHighlightingEnabled);
    DescribeField(u"IsWhitespaceVisible", &Settings::isWhitespaceVisible);
    DescribeField(u"IsWordWrapGlyphMarginVisible", &Settings::isWordWrapGlyphMarginVisible);
    // This field holds a reference, not a plain value: setting it makes the settings use another
    // registry and leaves the former one unchanged.
    DescribeField(u"HighlightingStyleRegistry", &Settings::highlightingStyleRegistry);
}

/// What lists show of these. The class of the system's providers has no name outside its file.
void DescribeRows() {
    // Description is all that is registered for a change, and it is read-only.
    base::Describe<text::UndoableTextChange>(Library).Property(u"Description", &text::UndoableTextChange::Description);
    using Provider = text::ISearchPatternProvider;
    // Asks a living provider for its type, since the class cannot be named here. The properties
    // are registered for the class of the Normal() provider. Taking the getter as a parameter lets
    // one lambda serve both Key and Description, and calling it through the interface works
    // without knowing the class.
    auto describe = [](std::u16string_view name, const std::u16string& (Provider::*getter)() const) {
        base::RegisterProperty(
            base::As<Object>(text::SearchPatternProviders::Normal())->GetType(),
            {.name = std::u16string(name), .type = &base::TypeOf<std::u16string>(), .get = [getter](const Object& provider) {
                 return Value((dynamic_cast<const Provider&>(provider).*getter)());
             }});
    };
    describe(u"Key", &Provider::Key);
    describe(u"Description", &Provider::Description);
}

// Returns a value merely so that RegisterTypes can use the call to initialize a static variable.
bool RegisterAll() {
    // The library below comes first, as classes described here build on its classes.
    ui::RegisterTypes();
    // DescribeAll gets classes and the library name, but no properties. Those that need some get
    // them from the helpers further down, as EditorView does in DescribeSelection.
    base::DescribeAll<Corvanta, EditorViewHost, EditorViewSplitter, ScrollBarSplitter, ScrollBarTray, ScrollBarBlock,
                      TextStylePreview, EditorView, EditorViewMargin, EditorIndicatorMargin, EditorLineNumberMargin,
                      EditorOutliningMargin, EditorRulerMargin, EditorSelectionMargin, EditorWordWrapGlyphMargin,
                      LineSelectionMargin, EditorViewSelectionGripper, EditorViewFixedContentHost,
                      EditorViewScrollableContentHost, TextView, TextViewCanvasControl, TextAreaLayerStack, AdornmentLayer,
                      CollapsedRegionAdornment>(Library);
    base::DescribeAll<PrinterView, PrinterViewMargin, PrinterTextMargin, PrinterDocumentTitleMargin, PrinterPageNumberMargin,
                      PrinterLineNumberMargin, PrinterWordWrapGlyphMargin, PrinterViewFixedContentHost,
                      PrinterViewScrollableContentHost>(Library);
    base::DescribeAll<SearchViewBase, SearchOverlayPane, EditorSearchView, OverlayPanePanel>(Library);
    using Filters = VessimarCompletionFilterElement;
    // Filters is a short name for the element whose nested classes have to be listed one by one;
    // listing the outer class does not include them.
    base::DescribeAll<VessimarCompletionList, VessimarCompletionListBox, VessimarCompletionListBoxItem, Filters,
                      Filters::Separator, Filters::TabPanelListBox, Filters::NonFocusingListBoxItem, VessimarQuickInfo,
                      VessimarParameterInfo, VessimarCodeSnippetSelector, ContentProviderPresenter, NavigableSymbolSelector,
                      NavigableSymbolSelectorPanel>(Library);
    // Items and symbols come from code, so they have no Maker here, and their properties are for
    // reading.
    base::Describe<CompletionItem>(Library).Property(u"Text", &CompletionItem::Text);
    base::Describe<NavigableSymbol>(Library)
        .Property(u"ContentProvider", &NavigableSymbol::ContentProvider)
        .Property(u"HierarchyLevel", &NavigableSymbol::HierarchyLevel);
    // The setters are those of the class, so its rules hold for markup too: a null
    // PatternProvider, for example, becomes the normal one. Each setter also reports the change,
    // which keeps bound search boxes up to date.
    base::Describe<EditorSearchOptions>(Library)
        .Maker()
        .Property(u"FindText", &EditorSearchOptions::FindText, &EditorSearchOptions::SetFindText)
        .Property(u"MatchCase", &EditorSearchOptions::MatchCase, &EditorSearchOptions::SetMatchCase)
        .Property(u"MatchWholeWord", &EditorSearchOptions::MatchWholeWord, &EditorSearchOptions::SetMatchWholeWord)
        .Property(u"PatternProvider", &EditorSearchOptions::PatternProvider, &EditorSearchOptions::SetPatternProvider)
        .Property(u"ReplaceText", &EditorSearchOptions::ReplaceText, &EditorSearchOptions::SetReplaceText)
        .Property(u"Scope", &EditorSearchOptions::Scope, &EditorSearchOptions::SetScope)
        .Property(u"SearchUp", &EditorSearchOptions::SearchUp, &EditorSearchOptions::SetSearchUp);
    // The helpers come after the lists above, because they add properties to classes that have
    // been described there.
    DescribeSelection();
    DescribeStyles();
    DescribePrinting();
    DescribeRows();
    base::StringTable::Register(Library, SR::Table());
    // The same name as in Library, written out again because a narrow string is passed here.
    platform::Theme::AddLibrary("editor");
    return true;
}

}  // namespace

void RegisterTypes() {
    // The first call initializes the variable and thereby runs RegisterAll. Calls from other
    // threads wait until it is done, and later ones skip it. If it throws, the next call starts
    // again from the beginning. RegisterAll must not lead back here, since entering the
    // initialization of a static variable from within itself is undefined.
    [[maybe_unused]] static const bool isRegistered = RegisterAll();
}

// Hands the function to the platform while static variables are initialized. An explicit call may
// come before or after one made from there, because RegisterTypes does its work once.
static const platform::LinkedLibrary linked(RegisterTypes);

}  // namespace veltramond::editor
