/*
 * Gives scripts their questions about quests, news and surveys, and tells the window system which
 * prefab and options belong to each quest and story window. QuestNatives hands out one list that
 * ties script names to the functions above it, which reach the game's services through G::self on
 * each call. RegisterQuestWindows is a separate step that does not depend on that list.
 */
#include "world/quests/natives.h"

#include "common/g.h"
#include "progression/global_quests/global_quest_system.h"
#include "progression/mail/news.h"
#include "progression/mail/pendings.h"
#include "services/surveys/feedback_survey_scheduler.h"
#include "ui/windows/needs_opener.h"
#include "ui/windows/window_class.h"
#include "world/quests/quest.h"
#include "world/quests/windows/ui_quest_list.h"
#include "world/quests/windows/ui_quest_marker.h"
#include "world/quests/windows/ui_quest_new_task_label.h"
#include "world/quests/windows/ui_quest_not_enough_stars.h"
#include "world/quests/windows/ui_quest_progress_bar.h"
#include "world/quests/windows/ui_quest_reward.h"
#include "world/story/windows/ui_character_diary.h"
#include "world/story/windows/ui_quest_to_be_continued.h"
#include "world/story/windows/ui_story_items_collection.h"

namespace game {
namespace {

// A quest that the player never got is null and gives false. A finished quest that was suspended
// still gives true, because IsComplete covers SuspendedComplete.
bool Script_IsQuestComplete(std::uint32_t proto_id) {
  const Quest* quest = G::self->all_quests()->GetById(proto_id);
  return quest && quest->IsComplete();
}

// Suspended and finished quests give false as well, so false does not mean that the quest is done.
bool Script_IsQuestActive(std::uint32_t proto_id) {
  const Quest* quest = G::self->all_quests()->GetById(proto_id);
  return quest && quest->IsActive();
}

bool Script_GlobalQuestIsFinished(std::uint32_t proto_id) {
  return G::self->global_quests->IsFinished(proto_id);
}

// Pendings count as news here: one of either kind is enough.
bool Script_HasUnreadNews() {
  return G::self->news->CountUnreadNews() > 0 || G::self->pendings->CountPendings() > 0;
}

void Script_SurveyUpdateRemark(std::uint32_t survey_id, std::string remark) {
  G::self->survey_schedule->UpdateRemark(survey_id, remark);
}

// The story goes on without its albums, and without what only tells of it.
void RegisterAlbumsAndNotices() {
  // Lives until the function returns, so the registrations below all happen during its lifetime,
  // while those of the quest list and the markers happen outside it.
  const WindowClass::BesideTheStory here;
  WindowClass::Register<UICharacterDiary>({.prefab = "ui/character_diary"});
  WindowClass::Register<UIQuestNewTaskLabel>({.prefab = "ui/quest_task_label", .has_tint = false});
  WindowClass::Register<UIQuestNotEnoughStars>({.prefab = "ui/no_stars", .type = UIType::DIALOG});
  WindowClass::Register<UIQuestProgressBar>({.prefab = "ui/progressbar", .has_tint = false});
  WindowClass::Register<UIQuestReward>(
      {.prefab = "ui/interim_reward", .sorting_layer = "Chapter Rewards", .type = UIType::DIALOG});
  WindowClass::Register<UIQuestToBeContinued>({.prefab = "ui/letter_user_screen", .has_tint = false});
  WindowClass::Register<UIStoryItemsCollection>({.prefab = "ui/item_collection_two_part"});
}

}  // namespace

const NativeList& QuestNatives() {
  // Built on the first call and kept until the program ends, so the returned reference stays
  // valid. The names in braces follow the order of each function's parameters.
  static const NativeList natives{
      Fn("IsQuestComplete", Script_IsQuestComplete, {"proto_id"}),
      Fn("IsQuestActive", Script_IsQuestActive, {"proto_id"}),
      Fn("GlobalQuestIsFinished", Script_GlobalQuestIsFinished, {"proto_id"}),
      Fn("HasUnreadNews", Script_HasUnreadNews),
      Fn("SurveyUpdateRemark", Script_SurveyUpdateRemark, {"survey_id", "remark"}),
  };
  return natives;
}

void RegisterQuestWindows() {
  RegisterAlbumsAndNotices();
  WindowClass::Register<UIQuestList>({.prefab = "ui/quest_screen"});
  // Several markers can stand in the world at once, hence is_unique is off.
  WindowClass::Register<UIQuestMarker>({.prefab = "ui/quest_mark",
                                        .sorting_layer = "Location_Object_Top",  // below what people say in the house
                                        .type = UIType::NONE,
                                        .has_tint = false,
                                        .is_exclusive = false,
                                        .is_unique = false});
  NeedsOpener::Add<UIQuestNotEnoughStars, UIQuestProgressBar, UIQuestReward, UIQuestToBeContinued>();
}

}  // namespace game
