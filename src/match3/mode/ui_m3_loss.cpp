/*
 * Runs the window that offers more moves when they run out. Open hands over the board, the session
 * and the current offer, Start fills in the goals and the button, and the button's icon and gifts
 * appear once the opening animation is done. The buttons do no more than set flags and close the
 * window. OnClose then passes the flags to the OnComplete callback, so the payment and the added
 * moves are left to the caller.
 */
#include "match3/mode/ui_m3_loss.h"

#include <algorithm>

#include "common/g.h"
#include "common/l.h"
#include "core/format.h"
#include "engine/animator.h"
#include "match3/mode/stock_counter.h"
#include "match3/session/game_session.h"
#include "match3/session/m3_conf_repo.h"
#include "match3/sim/sim.h"
#include "progression/inventory.h"
#include "script/nodes/flow_nodes.h"
#include "ui/sound.h"
#include "ui/ui.h"
#include "ui/ui_appear_animations.h"
#include "ui/ui_extensions.h"

namespace game {
namespace {

constexpr const char *BUTTONS = "plate/btn_container/", *COINS = "ui_safe_area/coins_counter_anchor/coins_counter_anim/";

const WindowClass& Variant(const M3GameSession& game) {
  // Difficulties other than the two named share the normal window.
  switch (game.GetDifficulty()) {
    case M3LevelOfDifficulty::VeryHard: return WindowClass::Of<UIM3LossBuyMovesVeryHard>();
    case M3LevelOfDifficulty::Hard: return WindowClass::Of<UIM3LossBuyMovesHard>();
    default: return WindowClass::Of<UIM3LossBuyMovesNormal>();
  }
}

}  // namespace

UIM3LossBuyMoves::UIM3LossBuyMoves() = default;
// Kept in this file, where the types of the owned members are complete.
UIM3LossBuyMoves::~UIM3LossBuyMoves() = default;

void UIM3LossBuyMoves::Open(const M3Sim& m3, M3GameSession& game, Complete OnComplete, SpecialOffersManager* special_offers) {
  // The board and the session are captured by reference and kept as pointers, so both must outlive
  // the window. The callback is copied.
  const auto init = [&m3, &game, OnComplete, special_offers](UIWindowBase& base) {
    auto& window = dynamic_cast<UIM3LossBuyMoves&>(base);
    window.m3 = &m3;
    window.game = &game;
    window.OnComplete = OnComplete;
    window.special_offers = special_offers;
    // Read once here; the price on the button, the gifts and the check in PlayOn use this same
    // offer.
    window.continue_offer = game.GetCurrentContinueOffer();
  };
  UI::OpenAsync(Variant(game), init, {}, {}, "", true).Forget();
}

void UIM3LossBuyMoves::Start() {
  // Counted when the window really starts, not when it is asked for.
  game->IncViewsOfUIM3LossBuyMoves();
  ChildText("plate/title_panel/text_title", L::T("Закончились ходы!"));
  configs = std::make_unique<M3ConfRepo>(*G::self->conf);
  goals = std::make_unique<UIHorizontalGoals>(GetChild("plate/goals_horizontal_panel"), *configs);
  goals->Init(m3->goals.summed_goals);
  // Must run before ShowButtons, which looks at the icon left active here to know which one to
  // animate.
  SetupButtonState();
  const std::string buttons = BUTTONS, coins = COINS;
  MakeButton(buttons + "btn", [this] { PlayOn(); });
  GetChild(buttons + "btn").SetActive(true);
  GetChild(buttons + "btn_adv").SetActive(false);  // stub: moves for an advertisement
  UIExtensions::SetAvatar(GetChild("texture_render/pivot"), GetAvatarSpec());
  AnimatedStockCounterLabel::SetupDefaultMoneyCounter(GetChild(coins + "coins_counter/plate"));
  MakeButton(coins + "close_btn", [this] { TryLeave(); });
  ChildText(buttons + "btn/message_container/gift_message_bonus/gifts_message_anim/plate_01/text", L::T("Бустеры в подарок"));
  GetChild("assembly_failed_bubble").SetActive(false);  // stub: tells what else would be lost
  StartRoutine(ShowButtonsWhenOpened(this));
}

bool UIM3LossBuyMoves::HasFreeMoves() {
  const IInventory& inventory = *G::self->player_inventory;
  // One item of either kind is enough to make the button free.
  return inventory.Has(EnumStock::M3_BOOSTER_BONUS_MOVES, 1) || inventory.Has(EnumStock::M3_BOOSTER_EXTRA_MOVES, 1);
}

void UIM3LossBuyMoves::SetupButtonState() {
  const bool free = HasFreeMoves();
  SceneObject& image = GetChild(BUTTONS + std::string("btn/image"));
  game::GetChild(image, "moves_free_icon").SetActive(free);
  // The free icon and the paid parts exclude each other, so the price label is filled in only when
  // it is visible.
  for (const char* part : {"moves_icon", "text2", "coins_icon"}) game::GetChild(image, part).SetActive(!free);
  game::GetChild<Label>(image, "text_03").text = free ? L::T("Бесплатно") : L::T("Продолжить");
  if (!free) game::GetChild<Label>(image, "text2").text = Format("{0:N0}", {continue_offer.cost.amount});
}

Task<void> UIM3LossBuyMoves::ShowButtonsWhenOpened(Ref<UIM3LossBuyMoves> window) {
  const Ref<Animator> animator = window->Owner().Get<Animator>();
  while (window && animator && !animator->IsIn(UIAppearAnimations::StateOpened)) co_await NextFrame{};
  if (window) window->ShowButtons();
}

void UIM3LossBuyMoves::ShowButtons() {
  const std::string image = BUTTONS + std::string("btn/image/");
  SceneObject& paid = GetChild(image + "moves_icon");
  // The paid icon being active means there are no free moves.
  SceneObject& icon = paid.IsActive() ? paid : GetChild(image + "moves_free_icon");
  auto appearance = std::make_unique<SequentialNode>();
  if (auto* animator = icon.Get<Animator>()) {
    appearance->addChild(MakeNode<SysScript::DelegateExecOnce>([icon = Ref(animator)] {
      if (icon) icon->SetTrigger("open");
    }));
    // The gifts wait until the icon's animation sends its event. An icon without an animator skips
    // both steps and the gifts come first.
    appearance->addChild(MakeNode<SysScript::DelegateWaitAnimEvent>(*animator, "start"));
  }
  appearance->addChild(MakeNode<SysScript::DelegateExecOnce>([window = Ref(this)] {
    if (window) window->ShowGiftBoosters();
  }));
  script.Add(std::move(appearance));
}

// The moves themselves are no gift.
void UIM3LossBuyMoves::ShowGiftBoosters() {
  std::vector<ItemAmount> gifts;
  // Extra moves are left out of the list: an offer of extra moves and one other booster shows a
  // single gift, and an offer of extra moves alone hides the message.
  for (const std::int32_t booster : continue_offer.boosters)
    if (EnumStock(booster) != EnumStock::M3_BOOSTER_EXTRA_MOVES) gifts.push_back(IInventory::MakeItem(std::uint32_t(booster), 1));
  SceneObject& button = GetChild(BUTTONS + std::string("btn"));
  SceneObject& message = game::GetChild(button, "message_container/gift_message_bonus");
  message.SetActive(!gifts.empty());
  if (gifts.empty()) return;
  SceneObject* anchor = game::FindChild(button, "anchor_object");
  // The hint hangs on the button itself when the layout has no anchor object.
  UIExtensions::DisplayRewardsHint(message, anchor ? *anchor : button, gifts, false);
}

void UIM3LossBuyMoves::PlayOn() {
  // Free moves are used before coins, so one press sets one of the two flags.
  if (HasFreeMoves()) use_bonus_moves = true;
  else purchase_moves = true;
  // The sound plays when the player can afford the offer. Nothing is taken from the stock here.
  if (purchase_moves && G::self->player_inventory->Has(continue_offer.cost)) Sound::PlayOnceAt("sound/ui/getting_extra_moves");
  CloseSelf();
}

// Leaves both flags of PlayOn untouched, so after a plain refusal the callback is told neither to
// use bonus moves nor to buy.
void UIM3LossBuyMoves::TryLeave() { CloseSelf(); }  // stub: warnings of what would be lost, and a last offer

bool UIM3LossBuyMoves::OnAndroidBack() {
  TryLeave();
  return true;
}

void UIM3LossBuyMoves::OnClose() {
  // The callback is swapped for null before it is called, so a repeated OnClose cannot report the
  // answer twice.
  if (const Complete told = std::exchange(OnComplete, nullptr)) told(use_bonus_moves, purchase_moves, free_move);
  UIWindowBase::OnClose();
}

void UIMovesReward::Start() {
  // The window is passed as a parameter rather than captured: a coroutine keeps copies of its
  // parameters, while captures would vanish with the temporary lambda at the first wait.
  StartRoutine([](Ref<UIMovesReward> window) -> Task<void> {
    co_await Seconds{CLOSE_DELAY_SEC};
    if (window) window->CloseSelf();
  }(this));
}

}  // namespace game
