#pragma once
#include <vector>

namespace Tavi {

// A long-lived service that a restart destroys.
class ISingleton {
 public:
  virtual ~ISingleton() = default;
  // Called right before the manager destroys the service's scene object.
  virtual void OnDestroySingleton() = 0;
};

// Lets a restart destroy all long-lived services at once.
class SingletonManager {
 public:
  static void Add(ISingleton& singleton);
  // In the order of registration.
  static std::vector<ISingleton*> ToArray();
  static void RemoveAndDestroy(ISingleton* singleton);
  // The service stays in the list.
  static void Destroy(ISingleton* singleton);
  // Destroys all services. Since that may create new ones, it goes on until none is left.
  static void Clear();
};

}  // namespace Tavi
