// The short ways in which layouts hang a rectangle on its parent's: "anchor" by name, "fill" with distances
// from the sides. Only the layouts' own sources include this.
#pragma once

#include "engine/base/data.h"
#include "engine/scene/scene_object.h"

namespace engine {

// SpellOutRectangle turns the short ways into the fields of a RectTransform, and ShortenRectangle turns them back.
Data SpellOutRectangle(const Data& rect);
Data ShortenRectangle(const Data& rect);
const Data& FillingRectangle();

// Canvases make their own rectangles when they are created.
bool HasRectangle(const SceneObject& object);

}  // namespace engine
