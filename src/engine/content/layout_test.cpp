#include "engine/content/layout.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <string>

#include "engine/base/log.h"
#include "engine/canvas/image.h"
#include "engine/canvas/label.h"
#include "engine/canvas/rect_transform.h"
#include "engine/content/stand_in.h"
#include "engine/device/files.h"
#include "engine/drawing/sprite.h"
#include "engine/motion/animator.h"
#include "engine/scene/component_class.h"
#include "engine/scene/scene.h"
#include "testing/scratch_folder.h"

namespace engine {
namespace {

class Probe : public Component {
 public:
  static constexpr const char* NAME = "probe";
  static constexpr const char* SHORT_FIELD = "count";
  static void Fields(auto& field) {
    field("count", &Probe::count);
    field("other", &Probe::other);
    field("name", &Probe::Name, &Probe::SetName);
    field("list", &Probe::list);
  }
  const std::string& Name() const { return name_; }
  void SetName(const std::string& name) { name_ = name; }

  int count = 1;
  Ref<Probe> other;
  std::vector<Vec2> list;
  std::unique_ptr<int> own;  // can't be copied: a clone gets the fields
  int seen_in_created = 0;
  void OnCreated() override { seen_in_created = count; }

 private:
  std::string name_;
};

class LayoutTest : public testing::Test {
 protected:
  LayoutTest() {
    ComponentClass::Register<Probe>();
    std::filesystem::copy(folders.content / "art", folder / "art", std::filesystem::copy_options::recursive);
    GameFolders().content = folder.path;
    Sprite::SetFolder((folders.content / "art").string());  // stand-ins have pictures
  }
  ~LayoutTest() override {
    GameFolders() = folders;
    Sprite::SetFolder({});
  }
  void Write(const std::string& path, const std::string& text) {
    const auto file = folder / (path + ".json");
    std::filesystem::create_directories(file.parent_path());
    std::ofstream(file) << text;
  }
  // The content names components of the game's own, too, which the engine does not know.
  void ForgetUnknownComponents() {
    std::erase_if(log, [](const std::string& text) { return text.find("no component is called") != text.npos; });
  }

  const Folders folders = GameFolders();
  const ScratchFolder folder;
  Scenes scenes;
  std::vector<std::string> log;
  Subscription listening = ListenToLog([this](const LogEvent& event) { log.push_back(event.text); });
};

TEST_F(LayoutTest, BuildsObjectsWithTheirFieldsBeforeAnyHook) {
  Write("layouts/base", R"({"probe": 5, "children": {"a": {"probe": {"name": "from base", "other": "."}}}})");
  Write("layouts/piece", R"({
    "layout": "base",
    "scale": 2,
    "children": {
      "a/b/c": {"position": [1, 2], "rotation": 90, "probe": {"count": 7, "other": "a", "list": [[1, 2], 3]}},
      "a": {"probe": {"count": 6}},  // adds to what is there
      "hidden": {"active": false, "probe": {"enabled": false}}
    }
  })");
  auto& piece = MakeLayout("piece");
  EXPECT_EQ(piece.Name(), "piece(Clone)");
  auto& a = *piece.Find("a")->Get<Probe>();
  auto& c = *piece.Find("a/b/c")->Get<Probe>();
  EXPECT_EQ(piece.Get<Probe>()->seen_in_created, 5);
  EXPECT_EQ(a.seen_in_created, 6);
  EXPECT_EQ(a.Name(), "from base");
  EXPECT_EQ(a.other, piece.Get<Probe>());
  EXPECT_EQ(c.other, &a);
  EXPECT_THAT(c.list, testing::ElementsAre(Vec2{1, 2}, Vec2{3, 3}));
  EXPECT_EQ(c.Placement().LocalPosition(), Vec3(1, 2));
  EXPECT_EQ(piece.Find("hidden")->Get<Probe>()->seen_in_created, 0);
  EXPECT_TRUE(log.empty()) << log[0];

  // A component that can't be copied is made anew from its fields, and refers to its own kind.
  auto& copy = piece.Clone();
  EXPECT_EQ(copy.Find("a/b/c")->Get<Probe>()->count, 7);
  EXPECT_EQ(copy.Find("a/b/c")->Get<Probe>()->other, copy.Find("a")->Get<Probe>());

