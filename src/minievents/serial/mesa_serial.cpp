/*
 * Runs the serial mini-event, a journey with tickets for lives and stations for checkpoints, and
 * decides which window or warning shows its state. MesaSerial creates the checkpoint gameplay and
 * the UI object, and counts the journeys that have ended. MesaUISerial reads that gameplay through
 * its serial and opens the same map window in different modes for the intro, the HUD, a milestone
 * and the progress after a level. When a player is about to give up a level, it works out from
 * progress, tickets and reward what would be lost, and builds the matching bubble.
 */
#include "minievents/serial/mesa_serial.h"

#include <algorithm>

#include "common/g.h"
#include "common/l.h"
#include "common/object_tree.h"
#include "match3/mode/result/failed_bubble.h"
#include "minievents/serial/ui_mesa_serial.h"
#include "minievents/serial/ui_mesa_serial_side_windows.h"
#include "progression/inventory/inventory.h"
#include "progression/inventory/item_lists.h"
#include "progression/inventory/limits.h"
#include "progression/record_names.h"
#include "records/events/base.h"
#include "records/match3/failed_bubble.h"
#include "records/shared/player_avatars.h"
#include "save/configs.h"
#include "save/settings_of.h"
#include "ui/place.h"
#include "ui/rewards/item_pictures.h"
#include "ui/rewards/ui_reward_utils.h"
#include "ui/ui.h"
#include "ui/widgets/smooth_progress_bar.h"
#include "ui/windows/ui_queue.h"
#include "world/hud/hud_elements.h"

