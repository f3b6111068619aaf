#include "events/shop/ui_gvnt_decor_shop.h"

#include <algorithm>
#include <optional>

#include "common/g.h"
#include "common/l.h"
#include "competitions/place_view.h"
#include "competitions/tournaments/tmnt_hub.h"
#include "engine/canvas/scroll_view.h"
#include "events/decor/ui_festive_decor_placement.h"
#include "events/gvnt_hub.h"
#include "events/gvnt_shop_walks.h"
#include "events/shop/milestone_claims.h"
#include "events/ui/gvnt_helper.h"
#include "events/windows/gvnt_windows.h"
#include "progression/inventory/inventory.h"
#include "records/progression/items.h"
#include "save/configs.h"
#include "shop/stock_counter.h"
#include "ui/motion/ui_appear_animations.h"
#include "ui/rewards/ui_reward_utils.h"
#include "ui/rewards/ui_widget_reward_hint_popup.h"
#include "ui/ui_extensions.h"

namespace game {
namespace {

using UIExtensions::SpriteFit;

constexpr const char* kShopCurrency =
    "ui_safe_area/top_panel_anchor/top_panel_anim/flower_counter_anchor/flower_counter";
constexpr const char* kTmntPlate = "table_right_btn_copy";

}  // namespace

void UIGvntDecorShopBase::FillDecorInfo(SceneObject& plate, const ProtoFestiveDecor& decor, std::uint32_t level,
                                        bool is_new) {
  UIExtensions::ChildText(plate, "text", decor.name());
  UIExtensions::SetImage(game::GetChild(plate, "card_image_container/icon"), decor.showcase_icon,
                         SpriteFit::PreserveHeight);
  if (SceneObject* const stars = game::FindChild(plate, "flower_counter"))
    for (std::int32_t i = 0; i < stars->ChildCount(); ++i) stars->Child(i).SetActive(std::uint32_t(i) < level);
  SceneObject& mark = game::GetChild(plate, "mark_panel");
  mark.SetActive(!is_new);
  if (!is_new) AsComponent<Animator>(mark).SetTrigger("_open");
}

void UIGvntDecorShopBase::SafeStart() {
  const std::uint32_t shop_id = dynamic_cast<const IGvntDecorateMansion&>(*base_gvnt).GetShopId();
  shop = &base_gvnt->hub.configs->Get<ConfGvntDecorShop>(shop_id);
  progress = &base_gvnt->progress();
  root = &GetChild(base_gvnt->ui_paths.shop_root);
  UIExtensions::ChildText(*root, "shelf_container/title/text", base_gvnt->GetTitle());
  SetupButtons();
  if (game::FindChild(*root, "shelf_container/text_counter"))
    UIExtensions::ChildText(*root, "shelf_container/text_counter", CollectedText());
  GvntWindows::ShowTimeLeft(Shelf("shelf_container/time_counter/text"), *base_gvnt);
  AddCards();
  Init();
  GvntExtensions::PostponeReminder(*base_gvnt);
  SetupProgressBar();
  StartRoutine(ScrollWhenDrawn());
}

std::string UIGvntDecorShopBase::CollectedText() const {
  return L::T("Собрано декора {0}/{1}", {progress->GetCurrentProgress(), progress->GetMaxProgress()});
}

void UIGvntDecorShopBase::SetupButtons() {
  MakeButton(Shelf("shelf_container/close_btn"), [this] { OnExit(); });
  const auto on_info = [this] { base_gvnt->ui_actions.Info(); };
  MakeButton(Shelf("shelf_container/info_btn"), on_info);
  if (SceneObject* const view = game::FindChild(*root, "shelf_container/view_btn"))
    MakeButton(*view, [this] { PreviewAction(); });
  SceneObject& currency = GetChild(kShopCurrency);
  MakeButton(currency, on_info);
  UIExtensions::MakeStockCounter(game::GetChild(currency, "image/text_counter"), shop->currency);
  if (SceneObject* const icon = game::FindChild(currency, "image/flower_icon"))
    UIExtensions::SetImage(*icon, UIRewardUtils::GetIcon(std::uint32_t(shop->currency), true),
                           SpriteFit::PreserveHeight);
}

// AddCards leaves a place in the shop for what milestones give, which gets a card once the player has it.
void UIGvntDecorShopBase::AddCards() {
  scroll_rect = &AsComponent<ScrollView>(Shelf("shelf_container/scroll_view"));
  card_tpl = &game::GetChild(scroll_rect->Owner(), "viewport/content/card");
  card_tpl->SetActive(false);
  Configs& configs = *base_gvnt->hub.configs;
  const ItemTypes decor{&ProtoFestiveDecor::TABLE};
  const auto add = [&](std::int32_t index, std::uint32_t id, std::uint32_t level, std::int64_t cost) {
    AddCard({index, &configs.Get<ProtoFestiveDecor>(id), cost}, level);
    return true;
  };
  const auto add_owned = [&](std::int32_t index, std::uint32_t id, std::uint32_t level, std::int64_t cost) {
    return !base_gvnt->hub.inventory->Has(id, 1) || add(index, id, level, cost);
  };
  const std::int32_t sold = GvntExtensions::ForeachCards(*shop, configs, add, 0, decor);
  GvntExtensions::ForeachMilestones(*shop, configs, add_owned, sold, decor);
}

void UIGvntDecorShopBase::AddCard(const Item& item, std::uint32_t level) {
  total_decor = std::max(total_decor, item.index + 1);
  const bool is_seen = progress->IsItemSeen(item.index), is_owned = base_gvnt->hub.inventory->Has(item.decor->id, 1);
  SceneObject& card = CloneTpl(*card_tpl);
  card.SetActive(true);
  SceneObject& plate = game::GetChild(card, "plate");
  FillDecorInfo(plate, *item.decor, level, !is_seen);

  SceneObject& buy = game::GetChild(plate, "green_btn");
  buy.SetActive(!is_owned);
  UIExtensions::ChildText(buy, "image/text", UIExtensions::FmtCoins(item.cost));
  MakeButton(buy, [this, item] { ProceedToPurchase(item); });
  SceneObject& place = game::GetChild(plate, "new_btn");
  place.SetActive(is_owned && !is_seen);
  UIExtensions::ChildText(place, "image/text", L::T("Поставить"));
  UIExtensions::ChildText(place, "text_new", L::T("New!"));
  MakeButton(place, [this, item] { ApplyDecor(item); });
  UIGvntHelper::SetupConditionalReward(*base_gvnt->hub.conditional_rewards, base_gvnt->info.type, card,
                                       std::uint32_t(item.index + 1));
}

void UIGvntDecorShopBase::SetupProgressBar() {
  const auto add_tooltip = [this](std::int32_t milestone, SceneObject& icon) { AddGiftTooltip(milestone, icon); };
  progress_bar.Setup(*this, Shelf("shelf_container/progressbar_anchor/progressbar_anim/progressbar"), *progress,
                     add_tooltip);
  if (progress_bar.HasNewProgress()) SetupProgressAnimation();
}

void UIGvntDecorShopBase::AddGiftTooltip(std::int32_t milestone, SceneObject& icon) {
  Configs& configs = *base_gvnt->hub.configs;
  const std::vector<ItemAmount>& reward = shop->milestones.at(std::size_t(milestone)).reward;
  if (!GvntExtensions::IsDecorCard(reward, configs))
    return milestone_tooltips.Add(GetChild("gift_message_bonus"), icon, reward);
  SceneObject& plate =
      game::GetChild(milestone_tooltips.Add(GetChild("gift_message_decor_bonus"), icon), "gifts_message_anim/plate_01");
  const auto& decor = configs.Get<ProtoFestiveDecor>(reward.front().proto_id);
  UIExtensions::ChildText(plate, "bonus/text", decor.name());
  UIExtensions::SetImage(game::GetChild(plate, "bonus/tree_icon"), decor.showcase_icon, SpriteFit::PreserveHeight);
  const std::vector<ItemAmount> others(reward.begin() + 1, reward.end());
  SceneObject& bottom = game::GetChild(plate, "bonus_bottom");
  bottom.SetActive(!others.empty());
  UIWidgetRewardHintPopup::FillSlots(bottom, others);
}

// A gift that is reached is claimed now, and presented when the shop has opened; other progress shows as it opens.
void UIGvntDecorShopBase::SetupProgressAnimation() {
  std::vector<UIAnimHelper::Clip> steps = progress_bar.ShowNewProgress();
  if (progress_bar.ReachesGift()) {
    steps.emplace_back(UIAppearAnimations::StateClose);
    anims->AnimationClose = UIAnimHelper::Playback::Seq(std::move(steps));
    StartRoutine(PresentMilestone(GvntMilestones::ClaimNextReward(*base_gvnt, false)));
  } else {
    steps.insert(steps.begin(), UIAppearAnimations::StateOpen);
    anims->AnimationOpen = UIAnimHelper::Playback::Seq(std::move(steps));
  }
}

Task<void> UIGvntDecorShopBase::PresentMilestone(std::int32_t index) {
  co_await GvntWindows::UntilOpen(*this);
  CloseSelf();
  GvntMilestones::OpenReward(*base_gvnt, *shop, index, GvntWindows::ReturnToShop(*base_gvnt, false));
}

Task<void> UIGvntDecorShopBase::ScrollWhenDrawn() {
  co_await NextFrame();
  scroll_rect->SetHorizontalPosition(GetMostRelevantScrollPos());
  saved_scroll_pos = 0;
}

// GetMostRelevantScrollPos makes the most relevant card the first to be seen, or puts the shelf at its end.
float UIGvntDecorShopBase::GetMostRelevantScrollPos() const {
  if (scroll_to_saved_pos) return saved_scroll_pos;
  const float width = scroll_rect->content->Size().x, room = width - scroll_rect->View().Size().x;
  const float card = width / float(std::max(1, total_decor - 1));
  return room <= 0 ? 0 : std::min(card * float(FindMostRelevantDecorIdx()), room) / room;
}

// FindMostRelevantDecorIdx prefers a piece that was won and not placed yet; else it is one that is still to be won.
std::int32_t UIGvntDecorShopBase::FindMostRelevantDecorIdx() const {
  const std::int32_t count = std::int32_t(std::ssize(shop->shop_cards)), current = progress->GetCurrentProgress();
  const auto is_owned = [&](std::int32_t i) {
    return base_gvnt->hub.inventory->Has(shop->shop_cards[std::size_t(i)].decor_id, 1);
  };
  for (std::int32_t i = 0; i < std::min(current, count); ++i)
    if (is_owned(i) && !progress->IsItemSeen(i + 1)) return i;
  for (std::int32_t i = 0; i < count; ++i)
    if (i >= current || !is_owned(i)) return i;
  return std::max(0, count - 1);
}

void UIGvntDecorShopBase::OpenPurchase(const Item& item, std::function<void()> on_close) {
  saved_scroll_pos = scroll_rect->HorizontalPosition();
  CloseSelf();
  const auto not_enough = [gvnt = base_gvnt] { gvnt->ui_actions.NotEnoughResources(0); };
  UIFestiveDecorBuy::Open(*base_gvnt, *item.decor, std::uint32_t(shop->currency), item.cost, *progress, item.index,
                          std::move(on_close), not_enough);
}

// After a purchase the player sees how far the collection has grown.
void UIGvntDecorShopBase::ProceedToPurchase(const Item& item) {
  const auto back = GvntWindows::ReturnToShop(*base_gvnt, true),
             back_to_next = GvntWindows::ReturnToShop(*base_gvnt, false);
  OpenPurchase(item, [gvnt = base_gvnt, progress = progress, index = item.index, back, back_to_next] {
    progress->IsItemSeen(index) ? gvnt->ui_actions.MilestonesProgress(back_to_next) : back();
  });
}

void UIGvntDecorShopBase::ApplyDecor(const Item& item) {
  OpenPurchase(item, GvntWindows::ReturnToShop(*base_gvnt, true));
}

void UIGvntDecorShopBase::PreviewAction() {
  if (shop->final_decor_id == 0) return;
  saved_scroll_pos = scroll_rect->HorizontalPosition();
  CloseSelf();
  base_gvnt->ui_actions.FullDecorPreview(GvntMilestones::AllFestiveDecor(*base_gvnt, *shop),
                                         &base_gvnt->hub.configs->Get<ProtoFestiveDecor>(shop->final_decor_id),
                                         GvntWindows::ReturnToShop(*base_gvnt, true), false);
}

void UIGvntDecorShopBase::OnExit() {
  CloseSelf();
  base_gvnt->ui_actions.Main();
}

bool UIGvntDecorShopBase::OnAndroidBack() {
  OnExit();
  return true;
}

void UIGvntDecorShop::Init() {
  if (SceneObject* const message = game::FindChild(*root, "shelf_container/top_message")) {
    UIExtensions::ChildText(*message, "gifts_message_anim/plate_01/text_01", base_gvnt->texts.shop_description());
    if (SceneObject* const counter = game::FindChild(*message, "gifts_message_anim/plate_01/text_counter"))
      UIExtensions::SetText(counter, CollectedText());
    AsComponent<Animator>(*message).SetTrigger("open");
  }
  SetupTmntButton();
}

void UIGvntDecorShop::OnExit() {
  CloseSelf();
  GvntWindows::GoHome(*base_gvnt);
}

void UIGvntDecorShop::SetupTmntButton() {
  SceneObject* const plate = FindChild(kTmntPlate);
  if (!plate) return;
  plate->SetActive(NeedShowTmnt());
  if (!plate->IsActiveSelf()) return;
  UIExtensions::ChildText(*plate, "container/image/plate_container/image/plate/text", L::T("Клуб путешественников"));
  auto& place =
      AddComponentOnce<PlaceView>(game::GetChild(*plate, "container/image/plate_container/base_plate/text_counter"));
  place.tmnt_hub = G::self->tmnt_hub.Get();
  place.tmnt_type = EnumTmntType::Gvnt;
  MakeButton(*plate, [this] { OnTmnt(); });
}

// Not at the first visits: one thing after the other.
bool UIGvntDecorShop::NeedShowTmnt() const {
  if (!G::self->tmnt_hub->FindAllowed<TmntGvnt>()) return false;
  Limits& limits = *base_gvnt->hub.limits;
  const LimitId welcomed{EnumLimit::tmnt_gvnt_welcomed, base_gvnt->info.id};
  const bool is_known = limits.IsMax(welcomed);
  limits.IncIfNotMax(welcomed, base_gvnt->hub.GetTime());
  return is_known;
}

void UIGvntDecorShop::OnTmnt() {
  auto* const tmnt = G::self->tmnt_hub->FindAllowed<TmntGvnt>();
  if (!tmnt) return SetupTmntButton();
  if (!G::self->tmnt_hub->HasMetrics(*tmnt)) return base_gvnt->ui_actions.TmntInfo();
  base_gvnt->ui_actions.Tmnt(*tmnt, GvntWindows::ReturnToShop(*base_gvnt, false), [this] { CloseSelf(); });
}

}  // namespace game
