// M3Tutorial runs the tutorial that belongs to a level, every time that its condition holds.
#pragma once

#include <functional>

#include "match3/sim/rules/tutorial.h"

namespace game {

class LevelSequence;
struct ProtoTutorial;

class M3Tutorial final : public M3ITutorial {
 public:
  explicit M3Tutorial(LevelSequence* sequence = nullptr) : sequence(sequence) {}

  void DeclareCompleteHandler(std::function<void()> act) override { OnComplete = std::move(act); }
  void ClearCompleteHandler() override { OnComplete = nullptr; }
  bool Start(M3Sim& m3) override;  // without one to run it is complete at once, and the answer is no
  void Complete() override;

  static bool CanStart(M3Sim& m3, LevelSequence* sequence);
  static const ProtoTutorial* GetProtoTutorial(const M3Sim& m3, LevelSequence* sequence);

 private:
  std::function<void()> OnComplete;
  LevelSequence* sequence;
};

}  // namespace game
