#include "minievents/sequence/mesa_ui_m3_sequence.h"

#include "common/l.h"
#include "common/object_tree.h"
#include "match3/mode/result/failed_bubble.h"
#include "minievents/mesa_extensions.h"
#include "minievents/sequence/mesa_base_m3_sequence.h"
#include "minievents/sequence/ui_mesa_sequence_windows.h"
#include "records/events/kinds_enums.h"
#include "records/match3/failed_bubble.h"
#include "ui/ui.h"
#include "ui/ui_extensions.h"

namespace game {

MesaUIM3Sequence::MesaUIM3Sequence(MesaBaseM3Sequence& mesa, const Row& row) : MesaUIBase(mesa), mesa(mesa), row(row) {}

void MesaUIM3Sequence::ShowAddLives() {
  UI::OpenAsync<UIMesaAddLives>(WindowClass::Named(row.add_lives), [shown = &mesa](auto& window) {
    window.mesa = shown;
  }).Forget();
}

void MesaUIM3Sequence::ShowLivesRestored() {
  UI::OpenAsync<UIMesaLivesRestored>(WindowClass::Named(row.lives_restored), [shown = &mesa](auto& window) {
    window.mesa = shown;
  }).Forget();
}

void MesaUIM3Sequence::ShowFinishConfirmation(bool success, Action done) {
  UI::OpenAsync<UIMesaSequenceFinish>(WindowClass::Named(row.finish), [success, done](auto& window) {
    window.success = success;
    window.AddCloseCb(done);
  }).Forget();
}

bool MesaUIM3Sequence::IsLastLife() const {
  return mesa.m3_gameplay->GetLivesCurrent() == 1;
}

std::string MesaUIM3Sequence::LivesText() const {
  return L::T(IsLastLife() ? row.last_life_text : row.life_text);
}

void MesaUIM3Sequence::ShowIcons(SceneObject& container) const {
  GetChild(container, row.last_icon).SetActive(IsLastLife());
  GetChild(container, row.icon).SetActive(!IsLastLife());
}

SceneObject* MesaUIM3Sequence::TryShowFailedBubble(const ConfUIM3FailedBubble& conf, SceneObject& root,
                                                   const OnPullablePrefabUsed&) {
  const std::string layout = MesaExtensions::FindPrefabFailedBubble(conf, EnumMesaType(mesa.id));
  if (layout.empty()) return nullptr;
  SetGiveUpText(root, LivesText());
  SceneObject& bubble = UIM3FailedBubble::CreateBubble(root, layout, row.bubble_name);
  ShowIcons(GetChild(bubble, row.icons));
  return &bubble;
}

SceneObject* MesaUIM3Sequence::MakeOwnFailedBubble(SceneObject& root) {
  SceneObject& bubble = UIM3FailedBubble::CreateBubble(root, row.bubble_layout, row.bubble_name);
  SceneObject &text = GetChild(bubble, "bubble/text"), &container = GetChild(bubble, row.own_icons);
  text.SetActive(true);
  UIExtensions::SetText(&text, LivesText());
  container.SetActive(true);
  ShowIcons(container);
  return &bubble;
}

}  // namespace game
