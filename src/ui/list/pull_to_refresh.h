#pragma once
#include "engine/component.h"

namespace Engine {
class LayoutElement;
}

namespace Tavi {

// Shows above a list how far it is pulled down.
class PullToRefresh : public Engine::Component {
 public:
  FIELDS(Engine::Component)
  // `size` is how far the list is pulled. Returns true if this starts a refresh.
  virtual bool SetSize(float size) = 0;
  // Must be called when the refresh has ended.
  virtual void Clear() = 0;
};

// An indicator that is as high as the list is pulled down. Beyond its designed height, it starts a refresh and turns
// its spinner.
class BasicPullToRefresh : public PullToRefresh {
 public:
  FIELDS(PullToRefresh, spinner, DegreeVelocity)

  bool SetSize(float size) override;
  void Clear() override { isEnding = true; }

  void OnStart() override;
  void OnUpdate() override;

 private:
  Engine::Ref<Engine::SceneObject> spinner;
  float DegreeVelocity = 360;
  Engine::Ref<Engine::LayoutElement> layout;
  float originHeight = 0;
  bool isRefresh = false, isEnding = false;
};

}  // namespace Tavi
