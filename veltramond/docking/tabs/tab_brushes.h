#pragma once

/// Calls a macro with the name of each brush that a tab has for a state of its own. One that is missing is taken from the
/// state without "Preview", and at last from the tab's own colours.
#define TAB_STATE_BRUSHES(BRUSH)                 \
    TAB_BRUSHES_OF(BRUSH, ActiveSelected)        \
    TAB_BRUSHES_OF(BRUSH, InactiveSelected)      \
    TAB_BRUSHES_OF(BRUSH, PointerOver)           \
    TAB_BRUSHES_OF(BRUSH, Preview)               \
    TAB_BRUSHES_OF(BRUSH, PreviewActiveSelected) \
    TAB_BRUSHES_OF(BRUSH, PreviewPointerOver)

#define TAB_BRUSHES_OF(BRUSH, State) \
    BRUSH(Background##State)         \
    BRUSH(BorderBrush##State)        \
    BRUSH(Foreground##State)
