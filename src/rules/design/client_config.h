// Two tables with one setting in each row, which is found by the number of its row.
#pragma once
#include <string>
#include <vector>

#include "rules/design/item_design.h"

namespace Game {

// Links that differ between deployments, and a few settings.
struct ClientConfigDesign {
  std::string OpenSeaUrl, LandCertificationUrl, DiscordUrl, HomeUrl, CSemail, GuideWebUrl, TemrsPrivacyUrl, AppStoreUrl;
  std::string FloorStateFontColorOpen, FloorStateFontColorClose, FloorStateFontColorRent;
  std::vector<int> DefaultCostumes;
  float EventToastPopupLifeTime = 0;
};

// The limits and rewards of the closed-beta event.
struct CBTEventDesign {
  int maxCap = 0, dailyCap = 0;
  DesignPtr<ItemDesign> rewardItem;
  int basketballWinRewardCount = 0, basketballLoseRewardCount = 0;
  int accessTimeSec = 0, accessTimeRewardCount = 0;
};

namespace DesignManager {

const ClientConfigDesign& ClientConfig();
Engine::Observable<Engine::Unit> LoadClientConfig();
const CBTEventDesign& CBTEvent();
Engine::Observable<Engine::Unit> LoadCBTEvent();

}  // namespace DesignManager

}  // namespace Game
