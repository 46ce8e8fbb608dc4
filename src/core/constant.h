/*
 * Gathers the fixed names by which code refers to shader properties, bones, tags, layers and
 * animator entries. Shader and animator names become ids during compilation, bones and tags stay
 * plain strings, and layers are looked up by name at run time. A wrong string still compiles, so a
 * name has to change here and in the content together.
 */
#pragma once
#include "engine/maths.h"
#include "engine/name_id.h"

namespace Tavi {

// The names that code, rigs, shaders and scenes share. The misspelled ones are misspelled in the content, too.
struct Constant {
  // A piece of furniture is turned by this many degrees for each step of its `direction`.
  static constexpr Engine::Vector3 BuildingRotationAngle{0, 45, 0};

  struct Shader {
    // An id depends only on the quoted string, so a constant can be renamed freely, while its
    // string must stay as the shader spells it. The two often differ: Grayscale stands for
    // "_ColorOnOff".
    struct Property {
      static constexpr Engine::NameId OneBlinkTime = Engine::IdOf("_OneBlinkTime");
      static constexpr Engine::NameId Grayscale = Engine::IdOf("_ColorOnOff");
      static constexpr Engine::NameId BasketBallReboundBlink = Engine::IdOf("_RebountTimeOn");
      // This string and the next differ only in the ending "On" but name two properties, so one
      // can't replace the other.
      static constexpr Engine::NameId BasketBallBallOutLienBlink = Engine::IdOf("_3LineTimeOn");
      static constexpr Engine::NameId BasketBallBallOutLienBlinkTime = Engine::IdOf("_3LineTime");
      static constexpr Engine::NameId ZundTowerKioskDisplayAlpha = Engine::IdOf("_Alpha_Bright");
      // From here to the hair colors the strings have no leading underscore, unlike those above
      // and below. Adding one for uniformity would give a different name.
      static constexpr Engine::NameId CharacterSkinColorMin = Engine::IdOf("BodyColorMin");
      static constexpr Engine::NameId CharacterSkinColorMax = Engine::IdOf("BodyColorMax");
      static constexpr Engine::NameId CharacterEyeColor = Engine::IdOf("EyeColor");
      // The texture entries use the bare name of the part, as "Eye", "Eyebrow" and "Mouth" do,
      // while colors and masks add a suffix to it.
      static constexpr Engine::NameId CharacterEyeTexture = Engine::IdOf("Eye");
      static constexpr Engine::NameId CharacterEyeMask = Engine::IdOf("EyeMask");
      static constexpr Engine::NameId CharacterEyebrowColor = Engine::IdOf("EyebrowColor");
      static constexpr Engine::NameId CharacterEyebrowTexture = Engine::IdOf("Eyebrow");
      static constexpr Engine::NameId CharacterMouthColor = Engine::IdOf("MouthColor");
      static constexpr Engine::NameId CharacterMouthTexture = Engine::IdOf("Mouth");
      static constexpr Engine::NameId CharacterMouthMask = Engine::IdOf("MouthMask");
      static constexpr Engine::NameId CharacterHairColorMin = Engine::IdOf("HairColorMin");
      static constexpr Engine::NameId CharacterHairColorMax = Engine::IdOf("HairColorMax");
      // The capitals vary within this group: waist, foot and shoulder end in "CUT", elbow and hand
      // in "Cut". Copy the strings as they are instead of building them from a pattern.
      static constexpr Engine::NameId CharacterWaistCut = Engine::IdOf("_WaistCUT");
      static constexpr Engine::NameId CharacterFootCut = Engine::IdOf("_FootCUT");
      static constexpr Engine::NameId CharacterShoulderCut = Engine::IdOf("_ShoulderCUT");
      static constexpr Engine::NameId CharacterElbowCut = Engine::IdOf("_ElbowCut");
      static constexpr Engine::NameId CharacterHandCut = Engine::IdOf("_HandCut");
    };
  };

