/*
 * Gives a bot's script access to the bot itself and to the state of the game: it can read the
 * build, memory and frame statistics, and change the save, the levels, the story and the
 * tutorials. Many functions reach their part of the game through G::self and Loaded, which throws
 * while that part is missing; others do nothing or wait instead. MainLevels and MainStory put such
 * checks in one place for the functions after them. BotStateNatives binds the functions to the
 * names that scripts call.
 */
#include <memory>
#include <tuple>
#include <utility>

#include "analytics/game_analytics.h"
#include "analytics/measurements/frame_time_stats.h"
#include "analytics/measurements/perf_stats.h"
#include "app/bot/bot_natives.h"
#include "app/bot/ext_bot.h"
#include "app/bot/tweaks.h"
#include "common/g.h"
#include "common/platform.h"
#include "common/settings.h"
#include "engine/base/error.h"
#include "match3/flow/level_sequence.h"
#include "match3/flow/level_sequence_manager.h"
#include "match3/mode/start/ui_m3_level_description.h"
#include "match3/sim/spawning/shuffle_bag.h"
#include "match3/view/ui_m3.h"
#include "progression/inventory/inventory.h"
#include "progression/record_names.h"
#include "records/analytics/reward_events.h"
#include "save/configs.h"
#include "save/game_data.h"
#include "tutorials/tutorial.h"
#include "ui/dialogs/ui_tutorial_bubble.h"
#include "ui/ui.h"
#include "world/cutscenes/cutscene_player.h"
#include "world/idle/game_mode_idle.h"
#include "world/quests/quest_system.h"
#include "world/scene/world_scene_context.h"
#include "world/story/story.h"
#include "world/story/story_rewind_util.h"

