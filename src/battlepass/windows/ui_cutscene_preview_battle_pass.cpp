/*
 * Fills the window that stands over a decor's preview, and registers it for the
 * PREVIEW_BATTLE_PASS dialogs. The active season may bring a window, a colour and the player's VIP
 * state into it; without a season the defaults below hold.
 */
#include "battlepass/windows/ui_cutscene_preview_battle_pass.h"

#include <string>

#include "battlepass/battle_pass_helper.h"
#include "battlepass/battle_pass_hub.h"
#include "common/g.h"
#include "common/l.h"
#include "records/battlepass/battle_pass.h"
#include "ui/place.h"
#include "ui/windows/window_class.h"
#include "world/cutscenes/preview_banner.h"
#include "world/cutscenes/story_window.h"

namespace game {
namespace {

const BattlePass* PreviewedSeason() {
  // G::self is read only in a running game; elsewhere there is simply no season.
  return G::InGame() ? G::self->battle_pass_hub->FindActive() : nullptr;
}

const ConfUI* PreviewOfSeason() {
  const BattlePass* const pass = PreviewedSeason();
  return pass ? &pass->GetProto()->decor_preview_ui : nullptr;
}

}  // namespace

void UICutscenePreviewBattlePass::Register() {
  WindowClass::Register<UICutscenePreviewBattlePass>();
  // PreviewOfSeason is passed as a function and not called here, so registering does not need a
  // season.
  StoryWindow::Add(CutsceneDialogType::PREVIEW_BATTLE_PASS, {.family = StoryWindow::Family::Page,
                                                             .window = &WindowClass::Of<UICutscenePreviewBattlePass>(),
                                                             .own_window = PreviewOfSeason});
}

void UICutscenePreviewBattlePass::OnStart() {
  std::string colour = "#fff47b";
  bool is_vip = false;
  if (const BattlePass* pass = PreviewedSeason()) {
    is_vip = UIBattlePassHelper::HasVip(*pass);
    // An empty colour in the record keeps the default.
    if (const std::string& own = pass->GetProto()->decor_preview_golden_ticket_color; !own.empty()) colour = own;
  }
  // A text that is already set goes before this one. Players with VIP see neither, as they get a
  // sentence of their own below.
  if (text.empty()) text = L::T("Купите <b>Королевскую карту</b> и получите уникальный декор для вашего сада!");
  PreviewBanner::Setup(*this, is_vip ? L::T("Откройте этот этап и получите уникальный декор для сада!")
                                     : PreviewBanner::Recoloured(text, colour));
  const Place button = Part("continue_btn_anchor/continue_btn_anim/continue_btn");
  button["image/text"].Write(L::T("Нажмите для продолжения"));
  button.OnPress([this] { CloseSelf(); });
}

}  // namespace game
