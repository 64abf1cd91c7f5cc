/*
 * The services live in a constant list that is replaced as a whole: a writer copies it under the
 * mutex, changes the copy and stores it, while readers load the current list without the mutex.
 * Events are raised after the mutex is released, so a handler may register or unregister services
 * itself. An entry with a null service stands for the locator, and ServiceOf turns it back into a
 * reference.
 */
#include "veltramond/text/model/service_locator.h"

#include "veltramond/base/errors.h"

namespace veltramond::text {

base::Ref<base::Object> ServiceLocator::ServiceOf(const Entry& entry) const {
    return entry.service ? entry.service : RefTo<base::Object>(const_cast<ServiceLocator*>(this));
}

base::Ref<base::Object> ServiceLocator::GetService(const base::Value& serviceType) const {
    auto current = entries.Load();
    auto entry = std::ranges::find(*current, serviceType, &Entry::type);
    return entry == current->end() ? nullptr : ServiceOf(*entry);
}

void ServiceLocator::RegisterService(const base::Value& serviceType, base::Ref<base::Object> service) {
    if (serviceType.IsNull()) throw base::ArgumentNullException(u"serviceType");
    if (!service) throw base::ArgumentNullException(u"service");

    base::Ref<base::Object> replaced;
    {
        // Covers load, copy and store together. Otherwise two writers could start from the same
        // list, and the later store would lose the other's change.
        std::lock_guard guard(changing);
        auto next = std::make_shared<Entries>(*entries.Load());
        auto entry = std::ranges::find(*next, serviceType, &Entry::type);
        if (entry != next->end()) {
            replaced = ServiceOf(*entry);
            // Erasing and appending, rather than overwriting, moves a replaced type to the end of
            // the registration order.
            next->erase(entry);
        }
        next->push_back({serviceType, service.get() == this ? nullptr : service});
        entries.Store(std::move(next));
    }
    // The new list is already stored, so a handler of the removal that asks for the type finds the
    // new service.
    if (replaced) serviceRemoved.RaiseToAll(*this, {-1, std::move(replaced)});
    serviceAdded.RaiseToAll(*this, {-1, std::move(service)});
}

void ServiceLocator::UnregisterService(const base::Value& serviceType) {
    base::Ref<base::Object> removed;
    {
        std::lock_guard guard(changing);
        auto next = std::make_shared<Entries>(*entries.Load());
        auto entry = std::ranges::find(*next, serviceType, &Entry::type);
        // An unknown type raises no event, and the unused copy is dropped.
        if (entry == next->end()) return;
        removed = ServiceOf(*entry);
        next->erase(entry);
        entries.Store(std::move(next));
    }
    serviceRemoved.RaiseToAll(*this, {-1, std::move(removed)});
}

std::vector<base::Value> ServiceLocator::GetAllServiceTypes() const {
    std::vector<base::Value> types;
    auto current = entries.Load();  // outlives the loop, whoever changes the entries meanwhile
    for (const auto& entry : *current) types.push_back(entry.type);
    return types;
}

std::vector<base::Ref<base::Object>> ServiceLocator::GetAllServices() const {
    std::vector<base::Ref<base::Object>> services;
    auto current = entries.Load();
    for (const auto& entry : *current) services.push_back(ServiceOf(entry));
    return services;
}

}  // namespace veltramond::text
