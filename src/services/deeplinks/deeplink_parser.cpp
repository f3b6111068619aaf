/*
 * Gets one link out of plain text or out of attribution JSON, and answers with an empty string
 * when there is none. Input is first checked for size and encoding, then cleared of escaped
 * slashes. The JSON parser tries the iOS fields before the Android ones, and checks its result
 * again before handing it on.
 */
#include "services/deeplinks/deeplink_parser.h"

#include <algorithm>

#include "core/log.h"
#include "core/text/text.h"
#include "core/text/url.h"
#include "engine/base/data.h"
#include "engine/base/error.h"
#include "engine/base/utf8.h"

namespace game {
namespace {

bool IsReadable(std::string_view text) {
  return text.size() <= DeeplinkParser::LONGEST_INPUT && IsValidUtf8(text);
}

}  // namespace

bool DeeplinkParser::IsValid(std::string_view link) {
  link = link.substr(0, link.find('\n'));
  const std::size_t scheme_end = link.find("://");
  if (scheme_end == 0 || scheme_end == link.npos) return false;
  const auto is_letter = [](char c) { return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z'); };
  return std::ranges::all_of(link.substr(0, scheme_end), is_letter) && link.find('/', scheme_end + 3) != link.npos;
}

std::string DeeplinkParser::StripSlashes(std::string_view text) {
  return ReplaceAll(text, "\\/", "/");
}

std::string DeeplinkParserRegular::Parse(std::string_view link) const {
  if (!IsReadable(link)) return {};
  const std::string stripped = StripSlashes(link);
  return IsValid(stripped) ? stripped : "";
}

std::string DeeplinkParserAppsflyer::Parse(std::string_view json) const {
  if (!IsReadable(json)) return {};
  Data data;
  // Broken JSON is an ordinary case here, so the error ends as "no link" and goes no further.
  try {
    data = Data::Parse(json);
  } catch (const Error&) {
    return {};
  }
  if (!data.IsRecord()) return {};
  std::string link = ParseIOS(data);
  if (link.empty()) link = ParseAndroid(data);
  // Decoding a query can bring in bytes that the JSON did not show, such as "%FF", so the check on
  // the input is not enough.
  return IsReadable(link) ? link : "";
}

std::string DeeplinkParserAppsflyer::ParseIOS(const Data& data) {
  // The field "af_dp" has its turn only if "link" is not text.
  const Data& value = data["link"].IsText() ? data["link"] : data["af_dp"];
  if (!value.IsText() || value.Text().empty()) return {};
  const std::string link = StripSlashes(value.Text());
  if (IsValid(link)) return link;
  try {
    const QueryPairs query = ParseQueryString(link);
    const auto inner = std::ranges::find(query, "af_dp", &QueryPairs::value_type::first);
    return inner == query.end() ? "" : inner->second;
  } catch (const Error& error) {
    Log::ErrorRemote("DeeplinkParserAppsflyer ios deep link exception: " + std::string(error.what())).Forget();
    return {};
  }
}

std::string DeeplinkParserAppsflyer::ParseAndroid(const Data& data) {
  // This also catches a text "link" in which ParseIOS found nothing, and returns it as it came.
  if (data["link"].IsText()) return data["link"].Text();
  if (!data["scheme"].IsText() || !data["host"].IsText() || !data["path"].IsText()) return {};
  return data["scheme"].Text() + "://" + data["host"].Text() + data["path"].Text();
}

}  // namespace game
