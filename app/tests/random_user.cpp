/*
 * Drives two editors that share one document with random but repeatable input, and checks after
 * each step that text, carets, rows and file still agree. The constructor builds the window and
 * loads a first file; Do then picks one weighted deed per step, lets the host come to rest and
 * runs CheckViews. The deeds draw their choices from one reseeded generator and write what they do
 * to the story, while Expect keeps the first fault found. Two texts are carried along for the
 * checks: savedText, which an unmodified document must equal, and firstText, to which undoing
 * everything must lead back.
 */
#include "app/tests/random_user.h"

#include "app/tests/colored_text.h"
#include "app/tests/language_samples.h"
#include "veltramond/base/description.h"
#include "veltramond/base/encoding.h"
#include "veltramond/base/files.h"
#include "veltramond/base/thread_pool.h"
#include "veltramond/base/unicode.h"
#include "veltramond/editor/outlining/outlining_manager.h"
#include "veltramond/editor/register_types.h"
#include "veltramond/editor/tests/actions_fixture.h"
#include "veltramond/editor/tests/steps_language.h"
#include "veltramond/editor/tests/text_view_fixture.h"
#include "veltramond/editor/view/selection/text_position_finder.h"
#include "veltramond/platform/drawing/canvas_bitmap.h"
#include "veltramond/platform/native/clipboard.h"
#include "veltramond/text/model/text_file.h"
#include "veltramond/text/model/undo_history.h"

#include <algorithm>
#include <cstdlib>
#include <gtest/gtest.h>
#include <map>
#include <thread>
#include <unistd.h>

