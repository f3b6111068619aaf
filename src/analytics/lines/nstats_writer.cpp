#include "analytics/lines/nstats_writer.h"

#include "analytics/analytics_extensions.h"
#include "analytics/lines/client.h"
#include "analytics/stats_util.h"
#include "core/text/format.h"
#include "engine/base/numbers.h"
#include "engine/device/files.h"

namespace game {
namespace {

std::unique_ptr<oakstats::PlayerInfo> DescribePlayer() {
  auto player = std::make_unique<oakstats::PlayerInfo>();
  player->player_id = StatsUtil::GetUserId();
  player->level = std::int32_t(StatsUtil::GetMainPlaythroughM3LevelNumber());
  player->referral = StatsName(StatsUtil::GetUserAcquisitionCohort());
  player->ad_player_id = player->user_os_id = StatsUtil::advertising_id.Get();
  return player;
}

oakstats::Fields AmountsByName(const IEventWriter::Resources& resources) {
  oakstats::Fields amounts;
  for (const AnalyticsResource& resource : resources)
    amounts[StatsUtil::GetResourceName(resource.id)] = std::to_string(resource.amount);
  return amounts;
}

void TellAmounts(const char* heading, const oakstats::Fields& amounts) {
  std::string list;
  for (const auto& [name, amount] : amounts) list += (list.empty() ? "" : "; ") + name + " x" + amount;
  if (!list.empty()) StatsUtil::Msg(heading + list);
}

}  // namespace

NStatsEventWriterLive::NStatsEventWriterLive(const std::string& url, const std::string& api_key) {
  if (url.empty()) return;
  nstats = std::make_unique<oakstats::Client>();
  nstats->start(GameFolders().temporary / "nstats.log", api_key, {url});
  nstats->on(DescribePlayer());
}

NStatsEventWriterLive::~NStatsEventWriterLive() = default;

void NStatsEventWriterLive::Write(const std::string& path, const Resources& received, const Resources& spent,
                                  std::int64_t times, const oakstats::Fields& custom_properties) {
  if (!nstats) return;
  auto feature = std::make_unique<oakstats::Feature>();
  feature->player_id = StatsUtil::GetUserId();
  feature->name = path;
  feature->count = times;
  feature->resources_in = AmountsByName(received);
  feature->resources_out = AmountsByName(spent);
  feature->data_filters = custom_properties;
  StatsUtil::Msg(Format("Event: {0} x{1}", {path, times}));
  TellAmounts("[ADDED] ", feature->resources_in);
  TellAmounts("[REMOVED] ", feature->resources_out);
  nstats->on(std::move(feature));
}

void NStatsEventWriterLive::Write(const oakstats::Payment& payment) {
  if (!nstats) return;
  nstats->on(std::make_unique<oakstats::Payment>(payment));
  StatsUtil::Msg(Format("PAYMENT {0}: {1} {2} -> {3} {4}", {payment.id, ToInt64(payment.money), payment.currency,
                                                            ToInt64(payment.game_amount), payment.game_currency}));
}

void NStatsEventWriterLive::Pause(bool pause) {
  if (nstats) pause ? nstats->pause() : nstats->resume();
}

}  // namespace game
