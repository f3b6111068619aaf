// While the flag is set, art is drawn for exactly its size at once: a picture that is taken a single time can't wait
// for the size to last.
#pragma once

namespace engine {

inline bool takes_still_picture = false;

}  // namespace engine
