/*
 * Answers, for the feature behind an announcement, whether the player may enter it, how to open
 * it, when it ends and what it demands. Build picks the subject by the record's type and falls
 * back to a stub, so its result is not null. The subjects for Gvnt and Mesa keep an id and repeat
 * the lookup through G::self, so their answers follow the present state of the game and may change
 * between two calls.
 */
#include "services/announcements/announcement_subjects.h"

#include <algorithm>

#include "common/g.h"
#include "common/side_activities.h"
#include "events/gvnt_hub.h"
#include "minievents/mesa_manager.h"
#include "progression/inventory/inventory.h"
#include "records/events/base.h"
#include "records/minievents/mini_events.h"
#include "records/progression/story_extras.h"
#include "save/settings_of.h"

namespace game {
namespace {

class AnnouncementSubjectGvnt final : public IAnnouncementSubject {
 public:
  explicit AnnouncementSubjectGvnt(std::uint32_t gvnt_id) : gvnt_id(gvnt_id) {}

  bool IsAllowed() const override { return Find() != nullptr; }

  // Looks the event up again, since it may have ended after IsAllowed said yes. An event that is
  // an IGvntWithLocation counts as allowed, yet this call leaves it unopened.
  void Show() const override {
    GvntBase* const gvnt = Find();
    if (gvnt && !dynamic_cast<IGvntWithLocation*>(gvnt)) gvnt->ui_actions.Main(false);
  }

  std::uint32_t GetEndStamp() const override {
    const GvntBase* const gvnt = Find();
    return gvnt ? gvnt->info.ftime : 0;
  }

  std::int32_t CountTasksToCompleteStory() const override { return CountTasksThatHoldBack<ConfGvntBase>(); }
  // Comes from the shared "@gvnt" settings, so it is the same for every gvnt_id.
  std::uint32_t GetMinLevel() const override { return SettingsOf<ConfGvnt>(*G::self->conf, "@gvnt").min_player_level; }

 private:
  // The servers also list events that have not begun, or are over, and the story may hold back one that runs.
  GvntBase* Find() const {
    const auto& available = G::self->gvnt_hub->available;
    const auto found = std::ranges::find_if(available, [this](const GvntBase* gvnt) {
      return gvnt->base_config.id == gvnt_id && GvntExtensions::IsActive(*gvnt) && gvnt->IsAllowed() &&
             !gvnt->is_story_lock && GvntExtensions::IsTutorialComplete(*gvnt);
    });
    return found == available.end() ? nullptr : *found;
  }

  const std::uint32_t gvnt_id;
};

class AnnouncementSubjectMesa final : public IAnnouncementSubject {
 public:
  explicit AnnouncementSubjectMesa(std::uint32_t mesa_id) : mesa_id(mesa_id) {}

  bool IsAllowed() const override { return FindActive() != nullptr; }

  void Show() const override {
    if (const MesaBase* mesa = FindActive()) mesa->ui->ShowMainUI();
  }

  std::uint32_t GetEndStamp() const override {
    const MesaBase* const mesa = FindActive();
    // Turns the time left into a stamp: with 60 left at 1000, the end is 1060.
    return mesa ? G::GetTimeStamp() + mesa->GetTimeLeft() : 0;
  }

  std::int32_t CountTasksToCompleteStory() const override { return CountTasksThatHoldBack<ConfMesa>(); }

  std::uint32_t GetMinLevel() const override {
    // Read from the record and not from the running mesa, so the level is known even while the
    // mesa is inactive; without a record it is 0.
    const ConfMesa* const conf = G::self->conf->Find<ConfMesa>(mesa_id);
    return conf ? conf->min_m3_level : 0;
  }

 private:
  const MesaBase* FindActive() const {
    const MesaBase* const mesa = G::self->mesa_manager->FindById(mesa_id);
    return mesa && mesa->IsActive() ? mesa : nullptr;
  }

  const std::uint32_t mesa_id;
};

// AnnouncementSubjectStub is nothing that the game could open.
class AnnouncementSubjectStub final : public IAnnouncementSubject {
 public:
  // A refusal here makes UIAnnouncementHelper::TryShow go by the announcement's own dates instead.
  bool IsAllowed() const override { return false; }
  void Show() const override {}
  std::uint32_t GetEndStamp() const override { return 0; }
  std::int32_t CountTasksToCompleteStory() const override { return 0; }
  std::uint32_t GetMinLevel() const override { return 0; }
};

}  // namespace

std::shared_ptr<const IAnnouncementSubject> AnnouncementSubjectBuilder::Build(const ConfAnnouncementSubject& conf) {
  switch (conf.type) {
    case EnumAnnouncementSubjectType::Gvnt: return std::make_shared<AnnouncementSubjectGvnt>(conf.proto);
    case EnumAnnouncementSubjectType::Mesa: return std::make_shared<AnnouncementSubjectMesa>(conf.proto);
    default: break;
  }
  // Types that the switch doesn't handle are offered to the side activities; if none gives a
  // subject, the stub takes its place.
  if (auto subject = SideActivities::FirstAnswer(&SideActivity::announcement, "an announcement", conf)) return subject;
  return std::make_shared<AnnouncementSubjectStub>();
}

}  // namespace game
