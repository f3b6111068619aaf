/*
 * Runs the window shown when the moves run out, from picking its variant to reporting what the
 * player chose. Open selects a window class, Init stores the session and the price, and Start,
 * which reads both, builds the goals, buttons, warnings and offers. The choice lives in three
 * flags: PlayOn sets use_bonus_moves or purchase_moves, a watched advertisement sets free_move,
 * and leaving keeps them all false. OnClose turns the flags into an action for the statistics and
 * hands them to OnComplete, whose owner has to act on them.
 */
#include "match3/mode/result/ui_m3_loss.h"

#include <algorithm>

#include "analytics/game_analytics.h"
#include "common/g.h"
#include "common/l.h"
#include "common/object_tree.h"
#include "common/side_activities.h"
#include "competitions/tournaments/tmnt_hub.h"
#include "core/text/format.h"
#include "engine/motion/animator.h"
#include "match3/mode/game_mode_m3.h"
#include "match3/mode/horoscope_look.h"
#include "match3/session/game_session.h"
#include "match3/session/m3_conf_repo.h"
#include "match3/sim/rules/boosters.h"
#include "match3/sim/sim.h"
#include "minievents/horoscope/mesa_horoscope.h"
#include "minievents/mesa_extensions.h"
#include "progression/inventory/inventory.h"
#include "progression/inventory/item_lists.h"
#include "progression/record_names.h"
#include "records/offers/base.h"
#include "script/nodes/flow_nodes.h"
#include "shop/ads/rewarded_ads_util.h"
#include "shop/offers.h"
#include "shop/offers/kinds/more_gold_offers.h"
#include "shop/offers/special_offer_icon.h"
#include "shop/stock_counter.h"
#include "ui/motion/ui_appear_animations.h"
#include "ui/rewards/coins_flight_animation.h"
#include "ui/rewards/ui_reward_utils.h"
#include "ui/sound/sound.h"
#include "ui/ui.h"
#include "ui/ui_extensions.h"
#include "ui/windows/ui_background_tint.h"
#include "world/characters/avatars/avatars.h"
#include "world/idle/game_mode_idle.h"

