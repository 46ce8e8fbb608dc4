#pragma once
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>

#include "core/changed_subject.h"
#include "core/singletons.h"
#include "net/connection_info.h"
#include "net/schema/types.h"
#include "net/server_time.h"

namespace Game {

class LandModel;
class WorldObject;
struct WorldKind;

// Where the player is, and the way from one world to the next.
class WorldManager : public Tavi::PersistentSingleton<WorldManager> {
 public:
  using ServerTypeEnum = Packet::ServerTypeEnum;
  using MatchingType = std::optional<Packet::MatchingContentsType>;
  using Connection = Engine::Observable<Tavi::ConnectionInfo>;

  // From outside into the first world.
  void ChangeWorldFromLoginServer(ServerTypeEnum worldType, MatchingType matchingType,
                                  const Tavi::ConnectionInfo& connectionInfo);
  // The server may refuse: then the player stays, and unless `onRefused` is given, reads at most why. It is also called
  // when the request fails.
  void ChangeWorld(ServerTypeEnum worldType, int index, std::function<void()> onRefused = nullptr);
  void ChangeWorldBuilding(const LandModel& model, int floor);
  void ChangeWorldForBasketBall(const Tavi::ConnectionInfo& connectionInfo);
  // Waits until the server has found the others, for as long as that takes.
  void ChangeWorldForMatch(Packet::ContentsType contentsType, int contentsPosition, int mode);
  // The player stays where they are. The next world counts as the first one after the login.
  void CancelChangeWorld();
  // For news that leads away from here: nothing else may happen while the player reads it.
  void GiveUpChange();
  // The new world is ready: tells the server, and takes the loading screen away.
  Engine::Observable<Engine::Unit> ChangeWorldPost();
  // Whatever went wrong on the way: the player reads it, and the game starts anew.
  void ShowChangeError();

  void Set(WorldObject& world);
  WorldObject* CurrentWorld() const;
  // None while the player is in a world of another class.
  template <class T>
  T* CurrentWorld() const {
    return dynamic_cast<T*>(CurrentWorld());
  }
  ServerTypeEnum CurrentWorldType() const { return current.type; }
  ServerTypeEnum PrevWorldType() const { return previous.type; }
  MatchingType CurrentContentsType() const { return current.contents; }
  MatchingType PrevContentsType() const { return previous.contents; }
  int CurrentIndex() const { return currentIndex; }
  bool IsChangingWorld() const { return isChangingWorld; }

  // Where the player was in each kind of world: the position, and the angle about up in degrees.
  struct PlayerPoint {
    Engine::Vector3 position;
    float angle;
  };
  void SetLastPlayerPoint();
  void SetLastPlayerPoint(const Engine::Vector3& position, float angle);
  std::optional<PlayerPoint> GetLastPlayerPoint(ServerTypeEnum worldType) const;

  // For as long as the current world lasts; they rest while the world changes. One for each owner.
  void RegisterSchedule(float durationSec, const void* owner, std::function<void()> action);
  void UnregisterSchedule(const void* owner);

  // The body of a packet that came before its world; one under each code, until that world takes it.
  void AddDelayedResponse(int packetCode, std::shared_ptr<const void> response);
  std::shared_ptr<const void> TryRemoveDelayedResponse(int packetCode);

  Tavi::ServerTime ServerTime;
  bool IsGm = false;
  // A world change was cancelled.
  Tavi::ChangedSubject Changed;

  void OnDestroy() override { changing.Dispose(); }

 private:
  struct Whereabouts {
    ServerTypeEnum type = ServerTypeEnum::None;
    MatchingType contents;
  };

  Engine::Observable<Engine::Unit> Change(Whereabouts target, Connection connection, int index);
  void Begin(const WorldKind& kind);
  void Arrive(const Whereabouts& target, int index);
  void Fail(std::exception_ptr error);
  void EnableSchedule(bool enable);

  Whereabouts current{ServerTypeEnum::LoginServer, {}}, previous;
  Engine::Ref<WorldObject> currentWorld;
  int currentIndex = 0;
  bool isChangingWorld = false, countsAsLogin = false;
  Engine::SerialSubscription changing, loadingScenes;
  std::map<ServerTypeEnum, PlayerPoint> lastPlayerPoint;
  std::map<int, std::shared_ptr<const void>> delayedResponses;
};

}  // namespace Game
