/*
 * Describes the board's element types and adds its theme library, after the types of the ui
 * library, and hands RegisterTypes to a static LinkedLibrary.
 */
#include "veltramond/taskboard/register_types.h"

#include "veltramond/base/description.h"
#include "veltramond/platform/markup/theme.h"
#include "veltramond/platform/register_types.h"
#include "veltramond/taskboard/task_board.h"
#include "veltramond/taskboard/task_card.h"
#include "veltramond/taskboard/task_card_panel.h"
#include "veltramond/taskboard/task_column.h"
#include "veltramond/taskboard/task_column_panel.h"
#include "veltramond/ui/register_types.h"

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
    // A local static is initialized once, even if several threads come at the same time; later
    // calls change nothing.
    [[maybe_unused]] static const bool isRegistered = RegisterAll();
}

static const platform::LinkedLibrary linked(RegisterTypes);

}  // namespace veltramond::taskboard
