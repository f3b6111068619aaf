// Plays every level of the main sequence many times, by always taking the best hint and by taking any move there is:
// players are somewhere between the two. HOUSE_LEVEL_GAMES sets how many games, HOUSE_LEVEL the number of the only
// level to play.
#include <gtest/gtest.h>

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <random>
#include <set>

#include "app/script_bindings.h"
#include "assets/files/ext_files.h"
#include "content/scripts/scripts.h"
#include "match3/nodes/vexa_hooks.h"
#include "match3/session/m3_conf_repo.h"
#include "match3/sim/rules/match_hinter.h"
#include "match3/sim/setup/creator.h"
#include "match3/sim/sim.h"
#include "records/match3/sequences.h"
#include "save/configs.h"
#include "script/modules/environment.h"

namespace game {
namespace {

class Player {
 public:
  Player(const M3IConfRepo& repo, const M3ConfLevel& level, std::int32_t seed, bool thinks)
      : thinks_(thinks),
        chance_(static_cast<std::uint32_t>(seed)),
        m3_(M3Creator::CreateM3(seed, repo, level, hooks_, {})) {
    m3_->OnEvent.Add([this](M3Event event) { stuck_ |= event == M3Event::LoseByShuffle; });
    m3_->field->StartTrackingGoals();
  }

  // The moves it takes to win.
  int Play() {
    while (Settle() && !m3_->is_win && !stuck_ && m3_->turns_left() > 0 && MakeMove()) {
    }
    return m3_->is_win ? m3_->conf_level.turns_limit - m3_->turns_left() : NEVER;
  }

  static constexpr int MOST_MOVES = 80, NEVER = 999;

 private:
  bool Settle() {
    for (int rest = 0, ticks = 0; rest < 4; ++ticks) {
      if (ticks > 5000) return false;
      if (m3_->wait_field_switch && m3_->IsIdle(true, true)) m3_->TryFinishSwitchToNextZoneOrField();
      m3_->Tick();
      rest = m3_->IsIdle(true, true) && !m3_->wait_field_switch ? rest + 1 : 0;
    }
    return true;
  }

  bool MakeMove() {
    M3Hint best, hint;
    std::uint32_t moves = 0;
    for (auto it = m3_->GetActiveZoneCellsIterator(); it.Next();) {
      if (!hinter_.MatchHint(*m3_, it.item->pos, hint)) continue;
      if (thinks_ ? hint.weight <= best.weight : chance_() % ++moves != 0) continue;
      hint.CopyTo(best);
      best.direction = hint.direction;
    }
    if (!best.IsValid()) return false;
    return best.direction == M3HintDirection::SELF ? m3_->TryActivateAt(best.start_pos)
                                                   : m3_->TrySwap(best.start_pos, best.dest_pos());
  }

  bool thinks_;
  std::mt19937 chance_;
  M3VexaHooks hooks_{ScriptEnvironment::Interpreter(), {}};
  std::unique_ptr<M3Sim> m3_;
  M3MatchHinter hinter_;
  bool stuck_ = false;
};

// How many moves each game took, the shortest first.
struct Result {
  int Won(int limit) const {
    return static_cast<int>((std::ranges::upper_bound(moves, limit) - moves.begin()) * 100 / std::ssize(moves));
  }
  int Needed(std::size_t percent) const { return moves[(moves.size() - 1) * percent / 100]; }

  std::vector<int> moves;
};

Result PlayMany(const M3IConfRepo& repo, const M3ConfLevel& level, int games, bool thinks) {
  Result result;
  for (int seed = 1; seed <= games; ++seed) result.moves.push_back(Player(repo, level, seed, thinks).Play());
  std::ranges::sort(result.moves);
  return result;
}

int Number(const char* variable, int otherwise) {
  const char* text = std::getenv(variable);
  return text ? std::atoi(text) : otherwise;
}

TEST(Levels, AreWonByTakingHints) {
  ScriptEnvironment::bindings = std::make_unique<VEXA_Bindings>();
  ScriptEnvironment::open_file = [](const std::string& path) { return ExtFiles::GetStream(path); };
  Configs configs;
  ConfigsExtensions::Load(configs);
  const M3ConfRepo repo(configs);
  const int games = Number("HOUSE_LEVEL_GAMES", 10), only = Number("HOUSE_LEVEL", 0);
  int number = 0;
  for (const ConfM3LevelSequenceEntry& entry : configs.Get<ProtoLevelSequence>("@m3/sequences/main").levels) {
    if (++number != only && only != 0) continue;
    M3ConfLevel level = configs.Get<M3ConfLevel>(entry.level);
    const int limit = std::exchange(level.turns_limit, Player::MOST_MOVES);
    const Result thinking = PlayMany(repo, level, games, true), careless = PlayMany(repo, level, games, false);
    std::printf("%s: %d moves, won by %3d%%, carelessly %3d%%; 60%% need %d, 80%% %d, 90%% %d, 95%% %d\n",
                level.strid.c_str(), limit, thinking.Won(limit), careless.Won(limit), thinking.Needed(60),
                thinking.Needed(80), thinking.Needed(90), thinking.Needed(95));
    EXPECT_GE(thinking.Won(limit), 33) << level.strid << " is too hard";
  }
}

// Calls back with every script function that a record names.
template <class Found>
void ForEachScript(RecordView record, const std::string& place, Found& found) {
  for (const Field& field : *record.table) {
    if (!field.record) continue;
    const void* at = field.in(record.at);
    const ListOps::Span items = field.list ? field.list->span(at) : ListOps::Span{static_cast<const char*>(at), 1};
    for (std::size_t i = 0; i < items.count; ++i) {
      const void* item = items.first + (field.list ? i * field.list->stride : 0);
      const std::string name = place + "." + std::string(field.name);
      if (field.record == &ConfVEXA::TABLE)
        found(*static_cast<const ConfVEXA*>(item), name);
      else if (field.kind == FieldKind::RECORD)
        ForEachScript({*field.record, item}, name, found);
      else if (const BaseMetaStruct* held = static_cast<const PolyRecord*>(item)->record())
        ForEachScript(*held, name, found);
    }
  }
}

TEST(Configuration, NamesScriptsThatExist) {
  std::set<std::pair<std::uint32_t, std::uint32_t>> functions;
  for (const vexa::Module& module : content::Scripts())
    for (const vexa::Module::Func& function : module.functions)
      functions.emplace(module.Id(), HashedName::Hash(function.name));
  Configs configs;
  ConfigsExtensions::Load(configs);
  const auto check = [&](const ConfVEXA& script, const std::string& place) {
    EXPECT_TRUE(script.fn == 0 || functions.contains({script.mod_id, script.fn})) << place;
  };
  configs.Foreach<ConfBase>([&](ConfBase& record) { ForEachScript(record, record.strid, check); });
}

}  // namespace
}  // namespace game
