/*
 * Holds what the pages of the player's book share: the tabs, the progress count in the top panel,
 * and the way from one page to the next. SetupTabs ties each tab to a method that goes through
 * TurnTo, which opens the next page and closes this one. The closing page stays in sight until
 * ShowNextPage answers true, so the two change places without a gap. The flag
 * navigated_to_another_tab tells OnClose whether the book was left or only turned.
 */
#include "world/story/book_page.h"

#include "common/g.h"
#include "core/text/format.h"
#include "engine/canvas/button.h"
#include "events/event_windows.h"
#include "progression/collections/collections_manager.h"
#include "script/nodes/flow_nodes.h"
#include "ui/motion/ui_appear_animations.h"
#include "ui/place.h"
#include "ui/ui.h"
#include "ui/widgets/smooth_progress_bar.h"
#include "ui/windows/active_window.h"
#include "ui/windows/ui_idle_hud_base.h"
#include "world/idle/game_mode_idle.h"
#include "world/story/windows/ui_character_diary.h"
#include "world/story/windows/ui_story_items_collection.h"

namespace game {

void UIBookPage::MakeBtnEnabled(Place button, std::function<void()> action, bool enabled) {
  button.OnQuietPress(std::move(action));
  SetBtnEnabled(button, enabled);
  button.Show();
}

void UIBookPage::SetBtnEnabled(Place button, bool enabled) {
  button.As<Button>().SetEnabled(enabled);
  button["image"].Show(enabled);
  button["image_02"].Show(!enabled);
}

void UIBookPage::SetupTabs(std::string_view own_tab) {
  Part(TOP_PANEL)["backwards_btn"].OnQuietPress([this] { CloseSelf(); });

  const Place tabs = Part("ui_safe_area/right_panel_anchor/right_panel_anim");
  const auto add_tab = [&](std::string_view name, void (UIBookPage::*show)()) {
    if (name == own_tab)
      MakeBtnEnabled(
          tabs[name], [] {}, false);
    else
      MakeBtnEnabled(
          tabs[name], [this, show] { (this->*show)(); }, true);
  };
  add_tab("task_btn", &UIBookPage::ShowQuestList);
  add_tab("item_btn", &UIBookPage::ShowItemsCollection);
  add_tab("character_btn", &UIBookPage::ShowCharactersDiary);
  add_tab("item_rooms_btn", &UIBookPage::ShowPlaces);

  const CollectionsManager& collections = *G::self->collections;
  tabs["collection_btn"].Show(collections.IsEnabled());
  // Must return before add_tab, which ends in Show() and would bring the hidden tab back.
  if (!collections.IsEnabled()) return;
  tabs["collection_btn/counter"].Show(collections.NeedToShowMark());
  tabs["collection_btn/counter/plate/text"].Hide();
  add_tab("collection_btn", &UIBookPage::ShowCollections);
}

void UIBookPage::ShowCount(const std::string& title, std::int32_t count, std::int32_t total) {
  const Place panel = Part(TOP_PANEL);
  panel["top_text"].Write(title);
  // A total of 0 gives an empty bar instead of a division by zero; 2 of 3 fills two thirds and
  // reads "2/3".
  LinearSmoothProgressBar::Setup(panel["scrollbar"]).SetProgress(total > 0 ? float(count) / float(total) : 0, false);
  panel["scrollbar/text"].Write(Format("{0}/{1}", {count, total}));
}

void UIBookPage::ShowQuestList() {
  TurnTo([] { G::self->idle_mode->ShowQuestList(); });
}

void UIBookPage::ShowItemsCollection() {
  TurnTo([] { UI::OpenAsync<UIStoryItemsCollection>().Forget(); });
}

void UIBookPage::ShowCharactersDiary() {
  TurnTo([] { UI::OpenAsync<UICharacterDiary>().Forget(); });
}

void UIBookPage::ShowCollections() {
  TurnTo([] { UI::OpenAsync(WindowClass::Named("UICollections")).Forget(); });
}

void UIBookPage::ShowPlaces() {
  TurnTo(OpenGvntLocations);
}

// The book stays open: this page is to be seen until the next one takes its place.
void UIBookPage::TurnTo(void (*open_next)()) {
  UI::ActiveWindow* const window = UI::GetActiveWindow(*this);
  if (!window) return;  // it is closing
  // Set only once it is sure that a page will be opened. After the early return above it stays
  // false, and OnClose still brings the HUD back.
  navigated_to_another_tab = true;
  window->meta.type = UIType::NONE;  // else the next one waits for its end
  open_next();
  // Takes the place of the closing animation: the page ends when ShowNextPage answers true. This
  // and the two settings below have to be in place before CloseSelf starts the closing.
  anims->AnimationClose = RunnableNode(MakeNode<SysScript::DelegateWaitUntil>(ShowNextPage));
  anims->can_block_other_uis = false;
  anims->sound = nullptr;
  CloseSelf();
}

// ShowNextPage brings the next page to the end of its opening as soon as that has begun. It answers true then, and also
// if no page comes.
bool UIBookPage::ShowNextPage() {
  const std::vector<UIBookPage*> open = UI::FindAll<UIBookPage>();
  // No page is open yet: keep waiting while a window is loading, and give up when none is, or this
  // page would never go.
  if (open.empty()) return !UI::FindActiveWindowByType(UIType::WINDOW, UI::Loading);
  const UIAppearAnimations& next = *open.front()->anims;
  // The opening can't be brought to its end before it plays; false means being asked again.
  if (!next.helper->IsPlaying(next.AnimationOpen)) return false;
  Animator& animator = *next.helper->animator;
  animator.Play(animator.CurrentState(), 0, 1);
  return true;
}

bool UIBookPage::OnAndroidBack() {
  CloseSelf();
  return true;
}

void UIBookPage::OnClose() {
  UIWindowBase::OnClose();
  // When the page was turned, the HUD would otherwise come up behind the next one.
  if (!navigated_to_another_tab) UIIdleHudBase::Show();
}

}  // namespace game
