// The board's way to the tutorial of its level.
#pragma once

#include <functional>

#include "engine/base/engine_ns.h"

namespace game {

class M3Sim;

class M3ITutorial {
 public:
  // Virtual, so that deleting through this interface destroys the whole implementation.
  virtual ~M3ITutorial() = default;

  virtual void DeclareCompleteHandler(std::function<void()> handler) = 0;
  virtual void ClearCompleteHandler() = 0;
  virtual bool Start(M3Sim& m3) = 0;
  virtual void Complete() = 0;
};

// Does nothing: Start answers false, and the handler is dropped, so Complete calls nobody.
class M3FakeTutorial : public M3ITutorial {
 public:
  void DeclareCompleteHandler(std::function<void()>) override {}
  void ClearCompleteHandler() override {}
  bool Start(M3Sim&) override { return false; }
  void Complete() override {}
};

}  // namespace game
