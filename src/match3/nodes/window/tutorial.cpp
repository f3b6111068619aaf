// Script functions for tutorials on a level's board: they show a move, allow nothing else, leave some cells bright, and
// wait for the player.
#include "tutorials/tutorial.h"

#include <string>
#include <tuple>

#include "common/g.h"
#include "common/l.h"
#include "core/text/format.h"
#include "match3/mode/new_boosters.h"
#include "match3/nodes/window/window_natives.h"
#include "match3/sim/board/field.h"
#include "match3/sim/sim.h"
#include "match3/view/panels/ui_booster_presentation.h"
#include "match3/view/panels/ui_instant_boosters.h"
#include "match3/view/ui_cell_objects.h"
#include "match3/view/ui_chip.h"
#include "match3/view/ui_m3.h"
#include "match3/view/ui_m3_hint.h"
#include "records/progression/tutorials.h"
#include "save/configs.h"
#include "tutorials/contextual_tutorials.h"
#include "ui/dialogs/ui_tutorial_bubble.h"
#include "ui/ui.h"

namespace game {
namespace {

UIM3* Script_TutorialGetUIM3() {
  return UI::Find<UIM3>();
}

// The board is about to move on, and what lies on it stays behind.
bool LeavesItsZone(const M3Sim& m3) {
  const M3Field& field = *m3.field;
  const bool has_next = field.HasNextZone() || (field.goals.IsAllComplete() && m3.fields.HasNextField());
  return has_next && field.zone->goals.IsAllComplete();
}

// A booster that the player aims would be spent behind a lesson, and one that is being presented would lie over it.
bool MayTeach() {
  if (!G::self || !G::self->contextual_tutorial || UI::Exists<UIBoosterPresentation>(UI::Any)) return false;
  const UIM3* const ui = UI::Find<UIM3>();
  return !ui || (!ui->IsBoosterMode() && (!ui->m3 || !LeavesItsZone(*ui->m3)));
}

void Script_M3CheckContextualTutorials() {
  if (!MayTeach()) return;
  const std::uint32_t id = G::self->contextual_tutorial->GetM3TutorialIdToRun();
  const ProtoTutorial* tutorial = id == 0 ? nullptr : G::self->conf->Find<ProtoTutorial>(id);
  if (tutorial) G::self->tutorial->RunTutorial(*tutorial);
}

void Script_M3PresentNewBooster() {
  const UIM3* const ui = UI::Find<UIM3>();
  if (!ui || !ui->m3 || ui->m3->IsGameOver(false) || !MayTeach() || G::self->tutorial->IsBusy()) return;
  if (FindNewBooster(M3BoosterUseType::Instant))
    G::self->tutorial->RunTutorial(Configs::ID("@tutorials/new_booster"), {.force_run = true});
}

// M3DescribeNewBooster gives the cat's words for a new booster, and the place to point at: the amount, since a hand on
// the button's middle would hide the picture. It gives nothing on a board without that button, so that another board
// tells of the booster.
std::tuple<std::string, SceneObject*> Script_M3DescribeNewBooster(UIM3& ui) {
  const M3ConfBooster* booster = FindNewBooster(M3BoosterUseType::Instant);
  const auto* item = booster && ui.boosters_panel ? ui.boosters_panel->FindBooster(booster->id) : nullptr;
  if (!item) return {};
  return {Format(L::T("Новый бустер: {0}!"), {booster->name()}) + "\n" + booster->description(), &item->tf->Owner()};
}

void Script_M3RememberNewBooster() {
  if (const M3ConfBooster* booster = FindNewBooster(M3BoosterUseType::Instant)) RememberNewBooster(*booster);
}

// A board that is gone tells nothing more.
Wait<> Script_TutorialWaitEvent(M3Event m3_event) {
  bool happened = false;
  Subscription listening;
  if (const UIM3* ui = UI::Find<UIM3>(); ui && ui->m3)
    listening = ui->m3->OnEvent.Subscribe([&happened, m3_event](M3Event event) { happened |= event == m3_event; });
  while (!happened && UI::Find<UIM3>()) co_await NextTick{};
}

// Releases the board's input also when the script is stopped.
class BoardInputBlock {
 public:
  explicit BoardInputBlock(UIM3* ui) : ui_(ui) { Set(true); }
  BoardInputBlock(const BoardInputBlock&) = delete;
  ~BoardInputBlock() { Set(false); }

