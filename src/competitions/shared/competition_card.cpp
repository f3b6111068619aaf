/*
 * Fills a competition's card on the level start window: a timer, a start button and up to two
 * ranked players. The card holds only its root place, under which the methods look up their parts,
 * so callbacks capture places and do not depend on the card object itself.
 */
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

// The first three places have plates of their own; from the fourth on, the player gets "04" and
// anyone else "others". Place 0 does not get here, as FillPlate returns before.
const char* NumberOf(const CompetitionCard::Rank& one) {
  static constexpr const char* PLATES[] = {"", "01", "02", "03"};
  if (one.place < std::size(PLATES)) return PLATES[one.place];
  return one.is_player ? "04" : "others";
}

void FillPlate(Place plate, const CompetitionCard::Rank& one) {
  // The same pair of backgrounds exists on the plate and on its counter, and both must agree on
  // whose plate it is.
  for (const char* parent : {"", "counter/plate/"}) {
    plate[parent + std::string("plate_01")].Show(!one.is_player);
    plate[parent + std::string("plate_02")].Show(one.is_player);
  }
  for (const char* text : {"plate_01/text", "plate_02/text"}) plate["counter/plate"][text].Write(one.score);
  const Place numbers = plate["numbers"], avatar = plate["avatar"];
  SetActiveAllChildren(numbers, false);
  avatar.Show(one.place != 0);
  // Place 0 means unranked: the score stays, with neither number nor avatar.
  if (one.place == 0) return;
  const Place number = numbers[NumberOf(one)];
  number.Show();
  number["text"].Write(std::to_string(one.place));
  plate->GetOrAdd<AvatarLayouts>().Draw(one.avatar, one.frame, avatar);
}

}  // namespace

CompetitionCard::CompetitionCard(LevelStartWindow& window, std::string_view name)
    : root(window.Part("card_left/" + std::string(name))) {}

Place CompetitionCard::Part(std::string_view path) const {
  return root["card_anim/card/" + std::string(path)];
}

void CompetitionCard::Show(bool show) const {
  if (show)
    UIExtensions::SetActiveWithAnimation(root, true);
  else
    root.Hide();
}

void CompetitionCard::ShowTimer(std::function<std::uint32_t()> seconds_left, std::string end_text) const {
  TimerView& timer = AddComponentOnce<TimerView>(Part("text_timer"));
  timer.format = TimerView::Format::Interval;
  timer.end_time_text = std::move(end_text);
  // Reads end_time_text, so it has to follow the assignment above. With an end text the card stays
  // to show it; without one it disappears.
  timer.on_time_run_out = [card = root, stays = !timer.end_time_text.empty()] {
    if (card && !stays) card->SetActive(false);
  };
  timer.Init(std::move(seconds_left));
}

void CompetitionCard::ShowStartButton(bool show) const {
  const Place button = Part("start_btn");
  button.Show(show);
  button["image/text"].Write(L::T("Начать"));
}

void CompetitionCard::ShowPlaces(const std::vector<Rank>& places) const {
  const char* const bubbles[] = {"list/bubble_01", "list/bubble_02"};
  for (std::size_t i = 0; i < std::size(bubbles); ++i) {
    const Place bubble = Part(bubbles[i]);
    bubble.Show(i < places.size());
    if (i < places.size()) FillPlate(bubble["plate"], places[i]);
  }
  // With the first place and the player's fifth the line is drawn; with places 1 and 2 it is not.
  Part("list/line").Show(places.size() > 1 && places[1].place > 2);  // others are between the two
}

void CompetitionCard::OnClick(std::function<void()> action) const {
  // Copied here and moved only below, since both the button and the whole card need the action.
  Part("start_btn").OnPress(action);
  root["card_anim/card"].OnPress(std::move(action));
}

void CompetitionCard::OnClickOnline(std::function<void()> action) const {
  OnClick([action = std::move(action), button = Part("start_btn"), face = root["card_anim/card"]] {
    // Tested at each press and not when the card is set up, as the connection may change
    // meanwhile. The message appears at the button, or at the card when the button is hidden.
    if (!Platform::InternetIsTurnedOff()) return action();
    UIExtensions::ShowInfoFText(button->IsActiveSelf() ? *button : *face, L::T("Нет подключения к интернету"));
  });
}

}  // namespace game
