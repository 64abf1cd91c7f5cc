#pragma once

#include "app/core/models/character_encoding.h"
#include "app/core/models/line_end.h"
#include "app/core/themes/theme_definition.h"
#include "veltramond/editor/view/editor_settings.h"
#include "veltramond/platform/drawing/font.h"
#include "veltramond/platform/properties/property.h"

namespace veltramond::app {

/// A group of settings. Each property is one setting: it is stored under its name as long as it differs from its default,
/// bindings follow it, and Changed tells of it.
class Options : public platform::DependencyObject {
    CLASS(Options, platform::DependencyObject)
public:
    base::Event<Options&, const platform::PropertyChange&>& Changed() { return changed; }
    /// Every setting back to its default.
    void Reset();

protected:
    void OnPropertyChanged(const platform::PropertyChange& change) override;

private:
    base::Event<Options&, const platform::PropertyChange&> changed;
};

/// How the editor shows and edits text, what new documents begin with, and how they are printed.
class EditorOptions : public Options {
    CLASS(EditorOptions, Options)
public:
    PROPERTY(bool, AreIndentationGuidesVisible)
    PROPERTY(bool, AutoConvertTabsToSpaces)
    PROPERTY(app::CharacterEncoding, CharacterEncoding)
    PROPERTY(platform::FontFamily, FontFamily)
    PROPERTY(double, FontSize)
    PROPERTY(bool, IsAutoCorrectEnabled)
    PROPERTY(bool, IsColorPreviewEnabled)
    PROPERTY(bool, IsCurrentLineHighlightingEnabled)
    PROPERTY(bool, IsDelimiterAutoCompleteEnabled)
    PROPERTY(bool, IsDelimiterHighlightingEnabled)
    PROPERTY(bool, IsLineNumberMarginVisible)
    PROPERTY(bool, IsPrintLineNumberMarginVisible)
    PROPERTY(bool, IsPrintSyntaxHighlightingEnabled)
    PROPERTY(bool, IsPrintWhitespaceVisible)
    PROPERTY(bool, IsSearchMatchHighlightingEnabled)
    PROPERTY(bool, IsSoftKeyboardEnabled)
    PROPERTY(bool, IsStatusBarVisible)
    PROPERTY(bool, IsWhitespaceVisible)
    PROPERTY(text::LineTerminator, LineEnd)
    PROPERTY(int, TabSize)
    PROPERTY(ThemeName, Theme)
    PROPERTY(editor::WordWrapMode, WordWrapMode)

    /// Those that can be chosen.
    static const std::vector<platform::FontFamily>& FontFamilies();

private:
    void OnThemeChanged();
};

class GeneralOptions : public Options {
    CLASS(GeneralOptions, Options)
public:
    /// Usage and error reports may be sent.
    PROPERTY(bool, AreAnalyticsEnabled)
    /// The next start shows the documents of this run.
    PROPERTY(bool, CanReloadOpenDocumentsOnStartup)
    PROPERTY(bool, IsSideBarDocked)
    PROPERTY(std::u16string, LastNewDocumentFileTypeName)
    /// Where the reports go, and the key that this server wants. Without both, they stay here.
    PROPERTY(std::u16string, ReportServer)
    PROPERTY(std::u16string, ReportKey)
    /// The address of our own web site, which reports abbreviate.
    PROPERTY(std::u16string, ProductSite)
};

/// What the program remembers of its use.
class UsageData : public Options {
    CLASS(UsageData, Options)
public:
    PROPERTY(int, ApplicationExecutionCount)
    PROPERTY(bool, HasViewedIntroTutorial)
    /// Where the window was; a width of 0 for never.
    PROPERTY(int, WindowLeft)
    PROPERTY(int, WindowTop)
    PROPERTY(int, WindowWidth)
    PROPERTY(int, WindowHeight)
    PROPERTY(bool, IsWindowMaximized)
    /// 0 as long as nobody has changed it.
    PROPERTY(int, SideBarWidth)
};

}  // namespace veltramond::app
