/*
 * Gives access to the running story through G, sets up stories from their records, and keeps the
 * place that the player is to be rewound to. That place is stored as JSON in the device's
 * preferences, apart from the saved game, so it lasts through a restart. It stays there until it
 * is replaced or deleted by the setter.
 */
#include "world/story.h"

#include "common/g.h"
#include "common/game_loop.h"
#include "core/log.h"
#include "engine/device/preferences.h"
#include "records/json.h"
#include "records/progression/story_extras.h"
#include "save/configs.h"
#include "world/game_mode_idle.h"

namespace game {
namespace {

constexpr const char* SELECTED_REWIND_OPTION = "state_editor_selected_rewind_option";

// Applied on reading, so a choice stored with 89745877 comes out as 213256294 while the stored
// text stays as it is. Other ids pass unchanged.
std::uint32_t CurrentIdOf(std::uint32_t chapter_id) {
  return chapter_id == 89745877 ? 213256294 : chapter_id;
}

}  // namespace

// Null without a main story, and also before Story::Setup has handed the quests over.
QuestSystem* G::quests() const {
  return main_story ? main_story->quests.get() : nullptr;
}
StoryManager* G::story_manager() const {
  return main_story ? main_story->manager.get() : nullptr;
}
IQuestsRegistry* G::all_quests() const {
  return story_picker.Get();
}

// Keeps pointers into the records, so these must outlive the story. With no section, or an empty
// first one, the current section and chapter both stay null.
Story::Story(Configs& conf, const ProtoStory& proto) : proto(&proto) {
  if (proto.sections.empty() || proto.sections.front().chapters.empty()) return;
  current_section = &proto.sections.front();
  current_chapter = &conf.Get<ProtoStoryChapter>(current_section->chapters.front());
}

void StoryPicker::CreateStories(const StoryFactory& create) {
  main = create(conf.Get<ProtoStory>(conf.Get<ConfStoryPicker>(picker_id).default_story));
}

void StoryManager::Run() {
  G::self->idle_mode->Enter();
}

std::optional<StoryNodeFragment> StoryRewindUtil::selected_rewind_option() {
  const std::string text = Preferences::Get().GetString(SELECTED_REWIND_OPTION);
  if (text.empty()) return {};
  StoryNodeFragment option;
  // Text that can't be read counts as no choice, but isn't deleted, so each later read logs the
  // error again.
  if (std::string error; !fromJson(option, text, error)) {
    Log::Error("The selected rewind option can't be read: " + error);
    return {};
  }
  option.chapter_id = CurrentIdOf(option.chapter_id);
  return option;
}

void StoryRewindUtil::selected_rewind_option(const std::optional<StoryNodeFragment>& option) {
  if (option)
    Preferences::Get().SetString(SELECTED_REWIND_OPTION, toJson(*option));
  else
    Preferences::Get().Delete(SELECTED_REWIND_OPTION);
  Preferences::Get().Flush();  // whoever asked for it may save next that it is done
}

void StoryRewindUtil::RewindStoryTo(const StoryNodeFragment& place) {
  // Stored before the restart, which is what takes it up; without a running game it waits for the
  // next start.
  selected_rewind_option(place);
  if (G::self) G::self->RestartGame();
}

void StoryRewindUtil::RewindStory() {
  G::self->StartRoutine(RewindStoryRoutine());
}

// stub: brings the story there and restarts. Until it does, the choice is kept and the game goes on where it was.
Task<void> StoryRewindUtil::RewindStoryRoutine() {
  co_await NextFrame();
  G::self->game_loop->SwitchTo(GameMode::TitleScreen);
}

}  // namespace game
