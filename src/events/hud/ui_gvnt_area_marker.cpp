/*
 * Marks the place in the current main location that a live event decorates. TryShow takes the
 * first available event that is allowed, not over and has a marker path, and asks its ui_actions
 * to open the mark over the object found there. The open mark places itself over its target,
 * leaves one picture active by name, hides it while UIFestiveDecorBuy exists, and hands a tap to
 * GvntHudIconController::Open.
 */
#include "events/hud/ui_gvnt_area_marker.h"

#include <algorithm>

#include "common/g.h"
#include "common/object_tree.h"
#include "core/log.h"
#include "engine/canvas/canvas.h"
#include "events/decor/ui_festive_decor_placement.h"
#include "events/gvnt_hub.h"
#include "events/hud/gvnt_hud_icon_controllers.h"
#include "ui/motion/ui_appear_animations.h"
#include "ui/ui.h"
#include "world/idle/game_mode_idle.h"
#include "world/locations/location.h"
#include "world/quests/world_ui_marker.h"
#include "world/scene/world_scene_context.h"

namespace game {
namespace {

std::string GetMarkerPath(const GvntBase& gvnt) {
  const auto* const house = dynamic_cast<const IGvntDecorateMansion*>(&gvnt);
  return house ? house->GetLocationMarkerPath() : std::string();
}

GvntBase* FindEvent() {
  for (GvntBase* gvnt : G::self->gvnt_hub->available)
    if (gvnt->IsAllowed() && !GvntExtensions::IsFinishedOrTimedOut(*gvnt) && !GetMarkerPath(*gvnt).empty()) return gvnt;
  return nullptr;
}

// Marks that are still loading count too, so a second TryShow before the first mark has opened
// adds no double.
bool IsMarked(const GvntBase& gvnt) {
  const auto markers = UI::FindAll<UIGvntAreaMarker>(UI::Loading | UI::Open);
  return std::ranges::any_of(markers, [&](const auto* marker) { return marker->base_gvnt == &gvnt; });
}

SceneObject* FindTarget(Location& location, const std::string& path) {
  SceneObject* const target = location.FindObject(path);
  if (!target) Log::Error("Couldn't find UIGvntAreaMarker target " + path);
  return target;
}

}  // namespace

void UIGvntAreaMarker::TryShow() {
  const GvntBase* const gvnt = FindEvent();
  Location* const location = GameModeIdle::world_env().current_location();
  if (!gvnt || IsMarked(*gvnt) || !location || !location->IsMain()) return;
  SceneObject* const target = FindTarget(*location, WorldUIMarker::PathToInstance(GetMarkerPath(*gvnt)));
  // A lesson that is still running is enough for the mark to be opened, but ShowGvnt ignores taps
  // until it is over.
  const bool is_taught = GvntExtensions::IsTutorialComplete(*gvnt) || GvntExtensions::IsTutorialActive(*gvnt);
  if (target && gvnt->progress().HasSeenIntro() && is_taught) gvnt->ui_actions.LocationMarker(*target);
}

void UIGvntAreaMarker::Hide() {
  for (UIGvntAreaMarker* marker : UI::FindAll<UIGvntAreaMarker>()) marker->CloseSelf();
}

void UIGvntAreaMarker::Hide(const GvntBase& gvnt) {
  for (UIGvntAreaMarker* marker : UI::FindAll<UIGvntAreaMarker>())
    if (marker->base_gvnt->info.id == gvnt.info.id) marker->CloseSelf();
}

void UIGvntAreaMarker::SafeStart() {
  WorldUIMarker::PutOver(target.Get(), 0, *this);
  Part("quest_mark_anim/quest_mark_btn").OnPress([this] { ShowGvnt(); });
  img_root = Part("quest_mark_anim/quest_mark_btn/image");
  const std::string& strid = base_gvnt->base_config.strid;
  std::string own_icon = base_gvnt->ui_paths.area_marker_icon;
  // A strid "a/b" gives "b_quest_mark". Without a slash, npos + 1 wraps to 0 and the whole strid
  // is used.
  if (own_icon.empty()) own_icon = strid.substr(strid.rfind('/') + 1) + "_quest_mark";
  for (int i = 0; i < img_root->ChildCount(); ++i) img_root->Child(i).SetActive(img_root->Child(i).Name() == own_icon);
}

// The marker would cover the place where a piece is being put.
void UIGvntAreaMarker::SafeUpdate() {
  img_root->SetActive(!UI::Exists<UIFestiveDecorBuy>());
}

void UIGvntAreaMarker::ShowGvnt() const {
  // Looked up anew by type at each tap, so an event that is no longer available is not opened.
  GvntBase* const gvnt = base_gvnt->hub.FindAvailable(base_gvnt->info.type);
  if (!gvnt || GvntExtensions::IsTutorialActive(*gvnt) || G::self->idle_mode->IsInEventCutscene()) return;
  GvntHudIconController::Open(*gvnt);
}

}  // namespace game
