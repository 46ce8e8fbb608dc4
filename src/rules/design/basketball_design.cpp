/*
 * Turns rows of the basketball tables into design objects and keeps them in one class-wide set of
 * tables. LoadBasketBall fills that set table by table, and the getters at the end read from it,
 * so they are of use only after the load has finished. The design objects also do the arithmetic
 * that belongs to their numbers: whether a ball can be rebounded, how a shooter moves, where the
 * rim is hit and when a steal is open. Positions and the current time are passed in or read at the
 * call, and none of these calculations changes a design.
 */
#include "rules/design/basketball_design.h"

#include <cmath>
#include <stdexcept>

#include "core/value_ex.h"
#include "engine/class_wide.h"
#include "engine/clock.h"
#include "engine/random.h"

namespace Game {

using Engine::Quaternion;
using Engine::Vector3;

// ---------- the match ----------

BasketBallDesign::BasketBallDesign(const TableRow& row)
    : ColliderRadiusNormal(row.Float("collision_base")),
      ColliderRadiusDefenseNear(row.Float("collision_defence")),
      MovingNormalSpeed(row.Float("move_speed")),
      MovingDribbleSpeed(MovingNormalSpeed * row.Float("dribble_speed")),
      MovingDefenseNearSpeed(MovingNormalSpeed * row.Float("defence_mark_speed")),
      MovingDefenseFarSpeed(MovingNormalSpeed),
      MovingDefenseFarBackSpeed(MovingNormalSpeed * row.Float("defence_recoil_speed")),
      MovingBoxoutSpeed(row.Float("boxout_speed")),
      RotationalCoeffA(row.Float("move_turn_speed")),
      RotationalCoeffB(row.Float("rotate_speed")),
      DefenseDistanceFar(row.Float("defense_distance")),
      DefenseDistanceNear(row.Float("defense_distance_close")),
      ReboundMinHeight(row.Float("rebound_minheight")),
      PassChoosingReceiverAngle(row.Float("pass_find_angle")),
      PassOverDistance(row.Float("pass_overhead_distance")),
      PassChestSpeed(row.Float("psss_speed_chest")),
      PassOverSpeed(row.Float("psss_speed_overhead")),
      PassOverDettachTime(row.Float("overpass_ballout_time")),
      PassOverEndTime(row.Float("overpass_time")),
      StealDistance(row.Float("steal_distance")),
      NormalCollisionAngle(row.Float("normalmove_defmove")),
      DribbleCollisionAngle(row.Float("dribblemove_defmove")),
      PenetrationTimeSec(row.Float("penetrate_ready")),
      PenetrationIgnoreCollisionTimeSec(row.Float("ignore_penetrate_collision")),
      PenetrationCollisionAngle(row.Float("penetrate_defmove")),
      PenetrationAngle(row.Float("penetrate_angle")),
      AnkleBreakDistanceNear(row.Float("anklebreak_distance_close")),
      AnkleBreakDistanceFar(row.Float("anklebreak_distance_far")),
      AnkleBreakAngle(row.Float("anklebreak_angle")),
      AnkleBreakTimeSec(row.Float("anklebreak_time")),
      ScreenFailTimeSec(row.Float("screen_time")),
      ScreenThroughAngleMin(row.Float("screen_crush_angle_min")),
      ScreenThroughAngleMax(row.Float("screen_crush_angle_max")),
      LooseLowMaxHeight(row.Float("Looseball_maxheight")),
      LooseBallDistance(row.Float("looseball_distance")),
      BlockLowDistanceMax(row.Float("block_distancemin")),
      BlockHitTimeSec(row.Float("blocktiming_time")),
      BlockHighJumpTimeSecBegin(row.Float("block_movefar_jumps_time")),
      BlockHighJumpTimeSecEnd(row.Float("block_movefar_jumpe_time")),
      BlockHighDownTimeSecBegin(row.Float("block_movefar_downs_time")),
      BlockHighDownTimeSecEnd(row.Float("block_movefar_downe_time")),
      BlockLowJumpTimeSecBegin(row.Float("block_movesclose_jumps_time")),
      BlockLowJumpTimeSecEnd(row.Float("block_movesclose_jumpe_time")),
      BlockLowDownTimeSecBegin(row.Float("block_movesclose_downs_time")),
      BlockLowDownTimeSecEnd(row.Float("block_movesclose_downe_time")),
      BlockKeepMarkTimeSec(row.Float("block_stat_except_time")),
      PostupMinDistanceToRim(row.Float("limit_postup_distance")),
      InterceptAngle(row.Float("psss_intercept_angle")),
      CollisionCooltimeSec(row.Float("crash_time")),
      LongHoldPenaltyTimeSec(row.Float("dribble_penalty_time")),
      LongHoldPenaltyValue((100 - row.Float("dribble_penalty_value")) / 100),
      GravityBallDefault(row.Float("gravity_base_value")),
      GravityBallShoot(row.Float("gravity_shoot_value")),
      BuffNicePassTimeSec(row.Float("pass_nice_success_time")),
      BuffAnkleBreakTimeSec(row.Float("success_anklebreak_time")),
      BuffPostupTimeSec(row.Float("success_postup_time")),
      DivingCatchMoveTimeSec(row.Float("Divingcatch_move_time")),
      DivingCatchMoveSpeed(DivingCatchMoveTimeSec > 0 ? row.Float("Divingcatch_move_distance") / DivingCatchMoveTimeSec
                                                      : 0),
      DivingCatchStandTimeSec(row.Float("Divingcatch_time") - DivingCatchMoveTimeSec),
      DivingCatchMaxDistance(row.Float("Divingcatch_get_distance")) {}

std::optional<bool> BasketBallDesign::IsLowLooseBall(float ballHeight) const {
  // Above this height there is no answer at all, which callers must tell apart from false. With
  // limits of 0.5 for low balls and 2 for rebounds, a ball at 0.3 gives true, one at 1 gives false
  // and one at 2.5 gives nothing.
  if (ballHeight > ReboundMinHeight) return std::nullopt;
  return ballHeight < LooseLowMaxHeight;
}

bool BasketBallDesign::IsReboundableHeight(const Vector3& ballPos) const {
  // Both ends count as reboundable. The lower one comes from the table, the upper one is the
  // constant 3.1, so a ball at 3.2 is out of reach here although IsLowLooseBall treats it as too
  // high to pick up.
  return ReboundMinHeight <= ballPos.y && ballPos.y <= ReboundMaxHeight;
}

// ---------- shots ----------

BasketBallShootDesign::BasketBallShootDesign(const TableRow& row)
    : Id(row.Int("shoot_id")),
      ShootType(row.Enum<TypeDesign::BasketBallShootType>("shoot_type")),
      IsLeft(row.Flag("hand_type")),
      BlockReaction(row.Enum<TypeDesign::BasketBallBlockReactionType>("block_type")),
      UseFake(row.Flag("use_fake")),
      IsLookedRim(row.Flag("look_type")),
      ZoneId(row.Int("zone_id")),
      AnimId(row.Int("shot_animation")),
      ReleaseTimeSec(row.Float("shoot_time")),
      LandingTimeSec(row.Float("landing_time")),
      BlockAngle(row.Float("block_angle")),
      BlockBeginTimeSec(row.Float("block_start")),
      BlockEndTimeSec(row.Float("block_end")),
      BlockMovableBeginTimeSec(ReleaseTimeSec),
      BlockMovableEndTimeSec(BlockEndTimeSec),
      MoveType(row.Enum<ShootMoveType>("move_type")),
      MoveDistanceToRim(row.Float("move_rim_distance")),
      MoveDistance(row.Float("move_range")),
      MoveStartTimeSec(row.Float("move_start")),
      MoveStopTimeSec(row.Float("move_end")),
      IsRequiredInput(row.Flag("move_input")),
      RequiredInputAngleToRim(row.Float("move_angle")),
      BallSpeed(row.Float("ball_speed")),
      TimeToRimMinMax{row.Float("to_rim_time_min"), row.Float("to_rim_time_max")} {}

// UseHighStrongBlock gives the same answer, so a shot type added here also changes how its block
// is played.
bool BasketBallShootDesign::IsPushingOtherCharacter() const {
  using enum TypeDesign::BasketBallShootType;
  return Tavi::ValueEx::In(ShootType, Dunk, Layup, LayupUnstableLeft, LayupUnstableRight);
}

// Turns `forward` by a random yaw and pitch and then scales it. The speeds below are only right if
// `forward` has length 1. Each call draws new numbers, so a velocity that several places need must
// be generated once and passed on.
Vector3 BasketBallShootDesign::GenerateBlockVelocity(const Vector3& forward, bool isStrong) {
  auto& chance = Engine::Random::Current();
  // A strong block keeps the ball closer to `forward`, within 40 degrees to either side instead of
  // 60, and sends it off at 4 to 6 instead of 2 to 3.
  float yaw = isStrong ? chance.Range(-40.0f, 40.0f) : chance.Range(-60.0f, 60.0f);
  float pitch = isStrong ? chance.Range(20.0f, 50.0f) : chance.Range(-50.0f, 40.0f);
  float speed = isStrong ? chance.Range(4.0f, 6.0f) : chance.Range(2.0f, 3.0f);
  return Quaternion::FromEuler({pitch, yaw, 0}) * forward * speed;
}

// If the table has two equal times, the velocity must still be finite, since other clients get it, too.
static Vector3 Over(const Vector3& way, float seconds) { return seconds == 0 ? Vector3() : way / seconds; }

// Heights are dropped before anything is measured, so the velocity lies in the plane of the floor.
// Only a move to the rim depends on `inLanding`; the other moves keep one velocity from start to
// stop.
BasketBallShootDesign::MoveInfo BasketBallShootDesign::GenerateMoveInfo(const Vector3& shooter, const Vector3& rim,
                                                                        bool inLanding) const {
  auto toRim = Tavi::ValueEx::SetZeroY(rim) - Tavi::ValueEx::SetZeroY(shooter);
  auto direction = toRim.Normalized();
  // The result already has the length MoveDistance. It is a way and not a unit direction, so it
  // only has to be divided by the time.
  auto turned = [&](float degrees) { return Quaternion::FromEuler({0, degrees, 0}) * direction * MoveDistance; };
  float whole = MoveStopTimeSec - MoveStartTimeSec;
  // The times are those of the whole move, also for a move to the rim, whose velocity is worked
  // out for one part of it.
  auto moving = [&](const Vector3& velocity) { return MoveInfo{velocity, MoveStartTimeSec, MoveStopTimeSec}; };
  switch (MoveType) {
    case ShootMoveType::ToRim: {
      // What is left to go until the shooter is MoveDistanceToRim away from the rim. From 5 metres
      // away with a MoveDistanceToRim of 1, that is 4 metres.
      float distance = std::abs(toRim.Length() - MoveDistanceToRim);
      // Before the release the whole distance is covered between start and release, after it half
      // the distance between release and stop. With 4 metres, a start at 0.2, a release at 0.6 and
      // a stop at 1.0, that makes 4 / 0.4 = 10 metres per second first and 2 / 0.4 = 5 in the
      // landing.
      return moving(inLanding ? Over(direction * (distance * 0.5f), MoveStopTimeSec - ReleaseTimeSec)
                              : Over(direction * distance, ReleaseTimeSec - MoveStartTimeSec));
    }
    // The direction points to the rim, so the minus sign leads away from it.
    case ShootMoveType::Backward:
      return moving(Over(direction * -MoveDistance, whole));
    case ShootMoveType::DiagonalLeft:
      return moving(Over(turned(-45), whole));
    case ShootMoveType::DiagonalRight:
      return moving(Over(turned(45), whole));
    // Other move types leave the shooter in place: no velocity, and a start and stop time of 0.
    default:
      return {};
  }
}

// ---------- zones, goals and steals ----------

BasketBallShootZoneDesign::BasketBallShootZoneDesign(const TableRow& row)
    : Id(row.Int("zone_id")),
      Priority(row.Int("priorty")),
      JumpStatMin(row.Float("point_min")),
      JumpStatMax(row.Float("point_max")),
      TriggerProbabilityStat(row.Enum<TypeDesign::CharacterStatDetailType>("stat")),
      ColliderName(row.Text("object_name")),
      AreaType(ColliderNameToArea(ColliderName)) {}

// Compares the beginnings of names, and case matters. Among the middle colliders just those
// starting with "cb_Middle_001" are known. The constructor passes ColliderName in to get AreaType,
// so ColliderName has to stay declared before AreaType, and a row with an unknown name can't
// become a zone.
Area BasketBallShootZoneDesign::ColliderNameToArea(const std::string& name) {
  if (name.starts_with("cb_3point")) return Area::HighPost;
  if (name.starts_with("cb_Inside") || name.starts_with("cb_Middle_001")) return Area::LowPost;
  if (name.starts_with("cb_Base_line") || name.starts_with("cb_Bottom")) return Area::NearTheBasket;
  throw std::runtime_error("Invalid ColliderName");
}

// Only a 1 in the success column counts as a goal; other numbers make it a miss.
BasketBallGoalDesign::BasketBallGoalDesign(const TableRow& row)
    : BasketBallGoalDesign(row.Int("goal_id"), row.Int("success") == 1, row.Int("start_position"),
                           row.Float("bound_time"), row.Int("bound_animation"), row.Int("zone_id")) {}

// Builds a goal from plain values, without a table row, which is how one can be put together for
// SetBasketBallGoalDesignQA.
BasketBallGoalDesign::BasketBallGoalDesign(int id, bool success, int rimPositionId, float rimBoundTime,
                                           int rimBoundAnimationId, int zone)
    : Id(id),
      Success(success),
      RimPositionId(rimPositionId),
      RimBoundTime(rimBoundTime),
      RimBoundAnimationId(rimBoundAnimationId),
      ZoneIdTest(zone) {}

Vector3 BasketBallGoalDesign::RimPositionOffset() const {
  // `diagonal` is `radius` times the cosine of 45 degrees, 0.225 * 0.707 or about 0.16, so that
  // all eight points lie on one circle. A new radius needs a new diagonal.
  static constexpr float height = 0.119f, radius = 0.225f, diagonal = 0.16f;
  // The index is RimPositionId. 0 is the centre, for a clean goal. 1 lies towards positive z, and
  // each further step goes 45 degrees on towards positive x, so that 3 is at positive x, 5 at
  // negative z and 7 at negative x.
  static constexpr Vector3 offsets[] = {{},
                                        {0, height, radius},
                                        {diagonal, height, diagonal},
                                        {radius, height, 0},
                                        {diagonal, height, -diagonal},
                                        {0, height, -radius},
                                        {-diagonal, height, -diagonal},
                                        {-radius, height, 0},
                                        {-diagonal, height, diagonal}};
  // An id outside the list gets the same zero offset as a clean goal, but IsClean is still false
  // for it.
  return RimPositionId >= 0 && RimPositionId <= 8 ? offsets[RimPositionId] : Vector3();
}

BasketBallStealDesign::BasketBallStealDesign(const TableRow& row)
    : StealTiming(row.Enum<TypeDesign::BasketBallStealTiming>("stealup_id")),
      BeginTimeSec(row.Float("stealup_start")),
      EndTimeSec(row.Float("stealup_end")) {}

BasketBallStealDesign::Window BasketBallStealDesign::CalculateTime() const {
  // Stands in for the end of a window that has none, which the table expresses by an end of 0 or
  // less.
  constexpr float endless = 3600;
  auto now = float(Engine::Clock::Current().Time());
  // At a game time of 100, a begin of 0.2 and an end of 0.5 give 100.2 to 100.5. With an end of 0
  // the window stays open until 3700. The result is fixed to the moment of the call, so it should
  // be taken when the action starts and then kept.
  return {now + BeginTimeSec, now + (EndTimeSec > 0 ? EndTimeSec : endless)};
}

// ---------- the tables ----------

namespace DesignManager {

namespace {

// Zones are looked up by the name of their collider and steals by their timing, the other tables
// by id. `base` is a single object and stays null until it is loaded.
struct BasketBallTables {
  DesignPtr<BasketBallDesign> base;
  DesignTable<BasketBallShootDesign> shots;
  DesignTable<BasketBallShootZoneDesign, std::string> zones;
  DesignTable<BasketBallGoalDesign> goals;
  DesignTable<BasketBallStealDesign, TypeDesign::BasketBallStealTiming> steals;

