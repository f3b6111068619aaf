#include "shop/results/ui_billing_result_dress_sale.h"

#include <algorithm>

#include "common/g.h"
#include "common/l.h"
#include "engine/motion/animator.h"
#include "progression/inventory/item_lists.h"
#include "records/world/characters.h"
#include "shop/offers/kinds/special_offer_dress_sale.h"
#include "ui/motion/ui_appear_animations.h"
#include "ui/rewards/reward_slots.h"
#include "ui/ui.h"
#include "ui/ui_extensions.h"
#include "ui/widgets/continue_button.h"
#include "ui/widgets/numbered_places.h"
#include "world/idle/game_mode_idle.h"
#include "world/markers.h"

namespace game {

namespace {

ItemList WithoutDress(ItemList items) {
  if (const ProtoDressFestive* const dress = DressShow::FindDress(items))
    std::erase_if(items, [dress](const ItemAmount& item) { return item.proto_id == dress->id; });
  return items;
}

}  // namespace

UIAvatarSpec UIBillingResultDressSale::GetAvatarSpec() const {
  return row->shows_veraz ? HappyVeraz() : UIBillingResultBase::GetAvatarSpec();
}

void UIBillingResultDressSale::Start() {
  ChildText("title", request.IsSuccess() ? L::T("Поздравляем с покупкой!") : ResultTitle());
  UIExtensions::SetupContinueButton(GetChild("continue_btn_anchor/continue_btn_anim/continue_btn"));
  MakeCloseButton("continue_btn_anchor/continue_btn_anim/continue_btn");
  SetupAvatar();
  UIExtensions::SetImage(GetChild("icons/plate_01/mask/icon"), DressShow::FindDress(rewards)->icon,
                         UIExtensions::SpriteFit::PreserveHeight);
  FillRewards();
}

void UIBillingResultDressSale::FillRewards() {
  ChildText("icons/plate_01/text", special_offer->sale_conf().dress_purchase_text());
  const ItemList items = WithoutDress(rewards);
  if (row->lists_boosters) {
    const std::vector<SceneObject*> slots = FillPlaces(GetChild("icons/plate_02/rewards"), "reward_0{0}", items.size());
    for (std::size_t i = 0; i < slots.size(); ++i) RewardSlots::Fill(*slots[i], items[i]);
    return;
  }
  const std::int64_t coins = SeparateBoosterItems(items).first;
  GetChild("icons/plate_02").SetActive(coins > 0);
  ChildText("icons/plate_02/panel/text", UIExtensions::FmtCoins(coins));
}

// Trying it on

void UIBillingResultDressSaleSpeechBubbles::Start() {
  MakeCloseButton("ui_safe_area/top_panel_anchor/top_panel_anim/backwards_btn");
  if (const ProtoDressFestive* const dress = DressShow::FindDress(rewards)) {
    show = std::make_unique<DressShow>(GetChild("texture_render/pivot"), *this, *dress);
    show->ShowAsUsual();
  }
  UIAnimHelper::Clip dressing;
  dressing.routine = [this] { return PlayDressing(); };
  dressing.blocks_ui = false;
  anims->AnimationOpen = UIAnimHelper::Playback::Seq({UIAppearAnimations::StateOpen, dressing});
}

Task<void> UIBillingResultDressSaleSpeechBubbles::PlayDressing() {
  SceneObject& wind = GetChild("veraz_change_dress_wind_vfx");
  wind.SetActive(true);
  co_await Seconds{2.5f};
  if (show) show->PutOnDress();
  co_await Seconds{1};
  const std::string remarks[] = {L::T("Какое очаровательное платье!"), L::T("Да я в нем неотразима!"),
                                 L::T("Роскошный фасон!"), L::T("Ах, какое тонкое кружево!")};
  for (const std::string& remark : remarks) co_await PlayTooltip(remark);
  GetChild<Animator>("ui_safe_area/top_panel_anchor/top_panel_anim/backwards_btn").SetTrigger(TRIGGER_ATTRACTION);
}

Task<void> UIBillingResultDressSaleSpeechBubbles::PlayTooltip(std::string text) {
  SceneObject& tooltip = GetChild("tooltip");
  UIExtensions::ChildText(tooltip, "gifts_message_anim/plate_01/text", std::move(text));
  tooltip.SetActive(true);
  AsComponent<Animator>(tooltip).SetTrigger("open");
  co_await Seconds{1.5f};
  AsComponent<Animator>(tooltip).SetTrigger("close");
  co_await Seconds{0.5f};
  tooltip.SetActive(false);
  co_await Seconds{1.5f};
}

void UIBillingResultDressSaleSpeechBubbles::OnClose() {
  show.reset();
  const ItemList rest = WithoutDress(rewards);
  const auto init = [bought = request, rest](UIBillingResultBase& result) {
    result.request = bought;
    result.rewards = rest;
  };
  if (!rest.empty())
    UI::OpenAsync<UIBillingResultBase>(
        WindowClass::Named(rest.size() > 1 ? "UIBillingResultVeraz" : "UIBillingResultOnlyCoinsVeraz"), init)
        .Forget();
  UIBillingResultBase::OnClose();
  if (!G::self->idle_mode->M3GameRuns()) G::self->idle_mode->OpenIdleHud();
  UIMarkersUtil::RefreshQuests();
}

// The gift

void UISpecialOfferGiftDress::Start() {
  SceneObject& top = GetChild("ui_safe_area/top_panel_anchor/top_panel_anim");
  UIExtensions::ChildButton(top, "close_btn_container/close_btn", [this] { CloseSelf(); });
  MakeContinueButton(*this, "continue_btn_anchor/continue_btn", [this] { CloseSelf(); });
  UIExtensions::ChildText(top, "title_pink_txt", L::T("Поздравляем!"));
  for (SceneObject* of_the_offer :
       {game::FindChild(top, "top_counter_container"), FindChild("open_btn_anchor/open_btn")})
    if (of_the_offer) of_the_offer->SetActive(false);
  if (const ProtoDressFestive* dress = DressShow::FindDress(rewards)) ShowDress(*dress);
  if (auto& animator = EnsureComponent<Animator>(); animator.IsIn("black_friday_22_closed_anime"))
    animator.SetTrigger(UIAppearAnimations::StateOpen);
}

void UISpecialOfferGiftDress::ShowDress(const ProtoDressFestive& dress) {
  character_view = std::make_unique<DressShow>(GetChild("texture_render_01/pivot"), *this, dress);
  character_view->PutOnDress();
  ChildText("bottom_message", L::T("Вы получили {0}!", {dress.name()}));
}

void UISpecialOfferGiftDress::OnClose() {
  character_view.reset();
  UIWindowBase::OnClose();
}

bool UISpecialOfferGiftDress::OnAndroidBack() {
  CloseSelf();
  return true;
}

}  // namespace game
