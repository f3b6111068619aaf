// The boosters panel, and what shows and explains boosters.
#include "common/g.h"
#include "competitions/win_streak/win_streak_hub.h"
#include "match3/mode/promised_booster.h"
#include "match3/mode/start/ui_m3_level_description.h"
#include "match3/nodes/window/window_natives.h"
#include "match3/session/game_session.h"
#include "match3/sim/rules/boosters.h"
#include "match3/view/motion/vfx_simplification.h"
#include "match3/view/panels/ui_booster_hint.h"
#include "match3/view/panels/ui_booster_presentation.h"
#include "match3/view/panels/ui_burning_booster.h"
#include "match3/view/panels/ui_instant_boosters.h"
#include "match3/view/ui_m3.h"
#include "save/configs.h"
#include "ui/motion/vfx.h"
#include "ui/ui.h"
#include "world/idle/game_mode_idle.h"

namespace game {
namespace {

void Script_UIM3UpdateBoosterPanel(UIM3& ui) {
  ui.UpdateBoosterPanel();
}
void Script_UIM3UpdateBoosterItem(UIM3& ui, std::uint32_t id, bool can_show_burning) {
  ui.UpdateBoosterItem(id, can_show_burning);
}

// A script may pass a window of another kind, or none: the cast then gives null and nothing
// happens.
void Script_UIM3LevelDescriptionUpdateBoosterPanel(UIWindowBase* ui) {
  if (auto* description = dynamic_cast<UIM3LevelDescription*>(ui)) description->UpdateBoosterPanel();
}
void Script_UIM3NotifyPredictedReward(UIM3& ui, std::int32_t gold_amount) {
  ui.predicted_reward = gold_amount;
}

// Gives the name back unchanged while there is no game object or no simplification, so a script
// can use the result without a check.
std::string Script_M3VFXTrySimplify(std::string original_vfx) {
  const M3VFXSimplification* simplification = G::self ? G::self->m3_vfx_simplification.Get() : nullptr;
  return simplification ? simplification->TryReplaceVFX(original_vfx) : original_vfx;
}

// A window without a session, or a session without a streak to attach, counts as no bee.
bool Script_M3UIWinSteakBeeIsActive(UIM3& ui_m3) {
  const WinStreakExt* streak = ui_m3.m3_session ? ui_m3.m3_session->FindAttachableWinStreak<WinStreakExt>() : nullptr;
  return streak && streak->IsBee();
}

// An unknown booster opens nothing. The initializer keeps its own copies of the config pointer and
// the amount, because the window opens asynchronously and may run it after this function has
// returned.
void Script_M3UIBoosterPresentationWin(std::uint32_t booster, std::uint32_t amount) {
  const auto* conf = G::self->conf->Find<M3ConfBooster>(booster);
  if (!conf) return;
  const UI::UIWindowInitializer<UIBoosterPresentation> init = [=](UIBoosterPresentation& window) {
    window.Init(*conf, amount, false);
  };
  // The result is dropped, so the script goes on without waiting for the window.
  UI::OpenAsync<UIBoosterPresentation>({.pre_init = init}).Forget();
}

// Builds the effect under the match window and hands it to the script, or gives null when the
// booster has no config. UIBurningBooster::Open comes last, on an effect that is already active
// and in place.
VFX* Script_M3UIBurningBoosterWin(UIM3& ui, std::uint32_t booster, std::uint32_t amount) {
  const auto* conf = ui.configs->FindConfig<M3ConfBooster>(booster);
  if (!conf) return nullptr;
  VFX& vfx = VFX::Create("effects/m3/boosters/burning_booster_present_vfx");
  vfx.ttl(-1);
  vfx.manual = true;
  vfx.Owner().SetActive(true);
  // The parent is set before the scale and the position. Both are local, so the factor of 100 and
  // the zero offset are meant relative to the window.
  vfx.Owner().SetParent(&ui.Owner());
  vfx.Placement().SetLocalScale(Vec3::One() * 100);
  vfx.Placement().SetLocalPosition({});
  UIBurningBooster::Open(vfx, *conf, amount);
  return &vfx;
}

// Promises nothing when the amount is 0, the booster is unknown or there is no idle mode.
// Otherwise the promise goes to the match mode that the idle mode holds, with both flags passed on
// as they are.
void Script_AddBoostersAfterVictory(std::uint32_t booster, std::uint32_t amount, bool only_after_win, bool quiet) {
  const auto* conf = G::self->conf->Find<M3ConfBooster>(booster);
  const GameModeIdle* idle = G::self->idle_mode.Get();
  if (amount != 0 && conf && idle) PromiseBooster(*idle->m3_mode, {conf, amount, only_after_win, quiet});
}

void Script_M3UIShowExtraRewardIfNecessary(UIM3& ui) {
  ui.ShowExtraRewardIfNecessary();
}

// A hint that is already open is told to show the new booster, so no second window is opened.
// Otherwise the values are copied into the initializer, the string included, since the caller's
// string may be gone by the time the window is ready.
void ShowBoosterHint(std::uint32_t id, bool is_burning, const std::string& amount) {
  if (auto* shown = UI::Find<UIBoosterHint>()) return shown->DoShowHelp(id, is_burning, amount);
  const UI::UIWindowInitializer<UIBoosterHint> init = [=](UIBoosterHint& hint) {
    hint.id = id;
    hint.is_burnung = is_burning;
    hint.str_amount = amount;
  };
  UI::OpenAsync<UIBoosterHint>({.init = init}).Forget();
}

// Gives false when the zone has no cells. The caller then tries again on the next frame instead of
// taking the marking for done.
bool MarkActiveZone(UIM3& ui) {
  bool marked = false;
  for (auto cells = ui.m3->GetActiveZoneCellsIterator(); cells.Next();) {
    ui.field->TutorialSetTile(cells.item->pos, true);
    marked = true;
  }
  return marked;
}

// Goes on until the script ends it, which also closes the window and takes the marks off.
Wait<> Script_M3UIBoosterShowHint(UIM3& window, std::uint32_t id, bool show_mask) {
  // The script runs over many frames and the window may go in between, so the loop below checks
  // this reference before it touches the window.
  const Ref<UIM3> ui(&window);
  const M3Booster booster = ui->m3->boosters->Find(id);
  native::Required(booster.conf);
  // The hint says what the booster's own button says: what is used may be free for the level, or burn.
  const UIM3::UIInstantBoosterItem* const button = ui->boosters_panel->FindBooster(id);
  // The text is taken from the button where there is one. Without a button, a booster with an
  // amount of 3 is shown as "3" and not as burning.
  ShowBoosterHint(id, button && button->HasBurning(), button ? button->tf->text : std::to_string(booster.amount));
  // The flag starts as true when no mask is wanted, so the marking is skipped for good. Otherwise
  // the cells are marked once, on the first frame on which the hint window is found: it opens
  // asynchronously and may not be there yet.
  for (bool showed_tile = !show_mask;; co_await NextTick{})
    if (!showed_tile && ui && ui->m3 && UI::Find<UIBoosterHint>()) showed_tile = MarkActiveZone(*ui);
}

}  // namespace

// The list is built on the first call and the same one is returned afterwards. The names in braces
// follow the order of each function's parameters, so a change to a signature has to be repeated
// here.
const NativeList& BoosterPanelNatives() {
  static const NativeList natives{
      Fn("UIM3UpdateBoosterPanel", Script_UIM3UpdateBoosterPanel, {"ui"}),
      Fn("UIM3UpdateBoosterItem", Script_UIM3UpdateBoosterItem, {"ui", "id:EnumStock", "can_show_burning"}),
      Fn("UIM3LevelDescriptionUpdateBoosterPanel", Script_UIM3LevelDescriptionUpdateBoosterPanel, {"ui:UIWindow"}),
      Fn("UIM3NotifyPredictedReward", Script_UIM3NotifyPredictedReward, {"ui", "gold_amount"}),
      Fn("M3VFXTrySimplify", Script_M3VFXTrySimplify, {"original_vfx"}),
      Fn("M3UIWinSteakBeeIsActive", Script_M3UIWinSteakBeeIsActive, {"ui_m3"}),
      Fn("M3UIShowExtraRewardIfNecessary", Script_M3UIShowExtraRewardIfNecessary, {"ui"}),
      Fn("M3UIBoosterPresentationWin", Script_M3UIBoosterPresentationWin, {"booster:EnumStock", "amount"}),
      Fn("M3UIBurningBoosterWin", Script_M3UIBurningBoosterWin, {"ui", "booster:EnumStock", "amount"}),
      Fn("AddBoostersAfterVictory", Script_AddBoostersAfterVictory,
         {"booster:EnumStock", "amount", "only_after_win", "quiet"}, true, false),
      Fn("M3UIBoosterShowHint", Script_M3UIBoosterShowHint, {"m3_ui", "id", "show_mask"}, true),
  };
  return natives;
}

}  // namespace game
