#include "events/decor/decor_stage.h"
#include "progression/collections/collections_manager.h"
#include "save/configs.h"
#include "testing/game/world_touch.h"
#include "testing/visits/visits.h"
#include "world/festival/festive_replacement_monitor.h"
#include "world/idle/game_mode_idle.h"
#include "world/locations/location_object.h"
#include "world/locations/location_object_manager.h"

namespace game {
namespace {

void FurnishTheHall(PlayedGame&) {
  for (const std::string name : {"sofa", "counter"}) {
    G::self->location_objects->SaveLocationObjectState(LocationObject::GetUUID(HallPath(name)), true, 0);
    G::self->location_objects->SaveLocationObjectState(LocationObject::GetUUID(HallPath(name + "_old")), false, 0);
  }
}

void ChooseGate(PlayedGame& game) {
  game.ComeHome();
  for (const char* gate : {"gate_harvest", "gate_lanterns", "gate_winter"})
    game.inventory().Add(G::self->conf->ValidID("@item/festive/" + std::string(gate)), 1);
  G::self->idle_mode->reornament->OpenUIShop(DecorStage::FindPlaceholder(EnumFestiveDecorSlot::GardenGate)->Owner());
  game.Step(4);
}

void CollectAlbums(PlayedGame& game) {
  for (CollectionGroup& album : G::self->collections->groups)
    for (Collection& collection : album.collections) {
      for (const std::uint32_t card : collection.conf.cards) game.inventory().SetTotalAmount(card, 1);
      collection.SetStatus(EnumCollectionStatus::collected);
      G::self->collections->CollectCollection(collection);
    }
}

GameState Wardrobe(std::string name, std::string about) {
  return {.name = std::move(name),
          .about = std::move(about),
          .level = 9,
          .stock = {{EnumStock::MONEY, 1000}},
          .tasks_done = 0,
          .knows_everything = true,
          .lead = [](PlayedGame& game) { HoldOn(game, "characters_rire"); }};
}

}  // namespace

void AddReplacementVisits(Visits& visits) {
  visits.push_back({.name = "decor",
                    .about = "the three styles of the post office's counter",
                    .stock = {{EnumStock::MONEY, 1000}},
                    .tasks_done = 0,
                    .knows_everything = true,
                    .prepare = FurnishTheHall,
                    .lead = [](PlayedGame& game) { HoldOn(game, HallPath("counter")); }});
  visits.push_back({.name = "decor_festive",
                    .about = "what festivals have brought for the garden's gate",
                    .tasks_done = 0,
                    .knows_everything = true,
                    .lead = ChooseGate});
  visits.push_back(
      {.name = "album_decor",
       .about = "what albums of cards have brought, on the festival square",
       .level = 30,
       .knows_everything = true,
       .prepare = CollectAlbums,
       .lead = [](PlayedGame& game) { HoldOn(game, "locations_mansion/visual(Clone)/fairground/square_taps"); }});
  visits.push_back(Wardrobe("wardrobe", "the mapmaker's outfits"));
  visits.push_back(Wardrobe("wardrobe_festive", "the same, with a dress that an event has given"));
  visits.back().prepare = [](PlayedGame& game) { game.inventory().Add(Configs::ID("@item/dress/rire/festive"), 1); };
}

}  // namespace game
