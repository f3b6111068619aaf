#include "ui/windows/ui_metadata_bundle.h"

#include "engine/base/error.h"
#include "ui/dialogs/ui_cutscene_letter_base.h"
#include "ui/windows/window_table.h"

namespace game {
namespace {

UIMeta MetaOf(const WindowRow& row) {
  UIMeta meta;
  meta.prefab = row.prefab;
  meta.sorting_layer = row.sorting_layer;
  meta.exclusive = !(row.flags & WindowRow::NotExclusive);
  meta.unique = !(row.flags & WindowRow::NotUnique);
  meta.is_top = row.flags & WindowRow::Top;
  meta.has_background_tint(!(row.flags & (WindowRow::NoTint | WindowRow::LetterTint)));
  if (row.flags & WindowRow::LetterTint) meta.background_tint_condition = UICutsceneLetterBase::ShouldUseBackgroundTint;
  meta.type = row.type;
  meta.transparent_yet_modal = row.flags & WindowRow::Modal;
  meta.main_animator_path = row.main_animator_path;
  meta.unload_assets_immediately = row.flags & WindowRow::UnloadsAtOnce;
  return meta;
}

}  // namespace

std::unordered_map<std::string_view, UIMeta>& UIMetadataBundle::Type2Meta() {
  static auto& built = [&]() -> auto& {
    auto& all = *new std::unordered_map<std::string_view, UIMeta>;
    all.reserve(WindowTable().size());
    for (const WindowRow& row : WindowTable())
      if (!all.emplace(row.window, MetaOf(row)).second)
        throw Error("Window " + std::string(row.window) + " stands in the table twice");
    return all;
  }
  ();
  return built;
}

}  // namespace game