  SaveLayout(piece, "saved");
  const Data before = DescribeLayout(piece);
  EXPECT_EQ(DescribeLayout(MakeLayout("saved")).Print(), before.Print());
}

TEST_F(LayoutTest, MistakesAreReportedOnceByNameAndTheRestIsShown) {
  Write("layouts/bad", R"({"children": {
    "x": {"probe": {"count": "many", "colour": 1}, "prob": {}, "layer": "nowhere"},
    "y": {"layout": "absent", "probe": 3}}})");
  MakeLayout("bad");
  auto& bad = MakeLayout("bad");
  EXPECT_EQ(bad.Find("y")->Get<Probe>()->count, 3);
  EXPECT_EQ(log.size(), 5u);
  EXPECT_THAT(log, testing::Contains(testing::AllOf(testing::HasSubstr("Layout bad"), testing::HasSubstr("/x"),
                                                    testing::HasSubstr("probe.count"), testing::HasSubstr("many"))));
  log.clear();
  Write("layouts/ui/broken", R"({"children": )");
  auto& broken = MakeLayout("ui/broken");
  EXPECT_EQ(log.size(), 1u);
  EXPECT_NE(broken.Get<StandIn>(), nullptr);
  EXPECT_FALSE(HasLayout("../layouts/bad"));
}

TEST_F(LayoutTest, AStandInGrowsWithWhatTheWindowAsksFor) {
  auto& window = MakeLayout("ui/unknown");
  EXPECT_EQ(window.Find("pivot/close_btn"), nullptr);
  SceneObject* button = StandInChild(window, "pivot/close_btn");
  ASSERT_NE(button, nullptr);
  EXPECT_EQ(StandInChild(window, "pivot/close_btn"), button);
  EXPECT_NE(StandInComponent<Button>(*button), nullptr);
  EXPECT_NE(button->Get<Image>(), nullptr);
  auto* label = StandInComponent<Label>(*StandInChild(*button, "txt"));
  EXPECT_EQ(label->text, "txt");
  auto& animator = *window.Get<Animator>();
  animator.Play("open");
  scenes.Step(0.1f);
  EXPECT_TRUE(animator.IsIn("open"));
  scenes.Step(0.3f);
  EXPECT_TRUE(animator.IsIn("opened"));

  EXPECT_EQ(StandInChild(SceneObject::Create("real"), "child"), nullptr);
  SetSavesLayouts(true);
  window.SetActive(false);
  window.SetActive(true);
  StandInComponent<Label>(*StandInChild(window, "late_txt"));
  window.Destroy();
  SetSavesLayouts(false);
  auto& real = SceneObject::Create("real");
  ApplyLayout(real, Data::Load((folder / "layouts/ui/unknown.json").string()), "saved");
  EXPECT_NE(real.Find("pivot/close_btn/txt")->Get<Label>(), nullptr);
  EXPECT_NE(real.Find("late_txt")->Get<Label>(), nullptr);
  EXPECT_TRUE(std::none_of(log.begin(), log.end(), [](const auto& text) { return text.starts_with("Layout saved"); }));
}

// The page about layouts shows one whole window and its animations: both must work as they stand.
TEST_F(LayoutTest, TheManualsExamplesWork) {
  std::ifstream file("docs/layouts.md");
  const std::string manual{std::istreambuf_iterator<char>(file), {}};
  std::vector<std::string> examples;
  for (std::size_t at = 0; (at = manual.find("```jsonc\n", at)) != manual.npos;) {
    const std::size_t end = manual.find("```\n", at += 9);
    examples.push_back(manual.substr(at, end - at));
  }
  ASSERT_EQ(examples.size(), 2u);
  Write("layouts/ui/shop", examples[0]);
  Write("animations/window", examples[1]);
  std::filesystem::copy("content/layouts/widgets", folder / "layouts/widgets");
  auto& shop = MakeLayout("ui/shop");
  shop.Get<Animator>()->Play("open");
  shop.Find("panel/coin")->Get<Animator>()->SetTrigger("jump");
  for (int i = 0; i < 30; ++i) scenes.Step(0.02f);
  ForgetUnknownComponents();
  EXPECT_TRUE(log.empty()) << log[0];
  EXPECT_TRUE(shop.Get<Animator>()->IsIn("opened"));
  EXPECT_EQ(shop.Find("panel/buttons_anchor/green_btn/text")->Get<Label>()->text, "Buy");
  EXPECT_EQ(shop.Find("panel/title")->Get<RectTransform>()->Size(), Vec2(640, 60));
}

