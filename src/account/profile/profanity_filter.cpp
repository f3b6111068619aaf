/*
 * Runs a text through the censor built from the configured words, then strips its asterisks.
 */
#include "account/profile/profanity_filter.h"

#include "common/g.h"
#include "core/text/text.h"
#include "records/settings/services.h"
#include "save/configs.h"
#include "save/settings_of.h"

namespace game {

NaiveProfanityFilter::NaiveProfanityFilter()
    : censor(SettingsOf<ConfProfanityFilter>(*G::self->conf, "@dev/profanity").profanity) {}

std::string NaiveProfanityFilter::Censor(const std::string& raw_string) const {
  // Asterisks typed by the player go too: "a*b" becomes "ab". The result may be empty.
  return Trim(ReplaceAll(censor.CensorText(raw_string), "*", ""));
}

}  // namespace game
