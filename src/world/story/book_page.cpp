#include "world/story/book_page.h"

#include "common/g.h"
#include "core/text/format.h"
#include "engine/canvas/button.h"
#include "events/event_windows.h"
#include "progression/collections/collections_manager.h"
#include "ui/ui.h"
#include "ui/ui_extensions.h"
#include "ui/widgets/smooth_progress_bar.h"
#include "ui/windows/ui_idle_hud_base.h"
#include "world/idle/game_mode_idle.h"
#include "world/story/windows/ui_character_diary.h"
#include "world/story/windows/ui_story_items_collection.h"

namespace game {

void UIBookPage::MakeBtnEnabled(SceneObject& button, std::function<void()> action, bool enabled) {
  UI::MakeButton(button, std::move(action), false);
  SetBtnEnabled(button, enabled);
  button.SetActive(true);
}

void UIBookPage::SetBtnEnabled(SceneObject& button, bool enabled) {
  AsComponent<Button>(button).SetEnabled(enabled);
  game::GetChild(button, "image").SetActive(enabled);
  game::GetChild(button, "image_02").SetActive(!enabled);
}

void UIBookPage::SetupTabs(std::string_view own_tab) {
  UIExtensions::ChildButton(GetChild(kTopPanel), "backwards_btn", [this] { CloseSelf(); });

  SceneObject& tabs = GetChild("ui_safe_area/right_panel_anchor/right_panel_anim");
  const auto add_tab = [&](std::string_view name, void (UIBookPage::*show)()) {
    if (name == own_tab)
      MakeBtnEnabled(
          game::GetChild(tabs, name), [] {}, false);
    else
      MakeBtnEnabled(
          game::GetChild(tabs, name), [this, show] { (this->*show)(); }, true);
  };
  add_tab("task_btn", &UIBookPage::ShowQuestList);
  add_tab("item_btn", &UIBookPage::ShowItemsCollection);
  add_tab("character_btn", &UIBookPage::ShowCharactersDiary);
  add_tab("item_rooms_btn", &UIBookPage::ShowPlaces);

  const CollectionsManager& collections = *G::self->collections;
  game::GetChild(tabs, "collection_btn").SetActive(collections.IsEnabled());
  if (!collections.IsEnabled()) return;
  game::GetChild(tabs, "collection_btn/counter").SetActive(collections.NeedToShowMark());
  game::GetChild(tabs, "collection_btn/counter/plate/text").SetActive(false);
  add_tab("collection_btn", &UIBookPage::ShowCollections);
}

void UIBookPage::ShowCount(const std::string& title, std::int32_t count, std::int32_t total) {
  SceneObject& panel = GetChild(kTopPanel);
  UIExtensions::ChildText(panel, "top_text", title);
  LinearSmoothProgressBar::Setup(game::GetChild(panel, "scrollbar"))
      .SetProgress(total > 0 ? float(count) / float(total) : 0, false);
  UIExtensions::ChildText(panel, "scrollbar/text", Format("{0}/{1}", {count, total}));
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
