#pragma once

#include "veltramond/base/atomic_ref.h"
#include "veltramond/base/event.h"
#include "veltramond/base/value.h"
#include "veltramond/text/model/change_event_args.h"

#include <algorithm>
#include <mutex>
#include <type_traits>
#include <vector>

namespace veltramond::text {

/// Services by type: `locator.RegisterService<ILineCommenter>(commenter)`, then `locator.GetService<ILineCommenter>()`.
/// There is one service per type, and no service means that the feature is not offered. Any thread may register and ask;
/// readers see a constant copy and wait for nobody.
class ServiceLocator : public base::Object {
    CLASS(ServiceLocator, base::Object)
public:
    using ServiceEventArgs = CollectionChangeEventArgs<base::Ref<base::Object>>;
    using ServiceEvent = base::Event<ServiceLocator&, const ServiceEventArgs&>;

    template <class T>
    base::Ref<T> GetService() const {
        return base::As<T>(GetService(TypeKey<T>()));
    }
    /// A service that was already there under the type is replaced. The locator itself may be one of its services: it does
    /// not keep itself alive by that.
    template <class T>
    void RegisterService(std::type_identity_t<base::Ref<T>> service) {
        RegisterService(TypeKey<T>(), base::As<base::Object>(service));
    }
    template <class T>
    void UnregisterService() {
        UnregisterService(TypeKey<T>());
    }

    /// The same with keys of the caller's own making.
    base::Ref<base::Object> GetService(const base::Value& serviceType) const;
    void RegisterService(const base::Value& serviceType, base::Ref<base::Object> service);
    void UnregisterService(const base::Value& serviceType);

    std::vector<base::Value> GetAllServiceTypes() const;

    /// Every service that is a T, each once: first the one registered as T, then the others in order of registration.
    template <class T>
    std::vector<base::Ref<T>> GetServices() const {
        std::vector<base::Ref<T>> found;
        auto add = [&found](const base::Ref<base::Object>& service) {
            auto typed = base::As<T>(service);
            if (typed && std::find(found.begin(), found.end(), typed) == found.end()) found.push_back(std::move(typed));
        };
        add(GetService(TypeKey<T>()));
        for (const auto& service : GetAllServices()) add(service);
        return found;
    }

    ServiceEvent& ServiceAdded() { return serviceAdded; }
    ServiceEvent& ServiceRemoved() { return serviceRemoved; }

protected:
    ServiceLocator() = default;

private:
    struct Entry {
        base::Value type;
        /// Null for the locator itself.
        base::Ref<base::Object> service;
    };
    using Entries = std::vector<Entry>;

    template <class T>
    static base::Value TypeKey() {
        return &base::TypeOf<T>();
    }
    base::Ref<base::Object> ServiceOf(const Entry& entry) const;
    std::vector<base::Ref<base::Object>> GetAllServices() const;

    std::mutex changing;
    base::AtomicRef<const Entries> entries{std::make_shared<const Entries>()};
    ServiceEvent serviceAdded;
    ServiceEvent serviceRemoved;
};

}  // namespace veltramond::text
