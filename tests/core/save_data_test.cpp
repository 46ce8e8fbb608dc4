/*
 * Checks that saved data survives restarts, damaged files, failed writes and a full disk. Two
 * classes share one file name, so that one can read what the other wrote, and the hooks of Account
 * note their order in a common string. The fixture replaces the app but keeps the folder, which is
 * how the tests tell what is on the disk from what is in memory. Writes that failed wait in the
 * running app, which tries them again later and when it ends.
 */
#include "core/save_data.h"

#include <gtest/gtest.h>

#include "core/save_map.h"
#include "engine/application.h"
#include "engine/files.h"
#include "engine/log.h"
#include "support/full_disk.h"
#include "support/test_app.h"
#include "support/test_folder.h"

using namespace Tavi;

namespace {

// The fixture clears it, and tests do so again before the part they look at.
std::string steps;

class Account : public SaveData<Account> {
 public:
  FIELDS(SaveData, loginType, guestIds, accepted)
  int loginType = 0;
  SaveMap<int, std::string> guestIds;
  bool accepted = false;

 private:
  std::string FileName() const override { return "account"; }
  void Loading() override {
    steps += "loading ";
    // Runs before the fields of the file are read, so this is the value of a field that the file
    // lacks.
    loginType = 3;
  }
  void Loaded() override { steps += "loaded "; }
  void Saving() override { steps += "saving "; }
  void Saved() override { steps += "saved "; }
};

// The same file as an older version wrote it, with fewer fields.
class OldAccount : public SaveData<OldAccount> {
 public:
  // The order differs from that in Account as well, so fields have to be found by their name.
  FIELDS(SaveData, accepted, guestIds)
  bool accepted = false;
  SaveMap<int, std::string> guestIds;

 private:
  std::string FileName() const override { return "account"; }
};

class SaveDataTest : public testing::Test {
 protected:
  SaveDataTest() {
    steps.clear();
    Restart();
  }
  // Starts a new app, which only has the files of the last one.
  void Restart() {
    // The old app has to end before the new one is created; a plain assignment would create the
    // new one first. Its end may also still write a waiting file.
    app.reset();
    app = std::make_unique<TestApp>();
    Engine::Application::Current().SetFolders(folder / "data", folder / "cache");
  }

