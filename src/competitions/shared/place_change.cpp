/*
 * Compares the row index kept in a limit with the present one and picks how to show the
 * difference: a plain scroll, the swap graph or the scroll graph. Show does the whole sequence;
 * callers that hold only some of the rows can run the same steps themselves. Both graphs are found
 * by name below the window, bound to the rows and then run by a component on the window, which
 * ticks them and stops them when it is destroyed.
 */
#include "competitions/shared/place_change.h"

#include <cstdlib>

#include "common/g.h"
#include "common/object_tree.h"
#include "engine/base/error.h"
#include "engine/canvas/canvas.h"
#include "script/runtime/task_manager.h"
#include "ui/graphs/animation_ex.h"
#include "ui/ui_extensions.h"

namespace game {
namespace {

// Plays a window's graphs for as long as there is the window.
class PlaceAnimations final : public Component {
 public:
  void Play(const AnimationEx& graph) { tasks.Add(graph.node.BuildVexaNode(graph.bindingsProvider)); }
  void Update() override { tasks.Tick(); }
  void OnDestroyed() override { tasks.Stop(); }

 private:
  ScriptTaskManager tasks;
};

AnimationEx& FindGraph(Component& window, std::string_view name) {
  for (AnimationEx* graph : GetComponentsRecursive<AnimationEx>(window.Owner()))
    if (graph->anim_name == name) return *graph;
  throw Error("The window lacks the layout competitions/place_change: " + window.Owner().Name());
}

}  // namespace

std::int32_t PlaceChange::LastSeen() const {
  // The limit holds the index plus one, so a stored 0 reads as -1, never seen, while the top row,
  // index 0, is stored as 1.
  return std::int32_t(G::self->limits->TryGetValue(last_seen)) - 1;
}

void PlaceChange::See(std::int32_t index) {
  G::self->limits->Set(last_seen, index + 1, G::time_stamp());
}

void PlaceChange::Show(const std::vector<SceneObject*>& rows, std::int32_t mine) {
  const std::int32_t before = LastSeen();
  // Must follow LastSeen, whose value it overwrites. Since it comes before the animation, a window
  // closed halfway does not play the same move again.
  See(mine);
  SceneObject& my_row = *rows.at(std::size_t(mine));
  Canvas::ForceUpdate();  // so that the rows have their places
  if (before == -1 || before == mine) return ScrollTo(my_row);
  // The kept index may lie beyond a table that has become shorter: 7 is no row among five.
  SceneObject* const old_row = before < std::ssize(rows) ? rows[std::size_t(before)] : nullptr;
  // Equal indices have already returned, so this means exactly one place: from 4 to 3 swaps, from
  // 4 to 1 scrolls.
  if (std::abs(mine - before) < 2) {
    ScrollTo(my_row);
    if (old_row) PlaySwap(*old_row, my_row);
  } else if (old_row) {
    // The graph starts from the old row, so that one has to be in sight first.
    ScrollTo(*old_row);
    PlayScroll(*old_row, my_row);
  } else {
    ScrollTo(my_row);  // the table was longer then
  }
}

void PlaceChange::ScrollTo(SceneObject& row) {
  UIExtensions::ScrollTo(list, &window, AsComponent<RectTransform>(row), UIExtensions::Axis::Vertical, 0);
}

void PlaceChange::PlaySwap(Place before, Place mine) {
  AnimationEx& swap = FindGraph(window, "swap");
  swap.SetObjectBinding("viewport", &list.View().Owner());
  swap.SetObjectBinding("player_bubble", mine);
  swap.SetObjectBinding("plate0", before);
  swap.SetObjectBinding("plate0plate", before["plate"]);
  swap.SetObjectBinding("plate1", mine);
  swap.SetObjectBinding("plate1plate", mine["plate"]);
  // Play builds its node from the graph's bindings, so they are set before it.
  AddComponentOnce<PlaceAnimations>(window.Owner()).Play(swap);
}

void PlaceChange::PlayScroll(Place before, Place mine) {
  AnimationEx& scroll = FindGraph(window, "scroll");
  scroll.SetObjectBinding("viewport", &list.View().Owner());
  scroll.SetObjectBinding("scroll_view", &list.Owner());
  scroll.SetObjectBinding("scroll_to_bubble", mine);
  scroll.SetObjectBinding("scroll_to", mine["plate"]);
  scroll.SetObjectBinding("player_plate", before);
  scroll.SetObjectBinding("player_plate_plate", before["plate"]);
  AddComponentOnce<PlaceAnimations>(window.Owner()).Play(scroll);
}

}  // namespace game
