#include "shop/results/ui_billing_result_dress_sale.h"

#include "common/g.h"
#include "common/l.h"
#include "engine/motion/animator.h"
#include "progression/inventory/find_item.h"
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

SettledItems WithoutDress(SettledItems items) {
  if (const ProtoDressFestive* const dress = FindItem<ProtoDressFestive>(items, *G::self->conf))
    std::erase_if(items, [dress](const ItemAmount& item) { return item.proto_id == dress->id; });
  return items;
}

}  // namespace

UIAvatarSpec UIBillingResultDressSale::GetAvatarSpec() const {
  return row->shows_veraz ? HappyVeraz() : UIBillingResultBase::GetAvatarSpec();
}

void UIBillingResultDressSale::Start() {
  Part("title").Write(request.IsSuccess() ? L::T("Поздравляем с покупкой!") : ResultTitle());
  UIExtensions::SetupContinueButton(Part("continue_btn_anchor/continue_btn_anim/continue_btn"));
  MakeCloseButton("continue_btn_anchor/continue_btn_anim/continue_btn");
  SetupAvatar();
  Part("icons/plate_01/mask/icon")
      .Draw(FindItem<ProtoDressFestive>(rewards, *G::self->conf)->icon, SpriteFit::PreserveHeight);
  FillRewards();
}

void UIBillingResultDressSale::FillRewards() {
  Part("icons/plate_01/text").Write(special_offer->sale_conf().dress_purchase_text());
  const SettledItems items = WithoutDress(rewards);
  if (row->lists_boosters) {
    const std::vector<SceneObject*> slots = FillPlaces(Part("icons/plate_02/rewards"), "reward_0{0}", items.size());
    for (std::size_t i = 0; i < slots.size(); ++i) RewardSlots::Fill(*slots[i], items[i]);
    return;
  }
  const std::int64_t coins = SeparateBoosterItems(items).first;
  Part("icons/plate_02").Show(coins > 0);
  Part("icons/plate_02/panel/text").Write(UIExtensions::FmtCoins(coins));
}

// Trying it on

void UIBillingResultDressSaleSpeechBubbles::Start() {
  MakeCloseButton("ui_safe_area/top_panel_anchor/top_panel_anim/backwards_btn");
  if (const ProtoDressFestive* const dress = FindItem<ProtoDressFestive>(rewards, *G::self->conf)) {
    show = std::make_unique<DressShow>(Part("texture_render/pivot"), *this, *dress);
    show->ShowAsUsual();
  }
  UIAnimHelper::Clip dressing;
  dressing.routine = [this] { return PlayDressing(); };
  dressing.blocks_ui = false;
  anims->AnimationOpen = UIAnimHelper::Playback::Seq({UIAppearAnimations::StateOpen, dressing});
}

Task<void> UIBillingResultDressSaleSpeechBubbles::PlayDressing() {
  const Place wind = Part("veraz_change_dress_wind_vfx");
  wind.Show();
  co_await Seconds{2.5f};
  if (show) show->PutOnDress();
  co_await Seconds{1};
  const std::string remarks[] = {L::T("Какое очаровательное платье!"), L::T("Да я в нем неотразима!"),
                                 L::T("Роскошный фасон!"), L::T("Ах, какое тонкое кружево!")};
  for (const std::string& remark : remarks) co_await PlayTooltip(remark);
  Part("ui_safe_area/top_panel_anchor/top_panel_anim/backwards_btn").As<Animator>().SetTrigger(TRIGGER_ATTRACTION);
}

Task<void> UIBillingResultDressSaleSpeechBubbles::PlayTooltip(std::string text) {
  const Place tooltip = Part("tooltip");
  tooltip["gifts_message_anim/plate_01/text"].Write(std::move(text));
  tooltip.Show();
  tooltip.As<Animator>().SetTrigger("open");
  co_await Seconds{1.5f};
  tooltip.As<Animator>().SetTrigger("close");
  co_await Seconds{0.5f};
  tooltip.Hide();
  co_await Seconds{1.5f};
}

void UIBillingResultDressSaleSpeechBubbles::OnClose() {
  show.reset();
  const SettledItems rest = WithoutDress(rewards);
  const auto init = [bought = request, rest](UIBillingResultBase& result) {
    result.request = bought;
    result.rewards = rest;
  };
  if (!rest.empty())
    UI::OpenAsync<UIBillingResultBase>(
        WindowClass::Named(rest.size() > 1 ? "UIBillingResultVeraz" : "UIBillingResultOnlyCoinsVeraz"), {.init = init})
        .Forget();
  UIBillingResultBase::OnClose();
  if (!G::self->idle_mode->M3GameRuns()) G::self->idle_mode->OpenIdleHud();
  UIMarkersUtil::RefreshQuests();
}

// The gift

void UISpecialOfferGiftDress::Start() {
  const Place top = Part("ui_safe_area/top_panel_anchor/top_panel_anim");
  top["close_btn_container/close_btn"].OnQuietPress([this] { CloseSelf(); });
  MakeContinueButton(Part("continue_btn_anchor/continue_btn"), [this] { CloseSelf(); });
  top["title_pink_txt"].Write(L::T("Поздравляем!"));
  for (SceneObject* of_the_offer : {top.Find("top_counter_container"), FindPart("open_btn_anchor/open_btn")})
    if (of_the_offer) of_the_offer->SetActive(false);
  if (const ProtoDressFestive* dress = FindItem<ProtoDressFestive>(rewards, *G::self->conf)) ShowDress(*dress);
  if (auto& animator = EnsureComponent<Animator>(); animator.IsIn("black_friday_22_closed_anime"))
    animator.SetTrigger(UIAppearAnimations::StateOpen);
}

void UISpecialOfferGiftDress::ShowDress(const ProtoDressFestive& dress) {
  character_view = std::make_unique<DressShow>(Part("texture_render_01/pivot"), *this, dress);
  character_view->PutOnDress();
  Part("bottom_message").Write(L::T("Вы получили {0}!", {dress.name()}));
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
