// The map of the serial's window: its rails and steps are drawn in the layout, and filled from the configuration.
#include <algorithm>

#include "common/object_tree.h"
#include "core/text/format.h"
#include "minievents/serial/ui_mesa_serial.h"
#include "ui/place.h"

namespace game {

void UIMesaSerial::InitBackground() {
  map_scroll.scroll = &Part("content/scroll_view_train").As<ScrollView>();
  content_train = &map_scroll.scroll->content->Owner();
  const Place background = content_train["background"];
  // An empty or unknown theme name leaves the background as the layout has it. Only a theme that
  // was found turns its siblings off.
  const std::string& name = gameplay().gameplay_props.background_theme();
  const Place theme = name.empty() ? nullptr : background.Find(name);
  if (!theme) return;
  SetActiveAllChildren(background, false);
  theme.Show();
}

void UIMesaSerial::InitSteps() {
  const Place places = content_train["rails/placeholders"];
  // Places are taken in the order of their numbers, not of the children. The child count bounds
  // the search, so the numbers should run from 01 without gaps.
  for (int k = 1; k <= places->ChildCount(); ++k)
    if (const Place place = places.Find(Format("placeholder_{0:00}", {k}))) steps_placeholders.push_back(place);
  const Place rails = content_train["rails/curves"];
  std::vector<VisualPath*> curves;
  // Curve k leads from place k to the next, so "1to2" is the first in the list and carries the
  // train from progress 0 to 1.
  for (int k = 1; k <= rails->ChildCount(); ++k)
    if (auto* curve = game::FindChild<VisualPath>(rails, Format("{0}to{1}", {k, k + 1}))) curves.push_back(curve);

  const Place plain = content_train["steps/01"], station = content_train["steps/02"];
  // The two templates are hidden and stay so; each clone is turned on by itself below.
  plain.Hide();
  station.Hide();
  const std::int32_t progress = GetInitialProgress();
  // There is one more place than there are rewards, as the start comes first. With a maximum of 3,
  // s goes 0, 1, 2, 3 and the step's index in the configuration is s - 1, that is -1 for the start
  // and then 0, 1, 2.
  for (std::int32_t s = 0; s <= gameplay().GetProgressMax(); ++s) {
    const std::int32_t number = SerialStep::FindStation(gameplay(), s - 1);
    SceneObject& object = CloneTpl(number < 0 ? plain : station);
    object.transform.SetPosition(PlaceOf(s).transform.Position());
    object.SetName(Format("step_{0:00}", {s}));
    object.SetActive(true);
    steps.emplace_back(object, s - 1, gameplay(), number < 0 ? nullptr : AddFlag(number, object), lent_layouts.Adder());
    // The start has no step in the configuration, hence the test of s. A step whose milestone or
    // failure still waits in the queue is drawn as not yet over, or the replay would have nothing
    // left to show.
    const bool is_over = s > 0 && (gameplay().IsStepComplete(s - 1) || gameplay().IsStepFailed(s - 1));
    steps.back().UpdateState(progress, is_over && !IsStillToBeShown(s - 1));
  }

  const Place marker = content_train["cont"];
  // The curves are moved into the train and can't be used here afterwards.
  train.Init(*this, marker, std::move(curves));
  train.PlaceAt(PlaceOf(progress), progress);
  marker.OnQuietPress([this] { ShowIntro(); });
}

// PlaceOf lets the steps that a longer way has more of stand at its end.
SceneObject& UIMesaSerial::PlaceOf(std::int32_t progress) const {
  // With 10 places, a progress of 12 gives index 9, the last. At least one place must exist: for
  // an empty list size() - 1 wraps round and at throws.
  return *steps_placeholders.at(std::min(std::size_t(progress), steps_placeholders.size() - 1));
}

// The flags lie in a scroll layer of their own, so each is moved to where its step stands. Station
// 0 has the flag "01". A station without a flag gets null, which the step has to accept.
SceneObject* UIMesaSerial::AddFlag(std::int32_t station, const SceneObject& place) {
  const Place flags = Part("content/scroll_view_sheeps/viewport/content/sheeps");
  const Place flag = flags.Find(Format("{0:00}", {station + 1}));
  if (flag) flag->transform.SetPosition(place.transform.Position());
  return flag;
}

std::int32_t UIMesaSerial::GetInitialProgress() const {
  const auto changes = serial->hub.ui_events.SelectAll<MesaUIEventProgressChanged>(*serial);
  // The train starts where the first queued change began. For rides from 2 to 3 and from 3 to 4
  // that is 2, even though the current progress is 4.
  return changes.empty() ? gameplay().GetProgressCurrent() : changes.front()->progress_was();
}

std::int32_t UIMesaSerial::GetInitialScrollProgress() const {
  const auto changes = serial->hub.ui_events.SelectAll<MesaUIEventProgressChanged>(*serial);
  // A ride from 3 to 5 and a rollback from 5 to 3 both open the map at 5; AnimateStepProgress then
  // scrolls to the place where the train ends.
  return changes.empty() ? gameplay().GetProgressCurrent()
                         : std::max(changes.front()->progress_was(), changes.front()->progress_now());
}

// The step is an index in the configuration, as in the events, and so one less than its index in
// steps.
bool UIMesaSerial::IsStillToBeShown(std::int32_t step) const {
  const auto& queue = serial->hub.ui_events;
  return std::ranges::any_of(queue.SelectAll<MesaUIEventMilestoneReached>(*serial),
                             [step](const auto& uie) { return uie->milestone_index() == step; }) ||
         std::ranges::any_of(queue.SelectAll<MesaUIEventStepFailed>(*serial),
                             [step](const auto& uie) { return uie->step_index() == step; });
}

Task<void> UIMesaSerial::InitScrollWhenDrawn() {
  // InitScroll measures the rectangles of the last step and of the content, so the layout gets a
  // frame to settle first.
  co_await NextFrame{};
  InitScroll();
}

void UIMesaSerial::InitScroll() {
  std::vector<ScrollView*> layers;
  // A layer that the layout lacks is skipped.
  for (const char* name : {"clouds", "grass", "bushes", "hills_01", "hills_02", "sheeps"})
    if (auto* layer = game::FindChild<ScrollView>(Owner(), std::string("content/scroll_view_") + name))
      layers.push_back(layer);
  const RectTransform& last = AsComponent<RectTransform>(steps.back().station_or_step());
  const RectTransform& content = *map_scroll.scroll->content;
  // The map's length runs from the content's left edge to the right edge of the last step,
  // whatever the layout's own width. The edge goes through world space because the step has
  // another parent: if it lies at 1300 in the content, whose rectangle starts at -500, the length
  // is 1800.
  const Vec3 right = last.Owner().transform.PointToWorld({last.LocalRect().Right(), 0, 0});
  map_scroll.Init(*map_scroll.scroll, std::move(layers),
                  content.Owner().transform.PointToLocal(right).x - content.LocalRect().x);
  map_scroll.SetScrollPos(map_scroll.Centred(PlaceOf(GetInitialScrollProgress())));
}

}  // namespace game
