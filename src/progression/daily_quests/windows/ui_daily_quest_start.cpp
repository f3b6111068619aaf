/*
 * Fills the window that announces the current quest and leads on to its rewards. Start writes the
 * texts, hooks up the two buttons and shows the quest's pieces through ShowPieces, but closes the
 * window at once when there is no quest. OnPlay and the back button both end in closing it.
 */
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
namespace {

// ShowPieces fills the crate with what the quest collects. Some kinds have an illustration of their own.
void ShowPieces(Place illustration, const DailyQuest& quest) {
  bool has_own = false;
  // An illustration counts as the quest's own when its chip's config exists and has the id of the
  // quest's chip. has_own gathers the answers, so that the common illustration shows when there
  // was no match.
  const auto show_for = [&](const char* own, const char* chip) {
    const auto* const shown = G::self->conf->Find<ConfBase>(chip);
    const bool is_its = shown && quest.GetChipProtoId() == shown->id;
    illustration[own].Show(is_its);
    has_own |= is_its;
  };
  show_for("illustration_01", "@m3/chips/yellow");
  show_for("illustration_02", "@m3/chips/rocket");
  const Place others = illustration["illustration_of_others"];
  others.Show(!has_own);
  for (int i = 0; i < others->ChildCount(); ++i) Place(others->Child(i)).Draw(quest.GetIcon(), SpriteFit::FitInto);
}

}  // namespace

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
  ShowPieces(panel["illustration"], quest);
}

void UIDailyQuestStartOrange::OnPlay() {
  const DailyQuestSystem& system = *G::self->daily_quests;
  // The quest may have ended while the window was open, so it is looked up again instead of kept
  // from Start.
  if (!G::self->tutorial->IsBusy() && system.HasCurrentQuest()) UIDailyQuestRewards::Show(system.current_quest);
  CloseSelf();
}

bool UIDailyQuestStartOrange::OnAndroidBack() {
  CloseSelf();
  return true;
}

}  // namespace game
