/*
 * Registers the taskboard's types and theme once, after those of the ui library, however often
 * registration is asked for.
 */
#include "taskboard/register_types.h"

#include "base/description.h"
#include "platform/markup/theme.h"
#include "platform/register_types.h"
#include "taskboard/task_board.h"
#include "taskboard/task_card.h"
#include "taskboard/task_card_panel.h"
#include "taskboard/task_column.h"
#include "taskboard/task_column_panel.h"
#include "ui/register_types.h"

namespace veltramond::taskboard {
namespace {

bool RegisterAll() {
    ui::RegisterTypes();
    base::DescribeAll<TaskBoard, TaskBoardPanel, TaskCard, TaskCardPanel, TaskColumn, TaskColumnPanel>(u"taskboard");
    platform::Theme::AddLibrary("taskboard");
    return true;
}

}  // namespace

void RegisterTypes() {
    // A static local is initialized on the first call only, even with several threads; the
    // returned true merely gives it a value.
    [[maybe_unused]] static const bool isRegistered = RegisterAll();
}

// This hands the function over during static initialization, without any call from the program.
static const platform::LinkedLibrary linked(RegisterTypes);

}  // namespace veltramond::taskboard
