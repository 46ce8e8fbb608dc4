#pragma once
#include <exception>
#include <functional>
#include <memory>
#include <string>
#include <utility>
#include <vector>

namespace Engine {

enum class AssetStatus { Running, Succeeded, Failed };

// A load or download that is running or done. Once released, it doesn't call back any more.
class AssetOperationBase {
 public:
  virtual ~AssetOperationBase() = default;

  AssetStatus Status() const { return status; }
  bool IsDone() const { return status != AssetStatus::Running; }
  std::exception_ptr Error() const { return error; }
  bool IsValid() const { return valid; }
  float Progress() const { return IsDone() ? 1 : progress ? progress() : 0; }

  // Calls back once, when the operation ends, but never if it has already ended. Returns a number for `RemoveCallback`.
  int OnCompleted(std::function<void()> callback);
  void RemoveCallback(int number);
  void Release();

  // For the code that does the work. `SetOnRelease` takes an action that stops it early.
  void Fail(std::exception_ptr reason);
  void SetProgress(std::function<float()> source) { progress = std::move(source); }
  void SetOnRelease(std::function<void()> action) { onRelease = std::move(action); }

 protected:
  void Finish(AssetStatus result);

 private:
  AssetStatus status = AssetStatus::Running;
  std::exception_ptr error;
  std::function<float()> progress;
  std::function<void()> onRelease;
  std::vector<std::pair<int, std::function<void()>>> callbacks;
  int nextNumber = 0;
  bool valid = true;
};

template <class T>
class AssetOperation : public AssetOperationBase {
 public:
  const T& Result() const { return result; }
  void Succeed(T value) {
    if (IsDone()) return;
    result = std::move(value);
    Finish(AssetStatus::Succeeded);
  }

 private:
  T result{};
};

template <class T>
using AssetHandle = std::shared_ptr<AssetOperation<T>>;

}  // namespace Engine
