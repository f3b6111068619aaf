/*
 * Carries out what letters do when they are shown and read. Rewards are worked out from the rows
 * and configs a letter holds, and OnRead reports back to the feature it came from. The CustomShow
 * methods follow one path: read the letter, hide the HUD, and open a window whose close callback
 * brings the HUD back. Only the promo code adds its rewards to the inventory here.
 */
#include "progression/mail/letters.h"

#include "analytics/game_analytics.h"
#include "clubs/club_windows.h"
#include "clubs/clubs_hub.h"
#include "common/g.h"
#include "common/l.h"
#include "progression/inventory/inventory.h"
#include "progression/mail/news.h"
#include "progression/mail/pendings.h"
#include "progression/mail/promo_code_manager.h"
#include "progression/mail/promo_code_reward_generator.h"
#include "progression/progression_windows.h"
#include "progression/record_names.h"
#include "progression/rewards/windows/ui_mail_following_link.h"
#include "save/configs.h"
#include "save/settings_of.h"
#include "ui/ui.h"
#include "ui/windows/ui_idle_hud_base.h"
#include "world/markers.h"

namespace game {
namespace {

// Gives what the letter's window must do when it closes.
std::function<void()> HideHudUntilClosed(std::function<void()> OnClose) {
  // Hides the HUD at once, not when the returned function runs. The caller must hand that function
  // to a window that will call it, or the HUD stays hidden.
  UIIdleHudBase::Hide();
  return [OnClose = std::move(OnClose)] {
    UIIdleHudBase::Show();
    if (OnClose) OnClose();
  };
}

// Falls back to the general pending settings when the configs have no message with this id.
const ConfPending& PromoMessage(Configs& configs, std::uint32_t message_id) {
  const auto* const own = configs.Find<ConfPending>(message_id);
  return own ? *own : SettingsOf<ConfPending>(configs, "@pending");
}

}  // namespace

SettledItems LetterWithNews::GetRewards() const {
  return Inventory::OpenBoosterBoxIfExists(conf.rewards, *G::self->conf);
}

void LetterWithNews::OnRead() {
  news.ReadNews(data);
}

std::string LetterWithPending::GetText() const {
  // The first row's own text speaks for the whole group. When it is empty, the config's text is
  // used.
  std::string text = list.front().text;
  if (text.empty()) return conf.text();
  L::PostprocessTranslation(text);
  return text;
}

std::string LetterWithPending::GetStatsIdentifier() const {
  return ShortAlias(&conf);
}

SettledItems LetterWithPending::GetRewards() const {
  std::vector<ItemAmount> rewards;
  // A row without an item or an amount adds nothing, so a letter may carry text alone.
  for (const DataPending& pending : list)
    if (pending.proto_id != 0 && pending.amount != 0)
      rewards.push_back(IInventory::MakeItem(pending.proto_id, pending.amount));
  return Inventory::OpenBoosterBoxIfExists(rewards, *G::self->conf);
}

void LetterWithPending::OnRead() {
  pendings.ReceivePendings(list, EnumPendingStatus::Complete);
}

SettledItems LetterWithPendingForVip::GetRewards() const {
  return given ? *given : LetterWithPending::GetRewards();
}

bool LetterWithPendingForVip::CustomShow(bool, std::function<void()> OnClose) {
  // Fixed before the window opens, so the copy handed to it reports these same rewards instead of
  // working them out again.
  given = GetRewards();
  OnRead();
  const auto on_close = HideHudUntilClosed([OnClose = std::move(OnClose)] {
    UIMarkersUtil::Show();
    if (OnClose) OnClose();
  });
  UIMarkersUtil::Hide();
  ShowLetter(std::make_shared<LetterWithPendingForVip>(*this), on_close, {}, "ui/letter_vip_screen");
  return true;
}

bool LetterWithFollowingLink::CustomShow(bool, std::function<void()> OnClose) {
  OnRead();
  UIMailFollowingLink::Open(std::make_shared<LetterWithFollowingLink>(*this), HideHudUntilClosed(std::move(OnClose)));
  return true;
}

bool LetterWithTransferClubOwnership::CustomShow(bool, std::function<void()> OnClose) {
  OnRead();
  ShowClubTransfer(data.purpose, HideHudUntilClosed(std::move(OnClose)));
  return true;
}

void LetterWithTransferClubOwnership::OnRead() {
  pendings.ReceivePendings({data}, EnumPendingStatus::Complete);
}

bool LetterWithInvite::CustomShow(bool, std::function<void()> OnClose) {
  OnRead();
  ShowClubInvitation(invite, HideHudUntilClosed(std::move(OnClose)));
  return true;
}

void LetterWithInvite::OnRead() {
  invites.Claim(invite);
}

LetterPromoCode::LetterPromoCode(const DataPromoCode& code, UAPromoCodeManager& mgr, Configs& configs)
    : code(code),
      mgr(mgr),
      rewards(PromoCodeRewardGenerator(configs).Roll(code.reward_id, code.reward_amount)),
      message(PromoMessage(configs, code.message_id)) {}

void LetterPromoCode::OnRead() {
  // Guards against giving the reward twice: once the code has been marked as claimed below,
  // another read of it ends here.
  if (!mgr.IsRewardWaiting(code.code)) return;
  auto event = GameAnalytics::MakeEvent<EventPromoCodeReward>();
  event.promo_code = code.code;
  GameAnalytics::EventBegin(event);
  G::self->player_inventory->Add(rewards);
  GameAnalytics::EventCommit();
  mgr.MarkRewardClaimed(code.code);
}

}  // namespace game
