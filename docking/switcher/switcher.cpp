/*
 * Holds the open flag, false at first, and closes by clearing it.
 */
#include "docking/switcher/switcher.h"

namespace veltramond::docking {

DEFINE_PROPERTY(SwitcherBase, IsOpen, false)

void SwitcherBase::Close() {
    SetIsOpen(false);
}

}  // namespace veltramond::docking
