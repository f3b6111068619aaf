/*
 * Shows an event's tournament table, with a row for each of the top players, and fills the texts
 * of its info window. SafeStart sets up texts, buttons and the timer at once, then leaves the rows
 * to LoadRatings, which fetches the ratings behind a spinner. If they arrive, BuildRows clones the
 * rows and scrolls to the player's own; if not, an error is shown and the window closes.
 */
#include "events/tmnt/ui_gvnt_tmnt.h"

#include <algorithm>

#include "clubs/club_windows.h"
#include "clubs/clubs_hub.h"
#include "common/g.h"
#include "common/l.h"
#include "competitions/tournaments/tmnt_avatar.h"
#include "competitions/tournaments/tmnt_helper.h"
#include "competitions/tournaments/tmnt_hub.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/scroll_view.h"
#include "events/gvnt_hub.h"
#include "events/windows/gvnt_windows.h"
#include "progression/inventory/available_items.h"
#include "records/clubs/settings.h"
#include "records/net/tournaments.h"
#include "save/game_data.h"
#include "ui/dialogs/ui_maintenance.h"
#include "ui/loading/ui_spinner.h"
#include "ui/place.h"
#include "ui/ui_extensions.h"
#include "world/next_level.h"

namespace game {
namespace {

constexpr const char* TABLE = "top_anchor/top_anim/shelf_container";

}  // namespace

void UIGvntTmnt::SafeStart() {
  const Place table = Part(TABLE);
  table["title/text"].Write(base_gvnt->texts.tmnt_title());
  table["top_message"].Write(L::T("Получайте награды за призовые места каждый день!"));
  table["bottom_message"].Write(L::T("Раздача призов через"));
  table["close_btn"].OnPress([this] { CloseSelf(); });
  table["info_btn"].OnPress([this] { base_gvnt->ui_actions.TmntInfo(); });
  // Hidden until BuildRows has filled it, so the bare templates aren't seen while the ratings
  // load.
  table["list_scroll_view/viewport/content/list"].Hide();
  UITmntHelper::SetupTimer(table["time_counter/text"], *tmnt, [this, table] {
    table["bottom_message"].Hide();  // no time is left that it could speak of
    GvntWindows::TakeTheMiddle(table["time_counter"]);
    SetupPlayButton();
  });
  SetupPlayButton();
  LoadRatings(this).Forget();
}

// The play button forgets all that waits for the table to close: the player has gone to play.
void UIGvntTmnt::SetupPlayButton() {
  const Place button = FindPart("table_right_btn_copy");
  if (!button) return;
  button.Show(!GvntExtensions::IsFinishedOrTimedOut(*base_gvnt));  // levels count for nothing here after the end
  button["container/image/plate_container/image/plate/text"].Write(L::T("Играть"));
  button.OnPress([this] {
    // The callbacks are cleared before CloseSelf, so closing finds none of them left to call.
    DelegateOnClose.clear();
    CloseSelf();
    UIM3Helper::PlayNextLevel(true);
  });
}

// The window may be closed during either wait, so the routine holds a Ref and tests it after each
// one. When the window is gone the second request is skipped, but Pop is still reached, which
// keeps the spinner's pushes and pops even.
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
  // Ratings of another kind make the cast null and end up here as a failed request does.
  if (ratings) {
    window->BuildRows(*ratings);
  } else {
    UIMaintenance::ShowNetworkError();
    window->CloseSelf();
  }
}

void UIGvntTmnt::BuildRows(const TmntRatingsGvntGrowing& ratings) {
  const Place list = Part(TABLE)["list_scroll_view/viewport/content/list"];
  const Place own_tpl = list["bubble_01"];
  const Place tpl = list["bubble_02"];
  // Both templates are hidden and only their clones switched on, so the templates don't show as
  // rows themselves.
  own_tpl.Hide();
  tpl.Hide();
  const std::uint32_t player_id = G::self->game_data->PLAYER_ID();
  const std::int32_t count = std::int32_t(std::ssize(ratings.items));
  RectTransform* own = nullptr;
  // At most MAX_TOP_ITEMS rows are made. A player placed below them gets no row, own stays null
  // and the list isn't scrolled.
  for (std::int32_t i = 0; i < std::min(count, MAX_TOP_ITEMS); ++i) {
    const TmntRatingsCommonItem& item = ratings.items[std::size_t(i)];
    const bool is_own = item.player_id == player_id;
    SceneObject& row = CloneTpl(is_own ? own_tpl : tpl);
    if (is_own) own = &AsComponent<RectTransform>(row);
    row.SetActive(true);
    FillRow(row, i, item, is_own);
  }
  list.Show();
  if (!own) return;
  Canvas::ForceUpdate();  // so that the rows have their places
  UIExtensions::ScrollTo(Part(TABLE)["list_scroll_view"].As<ScrollView>(), this, *own, UIExtensions::Axis::Vertical, 0);
}

// Places count from zero, so place 0 is written as 1. The three marks are hidden first, and
// ShowTopPlaceMark then decides on the one for this place.
void UIGvntTmnt::FillRow(Place row, std::int32_t place, const TmntRatingsCommonItem& item, bool is_own) {
  const Place plate = row["plate"];
  plate["counter_container_01/plate/text"].Write(std::to_string(place + 1));
  for (const char* mark : {"mark_01", "mark_02", "mark_03"}) plate[mark].Hide();
  UITmntHelper::ShowTopPlaceMark(plate, place, "");
  plate["counter_container_02/plate/text"].Write(std::to_string(item.score));
  plate["user_name_container/user_name"].Write(is_own ? L::T("Я") : UITmntHelper::PlayerName(item.name));
  ShowPlayersClub(row, G::self->clubs_hub->config(), item);
  UITmntAvatar::Show(plate["avatar_container"], item.player_id, *this);

  const Place gift = plate["gift_icon"];
  UITmntHelper::SetGiftSprite(gift["image"], place);
  const SettledItems reward = SeparateAvailableItems(item.reward);
  gift.Show(!reward.empty());
  // The reward is captured by value because the press comes later: item belongs to the ratings,
  // which LoadRatings holds only until it ends.
  gift.OnPress([this, gift, reward] { UITmntHelper::ShowGiftsAt(*this, Part("gift_message_bonus"), *gift, reward); });
}

// A layout may lack the fourth text, so it is looked up with FindPart and tested; the other parts
// are expected to exist.
void UIGvntTmntInfo::SetTexts() {
  const ConfGvntTexts& texts = base_gvnt->texts;
  Part("title/text").Write(texts.tmnt_title());
  Part("plate_01_anchor/plate_01_anim/text_01").Write(texts.tmnt_info_text_1());
  Part("plate_02_anchor/plate_02_anim/text_01").Write(texts.tmnt_info_text_2());
  Part("plate_03_anchor/plate_03_anim/text_01").Write(texts.tmnt_info_text_3());
  if (const Place fourth = FindPart("plate_04_anchor/plate_03_anim/text_01")) fourth.Write(texts.tmnt_info_text_4());
  Part("message_text").Write(texts.tmnt_info_description());
}

}  // namespace game
