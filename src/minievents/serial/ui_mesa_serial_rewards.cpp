/*
 * Shows which souvenirs the case will bring, and presents them when a station gives them out.
 * HandOut splits the rewards into avatars and the rest, shows the rest in a window, hands over,
 * and then opens the avatars' own window before it reports the end. Both windows of this kind hide
 * their layout's places and let PlaceAt show as many as they need. The handing over is asked for
 * both on collecting and after the window, so the gameplay has to bear a second call for the same
 * event.
 */
#include "minievents/serial/ui_mesa_serial_rewards.h"

#include <algorithm>

#include "common/l.h"
#include "common/object_tree.h"
#include "core/text/format.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/scroll_view.h"
#include "minievents/serial/mesa_serial.h"
#include "minievents/windows/ui_mesa_avatar_reward.h"
#include "progression/inventory/item_lists.h"
#include "records/shared/player_avatars.h"
#include "script/nodes/flow_nodes.h"
#include "ui/motion/open_states.h"
#include "ui/motion/ui_appear_animations.h"
#include "ui/rewards/item_pictures.h"
#include "ui/rewards/reward_slots.h"
#include "ui/rewards/ui_reward_utils.h"
#include "ui/sound/sound.h"
#include "ui/ui.h"
#include "ui/ui_extensions.h"
#include "ui/widgets/continue_button.h"
#include "world/characters/avatars/avatars.h"

