// This flag decides how intricate pictures are drawn anew for another size.
#pragma once

namespace engine {

// To somebody who watches, a moment of blur is better than a frame that stands still; a picture that is saved must be
// sharp at once. The program sets this when it has a window.
inline bool redraws_on_workers = false;

}  // namespace engine
