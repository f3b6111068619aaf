/*
 * Shows a quest's rewards as a row of cards, each earned, next or locked, and scrolls to the next
 * one. Show hands over the quest that Start builds everything from, and the number of granted
 * rewards drives the line, the marks and the scroll position alike. Pressing a card that isn't
 * earned yet opens the one shared tooltip.
 */
#include "progression/daily_quests/windows/ui_daily_quest_rewards.h"

#include <algorithm>

#include "common/g.h"
#include "common/l.h"
#include "engine/canvas/button.h"
#include "engine/canvas/label.h"
#include "engine/canvas/scroll_view.h"
#include "progression/daily_quests/daily_quest_progress.h"
#include "progression/inventory/inventory.h"
#include "records/progression/items.h"
#include "records/progression/rewards.h"
#include "save/configs.h"
#include "ui/ui.h"
#include "ui/ui_extensions.h"
#include "ui/widgets/ui_tooltip.h"
#include "world/next_level.h"

namespace game {

void UIDailyQuestRewards::Show(std::shared_ptr<DailyQuest> quest) {
  UI::OpenAsync<UIDailyQuestRewards>({.init = [quest](UIDailyQuestRewards& window) { window.quest = quest; }}).Forget();
}

void UIDailyQuestRewards::Start() {
  // Without a quest there is nothing to draw, and the steps below read through it.
  if (!quest) return CloseSelf();
  const Place panel = Part("panel_anchor/panel_anim");
  panel["backplate_1/close_btn"].OnQuietPress([this] { CloseSelf(); });
  panel["backplate_1/title/text"].Write(L::T("Отрада коллекционера"));
  FillCards(panel["content/scroll_view"]);
  SetupBar(panel["daily_quests_new_counter"]);
  SetupTooltip();
  panel["btn_container/green_btn/image/text"].Write(L::T("Играть"));
  panel["btn_container/green_btn"].OnQuietPress([this] { OnPlay(); });
}

void UIDailyQuestRewards::FillCards(Place scroll_view) {
  const Place content = scroll_view["viewport/content_1"];
  // The line runs from card to card, so it has one stretch fewer than there are cards: with 5
  // rewards and 2 granted it is filled to 2 / 4 = 0.5, the third card. Taking at least 2 keeps the
  // unsigned difference from wrapping at 0 rewards and the divisor from being 0 at 1.
  const std::uint32_t stretches = std::max(quest->RewardsCount(), 2u) - 1;
  content["progressbar/progressbar"].As<ScrollBar>().SetSize(float(quest->rewards_granted) / float(stretches));

  const Place pattern = content["card"];
  for (std::uint32_t i = 0; i < quest->RewardsCount(); ++i) FillCard(CloneTpl(pattern), i);
  pattern.Hide();

  // The line and the pattern come before the cards.
  SceneObject& next = content->Child(std::min(int(quest->rewards_granted) + 2, content->ChildCount() - 1));
  // Card i is thus child i + 2: after 2 granted rewards the third card, child 4, comes into view.
  // With all 5 granted, 7 would be past the end, so the last child, 6, is taken.
  UIExtensions::ScrollTo(scroll_view.As<ScrollView>(), this, AsComponent<RectTransform>(next),
                         UIExtensions::Axis::Horizontal, 0.1f);
}

void UIDailyQuestRewards::FillCard(Place card, std::uint32_t index) {
  // With 2 rewards granted, cards 0 and 1 are earned, 2 is next and the rest are locked; with all
  // granted, no card is next.
  const bool is_earned = index < quest->rewards_granted, is_next = index == quest->rewards_granted;
  const auto show = [&](const char* path, bool is_shown) { card[path].Show(is_shown); };
  show("plate/progress_earned_tag", is_earned);
  show("plate/progress_complete_tag", is_earned);
  show("plate/progress_curent", !is_earned);
  show("plate/progress_curent/confetti_vfx", is_next);
  show("card_vfx", is_next);
  show("plate/progress_locked_tag", !is_earned && !is_next);
  card["plate/progress_curent/text_number"].Write(std::to_string(index + 1));

  const ConfDailyQuestReward& reward = quest->GetRewardByIndex(index);
  card["plate/icon"].Draw(DailyQuestConfExtensions::GetIcon(reward));
  card["plate/text_amount"].Write(DailyQuestConfExtensions::GetRewardName(reward, false));
  const bool has_reward = DailyQuestConfExtensions::GetAvailableReward(reward).proto_id != 0;  // for this player
  for (const char* part : {"plate/icon", "plate/text_amount"}) show(part, has_reward);
  AddComponentOnce<Button>(card);
  // The handler keeps a reference to the reward, which therefore has to live as long as the card
  // can be pressed.
  if (!is_earned) card.OnPress([this, card, &reward] { ShowTooltip(card, reward); });
}

// The bar keeps the time up to date, too.
void UIDailyQuestRewards::SetupBar(SceneObject& counter) {
  auto& bar = AddComponentOnce<UIDailyQuestProgress>(counter);
  // This data stays with the window's own quest even when the system moves on to another.
  bar.data = std::make_unique<QuestProgressDataQuest>(quest);
  bar.clickable = false;
  bar.Init();
}

void UIDailyQuestRewards::SetupTooltip() {
  const Place root = Part("daily_quests_toolltip_ticket_reward");
  tooltip = &AddComponentOnce<UITooltip>(root);
  tooltip->background_tap = root["gifts_message_anim/background_tap"];
  tooltip->rewards = root["gifts_message_anim/plate_01"];
  tooltip->text = &root["gifts_message_anim/plate_01/text_title"].As<Label>();
}

// One tooltip serves all the cards, so its contents are set anew on each press: a box shows what
// is in it and no text, a timed bonus tells of the doubling, and anything else asks for more
// chips.
void UIDailyQuestRewards::ShowTooltip(Place card, const ConfDailyQuestReward& reward) {
  if (quest->state != DailyQuest::State::Active) return;  // an ended quest takes no more chips
  const ItemAmount item = DailyQuestConfExtensions::GetAvailableReward(reward);
  const bool is_box = G::self->conf->Find<ProtoBoosterBox>(item.proto_id) != nullptr;
  const auto* const timed = G::self->conf->Find<ProtoTimedBoosterItem>(item.proto_id);
  const bool is_bonus = timed && timed->strid.find("daily_quest_xp_bonus") != std::string::npos;
  const std::string chips = quest->conf->chip_name_1();
  tooltip->Rewards(is_box ? Inventory::OpenBoosterBoxIfExists({item}, *G::self->conf) : SettledItems{});
  tooltip->rewards->SetActive(true);  // it holds the text, too, and hides itself without rewards
  tooltip->text->Owner().SetActive(!is_box);
  tooltip->Text(is_bonus ? L::T("На время число собираемых {0} будет удвоено!", {chips})
                         : L::T("Соберите больше {0}, чтобы открыть эту награду.", {chips}));
  tooltip->Show(card["plate/icon"]);
}

void UIDailyQuestRewards::OnPlay() {
  CloseSelf();
  UIM3Helper::PlayNextLevel(true);
}

bool UIDailyQuestRewards::OnAndroidBack() {
  CloseSelf();
  return true;
}

}  // namespace game