namespace veltramond::app {

using namespace std::chrono_literals;
using base::Make;
using base::Ref;
using editor::Corvanta;
using platform::VirtualKey;

namespace {

// Holds no data: its presence on a range is what marks that range as collapsed.
struct HiddenText final : base::Object, editor::ICollapsedRegionTag {};
using HiddenTextTagger = editor::TestTagger<editor::ICollapsedRegionTag>;

// The address of the tag's type information serves as the key, so registering and looking up the
// service agree without a shared string.
base::Value HiddenTextKey() {
    return &base::TypeOf<editor::ICollapsedRegionTag>();
}

// Many pieces open or close a comment, string, bracket or tag. Drawn at random they mostly stand
// without their partner, so lexers and outlining meet unfinished constructs. The last two are
// single halves of a surrogate pair, which no valid text contains.
constexpr std::u16string_view Pieces[] = {
    u"x",
    u" ",
    u"    ",
    u"\t",
    u"word ",
    u"two words",
    u"\n",
    u"\r\n",
    u"\r",
    u"\n\n",
    u"\x2028",
    u"(",
    u")",
    u"[",
    u"]",
    u"{",
    u"}",
    u"{\n",
    u"\n}",
    u"\"",
    u"'",
    u"`",
    u"\\",
    u"/*",
    u"*/",
    u"//",
    u"#",
    u"--",
    u"<!--",
    u"-->",
    u"<a b=\"",
    u">",
    u"</",
    u"<?php ",
    u"?>",
    u"<%",
    u"%>",
    u"<<EOT\n",
    u"EOT\n",
    u"R\"x(",
    u")x\"",
    u"$(",
    u"${",
    u"end if",
    u"dim A as integer",
    // What there are popups for
    u"group A {\n task Bake(dough, minutes) {\n",
    u"Bake(a, ",
    u"ba",
    u"t",
    // Wide, narrow, joined, turned and broken
    u"\U0001F600",
    u"\U0001F469\u200D\U0001F469\u200D\U0001F467",
    u"\U0001F1E9\U0001F1EA",
    u"e\u0301\u0323",
    u"\u0301",
    u"\u200D",
    u"\u05E9\u05DC\u05D5\u05DD",
    u"\u0645\u0631\u062D\u0628\u0627 ",
    u"\u202E",
    u"\u200B",
    u"\u4E2D\u6587",
    u"\uFF21",
    u"\u00DF\u0130\u01C5",
    u"\u0E01\u0E33",
    u"\uFEFF",
    u"\uFFFD",
    std::u16string_view(u"\xD83D", 1),
    std::u16string_view(u"\xDE00", 1),
};

/// Each with a source of hidden text, and with lists, tips and snippets. They are shared, as in the program.
const Ref<text::SyntaxLanguage>& LanguageAt(size_t index) {
    // Loaded on first use and then kept, so the services below are registered once per index. The
    // index just past the built-in languages stands for plain text, which is why ChangeLanguage
    // draws from one more than their number.
    static std::map<size_t, Ref<text::SyntaxLanguage>> languages;
    auto& language = languages[index];
    if (!language) {
        auto all = BuiltInLanguage::All();
        language = index < all.size() ? all[index].Load() : text::SyntaxLanguage::PlainText();
        language->RegisterService(HiddenTextKey(),
                                  Make<text::CodeDocumentTaggerProvider<HiddenTextTagger>>(HiddenTextKey()));
        editor::steps::RegisterHelp(*language);
    }
    return language;
}

// The document's current language must have come from LanguageAt, since the provider is looked up
// there and used without a check. ShowCarets, which can be called at other times, asks for the
// service first.
Ref<HiddenTextTagger> HiddenTextOf(const Ref<editor::EditorDocument>& document) {
    auto provider = base::As<text::ICodeDocumentTaggerProvider>(document->Language()->GetService(HiddenTextKey()));
    return base::As<HiddenTextTagger>(provider->GetTagger(base::TypeOf<editor::ICollapsedRegionTag>(), document));
}

}  // namespace

// A deed's chance is its weight over the sum of the weights, which Do adds up itself, so a row can
// be added or reweighted without touching other code. Order matters for repeating a run: moving a
// row changes which deed a given seed and step lead to.
const RandomUser::Deed RandomUser::Deeds[] = {
    {60, &RandomUser::UseCommand},     {30, &RandomUser::Type},         {10, &RandomUser::PressKeys},
    {8, &RandomUser::Click},           {6, &RandomUser::Drag},          {3, &RandomUser::TurnWheel},
    {10, &RandomUser::SelectAnything}, {4, &RandomUser::UndoAndRedo},   {3, &RandomUser::Wait},
    {3, &RandomUser::ResizeWindow},    {8, &RandomUser::ChangeSetting}, {1, &RandomUser::SplitView},
    {2, &RandomUser::ChangeLanguage},  {4, &RandomUser::HideText},      {1, &RandomUser::ShowHiddenText},
    {1, &RandomUser::TakeEditorOut},   {2, &RandomUser::Save},          {1, &RandomUser::Load},
    {1, &RandomUser::LetOthersWrite},  {4, &RandomUser::ReplaceText},   {4, &RandomUser::CheckPicture},
    {10, &RandomUser::UsePopup},
};

// The order counts: the document needs its editors and file before ChangeLanguage and Load use
// them, and this first Load is the one that sets firstText. The three deeds called here also write
// to the story, which makes its first line the starting state.
RandomUser::RandomUser(unsigned seed, std::string& story)
    : seed(seed),
      random(seed),
      story(story),
      log([this](const std::u16string& line) { Expect(false, base::ToUtf8(line)); }) {
    editor::RegisterTypes();
    // Otherwise the first paste would depend on what was on the clipboard before, and the same
    // seed could run differently.
    platform::Clipboard::SetContent(nullptr);
    // The process number keeps test processes that run side by side from writing to each other's
    // file.
    path = std::filesystem::path(testing::TempDir()) / ("random" + std::to_string(getpid()) + ".txt");

    document = Make<editor::EditorDocument>();
    // UndoAndRedoEverything expects to get back to firstText, which works only if neither stack
    // drops old changes.
    document->UndoHistory().UndoStack().SetCapacity(-1);
    document->UndoHistory().RedoStack().SetCapacity(-1);
    grid = Make<platform::Grid>();
    for (int i = 0; i < 2; ++i) {
        editors[i] = Make<Corvanta>();
        editors[i]->SetDocument(document);
        grid->RowDefinitions().Add(Make<platform::RowDefinition>());
        platform::Grid::SetRow(*editors[i], i);
        grid->Children().Add(editors[i]);
        // Keeps carets out of hidden text however the selection came to change, which CheckCarets
        // relies on.
        selectionChanged[i] = editors[i]->ViewSelectionChanged().Subscribe(
            [this](auto&, const auto& arguments) { ShowCarets(arguments.view); });
    }
    file = Make<DocumentFile>(document, path, [](const FileQuestion&) { return base::CompletedTask(true); });
    host.SetContent(grid);
    ChangeLanguage();
    Load();
    ResizeWindow();
    editors[0]->Focus(platform::FocusState::Keyboard);
    host.RunUntilIdle();
    story += '\n';
}

RandomUser::~RandomUser() {
    // With an error code, remove does not throw when the file is missing; an exception leaving a
    // destructor would end the program.
    std::error_code error;
    std::filesystem::remove(path, error);
}

void RandomUser::Do(int step) {
    // Seeding from the seed and the step makes the numbers a step draws independent of how many
    // the earlier steps used. A changed deed thus does not shift the draws of the steps after it.
    std::seed_seq numbers{seed, static_cast<unsigned>(step)};
    random.seed(numbers);
    story += std::to_string(step);
    int sum = 0;
    for (const Deed& deed : Deeds) sum += deed.weight;
    // The weights are taken off one after the other until the rest is negative. A place of 95
    // becomes 35 after UseCommand (60), 5 after Type (30) and -5 after PressKeys (10), so
    // PressKeys runs. As the place is below the sum, the walk ends within the table.
    int place = Below(static_cast<size_t>(sum));
    const Deed* deed = Deeds;
    while ((place -= deed->weight) >= 0) ++deed;
    try {
        (this->*deed->run)();
        // The checks compare views with the document, so pending work has to be done first. This
        // stays inside the try, since that work can throw as well.
        host.RunUntilIdle();
        CheckViews();
    } catch (const std::exception& exception) {
        // An exception counts as a fault like a failed check, and the step's line in the story is
        // still finished.
        Expect(false, exception.what());
    }
    story += '\n';
}

// Meant for the end of a run: it goes back to the first text, forward again and back once more,
// and leaves the document at the first text.
void RandomUser::UndoAndRedoEverything() {
    auto& history = document->UndoHistory();
    document->SetIsReadOnly(false);
    std::u16string text = Text();
    int undone = 0;
    while (history.Undo()) ++undone;
    host.RunUntilIdle();
    CheckViews();
    Expect(!history.CanUndo(), "undo was refused");
    Expect(Text() == firstText, "undo does not lead to the first text");
    while (undone-- > 0) history.Redo();
    Expect(Text() == text, "redo does not lead to the last text");
    while (history.Redo()) continue;
    host.RunUntilIdle();
    CheckViews();
    while (history.Undo()) continue;
    Expect(Text() == firstText, "undo does not lead to the first text once more");
}

// What the user does

void RandomUser::Note(std::string_view what) {
    story.append(" ").append(what);
}

// Nine of twelve draws give a single piece; the others give a stretch of a sample, a long line or
// up to 19 pieces in a row. The result may be empty, and cutting a sample by units may split a
// surrogate pair.
std::u16string RandomUser::AnyText() {
    std::u16string text;
    switch (Below(12)) {
        case 0:  // from real files
            text = Unmark(AnyOf(Samples).marked);
            return text.substr(static_cast<size_t>(Below(text.size())), static_cast<size_t>(Below(200)));
        case 1:  // a long line
            // The same piece is repeated until 3000 units are reached, and then line breaks are
            // taken out to keep it one line. A piece made only of line breaks therefore leaves an
            // empty text.
            for (auto piece = AnyOf(Pieces); text.size() < 3000; text += piece) continue;
            std::erase_if(text, [](char16_t unit) { return unit == u'\n' || unit == u'\r'; });
            return text;
        case 2:
            for (int count = Below(20); count > 0; --count) text += AnyOf(Pieces);
            return text;
        default:
            return std::u16string(AnyOf(Pieces));
    }
}

void RandomUser::UseCommand() {
    static const auto commands = editor::AllCommands();
    const auto& command = AnyOf(commands);
    // Three times in four the command runs once, otherwise one to five times.
    int times = Below(4) ? 1 : 1 + Below(5);
    Note(base::ToUtf8(command->Key()) + (times > 1 ? " x" + std::to_string(times) : ""));
    while (times-- > 0) {
        // Asked anew before each repetition, as the command may have made itself impossible, for
        // instance by undoing the last change.
        if (command->CanExecute(View())) View().ExecuteEditAction(*command);
    }
}

// Short texts go through the host as typed input; longer ones replace the selection in one change,
// since typing thousands of letters would take too long. The story shows at most the first 100
// units.
void RandomUser::Type() {
    auto text = AnyText();
    Note("Type " + base::ToUtf8(text.substr(0, 100)));
    constexpr size_t MostLettersByHand = 40;
    if (text.size() > MostLettersByHand) {
        View().SetSelectedText(text);
    } else {
        host.Type(text);
    }
}

// Unlike UseCommand, which hands the command to the view, this sends the keys through the host, so
// whatever has the focus or handles keys first takes part.
void RandomUser::PressKeys() {
    const auto& binding = AnyOf(View().Corvanta().InputBindings());
    Note("Press the keys of " + base::ToUtf8(base::As<editor::EditActionBase>(binding.Command())->Key()));
    host.PressKey(binding.Key(), binding.Modifiers());
}

// Opens a popup in one of three ways, by a request, a snippet shortcut or typed letters, and then
// mixes keys with pieces of text. Tab stands twice among the keys and so comes up twice as often.
void RandomUser::UsePopup() {
    constexpr VirtualKey Keys[] = {VirtualKey::Tab,      VirtualKey::Tab,    VirtualKey::Enter, VirtualKey::Escape,
                                   VirtualKey::Up,       VirtualKey::Down,   VirtualKey::Back,  VirtualKey::Left,
                                   VirtualKey::PageDown, VirtualKey::PageUp, VirtualKey::Right};
    Note("Use a popup");
    static const Ref<editor::EditActionBase> requests[] = {
        editor::EditorCommands::RequestVessimarInsertSnippetSession(),
        editor::EditorCommands::RequestVessimarSurroundWithSession(),
        editor::EditorCommands::RequestVessimarCompletionSession(),
    };
    if (Below(2)) {
        const auto& request = AnyOf(requests);
        if (request->CanExecute(View())) View().ExecuteEditAction(*request);
    } else if (Below(2)) {
        // The shortcut of a snippet
        host.Type(u" t");
        // Typing the letter may have opened a list that would take the Tab for itself; Escape
        // closes it, so that Tab can reach the snippet.
        host.PressKey(VirtualKey::Escape);
        host.PressKey(VirtualKey::Tab);
    } else {
        host.Type(u" ba");
    }
    for (int count = 1 + Below(6); count > 0; --count) {
        if (Below(3) == 0) host.Type(std::u16string(AnyOf(Pieces)));
        host.PressKey(AnyOf(Keys));
        // Often left out on purpose, so that keys also arrive while a popup is still opening or
        // closing.
        if (Below(4) == 0) host.RunUntilIdle();
    }
}

// Goes slightly beyond the window: with a width of 800, draws from 0 to 999 give -2 to about 805,
// so the edges and the space outside are hit as well.
platform::Point RandomUser::AnyPlace() {
    auto bounds = host.Window().Bounds();
    return {bounds.width * Below(1000) / 990 - 2, bounds.height * Below(1000) / 990 - 2};
}

// The middle of the first selected character, taken from text area to view to window coordinates,
// as the pointer needs. The selection must not be empty, which Drag checks before calling.
platform::Point RandomUser::SelectedPlace() {
    auto first = View().Selection().PositionRange().NormalizedTextPositionRange().startPosition;
    auto place = View().GetCharacterBounds(first).rect.Center();
    return View().TransformToVisual(nullptr).Transform(View().TransformFromTextArea(place));
}

// Called in pairs: true presses a random set of modifiers and remembers them in heldKeys, false
// releases just those and forgets them. A second call with false does nothing. Without the
// release, the keys would stay down for the deeds that follow.
void RandomUser::HoldKeys(bool areDown) {
    if (areDown) {
        for (auto key : {VirtualKey::LeftControl, VirtualKey::LeftShift, VirtualKey::LeftMenu}) {
            if (Below(4) == 0) heldKeys.push_back(key);
        }
    }
    for (auto key : heldKeys) areDown ? host.KeyDown(key) : host.KeyUp(key);
    if (!areDown) heldKeys.clear();
}

void RandomUser::Click() {
    using platform::PointerUpdateKind;
    Note("Click");
    bool isRight = Below(5) == 0;
    int times = 1 + Below(4);
    HoldKeys(true);
    host.MovePointer(AnyPlace());
    while (times-- > 0) {
        host.PressPointer(isRight ? PointerUpdateKind::RightButtonPressed : PointerUpdateKind::LeftButtonPressed);
        host.ReleasePointer(isRight ? PointerUpdateKind::RightButtonReleased : PointerUpdateKind::LeftButtonReleased);
    }
    HoldKeys(false);
    // A click may have moved the focus to the other editor, so this records whether the second one
    // has it now.
    active = editors[1]->ActiveView()->HasFocus();
}

void RandomUser::Drag() {
    Note("Drag");
    bool isSelectedText = Below(2) && !View().Selection().IsZeroLength() && View().View();
    if (isSelectedText) Note("selected text");
    host.MovePointer(isSelectedText ? SelectedPlace() : AnyPlace());
    HoldKeys(true);
    host.PressPointer();
    for (int moves = 1 + Below(4); moves > 0; --moves) {
        host.MovePointer(AnyPlace());
        if (Below(2)) host.Advance(std::chrono::milliseconds(Below(300)));
    }
    // Half the time the modifiers go up before the button, so the drop sees other keys than the
    // drag did. The call after the release then finds nothing left to do.
    if (Below(2)) HoldKeys(false);
    host.ReleasePointer();
    HoldKeys(false);
}

void RandomUser::TurnWheel() {
    Note("Turn the wheel");
    host.MovePointer(AnyPlace());
    HoldKeys(true);
    // Steps of 120 from -480 to 480, including 0, a turn that goes nowhere.
    host.Wheel(120 * (Below(9) - 4), Below(4) == 0);
    HoldKeys(false);
}

void RandomUser::SelectAnything() {
    // The offset is first moved out of hidden text. One time in six each, line or character is
    // then pushed further, perhaps past the end of the line or document; the pushed position is
    // kept only if its offset is not hidden, otherwise the plain one is used.
    auto anyPosition = [&] {
        auto position = View().OffsetToPosition(View().CollapsedRegionManager()->GetVisibleOffset(AnyOffset(), false));
        auto further = position;
        if (Below(6) == 0) further.line += Below(5);
        if (Below(6) == 0) further.character += Below(20);
        int32_t offset = View().PositionToOffset(further);
        return View().CollapsedRegionManager()->GetVisibleOffset(offset, false) == offset ? further : position;
    };
    auto start = anyPosition();
    // Half the time both ends are the same, which gives a bare caret instead of a selection.
    auto end = Below(2) ? start : anyPosition();
    if (Below(3) == 0) {
        Note("Select a block");
        View().Selection().SelectRange({start, anyPosition()}, editor::SelectionModes::Block);
    } else if (Below(3) == 0) {
        Note("Add a selection");
        View().Selection().AddRange({start, end}, Below(2));
    } else {
        Note("Select");
        View().Selection().SelectRange({start, end}, editor::SelectionModes::ContinuousStream);
    }
}

void RandomUser::UndoAndRedo() {
    Note("Undo and redo");
    auto& history = document->UndoHistory();
    for (int count = Below(20); count > 0; --count) history.Undo();
    if (Below(2)) host.RunUntilIdle();
    for (int count = Below(20); count > 0; --count) history.Redo();
}

void RandomUser::Wait() {
    Note("Wait");
    host.Advance(std::chrono::milliseconds(Below(3000)));
}

void RandomUser::ResizeWindow() {
    constexpr platform::Size Sizes[] = {{300, 240}, {500, 400}, {800, 600}, {120, 300}, {400, 60}, {30, 30}, {1, 1}};
    Note("Resize the window");
    host.Resize(AnyOf(Sizes));
}

void RandomUser::ChangeSetting() {
    // Gathered once by reflection: properties the control declares itself, that can be set and are
    // booleans or enumerations. New ones are thus tried without a change here.
    static const auto settings = [] {
        std::vector<const base::PropertyDescription*> found;
        for (const auto* property : base::PropertiesOf(base::TypeOf<Corvanta>())) {
            bool hasAFewValues = property->type == &base::TypeOf<bool>() || property->type->IsEnumeration();
            // Whoever makes an editor of one line does not expect the other lines back.
            if (property->name == u"IsMultiLine") continue;
            if (property->componentType == &base::TypeOf<Corvanta>() && property->set && hasAFewValues)
                found.push_back(property);
        }
        return found;
    }();
    switch (Below(8)) {
        case 0:
            Note("Zoom");
            // From 0.1 to 4.0 in steps of a tenth.
            return editors[Below(2)]->SetZoomLevel(0.1 + Below(40) / 10.0);
        case 1:
            Note("Set the size of tabs");
            document->SetAutoConvertTabsToSpaces(Below(2));
            return document->SetTabSize(1 + Below(8));
        default:
            break;
    }
    const auto& property = *AnyOf(settings);
    auto& control = *editors[Below(2)];
    Note("Change " + base::ToUtf8(property.name));
    if (property.type == &base::TypeOf<bool>()) {
        // A boolean is flipped, so the deed always asks for a change; an enumeration may draw the
        // value it already has.
        property.set(control, !property.get(control).As<bool>());
    } else {
        property.set(control, base::ParseValue(*property.type, AnyOf(property.type->Members()).name));
    }
}

void RandomUser::SplitView() {
    Note("Split the view");
    editors[Below(2)]->SetHorizontalSplitPercentage(Below(5) / 4.0);
}

void RandomUser::ChangeLanguage() {
    auto index = static_cast<size_t>(Below(BuiltInLanguage::All().size() + 1));
    const auto& language = LanguageAt(index);
    Note("Write " + base::ToUtf8(language->Key()));
    document->SetLanguage(language);
}

void RandomUser::HideText() {
    int32_t start = AnyOffset();
    // Up to 10 or up to 500 units, cut off at the end of the document. With a length of 100, a
    // start of 95 and a draw of 9, the end is 100 rather than 105. A start at the very end leaves
    // an empty range, which is not added.
    int32_t end = std::min(start + 1 + Below(Below(2) ? 10 : 500), document->CurrentSnapshot()->Length());
    Note("Hide text");
    if (start < end) HiddenTextOf(document)->Add({document->CurrentSnapshot(), start, end}, Make<HiddenText>());
}

void RandomUser::ShowHiddenText() {
    Note("Show hidden text");
    HiddenTextOf(document)->Clear();
}

// Removes hidden ranges that have an end of the selection strictly inside them. For a range from 5
// to 10, a caret at 7 brings the text back, while carets at 5 or 10 leave it hidden. CheckCarets
// likewise accepts a caret at the start.
void RandomUser::ShowCarets(editor::EditorView& view) {
    if (!document->Language()->GetService(HiddenTextKey())) return;
    // What comes into view may change the selection.
    const auto& selected = view.Selection().Ranges();
    // Works on a copy, because removing a tag can change the selection while the loop is still
    // running.
    for (const auto& range : std::vector(selected.begin(), selected.end())) {
        for (const auto& position : {range.startPosition, range.endPosition}) {
            int32_t offset = view.PositionToOffset(position);
            HiddenTextOf(document)->RemoveAll([&](auto hidden) {
                // The range was recorded against the text of its time and has to be carried over
                // to the current one before offsets are compared.
                auto place = hidden.versionRange.Translate(document->CurrentSnapshot());
                return place.StartOffset() < offset && offset < place.EndOffset();
            });
        }
    }
}

void RandomUser::TakeEditorOut() {
    Note("Take an editor out");
    // Depending on turns, the editor comes back at once, after the host has come to rest without
    // it, or after a command has run as well. It returns as the first child but to its old place
    // on screen, since its grid row was set on the editor itself.
    auto editor = editors[Below(2)];
    if (!grid->Children().Remove(*editor)) return;
    int turns = Below(3);
    if (turns > 0) host.RunUntilIdle();
    if (turns > 1) UseCommand();
    grid->Children().Insert(0, editor);
}

template <class Result>
Result RandomUser::WorkUntil(const base::Task<Result>& task) {
    // Without a turn, nothing of this depends on the speed of the disk.
    for (int count = Below(4); count > 0 && !task.IsCompleted(); --count) UseCommand();
    // Waiting and running turns alternate, because parts of the task may have to continue on the
    // host's thread; only waiting could then block forever. The last Wait gives the result or
    // throws the task's exception, which Do reports.
    while (!task.IsCompleted()) {
        task.Wait(1ms);
        host.RunTurn();
    }
    return task.Wait();
}

void RandomUser::Save() {
    Note("Save,");
    if (document->IsReadOnly()) return;
    // Taken before saving, as the commands WorkUntil runs meanwhile may change the text. The file
    // may then rightly hold this text or the newest one, and savedText becomes whichever it holds.
    std::u16string former = Text();
    Expect(WorkUntil(file->SaveAsync()), "the file was not saved");
    // Halves of characters cannot be stored, and a mark in front says how the rest is.
    auto normalize = [](std::u16string_view text) {
        // A text of nothing but marks gives npos, which min turns into the full length, leaving an
        // empty text. The way through UTF-8 and back then treats lone surrogates alike on both
        // sides of the comparison.
        text.remove_prefix(std::min(text.find_first_not_of(u'\uFEFF'), text.size()));
        return base::FromUtf8(base::ToUtf8(text));
    };
    auto stored = text::ReadTextFile(path).text;
    std::u16string storedText = normalize(stored.ToString(0, stored.Length()));
    // Where a question had to be asked, the newest text goes into the file.
    savedText = storedText == normalize(former) ? former : Text();
    Expect(storedText == normalize(savedText), "the file holds another text");
}

void RandomUser::Load() {
    constexpr int CodePages[] = {1250, 1252, 932};
    const base::Encoding* encodings[] = {
        &base::Encoding::Utf8(),
        &base::Encoding::Utf8WithMark(),
        &base::Encoding::Utf16(),
        &base::Encoding::Utf16BigEndian(),
        base::Encoding::ForCodePage(AnyOf(CodePages)),
    };
    std::u16string text;
    if (Below(4)) text = Unmark(AnyOf(Samples).marked);
    for (int count = Below(10); count > 0; --count) text.insert(static_cast<size_t>(Below(text.size() + 1)), AnyText());
    if (Below(2)) {
        // Steps over the pair just made: in "a\nb" the break is found at 1, the text becomes
        // "a\r\nb" and the search goes on at 3. Stepping by one would find the same break again
        // and never end.
        for (size_t place = 0; (place = text.find(u'\n', place)) != text.npos; place += 2) text.insert(place, u"\r");
    }
    const auto* encoding = AnyOf(encodings);
    Note("Load a file in " + base::ToUtf8(encoding->Name()) + ",");
    base::WriteFileSafely(path, std::string(encoding->Mark()) + encoding->Encode(text));
    // Asked before loading, which changes the answer. Only the load into a file object without
    // text sets firstText; later loads have to be undone along with the other changes.
    bool canBeUndone = file->HasText();
    WorkUntil(file->LoadAsync());
    // Taken from the document and not from the text written above, because the chosen encoding may
    // be unable to hold some of its characters.
    savedText = Text();
    if (!canBeUndone) firstText = Text();
}

void RandomUser::LetOthersWrite() {
    Note("Let others write the file,");
    if (!file->HasText()) return;
    // Writes the end of the current text followed by something new, so the file shares a part with
    // the document but differs in front and behind.
    base::WriteFileSafely(path, base::ToUtf8(Text().substr(static_cast<size_t>(AnyOffset())) + AnyText()));
    WorkUntil(file->FollowAsync(true));
    // If the document still has changes of its own, savedText stays as it was; CheckViews does not
    // compare it until the document counts as unmodified.
    if (!document->IsModified()) savedText = Text();
}

// Changes the document directly instead of through a view, so both editors have to move their
// selections and rows along. The length is cut to what follows the start; a length of 0 makes it
// an insertion.
void RandomUser::ReplaceText() {
    int32_t start = AnyOffset();
    int32_t length = Below(4) ? std::min(Below(30), document->CurrentSnapshot()->Length() - start) : 0;
    Note("Replace text elsewhere");
    if (Below(10) == 0) {
        document->SetText(text::TextChangeTypes::TextReplacement, AnyText());
    } else {
        document->ReplaceText(text::TextChangeTypes::Custom, start, length, AnyText());
    }
}

// What must be true

void RandomUser::Expect(bool isTrue, std::string_view otherwise) {
    // Only the first fault is kept, as later ones are often its consequences. An empty message
    // would leave no trace, because an empty fault means none.
    if (!isTrue && fault.empty()) fault = otherwise;
}

// Both callers let the host come to rest first; before that, a view may rightly lag behind the
// document. A modified document may differ from savedText, an unmodified one may not.
void RandomUser::CheckViews() {
    Expect(document->IsModified() || Text() == savedText, "the text counts as saved, but the file holds another one");
    for (const auto& control : editors) {
        for (const auto& view : control->Views()) {
            Expect(view->CurrentSnapshot() == document->CurrentSnapshot(), "a view shows an old text");
            CheckCarets(*view);
            CheckRows(*view);
        }
    }
}

void RandomUser::CheckCarets(editor::EditorView& view) {
    // A block may have its corners beyond the ends of lines, so these rules do not hold for it.
    if (view.Selection().Mode() == editor::SelectionModes::Block) return;
    const Corvanta& control = view.Corvanta();
    for (const auto& range : view.Selection().Ranges()) {
        for (const auto& position : {range.startPosition, range.endPosition}) {
            int32_t offset = view.PositionToOffset(position);
            auto hidden = view.CollapsedRegionManager()->GetCollapsedRange(offset);
            bool isBelowText = view.IsVirtualLine(position);
            // Outside virtual space a position must survive the way to an offset and back. On a
            // line of 5 characters, character 8 gives the offset of the line's end, which comes
            // back as 5, so it is a fault unless virtual space is switched on.
            bool mayBeThere = isBelowText
                                  ? control.IsVirtualSpaceAtDocumentEndEnabled()
                                  : control.IsVirtualSpaceAtLineEndEnabled() || view.OffsetToPosition(offset) == position;
            std::string place = std::to_string(position.line) + ":" + std::to_string(position.character);
            Expect(mayBeThere, "a caret stands outside the text, at " + place);
            Expect(!editor::TextPositionFinder::IsWithinCharacter(*view.CurrentSnapshot(), offset),
                   "a caret stands within a character, at " + place);
            Expect(hidden.IsDeleted() || hidden.startOffset == offset, "a caret stands in hidden text, at " + place + ", " +
                                                                           std::to_string(offset - hidden.startOffset) +
                                                                           " of " + std::to_string(hidden.Length()));
        }
    }
}

// Rows must join without a gap: if one ends at offset 10 with its line break, the next has to
// start at 10.
void RandomUser::CheckRows(editor::EditorView& view) {
    const editor::ITextViewLine* former = nullptr;
    for (const auto& line : view.VisibleViewLines()) {
        Expect(line->Snapshot() == view.CurrentSnapshot(), "a row shows an old text");
        Expect(!former || former->EndOffsetIncludingLineTerminator() == line->StartOffset(), "a row is missing");
        former = line.get();
    }
}

// Compares what many small updates have left on screen with what is drawn after the views had to
// start afresh. Differences point to a row that was not redrawn.
void RandomUser::CheckPicture() {
    Note("Look");
    // With the pointer outside, time passed and popups closed, neither hover effects, fading nor
    // lists get into just one of the two pictures.
    host.MovePointer({-1, -1});
    host.Advance(5s);
    for (const auto& control : editors) control->Vessimar().CloseAllSessions();
    UnfoldAll();
    auto shown = LookAtTexts();
    TakePicture("shown.png");
    auto language = document->Language();
    // Read before the language is changed and added again afterwards, so that both pictures hide
    // the same text.
    auto hiddenTexts = HiddenTextOf(document)->TagRanges();
    // Setting the same language again might count as no change, so another one goes in between. It
    // lacks the hidden text service, a case ShowCarets has to allow for.
    document->SetLanguage(Make<text::SyntaxLanguage>(u"Other"));
    document->SetLanguage(language);
    for (auto& hidden : hiddenTexts) {
        HiddenTextOf(document)->Add(hidden.versionRange.Translate(document->CurrentSnapshot()), hidden.tag);
    }
    UnfoldAll();
    TakePicture("fresh.png");
    auto isSame = [](const Look& left, const Look& right) {
        // Scroll bars know only the lines that somebody has seen: where one has come or gone, other rows are in view.
        if (left.area != right.area) return true;
        // Averages of a cell may differ by less than 10 per colour channel, which lets slightly
        // different letter edges pass.
        auto isSameColor = [](double one, double other) { return std::abs(one - other) < 10; };
        return std::ranges::equal(left.colors, right.colors, isSameColor);
    };
    Expect(std::ranges::equal(shown, LookAtTexts(), isSame), "the window shows something else than a fresh one");
}

void RandomUser::WaitForBackground() {
    // What has been found is shown, which may lead to another search.
    for (int round = 0; round < 3; ++round) {
        base::WaitForThreadPool();
        host.RunUntilIdle();
    }
}

// Waits before expanding so that the regions have been found, and afterwards because the lines
// brought into view may start new background work.
void RandomUser::UnfoldAll() {
    // Regions are found in the background, and come as their language wants them.
    WaitForBackground();
    if (document->OutliningManager()) document->OutliningManager()->ExpandAllOutlining();
    WaitForBackground();
}

void RandomUser::TakePicture(const char* name) {
    // Pictures are written only when the environment names a folder; the comparison itself does
    // not need them.
    if (const char* folder = std::getenv("RANDOM_USER_PICTURES")) host.SavePicture(std::string(folder) + "/" + name);
}

// Gives each visible view its text area and the average colour of each cell of 16 by 16 pixels in
// it, three numbers per cell.
std::vector<RandomUser::Look> RandomUser::LookAtTexts() {
    // The same letter may be drawn with other shades at its edges.
    constexpr int CellSize = 16;
    const platform::CanvasBitmap& picture = host.Picture();
    std::vector<Look> looks;
    for (const auto& control : editors) {
        for (const auto& view : control->Views()) {
            if (!view->View()) continue;
            auto toWindow = view->TransformToVisual(nullptr);
            auto area = toWindow.TransformBounds(view->TextAreaViewportBounds());
            // Scroll bars may lie over the text.
            constexpr double ScrollBar = 16;
            auto bounds = toWindow.TransformBounds({0, 0, view->RenderSize().width, view->RenderSize().height});
            // Cut back by the width of a scroll bar, and never below 0 when the view is smaller
            // than that. CheckPicture compares this narrowed area.
            area.width = std::max(0.0, std::min(area.Right(), bounds.Right() - ScrollBar) - area.x);
            area.height = std::max(0.0, std::min(area.Bottom(), bounds.Bottom() - ScrollBar) - area.y);
            int left = std::max(0, static_cast<int>(area.x)), top = std::max(0, static_cast<int>(area.y));
            int right = std::min(picture.PixelWidth(), static_cast<int>(area.Right()));
            int bottom = std::min(picture.PixelHeight(), static_cast<int>(area.Bottom()));
            // One more than the whole cells, so that a rest has room: 40 pixels give 3 columns,
            // the last only 8 wide. For 32 pixels the third column simply stays 0.
            int columns = std::max(0, right - left) / CellSize + 1, rows = std::max(0, bottom - top) / CellSize + 1;
            std::vector<double> cells(static_cast<size_t>(3 * columns * rows));
            for (int y = top; y < bottom; ++y) {
                for (int x = left; x < right; ++x) {
                    auto color = picture.PixelAt(x, y);
                    // Cells lie row by row. With 3 columns, the pixel 35 to the right and 20 down
                    // belongs to column 2 of row 1, which is cell 5 and starts at index 15.
                    double* cell = &cells[static_cast<size_t>(3 * ((y - top) / CellSize * columns + (x - left) / CellSize))];
                    // Divides by the full cell even at the edges, where fewer pixels add up. Those
                    // averages come out too dark, but equally so in both pictures.
                    cell[0] += color.r / double(CellSize * CellSize);
                    cell[1] += color.g / double(CellSize * CellSize);
                    cell[2] += color.b / double(CellSize * CellSize);
                }
            }
            looks.push_back({area, std::move(cells)});
        }
    }
    return looks;
}

}  // namespace veltramond::app
