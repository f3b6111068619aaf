/*
 * Fills the window that tells players how long they have to wait, and what the ticket would add
 * besides ending the wait. Fill decides between a lasting task and earned rewards, and both ways
 * hand SetupTimer a function for the seconds left. When that time runs out, the window closes
 * itself. For rewards, Update compares their number with rewards_shown and lists them anew when it
 * changes.
 */
#include "battlepass/tickets/ui_golden_ticket_skip_time.h"

#include "battlepass/battle_pass.h"
#include "battlepass/battle_pass_extensions.h"
#include "battlepass/battle_pass_hub.h"
#include "battlepass/tickets/ticket_contents.h"
#include "battlepass/track/ui_battle_pass_reward_card.h"
#include "common/g.h"
#include "common/l.h"
#include "common/object_tree.h"
#include "progression/global_quests/global_quest.h"
#include "ui/place.h"
#include "ui/widgets/timer_view.h"

namespace game {

void UIGoldenTicketSkipTime::Fill() {
  // A window opened for a certain reward has a proto_id and speaks of rewards at once. Only
  // without one is a waiting task looked for, and rewards are the fallback when there is none.
  const GlobalQuest* quest = reward.proto_id == 0 ? FindWaitingQuest() : nullptr;
  if (quest)
    FillWaitForTask(*quest);
  else
    FillWaitForRewards();
  FillBonuses();
}

// Null stands for three cases alike: a season without quests, no permanent quest found, or one
// that is not waiting for its next round.
const GlobalQuest* UIGoldenTicketSkipTime::FindWaitingQuest() const {
  const auto* quests = battle_pass->GetQuests();
  const GlobalQuest* quest =
      quests ? BattlePassExtensions::GetQuest(quests->quest_permanent, *G::self->global_quests, false) : nullptr;
  return quest && quest->IsWaitForRegen() ? quest : nullptr;
}

void UIGoldenTicketSkipTime::FillWaitForTask(const GlobalQuest& quest) {
  PanelPart("window/title/text").Write(L::T("Действует тайм-аут!"));
  // The placeholder is filled with nothing, because the time runs in a label of its own that
  // SetupTimer looks after.
  PanelPart("window/timer_title").Write(L::T("Новое задание появится через: {0}", {""}));
  PanelPart("window/text_description")
      .Write(OnDark(L::T("Активируйте <b>Королевскую карту</b>,  и постоянные задания будут появляться сразу "
                         "без тайм-аута. Так же вы получите:")));
  PanelPart("window/rewards").Hide();
  PanelPart("window/clock").Show();
  // The quest is captured by reference, so it has to outlive the timer.
  SetupTimer([&quest] { return quest.GetRegenInterval(); });
}

void UIGoldenTicketSkipTime::FillWaitForRewards() {
  BattlePassPartRewards& track = battle_pass->GetProgress().rewards;
  PanelPart("window/title/text").Write(L::T("Тайм-аут на получение наград"));
  PanelPart("window/timer_title").Write(L::T("Очередную награду можно забрать через:"));
  PanelPart("window/text_description")
      .Write(OnDark(L::T("Активируйте <b>Королевскую карту</b>,  и заберите все заработанные награды сразу без "
                         "задержки. Так же вы получите:")));
  ShowWaitingRewards();
  // The timer goes on to the next reward when the time of one is over.
  SetupTimer([&track, &hub = battle_pass->GetHub()] {
    // The reward is looked up on each call and never kept, so the time shown is that of whichever
    // comes first now. Without one the 0 lets the timer run out, which closes the window.
    const BattlePassReward* first = track.GetFirstUnlockWithTimer(hub.GetTime());
    return first ? first->GetTimeLeft(hub.GetTime()) : 0;
  });
}

void UIGoldenTicketSkipTime::ShowWaitingRewards() {
  BattlePassPartRewards& track = battle_pass->GetProgress().rewards;
  const auto waiting = track.GetRegularRewardsWithUnlockTime(battle_pass->GetHub().GetTime());
  rewards_shown = waiting.size();
  PanelPart("window/rewards/text").Write(L::T("Доступно наград с тайм-аутом: {0}", {rewards_shown}));
  // A refill hides the cards of the last one, and the pattern with them. That is why the clones
  // have to be switched on one by one.
  SetActiveAllChildren(PanelPart("window/rewards/viewport/content"), false);
  for (const BattlePassReward* one : waiting) {
    SceneObject& card = CloneTpl(PanelPart("window/rewards/viewport/content/card"));
    card.SetActive(true);
    // The list holds const pointers, so the reward is fetched again from the track by its index,
    // which must be its position in regular_rewards.
    AddComponentOnce<UIBattlePassRewardCard>(card).Init(*battle_pass, track.regular_rewards[std::size_t(one->index)],
                                                        nullptr, nullptr);
  }
}

// Update leaves out the rewards whose time is over. The window closes with the last of them.
void UIGoldenTicketSkipTime::Update() {
  // While a task is awaited rewards_shown stays 0, so nothing is refilled. With a single reward
  // left the timer does the closing. Going from 3 waiting rewards to 2 draws the list again.
  if (rewards_shown <= 1) return;
  const std::uint32_t now = battle_pass->GetHub().GetTime();
  if (battle_pass->GetProgress().rewards.GetAllWithUnlockTimeCount(now) != rewards_shown) ShowWaitingRewards();
}

void UIGoldenTicketSkipTime::SetupTimer(std::function<std::uint32_t()> seconds_left) {
  auto& timer = AddComponentOnce<TimerView>(PanelPart("window/time_counter/text"));
  timer.format = TimerView::Format::Interval;
  // Set before Init, so that the callback is there even if no time is left from the start.
  timer.on_time_run_out = [this] { CloseSelf(); };  // no time is left to skip
  timer.Init(std::move(seconds_left));
}

void UIGoldenTicketSkipTime::FillBonuses() {
  const auto [usual, with_ticket] = TicketContents::GetLives(*conf);
  const Place bonuses = PanelPart("window/window_hole");
  bonuses["reward_icon/text"].Write(L::T("Награды"));
  bonuses["heart_icon"].Show(with_ticket > usual);
  bonuses["heart_icon/text"].Write(L::T("{0} жизней вместо {1}", {with_ticket, usual}));
  bonuses["heart_icon/counter"].Write(std::to_string(with_ticket));
  bonuses["avatar_icon/text"].Write(L::T("Особенная рамка и имя"));
  bonuses["avatar_icon/you"].Write(L::T("Вы"));
  // An empty time means that no boosters are lent, and the text then speaks of the unique one. If
  // the season has neither, the icon is hidden.
  const std::string lent = TicketContents::GetTimeOfLentBoosters(*conf);
  bonuses["booster_icon"].Show(!lent.empty() || TicketContents::HasUniqueBooster(*conf));
  bonuses["booster_icon/text"].Write(lent.empty() ? L::T("Уникальный бустер")
                                                  : L::T("Безлимитные бустеры на\n {0}", {lent}));
}

}  // namespace game
