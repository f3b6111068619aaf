// The start window for each kind of level.
#pragma once

#include "match3/mode/start/ui_m3_level_description.h"

namespace game {

class UIM3LevelDescriptionNormal final : public UIM3LevelDescription {
 public:
  static constexpr const char* kName = "UIM3LevelDescriptionNormal";
};

class UIM3LevelDescriptionHard final : public UIM3LevelDescription {
 public:
  static constexpr const char* kName = "UIM3LevelDescriptionHard";

 protected:
  void OnInit() override;
};

// Promises more stars.
class UIM3LevelDescriptionVeryHard final : public UIM3LevelDescription {
 public:
  static constexpr const char* kName = "UIM3LevelDescriptionVeryHard";

 protected:
  void OnInit() override;

 private:
  void SetupDoubleStarsIcon();
};

// Only coins are gathered, and without boosters.
class UIM3LevelDescriptionBonus final : public UIM3LevelDescription {
 public:
  static constexpr const char* kName = "UIM3LevelDescriptionBonus";

 protected:
  void OnInit() override;
  void SetupCharacterImage() override {}
};

// Levels of mini-events.
class UIM3LevelDescriptionFosterKid final
    : public UIM3LevelDescription {  // stub: the guest, and the presents on the way
 public:
  static constexpr const char* kName = "UIM3LevelDescriptionFosterKid";
};
class UIM3LevelDescriptionNestling final : public UIM3LevelDescription {  // stub: the bird, and the presents on the way
 public:
  static constexpr const char* kName = "UIM3LevelDescriptionNestling";
};
class UIM3LevelDescriptionHoroscopeBase : public UIM3LevelDescription {};  // stub: the progress in place of the number
class UIM3LevelDescriptionHoroscopeDisposable final
    : public UIM3LevelDescriptionHoroscopeBase {  // stub: says that there is one try
 public:
  static constexpr const char* kName = "UIM3LevelDescriptionHoroscopeDisposable";
};
class UIM3LevelDescriptionHoroscopeCommon final : public UIM3LevelDescriptionHoroscopeBase {
 public:
  static constexpr const char* kName = "UIM3LevelDescriptionHoroscopeCommon";
};

}  // namespace game
