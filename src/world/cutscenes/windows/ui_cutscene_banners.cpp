/*
 * Sets up the skip button and the banners and decides when they go. Skipping hands the scene's
 * facts over first and then rewinds its player; if the player has expired, the window just closes.
 */
#include "world/cutscenes/windows/ui_cutscene_banners.h"

#include "common/g.h"
#include "common/l.h"
#include "ui/place.h"
#include "world/characters/character_facts.h"
#include "world/cutscenes/cutscene_player.h"
#include "world/cutscenes/preview_banner.h"

namespace game {
void UICutsceneSkip::Start() {
  const Place button = Part("ui_safe_area/top_panel_anchor/skip_btn");
  button["text"].Write(L::T("Пропустить"));
  button.OnPress([this] { Skip(); });
}

void UICutsceneSkip::Skip() {
  if (const auto playing = player.lock()) {
    G::self->character_facts->AddFactsOf(*playing->scene.proto);
    playing->RewindToEnd();
  }
  if (!IsGone() && IsEnabled()) CloseSelf();  // unless the rewind has closed it
}

void UICutscenePreview::OnStart() {
  PreviewBanner::Setup(*this, PreviewBanner::Recoloured(text, "#FFDE00"));
}

void UICutsceneGvntIntro::Start() {
  PreviewBanner::Setup(*this, text);
  // The timed close is optional; without auto_skip nothing here closes this banner.
  if (auto_skip) StartRoutine(AutoClose());
}

Task<void> UICutsceneGvntIntro::AutoClose() {
  co_await Seconds{3};
  CloseSelf();
}

}  // namespace game
