#include "world/idle/tasks/feature_reminders.h"

#include <algorithm>
#include <utility>

#include "battlepass/battle_pass_hub.h"
#include "battlepass/season_window.h"
#include "common/g.h"
#include "events/gvnt_hub.h"
#include "progression/inventory/limits.h"
#include "records/battlepass/battle_pass.h"
#include "services/service_windows.h"
#include "ui/ui.h"
#include "ui/windows/ui_attention.h"

namespace game {

bool RemindBattlePassVipAd::IsDue() {
  const G& g = *G::self;
  if (g.limits->IsMax(EnumLimit::battle_pass_vip_ad_cooldown)) return false;
  battle_pass = g.battle_pass_hub->FindActive();
  if (!battle_pass || battle_pass->GetProgress().IsVip()) return false;

  const ProtoBattlePass& proto = *battle_pass->GetProto();
  const std::uint32_t unlocked = battle_pass->GetProgress().rewards.GetUnlockProgress(0, true);
  if (unlocked < proto.vip_ad.required_rewards) return false;
  const bool alt_is_due = unlocked >= proto.vip_ad.required_rewards_for_alt_ad &&
                          !proto.golden_ticket_alt_advertise.ui_class.empty() &&
                          g.limits->TryGetValue({EnumLimit::battle_pass_golden_ticket_ad, proto.id}) != 0;
  ad_type = alt_is_due ? AdType::ALT : AdType::REGULAR;
  return g.ui_attention->Allow(EnumUIAttentionGroup::BATTLE_PASS_ADS);
}

void RemindBattlePassVipAd::Remind() {
  const G& g = *G::self;
  const ProtoBattlePass& proto = *battle_pass->GetProto();
  const LimitId regular_ads{EnumLimit::battle_pass_golden_ticket_ad, proto.id};
  g.limits->IncIfNotMax(EnumLimit::battle_pass_vip_ad_cooldown, G::GetTimeStamp());
  if (ad_type == AdType::ALT)
    g.limits->Remove(regular_ads);
  else
    g.limits->IncIfNotMax(regular_ads, G::GetTimeStamp());

  const ConfUI& advert = ad_type == AdType::ALT ? proto.golden_ticket_alt_advertise : proto.golden_ticket_advertise;
  if (advert.ui_class.empty()) return;
  g.ui_attention->Paid(EnumUIAttentionGroup::BATTLE_PASS_ADS);
  const auto init = UI::Untyped<UIBattlePassBase>([&proto, pass = battle_pass](UIBattlePassBase& window) {
    window.conf = &proto;
    window.battle_pass = pass;
  });
  UI::NeedSendStats();
  UI::OpenAsync(advert, init, {}, {}, true).Forget();
  UI::NotNeedSendStats();
}

bool RemindBattlePassVipAd::IsOver() {
  return !UI::RequiresUserInteraction() && !UI::Exists<UIBattlePassBase>();
}

bool RemindGvnt::WantsReminder(GvntBase& event) {
  const G& g = *G::self;
  if (!GvntExtensions::IsActive(event)) return false;
  if (g.limits->IsMax({EnumLimit::reminder_session, GvntExtensions::GetId(event)})) return false;
  const GvntProgress& progress = g.gvnt_progress->GetProgress(event);
  return progress.HasSeenIntro() && GvntExtensions::IsTutorialComplete(event) && !progress.IsProgressCompleted() &&
         event.ShouldRemind();
}

bool RemindGvnt::IsDue() {
  if (G::self->limits->IsMax(EnumLimit::gvnt_shop_reminder_pause)) return false;
  const auto& events = G::self->gvnt_hub->available;
  const auto due = std::ranges::find_if(events, [](GvntBase* event) { return WantsReminder(*event); });
  gvnt_base = due == events.end() ? nullptr : *due;
  return gvnt_base && G::self->ui_attention->Allow(EnumUIAttentionGroup::GVNT_MAIN);
}

void RemindGvnt::Remind() {
  GvntBase* const event = std::exchange(gvnt_base, nullptr);
  if (dynamic_cast<IGvntWithLocation*>(event)) return;
  G::self->ui_attention->Paid(EnumUIAttentionGroup::GVNT_MAIN);
  UI::NeedSendStats();
  event->ui_actions.Remind();
  UI::NotNeedSendStats();
}

MesaBase* RemindMesaPlay::Select() const {
  const MesaManager& manager = *G::self->mesa_manager;
  for (int i = 0; i < manager.Count(); ++i) {
    MesaBase* const mesa = manager.GetAt(i);
    if (!mesa->IsActive() || !mesa->ui || std::ranges::count(reminded, mesa) != 0) continue;
    if (mesa->ui->GetPlayReminderType() == reminder_type && mesa->ui->ShouldShowPlayReminder()) return mesa;
  }
  return nullptr;
}

bool RemindMesaPlay::CanRun() {
  reminded.clear();
  return Select() && G::self->ui_attention->Allow(EnumUIAttentionGroup::MESA_MAIN);
}

// The budget is asked for the first alone, and paid for each.
void RemindMesaPlay::Run() {
  MesaBase* const mesa = Select();
  if (!mesa) return Proceed();
  reminded.push_back(mesa);
  G::self->ui_attention->Paid(EnumUIAttentionGroup::MESA_MAIN);
  UI::NeedSendStats();
  mesa->ui->ShowPlayReminder(Later([this] { Run(); }));
  UI::NotNeedSendStats();
}

bool RemindFeedbackSurvey::CanRun() {
  reminder = G::self->survey_schedule->CheckSchedule();
  return reminder.has_value();
}

void RemindFeedbackSurvey::Run() {
  UI::NeedSendStats();
  InviteToSurvey(*reminder);
  UI::NotNeedSendStats();
  reminder.reset();
  Proceed();
}

}  // namespace game
