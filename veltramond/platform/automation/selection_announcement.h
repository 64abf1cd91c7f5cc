#pragma once

namespace veltramond::platform {

class Selector;

/// Assistive programs follow the focus. Where it stays in a text while keys go through a list of suggestions, this leads
/// them to the selected one.
void AnnounceSelectedItem(const Selector& list);

}  // namespace veltramond::platform
