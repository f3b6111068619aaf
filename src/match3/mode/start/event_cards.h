// EventCards stand in the right column of a level's start window: one for a mini-event and one for the live event that
// pays for streaks. They tell how the player stands, and lead to the event's window.
#pragma once

#include <cstdint>
#include <functional>
#include <initializer_list>
#include <string>
#include <string_view>

#include "engine/scene/scene_object.h"
#include "ui/place.h"

namespace game {

class GvntWinStreaksRewards;
class MesaBase;
class MesaJigsaw;
class MesaSerial;
class UIM3LevelDescription;
struct ItemAmount;

class EventCards {
 public:
  explicit EventCards(UIM3LevelDescription& window);

  void Setup();

 private:
  bool SetupMesa();  // whether there is one
  void SetupJigsaw(MesaJigsaw& jigsaw);
  void SetupSerial(MesaSerial& serial);
  void ShowTrain(const std::string& prefab, SceneObject& spot) const;
  SceneObject& SetupMesaCard(MesaBase& mesa, std::int32_t done, std::int32_t size, std::function<void()> on_click);
  void SetupWinStreaks(GvntWinStreaksRewards& event, Place root);

  Place Card(std::string_view name) const;
  static void HideParts(Place parent, std::initializer_list<const char*> names);  // those that it has
  static void SetupTimer(SceneObject& root, SceneObject& label, std::function<std::uint32_t()> get_time);
  static void ShowProgress(Place image, std::int32_t done, std::int32_t size);
  void ShowReward(const ItemAmount& reward, SceneObject& spot, bool small) const;

  UIM3LevelDescription& window;
};

}  // namespace game
