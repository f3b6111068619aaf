// UIRainbowRaceTable is the table of a race for rainbows, whoever holds it: the points of all, the time that is left,
// and what the first will get. From here the player goes on to the next level, and out of the race once it is over.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "common/settled_items.h"
#include "records/shared/player_avatars.h"
#include "ui/windows/ui_window_base.h"

namespace game {

class UIRainbowRaceTable : public UIWindowBase {
 public:
  struct Row {
    std::string name;
    std::uint32_t player_id = 0, score = 0;
    EnumPlayerAvatar avatar{};
    EnumPlayerAvatarFrame avatar_frame{};
  };

  void Start() override;
  void OnBackgroundClick() override { OnClickClose(); }
  bool OnAndroidBack() override {
    OnClickClose();
    return true;
  }

 protected:
  virtual bool IsCompleted() const = 0;
  virtual bool HasWon() const = 0;
  virtual std::uint32_t SecondsLeft() const = 0;
  virtual SettledItems GetFirstPlaceRewards() const = 0;
  virtual Row GetOwnRow() const = 0;  // as far as the device knows
  virtual void Load() = 0;            // what the others have; SetRating or ShowErrorLoading answers
  virtual void Leave() = 0;           // the race that is over
  virtual void SetupRow(Place row, const Row& player, std::uint32_t place);  // from 1; 0: nobody knows
  virtual const char* GuideName() const = 0;

  void SetRating(const std::vector<Row>& players);
  void ShowErrorLoading();

  bool loaded = false;  // all rows are there

 private:
  static constexpr const char* PANEL = "panel_anchor/panel_anim/";
  Place PanelPart(const char* path) { return Part(std::string(PANEL) + path); }
  void UpdateBtnName();
  void SetupTimer();
  void SetupTooltip();
  void ShowTooltip(bool show);
  void DrawRows(const std::vector<Row>& players);
  void OnPlay();
  void OnClickClose();
};

}  // namespace game
