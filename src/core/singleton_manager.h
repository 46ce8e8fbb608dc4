#pragma once
#include <vector>

namespace Tavi {

// An entry of the registry of long-lived services.
class ISingleton {
 public:
  virtual ~ISingleton() = default;
  // Right before the registry destroys the entry's scene object.
  virtual void OnDestroySingleton() = 0;
};

// Lets a restart destroy all long-lived services at once.
class SingletonManager {
 public:
  static void Add(ISingleton& singleton);
  // In the order of registration.
  static std::vector<ISingleton*> ToArray();
  static void RemoveAndDestroy(ISingleton* singleton);
  // The entry stays listed.
  static void Destroy(ISingleton* singleton);
  // Destroying a service may create others or wake old ones: goes on until none is left.
  static void Clear();
};

}  // namespace Tavi
