/*
 * Turns each registered look into a UIMeta and keeps it in one table by class name.
 */
#include "ui/windows/ui_metadata_bundle.h"

namespace game {
namespace {

UIMeta MetaOf(const WindowLook& look) {
  UIMeta meta;
  meta.prefab = look.prefab;
  meta.sorting_layer = look.sorting_layer;
  meta.exclusive = look.is_exclusive;
  meta.unique = look.is_unique;
  meta.is_top = look.is_top;
  // The setter clears the condition, so the condition is assigned after it.
  meta.has_background_tint(look.has_tint && !look.tint_condition);
  meta.background_tint_condition = look.tint_condition;
  meta.type = look.type;
  meta.transparent_yet_modal = look.is_modal;
  meta.main_animator_path = look.main_animator_path;
  meta.unload_assets_immediately = look.unloads_at_once;
  return meta;
}

}  // namespace

void UIMetadataBundle::Add(std::string_view window, const WindowLook& look) {
  // The key is a view: the characters of the name must outlive the table.
  if (!Type2Meta().contains(window)) Type2Meta().emplace(window, MetaOf(look));
}

std::unordered_map<std::string_view, UIMeta>& UIMetadataBundle::Type2Meta() {
  // Made on first use and never destroyed, so it still works during static initialization and at
  // exit.
  static auto& all = *new std::unordered_map<std::string_view, UIMeta>;
  return all;
}

}  // namespace game
