#include "core/text/format.h"
#include "records/clubs/settings.h"
#include "save/content_rules/rules.h"

namespace game {

void CheckClubs(Configs& content, const Refuse& refuse) {
  content.Foreach<ConfClubs>([&](const ConfClubs& clubs) {
    RefuseTwice(clubs, "flags", clubs.flags, &ConfClubFlag::type, refuse);
    RefuseTwice(clubs, "types", clubs.types, &ConfClubType::type, refuse);
    for (const ConfCheckActiveClub& band : clubs.check_active_clubs)
      if (band.max_mebmers < std::max(band.min_mebmers, band.min_active))
        refuse(clubs, Format("check_active_clubs has no club of {0} to {1} members, {2} of them active",
                             {band.min_mebmers, band.max_mebmers, band.min_active}));
  });
}

}  // namespace game
