/*
 * Shows a place number that one static field holds for every PlaceView. Update writes it into the
 * label and then lets Tick count down to the next Sync, which refreshes the hub, loads the ratings
 * and reads the place back. tmnt_hub must be set before Start, which uses it at once.
 */
#include "competitions/tournaments/place_view.h"

#include "common/object_tree.h"
#include "competitions/tournaments/tmnt_hub.h"
#include "engine/canvas/image.h"
#include "engine/canvas/label.h"
#include "engine/scene/scene.h"
#include "records/net/tournaments.h"

namespace game {

void PlaceView::Start() {
  SyncTmntPlace();
  syncing = StartRoutine(Sync());
}

void PlaceView::Update() {
  const bool has_place = current_place_idx >= 0;
  // The index counts from 0 and the label from 1: index 0 reads "1", while -1 leaves the text
  // empty.
  AsComponent<Label>(Owner()).text = has_place ? std::to_string(current_place_idx + 1) : "";
  if (auto* const badge = Owner().Parent()->Get<Image>()) badge->SetEnabled(has_place);
  Tick();
}

void PlaceView::SyncTmntPlace() {
  const ITmnt* const tmnt_gvnt = tmnt_hub->FindAllowed(tmnt_type);
  const TmntPlace* const place = tmnt_gvnt ? tmnt_hub->FindPlace(*tmnt_gvnt) : nullptr;
  current_place_idx = place ? std::int64_t{place->place_idx} : -1;
}

void PlaceView::Tick() {
  // The timer stands still while a sync runs, so the delay counts from its end.
  if (syncing.IsRunning()) return;
  sync_timer -= Scenes::Get().clock.delta;
  if (sync_timer <= 0) syncing = StartRoutine(Sync());
}

// The hub's calls come to their end even if the label goes.
Task<void> PlaceView::Sync() {
  sync_timer = SYNC_DELAY;
  if (!tmnt_hub->FindAllowed(tmnt_type)) co_return;
  co_await tmnt_hub->Sync(false).ToItsEnd();
  // Looked up again, since the hub may have replaced the tournament during the wait.
  ITmnt* const tmnt_gvnt = tmnt_hub->FindAllowed(tmnt_type);
  if (!tmnt_gvnt) co_return;
  const TmntRatingsStatus status = co_await tmnt_hub->GetRatings(*tmnt_gvnt).ToItsEnd();
  if (status.success) SyncTmntPlace();
}

}  // namespace game
