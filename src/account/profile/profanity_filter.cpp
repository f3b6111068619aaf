#include "account/profile/profanity_filter.h"

#include "common/g.h"
#include "core/text/text.h"
#include "records/settings/services.h"
#include "save/configs.h"

namespace game {

NaiveProfanityFilter::NaiveProfanityFilter()
    : censor(G::self->conf->Get<ConfProfanityFilter>("@dev/profanity").profanity) {}

std::string NaiveProfanityFilter::Censor(const std::string& raw_string) const {
  return Trim(ReplaceAll(censor.CensorText(raw_string), "*", ""));
}

}  // namespace game
