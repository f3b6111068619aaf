/*
 * Keeps actors' rectangles in a plain list and tells the actors when a moving area reaches or
 * leaves them. An update that finds the area changed queries the list, sorts the hits by instance
 * id and compares them with those of the last change. Exits are told before entries, and the
 * buffers are swapped last, since both notices need the old and the new set.
 */
#include "world/camera/spatial.h"

#include <algorithm>
#include <iterator>

#include "engine/scene/scene.h"
#include "world/rendering/iso.h"

namespace game {

SharedCameraSpace::SharedCameraSpace()
    : local_to_world(Affine::Place({}, Quat::FromEuler(Iso::VIEW_ANGLES), Vec3::One())) {}

// The list outlives every world: actors of those before are gone, or come back from the pool.
void NaiveRectList2D::DoInsert(const AABB2D& entry) {
  // Registering an actor again replaces its rectangle, so a query cannot find it twice.
  std::erase_if(storage, [&](const AABB2D& known) { return !known.actor || known.actor == entry.actor; });
  storage.push_back(entry);
}

void NaiveRectList2D::DoQueryPointsInArea(Rect area, std::vector<AABB2D>& found) const {
  for (const AABB2D& entry : storage) {
    const Rect& rect = entry.rect;
    if (rect.Right() > area.x && rect.x < area.Right() && rect.Top() > area.y && rect.y < area.Top())
      found.push_back(entry);
  }
}

void SpatialChoreographer2D::Register(ISpatialActor2D& actor) {
  db->Insert({actor.GetAABB(*space), &dynamic_cast<Component&>(actor)});
}

void SpatialChoreographer2D::Update() {
  const Rect area = GetCurrentActiveArea();
  // The last area is replaced only on a change, so slow movement adds up until it passes the
  // threshold, 0.01 in length.
  if (!ActiveAreaHasChanged(area)) return;
  last_area = area;
  ActorsFindInArea(area);
  ActorsNotifyExited();
  ActorsNotifyEntered();
  ActorsSwapBuffers();
}

bool SpatialChoreographer2D::ActiveAreaHasChanged(Rect area) const {
  const Vec2 moved = area.Center() - last_area.Center();
  const Vec2 grown{area.width - last_area.width, area.height - last_area.height};
  return moved.SqrLength() > AREA_CHANGE_THRESHOLD_SQR || grown.SqrLength() > AREA_CHANGE_THRESHOLD_SQR;
}

void SpatialChoreographer2D::ActorsFindInArea(Rect area) {
  query_buf.clear();
  db->QueryArea(area, query_buf);
  curr_query_actors.clear();
  for (const AABB2D& entry : query_buf)
    if (entry.actor) curr_query_actors.push_back({entry.actor->InstanceId(), entry.actor});
  // set_difference needs both lists in the same order; the previous list was sorted here, too.
  std::sort(curr_query_actors.begin(), curr_query_actors.end());
}

void SpatialChoreographer2D::Notify(const Actors& those, const Actors& but_not, void (ISpatialActor2D::*notice)()) {
  query_actors_buf.clear();
  std::set_difference(those.begin(), those.end(), but_not.begin(), but_not.end(), std::back_inserter(query_actors_buf));
  // An actor from the last query may have been destroyed since, so its reference is tested before
  // the call.
  for (const Actor& actor : query_actors_buf)
    if (actor.component) (dynamic_cast<ISpatialActor2D&>(*actor.component).*notice)();
}

void SpatialChoreographer2D::ActorsSwapBuffers() {
  last_query_actors.clear();
  last_query_actors.swap(curr_query_actors);
}

void ProfilingStopwatch::Stop(double explicit_start_time) {
  total += Scenes::Get().clock.real_time - explicit_start_time;
  ++times;
  average = total / times;
}

}  // namespace game
