/*
 * Runs the window in which the theme of a festival square is chosen. Open hands it the zone and
 * the themes with at least one won piece, and Start selects the current one and fills the list.
 * The plates are the themes in order, followed by one for the empty square, so an index equal to
 * the number of themes means no theme. A tap applies its theme at once through SelectTheme, and
 * closing has nothing left to confirm.
 */
#include "world/festival/ui_festival_square_decor_selection.h"

#include <algorithm>
#include <utility>

#include "common/l.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/scroll_view.h"
#include "records/world/locations.h"
#include "ui/place.h"
#include "ui/ui.h"
#include "world/festival/geo_society_location_manager.h"
#include "world/markers.h"

namespace game {
namespace {

constexpr const char* SCROLL_VIEW = "scroll_plate_anchor/scroll_plate_anim/scroll_plate/scroll_view";
constexpr const char* THEMES = "scroll_plate_anchor/scroll_plate_anim/scroll_plate/scroll_view/viewport/content";
constexpr const char* EMPTY_SQUARE_ICON = "decor/event_icons/festival_sqaure/default_decor/theme_icon";

// FilterThemes keeps the themes of which the player has won a piece.
std::vector<const ProtoGeoSocietyLocationTheme*> FilterThemes(const GeoSocietyLocationManager& location) {
  std::vector<const ProtoGeoSocietyLocationTheme*> themes = location.GetAvailableThemes();
  std::erase_if(themes,
                [&](const ProtoGeoSocietyLocationTheme* theme) { return !location.HasAnyDecorForTheme(*theme); });
  return themes;
}

}  // namespace

void UIFestivalSquareDecorSelection::Open(const std::shared_ptr<GeoSocietyLocationManager>& location,
                                          std::function<void()> on_done) {
  // Captured by value, since the window opens asynchronously, after Open has returned. Start
  // relies on the location and themes set here.
  const auto init = [=](UIFestivalSquareDecorSelection& window) {
    window.location = location;
    window.themes = FilterThemes(*location);
    window.zone = location->zone_id;
  };
  UI::OpenAsync<UIFestivalSquareDecorSelection>({.init = init, .and_then = std::move(on_done)}).Forget();
}

void UIFestivalSquareDecorSelection::Start() {
  selected_item_index = FindSelected();
  Part("ui_safe_area/top_panel_anchor/top_panel_anim/backwards_btn").Hide();
  const Place button = Part("ui_safe_area/select_btn_anchor/select_btn_anim/select_btn");
  button["image/buy_txt"].Write(L::T("Выбрать"));
  button.OnPress([this] { CloseSelf(); });
  // Taken out of the list before RefreshList, which counts the children and reuses them as plates;
  // hiding it alone would leave it to be filled and shown again.
  if (const Place extra = Part(THEMES).Find("plate_04")) {
    extra->SetParent(&Owner(), Keep::World);
    extra.Hide();
  }
  location->FocusCameraOnCenter();
  location->HighlightThemeSelection();
  RefreshList();
  ScrollToSelected();
  UIMarkersUtil::Hide();
}

// The empty square comes after all themes.
void UIFestivalSquareDecorSelection::ScrollToSelected() {
  // Besides having nothing to scroll to, an empty list would make the division below one by zero.
  if (themes.empty()) return;
  Canvas::ForceUpdate();  // the list takes the size of its plates
  // With 4 themes, index 0 gives 1, the top, index 1 gives 0.75, and the empty square at index 4
  // gives 0, the bottom.
  Part(SCROLL_VIEW).As<engine::ScrollView>().SetVerticalPosition(1 - float(selected_item_index) / float(themes.size()));
}

std::int32_t UIFestivalSquareDecorSelection::FindSelected() const {
  const ProtoGeoSocietyLocationTheme* theme = location->GetCurrentTheme();
  // When nothing is shown, the chosen theme is taken instead, if there is one.
  if (!theme) {
    theme = location->FindActiveTheme();
    if (theme && !std::ranges::count(location->GetAvailableThemes(), theme)) location->AddTheme(theme->id);
  }
  // A theme that isn't in the list, or none at all, gives the end position, which is the index of
  // the empty square.
  return std::int32_t(std::ranges::find(themes, theme) - themes.begin());
}

void UIFestivalSquareDecorSelection::RefreshList() {
  const std::int32_t count = std::int32_t(std::ssize(themes));
  Part("ui_safe_area/top_panel_anchor/top_panel_anim/top_text")
      .Write(selected_item_index < count ? themes[std::size_t(selected_item_index)]->name() : L::T("Сквер"));
  const Place list = Part(THEMES);
  // Covers both the plates needed and those already there. With 2 themes, 3 plates are needed: a
  // list of 5 has its last two switched off, and a list of 1 has its first plate cloned twice. The
  // list must therefore hold at least one plate to copy.
  for (std::int32_t i = 0; i < std::max(count + 1, list->ChildCount()); ++i) {
    SceneObject& plate = i < list->ChildCount() ? list->Child(i) : CloneTpl(list->Child(0));
    plate.SetActive(i <= count);
    if (i <= count) FillPlate(plate, i);
  }
}

void UIFestivalSquareDecorSelection::FillPlate(Place plate, std::int32_t index) {
  const bool is_theme = index < std::ssize(themes);
  plate["plate_selected"].Show(index == selected_item_index);
  for (const char* icon : {"mask/icon", "plate_selected/mask/icon"})
    plate[icon].Draw(is_theme ? themes[std::size_t(index)]->icon : std::string(EMPTY_SQUARE_ICON),
                     SpriteFit::PreserveHeight);
  // The index is bound anew at each refill, so a reused plate answers for what it now shows.
  plate.OnPress([this, index] { SelectTheme(this, index).Forget(); });
}

Task<void> UIFestivalSquareDecorSelection::SelectTheme(Ref<UIFestivalSquareDecorSelection> window, std::int32_t index) {
  // Holds the zone through the wait by itself, because the window may be closed and gone before
  // the theme has loaded.
  const std::shared_ptr<GeoSocietyLocationManager> location = window->location;
  // The highlight is dropped before the switch, as it refers to the visuals that are about to be
  // replaced.
  location->HighlightReset();
  window->selected_item_index = index;
  window->RefreshList();
  const bool is_theme = index < std::ssize(window->themes);
  // The empty square is selected by passing no theme.
  co_await location->SelectThemeAsync(is_theme ? window->themes[std::size_t(index)] : nullptr);
  location->RefreshActiveDecor();
  // The window is checked after the wait: highlighting once it has closed would undo the reset in
  // OnClose, with nobody left to clear it.
  if (window && window->IsEnabled()) location->HighlightThemeSelection();  // not while it closes
}

void UIFestivalSquareDecorSelection::OnClose() {
  location->HighlightReset();
  UIMarkersUtil::Show();
  UIWindowBase::OnClose();
}

void UIFestivalSquareDecorSelection::GiveWay() {
  // Cleared ahead of CloseSelf, so whoever waits for the window isn't told that it closed.
  DelegateOnClose.clear();
  CloseSelf();
}

}  // namespace game
