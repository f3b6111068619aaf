// Any level, scene, quest or jigsaw of the content is a visit, called as its record is: tools/visit @m3/levels/022.
#include <algorithm>
#include <memory>

#include "match3/flow/level_sequence.h"
#include "match3/flow/level_sequence_manager.h"
#include "match3/sim/extensions.h"
#include "records/match3/levels.h"
#include "records/minievents/mini_events.h"
#include "records/progression/stories.h"
#include "records/shared/contextual_tutorials.h"
#include "save/configs.h"
#include "script/runtime/conditions.h"
#include "testing/game/cutscene_stage.h"
#include "testing/game/story_player.h"
#include "testing/game/story_progress.h"
#include "testing/visits/visits.h"
#include "tutorials/tutorial.h"
#include "world/idle/game_mode_idle.h"

namespace game {
namespace {

// Explain gives the lesson of the level, or that of its newest piece: the last in the list which fits the board.
void Explain(const M3ConfLevel& level) {
  const M3ConfTutorialPreset* const own = M3Extensions::GetTutorial(level);
  std::uint32_t due = own ? own->proto_id : 0;
  for (const auto& lesson : G::self->conf->Get<ConfContextualTutorials>("@tutorial/contextual").m3_tutorials)
    if (!own && CheckVEXACondition(lesson.start_condition)) due = lesson.tutorial_id;
  if (due == 0) return;
  Tutorial::debug_skip_all.Set(false);
  G::self->tutorial->RunTutorial(due, {.force_run = true});
  Tutorial::debug_skip_all.Set(true);
}

// A sequence of its own lets levels in that the story doesn't have.
void OpenLevel(PlayedGame& game, const M3ConfLevel& level) {
  static ProtoLevelSequence conf;
  ConfM3LevelSequenceEntry entry;
  entry.level = level.id;
  entry.id = std::uint32_t(std::max(G::self->m3_levels->GetMainSequence()->IndexOfLevelId(level.id), 0)) + 1;
  conf.levels = {entry};
  static std::unique_ptr<LevelSequence> alone;
  alone = std::make_unique<LevelSequence>(*G::self->conf, conf);
  game.ComeHome();
  G::self->idle_mode->PlayM3(*alone);
  game.EnterLevel();
  Explain(level);
}

}  // namespace

GameState VisitRecord(std::string_view name) {
  const auto lead = [record = std::string(name)](PlayedGame& game) {
    Configs& configs = *G::self->conf;
    if (const auto* const level = configs.Find<M3ConfLevel>(record))
      OpenLevel(game, *level);
    else if (const auto* const scene = configs.Find<CutsceneProtoScene>(record))
      CutsceneStage(game).Load(scene->id);
    else if (configs.Find<ProtoQuest>(record))
      StoryPlayer(game).OpenBook();
    else if (const auto* const jigsaw = configs.Find<ConfMesaJigsaw>(record))
      ShowHalfOfJigsaw(game, jigsaw->id);
    else
      throw Error("No level, scene, quest or jigsaw is called " + record);
  };
  GameState state{.name = std::string(name), .level = 50, .knows_everything = true, .lead = lead};
  if (!name.starts_with("@quest/")) return state;
  state.tasks_done = 0;
  state.stock = {{EnumStock::M3_STAR, 3}};
  state.prepare = [quest = Configs::ID(name)](PlayedGame&) { StoryProgress::SkipTo(quest); };
  return state;
}

}  // namespace game
