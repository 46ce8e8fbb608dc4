/*
 * Sets the indicator's height to the pull, starts a refresh above the designed height and ends it
 * in `OnUpdate` once `Clear` was called and the height is back at the designed one.
 */
#include "ui/list/pull_to_refresh.h"

#include <algorithm>

#include "engine/canvas/layout.h"
#include "engine/clock.h"
#include "engine/scene_object.h"

namespace Tavi {

void BasicPullToRefresh::OnStart() {
  layout = Object().GetOrAdd<Engine::LayoutElement>();
  originHeight = layout->MinHeight();
  layout->SetMinHeight(0);
}

bool BasicPullToRefresh::SetSize(float size) {
  // With a designed height of 80, size 90 starts a refresh, and a later size 0 still leaves 80.
  layout->SetMinHeight(isRefresh ? std::max(originHeight, size) : size);
  if (isRefresh || size <= originHeight) return false;
  isEnding = false;
  return isRefresh = true;
}

void BasicPullToRefresh::OnUpdate() {
  // The refresh doesn't end while the player still pulls.
  if (isEnding && layout->MinHeight() <= originHeight) isRefresh = isEnding = false;
  if (!isRefresh || !spinner) return;
  float turn = Engine::Clock::Current().DeltaTime() * DegreeVelocity;
  spinner->SetLocalRotation((spinner->LocalRotation() * Engine::Quaternion::FromEuler(0, 0, turn)).Normalized());
}

}  // namespace Tavi
