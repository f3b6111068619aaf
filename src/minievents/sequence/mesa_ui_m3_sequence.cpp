/*
 * Opens the windows and builds the give-up bubbles of a mini-event that counts lives itself,
 * taking window names and texts from the row. A bubble comes about in two ways:
 * TryShowFailedBubble uses the layout that the configuration names for this kind and writes the
 * text through the root, while MakeOwnFailedBubble uses the row's layout and writes inside the
 * bubble. Both ask IsLastLife as they build, so the text and the icon agree.
 */
#include "minievents/sequence/mesa_ui_m3_sequence.h"

#include "common/l.h"
#include "common/object_tree.h"
#include "match3/mode/result/failed_bubble.h"
#include "minievents/mesa_extensions.h"
#include "minievents/sequence/mesa_base_m3_sequence.h"
#include "minievents/sequence/ui_mesa_sequence_windows.h"
#include "records/events/kinds_enums.h"
#include "records/match3/failed_bubble.h"
#include "ui/place.h"
#include "ui/ui.h"

namespace game {

// The row is held by reference, so it has to outlive this object.
MesaUIM3Sequence::MesaUIM3Sequence(MesaBaseM3Sequence& mesa, const Row& row) : MesaUIBase(mesa), mesa(mesa), row(row) {}

void MesaUIM3Sequence::ShowAddLives() {
  // The callback captures the address of the mini-event and not this object, since the window
  // opens asynchronously.
  UI::OpenAsync<UIMesaAddLives>(WindowClass::Named(row.add_lives),
                                {.init = [shown = &mesa](auto& window) { window.mesa = shown; }})
      .Forget();
}

void MesaUIM3Sequence::ShowLivesRestored() {
  UI::OpenAsync<UIMesaLivesRestored>(WindowClass::Named(row.lives_restored),
                                     {.init = [shown = &mesa](auto& window) { window.mesa = shown; }})
      .Forget();
}

void MesaUIM3Sequence::ShowFinishConfirmation(bool success, Action done) {
  const auto init = [success](UIMesaSequenceFinish& window) { window.success = success; };
  UI::OpenAsync<UIMesaSequenceFinish>(WindowClass::Named(row.finish), {.init = init, .and_then = std::move(done)})
      .Forget();
}

bool MesaUIM3Sequence::IsLastLife() const {
  // Exactly one life counts: at zero the ordinary text and icon are used.
  return mesa.m3_gameplay->GetLivesCurrent() == 1;
}

std::string MesaUIM3Sequence::LivesText() const {
  return L::T(IsLastLife() ? row.last_life_text : row.life_text);
}

void MesaUIM3Sequence::ShowIcons(Place container) const {
  container[row.last_icon].Show(IsLastLife());
  container[row.icon].Show(!IsLastLife());
}

SceneObject* MesaUIM3Sequence::TryShowFailedBubble(const ConfUIM3FailedBubble& conf, SceneObject& root,
                                                   const OnPullablePrefabUsed&) {
  const std::string layout = MesaExtensions::FindPrefabFailedBubble(conf, EnumMesaType(mesa.id));
  // An empty layout name means no bubble for this kind, and the root is left untouched.
  if (layout.empty()) return nullptr;
  SetGiveUpText(root, LivesText());
  const Place bubble = UIM3FailedBubble::CreateBubble(root, layout, row.bubble_name);
  ShowIcons(bubble[row.icons]);
  return bubble;
}

SceneObject* MesaUIM3Sequence::MakeOwnFailedBubble(SceneObject& root) {
  const Place bubble = UIM3FailedBubble::CreateBubble(root, row.bubble_layout, row.bubble_name);
  const Place text = bubble["bubble/text"], container = bubble[row.own_icons];
  text.Show();
  text.Write(LivesText());
  container.Show();
  ShowIcons(container);
  return bubble;
}

}  // namespace game
