/*
 * Plays the cues of a dialog in a left and a right slot. Show compares a cue with the one before
 * it and sets the animator triggers for opening or swapping each slot. Portraits are pictures of
 * character models, posed one at a time in a shared studio, and a change of portrait waits for an
 * event from the slot's animation. The text is typed out by a routine that sets
 * is_animation_complete, which automatic skipping waits for. Hide closes the slots and forgets the
 * previous cue, so that the next Show begins afresh.
 */
#include "world/characters/dialogs/dialog_animations.h"

#include <algorithm>

#include "analytics/stats_util.h"
#include "common/g.h"
#include "common/l.h"
#include "core/log.h"
#include "engine/base/utf8.h"
#include "engine/canvas/label.h"
#include "engine/canvas/raw_image.h"
#include "engine/motion/animator.h"
#include "engine/motion/clip_player.h"
#include "progression/pets.h"
#include "script/nodes/animation_event_listener.h"
#include "ui/place.h"
#include "world/characters/character.h"
#include "world/characters/dialogs/render_avatar.h"
#include "world/cutscenes/cutscene_loader.h"
#include "world/cutscenes/cutscene_player.h"

namespace game {
namespace {

constexpr float PAUSE_BEFORE_SHOW_TEXT = 0.5f;
constexpr float PAUSE_AFTER_SHOW_CHARACTER = 0.01f;
constexpr float READING_TIME_PER_CHARACTER = 0.02f;
constexpr float READING_TIME_AT_LEAST = 0.8f;

constexpr const char* SKIP_ALL_BUTTON = "ui_safe_area/skip_btn";
constexpr const char* PORTRAIT = "image01";
constexpr const char* COMING_PORTRAIT = "image02";  // fades in above the other

Label& SpeechOf(Place slot) {
  return slot["dialog/text"].As<Label>();
}

bool IsBlank(char32_t character) {
  return character == U' ' || character == U'\n' || character == U'\t' || character == U'\u00a0';
}

}  // namespace

void DialogAnimations::Init() {
  // Show, Hide and SkipTextAnimation may each be the first to need the slots, so all three call
  // Init, and it does its work once.
  if (avatar_l.object) return;
  for (const auto& [slot, path] :
       {std::pair{&avatar_l, "ui_safe_area/avatar_l"}, {&avatar_r, "ui_safe_area/avatar_r"}}) {
    slot->object = Place(Owner())[path];
    slot->animator = &slot->object.As<Animator>();
  }
}

void DialogAnimations::Show(const Dialog& dialog, Configs& configs, CutscenePlayer& player, Avatars dialog_avatars,
                            bool auto_skip) {
  // Held weakly, so a player that has ended is not kept alive by its dialog; users lock it first.
  current_player = player.weak_from_this();
  this->dialog_avatars = std::move(dialog_avatars);
  this->configs = &configs;
  const CutsceneDialogCue* cue = dialog.Get();
  if (!cue) return Hide();

  Init();
  // After Hide the slots may not have begun to close yet, so their states alone can't tell that a dialog begins.
  const bool begins = !Owner().IsActiveSelf() || !prev_cue_conf;
  // The first cue is compared with itself, which gives the calls below a previous cue without any
  // difference to animate.
  if (begins) prev_cue_conf = *cue;
  Owner().SetActive(true);
  SetupSkipAll();
  // This also drops entries without a model, so from here on an id found in dialog_avatars has a
  // model to render.
  HideAvatars();
  // A slot that is closed in the middle of a dialog has to open rather than swap.
  const auto opens = [begins](const Slot& slot) { return begins || slot.animator->CurrentTag() == "closed"; };
  SetupAvatar(avatar_l, cue->left, prev_cue_conf->left, opens(avatar_l), *cue);
  SetupAvatar(avatar_r, cue->right, prev_cue_conf->right, opens(avatar_r), *cue);
  prev_cue_conf = *cue;
  // Without text or a speaker no typing routine would ever set the flag, and AutoSkip would wait
  // forever. Typing that has just begun in SetupAvatar can't be overwritten here, since it pauses
  // before it does anything else.
  is_animation_complete = cue->text.empty() || !(cue->left.active || cue->right.active);
  auto_skipping.Stop();
  if (auto_skip) auto_skipping = StartRoutine(AutoSkip(cue->text));
}

void DialogAnimations::Hide() {
  Init();
  HideAvatars();
  // The models are taken out of the studio before the map lets go of them. HideAvatars has already
  // removed the empty entries that this loop would trip over.
  for (const auto& [character_id, avatar] : dialog_avatars) avatar->SetParent(nullptr, Keep::Local);
  Place(Owner())[SKIP_ALL_BUTTON].Hide();
  for (Slot* slot : {&avatar_l, &avatar_r}) {
    if (prev_cue_conf) slot->animator->SetTrigger("close");  // or it isn't open
    slot->swap.Leave();
  }
  auto_skipping.Stop();
  prev_cue_conf.reset();
  dialog_avatars.clear();
}

void DialogAnimations::HideAvatars() {
  std::erase_if(dialog_avatars, [](const auto& entry) { return !entry.second; });
  for (const auto& [character_id, avatar] : dialog_avatars) avatar->SetActive(false);
}

void DialogAnimations::SetupSkipAll() {
  const Place button = Place(Owner())[SKIP_ALL_BUTTON];
  button.Show();
  button.OnPress([this] { ForceSkip(); });
  button["text"].Write(L::T("Пропустить"));
}

// Returns true when the call was used to complete the text. When the text is already complete it
// returns false, though the animators have been advanced in either case.
bool DialogAnimations::SkipTextAnimation(const Dialog& dialog) {
  Init();
  for (Slot* slot : {&avatar_l, &avatar_r}) slot->animator->Advance(SKIP_UPTATE_DELTA_TIME);
  const CutsceneDialogCue* cue = dialog.Get();
  if (!cue || is_animation_complete) return false;
  // The routine must stop before the text is shown in full, or its next step would hide part of it
  // again.
  animate.Stop();
  is_animation_complete = true;
  if (cue->left.active) SpeechOf(*avatar_l.object).visible_characters = -1;
  if (cue->right.active) SpeechOf(*avatar_r.object).visible_characters = -1;
  return true;
}

void DialogAnimations::ForceSkip() {
  ResetAllTriggers(avatar_l);
  ResetAllTriggers(avatar_r);
  // The player may be gone by now; the window is hidden all the same.
  if (const auto player = current_player.lock()) player->SkipAllDialog();
  Hide();
}

void DialogAnimations::OnPointerClick(PointerEvent&) {
  if (const auto player = current_player.lock()) player->SkipDialog();
}

void DialogAnimations::Cleanup() {
  GetRenderAvatar().ReleaseTextures();
}

DialogAnimations::Avatars& DialogAnimations::UpdateAvatars(Configs& configs, const Dialog& dialog,
                                                           Avatars& dialog_avatars) {
  std::vector<Avatar> missing;
  // Both sides of every cue are gathered, so a character missing from the map can be listed more
  // than once.
  for (const CutsceneDialogCue& cue : dialog.cues)
    for (const Avatar* avatar : {&cue.left, &cue.right})
      if (!dialog_avatars.contains(avatar->character_id)) missing.push_back(*avatar);
  // The merge keeps the models that are already in the map and adds the new ones beside them.
  dialog_avatars.merge(CutsceneLoader::LoadDialogAvatars(configs, missing));
  return dialog_avatars;
}

void DialogAnimations::SetupAvatar(Slot& slot, const Avatar& avatar, const Avatar& previous, bool open,
                                   const CutsceneDialogCue& cue) {
  ResetAllTriggers(slot);
  if (open)
    SetupAnimatorTriggerForOpenAnimation(slot, avatar);
  else
    SetupAnimatorTriggerForSwap(slot, avatar, previous);

  // An id without a model counts as nobody: both images are hidden and no swap event is awaited.
  const bool is_somebody = dialog_avatars.contains(avatar.character_id);
  for (const char* image : {PORTRAIT, COMING_PORTRAIT}) slot.object[std::string("char/") + image].Show(is_somebody);

  // Only a slot that swaps sends the events that a change waits for.
  const bool swaps = is_somebody && !open;
  const bool char_changed = swaps && avatar.character_id != previous.character_id;
  // The subscription of the previous cue has to end first, or its event could draw the old
  // portrait over the new one.
  slot.swap.Leave();
  if (char_changed) {
    ChangeCharacter(slot, avatar, cue);
  } else if (swaps && avatar.emotion != previous.emotion) {
    ChangeEmotion(slot, avatar);
  } else {
    // An opening, unchanged or empty slot has no event to wait for, so both images are set at
    // once.
    for (const char* image : {PORTRAIT, COMING_PORTRAIT}) Render(slot, image, is_somebody ? &avatar : nullptr);
  }
  // When the character changes, this empties the speech; the real text follows with the swap_char
  // event.
  if (avatar.active) SetupText(slot, char_changed, cue);
}

void DialogAnimations::ResetAllTriggers(Slot& slot) {
  for (const char* trigger : {"open_active", "open_passive", "swap_state", "swap_char", "swap_emo", "close"})
    slot.animator->ResetTrigger(trigger);
}

void DialogAnimations::SetupAnimatorTriggerForOpenAnimation(Slot& slot, const Avatar& avatar) {
  slot.animator->SetTrigger("cancel");
  slot.animator->SetTrigger(avatar.active ? "open_active" : "open_passive");
}

void DialogAnimations::SetupAnimatorTriggerForSwap(Slot& slot, const Avatar& avatar, const Avatar& previous) {
  // A change of speaker can come together with a change of portrait, so both triggers may be set.
  // A new character takes precedence over a new emotion.
  if (avatar.active != previous.active) slot.animator->SetTrigger("swap_state");
  if (avatar.character_id != previous.character_id)
    slot.animator->SetTrigger("swap_char");
  else if (avatar.emotion != previous.emotion)
    slot.animator->SetTrigger("swap_emo");
}

void DialogAnimations::ChangeCharacter(Slot& slot, const Avatar& avatar, const CutsceneDialogCue& cue) {
  auto& events = slot.object.As<AnimationEventListner>().on_event;
  // The handler runs after Show has returned, so it copies the avatar and the cue. The slot may be
  // held by reference, being a member.
  slot.swap = events.Subscribe([this, &slot, avatar, cue](const std::string& name) {
    if (name != "swap_char") return;
    Render(slot, PORTRAIT, &avatar);
    if (avatar.active) SetupText(slot, false, cue);
  });
}

void DialogAnimations::ChangeEmotion(Slot& slot, const Avatar& avatar) {
  // The new picture goes to the upper image at once and fades in there. At the event the lower
  // image gets the same picture, so both agree from then on.
  Render(slot, COMING_PORTRAIT, &avatar);
  auto& events = slot.object.As<AnimationEventListner>().on_event;
  slot.swap = events.Subscribe([this, &slot, avatar](const std::string& name) {
    if (name == "swap_emo") Render(slot, PORTRAIT, &avatar);
  });
}

void DialogAnimations::SetupText(Slot& slot, bool char_changed, const CutsceneDialogCue& cue) {
  Label& speech = SpeechOf(*slot.object);
  // The title is left alone here and is replaced together with the text at the event.
  if (char_changed) return SetText(speech, {});
  SetText(speech, Pets::ApplyPetNames(*configs, cue.text));
  slot.object["dialog/3hs_title/title"].As<Label>().text = Pets::ApplyPetNames(*configs, cue.title);
}

void DialogAnimations::SetText(Label& label, std::string text) {
  label.text = std::move(text);
  if (label.text.empty()) return;
  animate.Stop();
  animate = StartRoutine(AnimateText(&label));
}

Task<void> DialogAnimations::AnimateText(Ref<Label> label) {
  label->visible_characters = 0;
  co_await Seconds{PAUSE_BEFORE_SHOW_TEXT};
  // Counting in UTF-32 makes one index stand for one character; in UTF-8 a Cyrillic letter takes
  // two bytes.
  const std::u32string characters = ToUtf32(label->text);
  const int count = std::min(label->CharacterCount(), int(characters.size()));
  for (int i = 0; i < count; ++i) {
    if (IsBlank(characters[std::size_t(i)])) continue;
    // Shows the characters before i. For "Hi you" the steps are 0, 1, 3, 4 and 5, with no pause at
    // the space, and the -1 after the loop reveals the last letter.
    label->visible_characters = i;
    co_await Seconds{PAUSE_AFTER_SHOW_CHARACTER};
  }
  label->visible_characters = -1;
  is_animation_complete = true;
}

// The text is taken by value because the routine goes on after the caller's cue may have changed.
Task<void> DialogAnimations::AutoSkip(std::string text) {
  co_await Until{[this] { return is_animation_complete; }};
  // A text of 60 characters is left for 60 * 0.02 + 0.8 = 2 seconds after it has been typed out.
  co_await Seconds{READING_TIME_PER_CHARACTER * float(ToUtf32(text).size()) + READING_TIME_AT_LEAST};
  auto_skipping = {};  // the next cue must not stop the routine that brings it
  if (const auto player = current_player.lock()) player->SkipDialog();
}

void DialogAnimations::Render(Slot& slot, const std::string& image, const Avatar* avatar) {
  RenderAvatar& studio = GetRenderAvatar();
  studio.render_camera->layer_mask = LayerMask({"avatar_01", "avatar_02"});
  // With no avatar the shot is taken without activating a model.
  if (!avatar) return MakeShots(slot, image);

  // Throws for an unknown id, so SetupAvatar checks for the model first. Hide ends the
  // subscriptions before it clears the map, which keeps a late event from getting here.
  SceneObject& model = *dialog_avatars.at(avatar->character_id);
  auto& character = AsComponent<Character>(model);
  model.SetActive(true);
  SetupCharacterForShot(character, *avatar);
  SamplePoseForShot(character, *avatar);
  model.SetParent(Place(studio.Owner())["pivot"], Keep::Local);
  model.transform.SetLocalPosition({});
  // The layers are set once the hands are filled, so held items are covered too.
  SetLayerRecursive(model, RenderLayer("avatar_02"), RenderLayer("lighting"));
  MakeShots(slot, image);
  character.FreeHands();
  // The slots share one studio, so the model must be hidden again before the next one is shot.
  model.SetActive(false);
}

RenderAvatar& DialogAnimations::GetRenderAvatar() const {
  // The studio is sought beneath the owner's grandparent, so the dialog must stay two levels below
  // the object that holds camera_room.
  return Place(*Owner().Parent()->Parent())["camera_room"].As<RenderAvatar>();
}

void DialogAnimations::SetupCharacterForShot(Character& character, const Avatar& avatar) const {
  character.RefreshEquip();
  const ProtoCharacterEmotion* emotion = ProtoCharacterExtension::GetEmotion(*character.proto, avatar.emotion);
  // An emotion that the prototype does not list changes neither hands nor material, but its name
  // is still played as a clip.
  if (!emotion) return;
  character.EquipToHands(emotion->hands);
  character.SetMaterial(emotion->material_index);
}

void DialogAnimations::SamplePoseForShot(Character& character, const Avatar& avatar) {
  auto& clips = AsComponent<ClipPlayer>(character.Owner());
  clips.Stop();
  clips.Play(avatar.emotion);
  // The shot follows within the same call, so the pose must be applied now and not at the next
  // update.
  clips.Sample();
}

void DialogAnimations::MakeShots(Slot& slot, const std::string& image) const {
  RenderAvatar& studio = GetRenderAvatar();
  const std::string name = slot.object->Name() + "_" + image;
  // The texture is found by the names of slot and image, joined by an underscore. If there is
  // none, the index equals the number of textures.
  const auto index = std::size_t(std::ranges::find(studio.textures, name) - studio.textures.begin());
  // Without a shot the image keeps its texture.
  if (RenderTexture* shot = studio.Shot(index))
    slot.object["char/" + image].As<RawImage>().texture = shot;
  else if (StatsUtil::IsQAUser())
    Log::ErrorRemote("Miss shot! " + name).Forget();
}

}  // namespace game
