#include "world/wardrobe/windows/ui_shop.h"

#include <algorithm>

#include "common/in_game_events.h"
#include "common/l.h"
#include "core/text/format.h"
#include "engine/motion/clip_player.h"
#include "records/progression/tutorials.h"
#include "save/configs.h"
#include "tutorials/tutorial.h"
#include "ui/motion/ui_appear_animations.h"
#include "ui/ui_extensions.h"
#include "world/characters/avatars/avatars.h"
#include "world/characters/avatars/texture_render.h"
#include "world/wardrobe/equipment_manager.h"
#include "world/wardrobe/wardrobe.h"

namespace game {
namespace {

constexpr const char* FIXED_PLATES = "shop_plate_anchor/shop_plate_anim/shop_plate_3slots";
constexpr const char* SCROLLED_PLATES = "shop_plate_anchor/shop_plate_anim/shop_plate_nslots";

}  // namespace

void UIShop::Start() {
  Init();
  ResolveWardrobe();
  const Place buy_btn = Part("ui_safe_area/buy_btn_anchor/buy_btn_anim/buy_btn");
  buy_btn["image/buy_txt"].Write(L::T("Надеть"));
  buy_btn.OnPress([this] { ProceedWithPurchase(); });
  Part("ui_safe_area/top_panel_anchor/top_panel_anim/backwards_btn").OnPress([this] { CloseSelf(); });
  CreateAvatar();
  for (std::int32_t i = 0; i < std::min(shop->GetItemsCount(), UI_FIXED_OPTIONS); ++i) {
    // The avatar wears the original of whatever variant the character has on.
    const std::uint32_t dress_id = shop->GetItemAt(i).item.proto_id;
    if (avatar_character->DressIsEquipped(G::self->equipment_manager->GetDressVariants().GetOriginalDress(dress_id)))
      selected_item_index = i;
  }
  RefreshItems(false);
}

void UIShop::ResolveWardrobe() {
  if (!shop) {
    const auto* clothing = dynamic_cast<const ConfShopClothing*>(_conf);
    if (!clothing) throw Error(Format("'{0}' is not ConfShopClothing", {_conf ? _conf->strid : ""}));
    shop = std::make_shared<WardrobeStory>(*clothing);
  }
  const bool scrolls = shop->GetItemsCount() > UI_FIXED_OPTIONS;
  Part(FIXED_PLATES).Show(!scrolls);
  Part(SCROLLED_PLATES).Show(scrolls);
  RefreshContent = scrolls ? &UIShop::RefreshScrolledContent : &UIShop::RefreshFixedContent;
}

void UIShop::CreateAvatar() {
  const ProtoCharacter& proto =
      character ? *character->proto : G::self->conf->Get<ProtoCharacter>(DEFAULT_CHARACTER_PROTO_STRID);
  const bool has_shop_look = EnumCharacter(proto.id) == EnumCharacter::Ferret;
  const auto kind = has_shop_look ? Character::PrefabKind::Shop : Character::PrefabKind::Emotion;
  char_anims = G::self->equipment_manager->GetWardrobeAnimations(proto.id);
  avatar_character = &UIExtensions::CreateAvatar(Part("texture_render/pivot"), proto.strid, kind, char_anims.all);
}

void UIShop::RefreshFixedContent() {
  const Place plates = Part(FIXED_PLATES);
  const std::int32_t count = shop->GetItemsCount();
  for (std::int32_t i = 0; i < UI_FIXED_OPTIONS; ++i) {
    const Place plate = plates["shop_plate_container/plate_0" + std::to_string(i + 1)];
    plate.Show(i < count);
    if (i < count) FillSlot(plate, i);
  }
  for (const char* pattern : {"pattern_top", "pattern_bottom"}) plates[pattern].Show(count < UI_FIXED_OPTIONS);
}

void UIShop::RefreshScrolledContent() {
  const Place content = Part(SCROLLED_PLATES)["scroll_view/viewport/content"];
  for (std::int32_t i = 0; i < shop->GetItemsCount(); ++i)
    FillSlot(i < content->ChildCount() ? content->Child(i) : CloneTpl(content->Child(0)), i);
}

void UIShop::FillSlot(Place slot, std::int32_t index) {
  const ConfShopItemClothing& offer = shop->GetItemAt(index);
  const auto* dress = G::self->conf->Find<ProtoDress>(offer.item.proto_id);
  slot.Show(dress);  // one of a newer version is not on offer here
  if (!dress) return;
  slot["plate_selected"].Show(index == selected_item_index);
  for (const char* icon : {"mask/icon", "plate_selected/mask/icon"})
    slot[icon].Draw(dress->icon, SpriteFit::PreserveHeight);
  ShowPrice(slot, offer);
  slot.OnPress([this, index] { PickItem(index); });
}

void UIShop::PickItem(std::int32_t index) {
  if (purchase_in_progress || index == selected_item_index) return;
  selected_item_index = index;
  RefreshItems(true);
}

void UIShop::RefreshItems(bool animated) {
  (this->*RefreshContent)();
  if (selected_item_index >= 0) {
    const ConfShopItemClothing& offer = shop->GetItemAt(selected_item_index);
    ShowPrice(Part("ui_safe_area/buy_btn_anchor/buy_btn_anim/buy_btn"), offer);
    const std::uint32_t dress_id = offer.item.proto_id;
    avatar_character->DressEquip(G::self->equipment_manager->GetDressVariants().GetOriginalDress(dress_id));
    avatar_character->SkinReset();
  }
  Part("texture_render").As<TextureRender>().Refresh();
  if (!playing_preview.IsRunning()) playing_preview = StartRoutine(PlayPreview(animated));
}

Task<void> UIShop::PlayPreview(bool animated) {
  auto& clips = AsComponent<ClipPlayer>(avatar_character->Owner());
  if (!animated) {
    clips.Queue(char_anims.idle);
    co_return;
  }
  const std::string& action = char_anims.RandomAction();
  if (action != char_anims.idle) {
    clips.CrossFade(action, FADE_TIME);
    clips.Queue(char_anims.idle);
  }
  if (const ClipState* state = clips.Find(action)) co_await Seconds{state->clip->length + FADE_TIME};
}

void UIShop::ProceedWithPurchase() {
  if (purchase_in_progress) return;
  if (selected_item_index >= 0)
    return CheckPurchase(shop->GetItemAt(selected_item_index), std::bind_front(&UIShop::OnApproved, this));
  Tutorial& tutorial = *G::self->tutorial;
  const auto* const hint = G::self->conf->Find<ProtoTutorial>("@tutorial/manual/dress_shop_hint");
  if (hint && !tutorial.IsBusy()) tutorial.RunTutorial(*hint, {.force_run = true});
}

void UIShop::OnApproved(const ConfShopItemBase& shop_item, PurchaseResult result) {
  if (result != PurchaseResult::NoMoney) ConfirmPurchase(shop_item, result == PurchaseResult::Success);
}

void UIShop::ConfirmPurchase(const ConfShopItemBase& shop_item, bool new_purchase) {
  purchase_in_progress = true;
  if (new_purchase && shop_item.price > 0) purchase_in_progress = DoPurchase(shop_item);
  if (!purchase_in_progress) return;
  const std::uint32_t dress_id = shop_item.item.proto_id;
  const ConfShopClothing& story_context = shop->GetStoryContext();
  if (shop_item.character_id != 0)
    G::self->equipment_manager->StoreDress(shop_item.character_id, dress_id, &story_context);
  G::self->in_game_events->Fire(EnumInGameEvent::DressSelected, dress_id, story_context.id);
  if (apply_immediate)
    CloseSelf();
  else
    anims->HideUI({}, [shop = Ref(this)] {
      if (shop) shop->CloseSelfImmediately();  // a scene that changes without a loading window would leave it there
    });
}

void UIShop::OnClose() {
  UIExchangeBase::OnClose();
  if (!purchase_in_progress) G::self->in_game_events->Fire(EnumInGameEvent::DressSelectionCancelled);
}

bool UIShop::OnAndroidBack() {
  if (!G::self->tutorial->IsBusy()) CloseSelf();
  return true;
}

}  // namespace game
