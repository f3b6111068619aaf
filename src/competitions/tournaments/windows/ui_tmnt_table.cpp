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
#include "ui/ui_extensions.h"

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

Task<void> UITmntTable::LoadRatings(Ref<UITmntTable> window) {
  TmntHub& hub = *G::self->tmnt_hub;
  UISpinnerBase::Push();
  co_await hub.Sync(false);
  TmntRatingsStatus status;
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

void UITmntTable::FillPlayerRow(SceneObject& row, std::int32_t place, const TmntRatingsCommonItem& item) {
  SceneObject& plate = game::GetChild(row, "plate");
  UIExtensions::ChildText(plate, "user_name_container/user_name",
                          IsMe(item.player_id) ? L::T("Я") : UITmntHelper::PlayerName(item.name));
  ShowPlayersClub(row, G::self->clubs_hub->config(), item);
  UIExtensions::ChildText(plate, "counter_container_01/plate/text", std::to_string(place + 1));
  UIExtensions::ChildText(plate, "counter_container_02/plate/text", std::to_string(item.score));
  UITmntAvatar::Show(game::GetChild(plate, "avatar_container"), item.player_id, *this);
  UITmntHelper::ShowTopPlaceMark(row, place, "plate");
}

void UITmntTable::FillGift(SceneObject& icon, std::int32_t place, const std::vector<ItemAmount>& reward) {
  UITmntHelper::SetGiftSprite(icon, place);
  icon.SetActive(!reward.empty());
  MakeButton(icon, [this, icon = &icon, reward] {
    UITmntHelper::ShowGiftsAt(*this, gifts ? *gifts : GetChild("gift_message_bonus"), *icon, reward);
  });
}

void UITmntTable::SetFlag(SceneObject& image, ClubFlag flag) {
  UIExtensions::SetImage(image, ClubsHelper::FindClubFlagIcon(G::self->clubs_hub->config(), flag),
                         UIExtensions::SpriteFit::PreserveHeight);
}

bool UITmntTable::IsMe(std::uint32_t player_id) {
  return player_id == G::self->game_data->PLAYER_ID();
}

}  // namespace game
