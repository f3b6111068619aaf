#include "competitions/rainbow_rush/windows/ui_rainbow_race_table.h"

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
  UIExtensions::SetText(&Part("window/title/text"), L::T("Радужный раж"));
  UI::MakeButton(Part("close_btn"), [this] { OnClickClose(); });
  UI::MakeButton(Part("info_btn"), [this] { UI::OpenAsync(WindowClass::Named(GuideName())).Forget(); });
  UI::MakeButton(Part("green_btn_anchor/green_btn"), [this] { OnPlay(); });
  SetupTimer();
  SetupTooltip();
  DrawRows({});
  if (Platform::InternetIsTurnedOff() && !IsCompleted()) {
    DrawRows({GetOwnRow()});
    ShowNoConnectionBubble(&Part("content/plate/list/bubble_01/plate/no_internet"));
  } else {
    Load();
  }
}

// SetupTimer loads the table again when time is up: what the others reach in the last seconds counts as well, so who
// has won shows only after the end.
void UIRainbowRaceTable::SetupTimer() {
  TimerView& timer = UIHelper::AddTimerViewWithLeadingMinutes(Part("time_counter/text"));
  timer.end_time_text = L::T("Завершено");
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

void UIRainbowRaceTable::DrawRows(const std::vector<Row>& players) {
  UpdateBtnName();
  SceneObject& list = Part("content/plate/list");
  for (std::uint32_t i = 0; i < std::uint32_t(list.ChildCount()); ++i) {
    SceneObject& row = list.Child(int(i));
    row.SetActive(i < players.size());
    if (i < players.size()) SetupRow(row, players[i], i + 1);
  }
}

void UIRainbowRaceTable::SetupRow(SceneObject& row, const Row& player, std::uint32_t place) {
  const bool is_own = player.player_id == G::self->game_data->PLAYER_ID(), is_first = place == 1;
  const auto show = [&row](const char* part, bool shows) { game::GetChild(row, part).SetActive(shows); };
  show("plate/plate_01", is_own);
  show("plate/plate_02", !is_own);
  show("plate/rainbow_counter/plate/plate_01", is_own);
  show("plate/rainbow_counter/plate/plate_02", !is_own);
  show("plate/numbers/01", is_first);
  show("plate/numbers/02", !is_first);
  show("plate/numbers/02/01", is_own);
  show("plate/numbers/02/02", !is_own);
  show("plate/no_internet", is_own && Platform::InternetIsTurnedOff());
  for (const char* number : {"plate/numbers/01/text", "plate/numbers/02/text"})
    UIExtensions::ChildText(row, number, std::to_string(place));
  UIExtensions::ChildText(row, "plate/user_name/text",
                          is_own ? L::T("Я") : Label::Literal(UIHelper::PlayerName(player.name)));
  UIExtensions::ChildText(row, "plate/rainbow_counter/plate/text", std::to_string(player.score));

  SceneObject& gift = game::GetChild(row, "plate/gift_anchor");
  UIExtensions::SetActiveWithAnimation(gift, is_first);
  if (is_first) UI::MakeButton(game::GetChild(gift, "gift_anim/gift_btn"), [this] { ShowTooltip(true); });
  AvatarLayouts::Of(*this).Draw(player.avatar, player.avatar_frame, game::GetChild(row, "plate/avatar"));
}

// Reward for the first place

void UIRainbowRaceTable::SetupTooltip() {
  SceneObject& tap = GetChild("tooltip_reward/gifts_message_anim/background_tap");
  tap.SetActive(false);
  UI::MakeButton(tap, [this] { ShowTooltip(false); });
  UIWidgetRewardHintPopup::FillSlots(GetChild("tooltip_reward/gifts_message_anim/plate_01"), GetFirstPlaceRewards(),
                                     std::nullopt);
}

void UIRainbowRaceTable::ShowTooltip(bool show) {
  GetChild("tooltip_reward").SetActive(true);
  GetChild("tooltip_reward/gifts_message_anim/background_tap").SetActive(show);
  AsComponent<Animator>(GetChild("tooltip_reward")).SetTrigger(show ? "open" : "close");
}

// Actions of the player

void UIRainbowRaceTable::UpdateBtnName() {
  const std::string name = !IsCompleted() ? L::T("Играть") : IsFirst() ? L::T("Забрать") : L::T("Закрыть");
  UIExtensions::SetText(&Part("green_btn_anchor/green_btn/image/text"), name);
}

void UIRainbowRaceTable::OnPlay() {
  if (IsCompleted()) return Leave();
  if (!UI::Exists<LevelStartWindow>()) UIM3Helper::PlayNextLevel(true);
  CloseSelf();
}

void UIRainbowRaceTable::OnClickClose() {
  IsCompleted() ? OnPlay() : CloseSelf();
}

}  // namespace game
