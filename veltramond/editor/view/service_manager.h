#pragma once

#include "veltramond/editor/names.h"
#include "veltramond/text/model/ordering.h"
#include "veltramond/text/model/syntax_language.h"

#include <atomic>
#include <map>
#include <memory>
#include <vector>

namespace veltramond::editor {

class Corvanta;
class EditorView;
class TextView;

/// Finds whoever takes part in a control's work: open popups, services of its document's language, and views. Part of its
/// control.
class ServiceManager {
public:
    explicit ServiceManager(Corvanta& corvanta) : corvanta(corvanta) {}
    ServiceManager(const ServiceManager&) = delete;

    /// All that are a T: first those of open popups, the last opened before all others, then the rest in the order that they
    /// ask for. With a view, that view counts, too, and no popup of another one. Asked on every key and every move of the
    /// pointer, the answers are kept until the language, its services or the popups change.
    template <class T>
    std::vector<Ref<T>> GetServices(TextView* view = nullptr) {
        std::shared_ptr<const void>& known = KnownServices(base::TypeOf<T>(), view);
        if (!known) known = std::make_shared<const std::vector<Ref<T>>>(Collect<T>(view));
        return *static_cast<const std::vector<Ref<T>>*>(known.get());
    }
    void InvalidateAll();

    // The language of the control's document, as it comes and goes. Null is no language.
    void AttachLanguage(const Ref<text::SyntaxLanguage>& newLanguage);
    void DetachLanguage();
    /// The control has told its listeners: services hear of all its views.
    void NotifyLanguageAttached();
    void NotifyLanguageDetached(const text::SyntaxLanguage& oldLanguage);

    void NotifyViewAttached(TextView& view);
    void NotifyViewDetached(TextView& view);

private:
    using Key = std::pair<const Type*, const TextView*>;

    std::shared_ptr<const void>& KnownServices(const Type& type, const TextView* view);
    static Ref<Object> ObjectOf(TextView* view);
    /// Of the control's document.
    Ref<Object> Outlining() const;
    std::vector<Ref<text::ServiceLocator>> OpenSessions(const TextView* view) const;

    template <class T>
    std::vector<Ref<T>> Collect(TextView* view) const {
        std::vector<Ref<T>> found;
        if (auto service = base::As<T>(Outlining())) found.push_back(std::move(service));
        if (auto service = base::As<T>(ObjectOf(view))) found.push_back(std::move(service));
        if (language) {
            for (auto& service : language->GetServices<T>()) found.push_back(std::move(service));
        }
        found = text::OrderableHelper::Sort(found);
        std::vector<Ref<T>> services;
        for (const auto& session : OpenSessions(view)) {
            if (auto service = session->GetService<T>()) services.push_back(std::move(service));
        }
        services.insert(services.end(), found.begin(), found.end());
        return services;
    }

    Corvanta& corvanta;
    Ref<text::SyntaxLanguage> language;
    std::map<Key, std::shared_ptr<const void>> knownServices;
    /// Set on the thread where a service has come or gone.
    std::atomic<bool> haveServicesChanged = false;
    Subscription serviceAdded;
    Subscription serviceRemoved;
};

}  // namespace veltramond::editor
