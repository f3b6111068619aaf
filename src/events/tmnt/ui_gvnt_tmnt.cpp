#include "events/tmnt/ui_gvnt_tmnt.h"

#include <algorithm>

#include "clubs/club_windows.h"
#include "clubs/clubs_hub.h"
#include "common/g.h"
#include "common/l.h"
#include "competitions/tournaments/tmnt_avatar.h"
#include "competitions/tournaments/tmnt_helper.h"
#include "competitions/tournaments/tmnt_hub.h"
#include "engine/canvas/scroll_view.h"
#include "events/gvnt_hub.h"
#include "records/clubs/settings.h"
#include "records/net/tournament_calls.h"
#include "save/game_data.h"
#include "ui/dialogs/ui_maintenance.h"
#include "ui/loading/ui_spinner.h"
#include "ui/players/ui_helper.h"
#include "ui/ui_extensions.h"
#include "ui/widgets/continue_button.h"
#include "world/next_level.h"

namespace game {
namespace {

constexpr const char* kTable = "top_anchor/top_anim/shelf_container";

}  // namespace

void UIGvntTmnt::SafeStart() {
  SceneObject& table = GetChild(kTable);
  UIExtensions::ChildText(table, "title/text", base_gvnt->texts.tmnt_title());
  UIExtensions::ChildText(table, "top_message", L::T("Получайте награды за призовые места каждый день!"));
  UIExtensions::ChildText(table, "bottom_message", L::T("Раздача призов через"));
  MakeButton(game::GetChild(table, "close_btn"), [this] { CloseSelf(); });
  MakeButton(game::GetChild(table, "info_btn"), [this] { base_gvnt->ui_actions.TmntInfo(); });
  game::GetChild(table, "list_scroll_view/viewport/content/list").SetActive(false);
  UITmntHelper::SetupTimer(game::GetChild(table, "time_counter/text"), *tmnt);
  SetupPlayButton();
  LoadRatings(this).Forget();
}

// The play button forgets all that waits for the table to close: the player has gone to play.
void UIGvntTmnt::SetupPlayButton() {
  SceneObject* const button = FindChild("table_right_btn_copy");
  if (!button) return;
  UIExtensions::ChildText(*button, "container/image/plate_container/image/plate/text", L::T("Играть"));
  MakeButton(*button, [this] {
    DelegateOnClose.clear();
    CloseSelf();
    UIM3Helper::PlayNextLevel(true);
  });
}

Task<void> UIGvntTmnt::LoadRatings(Ref<UIGvntTmnt> window) {
  UISpinnerBase::Push();
  TmntHub& hub = *G::self->tmnt_hub;
  co_await hub.Sync(false);
  TmntRatingsStatus status;
  if (window) status = co_await hub.GetRatings(*window->tmnt);
  UISpinnerBase::Pop();
  if (!window) co_return;
  const auto* const ratings =
      status.success ? dynamic_cast<const TmntRatingsGvntGrowing*>(status.ratings.get()) : nullptr;
  if (ratings) {
    window->BuildRows(*ratings);
  } else {
    UIMaintenance::ShowNetworkError();
    window->CloseSelf();
  }
}

void UIGvntTmnt::BuildRows(const TmntRatingsGvntGrowing& ratings) {
  SceneObject& list = game::GetChild(GetChild(kTable), "list_scroll_view/viewport/content/list");
  SceneObject& own_tpl = game::GetChild(list, "bubble_01");
  SceneObject& tpl = game::GetChild(list, "bubble_02");
  own_tpl.SetActive(false);
  tpl.SetActive(false);
  const std::uint32_t player_id = G::self->game_data->PLAYER_ID();
  const std::int32_t count = std::int32_t(std::ssize(ratings.items));
  std::int32_t own = -1;
  for (std::int32_t i = 0; i < std::min(count, MAX_TOP_ITEMS); ++i) {
    const TmntRatingsCommonItem& item = ratings.items[std::size_t(i)];
    const bool is_own = item.player_id == player_id;
    if (is_own) own = i;
    SceneObject& row = CloneTpl(is_own ? own_tpl : tpl);
    row.SetActive(true);
    FillRow(row, i, item, is_own);
  }
  list.SetActive(true);
  if (own < 0) return;
  game::GetChild<ScrollView>(GetChild(kTable), "list_scroll_view").SetVerticalPosition(1 - float(own) / float(count));
}

void UIGvntTmnt::FillRow(SceneObject& row, std::int32_t place, const TmntRatingsCommonItem& item, bool is_own) {
  SceneObject& plate = game::GetChild(row, "plate");
  UIExtensions::ChildText(plate, "counter_container_01/plate/text", std::to_string(place + 1));
  for (const char* mark : {"mark_01", "mark_02", "mark_03"}) game::GetChild(plate, mark).SetActive(false);
  UITmntHelper::ShowTopPlaceMark(plate, place, "");
  UIExtensions::ChildText(plate, "counter_container_02/plate/text", std::to_string(item.score));
  UIExtensions::ChildText(plate, "user_name_container/user_name",
                          is_own ? L::T("Я") : UITmntHelper::PlayerName(item.name));
  ShowPlayersClub(row, G::self->clubs_hub->config(), item);
  UITmntAvatar::Show(game::GetChild(plate, "avatar_container"), item.player_id, *this);

  SceneObject& gift = game::GetChild(plate, "gift_icon");
  UITmntHelper::SetGiftSprite(game::GetChild(gift, "image"), place);
  gift.SetActive(!item.reward.empty());
  MakeButton(gift, [this, gift = &gift, reward = item.reward] {
    UITmntHelper::ShowGiftsAt(*this, GetChild("gift_message_bonus"), *gift, reward);
  });
}

void UIGvntTmntInfo::SafeStart() {
  constexpr const char* button = "continue_btn_anchor/continue_btn_anim/continue_btn";
  const ConfGvntTexts& texts = base_gvnt->texts;
  MakeContinueButton(*this, button, [this] { CloseSelf(); });
  ChildText("title/text", texts.tmnt_title());
  ChildText("plate_01_anchor/plate_01_anim/text_01", texts.tmnt_info_text_1());
  ChildText("plate_02_anchor/plate_02_anim/text_01", texts.tmnt_info_text_2());
  ChildText("plate_03_anchor/plate_03_anim/text_01", texts.tmnt_info_text_3());
  if (SceneObject* const fourth = FindChild("plate_04_anchor/plate_03_anim/text_01"))
    UIExtensions::SetText(fourth, texts.tmnt_info_text_4());
  ChildText("message_text", texts.tmnt_info_description());
}

}  // namespace game
