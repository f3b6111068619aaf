/*
 * Puts the marathon's chain of wins on two cards, one in the level start window and one shown
 * after a won level. Each entry point first looks for a marathon, through the window's game or
 * through the session, and leaves its card hidden if there is none. The start card opens the
 * marathon's window when pressed, while the victory card runs whatever its caller passed in.
 * Nothing is kept between calls: the numbers are read from the tournament each time.
 */
#include "competitions/tournaments/bakery_marathon_cards.h"

#include <array>
#include <string>

#include "common/g.h"
#include "common/game_loop.h"
#include "common/l.h"
#include "competitions/competition_windows.h"
#include "competitions/tournaments/tmnt_hub.h"
#include "competitions/tournaments/tmnt_ref.h"
#include "match3/mode/start/level_start_window.h"
#include "match3/session/game_session.h"
#include "ui/ui_extensions.h"

namespace game {
namespace {

using NamesByDifficulty = std::array<const char*, 3>;  // normal, hard, very hard

// Leaves exactly one of the named objects visible and returns it, so the caller can write into the
// variant that is on show.
SceneObject& ShowByDifficulty(Place parent, const NamesByDifficulty& names, M3LevelOfDifficulty difficulty) {
  // The comparison with Hard turns into 0 or 1, so normal picks index 0, hard 1 and very hard 2.
  const std::size_t shown = difficulty == M3LevelOfDifficulty::VeryHard ? 2 : difficulty == M3LevelOfDifficulty::Hard;
  // All are hidden before one is shown because a name may occur twice. Hiding the others while
  // showing one would, for hard, switch bkg_light_hard off again at index 2.
  for (const char* name : names) parent[name].Hide();
  const Place object = parent[names[shown]];
  object.Show();
  return object;
}

void FillVictory(Place anchor, const TmntBakeryMarathon& marathon, M3LevelOfDifficulty difficulty) {
  const Place card = anchor["card_anim/card03"];
  const Place counters = card["cake_counter_conteiner"];
  ShowByDifficulty(anchor["card_anim/ribbons"], {"ribbon_01", "ribbon_02", "ribbon_03"}, difficulty);
  ShowByDifficulty(card, {"icon_01", "icon_02", "icon_03"}, difficulty);
  ShowByDifficulty(counters, {"bkg_light", "bkg_light_hard", "bkg_light_hard"}, difficulty);
  const Place caption = ShowByDifficulty(card, {"bottom_text", "bottom_text_hard", "bottom_text_veryhard"}, difficulty);
  const Place counter =
      ShowByDifficulty(counters, {"counter_text", "counter_text_hard", "counter_text_veryhard"}, difficulty);

  // Equality counts as a record: a streak of 5 with a best score of 5 gets the record caption and
  // the effect, a streak of 4 does not.
  const bool is_record = marathon.GetWinStreak() >= marathon.GetBestScore();
  caption.Write(is_record ? L::T("Новый рекорд") : L::T("Цепочка побед"));
  counter.Write(std::to_string(marathon.GetWinStreak()));
  card["new_record_vfx"].Show(is_record);
}

}  // namespace

void BakeryMarathonCards::Setup(LevelStartWindow& window) {
  const Place root = window.Part("cards_right_layout/card_bakery_marathon_anchor");
  // Hidden before the search, so the early return leaves no empty card in the column.
  root.Hide();
  const auto* const marathon = window.game->FindAttachableTmnt<TmntBakeryMarathon>();
  if (!marathon) return;
  UIExtensions::SetActiveWithAnimation(root, true);
  // These faces are looked up with Find because a layout may lack them; card04 is the one used
  // here.
  for (const char* face : {"card_anim/card01", "card_anim/card02"})
    if (const Place other = root.Find(face)) other.Hide();
  const Place face = root["card_anim/card04"];
  const std::int64_t streak = marathon->GetWinStreak();
  face["counter_text"].Write(std::to_string(streak));
  face["bottom_text"].Write(marathon->GetBestScore() < streak ? L::T("Новый рекорд") : L::T("Цепочка побед"));
  // The press comes long after this function has returned, so the handler holds references instead
  // of the local pointer and checks the window before dismissing it. Presses outside StoryManaged
  // mode do nothing.
  face.OnPress([window = Ref(&window), marathon = TmntRef(*marathon)] {
    if (G::self->game_loop->current_mode() != GameMode::StoryManaged) return;
    if (window) window->Dismiss();
    OpenTmntBakeryMarathon(*marathon);
  });
}

bool BakeryMarathonCards::ShowVictory(Place anchor, const M3GameSession& session, std::function<void()> on_press) {
  const auto* const marathon = TmntExtensions::FindCounting<TmntBakeryMarathon>(session);
  // The anchor is visible exactly when a marathon was found, which is also what the function
  // returns. Without one, on_press is dropped.
  anchor.Show(marathon);
  if (!marathon) return false;
  FillVictory(anchor, *marathon, session.GetDifficulty());
  anchor["card_anim/card03"].OnPress(std::move(on_press));
  return true;
}

}  // namespace game
