/*
 * Defines the settings with their defaults and what happens when they change. A change runs
 * through OnPropertyChanged, which passes it on to those who listen to Changed; a new theme also
 * restyles the highlighting. Since a setting is stored only while it differs from its default,
 * another default here reaches each user who has not chosen a value.
 */
#include "app/core/models/options.h"

#include "veltramond/base/description.h"
#include "veltramond/platform/native/desktop.h"

namespace veltramond::app {

// Goes through the properties registered for the object's own type, so one loop serves all groups
// derived from this class. A property without a reset function is left as it is.
void Options::Reset() {
    for (const auto* property : base::PropertiesOf(GetType())) {
        if (property->reset) property->reset(*this);
    }
}

void Options::OnPropertyChanged(const platform::PropertyChange& change) {
    // The base class handles the change first, so listeners are called after it is done.
    DependencyObject::OnPropertyChanged(change);
    changed.Raise(*this, change);
}

DEFINE_PROPERTY(EditorOptions, AreIndentationGuidesVisible, false)
DEFINE_PROPERTY(EditorOptions, AutoConvertTabsToSpaces, false)
DEFINE_PROPERTY(EditorOptions, CharacterEncoding, app::CharacterEncoding())
DEFINE_PROPERTY(EditorOptions, FontFamily, platform::FontFamily{u"Consolas"})
DEFINE_PROPERTY(EditorOptions, FontSize, 16.0)
DEFINE_PROPERTY(EditorOptions, IsAutoCorrectEnabled, true)
DEFINE_PROPERTY(EditorOptions, IsColorPreviewEnabled, true)
DEFINE_PROPERTY(EditorOptions, IsCurrentLineHighlightingEnabled, false)
DEFINE_PROPERTY(EditorOptions, IsDelimiterAutoCompleteEnabled, true)
DEFINE_PROPERTY(EditorOptions, IsDelimiterHighlightingEnabled, true)
DEFINE_PROPERTY(EditorOptions, IsLineNumberMarginVisible, true)
DEFINE_PROPERTY(EditorOptions, IsPrintLineNumberMarginVisible, false)
DEFINE_PROPERTY(EditorOptions, IsPrintSyntaxHighlightingEnabled, true)
DEFINE_PROPERTY(EditorOptions, IsPrintWhitespaceVisible, false)
DEFINE_PROPERTY(EditorOptions, IsSearchMatchHighlightingEnabled, true)
DEFINE_PROPERTY(EditorOptions, IsSoftKeyboardEnabled, true)
DEFINE_PROPERTY(EditorOptions, IsStatusBarVisible, true)
DEFINE_PROPERTY(EditorOptions, IsWhitespaceVisible, false)
DEFINE_PROPERTY(EditorOptions, LineEnd, text::LineTerminator::Newline)
DEFINE_PROPERTY(EditorOptions, TabSize, 4)
DEFINE_PROPERTY(EditorOptions, Theme, ThemeName::Dark, platform::Affects::Nothing, &EditorOptions::OnThemeChanged)
DEFINE_PROPERTY(EditorOptions, WordWrapMode, editor::WordWrapMode::None)

DEFINE_PROPERTY(GeneralOptions, AreAnalyticsEnabled, true)
DEFINE_PROPERTY(GeneralOptions, CanReloadOpenDocumentsOnStartup, true)
DEFINE_PROPERTY(GeneralOptions, IsSideBarDocked, true)
DEFINE_PROPERTY(GeneralOptions, LastNewDocumentFileTypeName, u"Text")
DEFINE_PROPERTY(GeneralOptions, ReportServer, {})
DEFINE_PROPERTY(GeneralOptions, ReportKey, {})
DEFINE_PROPERTY(GeneralOptions, ProductSite, {})

DEFINE_PROPERTY(UsageData, ApplicationExecutionCount, 0)
DEFINE_PROPERTY(UsageData, HasViewedIntroTutorial, false)
DEFINE_PROPERTY(UsageData, WindowLeft, 0)
DEFINE_PROPERTY(UsageData, WindowTop, 0)
DEFINE_PROPERTY(UsageData, WindowWidth, 0)
DEFINE_PROPERTY(UsageData, WindowHeight, 0)
DEFINE_PROPERTY(UsageData, IsWindowMaximized, false)
DEFINE_PROPERTY(UsageData, SideBarWidth, 0)

void EditorOptions::OnThemeChanged() {
    // The registry is a single shared instance, so the theme takes effect beyond this options
    // object.
    ThemeHelper::LoadThemeDefinition(Theme()).ApplyTo(*editor::AmbientHighlightingStyleRegistry::Instance());
}

const std::vector<platform::FontFamily>& EditorOptions::FontFamilies() {
    // The desktop is asked at the first call only. Fonts installed later are missing until the
    // next start, and the returned reference stays valid while the program runs.
    static const auto families = platform::Desktop::FontFamilies();
    return families;
}

}  // namespace veltramond::app
