// The start window for each kind of level.
#pragma once

#include "match3/mode/start/ui_m3_level_description.h"
#include "minievents/mesa_event_handler.h"
#include "ui/place.h"

namespace game {

class MesaBase;

class UIM3LevelDescriptionNormal final : public UIM3LevelDescription {
 public:
  static constexpr const char* NAME = "UIM3LevelDescriptionNormal";
};

class UIM3LevelDescriptionHard final : public UIM3LevelDescription {
 public:
  static constexpr const char* NAME = "UIM3LevelDescriptionHard";

 protected:
  void OnInit() override;
};

// Promises more stars.
class UIM3LevelDescriptionVeryHard final : public UIM3LevelDescription {
 public:
  static constexpr const char* NAME = "UIM3LevelDescriptionVeryHard";

 protected:
  void OnInit() override;

 private:
  void SetupDoubleStarsIcon();
  static void ShowStars(Place icon, std::int64_t stars);

  Subscription on_starfall_refreshed;
};

// Bonus levels gather only coins, and are played without boosters.
class UIM3LevelDescriptionBonus final : public UIM3LevelDescription {
 public:
  static constexpr const char* NAME = "UIM3LevelDescriptionBonus";

 protected:
  void OnInit() override;
  void SetupCharacterImage() override {}
};

// Levels of a mini-event with lives of its own: the way through all of them, with the gifts that are still to be won.
class UIM3LevelDescriptionMesaSequence : public UIM3LevelDescription {
 public:
  void Start() override;
  void OnClose() override;

 protected:
  virtual MesaBase& Mesa() const = 0;
  virtual std::vector<std::string> HiddenCards() const = 0;
  bool IsOutdated() const override;
  void SetupCharacterImage() override;
  void SetupWidgets() override {}

 private:
  void SetupMilestones(const MesaBase& mesa);
  static Task<void> AnimateRewardMilestones(Ref<UIM3LevelDescriptionMesaSequence> window);
  static Task<void> AnimateRewardMilestone(Ref<SceneObject> present, float delay);

  Place milestone_root;
  std::unique_ptr<UIMesaEventHandler> event_handler;
};

class UIM3LevelDescriptionFosterKid final : public UIM3LevelDescriptionMesaSequence {
 public:
  static constexpr const char* NAME = "UIM3LevelDescriptionFosterKid";
  UIAvatarSpec GetAvatarSpec() const override;

 private:
  MesaBase& Mesa() const override;
  std::vector<std::string> HiddenCards() const override { return {"card_event_anchor", "card_anchor"}; }
};

class UIM3LevelDescriptionNestling final : public UIM3LevelDescriptionMesaSequence {
 public:
  static constexpr const char* NAME = "UIM3LevelDescriptionNestling";
  UIAvatarSpec GetAvatarSpec() const override;

 private:
  MesaBase& Mesa() const override;
  std::vector<std::string> HiddenCards() const override {
    return {"card_event_anchor", "card_anchor", "card_mini_anchor", "card_bakery_marathon_anchor"};
  }
};

class UIM3LevelDescriptionHoroscopeBase : public UIM3LevelDescription {
 public:
  void Start() override;

 protected:
  bool IsOutdated() const override;
  void SetupCharacterImage() override;
  void SetupWidgets() override {}
};

class UIM3LevelDescriptionHoroscopeDisposable final : public UIM3LevelDescriptionHoroscopeBase {
 public:
  static constexpr const char* NAME = "UIM3LevelDescriptionHoroscopeDisposable";
  void Start() override;
};

class UIM3LevelDescriptionHoroscopeCommon final : public UIM3LevelDescriptionHoroscopeBase {
 public:
  static constexpr const char* NAME = "UIM3LevelDescriptionHoroscopeCommon";
};

}  // namespace game
