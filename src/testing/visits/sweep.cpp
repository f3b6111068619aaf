#include "testing/visits/sweep.h"

#include <cstdio>

#include "account/profile/player_profile.h"
#include "core/text/format.h"
#include "engine/base/random.h"
#include "engine/canvas/button.h"
#include "match3/flow/level_sequence_manager.h"
#include "progression/inventory/stock_regenerators.h"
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
  std::string& name = G::self->player_profile->name;
  if (name.empty()) name = "42";  // clubs let nobody go without one
  const auto coins = game.Has(EnumStock::MONEY), stars = game.Has(EnumStock::M3_STAR);
  const int level = game.level();
  game.Restart();
  FindTheWayHome(game);
  game.Require(game.Has(EnumStock::MONEY) >= coins, "A start has cost the player coins");
  game.Require(game.Has(EnumStock::M3_STAR) >= stars, "A start has cost the player stars");
  game.Require(game.level() >= level, "A start has cost the player levels");
}

// What a visit has done to the player on purpose: a slow clock, and no lives.
void MakeFitForALevel(PlayedGame& game) {
  engine::Scenes::Get().SetTimeScale(1);
  if (game.Has(EnumStock::M3_LIFE) == 0) game.root().player_lives->Add(1);
}

// The change may have taken the way to the visit, but never the way home.
void PlayOn(PlayedGame& game, const GameState& visit) {
  StartAgain(game);
  try {
    OpenVisit(game, visit);
  } catch (const std::exception&) {
  }
  LookAround(game);
  MakeFitForALevel(game);
  FindTheWayHome(game);
  if (IsTheEnd(game)) return;
  if (!game.root().m3_levels->FindMainSequence()->IsComplete()) game.WinLevel();
  FindTheWayHome(game);
  StartAgain(game);
}

}  // namespace

void Sweep::Run(const std::vector<GameState>& visits, std::size_t most_changes, int at_once) {
  SweepPlan plan(visits);
  const auto in_copies = [&](const std::function<void(std::size_t)>& act) {
    InCopies(visits.size(), at_once,
             [&](std::size_t i) { InACopy([&] { act(i); }, std::bind_front(&Sweep::Tell, this, visits[i].name)); });
  };
  in_copies([&](std::size_t i) { Explore(visits[i], std::bind_front(&SweepPlan::Note, &plan, i)); });
  in_copies([&](std::size_t i) {
    PlayedGame game(visits[i]);
    const std::vector<std::string> changes = plan.ChangesFor(i, *G::self->conf, seed_);
    const std::size_t tried = std::min(most_changes, changes.size());
    for (std::size_t n = 0; n < tried; ++n) Try(game, visits[i], changes[n * changes.size() / tried]);
  });
}

// Without a change there is no fault.
void Sweep::Explore(const GameState& visit, const std::function<void(SweepPlan::Use, std::int32_t record)>& note) {
  using enum SweepPlan::Use;
  on_record_asked = std::bind_front(note, AtStart);
  PlayedGame game(visit);
  on_record_asked = nullptr;
  Try(game, visit, kNothing);
  on_record_asked = std::bind_front(note, InVisit);
  OpenVisit(game, visit);
  Configs& content = *G::self->conf;
  for (std::int32_t i = 0; i < content.Count(); ++i)
    if (content.Item(i).conf) note(AtStart, i);  // some are found by their class, and not asked for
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
