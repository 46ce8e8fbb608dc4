#pragma once

namespace Tavi {

// The number that an error popup shows, so that players can report it.
enum class ErrorCode {
  Error = 0,
  NetWork_Error = 1,
  NetWork_Reconnect = 2,
  Login_Error = 50,
  Login_Entry = 51,
  Login_OpenID = 52,
  Login_PushToken = 53,
  Login_LoginPacket = 54,
  World_Error = 100,
  World_Disconnect = 101,
  World_ForcelyClose = 102,
  World_ErrorInChangeWorld = 103,
  World_QaCommandFail = 104,
  World_ReconnectFail = 105,
};

}  // namespace Tavi