  static BasketBallTables& Current() { return Engine::ClassWide<BasketBallTables>(); }
};

}  // namespace

// The tables are loaded strictly one after another. The lambdas may keep a reference to `held`
// because it is class-wide and outlives the load.
Engine::Observable<Engine::Unit> LoadBasketBall() {
  auto& held = BasketBallTables::Current();
  auto loadBase = [&held] {
    return LoadDesignCsv("basketball_data", [&held](const Tavi::CsvParser& table) {
      // Just row 1 is used. A reload puts a new object in place, so whoever still holds the
      // earlier pointer keeps the earlier numbers.
      held.base = std::make_shared<const BasketBallDesign>(TableRow(table, 1));
    });
  };
  return Engine::Observable<Engine::Unit>::Defer(loadBase)
      .Then([&held] { return LoadTable("basketball_shoot_data", held.shots); })
      .Then([&held] {
        // Emptied only when this step is reached, so that a reload doesn't leave rows behind that
        // are gone from the table. Until then the earlier zones can still be found.
        held.zones.Clear();
        return LoadRows("basketball_zone_data", [&held](const TableRow& row) {
          BasketBallShootZoneDesign zone(row);
          // The key is the collider's name, since that is what GetBasketBallShootZoneDesign is
          // asked for. Shots refer to their zone by its number instead, through ZoneId.
          held.zones.Add(zone.ColliderName, zone);
        });
      })
      .Then([&held] { return LoadTable("basketball_goal_data", held.goals); })
      .Then([&held] {
        held.steals.Clear();
        return LoadRows("basketball_stealup_data", [&held](const TableRow& row) {
          BasketBallStealDesign steal(row);
          held.steals.Add(steal.StealTiming, steal);
        });
      });
}

DesignPtr<BasketBallDesign> GetBasketBallDesign() { return BasketBallTables::Current().base; }
DesignPtr<BasketBallShootDesign> GetBasketBallShootDesign(int id) { return BasketBallTables::Current().shots.Get(id); }
DesignPtr<BasketBallGoalDesign> GetBasketBallGoalDesign(int id) { return BasketBallTables::Current().goals.Get(id); }
// Goes through all shots on each call. A zone without shots gives an empty list, not an exception.
std::vector<DesignPtr<BasketBallShootDesign>> GetBasketBallShootDesignsByZoneId(int id) {
  return BasketBallTables::Current().shots.Where([=](auto& shot) { return shot.ZoneId == id; });
}
// Gives null for an unknown name, unlike the lookups by id, so the result has to be checked.
DesignPtr<BasketBallShootZoneDesign> GetBasketBallShootZoneDesign(const std::string& name) {
  return BasketBallTables::Current().zones.Find(name);
}
// Refers to the table's own list, so it must not be held across a reload.
const std::vector<DesignPtr<BasketBallGoalDesign>>& GetBasketBallGoalDesigns() {
  return BasketBallTables::Current().goals.All();
}
// The replacement is seen by everyone who asks for this goal afterwards, not just by the caller.
void SetBasketBallGoalDesignQA(const BasketBallGoalDesign& design) {
  BasketBallTables::Current().goals.Set(design.Id, design);
}
// Null if the table has no row for this timing.
DesignPtr<BasketBallStealDesign> GetBasketBallStealDesign(TypeDesign::BasketBallStealTiming stealTiming) {
  return BasketBallTables::Current().steals.Find(stealTiming);
}

}  // namespace DesignManager

}  // namespace Game
