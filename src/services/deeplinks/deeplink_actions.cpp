/*
 * Turns a link into one action that can be run at once. Build picks the kind of action by the
 * words in the link, and the action's constructor then reads the promo code or the announcement's
 * configuration out of it. Run hands the result to a manager, or does nothing if the link held
 * nothing usable. Build reads the managers and the configuration through G::self, so the game must
 * be up by then.
 */
#include "services/deeplinks/deeplink_actions.h"

#include <charconv>

#include "common/g.h"
#include "core/text/text.h"
#include "progression/mail/promo_code_manager.h"
#include "save/configs.h"
#include "services/announcements/announcements_manager.h"
#include "services/deeplinks/deeplink_parser.h"

namespace game {
namespace {

constexpr std::string_view PROMO_PREFIX = "brellwick://promo/";
constexpr std::string_view ANNOUNCEMENT_PATH = "/action/announcement/";

// The order decides: a link that holds both words counts as a promo link.
constexpr std::pair<DeeplinkActionBuilder::EnumDeeplinkType, std::string_view> deeplink_type2prefix[] = {
    {DeeplinkActionBuilder::EnumDeeplinkType::PROMO, "promo"},
    {DeeplinkActionBuilder::EnumDeeplinkType::ANNOUNCEMENT, "announcement"},
};

// Slashes inside the text stay. For "//42/" the first other character is at 2 and the last at 3,
// which leaves "42"; text of slashes alone gives an empty view.
std::string_view TrimSlashes(std::string_view text) {
  const std::size_t first = text.find_first_not_of('/');
  return first == text.npos ? std::string_view() : text.substr(first, text.find_last_not_of('/') + 1 - first);
}

}  // namespace

std::string DeeplinkActionPromocode::GetPromocodeFromDeeplink(std::string_view link) {
  if (!link.starts_with(PROMO_PREFIX)) return {};
  // ReplaceAll drops the prefix wherever it stands, so a link with the prefix doubled still gives
  // the bare code.
  const std::string rest = ReplaceAll(link, PROMO_PREFIX, "");
  const std::size_t query = rest.find("/?");
  // "/?" is tried first so that "CAT/?from=mail" gives "CAT" without its slash. With no query at
  // all the length is npos, and the whole rest is the code.
  return rest.substr(0, query != rest.npos ? query : rest.find('?'));
}

void DeeplinkActionPromocode::Run() {
  if (!promo_code.empty()) manager.ProcessPromocode(promo_code);
}

const ConfAnnouncement* DeeplinkActionAnnouncement::ResolveConf(std::string_view link) {
  // The search runs on a lower-case copy, but its position is used to cut the link itself. The
  // last match wins.
  const std::size_t path = InSmallLetters(link).rfind(ANNOUNCEMENT_PATH);
  // The slash that begins the path is kept in the part checked, because IsValid wants one after
  // the host.
  if (path == link.npos || !DeeplinkParser::IsValid(link.substr(0, path + 1))) return nullptr;
  const std::string_view digits = TrimSlashes(link.substr(path + ANNOUNCEMENT_PATH.size()));
  std::uint32_t id = 0;
  const auto [end, error] = std::from_chars(digits.data(), digits.data() + digits.size(), id);
  // The number must fill the whole text: "12a" stops early, a minus sign is no digit here, and
  // what exceeds 32 bits gives an error.
  if (error != std::errc() || end != digits.data() + digits.size()) return nullptr;
  return G::self->conf->Find<ConfAnnouncement>(id);
}

void DeeplinkActionAnnouncement::Run() {
  if (conf) manager.AddAnnouncement(Announcement(*conf));
}

std::unique_ptr<IDeeplinkAction> DeeplinkActionBuilder::Build(std::string_view link) {
  switch (ResolveDeeplinkType(link)) {
    case EnumDeeplinkType::PROMO: return std::make_unique<DeeplinkActionPromocode>(*G::self->promo_codes, link);
    case EnumDeeplinkType::ANNOUNCEMENT:
      return std::make_unique<DeeplinkActionAnnouncement>(*G::self->annoucements, link);
    default: return std::make_unique<DeeplinkActionStub>();
  }
}

DeeplinkActionBuilder::EnumDeeplinkType DeeplinkActionBuilder::ResolveDeeplinkType(std::string_view link) {
  for (const auto& [type, word] : deeplink_type2prefix)
    if (link.find(word) != link.npos) return type;
  return EnumDeeplinkType::UNKNOWN;
}

}  // namespace game
