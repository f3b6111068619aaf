// The end of a level: what it gives and takes, moves to go on with, and the windows that follow.
#include <algorithm>

#include "analytics/game_analytics.h"
#include "analytics/remote_switch.h"
#include "analytics/stats_util.h"
#include "common/feature_list.h"
#include "common/g.h"
#include "common/side_activities.h"
#include "competitions/river_rumble/river_rumble.h"
#include "core/text/format.h"
#include "match3/flow/level_sequence.h"
#include "match3/mode/game_mode_m3.h"
#include "match3/mode/result/ui_m3_loss.h"
#include "match3/mode/result/ui_m3_quit.h"
#include "match3/mode/result/ui_m3_victory_with_rewards.h"
#include "match3/session/game_session.h"
#include "match3/view/ui_m3.h"
#include "progression/inventory/inventory.h"
#include "progression/inventory/item_lists.h"
#include "progression/inventory/periodic_regenerator.h"
#include "records/analytics/shop_events.h"
#include "records/offers/base.h"
#include "save/configs.h"
#include "shop/offers.h"
#include "shop/offers/kinds/bonus_offers.h"
#include "shop/shop_windows.h"
#include "ui/sound/sound.h"
#include "ui/ui.h"
#include "ui/windows/ui_queue.h"
#include "world/scene/world_scene_context.h"