namespace game {
namespace {

// A bot's script starts before the game is loaded.
template <class Holder>
auto& Loaded(const Holder& holder, const char* what) {
  // The result refers to what the holder points at, not to the holder. A temporary plain pointer
  // may be passed, but a temporary that owns its object would leave a dangling reference.
  if (!holder) throw Error(std::string("The bot asks for ") + what + ", and there is none");
  return *holder;
}

// The bot

void Script_ExtBotAddTask(ScriptFunction fn) {
  ExtBot::AddTask(std::move(fn));
}

void Script_ExtBotLog(std::string msg) {
  ExtBot::Log(ExtCode::Message, msg);
}

void Script_ExtBotSetQuitAppOnComplete(bool quit_app_on_complete) {
  ExtBot::QuitAppOnComplete = quit_app_on_complete;
}

// The build and its speed

std::tuple<std::string, std::string, std::string, std::string> Script_TestGetBuildInfo() {
  return {Settings::VERSION(), Settings::VERSION_REV_HASH(), Settings::VERSION_BRANCH(), Platform::DeviceModel()};
}

std::tuple<std::int32_t, std::int32_t> Script_TestGetMemoryUsage() {
  const PerfMemory::MemoryInfo memory = PerfMemory::GetInfo();
  return {memory.UsedSizeKb, memory.AvailableSizeKb};
}

std::vector<std::shared_ptr<EventFrameTimeStats>> Script_TestExtractFrameStats() {
  std::vector<std::shared_ptr<EventFrameTimeStats>> stats;
  for (EventFrameTimeStats& event : G::self->frame_time_stats->ExtractEvents())
    stats.push_back(std::make_shared<EventFrameTimeStats>(std::move(event)));
  return stats;
}

float Script_TestSetTimescale(float value) {
  // The old scale is read before it is overwritten and handed back, so that a script can restore
  // it.
  const float before = G::time_scale();
  G::SetTimeScale(value);
  return before;
}

// The save and the levels

void Script_TestResetProgressAndForbidSaves() {
  G::self->game_data->ResetProgress(true);
  G::self->game_data->ForbidSaves();
}

void Script_TestSetStars(std::int32_t count) {
  // The amount changes between the beginning and the commit of an EventTweakerReward, so the order
  // of these three statements matters.
  GameAnalytics::EventBegin<EventTweakerReward>();
  Loaded(G::self->player_inventory, "the inventory").SetTotalAmount(EnumStock::M3_STAR, count);
  GameAnalytics::EventCommit();
}

std::int64_t Script_TestGetStarsCount() {
  return Loaded(G::self->player_inventory, "the inventory").GetTotalAmount(EnumStock::M3_STAR);
}

LevelSequence& MainLevels() {
  // The manager and its main sequence may each be missing, and each has its own message, so the
  // error tells which.
  return Loaded(Loaded(G::self->m3_levels, "the levels").GetMainSequence(), "the main sequence");
}

void Script_TestForceM3Seed(std::int32_t seed) {
  // The seed works through the bag: the one the mode holds is replaced by a bag made from the
  // seed, which the mode then owns.
  Loaded(G::self->idle_mode, "the idle mode")
      .m3_mode->ReplaceShuffleBag(std::make_unique<M3FixedShuffleBag<std::int32_t>>(seed));
}

bool Script_TestSetCurrentLevel(std::uint32_t level) {
  // The script gives a level's id, which is looked up as a place in the sequence. For an id that
  // is not there the index is negative: the level stays as it is and the script gets false.
  const std::int32_t index = MainLevels().IndexOfLevelId(level);
  if (index >= 0) MainLevels().SetLevel(index);
  return index >= 0;
}

std::uint32_t Script_TestGetCurrentLevel() {
  return Loaded(G::self->m3_levels, "the levels").GetCurrentLevelNumber();
}

std::int32_t Script_TestSetCurrentLevelTurnsLimit(std::int32_t value) {
  // The cast lifts the const of the level's record, and the new limit is written into the record
  // itself. It stays there after the attempt, so a script that wants the former limit back must
  // set the returned value.
  auto& level = const_cast<M3ConfLevel&>(Loaded(MainLevels().GetCurrentLevel(), "the current level"));
  return std::int32_t(std::exchange(level.turns_limit, value));
}

void Script_TestActivateBoosters() {
  Loaded(UI::Find<UIM3LevelDescription>(), "the window before a level").ActivateAllBoosters();
}

void Script_TestM3Win() {
  if (UIM3* board = UI::Find<UIM3>()) board->DebugWin();
}

// The story and its lessons

Story& MainStory() {
  return Loaded(G::self->main_story, "the story");
}

// The flag goes to the player of the cutscene that is on. It is not kept for a later one, so a
// call between two scenes changes nothing.
void Script_TestSetCutsceneAutoSkip(bool flag) {
  // Between two scenes there is no cutscene player.
  if (const auto& player = Loaded(G::self->location_context, "the world").cutscene_player) player->auto_skip = flag;
}

bool Script_TestIsStoryAtEnd() {
  return MainStory().IsComplete();
}

std::uint32_t Script_TestGetStoryProtoId() {
  return MainStory().story_proto->id;
}

std::string Script_TestGetCurrentCutsceneAlias() {
  const QuestPack::Node& node = Loaded(MainStory().quests->GetActiveCurrentPackNode(), "the current chapter");
  return StatsAlias(&G::self->conf->Get<ProtoQuest>(node.quest_id()));
}

bool Script_TestTuneState(std::string story_chapter_proto_str, std::int32_t rewind_chapter_id) {
  Configs& configs = *G::self->conf;
  const QuestPack pack(&configs, configs.Get<ProtoStoryChapter>(story_chapter_proto_str));
  // Despite its name, rewind_chapter_id is an index into the nodes of the pack: with 3 nodes, 0 to
  // 2 are taken, while -1 and 3 throw.
  if (rewind_chapter_id < 0 || rewind_chapter_id >= std::ssize(pack.nodes))
    throw Error(story_chapter_proto_str + " has no node " + std::to_string(rewind_chapter_id));
  StoryNodeFragment place;
  place.chapter_id = pack.id();
  place.quest_pack_node = *pack.nodes[std::size_t(rewind_chapter_id)].conf;
  StoryRewindUtil::RewindStoryTo(place);
  return true;
}

void Script_TestValidateQuestMarkers() {
  Tweaks::ValidateQuestMarkers(*G::self->conf);
}

Wait<> Script_TestWaitTutorial(std::uint32_t proto_id) {
  // The tutorials are looked up anew each tick, and while they are not loaded the wait goes on
  // instead of throwing. It has no time limit.
  while (!G::self->tutorial || G::self->tutorial->GetTutorialState(proto_id) != EnumTutorialState::Active)
    co_await NextTick{};
}

void Script_TestForceCompleteTutorial(std::uint32_t proto_id) {
  Loaded(G::self->tutorial, "the tutorials").SetTutorialState(proto_id, EnumTutorialState::Complete);
  // Whatever tutorial bubble is found gets closed; it is not matched with proto_id.
  if (auto* bubble = UI::Find<UITutorialBubble>()) bubble->CloseSelf();
}

void DoNothing() {}

}  // namespace

const NativeList& BotStateNatives() {
  using Frames = EventFrameTimeStats;
  // The strings are what scripts see, so renaming one breaks the scripts that use it, while the
  // C++ functions behind them can be renamed freely. EventFrameTimeStats is bound with its fields
  // so that a script can read what TestExtractFrameStats returns.
  static const NativeList natives{
      Fn("ExtBotAddTask", Script_ExtBotAddTask, {"fn"}),
      Fn("ExtBotScheduleStop", ExtBot::ScheduleStop),
      Fn("ExtBotLog", Script_ExtBotLog, {"msg"}),
      Fn("ExtBotSetQuitAppOnComplete", Script_ExtBotSetQuitAppOnComplete, {"quit_app_on_complete"}),
      Fn("TestGetBuildInfo", Script_TestGetBuildInfo),
      Fn("TestGetMemoryUsage", Script_TestGetMemoryUsage),
      Cls<Frames>("EventFrameTimeStats")
          .Field<&Frames::screen>("screen:int")
          .Field<&Frames::frames_total>("frames_total")
          .Field<&Frames::frames_slow>("frames_slow")
          .Field<&Frames::frames_frozen>("frames_frozen")
          .Field<&Frames::frames_anr>("frames_anr")
          .Field<&Frames::frames_accum_time_sec>("frames_accum_time_sec"),
      Fn("TestExtractFrameStats", Script_TestExtractFrameStats),
      Fn("TestSetTimescale", Script_TestSetTimescale, {"value"}),
      Fn("TestResetProgressAndForbidSaves", Script_TestResetProgressAndForbidSaves),
      Fn("TestSetStars", Script_TestSetStars, {"count"}),
      Fn("TestGetStarsCount", Script_TestGetStarsCount),
      Fn("TestForceM3Seed", Script_TestForceM3Seed, {"seed"}),
      Fn("TestSetCurrentLevel", Script_TestSetCurrentLevel, {"level"}),
      Fn("TestGetCurrentLevel", Script_TestGetCurrentLevel),
      Fn("TestSetCurrentLevelTurnsLimit", Script_TestSetCurrentLevelTurnsLimit, {"value"}),
      Fn("TestActivateBoosters", Script_TestActivateBoosters),
      Fn("TestM3Win", Script_TestM3Win),
      Fn("TestSetCutsceneAutoSkip", Script_TestSetCutsceneAutoSkip, {"flag"}),
      Fn("TestIsStoryAtEnd", Script_TestIsStoryAtEnd),
      Fn("TestGetStoryProtoId", Script_TestGetStoryProtoId),
      Fn("TestGetCurrentCutsceneAlias", Script_TestGetCurrentCutsceneAlias),
      Fn("TestTuneState", Script_TestTuneState, {"story_chapter_proto_str", "rewind_chapter_id"}),
      Fn("TestValidateQuestMarkers", Script_TestValidateQuestMarkers),
      Fn("TestWaitTutorial", Script_TestWaitTutorial, {"proto_id"}),
      Fn("TestForceCompleteTutorial", Script_TestForceCompleteTutorial, {"proto_id"}),
      // Scripts may still call these.
      Fn("TestGiveUnlimLives", DoNothing),
      Fn("TestRewindStoryToEnd", DoNothing),
  };
  return natives;
}

}  // namespace game
