#pragma once

class QWindow;

namespace veltramond::platform {

class Window;

/// Shows the automation peers of a window to the desktop's screen readers, and tells these what happens. Nothing is made
/// before one of them asks.
void PresentToAssistants(QWindow& system, Window& window);

}  // namespace veltramond::platform
