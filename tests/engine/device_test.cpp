#include "engine/device.h"

#include <gtest/gtest.h>

#include <cstdlib>

TEST(Device, SpeaksThePlayersLanguage) {
  ::unsetenv("LANGUAGE");
  for (auto [set, language] : {std::pair("ko_KR.UTF-8", "ko"), {"en_GB", "en"}, {"C.UTF-8", "en"}, {"", "en"}}) {
    ::setenv("LANG", set, 1);
    EXPECT_EQ(Engine::SystemLanguage(), language) << set;
  }
}
