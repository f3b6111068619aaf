#include "common/side_activities.h"
#include "competitions/tournaments/tmnt_hub.h"
#include "competitions/tournaments/ui_tmnt_helper.h"
#include "match3/flow/level_sequence.h"
#include "match3/session/game_session.h"
#include "save/saved_rows.h"

namespace game {
namespace {

bool IsCompatibleWithSequence(const ITmnt& tmnt, const LevelSequence& levels) {
  if (const auto* bound = dynamic_cast<const ITmntForLevelSequence*>(&tmnt))
    return bound->GetLevelSequenceId() == levels.id;
  return levels.CanBeUsedInTmnt() || (levels.is_bonus && dynamic_cast<const TmntBakeryMarathon*>(&tmnt));
}

bool IsAttachable(const ITmnt& tmnt, const M3GameSession& session) {
  const LevelSequence* const levels = session.GetLevelSequence();
  return TmntExtensions::IsActive(tmnt) && tmnt.IsAllowed() && levels && IsCompatibleWithSequence(tmnt, *levels);
}

void CheckTmnts(TmntHub& hub, const SideActivityFrame& frame, TimeIntervalFlag& last_incoming_annotation_check) {
  if (!frame.is_online) return;
  frame.SyncEvery(20);
  if (last_incoming_annotation_check.Passed(frame.real_time)) hub.CheckIncomingAnnotation();
}

}  // namespace

SideActivity MakeSideActivity(TmntHub& hub) {
  return {
      .name = "tournaments",
      .saved = {{&hub, {Rows<&DataGame::tmnt_metrics>(), Rows<&DataGame::tmnt_rewards>(), Rows<&DataGame::tmnt>()}}},
      .on_device = &hub,
      .sync = [&hub] { return hub.Sync(false); },
      .check = [&hub, last_incoming_annotation_check = TimeIntervalFlag(3600)](
                   const auto& frame) mutable { CheckTmnts(hub, frame, last_incoming_annotation_check); },
      .followers =
          [&hub](const M3GameSession& session) {
            LevelFollowers followers;
            for (ITmnt* tmnt : hub.available)
              if (IsAttachable(*tmnt, session)) followers.push_back(tmnt);
            return followers;
          },
      .check_fullscreen_dialog = UITmntHelper::CheckFullscreenDialog};
}

}  // namespace game
