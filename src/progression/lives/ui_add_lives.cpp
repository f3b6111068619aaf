/*
 * Runs the window that offers lives. Its buttons depend on the regenerator's state, the count, the
 * next level's cost, the clubs and whether an advertisement is ready; Update fills them again when
 * the state or the count changes. Coins go through PurchaseLives, which either fills the lives up
 * or opens the bank; goods sold there come back through CompleteLivesPurchase and lead to
 * PurchaseLives again. The result of an advertisement arrives in OnAdImpressionComplete, and both
 * club buttons close the window before they lead elsewhere.
 */
#include "progression/lives/ui_add_lives.h"

#include <algorithm>

#include "analytics/ab_testing.h"
#include "analytics/game_analytics.h"
#include "clubs/club_windows.h"
#include "clubs/clubs_hub.h"
#include "common/g.h"
#include "common/l.h"
#include "common/side_activities.h"
#include "match3/flow/level_sequence_manager.h"
#include "progression/inventory/item_lists.h"
#include "progression/inventory/stock_regenerators.h"
#include "progression/lives/lives_counter_view.h"
#include "progression/lives/ui_lives_reward.h"
#include "shop/ads/rewarded_ads_util.h"
#include "shop/offers.h"
#include "shop/shop_windows.h"
#include "shop/stock_counter.h"
#include "ui/motion/ui_appear_animations.h"
#include "ui/rewards/ui_flight_reward.h"
#include "ui/ui.h"
#include "ui/ui_extensions.h"
#include "ui/windows/input_lock.h"
#include "world/characters/avatars/avatars.h"

