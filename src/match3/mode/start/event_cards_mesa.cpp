// This file fills the card of a mini-event: the jigsaw's, or else the journey's.
#include <algorithm>

#include "common/g.h"
#include "common/game_loop.h"
#include "common/object_tree.h"
#include "core/text/format.h"
#include "engine/canvas/canvas.h"
#include "match3/mode/start/event_cards.h"
#include "match3/mode/start/ui_m3_level_description.h"
#include "match3/session/game_session.h"
#include "minievents/jigsaw/mesa_jigsaw.h"
#include "minievents/mesa_extensions.h"
#include "minievents/serial/mesa_serial.h"
#include "ui/place.h"
#include "ui/ui.h"

namespace game {
namespace {

// CanGoOn is false before a level that doesn't count for the mini-event, such as a bonus level.
bool CanGoOn(const MesaBase* mesa, const M3GameSession& level) {
  return mesa && mesa->gameplay->GetProgressCurrent() < mesa->gameplay->GetProgressMax() &&
         MesaExtensions::IsLevelSequenceRelevant(*mesa, level.GetLevelSequence());
}

}  // namespace

bool EventCards::SetupMesa() {
  if (MesaJigsaw* jigsaw = MesaExtensions::FindJigsaw(); CanGoOn(jigsaw, *window.game)) {
    SetupJigsaw(*jigsaw);
    return true;
  }
  MesaSerial* const serial = MesaExtensions::FindSerial();
  if (!CanGoOn(serial, *window.game)) return false;
  SetupSerial(*serial);
  return true;
}

// SetupMesaCard draws what both cards share: the way to the next gift, the time that is left, and where a tap leads.
SceneObject& EventCards::SetupMesaCard(MesaBase& mesa, std::int32_t done, std::int32_t size,
                                       std::function<void()> on_click) {
  const Place root = Card("card_event_anchor");
  root.Show();
  HideParts(root["card_anim"], {"card01", "card04"});
  const Place face = root["card_anim/card02"], image = face["image"];
  face.Show();
  image.Show();
  ShowProgress(image, done, size);
  const Place timer = face.Find("text_timer");
  SetupTimer(root, timer ? timer : image["text_timer"], [&mesa] { return mesa.GetTimeLeft(); });
  face.OnPress(std::move(on_click));
  return image;
}

void EventCards::SetupJigsaw(MesaJigsaw& jigsaw) {
  const MesaGameplayM3WinStreak& gameplay = *jigsaw.m3_gameplay;
  const std::int32_t from = gameplay.GetPrevMilestoneProgress();
  const Place image = SetupMesaCard(jigsaw, gameplay.GetProgressCurrent() - from,
                                    gameplay.GetNextMilestoneProgress() - from, [&jigsaw] { jigsaw.ui->ShowMainUI(); });
  HideParts(image, {"reward_icon", " reward_icon_spot"});
  const Place icon = image["event_icon"], boxes = image["lockbox_reward"];
  icon.Show();
  icon.Draw(jigsaw.GetM3WidgetIcon(), SpriteFit::PreserveHeight);
  boxes.Show();
  const int shown = MesaJigsaw::BoxLook(gameplay.GetNextMilestoneIndex());
  for (int i = 0; i < boxes->ChildCount(); ++i) boxes->Child(i).SetActive(i == shown);
}

// The train's smoke goes when the closing begins, or it would hang in the air while the window closes.
void EventCards::ShowTrain(const std::string& prefab, SceneObject& spot) const {
  constexpr int ABOVE_WINDOW = 2;
  const Place widget = UIM3LevelDescription::CreateRewardPrefab(prefab, spot);
  const SortingLayer layer("HUD");
  SetRendererSortingOrderRecursive(widget, window.Owner().Get<Canvas>()->order + ABOVE_WINDOW, &layer);
  const Place smoke = widget.Find("train/toto_smoke_vfx");
  if (!smoke) return;
  smoke.Show();
  UIM3LevelDescription::HideOnClose(smoke);
}

void EventCards::SetupSerial(MesaSerial& serial) {
  const MesaGameplayM3Checkpoints& gameplay = *serial.m3_gameplay;
  const ConfMesaGameplayM3Checkpoints& conf = gameplay.gameplay_props.conf;
  const auto [from, checkpoint] = gameplay.GetCheckpointProgress(gameplay.GetProgressCurrent());
  const std::vector<std::int32_t>& stations = gameplay.GetCheckpoints();
  const auto next = std::size_t(checkpoint + 1);
  const std::int32_t end = next < stations.size() ? stations[next] : gameplay.GetProgressMax();
  const auto open = [&serial, start = Ref(&window)] {
    UI::Close(WindowClass::Named("UIRiverRumbleMainScreen"),
              {.immediately = true});  // hidden by the start window, it would come back over the map
    if (G::self->game_loop->current_mode() == GameMode::M3) return serial.ui->ShowMilestoneUI(0, {}, {});
    if (serial.ui->ShowMainUI() && start) start->Dismiss();
  };
  const Place image = SetupMesaCard(serial, gameplay.GetProgressCurrent() - from, end - from, open);
  HideParts(image, {"event_icon", "lockbox_reward", " reward_icon_spot"});
  if (!conf.m3_widget_icon.empty()) ShowTrain(conf.m3_widget_icon, image["event_icon_spot"]);
  const Place station = image["reward_icon"];
  const std::size_t count = std::min(conf.checkpoints_icons.size(), stations.size());
  station.Show(count > 0);
  if (count > 0) station.Draw(conf.checkpoints_icons[next % count], SpriteFit::FitInto);
}

}  // namespace game
