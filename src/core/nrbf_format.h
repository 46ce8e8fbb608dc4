// The numbers of the published MS-NRBF format that its reader and writer share.
#pragma once
#include <cstdint>

namespace Tavi::Nrbf {

enum class RecordType : std::uint8_t {
  Header = 0,
  ClassWithId = 1,  // has the members of an earlier class record
  SystemClass = 4,  // a class that belongs to no library
  Class = 5,
  String = 6,
  Array = 7,  // names the type of its elements
  Reference = 9,
  Null = 10,
  End = 11,
  Library = 12,
  PrimitiveArray = 15,
  ObjectArray = 16,
  StringArray = 17,
};

// How a class record gives the types of its members.
enum class MemberType : std::uint8_t {
  Primitive = 0,
  String = 1,
  Object = 2,
  SystemClass = 3,
  Class = 4,
  ObjectArray = 5,
  StringArray = 6,
  PrimitiveArray = 7,
};

enum class PrimitiveType : std::uint8_t {
  None = 0,
  Boolean = 1,
  Byte = 2,
  Double = 6,
  Int16 = 7,
  Int32 = 8,
  Int64 = 9,
  SByte = 10,
  Single = 11,
  UInt16 = 14,
  UInt32 = 15,
  UInt64 = 16,
};

}  // namespace Tavi::Nrbf
