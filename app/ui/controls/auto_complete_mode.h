#pragma once

namespace veltramond::app {

/// What the command box offers. The user leads it to one of the first four by what they type.
enum class AutoCompleteMode { GoToFile, Command, Help, GoToLine, FileType, LineEnd, CharacterEncoding };

}  // namespace veltramond::app
