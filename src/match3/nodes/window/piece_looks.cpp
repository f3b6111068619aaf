// Looks of special pieces that show their state: arrows, cookies, candies, rings, mice and counters.
#include <algorithm>

#include "engine/drawing/sprite_renderer.h"
#include "match3/nodes/board_parts.h"
#include "match3/nodes/window/window_natives.h"
#include "match3/sim/specifics/specifics.h"
#include "match3/view/panels/ui_goals.h"
#include "match3/view/ui_chip.h"
#include "match3/view/ui_m3.h"
#include "ui/ui_extensions.h"

namespace game {
namespace {

// The two arrows of a double one differ in colour.
void Script_M3CompassUpdateUI(UIChip& chip, bool is_blue_arrow) {
  const Place arrows = Place(chip.Owner())["double_arrow"];
  SetActiveAllChildren(arrows, false);
  arrows[is_blue_arrow ? "arrow_bl" : "arrow_gl"].Show();
  arrows->transform.SetLocalPosition({0, 0.128f, 0});
  if (chip.m3_chip && chip.m3_chip->life == 2) arrows[is_blue_arrow ? "arrow_gr" : "arrow_br"].Show();
}

Task<void> HideCookie(Ref<SceneObject> cookie, Ref<Animator> animator) {
  if (animator->IsIn("damage") || animator->IsIn("destroy")) co_return;
  animator->SetTrigger("damage");
  co_await Until([&] { return !animator || animator->IsIn("destroy"); });
  if (cookie) cookie->SetActive(false);
}

void Script_M3CookiesJarUpdateUI(UIM3&, UIChip& chip) {
  if (!chip.m3_chip) return;
  const std::int32_t cookies = M3Specifics::cookies.GetCookieAmount(chip.m3_chip, RECORD_FIELD);
  for (std::int32_t i = 1; i <= 3; ++i) {
    const Place cookie = Place(chip.Owner())["item_" + std::to_string(i)];
    cookie.As<SpriteRenderer>().SetEnabled(false);
    if (i <= cookies)
      cookie.Show();
    else if (cookie->IsActiveSelf() && cookie->ChildCount() > 0)  // a hidden one would be hit when it is back
      chip.StartRoutine(HideCookie(Ref(cookie), Ref(&AsComponent<Animator>(cookie->Child(0)))));
  }
}

// FillOf goes from 0, empty, to 3, full.
std::int32_t FillOf(std::int32_t candies, std::int32_t most) {
  if (candies == 0) return 0;
  return std::clamp(candies / (most > 2 ? most / 3 : 1), 1, 3);
}
void Script_M3CandyJarUpdateUI(UIChip* chip) {
  if (chip && chip->m3_chip)
    chip->SetInteger("state", FillOf(chip->m3_chip->life, M3Specifics::candy_jar.GetMaxCandies(chip->m3_chip)));
}

void Script_M3BoxWithRingUpdateUI(UIM3&, UIChip& chip) {
  chip.SetBool("ring", M3Specifics::ring.HasRing(chip.m3_chip));
  chip.ShowAnim("cancel");
}

void Script_M3UIMouseHoleSpawnMouse(UIM3& ui, UIChip& mouse_hole) {
  if (!mouse_hole.child && mouse_hole.m3_chip && mouse_hole.m3_chip->child)
    mouse_hole.SetupChildChip(*mouse_hole.m3_chip->child, ui.time_step);
}

void Script_M3IcebombUpdateUI(UIM3&, UIChip& ui_chip) {
  if (ui_chip.m3_chip)
    UIExtensions::SetNumIfChanged(Place(ui_chip.Owner())["goal_counter"].As<Label>(), ui_chip.m3_chip->life);
}

void Script_M3UIUpdateGoals(UIM3& ui) {
  ui.goals->Update();
}

}  // namespace

const NativeList& PieceLookNatives() {
  static const NativeList natives{
      Fn("M3CompassUpdateUI", Script_M3CompassUpdateUI, {"chip", "is_blue_arrow"}, true),
      Fn("M3CookiesJarUpdateUI", Script_M3CookiesJarUpdateUI, {"ui", "chip"}),
      Fn("M3CandyJarUpdateUI", Script_M3CandyJarUpdateUI, {"chip"}),
      Fn("M3BoxWithRingUpdateUI", Script_M3BoxWithRingUpdateUI, {"ui", "chip"}),
      Fn("M3UIMouseHoleSpawnMouse", Script_M3UIMouseHoleSpawnMouse, {"ui", "mouse_hole"}),
      Fn("M3IcebombUpdateUI", Script_M3IcebombUpdateUI, {"ui", "ui_chip"}),
      Fn("M3UIUpdateGoals", Script_M3UIUpdateGoals, {"ui"}),
  };
  return natives;
}

}  // namespace game
