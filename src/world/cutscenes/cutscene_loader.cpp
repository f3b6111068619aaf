/*
 * Turns a cutscene's record into a player that stands at its first frame. CreatePlayer sets up the
 * scene, converts each track of the record into runtime nodes, finds the objects they act on, and
 * ends with the player's Init. The conversion keeps the order of the record, so PrepareConfig has
 * to sort it beforehand, as CreateWorld does. Bubbles live under a UI root that the players share:
 * each bubble holds a weak reference to its player, which tells whether it is free.
 */
#include "world/cutscenes/cutscene_loader.h"

#include <algorithm>

#include "common/object_tree.h"
#include "core/log.h"
#include "engine/motion/animator.h"
#include "engine/scene/layers.h"
#include "records/progression/rewards.h"
#include "save/configs.h"
#include "ui/place.h"
#include "world/characters/animation_player.h"
#include "world/characters/character.h"
#include "world/cutscenes/cutscene_player.h"
#include "world/cutscenes/cutscene_utils.h"
#include "world/cutscenes/model/proto2node.h"
#include "world/cutscenes/player/bubble.h"
#include "world/decor/decor_placeholder.h"
#include "world/locations/animated_location_object.h"
#include "world/locations/lock_part.h"
#include "world/locations/object_animation.h"
#include "world/scene/world_scene.h"

