// What players do that needs no decision: the others only have to be told.
#include "server/features/basketball_referee.h"

namespace Server {

using Tavi::PacketBuilder;

void BasketballReferee::Hear(int sender, const Packet::BasketballPoseChangeClientNotify& a) {
  Say({.except = sender}, [&](PacketBuilder& builder) {
    return Packet::CreateBasketballPoseChangeServerNotify(builder, a.UserIndex(), a.Pose());
  });
}

void BasketballReferee::Hear(int, const Packet::BasketballPassRequestClientNotify& a) {
  Say({},
      [&](PacketBuilder& builder) { return Packet::CreateBasketballPassRequestServerNotify(builder, a.UserIndex()); });
}

void BasketballReferee::Hear(int, const Packet::BasketballKnockBackClientNotify& a) {
  Say({}, [&](PacketBuilder& builder) {
    return Packet::CreateBasketballKnockBackServerNotify(builder, a.UserIndex(), a.Type());
  });
}

void BasketballReferee::Hear(int, const Packet::BasketballPenetrationClientNotify& a) {
  Say({}, [&](PacketBuilder& builder) {
    return Packet::CreateBasketballPenetrationServerNotify(builder, a.UserIndex(), a.RotationAngle());
  });
}

void BasketballReferee::Hear(int, const Packet::BasketballPenetrationMoveClientNotify& a) {
  Say({}, [&](PacketBuilder& builder) {
    return Packet::CreateBasketballPenetrationMoveServerNotify(builder, a.UserIndex(), a.Cancelled(), a.Left(),
                                                               a.IsPostup());
  });
}

void BasketballReferee::Hear(int, const Packet::BasketballAnkleBreakClientNotify& a) {
  Say({}, [&](PacketBuilder& builder) {
    return Packet::CreateBasketballAnkleBreakServerNotify(builder, a.UserIndex(), a.MarkedUserIndex(),
                                                          a.RotationAngle(), a.IsStrong(), a.Left());
  });
}

void BasketballReferee::Hear(int, const Packet::BasketballScreenClientNotify& a) {
  Say({}, [&](PacketBuilder& builder) {
    return Packet::CreateBasketballScreenServerNotify(builder, a.UserIndex(), a.Screen());
  });
}

void BasketballReferee::Hear(int, const Packet::BasketballScreenFailClientNotify& a) {
  Say({}, [&](PacketBuilder& builder) {
    return Packet::CreateBasketballScreenFailServerNotify(builder, a.UserIndex(), a.ScreenUserIndex());
  });
}

void BasketballReferee::Hear(int, const Packet::BasketballScreenCollisionClientNotify& a) {
  Say({}, [&](PacketBuilder& builder) {
    return Packet::CreateBasketballScreenCollisionServerNotify(builder, a.UserIndex(), a.Left());
  });
}

void BasketballReferee::Hear(int, const Packet::BasketballPivotRotationClientNotify& a) {
  Say({}, [&](PacketBuilder& builder) {
    return Packet::CreateBasketballPivotRotationServerNotify(builder, a.UserIndex(), a.Type());
  });
}

void BasketballReferee::Hear(int, const Packet::BasketballPostupAttackClientNotify& a) {
  Say({}, [&](PacketBuilder& builder) {
    return Packet::CreateBasketballPostupAttackServerNotify(builder, a.UserIndex(), a.Enable(), a.Left());
  });
}

void BasketballReferee::Hear(int, const Packet::BasketballPostupDefendClientNotify& a) {
  Say({}, [&](PacketBuilder& builder) {
    return Packet::CreateBasketballPostupDefendServerNotify(builder, a.UserIndex(), a.TargetUserIndex(), a.Enable());
  });
}

void BasketballReferee::Hear(int, const Packet::BasketballPostupActionClientNotify& a) {
  Say({}, [&](PacketBuilder& builder) {
    return Packet::CreateBasketballPostupActionServerNotify(builder, a.UserIndex(), a.TargetUserIndex(), a.Action(),
                                                            a.Direction());
  });
}

void BasketballReferee::Hear(int, const Packet::BasketballBoxoutClientNotify& a) {
  Say({}, [&](PacketBuilder& builder) {
    return Packet::CreateBasketballBoxoutServerNotify(builder, a.UserIndex(), a.Enable());
  });
}

}  // namespace Server
