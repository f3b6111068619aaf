#include "content/scripts/modules.h"

namespace game::content {

using namespace vexa;

// AdsScripts says when videos begin: first the buttons that ask for nothing, later the two windows that come by
// themselves.
Module AdsScripts() {
  Module ads("shop/ads");
  const auto opens_at = [&ads](const char* function, int level) {
    ads.Function(function, {}, {Return(Call("PlayerInfoGetCurrentM3Level") >= level)});
  };
  opens_at("videos_are_open", 17);
  opens_at("chest_is_open", 23);
  opens_at("surprise_box_is_open", 26);
  // It lies over the house until it is answered, so it comes after every third level.
  ads.Function("coins_may_double", {},
               {Return(Call("videos_are_open") && Call("PlayerInfoGetCurrentM3Level") % 3 == 0)});
  return ads;
}

}  // namespace game::content
