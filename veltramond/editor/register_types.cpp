#include "veltramond/editor/register_types.h"

#include "veltramond/base/description.h"
#include "veltramond/editor/outlining/collapsed_region_adornment.h"
#include "veltramond/editor/popups/code_snippet_selector.h"
#include "veltramond/editor/popups/completion_filter_element.h"
#include "veltramond/editor/popups/completion_list.h"
#include "veltramond/editor/popups/navigable_symbol_selector.h"
#include "veltramond/editor/popups/overlay_pane_layer.h"
#include "veltramond/editor/popups/parameter_info_session.h"
#include "veltramond/editor/popups/quick_info_session.h"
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
#include "veltramond/editor/view/selection/editor_view_selection_gripper.h"
#include "veltramond/editor/view/text_style_preview.h"
#include "veltramond/editor/view/text_view_canvas.h"
#include "veltramond/platform/markup/theme.h"
#include "veltramond/platform/register_types.h"
#include "veltramond/ui/register_types.h"

namespace veltramond::editor {
namespace {

constexpr std::u16string_view Library = u"editor";

bool RegisterAll() {
    ui::RegisterTypes();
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
    base::DescribeAll<VessimarCompletionList, VessimarCompletionListBox, VessimarCompletionListBoxItem, Filters,
                      Filters::Separator, Filters::TabPanelListBox, Filters::NonFocusingListBoxItem, VessimarQuickInfo,
                      VessimarParameterInfo, VessimarCodeSnippetSelector, ContentProviderPresenter, NavigableSymbolSelector,
                      NavigableSymbolSelectorPanel>(Library);
    base::Describe<CompletionItem>(Library).Property(u"Text", &CompletionItem::Text);
    base::Describe<NavigableSymbol>(Library)
        .Property(u"ContentProvider", &NavigableSymbol::ContentProvider)
        .Property(u"HierarchyLevel", &NavigableSymbol::HierarchyLevel);
    base::Describe<EditorSearchOptions>(Library)
        .Maker()
        .Property(u"FindText", &EditorSearchOptions::FindText, &EditorSearchOptions::SetFindText)
        .Property(u"MatchCase", &EditorSearchOptions::MatchCase, &EditorSearchOptions::SetMatchCase)
        .Property(u"MatchWholeWord", &EditorSearchOptions::MatchWholeWord, &EditorSearchOptions::SetMatchWholeWord)
        .Property(u"ReplaceText", &EditorSearchOptions::ReplaceText, &EditorSearchOptions::SetReplaceText)
        .Property(u"Scope", &EditorSearchOptions::Scope, &EditorSearchOptions::SetScope)
        .Property(u"SearchUp", &EditorSearchOptions::SearchUp, &EditorSearchOptions::SetSearchUp);
    base::StringTable::Register(Library, SR::Table());
    platform::Theme::AddLibrary("editor");
    return true;
}

}  // namespace

void RegisterTypes() {
    [[maybe_unused]] static const bool isRegistered = RegisterAll();
}

static const platform::LinkedLibrary linked(RegisterTypes);

}  // namespace veltramond::editor
