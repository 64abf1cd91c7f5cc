#pragma once

#include "app/core/services/most_recently_used.h"
#include "veltramond/platform/elements/text_block.h"
#include "veltramond/platform/markup/data_template.h"
#include "veltramond/platform/markup/style.h"
#include "veltramond/platform/properties/command.h"
#include "veltramond/ui/data/string_filter.h"

#include <string>
#include <vector>

namespace veltramond::app {

/// A row of the command box.
class IAutoCompleteSuggestion {
public:
    virtual ~IAutoCompleteSuggestion() = default;
    virtual std::u16string Name() const = 0;
    /// Null for a row that does nothing.
    virtual base::Ref<platform::ICommand> Command() const = 0;
    virtual base::Value CommandParameter() const { return {}; }
};

class CommandViewModel : public base::Object, public IAutoCompleteSuggestion {
    CLASS(CommandViewModel, base::Object)
public:
    struct Settings {
        std::u16string name;
        base::Ref<platform::ICommand> command;
        base::Value commandParameter = {};
        /// The keys, or what marks the current one.
        std::u16string description = {};
        platform::TextAlignment descriptionAlignment = platform::TextAlignment::Right;
    };
    explicit CommandViewModel(Settings settings) : settings(std::move(settings)) {}

    std::u16string Name() const override { return settings.name; }
    base::Ref<platform::ICommand> Command() const override { return settings.command; }
    base::Value CommandParameter() const override { return settings.commandParameter; }
    std::u16string Description() const { return settings.description; }
    platform::TextAlignment DescriptionAlignment() const { return settings.descriptionAlignment; }

private:
    Settings settings;
};

/// A file that was used before.
class FileReferenceViewModel : public base::Object, public IAutoCompleteSuggestion {
    CLASS(FileReferenceViewModel, base::Object)
public:
    /// The command takes the file.
    FileReferenceViewModel(base::Ref<RecentFile> file, base::Ref<platform::ICommand> command)
        : file(std::move(file)), command(std::move(command)) {}

    std::u16string Name() const override { return file->Name(); }
    base::Ref<platform::ICommand> Command() const override { return command; }
    base::Value CommandParameter() const override { return file; }
    /// Its folder, which tells files of the same name apart.
    std::u16string SourceDescription() const { return file->FolderName(); }

private:
    base::Ref<RecentFile> file;
    base::Ref<platform::ICommand> command;
};

/// A heading, or a hint.
class CategoryViewModel : public base::Object, public IAutoCompleteSuggestion {
    CLASS(CategoryViewModel, base::Object)
public:
    explicit CategoryViewModel(std::u16string name) : name(std::move(name)) {}

    std::u16string Name() const override { return name; }
    base::Ref<platform::ICommand> Command() const override { return nullptr; }

private:
    std::u16string name;
};

/// Accepts a text that has each of the words that somebody typed, in any order and letter case. The box asks it while it
/// makes its list; the list itself is not filtered again.
class WordsFilter : public ui::StringFilterBase {
    CLASS(WordsFilter, ui::StringFilterBase)
public:
    WordsFilter();

    ui::DataFilterResult Filter(const base::Value& item, const base::Value& context) const override;
    /// Where the words stand that the text has, in their order and apart from each other.
    std::vector<ui::StringFilterCapture> GetCaptures(Text source, Text test) const override;

protected:
    bool FilterByString(Text source, Text test) const override;
};

class AutoCompleteItemStyleSelector : public platform::StyleSelector {
    CLASS(AutoCompleteItemStyleSelector, platform::StyleSelector)
public:
    using StyleRef = base::Ref<const platform::Style>;

    StyleRef ItemStyle() const { return itemStyle; }
    void SetItemStyle(StyleRef value) { itemStyle = std::move(value); }
    /// For commands that are impossible now.
    StyleRef DisabledItemStyle() const { return disabledItemStyle; }
    void SetDisabledItemStyle(StyleRef value) { disabledItemStyle = std::move(value); }
    StyleRef HeadingStyle() const { return headingStyle; }
    void SetHeadingStyle(StyleRef value) { headingStyle = std::move(value); }

    StyleRef SelectStyle(const base::Value& item, platform::DependencyObject& container) override;

private:
    StyleRef itemStyle, disabledItemStyle, headingStyle;
};

class AutoCompleteItemTemplateSelector : public platform::DataTemplateSelector {
    CLASS(AutoCompleteItemTemplateSelector, platform::DataTemplateSelector)
public:
    using TemplateRef = base::Ref<platform::DataTemplate>;

    TemplateRef CommandTemplate() const { return commandTemplate; }
    void SetCommandTemplate(TemplateRef value) { commandTemplate = std::move(value); }
    TemplateRef RecentDocumentTemplate() const { return recentDocumentTemplate; }
    void SetRecentDocumentTemplate(TemplateRef value) { recentDocumentTemplate = std::move(value); }

    TemplateRef SelectTemplate(const base::Value& item, platform::DependencyObject& container) override;

private:
    TemplateRef commandTemplate, recentDocumentTemplate;
};

}  // namespace veltramond::app
