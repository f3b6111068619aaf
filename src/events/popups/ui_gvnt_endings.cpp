/*
 * Takes the player out of an event that is over. What the windows share is the event's progress,
 * on which ConfirmEnding is called once the player is done. The announcement, the notice and the
 * quest board's ending either lead back into the event through BackTo, leaving the ending
 * unconfirmed, or take the way out. The confirmations and the lose window offer no way back and
 * confirm in OnClose.
 */
#include "events/popups/ui_gvnt_endings.h"

#include "common/g.h"
#include "common/l.h"
#include "events/families/gvnt_with_quest_rewards.h"
#include "events/gvnt_extensions.h"
#include "events/hud/ui_gvnt_area_marker.h"
#include "events/location/ui_gvnt_location_hud.h"
#include "events/popups/ui_gvnt_lose_confirmation.h"
#include "events/progress/gvnt_progress.h"
#include "events/ui/gvnt_helper.h"
#include "ui/ui.h"
#include "ui/ui_extensions.h"
#include "ui/windows/ui_idle_hud_base.h"
#include "world/idle/game_mode_idle.h"

namespace game {
namespace {

constexpr const char* NOTICE_PLATE = "plate_anchor/plate_anim/";
constexpr const char* OBJECT = "object_pivot/object_anim/";

// The event's windows would spend what the next one of its kind gives, which may have begun meanwhile.
void BackTo(const GvntBase& event, bool to_special_shop) {
  // A successor outranks both of the event's windows, so the special shop isn't opened either once
  // there is one.
  if (GvntExtensions::HasSuccessor(event))
    UIIdleHudBase::Show();
  else if (to_special_shop)
    event.ui_actions.SpecialShop();
  else
    event.ui_actions.Main();
}

// The button must hold its caption at image/text below its own path.
void SetupButton(UIWindowBase& window, const std::string& path, std::string caption, std::function<void()> action) {
  window.Part(path)["image/text"].Write(std::move(caption));
  window.Part(path).OnPress(std::move(action));
}

}  // namespace

// The announcement

void UIGvntEnding::SafeStart() {
  const std::string plate = NOTICE_PLATE;
  const ConfGvntTexts& texts = base_gvnt->texts;
  Part(plate + "btn_container/red_btn_anchor").Hide();
  Part(plate + "btn_container/green_btn_anchor").Show();
  Part(plate + "title/text_container_01/text").Write(texts.ending_title());
  Part(plate + "plate_anchor/plate/text_01").Write(texts.ending_text_1());
  Part(plate + "text").Write(texts.ending_text_2());
  SetupButton(*this, plate + "btn_container/green_btn_anchor/green_btn", texts.ending_go_btn_title(),
              [this] { GoToEvent(); });
  Part(plate + "close_btn").OnPress([this] { OnExit(); });
}

void UIGvntEnding::GoToEvent() {
  CloseSelf();
  // Handlers here read base_gvnt after CloseSelf, so they rely on the window object outliving that
  // call. Nothing is confirmed on this path, and the ending stays open.
  BackTo(*base_gvnt, GvntExtensions::IsSpecialShopMode(*base_gvnt));
}

// Where no notice asks the player, leaving is the answer: or else the announcement would come at every return home.
void UIGvntEnding::OnExit() {
  CloseSelf();
  // Where a notice is configured, the confirmation is left to the player's answer there.
  if (!base_gvnt->ui_actions.Has(base_gvnt->ui_actions_conf.ending_notice)) base_gvnt->progress().ConfirmEnding();
  base_gvnt->ui_actions.EndingNotice();
}

// The question

void UIGvntEndingNotice::SafeStart() {
  // The row must be set before SafeStart, since it supplies the paths of the parts. The parent of
  // each button is activated too, because a button under an inactive parent would stay invisible.
  for (const std::string& button : {row->green_btn, row->red_btn}) {
    Part(row->panel + button).Show();
    Part(row->panel + button)->Parent()->SetActive(true);
  }
  Part(row->panel + row->title).Write(L::T("Событие завершилось"));
  Part(row->panel + row->text).Write(L::T("Вернуться сюда уже будет нельзя!"));
  Part(row->panel + row->question).Write(L::T("Вы уверены, что у вас не осталось важных дел?"));
  SetupButton(*this, row->panel + row->green_btn, L::T("Остаться"), [this] { OnStay(); });
  SetupButton(*this, row->panel + row->red_btn, L::T("Выйти"), [this] { OnExit(); });
  Part(row->panel + "close_btn").OnPress([this] { OnExit(); });
}

// Staying doesn't confirm the ending, so the question remains unanswered.
void UIGvntEndingNotice::OnStay() {
  CloseSelf();
  BackTo(*base_gvnt, row->is_of_quest_board ? base_gvnt->progress().IsProgressCompleted()
                                            : GvntExtensions::IsSpecialShopMode(*base_gvnt));
}

void UIGvntEndingNotice::OnExit() {
  base_gvnt->progress().ConfirmEnding();
  CloseSelf();
  // The HUD is shown here only if CheckOutro returns false; otherwise this handler leaves the
  // screen to it.
  if (!UIGvntHelper::CheckOutro(*base_gvnt)) UIIdleHudBase::Show();
}

void UIGvntQuestTasksEnding::SafeStart() {
  const auto& event = dynamic_cast<const GvntWithQuestRewards&>(*base_gvnt);
  event.ClaimNotSeenTasks();
  // This is read after ClaimNotSeenTasks, so whatever the claim changes is counted. The result is
  // kept in a member so that the text shown now and the way OnExit takes later agree.
  can_exchange = event.CanExchangeCurrentReward() || event.CanExchangeCurrentSpecialReward();
  const std::string object = OBJECT;
  Part(object + "title/text").Write(event.GetTitle());
  Part(object + "illustration/text").Write(L::T("Событие завершилось"));
  Part(object + "bottom_message_container/text_enter")
      .Write(can_exchange ? event.texts.quest_tasks_ending_text()
                          : L::T("Скоро будут новые события.  Следите за новостями!"));
  // The red button is optional in the layout. Where it exists, it is hidden before the slots are
  // aligned.
  if (const Place red = FindPart(object + "red_btn")) {
    red.Hide();
    UIExtensions::AlignUISlots({Part(object + "green_btn"), red});
  }
  SetupButton(*this, object + "green_btn", L::T("Понятно"), [this] { OnExit(); });
  Part(object + "close_btn").OnPress([this] { OnExit(); });
}

// The button, the cross, a background click and the back key all end here. While something can
// still be exchanged, the player is led back and the ending stays unconfirmed; otherwise it is
// confirmed and the HUD returns.
void UIGvntQuestTasksEnding::OnExit() {
  CloseSelf();
  if (can_exchange) {
    BackTo(*base_gvnt, base_gvnt->progress().IsProgressCompleted());
  } else {
    base_gvnt->progress().ConfirmEnding();
    UIIdleHudBase::Show();
  }
}

bool UIGvntQuestTasksEnding::OnAndroidBack() {
  OnExit();
  return true;
}

// Confirmation of the ending

void UIGvntEndingConfirmation::SafeStart() {
  // One flag picks the illustration, the description and the caption, so the three can't
  // contradict each other.
  const bool is_complete = base_gvnt->progress().IsProgressCompleted();
  const std::string object = OBJECT;
  Part(object + "illustration/illustration_01").Show(is_complete);
  Part(object + "illustration/illustration_02").Show(!is_complete);
  Part(object + "title/text").Write(base_gvnt->GetTitle());
  Part(object + "illustration/text").Write(L::T("Событие закончилось"));
  Part(object + "bottom_message_container/text_enter")
      .Write(is_complete ? base_gvnt->texts.ending_confirmation_complete_description()
                         : base_gvnt->texts.ending_confirmation_description());
  SetupButton(*this, object + "green_btn", is_complete ? L::T("Отлично") : L::T("Понятно"), [this] { CloseSelf(); });
  Part(object + "close_btn").OnPress([this] { CloseSelf(); });
}

// The event's main window may have led here, and has sent the HUD away.
void UIGvntEndingConfirmation::OnClose() {
  base_gvnt->progress().ConfirmEnding();
  UIGvntBase::OnClose();
  // For an event with a location the HUD is not shown yet: UIGvntLocationEndingConfirmation brings
  // it back after the location has been left.
  if (!dynamic_cast<const IGvntWithLocation*>(base_gvnt)) UIIdleHudBase::Show();
}

void UIGvntLocationEndingConfirmation::OnClose() {
  // The base confirms the ending first, so it is confirmed whichever branch follows.
  UIGvntEndingConfirmation::OnClose();
  UI::Close<UIGvntLocationHud>();
  GvntBase& event = *base_gvnt;
  const GvntProgress& progress = event.progress();
  // Congratulations are for those who got part of the way. Progress 0 or a completed event goes
  // straight home, while an unfinished event with progress 3 gets them.
  if (progress.IsProgressCompleted() || progress.GetCurrentProgress() < 1) return OnCloseUICongratulations(event);
  // From the default UI mode the location has to be opened and the event's mode set before the
  // congratulations are asked for.
  if (G::self->idle_mode->IsUIModeDefault()) {
    event.ui_actions.Location(GvntLocationMode::Idle);
    dynamic_cast<IGvntWithLocation&>(event).SetUIGvntMode();
  }
  // The callback captures the event and not this window, which is closing by then.
  // OnCloseUICongratulations is static for the same reason.
  event.ui_actions.LocationCongratulations([&event] { OnCloseUICongratulations(event); });
}

void UIGvntLocationEndingConfirmation::OnCloseUICongratulations(GvntBase& event) {
  UI::Close<UIGvntLocation>();
  // The location window is closed and idle restored before the HUD is shown over the house.
  dynamic_cast<IGvntWithLocation&>(event).ReturnToIdle();
  UIIdleHudBase::Show();  // the field of who has won everything lies over the house
}

void UIGvntLoseConfirmation::SafeStart() {
  const std::string object = OBJECT;
  Part(object + "title/text").Write(base_gvnt->GetTitle());
  Part(object + "illustration/text").Write(L::T("Событие закончилось"));
  Part(object + "bottom_message_container/text_enter").Write(base_gvnt->texts.ending_confirmation_description());
  SetupButton(*this, object + "green_btn", L::T("Понятно"), [this] { CloseSelf(); });
  Part(object + "close_btn").OnPress([this] { CloseSelf(); });
}

void UIGvntLoseConfirmation::OnClose() {
  base_gvnt->progress().ConfirmEnding();
  // This window also removes the event's area marker, and it shows the HUD whether or not the
  // event has a location.
  UIGvntAreaMarker::Hide(*base_gvnt);
  UIGvntBase::OnClose();
  UIIdleHudBase::Show();
}

}  // namespace game
