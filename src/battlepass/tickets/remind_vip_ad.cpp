#include "battlepass/tickets/remind_vip_ad.h"

#include "battlepass/battle_pass_extensions.h"
#include "battlepass/battle_pass_hub.h"
#include "battlepass/season_window.h"
#include "common/g.h"
#include "progression/inventory/limits.h"
#include "records/battlepass/battle_pass.h"
#include "ui/ui.h"
#include "ui/windows/ui_attention.h"

namespace game {

bool RemindBattlePassVipAd::IsDue() {
  const G& g = *G::self;
  if (g.limits->IsMax(EnumLimit::battle_pass_vip_ad_cooldown)) return false;
  battle_pass = g.battle_pass_hub->FindActive();
  if (!battle_pass || battle_pass->GetProgress().IsVip() || !BattlePassExtensions::SellsTicket(*battle_pass))
    return false;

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
  UI::OpenAsync(advert, {.init = init}).Forget();
  UI::NotNeedSendStats();
}

bool RemindBattlePassVipAd::IsOver() {
  return !UI::RequiresUserInteraction() && !UI::Exists<UIBattlePassBase>();
}

}  // namespace game
