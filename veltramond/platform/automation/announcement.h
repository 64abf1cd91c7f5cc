#pragma once

#include "veltramond/base/event.h"

#include <string>

namespace veltramond::platform {

class UIElement;
class Window;

/// Has screen readers say a text while the focus stays where it is: what a status bar shows, a search without a match.
/// Each call is heard, also of the same text again.
void Announce(const UIElement& place, const std::u16string& text);

/// For whoever shows the program to assistive programs.
base::Event<Window&, const std::u16string&>& Announced();

}  // namespace veltramond::platform
