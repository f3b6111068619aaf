/*
 * Keeps the camera switched off and renders it on demand, once per Shot, into a texture made for
 * that index.
 */
#include "world/characters/dialogs/render_avatar.h"

#include "engine/base/busy.h"
#include "engine/drawing/still_picture.h"
#include "world/characters/avatars/texture_render.h"

namespace game {

void RenderAvatar::OnCreated() {
  if (render_camera) render_camera->SetEnabled(false);
}

RenderTexture* RenderAvatar::Shot(std::size_t index) {
  if (!render_camera || index >= textures.size()) return nullptr;
  // ReleaseTextures empties the list, so its places are made again here. The list owns the
  // textures; callers get a bare pointer.
  pictures.resize(textures.size());
  std::unique_ptr<RenderTexture>& picture = pictures[index];
  FitTextureToScreen(picture, size);
  render_camera->target = picture.get();
  const Busy still(takes_still_picture);
  render_camera->Render();
  render_camera->target = nullptr;
  return picture.get();
}

}  // namespace game
