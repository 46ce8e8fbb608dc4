#pragma once
#include "engine/component.h"

namespace Engine {
class LayoutElement;
}

namespace Tavi {

// Shows over a list how far it is pulled down.
class PullToRefresh : public Engine::Component {
 public:
  FIELDS(Engine::Component)
  // True when the pull sets off a refresh.
  virtual bool SetSize(float size) = 0;
  // The refresh has ended.
  virtual void Clear() = 0;
};

// As high as the pull; from its designed height on it refreshes, and its spinner turns.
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
