#include <algorithm>
#include <chrono>
#include <deque>
#include <memory>

#include "core/text/format.h"
#include "testing/game/played_game.h"
#include "testing/game/tale.h"
#include "tools/bench/bench.h"
#include "world/story/story_manager.h"

namespace game {
namespace {

constexpr int QUESTS_IN_A_CHAPTER = 30;

// Played up to its last quest.
std::shared_ptr<Tale> TaleOf(int chapters) {
  std::vector<std::string> texts;
  for (int chapter = 0; chapter < chapters; ++chapter) {
    std::string& text = texts.emplace_back();
    for (int node = 1; node <= QUESTS_IN_A_CHAPTER; ++node)
      text += Format("{0} {1} q{2}_{0}>{3} | ", {node, node == 1 ? "entry" : "", chapter, node + 1});
    text += Format("{0} end", {QUESTS_IN_A_CHAPTER + 1});
  }
  auto tale = std::make_shared<Tale>(texts);
  tale->inventory.Add(EnumStock::M3_STAR, chapters * QUESTS_IN_A_CHAPTER);
  tale->Start();
  for (int done = 1; done < chapters * QUESTS_IN_A_CHAPTER; ++done) {
    tale->quests->CompleteCurrentTaskNow(tale->quests->GetActiveAt(0), 0);
    tale->story->manager->ClearSchedule();
  }
  return tale;
}

Bench loading_quests("load a story of 3,000 quests", [](Bench& bench) {
  const auto tale = TaleOf(100);
  const auto save = std::make_shared<DataGame>(tale->Saved());
  bench.ours([=] { tale->story->Load(*save); });
  bench.against("the limit of 50 ms", 0.05);
});

Bench asking_quests("what an idle frame asks of a story of 3,000 quests", [](Bench& bench) {
  const auto ask = [](std::shared_ptr<Tale> tale) {
    return [tale] {
      Story& story = *tale->story;
      keep(story.GetActiveQuestAt(story.GetActiveQuestsCount() - 1).seen);
      keep(story.GetCurrentQuestPack()->rewards->HasNewProgress());
      keep(story.IsAtChapterBeginning());
    };
  };
  bench.ours(ask(TaleOf(100)));
  bench.against("a story of 30", ask(TaleOf(1)));
});

// The real game at home, whose player can be given a long past.
struct GameWithAPast {
  static constexpr float FRAMES = 60;  // the activities have a turn in every tenth

  GameWithAPast() { game.ComeHome(); }
  void PlayFrames() { game.Step(FRAMES * Harness::FRAME); }

  // FastestFrames returns seconds; the best of several runs, as for the other side.
  double FastestFrames() {
    std::chrono::duration<double> fastest = std::chrono::hours(1);
    for (int run = 0; run < 50; ++run) {
      const auto began = std::chrono::steady_clock::now();
      PlayFrames();
      fastest = std::min<std::chrono::duration<double>>(fastest, std::chrono::steady_clock::now() - began);
    }
    return fastest.count();
  }

  void AddCompleteQuests(std::uint32_t count) {
    QuestSystem& quests = *G::self->quests();
    quests.notifications.muted = true;
    for (std::uint32_t id = 1; id <= count; ++id) {
      ProtoQuest& proto = past.emplace_back();
      proto.id = id;
      proto.tasks.resize(1);
      Quest& quest = quests.StartQuest(proto, nullptr);
      quests.SuspendQuest(quest);
      quest.state = EnumQuestState::Complete;
    }
    quests.notifications.muted = false;
  }

  std::deque<ProtoQuest> past;
  PlayedGame game{{.level = 21, .tasks_done = 20}};
};

// There is one game at a time, so the short story is measured beforehand.
Bench idling("60 idle frames with 3,000 quests more", [](Bench& bench) {
  const auto home = std::make_shared<GameWithAPast>();
  const double before = home->FastestFrames();
  home->AddCompleteQuests(3000);
  bench.ours([home] { home->PlayFrames(); });
  bench.against("the sample story alone", before);
});

Bench starting_restored("start into the restored house, animations included", [](Bench& bench) {
  const auto game = std::make_shared<PlayedGame>(GameState{.level = 41, .tasks_done = GameState::WHOLE_STORY});
  bench.ours([game] { game->Restart(); });
  bench.against("the limit of 1 s", 1);
});

}  // namespace
}  // namespace game
