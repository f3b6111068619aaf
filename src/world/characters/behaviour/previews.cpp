/*
 * Loads the configs, sets up the asset loader from them and then plays single clips on the preview
 * object; without that object Play does nothing.
 */
#include "world/characters/behaviour/previews.h"

#include "assets/asset_loading.h"
#include "assets/assets.h"
#include "records/content/bundles.h"

namespace game {

void AnimationPreview::OnCreated() {
  ConfigsExtensions::Load(configs_);
  Assets::loader().Configure(configs_.Get<ConfAssetBundles>("@global/asset_bundles"));
  if (!preview) return;
  anim = &preview->GetOrAdd<ClipPlayer>();
  preview->SetActive(true);
}

void AnimationPreview::Play(std::shared_ptr<const AnimationClip> clip) {
  if (!preview || !anim) return;
  anim->Stop();
  // Plays by the name that AddClip returns.
  anim->Play(anim->AddClip(clip, clip->name).name);
}

}  // namespace game
