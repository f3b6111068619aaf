/*
 * Builds the page of places that can be visited again. Open gathers the finished events and finds
 * out whether the mansion belongs on the page, then picks a layout by their number and hands both
 * to the window. Start lays out the plates: the mansion if needed, the events, and the next room
 * last. Pressing a plate closes the page and leads to the mansion or to the event's completed
 * place. The list holds bare pointers, so the events have to outlive the page.
 */
#include "events/location/ui_gvnt_locations.h"

#include "common/g.h"
#include "common/l.h"
#include "engine/canvas/button.h"
#include "events/gvnt_hub.h"
#include "ui/place.h"
#include "ui/ui.h"
#include "world/idle/game_mode_idle.h"

namespace game {
namespace {

constexpr std::size_t FEW_PLACES = 2;

}  // namespace

void UIGvntLocations::Open() {
  const std::vector<GvntBase*> list = GetList(*G::self->gvnt_hub);
  const bool is_in_theatre = G::self->IsInTheatre() && GameModeIdle::GetGoToMansionCutscene() != 0;
  // The mansion counts as one place: one event with it makes 2 and keeps the small layout, two
  // events with it make 3 and take the large one. The plate of the next room is not counted.
  const char* const name = list.size() + is_in_theatre <= FEW_PLACES ? "UIGvntOneLocation" : "UIGvntManyLocations";
  const auto init = [=](UIGvntLocations& window) {
    window.list = list;
    window.is_in_theatre = is_in_theatre;
  };
  UI::OpenAsync<UIGvntLocations>(WindowClass::Named(name), {.init = init}).Forget();
}

// The next event of the kind begins with an empty place.
std::vector<GvntBase*> UIGvntLocations::GetList(const GvntHub& hub) {
  // A copy, so erasing from it leaves the hub's own list whole.
  std::vector<GvntBase*> list = hub.available;
  std::erase_if(list, [](const GvntBase* gvnt) {
    return !gvnt->progress().IsProgressCompleted() || !dynamic_cast<const IGvntWithLocation*>(gvnt) ||
           GvntExtensions::HasSuccessor(*gvnt);
  });
  return list;
}

void UIGvntLocations::Start() {
  Part("ui_safe_area/top_panel_anchor/top_panel_anim/top_text").Write(L::T("Места"));
  SetupTabs("item_rooms_btn");
  const Place content = Part(row->content_path);
  // All three templates are hidden first. The mansion and the next room use theirs directly and
  // are shown again below, while plate_01 stays hidden and only its clones appear.
  for (const char* tpl : {"plate_00_anchor", "plate_01_anchor", "plate_02_anchor"}) content[tpl].Hide();
  std::vector<SceneObject*> plates;
  if (is_in_theatre) plates.push_back(&AddMansion(content));
  for (GvntBase* const gvnt : list) plates.push_back(&AddLocation(content, *gvnt));
  plates.push_back(&AddNextRoom(content));
  for (std::size_t i = 0; i < plates.size(); ++i) {
    plates[i]->SetActive(true);
    // The index fixes the order whatever place a clone was given: with the mansion and two events,
    // the next room gets 3.
    plates[i]->SetSiblingIndex(int(i));
  }
}

SceneObject& UIGvntLocations::AddMansion(Place content) {
  const Place plate = content["plate_00_anchor"];
  plate["plate_00_anim/image/text_top"].Write(L::T("Особняк"));
  plate["plate_00_anim"].OnPress([this] {
    CloseSelf();
    G::self->idle_mode->LocationGoToMansion();
  });
  return plate;
}

SceneObject& UIGvntLocations::AddLocation(Place content, GvntBase& gvnt) {
  const Place plate = CloneTpl(content["plate_01_anchor"]);
  const Place card = plate["plate_01_anim"];
  card["image/text_top"].Write(gvnt.GetTitle());
  card["image/slot/icon"].Draw(dynamic_cast<const IGvntWithLocation&>(gvnt).GetSmallIcon(), SpriteFit::PreserveHeight);
  card.OnPress([this, gvnt = &gvnt] { OnClickRoom(*gvnt); });
  return plate;
}

SceneObject& UIGvntLocations::AddNextRoom(Place content) {
  const Place plate = content["plate_02_anchor"];
  plate["plate_01_anim/image/text_top"].Write(L::T("Следующая\nкомната"));
  // There is nothing to visit yet, so the plate can't be pressed.
  if (auto* const button = plate["plate_01_anim"]->Get<Button>()) button->SetEnabled(false);
  return plate;
}

void UIGvntLocations::OnClickRoom(GvntBase& gvnt) {
  // The mode comes before the place is opened, since the place's HUD refuses to open outside the
  // event's UI mode.
  dynamic_cast<IGvntWithLocation&>(gvnt).SetUIGvntMode();
  gvnt.ui_actions.Location(GvntLocationMode::Completed);
  CloseSelf();
}

}  // namespace game
