/*
 * Fills in what the windows of several tournaments have in common: names, countdowns, table rows,
 * reward bubbles and the choice of the next level sequence. The functions here keep no state of
 * their own: scene objects carry what is shown, and limits, keyed by tournament id, remember which
 * windows were seen. Bubbles are filled and placed in ShowGiftsFor, which ShowGiftsAt and
 * ShowGoldenGiftsFor reach after working out a position or a counter, and they close through
 * HideTooltip.
 */
#include "competitions/tournaments/tmnt_helper.h"

#include <algorithm>

#include "common/g.h"
#include "common/l.h"
#include "common/object_tree.h"
#include "competitions/tournaments/tmnt_ref.h"
#include "core/collections.h"
#include "core/text/format.h"
#include "engine/drawing/camera.h"
#include "engine/motion/animator.h"
#include "match3/flow/level_sequence_manager.h"
#include "progression/inventory/available_items.h"
#include "progression/inventory/limits.h"
#include "progression/rewards/conditional_rewards_utils.h"
#include "ui/motion/open_states.h"
#include "ui/players/ui_helper.h"
#include "ui/rewards/ui_widget_reward_hint_popup.h"
#include "ui/ui.h"
#include "ui/ui_extensions.h"
#include "ui/widgets/timer_view.h"

