/*
 * Types, clicks and presses random keys in a property grid while its three objects change, both
 * between inputs and from within the grid's own events. Listeners may cancel an edit, alter the
 * data or throw, and the loop goes on after a throw during input. Once the host is idle, each row
 * with both a model and a container must belong to its node, and an editable text box must show
 * the model's value unless it has focus.
 */
#include "veltramond/grids/tests/property_grid_fixture.h"
#include "veltramond/grids/tests/random_seeds.h"
#include "veltramond/platform/controls/text_box.h"
#include "veltramond/platform/input/focus_manager.h"

#include <random>

namespace veltramond::grids {
namespace {

/// Somebody edits while the objects change, and while listeners refuse, fail or show something else.
class RandomGrid : public Grid, public testing::WithParamInterface<int> {
protected:
    int Number(int limit) { return std::uniform_int_distribution(0, limit - 1)(random); }
    Ref<Options> Any() { return all[Number(3)]; }
    // Each object is in with a chance of one half, so the grid may also be given an empty list.
    // The objects left out stay alive in all and can still be changed.
    void ShowSome() {
        using List = base::ObservableCollection<Value>;
        std::vector<Value> some;
        for (const auto& object : all) {
            if (Number(2) == 0) some.push_back(Value(object));
        }
        grid->SetDataObjects(Make<List>(some));
    }
    void Meddle() {
        auto object = Any();
        int action = Number(8);
        // Titles are only t, tx or txx, so a new one often equals the old.
        if (action == 0) object->SetTitle(u"t" + std::u16string(Number(3), u'x'));
        if (action == 1) object->SetTabSize(1 + Number(9));
        if (action == 2) object->words->Add(u"w");
        if (action == 3 && object->words->Count() > 0) object->words->RemoveAt(Number(object->words->Count()));
        if (action == 4) object->words->Clear();
        if (action == 5) ShowSome();
        if (action == 6) grid->SetIsCategorized(Number(2) == 0);
        if (action == 7) throw base::InvalidOperationException(u"a listener");
    }

    std::mt19937 random{static_cast<unsigned>(GetParam())};
    const std::vector<Ref<Options>> all{Make<Options>(), Make<Options>(), Make<Options>()};
};

TEST_P(RandomGrid, ShowsWhatTheObjectsSay) {
    grid->SetCollectionPropertyDisplayMode(CollectionPropertyDisplayMode::EditableInline);
    grid->SetArePropertiesAutoExpanded(GetParam() % 2 == 0);
    ShowSome();
    auto listen = [&](auto& event) {
        return event.Subscribe([&](auto&, auto& arguments) {
            // Cancel is set before Meddle runs, so a refusal stands even when Meddle throws.
            arguments.cancel = Number(4) == 0;
            if (Number(4) == 0) Meddle();
        });
    };
    Subscription listening[] = {listen(grid->PropertyValueChanging()), listen(grid->PropertyValueChanged()),
                                listen(grid->ChildPropertyAdding()), listen(grid->ChildPropertyRemoving()),
                                listen(grid->ChildPropertyRemoved())};
    const VirtualKey keys[] = {VirtualKey::Up,    VirtualKey::Down, VirtualKey::Left,   VirtualKey::Right, VirtualKey::Tab,
                               VirtualKey::Enter, VirtualKey::Tab,  VirtualKey::Escape, VirtualKey::Space, VirtualKey::End};
    for (int step = 0; step < 150 && !HasFailure(); ++step) {
        int action = Number(10);
        SCOPED_TRACE("seed " + std::to_string(GetParam()) + ", step " + std::to_string(step) + ", action " +
                     std::to_string(action));
        // A throw cuts short only this step's input. The checks below still run, so the grid must
        // be consistent even after an interrupted event.
        try {
            if (action <= 3) host.PressKey(keys[Number(std::size(keys))]);
            if (action == 4) host.Type(Number(2) ? u"3" : u"x");
            if (action <= 7 && action > 4) host.Click({Number(400) + 0.0, Number(330) + 0.0});
            if (action == 8) Meddle();
            if (action == 9) grid->SetIsReadOnly(Number(4) == 0);
        } catch (const base::InvalidOperationException&) {
        }
        host.RunUntilIdle();
        auto focused = platform::FocusManager::GetFocusedElement();
        auto& rows = grid->VisibleItems();
        for (int i = 0; i < rows.Count(); ++i) {
            auto model = base::As<PropertyModelBase>(rows[i].Object());
            auto row = base::As<PropertyGridItem>(grid->ContainerFromIndex(i));
            if (!model || !row) continue;
            ASSERT_EQ(row->TreeNode(), rows.NodeAt(i));
            ASSERT_EQ(model->Host(), grid);
            ASSERT_FALSE(model->HasLeft());
            auto box = VisualTreeHelper::GetDescendant<platform::TextBox>(*row);
            // A focused box may hold text that is not committed yet, so it is not compared.
            if (!box || box == focused || !model->IsTextEditable()) continue;
            ASSERT_EQ(box->Text(), model->ValueAsString().value_or(u"")) << base::ToUtf8(model->Name());
        }
    }
}

// Without the environment settings the seeds are 1 to 10, half of which expand properties
// automatically.
INSTANTIATE_TEST_SUITE_P(Seeds, RandomGrid, Seeds(10));

}  // namespace
}  // namespace veltramond::grids
