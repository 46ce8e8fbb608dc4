#pragma once
#include <string>

#include "core/save_data.h"
#include "core/save_map.h"
#include "net/schema/types.h"

namespace Game {

// What is remembered of the player's account on this device.
class SaveDataAccount : public Tavi::SaveData<SaveDataAccount> {
 public:
  FIELDS(SaveData<SaveDataAccount>, LoginType, GuestIds, IsTermsRead, MarketingInfo, NightPush)

  // The guest's id for the service in use, or empty if there is none. Whoever knows the id can sign in as this guest,
  // so it is stored encrypted.
  std::string GetGuestId() const;
  void SetGuestId(const std::string& id);

  Packet::SocialType LoginType = Packet::SocialType::None;
  Tavi::SaveMap<int, std::string> GuestIds;
  bool IsTermsRead = false, MarketingInfo = false, NightPush = false;

 protected:
  std::string FileName() const override { return "6f278e936d3a362bb18c12a84e93c580"; }
  void Check() const override;
};

}  // namespace Game