namespace game {
namespace {

void Append(SettledItems& list, const SettledItems& more) {
  list.insert(list.end(), more.begin(), more.end());
}

// PayStarfall gives the stars that an offer adds to those of a level.
std::int64_t PayStarfall(std::int64_t earned) {
  auto* const offer = dynamic_cast<SpecialOfferStarfall*>(
      G::self->special_offers->ActiveOfferFromGroup(EnumSpecialOfferGroup::Starfall));
  if (!offer || !offer->IsRunning() || earned == 0) return 0;
  const std::int64_t bonus = offer->GetBonusStarsCount(earned);
  auto event = GameAnalytics::MakeEvent<EventSpecialOfferEarn>();
  event.offer_proto_id = offer->conf->id;
  event.item_name = "stars";
  GameAnalytics::EventBegin(std::move(event));
  IInventory& inventory = *G::self->player_inventory;
  inventory.Add(EnumStock::M3_STAR, bonus);
  inventory.Add(EnumStock::M3_STAR_LIMITED, earned + bonus);
  GameAnalytics::EventCommit();
  offer->AddStars(earned + bonus);
  return bonus;
}

}  // namespace

void GameModeM3::MetaGameTrackVictory() {
  // Boosters alone may win a level: then it has not begun yet for those who follow it.
  if (current_game->phase == M3GameSession::Phase::Idle) ActivePhaseStart();
  LevelSequence& sequence = *current_sequence();
  sequence.ReportLevelWonBegin(*current_game);
  env.inventory->Add(sequence.economics.GetRewardsAll(*current_game->level));
  sequence.ReportLevelWonCommit();
  current_game->bonus_stars = PayStarfall(sequence.economics.GetRewardAmountStars(*current_game->level));
  sequence.NextLevel();
  if (IsRegeneratedLives(current_game->lives_cost.proto_id)) env.player_lives->HoldRelease();
  ActivePhaseEnd();
  Fire(Event::SessionEnd, ARG_SESSION_WON);
}

void GameModeM3::MetaGameTrackLoss() {
  LevelSequence& sequence = *current_sequence();
  sequence.ReportLevelLostBegin(*current_game);
  if (IsRegeneratedLives(current_game->lives_cost.proto_id))
    env.player_lives->HoldCharge();
  else
    env.inventory->Spend(current_game->lives_cost);
  sequence.ReportLevelLostCommit();
  sequence.IncCurrentLevelAttempt();
  sequence.IncLossStreak();
  Msg(Format("Considering M3 level {0} lost, set attempt index to {1}",
             {current_game->level->strid, sequence.GetCurrentLevelAttempt()}));
  ActivePhaseEnd();
  Fire(Event::SessionEnd, ARG_SESSION_LOST);
}

void GameModeM3::OnCompleteLevel(bool level_won, std::int32_t reward, bool can_buy_moves) {
  RememberGame();
  current_game->is_win = level_won;
  TrySendReplayToServer(level_won);
  if (level_won) {
    last_game_result = LastGameResult::WIN;
    current_game->displayed_money_reward = reward;
    if (current_game->IsBonusLevel()) {
      auto event = GameAnalytics::MakeEventM3<EventM3BonusLevelReward>();
      event.money = reward;
      GameAnalytics::Event(event);
    }
    ShowVictoryUISummary();
  } else {
    StatsUtil::SetScreen(EnumScreenFunnel::M3Loss);
    last_game_result = LastGameResult::LOSE;
    if (can_buy_moves)
      ShowBuyMovesUI();
    else
      M3LevelGiveUp();
  }
}

bool GameModeM3::ShouldSendRemoteReplay(std::uint32_t level_id) const {
  const IRemoteSwitch* const remote = env.remote_switch ? env.remote_switch() : nullptr;
  return remote && remote->GetString("M3_record_replays_for").find(std::to_string(level_id) + ";") != std::string::npos;
}

void GameModeM3::TrySendReplayToServer(bool is_win) {
  if (ShouldSendRemoteReplay(current_game->level->id)) G::self->SendM3ReplayToServer(*ui_m3, is_win).Forget();
}

void GameModeM3::ShowVictoryUISummary() {
  ui_m3->FakeClose();
  StatsUtil::SetScreen(EnumScreenFunnel::M3Victory);
  G::self->side_activities->BeforeSummary(*current_game);
  if (G::self->feature_list->IsEnable(EnumFeature::NEW_UI_M3_WIN))
    UIM3VictorySummaryWithRewards::Open(*current_game, [this] { M3WinReactionSequence(true); });
  else
    UIM3SimpleVictorySummary::Open(*current_game, [this] { M3WinReactionSequence(false); });
}

void GameModeM3::M3WinReactionSequence(bool is_rich_summary) {
  UIQueue queue;
  G::self->side_activities->QueueVictory(queue, *current_game, is_rich_summary);
  queue.Add([this] { M3CheckNextLevel(); });
  queue.Run();
}

void GameModeM3::M3LossReactionSequence(std::function<void()> on_end) {
  UIQueue queue;
  G::self->side_activities->QueueLoss(queue, *current_game);
  queue.Add(std::move(on_end));
  queue.Run();
}

void GameModeM3::ShowBuyMovesUI() {
  OfferMoves(this).Forget();
}

// OfferMoves waits until the player has seen what they just bought.
Task<void> GameModeM3::OfferMoves(Ref<GameModeM3> mode) {
  while (PurchaseIsShown()) co_await NextFrame{};
  if (!mode || !mode->ui_m3 || !mode->current_game) co_return;
  UIM3LossBuyMoves::Open(
      *mode->ui_m3->m3, *mode->current_game,
      [mode](bool use_bonus_moves, bool purchase_moves, bool free_move) {
        if (mode) mode->OnBuyMovesUIComplete(use_bonus_moves, purchase_moves, free_move);
      },
      G::self->special_offers.Get());
  Sound::SwitchBackgroundMusic("sound/music/lose_screen_music");
}

void GameModeM3::OnBuyMovesUIComplete(bool use_bonus_moves, bool purchase_moves, bool free_move) {
  if (use_bonus_moves)
    OnBonusMovesUsed();
  else if (purchase_moves)
    OnPurchaseMoves();
  else if (free_move)
    OnGetFreeMove();
  else
    M3LevelGiveUp();
}

void GameModeM3::OnBonusMovesUsed() {
  const std::uint32_t booster = UIM3LossBuyMoves::FindFreeMoves(*ui_m3->m3);
  GameAnalytics::EventBegin(GameAnalytics::MakeEventM3<EventM3UseBonusMoves>());
  M3LevelPlayOn(std::vector{std::int32_t(booster)});
  GameAnalytics::EventCommit();
}

void GameModeM3::OnPurchaseMoves() {
  const M3ContinueOffer offer = current_game->GetCurrentContinueOffer();
  auto event = GameAnalytics::MakeEventM3<EventM3BuyMoves>();
  event.continue_step = offer.GetContinueStep();
  event.ab_group_index = offer.GetABGroupIndex();
  GameAnalytics::EventBegin(std::move(event));
  if (!env.inventory->Spend(offer.cost)) {
    OpenBank([this](const SettledItems& rewards) { AutoBuyMovesOnBankPurchase(rewards); }, [this] { ShowBuyMovesUI(); },
             EnumWndType::UIM3LossBuyMoves);
    return;
  }
  if (IsMoney(offer.cost.proto_id)) ui_m3->purchases = SpendMoney(ui_m3->purchases, offer.cost.amount);
  for (const std::int32_t booster : offer.boosters)
    if (booster != 0) env.inventory->Add(std::uint32_t(booster), 1);
  if (offer.boosters.empty() && offer.extra_moves > 0) TrackExtraMoves(offer.extra_moves);
  M3LevelPlayOn(offer);
  GameAnalytics::EventCommit();
  current_game->AddOutlay(offer.cost);
}

void GameModeM3::AutoBuyMovesOnBankPurchase(const SettledItems& rewards) {
  Append(ui_m3->purchases, ExcludeDress(rewards, *G::self->conf));
  if (env.inventory->Has(current_game->GetCurrentContinueOffer().cost))
    OnPurchaseMoves();
  else
    ShowBuyMovesUI();
}

void GameModeM3::OnGetFreeMove() {
  SetupEndGameHandler();
  G::self->location_context->bgm.ResumeMusicForMode(BackgroundMusicManager::Mode::M3);
  ui_m3->PlayOn(1);
}

void GameModeM3::TrackExtraMoves(std::int64_t amount) {
  env.inventory->Add(EnumStock::M3_MOVE, amount);
}

void GameModeM3::M3LevelPlayOn(const M3ContinueOffer& offer) {
  if (offer.extra_moves == 0) {
    M3LevelPlayOn(offer.boosters);
  } else {
    M3LevelSetup();
    ui_m3->PlayOn(offer.extra_moves);
  }
  ++current_game->continues;
}

void GameModeM3::M3LevelPlayOn(std::vector<std::int32_t> boosters) {
  M3LevelSetup();
  ui_m3->PlayOn(std::move(boosters));
}

void GameModeM3::M3LevelSetup() {
  StatsUtil::SetScreen(EnumScreenFunnel::M3Level);
  SetupEndGameHandler();
  G::self->location_context->bgm.ResumeMusicForMode(BackgroundMusicManager::Mode::M3);
}

void GameModeM3::M3LevelGiveUp() {
  LevelSequence& sequence = *current_sequence();
  const ItemAmount cost = CalculateLivesCost(sequence);
  const std::int32_t place = sequence.GetCurrentLevelIndex();
  MetaGameTrackLoss();
  current_game->rseed = m3_shuffle_bag->Next();
  if (!env.inventory->Has(cost)) return M3LevelLeaveOutOfLives();
  const RiverRumble* rumble = current_game->FindLastAttachedRiverRumble();
  const bool has_gone_on = sequence.GetCurrentLevelIndex() != place;  // the level could be tried only once
  const bool can_retry = sequence.conf->show_retry_dialog && !has_gone_on && (!rumble || rumble->CanRetryM3());
  M3LossReactionSequence([this, can_retry] {
    if (can_retry)
      M3RetryDialog();
    else
      M3LevelLeaveRegular();
  });
}

// The board stands still from here on: a first move that is still under way neither counts nor takes a life.
void GameModeM3::OnPrematureGiveUp() {
  Tick();  // one that is done has just counted
  ui_m3->Pause();
  if (current_game->phase != M3GameSession::Phase::Active) return M3LevelLeaveRegular();
  UIM3Quit::Open(
      *ui_m3->m3, *current_game, [this](bool will_quit) { OnPrematureGiveUpDecision(will_quit); },
      G::self->special_offers.Get());
}

void GameModeM3::OnPrematureGiveUpDecision(bool will_quit) {
  if (!ui_m3) return;
  if (will_quit)
    M3LevelGiveUp();
  else
    ui_m3->Resume();
}

}  // namespace game
