#pragma once
#include <memory>
#include <string>

#include "engine/assets/asset_operation.h"
#include "engine/observable.h"

namespace Engine {

// Makes an asset from the bytes of its file. Throws if they are malformed.
template <class T>
std::shared_ptr<const T> DecodeAsset(const std::string& bytes, const std::string& key);

// Loads assets by key. An asset that is already in use is shared.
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

  // Like `LoadAsync`, but as a stream of one value. Disposing of the subscription early cancels the load.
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

// A stream of the operation's result, or of its error. If the operation has already ended, it fires during the
// subscription. Disposing of the subscription early releases the handle, and so does an error. With `autoRelease`, a
// result releases it, too.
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
