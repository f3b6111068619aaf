#include "shop/offers/windows/dress/ui_dress_sale.h"

#include <algorithm>

#include "common/g.h"
#include "common/l.h"
#include "common/object_tree.h"
#include "core/text/format.h"
#include "progression/inventory/find_item.h"
#include "progression/inventory/item_lists.h"
#include "records/progression/stock_enums.h"
#include "records/world/characters.h"
#include "shop/offers/kinds/special_offer_dress_sale.h"
#include "ui/motion/ui_appear_animations.h"
#include "ui/ui_extensions.h"
#include "ui/widgets/numbered_places.h"
#include "ui/windows/window_class.h"

namespace game {

namespace {

constexpr NameHash AnimStateOpenPanel{"open_panel"}, AnimStateOpenBag{"open_bag"}, STATE_OPEN_OTHER{"open_other"};

constexpr const char* BOOSTER_PANELS[] = {"plate_anim/plate/pivot/pivot_02_anchor/pivot_01/panel_02_anchor",
                                          "plate_anim/plate/pivot/pivot_02_anchor/pivot_01/panel_03_anchor",
                                          "plate_anim/plate/pivot/pivot_02_anchor/pivot_01/panel_04_anchor"};

bool IsCoins(const ItemAmount& item) {
  return item.proto_id == std::uint32_t(EnumStock::MONEY) || item.proto_id == std::uint32_t(EnumStock::MONEY_PAID);
}

}  // namespace

void UIDressSaleBase::SetupTexts(const std::string& title, const std::string& timer) {
  const auto& conf = OfferAs<SpecialOfferDressSale>().sale_conf();
  Part(title).Write(conf.title());
  SetupTimer(Part(timer), conf.timer_text());
}

void UIDressSaleBase::InitDress(SceneObject& avatar_pivot) {
  const ProtoDressFestive* const dress = FindItem<ProtoDressFestive>(packs.front()->GetGoods(), *G::self->conf);
  if (!dress) return;
  show = std::make_unique<DressShow>(avatar_pivot, *this, *dress);
  if (is_first_open)
    show->ShowAsUsual();
  else
    show->PutOnDress();
}

UIAnimHelper::Clip UIDressSaleBase::MakeDressing(Dressing times, std::string wind) {
  UIAnimHelper::Clip dressing;
  dressing.routine = [=, this] { return PlayDressing(times, wind); };
  dressing.blocks_ui = false;
  return dressing;
}

Task<void> UIDressSaleBase::PlayDressing(Dressing times, std::string wind) {
  co_await Seconds{times.before_wind};
  Part(wind).Show();
  co_await Seconds{times.before_dress};
  if (show) show->PutOnDress();
  co_await Seconds{times.after};
}

bool UIDressSaleBase::ShowDressIcon(Place icon, const Offer& pack) {
  const ProtoDressFestive* const dress = FindItem<ProtoDressFestive>(pack.GetGoods(), *G::self->conf);
  icon.Show(dress != nullptr);
  if (dress) icon.Draw(dress->icon, SpriteFit::PreserveHeight);
  return dress != nullptr;
}

std::int64_t UIDressSaleBase::GetCoins(const Offer& pack) {
  const SettledItems goods = pack.GetGoods();
  const auto coins = std::find_if(goods.rbegin(), goods.rend(), IsCoins);
  return coins == goods.rend() ? 0 : coins->amount;
}

// Everything but the dress and the coins, which have places of their own.
SettledItems UIDressSaleBase::GetBoosters(const Offer& pack) {
  return SeparateBoosterItems(ExcludeDress(pack.GetGoods(), *G::self->conf)).second;
}

void UIDressSaleBase::OnClose() {
  show.reset();
  UIPackWindow::OnClose();
}

// Sale of a single pack

void UIDressSale::Fill() {
  const OfferPtr& pack = packs.front();
  MakeCloseButton("top_panel_anim/close_btn_anim/backwards_btn");
  SetupBuyButton(Part("shop_plate_anchor/shop_plate_anim/shop_plate_image/buy_btn_anchor/buy_btn_anim/buy_btn"), *pack,
                 [this, pack] { Buy(pack); });
  SetupTexts("top_panel_anim/title/text", "top_panel_anim/time_counter_anchor/time_counter_anim/time_counter/text");
  InitDress(Part("texture_render/pivot"));
  FillCards(*pack);
  FillBoosters(*pack);
  DefineOpenAnim();
}

// A card that stands alone stands in the middle.
void UIDressSale::FillCards(const Offer& pack) {
  const Place dress = Part(row->cards + "plate_01"), coins = Part(row->cards + "plate_02");
  const std::int64_t amount = GetCoins(pack);
  const bool has_dress = ShowDressIcon(dress["mask/icon"], pack), has_coins = amount > 0;
  coins["panel/text"].Write(UIExtensions::FmtCoins(amount));
  dress.Show(has_dress);
  coins.Show(has_coins);
  if (has_dress && has_coins) return;
  for (const Place card : {dress, coins}) UIExtensions::SetX(card, 0);
}

void UIDressSale::FillBoosters(const Offer& pack) {
  const SettledItems boosters = GetBoosters(pack);
  const Place panel = Part("shop_plate_anchor/shop_plate_anim/shop_plate_image/boosters");
  panel.Show(!boosters.empty());
  PackRewards::Fill(boosters, FillPlaces(panel, "reward_{0}", boosters.size()), {.replace_gold_icon = true});
}

void UIDressSale::DefineOpenAnim() {
  if (!row->comes_in_a_bag) {
    if (is_first_open)
      anims->AnimationOpen = UIAnimHelper::Playback::Seq(
          {UIAppearAnimations::StateOpenFirst, MakeDressing({0.5f, 2.5f, 1}, row->wind), AnimStateOpenPanel});
    return;
  }
  Part("green_btn_anchor/green_btn/image/text").Write(L::T("Открыть"));
  Part("green_btn_anchor/green_btn").OnPress([this] { OpenBag(); });
  if (!is_first_open) anims->AnimationOpen = AnimStateOpenBag;
}

void UIDressSale::OpenBag() {
  anims->AnimationOpen = UIAnimHelper::Playback::Seq({AnimStateOpenBag, MakeDressing({0.5f, 2.5f, 1}, row->wind)});
  anims->PlayOpenAnim();
}

// Two packs

void UIDressSaleTwo::Fill() {
  if (packs.size() != ENSURE_PACK_COUNT) return special_offer->Finish();  // which closes this window
  MakeCloseButton(OnTopPanel("close_btn"));
  for (std::size_t i = 0; i < packs.size(); ++i) FillSlot(i + 1, packs[i]);
  SetupTexts(OnTopPanel("title/text_title"), OnTopPanel("title/message_text"));
  InitDress(Part("playground/character_texture_render/texture_render/pivot"));
  if (is_first_open)
    anims->AnimationOpen = UIAnimHelper::Playback::Seq(
        {UIAppearAnimations::StateOpen, MakeDressing({0, 2, 0}, "veraz_change_dress_wind_vfx")});
  else
    anims->AnimationOpen = STATE_OPEN_OTHER;
}

void UIDressSaleTwo::FillSlot(std::size_t number, const OfferPtr& pack) {
  const Place slot = Part(
      Format("action_special_3steps_anchor/action_special_3steps_anim/plate_group_start/plate_0{0}_anchor", {number}));
  slot["plate_anim/plate/btn"].Hide();
  const Place buying = slot["plate_anim/plate/buy_btn_anchor"];
  buying.Show();
  SetupBuyButton(buying["buy_btn_anim/buy_btn"], *pack, [this, pack] { Buy(pack); });
  ShowDressIcon(slot["plate_anim/plate_01/mask/icon"], *pack);
  const Place coins = slot["plate_anim/plate/pivot/panel_01_anchor/panel_01_pivot/panel_01"];
  coins.Show(GetCoins(*pack) > 0);
  coins["text"].Write(UIExtensions::FmtCoins(GetCoins(*pack)));
  FillBoosters(slot, *pack);
}

void UIDressSaleTwo::FillBoosters(Place slot, const Offer& pack) {
  const SettledItems boosters = GetBoosters(pack);
  std::vector<SceneObject*> panels;
  for (const char* path : BOOSTER_PANELS) panels.push_back(slot[path]);
  while (panels.size() < boosters.size()) panels.push_back(&CloneTpl(*panels.back()));
  PackRewards::Fill(boosters, panels, {.replace_gold_icon = true});
  const Place mark = slot.Find("plate_anim/bonus_mark_01");
  if (!mark) return;
  mark.Show(!pack.profit().empty());
  mark["text_01"].Write(pack.profit());
  mark["text_02"].Write(L::T("Бонус!"));
}

void RegisterDressSale() {
  const std::string plates = "shop_plate_anchor/shop_plate_anim/shop_plate_image/shop_plate_container/";
  WindowClass::Register<UIDressSale>("UIDressSale", {.cards = plates, .wind = "veraz_change_dress_wind_vfx"},
                                     {.prefab = "ui/_offer/veraz_dress_offer"});
  WindowClass::Register<UIDressSale>(
      "UIDressSalePapamanHunter",
      {.cards = "shop_plate_anchor/", .wind = "daddy_change_dress_wind_vfx", .comes_in_a_bag = true},
      {.prefab = "ui/_offer/hunter21_daddy_outfit"});
  WindowClass::Register<UIDressSaleTwo>({.prefab = "ui/_offer/shop_screen_veraz_action_v2"});
}

}  // namespace game
