#include "account/showcase/cross_promo_showcase_indicator.h"

#include "account/showcase/pkit_showcase_delegate.h"
#include "common/g.h"
#include "common/object_tree.h"
#include "engine/motion/animator.h"

namespace game {

void CrossPromoShowcaseIndicator::Start() {
  PKITShowcaseDelegate& showcase = *G::self->pkit_showcase;
  AsComponent<Animator>(Owner()).Play(showcase.GetNewContentAmount() > 0 ? "open" : "closed");
  new_content = showcase.OnNewContent.Subscribe([self = Ref(this)](std::int32_t) {
    if (self) self->UpdateMark();
  });
  shown = showcase.OnShown.Subscribe([self = Ref(this)] {
    if (self) self->UpdateMark();
  });
}

void CrossPromoShowcaseIndicator::OnDestroyed() {
  new_content.Leave();
  shown.Leave();
}

void CrossPromoShowcaseIndicator::UpdateMark() {
  auto& mark = AsComponent<Animator>(Owner());
  if (G::self->pkit_showcase->GetNewContentAmount() > 0)
    mark.SetTrigger("shake");
  else if (!mark.IsIn("closed"))
    mark.Play("close");
}

}  // namespace game
