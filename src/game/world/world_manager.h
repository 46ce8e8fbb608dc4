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

// Knows in which world the player is, and takes them to the next one.
class WorldManager : public Tavi::PersistentSingleton<WorldManager> {
 public:
  using ServerTypeEnum = Packet::ServerTypeEnum;
  using MatchingType = std::optional<Packet::MatchingContentsType>;
  using Connection = Engine::Observable<Tavi::ConnectionInfo>;

  // Enters the first world after signing in.
  void ChangeWorldFromLoginServer(ServerTypeEnum worldType, MatchingType matchingType,
                                  const Tavi::ConnectionInfo& connectionInfo);
  // If the server refuses or the request fails, the player stays here and `onRefused` is called. Without `onRefused`,
  // the player only gets a message if they have no access. Does nothing while an earlier request is unanswered.
  void ChangeWorld(ServerTypeEnum worldType, int index, std::function<void()> onRefused = nullptr);
  void ChangeWorldBuilding(const LandModel& model, int floor);
  void ChangeWorldForBasketBall(const Tavi::ConnectionInfo& connectionInfo);
  // Waits until the server has found the other players, for as long as that takes.
  void ChangeWorldForMatch(Packet::ContentsType contentsType, int contentsPosition, int mode);
  // Stops a change of world, so that the player stays here. The next world is then entered as if the player had just
  // signed in: `PrevWorldType` is the login server.
  void CancelChangeWorld();
  // Stops a change of world at any point, even while its scenes load. Called before messages after which the player has
  // to leave anyway, so that nothing hides them.
  void GiveUpChange();
  // Called when the new world is ready. Tells the server, and closes the loading screen unless the world does that
  // itself.
  Engine::Observable<Engine::Unit> ChangeWorldPost();
  // Tells the player that the change of world has failed, and then restarts the game.
  void ShowChangeError();

  void Set(WorldObject& world);
  WorldObject* CurrentWorld() const;
  // Null if the player isn't in a world of this class.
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

  // Where the player last was in a kind of world: the position, and the angle around the vertical axis in degrees.
  struct PlayerPoint {
    Engine::Vector3 position;
    float angle;
  };
  void SetLastPlayerPoint();
  void SetLastPlayerPoint(const Engine::Vector3& position, float angle);
  std::optional<PlayerPoint> GetLastPlayerPoint(ServerTypeEnum worldType) const;

  // Calls `action` regularly until the current world ends, but not while the world changes. Each owner can have one.
  void RegisterSchedule(float durationSec, const void* owner, std::function<void()> action);
  void UnregisterSchedule(const void* owner);

  // Keeps a packet that came before the scenes of its world, until that world takes it. There can be one for each code.
  void AddDelayedResponse(int packetCode, std::shared_ptr<const void> response);
  std::shared_ptr<const void> TryRemoveDelayedResponse(int packetCode);

  Tavi::ServerTime ServerTime;
  bool IsGm = false;
  // Fires when a change of world was cancelled.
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
  bool isAsking = false;  // whether the server has yet to say if the player may leave for another world
  bool isChangingWorld = false, countsAsLogin = false;
  Engine::SerialSubscription changing, loadingScenes;
  std::map<ServerTypeEnum, PlayerPoint> lastPlayerPoint;
  std::map<int, std::shared_ptr<const void>> delayedResponses;
};

}  // namespace Game
