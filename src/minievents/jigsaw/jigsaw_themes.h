// The differences between jigsaws: their texts, their pictures, who watches. Each theme is a row, and each of its
// windows is one of a few classes that read it.
#pragma once

#include <span>
#include <string>

#include "records/minievents/mini_events_enums.h"
#include "ui/widgets/ui_avatar_spec.h"

namespace game {

// Somebody beside the picture, who is glad of a new part and sad about a lost one.
struct MesaJigsawCharacter {
  using Make = UIAvatarSpec (*)(const std::string& clip, const std::string& idle_clip, std::uint32_t dress_id);

  Make make;
  std::string rest, gain, after_gain, loss, after_loss;  // clips
};

struct MesaJigsawTheme {
  std::uint32_t DressId() const;  // of the character; 0 for its usual one, also when an update has removed this

  struct Window {
    std::string name, layout;
  };

  EnumMesaJigsawTheme theme;
  Window main, loss, milestone;
  Window intro, ending;  // there may be none
  std::string title;
  std::string loss_text;                      // in the main window, when a part is lost
  std::string prompt, final_prompt;           // how many wins are missing, {0}
  std::string congrats, final_congrats;       // for a part and for the whole
  std::string last_life_bubble, step_bubble;  // to a player who gives up a level, {0}: the step
  std::string loss_message;                   // when the time is over
  std::string ending_message;                 // when the work is finished
  std::string intro_title, intro_message;

  const MesaJigsawCharacter* character = nullptr;
  std::string character_icon = "character_icon";  // behind the character
  std::string dress;                              // of the character
  std::string milestone_clip;                     // of the character beside a gift; empty: at rest

  // Jigsaws of one picture: where its parts are, and what they are called before their number.
  std::string fragments_root = "ui_safe_area/object_anim", fragment_prefix, image_layer = "image_anchor/image";
  bool highlights_when_open = false;  // the next part, once the window stands

  // Jigsaws of two pictures.
  bool is_double = false;
  std::string text_loose = "ui_safe_area/object_anim/text_loose";

  // A gift may end the first of two pictures.
  std::string first_part_loss_text, first_part_prompt, first_part_congrats, first_part_end, first_part_bubble;
};

std::span<const MesaJigsawTheme> JigsawThemes();
// FindJigsawTheme returns the pillow for an unknown theme, or two pictures when the pillow has too few parts.
const MesaJigsawTheme& FindJigsawTheme(EnumMesaJigsawTheme theme, std::int32_t parts);

}  // namespace game