TEST_F(LayoutTest, AVariantSaysOnlyWhatDiffersFromItsFamily) {
  Write("layouts/part", R"({"defaults": {"theme": "plain", "count": 2},
                            "probe": {"name": "art/${theme}_bow", "count": "${count}"}})");
  Write("layouts/family", R"({"values": {"theme": "summer"}, "defaults": {"where": "a"}, "children": {
    "${where}/bow": {"layout": "part"},
    "own": {"layout": "part", "values": {"theme": "gold"}}}})");
  Write("layouts/ui/variants", R"({
    "season/winter": {"layout": "family", "values": {"theme": "winter", "count": 9, "where": "b"}},
    "wrong": {"probe": {"name": "${nothing}"}}})");
  const auto probe = [](const char* layout, const char* path) {
    const Probe& found = *MakeLayout(layout).Find(path)->Get<Probe>();
    return found.Name() + " " + std::to_string(found.count);
  };
  EXPECT_EQ(probe("family", "a/bow"), "art/summer_bow 2");
  EXPECT_EQ(probe("ui/season/winter", "b/bow"), "art/winter_bow 9");
  EXPECT_EQ(probe("ui/season/winter", "own"), "art/gold_bow 9");
  EXPECT_TRUE(HasLayout("ui/season/winter"));
  EXPECT_FALSE(HasLayout("ui/season/spring"));
  EXPECT_THAT(log, testing::IsEmpty());
  MakeLayout("ui/wrong");
  EXPECT_THAT(log, testing::ElementsAre(testing::HasSubstr("no value \"nothing\"")));
}

TEST_F(LayoutTest, APieceWithoutARectangleFillsItsParentUnlessItIsGivenOne) {
  Write("layouts/piece", R"({"probe": 1})");
  Write("layouts/panel", R"({"rect": {"size": [400, 300]}, "children": {
    "filling": {"layout": "piece"}, "sized": {"layout": "piece", "rect": {"size": [40, 30]}}}})");
  auto& panel = MakeLayout("panel");
  EXPECT_EQ(panel.Find("filling")->Get<RectTransform>()->Size(), Vec2(400, 300));
  EXPECT_EQ(panel.Find("sized")->Get<RectTransform>()->Size(), Vec2(40, 30));
}

TEST_F(LayoutTest, APieceMayKeepItsDistanceFromEachEdge) {
  Write("layouts/panel",
        R"({"rect": {"size": [400, 300]}, "children": {"inner": {"rect": {"fill": [10, 20, 30, 50]}}}})");
  const auto& inner = *MakeLayout("panel").Find("inner")->Get<RectTransform>();
  EXPECT_EQ(inner.Size(), Vec2(360, 230));
  EXPECT_EQ(inner.Placement().LocalPosition().XY(), Vec2(-10, -15));
}

TEST_F(LayoutTest, TheContentHasNoMistakes) {
  GameFolders() = folders;
  const std::filesystem::path all = folders.content / "layouts";
  const auto show = [this](const std::string& path) {
    auto& object = MakeLayout(path);
    scenes.Step(0.1f);
    object.Destroy();
  };
  for (const auto& entry : std::filesystem::recursive_directory_iterator(all)) {
    if (!entry.is_regular_file()) continue;
    const std::string path = std::filesystem::relative(entry.path(), all).replace_extension().string();
    if (entry.path().stem() != "variants") {
      show(path);
      continue;
    }
    const Data table = Data::Load(entry.path().string());
    for (const auto& [row, layout] : table.Members()) show(path.substr(0, path.rfind('/') + 1) + row);
  }
  ForgetUnknownComponents();
  EXPECT_THAT(log, testing::IsEmpty());
}

}  // namespace
}  // namespace engine
