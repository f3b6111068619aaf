#include "testing/visits/sweep.h"

#include <cstdio>

#include "core/text/format.h"
#include "engine/base/random.h"
#include "engine/canvas/button.h"
#include "records/match3/levels.h"
#include "save/asked_records.h"
#include "testing/visits/content_changes.h"
#include "testing/visits/reach.h"
#include "testing/visits/visits.h"

namespace game {
namespace {

constexpr const char* kNothing = "nothing";  // to know what is wrong without any change

void OpenVisit(PlayedGame& game, const GameState& visit) {
  if (visit.lead) visit.lead(game);
  game.Step(2);
}

void LookAround(PlayedGame& game) {
  Random random(0);
  for (int taps = 0; taps < 4; ++taps) {
    const auto controls = ControlsInReach();
    if (!controls.empty())
      game.Tap(Harness::ScreenPoint(controls[std::size_t(random.Range(0, int(controls.size())))]->Owner()));
    game.Step(1.5f);
  }
}

// A start never takes what the player has won.
void StartAgain(PlayedGame& game) {
  const auto coins = game.Has(EnumStock::MONEY), stars = game.Has(EnumStock::M3_STAR);
  const int level = game.level();
  game.Restart();
  FindTheWayHome(game);
  game.Require(game.Has(EnumStock::MONEY) >= coins, "A start has cost the player coins");
  game.Require(game.Has(EnumStock::M3_STAR) >= stars, "A start has cost the player stars");
  game.Require(game.level() >= level, "A start has cost the player levels");
}

// The change may have taken the way to the visit, but never the way home.
void PlayOn(PlayedGame& game, const GameState& visit) {
  StartAgain(game);
  try {
    OpenVisit(game, visit);
  } catch (const std::exception&) {
  }
  LookAround(game);
  FindTheWayHome(game);
  if (IsTheEnd(game)) return;
  game.WinLevel();
  FindTheWayHome(game);
  StartAgain(game);
}

// Uses is indexed by the records' places in the configuration.
struct Uses {
  std::atomic<bool> of[1 << 16];
};

void NoteUses(const GameState& visit, Uses& uses) {
  on_record_asked = [&](std::int32_t index) { uses.of[index] = true; };
  PlayedGame game(visit);
  OpenVisit(game, visit);
}

}  // namespace

// Records that every player's house asks for are changed there alone. Levels are left out: a broken one costs only
// itself, and nobody gets past it.
void Sweep::Run(const std::vector<GameState>& visits, std::size_t most_changes, int at_once) {
  const GameState house = FindVisit("whole_house");
  const SharedByCopies<Uses> houses_uses;
  InACopy([&] { NoteUses(house, *houses_uses); }, std::bind_front(&Sweep::Tell, this, house.name));
  const auto run = [&](const GameState& visit) {
    const SharedByCopies<Uses> uses;
    InACopy([&] { NoteUses(visit, *uses); }, std::bind_front(&Sweep::Tell, this, visit.name));
    PlayedGame game(visit);
    std::vector<std::string> changes;
    Configs& content = *G::self->conf;
    for (std::int32_t i = 0; i < content.Count(); ++i)
      if (uses->of[i] && (!houses_uses->of[i] || visit.name == house.name) &&
          !content.Find<M3ConfLevel>(content.Item(i).id))
        std::ranges::move(ChangesOf(content, *content.At(i)), std::back_inserter(changes));
    Try(game, visit, kNothing);
    const std::size_t all = changes.size(), tried = std::min(most_changes, all);
    const std::size_t first = std::hash<std::string>()(visit.name + seed_);
    for (std::size_t n = 0; n < tried; ++n) Try(game, visit, changes[(n * all + first % all) / tried]);
  };
  InCopies(visits.size(), at_once, [&](std::size_t i) {
    InACopy([&] { run(visits[i]); }, std::bind_front(&Sweep::Tell, this, visits[i].name));
  });
}

void Sweep::Run(const GameState& visit, const std::vector<std::string>& changes) {
  PlayedGame game(visit);
  for (const std::string& change : changes) Try(game, visit, change);
}

void Sweep::Try(PlayedGame& game, const GameState& visit, const std::string& change) {
  ++notes_->changes;
  const std::string name = Format("{0} '{1}'", {visit.name, change});
  const KeptFolder kept(game.folder);
  InACopy([&] { Play(game, visit, change); }, std::bind_front(&Sweep::Tell, this, name));
  kept.Restore();
  const auto play_once_there = [&] {
    OpenVisit(game, visit);
    Play(game, visit, change);
  };
  InACopy(play_once_there, std::bind_front(&Sweep::Tell, this, name + " for who has been there"));
  kept.Restore();
}

void Sweep::Tell(const std::string& name, const std::string& fault) {
  ++notes_->faults;
  std::printf("%s: %s\n", name.c_str(), fault.c_str());
}

void Sweep::Play(PlayedGame& game, const GameState& visit, const std::string& change) {
  if (change != kNothing) Release(change, game.folder);
  std::string fault;
  try {
    PlayOn(game, visit);
  } catch (const std::exception& error) {
    fault = error.what();
  }
  for (const LogEvent* error : game.UnexpectedErrors()) {
    std::string text = error->text.substr(0, 300);
    std::ranges::replace(text, '\n', ' ');
    if (fault.empty())
      std::printf("  %s '%s' is told to the maker: %s\n", visit.name.c_str(), change.c_str(), text.c_str());
    else
      fault += "; " + text;
  }
  if (!fault.empty()) throw Error(fault);
}

}  // namespace game
