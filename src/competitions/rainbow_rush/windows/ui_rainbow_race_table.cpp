/*
 * Draws the table of a race and handles its buttons, while derived classes supply the facts and
 * the actions through virtual methods. Start clears the rows, then calls Load, or shows just the
 * player's own row when offline in a running race. Load answers later through SetRating, which
 * marks the table as loaded and redraws it, or through ShowErrorLoading, which closes the window.
 * Completion decides what the main button says and does.
 */
#include "competitions/rainbow_rush/windows/ui_rainbow_race_table.h"

#include <algorithm>

#include "common/g.h"
#include "common/l.h"
#include "common/object_tree.h"
#include "common/platform.h"
#include "competitions/shared/no_connection_bubble.h"
#include "engine/canvas/label.h"
#include "engine/motion/animator.h"
#include "match3/mode/start/level_start_window.h"
#include "save/game_data.h"
#include "ui/dialogs/ui_maintenance.h"
#include "ui/players/avatar_layouts.h"
#include "ui/players/ui_helper.h"
#include "ui/rewards/ui_widget_reward_hint_popup.h"
#include "ui/ui.h"
#include "ui/ui_extensions.h"
#include "ui/widgets/timer_view.h"
#include "world/next_level.h"

namespace game {

void UIRainbowRaceTable::Start() {
  PanelPart("window/title/text").Write(L::T("Радужный раж"));
  PanelPart("close_btn").OnPress([this] { OnClickClose(); });
  PanelPart("info_btn").OnPress([this] { UI::OpenAsync(WindowClass::Named(GuideName())).Forget(); });
  PanelPart("green_btn_anchor/green_btn").OnPress([this] { OnPlay(); });
  SetupTimer();
  SetupTooltip();
  // An empty list switches off every row, so the prefab's sample rows are not seen while the
  // rating loads.
  DrawRows({});
  // A race that is over goes to Load even without a connection, since its result cannot be shown
  // from the device alone.
  if (Platform::InternetIsTurnedOff() && !IsCompleted()) {
    const Place own = PanelPart("content/plate/list/bubble_01");
    own.Show();
    // Place 0 means unknown: SetupRow hides the number and offers no gift.
    SetupRow(own, GetOwnRow(), 0);
    ShowNoConnectionBubble(own["plate/no_internet"]);
  } else {
    Load();
  }
}

// SetupTimer loads the table again when time is up: what the others reach in the last seconds counts as well, so who
// has won shows only after the end.
void UIRainbowRaceTable::SetupTimer() {
  TimerView& timer = UIHelper::AddTimerViewWithLeadingMinutes(PanelPart("time_counter/text"));
  timer.end_time_text = L::T("Завершено");
  // A race already over at Start is loaded there, so was_over keeps the timer from loading it
  // twice. Otherwise loaded is cleared, because the rows on screen are no longer the final ones.
  timer.on_time_run_out = [this, was_over = IsCompleted()] {
    if (was_over) return;
    loaded = false;
    UpdateBtnName();
    Load();
  };
  timer.Init([this] { return SecondsLeft(); });
}

// The others

void UIRainbowRaceTable::SetRating(const std::vector<Row>& players) {
  loaded = true;
  DrawRows(players);
}

void UIRainbowRaceTable::ShowErrorLoading() {
  UIMaintenance::ShowNetworkError();
  CloseSelf();
}

// DrawRows gives the last row to a player who is further down.
void UIRainbowRaceTable::DrawRows(const std::vector<Row>& players) {
  UpdateBtnName();
  const Place list = PanelPart("content/plate/list");
  const auto rows = std::uint32_t(list->ChildCount()), all = std::uint32_t(players.size());
  // If the player is not in the list, mine equals all, and the check below leaves the last row
  // alone.
  const auto me = std::ranges::find(players, G::self->game_data->PLAYER_ID(), &Row::player_id);
  const auto mine = std::uint32_t(me - players.begin());
  for (std::uint32_t i = 0; i < rows; ++i) {
    // With 10 rows and 50 players, a player at index 30 takes row index 9 and is shown as place
    // 31. At index 7 the player already has a row, so index 9 shows its usual tenth place.
    const std::uint32_t shown = i + 1 == rows && i < mine && mine < all ? mine : i;
    SceneObject& row = list->Child(int(i));
    row.SetActive(shown < all);
    if (shown < all) SetupRow(row, players[shown], shown + 1);
  }
}

void UIRainbowRaceTable::SetupRow(Place row, const Row& player, std::uint32_t place) {
  // Rows are reused between drawings, so each part is set both ways rather than only switched on.
  const bool is_own = player.player_id == G::self->game_data->PLAYER_ID(), is_first = place == 1;
  const auto show = [row](const char* part, bool shows) { row[part].Show(shows); };
  show("plate/plate_01", is_own);
  show("plate/plate_02", !is_own);
  show("plate/rainbow_counter/plate/plate_01", is_own);
  show("plate/rainbow_counter/plate/plate_02", !is_own);
  show("plate/numbers", place != 0);
  show("plate/numbers/01", is_first);
  show("plate/numbers/02", !is_first);
  show("plate/numbers/02/01", is_own);
  show("plate/numbers/02/02", !is_own);
  show("plate/no_internet", is_own && Platform::InternetIsTurnedOff());
  for (const char* number : {"plate/numbers/01/text", "plate/numbers/02/text"})
    row[number].Write(std::to_string(place));
  // The player's own row never uses the name, so GetOwnRow may leave it empty.
  row["plate/user_name/text"].Write(is_own ? L::T("Я") : Label::Literal(UIHelper::PlayerName(player.name)));
  row["plate/rainbow_counter/plate/text"].Write(std::to_string(player.score));

  const Place gift = row["plate/gift_anchor"];
  UIExtensions::SetActiveWithAnimation(gift, is_first);
  if (is_first) gift["gift_anim/gift_btn"].OnPress([this] { ShowTooltip(true); });
  AvatarLayouts::Of(*this).Draw(player.avatar, player.avatar_frame, row["plate/avatar"]);
}

// Reward for the first place

void UIRainbowRaceTable::SetupTooltip() {
  // This layer catches taps that close the tooltip, so it stays hidden until the tooltip opens.
  const Place tap = Part("tooltip_reward/gifts_message_anim/background_tap");
  tap.Hide();
  tap.OnPress([this] { ShowTooltip(false); });
  UIWidgetRewardHintPopup::FillSlots(Part("tooltip_reward/gifts_message_anim/plate_01"), GetFirstPlaceRewards(),
                                     std::nullopt);
}

void UIRainbowRaceTable::ShowTooltip(bool show) {
  // The object is shown even for closing, since its animator plays the close trigger.
  Part("tooltip_reward").Show();
  Part("tooltip_reward/gifts_message_anim/background_tap").Show(show);
  Part("tooltip_reward").As<Animator>().SetTrigger(show ? "open" : "close");
}

// Actions of the player

void UIRainbowRaceTable::UpdateBtnName() {
  const std::string name = !IsCompleted() ? L::T("Играть") : HasWon() ? L::T("Забрать") : L::T("Закрыть");
  PanelPart("green_btn_anchor/green_btn/image/text").Write(name);
}

void UIRainbowRaceTable::OnPlay() {
  if (IsCompleted()) return Leave();
  // Over a level start window, closing the table is enough to return to the level; otherwise the
  // next one is started here.
  if (!UI::Exists<LevelStartWindow>()) UIM3Helper::PlayNextLevel(true);
  CloseSelf();
}

void UIRainbowRaceTable::OnClickClose() {
  // Once the race is over, closing does the same as the button, so the player leaves the race
  // either way.
  IsCompleted() ? OnPlay() : CloseSelf();
}

}  // namespace game
