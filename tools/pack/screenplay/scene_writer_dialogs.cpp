/*
 * Writes spoken lines, character facts and windows as dialog nodes on the scene's clock. A spoken
 * line takes two calls: Speak adds its cue and leaves speech set, then EndSpeech, once now covers
 * what goes with the line, adds the waiting loop and sets the finish. Until then AddDialog refuses
 * to open another node. Characters, poses and facts are looked up before the node is added, so a
 * wrong name leaves no empty dialog behind.
 */
#include <algorithm>

#include "engine/base/numbers.h"
#include "scene_writer.h"

namespace game {
namespace {

// While a line waits for the player the clock loops through so many frames; the usual clips fit into them evenly.
constexpr int WAITING_FRAMES = 180;
constexpr int PAUSING_FRAMES = 2;
constexpr float CARD_SECONDS = 3, CARD_FADE_SECONDS = 0.6f;

// The first match in the character's order wins, even over an exact one further down. "sad" finds
// "face/sad" but not "verysad".
std::optional<std::string> FindPose(const ProtoCharacter& character, const std::string& name) {
  for (const ProtoCharacterEmotion& emotion : character.emotions)
    if (emotion.pose == name || emotion.pose.ends_with("/" + name) || emotion.pose.ends_with("@" + name))
      return emotion.pose;
  return std::nullopt;
}

std::string CalmPose(const ProtoCharacter& character) {
  if (character.emotions.empty()) throw Error(character.strid + " has no emotions for dialogs");
  return character.emotions.front().pose;
}

// The first to speak is on the left; a third takes the place of the one who has been silent longer.
CutsceneProtoDialogCueAvatar& SideFor(CutsceneProtoDialogCue& cue, std::uint32_t character_id) {
  // Needs the active flags of the previous line, so Speak clears them only afterwards. With A left
  // and B right, a newcomer C replaces A if B spoke last, and B if A did.
  if (cue.left.character_id == character_id || cue.left.character_id == 0) return cue.left;
  if (cue.right.character_id == character_id) return cue.right;
  return cue.left.active ? cue.right : cue.left;
}

bool RunsWithTheClock(CutsceneDialogType type) {
  using enum CutsceneDialogType;
  constexpr CutsceneDialogType kinds[] = {TEXT,           BIG_TEXT,     BOOKSHOP_TEXT, TEXT_ON_WHITE,
                                          WEDDING_EFFECT, WEDDING_TEXT, SKIP,          INTRO_LOCATION_PAN};
  return std::ranges::count(kinds, type) > 0;
}

}  // namespace

// One dialog is current at a time, and the next opens a frame after it at the earliest.
CutsceneProtoDialog& SceneWriter::AddDialog(CutsceneDialogType type, int frames) {
  if (speech) throw Error("a window can't open together with a line of a dialog");
  // Moves start_ itself, so that Last counts from the real opening: after a finish at 200, a step
  // at 190 opens at 201.
  if (!scene.dialogs.empty()) start_ = std::max(start_, int(scene.dialogs.back().finish) + 1);
  CutsceneProtoDialog& dialog = AddTimeNode(scene.dialogs, start_, start_ + frames);
  dialog.type = type;
  dialog.repeat_start = dialog.start;
  Last(frames);
  return dialog;
}

bool SceneWriter::IsSpeech() const {
  // Works on a copy, so looking ahead takes nothing from the step. Both "Name:" and "Name
  // emotion:" count.
  StepWords words = words_;
  if (words.Peek().empty()) return false;
  return words.Take("a word").ends_with(':') || words.Peek().ends_with(':');
}

void SceneWriter::Speak() {
  std::string name = words_.Take("a character");
  std::string emotion = name.ends_with(':') ? "" : words_.Take("an emotion");
  (emotion.empty() ? name : emotion).pop_back();
  const ProtoCharacter* character = FindCharacter(name);
  if (!character) throw Error("no character " + name);
  // A plain line may lack a talk pose and then shows the calm one; an emotion that was asked for
  // must exist.
  const auto pose = FindPose(*character, emotion.empty() ? "talk" : emotion);
  if (!pose && !emotion.empty()) throw Error(name + " has no emotion " + emotion);
  const std::string calm = CalmPose(*character), text = TakeText();

  // A line that starts exactly where the last one finished becomes a further cue of that dialog.
  // Its cue begins as a copy of the last, which keeps the other avatar in place.
  const bool goes_on =
      !scene.dialogs.empty() && !scene.dialogs.back().cues.empty() && scene.dialogs.back().finish == float(start_);
  auto& cues = (goes_on ? scene.dialogs.back() : AddDialog(CutsceneDialogType::DIALOG, 0)).cues;
  CutsceneProtoDialogCue cue = goes_on ? cues.back() : CutsceneProtoDialogCue();
  CutsceneProtoDialogCueAvatar& side = SideFor(cue, character->id);
  cue.left.active = cue.right.active = false;
  side.character_id = character->id;
  // Calm and inactive at first, because this state is copied into the earlier cues; the line's own
  // pose and active flag must come after that.
  side.emotion = calm;
  if (&side == &cue.right)  // has listened from the first line on
    for (CutsceneProtoDialogCue& earlier : cues)
      if (earlier.right.character_id == 0) earlier.right = side;
  side.emotion = pose.value_or(calm);
  side.active = true;
  cue._title = character->_dialog_name.empty() ? character->_name : character->_dialog_name;
  cue._text = text;
  cues.push_back(cue);

  const auto on_stage = std::ranges::find(actors, character, &Actor::character);
  speech = {on_stage != actors.end() && on_stage->is_shown ? &*on_stage : nullptr, start_};
  const auto seconds = emotion.empty() ? std::nullopt : studio.ClipSeconds(*pose);
  // The clip is skipped if the speaker is busy past start_. Otherwise 2.5 seconds become 75
  // frames, and Last puts the waiting after them.
  if (!speech->speaker || !seconds || speech->speaker->BusyUntil() > start_) return;
  const int frames = Round(*seconds * 30);
  speech->speaker->Play(start_, start_ + frames, *pose, CutsceneWrapMode::ONCE);
  Last(frames);
}

void SceneWriter::EndSpeech() {
  if (!speech) return;
  // If now is 300 and a blend took 10 frames, the clock would loop from 310 to 490. A line
  // starting at 490 joins this dialog, while a window opens at 491.
  const int waits_from = now + Actor::BLEND_FRAMES;
  now = waits_from + WAITING_FRAMES;
  CutsceneProtoDialog& dialog = scene.dialogs.back();
  dialog.cues.back().repeat_start = float(waits_from);
  dialog.finish = dialog.cues.back().repeat_finish = float(now);
  if (Actor* speaker = speech->speaker)
    if (const auto talk = FindClip(*speaker, "talk"))
      speaker->Play(std::max(speech->talks_from, speaker->BusyUntil()), now, *talk, CutsceneWrapMode::LOOP);
  speech.reset();
}

void SceneWriter::Fact() {
  const std::string name = words_.Take("a character");
  const ProtoCharacter* character = FindCharacter(name);
  if (!character) throw Error("no character " + name);
  CutsceneProtoDialogFact fact;
  fact.character_id = character->id;
  fact.number = ToUint(words_.TakeNumber());
  if (std::ranges::count(character->facts, fact.number, &ProtoCharacterFact::number) == 0)
    throw Error(name + " has no fact " + std::to_string(fact.number));
  const auto type = words_.Accept("first") ? CutsceneDialogType::FACT_FIRST : CutsceneDialogType::FACT;
  AddDialog(type, PAUSING_FRAMES).fact.push_back(fact);
}

void SceneWriter::Window() {
  const std::string name = words_.Take("a kind of window");
  const EnumItem* kind = TableOf(CutsceneDialogType()).find(name);
  if (!kind) throw Error("no CutsceneDialogType " + name);
  const auto type = CutsceneDialogType(kind->value);
  if (type == CutsceneDialogType::INTRO_LOCATION_PAN) start_ = Instant();  // it hides the scene from its first frame
  // The lower bound gives at least 3 frames and keeps the division below away from zero.
  const float seconds = std::max(words_.NumberAfter("for").value_or(CARD_SECONDS), 0.1f);
  CutsceneProtoDialog& dialog = AddDialog(type, RunsWithTheClock(type) ? Round(seconds * 30) : PAUSING_FRAMES);
  // Shares of the whole length: 3 seconds give 0.2, while 1 second would give 0.6 and is held to
  // 0.3, so the two fades can't overlap.
  dialog.fade_in_percent = dialog.fade_out_percent = std::min(0.3f, CARD_FADE_SECONDS / seconds);
  dialog.enable_text_background = !words_.Accept("bare");
  if (words_.Accept("title")) dialog._title = TakeText();
  if (words_.Accept("text")) dialog._text = TakeText();
  if (words_.Accept("signature")) dialog._signature = TakeText();
}

}  // namespace game
