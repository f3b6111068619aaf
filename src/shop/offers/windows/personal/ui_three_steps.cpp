/*
 * Shows one good sold for coins and the packs beside it, and hands over a gift when the offer has
 * a final reward. The good takes plate 1 and the packs those after it. Both kinds of purchase end
 * in AnimOpenCard, whose OnCardOpened opens the gift box if the reward is there. Closing by the
 * button or by Android's back goes through OnClockClose, so a waiting gift is shown first, and
 * showed_anim keeps it to one time.
 */
#include "shop/offers/windows/personal/ui_three_steps.h"

#include <utility>

#include "common/g.h"
#include "common/l.h"
#include "core/text/format.h"
#include "progression/inventory/stock_regenerators.h"
#include "records/progression/items.h"
#include "save/configs.h"
#include "shop/bank/ui_bank.h"
#include "shop/offers/personal/multi_pack_offers.h"
#include "ui/motion/ui_appear_animations.h"
#include "ui/rewards/ui_gift_box.h"
#include "ui/rewards/ui_reward_utils.h"
#include "ui/ui_extensions.h"
#include "ui/widgets/numbered_places.h"

namespace game {

namespace {

const std::string STEPS_ROOT = "action_special_3steps_anchor/action_special_3steps_anim/",
                  STEPS_PLATES = STEPS_ROOT + "plate_group_start",
                  STEPS_GOOD = STEPS_PLATES + "/plate_01_anchor/plate_anim";

}  // namespace

SpecialOfferForYouThreeSteps& UIThreeSteps::offer() const {
  return OfferAs<SpecialOfferForYouThreeSteps>();
}

void UIThreeSteps::Fill() {
  anims->AnimationClose = UIAppearAnimations::StateClose;
  anims->helper->INPUT_BLOCK_TIMEOUT_SEC = 0.6f;
  Part(OnTopPanel("close_btn")).OnPress([this] { OnClockClose(); });
  Part(OnTopPanel("title/title_text")).Write(L::T("Специальное предложение!"));
  SetupAvatar();
  Part(STEPS_ROOT + "gift_massage/message_text")
      .Write(packs.size() == 2 ? L::T("Купите все 3 предложения и получите подарок!")
                               : L::T("Воспользуйтесь всеми предложениями - получите подарки!"));
  // The good has the first place, and no badge.
  const Place row = Part(STEPS_PLATES);
  // One place more than there are packs is asked for, and packs is cut to the places obtained.
  // With two packs there are three places: the packs take plates 2 and 3 with badges 1 and 2, and
  // badge 3 is hidden below.
  packs.resize(FillRow(row, {"plate_0{0}_anchor", "bonus_mark_0{0}"}, packs.size() + 1).size() - 1);
  if (const Place spare = row.Find(Format("bonus_mark_0{0}", {packs.size() + 1}))) spare.Hide();
  for (std::size_t i = 0; i < packs.size(); ++i) FillPack(i);
  FillGood();
  FollowPurchases();
  final_reward = offer().OnGetFinalReward.Subscribe([this](const ItemAmount& reward) { OnGetFinalReward(reward); });
}

SceneObject& UIThreeSteps::GetPlate(std::size_t pack) {
  return Part(STEPS_PLATES + Format("/plate_0{0}_anchor/plate_anim", {pack + 2}));
}

SceneObject& UIThreeSteps::GetBadge(std::size_t pack) {
  return Part(STEPS_PLATES + Format("/bonus_mark_0{0}", {pack + 1}));
}

void UIThreeSteps::FillPack(std::size_t pack) {
  const OfferPtr& goods = packs[pack];
  ShowDiscount(GetBadge(pack), *goods, "text_top", "text_bottom");
  FillPlate(GetPlate(pack), goods, {FLAT_PLATE_REWARDS}, [this, pack] { BuyOnce(pack); });
  ShowBought(pack);
}

void UIThreeSteps::FillGood() {
  const Place plate = Part(STEPS_GOOD);
  TurnOver(plate, offer().IsGoodBought());
  const ConfShopOffer& good = offer().sale_conf().good1;
  plate["life_icon/text"].Write(UIRewardUtils::GetRewardName(good.item, true));
  plate["life_icon"].Draw(UIRewardUtils::GetIcon(good.item, true), SpriteFit::PreserveHeight);
  plate["btn/image/counter"].Write(UIExtensions::FmtCoins(good.price));
  plate["btn"].OnQuietPress([this] { BuyGood(); });
}

void UIThreeSteps::BuyGood() {
  // The button stays on the plate after the purchase or the end of the offer, so both are checked
  // at each press.
  if (!special_offer->IsRunning() || offer().IsGoodBought()) return;
  ReportClick();
  if (offer().BuyGood())
    StartRoutine(AnimOpenCard(Part(STEPS_GOOD)));
  else
    YieldTempToBank();
}

void UIThreeSteps::YieldTempToBank() {
  const WindowClass& bank = UIBank::ResolveType();
  UIWindowBase* const open = UI::Find(bank);
  if (!open) return UIExtensions::YieldTempTo(*this, bank);
  // The bank is already open, so its closing brings the offer back. The callback holds the offer
  // and not this window, which closes right below.
  open->AddCloseCb([sale = special_offer] { sale->OnHUDIconClick(true); });
  OnClockClose();
}

// The gift

// OnGetFinalReward holds back a reward that lasts for a time: it doesn't show in the HUD before it has flown there.
void UIThreeSteps::OnGetFinalReward(const ItemAmount& reward) {
  // The seconds are those of one item times the amount: 3600 for each of 2 makes 7200. They are
  // held until the gift box ends and releases them.
  if (const auto* timed = G::self->conf->Find<ProtoTimedBoosterItem>(reward.proto_id))
    G::self->player_lives->HoldUnlimitedSeconds(std::uint32_t(timed->displayed_duration * reward.amount));
}

void UIThreeSteps::OnCardOpened() {
  if (!offer().final_reward.empty()) ShowFinalReward();
}

bool UIThreeSteps::OnAndroidBack() {
  OnClockClose();
  return true;
}

void UIThreeSteps::OnClockClose() {
  if (!offer().final_reward.empty() && !showed_anim)
    ShowFinalReward();
  else
    CloseSelf();
}

void UIThreeSteps::ShowFinalReward() {
  // Both a turned card and a press on close can lead here; the exchange lets only the first one
  // through.
  if (std::exchange(showed_anim, true)) return;
  // The position is read while the window still stands, and the closing animation must be chosen
  // before CloseSelf.
  const Vec3 gift = Part(STEPS_ROOT + "gift_massage/gift_icon")->transform.Position();
  anims->AnimationClose = UIAppearAnimations::StateClose02;
  CloseSelf();
  // The reward and the position are copied, so the box doesn't depend on this window, which is
  // closing by then.
  const auto init = [reward = offer().final_reward, gift](UIGiftBox& box) {
    box.rewards = reward;
    box.start_position = gift;
    box.end = [] { G::self->player_lives->HoldUnlimitedSecondsRelease(); };
  };
  UI::OpenAsync<UIGiftBox>(WindowClass::Named("UI3StepReward"), {.init = init, .wait_other_ui = false}).Forget();
}

}  // namespace game