namespace game {
namespace {

constexpr const char *TWO_CONTAINERS = "ui/m3_failed_bubble/fb_two_containers",
                     *REGRESS = "ui/m3_failed_bubble/fb_train_ride_red_var";

}  // namespace

MesaSerial::MesaSerial(const ConfMesaSerial& conf, MesaHub& hub) : MesaBase(conf, hub), conf_mesa_serial(conf) {
  // The A/B test id of the configuration goes into the making of the gameplay, whose props then
  // hold the group that GetDuration asks.
  m3_gameplay = MakeGameplay<MesaGameplayM3Checkpoints, ConfMesaGameplayM3Checkpoints>(conf.ab_test_proto_id);
  ui = std::make_unique<MesaUISerial>(*this);
}

std::uint32_t MesaSerial::GetDuration() const {
  // The group chooses between the duration in the A/B parameters and the ordinary one of the base
  // class.
  return m3_gameplay->gameplay_props.group.Choose(conf_mesa_serial.ab_params.duration, MesaBase::GetDuration());
}

// CountFinish leaves out a journey that was over before the player had heard of it: the next one needs its lesson.
void MesaSerial::CountFinish() const {
  if (!IsTutored()) return;
  // The counter may stop at its maximum without harm, since IsFirstStart just compares it with
  // zero.
  G::self->limits->IncIfNotMax(EnumLimit::mesa_serial_finishes_count, hub.GetLocalTimeStamp());
}

void MesaSerial::Finish() {
  // Counted before the base class ends the mini-event, so IsTutored is asked about the journey
  // while it is still in its running state. Complete keeps the same order.
  CountFinish();
  MesaBase::Finish();
}

void MesaSerial::Complete() {
  CountFinish();
  MesaBase::Complete();
}

bool MesaSerial::IsFirstStart() const {
  // A journey that ended before its lesson was not counted, so the one after it is still a first
  // start.
  return G::self->limits->TryGetValue(EnumLimit::mesa_serial_finishes_count) == 0;
}

// An avatar wins over the other items wherever it stands: coins, a booster and an avatar give the
// avatar, while coins and a booster give the coins. An empty reward gives no value.
std::optional<ItemAmount> MesaSerial::FindMainReward() const {
  const SettledItems rewards = m3_gameplay->GetFinalReward();
  const auto avatar = std::ranges::find_if(
      rewards, [this](const ItemAmount& item) { return hub.configs.Find<ProtoMesaPlayerAvatar>(item.proto_id); });
  if (rewards.empty()) return std::nullopt;
  return avatar != rewards.end() ? *avatar : rewards.front();
}

bool MesaSerial::LeadsToAvatar() const {
  const std::optional<ItemAmount> reward = FindMainReward();
  // The kind is checked again because FindMainReward falls back to the first item when there is no
  // avatar.
  return reward && hub.configs.Find<ProtoMesaPlayerAvatar>(reward->proto_id);
}

MesaSerial* MesaUISerial::FindShown() {
  const auto* const map = UI::Find<UIMesaSerial>();
  return map ? map->serial : nullptr;
}

const WindowClass* MesaUISerial::GetMainUIType() const {
  return &WindowClass::Of<UIMesaSerial>();
}

void MesaUISerial::ShowLivesRestored() {
  has_shown_reminder_this_session = true;
  UIMesaSerial::Show(serial, UIMesaSerial::Mode::Hud);
}

bool MesaUISerial::ShowMainUI() {
  // False tells the caller that nothing could be shown.
  if (!HasEssentials()) return false;
  // A map that is already open keeps its mode, and the call still succeeds. Otherwise
  // ShowLivesRestored opens it, as both cases need the HUD mode.
  if (!UI::Exists<UIMesaSerial>()) ShowLivesRestored();
  return true;
}

void MesaUISerial::ShowIntroUI() {
  has_shown_reminder_this_session = true;
  UIMesaSerial::Show(serial, UIMesaSerial::Mode::Intro);
}

void MesaUISerial::ShowMilestoneUI(std::int32_t, std::optional<Vec3>, Action) {
  has_shown_reminder_this_session = true;
  UIMesaSerial::Show(serial, UIMesaSerial::Mode::M3Preview);
}

void MesaUISerial::ShowStartUI(Action done) {
  UI::OpenAsync<UIMesaSerialWelcome>({.and_then = std::move(done)}).Forget();
}

void MesaUISerial::ShowFinishConfirmation(bool success, Action done) {
  UIMesaSerialFinishConfirmation::Show(success, std::move(done));
}

void MesaUISerial::Remind() {
  UI::Find<UIHudElements>()->ShowMesaTooltipNestling();
}

void MesaUISerial::TryEnqueueProgressUI(UIQueue& queue) const {
  static const MesaUIEventQueue::Types to_show{EnumMesaUIEvent::ProgressChanged, EnumMesaUIEvent::MilestoneReached,
                                               EnumMesaUIEvent::StepFailed, EnumMesaUIEvent::M3LivesChanged};
  // With none of these events waiting for this mini-event, the map would have nothing to replay,
  // so it is not queued.
  if (!IsContentHere() || serial.hub.ui_events.Count(&serial, &to_show) == 0) return;
  // The window is created later, when its turn in the queue comes, so the callback carries the
  // address of the mini-event and not this object.
  queue.Add(*GetMainUIType(), UI::Untyped<UIMesaSerial>([shown = &serial](UIMesaSerial& window) {
    window.serial = shown;
    window.mode = UIMesaSerial::Mode::M3;
  }));
}

// Warnings of what a player who gives up a level would lose: the last ticket and the way from the station, a ticket and
// the souvenir, or a ticket.

SceneObject* MesaUISerial::TryShowFailedBubble(const ConfUIM3FailedBubble&, SceneObject& root,
                                               const OnPullablePrefabUsed& on_prefab_used) {
  const MesaGameplayM3Checkpoints& gameplay = *serial.m3_gameplay;
  const std::int32_t progress = gameplay.GetProgressCurrent();
  // The journey is already complete, so giving up costs nothing worth a warning.
  if (progress >= gameplay.GetProgressMax()) return nullptr;
  // The start is the progress at the last station passed, and the station is its index, negative
  // before the first one.
  const auto [start, station] = gameplay.GetCheckpointProgress(progress);
  const bool is_last_ticket = gameplay.GetLivesAmount() == 1;
  // Falling back needs both the last ticket and some way made since the station. At progress equal
  // to the start there is nothing to fall back from, and the checks below decide.
  if (is_last_ticket && progress > start) {
    SceneObject& bubble = MakeBubble(
        root, REGRESS,
        station < 0
            ? L::T("Ой! Если сдашься сейчас, <b>потеряешь последний билет</b> и вернешься в самое начало!")
            : L::T("Ой! Если сдашься сейчас, <b>потеряешь последний билет</b> и вернешься к предыдущей станции!"));
    ShowRegress(bubble);
    return &bubble;
  }
  // The souvenir is at stake only if the rules take rewards on any loss and the current level can
  // bring one.
  const bool loses_souvenir =
      gameplay.gameplay_props.rewards_loss_kind() == EnumMesaCheckpointsRewardsLossKind::AnyLoss &&
      gameplay.CanBringSouvenir(progress);
  if (is_last_ticket && !loses_souvenir) return nullptr;  // the train stays where it is, and gets new tickets
  const Place bubble = MakeBubble(root, TWO_CONTAINERS,
                                  loses_souvenir ? L::T("Если сдашься сейчас, потеряешь билет и сувенир!")
                                                 : L::T("Если сдашься сейчас, потеряешь один билет!"));
  ShowTicket(bubble, loses_souvenir);
  const Place souvenir = bubble["fb_two_container/reward/icon_02"];
  souvenir.Show(loses_souvenir);
  if (loses_souvenir) ShowSouvenir(souvenir, on_prefab_used);
  return bubble;
}

SceneObject* MesaUISerial::MakeOwnFailedBubble(SceneObject& root) {
  // Builds the same bubble without a prefab callback, so the result can also be null when there is
  // nothing to lose.
  return TryShowFailedBubble(SettingsOf<ConfUIM3FailedBubble>(serial.hub.configs, "@ui_m3_failed_bubble"), root, {});
}

// The text stands above the place that was given, or in the bubble itself.
SceneObject& MesaUISerial::MakeBubble(SceneObject& root, const char* layout, const std::string& text) const {
  const Place bubble = UIM3FailedBubble::CreateBubble(root, layout, "failed_bubble_" + ShortAlias(&serial.conf));
  Place above = &root;
  // Climbs at most three parents and stops early at the top of the tree, so a shallow root does
  // not lead to a null parent being followed.
  for (int i = 0; i < 3 && above; ++i) above = above->Parent();
  Place label = above ? above.Find("text") : nullptr;
  // The bubble's own text part is shown only when no label was found above, so the warning does
  // not appear twice.
  if (!label) {
    bubble["bubble"].Show();
    label = bubble["bubble/text"];
  }
  label.Write(text);
  return bubble;
}

void MesaUISerial::ShowTicket(Place bubble, bool with_amount) const {
  const ItemAmount ticket = IInventory::MakeItem(serial.m3_gameplay->gameplay_props.conf.lives_currency, 1);
  const Place icon = bubble["fb_two_container/reward/icon_01"];
  icon["icon_spot"].Draw(UIRewardUtils::GetIcon(ticket, true), SpriteFit::PreserveHeight);
  const Place counter = icon["counter"];
  counter.Show(with_amount && ticket.amount > 1);
  counter.Write(UIRewardUtils::GetRewardName(ticket, false));
}

void MesaUISerial::ShowSouvenir(Place place, const OnPullablePrefabUsed& on_prefab_used) const {
  const SettledItems reward = serial.m3_gameplay->GetReward(serial.m3_gameplay->GetProgressCurrent());
  // Avatars are split off because they are drawn in another way and have no amount: the counter is
  // shown only for a reward without one.
  const auto [avatars, others] = SeparateAvatarItem(reward, serial.hub.configs);
  const Place spot = place["icon_spot"], counter = place["counter"];
  counter.Show(avatars.empty());
  // The cast gives null for an avatar record of another type. Such an avatar, like one without a
  // main icon, is drawn with the ordinary reward icon below.
  const auto* const avatar =
      avatars.empty() ? nullptr : dynamic_cast<const ProtoGvntPlayerAvatar*>(UIRewardUtils::GetConf(avatars.front()));
  if (avatar && !avatar->main_ui_icon.empty())
    return SetPlayerAvatarImage(spot, *avatar, PlayerAvatarVariant::SmallIcon, SpriteFit::FitInto, on_prefab_used);
  // The first item is taken without a check, so the reward must not be empty. The caller comes
  // here only after CanBringSouvenir has agreed.
  const SettledItems& shown = avatars.empty() ? others : avatars;
  spot.Draw(UIRewardUtils::GetIcon(shown.front(), true), SpriteFit::PreserveHeight);
  counter.Write(UIRewardUtils::GetRewardName(shown.front(), false));
}

void MesaUISerial::ShowRegress(Place bubble) const {
  const MesaGameplayM3Checkpoints& gameplay = *serial.m3_gameplay;
  const auto [start, checkpoint] = gameplay.GetCheckpointProgress(gameplay.GetProgressCurrent());
  // Before the first station the index is -1, so the next one is 0, the first checkpoint. The
  // signed size keeps this comparison free of unsigned conversion.
  const bool has_next = checkpoint + 1 < std::ssize(gameplay.GetCheckpoints());
  const std::int32_t end =
      has_next ? gameplay.GetCheckpoints()[std::size_t(checkpoint + 1)] : gameplay.GetProgressMax();
  // The share is that of the way between two stations. With checkpoints 5 and 12, progress 8 gives
  // 3 of 7, about 0.43. Past the last checkpoint the end is the maximum: with 20, progress 14
  // gives 2 of 8, or 0.25. Equal ends give 0 and avoid a division by zero.
  const float share = start == end ? 0 : Clamp01(float(gameplay.GetProgressCurrent() - start) / float(end - start));
  for (const char* bar : {"progressbar_blue", "progressbar_red"})
    LinearSmoothProgressBar::Setup(bubble[std::string("event_container/progressbar_plate/") + bar])
        .SetProgress(share, false);
  SetStationVariant(bubble["event_container/stations_start/icon"], checkpoint);
  // After the last station there is no next one, and -1 makes SetStationVariant hide the icon.
  SetStationVariant(bubble["event_container/stations_end/icon"], has_next ? checkpoint + 1 : -1);
}

void MesaUISerial::SetStationVariant(Place icon, std::int32_t checkpoint) const {
  const std::vector<std::string>& icons = serial.m3_gameplay->gameplay_props.conf.checkpoints_icons;
  // Icons repeat when there are fewer of them than checkpoints: with 3 icons and 5 checkpoints,
  // index 4 takes icon 1. Icons beyond the number of checkpoints are not used.
  const std::size_t count = std::min(icons.size(), serial.m3_gameplay->GetCheckpoints().size());
  icon.Show(checkpoint >= 0 && count > 0);
  // The icon is active only for an index of zero or more and a count above zero, so this check
  // also guards the conversion to unsigned and the remainder by zero.
  if (icon->IsActiveSelf()) icon.Draw(icons[std::size_t(checkpoint) % count], SpriteFit::FitInto);
}

}  // namespace game
