#pragma once
#include <memory>
#include <string>

#include "engine/assets/asset_operation.h"
#include "engine/observable.h"

namespace Engine {

// Makes an asset of its file's bytes. Throws when they are malformed.
template <class T>
std::shared_ptr<const T> DecodeAsset(const std::string& bytes, const std::string& key);

// Assets by key. One that is in use already is shared.
class Assets {
 public:
  template <class T>
  static AssetHandle<std::shared_ptr<const T>> LoadAsync(const std::string& key) {
    auto decode = [](const std::string& bytes, const std::string& name) -> std::shared_ptr<const void> {
      return DecodeAsset<T>(bytes, name);
    };
    auto handle = std::make_shared<AssetOperation<std::shared_ptr<const T>>>();
    Start(key, KindOf<T>(), decode, handle, [weak = std::weak_ptr(handle)](const std::shared_ptr<const void>& asset) {
      if (auto alive = weak.lock()) alive->Succeed(std::static_pointer_cast<const T>(asset));
    });
    return handle;
  }

  // The same as a stream of one value. Disposed of early, it releases the load.
  template <class T>
  static Observable<std::shared_ptr<const T>> Load(const std::string& key) {
    return Observable<std::shared_ptr<const T>>::Defer([key] { return ToObservable(LoadAsync<T>(key), false); });
  }

 private:
  using Decode = std::shared_ptr<const void> (*)(const std::string& bytes, const std::string& key);
  template <class T>
  static const void* KindOf() {
    static constexpr char kind = 0;
    return &kind;
  }
  static void Start(const std::string& key, const void* kind, Decode decode,
                    const std::shared_ptr<AssetOperationBase>& handle,
                    std::function<void(const std::shared_ptr<const void>&)> done);
};

// One value, or the operation's error; a failed operation is released before its error is delivered. A handle that is
// done already delivers inside the subscription. Disposed of before the end, it releases the handle.
template <class T>
Observable<T> ToObservable(const AssetHandle<T>& handle, bool autoRelease) {
  return Observable<T>::Create([handle, autoRelease](Observer<T> observer) -> Subscription {
    auto finish = [handle, autoRelease, observer] {
      if (handle->Status() == AssetStatus::Succeeded) {
        T result = handle->Result();
        if (autoRelease) handle->Release();
        observer.Finish(result);
      } else {
        handle->Release();
        observer.OnError(handle->Error());
      }
    };
    if (handle->IsDone()) {
      finish();
      return {};
    }
    int number = handle->OnCompleted(finish);
    return Subscription([handle, number] {
      if (handle->IsDone() || !handle->IsValid()) return;
      handle->RemoveCallback(number);
      handle->Release();
    });
  });
}

}  // namespace Engine
