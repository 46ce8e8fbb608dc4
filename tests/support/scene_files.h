#pragma once
#include <initializer_list>
#include <string>
#include <vector>

#include "support/test_app.h"

// An engine with some of a content folder's scenes, and the files that these refer to.
class SceneFiles : public TestApp {
 public:
  SceneFiles(const std::string& folder, std::initializer_list<std::string> files);
};
