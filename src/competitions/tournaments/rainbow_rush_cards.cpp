#include "competitions/tournaments/rainbow_rush_cards.h"

#include "common/g.h"
#include "common/l.h"
#include "common/object_tree.h"
#include "common/platform.h"
#include "competitions/tmnt_windows.h"
#include "competitions/tournaments/tmnt_ref.h"
#include "competitions/tournaments/ui_tmnt_avatar.h"
#include "engine/motion/animator.h"
#include "match3/mode/start/ui_m3_level_description.h"
#include "match3/session/game_session.h"
#include "save/game_data.h"
#include "ui/ui_extensions.h"

namespace game {
namespace {

std::function<void()> SetupAgain(UIM3LevelDescription& window) {
  return [window = Ref(&window)] {
    if (window) RainbowRushCards(*window).Setup();
  };
}

}  // namespace

RainbowRushCards::RainbowRushCards(UIM3LevelDescription& window)
    : window(window), start(window, "card_rainbow_rush_start"), top(window, "card_rainbow_rush_top") {}

bool RainbowRushCards::Setup() {
  start.Show(false);
  top.Show(false);
  auto* const rush = window.IsRetry() || !window.game ? nullptr : window.game->FindAttachableTmnt<TmntRainbowRush>();
  if (!rush || rush->IsCompleted()) return false;
  if (rush->IsStarted())
    ShowTop(*rush);
  else
    ShowStart(*rush);
  return true;
}

void RainbowRushCards::ShowStart(TmntRainbowRush& rush) const {
  const TmntRef held(rush);
  start.Show(true);
  start.Part("list").SetActive(false);
  start.Part("progressbar").SetActive(false);
  start.ShowStartButton(true);
  start.ShowTimer([held] { return held->RainbowRushSecondsLeft(); });
  start.OnClickOnline([held, again = SetupAgain(window)] { UITmntRainbowRushStartEvent::Open(*held, again, false); });
}

void RainbowRushCards::ShowTop(TmntRainbowRush& rush) const {
  const TmntRef held(rush);
  top.Show(true);
  top.Part("start_btn").SetActive(false);
  top.Part("progressbar").SetActive(false);
  top.Part("list/bubble_01/plate/no_internet").SetActive(Platform::InternetIsTurnedOff());
  top.ShowTimer([held] { return held->RainbowRushSecondsLeft(); }, L::T("Завершено"));
  top.OnClick([held, again = SetupAgain(window)] { UITmntRainbowRush::Open(*held, {}, again, false); });
  rush.SaveProgress();
  ShowTinyRating(rush);
  rush.UpdateRating(
      [held, window = Ref(&window)] {
        if (window) RainbowRushCards(*window).ShowTinyRating(*held);
      },
      {}, false);
}

void RainbowRushCards::ShowTinyRating(TmntRainbowRush& rush) const {
  const auto rows = rush.GetTinyRating();
  const auto place = [&rows](std::size_t row) {
    return Place{rows[row].item.player_id, rows[row].place, rows[row].item.score};
  };
  FillPlaces(place(0), place(1));
}

void RainbowRushCards::FillPlaces(const Place& first, const Place& second) const {
  FillPlace(top.Part("list/bubble_01/plate"), first);
  FillPlace(top.Part("list/bubble_02/plate"), second);
  top.Part("list/line").SetActive(second.place > 2);  // others are between the two
}

void RainbowRushCards::FillPlace(SceneObject& plate, const Place& place) const {
  const bool is_own = place.player_id == G::self->game_data->PLAYER_ID();
  SceneObject& counter = GetChild(plate, "rainbow_counter/plate");
  for (SceneObject* parent : {&plate, &counter}) {
    GetChild(*parent, "plate_01").SetActive(!is_own);
    GetChild(*parent, "plate_02").SetActive(is_own);
  }
  for (const char* text : {"plate_01/text", "plate_02/text"})
    UIExtensions::ChildText(counter, text, std::to_string(place.score));
  SceneObject& numbers = GetChild(plate, "numbers");
  GetChild(numbers, "01").SetActive(place.place == 1);
  GetChild(numbers, "others").SetActive(place.place != 1 && !is_own);
  GetChild(numbers, "you").SetActive(place.place != 1 && is_own);
  for (const char* text : {"01/text", "others/text", "you/text"})
    UIExtensions::ChildText(numbers, text, std::to_string(place.place));

  SceneObject& avatar = GetChild(plate, "avatar");
  for (const char* look : {"plate_gold", "plate_leader", "plate"}) GetChild(avatar, look).SetActive(false);
  GetChild(avatar, "plate_indicator").SetActive(true);
  GetChild<Animator>(avatar, "plate_indicator/loading_indicator").Play("opened");
  if (place.player_id != 0) UITmntAvatar::Show(avatar, place.player_id, window);
}

}  // namespace game
