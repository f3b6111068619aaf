#include "progression/record_names.h"
#include "records/world/characters.h"
#include "save/configs.h"
#include "ui/dialogs/ui_cutscene_letter_base.h"
#include "ui/sound/sound.h"
#include "ui/ui.h"
#include "world/camera/ui_intro_location_pan_animation.h"
#include "world/characters/dialogs/dialog.h"
#include "world/characters/dialogs/dialog_animations.h"
#include "world/cutscenes/cutscene_player.h"
#include "world/cutscenes/story_window.h"
#include "world/cutscenes/windows/ui_cutscene_banners.h"
#include "world/cutscenes/windows/ui_cutscene_casket.h"
#include "world/cutscenes/windows/ui_cutscene_character_fact.h"
#include "world/cutscenes/windows/ui_cutscene_intro_location_pan.h"
#include "world/cutscenes/windows/ui_cutscene_text_card.h"

namespace game {
namespace {

float CardAlpha(const CutsceneDialog& node, float t) {
  const float fade_in = node.fade_in_percent, fade_out = node.fade_out_percent;
  if (t < fade_in) return fade_in < 0.01f ? 1 : Clamp01(t / fade_in);
  if (t >= 1 - fade_out) return fade_out < 0.01f ? 1 : 1 - Clamp01((t - (1 - fade_out)) / fade_out);
  return 1;
}

}  // namespace

void CutscenePlayer::InitUI() {
  dialog_root_ui = ui_root["cutscene_canvas/cutscene_dialog"];
  if (!is_mini_cutscene) dialog_root_ui->SetActive(false);  // or it may be another player's
  ui_root["cutscene_bubble_canvas/bubble"].Hide();
}

bool CutscenePlayer::UpdateDialog(const CutsceneDialog& node) {
  if (!IsPlayTime(node) || IsFuture(node)) return false;
  const StoryWindow* kind = StoryWindow::Of(node.type);
  if (!kind) return true;
  using enum StoryWindow::Family;
  switch (kind->family) {
    case Cues: UpdateDialogWithCue(node); break;
    case Fact: UpdateDialogWithFact(node); break;
    case Card: UpdateDialogWithText(node, *kind->window); break;
    case SmartCard: UpdateSmartDialogUI(node, *kind->window); break;
    case Page: UpdatePage(node, *kind); break;
    case PagedNote: UpdateSimplePagedNote(node, *kind->window); break;
    case Casket: UpdateCasket(node, *kind->window); break;
    case Letter: UpdateLetter(node, *kind->window); break;
    case GvntIntro: UpdateGvntIntroText(node, *kind->window); break;
    case Skip: UpdateSkip(node, *kind->window); break;
    case LocationPan: UpdateLocationPan(node, *kind->window); break;
  }
  return true;
}

// Opening windows

bool CutscenePlayer::CanOpen(const WindowClass& type) const {
  return !current_cutscene_dialog && !UI::Find(type, UI::Open);
}

template <class Window>
Window* CutscenePlayer::Open(const CutsceneDialog& node, const WindowClass& type, const std::string& prefab) {
  if (!CanOpen(type)) return nullptr;
  CloseWindow();
  auto& opened = dynamic_cast<Window&>(UI::OpenSync(type, prefab));
  Adopt(node, opened);
  return &opened;
}

void CutscenePlayer::Adopt(const CutsceneDialog& node, UIWindowBase& opened) {
  current_cutscene_dialog = &node;
  window = &opened;
  opened.AddCloseCb([player = weak_from_this(), closing = window] {
    if (const auto alive = player.lock(); alive && alive->window == closing) alive->window = nullptr;
  });
}

void CutscenePlayer::PauseFor(const CutsceneDialog& node) {
  SetRepeatTime(node, nullptr);
  hide_speed = 0;
}

std::function<void()> CutscenePlayer::WhileCurrent(void (CutscenePlayer::*handler)()) {
  return [player = weak_from_this(), node = current_cutscene_dialog, handler] {
    const auto alive = player.lock();
    if (alive && !alive->is_closed && alive->current_cutscene_dialog == node) (*alive.*handler)();
  };
}

void CutscenePlayer::CloseWindow() {
  if (const Ref<UIWindowBase> closing = std::exchange(window, nullptr)) closing->CloseSelf();
}

// Windows that stop the clock

void CutscenePlayer::UpdateDialogWithFact(const CutsceneDialog& node) {
  if (!node.fact || !configs.Find<ProtoCharacter>(node.fact->character_id) ||
      !CanOpen(WindowClass::Of<UICutsceneCharacterFact>()))
    return;
  CloseWindow();
  const auto on_open = [&](UICutsceneCharacterFactBase& card) {
    Adopt(node, card);
    PauseFor(node);
    card.AddCloseCb(WhileCurrent(&CutscenePlayer::ResetCurrentDialog));
    card.auto_skip = auto_skip;
  };
  if (node.type == CutsceneDialogType::FACT_FIRST)
    UICutsceneCharacterFactFirst::Show(configs, node.fact->character_id, node.fact->number, on_open);
  else
    UICutsceneCharacterFact::Show(configs, node.fact->character_id, node.fact->number, on_open, true);
}

void CutscenePlayer::UpdateSimpleDialog(const CutsceneDialog& node, const WindowClass& type,
                                        const std::string& prefab) {
  auto* page = Open<UICutsceneSimpleWindow>(node, type, prefab);
  if (!page) return;
  PauseFor(node);
  page->auto_skip = auto_skip;
  page->title = node.title;
  page->text = node.text;
  page->AddCloseCb(WhileCurrent(&CutscenePlayer::ResetCurrentDialog));
}

void CutscenePlayer::UpdatePage(const CutsceneDialog& node, const StoryWindow& kind) {
  const ConfUI* const own = kind.own_window ? kind.own_window() : nullptr;
  if (IsValid(own)) return UpdateSimpleDialog(node, WindowClass::Named(own->ui_class), own->prefab);
  UpdateSimpleDialog(node, *kind.window);
}

void CutscenePlayer::UpdateSimplePagedNote(const CutsceneDialog& node, const WindowClass& type) {
  auto* note = Open<UICutscenePagedNote>(node, type);
  if (!note) return;
  PauseFor(node);
  note->auto_skip = auto_skip;
  note->title = node.title;
  note->text = node.text;
  note->signature = node.signature;
  note->AddCloseCb(WhileCurrent(&CutscenePlayer::ResetCurrentDialog));
}

void CutscenePlayer::UpdateCasket(const CutsceneDialog& node, const WindowClass& type) {
  auto* casket = Open<UICutsceneCasket>(node, type);
  if (!casket) return;
  PauseFor(node);
  casket->auto_skip = auto_skip;
  casket->OnProceed = WhileCurrent(&CutscenePlayer::ResetCurrentDialog);
}

void CutscenePlayer::UpdateLetter(const CutsceneDialog& node, const WindowClass& type) {
  auto* letter = Open<UICutsceneLetterBase>(node, type);
  if (!letter) return;
  PauseFor(node);
  letter->title = node.title;
  letter->text = node.text;
  letter->signature = node.signature;
  letter->on_close = WhileCurrent(&CutscenePlayer::ResetCurrentDialog);
  letter->auto_skip = auto_skip;
  letter->addition_effect = node.type != CutsceneDialogType::LETTER_WROTH_CLEAR;
}

void CutscenePlayer::UpdateGvntIntroText(const CutsceneDialog& node, const WindowClass& type) {
  auto* intro = Open<UICutsceneGvntIntro>(node, type);
  if (!intro) return;
  PauseFor(node);
  intro->text = node.text;
  intro->auto_skip = auto_skip;
  intro->AddCloseCb(WhileCurrent(&CutscenePlayer::ResetCurrentDialog));
}

// Windows that run with it

void CutscenePlayer::UpdateDialogWithText(const CutsceneDialog& node, const WindowClass& type) {
  if (auto* card = Open<UICutsceneAlphaWindowBase>(node, type)) {
    card->title = node.title;
    card->text = node.text;
    card->enable_background = node.enable_text_background;
  }
  if (window && current_cutscene_dialog == &node)
    dynamic_cast<UICutsceneAlphaWindowBase&>(*window).alpha(CardAlpha(node, Time01(node)));
}

void CutscenePlayer::UpdateSmartDialogUI(const CutsceneDialog& node, const WindowClass& type) {
  if (auto* card = Open<UICutsceneSmartWindowBase>(node, type)) card->text = node.text;
  if (window && current_cutscene_dialog == &node)
    dynamic_cast<UICutsceneSmartWindowBase&>(*window).SmartUpdate(node, current_time);
}

void CutscenePlayer::UpdateSkip(const CutsceneDialog& node, const WindowClass& type) {
  auto* offer = Open<UICutsceneSkip>(node, type);
  if (!offer) return;
  offer->player = weak_from_this();
  offer->AddCloseCb(WhileCurrent(&CutscenePlayer::ResetCurrentDialog));
}

void CutscenePlayer::UpdateLocationPan(const CutsceneDialog& node, const WindowClass& type) {
  if (auto* intro = Open<UICutsceneIntroLocationPan>(node, type)) {
    intro->auto_skip = auto_skip;
    intro->pan->fade_fraction_start = node.fade_in_percent;
    intro->pan->fade_fraction_end_out = intro->pan->fade_fraction_end_in = node.fade_out_percent * 0.5f;
    intro->AddCloseCb(WhileCurrent(&CutscenePlayer::RestartPlaybackAfterDialog));
  }
  if (window && current_cutscene_dialog == &node)
    dynamic_cast<UICutsceneIntroLocationPan&>(*window).pan->Sample(Time01(node));
}

// The dialog panel

void CutscenePlayer::UpdateDialogWithCue(const CutsceneDialog& node) {
  if (current_cutscene_dialog == &node) return;
  current_cutscene_dialog = &node;
  dialog->Reset(&node.cues);
  SetRepeatTime(node, dialog->Get());
  ShowDialog();
  if (node.cues.empty()) ResetCurrentDialog();  // there is nothing to tap
}

void CutscenePlayer::ShowDialog() {
  Sound::PlayOnceAt("sound/ui/dialog_appear");
  dialog_root_ui->GetOrAdd<DialogAnimations>().Show(*dialog, configs, *this, scene.dialog_avatars, auto_skip);
}

void CutscenePlayer::HideDialog() {
  if (!is_mini_cutscene && dialog_root_ui) dialog_root_ui->GetOrAdd<DialogAnimations>().Hide();
}

void CutscenePlayer::HideDialogForce() {
  if (!is_mini_cutscene && dialog_root_ui) dialog_root_ui->SetActive(false);
}

void CutscenePlayer::SkipDialog() {
  if (!current_cutscene_dialog || current_cutscene_dialog->type == CutsceneDialogType::LETTER_POETRY) return;
  if (current_cutscene_dialog->type != CutsceneDialogType::DIALOG) return ResetCurrentDialog();
  if (dialog_root_ui->GetOrAdd<DialogAnimations>().SkipTextAnimation(*dialog)) return;
  if (!dialog->Next()) return ResetCurrentDialog();
  UpdateRepeatTime();
  ShowDialog();
}

void CutscenePlayer::SkipAllDialog() {
  if (!current_cutscene_dialog) return;
  if (current_cutscene_dialog->type == CutsceneDialogType::DIALOG)
    while (dialog->Next()) UpdateRepeatTime();
  ResetCurrentDialog();
}

// Holding the clock, and letting it go

void CutscenePlayer::CheckCurrentDialog() {
  const CutsceneDialog* node = current_cutscene_dialog;
  if (!node) return;
  if (!IsPlayTime(*node)) {
    ResetCurrentDialog();
    current_cutscene_dialog = nullptr;
  } else if (const CutsceneDialogCue* cue = node->type == CutsceneDialogType::DIALOG ? dialog->Get() : nullptr) {
    const float finish = node->GetCueRepeatFinish(*cue);
    if (node->GetCueRepeatStart(*cue) != finish && current_frame() > finish) SkipDialog();
  }
}

void CutscenePlayer::SetRepeatTime(const CutsceneDialog& node, const CutsceneDialogCue* current_cue) {
  const bool has_own = current_cue && current_cue->repeat_start < current_cue->repeat_finish;
  repeat_start = has_own ? node.GetCueRepeatStart(*current_cue) : node.GetRepeatStart();
  repeat_finish = has_own ? node.GetCueRepeatFinish(*current_cue) : node.GetRepeatFinish();
}

void CutscenePlayer::UpdateRepeatTime() {
  const double old_finish = repeat_finish;
  SetRepeatTime(*current_cutscene_dialog, dialog->Get());
  if (repeat_finish != old_finish && speed > 0) pending_current_time = old_finish * FRAME;
}

void CutscenePlayer::ResetCurrentDialog() {
  HideDialog();
  CloseWindow();
  RestartPlaybackAfterDialog();
}

void CutscenePlayer::RestartPlaybackAfterDialog() {
  if (repeat_finish != 0 && speed > 0) pending_current_time = repeat_finish * FRAME;
  repeat_start = repeat_finish = 0;
  hide_speed = 1;
}

}  // namespace game
