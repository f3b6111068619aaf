// Layouts say what a window or a piece of the board looks like: JSON files below content/layouts/, see
// docs/layouts.md.
//
// A layout that has a mistake is reported once, by name, and shown without the part in question. One that is
// absent or can't be read at all is shown as a stand-in (stand_in.h).
#pragma once

#include <string>
#include <string_view>

#include "engine/base/data.h"
#include "engine/scene/scene_object.h"

namespace engine {

bool HasLayout(std::string_view path);
// MakeLayout makes a new instance, named as the layout's file with "(Clone)" behind it. An inactive one runs no hooks
// yet.
SceneObject& MakeLayout(std::string_view path, SceneObject* parent = nullptr, bool active = true);
// ApplyLayout adds to an object what a layout's text or record says; the name is for reports.
void ApplyLayout(SceneObject& object, const Data& layout, const std::string& name);

// DescribeLayout gives what the object looks like now, as a layout. Only values that differ from a fresh component's
// are written.
Data DescribeLayout(const SceneObject& root);
// SaveLayout writes a file only: a layout that was read before, or was not there, stays so until the program restarts.
void SaveLayout(const SceneObject& root, std::string_view path);

}  // namespace engine