  // Outlives the app, which may still write into it when it ends.
  TestFolder folder;
  std::unique_ptr<TestApp> app;
};

TEST_F(SaveDataTest, KeepsContentOverARestart) {
  // Saving without having loaded does nothing, not even create the folder.
  Account::Save();
  EXPECT_FALSE(std::filesystem::exists(SaveFile::Dir()));
  Account::LoadIfNot();
  EXPECT_EQ(steps, "loading loaded ");
  EXPECT_EQ(Account::Content()->loginType, 3);
  Account::Content()->loginType = 1;
  Account::Content()->guestIds.Set(0, "a longer guest id");
  Account::Save();
  // Shorter than the id before, so that remains of the longer file would be noticed.
  Account::Content()->guestIds.Set(0, "guest");
  Account::Save();

  Restart();
  EXPECT_FALSE(Account::IsLoaded());
  steps.clear();
  Account::LoadIfNot();
  // The second call must not run the hooks again or replace the content.
  Account::LoadIfNot();
  EXPECT_EQ(steps, "loading loaded ");
  EXPECT_EQ(Account::Content()->loginType, 1);
  EXPECT_EQ(*Account::Content()->guestIds.Find(0), "guest");
  EXPECT_EQ(Account::Content()->guestIds.Find(1), nullptr);
  EXPECT_EQ(Account::Content()->guestIds.Count(), 1);
}

TEST_F(SaveDataTest, FieldsThatAnOlderFileLacksKeepTheirDefault) {
  OldAccount::Load();
  OldAccount::Content()->accepted = true;
  OldAccount::Content()->guestIds.Set(0, "guest");
  OldAccount::Save();
  Account::Load();
  EXPECT_TRUE(Account::Content()->accepted);
  EXPECT_EQ(*Account::Content()->guestIds.Find(0), "guest");
  EXPECT_EQ(Account::Content()->loginType, 3);
}

TEST_F(SaveDataTest, ADamagedFileCountsAsMissing) {
  Account::Load();
  Account::Content()->guestIds.Set(0, "guest");
  Account::Save();
  auto whole = *Engine::ReadFile(Account::Path());
  // The damage is logged, which is expected here, so the messages are swallowed until the handler
  // is put back.
  auto before = Engine::Log::SetHandler([](auto, auto&) {});
  // An empty file, one that lacks its last byte, and one with a byte too many in front. There was
  // only one save, so no earlier file can step in.
  for (auto damaged : {std::string(), whole.substr(0, whole.size() - 1), "x" + whole}) {
    Engine::WriteFile(Account::Path(), damaged);
    Restart();
    steps.clear();
    Account::Load();
    EXPECT_EQ(Account::Content()->loginType, 3);
    EXPECT_EQ(Account::Content()->guestIds.Count(), 0);
    // Only the end is compared, as hooks may have run before for the attempt that failed.
    EXPECT_TRUE(steps.ends_with("loading loaded "));
  }
  Engine::Log::SetHandler(before);
}

TEST_F(SaveDataTest, ADamagedFileIsReplacedByTheOneBefore) {
  Account::Load();
  // The second save keeps the file of the first one as a reserve.
  for (auto* id : {"first", "second"}) {
    Account::Content()->guestIds.Set(0, id);
    Account::Save();
  }
  auto before = Engine::Log::SetHandler([](auto, auto&) {});
  auto otherByte = *Engine::ReadFile(Account::Path());
  // Turns the c of "second" from 0x63 into 0xE3. Lengths and structure stay right, so the change
  // has to be noticed by the content.
  otherByte[otherByte.find("second") + 2] ^= char(0x80);
  for (auto& damaged : {std::string("half a fi"), otherByte}) {
    Engine::WriteFile(Account::Path(), damaged);
    Restart();
    Account::Load();
    EXPECT_EQ(*Account::Content()->guestIds.Find(0), "first");
  }
  std::filesystem::remove(Account::Path());  // as if the power had failed between two renames
  Restart();
  Account::Load();
  EXPECT_EQ(*Account::Content()->guestIds.Find(0), "first");
  Engine::Log::SetHandler(before);
}

TEST_F(SaveDataTest, AFailedWriteIsReportedAndKeepsTheOldFile) {
  Account::Load();
  Account::Save();
  auto whole = Engine::ReadFile(Account::Path());
  std::filesystem::create_directory(Account::Path().string() + ".new");  // where the new file would be written
  steps.clear();
  Account::Content()->accepted = true;
  EXPECT_ANY_THROW(Account::Save());
  // Saved is not called, as nothing was saved.
  EXPECT_EQ(steps, "saving ");
  EXPECT_EQ(Engine::ReadFile(Account::Path()), whole);
  auto before = Engine::Log::SetHandler([](auto, auto&) {});
  // The same failure is only returned and logged here, not thrown.
  EXPECT_FALSE(Account::SaveIfPossible());
  Engine::Log::SetHandler(before);
}

// Saves the id in the running app, while the disk is full.
void SaveInVain(const std::string& id) {
  // Lasts until the function returns; after that there is room again.
  FullDisk full;
  Account::LoadIfNot();
  Account::Content()->guestIds.Set(0, id);
  auto before = Engine::Log::SetHandler([](auto, auto&) {});
  EXPECT_FALSE(Account::SaveIfPossible());
  Engine::Log::SetHandler(before);
  EXPECT_FALSE(std::filesystem::exists(Account::Path().string() + ".new")) << "half a file takes room from others";
}

TEST_F(SaveDataTest, AFullDiskOnlyDelaysTheFile) {
  // Loads anew on each call, so the answer does not come from the content in memory.
  auto stored = [] {
    Account::Load();
    auto* id = Account::Content()->guestIds.Find(0);
    return id ? *id : "";
  };
  SaveInVain("first");
  SaveInVain("second");
  EXPECT_EQ(stored(), "second") << "the game may start anew meanwhile";
  EXPECT_FALSE(std::filesystem::exists(Account::Path()));
  // Long enough for the app to try the waiting write again.
  app->Pass(10.1);
  EXPECT_TRUE(std::filesystem::exists(Account::Path()));
  Restart();
  EXPECT_EQ(stored(), "second");

  SaveInVain("third");
  Account::Content()->guestIds.Set(0, "fourth");
  // A save that succeeds makes the waiting "third" obsolete.
  Account::Save();
  app->Pass(10.1);
  EXPECT_EQ(stored(), "fourth") << "nothing older is written over it";

  SaveInVain("fifth");
  Restart();
  EXPECT_EQ(stored(), "fifth") << "there was room when the app ended";
}

TEST_F(SaveDataTest, AnAppNeverWritesOverWhatAnotherOneHasSaved) {
  Account::Load();
  Account::Save();
  SaveInVain("older");
  {
    // Runs beside the first app, which still has "older" waiting, and saves to the same folders.
    TestApp other;
    Engine::Application::Current().SetFolders(folder / "data", folder / "cache");
    Account::Load();
    Account::Content()->guestIds.Set(0, "newer");
    Account::Save();
  }
  // The first app's next attempt has to notice that the file is no longer the one it knew, and
  // give up its own.
  app->Pass(10.1);
  Restart();
  Account::Load();
  EXPECT_EQ(*Account::Content()->guestIds.Find(0), "newer");

  SaveInVain("too late");
  std::filesystem::remove_all(folder / "data");
  // Ending the app would normally write what waits, but not if that means creating the folder
  // anew.
  app.reset();
  EXPECT_FALSE(std::filesystem::exists(folder / "data")) << "whoever removes the folder wants it gone";
}

}  // namespace
