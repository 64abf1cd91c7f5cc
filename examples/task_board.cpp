// What is to be done, on cards that one drags from column to column.
//
//     example_task_board

#include "veltramond/taskboard/task_board.h"

#include "veltramond/platform/elements/grid.h"
#include "veltramond/platform/elements/text_block.h"
#include "veltramond/platform/markup/markup.h"
#include "veltramond/platform/native/main_window.h"
#include "veltramond/taskboard/task_card.h"
#include "veltramond/taskboard/task_column.h"

using namespace veltramond;

constexpr auto Page = R"(
<Grid xmlns='platform' xmlns:x='markup' xmlns:t='taskboard' Margin='24'>
  <Grid.RowDefinitions><RowDefinition/><RowDefinition Height='Auto'/></Grid.RowDefinitions>

  <t:TaskBoard>
    <t:TaskColumn Header='To do'>
      <t:TaskCard Content='Buy green tea'/>
      <t:TaskCard Content='Paint the door, and tell the neighbours that it is wet'/>
    </t:TaskColumn>
    <t:TaskColumn Header='Doing'><t:TaskCard Content='Print the labels'/></t:TaskColumn>
    <t:TaskColumn Header='Done'/>
  </t:TaskBoard>
  <TextBlock x:Name='News' Grid.Row='1' Margin='0,16,0,0' Text='Drag a card.'/>
</Grid>)";

int main() {
    platform::MainWindow window(u"Tasks", {860, 420});
    auto page = platform::Markup::Build<platform::Grid>(Page);
    auto board = base::As<taskboard::TaskBoard>(page->Children()[0]);
    auto news = base::As<platform::TextBlock>(page->Children()[1]);
    auto dropped = board->CardDropped().Subscribe([&](auto&, const taskboard::TaskCardEventArgs& drop) {
        if (drop.cancel) return;  // it is where it was
        news->SetText(drop.card->Content().As<std::u16string>() + u": " + drop.targetColumn->Header().As<std::u16string>());
    });
    return window.Run(page);
}
