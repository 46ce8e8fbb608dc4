#include "support/other_tables.h"

OtherTables::OtherTables() {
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