namespace game {
namespace {

constexpr const char* AVATAR = "character_texture_render/texture_render/pivot";

// The n-th place of as many rows as there must be. The first row is the template.
Place PlaceAt(Place rows, const char* row_name, const char* place_name, int n) {
  const Place tpl = rows[Format(row_name, {1})];
  // The template's child count is the width of a row, so it needs at least one child. With 4 in a
  // row, n = 5 falls in row 2, place 2. Rows that the layout already has are used before new ones
  // are cloned.
  const int width = tpl->ChildCount();
  const std::string name = Format(row_name, {n / width + 1});
  Place row = rows.Find(name);
  if (!row) {
    row = &CloneTpl(tpl);
    row->SetName(name);
    // The clone comes with the places already shown in the first row, so they are turned off.
    SetActiveAllChildren(row, false);
  }
  row.Show();
  const Place place = row[Format(place_name, {n % width + 1})];
  place.Show();
  return place;
}

// PlaceAt only ever shows, so this has to run before the first place is asked for, or samples from
// the layout would remain.
void HidePlaces(SceneObject& rows) {
  for (int i = 0; i < rows.ChildCount(); ++i) {
    rows.Child(i).SetActive(false);
    SetActiveAllChildren(rows.Child(i), false);
  }
}

}  // namespace

void MesaSerialRewards::HandOut(MesaSerial& serial, std::shared_ptr<MesaUIEventApplyCumulativeRewards> uie,
                                std::function<void()> done) {
  // The list is picked before anything is handed out, and both windows work from it.
  const auto [avatars, others] =
      SeparateAvatarItem(Collapse(serial.m3_gameplay->PickHandOut(*uie)), serial.hub.configs);
  // This is the last stage, so done is called exactly here: at once without avatars, otherwise by
  // way of their window.
  const auto show_avatars = [avatars, done] {
    if (avatars.empty())
      done();
    else
      UIMesaAvatarReward::Open(avatars, done);
  };
  // The journey is captured by reference and must outlive the windows, while the event is kept
  // alive by its shared pointer.
  const auto hand_out = [&serial, uie, show_avatars] {
    serial.m3_gameplay->HandOut(*uie);  // also when the window has failed
    show_avatars();
  };
  // With nothing but avatars, or nothing at all, the souvenirs' window is skipped.
  if (others.empty())
    hand_out();
  else
    UIMesaSerialApplyCumulativeRewards::Show(serial, uie, others, hand_out);
}

void UIMesaSerialCumulativeRewards::Show(MesaSerial& serial, std::function<void()> done) {
  UI::OpenAsync<UIMesaSerialCumulativeRewards>(
      {.init = [&serial](auto& window) { window.serial = &serial; }, .and_then = std::move(done)})
      .Forget();
}

const MesaGameplayM3Checkpoints& UIMesaSerialCumulativeRewards::gameplay() const {
  return *serial->m3_gameplay;
}

void UIMesaSerialCumulativeRewards::Start() {
  const bool at_the_end = gameplay().GivesAtTheEnd();
  Part("ui_safe_area/title_txt").Write(L::T("Сувениры"));
  Part("message_text")
      .Write(at_the_end ? L::T("Вы получите эти награды, когда доберетесь до последней станции!")
                        : L::T("Вы получите эти награды, когда доберетесь до следующей станции!"));
  UIExtensions::SetAvatar(Part(AVATAR), GetAvatarSpec());
  Part("ui_safe_area/back_btn_anchor/back_btn_anim/back_btn_img").OnPress([this] { CloseSelf(); });
  const std::optional<ItemAmount> main_reward = serial->FindMainReward();
  // The main reward is optional, and without one its whole corner is hidden.
  Part("avatar_anim").Show(main_reward.has_value());
  if (main_reward) Part("avatar_anim/image").Draw(UIRewardUtils::GetIcon(*main_reward, true), SpriteFit::FitInto);
  Part("avatar_anim/text").Show(serial->LeadsToAvatar());
  Part("avatar_anim/text")
      .Write(at_the_end ? L::T("Гарантированный аватар") : L::T("Вы получите аватар на последней станции!"));
  SceneObject& plates = Part("lockbox/lockbox_opened/scroll_view").As<ScrollView>().content->Owner();
  HidePlaces(plates);
  const auto [first, end] = ChooseSteps();
  // The range leaves out its end, and places are counted from its beginning: for steps 3 to 6,
  // step 3 goes into place 0 and step 5 into place 2.
  for (std::int32_t step = first; step < end; ++step)
    FillSlot(PlaceAt(plates, "plate_{0:00}", "slot_{0:00}", step - first), step);
}

std::pair<std::int32_t, std::int32_t> UIMesaSerialCumulativeRewards::ChooseSteps() const {
  // When the case opens only at the last station, the whole journey's rewards are in it.
  if (gameplay().GivesAtTheEnd()) return {0, gameplay().GetProgressMax()};
  const auto [start, checkpoint] = gameplay().GetCheckpointProgress(gameplay().GetProgressCurrent());
  const std::vector<std::int32_t>& checkpoints = gameplay().GetCheckpoints();
  // Otherwise the list covers the leg under way. With stations at 3, 6 and 9 and a last step of 8,
  // a leg from 3 with station index 0 gives steps 3 to 6; the next, from 6 with index 1, would end
  // at 9 and is cut to 8. Past the last station the leg ends at the last step.
  const auto next = std::size_t(checkpoint + 1);
  // A station may lie beyond the last step.
  const std::int32_t last = gameplay().GetProgressMax(), end = next < checkpoints.size() ? checkpoints[next] : last;
  return {std::min(start, last), std::min(end, last)};
}

void UIMesaSerialCumulativeRewards::FillSlot(Place slot, std::int32_t step) {
  const SettledItems reward = gameplay().GetReward(step);
  const bool is_claimed = gameplay().IsRewardClaimed(step), is_failed = gameplay().IsStepFailed(step);
  // A claimed or failed step counts as reached even if the current progress lies before it, as it
  // may after a rollback.
  const bool is_reached = is_claimed || is_failed || step < gameplay().GetProgressCurrent();
  // Everything is hidden first, so that a step without a reward leaves a bare place with at most
  // its done or fail mark.
  for (const char* part : {"placeholder", "text_01", "text_02"}) slot[part].Hide();
  slot["done"].Show(is_claimed);
  slot["fail"].Show(is_failed);
  slot.As<CanvasGroup>().alpha = is_reached ? 1 : 0.5f;
  if (reward.empty()) return;
  const Place picture = slot["placeholder"];
  picture.Show();
  const auto [avatars, others] = SeparateAvatarItem(reward, serial->hub.configs);
  // An avatar is shown in preference to what comes with it. The reward isn't empty here, so one of
  // the two lists has a first item.
  const ItemAmount& item = avatars.empty() ? others.front() : avatars.front();
  if (const auto* avatar = dynamic_cast<const ProtoGvntPlayerAvatar*>(UIRewardUtils::GetConf(item))) {
    // The avatar's picture may borrow layouts, which OnRelease gives back. The texts stay hidden
    // for it.
    return SetPlayerAvatarImage(picture, *avatar, PlayerAvatarVariant::SmallIcon, SpriteFit::FitInto,
                                lent_layouts.Adder());
  }
  picture.Draw(UIRewardUtils::GetIcon(item, true), SpriteFit::PreserveHeight);
  // Reached and coming steps have texts of their own, and only one of the two is shown.
  const Place text = slot[is_reached ? "text_01" : "text_02"];
  text.Show(avatars.empty());
  // The layout may lack this text.
  if (text) text.Write(UIRewardUtils::GetRewardName(item, false));
}

void UIMesaSerialCumulativeRewards::OnRelease() {
  lent_layouts.GiveBack();
  UIWindowBase::OnRelease();
}

bool UIMesaSerialCumulativeRewards::OnAndroidBack() {
  CloseSelf();
  return true;
}

void UIMesaSerialApplyCumulativeRewards::Show(MesaSerial& serial,
                                              std::shared_ptr<MesaUIEventApplyCumulativeRewards> uie,
                                              const SettledItems& rewards, std::function<void()> done) {
  // The rewards are captured as a copy, because the caller's list may be gone by the time the
  // window opens.
  const auto init = [=, &serial](auto& window) {
    window.serial = &serial;
    window.uie = uie;
    window.rewards = rewards;
  };
  UI::OpenAsync<UIMesaSerialApplyCumulativeRewards>({.init = init, .and_then = std::move(done)}).Forget();
}

void UIMesaSerialApplyCumulativeRewards::Start() {
  Part("ui_safe_area/title_txt").Write(L::T("Сувениры"));
  Part("message_text")
      .Write(serial->m3_gameplay->GivesAtTheEnd() ? L::T("Вы добрались до последней станции и получили эти награды!")
                                                  : L::T("Вы добрались до станции и получили эти награды!"));
  UIExtensions::SetAvatar(Part(AVATAR), GetAvatarSpec());
  MakeContinueButton(Part("continue_btn"), [this] { Next(); });
  FillRewards();
}

void UIMesaSerialApplyCumulativeRewards::FillRewards() {
  Sound::PlayOnceAt("sound/ui/getting_extra_moves");
  const Place rows = Part("reward_anim/reward_layouts");
  HidePlaces(rows);
  for (int i = 0; i < std::ssize(rewards); ++i) {
    // Slots are stored in the order of the rewards, because Collect passes both lists to the
    // flight, which starts from these slots.
    const Place slot = PlaceAt(rows, "layout_{0:00}", "reward_{0:00}", i)["reward_01"];
    RewardSlots::Fill(slot, rewards[std::size_t(i)]);
    slots.push_back(slot);
  }
}

void UIMesaSerialApplyCumulativeRewards::Next() {
  // The first press, in the open state, plays the rewards; one in the opened_reward state collects
  // them. A press during an animation between the two does nothing. A window without animations
  // collects at once.
  if (!anims) return Collect();
  Animator& animator = *anims->helper->animator;
  if (IsOpen(animator))
    animator.SetTrigger("reward");
  else if (animator.IsIn("opened_reward"))
    Collect();
}

bool UIMesaSerialApplyCumulativeRewards::OnAndroidBack() {
  // The back key does what the button does, so it can't pass over the rewards.
  Next();
  return true;
}

void UIMesaSerialApplyCumulativeRewards::Collect() {
  // A second press while the window closes must not hand out or fly the rewards again.
  if (std::exchange(is_collected, true)) return;
  // The rewards are given before the flight, which is then mere show: if it is cut short, nothing
  // is lost.
  serial->m3_gameplay->HandOut(*uie);
  if (anims) {
    UIAnimHelper::Clip fade(NameHash("close_reward"));
    fade.fire_and_forget = true;
    // The guard raises the flag that the user's interaction is required around the flight, and
    // takes it down afterwards.
    const RunnableNode flight(
        Script::Seq(MakeNode<SysScript::DelegateGuard>([] { UI::SetUserInteractionRequiredFlag(true); },
                                                       [] { UI::SetUserInteractionRequiredFlag(false); }),
                    UIRewardUtils::BuildRewardsFlightScript(slots, rewards, {})));
    // The closing animation is replaced before CloseSelf starts it, so closing plays the fade and
    // then the flight.
    anims->AnimationClose = UIAnimHelper::Playback::Seq({fade, flight});
  }
  CloseSelf();
}

}  // namespace game
