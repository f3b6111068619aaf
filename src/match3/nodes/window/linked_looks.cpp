// Ribbons between bowknots, threads of bobbins, and umbrellas that wait for their turn.
#include <array>

#include "match3/nodes/pieces/umbrella_order.h"
#include "match3/nodes/window/window_natives.h"
#include "match3/sim/sim.h"
#include "match3/sim/specifics/specifics.h"
#include "match3/view/ui_chip.h"
#include "match3/view/ui_m3.h"
#include "ui/ui_extensions.h"

namespace game {
namespace {

void Script_M3BowknotDisplayRibbons(UIChip& chip) {
  const M3SpecificBowknot& bowknots = M3Specifics::bowknot;
  const M3ConfLevelSpecifics* record = bowknots.FindSpecifics(chip.m3_chip);
  if (!record) return;
  const auto show = [&](const char* ribbon, M3LinkDirection way) {
    Place(chip.Owner())[ribbon].Show(bowknots.CellIsConnected(*record, way));
  };
  show("ribbon_up", M3LinkDirection::UP);
  show("ribbon_down", M3LinkDirection::DOWN);
  show("ribbon_left", M3LinkDirection::LEFT);
  show("ribbon_right", M3LinkDirection::RIGHT);
}

// Bobbins: by the way to the next piece, as M3Dir counts (down, up, left, right).

struct ThreadLook {
  std::array<Vec2, 4> shadow;
  std::array<const char*, 4> light;
};

const ThreadLook* LookOf(std::uint32_t kind) {
  static constexpr float NEAR = 0.05f;
  static const ThreadLook line{{{{0, -NEAR}, {0, NEAR}, {NEAR, 0}, {-NEAR, 0}}},
                               {"lights_01", "lights_02", "lights_02", "lights_01"}};
  static const ThreadLook turn_left{{{{-NEAR, 0}, {NEAR, 0}, {0, -NEAR}, {0, NEAR}}},
                                    {"lights_01", "lights_02", "lights_04", "lights_03"}};
  static const ThreadLook turn_right{{{{0, NEAR}, {0, -NEAR}, {-NEAR, 0}, {NEAR, 0}}},
                                     {"lights_03", "lights_04", "lights_01", "lights_02"}};
  if (kind == KindOf(M3Chips::bobbin_line)) return &line;
  if (kind == KindOf(M3Chips::bobbin_turn_l)) return &turn_left;
  return kind == KindOf(M3Chips::bobbin_turn_r) ? &turn_right : nullptr;
}

void PlaceChild(UIChip& chip, const char* name, Vec3 place) {
  if (const Place child = Place(chip.Owner()).Find(name)) child->transform.SetLocalPosition(place);
}
void ShowChild(UIChip& chip, const char* name, bool show) {
  if (const Place child = Place(chip.Owner()).Find(name)) child.Show(show);
}

void ShowSpool(UIChip& spool, M3Dir way) {
  PlaceChild(spool, "bobbin_shadow", {0, -0.05f, 0});
  ShowChild(spool, "wire_in_up", way == M3Dir::UP);
  ShowChild(spool, "wire_in_down", way == M3Dir::DOWN);
  ShowChild(spool, "wire_in_left", way == M3Dir::LEFT);
  ShowChild(spool, "wire_in_right", way == M3Dir::RIGHT);
}

void ShowThread(UIChip& piece, std::uint32_t kind, M3Dir way) {
  const auto angle = float(M3SpecificBobbin::GetLastPosAngle(kind, way));
  piece.Owner().transform.SetLocalEuler({0, 0, angle});
  const ThreadLook* look = LookOf(kind);
  const auto index = std::size_t(way);
  const Vec2 shadow = look ? look->shadow.at(index) : Vec2();
  for (const char* name : {"plane_shadow_texture", "plane_end_shadow_texture"})
    PlaceChild(piece, name, {shadow.x, shadow.y, 0});
  for (const char* name : {"lights_01", "lights_02", "lights_03", "lights_04"}) ShowChild(piece, name, false);
  if (look) ShowChild(piece, look->light.at(index), true);
}

void Script_M3BobbinUpdateEnd(UIM3&, UIChip* chip, bool is_end, bool is_preend) {
  if (!chip) return;
  chip->SetBool("end", is_end);
  chip->SetBool("preend", is_preend);
}

void Script_M3BobbinDisplay(UIM3& ui, UIChip& chip) {
  const M3SpecificBobbin& bobbins = M3Specifics::bobbin;
  const M3ConfLevelSpecifics* record = bobbins.FindSpecifics(chip.m3_chip);
  if (!record) return;
  const std::uint32_t kind = chip.m3_chip->type();
  const M3Dir way = bobbins.GetLastDir(*record);
  if (kind == KindOf(M3Chips::bobbin))
    ShowSpool(chip, way);
  else
    ShowThread(chip, kind, way);
  chip.interpolator->SaveTransform();
  const M3Field& field = *ui.m3->field;
  Script_M3BobbinUpdateEnd(ui, &chip, bobbins.IsEnd(field, *record), bobbins.IsPreEnd(field, *record));
}

// Umbrellas

bool IsItsTurn(UIM3& ui, M3Chip& umbrella) {
  return M3Specifics::umbrella.GetPriority(&umbrella) == 0 || FindUmbrellaInTurn(*ui.m3, umbrella.type()) == &umbrella;
}

Vec3 CounterPlace(M3Dir way) {
  switch (way) {
    case M3Dir::DOWN: return {0.002f, -0.08f, 100};
    case M3Dir::UP: return {0.002f, 0.08f, 100};
    case M3Dir::LEFT: return {-0.095f, 0, 100};
    case M3Dir::RIGHT: return {0.105f, 0, 100};
    default: return {};
  }
}

void TurnUmbrella(Place view, M3Dir way) {
  const Vec3 turn(0, 0, float(M3SpecificUmbrella::GetAngle(way)));
  for (const char* part : {"life01", "life02", "life03", "shadow_life01", "shadow_life02", "shadow_life03",
                           "umbrella_handle_open", "umbrella_handle_shadow2_open", "UmbrellaHandle_shadow_open"})
    view[part]->transform.SetLocalEuler(turn);
  for (const char* part : {"goal_counter", "lock"}) view[part]->transform.SetLocalPosition(CounterPlace(way));
}

// M3UIUmbrellaUpdateCharge tells whether it changed the counter.
bool Script_M3UIUmbrellaUpdateCharge(UIM3&, UIChip& ui_chip) {
  if (!M3Specifics::umbrella.FindSpecifics(ui_chip.m3_chip)) return false;
  Label& counter = Place(ui_chip.Owner())["goal_counter"].As<Label>();
  const std::int32_t charge = M3Specifics::umbrella.GetCharge(ui_chip.m3_chip);
  if (counter.text == std::to_string(charge)) return false;
  UIExtensions::SetNumIfChanged(counter, charge);
  return true;
}

void Script_M3UmbrellaUpdateUI(UIM3& ui, UIChip& ui_chip) {
  if (!M3Specifics::umbrella.FindSpecifics(ui_chip.m3_chip)) return;
  ui_chip.SetBool("initial_pin", !IsItsTurn(ui, *ui_chip.m3_chip));
  TurnUmbrella(ui_chip.Owner(), M3Specifics::umbrella.GetDir(ui_chip.m3_chip));
  Script_M3UIUmbrellaUpdateCharge(ui, ui_chip);
}

void Script_M3UIUmbrellaUnlockNext(UIM3& ui, UIChip& ui_chip) {
  if (M3Specifics::umbrella.FindSpecifics(ui_chip.m3_chip) && IsItsTurn(ui, *ui_chip.m3_chip))
    ui_chip.ShowAnim("unpin");
}

}  // namespace

const NativeList& LinkedLookNatives() {
  static const NativeList natives{
      Fn("M3BowknotDisplayRibbons", Script_M3BowknotDisplayRibbons, {"chip"}),
      Fn("M3BobbinDisplay", Script_M3BobbinDisplay, {"ui", "chip"}),
      Fn("M3BobbinUpdateEnd", Script_M3BobbinUpdateEnd, {"ui", "chip", "is_end", "is_preend"}),
      Fn("M3UmbrellaUpdateUI", Script_M3UmbrellaUpdateUI, {"ui", "ui_chip"}),
      Fn("M3UIUmbrellaUnlockNext", Script_M3UIUmbrellaUnlockNext, {"ui", "ui_chip"}),
      Fn("M3UIUmbrellaUpdateCharge", Script_M3UIUmbrellaUpdateCharge, {"ui", "ui_chip"}),
  };
  return natives;
}

}  // namespace game
