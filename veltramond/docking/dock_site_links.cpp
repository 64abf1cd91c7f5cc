/*
 * Keeps the links between dock sites mutual: linking or unlinking on one site repeats the call on
 * the other, until there is nothing left to change. The links are weak, so they keep no site
 * alive. Expired ones are swept at the next link or unlink, and LinkedDockSites skips them until
 * then.
 */
#include "veltramond/docking/dock_site.h"

#include <algorithm>

namespace veltramond::docking {

static auto IsTo(const DockSite& dockSite) {
    return [&dockSite](const WeakRef<DockSite>& link) { return link.lock().get() == &dockSite; };
}

static auto isDead = [](const WeakRef<DockSite>& link) { return link.expired(); };

void DockSite::LinkDockSite(const Ref<docking::DockSite>& dockSite) {
    if (!dockSite) throw base::ArgumentNullException(u"dockSite");
    std::erase_if(linkedDockSites, isDead);
    if (dockSite.get() == this || IsLinkedDockSite(*dockSite)) return;
    // Stored before the call back: when A links B, B's own call to A finds B already listed and
    // returns.
    linkedDockSites.push_back(dockSite);
    dockSite->LinkDockSite(RefTo(this));
}

void DockSite::UnlinkDockSite(const Ref<docking::DockSite>& dockSite) {
    if (!dockSite) throw base::ArgumentNullException(u"dockSite");
    std::erase_if(linkedDockSites, isDead);
    // A site without the link erases nothing and calls no further, which ends the exchange.
    if (std::erase_if(linkedDockSites, IsTo(*dockSite)) > 0) dockSite->UnlinkDockSite(RefTo(this));
}

std::vector<Ref<docking::DockSite>> DockSite::LinkedDockSites() const {
    std::vector<Ref<docking::DockSite>> dockSites;
    for (const auto& link : linkedDockSites) {
        if (auto dockSite = link.lock()) dockSites.push_back(dockSite);
    }
    return dockSites;
}

bool DockSite::IsLinkedDockSite(const docking::DockSite& dockSite) const {
    return std::ranges::any_of(linkedDockSites, IsTo(dockSite));
}

/// Links of links do not count.
std::vector<Ref<docking::DockHost>> DockSite::AllLinkedDockHosts() const {
    auto dockHosts = AllDockHosts();
    for (const auto& dockSite : LinkedDockSites()) {
        auto linked = dockSite->AllDockHosts();
        dockHosts.insert(dockHosts.end(), linked.begin(), linked.end());
    }
    return dockHosts;
}

}  // namespace veltramond::docking
