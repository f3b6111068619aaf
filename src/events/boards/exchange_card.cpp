#include "events/boards/exchange_card.h"

#include "common/object_tree.h"
#include "core/text/format.h"
#include "engine/canvas/button.h"
#include "events/boards/bonus_tooltip.h"
#include "events/families/gvnt_with_quest_rewards.h"
#include "events/gvnt_hub.h"
#include "events/gvnt_shop_walks.h"
#include "progression/inventory/available_items.h"
#include "progression/inventory/inventory.h"
#include "progression/inventory/item_lists.h"
#include "records/progression/items.h"
#include "save/configs.h"
#include "ui/place.h"
#include "ui/rewards/ui_reward_utils.h"

namespace game {
namespace {

constexpr auto kCardFit = SpriteFit::PreserveHeight;

}  // namespace

RewardLook LookOfReward(const std::vector<ItemAmount>& all, Configs& configs) {
  const std::vector<ItemAmount> reward = SeparateAvailableItems(all);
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
    Plate(icon).Draw(UIRewardUtils::GetIcon(price, false), kCardFit);
  for (const char* text : {"counter/txt", "btn_green/image/txt"}) Plate(text).Write(std::to_string(price.amount));
  Plate("btn_green").OnPress([this, on_buy] {
    if (IsCurrent()) on_buy();
  });
  if (tooltip)
    InitRewardIcons(*tooltip);
  else
    InitRewards();
  Update();
}

Place ExchangeCard::Plate(const char* path) const {
  return root[std::string("plate/") + path];
}

SceneObject& ExchangeCard::PriceIcon() const {
  return Plate(IsCurrent() ? "btn_green/image/icon" : "counter/icon");
}

void ExchangeCard::InitRewards() const {
  const RewardLook look = LookOfReward(conf.reward, *track.gvnt.hub.configs);
  Plate("text_title").Write(look.name);
  if (const Place icon = root->Find("plate/icon")) icon.Draw(look.icon, kCardFit);
}

void ExchangeCard::InitRewardIcons(BonusTooltip& tooltip) const {
  Configs& configs = *track.gvnt.hub.configs;
  int number = 0;
  for (const auto& [type, items] : SeparateItems(SeparateAvailableItems(conf.reward), configs)) {
    const RewardLook look = LookOfReward(items, configs);
    if (++number == 1) Plate("text_title").Write(look.name);
    const Place icon = root->Find(Format("plate/icon_{0:00}", {number}));
    if (!icon) continue;
    icon.Show();
    if (icon->Get<Button>())
      icon.OnPress([&tooltip, icon, items] { tooltip.ShowAbove(icon, items); });
    else
      icon.Draw(look.icon.empty() ? UIRewardUtils::GetIcon(items[0], true) : look.icon, kCardFit);
  }
}

void ExchangeCard::Update() {
  const bool is_bought = IsExchanged(), is_current = IsCurrent();
  Plate("done_mark").Show(is_bought);
  Plate("btn_green").Show(is_current);
  Plate("counter").Show(!is_bought && !is_current);
  if (animator) {
    if (is_bought) animator->SetTrigger("marked");
  } else {
    Plate("done_mark").As<Animator>().Play(is_bought ? "opened" : "closed");
    Plate("counter").As<Animator>().Play("opened");
  }
  const bool is_affordable = track.gvnt.hub.inventory->Has(conf.price);
  if (is_current) Plate("btn_green").As<Animator>().SetTrigger(is_affordable ? "Attraction" : "Normal");
}

Task<void> ExchangeCard::PlayCompleteAnim() {
  Plate("btn_green").Hide();
  Plate("done_mark").Show();
  const Ref<Animator> playing = animator ? animator : &Plate("done_mark").As<Animator>();
  const NameHash state = animator ? "mark" : "open";
  playing->SetTrigger(state);
  const auto has_begun = [=] { return playing->IsIn(state); };
  const auto has_ended = [=] { return !playing->IsIn(state); };
  co_await Until(has_begun);
  co_await Until(has_ended);
  Update();
}

}  // namespace game
