#include "match3/mode/result/failed_bubble.h"

#include "analytics/ab_testing.h"
#include "analytics/game_analytics.h"
#include "analytics/stats_util.h"
#include "assets/assets.h"
#include "common/g.h"
#include "common/object_tree.h"
#include "common/try_part.h"
#include "competitions/tournaments/tmnt_helper.h"
#include "events/i_gvnt.h"
#include "match3/mode/result/failed_bubble_designs.h"
#include "match3/session/game_session.h"
#include "records/analytics/level_events.h"
#include "records/match3/failed_bubble.h"
#include "save/configs.h"
#include "ui/place.h"
#include "ui/sound/sound.h"

namespace game {
namespace {

const ConfUIM3FailedBubble* FindFailedBubbleConf() {
  return G::self && G::self->conf ? G::self->conf->Find<ConfUIM3FailedBubble>("@ui_m3_failed_bubble") : nullptr;
}

}  // namespace

UIM3FailedBubble::Features UIM3FailedBubble::Features::Of(const M3GameSession& session, bool is_lost,
                                                          SpecialOffersManager* offers) {
  return {.active_tmnt = UITmntHelper::FindAtStake(session, is_lost),
          .active_gvnt = session.AllLastAttached<IGvnt>(),
          .special_offers = offers};
}

UIM3FailedBubble::UIM3FailedBubble(SceneObject& root, const M3GameSession& session, OnPullablePrefabUsed on_prefab_used,
                                   const Features& features) {
  root.SetActive(false);
  Stakes stakes{features, session, std::move(on_prefab_used), FindFailedBubbleConf()};
  if (IsNewBubble(stakes.conf))
    bubble = std::make_unique<UIM3NewFailedBubble>(root, std::move(stakes), IconRows());
  else
    bubble = std::make_unique<UIM3OldFailedBubble>(root, std::move(stakes), BubbleRows());
}

bool UIM3FailedBubble::IsNewBubble(const ConfUIM3FailedBubble* conf) {
  const ABTesting* tests = G::self ? G::self->ab_testing.Get() : nullptr;
  return conf && conf->enabled && conf->ab_test != 0 && tests && tests->GetGroupFromConf(conf->ab_test) == 1;
}

bool UIM3FailedBubble::IsNewBubble() {
  return IsNewBubble(FindFailedBubbleConf());
}

// A warning that can't be shown holds nobody back.
bool UIM3FailedBubble::ShowIfNecessary() {
  bool warns = false;
  TryPart("the warning before a loss", "a level's windows", [&] { warns = bubble->ShowIfNecessary(); });
  if (warns) Sound::PlayOnceAt("sound/ui/speech_bubble");  // the player looks at the button, not at her
  return warns;
}

SceneObject& UIM3FailedBubble::CreateBubble(Place root, const std::string& prefab, const std::string& name) {
  Place object = root.Find(name);
  if (!object) {
    object = Assets::Request(prefab, {.parent = root, .world_position_stays = false});
    object->transform.SetLocalPosition({});
    object->transform.SetLocalScale(Vec3::One());
    object->SetName(name);
  }
  object.Show();
  return object;
}

void UIM3FailedBubble::SendStats(std::uint32_t index, UIM3FailedBubbleWndType window,
                                 UIM3FailedBubbleAction action) const {
  if (GetId() == 0) return;
  auto event = GameAnalytics::MakeEvent<EventUIM3FailedBubble>();
  event.index = std::uint8_t(index);
  event.wnd_type = std::uint8_t(window);
  event.bubble_id = std::uint8_t(GetId());
  event.action_time = StatsUtil::GetTimeStamp();
  event.action = std::uint8_t(action);
  GameAnalytics::Event(event);
}

}  // namespace game
