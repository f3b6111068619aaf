/*
 * Sets up the tabs beside the track and the quests behind one of them. FillMore joins the quests
 * to the rest of the window through callbacks: the end of a reward's flight moves the header's
 * progress, and a task update makes the track look for new rewards. In a season without quests the
 * tabs are hidden and the other methods leave them alone.
 */
#include "battlepass/windows/ui_battle_pass_main_base_with_behaviour.h"

#include "battlepass/battle_pass.h"
#include "battlepass/battle_pass_extensions.h"
#include "battlepass/quests/ui_battle_pass_quests_behaviour.h"
#include "battlepass/track/ui_battle_pass_behaviour.h"
#include "battlepass/track/ui_battle_pass_rewards_behaviour.h"
#include "common/l.h"
#include "engine/canvas/button.h"

namespace game {
namespace {

constexpr const char *TABS = "panel_anchor/panel_anim/tabs", *REWARDS = "panel_anchor/panel_anim/tabs/rewards",
                     *QUESTS = "panel_anchor/panel_anim/tabs/quests";

}  // namespace

void UIBattlePassMainBaseWithBehaviour::FillMore() {
  Part(TABS).Show(battle_pass->GetQuests() != nullptr);
  if (!battle_pass->GetQuests()) return;
  Part(std::string(REWARDS) + "/text").Write(L::T("Награды"));
  Part(std::string(QUESTS) + "/text").Write(L::T("Задания"));
  quests = &NewComponentOnce<UIBattlePassQuestsBehaviour>();
  // Stays empty when the season sells no ticket, so the quests then get no action for skipping
  // time.
  std::function<void()> skip_time;
  if (BattlePassExtensions::SellsTicket(*battle_pass)) skip_time = [this] { OpenSkipTimeWithReward({}); };
  quests->Init(*battle_pass, script,
               {.RewardFlightCompleteRoutine = [this] { return header->UpdateProgressRoutine(); },
                .UpdateTaskComplete = [this] { rewards->CheckNewRewards(); },
                .OnPermanentTimerSkipTime = std::move(skip_time)});
}

void UIBattlePassMainBaseWithBehaviour::OnTicket() {
  UIBattlePassMainBase::OnTicket();
  // Null when FillMore found no quests in the season.
  if (quests) quests->EndWaiting();
}

void UIBattlePassMainBaseWithBehaviour::SwitchTab() {
  if (!quests) return;
  const bool is_on_quests = Part(QUESTS).As<engine::Toggle>().IsOn();
  Part(is_on_quests ? REWARDS : QUESTS).As<engine::Toggle>().Set(true);
}

}  // namespace game
