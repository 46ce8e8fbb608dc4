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

  // Of the service in use; empty when there is none. The id is all that a guest has to show, so it is stored
  // enciphered.
  std::string GetGuestId() const;
  void SetGuestId(const std::string& id);

  Packet::SocialType LoginType = Packet::SocialType::None;
  Tavi::SaveMap<int, std::string> GuestIds;
  bool IsTermsRead = false, MarketingInfo = false, NightPush = false;

 protected:
  std::string FileName() const override { return "6f278e936d3a362bb18c12a84e93c580"; }
};

}  // namespace Game
