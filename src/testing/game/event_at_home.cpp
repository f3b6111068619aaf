/*
 * Brings a game to a live event that counts as explained. The state from WithEvent writes a
 * schedule with that one event before the game starts; MeetEvent waits for the hub to offer it and
 * marks its introductions as seen, and OpenEvent then shows it.
 */
#include "testing/game/event_at_home.h"

#include "engine/device/preferences.h"
#include "records/events/base.h"
#include "records/json.h"
#include "world/idle/game_mode_idle.h"
#include "world/markers.h"

namespace game {

GameState WithEvent(EnumGvntType type, std::string name, std::string about) {
  const auto schedule = [type](PlayedGame&) {
    ConfGvntDemo only;
    only.gvnt_id = 1;
    only.gvnt_type = type;
    only.duration = 24 * 3600;
    engine::Preferences::Get().SetString("GvntScheduleDemo_CurrentBP", ToJson(only));
  };
  return {.name = std::move(name),
          .about = std::move(about),
          .level = 50,
          .knows_everything = true,
          .before_start = schedule};
}

GvntBase& MeetEvent(PlayedGame& game, EnumGvntType type) {
  const auto find = [type] { return G::self->gvnt_hub->FindAllowed(type); };
  game.Require(game.StepUntil([&] { return find() != nullptr; }, 30), "The event does not come");
  GvntBase& event = *find();
  // The marks are set before ComeHome, so that the event's welcome and lessons do not get in the
  // way there.
  event.hub.limits->Inc({EnumLimit::gvnt_welcomed, event.info.id}, G::GetTimeStamp());
  event.progress().SetSeenIntro(true);
  GvntExtensions::MarkIntroTutorialAsComplete(event);
  event.hub.limits->Inc({EnumLimit::gvnt_additional_tutored, event.info.id}, G::GetTimeStamp());
  game.ComeHome();
  UIMarkersUtil::Show();  // the house was marked before the event counted as explained
  game.Step(0.5f);
  return event;
}

void OpenEvent(GvntBase& event) {
  // An event with a location of its own opens through idle mode, any other through its main
  // action.
  auto* const place = dynamic_cast<IGvntWithLocation*>(&event);
  if (!place) return event.ui_actions.Main();
  place->SetUIGvntMode();
  G::self->idle_mode->OpenUIGvnt(event);
}

}  // namespace game
