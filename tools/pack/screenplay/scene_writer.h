// SceneWriter turns one screenplay into its record, step by step: it keeps the clock, and knows where everybody is.
#pragma once

#include <deque>
#include <functional>
#include <map>

#include "actor.h"
#include "screenplay.h"
#include "studio.h"

namespace game {

// What the scenes of one content share.
struct Production {
  // How a scene ends, for those that go on from it.
  struct Ending {
    std::vector<const ProtoLocation*> locations;
    std::map<const ProtoCharacter*, Actor::Stance> people;
    std::optional<Actor::Stance> camera;
    std::optional<float> camera_size;
  };
  struct Prop {
    const ProtoCutsceneDecor* record;
    Actor::Stance stance;
  };

  Studio studio;
  // Hears each text with its translation, if that stands beside it; throws for one that has none anywhere.
  std::function<void(const std::string& russian, const std::optional<std::string>& english)> add_text;
  std::map<std::string, Ending> endings;  // by scene
  std::map<std::string, Prop> props;      // by the last word of their records, as they were last seen
};

class SceneWriter {
 public:
  // A step with a mistake is added to the list, and the others are written.
  static CutsceneProtoScene Write(Production& production, Screenplay screenplay, std::vector<std::string>& mistakes);

 private:
  // The line of a dialog that is being written; it waits for the player once all that goes with it has ended.
  struct Speech {
    Actor* speaker;  // none: only in the panel
    int talks_from;
  };

  explicit SceneWriter(Production& production) : production(production), studio(production.studio) {}

  void Step(StepWords words);
  void Finish(const std::string& name);
  void Last(int frames) { now = std::max(now, start_ + frames); }
  int Instant() const { return start_ == FIRST_STEP_FRAME ? 0 : start_; }  // the first steps hold from the start

  // What the words name
  Actor& ActorOf(const std::string& name);
  Actor& ActorAt(const std::string& target);
  Actor& Cast(const ProtoCharacter& character);
  Actor& Focus();
  const ProtoCharacter* FindCharacter(std::string_view name) const;
  Vec3 PlaceOf(const std::string& word);
  float TakeHeading(const Actor& actor);
  std::string TakeText();
  std::optional<int> FramesAfter(std::string_view word);
  std::optional<std::string> FindClip(const Actor& actor, const std::string& name) const;

  // Steps that begin with their verb
  void SetLocation();
  void After();
  void Point();
  void Quiet() { scene.show_quest_new_task_label_after_end = false; }
  void Show() { ShowOrHide(true); }
  void Hide() { ShowOrHide(false); }
  void ShowOrHide(bool shown);
  void BringProp();
  void Effect();
  void MoveCamera();
  void Switch();
  void Backdrop();
  CutsceneProtoCamera& CameraNode(int start, int finish);
  void Sound() { AddSound().sfx.push_back(studio.Layout(words_.Take("a sound"))); }
  void Music() { AddSound().music = studio.Layout(words_.Take("a piece of music")); }
  void Ambient() { AddSound().ambient = studio.Layout(words_.Take("a sound")); }
  CutsceneProtoSFX& AddSound() { return AddTimeNode(scene.sfx, start_, start_ + 1); }
  void Video();
  void Pause();

  // Steps that begin with their actor
  void At(Actor& actor);
  void Walks(Actor& actor);
  void Turns(Actor& actor);
  void Plays(Actor& actor);
  void Looks(Actor& actor);
  void Holds(Actor& actor);
  void Drops(Actor& actor) { actor.Hold(start_, {}); }
  void Wears(Actor& actor);
  void Thinks(Actor& actor);

  // Dialogs and windows
  bool IsSpeech() const;
  void Speak();
  void EndSpeech();
  void Fact();
  void Window();
  CutsceneProtoDialog& AddDialog(CutsceneDialogType type, int frames);

  Production& production;
  Studio& studio;
  CutsceneProtoScene scene;
  std::vector<const ProtoLocation*> locations;
  std::deque<Actor> actors;
  std::optional<float> camera_size;
  std::optional<Speech> speech;

  StepWords words_;
  int start_ = FIRST_STEP_FRAME;  // of the step that is being written
  int now = FIRST_STEP_FRAME;     // when all steps so far have ended
};

}  // namespace game
