/*
 * Looks for the pieces of a rewards panel by their paths in a window and sets up those that the
 * layout has. The constructor does all of this once, with the bar and the counter at the progress
 * last seen, and UpdateProgress later moves them to what is claimed and takes away the gifts that
 * were passed. Progress is read from the event and not kept here. If no root is found, nothing is
 * set up and UpdateProgress has no effect.
 */
#include "events/merge/windows/merge_rewards_panel.h"

#include <map>

#include "common/g.h"
#include "common/l.h"
#include "core/text/format.h"
#include "events/gvnt_hub.h"
#include "events/gvnt_shop_walks.h"
#include "events/location/ui_gvnt_location_hud.h"
#include "events/ui/gvnt_helper.h"
#include "records/progression/dress_dummies.h"
#include "records/world/characters.h"
#include "save/configs.h"
#include "ui/ui_extensions.h"
#include "ui/widgets/numbered_places.h"
#include "ui/widgets/smooth_progress_bar.h"
#include "ui/widgets/smooth_progress_text.h"
#include "world/characters/avatars/avatars.h"

namespace game {

MergeRewardsPanel::MergeRewardsPanel(UIWindowBase& window, GvntBase& gvnt, Kind kind)
    : window(window), gvnt(gvnt), progress(gvnt.progress()), kind(kind) {
  dummies = window.FindPart("podium_anchor/dummies_podium");
  root = window.FindPart("podium_anchor/podium");
  if (!root) root = window.FindPart("main_rewards_panel/panel");
  // A layout with neither panel uses the podium of the dummies as the root, and the search for
  // dummies inside the root is then skipped.
  if (!root) root = dummies;
  if (!root) return;
  if (!dummies) dummies = root.Find("btn/image/dummies_panel");
  InitProgress();
  InitButton();
  InitAvatar();
}

// InitProgress starts at the progress that the player was last shown.
void MergeRewardsPanel::InitProgress() {
  const std::int32_t seen = progress.progress_last_seen, count = progress.GetRewardsCount();
  // When all rewards are claimed, or in a bonus location, the counter and the bar give way to the
  // sign that it is done.
  const bool is_shown = progress.rewards_claimed < count && kind != Kind::BonusLocation;
  if (const Place plate = root.Find("counter_plate")) {
    plate.Show(is_shown);
    text_progress = &SmoothProgressText::Setup(plate["counter_text"]);
    text_progress->SetProgress(float(seen), float(count), false);
  }
  if (const Place done = root.Find("done")) done.Show(!is_shown);
  const Place bar = root.Find("progressbar");
  // Gifts stand on the bar, so a layout without one gets none. The counter has been set by then
  // and works alone.
  if (!bar) return;
  bar.Show(is_shown);
  progressbar = &LinearSmoothProgressBar::Setup(bar);
  progressbar->SetProgress(float(seen) / float(count), false);
  InitGifts(bar);
}

void MergeRewardsPanel::UpdateProgress() {
  const auto claimed = float(progress.rewards_claimed), count = float(progress.GetRewardsCount());
  if (progressbar) progressbar->SetProgress(claimed / count);
  if (text_progress) text_progress->SetProgress(claimed, count);
  // A gift stays until its own reward is claimed: with 3 claimed, rewards 0 to 2 lose theirs and
  // reward 3 keeps it.
  for (const auto& [reward, gift] : gifts) gift->SetActive(reward >= progress.rewards_claimed);
}

// A gift stands where the reward that has it is reached, and goes with it.
void MergeRewardsPanel::InitGifts(Place bar) {
  const RectTransform& way = bar["sliding_area"].As<RectTransform>();
  // The rectangle is measured from the area's own origin, so its position is added. An area at x
  // 20 whose rectangle starts at -200 has its left end at -180.
  const float left = way.Owner().transform.LocalPosition().x + way.LocalRect().x, width = way.LocalRect().width;
  const std::int32_t count = progress.GetRewardsCount();
  std::map<std::int32_t, SettledItems> contents;  // by the reward that has them
  // Rewards before the last seen one get no gift, as the bar starts beyond them.
  for (std::int32_t i = progress.progress_last_seen; i < count; ++i) {
    SettledItems decor, items;
    // Location decor is split off first and the event's own items next. Only a reward with
    // something left after both gets a gift.
    GvntExtensions::SeparateLocationDecor(*progress.GetRewardAt(i), *gvnt.hub.configs, decor, items);
    const auto other = GvntExtensions::SeparateAllGvntItems(items, *gvnt.hub.configs).other;
    if (!other.empty()) contents[i] = other;
  }
  const Place bubble = window.Part("toolltip_gift_podium");
  bubble.Hide();
  const char* const name = bar.Find("gift_01_anim") ? "gift_{0:00}_anim" : "gift_btn_{0:00}";
  const std::vector<SceneObject*> places = FillPlaces(bar, name, contents.size(), true);
  // The map is sorted by reward, so places and gifts are paired in order along the bar.
  for (auto place = places.begin(); const auto& [reward, items] : contents) {
    SceneObject& gift = **place++;
    gifts[reward] = &gift;
    // A gift stands where its reward is complete, hence the 1 added. With left -180, width 400 and
    // 10 rewards, reward 0 is at -140 and reward 9 at 220, the right end.
    UIExtensions::SetX(gift, left + width * float(reward + 1) / float(count));
    tooltips.Add(bubble, gift, items);
  }
}

void MergeRewardsPanel::InitButton() {
  Place button = root.Find("plate_with_text_btn");
  if (button) {
    // An event with its own place ignores the title from its texts and gets the common one, as
    // does an event whose title is empty.
    const std::string title = HasLocation() ? "" : gvnt.texts.merge_field_podium_title();
    button["image/text"].Write(title.empty() ? L::T("Смотреть декорации") : title);
  } else {
    button = root.Find("btn");
    if (!button) button = root.Find("search_btn");
  }
  if (!button) return;
  button.Show(!IsBonus());
  button.OnPress([this] { OpenRewards(); });
}

// OpenRewards leads through the event's own place and back, where it has one.
void MergeRewardsPanel::OpenRewards() {
  const Ref<UIWindowBase> closing = &window;
  if (!HasLocation()) return gvnt.ui_actions.Shop(false, {}, [closing] { closing->CloseSelf(); });
  // CloseSelf below destroys this panel, so the rest of the function and the callback use this
  // local pointer and not the member.
  GvntBase* const event = &gvnt;
  window.CloseSelf();  // takes this panel along
  UI::Close<UIGvntLocationHud>();
  const auto come_back = [event] {
    UIGvntLocationHud::Show(*event, false);
    event->ui_actions.Remind();
  };
  event->ui_actions.LocationPreview(come_back);
}

// Dummies come first: the one chosen for demonstration, or the last when none is chosen. Without
// dummies it is the last dress in the final reward, and 0 if that has no dress.
std::uint32_t MergeRewardsPanel::GetDressToShow() const {
  const auto* const with_dummies = dynamic_cast<const IGvntWithDressDummies*>(&gvnt);
  if (with_dummies && !with_dummies->GetDummies().empty()) {
    const std::uint32_t chosen = with_dummies->GetDummyForDemonstration();
    return gvnt.hub.configs->Get<ConfClothesDummy>(chosen != 0 ? chosen : with_dummies->GetDummies().back()).dress;
  }
  const auto dresses = GvntExtensions::SeparateAllGvntItems(*progress.GetLastReward(), *gvnt.hub.configs).dresses;
  return dresses.empty() ? 0 : dresses.back().proto_id;
}

void MergeRewardsPanel::InitAvatar() {
  const Place pivot = FindChildRecursive(window.Owner(), "texture_render");
  if (!pivot) return;
  const Place place = pivot["pivot"];
  // An event with its own place shows its preset avatar or nobody; the dress of the reward is not
  // tried.
  if (HasLocation()) {
    if (gvnt.ui_avatar_presets.location != 0)
      UIExtensions::SetAvatar(place, UIAvatarSpec::FromPreset(gvnt.ui_avatar_presets.location));
    return;
  }
  const std::uint32_t dress = GetDressToShow();
  if (dress == 0) return;
  Configs& configs = *gvnt.hub.configs;
  avatar = std::make_unique<AnimatedDressedCharacter>(
      place, window, UIGvntHelper::GetPreviewVariant(configs.Get<ProtoDressFestive>(dress), configs), configs,
      *G::self->equipment_manager);
  avatar->SetupCharacterAvatar();
}

}  // namespace game
