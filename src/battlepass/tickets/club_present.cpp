#include "battlepass/tickets/club_present.h"

#include <algorithm>
#include <utility>

#include "account/profile/player_profile.h"
#include "analytics/game_analytics.h"
#include "battlepass/battle_pass_analytics.h"
#include "battlepass/battle_pass_extensions.h"
#include "battlepass/battle_pass_hub.h"
#include "battlepass/season_window.h"
#include "clubs/club_gifts_manager.h"
#include "clubs/club_mail.h"
#include "common/g.h"
#include "progression/inventory/inventory.h"
#include "progression/inventory/item_lists.h"
#include "records/battlepass/battle_pass.h"
#include "records/progression/stock_enums.h"
#include "shop/billing/billing_game_callbacks.h"
#include "shop/billing/purchase_request.h"
#include "ui/ui.h"

namespace game {
namespace {

// Two seasons' presents may have waited together.
void ShowEach(SettledItems rewards) {
  if (rewards.empty()) return;
  const auto show = [reward = rewards.back()](UIWindowBase& window) {
    auto& its = dynamic_cast<UIBattlePassRewardBase&>(window);
    its.reward = reward;
    its.title_text = "Поздравляем!";
    its.bottom_text = "";
  };
  rewards.pop_back();
  UI::OpenAsync("UIBattlePassClubReward",
                {.init = show, .and_then = [rewards] { ShowEach(rewards); }, .wait_other_ui = false})
      .Forget();
}

}  // namespace

SeasonClubPresents::SeasonClubPresents(BattlePassHub& hub) : hub(hub) {
  purchases = BillingGameCallbacks::OnPurchase.Subscribe([this](const PurchaseRequest& request) {
    if (!request.IsSuccess()) return;
    std::vector<std::uint32_t> bought;
    for (const ItemAmount& item : request.GetRewards()) bought.push_back(item.proto_id);
    OnBillingPurchase(std::move(bought)).Forget();
  });
}

// OnBillingPurchase puts the present into the same save as the ticket, unless the purchase comes so early that the
// season isn't known yet.
Task<void> SeasonClubPresents::OnBillingPurchase(std::vector<std::uint32_t> bought) {
  const Ref self(this);
  if (!hub.FindActive()) co_await hub.Sync(false);
  const BattlePass* const pass = self ? hub.FindActive() : nullptr;
  if (!pass || std::ranges::count(bought, BattlePassExtensions::GetVipProtoId(*pass)) == 0) co_return;
  G::self->player_profile->UpdateAvatarFrame();  // the ticket's golden frame comes also without a present
  ScheduleBattlePassClubGiftForVip(*pass);
}

void SeasonClubPresents::ScheduleBattlePassClubGiftForVip(const BattlePass& pass) {
  const auto* const gift = BattlePassExtensions::GetPart<ProtoBattlePassClubGift>(*pass.GetProto(), hub.configs);
  if (gift) G::self->club_gifts_manager->TreatMyClub(gift->gift_type, gift->proto_id, gift->count);
}

std::optional<PresentNews> SeasonClubPresents::NewsOf(const DataClubGiftHistory& present) const {
  const BattlePass* const pass = hub.FindActive();
  if (present.gift_type != EnumClubGiftType::GOLDEN_CARD_REWARD || !pass) return std::nullopt;
  PresentNews news;
  news.battle_pass_id = pass->GetProto()->id;
  news.sender_id = present.sender_id;
  news.sender_name = present.sender_name;
  return news;
}

const BattlePass* SeasonClubPresents::FindPass(const PresentNews& news) const {
  const BattlePass* const pass = hub.FindAvailableByProtoId(news.battle_pass_id);
  return pass && pass->IsActive() ? pass : nullptr;
}

std::optional<EnumClubGiftType> SeasonClubPresents::TypeOf(const PresentNews& news) const {
  const BattlePass* const pass = FindPass(news);
  if (!pass) return std::nullopt;
  const auto* const gift = BattlePassExtensions::GetPart<ProtoBattlePassClubGift>(*pass->GetProto(), hub.configs);
  return gift ? gift->gift_type : EnumClubGiftType::GOLDEN_CARD_REWARD;
}

// Claim claims and grants in one step, so that no save falls in between. The window only shows the reward.
void SeasonClubPresents::Claim(const PresentNews& news, ClubGifts& mail) {
  constexpr auto TYPE = EnumClubGiftType::GOLDEN_CARD_REWARD;
  const BattlePass* const pass = FindPass(news);
  if (!pass) return;
  const ClubGifts::Rows claimed = mail.Claim(mail.GetAll(TYPE, news.sender_id), TYPE);
  if (claimed.empty()) return;
  std::vector<ItemAmount> sent;  // several from a member who has bought several tickets
  for (const DataClubGift& one : claimed) sent.push_back(IInventory::MakeItem(one.item_proto_id, one.items_count));
  const SettledItems rewards = Inventory::OpenBoosterBoxIfExists(sent, *G::self->conf);
  GameAnalytics::EventBegin(MakeEventBattlePass<EventBattlePassClubGift>(*pass));
  G::self->player_inventory->Add(rewards);
  G::self->player_inventory->Spend(EnumStock::CLUB_GIFT, claimed.Count());
  GameAnalytics::EventCommit();
  G::self->SaveStateAsync().Forget();
  ShowEach(MergeItems(rewards));
}

}  // namespace game
