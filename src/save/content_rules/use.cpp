#include <set>

#include "records/match3/levels.h"
#include "records/offers/base.h"
#include "records/world/cutscenes.h"
#include "save/content_rules/rules.h"

namespace game {

// A level, an offer or a scene comes to the player only because another record names it.
void CheckUse(Configs& content, const Refuse& refuse) {
  std::set<const ConfBase*> named;
  content.Foreach<ConfBase>([&](const ConfBase& record) {
    WalkValues(record, [&](const Field& field, const void* value) {
      const ConfBase* const other =
          field.kind == FieldKind::UINT32   ? content.Find<ConfBase>(*static_cast<const std::uint32_t*>(value))
          : field.kind == FieldKind::STRING ? content.Find<ConfBase>(*static_cast<const std::string*>(value))
                                            : nullptr;
      if (other != &record) named.insert(other);
    });
  });
  const auto check = [&](const ConfBase& record) {
    // An offer without a kind of its own is never shown: the bank names it when it reports its sales.
    if (&record.getTable() == &ConfSpecialOffer::TABLE) return;
    if (!named.contains(&record)) refuse(record, "is named by no record, so that no player will meet it");
  };
  content.Foreach<M3ConfLevel>(check);
  content.Foreach<ConfSpecialOffer>(check);
  content.Foreach<CutsceneProtoScene>(check);
}

}  // namespace game
