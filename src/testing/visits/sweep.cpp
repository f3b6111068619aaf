#include "testing/visits/sweep.h"

#include <cstdio>
#include <map>
#include <utility>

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
#include "ui/ui.h"
#include "ui/windows/window_class.h"

namespace game {
namespace {

constexpr const char* NOTHING = "nothing";    // no change
constexpr const char* LATER = " later";       // it comes to a player who has been there
constexpr std::string_view FAILS = " fails";  // a window has lost its layout

void LetFail(const std::string& window) {
  UI::GetClassMeta(WindowClass::Named(window)).prefab = "kit/heading";
}

void OpenVisit(PlayedGame& game, const GameState& visit) {
  if (visit.lead) visit.lead(game);
  game.Step(2);
}

// The way there may be gone.
void TryToOpenVisit(PlayedGame& game, const GameState& visit, Sights& sights) {
  try {
    OpenVisit(game, visit);
  } catch (const std::exception& error) {
    if (sights.told.empty()) sights.told = error.what();
  }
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

std::map<std::uint32_t, std::int64_t> StockOf(PlayedGame& game) {
  std::map<std::uint32_t, std::int64_t> stock;
  game.inventory().ForeachItem([&](std::uint32_t id, std::int64_t amount) {
    stock[id] += amount;
    return false;
  });
  return stock;
}

// A start never takes what the player has won, except for what an event ends with.
void StartAgain(PlayedGame& game, Sights& sights, std::int64_t seconds_away = 0) {
  std::string& name = G::self->player_profile->name;
  if (name.empty()) name = "42";  // clubs let nobody go without one
  const auto coins = game.Has(EnumStock::MONEY), stars = game.Has(EnumStock::M3_STAR);
  const int level = game.level();
  const auto stock = StockOf(game);
  game.windows_seen.clear();
  game.Restart(seconds_away);
  FindTheWayHome(game);
  game.Require(game.Has(EnumStock::MONEY) >= coins, "A start has cost the player coins");
  game.Require(game.Has(EnumStock::M3_STAR) >= stars, "A start has cost the player stars");
  game.Require(game.level() >= level, "A start has cost the player levels");
  for (const auto& [id, amount] : StockOf(game))
    if (const auto before = stock.find(id); before != stock.end() && amount < before->second)
      sights.faults.insert(Format("a start costs the player item {0}", {id}));
}

// What a visit has done to the player on purpose: a slow clock, and no lives.
void MakeFitForALevel(PlayedGame& game) {
  engine::Scenes::Get().SetTimeScale(1);
  if (game.Has(EnumStock::M3_LIFE) == 0) game.root().player_lives->Add(1);
}

// The change may have taken the way to the visit, but never the way home.
void PlayOn(PlayedGame& game, const GameState& visit, Sights& sights) {
  StartAgain(game, sights);
  TryToOpenVisit(game, visit, sights);
  sights.NoteWindows();
  LookAround(game);
  MakeFitForALevel(game);
  FindTheWayHome(game);
  if (IsTheEnd(game)) return;
  sights.NoteIcons();
  if (!game.root().m3_levels->FindMainSequence()->IsComplete()) game.WinLevel();
  FindTheWayHome(game);
}

// SeeTheEnd starts the game again when all that has run is over, and pays.
void SeeTheEnd(PlayedGame& game, Sights& sights) {
  StartAgain(game, sights, 3 * game.DAY);
  const std::set<std::string> came_before = std::exchange(game.windows_seen, {});
  StartAgain(game, sights);
  for (const std::string& window : game.windows_seen)
    if (came_before.contains(window)) sights.faults.insert(window + " comes at every start");
}

// GoBack takes the change back. What the player had is there again.
void GoBack(PlayedGame& game, const GameState& visit, Sights& sights) {
  TakeBack(game.folder);
  StartAgain(game, sights);
  TryToOpenVisit(game, visit, sights);
  sights.NoteWindows(" when the change is taken back");
}

}  // namespace

void Sweep::Run(const std::vector<GameState>& visits, std::size_t most_trials, int at_once) {
  SweepPlan plan(visits);
  const auto in_copies = [&](const std::function<void(std::size_t)>& act) {
    InCopies(visits.size(), at_once, [&](std::size_t i) {
      InACopy([&] { act(i); }, [&](const std::string& fault) { Tell(visits[i], NOTHING, Sights::STOPS + fault); });
    });
  };
  in_copies([&](std::size_t i) { Explore(visits[i], std::bind_front(&SweepPlan::Note, &plan, i)); });
  in_copies([&](std::size_t i) {
    PlayedGame game(visits[i]);
    Usual(game, visits[i], Player::New);
    Configs content;
    LoadPacked(content);
    std::vector<SweepPlan::Trial> trials = plan.TrialsFor(i, content, seed);
    for (const std::string& window : Usual(game, visits[i], Player::New).windows)
      if (IsToFail(window)) trials.push_back({window + std::string(FAILS)});
    const auto is_refused = [](const std::string& change) { return !change.ends_with(FAILS) && !MayRelease({change}); };
    const std::size_t tried = std::min(most_trials, trials.size());
    for (std::size_t n = 0; n < tried; ++n) {
      const std::span alike = std::span(trials).subspan(n * trials.size() / tried);
      for (SweepPlan::Trial& changes : alike.first((n + 1) * trials.size() / tried - n * trials.size() / tried)) {
        std::erase_if(changes, is_refused);
        if (changes.empty()) continue;
        Try(game, visits[i], changes, Player(std::hash<std::string>()(changes[0] + seed) % 2));
        break;
      }
    }
  });
}

void Sweep::Run(const GameState& visit, const std::vector<std::string>& changes) {
  PlayedGame game(visit);
  for (std::string change : changes) {
    const bool is_later = change.ends_with(LATER);
    if (is_later) change.resize(change.size() - std::string_view(LATER).size());
    Try(game, visit, {&change, 1}, is_later ? Player::Returning : Player::New);
  }
}

void Sweep::Explore(const GameState& visit, const std::function<void(SweepPlan::Use, std::int32_t record)>& note) {
  using enum SweepPlan::Use;
  on_record_asked = std::bind_front(note, AtStart);
  PlayedGame game(visit);
  on_record_asked = std::bind_front(note, InVisit);
  OpenVisit(game, visit);
  Configs& content = *G::self->conf;
  for (std::int32_t i = 0; i < content.Count(); ++i)
    if (content.Item(i).conf) note(AtStart, i);  // some are found by their class, and not asked for
}

// IsToFail is true once for each window that the story can do without.
bool Sweep::IsToFail(const std::string& window) {
  const std::size_t place = std::hash<std::string>()(window) % std::size(notes->has_failed);
  const WindowClass* const type = WindowClass::Find(window);  // visits have some of their own
  return type && type->IsBesideTheStory() && !notes->has_failed[place].exchange(true);
}

// Usual is what the same player sees without a change.
const Sights& Sweep::Usual(PlayedGame& game, const GameState& visit, Player player) {
  const auto [usual, is_new] = usual_.try_emplace({visit.name, player});
  if (is_new) {
    usual->second = Play(game, visit, {}, player);
    Tell(visit, NOTHING, usual->second.LossAgainst(usual->second));
  }
  return usual->second;
}

// Try looks for the one that does harm, if some do.
void Sweep::Try(PlayedGame& game, const GameState& visit, Changes changes, Player player) {
  const Sights& usual = Usual(game, visit, player);
  const std::string loss = Play(game, visit, changes, player).LossAgainst(usual);
  if (!loss.empty() && changes.size() > 1) {
    Try(game, visit, changes.first(changes.size() / 2), player);
    Try(game, visit, changes.subspan(changes.size() / 2), player);
  } else {
    notes->changes += int(changes.size());
    Tell(visit, changes[0] + (player == Player::New ? "" : LATER), loss);
  }
}

void Sweep::Tell(const GameState& visit, const std::string& change, const std::string& loss) {
  if (loss.empty()) return;
  ++(loss.starts_with(Sights::STOPS) ? notes->stops : notes->losses);
  std::printf("%s: %s: '%s'\n", visit.name.c_str(), loss.c_str(), change.c_str());
}

// Play is for who comes with the release, or for who has been there before it.
Sights Sweep::Play(PlayedGame& game, const GameState& visit, Changes changes, Player player) {
  const std::filesystem::path file = folder / (visit.name + " now");
  const bool fails = !changes.empty() && changes[0].ends_with(FAILS);
  const KeptFolder kept(game.folder);
  const auto play = [&] {
    Sights sights;
    try {
      if (player == Player::Returning) OpenVisit(game, visit);
      if (fails)
        LetFail(changes[0].substr(0, changes[0].size() - FAILS.size()));
      else if (!changes.empty())
        Release({changes.begin(), changes.end()}, game.folder);
      PlayOn(game, visit, sights);
      if (!IsTheEnd(game)) player == Player::New ? SeeTheEnd(game, sights) : GoBack(game, visit, sights);
    } catch (const std::exception& error) {
      sights.stop = error.what();
    }
    if (const auto errors = game.UnexpectedErrors(); !errors.empty() && sights.told.empty())
      sights.told = errors.front()->text.substr(0, 400);
    sights.Save(file);
  };
  std::string death;
  InACopy(play, [&](const std::string& fault) { death = fault; });
  kept.Restore();
  if (!death.empty()) return {.stop = death};
  Sights sights = Sights::Load(file);
  // The visit may be about it, or has itself asked for the record to give it to the player.
  const bool is_about_it = fails || (!changes.empty() && sights.told == "Invalid config: " + RecordOf(changes[0]));
  return is_about_it && sights.stop.empty() ? Usual(game, visit, player) : sights;
}

}  // namespace game
