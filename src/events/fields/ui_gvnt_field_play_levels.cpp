/*
 * Fills the window from its row and the event's resource name, then leads on to a level or to the
 * windows that end the event. SafeStart reads row, so row must be set before it runs. The close
 * button, the background and the back key share OnExit, and OnPlay also takes that way when the
 * event is over with nothing left to confirm.
 */
#include "events/fields/ui_gvnt_field_play_levels.h"

#include "common/g.h"
#include "common/l.h"
#include "core/text/format.h"
#include "events/families/gvnt_win_streaks_rewards.h"
#include "events/gvnt_hub.h"
#include "progression/inventory/available_items.h"
#include "progression/rewards/reward_utils.h"
#include "records/progression/items.h"
#include "save/configs.h"
#include "world/idle/game_mode_idle.h"
#include "world/next_level.h"

namespace game {
namespace {

// Runs parallel to DIFFICULTY_TEXTS: number - 1 indexes both, so order and length must change
// together, along with the loop in SafeStart.
constexpr M3LevelOfDifficulty DIFFICULTIES[] = {M3LevelOfDifficulty::Normal, M3LevelOfDifficulty::Hard,
                                                M3LevelOfDifficulty::VeryHard};
constexpr const char* DIFFICULTY_TEXTS[] = {"За обычный уровень", "За сложный уровень", "За очень сложный уровень"};

}  // namespace

void UIGvntFieldPlayLevels::SafeStart() {
  const std::string resource = base_gvnt->texts.resource_in_nominative_case();
  Part("pivot/close_btn").OnPress([this] { OnExit(); });
  Part("pivot/green_btn_anchor/green_btn_anim/green_btn").OnPress([this] { OnPlay(); });
  Part("pivot/green_btn_anchor/green_btn_anim/green_btn/image/text").Write(L::T("Играть"));
  Part("pivot/title/text").Write(Format(L::T(row->title), {resource}));
  Part("pivot/text_up").Write(Format(L::T(row->text), {resource}));
  Part("pivot/panel_01_anchor/panel_01_anim/image/text").Write("Level\nComplete");
  for (int number = 1; number <= 3; ++number) {
    Part(Format("pivot/panel_02_anchor/panel_02_anim/{0:00}/text_{0:00}", {number}))
        .Write(L::T(DIFFICULTY_TEXTS[number - 1]));
    if (row->shows_amounts) ShowAmount(number);
  }
}

// Levels give turns, or packs of them, and ShowAmount counts the turns.
void UIGvntFieldPlayLevels::ShowAmount(int number) {
  // The reference cast throws std::bad_cast for an event of another family, so shows_amounts
  // belongs in rows for win streaks.
  const auto* const entry =
      dynamic_cast<const GvntWinStreaksRewards&>(*base_gvnt).FindRewardSpec(DIFFICULTIES[number - 1], 0);
  if (!entry || entry->reward.empty()) return;
  ItemAmount turns = GetAvailableItem(entry->reward);
  if (const auto* const pack = base_gvnt->hub.configs->Find<ProtoMysteryBox>(turns.proto_id)) {
    // A pack counts by its first item: 2 packs of 5 turns are shown as x10.
    const SettledItems content = RewardUtils::GetAllUniqueItems(pack->reward);
    turns.amount *= content.empty() ? 0 : content.front().amount;
  }
  Part(Format("pivot/panel_02_anchor/panel_02_anim/{0:00}/text_counter", {number}))
      .Write(Format("x{0}", {turns.amount}));
}

void UIGvntFieldPlayLevels::OnExit() {
  // Copied first, so that the callback stays valid whatever closing does to the window.
  const auto go_on = on_exit;
  CloseSelf();
  if (go_on) go_on();
}

bool UIGvntFieldPlayLevels::OnAndroidBack() {
  OnExit();
  return true;
}

void UIGvntFieldPlayLevels::OnPlay() {
  const GvntBase& gvnt = *base_gvnt;
  const GvntProgress& progress = gvnt.progress();
  const bool is_over = GvntExtensions::IsFinishedOrTimedOut(gvnt), is_confirmed = progress.is_ending_confirmed;
  // An event that is over gets past this only with its ending unconfirmed, and then only if
  // NeedConfirmEnding holds, or NeedConfirmLose with the progress incomplete. Where both hold, the
  // ending notice below comes first.
  if (is_over && !(gvnt.NeedConfirmEnding() && !is_confirmed) &&
      !(gvnt.NeedConfirmLose() && !progress.IsProgressCompleted() && !is_confirmed))
    return OnExit();
  CloseSelf();
  if (is_over && gvnt.NeedConfirmEnding())
    gvnt.ui_actions.EndingNotice();
  else if (is_over)
    gvnt.ui_actions.Lose();
  else if (!UIM3Helper::PlayNextLevel(true))
    G::self->idle_mode->IdleHudShowOrOpen();
}

}  // namespace game
