#include "world/cutscenes/windows/ui_cutscene_banners.h"

#include "battlepass/battle_pass_helper.h"
#include "battlepass/battle_pass_hub.h"
#include "common/g.h"
#include "common/l.h"
#include "progression/inventory/inventory.h"
#include "records/battlepass/battle_pass.h"
#include "ui/place.h"
#include "world/cutscenes/cutscene_player.h"

namespace game {
namespace {

// Stressed words come in a red that suits paper, and is too dark for a banner.
std::string Recoloured(std::string text, const std::string& colour) {
  constexpr std::string_view ON_PAPER = "#a9070a";
  for (auto at = text.find(ON_PAPER); at != text.npos; at = text.find(ON_PAPER, at + colour.size()))
    text.replace(at, ON_PAPER.size(), colour);
  return text;
}

void SetupBanner(UIWindowBase& window, std::string text) {
  window.Part("ui_safe_area/top_panel_anchor/top_panel_anim/top_text").Write(std::move(text));
  window.Part("ui_safe_area/top_panel_anchor/top_panel_anim/backwards_btn").OnPress([&window] { window.CloseSelf(); });
}

}  // namespace

void UICutsceneSkip::Start() {
  const Place button = Part("ui_safe_area/top_panel_anchor/skip_btn");
  button["text"].Write(L::T("Пропустить"));
  button.OnPress([this] { Skip(); });
}

void UICutsceneSkip::Skip() {
  if (const auto playing = player.lock()) playing->RewindToEnd();
  if (!IsGone() && IsEnabled()) CloseSelf();  // unless the rewind has closed it
}

void UICutscenePreview::OnStart() {
  SetupBanner(*this, Recoloured(text, "#FFDE00"));
}

void UICutscenePreviewBattlePass::OnStart() {
  std::string colour = "#fff47b";
  bool is_vip = false;
  if (const BattlePass* pass = G::InGame() ? G::self->battle_pass_hub->FindActive() : nullptr) {
    is_vip = UIBattlePassHelper::HasVip(*pass);
    if (const std::string& own = pass->GetProto()->decor_preview_golden_ticket_color; !own.empty()) colour = own;
  }
  if (text.empty()) text = L::T("Купите <b>Королевскую карту</b> и получите уникальный декор для вашего сада!");
  SetupBanner(*this,
              is_vip ? L::T("Откройте этот этап и получите уникальный декор для сада!") : Recoloured(text, colour));
  const Place button = Part("continue_btn_anchor/continue_btn_anim/continue_btn");
  button["image/text"].Write(L::T("Нажмите для продолжения"));
  button.OnPress([this] { CloseSelf(); });
}

void UICutsceneGvntIntro::Start() {
  SetupBanner(*this, text);
  if (auto_skip) StartRoutine(AutoClose());
}

Task<void> UICutsceneGvntIntro::AutoClose() {
  co_await Seconds{3};
  CloseSelf();
}

}  // namespace game
