/*
 * Gets the ratings for a tournament's window and fills rows, gifts and waiting texts for it.
 * Ratings given in advance are shown at once; otherwise a coroutine syncs the hub, asks for them
 * and passes them to SetupRating, which the concrete window supplies. If the request fails or the
 * ratings are of another kind, a network error is shown and the window closes.
 */
#include "competitions/tournaments/windows/ui_tmnt_table.h"

#include "clubs/club_windows.h"
#include "clubs/clubs_helper.h"
#include "clubs/clubs_hub.h"
#include "common/g.h"
#include "common/l.h"
#include "competitions/tournaments/tmnt_avatar.h"
#include "competitions/tournaments/tmnt_helper.h"
#include "records/clubs/settings.h"
#include "save/game_data.h"
#include "ui/dialogs/ui_maintenance.h"
#include "ui/loading/ui_spinner.h"
#include "ui/place.h"

namespace game {

bool UITmntTable::OnAndroidBack() {
  CloseSelf();
  return true;
}

void UITmntTable::LoadRatings() {
  if (preloaded_ratings)
    SetupRating(*preloaded_ratings);
  else
    LoadRatings(this).Forget();
}

// Static, with a Ref in place of this: the window may close during either wait, and the Ref is
// tested after each.
Task<void> UITmntTable::LoadRatings(Ref<UITmntTable> window) {
  TmntHub& hub = *G::self->tmnt_hub;
  UISpinnerBase::Push();
  co_await hub.Sync(false);
  TmntRatingsStatus status;
  // A closed window skips the request but does not return here, since the spinner pushed above
  // must still be popped.
  if (window) status = co_await hub.GetRatings(*window->tournament);
  UISpinnerBase::Pop();
  if (!window || (status.success && status.ratings && window->SetupRating(*status.ratings))) co_return;
  UIMaintenance::ShowNetworkError();
  window->CloseSelf();
}

SceneObject& UITmntTable::AddRow(SceneObject& tpl) {
  SceneObject& row = CloneTpl(tpl);
  row.SetActive(true);
  return row;
}

void UITmntTable::FillPlayerRow(Place row, std::int32_t place, const TmntRatingsCommonItem& item) {
  const Place plate = row["plate"];
  plate["user_name_container/user_name"].Write(IsMe(item.player_id) ? L::T("Я") : UITmntHelper::PlayerName(item.name));
  ShowPlayersClub(row, G::self->clubs_hub->config(), item);
  plate["counter_container_01/plate/text"].Write(std::to_string(place + 1));
  plate["counter_container_02/plate/text"].Write(std::to_string(item.score));
  UITmntAvatar::Show(plate["avatar_container"], item.player_id, *this);
  UITmntHelper::ShowTopPlaceMark(row, place, "plate");
}

void UITmntTable::FillGift(Place icon, std::int32_t place, const SettledItems& reward) {
  UITmntHelper::SetGiftSprite(icon, place);
  icon.Show(!reward.empty());
  // The handler holds its own copy of the reward, as the reference may be gone by the time of the
  // tap. The bubble is looked up at the tap, so one set later is used too.
  icon.OnPress([this, icon, reward] {
    UITmntHelper::ShowGiftsAt(*this, gifts ? Place(*gifts) : Part("gift_message_bonus"), *icon, reward);
  });
}

void UITmntTable::SetFlag(Place image, ClubFlag flag) {
  image.Draw(ClubsHelper::FindClubFlagIcon(G::self->clubs_hub->config(), flag), SpriteFit::PreserveHeight);
}

void UITmntTable::TellWhyEmpty(Place title, Place message) {
  title.Write(L::T("Приветствуем вас на конкурсе!"));
  message.Write(L::T("Список участников всё еще формируется. Это займет всего пару минут"));
  StartRoutine(TellOfCounting(title, message));
}

// The time may run out while the player waits for opponents.
Task<void> UITmntTable::TellOfCounting(Place title, Place message) {
  while (!TmntExtensions::IsBeingCounted(*tournament)) co_await Seconds{1};
  // The condition is tested before the first wait, so a window opened during the count changes its
  // text without a second's delay.
  title.Write(L::T("Конкурс завершен"));
  message.Write(L::T("Идет подсчет очков. Запаситесь чуточкой терпения и ожидайте"));
}

bool UITmntTable::IsMe(std::uint32_t player_id) {
  return player_id == G::self->game_data->PLAYER_ID();
}

}  // namespace game