  // "Bip001" is also the beginning of the longer names below it, so a bone has to be compared by
  // its whole name. A search by prefix would match the head, spine, calves and feet as well. The
  // spaces are part of the names.
  struct CharacterBone {
    static constexpr const char* BasketBallCatch = "ball_catch_R";
    static constexpr const char* CharacterBip = "Bip001";
    static constexpr const char* CharacterHead = "Bip001 Head";
    static constexpr const char* CharacterSpine = "Bip001 Spine1";
    static constexpr const char* CharacterCalfRight = "Bip001 R Calf";
    static constexpr const char* CharacterCalfLeft = "Bip001 L Calf";
    static constexpr const char* CharacterFootRight = "Bip001 R Foot";
    static constexpr const char* CharacterFootLeft = "Bip001 L Foot";
  };

  // Tags are compared as text, and several strings are much more general than their constants,
  // such as "wall" and "collision". Use the constants, so that the purpose stays visible in the
  // code.
  struct Tag {
    static constexpr const char* Player = "Player";
    static constexpr const char* Character = "Character";
    static constexpr const char* PlayerStartPoint = "PlayerStartPoint";
    static constexpr const char* BasketBallRimCenter = "ringcenter";
    static constexpr const char* BasketBallRim = "BB_Hoop";
    static constexpr const char* BasketBallWall = "wall";
    static constexpr const char* BasketBallShootArea = "collision";
    static constexpr const char* BasketBall3PointLine = "BasketBall";
    static constexpr const char* RacingRoad = "RacingRoad";
    static constexpr const char* RacingWallLeft = "RacingWallLeft";
    static constexpr const char* RacingWallRight = "RacingWallRight";
    static constexpr const char* NavigationWaypointObject = "NavigationWaypointObject";
  };

  // These are functions because the numbers come from a table that exists only at run time. They
  // can't serve as case labels or in other constant expressions. Tag::Character holds the same
  // text as the Character layer, but the two are independent.
  struct Layer {
    static int Character();
    static int CharacterIgnore();
    static int CharacterGhost();
    static int Preview();
    // For objects that only stop cameras. Characters walk through them.
    static int CameraOnly();
    static int BuildingFloor();
    static int BuildingWall();
    static int Furniture();
  };

  // As with the shader properties, only the string decides the id. AnimIDMoveState and AnimIDSpeed
  // carry a prefix that their strings, "MoveState" and "Speed", lack.
  struct CharacterAnimator {
    static constexpr Engine::NameId Idle = Engine::IdOf("Idle");
    static constexpr Engine::NameId Action = Engine::IdOf("Action");
    static constexpr Engine::NameId ActionType = Engine::IdOf("ActionType");
    static constexpr Engine::NameId ActionMotionTime = Engine::IdOf("ActionMotionTime");
    static constexpr Engine::NameId ActionImmediately = Engine::IdOf("ActionImmediately");
    static constexpr Engine::NameId ActionTargetId = Engine::IdOf("ActionTargetId");
    static constexpr Engine::NameId AnimIDMoveState = Engine::IdOf("MoveState");
    static constexpr Engine::NameId AnimIDSpeed = Engine::IdOf("Speed");
    static constexpr Engine::NameId VelocityX = Engine::IdOf("VelocityX");
    static constexpr Engine::NameId VelocityZ = Engine::IdOf("VelocityZ");
    static constexpr Engine::NameId Pose = Engine::IdOf("Pose");
    static constexpr Engine::NameId SpecialIdleAction = Engine::IdOf("SpecialIdleAction");
    static constexpr Engine::NameId SpecialIdleActionType = Engine::IdOf("SpecialIdleActionType");
    static constexpr Engine::NameId ClampAnimation = Engine::IdOf("ClampAnimation");
    static constexpr Engine::NameId ActionStep = Engine::IdOf("ActionStep");
  };
};

}  // namespace Tavi
