#include "support/other_tables.h"

OtherTables::OtherTables() {
  // No outcome of a shot names the zone to which it belongs.
  Write("DesignData/basketball_goal_data.csv",
        "goal_id,success,start_position,bound_time,bound_animation,zone_id\n1,1,0,0,0,\n2,0,5,0.3,2,\n");
  // A statue stands where a resident lived.
  ChangeTable("land_position_data", "\n12,3,3,1012,1,5", "\n12,3,3,1012,1,0");
  // The chair costs 75 gold instead of 150, and one piece isn't in the table of furniture yet.
  ChangeTable("furniture_shop_data", "\n712001,712001,1,0,150,0",
              "\n712001,712001,1,0,150,1\n799001,712001,1,0,75,0\n799002,799002,1,0,10,0");
  // The first quest is rewarded with five of the third material, and no quest counts the others.
  ChangeTable("beginning_quest_data", "\n1,1,1,1,101,500,", "\n1,1,1,1,601003,5,");
  ChangeTable("beginning_quest_data", "\n3,2,0,2,201,40,0", "");
  // Homes and floors can't be enlarged now.
  Write("DesignData/house_expansion_data.csv", "id,group_id,expansion_count,buy_gold_cost,buy_gem_cost\n");
  // This colour has a name instead of a number.
  ChangeTable("client_config_data", "colour of an open floor,#22AA44", "colour of an open floor,green");
  // Newcomers can't choose a nose.
  ChangeTable("character_create_data", "7001\n7002\n7003\n", "");
  // Accessories are sold at the first kiosk, and the fourth one is closed. A jersey costs less at the second kiosk,
  // and gems at the third.
  for (int goods = 0; goods < 6; ++goods) ChangeTable("costume_kiosk_data", "\n4,", "\n1,");
  ChangeTable("costume_kiosk_data", "\n2,", "\n2,303026,1,0,100\n2,");
  ChangeTable("costume_kiosk_data", "\n3,", "\n3,303026,2,0,5\n3,");
  // The hairdresser colours no hair, and numbers the colours of eyebrows like those of eyes.
  for (int id = 22; id < 30; ++id) {
    auto colour = std::to_string(id), ofEyebrows = std::to_string(id + 8), ofEyes = std::to_string(id + 16);
    ChangeTable("beauty_shop_data", "\n" + colour + ",2,2,", "\n" + colour + ",2,7,");
    ChangeTable("beauty_shop_data", "\n" + ofEyebrows + ",2,3,", "\n" + colour + ",2,3,");
    ChangeTable("beauty_shop_data", "\n" + ofEyes + ",2,4,", "\n" + colour + ",2,4,");
  }
  // Rope (601008) has no icon yet. It can be made, also into wallpaper.
  ChangeTable("item_data", "\n601007,",
              "\n601008,item_name_rope,item_desc_601001,6,1,0,1,0,0,1,0,99,UI/ItemIcon/601008,,,\n601007,");
  ChangeTable("item_string", "\nitem_name_601001,", "\nitem_name_rope,Rope,밧줄\nitem_name_601001,");
  ChangeTable("craft_recipe_data", "\n1,",
              "\n101,0,1,601008,30,4,5,0,0,0,0,0,0,0,0,0,0,0,0,0,0,1,5,1,10,1,0"
              "\n102,0,1,743001,30,1,5,601008,1,0,0,0,0,0,0,0,0,0,0,0,0,1,5,1,10,1,0\n1,");
  // The jersey has no icon yet either.
  ChangeTable("item_data", "UI/ItemIcon/303026,", "UI/ItemIcon/early,");
  // These recipes make clothes, a vehicle and a piece of furniture that only the table of items has.
  for (auto* item : {"300999,item_name_rope,item_desc_601001,3,0", "9,item_name_rope,item_desc_601001,4,1",
                     "743999,item_name_rope,item_desc_601001,8,43"})
    ChangeTable("item_data", "\n601007,", std::string("\n") + item + ",0,1,0,0,1,1,1,,,,\n601007,");
  ChangeTable("craft_recipe_data", "\n1,",
              "\n103,0,1,300999,30,1,5,0,0,0,0,0,0,0,0,0,0,0,0,0,0,1,5,1,10,1,0"
              "\n104,0,1,9,30,1,5,0,0,0,0,0,0,0,0,0,0,0,0,0,0,1,5,1,10,1,0"
              "\n105,0,1,743999,30,1,5,0,0,0,0,0,0,0,0,0,0,0,0,0,0,1,5,1,10,1,0\n1,");
}
