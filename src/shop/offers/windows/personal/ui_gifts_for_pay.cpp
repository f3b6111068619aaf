/*
 * Fills two windows for personal packs on a shared layout. FillWindow sets up the common parts and
 * lays out the row, then FillPack fills the plates, which GetPlate and GetBadge find through the
 * virtual GetPlateNumber. UIGiftsForPay follows purchases and asks the offer to finish after a
 * card has turned or when the window closes; UISuperWhale reverses the plates and centres them.
 */
#include "shop/offers/windows/personal/ui_gifts_for_pay.h"

#include "core/text/format.h"
#include "shop/offers/personal/multi_pack_offers.h"
#include "shop/offers/personal/personal_pack_sales.h"
#include "ui/motion/ui_appear_animations.h"
#include "ui/ui_extensions.h"
#include "ui/widgets/numbered_places.h"

namespace game {

namespace {

constexpr NameHash AnimationClose01{"close_01"};
const std::string GIFTS_ROOT = "action_special_gifts_for_payments_anchor/action_special_gifts_for_payments_anim/";

constexpr const char* GIFTS_REWARDS[] = {"plate_01/pivot/panel_01_anchor/panel_01_pivot/panel_01",
                                         "plate_01/pivot/pivot_02_anchor/pivot_01/panel_02_anchor/panel_02",
                                         "plate_01/pivot/pivot_02_anchor/pivot_01/panel_03_anchor/panel_03",
                                         "plate_01/pivot/pivot_02_anchor/pivot_01/panel_04_anchor/panel_03",
                                         "plate_01/pivot/pivot_03_anchor/pivot_02/panel_04_anchor/panel_04",
                                         "plate_01/pivot/pivot_03_anchor/pivot_02/panel_05_anchor/panel_05",
                                         "plate_01/pivot/pivot_03_anchor/pivot_02/panel_06_anchor/panel_05",
                                         "plate_01/pivot/pivot_04_anchor/pivot_02/panel_04_anchor/panel_04",
                                         "plate_01/pivot/pivot_04_anchor/pivot_02/panel_05_anchor/panel_05"};

}  // namespace

void UIPacksForYou::FillWindow(const std::string& title, const std::string& sub_title) {
  anims->AnimationClose = AnimationClose01;
  anims->helper->INPUT_BLOCK_TIMEOUT_SEC = 0.6f;
  MakeCloseButton(OnTopPanel("close_btn"));
  Part(OnTopPanel("title_text")).Write(title);
  Part(GIFTS_ROOT + "message_text").Write(sub_title);
  SetupAvatar(GIFTS_ROOT + "texture_render/pivot");
  // The row comes before FillPack, which finds its plates and badges by their numbers in it.
  FillRow(Part(GIFTS_ROOT + "plates"), {"plate_0{0}_anchor", "bonus_mark_0{0}"}, packs.size());
  for (std::size_t i = 0; i < packs.size(); ++i) FillPack(i);
}

SceneObject& UIPacksForYou::GetPlate(std::size_t pack) {
  // Only the anchor's number changes; the child is called plate_01_anim under each of them.
  return Part(GIFTS_ROOT + Format("plates/plate_0{0}_anchor/plate_01_anim", {GetPlateNumber(pack)}));
}

SceneObject& UIPacksForYou::GetBadge(std::size_t pack) {
  return Part(GIFTS_ROOT + Format("plates/bonus_mark_0{0}", {GetPlateNumber(pack)}));
}

void UIPacksForYou::FillPack(std::size_t pack) {
  const OfferPtr& offer = packs[pack];
  ShowDiscount(GetBadge(pack), *offer);
  FillPlate(GetPlate(pack), offer, {GIFTS_REWARDS, "plate_01/btn", "plate_01/text_bottom"},
            [this, pack] { BuyOnce(pack); });
  // Comes last, because it hides the badge of a bought pack that ShowDiscount has just filled.
  ShowBought(pack);
}

void UIGiftsForPay::Fill() {
  auto& offer = OfferAs<SpecialOfferForYouGiftsForPay>();
  FillWindow(offer.sale_conf().title(), offer.sale_conf().sub_title());
  FollowPurchases();
  // offer is itself a reference, so the callback refers to the offer and not to a local that ends
  // with Fill.
  AddCloseCb([&offer] { offer.TryFinished(); });  // the last card may still be turning
}

void UIGiftsForPay::OnCardOpened() {
  OfferAs<SpecialOfferForYouGiftsForPay>().TryFinished();
}

void UISuperWhale::Fill() {
  const auto& conf = OfferAs<SpecialOfferForYouSuperWhale>().sale_conf();
  FillWindow(conf.title(), conf.sub_title());
  // The packs take only some of the places, and stand in the middle all the same.
  const auto place = [this](std::size_t pack) {
    return AsComponent<RectTransform>(*GetPlate(pack).Parent()).AnchoredPosition();
  };
  auto& plates = Part(GIFTS_ROOT + "plates").As<RectTransform>();
  // The row moves back by the midpoint of its first and last plates: with plates at -300 and -100
  // the midpoint is -200, so it moves by +200. The shift starts from the current position, so a
  // second run would add to it. Without packs, size() - 1 would wrap around, hence the check.
  if (!packs.empty()) plates.SetAnchoredPosition(plates.AnchoredPosition() - (place(0) + place(packs.size() - 1)) / 2);
}

}  // namespace game
