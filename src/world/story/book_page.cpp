#include "world/story/book_page.h"

#include "common/g.h"
#include "core/text/format.h"
#include "engine/canvas/button.h"
#include "events/event_windows.h"
#include "progression/collections/collections_manager.h"
#include "ui/place.h"
#include "ui/ui.h"
#include "ui/widgets/smooth_progress_bar.h"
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
  if (!collections.IsEnabled()) return;
  tabs["collection_btn/counter"].Show(collections.NeedToShowMark());
  tabs["collection_btn/counter/plate/text"].Hide();
  add_tab("collection_btn", &UIBookPage::ShowCollections);
}

void UIBookPage::ShowCount(const std::string& title, std::int32_t count, std::int32_t total) {
  const Place panel = Part(TOP_PANEL);
  panel["top_text"].Write(title);
  LinearSmoothProgressBar::Setup(panel["scrollbar"]).SetProgress(total > 0 ? float(count) / float(total) : 0, false);
  panel["scrollbar/text"].Write(Format("{0}/{1}", {count, total}));
}

void UIBookPage::ShowQuestList() {
  G::self->idle_mode->ShowQuestList();
  LeaveForAnotherTab();
}

void UIBookPage::ShowItemsCollection() {
  UI::OpenAsync<UIStoryItemsCollection>().Forget();
  LeaveForAnotherTab();
}

void UIBookPage::ShowCharactersDiary() {
  UI::OpenAsync<UICharacterDiary>().Forget();
  LeaveForAnotherTab();
}

void UIBookPage::ShowCollections() {
  UI::OpenAsync(WindowClass::Named("UICollections")).Forget();
  LeaveForAnotherTab();
}

void UIBookPage::ShowPlaces() {
  OpenGvntLocations();
  LeaveForAnotherTab();
}

void UIBookPage::LeaveForAnotherTab() {
  navigated_to_another_tab = true;
  CloseSelf();
}

bool UIBookPage::OnAndroidBack() {
  CloseSelf();
  return true;
}

void UIBookPage::OnClose() {
  UIWindowBase::OnClose();
  if (!navigated_to_another_tab) UIIdleHudBase::Show();
}

}  // namespace game
