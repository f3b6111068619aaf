// The window that a cutscene opens for each kind of dialog node. Most are rows of a handful of classes.
#pragma once

#include "records/world/cutscenes.h"

namespace game {

class WindowClass;

struct StoryWindow {
  // Family tells how the player of the cutscene deals with the window.
  enum class Family { Cues, Fact, Card, SmartCard, Page, PagedNote, Casket, Letter, GvntIntro, Skip, LocationPan };

  static const StoryWindow* Of(CutsceneDialogType type);  // none for a kind that this version doesn't know
  static void Add(CutsceneDialogType type, const StoryWindow& window);

  Family family;
  const WindowClass* window;                // none for cues, which the dialog panel shows
  const ConfUI* (*own_window)() = nullptr;  // for pages: what stands in for the window now; or none
};

void RegisterStoryWindows();
void DescribeStoryWindows();  // story_layouts.cpp

}  // namespace game
