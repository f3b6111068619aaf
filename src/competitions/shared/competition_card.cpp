#include "competitions/shared/competition_card.h"

#include "common/l.h"
#include "common/object_tree.h"
#include "common/platform.h"
#include "match3/mode/start/level_start_window.h"
#include "ui/players/avatar_layouts.h"
#include "ui/ui_extensions.h"
#include "ui/widgets/timer_view.h"

namespace game {
namespace {

const char* NumberOf(const CompetitionCard::Place& one) {
  static constexpr const char* PLATES[] = {"", "01", "02", "03"};
  if (one.place < std::size(PLATES)) return PLATES[one.place];
  return one.is_player ? "04" : "others";
}

void FillPlate(SceneObject& plate, const CompetitionCard::Place& one) {
  for (const char* parent : {"", "counter/plate/"}) {
    GetChild(plate, parent + std::string("plate_01")).SetActive(!one.is_player);
    GetChild(plate, parent + std::string("plate_02")).SetActive(one.is_player);
  }
  for (const char* text : {"plate_01/text", "plate_02/text"})
    UIExtensions::ChildText(GetChild(plate, "counter/plate"), text, one.score);
  SceneObject &numbers = GetChild(plate, "numbers"), &avatar = GetChild(plate, "avatar");
  SetActiveAllChildren(numbers, false);
  avatar.SetActive(one.place != 0);
  if (one.place == 0) return;
  SceneObject& number = GetChild(numbers, NumberOf(one));
  number.SetActive(true);
  UIExtensions::ChildText(number, "text", std::to_string(one.place));
  plate.GetOrAdd<AvatarLayouts>().Draw(one.avatar, one.frame, avatar);
}

}  // namespace

CompetitionCard::CompetitionCard(LevelStartWindow& window, std::string_view name)
    : root(window.GetChild("card_left/" + std::string(name))) {}

SceneObject& CompetitionCard::Part(std::string_view path) const {
  return GetChild(root, "card_anim/card/" + std::string(path));
}

void CompetitionCard::Show(bool show) const {
  if (show)
    UIExtensions::SetActiveWithAnimation(root, true);
  else
    root.SetActive(false);
}

void CompetitionCard::ShowTimer(std::function<std::uint32_t()> seconds_left, std::string end_text) const {
  TimerView& timer = AddComponentOnce<TimerView>(Part("text_timer"));
  timer.format = TimerView::Format::Interval;
  timer.end_time_text = std::move(end_text);
  timer.on_time_run_out = [card = Ref(&root), stays = !timer.end_time_text.empty()] {
    if (card && !stays) card->SetActive(false);
  };
  timer.Init(std::move(seconds_left));
}

void CompetitionCard::ShowStartButton(bool show) const {
  SceneObject& button = Part("start_btn");
  button.SetActive(show);
  UIExtensions::ChildText(button, "image/text", L::T("Начать"));
}

void CompetitionCard::ShowPlaces(const std::vector<Place>& places) const {
  const char* const bubbles[] = {"list/bubble_01", "list/bubble_02"};
  for (std::size_t i = 0; i < std::size(bubbles); ++i) {
    SceneObject& bubble = Part(bubbles[i]);
    bubble.SetActive(i < places.size());
    if (i < places.size()) FillPlate(GetChild(bubble, "plate"), places[i]);
  }
  Part("list/line").SetActive(places.size() > 1 && places[1].place > 2);  // others are between the two
}

void CompetitionCard::OnClick(std::function<void()> action) const {
  UI::MakeButton(Part("start_btn"), action);
  UI::MakeButton(GetChild(root, "card_anim/card"), std::move(action));
}

void CompetitionCard::OnClickOnline(std::function<void()> action) const {
  OnClick([action = std::move(action), button = &Part("start_btn"), face = &GetChild(root, "card_anim/card")] {
    if (!Platform::InternetIsTurnedOff()) return action();
    UIExtensions::ShowInfoFText(button->IsActiveSelf() ? *button : *face, L::T("Нет подключения к интернету"));
  });
}

}  // namespace game
