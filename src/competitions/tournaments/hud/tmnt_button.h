// TmntButton is the icon of one kind of tournaments in a column of the HUD: the time that is left, the player's place,
// and a mark until the player has been welcomed. It also announces those that begin soon.
#pragma once

#include <string>

#include "competitions/shared/rated_icon.h"
#include "competitions/tournaments/tmnt_hub.h"
#include "ui/place.h"

namespace game {

class TimerView;
class UIHudElements;

class TmntButton : public RatedIcon {
 public:
  // Row describes one kind of tournament. Its layout has "NAME_anim/NAME_btn".
  struct Row {
    EnumTmntType type;
    const char* name;
    const char* score_anchor;  // below the button's image
    const char* score_text;    // below that; empty: it shows no number
    void (*open)(ITmnt&);      // after a tap
    bool has_mark = true;
  };

  static void AddIcons(UIHudElements& hud);  // all of the left column
  // The champions' icon, beside the play button of a screen. Where there are no columns it looks after itself.
  static void AddHighSocietyIcon(UIHudElements& hud);
  static void AddHighSocietyIcon(Place screen);

  void Init(const Row& its_row);

  bool TryGetEventInfo(bool& is_active, std::uint32_t& start_time) override;
  void Check() override;
  void TryShow(bool show) override;
  bool TryClaimPendingDisplayedScore() override;

 protected:
  virtual void OnClick(ITmnt& tmnt) { row->open(tmnt); }
  virtual void OnAfterCheck(ITmnt&) {}
  virtual void InitSpecial() {}
  virtual std::uint32_t TimerSecondsLeft() const;
  virtual void OnTimerRunOut();
  virtual void ShowPlace(bool show);
  virtual void UpdateMark();

  SceneObject& ScoreAnchor() override { return Image(row->score_anchor); }
  std::string ScoreTextPath() const override { return row->score_text; }
  SceneObject* PlacePlate() override;
  void SetTextPlace(std::int32_t place) override;

  ITmnt* GetAllowedTmnt() const;
  const TmntInfo* GetAllowedTmntAnnotation() const;
  Place Button() const;
  SceneObject& Image(const std::string& path) const;  // below the button's image
  void ReplaceTimerLabel(std::string text);
  void ShowMark(bool show);

  const Row* row = nullptr;
  ITmnt* last_tmnt = nullptr;  // at the last check
  Ref<TimerView> timer;        // once it has been shown

 private:
  void InitIcon();
  void OnTap();

  std::optional<TmntInfo> tmnt_annotation;
};

}  // namespace game
