// A new version may change what old cutscenes leave behind. After an upgrade, StoryMigration applies the cutscenes of
// the story so far once more, without playing them.
#pragma once

#include <cstdint>
#include <deque>
#include <functional>
#include <memory>

#include "core/text/version_utils.h"
#include "world/quests/quest_pack.h"

namespace game {

class Story;

class StoryMigration {
 public:
  using ApplyById = std::function<void(std::uint32_t cutscene_id)>;

  static constexpr const char* PREF_KEY_FORCE = "StoryMigration_apply_force";

  StoryMigration(Story& story, std::unique_ptr<RunOnVersionUpgrade> run_on_upgrade, ApplyById apply)
      : run_on_upgrade(std::move(run_on_upgrade)), story(story), ApplyCutsceneChangesById(std::move(apply)) {}
  virtual ~StoryMigration() = default;

  bool ApplyIfNeeded();
  void Apply();

  std::int32_t nodes_affected_last_time = 0;
  std::int32_t cutscenes_applied_last_time = 0;

 protected:
  virtual bool ShouldApplyCutsceneFromNode(const QuestPack::Transition& transition) const = 0;

 private:
  const QuestPack& EnsurePack(std::uint32_t chapter_id);
  void SearchForMissedNodes(const QuestPack& pack);
  void OfferCompleteParallBranches(const QuestPack& pack);
  void OfferStepsBefore(const QuestPack::Node& node);
  void Offer(const QuestPack::Transition& transition);
  void ApplyFoundNodesCutscenes();

  std::unique_ptr<RunOnVersionUpgrade> run_on_upgrade;
  Story& story;
  ApplyById ApplyCutsceneChangesById;
  QuestPack::Transitions visit_list;
  std::deque<QuestPack::Transition> intros;  // stand for active nodes, of which only the intro was played
};

class StoryMigrationAllNodes final : public StoryMigration {
 public:
  using StoryMigration::StoryMigration;

 protected:
  bool ShouldApplyCutsceneFromNode(const QuestPack::Transition&) const override { return true; }
};

}  // namespace game
