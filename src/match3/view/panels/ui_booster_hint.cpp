/*
 * Fills the help window for one booster and its picture of the booster panel. Start() and later
 * calls both go through DoShowHelp(), which stores the booster in the fields, writes the title,
 * hint and icon, and lets ShowSlot() fill the slot that matches the booster's place in the real
 * panel. The configs come from UIM3::active, so a board must be active whenever help is shown.
 */
#include "match3/view/panels/ui_booster_hint.h"

#include "common/l.h"
#include "core/text/format.h"
#include "engine/base/error.h"
#include "match3/view/panels/ui_instant_boosters.h"
#include "ui/motion/ui_appear_animations.h"
#include "ui/place.h"

namespace game {
namespace {

constexpr const char* title_tf = "ui_safe_area/help_boosters_anchor/help_boosters_anim/plate/text_plate/text";
constexpr const char* hint_tf = "ui_safe_area/help_boosters_anchor/help_boosters_anim/plate/text";
constexpr const char* icon = "ui_safe_area/help_boosters_anchor/help_boosters_anim/plate/top_plate/placeholder_125x125";

}  // namespace

void UIBoosterHint::Start() {
  if (anims && anims->helper) anims->helper->block_input = false;  // the player may aim at once
  // The fields must be set before the start. str_amount is passed by value, so the move back into
  // the same field works on a copy.
  DoShowHelp(id, is_burnung, str_amount);
}

bool UIBoosterHint::OnAndroidBack() {
  UIM3* const board = UIM3::active;
  if (board && board->IsBoosterMode() && !board->IsTutorialMode()) board->SetBoosterMode(false);
  return true;
}

void UIBoosterHint::DoShowHelp(std::uint32_t booster_id, bool burning, std::string amount) {
  id = booster_id;
  is_burnung = burning;
  str_amount = std::move(amount);
  // Without an active board there are no configs to search, and that ends in the same error as an
  // unknown id.
  const auto* found = UIM3::active ? UIM3::active->configs->FindConfig<M3ConfBooster>(id) : nullptr;
  if (!found) throw Error("No booster " + std::to_string(id) + " to explain");
  const M3ConfBooster& conf = *found;
  Part(title_tf).Write(conf.name());
  Part(hint_tf).Write(conf.description());
  Part(icon).Draw(burning ? conf.burning_icon : conf.showcase_icon, SpriteFit::PreserveHeight);
  for (std::uint32_t place = 1; place <= 3; ++place) {
    const Place slot = Part(Format("ui_safe_area/right_panel_anchor/right_panel_anim/slot_0{0}", {place}));
    // Each call sets all three slots, so the slot of an earlier booster is hidden again. For place
    // 2 only slot_02 stays; a place outside 1 to 3 leaves none.
    slot.Show(place == GetIndexSlot(id));
    if (slot->IsActiveSelf()) ShowSlot(conf, slot);
  }
}

void UIBoosterHint::ShowSlot(const M3ConfBooster& conf, Place slot) {
  const Place info = slot["burning_info"];
  info.Show(is_burnung);
  if (is_burnung) {
    info.Write(L::T("Горящий бустер"));
    info["info_txt"].Write(L::T("Горящие бустеры не расходуют ваши запасы, но сгорают по завершению уровня!"));
  }
  slot["image_burning"].Show(is_burnung);
  slot["free_text"].Show(is_burnung);
  slot["free_text/text"].Write(L::T("Бесплатно"));
  slot["text"].Write(str_amount);
  DrawIcon(conf, slot);
}

void UIBoosterHint::DrawIcon(const M3ConfBooster& conf, Place slot) {
  const Place placeholder = slot["placeholder"];
  placeholder.Show();
  placeholder.Draw(conf.prefab, SpriteFit::PreserveHeight);
}

std::uint32_t UIBoosterHint::GetIndexSlot(std::uint32_t booster_id) {
  const UIM3::UIInstantBoosters* const panel = UIM3::active ? UIM3::active->boosters_panel.get() : nullptr;
  // Falls back to the first place when there is no board or no panel.
  return panel ? panel->PlaceOf(booster_id) : 1;
}

}  // namespace game
