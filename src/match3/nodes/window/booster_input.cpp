// Boosters that the player aims on the board.
#include "match3/nodes/window/window_natives.h"
#include "match3/sim/replay/smart_recorder.h"
#include "match3/view/panels/ui_instant_boosters.h"
#include "match3/view/ui_chip.h"
#include "match3/view/ui_m3.h"
#include "match3/view/ui_m3_hint.h"
#include "ui/ui.h"

namespace game {
namespace {

class BoosterMode {
 public:
  explicit BoosterMode(UIM3& ui) : ui(ui) { ui.SetBoosterMode(true); }
  BoosterMode(const BoosterMode&) = delete;
  ~BoosterMode() { ui.SetBoosterMode(false); }
  // Somebody may leave it, and the game may end meanwhile.
  bool IsOn() const { return ui.IsBoosterMode() && ui.m3->IsInteractive(); }

 private:
  UIM3& ui;
};

// A press on the aimed booster's own button belongs to the button, which puts it back when it is let go.
bool HasAimingBegun(const UIM3& ui, std::uint32_t id) {
  return UIM3::HasTouchBegan() && !(ui.boosters_panel && ui.boosters_panel->IsUnderPointer(id));
}

UICell* TouchedCell() {
  return UI::input_enabled() ? UIM3::GetInputCell(UIM3::GetInputPosition()) : nullptr;
}

bool IsCovered(const UIM3& ui, M3Pos pos) {
  const M3Cell* cell = ui.m3->field->cells.TryAt(pos);
  return cell && cell->cover;
}

// False while the touch counts for nothing. Outside of tutorials one beside the zone that is played cancels the
// booster.
bool HandleBoosterTouch(UIM3& ui, std::uint32_t id) {
  const bool is_tutorial = ui.IsTutorialMode();
  const UICell* cell = TouchedCell();
  if (!cell || !ui.m3->IsInActiveZone(cell->m3_pos)) return !is_tutorial;
  if ((is_tutorial && IsCovered(ui, cell->m3_pos)) || !ui.IsAllowedInputPos(cell->m3_pos, nullptr)) return false;
  ui.m3_recorder->TryApplyBooster(id, cell->m3_pos, M3Pos::None);
  return true;
}

Wait<> Script_M3UIBoosterDamage(UIM3& ui, std::uint32_t id) {
  const BoosterMode mode(ui);
  while (mode.IsOn() && !(HasAimingBegun(ui, id) && HandleBoosterTouch(ui, id))) co_await NextTick{};
}

// The glove lets the player drag a chip, or tap two. It remembers the board's chips and not their views, for chips may
// burst meanwhile, and their views are then lent to others.
class GloveInput {
 public:
  enum class SwapStatus { SUCCESS = 1, FAILURE = 2, PROGRESS = 3 };

  GloveInput(UIM3& ui, std::uint32_t id) : ui(ui), id(id) {}
  GloveInput(const GloveInput&) = delete;
  ~GloveInput() {
    if (!begin_swap) LetGo();
    ui.ScriptSelectChip(M3Pos::Zero, false);
    ResumeHint();
  }

  SwapStatus Tick() {
    ForgetBurstChips();
    if (HasAimingBegun(ui, id)) return TouchBegin();
    if (UIM3::HasTouchInProgress()) return Touch();
    LetGo();  // also after a tap within one frame, whose end nobody sees
    if (!UIM3::HasTouchEnded()) ResumeHint();
    return SwapStatus::PROGRESS;
  }

 private:
  SwapStatus TouchBegin() {
    const UICell* cell = TouchedCell();
    if (!cell || IsCovered(ui, cell->m3_pos)) return SwapStatus::FAILURE;
    const M3Pos pos = cell->m3_pos;
    start_pos = UIM3::GetInputPosition();
    UIChip* previous = ui.FindChip(prev_chip);
    if (previous && prev_chip->pos() == pos && ui.IsTutorialMode()) return Select(*previous);
    if (!ui.IsAllowedInputPos(pos, previous)) return SwapStatus::FAILURE;
    begin_touch = true;
    ui.ui_hint->Clear(true);
    UIChip* chip = ui.field->FindLastAliveChip(pos);
    if (!chip || !chip->m3_chip->conf->is_user_interactive || chip == previous) return SwapStatus::FAILURE;
    if (UIM3::CanActivateSwap(previous, chip)) return Use(prev_chip->pos(), chip->m3_chip->pos());
    return Select(*chip);
  }

  SwapStatus Touch() {
    UIChip* chip = ui.FindChip(source_chip);
    const std::optional<M3Pos> swiped_to =
        chip ? ui.FindSwapDest(*chip, start_pos, UIM3::GetInputPosition()) : std::nullopt;
    if (!swiped_to) return SwapStatus::PROGRESS;
    const M3Pos from = source_chip->pos(), to = *swiped_to;
    ui.ScriptSelectChip(from, false);
    LetGo();
    if (!ui.IsAllowedInputPos(from, nullptr) || !ui.IsAllowedInputPos(to, nullptr)) return SwapStatus::FAILURE;
    return Use(from, to);
  }

  SwapStatus Select(UIChip& chip) {
    if (!ui.RequestControl(&chip)) return SwapStatus::FAILURE;
    prev_chip = source_chip = chip.m3_chip;
    ui.ScriptSelectChip(chip.m3_chip->pos(), true);
    return SwapStatus::PROGRESS;
  }
  void LetGo() { ui.ReleaseControl(ui.FindChip(std::exchange(source_chip, nullptr))); }
  void ForgetBurstChips() {
    const auto is_gone = [this](const M3Chip* chip) { return chip && (!chip->is_alive() || !ui.FindChip(chip)); };
    if (is_gone(source_chip)) LetGo();
    if (!is_gone(prev_chip)) return;
    prev_chip = nullptr;
    ui.ScriptSelectChip(M3Pos::Zero, false);
  }
  void ResumeHint() {
    if (std::exchange(begin_touch, false) && ui.ui_hint->IsPause()) ui.ui_hint->Pause(false);
  }
  SwapStatus Use(M3Pos pos1, M3Pos pos2) {
    if (!ui.m3->CanSwapNoMatch(pos1, pos2, true)) return SwapStatus::FAILURE;
    begin_swap = ui.m3_recorder->TryApplyBooster(id, pos1, pos2);
    return SwapStatus::SUCCESS;
  }

  UIM3& ui;
  const std::uint32_t id;
  Vec2 start_pos;
  M3Chip* source_chip = nullptr;  // held by the touch
  M3Chip* prev_chip = nullptr;    // selected by an earlier one
  bool begin_swap = false, begin_touch = false;
};

Wait<> Script_M3UIBoosterActivationGlove(UIM3& ui, std::uint32_t id) {
  const BoosterMode mode(ui);
  GloveInput glove(ui, id);
  for (; mode.IsOn(); co_await NextTick{}) {
    const GloveInput::SwapStatus status = glove.Tick();
    if (status == GloveInput::SwapStatus::SUCCESS) co_return;
    if (status == GloveInput::SwapStatus::FAILURE && !ui.IsTutorialMode()) co_return;
  }
}

}  // namespace

const NativeList& BoosterInputNatives() {
  static const NativeList natives{
      Fn("M3UIBoosterDamage", Script_M3UIBoosterDamage, {"ui", "id"}),
      Fn("M3UIBoosterActivationGlove", Script_M3UIBoosterActivationGlove, {"ui", "id"}),
  };
  return natives;
}

}  // namespace game
