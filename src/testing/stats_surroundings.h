// StatsSurroundings lets tests use the statistics without a game: a few records, a clock, preferences of their own, and
// a facade as the program begins with it.
#pragma once

#include <functional>

#include "analytics/game_analytics.h"
#include "analytics/stats_util.h"
#include "engine/device/preferences.h"
#include "records/json.h"
#include "records/match3/boosters.h"
#include "records/match3/levels.h"
#include "records/progression/items.h"
#include "records/registry.h"
#include "save/config_bundle.h"
#include "testing/harness.h"
#include "testing/scratch_folder.h"

namespace game {

// Much of what it sets up is shared by the whole process: the cached time, the preferences, the
// analytics and the config pointer of StatsUtil. Only one should therefore live at a time.
class StatsSurroundings : public Harness {
 public:
  static constexpr std::uint32_t NOW = 10'000'000;
  static constexpr auto MONEY = std::uint32_t(EnumStock::MONEY), PAID = std::uint32_t(EnumStock::MONEY_PAID);
  static constexpr auto STAR = std::uint32_t(EnumStock::M3_STAR), HAMMER = std::uint32_t(EnumStock::M3_BOOSTER_HAMMER);

  // Further records must come through add_more, since the bundle is written and loaded once, here.
  // Loading goes through the bundle's byte form.
  explicit StatsSurroundings(const std::function<void(ConfigBundle&)>& add_more = {}) {
    ConfigBundle bundle;
    Add<ProtoItem>(bundle, "@item/stock/money");
    Add<ProtoItem>(bundle, "@item/stock/money_paid");
    Add<ProtoItem>(bundle, "@item/stock/star", STAR);
    Add<M3ConfBooster>(bundle, "@m3/boosters/hammer");
    if (add_more) add_more(bundle);
    configs.Load(std::make_unique<MemoryStream>(bundle.Write(1)));
    Preferences::Get().Open(folder / "preferences.json");
    GameAnalytics::Clear();
    // A borrowed pointer into this object, so the statistics must not be used after it is gone.
    StatsUtil::configs = &configs;
  }
  ~StatsSurroundings() {
    GameAnalytics::Clear();
    StatsUtil::Clear();
    // Moves the preferences to another file name; the folder is still there, for members are
    // destroyed after this body.
    Preferences::Get().Open(folder / "no_preferences.json");
    G::time_stamp_cached = time_before;
  }

  // Leaves everything but the id at its default.
  template <class T>
  static void Add(ConfigBundle& bundle, std::string_view name, std::uint32_t id = 0) {
    T record;
    record.id = id;
    bundle.Add(name, record);
  }

  // "item_stock_money 30, m3_boosters_hammer 1"
  static std::string Describe(const std::vector<AnalyticsResource>& resources) {
    std::string text;
    for (const AnalyticsResource& each : resources)
      text += (text.empty() ? "" : ", ") + StatsUtil::GetResourceName(each.id) + " " + std::to_string(each.amount);
    return text;
  }

  // An event from its class and its fields as JSON.
  static Poly<AnalyticsEvent> EventFrom(std::string_view type, std::string_view fields = "{}") {
    // The Poly holds the record before the JSON is read, so the throw below doesn't leak it.
    Poly<AnalyticsEvent> event(static_cast<AnalyticsEvent*>(FindRecord(type)->create()));
    if (std::string error; !FromJson(*event, fields, error)) throw Error(error);
    return event;
  }

  const ScratchFolder folder;
  Configs configs;

 private:
  // Sets the clock and remembers the old time in one step, before the constructor's body runs.
  const std::uint32_t time_before = std::exchange(G::time_stamp_cached, NOW);
};

}  // namespace game
