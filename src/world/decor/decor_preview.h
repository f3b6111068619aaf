// DecorPreview shows the options of a decor shop in the house, clears away what would be in their way, and knows how to
// put everything back.
#pragma once

#include <cstdint>
#include <vector>

#include "engine/base/engine_ns.h"
#include "engine/scene/object.h"

namespace game {

class Configs;
class CutsceneDecor;
class CutsceneDecorManager;
class DecorPlaceholder;
class LocationObject;
class WorldScene;
struct ConfShopDecor;

class DecorPreview {
 public:
  enum class RollbackMode : std::int32_t { OnlyActiveState = 0, Full = 1 };

  // DecorPreview leaves out objects of the shop that the current location does not have.
  DecorPreview(const ConfShopDecor& shop, Configs& configs, CutsceneDecorManager& cutscene_decor);

  std::int32_t GetSavedChoiceIndex() const;  // before the preview began; the first if there was none
  void Show(std::int32_t decor_id);
  void FocusCamera(const DecorPlaceholder* placeholder) const;  // on its first one, unless this is another of them
  void Rollback(RollbackMode mode, WorldScene& scene);
  void LeaveToScene() const;  // the task's, which begins with what the preview shows

  std::vector<Ref<DecorPlaceholder>> placeholders;

 private:
  struct PlaceholderState {
    std::uint32_t id;
    bool is_active;
    std::int32_t attached_decor_id;
  };

  void ResolveAffectedPlaceholders(const ConfShopDecor& shop);
  void FillListById(const std::vector<std::uint32_t>& ids);
  void SavePlaceholdersInitialState();
  void HideConflictingObjects();
  static void ShowCharacters(bool show);

  Configs& configs;
  CutsceneDecorManager& cutscene_decor;
  std::vector<Ref<LocationObject>> objects_to_hide;
  std::vector<Ref<CutsceneDecor>> cutscene_decor_to_hide;
  std::vector<PlaceholderState> saved_placeholder_states;
  std::vector<bool> saved_hidden_states;  // whether each of the objects to hide was active
};

}  // namespace game
