#include "analytics/lines/stats_events.h"

#include <charconv>
#include <chrono>
#include <string_view>

namespace game::oakstats {
namespace {

bool IsUnreserved(char sign) {
  const bool is_letter = (sign >= 'a' && sign <= 'z') || (sign >= 'A' && sign <= 'Z');
  return is_letter || (sign >= '0' && sign <= '9') || sign == '-' || sign == '.' || sign == '_' || sign == '~';
}

void AppendEscaped(std::string& line, std::string_view text) {
  constexpr const char* DIGITS = "0123456789ABCDEF";
  for (const char sign : text) {
    const auto byte = static_cast<unsigned char>(sign);
    if (IsUnreserved(sign))
      line += sign;
    else
      line += {'%', DIGITS[byte >> 4], DIGITS[byte & 15]};
  }
}

// DecimalText gives the shortest text that reads back as the same number; always with a point, never with an exponent.
std::string DecimalText(double number) {
  char text[400];
  return {text, std::to_chars(text, text + sizeof text, number, std::chars_format::fixed).ptr};
}

void AddGroup(Fields& fields, char letter, const Fields& group) {
  for (const auto& [key, value] : group) fields[letter + ("[" + key + "]")] = value;
}

}  // namespace

std::int64_t unixstamp() {
  const auto since_epoch = std::chrono::system_clock::now().time_since_epoch();
  return std::chrono::duration_cast<std::chrono::seconds>(since_epoch).count();
}

std::string encode(const Fields& fields) {
  std::string line;
  for (const auto& [key, value] : fields) {
    if (!line.empty()) line += '&';
    AppendEscaped(line, key);
    line += '=';
    AppendEscaped(line, value);
  }
  return line;
}

Fields PlayerInfo::getFields() const {
  Fields fields{{"t", std::to_string(unixstamp())}, {"a", "pi"}, {"p", player_id}, {"d[c]", std::to_string(ctime)}};
  const auto add_if_known = [&](const char* key, const std::string& value) {
    if (!value.empty()) fields[key] = value;
  };
  add_if_known("d[r]", referral);
  fields["d[l]"] = std::to_string(level);
  add_if_known("d[ad_player_id]", ad_player_id);
  add_if_known("d[os_id]", user_os_id);
  add_if_known("d[device_id]", user_device_id);
  add_if_known("d[mac]", user_mac);
  if (fb_id != 0) fields["d[fb_id]"] = std::to_string(fb_id);
  if (twitter_id != 0) fields["d[twitter_id]"] = std::to_string(twitter_id);
  return fields;
}

Fields Feature::getFields() const {
  Fields fields{
      {"t", std::to_string(unixstamp())}, {"a", "f"}, {"p", player_id}, {"f", name}, {"c", std::to_string(count)}};
  AddGroup(fields, 'i', resources_in);
  AddGroup(fields, 'o', resources_out);
  AddGroup(fields, 'd', data_filters);
  return fields;
}

Fields Payment::getFields() const {
  return {{"a", "p"},
          {"time", std::to_string(time > 0 ? time : unixstamp())},
          {"id", id},
          {"player", player_id},
          {"currency", currency},
          {"money", DecimalText(money)},
          {"game_currency", game_currency},
          {"game_amount", DecimalText(game_amount)}};
}

}  // namespace game::oakstats
