#include "events/popups/ui_gvnt_endings.h"

#include "common/g.h"
#include "common/l.h"
#include "events/families/gvnt_with_quest_rewards.h"
#include "events/gvnt_extensions.h"
#include "events/hud/ui_gvnt_area_marker.h"
#include "events/location/ui_gvnt_location_hud.h"
#include "events/popups/ui_gvnt_lose_confirmation.h"
#include "events/ui/gvnt_helper.h"
#include "ui/ui.h"
#include "ui/ui_extensions.h"
#include "ui/windows/ui_idle_hud_base.h"
#include "world/idle/game_mode_idle.h"

namespace game {
namespace {

constexpr const char* kNoticePlate = "plate_anchor/plate_anim/";
constexpr const char* kObject = "object_pivot/object_anim/";

void BackTo(const GvntBase& event, bool to_special_shop) {
  if (to_special_shop)
    event.ui_actions.SpecialShop();
  else
    event.ui_actions.Main();
}

void SetupButton(UIWindowBase& window, const std::string& path, std::string caption, std::function<void()> action) {
  UIExtensions::ChildText(window.GetChild(path), "image/text", std::move(caption));
  window.MakeButton(path, std::move(action));
}

}  // namespace

// The announcement

void UIGvntEnding::SafeStart() {
  const std::string plate = kNoticePlate;
  const ConfGvntTexts& texts = base_gvnt->texts;
  GetChild(plate + "btn_container/red_btn_anchor").SetActive(false);
  GetChild(plate + "btn_container/green_btn_anchor").SetActive(true);
  ChildText(plate + "title/text_container_01/text", texts.ending_title());
  ChildText(plate + "plate_anchor/plate/text_01", texts.ending_text_1());
  ChildText(plate + "text", texts.ending_text_2());
  SetupButton(*this, plate + "btn_container/green_btn_anchor/green_btn", texts.ending_go_btn_title(),
              [this] { GoToEvent(); });
  MakeButton(plate + "close_btn", [this] { OnExit(); });
}

void UIGvntEnding::GoToEvent() {
  CloseSelf();
  BackTo(*base_gvnt, GvntExtensions::IsSpecialShopMode(*base_gvnt));
}

void UIGvntEnding::OnExit() {
  CloseSelf();
  base_gvnt->ui_actions.EndingNotice();
}

// The question

void UIGvntEndingNotice::SafeStart() {
  for (const std::string& button : {row->green_btn, row->red_btn}) {
    GetChild(row->panel + button).SetActive(true);
    GetChild(row->panel + button).Parent()->SetActive(true);
  }
  ChildText(row->panel + row->title, L::T("Событие завершилось"));
  ChildText(row->panel + row->text, L::T("Вернуться сюда уже будет нельзя!"));
  ChildText(row->panel + row->question, L::T("Вы уверены, что у вас не осталось важных дел?"));
  SetupButton(*this, row->panel + row->green_btn, L::T("Остаться"), [this] { OnStay(); });
  SetupButton(*this, row->panel + row->red_btn, L::T("Выйти"), [this] { OnExit(); });
  MakeButton(row->panel + "close_btn", [this] { OnExit(); });
}

void UIGvntEndingNotice::OnStay() {
  CloseSelf();
  BackTo(*base_gvnt, row->is_of_quest_board ? base_gvnt->progress().IsProgressCompleted()
                                            : GvntExtensions::IsSpecialShopMode(*base_gvnt));
}

void UIGvntEndingNotice::OnExit() {
  base_gvnt->progress().ConfirmEnding();
  CloseSelf();
  if (!UIGvntHelper::CheckOutro(*base_gvnt)) UIIdleHudBase::Show();
}

void UIGvntQuestTasksEnding::SafeStart() {
  const auto& event = dynamic_cast<const GvntWithQuestRewards&>(*base_gvnt);
  event.ClaimNotSeenTasks();
  can_exchange = event.CanExchangeCurrentReward() || event.CanExchangeCurrentSpecialReward();
  const std::string object = kObject;
  ChildText(object + "title/text", event.GetTitle());
  ChildText(object + "illustration/text", L::T("Событие завершилось"));
  ChildText(
      object + "bottom_message_container/text_enter",
      can_exchange ? event.texts.quest_tasks_ending_text() : L::T("Скоро будут новые события.  Следите за новостями!"));
  if (SceneObject* red = FindChild(object + "red_btn")) {
    red->SetActive(false);
    UIExtensions::AlignUISlots({&GetChild(object + "green_btn"), red});
  }
  SetupButton(*this, object + "green_btn", L::T("Понятно"), [this] { OnExit(); });
  MakeButton(object + "close_btn", [this] { OnExit(); });
}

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
  const bool is_complete = base_gvnt->progress().IsProgressCompleted();
  const std::string object = kObject;
  GetChild(object + "illustration/illustration_01").SetActive(is_complete);
  GetChild(object + "illustration/illustration_02").SetActive(!is_complete);
  ChildText(object + "title/text", base_gvnt->GetTitle());
  ChildText(object + "illustration/text", L::T("Событие закончилось"));
  ChildText(object + "bottom_message_container/text_enter",
            is_complete ? base_gvnt->texts.ending_confirmation_complete_description()
                        : base_gvnt->texts.ending_confirmation_description());
  SetupButton(*this, object + "green_btn", is_complete ? L::T("Отлично") : L::T("Понятно"), [this] { CloseSelf(); });
  MakeButton(object + "close_btn", [this] { CloseSelf(); });
}

// The event's main window may have led here, and has sent the HUD away.
void UIGvntEndingConfirmation::OnClose() {
  base_gvnt->progress().ConfirmEnding();
  UIGvntBase::OnClose();
  if (!dynamic_cast<const IGvntWithLocation*>(base_gvnt)) UIIdleHudBase::Show();
}

void UIGvntLocationEndingConfirmation::OnClose() {
  UIGvntEndingConfirmation::OnClose();
  UI::Close<UIGvntLocationHud>();
  GvntBase& event = *base_gvnt;
  const GvntProgress& progress = event.progress();
  if (progress.IsProgressCompleted() || progress.GetCurrentProgress() < 1) return OnCloseUICongratulations(event);
  if (G::self->idle_mode->IsUIModeDefault()) {
    event.ui_actions.Location(GvntLocationMode::Idle);
    dynamic_cast<IGvntWithLocation&>(event).SetUIGvntMode();
  }
  event.ui_actions.LocationCongratulations([&event] { OnCloseUICongratulations(event); });
}

void UIGvntLocationEndingConfirmation::OnCloseUICongratulations(GvntBase& event) {
  UI::Close<UIGvntLocation>();
  dynamic_cast<IGvntWithLocation&>(event).ReturnToIdle();
}

void UIGvntLoseConfirmation::SafeStart() {
  const std::string object = kObject;
  ChildText(object + "title/text", base_gvnt->GetTitle());
  ChildText(object + "illustration/text", L::T("Событие закончилось"));
  ChildText(object + "bottom_message_container/text_enter", base_gvnt->texts.ending_confirmation_description());
  SetupButton(*this, object + "green_btn", L::T("Понятно"), [this] { CloseSelf(); });
  MakeButton(object + "close_btn", [this] { CloseSelf(); });
}

void UIGvntLoseConfirmation::OnClose() {
  base_gvnt->progress().ConfirmEnding();
  UIGvntAreaMarker::Hide(*base_gvnt);
  UIGvntBase::OnClose();
  UIIdleHudBase::Show();
}

}  // namespace game
