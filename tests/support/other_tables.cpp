#include "support/other_tables.h"

OtherTables::OtherTables() {
  // No outcome of a shot names the zone to which it belongs.
  Write("DesignData/basketball_goal_data.csv",
        "goal_id,success,start_position,bound_time,bound_animation,zone_id\n1,1,0,0,0,\n2,0,5,0.3,2,\n");
}
