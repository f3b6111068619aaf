/*
 * Turns the steps of a screenplay into the record of one cutscene. Step picks a handler by the
 * first words; the handler takes the rest, writes nodes into an actor's timeline or the scene's
 * own tracks and, if it takes time, passes its length to Last. Actors are found by their target,
 * so steps about one thing share a timeline. Finish runs once after the steps, settles the actors
 * and copies them into the scene. The endings and props it leaves in Production are what later
 * scenes start from, so a scene has to be written after those it refers to.
 */
#include "scene_writer.h"

#include <algorithm>

#include "engine/base/numbers.h"
#include "engine/base/utf8.h"
#include "records/shop/shop.h"

namespace game {
namespace {

constexpr const char* CAMERA_FOCUS = "camera_focus";
constexpr float USUAL_CAMERA_SIZE = 2.5f;
constexpr float FACING_FRONT = 225;
constexpr int TURN_FRAMES = 8, CHANGE_FRAMES = 15, FLIGHT_FRAMES = 36, TAIL_FRAMES = 3;

// A second has 30 frames, and nothing is shorter than one: 1.5 gives 45, 0.01 gives 1.
int FramesOf(float seconds) {
  return std::max(1, Round(seconds * 30));
}

// Without a slash rfind gives npos, and npos + 1 is 0, so the whole name comes back.
std::string LastWordOf(const std::string& name) {
  return name.substr(name.rfind('/') + 1);
}

const ProtoCharacter& AsCharacter(const Actor& actor) {
  if (!actor.character) throw Error(actor.name + " is no character");
  return *actor.character;
}

void RequireMovable(const Actor& actor) {
  if (!actor.character && !actor.prop)
    throw Error("only characters and props move: the save would forget " + actor.name);
}

template <class Enum>
Enum ItemOf(const std::string& name) {
  const EnumTable& table = TableOf(Enum());
  if (const EnumItem* item = table.find(name)) return Enum(item->value);
  throw Error("no " + std::string(table.name) + " " + name);
}

// "1.5,-2"
std::optional<Vec3> OnTheFloor(std::string_view word) {
  const std::size_t comma = word.find(',');
  if (comma == word.npos) return std::nullopt;
  // Both halves have to be numbers. If not, the answer is nothing rather than an error, since
  // PlaceOf goes on to try the word as a name.
  const auto x = StepWords::ToNumber(word.substr(0, comma)), z = StepWords::ToNumber(word.substr(comma + 1));
  return x && z ? std::optional(Vec3{*x, 0, *z}) : std::nullopt;
}

std::vector<ConfAnimationCurveKey> EasedKeys() {
  // Only the second key is filled in, at time 1 and value 1. The rest keeps the record's defaults.
  std::vector<ConfAnimationCurveKey> keys(2);
  keys[1].time = keys[1].value = 1;
  return keys;
}

}  // namespace

CutsceneProtoScene SceneWriter::Write(Production& production, Screenplay screenplay,
                                      std::vector<std::string>& mistakes) {
  SceneWriter writer(production);
  for (ScreenplayStep& step : screenplay.steps) {
    // A failed step is noted and the next one still runs, so one pass collects the mistakes of the
    // whole screenplay. Nodes that the step wrote before it failed stay in the scene.
    try {
      writer.Step(std::move(step.words));
    } catch (const std::exception& error) {
      mistakes.push_back(step.place + ": " + error.what());
    }
  }
  writer.Finish(screenplay.name);
  return std::move(writer.scene);
}

void SceneWriter::Step(StepWords words) {
  using W = SceneWriter;
  // Verbs go before names: a first word listed here isn't looked up as an actor.
  static const std::map<std::string, void (W::*)(), std::less<>> verbs{
      {"location", &W::SetLocation}, {"after", &W::After},       {"point", &W::Point},
      {"quiet", &W::Quiet},          {"show", &W::Show},         {"hide", &W::Hide},
      {"prop", &W::BringProp},       {"effect", &W::Effect},     {"camera", &W::MoveCamera},
      {"switch", &W::Switch},        {"sound", &W::Sound},       {"music", &W::Music},
      {"ambient", &W::Ambient},      {"backdrop", &W::Backdrop}, {"video", &W::Video},
      {"wait", &W::Pause},           {"fact", &W::Fact},         {"window", &W::Window}};
  static const std::map<std::string, void (W::*)(Actor&)> deeds{
      {"at", &W::At},       {"walks", &W::Walks}, {"turns", &W::Turns}, {"plays", &W::Plays},  {"looks", &W::Looks},
      {"holds", &W::Holds}, {"drops", &W::Drops}, {"wears", &W::Wears}, {"thinks", &W::Thinks}};

  words_ = std::move(words);
  const bool is_together = words_.Accept("&");
  // With "&" a step keeps the start_ of the one before. The exception is a spoken line while a
  // speech is open: it ends that speech and starts at now.
  if (!is_together || (speech && IsSpeech())) {
    EndSpeech();
    start_ = now;
  }
  if (IsSpeech()) {
    Speak();
  } else if (const std::string first = words_.Take("a step"); verbs.contains(first)) {
    (this->*verbs.at(first))();
  } else {
    Actor& actor = ActorOf(first);
    const std::string deed = words_.Take("what " + first + " does");
    if (!deeds.contains(deed)) throw Error("no step \"" + deed + '"');
    (this->*deeds.at(deed))(actor);
  }
  // Words that no handler took are an error, so a misspelt option doesn't pass unnoticed.
  words_.ExpectEnd();
}

void SceneWriter::Finish(const std::string& name) {
  EndSpeech();
  // All actors share one end, so each has to come to rest before any of them can Finish. With now
  // at 100, an actor who still looks at something rests at 109, and the end is 112.
  int rested = now;
  for (Actor& actor : actors) rested = std::max(rested, actor.Rest(now + 1));
  const int end = rested + TAIL_FRAMES;
  AddTimeNode(scene.sfx, end - 1, end);  // silent: a scene lasts as long as its nodes

  Production::Ending& ending = production.endings[name] = {.locations = locations, .camera_size = camera_size};
  for (const ProtoLocation* location : locations) scene.locations.push_back(location->id);
  for (Actor& actor : actors) {
    actor.Finish(end);
    scene.timelines.push_back(actor.timeline);
    if (actor.character) scene.characters.push_back(actor.character->id);
    // People hidden at the end aren't carried over. A prop is kept where it stands, shown or not.
    if (actor.character && actor.stance && actor.is_shown) ending.people[actor.character] = *actor.stance;
    if (actor.prop) scene.decor.push_back(actor.prop->id);
    if (actor.prop && actor.stance) production.props[actor.name] = {actor.prop, *actor.stance};
    if (actor.timeline.target == CAMERA_FOCUS) ending.camera = actor.stance;
  }
  if (!scene.camera.empty()) scene.camera_size = scene.camera.front().start_size;
}

// A bare name is short for a path: cat means @characters/cat. Callers take null as a sign to try
// the word as something else.
const ProtoCharacter* SceneWriter::FindCharacter(std::string_view name) const {
  return studio.Find<ProtoCharacter>(name.starts_with('@') ? std::string(name) : "@characters/" + std::string(name));
}

Actor& SceneWriter::ActorAt(const std::string& target) {
  // Two actors for one target would split its tracks and the knowledge of where it stands.
  for (Actor& actor : actors)
    if (actor.timeline.target == target) return actor;
  Actor& actor = actors.emplace_back();
  actor.name = actor.timeline.target = target;
  return actor;
}

Actor& SceneWriter::Cast(const ProtoCharacter& character) {
  Actor& actor = ActorAt(Studio::SceneName(character.strid));
  actor.name = LastWordOf(character.strid);
  actor.character = &character;
  return actor;
}

// What the camera follows is an actor as well, so Put and Move serve it too. The name makes the
// error thrown by Here read as advice about the camera.
Actor& SceneWriter::Focus() {
  Actor& focus = ActorAt(CAMERA_FOCUS);
  focus.name = "camera";
  return focus;
}

Actor& SceneWriter::ActorOf(const std::string& name) {
  if (const ProtoCharacter* character = FindCharacter(name)) return Cast(*character);
  if (const auto prop = production.props.find(name); prop != production.props.end()) {
    Actor& actor = ActorAt(Studio::SceneName(prop->second.record->strid));
    // With its record set, the prop is already in this scene. Putting it at frame 0 again would
    // clear its moves.
    if (actor.prop) return actor;
    actor.name = name;
    actor.prop = prop->second.record;
    actor.Put(0, prop->second.stance);
    // Set without a Show node, so that At doesn't add one for a prop that is in view from the
    // start.
    actor.is_shown = true;
    return actor;
  }
  const Studio::Object object = studio.FindObject(locations, name);
  Actor& actor = ActorAt(object.path);
  actor.name = name;
  actor.is_saved = object.is_saved;
  // Objects don't move, so their stance is just read anew, with a heading of 0.
  actor.stance = {object.position};
  return actor;
}

Vec3 SceneWriter::PlaceOf(const std::string& word) {
  if (const auto spot = OnTheFloor(word)) return *spot;
  // A place may carry an offset: cat-1,0.5 is the cat's position moved by -1 in x and 0.5 in z.
  // Only the first sign is tried, and if no pair of numbers follows it, the whole word counts as a
  // name.
  const std::size_t sign = word.find_first_of("+-");
  if (const auto offset = sign == word.npos ? std::nullopt : OnTheFloor(word.substr(sign)))
    return PlaceOf(word.substr(0, sign)) + *offset;
  // Where the actor stands after the steps so far. Asking also brings a prop left by an earlier
  // scene into this one.
  if (FindCharacter(word) || production.props.contains(word)) return ActorOf(word).Here().position;
  const Vec3 position = studio.FindObject(locations, word).position;
  // The height is dropped, so whoever goes to an object stays on the floor.
  return {position.x, 0, position.z};
}

// Words for the screen come first, then degrees, then a place to face. Only the last needs the
// actor to have a stance.
float SceneWriter::TakeHeading(const Actor& actor) {
  static const std::map<std::string, float> on_screen{
      {"back", 45}, {"right", 135}, {"front", FACING_FRONT}, {"left", 315}};
  words_.Accept("to");
  const std::string word = words_.Take("a direction");
  if (on_screen.contains(word)) return on_screen.at(word);
  if (const auto degrees = StepWords::ToNumber(word)) return *degrees;
  return actor.HeadingTo(PlaceOf(word));
}

std::string SceneWriter::TakeText() {
  std::string russian = words_.TakeText();
  // The first text is what the caller puts into the record. A second one right after it is
  // optional and goes to add_text alone.
  production.add_text(russian, words_.NextIsText() ? std::optional(words_.TakeText()) : std::nullopt);
  return russian;
}

std::optional<int> SceneWriter::FramesAfter(std::string_view word) {
  const auto seconds = words_.NumberAfter(word);
  return seconds ? std::optional(FramesOf(*seconds)) : std::nullopt;
}

std::optional<std::string> SceneWriter::FindClip(const Actor& actor, const std::string& name) const {
  // Candidates by preference: the character's clips under this tag, a file in the record's own
  // animation folder, then the name as a full path. The first with a known length wins, so Plays
  // can read the length of the result without a check.
  std::vector<std::string> paths;
  if (actor.character)
    for (const TagToAnim& tagged : actor.character->tag_to_anim_list)
      if (tagged.tag == name) paths.push_back(tagged.anim);
  const ProtoAnimatedObject* record = actor.prop;
  if (actor.character) record = actor.character;
  if (record) paths.push_back((std::filesystem::path(record->animation_folder) / name).generic_string());
  paths.push_back(name);
  for (const std::string& path : paths)
    if (studio.ClipSeconds(path)) return path;
  return std::nullopt;
}

void SceneWriter::SetLocation() {
  // The list is replaced, not extended. The first location matters, as Effect ties effects on the
  // floor to it.
  locations.clear();
  do locations.push_back(&studio.Get<ProtoLocation>(words_.Take("a location")));
  while (!words_.IsEmpty());
}

void SceneWriter::After() {
  const std::string name = words_.Take("a scene");
  const auto before = production.endings.find(name);
  if (before == production.endings.end()) throw Error("no scene " + name + " is written before this one");
  const Production::Ending& ending = before->second;
  locations = ending.locations;
  std::map<std::string, const ProtoCharacter*> by_name;  // so that the record is the same in every build
  // The order of pointers depends on where the records lie in memory; that of strid doesn't.
  for (const auto& [character, stance] : ending.people) by_name[character->strid] = character;
  // Only people are placed here. Props of earlier scenes join through ActorOf once a step names
  // them.
  for (const auto& [strid, character] : by_name) {
    Actor& actor = Cast(*character);
    actor.Put(0, ending.people.at(character));
    actor.is_shown = true;
  }
  if (ending.camera) Focus().Put(0, *ending.camera);
  // Comes before CameraNode, which opens with this size.
  camera_size = ending.camera_size;
  if (camera_size) CameraNode(0, EndOfInstant(0));
}

void SceneWriter::Point() {
  scene.preview_point = ItemOf<CutscenePoint>(words_.Take("a point"));
}

void SceneWriter::ShowOrHide(bool shown) {
  Actor& actor = ActorOf(words_.Take("a character, prop or object"));
  const std::int32_t state = ToInt(words_.NumberAfter("state").value_or(0));
  const auto frames = FramesAfter("for");
  // An object that the save doesn't keep may still change for a while, because the second Show
  // puts it back within the scene.
  const bool is_object = !actor.character && !actor.prop;
  if (is_object && !actor.is_saved && !frames)
    throw Error(actor.name + " has no location_object: the save would forget it");
  // Showing needs a place to stand. Hiding doesn't: one who hasn't been placed yet is hidden from
  // frame 0.
  if (shown) actor.Here();
  actor.Show(is_object ? start_ : actor.stance ? Instant() : 0, shown, state);
  if (frames) actor.Show(start_ + *frames, !shown, state);
  Last(frames.value_or(is_object ? CHANGE_FRAMES : 0));
}

void SceneWriter::BringProp() {
  const auto& record = studio.Get<ProtoCutsceneDecor>(words_.Take("a prop"));
  studio.Layout(record.prefab);
  Actor& actor = ActorAt(Studio::SceneName(record.strid));
  actor.name = LastWordOf(record.strid);
  actor.prop = &record;
  words_.Expect("at");
  At(actor);
  // Noted here and not just in Finish, so that later steps of this scene find the prop by its
  // short name. Finish then replaces the stance with the last one.
  production.props[actor.name] = {&record, actor.Here()};
}

void SceneWriter::Effect() {
  const std::string layout = studio.Layout(words_.Take("an effect"));
  words_.Expect("on");
  const std::string where = words_.Take("a place");
  // A comma means a spot, also with a name in front, as in cat-1,0.5. Its effect goes into the
  // timeline of the first location with the spot as position; on an actor the position is zero.
  const bool is_spot = where.find(',') != where.npos;
  if (is_spot && locations.empty()) throw Error("an effect on the floor needs a location");
  Actor& actor = is_spot ? ActorAt(Studio::SceneName(locations[0]->strid)) : ActorOf(where);
  const Vec3 offset = is_spot ? PlaceOf(where) : Vec3();
  const auto frames = FramesAfter("for");
  auto& node = AddTimeNode(actor.timeline.vfx, start_, start_ + frames.value_or(1));
  node.vfx = layout;
  node.position = ToConfVector(offset);
  // Without "for" the node lasts one frame and doesn't take the effect away when it ends.
  node.destroy_at_end = frames.has_value();
  Last(frames.value_or(0));
}

// The player follows one camera node at a time, so what happens together shares a node.
CutsceneProtoCamera& SceneWriter::CameraNode(int start, int finish) {
  // A node that is over by start is left alone, and a new one takes the current size, or 2.5 if
  // none was set. One still running is stretched: a flight over 30 to 66 and a backdrop over 30 to
  // 90 share a node of 30 to 90.
  if (scene.camera.empty() || scene.camera.back().finish <= float(start)) {
    auto& node = AddTimeNode(scene.camera, start, finish);
    node.start_size = node.finish_size = camera_size.value_or(USUAL_CAMERA_SIZE);
  }
  CutsceneProtoCamera& node = scene.camera.back();
  node.finish = std::max(node.finish, float(finish));
  return node;
}

void SceneWriter::MoveCamera() {
  // "at" cuts and takes no time, "to" flies. A size alone is a zoom, which lasts 36 frames unless
  // "in" says otherwise.
  const bool cuts = words_.Accept("at");
  const auto place = cuts || words_.Accept("to") ? std::optional(PlaceOf(words_.Take("a place"))) : std::nullopt;
  const auto size = words_.NumberAfter("size");
  if (!place && !size) throw Error("the camera is \"at\" a place, goes \"to\" one, or takes a \"size\"");
  const int frames = cuts ? 0 : FramesAfter("in").value_or(FLIGHT_FRAMES);
  const int start = cuts ? Instant() : start_;
  const int finish = cuts ? EndOfInstant(start) : start + frames;
  if (place && cuts) Focus().Put(start, {*place});
  // Move starts from where the focus is, so a flight in a scene that has no camera place yet
  // throws.
  if (place && !cuts) Focus().Move(start, finish, {*place}, false).path_curve = EasedKeys();
  if (size) {
    CutsceneProtoCamera& node = CameraNode(start, finish);
    // A cut jumps to the new size. A flight keeps the old start_size and glides from it.
    if (cuts) node.start_size = *size;
    camera_size = node.finish_size = *size;
  }
  Last(frames);
}

void SceneWriter::Switch() {
  const std::string name = words_.Take("an object or a prop");
  CameraProtoEffect effect;
  effect.target = name.starts_with('@') ? Studio::SceneName(name) : studio.FindObject(locations, name).path;
  if (name.starts_with('@')) {
    const std::uint32_t id = studio.Get<ProtoCutsceneDecor>(name).id;
    // A record named with @ is brought by the scene itself through decor. Its first switch
    // therefore has to fall on frame 0; once listed, it can be switched at a later time.
    const bool is_new = std::ranges::count(scene.decor, id) == 0;
    if (is_new && Instant() > 0) throw Error(name + " comes with the scene: switch it on or off among the first steps");
    if (is_new) scene.decor.push_back(id);
  }
  effect.is_active = words_.Accept("on");
  if (!effect.is_active) words_.Expect("off");
  CameraNode(Instant(), EndOfInstant(Instant())).camera_effects.push_back(effect);
}

void SceneWriter::Backdrop() {
  const std::string layout = studio.Layout(words_.Take("a layout"));
  words_.Expect("for");
  const int frames = FramesOf(words_.TakeNumber());
  CameraNode(start_, start_ + frames).background_image = layout;
  Last(frames);
}

void SceneWriter::Video() {
  const std::string clip = words_.Take("a video");
  words_.Expect("for");
  const int frames = FramesOf(words_.TakeNumber());
  auto& node = AddTimeNode(scene.video, start_, start_ + frames);
  node.video_clip = clip;
  node.fade_in_sec = node.fade_out_sec = 0.5f;
  Last(frames);
}

void SceneWriter::Pause() {
  // Writes no node, just passes on a length.
  Last(FramesOf(words_.TakeNumber()));
}

void SceneWriter::At(Actor& actor) {
  RequireMovable(actor);
  const bool is_new = !actor.stance;
  // Read before the stance changes, so "cat at cat-1,0" counts from where it stood. "facing" is
  // read after the change and is measured from the new place.
  const Vec3 position = PlaceOf(words_.Take("a place"));
  actor.stance = {position, is_new ? (actor.character ? FACING_FRONT : 0) : actor.stance->heading};
  if (words_.Accept("facing")) actor.stance->heading = TakeHeading(actor);
  // One who first appears in the middle of the scene also gets a place at frame 0, hidden there
  // until the Show below.
  if (is_new && Instant() > 0) {
    actor.Put(0, *actor.stance);
    actor.Show(0, false);
  }
  actor.Put(Instant(), *actor.stance);
  // This also brings back an actor that an earlier step has hidden.
  if (!actor.is_shown) actor.Show(Instant(), true);
}

void SceneWriter::Walks(Actor& actor) {
  RequireMovable(actor);
  words_.Expect("to");
  std::vector<Vec3> places;
  float length = 0;
  do {
    const Vec3 from = places.empty() ? actor.Here().position : places.back();
    places.push_back(PlaceOf(words_.Take("a place")));
    // The sum over all stretches gives the usual duration: 3 units at a walk speed of 1.5 take 2
    // seconds, or 60 frames. A prop covers 1 unit a second.
    length += (places.back() - from).Length();
  } while (!words_.IsEmpty() && words_.Peek() != "in" && words_.Peek() != "backwards");
  const int frames =
      FramesAfter("in").value_or(FramesOf(length / (actor.character ? actor.character->idle_walk_speed : 1)));
  const bool backwards = words_.Accept("backwards");
  // Already there: no node, no clip and no time.
  if (length == 0) return;
  actor.Move(start_, start_ + frames, places, backwards);
  // Backwards, the same clip runs in reverse while Move keeps the actor's back to the goal.
  if (actor.character && !actor.character->walk_animation.empty())
    actor.Play(start_, start_ + frames, actor.character->walk_animation, CutsceneWrapMode::LOOP).speed =
        backwards ? -1 : 1;
  Last(frames);
}

void SceneWriter::Turns(Actor& actor) {
  RequireMovable(actor);
  actor.Turn(start_, start_ + TURN_FRAMES, TakeHeading(actor));
  Last(TURN_FRAMES);
}

void SceneWriter::Plays(Actor& actor) {
  using enum CutsceneWrapMode;
  // Just a check that the actor has been placed.
  actor.Here();
  const std::string name = words_.Take("a clip");
  const auto clip = FindClip(actor, name);
  if (!clip) throw Error(actor.name + " has no clip " + name);
  auto frames = FramesAfter("for");
  // "for" alone means a loop and its absence a single run. A mode named in the step overrides
  // both.
  CutsceneWrapMode mode = frames ? LOOP : ONCE;
  for (const auto& [word, named] : {std::pair{"once", ONCE}, {"loop", LOOP}, {"scale", SCALE}, {"pingpong", PINGPONG}})
    if (words_.Accept(word)) mode = named;
  const float speed = words_.NumberAfter("speed").value_or(1);
  if (speed == 0) throw Error("a clip's speed is not 0");
  // A clip of 2 seconds at speed -0.5 takes 4 seconds, or 120 frames. Loop and pingpong without
  // "for" stay open until the next clip and pass a length of 0 to Last.
  if (!frames && (mode == ONCE || mode == SCALE)) frames = FramesOf(*studio.ClipSeconds(*clip) / std::abs(speed));
  actor.Play(start_, frames ? std::optional(start_ + *frames) : std::nullopt, *clip, mode).speed = speed;
  Last(frames.value_or(0));
}

void SceneWriter::Looks(Actor& actor) {
  AsCharacter(actor);
  const bool ahead = words_.Accept("ahead");
  if (!ahead) words_.Expect("at");
  actor.Look(start_, start_ + TURN_FRAMES, ahead ? std::nullopt : std::optional(PlaceOf(words_.Take("a place"))));
  Last(TURN_FRAMES);
}

void SceneWriter::Holds(Actor& actor) {
  const std::vector<ProtoHand>& hands = AsCharacter(actor).hands;
  CutsceneCustomizationHand held;
  held.item = studio.Get<ProtoHandItem>(words_.Take("an item")).id;
  // Without "in" the item goes to the last hand in the character's list.
  held.hand = words_.Accept("in") ? words_.Take("a hand") : hands.empty() ? "" : hands.back().name;
  if (std::ranges::count(hands, held.hand, &ProtoHand::name) == 0)
    throw Error(actor.name + " has no hand " + held.hand);
  // Hold replaces the whole list, so a second "holds" takes the first item away even if it was in
  // another hand.
  actor.Hold(Instant(), {held});
}

void SceneWriter::Wears(Actor& actor) {
  AsCharacter(actor);
  const std::string name = words_.Take("a dress, a skin, a shop or a variant");
  // The reference lasts until another node joins the customization track, so fill it in before any
  // further Hold or Wear.
  CutsceneProtoTimelineCustomization& change = actor.Wear(Instant());
  // Without @ the name is a variant of the current dress. With it, the kind of record found
  // decides which field is set.
  if (!name.starts_with('@'))
    change.change_current_dress_variant = ItemOf<EnumDressVariant>(name);
  else if (const auto* skin = studio.Find<ProtoCharacterSkin>(name))
    change.skin_id = skin->id;
  else if (const auto* shop = studio.Find<ConfShopClothing>(name))
    change.shop_id = shop->id;
  else
    change.new_dress = studio.Get<ProtoDress>(name).id;
}

void SceneWriter::Thinks(Actor& actor) {
  constexpr float ABOVE_HEAD = 0.35f, USUAL_HEIGHT = 1.15f;
  actor.Here();
  const std::string text = TakeText();
  // Reading time grows with the text: 40 characters give 1.4 + 1.6 = 3 seconds, or 90 frames. They
  // are counted in UTF-32, as a Cyrillic letter takes two bytes in UTF-8.
  const int frames = FramesAfter("for").value_or(FramesOf(1.4f + 0.04f * float(ToUtf32(text).size())));
  const auto head =
      actor.character ? studio.PositionInLayout(actor.character->prefab, actor.character->head) : std::nullopt;
  // A frame without a bubble lets the next one take its text.
  auto& node = AddTimeNode(actor.timeline.bubble, start_, start_ + frames);
  node._text = text;
  node.is_flip = words_.Accept("flipped");
  // Without a known head the bubble sits at 1.15 + 0.35 = 1.5.
  node.offset_y = (head ? head->y : USUAL_HEIGHT) + ABOVE_HEAD;
  Last(frames + 1);
}

}  // namespace game
