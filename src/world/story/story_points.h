// A story point is what the story has the player do right now: be in the house, watch a cutscene, or take a chapter's
// reward. The story's manager runs one at a time.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <vector>

#include "records/progression/stories_enums.h"

namespace game {

class CutscenePlayer;
class QuestPack;
struct StorySharedContext;

enum class CutscenePlaybackSpecType : std::int32_t { CUTSCENE = 0, TUTORIAL = 1 };

struct CutscenePlaybackSpec {
  std::uint32_t scene_id = 0;  // 0: nothing to play
  EnumSceneTransitionMode transition = EnumSceneTransitionMode::Fan;
  std::vector<std::uint32_t> mentioned_quest_ids = {};  // those that it announces
  CutscenePlaybackSpecType type = CutscenePlaybackSpecType::CUTSCENE;
};

class StoryPointBase {
 public:
  using OnStoryPointComplete = std::function<void()>;

  explicit StoryPointBase(StorySharedContext& ctx) : ctx(ctx) {}
  virtual ~StoryPointBase() = default;

  void Run(OnStoryPointComplete callback);
  virtual void Update() {}
  virtual void Cleanup() {}

 protected:
  virtual void Setup() = 0;
  void Complete();  // the next point is set up before it returns, and may be this same one

  StorySharedContext& ctx;

 private:
  OnStoryPointComplete on_complete;
};

// StoryPointIdle never completes by itself.
class StoryPointIdle final : public StoryPointBase {
 public:
  using StoryPointBase::StoryPointBase;
  void Cleanup() override;

 private:
  void Setup() override;
};

class StoryPointPlayCutscene final : public StoryPointBase {
 public:
  using StoryPointBase::StoryPointBase;
  void Update() override;
  void Cleanup() override;
  void CompleteOnNextTick() { ready_to_complete = true; }

  CutscenePlaybackSpec spec;

 private:
  void Setup() override;
  void SetupPlayback();
  void StartPlayback() { playback = true; }
  void OnCutsceneEnd();
  void SaveWhatItLeftBehind();
  void AnnounceQuests() const;
  void DoComplete();

  std::shared_ptr<CutscenePlayer> cutscene_player;
  bool playback = false;
  bool ready_to_complete = false;
};

class StoryPointGrantChapterReward final : public StoryPointBase {
 public:
  using StoryPointBase::StoryPointBase;
  void Update() override;
  void Cleanup() override;

  std::uint32_t chapter_proto_id = 0;

 private:
  void Setup() override;

  QuestPack* pack = nullptr;
};

}  // namespace game
