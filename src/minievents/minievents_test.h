// What the tests of mini-events share.
#pragma once

#include <gtest/gtest.h>

#include "match3/flow/level_sequence.h"
#include "match3/mode/start/ui_m3_level_description.h"
#include "minievents/horoscope/mesa_horoscope.h"
#include "minievents/jigsaw/mesa_jigsaw.h"
#include "minievents/mesa_manager.h"
#include "minievents/mesa_ui_events.h"
#include "minievents/sequence/mesa_base_m3_sequence.h"
#include "minievents/serial/mesa_serial.h"
#include "minievents/windows/ui_mesa_milestone_box.h"
#include "records/events/kinds_enums.h"
#include "records/minievents/mini_events.h"
#include "save/configs.h"
#include "testing/game/played_game.h"

namespace game {

// TurnOf prepares a game in which all mini-events that come before this one in the list are over.
inline GameState TurnOf(EnumMesaType type) {
  const auto prepare = [type](PlayedGame& game) {
    const MesaManager& manager = *game.root().mesa_manager;
    for (int i = 0; manager.GetAt(i)->id != std::uint32_t(type); ++i) {
      manager.GetAt(i)->state = EnumMesaState::FinishedComplete;
      manager.GetAt(i)->finish_stamp = std::uint32_t(G::GetTimeStamp() - PlayedGame::HOUR);
    }
  };
  // The calendar, which follows the nestling, waits for the seasons.
  const int level = type == EnumMesaType::Nestling21 || type == EnumMesaType::Advent01Christmas23 ? 24 : 15;
  return {.level = level, .knows_everything = true, .has_mini_events = true, .prepare = prepare};
}

inline void WatchAll(PlayedGame& game, MesaBase& mesa) {
  static const MesaUIEventQueue::Types SHOWN_THERE{
      EnumMesaUIEvent::M3RewardsIntroMain, EnumMesaUIEvent::ProgressChanged, EnumMesaUIEvent::M3LivesChanged,
      EnumMesaUIEvent::MilestoneReached,   EnumMesaUIEvent::RewardUnlocked,  EnumMesaUIEvent::DummyReward};
  const auto is_seen = [&] {
    return mesa.hub.ui_events.Count(&mesa, &SHOWN_THERE) == 0 && !UI::Exists<UIMesaMilestoneBox>(UI::Any);
  };
  for (int i = 0; !game.StepUntil(is_seen, 3); ++i) {
    game.Require(i < 40, "There is no end to it");
    if (UI::input_enabled()) game.TapAnything();
  }
  game.Step(1);
}

inline void ShowAll(PlayedGame& game, MesaBase& mesa) {
  mesa.ui->ShowMainUI();
  WatchAll(game, mesa);
}

// Plays a jigsaw's last step, and comes home past all there is to see.
inline void FinishJigsaw(PlayedGame& game, EnumMesaType type) {
  game.ComeHome();
  auto& jigsaw = dynamic_cast<MesaJigsaw&>(*game.root().mesa_manager->FindById(std::uint32_t(type)));
  while (jigsaw.gameplay->GetProgressCurrent() < jigsaw.gameplay->GetProgressMax()) jigsaw.m3_gameplay->TrackVictory();
  EXPECT_TRUE(game.StepUntil([&] { return !jigsaw.IsActive(); }, 10));
  game.ComeHome();
  game.Step(2);
}

inline MesaBase& MesaOf(PlayedGame& game, EnumMesaType type) {
  return *game.root().mesa_manager->FindById(std::uint32_t(type));
}

template <class Gameplay>
Gameplay& GameplayOf(Configs& configs, EnumMesaType type) {
  return dynamic_cast<Gameplay&>(*configs.Get<ConfMesa>(std::uint32_t(type)).gameplay);
}

inline void Win(MesaBase& mesa, int steps) {
  for (int i = 0; i < steps; ++i)
    if (auto* jigsaw = dynamic_cast<MesaJigsaw*>(&mesa))
      jigsaw->m3_gameplay->TrackVictory();
    else if (auto* train = dynamic_cast<MesaSerial*>(&mesa))
      train->m3_gameplay->TrackVictory();
    else if (auto* horoscope = dynamic_cast<MesaHoroscope*>(&mesa))
      horoscope->m3_gameplay->level_sequence().NextLevel();
    else
      dynamic_cast<MesaBaseM3Sequence&>(mesa).m3_gameplay->level_sequence().NextLevel();
}

// PressPlay leads from the mini-event's own window to the one before its next level.
inline void PressPlay(PlayedGame& game, MesaBase& mesa) {
  ShowAll(game, mesa);
  game.Press(mesa.id == std::uint32_t(EnumMesaType::Horoscope01Aries22) ? "green_btn" : "play_btn");
  game.Await<UIM3LevelDescription>();
}

// WinUnseen lets the player have seen all but the last win.
inline void WinUnseen(MesaBase& mesa, int steps) {
  Win(mesa, steps - 1);
  mesa.hub.ui_events.RemoveAllRelated(mesa);
  Win(mesa, 1);
}

}  // namespace game