 private:
  void Set(bool blocked) const {
    if (ui_ && ui_->m3) ui_->m3->BlockInput(blocked);
  }
  const Ref<UIM3> ui_;
};

Wait<> Script_TutorialWaitBubbleClick(UIM3* m3_ui, UITutorialBubble& tutorial_ui) {
  const BoardInputBlock block(m3_ui);
  const auto clicked = std::make_shared<bool>(false);  // the bubble may outlive this wait
  const Ref<UITutorialBubble> bubble(&tutorial_ui);
  bubble->on_click = [clicked] { *clicked = true; };
  while (!*clicked && bubble) co_await NextTick{};
}

void Script_TutorialM3Hint(UIM3* m3_ui, M3Pos start_position, M3HintDirection direction, std::vector<M3Pos> positions,
                           std::uint32_t booster, bool show_glow) {
  if (!m3_ui) throw Error("No M3 UI");
  M3ChipList chips;
  for (const M3Pos pos : positions) {
    const UIChip* chip = m3_ui->FindChip(pos);
    if (!chip) throw Error("No M3 UI chip at " + pos.ToString());
    chips.push_back(chip->m3_chip);
  }
  m3_ui->ui_hint->ForcePlay(start_position, direction, chips, booster, show_glow);
}

Undo AllowOnly(UIM3& m3_ui, M3Pos a, M3Pos b) {
  m3_ui.RestrictInput(a, b);
  return [ui = Ref<UIM3>(&m3_ui)] {
    if (ui) ui->UnrestrictInput();
  };
}
Undo Script_TutorialM3SetForceTapTemp(UIM3& m3_ui, M3Pos pos) {
  return AllowOnly(m3_ui, pos, pos);
}
Undo Script_TutorialM3SetForceSwipeTemp(UIM3& m3_ui, M3Pos a_pos, M3Pos b_pos) {
  return AllowOnly(m3_ui, a_pos, b_pos);
}

void Script_TutorialM3MakeTilemapFocus(UIM3& m3_ui, std::vector<M3Pos> positions, bool value) {
  for (const M3Pos pos : positions) m3_ui.field->TutorialSetTile(pos, value);
}
Undo Script_TutorialM3MakeTilemapFocusTemp(UIM3& m3_ui, std::vector<M3Pos> positions) {
  Script_TutorialM3MakeTilemapFocus(m3_ui, positions, true);
  return [ui = Ref<UIM3>(&m3_ui), positions] {
    if (ui && !ui->fields.empty()) Script_TutorialM3MakeTilemapFocus(*ui, positions, false);
  };
}

// Leaves a wall bright.
class UIWallTutorial final : public EntityRoot, public IReusable {
 public:
  void OnReuse() override {}
  void OnRelease() override {}
  void Destroy() {
    Owner().SetActive(false);
    Owner().Destroy();
  }
};

// The wall lies between its cell and the one at its left, or above.
UIWallTutorial& MaskWall(const UIM3& ui, SceneObject& bright_cells, const M3Wall& wall) {
  const bool is_vertical = wall.plane == M3Plane::Vertical;
  auto& mask = Entity::Reuse<UIWallTutorial>("ui/tutorial/tutorial_mask_wall");
  SceneObject& object = mask.Owner();
  object.SetParent(&bright_cells, Keep::Local);
  object.transform.SetLocalScale(Vec3::One());
  object.transform.SetPosition(ui.M3ToUIPos(wall.pos) + (is_vertical ? Vec3(-0.5f, 0) : Vec3(0, 0.5f)));
  if (is_vertical != wall.conf->sprite_is_vertical) object.transform.SetLocalRotation(Quat::AngleAxis(90, {0, 0, -1}));
  object.SetActive(true);
  return mask;
}

// The masks lie among the bright cells and so stay on their walls when the board moves below the bubble.
Undo Script_TutorialM3MakeFocusOnWallsTemp(UIM3& m3_ui, UITutorialBubble&, std::uint32_t max_y) {
  SceneObject& bright_cells = m3_ui.field->FindTilemapLink(M3Tilemap::tutorial)->tilemap->Owner();
  std::vector<Ref<UIWallTutorial>> walls;
  for (const Ref<UIWall>& view : m3_ui.field->walls) {
    const M3Wall* wall = view ? view->m3_wall : nullptr;
    if (!wall) continue;
    const auto y = std::uint32_t(wall->pos.y);
    if (y < max_y || (y == max_y && wall->plane == M3Plane::Horizontal))
      walls.push_back(&MaskWall(m3_ui, bright_cells, *wall));
  }
  return [walls] {
    for (const Ref<UIWallTutorial>& wall : walls)
      if (wall) wall->Destroy();
  };
}

}  // namespace

const NativeList& TutorialBoardNatives() {
  static const NativeList natives{
      Fn("TutorialGetUIM3", Script_TutorialGetUIM3),
      Fn("M3CheckContextualTutorials", Script_M3CheckContextualTutorials),
      Fn("M3PresentNewBooster", Script_M3PresentNewBooster),
      Fn("M3DescribeNewBooster", Script_M3DescribeNewBooster, {"ui"}),
      Fn("M3RememberNewBooster", Script_M3RememberNewBooster),
      Fn("TutorialWaitEvent", Script_TutorialWaitEvent, {"m3_event"}),
      Fn("TutorialWaitBubbleClick", Script_TutorialWaitBubbleClick, {"m3_ui", "tutorial_ui"}),
      Fn("TutorialM3Hint", Script_TutorialM3Hint,
         {"m3_ui", "start_position", "direction", "positions", "booster", "show_glow"}, 0u, true),
      Fn("TutorialM3SetForceTapTemp", Script_TutorialM3SetForceTapTemp, {"m3_ui", "pos"}),
      Fn("TutorialM3SetForceSwipeTemp", Script_TutorialM3SetForceSwipeTemp, {"m3_ui", "a_pos", "b_pos"}),
      Fn("TutorialM3MakeTilemapFocusTemp", Script_TutorialM3MakeTilemapFocusTemp, {"m3_ui", "positions"}),
      Fn("TutorialM3MakeFocusOnWallsTemp", Script_TutorialM3MakeFocusOnWallsTemp, {"m3_ui", "tutorial_ui", "max_y"}),
      Fn("TutorialM3MakeTilemapFocus", Script_TutorialM3MakeTilemapFocus, {"m3_ui", "positions", "value"}),
  };
  return natives;
}

}  // namespace game
