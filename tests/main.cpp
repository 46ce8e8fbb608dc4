// Runs the tests of one folder. Shows the log of a test only if it fails, and ends with a line that counts the passed
// and failed tests.
#include <fcntl.h>
#include <gtest/gtest.h>
#include <unistd.h>

#include <cstdio>
#include <filesystem>
#include <string>

#include "engine/files.h"

namespace {

class Quiet : public testing::EmptyTestEventListener {
 public:
  explicit Quiet(std::string file) : file(std::move(file)), log(::open(this->file.c_str(), O_CREAT | O_RDWR, 0644)) {
    ::dup2(log, STDERR_FILENO);
  }

  // The log begins with the test's name, which `./test` shows after a crash.
  void OnTestStart(const testing::TestInfo& test) override {
    std::fflush(stderr);
    if (::ftruncate(log, 0) == 0) ::lseek(log, 0, SEEK_SET);
    std::fprintf(stderr, "%s.%s\n", test.test_suite_name(), test.name());
  }
  void OnTestPartResult(const testing::TestPartResult& result) override {
    if (result.skipped() || result.passed()) return;
    std::printf("%s:%d: Failure\n%s\n", result.file_name() ? result.file_name() : "somewhere", result.line_number(),
                result.message());
    std::fflush(stdout);
  }
  void OnTestEnd(const testing::TestInfo& test) override {
    if (!test.result()->Failed()) return;
    auto text = Engine::ReadFile(file).value_or("");
    text.erase(0, text.find('\n') + 1);
    std::printf("%s[ FAILED ] %s.%s\n\n", text.c_str(), test.test_suite_name(), test.name());
    std::fflush(stdout);
  }
  void OnTestProgramEnd(const testing::UnitTest& all) override {
    auto folder = std::filesystem::path(file).stem().string().substr(5);
    std::printf("%s: %d passed, %d failed\n", folder.c_str(), all.successful_test_count(), all.failed_test_count());
  }

 private:
  std::string file;
  int log;
};

}  // namespace

int main(int count, char** arguments) {
  testing::InitGoogleTest(&count, arguments);
  auto& listeners = testing::UnitTest::GetInstance()->listeners();
  delete listeners.Release(listeners.default_result_printer());
  listeners.Append(new Quiet(std::string(arguments[0]) + ".log"));
  return RUN_ALL_TESTS();
}
