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
  // This colour has a name instead of a number.
  ChangeTable("client_config_data", "colour of an open floor,#22AA44", "colour of an open floor,green");
}
