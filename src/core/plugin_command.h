/*
 * Describes one call to native code as an object that carries its target, the fields to send, the
 * fields to fill and a completion flag. A subclass overrides Request and Reply as it needs. The
 * fields of the reply must be filled before OnCompleted is called, so that subscribers find the
 * answer in the command that they receive.
 */
#pragma once
#include <memory>
#include <string>
#include <vector>

#include "engine/fields.h"
#include "engine/reactive_property.h"

namespace Tavi {

// A command to the phone's native code, and the answer to it.
class PluginCommand : public std::enable_shared_from_this<PluginCommand> {
 public:
  // Error must stay 0, as PluginManager reports its own failures with that number.
  enum class ComandState { Error, Success, Cancel, Pending, NoPermission, PendingUntilAllow };

  struct ResponseBodyBase : Engine::Record {
    FIELDS(Engine::Record, Id, StatusCode)
    int Id = 0;
    // A response that nothing has filled counts as failed.
    ComandState StatusCode = ComandState::Error;

    bool IsError() const { return StatusCode == ComandState::Error; }
    bool IsSuccess() const { return StatusCode == ComandState::Success; }
    bool IsCancel() const { return StatusCode == ComandState::Cancel; }
    void SetError() { StatusCode = ComandState::Error; }
    void SetSuccess() { StatusCode = ComandState::Success; }
    void SetCancel() { StatusCode = ComandState::Cancel; }
  };

  PluginCommand(std::string packageName, std::string classPrefixName)
      : PackageName(std::move(packageName)), ClassPrefixName(std::move(classPrefixName)) {}
  virtual ~PluginCommand() = default;

  std::string PackageName, ClassPrefixName;
  // The fields that are sent, and those that the answer fills.
  virtual std::vector<Engine::Field> Request() { return {}; }
  virtual std::vector<Engine::Field> Reply() { return {}; }

  // Also fires for those who subscribe after the completion.
  Engine::Observable<std::shared_ptr<PluginCommand>> OnCompletedAsObservable() const {
    // The observable doesn't keep the command alive: someone else must hold it in a shared_ptr, or
    // subscribers get null.
    return completed.AsObservable().Filter([](bool done) { return done; }).First().Map([self = weak_from_this()](bool) {
      return std::const_pointer_cast<PluginCommand>(self.lock());
    });
  }
  void OnCompleted() { completed.Set(true); }

 private:
  Engine::ReactiveProperty<bool> completed{false};
};

// The common result of all ways to sign in.
class PluginCommandLoginOpenID : public PluginCommand {
 public:
  struct ResponseBody : ResponseBodyBase {
    FIELDS(ResponseBodyBase, AccessToken, AppleUserId, Authorize)
    std::string AccessToken, AppleUserId;
    bool Authorize = false;
  };

  explicit PluginCommandLoginOpenID(std::string packageName = "", std::string classPrefixName = "")
      : PluginCommand(std::move(packageName), std::move(classPrefixName)) {}
  // The fields refer to Response, so reading an answer into them fills it.
  std::vector<Engine::Field> Reply() override { return Engine::FieldsOf(Response); }

  ResponseBody Response;
};

// Has its answer from the start, with the guest's id as the access token. It doesn't call
// OnCompleted itself.
class PluginCommandLoginGuestDummy : public PluginCommandLoginOpenID {
 public:
  explicit PluginCommandLoginGuestDummy(std::string guestId) {
    Response.AccessToken = std::move(guestId);
    Response.SetSuccess();
  }
};

}  // namespace Tavi
