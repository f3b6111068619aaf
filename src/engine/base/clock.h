// Clock holds the frame's times. They stand still within a frame.
#pragma once

namespace engine {

struct Clock {
  float time = 0;   // game time: scaled, stands still at scale 0
  float delta = 0;  // of this frame, scaled
  float unscaled_time = 0;
  float unscaled_delta = 0;
  double real_time = 0;  // since start
  int frame = 0;
  float scale = 1;
  float fixed_step = 0.02f;   // 0 when the scale is 0: then no fixed step runs
  float longest_frame = 1e9;  // what a slower frame lasts for the game, which then runs slower than real time
};

}  // namespace engine