namespace game {
namespace {

// One value drives both the counter's animation and the wait in CloseWhenCounted, so the window
// stays open while the number runs up.
constexpr float LIVES_COUNTING_SECONDS = 1.5f;
constexpr const char* AD_BUTTON = "plate/btn_container/orange_adv_btn_container/orange_adv_btn";

StockRegenerator& PlayerLives() {
  return *G::self->player_lives;
}

std::int64_t PlayerLivesCount() {
  return G::self->player_inventory->GetTotalAmount(PlayerLives().stock_proto_id);
}

// The story's next level may cost several.
bool PlayerLivesAreEnough() {
  LevelSequence* const levels = G::self->m3_levels->FindMainSequence();
  // The floor of 1 covers a missing main sequence and a level without a cost, so 0 lives are never
  // enough. With a cost of 3, 2 lives give false and 3 give true.
  return PlayerLivesCount() >= std::max<std::int64_t>(levels ? levels->GetCurrentLevelLivesCost().amount : 0, 1);
}

// Unlimited lives count as full whatever number is in stock.
bool PlayerLivesAreFull() {
  return PlayerLives().IsUnlimited() || PlayerLives().IsMax();
}

}  // namespace

void UIAddLives::Start() {
  anims->helper->INPUT_BLOCK_TIMEOUT_SEC = 0.6f;
  // The baseline for Update, which compares each frame's state and count with these two.
  prev_state = PlayerLives().GetState();
  prev_count = PlayerLivesCount();
  SetupLivesCounter();
  // The order matters: DefineCost reads the group, and FillDescription prints the cost on the
  // green button.
  ab_group_index = G::self->ab_testing->GetGroupFromConf("@item/stock/ab_tests/m3life_currency");
  cost = DefineCost();
  money = &UIExtensions::SetupMoneyCounter(
      Part("ui_safe_area/coins_counter_anchor/coins_counter_anim/coins_counter_bank/plate"),
      [this] { ShowBillingUI(); });
  FillDescription();
  BindButtons();
  UIExtensions::SetAvatar(Part("texture_render/pivot"), GetAvatarSpec());
}

void UIAddLives::SetupLivesCounter() {
  auto& view = AddComponentOnce<LivesCounterView>(Part("plate"));
  view.lives_mgr = &PlayerLives();
  view.lives_count_path = "vfx/txt";
  view.lives_timer_path = "counter_conteiner/time_counter";
  view.heart_icon_path = "vfx/icon";
  view.unlim_icon_path = "vfx/icon2";
  view.SetAnimTime(LIVES_COUNTING_SECONDS);
}

void UIAddLives::BindButtons() {
  Part("plate/btn_container/btn_green").OnPress([this] { PurchaseLives(); });
  Part("plate/btn_container/btn_to_ask").OnPress([this] { AskLives(); });
  Part("plate/btn_container/btn_orange").OnPress([this] { GetFreeLives(); });
  Part(AD_BUTTON).OnPress([this] { WatchAd(); });
  Part("plate/close_btn").OnPress([this] { CloseSelf(); });
}

void UIAddLives::Update() {
  const State state = PlayerLives().GetState();
  const std::int64_t count = PlayerLivesCount();
  // The state alone isn't enough: going from 0 lives to 1 may stay within Regenerating, yet it
  // hides the green button when the next level costs 1.
  if (state != prev_state || count != prev_count) FillDescription();
  prev_state = state;
  prev_count = count;
}

bool UIAddLives::OnAndroidBack() {
  CloseSelf();
  return true;
}

ItemAmount UIAddLives::DefineCost() const {
  // Group 1 pays 800 coins; any other value, the initial -1 included, pays 1000.
  return IInventory::MakeItem(std::uint32_t(EnumStock::MONEY), ab_group_index == 1 ? 800 : 1000);
}

UIAddLives::Descriptions UIAddLives::ResolveDescriptions(State state) {
  switch (state) {
    case State::Unlimited: return {L::T("Бесконечные жизни"), "", L::T("У тебя бесконечное количество жизней")};
    case State::Maximum: return {L::T("Больше жизней!"), "", L::T("У тебя максимальное количество жизней")};
    case State::Regenerating:
      return {L::T("Больше жизней!"), L::T("Время до следующей жизни:"),
              L::T("Получи больше жизней сейчас или подожди, пока они восстановятся")};
    // Leaves all three texts empty, and the empty sub-header makes FillDescription hide the
    // counter's container.
    case State::None: break;
  }
  return {};
}

void UIAddLives::FillDescription() {
  const State state = PlayerLives().GetState();
  // Comes before the texts are written, because its result decides both the description and
  // whether the button container shows.
  const bool has_offer = FillButtons(state);
  const Descriptions texts = ResolveDescriptions(state);
  Part("plate/title/txt").Write(texts.header);
  // Who can only wait isn't told to get more lives.
  Part("plate/txt2").Write(has_offer || state != State::Regenerating ? texts.description : "");
  Part("plate/counter_conteiner/txt1").Write(texts.sub_header);
  // Only Regenerating has a sub-header, so the time to the next life is hidden when lives are full
  // or unlimited.
  Part("plate/counter_conteiner").Show(!texts.sub_header.empty());
  Part("plate/btn_container").Show(has_offer);
}

// Full lives leave only the request to the clubs. Otherwise the advertisement and the free lives
// exclude each other, and the green button may stand beside either. With 0 lives, clubs to join
// and no advertisement, the green and the orange button show.
bool UIAddLives::FillButtons(State state) {
  const bool full = PlayerLivesAreFull();
  // Lives that already wait among the club gifts take precedence over an advertisement, which
  // leaves room for the button that leads to those gifts.
  const bool offers_ad =
      !G::self->clubs_hub->gifts.HasUnclaimedLifes() && G::self->rewarded_ads->IsReady(ADS_PLACEMENT);
  bool has_offer = false;
  const auto fill = [&](const std::string& name, bool is_shown, const char* label, std::string caption) {
    has_offer |= is_shown;
    const Place button = Part("plate/btn_container/" + name);
    button.Show(is_shown);
    button[label].Write(std::move(caption));
  };
  fill("btn_green", state == State::Regenerating && !PlayerLivesAreEnough(), "image/txt1", L::T("Купить за"));
  const bool has_clubs = G::self->clubs_hub->HasClubsToJoin();  // they are where other players' lives come from
  fill("btn_to_ask", full && has_clubs, "image/txt1", L::T("Попросить еще"));
  fill("orange_adv_btn_container", !full && offers_ad, "orange_adv_btn/image/text", L::T("Получить"));
  fill("btn_orange", !full && !offers_ad && has_clubs, "image/txt1", L::T("Получить бесплатно"));
  Part("plate/btn_container/btn_green/image/txt2").Write(UIExtensions::FmtCoins(cost.amount));
  return has_offer;
}

// Lives for coins

void UIAddLives::PurchaseLives() {
  if (PlayerLivesAreFull()) return;  // a bundle from the bank, or a tap, has come first
  if (!G::self->player_inventory->Has(cost)) {
    // The window may be gone by the time the bank reports a sale, so the callback holds a Ref and
    // checks it first.
    const auto on_success = [self = Ref(this)](const SettledItems& rewards) {
      if (self) self->CompleteLivesPurchase(rewards);
    };
    // Nothing has been spent at this point; CompleteLivesPurchase takes the purchase up again once
    // the bank has sold something.
    return OpenBank(on_success, nullptr);
  }
  auto event = GameAnalytics::MakeEvent<EventPurchaseLives>();
  event.ab_group_index = ab_group_index;
  // Both stock changes stand between EventBegin and EventCommit, as in GrantLivesReward. A further
  // change that belongs to the purchase should go inside the pair too.
  GameAnalytics::EventBegin(event);
  G::self->player_inventory->Spend(cost);
  PlayerLives().Maximize();
  GameAnalytics::EventCommit();
  StartRoutine(CloseWhenCounted());
}

Task<void> UIAddLives::CloseWhenCounted() {
  {
    // The inner scope releases the lock before CloseSelf runs.
    const InputLock lock;
    co_await Seconds{LIVES_COUNTING_SECONDS};
  }
  CloseSelf();
}

void UIAddLives::CompleteLivesPurchase(const SettledItems& rewards) {
  // Goods pile up until the coins reach the cost. At a cost of 1000 with 200 coins, a sale of 500
  // is only remembered; a second one makes 1200, and the routine then shows both.
  purchases.insert(purchases.end(), rewards.begin(), rewards.end());
  if (G::self->player_inventory->Has(cost)) StartRoutine(CountCoinsAndPurchase());
}

Task<void> UIAddLives::CountCoinsAndPurchase() {
  // Taking the list out empties the field, so a sale that comes during the waits below isn't mixed
  // with goods already being shown.
  const SettledItems bought = ExcludeDress(std::exchange(purchases, {}), *G::self->conf);
  const std::int64_t coins = SeparateBoosterItems(bought).first;
  if (!bought.empty()) UIFlightReward::Show(bought);
  if (coins < 1) {
    co_await Seconds{0.8f};
  } else {
    // The coins are already in stock, so the label is set back by them and then counts up: with
    // 6200 owned and 5000 just bought, it starts from 1200.
    money->offset = -coins;
    co_await Seconds{0.2f};
    co_await AnimatedStockCounterLabel::CountUp(money, 0.4f);
    co_await Seconds{0.6f};
  }
  if (IsEnabled()) PurchaseLives();  // not for a player who is closing the window
}

void UIAddLives::ShowBillingUI() {
  OpenBankOver(*this);
}

// Lives from other players

void UIAddLives::AskLives() {
  CloseSelf();
  OpenClubsSoon().Forget();
}

// Static, because it goes on after AskLives has closed the window. It looks up the global state
// only after the wait, when the clubs may no longer be there.
Task<void> UIAddLives::OpenClubsSoon() {
  co_await Seconds{0.2f};
  const G& g = *G::self;
  if (!g.clubs_hub) co_return;  // the game restarts
  if (g.clubs_hub->AreClubsUnlocked(*g.m3_levels))
    OpenClubsIfOnline(false);
  else
    AnnounceClubs(false);
}

void UIAddLives::GetFreeLives() {
  CloseSelf();
  OpenClubGifts();
}

// Lives for an advertisement

void UIAddLives::WatchAd() {
  RewardedAdsUtil::HandleAdButton(Part(AD_BUTTON), *G::self->rewarded_ads, ADS_PLACEMENT,
                                  [self = Ref(this)](const AdShowResult& result) {
                                    if (self) self->OnAdImpressionComplete(result);
                                  });
}

void UIAddLives::OnAdImpressionComplete(const AdShowResult& result) {
  // Checked before success, so a cancelled advertisement gives no life and raises no error message
  // either.
  if (result.IsCancelled()) return;
  if (result.IsSuccess())
    GrantLivesReward(result, ADS_LIVES_REWARD);
  else
    RewardedAdsUtil::HandleImpressionError(result, -1);
}

void UIAddLives::GrantLivesReward(const AdShowResult& ad, std::int64_t added_lives) {
  GameAnalytics::EventBegin(GameAnalytics::MakeAdEvent(ad));
  PlayerLives().Add(added_lives);
  GameAnalytics::EventCommit();
  // Saving starts right after the grant, before the reward window opens, instead of waiting for
  // that window to close.
  G::self->SaveStateAsync().Forget();
  UIExtensions::YieldTempTo<UILivesReward>(
      *this, [added_lives](UILivesReward& window) { window.granted_lives = added_lives; });
}

void UIAddLives::SetupOffer() {
  const Place spot = Part("plate/bp02_sport_more_lives_card");
  spot.Hide();
  // The callback finds the window by its type and captures nothing, so it holds no pointer to a
  // window that may have closed. The state mask limits the closing to an open one.
  offer = SideActivities::ShowOffer({.window = OfferSpot::Window::MoreLives, .object = spot, .on_bought = [] {
                                       UI::Close<UIAddLives>({.state_mask = UI::Open});
                                     }});
}

}  // namespace game
