#include "progression/daily_quests/windows/ui_daily_quest_start.h"

#include "common/fmt.h"
#include "common/g.h"
#include "common/l.h"
#include "progression/daily_quests/daily_quest_system.h"
#include "progression/daily_quests/windows/ui_daily_quest_rewards.h"
#include "save/configs.h"
#include "tutorials/tutorial.h"
#include "ui/place.h"

namespace game {

void UIDailyQuestStartOrange::Start() {
  const Place panel = Part("object_pivot/object_anim");
  panel["title/text"].Write(L::T("Отрада коллекционера"));
  panel["green_btn/image/text"].Write(L::T("Играть"));
  if (!G::self->daily_quests->HasCurrentQuest()) return CloseSelf();

  const DailyQuest& quest = *G::self->daily_quests->current_quest;
  panel["bottom_message_container/text_enter"].Write(
      L::T("Соберите {0}, чтобы получить приз! Пройдите все этапы, чтобы забрать главную награду!",
           {quest.conf->chip_name_2()}));
  panel["close_btn"].OnQuietPress([this] { CloseSelf(); });
  panel["green_btn"].OnQuietPress([this] { OnPlay(); });
  panel["time_counter/text"].Write(fmt::FmtInterval(quest.remaining_time));
  const auto show_for = [&](const char* illustration, const char* chip) {
    const auto* const shown = G::self->conf->Find<ConfBase>(chip);
    panel[illustration].Show(shown && quest.GetChipProtoId() == shown->id);
  };
  show_for("illustration/illustration_01", "@m3/chips/yellow");
  show_for("illustration/illustration_02", "@m3/chips/rocket");
}

void UIDailyQuestStartOrange::OnPlay() {
  const DailyQuestSystem& system = *G::self->daily_quests;
  if (!G::self->tutorial->IsBusy() && system.HasCurrentQuest()) UIDailyQuestRewards::Show(system.current_quest);
  CloseSelf();
}

bool UIDailyQuestStartOrange::OnAndroidBack() {
  CloseSelf();
  return true;
}

}  // namespace game
