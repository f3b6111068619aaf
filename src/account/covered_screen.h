// CoveredScreen covers the screen while a publisher's service is asked. One that doesn't answer gives the screen back
// after a while; a later answer still counts.
#pragma once

namespace game {

class CoveredScreen {
 public:
  static void Cover();
  static void Uncover();

 private:
  inline static int waits = 0;  // so that a wait that takes too long ends no later one
};

}  // namespace game