namespace game {
namespace {

// Both paths end in a slash so that a child's name can be appended directly. One side of each
// addition must be a std::string, since two C strings cannot be added.
constexpr const char *BUTTONS = "plate/btn_container/",
                     *COINS = "ui_safe_area/coins_counter_anchor/coins_counter_anim/";
// The order matters: FindFreeMoves returns the first match, so extra moves are used up before
// bonus moves.
constexpr EnumStock FREE_MOVES[] = {EnumStock::M3_BOOSTER_EXTRA_MOVES, EnumStock::M3_BOOSTER_BONUS_MOVES};
constexpr EnumStock INVISIBLE_BOOSTERS[] = {EnumStock::M3_BOOSTER_EXTRA_MOVES};  // the moves themselves are no gift

// The kind of session is tested before the difficulty, so a very hard foster kid level still gets
// the foster kid window. Any difficulty without its own case falls back to the normal one.
const WindowClass& LossVariant(const M3GameSession& game) {
  if (MesaExtensions::IsFosterKidSession(game)) return WindowClass::Of<UIM3LossBuyMovesFosterKid>();
  if (MesaExtensions::IsNestlingSession(game)) return WindowClass::Of<UIM3LossBuyMovesNestling>();
  switch (game.GetDifficulty()) {
    case M3LevelOfDifficulty::VeryHard: return WindowClass::Of<UIM3LossBuyMovesVeryHard>();
    case M3LevelOfDifficulty::Hard: return WindowClass::Of<UIM3LossBuyMovesHard>();
    default: return WindowClass::Of<UIM3LossBuyMovesNormal>();
  }
}

}  // namespace

// Defined here because the header merely declares M3ConfRepo, and a unique_ptr needs the complete
// type to destroy it.
UIM3LossBuyMoves::UIM3LossBuyMoves() = default;
UIM3LossBuyMoves::~UIM3LossBuyMoves() = default;

// The window is opened asynchronously and init holds references, so the board and the session must
// outlive the loading. The callback is captured by value and may be a temporary of the caller.
void UIM3LossBuyMoves::Open(const M3Sim& m3, M3GameSession& game, Complete OnComplete,
                            SpecialOffersManager* special_offers) {
  const auto init = [&m3, &game, OnComplete, special_offers](UIWindowBase& base) {
    dynamic_cast<UIM3LossBuyMoves&>(base).Init(m3, game, OnComplete, special_offers);
  };
  UI::OpenAsync(LossVariant(game), {.init = init}).Forget();
}

// Keeps the addresses of the board and the session, without owning them. The continue offer is
// copied once here, so the price shown and the price tested in PlayOn are the same for as long as
// the window is open.
void UIM3LossBuyMoves::Init(const M3Sim& board, M3GameSession& session, Complete on_complete,
                            SpecialOffersManager* special_offers) {
  m3 = &board;
  game = &session;
  OnComplete = std::move(on_complete);
  active = UIM3FailedBubble::Features::Of(session, true, special_offers);
  continue_offer = session.GetCurrentContinueOffer();
}

// The order of steps counts. SetupAdsButton reads ads, the offer methods look inside replay_btn,
// and ShowButtons needs both buttons, so the routine that calls it is started last.
void UIM3LossBuyMoves::Start() {
  GameAnalytics::Event(GameAnalytics::MakeProtractedFailEvent(EnumProtractedFailWndType::UIM3LossBuyMoves,
                                                              game->IncViewsOfUIM3LossBuyMoves()));
  ads = G::self->rewarded_ads.Get();
  Part("plate/title_panel/text_title").Write(L::T("Закончились ходы!"));
  // goals receives a reference to configs. As members they are declared in this order too, so
  // goals is destroyed first.
  configs = std::make_unique<M3ConfRepo>(*G::self->conf);
  goals = std::make_unique<UIHorizontalGoals>(Part("plate/goals_horizontal_panel"), *configs);
  goals->Init(m3->goals.summed_goals);
  SetupButtonState();
  const std::string buttons = BUTTONS, coins = COINS;
  replay_btn = Part(buttons + "btn");
  replay_btn.OnPress([this] { PlayOn(); });
  replay_btn.Show();
  SetupLook();
  UIExtensions::SetupDefaultMoneyCounter(*this, Part(coins + "coins_counter/plate"));
  SetupWarnings();
  SetupAdsButton();
  Part(coins + "close_btn").OnPress([this] { TryLeave(); });
  replay_btn["message_container/gift_message_bonus/gifts_message_anim/plate_01/text"].Write(L::T("Бустеры в подарок"));
  // The two compete for the same button: while the protracted fail offer runs, no other offer gets
  // an icon.
  if (!SetupProtractedFailOffer()) SetupOfferIcon();
  FollowFreeMoves();
  StartRoutine(ShowButtonsWhenOpened(this));
}

// The bank can be visited from here, and some packs bring moves.
void UIM3LossBuyMoves::FollowFreeMoves() {
  // Changes to other items are ignored. When one of the FREE_MOVES changes, the button is switched
  // between price and free and the icons are played again. The lambda holds a bare this, so
  // OnClose must end the subscription.
  on_inventory = G::self->player_inventory->GetEventsHandler().OnEvent.Subscribe([this](const auto& change) {
    if (std::ranges::find(FREE_MOVES, EnumStock(change.e.proto_id)) == std::end(FREE_MOVES)) return;
    SetupButtonState();
    ShowButtons();
  });
}

// Without horoscope gameplay, or on a level that is not disposable, the plate keeps the look of
// its layout.
void UIM3LossBuyMoves::SetupLook() {
  UIExtensions::SetAvatar(Part("texture_render/pivot"), GetAvatarSpec());
  const MesaGameplayM3Accumulation* gameplay = FindHoroscopeGameplay(game);
  if (gameplay && gameplay->IsLevelDisposable())
    UseHoroscopeLook(Part("plate"), "decor", "gradient_backplate/backplate");
}

// Needs active to be filled by Init. The action card is hidden before ShowOffer receives it, so it
// stays out of sight unless something there shows it. A purchase refreshes the button, as it may
// have brought free moves.
void UIM3LossBuyMoves::SetupWarnings() {
  failed_bubble =
      std::make_unique<UIM3FailedBubble>(Part("assembly_failed_bubble"), *game, lent_layouts.Adder(), active);
  const Place spot = Part("ui_safe_area/bp_failed_screen_action_card");
  spot.Hide();
  offer = SideActivities::ShowOffer({.window = OfferSpot::Window::LostLevel,
                                     .object = spot,
                                     .on_bought =
                                         [this] {
                                           SetupButtonState();
                                           ShowButtons();
                                         },
                                     .session = game});
}

// Owning a booster is not enough, the board's boosters must know it as well. A player who owns
// bonus moves on a board without them gets 0 and is asked for the price.
std::uint32_t UIM3LossBuyMoves::FindFreeMoves(const M3Sim& m3) {
  for (const EnumStock booster : FREE_MOVES)
    if (G::self->player_inventory->Has(booster, 1) && !m3.boosters->Find(std::uint32_t(booster)).is_none())
      return std::uint32_t(booster);
  return 0;
}

// The button reads as free in two cases: a usable booster, or a price of 0. They part in PlayOn,
// which asks about the booster alone: with a price of 0 and no booster the button says free, yet
// the choice is reported as purchase_moves.
void UIM3LossBuyMoves::SetupButtonState() {
  const bool free = HasFreeMoves() || continue_offer.cost.amount == 0;
  const Place image = Part(BUTTONS + std::string("btn/image"));
  image["moves_free_icon"].Show(free);
  for (const char* part : {"moves_icon", "text2", "coins_icon"}) image[part].Show(!free);
  image["text_03"].Write(free ? L::T("Бесплатно") : L::T("Продолжить"));
  // The price and its icon were hidden just above, so they can keep their old content.
  if (free) return;
  image["text2"].Write(Format("{0:N0}", {continue_offer.cost.amount}));
  // Money keeps the icon that the layout already has; any other currency draws its own.
  if (!IsMoney(continue_offer.cost.proto_id))
    image["coins_icon"].Draw(UIRewardUtils::GetIcon(continue_offer.cost, false), SpriteFit::PreserveHeight);
}

// Waits for either sign that the opening is over, the "opened" event or the animator's state. It
// is static and holds a Ref because the window may go away between two frames, which is why window
// is tested again after every wait. With no animator the loop is skipped and the buttons appear at
// once.
Task<void> UIM3LossBuyMoves::ShowButtonsWhenOpened(Ref<UIM3LossBuyMoves> window) {
  bool has_said_opened = false;  // lives as long as this routine, and so does the subscription
  const Subscription listening = window->Owner().GetOrAdd<AnimationEventListner>().on_event.Subscribe(
      [&has_said_opened](const std::string& event) { has_said_opened |= event == "opened"; });
  const Ref<Animator> animator = window->Owner().Get<Animator>();
  while (window && animator && !has_said_opened && !animator->IsIn(UIAppearAnimations::StateOpened))
    co_await NextFrame{};
  if (window) window->ShowButtons();
}

// The buttons appear one after the other, followed by what comes on top of moves that are paid for.
void UIM3LossBuyMoves::ShowButtons() {
  auto appearance = std::make_unique<SequentialNode>();
  const auto show = [&appearance](SceneObject& icon) {
    auto* animator = icon.Get<Animator>();
    if (!animator) return;
    // The node runs later than this method, so it keeps a Ref and tests it rather than trusting
    // the pointer.
    appearance->addChild(MakeNode<SysScript::DelegateExecOnce>([icon = Ref(animator)] {
      if (icon) icon->SetTrigger("open");
    }));
    appearance->addChild(MakeNode<SysScript::DelegateWaitAnimEvent>(*animator, "start"));
  };
  if (replay_btn->IsActiveSelf()) {
    // SetupButtonState decides which of the two icons is visible, so it has to run before this
    // method. Callers that change the price or the boosters call both in that order.
    const Place paid = replay_btn["image/moves_icon"];
    show(paid->IsActiveSelf() ? paid : replay_btn["image/moves_free_icon"]);
  }
  if (adv_btn->IsActiveSelf()) show(adv_btn["image/image/image/icon"]);
  AddGiftBoosters(*appearance);
  script.Add(std::move(appearance));
}

// Free moves come without gifts: HasFreeMoves keeps the list empty and the message is hidden.
// Otherwise, an offer of M3_BOOSTER_EXTRA_MOVES and one other booster gives a list of one, since
// the moves are filtered out.
void UIM3LossBuyMoves::AddGiftBoosters(SequentialNode& appearance) {
  SettledItems gifts;
  for (const std::int32_t booster : continue_offer.boosters)
    if (!HasFreeMoves() && std::ranges::find(INVISIBLE_BOOSTERS, EnumStock(booster)) == std::end(INVISIBLE_BOOSTERS))
      gifts.push_back(IInventory::MakeItem(std::uint32_t(booster), 1));
  const Place message = replay_btn["message_container/gift_message_bonus"];
  // Set on every call, so a message shown earlier disappears once the player has obtained free
  // moves.
  message.Show(!gifts.empty());
  if (gifts.empty()) return;
  const Place anchor = replay_btn.Find("anchor_object");
  // Added last, so the hint follows the icons. The gifts are copied into the node because this
  // method returns before it runs. A layout without "anchor_object" gets the hint at the button
  // itself.
  appearance.addChild(
      MakeNode<SysScript::DelegateExecOnce>([gifts, layout = message, attach_to = Ref(anchor ? anchor : replay_btn)] {
        if (layout && attach_to) UIExtensions::DisplayRewardsHint(*layout, *attach_to, gifts, false);
      }));
}

// The first choice stands. A second press while the window closes, or a press after a watched
// advertisement, is ignored, so PlayOn cannot set a second flag.
void UIM3LossBuyMoves::PlayOn() {
  if (use_bonus_moves || purchase_moves || free_move) return;
  if (HasFreeMoves())
    use_bonus_moves = true;
  else
    purchase_moves = true;
  // Must come before CloseSelf, because it replaces the closing animation. A player who cannot pay
  // skips the animation, but the window still closes with purchase_moves set.
  if (purchase_moves && G::self->player_inventory->Has(continue_offer.cost)) AnimatePurchase();
  CloseSelf();
}

// The coins leave before the window does.
void UIM3LossBuyMoves::AnimatePurchase() {
  Sound::PlayOnceAt("sound/ui/getting_extra_moves");
  const Ref<Animator> animator = anims ? anims->helper->animator : Ref<Animator>();
  if (!animator) return;
  const auto plays_icon = [animator] { return animator && animator->IsIn(UIAppearAnimations::StateOpenIcon); };
  // After one second the icon state is played, then the script waits until the animator has left
  // it. The single tick between gives the animator time to enter the state; without it the wait
  // could find the old state and end at once.
  auto payment = Script::ParalAll(
      Script::Seq(MakeNode<SysScript::WaitForSec>(1), MakeNode<SysScript::DelegateExecOnce>([animator] {
                    if (animator) animator->Play(UIAppearAnimations::StateOpenIcon);
                  }),
                  MakeNode<SysScript::WaitForTicks>(1), MakeNode<SysScript::DelegateWaitWhile>(plays_icon)));
  // Coins fly only for a price above 0 in money. A price in another item, or of 0, leaves just the
  // icon animation.
  const bool pays_coins = continue_offer.cost.amount > 0 && IsMoney(continue_offer.cost.proto_id);
  if (auto* flight = Owner().GetInChildren<CoinsFlightAnimation>(); flight && pays_coins)
    payment->addChild(flight->MakeScript());
  // Closing now means the payment first and the usual closing state after it. anims cannot be null
  // here, since the animator was taken from it.
  anims->AnimationClose =
      UIAnimHelper::Playback::Seq({RunnableNode(std::move(payment)), UIAppearAnimations::StateClose});
}

void UIM3LossBuyMoves::SetupAdsButton() {
  adv_btn = Part(BUTTONS + std::string("btn_adv"));
  adv_btn["image/image/image/text_03"].Write(L::T("Продолжить"));
  adv_btn.OnPress(
      [this] { RewardedAdsUtil::HandleAdButton(*adv_btn, *ads, EnumAdPlacement::LostScreen, OnAdsComplete); });
  // The button needs a provider with an advertisement ready and a session whose turn for one is
  // not yet taken. The press handler dereferences ads and relies on the button being hidden when
  // there is none.
  adv_btn.Show(ads && ads->IsReady(EnumAdPlacement::LostScreen) && !game->GetTurnForAdverWasTaken());
}

// Static, because the window may be gone when the advertisement ends; it is looked up again
// instead. A cancelled view passes silently and a failed one reports its error. Both return before
// EventBegin, so an event that was begun reaches EventCommit.
void UIM3LossBuyMoves::OnAdsComplete(const AdShowResult& result) {
  if (result.IsCancelled()) return;
  if (!result.IsSuccess()) return RewardedAdsUtil::HandleImpressionError(result, -1);
  GameAnalytics::EventBegin(GameAnalytics::MakeAdEvent(result));
  if (auto* window = UI::Find<UIM3LossBuyMoves>()) {
    // SetupAdsButton reads this flag, so while it is set the session's next window of this kind
    // comes without the advertisement.
    window->game->SetTurnForAdverWasTaken(true);
    window->game->m3_meta_game.TrackExtraMoves(1);
    window->free_move = true;
    UIExtensions::FlowInto<UIMovesReward>(*window);
  }
  GameAnalytics::EventCommit();
}

// Leaving can be held up twice: by the bubble, then by the confirmation of the protracted fail
// offer. The local offer hides the member of that name, which belongs to the action card.
void UIM3LossBuyMoves::TryLeave() {
  if (failed_bubble->ShowIfNecessary()) return;
  SpecialOffer* offer = active.special_offers
                            ? active.special_offers->ActiveOfferFromGroup(EnumSpecialOfferGroup::ProtractedFail)
                            : nullptr;
  auto* last_chance = dynamic_cast<SpecialOfferProtractedFail*>(offer);
  // The exchange stands last so that the one plea is spent only while the offer runs. At the first
  // such attempt it yields false and may_plead is true; at the next it yields true and the window
  // closes.
  const bool may_plead = last_chance && last_chance->IsRunning() && !std::exchange(has_said_last_word, true);
  if (may_plead && last_chance->ShowConfirmationWindow()) return;
  CloseSelf();
}

// The result tells Start whether the place is taken. Having no offers manager counts as not
// running.
bool UIM3LossBuyMoves::SetupProtractedFailOffer() {
  if (!active.special_offers) return false;
  active.special_offers->Check(true);
  const SpecialOffer* offer = active.special_offers->ActiveOfferFromGroup(EnumSpecialOfferGroup::ProtractedFail);
  const bool is_running = offer && offer->IsRunning();
  if (const Place button = replay_btn.Find("offer_protracted_fail")) {
    // The offer's button lies inside replay_btn and does the same when pressed. Should both react
    // to one touch, the guard in PlayOn lets one of them count.
    button.OnPress([this] { PlayOn(); });
    button.Show(is_running);
    // The bank can be visited from here, and a purchase there ends the offer.
    on_offers_refreshed = active.special_offers->SubscribeToRefresh([button, offer] {
      if (offer) button.Show(offer->IsRunning());
    });
    if (const auto* more_coins = dynamic_cast<const SpecialOfferProtractedFail*>(offer))
      button["image/text"].Write(more_coins->sale_conf().confirm_wnd_bonus());
  }
  return is_running;
}

// The first offer that has something to show here.
void UIM3LossBuyMoves::SetupOfferIcon() {
  if (!active.special_offers) return;
  active.special_offers->Check(true);
  const std::vector<SpecialOffer*> offers = active.special_offers->GetActiveOffers();
  // any_of is used for its early stop, and its result is dropped. Offers ahead of the first
  // success may still have their old icons hidden by TryShowOfferIcon.
  std::ranges::any_of(offers, [this](SpecialOffer* offer) { return TryShowOfferIcon(*offer); });
}

bool UIM3LossBuyMoves::TryShowOfferIcon(SpecialOffer& offer) {
  if (!offer.conf || offer.conf->failed_screen_extra_icon.empty()) return false;
  const Place parent = replay_btn["gift_for_payment"];
  // The same name serves to find the icon and to label a new one, so a repeated call reuses the
  // icon instead of stacking a second.
  const std::string name = GetSceneName(*offer.conf) + "_anim";
  Place icon = parent.Find(name);
  // An offer that cannot be used right now hides the icon it may have left here, and the search
  // moves on to the next offer.
  if (!offer.IsInteractive()) {
    if (icon) icon.Hide();
    return false;
  }
  if (!icon) {
    icon = Assets::Request(offer.conf->failed_screen_extra_icon, {.parent = parent, .world_position_stays = false});
    icon->SetName(name);
  }
  icon.Show();
  if (auto* animator = icon["image"]->GetInChildren<Animator>()) animator->Play("open");
  icon.OnPress([] { G::self->idle_mode->ShowBankWithoutRemindAboutActiveSpecialOffer(); });
  if (auto* shown = icon->Get<UISpecialOfferIcon>()) shown->Init(offer);
  return true;
}

// Back behaves like a tap on the background: it may raise a warning instead of closing the window.
bool UIM3LossBuyMoves::OnAndroidBack() {
  TryLeave();
  return true;
}

// The flags are tested in a fixed order, and none of them set means that the player left.
void UIM3LossBuyMoves::OnClose() {
  const UIM3FailedBubbleAction action = use_bonus_moves  ? UIM3FailedBubbleAction::SpentFreeMoves
                                        : purchase_moves ? UIM3FailedBubbleAction::BoughtMoves
                                        : free_move      ? UIM3FailedBubbleAction::WatchedAd
                                                         : UIM3FailedBubbleAction::Left;
  // The bubble is made in Start, so a window closed before that has none. The continue step is
  // counted from 0 and sent from 1: step 0 is reported as 1.
  if (failed_bubble) {
    failed_bubble->SendStats(std::uint32_t(game->GetContinueStep()) + 1, UIM3FailedBubbleWndType::UIM3LossBuyMoves,
                             action);
    failed_bubble->HideIfNecessary();
  }
  // The card and the inventory subscription go before the callback. Boosters that it takes or adds
  // then no longer rebuild the buttons of a closing window.
  offer.reset();
  on_inventory.Leave();
  // Emptied before the call, so a second OnClose, even one caused by the callback itself, tells
  // nobody twice.
  if (const Complete told = std::exchange(OnComplete, nullptr)) told(use_bonus_moves, purchase_moves, free_move);
  UIWindowBase::OnClose();
}

// Layouts borrowed through lent_layouts.Adder() go back before the base class releases the window.
void UIM3LossBuyMoves::OnRelease() {
  lent_layouts.GiveBack();
  UIWindowBase::OnRelease();
}

void UIMovesReward::Start() {
  constexpr int TINT_ORDER = 2900;  // below the board's window
  if (UI::background_tint) UI::background_tint->canvas->order = TINT_ORDER;
  // The lambda captures nothing and takes the window as a parameter. Captures would die with the
  // temporary lambda while the coroutine is still waiting, whereas parameters live in its frame.
  StartRoutine([](Ref<UIMovesReward> window) -> Task<void> {
    co_await Seconds{CLOSE_DELAY_SEC};
    if (window) window->CloseSelf();
  }(this));
}

}  // namespace game
