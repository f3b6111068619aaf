#include <algorithm>
#include <set>

#include "core/text/format.h"
#include "records/progression/rewards.h"
#include "records/world/characters.h"
#include "records/world/cutscenes.h"
#include "records/world/locations.h"
#include "save/content_rules/rules.h"

namespace game {
namespace {

// The game knows one owner for each dress, and one dress that it is a variant of.
void CheckDresses(Configs& content, const Refuse& refuse) {
  std::set<std::uint32_t> in_wardrobes, variants;
  content.Foreach<ProtoCharacter>([&](const ProtoCharacter& character) {
    if (character.wardrobe.empty()) return;
    if (character.default_dress == 0) refuse(character, "has a wardrobe, and needs default_dress");
    for (const std::uint32_t dress : character.dress)
      if (!in_wardrobes.insert(dress).second)
        refuse(character, "has " + content.StrID(dress) + ", which is in a wardrobe already");
  });
  content.Foreach<ProtoDress>([&](const ProtoDress& dress) {
    for (const ConfDressVariant& variant : dress.variants)
      if (!variants.insert(variant.dress).second)
        refuse(dress, "has the variant " + content.StrID(variant.dress) + ", which is one already");
  });
}

// A part is put below one that has been loaded right below the location. The game finds lazy rooms by their names.
void CheckParts(const ProtoLocation& location, const Refuse& refuse) {
  std::set<std::int32_t> parents;
  std::set<std::string> lazy_rooms;
  for (const ProtoLocationPart& part : location.prefabs) {
    if (part.parent_id > 0 && !parents.contains(part.parent_id))
      refuse(location, Format("has no part {0} for {1} to stand below", {part.parent_id, part.prefab}));
    const bool can_be_parent = part.parent_id <= 0 && part.laziness == EnumLocationRoomLoadingLaziness::None;
    if (part.id > 0 && can_be_parent && !parents.insert(part.id).second)
      refuse(location, Format("has part {0} twice", {part.id}));
    const std::string name =
        part.instance_name.empty() ? part.prefab.substr(part.prefab.rfind('/') + 1) : part.instance_name;
    if (part.laziness != EnumLocationRoomLoadingLaziness::None && !lazy_rooms.insert(name).second)
      refuse(location, "has the lazy room " + name + " twice");
  }
}

void CheckScene(const CutsceneProtoScene& scene, Configs& content, const Refuse& refuse) {
  const auto check = [&](const auto&... tracks) {
    const auto check_node = [&](const CutsceneProtoTimeNode& node) {
      if (node.finish <= node.start)
        refuse(scene, Format("has something from {0} to {1}, which lasts no time", {node.start, node.finish}));
    };
    (std::ranges::for_each(tracks, check_node), ...);
    // The last of a track says how its object stays.
    if (!(std::ranges::is_sorted(tracks, {}, &CutsceneProtoTimeNode::start) && ...))
      refuse(scene, "has a track that isn't in the order of its starts");
  };
  check(scene.dialogs, scene.sfx, scene.camera, scene.video);
  for (const CutsceneProtoObjectTimeline& line : scene.timelines)
    check(line.animation, line.transform, line.bubble, line.activate, line.customization, line.focus, line.vfx);

  for (const CutsceneProtoDialog& dialog : scene.dialogs)
    for (const CutsceneProtoDialogFact& fact : dialog.fact)
      if (const auto* character = content.Find<ProtoCharacter>(fact.character_id))
        if (std::ranges::find(character->facts, fact.number, &ProtoCharacterFact::number) == character->facts.end())
          refuse(scene, Format("tells fact {0} of {1}, who has no such", {fact.number, character->strid}));
}

}  // namespace

void CheckWorld(Configs& content, const Refuse& refuse) {
  CheckDresses(content, refuse);
  content.Foreach<ConfCharacterDiary>([&](const ConfCharacterDiary& diary) {
    if (diary.items.empty()) refuse(diary, "shows nobody");
  });
  content.Foreach<ProtoLocation>([&](const ProtoLocation& location) { CheckParts(location, refuse); });
  content.Foreach<CutsceneProtoScene>([&](const CutsceneProtoScene& scene) { CheckScene(scene, content, refuse); });
}

}  // namespace game