namespace game {
namespace {

constexpr const char* GIFTS = "gifts_message_anim/plate_01";
constexpr float GIFTS_CLOSE_TIME = 0.5f;
constexpr float LOWER_PART = 0.4f;  // of the screen, where a bubble goes above its icon

LimitBitSwitchAdapter MilestoneMask(EnumLimit limit, std::uint32_t tmnt_id) {
  return {*G::self->limits, {limit, tmnt_id}, G::GetTimeStamp};
}

// The maker may go on counting from one tournament to the next. The highest bit of a limit can't be kept.
std::int32_t BitOf(std::uint32_t milestone_id) {
  // Gives bits 0 to 30: milestone 30 goes to bit 30, 31 to bit 0 and 40 to bit 9. Milestones of
  // one tournament need ids that don't differ by a multiple of 31, or they would share a bit.
  return std::int32_t(milestone_id % 31);
}

Task<void> HideAfterClosing(Ref<SceneObject> tooltip) {
  co_await Seconds{GIFTS_CLOSE_TIME};
  // During the wait the bubble may have been destroyed, which the Ref tells, or opened again.
  // Without the second test a reopened bubble would vanish because of the earlier close.
  if (tooltip && !IsOpen(AsComponent<Animator>(*tooltip))) tooltip->SetActive(false);
}

}  // namespace

// Names

std::string UITmntHelper::GetHumanName(const TmntInfo& info) {
  switch (info.type) {
    case EnumTmntType::Individual: return L::T("Светский раут");
    case EnumTmntType::Champs: return L::T("Высший свет");
    case EnumTmntType::Clubs: return L::T("Первенство клубов");
    case EnumTmntType::Chest: return L::T("Чаепитие в клубе");
    case EnumTmntType::Bugz: return L::T("Прогулка в саду");
    case EnumTmntType::Gvnt: return L::T("Клуб путешественников");
    case EnumTmntType::RainbowRush: return L::T("Радужный раж");
    case EnumTmntType::BakeryMarathon: return L::T("Марафон Капкейков");
    default: return "";
  }
}

std::string UITmntHelper::GetLeagueName(EnumTmntIndividualLeague league) {
  switch (league) {
    case EnumTmntIndividualLeague::Lady: return L::T("Дамская ассамблея");
    case EnumTmntIndividualLeague::Fancy: return L::T("Модная ассамблея");
    case EnumTmntIndividualLeague::Noble: return L::T("Дворянская ассамблея");
    case EnumTmntIndividualLeague::King: return L::T("Королевская ассамблея");
    case EnumTmntIndividualLeague::Great: return L::T("Великая ассамблея");
    case EnumTmntIndividualLeague::National: return L::T("Национальная ассамблея");
    case EnumTmntIndividualLeague::Worldwide: return L::T("Мировая ассамблея");
    default: return L::T("Просто ассамблея");
  }
}

std::string UITmntHelper::PlayerName(const std::string& name) {
  return name.empty() ? L::T("Игрок") : Label::Literal(name);
}

TimerView& UITmntHelper::SetupTimer(SceneObject& label, const ITmnt& tmnt, Action on_end) {
  TimerView& timer = UIHelper::AddTimerViewWithLeadingMinutes(label);
  timer.SetEnabled(true);
  // TmntHub::Apply may put a new object in the tournament's place while the timer runs, so the
  // callbacks hold a TmntRef, not the reference that was passed in.
  timer.Init([tmnt = TmntRef(tmnt)] { return tmnt->SecondsLeft(G::time_stamp()); });
  timer.on_time_run_out = [tmnt = TmntRef(tmnt), timer = &timer, on_end = std::move(on_end)] {
    // The countdown stops before its label gets a word instead. Time running out doesn't yet mean
    // results: until IsFinished holds, the label says that scores are being counted.
    timer->SetEnabled(false);
    Place(timer->Owner()).Write(TmntExtensions::IsFinished(*tmnt) ? L::T("Результаты") : L::T("Подсчет"));
    if (on_end) on_end();
  };
  return timer;
}

// Rows

void UITmntHelper::ShowTopPlaceMark(Place row, std::int32_t place, std::string prefix) {
  // Only the first three places have a mark. Place 0 with the prefix "club" shows club/mark_01
  // with the text 1; without a prefix it is mark_01.
  if (place < 0 || place > 2) return;
  if (!prefix.empty()) prefix += '/';
  const Place mark = row[Format("{0}mark_{1:00}", {prefix, place + 1})];
  mark["text"].Write(std::to_string(place + 1));
  mark.Show();
  if (const Place counter = row.Find(prefix + "counter_container_01")) counter.Hide();
}

void UITmntHelper::SetGiftSprite(SceneObject& icon, std::int32_t place) {
  // Places beyond the last sprite share it: with four sprites, place 2 takes index 2 and place 9
  // takes index 3.
  UIExtensions::SelectBoxSprite(icon, std::min(place, icon.ChildCount() - 1));
}

SettledItems UITmntHelper::TryAddConditionalRewards(EnumTmntType type, const std::vector<ItemAmount>& rewards,
                                                    std::uint32_t place_or_milestone) {
  SettledItems all = G::self->conditional_rewards->TryGetTmntReward(type, place_or_milestone).value_or(SettledItems());
  AddRange(all, SeparateAvailableItems(rewards));
  return all;
}

void UITmntHelper::SetupConditionalReward(EnumTmntType type, Place row, std::uint32_t place_or_milestone) {
  ConditionalRewardsUtils::TrySetupRewardToSlot(
      [row] { return row.Find("plate/advent_icon"); },
      [=] { return G::self->conditional_rewards->TryGetTmntReward(type, place_or_milestone); },
      EnumIconDisplayMode::InstantiatePrefab, nullptr, false);
}

// Added to a goal's index, the offset makes the goals end at the last look: five looks and three
// rewards give 2, so goals 0 to 2 take looks 2 to 4. With more rewards than looks it is negative,
// and SetupGoldenRewardIcon shows no look for an index below 0.
std::int32_t UITmntHelper::GetGoldenRewardIconIndexOffset(Place root, std::size_t rewards_amount) {
  return root["image/image_top"]->ChildCount() - std::int32_t(rewards_amount);
}

void UITmntHelper::SetupGoldenRewardIcon(Place root, std::int32_t index) {
  for (const char* part : {"image/image_bottom", "image/image_top"}) {
    const Place looks = root[part];
    for (std::int32_t i = 0; i < looks->ChildCount(); ++i) looks[Format("image_{0:00}", {i + 1})].Show(i == index);
  }
}

// Bubbles

void UITmntHelper::ShowGiftsFor(const Bubble& bubble, const SettledItems& reward,
                                const std::optional<std::string>& title) {
  const Place tooltip = bubble.tooltip;
  tooltip.Show();
  OpenOnce(tooltip.As<Animator>());
  // The offset is added after the world position has been turned into the parent's space, so it is
  // measured in the parent's units.
  tooltip->transform.SetLocalPosition(tooltip->Parent()->transform.PointToLocal(bubble.pos) + bubble.offset);
  const Place plate = tooltip[GIFTS];
  tooltip["gifts_message_anim/plate_mark_up"].Show(bubble.show_mark_up);
  tooltip["gifts_message_anim/plate_mark_down"].Show(!bubble.show_mark_up);
  // The press comes after this call, when the Bubble, a temporary in ShowGiftsAt, is gone. So the
  // callback keeps the owner's address and the tooltip, and the owner must live as long as the
  // tooltip can be pressed.
  tooltip["gifts_message_anim/background_tap"].OnPress(
      [owner = &bubble.owner, tooltip] { HideTooltip(*owner, *tooltip); });
  UIWidgetRewardHintPopup::FillSlots(plate, reward, title);
}

void UITmntHelper::ShowGiftsAt(Component& owner, SceneObject& tooltip, const SceneObject& icon,
                               const SettledItems& reward) {
  const Vec3 pos = icon.transform.Position();
  // An icon at height 0.3 of the screen gets its bubble 100 units above and the lower mark; one at
  // 0.7 gets it 130 below and the upper mark.
  const bool is_low = UI::camera->WorldToViewport(pos).y <= LOWER_PART;
  ShowGiftsFor({owner, tooltip, pos, is_low ? Vec3{6, 100, 0} : Vec3{6, -130, 0}, !is_low}, reward);
}

void UITmntHelper::ShowGoldenGiftsFor(Component& owner, SceneObject& tooltip, const SceneObject& icon,
                                      const ConfTmntMedalsReward& reward, std::int32_t medals_left) {
  const Place counter = Place(tooltip)[GIFTS]["medal_counter"];
  counter["text"].Write(L::T("Соберите /note count of medals goes after"));
  counter["plate/text"].Write(std::to_string(medals_left));
  ShowGiftsAt(owner, tooltip, icon, SeparateAvailableItems(reward.items));
}

void UITmntHelper::HideTooltip(Component& owner, SceneObject& tooltip) {
  if (!tooltip.IsActiveSelf()) return;
  AsComponent<Animator>(tooltip).SetTrigger("close");
  owner.StartRoutine(HideAfterClosing(&tooltip));
}

// Windows that were shown

void UITmntHelper::SetCongratsShown(std::uint32_t tmnt_id) {
  G::self->limits->Inc({EnumLimit::tmnt_congratulated, tmnt_id}, G::time_stamp());
}

bool UITmntHelper::CongratsAlreadyShown(std::uint32_t tmnt_id) {
  return G::self->limits->IsMax({EnumLimit::tmnt_congratulated, tmnt_id});
}

void UITmntHelper::SetMilestoneCongratsShown(std::uint32_t tmnt_id, std::uint32_t milestone_id) {
  // Id 0 goes to a limit of its own, so the reward for a place isn't mixed up with milestone 31,
  // which also has bit 0.
  if (milestone_id == 0) return SetCongratsShown(tmnt_id);
  MilestoneMask(EnumLimit::tmnt_milestone_congrats_seen_mask, tmnt_id).Set(BitOf(milestone_id));
}

bool UITmntHelper::MilestoneCongratsAlreadyShown(std::uint32_t tmnt_id, std::uint32_t milestone_id) {
  if (milestone_id == 0) return CongratsAlreadyShown(tmnt_id);
  return MilestoneMask(EnumLimit::tmnt_milestone_congrats_seen_mask, tmnt_id).IsOn(BitOf(milestone_id));
}

bool UITmntHelper::IsTeaPartyHeld(std::uint32_t tmnt_id) {
  const auto& milestones = G::self->tmnt_hub->config().chest.milestones;
  // The last milestone in the settings must be the final one. With no milestones the id is 0,
  // which asks about the congratulation for the place.
  return MilestoneCongratsAlreadyShown(tmnt_id, milestones.empty() ? 0 : milestones.back().id);
}

bool UITmntHelper::CanInvite(const ITmnt& tmnt) {
  const TmntInfo& info = tmnt.Info();
  return !TmntExtensions::IsBeingCounted(tmnt) && !(HasMilestones(info.type) && IsTeaPartyHeld(info.id));
}

void UITmntHelper::SetMilestoneShown(std::uint32_t tmnt_id, std::uint32_t milestone_id) {
  MilestoneMask(EnumLimit::tmnt_milestone_seen_mask, tmnt_id).Set(BitOf(milestone_id));
}

bool UITmntHelper::MilestoneAlreadyShown(std::uint32_t tmnt_id, std::uint32_t milestone_id) {
  return MilestoneMask(EnumLimit::tmnt_milestone_seen_mask, tmnt_id).IsOn(BitOf(milestone_id));
}

// The order decides: a bonus on the current main level goes first, even when the main sequence is
// complete. Champions' levels come only after the main ones, while that tournament is active and
// allowed. Null means that there is nothing to play.
LevelSequence* UITmntHelper::GetMainOrChampsSequence(const TmntHub& hub, LevelSequenceManager& levels) {
  LevelSequence* const main = levels.FindMainSequence();
  if (!main) return nullptr;
  const BonusLevels* const bonus = levels.GetBonusLevels();
  if (bonus && bonus->HasBonusOnLevel(main->GetLevelNumber())) return bonus->sequence.get();
  if (!main->IsComplete()) return main;
  const auto* const champs = hub.FindAllowed<TmntChamps>();
  return champs ? &champs->GetLevelSequence() : nullptr;
}

}  // namespace game
