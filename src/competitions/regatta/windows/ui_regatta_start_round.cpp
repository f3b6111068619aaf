/*
 * Shows the stage's invitation with a countdown and takes the player into the round. Open hands
 * over the regatta before Start fills the layout from the current stage. The green button leads to
 * Next, which closes the window, opens the main one or asks to join through TryJoin, depending on
 * the regatta's state at the time of the tap.
 */
#include "competitions/regatta/windows/ui_regatta_start_round.h"

#include "common/l.h"
#include "common/object_tree.h"
#include "competitions/regatta/regatta_helper.h"
#include "competitions/regatta/regatta_hub.h"
#include "competitions/regatta/windows/ui_regatta.h"
#include "core/math_utils.h"
#include "ui/players/ui_helper.h"
#include "ui/ui.h"
#include "ui/ui_extensions.h"
#include "ui/widgets/timer_view.h"

namespace game {

void UIRegattaStartRound::Open(Regatta& regatta, bool wait_other_ui) {
  const auto init = [&regatta](UIRegattaStartRound& window) { window.regatta = &regatta; };
  UI::OpenAsync<UIRegattaStartRound>({.init = init, .wait_other_ui = wait_other_ui}).Forget();
}

void UIRegattaStartRound::Start() {
  const ConfRoyalRegattaStage& stage = regatta->GetCurrentStage();
  UIRegattaStageVariants::SetAllBelow(Owner(), stage.id);
  Part("object_pivot/object_anim/close_btn").OnPress([this] { CloseSelf(); });
  Part("object_pivot/object_anim/green_btn_anchor/green_btn").OnQuietPress([this] { Next(); });
  Part("object_pivot/object_anim/green_btn_anchor/green_btn/image/text").Write(L::T("Начать"));
  Part("object_pivot/object_anim/title/text")
      .Write(L::T("Королевская Регата {0}", {NumberUtil::ToRoman(std::int32_t(stage.id))}));
  Part("object_pivot/object_anim/description").Write(stage.description());
  SetupTimer();
}

void UIRegattaStartRound::SetupTimer() {
  TimerView& timer = UIHelper::AddTimerViewWithLeadingMinutes(Part("object_pivot/object_anim/time_counter/text"));
  timer.end_time_text = L::T("Завершено");
  timer.Init([this] { return regatta->SecondsLeft(); });
  // Only the text changes. The button still calls Next, which closes the window once the regatta
  // is no longer active.
  timer.on_time_run_out = [this] {
    Part("object_pivot/object_anim/green_btn_anchor/green_btn/image/text").Write(L::T("Закрыть"));
  };
}

void UIRegattaStartRound::Next() {
  if (!regatta->IsActive()) return CloseSelf();
  // Somebody who has already joined goes straight on, without another request.
  if (regatta->IsJoinedRound()) return OpenMainUI();
  TryJoin(this, *regatta).Forget();
}

// TryJoin lets the player try again when there is no answer.
Task<void> UIRegattaStartRound::TryJoin(Ref<UIRegattaStartRound> window, Regatta& regatta) {
  const RegattaJoinRoundStatus joined = co_await UIRegattaHelper::JoinRound(regatta).ToItsEnd();
  using enum EnumRegattaJoinRoundStatus;
  // The window may have been closed during the request, so it is held as a Ref and checked before
  // use; this is also why the method is static.
  if (!window) co_return;
  // AlreadyJoined counts as success: the player is in the round either way. Any other failure but
  // NotActive leaves the window open with a message at the button.
  if (joined.success || joined.status == AlreadyJoined)
    window->OpenMainUI();
  else if (joined.status == NotActive)
    window->CloseSelf();
  else
    UIExtensions::ShowInfoFText(window->Part("object_pivot/object_anim/green_btn_anchor/green_btn"),
                                L::T("Нет подключения к интернету"));
}

void UIRegattaStartRound::OpenMainUI() {
  UIRegattaBase::OpenFromIdleMode(*regatta);
  CloseSelf();
}

}  // namespace game
