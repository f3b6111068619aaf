// Starts the add-on that watches what is advertised, once the services of videos are ready.
#pragma once

namespace game {

struct AdQualityBridge {
  static void Initialize();  // nothing where the mocks stand in
};

}  // namespace game
