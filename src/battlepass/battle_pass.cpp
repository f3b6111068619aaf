#include "battlepass/battle_pass.h"

#include <algorithm>

#include "analytics/game_analytics.h"
#include "analytics/stats_util.h"
#include "battlepass/battle_pass_analytics.h"
#include "battlepass/battle_pass_extensions.h"
#include "battlepass/battle_pass_hub.h"
#include "battlepass/battle_pass_migration.h"
#include "common/g.h"
#include "progression/inventory/inventory.h"
#include "progression/inventory/limits.h"
#include "progression/rewards/conditional_rewards.h"
#include "records/match3/boosters.h"
#include "records/offers/base.h"
#include "records/progression/rewards.h"
#include "records/progression/stock_enums.h"
#include "records/progression/tutorials.h"
#include "records/shop/shop.h"
#include "records/world/characters.h"
#include "script/runtime/conditions.h"
#include "shop/offers.h"
#include "shop/offers/core/special_offers_sub_manager_regular.h"
#include "tutorials/tutorial.h"
#include "world/characters/character.h"

namespace game {

using State = EnumBattlePassRewardState;

namespace {

const SpecialOffer* FindTicketSale(const BattlePass& pass) {
  return G::self->special_offers->OfferByProtoId(pass.GetProto()->offer_golden_ticket);
}

// A payment that was long on its way may settle between a season's begin and its welcome.
bool IsTicketPaidEarly(const BattlePass& pass) {
  const SpecialOffer* const sale = FindTicketSale(pass);
  return sale && sale->state == EnumSpecialOfferState::FinishedPurchased && sale->finish_stamp >= pass.Info.srtime;
}

// A lesson that an update has removed counts as taught.
bool IsTaught(const BattlePass& pass, std::uint32_t lesson) {
  return !pass.GetHub().configs.Find<ProtoTutorial>(lesson) ||
         G::self->tutorial->GetTutorialState(lesson) == EnumTutorialState::Complete;
}

// Tickets lend lives until their season's ending. A season that the servers took away had no ending, so its lives are
// taken back here.
void TakeBackLives(const ProtoTicket* paid_ticket) {
  constexpr auto LIVES = std::uint32_t(EnumStock::M3_LIFE_MAX);
  const std::int64_t lent = paid_ticket ? BattlePassExtensions::GetAmountRewards(*paid_ticket, LIVES) : 0;
  if (G::self->player_inventory->GetTotalAmount(LIVES) <= lent) return;
  G::self->player_inventory->SetTotalAmount(LIVES, lent);
  BattlePassExtensions::LowerLives();
}

void BeginRewardEvent(const BattlePass& pass, const BattlePassReward& reward, const char* action) {
  auto event = MakeEventBattlePass<EventBattlePassReward>(pass);
  event.action = action + std::string(reward.is_vip ? "_vip" : "_regular");
  event.reward_id = reward.index;
  GameAnalytics::EventBegin(event);
}

}  // namespace

BattlePass::BattlePass(BattlePassHub& hub, const BattlePassInfo& info, const ProtoBattlePass& proto)
    : Info(info),
      hub(hub),
      proto(proto),
      medals_conf(BattlePassExtensions::GetPart<ProtoBattlePassPartMedalsForLevels>(proto, hub.configs)) {}

const ProtoBattlePassPartTexts* BattlePass::GetTexts() const {
  return BattlePassExtensions::GetPart<ProtoBattlePassPartTexts>(proto, hub.configs);
}

const ProtoBattlePassPartQuests* BattlePass::GetQuests() const {
  return BattlePassExtensions::GetPart<ProtoBattlePassPartQuests>(proto, hub.configs);
}

BattlePassProgress& BattlePass::GetProgress() const {
  return hub.progress->GetProgress(*this);
}

std::string BattlePass::GetDecorName() const {
  const auto* rewards = BattlePassExtensions::GetPart<ProtoBattlePassPartRewards>(proto, hub.configs);
  if (!rewards || rewards->decors.empty()) return {};
  const std::uint32_t decor = rewards->decors.back().proto_id;
  if (const auto* item = hub.configs.Find<ProtoItem>(decor)) return item->name();
  const auto* booster = hub.configs.Find<M3ConfBooster>(decor);
  return booster ? booster->name() : "";
}

std::uint32_t BattlePass::SecondsLeft() const {
  return hub.SecondsLeft(Info, hub.GetTime());
}

bool BattlePass::IsFinishedOrTimedOut() const {
  return Info.status == EnumBattlePassStatus::Finished || hub.SecondsToEnd(Info, hub.GetTime()) == 0;
}

bool BattlePass::IsIndividual() const {
  return proto.is_individual;
}

bool BattlePass::IsAllowed() const {
  return hub.configs.Find<ProtoBattlePass>(Info.proto_id) != nullptr;
}

bool BattlePass::CanBeStarted() const {
  return CheckVEXACondition(proto.start_condition);
}

void BattlePass::OnStart() {
  G& g = *G::self;
  GameAnalytics::EventBegin(MakeEventBattlePass<EventBattlePassForceRemoved>(*this));
  if (const std::uint32_t medal = GetProgress().rewards.GetMedalProtoId()) g.player_inventory->SetTotalAmount(medal, 0);
  const bool is_paid = IsTicketPaidEarly(*this);
  const std::uint32_t paid_ticket = is_paid ? BattlePassExtensions::GetVipProtoId(*this) : 0;
  hub.configs.Foreach<ProtoTicket>([&](const ProtoTicket& ticket) {
    if (ticket.id != paid_ticket) g.player_inventory->SetTotalAmount(ticket.id, 0);
  });
  TakeBackLives(hub.configs.Find<ProtoTicket>(paid_ticket));
  if (!is_paid) g.special_offers->ResetOffer(proto.offer_golden_ticket);
  GameAnalytics::EventCommit();

  for (const std::uint32_t id :
       {proto.tutorial_id, proto.tutorial_super_box_id, proto.tutorial_on_decor_id, Configs::ID(MOVE_TO_BACKYARD)})
    if (id != 0) g.tutorial->SetTutorialState(id, EnumTutorialState::Inactive);
  if (IsActive()) BattlePassOnboarding(*this, EnumSideActivityOnboardingStep::Started);
}

// GetPriority counts a season whose ending is still to be seen as if it had a second left.
std::uint64_t BattlePass::GetPriority() const {
  const std::uint32_t seconds = SecondsLeft();
  const bool waits = GetProgress().HasSeenIntro() && !GetProgress().HasSeenOutro();
  return CompetitiveActivitiesUtils::CalcPriority(seconds != 0 ? seconds : waits, Info.ftime);
}

// Rewards

void BattlePass::SpendMedals(std::int64_t amount) {
  if (amount == 0) return;
  GameAnalytics::EventBegin(MakeEventBattlePass<EventBattlePassForceRemoved>(*this));
  G::self->player_inventory->Spend(GetProgress().rewards.GetMedalProtoId(), amount);
  GameAnalytics::EventCommit();
}

ClaimedReward BattlePass::Claim(BattlePassReward& reward) {
  ClaimedReward claimed = Grant(reward, "claim");
  if (reward.reopen) reward.state = State::LOCKED;  // until the next medals
  G::self->SaveStateAsync().Forget();
  return claimed;
}

ClaimedReward BattlePass::Grant(BattlePassReward& reward, const char* action) {
  auto claim = MakeEventBattlePass<EventBattlePassRewardEvent>(*this);
  claim.claim_reward = reward.index;
  claim.is_vip = reward.is_vip;
  GameAnalytics::Event(claim);
  reward.state = State::CLAIMED;

  Inventory& inventory = *G::self->player_inventory;
  const SettledItem item = reward.item();
  const SettledItems given = Inventory::OpenBoosterBoxIfExists({item}, hub.configs);
  BeginRewardEvent(*this, reward, action);
  inventory.Add(given);
  G::self->conditional_rewards->TryApplyActivityReward(EnumActivityType::BattlePass, Info.id, std::int32_t(proto.id),
                                                       std::uint32_t(reward.index) + 1, reward.is_vip);
  GameAnalytics::EventCommit();

  const auto* decor = hub.configs.Find<ProtoBattlePassCutsceneItem>(item.proto_id);
  if (decor && decor->dress != 0) {
    BeginRewardEvent(*this, reward, action);
    GrantDress(decor->dress);
    GameAnalytics::EventCommit();
  }
  if (decor) BattlePassMigration::ApplySingleCutsceneChanges(decor->cutscene_id);
  if (const auto* offer = hub.configs.Find<ProtoSpecialOfferItem>(item.proto_id)) StartOffer(*offer);
  return {item, given};
}

// GrantDress gives the dress with all its variants, and puts it on.
void BattlePass::GrantDress(std::uint32_t dress_id) {
  Inventory& inventory = *G::self->player_inventory;
  inventory.Add(dress_id, 1);
  const auto* dress = hub.configs.Find<ProtoDress>(dress_id);
  if (!dress) return;
  for (const ConfDressVariant& variant : dress->variants) inventory.Add(variant.dress, 1);
  EquipDress(*dress);
}

void BattlePass::StartOffer(const ProtoSpecialOfferItem& item) {
  SpecialOffersManager& offers = *G::self->special_offers;
  auto* regular = offers.GetSubManager<SpecialOffersSubManagerRegular>();
  SpecialOffer* offer = offers.OfferByProtoId(Configs::ID(item.offer_alias));
  if (regular && offer) regular->ForceStart(*offer);
}

void BattlePass::ClaimAdditions() {
  BattlePassPartRewards& track = GetProgress().rewards;
  ConditionalRewards& campaigns = *G::self->conditional_rewards;
  constexpr auto SEASON = EnumActivityType::BattlePass;
  for (auto* row : {&track.regular_rewards, &track.vip_rewards}) {
    for (BattlePassReward& reward : *row) {
      const bool is_reached = reward.GetState() == State::UNLOCKED && (track.IsVip() || !reward.is_vip);
      if (!is_reached || reward.item().amount != 0) continue;
      const std::uint32_t step = std::uint32_t(reward.index) + 1;
      if (!campaigns.TryGetActivityReward(SEASON, std::int32_t(proto.id), step, reward.is_vip)) continue;
      reward.state = State::CLAIMED;
      BeginRewardEvent(*this, reward, "claim");
      campaigns.TryApplyActivityReward(SEASON, Info.id, std::int32_t(proto.id), step, reward.is_vip);
      GameAnalytics::EventCommit();
    }
  }
}

std::vector<ClaimedReward> BattlePass::ApplyRewards() {
  ClaimAdditions();
  BattlePassPartRewards& track = GetProgress().rewards;
  std::vector<ClaimedReward> granted;
  const auto apply = [&](std::vector<BattlePassReward>& row) {
    for (BattlePassReward& reward : row) {
      reward.ApplyState(track.IsVip(), hub.GetTime());
      // The player's things may have changed since it was unlocked, so that none of its alternatives is left.
      const bool has_something = reward.item().amount != 0;
      if (has_something && track.IsDue(reward, hub.GetTime())) granted.push_back(Grant(reward, "mass_apply"));
    }
  };
  apply(track.regular_rewards);
  if (track.IsVip()) apply(track.vip_rewards);
  return granted;
}

bool BattlePass::IsClaimedAllRewards() const {
  const BattlePassPartRewards& track = GetProgress().rewards;
  return track.IsVip() && std::ranges::all_of(track.regular_rewards, &BattlePassReward::IsClaimed) &&
         std::ranges::all_of(track.vip_rewards, &BattlePassReward::IsClaimed);
}

// Who has the ticket as a present was promised no time. A sale that an update has removed tells nothing.
bool BattlePass::IsPaidToItsEnd() const {
  const SpecialOffer* const sale = FindTicketSale(*this);
  return GetProgress().IsVip() && (!sale || sale->state == EnumSpecialOfferState::FinishedPurchased);
}

void BattlePass::ApplyGoldenTicket() const {
  for (const BattlePassReward& reward : GetProgress().rewards.regular_rewards) {
    if (reward.IsLocked()) return;
    auto event = MakeEventBattlePass<EventBattlePassRewardEvent>(*this);
    event.is_vip = 1;
    event.open_reward = reward.index;
    GameAnalytics::Event(event);
  }
}

// Lessons

bool BattlePass::IsTutorialActive() const {
  return proto.tutorial_id != 0 && G::self->tutorial->GetTutorialState(proto.tutorial_id) == EnumTutorialState::Active;
}

bool BattlePass::IsTutorialComplete() const {
  return IsTaught(*this, proto.tutorial_id);
}

void BattlePass::RunTutorial(bool force) {
  if (IsTutorialComplete()) return;
  using enum EnumSideActivityOnboardingStep;
  BattlePassOnboarding(*this, TutorialStarted);
  const auto on_complete = [id = Info.id] {
    const BattlePass* pass = G::self->battle_pass_hub->FindAvailable(id);
    if (!pass) return;
    BattlePassOnboarding(*pass, TutorialComplete);
    G::self->limits->IncIfNotMax(pass->GetProto()->tutorial_limit, G::GetTimeStamp());
  };
  G::self->tutorial->RunTutorial(proto.tutorial_id, {.on_complete = on_complete, .force_run = force});
}

bool BattlePass::NeedTutorialLite() const {
  return !G::self->limits->IsMax({EnumLimit::battle_pass_tutorial_golden_tiket_remind, Info.id});
}

bool BattlePass::IsTutorialLiteComplete() const {
  return IsTaught(*this, proto.tutorial_lite_id);
}

void BattlePass::RunTutorialLite(bool force) {
  if (IsTutorialLiteComplete()) return;
  using enum EnumSideActivityOnboardingStep;
  BattlePassOnboarding(*this, TutorialLiteStarted);
  const auto on_complete = [id = Info.id] {
    if (const BattlePass* pass = G::self->battle_pass_hub->FindAvailable(id))
      BattlePassOnboarding(*pass, TutorialLiteComplete);
  };
  G::self->tutorial->RunTutorial(proto.tutorial_lite_id, {.on_complete = on_complete, .force_run = force});
}

}  // namespace game
