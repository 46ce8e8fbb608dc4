/*
 * Reads two settings tables into class-wide objects, which ClientConfig and CBTEvent hand out by
 * reference. A setting is known only by its row number, so a row inserted in a table shifts all
 * settings below it. Each load fills a local object first and moves it into place at the end, so a
 * value that can't be parsed leaves the earlier settings as they were.
 */
#include "rules/design/client_config.h"

#include <nlohmann/json.hpp>

#include "engine/class_wide.h"

namespace Game::DesignManager {

struct Sheets {
  ClientConfigDesign client;
  CBTEventDesign event;
};

static Sheets& Held() { return Engine::ClassWide<Sheets>(); }
const ClientConfigDesign& ClientConfig() { return Held().client; }
const CBTEventDesign& CBTEvent() { return Held().event; }

Engine::Observable<Engine::Unit> LoadClientConfig() {
  return LoadDesignCsv("client_config_data", [](const Tavi::CsvParser& table) {
    auto text = [&](int row) { return table.GetString(row, "value"); };
    ClientConfigDesign config;
    config.OpenSeaUrl = text(1);
    config.LandCertificationUrl = text(3);
    // The parser throws on empty text, so an empty cell has to be skipped and means no costumes.
    // Otherwise the cell holds a JSON array of numbers, such as [101, 102].
    if (auto costumes = text(4); !costumes.empty())
      config.DefaultCostumes = nlohmann::json::parse(costumes).get<std::vector<int>>();
    config.DiscordUrl = text(5);
    config.HomeUrl = text(6);
    config.CSemail = text(7);
    config.FloorStateFontColorOpen = text(8);
    config.FloorStateFontColorClose = text(9);
    config.FloorStateFontColorRent = text(10);
    config.GuideWebUrl = text(11);
    config.TemrsPrivacyUrl = text(12);
    config.AppStoreUrl = text(14);
    config.EventToastPopupLifeTime = table.GetFloat(15, "value");
    Held().client = std::move(config);
  });
}

Engine::Observable<Engine::Unit> LoadCBTEvent() {
  return LoadDesignCsv("cbt_event_data", [](const Tavi::CsvParser& table) {
    auto number = [&](int row) { return table.GetInteger(row, "value"); };
    CBTEventDesign event;
    event.maxCap = number(1);
    event.dailyCap = number(2);
    // Looks the item up right away, so the item tables have to be loaded before this one.
    event.rewardItem = Item::GetItemDesign(number(3));
    event.basketballWinRewardCount = number(4);
    event.basketballLoseRewardCount = number(5);
    event.accessTimeSec = number(6);
    event.accessTimeRewardCount = number(7);
    Held().event = std::move(event);
  });
}

}  // namespace Game::DesignManager
