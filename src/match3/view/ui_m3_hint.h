// UIM3Hint shows a possible move when the player has been idle for a while: its chips pulse, and an effect tells what
// special chip the move would make.
#pragma once

#include <string>
#include <vector>

#include "engine/base/math.h"
#include "match3/sim/rules/match_hinter.h"
#include "records/match3/rules.h"

namespace game {

class UIChip;
class UIM3;

class UIM3Hint {
 public:
  static constexpr Vec3 end_chip_scale = {0.9f, 0.9f, 0.9f};

  void Init(UIM3& new_ui, float initial_delay);
  void Tick();  // once a frame
  void Clear(bool new_pause);
  void Pause(bool new_pause) { pause = new_pause; }
  // Shows this very move at the next tick.
  void ForcePlay(M3Pos start, M3HintDirection direction, const M3ChipList& chips, std::uint32_t booster,
                 bool show_glow);
  void PlayFrom(M3Pos start);  // the best move of this chip, if it has one
  void Destroy();

  bool IsShown() const { return is_shown; }
  bool IsPause() const { return pause; }
  bool IsValid() const { return hint.IsValid(); }
  M3HintDirection Direction() const { return hint.direction; }
  M3Pos StartPos() const { return hint.start_pos; }
  M3Pos DestPos() const { return hint.dest_pos(); }
  std::uint32_t Booster() const { return hint.booster; }
  bool CanMatch() const;
  std::string ToString() const;

  float time_passed_since_last_hint = 0;  // idle seconds
  float initial_delay_time = 0;           // idle seconds left before the level's first hint
  bool pause = false;
  bool is_shown = false;
  bool need_show_glow = false;
  bool is_destroyed = false;
  M3Hint hint;
  M3Hint intermediate_hint;
  M3MatchHinter hinter;
  UIM3* ui = nullptr;
  std::vector<const M3ConfReplace*> replaces;  // later ones go first
  M3PosList hint_pos;

 private:
  void ShowHint();
  void FindBestMove();
  void PlayHint();
  void ShowVFX();
  const M3ConfReplace* FindReplace(M3Pos& corner);
  UIChip* FindView(const M3Chip* chip, M3Pos pos) const;
  void Pulse(UIChip& view, Vec3 target);
};

}  // namespace game
