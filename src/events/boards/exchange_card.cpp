#include "events/boards/exchange_card.h"

#include "common/object_tree.h"
#include "core/text/format.h"
#include "engine/canvas/button.h"
#include "events/boards/bonus_tooltip.h"
#include "events/families/gvnt_with_quest_rewards.h"
#include "events/gvnt_hub.h"
#include "events/gvnt_shop_walks.h"
#include "progression/inventory/inventory.h"
#include "progression/inventory/item_lists.h"
#include "records/progression/items.h"
#include "save/configs.h"
#include "ui/rewards/ui_reward_utils.h"
#include "ui/ui_extensions.h"

namespace game {
namespace {

constexpr auto kCardFit = UIExtensions::SpriteFit::PreserveHeight;

}  // namespace

RewardLook LookOfReward(const std::vector<ItemAmount>& reward, Configs& configs) {
  const SeparatedGvntItems sorted = GvntExtensions::SeparateAllGvntItems(reward, configs);
  for (const auto* items : {&sorted.geo_society_decor, &sorted.festive_decor, &sorted.boxes}) {
    if (items->empty()) continue;
    const auto& entry = configs.Get<ProtoEntry>(items->front().proto_id);
    const auto* const item = dynamic_cast<const ProtoItem*>(&entry);
    const auto* const decor = dynamic_cast<const ProtoFestiveDecor*>(&entry);
    return {entry.name(), decor ? decor->showcase_icon : item ? item->icon : ""};
  }
  const auto* const other = reward.empty() ? nullptr : configs.Find<ProtoEntry>(reward.front().proto_id);
  return other ? RewardLook{other->name(), UIRewardUtils::GetIcon(reward.front(), true)} : RewardLook{};
}

ItemAmount PriceOf(const ConfGvntExchangeSpec& step, const ConfGvntDecorShop& shop) {
  return step.price.empty() ? IInventory::MakeItem(std::uint32_t(shop.currency), 0) : step.price.front();
}

ExchangeCard::ExchangeCard(const RewardTrack& track, std::int32_t step, SceneObject& root, BonusTooltip* tooltip,
                           std::function<void()> on_buy)
    : root(&root),
      track(track),
      step(step),
      conf(track.shop.exchange_sequence.at(std::size_t(step))),
      animator(root.Get<Animator>()) {
  const ItemAmount price = PriceOf(conf, track.shop);
  for (const char* icon : {"counter/icon", "btn_green/image/icon"})
    UIExtensions::SetImage(Plate(icon), UIRewardUtils::GetIcon(price, false), kCardFit);
  for (const char* text : {"counter/txt", "btn_green/image/txt"})
    UIExtensions::SetText(&Plate(text), std::to_string(price.amount));
  UI::MakeButton(Plate("btn_green"), [this, on_buy] {
    if (IsCurrent()) on_buy();
  });
  if (tooltip)
    InitRewardIcons(*tooltip);
  else
    InitRewards();
  Update();
}

SceneObject& ExchangeCard::Plate(const char* path) const {
  return GetChild(*root, std::string("plate/") + path);
}

SceneObject& ExchangeCard::PriceIcon() const {
  return Plate(IsCurrent() ? "btn_green/image/icon" : "counter/icon");
}

void ExchangeCard::InitRewards() const {
  const RewardLook look = LookOfReward(conf.reward, *track.gvnt.hub.configs);
  UIExtensions::SetText(&Plate("text_title"), look.name);
  if (SceneObject* icon = root->Find("plate/icon")) UIExtensions::SetImage(*icon, look.icon, kCardFit);
}

void ExchangeCard::InitRewardIcons(BonusTooltip& tooltip) const {
  Configs& configs = *track.gvnt.hub.configs;
  int number = 0;
  for (const auto& [type, items] : SeparateItems(conf.reward, configs)) {
    const RewardLook look = LookOfReward(items, configs);
    if (++number == 1) UIExtensions::SetText(&Plate("text_title"), look.name);
    SceneObject* icon = root->Find(Format("plate/icon_{0:00}", {number}));
    if (!icon) continue;
    icon->SetActive(true);
    if (icon->Get<Button>())
      UI::MakeButton(*icon, [&tooltip, icon, items] { tooltip.ShowAbove(*icon, items); });
    else
      UIExtensions::SetImage(*icon, look.icon.empty() ? UIRewardUtils::GetIcon(items[0], true) : look.icon, kCardFit);
  }
}

void ExchangeCard::Update() {
  const bool is_bought = IsExchanged(), is_current = IsCurrent();
  Plate("done_mark").SetActive(is_bought);
  Plate("btn_green").SetActive(is_current);
  Plate("counter").SetActive(!is_bought && !is_current);
  if (animator) {
    if (is_bought) animator->SetTrigger("marked");
  } else {
    AsComponent<Animator>(Plate("done_mark")).Play(is_bought ? "opened" : "closed");
    AsComponent<Animator>(Plate("counter")).Play("opened");
  }
  const bool is_affordable = track.gvnt.hub.inventory->Has(conf.price);
  if (is_current) AsComponent<Animator>(Plate("btn_green")).SetTrigger(is_affordable ? "Attraction" : "Normal");
}

Task<void> ExchangeCard::PlayCompleteAnim() {
  Plate("btn_green").SetActive(false);
  Plate("done_mark").SetActive(true);
  const Ref<Animator> playing = animator ? animator : &AsComponent<Animator>(Plate("done_mark"));
  const NameHash state = animator ? "mark" : "open";
  playing->SetTrigger(state);
  const auto has_begun = [=] { return playing->IsIn(state); };
  const auto has_ended = [=] { return !playing->IsIn(state); };
  co_await Until(has_begun);
  co_await Until(has_ended);
  Update();
}

}  // namespace game
