#include "app/core/editor_window.h"

#include "app/core/languages/built_in_languages.h"
#include "base/errors.h"
#include "base/files.h"
#include "editor/view/corvanta.h"
#include "platform/controls/message_dialog.h"
#include "platform/native/desktop.h"
#include "platform/windows/window.h"

namespace veltramond::app {

using base::Make;
using base::Ref;
using editor::Corvanta;

static Ref<Corvanta> MakeEditor(ThemeName theme) {
    auto corvanta = Make<Corvanta>();
    bool isLight = theme == ThemeName::Light;
    corvanta->SetRequestedTheme(isLight ? platform::ElementTheme::Light : platform::ElementTheme::Dark);
    corvanta->SetIsLineNumberMarginVisible(true);
    corvanta->SetIsCurrentLineHighlightingEnabled(true);
    corvanta->SetHorizontalScrollBarVisibility(platform::ScrollBarVisibility::Auto);
    return corvanta;
}

/// The editor takes the keyboard once the text is there, so that nobody types into a text that is about to go.
static base::Task<> ShowFile(Ref<Corvanta> corvanta, std::filesystem::path path) {
    std::u16string failure;
    if (!path.empty()) {
        corvanta->Document()->SetLanguage(LanguageOfFile(base::FromPath(path)));
        try {
            co_await corvanta->Document()->LoadFileAsync(path);
        } catch (const base::Exception& exception) {
            failure = exception.Message();
        }
    }
    corvanta->UpdateLayout();
    corvanta->ActiveView()->Focus(platform::FocusState::Programmatic);
    if (!failure.empty()) Make<platform::MessageDialog>(failure)->ShowAsync().Forget();
}

Ref<platform::Window> OpenEditorWindow(ThemeName theme, const std::filesystem::path& path) {
    auto window = platform::Desktop::MakeWindow({1000, 800});
    platform::ViewContext::Scope scope(window->View());
    ThemeHelper::LoadThemeDefinition(theme).ApplyTo(*editor::AmbientHighlightingStyleRegistry::Instance());
    auto corvanta = MakeEditor(theme);
    window->SetContent(corvanta);
    window->SetTitle(path.empty() ? u"Veltramond" : base::FromPath(path.filename()) + u" - Veltramond");
    window->Activate();
    ShowFile(corvanta, path).Forget();
    return window;
}

}  // namespace veltramond::app
