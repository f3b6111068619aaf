// The cards. quest_task_sequences.cpp has what they play.
#include "events/boards/quest_task_panel.h"

#include <algorithm>

#include "common/l.h"
#include "common/object_tree.h"
#include "engine/canvas/scroll_view.h"
#include "events/families/gvnt_with_quest_rewards.h"
#include "events/gvnt_hub.h"
#include "progression/global_quests/global_quest_system.h"
#include "records/events/rewards.h"
#include "ui/players/ui_helper.h"
#include "ui/ui_extensions.h"
#include "ui/widgets/numbered_places.h"
#include "ui/widgets/timer_view.h"

namespace game {
namespace {

// FindDailyQuest returns null for an event without tasks.
const GlobalQuest* FindDailyQuest(const GvntWithQuestRewards& event) {
  // The front slot stands for all the daily ones, because InitQuestTasks gives the first slots to
  // the daily block.
  const auto& slots = event.GetQuestTaskSlots();
  return slots.empty() ? nullptr : &event.GetSlotQuest(slots.front());
}

// Lengthen makes room in a scrolled row for cards that are copies, and so lie on the last one of the layout.
void Lengthen(RectTransform& row, const std::vector<SceneObject*>& cards) {
  const auto at = [&](std::size_t i) { return AsComponent<RectTransform>(*cards[i]).AnchoredPosition(); };
  // Positions are read afresh on each pass, so a card just moved is the base for the next. With x
  // at 0, 200, 400, 400, 400, the step is 200, the last two cards go to 600 and 800, and the row
  // grows by 400. One or two cards are left as they are.
  for (std::size_t i = 2; i < cards.size(); ++i) {
    if (at(i).x > at(i - 1).x) continue;
    const Vec2 step = at(1) - at(0);
    AsComponent<RectTransform>(*cards[i]).SetAnchoredPosition(at(i - 1) + step);
    row.SetSizeDelta(row.SizeDelta() + Vec2{step.x, 0});
  }
}

}  // namespace

Task<void> IQuestBoard::BeforeCards() {
  co_return;
}

Task<void> IQuestBoard::AfterCards() {
  co_return;
}

QuestTaskPanel::QuestTaskPanel(Place root, GvntWithQuestRewards& gvnt, Component& host, IQuestBoard& board)
    : root(root), gvnt(gvnt), host(host), board(board), scroll_rect(&root["scroll_view"].As<ScrollView>()) {
  // This sets timer_root, which UpdateTimer needs.
  InitQuestTasks();
  UpdateTimer();
}

void QuestTaskPanel::InitQuestTasks() {
  const Place content = root["scroll_view/viewport/content"];
  content["daily/txt/text_01"].Write(L::T("Ежедневные"));
  content["permanent/txt/text_01"].Write(L::T("Постоянные"));
  timer_root = content["daily/counter"];
  timer_root["text"].Write(L::T("Новые через"));
  // The timer counts on while the window closes, when the panel is gone.
  UIHelper::AddTimerViewWithLeadingMinutes(timer_root["time_counter/text"]).Init([event = &gvnt] {
    // The quest is looked up on every call, so the count follows whichever quest the first slot
    // holds by then.
    const GlobalQuest* const daily = FindDailyQuest(*event);
    return daily ? std::uint32_t(daily->RemainingTimeForRestart()) : 0;
  });

  // Five slots give 2 daily and 3 permanent; a single slot gives 1 and 0. The min also keeps the
  // unsigned subtraction below from wrapping.
  const std::size_t daily = std::min(gvnt.GetQuestTaskSlots().size(), DAILY_SLOTS_AMOUNT);
  // Daily must come first: AddCards takes its specs from where the previous call stopped.
  AddCards("daily", daily);
  AddCards("permanent", gvnt.GetQuestTaskSlots().size() - daily);
  // Slots of one quest share a group, in order of first appearance: quests A, B, A give {A, A} and
  // {B}. A group gets its first slot as soon as it is made, so slots[0] exists in the search.
  for (const auto& slot : slot_views) {
    const auto known = std::ranges::find(slots_by_quest, slot->quest_id,
                                         [](const std::vector<SlotView*>& slots) { return slots[0]->quest_id; });
    auto& group = known == slots_by_quest.end() ? slots_by_quest.emplace_back() : *known;
    group.push_back(slot.get());
  }
  GlobalQuestSystem& quests = *gvnt.hub.global_quests;
  for (auto* event : {&quests.OnQuestSeenFinished, &quests.OnQuestActivated, &quests.OnQuestReactivated})
    handlers.push_back(event->Subscribe([this](GlobalQuest&) { UpdateTimer(); }));
  // The next tasks begin when the player has seen that the time of the last ones is up.
  handlers.push_back(quests.OnQuestSpoiled.Subscribe([this](GlobalQuest&) { UpdateTaskProgress(); }));
}

void QuestTaskPanel::AddCards(const char* block, std::size_t amount) {
  const Place cards = root[std::string("scroll_view/viewport/content/") + block];
  cards.Show(amount > 0);
  const std::vector<SceneObject*> places = FillPlaces(cards, "card_{0:00}", amount, true);
  Lengthen(cards.As<RectTransform>(), places);
  for (SceneObject* const card : places) {
    // The number of views made so far is the index of the next spec. After two daily cards, the
    // first permanent one takes slot 2.
    const auto& spec = gvnt.GetQuestTaskSlots()[slot_views.size()];
    auto& slot = slot_views.emplace_back(std::make_unique<SlotView>(gvnt, spec, *card));
    // A change is only queued here, not played. A card that changes twice is queued twice.
    for (auto* event : {&slot->OnReactivated, &slot->OnProgressChanged})
      handlers.push_back(event->Subscribe([this](SlotView& changed) { unseen_slots_queue.push_back(&changed); }));
    handlers.push_back(slot->OnClick.Subscribe([this](SlotView&) { board.OnQuestSlotClick(); }));
  }
}

void QuestTaskPanel::UpdateSlots() {
  for (const auto& slot : slot_views) slot->Update();
  UpdateTimer();
}

// The timer promises no tasks that would come after the event's end.
void QuestTaskPanel::UpdateTimer() const {
  const GlobalQuest* const daily = FindDailyQuest(gvnt);
  const bool is_over = daily && (daily->IsSeenSpoiled() || daily->IsSeenFinished());
  // is_over is false without a daily quest, so the calls after it never meet a null pointer.
  timer_root.Show(is_over && !daily->CanRestartNow() && daily->WillBringTasks(gvnt.SecondsLeft()));
}

SlotView* QuestTaskPanel::FindFirstActiveSlot() const {
  // Daily cards lie first in slot_views, so an unfinished daily task wins over a permanent one.
  const auto found =
      std::ranges::find_if(slot_views, [](const auto& slot) { return slot->IsActivated() && !slot->IsComplete(); });
  return found == slot_views.end() ? nullptr : found->get();
}

void QuestTaskPanel::ScrollToFirstAvailableSlot() {
  if (const SlotView* slot = FindFirstActiveSlot()) scroll_rect->SetHorizontalPosition(GetScrollPos(*slot, false));
}

// Content that fits its view stays where it is.
float QuestTaskPanel::GetScrollPos(const SlotView& slot, bool right_edge) const {
  // This is the width that doesn't fit. With content 1000 wide and a view of 600 it is 400, so a
  // card at 300 gives 0.75 and one at 700 is clamped to 1. The check for hidden <= 0 also prevents
  // a division by zero.
  const float hidden = scroll_rect->content->Size().x - scroll_rect->View().Size().x;
  return hidden <= 0 ? 0 : std::clamp(GetSlotPos(slot, right_edge), 0.0f, hidden) / hidden;
}

// GetSlotPos measures from the content's left edge.
float QuestTaskPanel::GetSlotPos(const SlotView& slot, bool right_edge) const {
  // The first card scrolls to the very start, so whatever space lies before it shows too.
  if (!right_edge && &slot == slot_views.front().get()) return 0;
  const Rect card =
      UIExtensions::TransformBoundsTo(slot.slot_root->Get<RectTransform>(), scroll_rect->content->Owner().transform);
  const float left = card.x - scroll_rect->content->LocalRect().x;
  // For the right edge, the result is the offset at which the card ends where the view ends. A
  // card at 300, 250 wide, in a view of 600 gives -50, which GetScrollPos clamps to 0.
  return right_edge ? left + card.width - scroll_rect->View().Size().x : left;
}

}  // namespace game
