// DialogAnimations shows a cutscene's conversation on the dialog panel: a portrait on each side, and the speaker's text
// typing itself out. A portrait is a snapshot of the character's hidden copy, dressed as the character is now.
#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <optional>
#include <string>

#include "engine/base/event.h"
#include "engine/base/task.h"
#include "engine/input/pointer_events.h"
#include "ui/place.h"
#include "world/characters/dialogs/dialog.h"

namespace engine {
class Animator;
class Label;
}  // namespace engine

namespace game {

class Character;
class Configs;
class CutscenePlayer;
class RenderAvatar;

class DialogAnimations final : public Component, public PointerClickHandler {
 public:
  using Avatars = std::map<std::uint32_t, Ref<SceneObject>>;  // by character
  static constexpr float SKIP_UPTATE_DELTA_TIME = 100;        // seconds: longer than any of the slots' animations

  // The dialog's current cue; without one the panel hides.
  void Show(const Dialog& dialog, Configs& configs, CutscenePlayer& player, Avatars dialog_avatars, bool auto_skip);
  void Hide();
  // True when it completed the text, false when there was nothing left to complete.
  bool SkipTextAnimation(const Dialog& dialog);
  void ForceSkip();  // all the remaining cues
  void Cleanup();    // when the cutscene closes

  // Loads those who take part in the dialog and are not among the avatars yet.
  static Avatars& UpdateAvatars(Configs& configs, const Dialog& dialog, Avatars& dialog_avatars);

  void OnPointerClick(PointerEvent&) override;

  bool is_animation_complete = false;  // the whole text of the cue is shown

 private:
  using Avatar = CutsceneProtoDialogCueAvatar;
  struct Slot {
    Place object;
    Ref<Animator> animator;
    Subscription swap;  // what the animation's next change of portrait does
  };

  void Init();
  void HideAvatars();
  void SetupSkipAll();
  void SetupAvatar(Slot& slot, const Avatar& avatar, const Avatar& previous, bool open, const CutsceneDialogCue& cue);
  static void ResetAllTriggers(Slot& slot);
  static void SetupAnimatorTriggerForOpenAnimation(Slot& slot, const Avatar& avatar);
  static void SetupAnimatorTriggerForSwap(Slot& slot, const Avatar& avatar, const Avatar& previous);
  void ChangeCharacter(Slot& slot, const Avatar& avatar, const CutsceneDialogCue& cue);
  void ChangeEmotion(Slot& slot, const Avatar& avatar);

  // The text
  void SetupText(Slot& slot, bool char_changed, const CutsceneDialogCue& cue);
  void SetText(Label& label, std::string text);
  Task<void> AnimateText(Ref<Label> label);
  Task<void> AutoSkip(std::string text);

  // The portraits; without an avatar they are empty.
  void Render(Slot& slot, const std::string& image, const Avatar* avatar);
  RenderAvatar& GetRenderAvatar() const;
  void SetupCharacterForShot(Character& character, const Avatar& avatar) const;
  static void SamplePoseForShot(Character& character, const Avatar& avatar);
  void MakeShots(Slot& slot, const std::string& image) const;

  Slot avatar_l, avatar_r;
  Routine animate, auto_skipping;
  std::weak_ptr<CutscenePlayer> current_player;
  Configs* configs = nullptr;
  std::optional<CutsceneDialogCue> prev_cue_conf;
  Avatars dialog_avatars;
};

}  // namespace game
