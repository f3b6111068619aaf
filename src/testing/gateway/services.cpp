/*
 * Sets up a gateway with the services that a game meets by default. Asking the gateway for a
 * service by its type is what makes it, and its constructor then registers the handlers.
 * SaveService is not among them: it takes over calls that AccountService and IdentityService
 * answer, so a test that wants it asks for it by itself.
 */
#include "testing/gateway/services.h"

#include "testing/gateway/account_service.h"
#include "testing/gateway/battle_pass_service.h"
#include "testing/gateway/clubs_service.h"
#include "testing/gateway/daily_quests_service.h"
#include "testing/gateway/derby_service.h"
#include "testing/gateway/gateway.h"
#include "testing/gateway/identity_service.h"
#include "testing/gateway/level_testing_service.h"
#include "testing/gateway/live_events_service.h"
#include "testing/gateway/mail_service.h"
#include "testing/gateway/mini_events_service.h"
#include "testing/gateway/rainbow_rush_service.h"
#include "testing/gateway/regatta_service.h"
#include "testing/gateway/remote_offers_service.h"
#include "testing/gateway/river_rumble_service.h"
#include "testing/gateway/statistics_service.h"
#include "testing/gateway/tournaments_service.h"
#include "testing/gateway/update_offers_service.h"

namespace game {

void AddServices(Gateway& gateway) {
  // A new service needs a line here, or its handlers are missing until a test asks for it.
  gateway.Get<AccountService>();
  gateway.Get<IdentityService>();
  gateway.Get<MailService>();
  gateway.Get<LevelTestingService>();
  gateway.Get<BattlePassService>();
  gateway.Get<ClubsService>();
  gateway.Get<DailyQuestsService>();
  gateway.Get<DerbyService>();
  gateway.Get<LiveEventsService>();
  gateway.Get<RemoteOffersService>();
  gateway.Get<RainbowRushService>();
  gateway.Get<RiverRumbleService>();
  gateway.Get<StatisticsService>();
  gateway.Get<MiniEventsService>();
  gateway.Get<RegattaService>();
  gateway.Get<TournamentsService>();
  gateway.Get<UpdateOffersService>();
}

}  // namespace game
