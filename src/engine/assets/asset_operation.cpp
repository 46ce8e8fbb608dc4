/*
 * Keeps the callbacks of an operation and calls them when it ends, unless a release has dropped
 * them.
 */
#include "engine/assets/asset_operation.h"

namespace Engine {

int AssetOperationBase::OnCompleted(std::function<void()> callback) {
  callbacks.emplace_back(nextNumber, std::move(callback));
  return nextNumber++;
}

void AssetOperationBase::RemoveCallback(int number) {
  std::erase_if(callbacks, [&](auto& each) { return each.first == number; });
}

void AssetOperationBase::Release() {
  if (!valid) return;
  valid = false;
  callbacks.clear();
  // The action is taken out first, so it runs once at most.
  if (auto stop = std::exchange(onRelease, nullptr); stop && !IsDone()) stop();
}

void AssetOperationBase::Fail(std::exception_ptr reason) {
  if (IsDone()) return;
  error = reason;
  Finish(AssetStatus::Failed);
}

void AssetOperationBase::Finish(AssetStatus result) {
  status = result;
  onRelease = nullptr;
  // The list is moved out before the calls, so callbacks may add or remove others without
  // disturbing the loop.
  for (auto& [number, callback] : std::exchange(callbacks, {})) callback();
}

}  // namespace Engine
