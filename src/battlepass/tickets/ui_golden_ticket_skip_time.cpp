#include "battlepass/tickets/ui_golden_ticket_skip_time.h"

#include "battlepass/battle_pass.h"
#include "battlepass/battle_pass_extensions.h"
#include "battlepass/battle_pass_hub.h"
#include "battlepass/tickets/ticket_contents.h"
#include "battlepass/track/ui_battle_pass_reward_card.h"
#include "common/g.h"
#include "common/l.h"
#include "progression/global_quests/global_quest.h"
#include "ui/ui_extensions.h"
#include "ui/widgets/timer_view.h"

namespace game {

void UIGoldenTicketSkipTime::Fill() {
  const GlobalQuest* quest = reward.proto_id == 0 ? FindWaitingQuest() : nullptr;
  if (quest)
    FillWaitForTask(*quest);
  else
    FillWaitForRewards();
  FillBonuses();
}

const GlobalQuest* UIGoldenTicketSkipTime::FindWaitingQuest() const {
  const auto* quests = battle_pass->GetQuests();
  const GlobalQuest* quest =
      quests ? BattlePassExtensions::GetQuest(quests->quest_permanent, *G::self->global_quests, false) : nullptr;
  return quest && quest->IsWaitForRegen() ? quest : nullptr;
}

void UIGoldenTicketSkipTime::FillWaitForTask(const GlobalQuest& quest) {
  UIExtensions::SetText(&Part("window/title/text"), L::T("Действует тайм-аут!"));
  UIExtensions::SetText(&Part("window/timer_title"), L::T("Новое задание появится через: {0}", {""}));
  UIExtensions::SetText(
      &Part("window/text_description"),
      OnDark(L::T("Активируйте <b>Королевскую карту</b>,  и постоянные задания будут появляться сразу "
                  "без тайм-аута. Так же вы получите:")));
  Part("window/rewards").SetActive(false);
  Part("window/clock").SetActive(true);
  SetupTimer([&quest] { return quest.GetRegenInterval(); });
}

void UIGoldenTicketSkipTime::FillWaitForRewards() {
  BattlePassPartRewards& track = battle_pass->GetProgress().rewards;
  const std::uint32_t now = battle_pass->GetHub().GetTime();
  const auto waiting = track.GetRegularRewardsWithUnlockTime(now);
  UIExtensions::SetText(&Part("window/title/text"), L::T("Тайм-аут на получение наград"));
  UIExtensions::SetText(&Part("window/timer_title"), L::T("Очередную награду можно забрать через:"));
  UIExtensions::SetText(
      &Part("window/text_description"),
      OnDark(L::T("Активируйте <b>Королевскую карту</b>,  и заберите все заработанные награды сразу без "
                  "задержки. Так же вы получите:")));
  UIExtensions::SetText(&Part("window/rewards/text"), L::T("Доступно наград с тайм-аутом: {0}", {waiting.size()}));
  SceneObject& pattern = Part("window/rewards/viewport/content/card");
  for (const BattlePassReward* one : waiting) {
    SceneObject& card = CloneTpl(pattern);
    card.SetActive(true);
    AddComponentOnce<UIBattlePassRewardCard>(card).Init(*battle_pass, track.regular_rewards[std::size_t(one->index)],
                                                        nullptr, nullptr);
  }
  pattern.SetActive(false);
  // The timer goes on to the next reward when the time of one is over.
  SetupTimer([&track, &hub = battle_pass->GetHub()] {
    const BattlePassReward* first = track.GetFirstUnlockWithTimer(hub.GetTime());
    return first ? first->GetTimeLeft(hub.GetTime()) : 0;
  });
}

void UIGoldenTicketSkipTime::SetupTimer(std::function<std::uint32_t()> seconds_left) {
  auto& timer = AddComponentOnce<TimerView>(Part("window/time_counter/text"));
  timer.format = TimerView::Format::Interval;
  timer.Init(std::move(seconds_left));
}

void UIGoldenTicketSkipTime::FillBonuses() {
  const auto [usual, with_ticket] = TicketContents::GetLives(*conf);
  SceneObject& bonuses = Part("window/window_hole");
  UIExtensions::ChildText(bonuses, "reward_icon/text", L::T("Награды"));
  UIExtensions::ChildText(bonuses, "heart_icon/text", L::T("{0} жизней вместо {1}", {with_ticket, usual}));
  UIExtensions::ChildText(bonuses, "heart_icon/counter", std::to_string(with_ticket));
  UIExtensions::ChildText(bonuses, "avatar_icon/text", L::T("Особенная рамка и имя"));
  UIExtensions::ChildText(bonuses, "avatar_icon/you", L::T("Вы"));
  UIExtensions::ChildText(
      bonuses, "booster_icon/text",
      TicketContents::LendsBoosters(*conf) ? L::T("Безлимитные бустеры на\n 1 час") : L::T("Уникальный бустер"));
}

}  // namespace game
