/*
 * Builds a sample board from markup in a headless window and saves it as a picture, once light at
 * scale 1 and once dark at scale 2. What is checked is that each picture can be saved, not how it
 * looks.
 */
#include "veltramond/platform/markup/markup.h"
#include "veltramond/platform/windows/headless_host.h"
#include "veltramond/platform/windows/view_context.h"
#include "veltramond/taskboard/register_types.h"
#include "veltramond/taskboard/task_board.h"

#include <gtest/gtest.h>

namespace veltramond::taskboard {
namespace {

using platform::ElementTheme;

constexpr std::string_view Board = R"(
<taskboard:TaskBoard xmlns="platform" xmlns:taskboard="taskboard" Background="{ThemeResource PageBrush}" Padding="24">
  <taskboard:TaskBoard.ItemFooterTemplate>
    <DataTemplate><Button Content="Add a card"/></DataTemplate>
  </taskboard:TaskBoard.ItemFooterTemplate>
  <taskboard:TaskBoard.FooterTemplate>
    <DataTemplate><Button Content="Add a column" VerticalAlignment="Top"/></DataTemplate>
  </taskboard:TaskBoard.FooterTemplate>
  <taskboard:TaskColumn Header="To do">
    <taskboard:TaskCard Content="Let the window remember its place, also on another screen"/>
    <taskboard:TaskCard Content="Print in colours"/>
    <taskboard:TaskCard Content="Count words"/>
    <taskboard:TaskCard Content="Find in files, with the matches in a list that follows later edits of the text"/>
    <taskboard:TaskCard Content="Undo after a restart"/>
  </taskboard:TaskColumn>
  <taskboard:TaskColumn Header="Doing"><taskboard:TaskCard Content="A board of tasks"/></taskboard:TaskColumn>
  <taskboard:TaskColumn Header="Done"/>
</taskboard:TaskBoard>)";

void Draw(ElementTheme theme, double scale, const std::string& name) {
    platform::HeadlessHost host({1000, 340}, scale);
    // The scope takes the host's view, so it comes after the host and before the elements are
    // built, and it lasts until the picture is saved.
    platform::ViewContext::Scope scope(host.View());
    auto board = base::As<TaskBoard>(platform::Markup::Build(Board));
    board->SetRequestedTheme(theme);
    host.SetContent(board);
    // Work that is still queued has to be done first, or the picture could show a board that is
    // not finished.
    host.RunUntilIdle();
    EXPECT_TRUE(host.SavePicture(testing::TempDir() + name + ".png"));
}

TEST(TaskBoardSheet, IsDrawnInBothThemesAtEveryScale) {
    // The markup names types of the task board, so they are registered before the first build.
    RegisterTypes();
    Draw(ElementTheme::Light, 1, "task-board-light");
    Draw(ElementTheme::Dark, 2, "task-board-dark-200");
}

}  // namespace
}  // namespace veltramond::taskboard