namespace game::CutsceneLoader {
namespace {

template <class Proto>
auto LoadCutsceneTimelineNode(const std::vector<Proto>& protos) {
  // The call inside decltype is not evaluated, so front() does no harm when the list is empty; it
  // merely names the node type that ToNode gives for this kind of record.
  std::vector<decltype(Proto2Node::ToNode(protos.front()))> nodes;
  nodes.reserve(protos.size());
  for (const Proto& proto : protos) nodes.push_back(Proto2Node::ToNode(proto));
  return nodes;
}

// The start decides, and the finish breaks ties: 10 to 20 comes before 10 to 30, and both come
// before 12 to 15.
bool CompareCutsceneProtoTime(const CutsceneProtoTimeNode& a, const CutsceneProtoTimeNode& b) {
  return std::tie(a.start, a.finish) < std::tie(b.start, b.finish);
}

bool TimlineUseAnimator(const SceneObject& target) {
  if (target.Get<DecorPlaceholder>())
    return GetFirstComponent<ObjectAnimation>(target) || GetFirstComponent<AnimatedLocationObject>(target);
  return target.Get<LockPart>() || target.Get<ObjectAnimation>() || target.Get<AnimatedLocationObject>();
}

void WakeUpDecorPlaceholder(const SceneObject& target) {
  auto* placeholder = target.Get<DecorPlaceholderBase>();
  if (!placeholder) return;
  placeholder->DisableDecorCulling();
  if (auto* usual = dynamic_cast<DecorPlaceholder*>(placeholder))
    usual->WakeUp();
  else
    placeholder->Refresh(false);
}

void InitPreviewVisuals(CutsceneScene& scene, const CutsceneProtoScene& proto, WorldScene& world) {
  // A preset whose theme is not in the configs is passed over. CutscenePlayer::Close rolls the
  // preview back.
  for (const CutsceneProtoGeoSocietyPreset& preset : proto.gs_visuals)
    if (const auto* theme = world.configs.Find<ProtoGeoSocietyLocationTheme>(preset.theme))
      scene.geo_society_visuals.push_back({theme, preset.decor_mask});
  scene.geo_society_appearance.Preview(scene.geo_society_visuals, world, false).Forget();
}

std::vector<CutsceneObjectTimeline> LoadTimelines(const CutsceneProtoScene& proto) {
  std::vector<CutsceneObjectTimeline> timelines;
  for (const CutsceneProtoObjectTimeline& timeline : proto.timelines) {
    // A timeline whose object is not found stays in the list with an empty target, so code that
    // walks the list has to test the target before using it, as CutscenePlayer::SaveDecorStates
    // does.
    timelines.push_back(LoadTimeline(timeline));
    if (!timelines.back().target)
      Log::Error("Cutscene '" + proto.strid + "' finds no object at '" + timeline.target + "'");
  }
  return timelines;
}

SceneObject& LoadDialogAvatar(Configs& configs, const ProtoCharacter& proto) {
  const std::string& prefab = proto.emotion_prefab.empty() ? proto.prefab : proto.emotion_prefab;
  Character& character = Character::Load(proto, configs, prefab, {.suffix = "_avatar", .passive = true});
  character.FreeHands();
  SceneObject& avatar = character.Owner();
  SetLayerRecursive(avatar, RenderLayer("avatar_02"), RenderLayer("lighting"));
  avatar.SetActive(false);
  if (auto* animator = avatar.Get<Animator>()) animator->SetEnabled(false);
  return avatar;
}

Bubble& NumberedBubble(std::size_t id) {
  const SceneObject& model = Place(*WorldScene::GetCutsceneRootUI())["cutscene_bubble_canvas/bubble"];
  const std::string name = model.Name() + "_" + std::to_string(id);
  SceneObject* object = model.Parent()->Find(name);
  // The name is what lets a later call find this clone again instead of making another. From a
  // model called "bubble", ids 0 and 1 give "bubble_0" and "bubble_1".
  if (!object) (object = &CloneTpl(model))->SetName(name);
  return object->GetOrAdd<Bubble>();
}

}  // namespace

std::shared_ptr<CutscenePlayer> CreatePlayer(WorldScene& world, const CutsceneProtoScene& proto, Options options) {
  Configs& configs = world.configs;
  // The player has to be held by a shared pointer before Init runs, because Init rewinds it and
  // Rewind calls shared_from_this.
  auto player = std::make_shared<CutscenePlayer>(*WorldScene::GetCutsceneRootUI(), configs, options.is_mini_cutscene);
  CutsceneScene& scene = player->scene;
  scene.Init(world, proto);
  InitPreviewVisuals(scene, proto, world);  // timelines may act on what it shows
  scene.timelines = LoadTimelines(proto);
  scene.dialogs = LoadCutsceneTimelineNode(proto.dialogs);
  scene.sfx = LoadCutsceneTimelineNode(proto.sfx);
  scene.video = LoadCutsceneTimelineNode(proto.video);
  scene.cutscene_camera = LoadCutsceneTimelineNode(proto.camera);
  scene.dialog_avatars = LoadDialogAvatars(configs, GetAvatars(proto.dialogs));

  // Init comes last: it measures the length of the cutscene from the tracks loaded above and
  // applies frame 0 to their targets.
  player->Init(std::move(options.on_end), options.save_target_states);
  return player;
}

std::shared_ptr<CutscenePlayer> CreatePlayer(WorldScene& world, OnEnd on_end, bool save_target_states) {
  return CreatePlayer(world, *world.scene_proto,
                      {.on_end = std::move(on_end), .save_target_states = save_target_states});
}

std::shared_ptr<CutscenePlayer> Make(WorldScene& world, std::uint32_t id, OnEnd on_end, bool save_target_states) {
  return CreatePlayer(world, world.configs.Get<CutsceneProtoScene>(id),
                      {.on_end = std::move(on_end), .save_target_states = save_target_states});
}

// CutscenePlayer::Close calls this as its final step, since the targets it tidies up before belong
// to the world that is disposed of here.
void Unload(CutscenePlayer& player) {
  if (player.ui_root) player.ui_root->SetActive(false);
  player.scene.world->Dispose();
}

std::unique_ptr<WorldScene> CreateWorld(Configs& configs, CutsceneProtoScene& proto,
                                        CharacterStateManager& character_states, CutsceneDecorManager& cutscene_decor) {
  // The record itself is sorted, which is why it is not const. It has to happen before
  // CreatePlayer copies the nodes.
  PrepareConfig(proto);
  return std::make_unique<WorldScene>(configs, character_states, cutscene_decor);
}

void PrepareConfig(CutsceneProtoScene& conf) {
  // The sort is stable, so nodes with equal start and finish keep the order in which they were
  // written. That matters for the last place, because the code that settles an object's final
  // state reads the back of the track.
  const auto sort = [](auto&... lists) { (std::ranges::stable_sort(lists, CompareCutsceneProtoTime), ...); };
  for (CutsceneProtoObjectTimeline& t : conf.timelines)
    sort(t.animation, t.transform, t.bubble, t.activate, t.customization, t.focus, t.vfx);
  sort(conf.dialogs);
}

CutsceneObjectTimeline LoadTimeline(const CutsceneProtoObjectTimeline& proto_timeline) {
  CutsceneObjectTimeline timeline;
  timeline.target_path = proto_timeline.target;
  timeline.target = CutsceneUtils::FindGameObject(proto_timeline.target);
  if (SceneObject* target = timeline.target.Get()) {
    // Targets without animation nodes get no components and keep null pointers here;
    // CutscenePlayer::Close goes by these pointers to decide which targets return to idle.
    if (!proto_timeline.animation.empty()) {
      timeline.animator_component = &target->GetOrAdd<Animator>();
      target->GetOrAdd<ClipPlayer>();
      timeline.animation_component = &target->GetOrAdd<AnimationPlayer>();
    }
    // The placeholder is woken before the animator check, so the check sees it in its woken state.
    WakeUpDecorPlaceholder(*target);
    timeline.use_animator = TimlineUseAnimator(*target);
  }
  timeline.animation = LoadCutsceneTimelineNode(proto_timeline.animation);
  timeline.transform = LoadCutsceneTimelineNode(proto_timeline.transform);
  timeline.bubble = LoadCutsceneTimelineNode(proto_timeline.bubble);
  timeline.activate = LoadCutsceneTimelineNode(proto_timeline.activate);
  timeline.customization = LoadCutsceneTimelineNode(proto_timeline.customization);
  timeline.focus = LoadCutsceneTimelineNode(proto_timeline.focus);
  timeline.vfx = LoadCutsceneTimelineNode(proto_timeline.vfx);
  return timeline;
}

std::vector<CutsceneProtoDialogCueAvatar> GetAvatars(std::span<const CutsceneProtoDialog> dialogs) {
  std::vector<CutsceneProtoDialogCueAvatar> avatars;
  // Each cue adds its left and then its right avatar, repeats included: two cues give four
  // entries. LoadDialogAvatars merges those of the same character.
  for (const CutsceneProtoDialog& dialog : dialogs)
    for (const CutsceneProtoDialogCue& cue : dialog.cues) avatars.insert(avatars.end(), {cue.left, cue.right});
  return avatars;
}

DialogAvatars LoadDialogAvatars(Configs& configs, std::span<const CutsceneProtoDialogCueAvatar> avatars) {
  DialogAvatars loaded;
  for (const CutsceneProtoDialogCueAvatar& avatar : avatars) {
    const auto* character = configs.Find<ProtoCharacter>(avatar.character_id);
    if (!character) continue;
    // The lookup adds an empty reference for a new character, so its copy is loaded once, at the
    // first mention, while every mention sees to its emotion's clip. A character named with two
    // emotions gets one object and two clips. Ids that the configs don't know were skipped above.
    Ref<SceneObject>& object = loaded[character->id];
    if (!object) object = &LoadDialogAvatar(configs, *character);
    EnsureClip(object->GetOrAdd<ClipPlayer>(), avatar.emotion);
  }
  return loaded;
}

Bubble& GetBubble(const CutscenePlayer& player) {
  // Counts up to the first bubble whose player is gone or was never set. The loop ends because a
  // new clone has an empty weak reference, which counts as expired: with bubbles 0 and 1 in use,
  // number 2 is made and taken.
  std::size_t id = 0;
  while (!NumberedBubble(id).user.expired()) ++id;
  Bubble& bubble = NumberedBubble(id);
  // The reference is weak so that a bubble does not keep its player alive, and becomes free even
  // if the player is dropped without Close.
  bubble.user = player.weak_from_this();
  bubble.Hide();
  return bubble;
}

bool OthersSpeak(const CutscenePlayer& player) {
  std::vector<Bubble*> bubbles;
  Place(*WorldScene::GetCutsceneRootUI())["cutscene_bubble_canvas"]->CollectInChildren(bubbles, Search::ActiveOnly);
  // For a bubble whose player is gone, lock gives null, which differs from this player, so while
  // active it counts as someone else's.
  return std::ranges::any_of(bubbles, [&](const Bubble* bubble) { return bubble->user.lock().get() != &player; });
}

}  // namespace game::CutsceneLoader
