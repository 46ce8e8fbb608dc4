/*
 * Signs players in as guests, with Google and with Apple, and checks which account, token and
 * buttons result. Fake plug-ins stand in for the platform services: a test sets their fields to
 * choose the next answer, and reads others to see how they were asked. Tests about a later start
 * share one Device between two games, so that what the first game saved is there for the second.
 * The first game must be gone before the second begins, hence the inner scopes.
 */
#include <gtest/gtest.h>

#include "engine/files.h"
#include "engine/log.h"
#include "game/startup/account_manager.h"
#include "game/startup/app_tracking_transparency_handler.h"
#include "game/startup/apple_login_manager.h"
#include "game/startup/backend_service.h"
#include "game/startup/save_data_account.h"
#include "support/full_disk.h"
#include "support/game.h"
#include "ui/ui_ids.h"

using namespace Game;
using Engine::Observable;

namespace {

// These plug-ins answer as the platforms' own ones would.
struct Google : IGoogleSignIn {
  void Configure(const Configuration&) override {}
  Observable<Result> SignIn(bool isSilent) override {
    silently = isSilent;
    // The answer comes frames later rather than during the call, so a test must run frames before
    // it looks at the result.
    return Observable<Result>::Return(next).DelayFrames();
  }
  // Fails on purpose, to show that a logout finishes even if the platform's part of it throws.
  void Disconnect() override { throw std::runtime_error("no network"); }

  Result next{Outcome::SignedIn, "ann's id token"};
  // Holds how the last sign-in was requested: silently, or with the player's choice.
  bool silently = false;
};

struct Apple : IAppleSignIn {
  // An empty state makes the query itself fail, which is different from a state such as Revoked.
  Observable<CredentialState> GetCredentialState(const std::string&) override {
    return state ? Observable<CredentialState>::Return(*state)
                 : Observable<CredentialState>::Throw(AppleError("Unknown", "no answer"));
  }
  Observable<Credential> QuickLogin(const std::string&) override { return Answer(knowsPlayer, "quick"); }
  Observable<Credential> LoginWithAppleId(const std::string&) override { return Answer(agrees, "asked"); }
  Observable<std::string> CredentialsRevoked() override { return Observable<std::string>::Never(); }

  // The code tells which way was taken: "quick" for QuickLogin, "asked" for LoginWithAppleId. The
  // Apple test finds it again as the access token.
  static Observable<Credential> Answer(bool success, const char* code) {
    if (success) return Observable<Credential>::Return({"ann", "identity", code});
    return Observable<Credential>::Throw(AppleError("Canceled", code));
  }

  std::optional<CredentialState> state;
  bool knowsPlayer = true, agrees = true;
};

// Plays both the service and its crash reports, so one object can record what the game sends. Its
// sign-ins either throw or never answer, so a game that waited for them wouldn't reach the city.
struct Backend : IBackendService, Tavi::Analysis::ICrashReports {
  Observable<std::string> CheckDependencies() override { return Observable<std::string>::Return(status); }
  Observable<User> SignInAnonymously() override { throw std::runtime_error("the backend is broken"); }
  Observable<User> SignInWithGoogle(const std::string&) override { return Observable<User>::Never(); }
  Observable<User> SignInWithApple(const std::string&, const std::string&) override {
    return Observable<User>::Never();
  }
  void SignOut() override {}
  void LogEvent(const std::string& name, const std::string&, const std::string& value) override {
    // An empty value still leaves the space, so an event without one is recorded as "app_open ".
    events.push_back(name + " " + value);
  }
  // This pointer shares no ownership: it has an empty owner and merely points to this object. It
  // doesn't keep the backend alive, so it may be used only as long as the backend exists.
  std::shared_ptr<ICrashReports> CrashReports() override { return {std::shared_ptr<void>(), this}; }
  void ReportUncaughtAsFatal(bool) override {}
  void Log(const std::string&) override {}
  void LogException(const std::string&) override {}
  void SetMetadata(const std::string&, const std::string&) override {}

  std::string status = "available";
  std::vector<std::string> events;
};

// Turns logging off for each test and on again afterwards, also when an assertion ends the test
// early.
class SignIn : public testing::Test {
 protected:
  SignIn() { Engine::Log::SetEnabled(false); }
  ~SignIn() override { Engine::Log::SetEnabled(true); }
};

}  // namespace

TEST_F(SignIn, WithGoogleAfterCancellingOnce) {
  auto google = std::make_shared<Google>();
  auto device = std::make_shared<Device>();
  int user = 0;
  {
    PlayedGame game(device);
    GoogleLogin::SetPlugin(google);
    google->next.outcome = IGoogleSignIn::Outcome::Cancelled;
    game.ReachTitle();
    AccountManager::Instance().isTermsRead = true;
    game.Tap("buttonStart");
    ASSERT_TRUE(game.WaitUntil([&] { return game.Sees("buttonGoogle"); }));
    game.Tap("buttonGoogle");
    // Gives the delayed answer time to arrive. Without these frames, the button could still be
    // there merely because nothing had happened yet.
    game.Frames(10);
    ASSERT_TRUE(game.Sees("buttonGoogle")) << "a player who cancels may choose again";
    google->next.outcome = IGoogleSignIn::Outcome::SignedIn;
    game.Tap("buttonGoogle");
    ASSERT_TRUE(game.WaitForCity());
    EXPECT_FALSE(google->silently);
    user = AccountManager::Instance().UserIdx;
  }
  PlayedGame game(device);
  GoogleLogin::SetPlugin(google);
  game.ReachTitle();
  game.Tap("buttonStart");
  ASSERT_TRUE(game.WaitForCity());
  // The second start uses the stored login type, so no button for Google is tapped and the plug-in
  // is asked silently.
  EXPECT_TRUE(google->silently);
  EXPECT_EQ(AccountManager::Instance().UserIdx, user);
  // The plug-in's Disconnect throws here, and the login type must be reset all the same.
  AccountManager::Instance().Logout(true).Subscribe();
  EXPECT_EQ(AccountManager::Instance().LoginType, Packet::SocialType::None) << "whatever the platform says to it";
}

// Such as with a restored backup of another phone, or of a later version.
TEST_F(SignIn, InAWayThatThisPhoneLacksIsChosenAnew) {
  auto device = std::make_shared<Device>();
  int user = 0;
  for (auto stored : {Packet::SocialType::Google, Packet::SocialType::Apple, Packet::SocialType(9)}) {
    {
      PlayedGame game(device);
      // The user is 0 only in the first round, which creates the guest. Later rounds return as
      // that guest, so all three stored types are tried on one account.
      user ? game.ReturnToCity() : game.EnterCity();
      user = AccountManager::Instance().UserIdx;
      // Replaces only the login type. The guest's own data stays in the save, which is how the
      // same user can be found again below.
      AccountManager::Instance().LoginType = stored;
      AccountManager::Instance().Save();
    }
    PlayedGame game(device);
    game.ReachTitle();
    game.Tap("buttonStart");
    ASSERT_TRUE(game.WaitUntil([&] { return game.Sees("buttonGuest"); })) << int(stored);
    game.Tap("buttonGuest");
    game.WaitUntil([&] { return game.Sees("buttonYes"); });
    game.Tap("buttonYes");
    ASSERT_TRUE(game.WaitForCity());
    EXPECT_EQ(AccountManager::Instance().UserIdx, user) << "the same guest";
  }
}

TEST_F(SignIn, ADamagedGuestIdIsReplacedByTheIntactCopy) {
  const std::string id = "5b0c1f6e-93d4-4c0a-8f2e-d1a7b6c35e42";
  PlayedGame game;
  game.ReachTitle();
  SaveDataAccount::Content()->SetGuestId(id);
  // The second save makes sure that a copy from before the last save holds this id too, and not an
  // earlier state.
  for (int copies = 0; copies < 2; ++copies) SaveDataAccount::Save();
  auto whole = *Engine::ReadFile(SaveDataAccount::Path());
  // Skips the four characters of the marker itself and covers the 64 after it.
  auto begin = whole.find("aes:") + 4, end = begin + 64;
  Engine::Log::SetEnabled(false);
  for (auto at = begin; at < end; ++at) {
    auto damaged = whole;
    // Flips the lowest bit of one character, so 'B' becomes 'C' but 'A' becomes '@'. The damage
    // can thus leave a plausible letter or an odd one. Each round starts from the whole text, so
    // there is never more than one wrong character.
    damaged[at] ^= 1;
    Engine::WriteFile(SaveDataAccount::Path(), damaged);
    SaveDataAccount::Load();
    EXPECT_EQ(SaveDataAccount::Content()->GetGuestId(), id) << at - begin;
  }
  Engine::Log::SetEnabled(true);
}

TEST_F(SignIn, ANewGuestOnAFullPhoneIsTheSameAtTheNextStart) {
  auto device = std::make_shared<Device>();
  int user = 0;
  {
    PlayedGame game(device);
    game.ReachTitle();
    {
      // Lives only through the sign-in, so the guest is created while nothing can be stored, and
      // the next start has room again.
      FullDisk full;
      game.SignIn();
      ASSERT_TRUE(game.WaitForCity());
    }
    user = AccountManager::Instance().UserIdx;
  }
  device->RestartServer();
  PlayedGame game(device);
  game.ReturnToCity();
  EXPECT_EQ(AccountManager::Instance().UserIdx, user);
}

TEST_F(SignIn, EachButtonNamesItsService) {
  PlayedGame game;
  // Only Apple gets a plug-in. The Google button stays visible and says in its label that it
  // doesn't work here.
  AppleLoginManager::SetPlugin(std::make_shared<Apple>());
  game.ReachTitle();
  AccountManager::Instance().isTermsRead = true;
  game.Tap("buttonStart");
  ASSERT_TRUE(game.WaitUntil([&] { return game.Sees("buttonApple"); }));
  EXPECT_EQ(game.Read("buttonApple"), "Sign in with Apple");
  EXPECT_EQ(game.Read("buttonGoogle"), "Sign in with Google (not on this device)");
}

TEST_F(SignIn, WithAppleOnlyAsksWhenNecessary) {
  using State = IAppleSignIn::CredentialState;
  // One row sets up the fake and the stored token, then names the expected answer. An empty token
  // means that the login must fail. With "revoked", the stored token is no longer good but
  // QuickLogin succeeds, so the token is "quick" and must be authorized. With "no answer", the
  // state query fails and the player is asked, which gives "asked".
  struct Case {
    const char* about;
    bool isStored, silently;
    std::optional<State> state;
    bool knowsPlayer, agrees;
    std::string token;
    bool authorize;
  } cases[] = {
      {"the first time", false, false, {}, true, true, "quick", true},
      {"a new phone", false, false, {}, false, true, "asked", true},
      {"a refusal", false, false, {}, false, false, "", false},
      {"each later start", true, true, State::Authorized, true, true, "stored", false},
      {"chosen by hand", true, false, State::Authorized, true, true, "asked", true},
      {"revoked", true, true, State::Revoked, true, true, "quick", true},
      {"moved to another team", true, true, State::Transferred, true, true, "asked", true},
      {"no answer", true, true, {}, true, true, "asked", true},
  };
  for (auto& each : cases) {
    PlayedGame game;
    auto apple = std::make_shared<Apple>();
    apple->state = each.state;
    apple->knowsPlayer = each.knowsPlayer;
    apple->agrees = each.agrees;
    AppleLoginManager::SetPlugin(apple);
    auto& manager = AppleLoginManager::Instance();
    if (each.isStored) manager.SetRefreshToken("stored");
    int answers = 0;
    auto signingIn = manager.LogIn(each.silently).Subscribe([&](const LoginAnswer& answer) {
      // Counted because the checks in this callback would pass unnoticed if it never ran.
      ++answers;
      EXPECT_EQ(answer.IsSuccess(), !each.token.empty()) << each.about;
      EXPECT_EQ(answer.AccessToken, each.token) << each.about;
      EXPECT_EQ(answer.Authorize, each.authorize) << each.about;
    });
    // No frame runs after the subscription, so the answer must have come during it, and just once.
    EXPECT_EQ(answers, 1) << each.about;
  }
}

TEST_F(SignIn, NeedsNoHostedBackend) {
  for (std::string status : {"available", "out of date"}) {
    PlayedGame game;
    auto backend = std::make_shared<Backend>();
    backend->status = status;
    BackendServiceManager::SetService(backend);
    game.EnterCity();
    EXPECT_TRUE(game.Shows(Tavi::UIUserType::CityMain)) << "though nobody can sign in to it";
    // These events are expected only from an available backend. With "out of date" the game must
    // reach the city as well, but send nothing.
    auto expected = std::vector<std::string>{"app_open ", "login Guest"};
    EXPECT_EQ(backend->events, status == "available" ? expected : std::vector<std::string>());
  }
}

TEST_F(SignIn, TellsWhetherThePlayerAllowsTracking) {
  struct Prompt : IDFA {
    Observable<Status> RequestPopup() override { return Observable<Status>::Return(Status::DENIED); }
  };
  PlayedGame game;
  // Stays empty until the callback runs, which tells "never asked" from any status.
  std::optional<IDFA::Status> told;
  auto ask = [&] { AppTrackingTransparencyHandler::ShowPopup([&](IDFA::Status status) { told = status; }); };
  ask();
  EXPECT_FALSE(told) << "this platform doesn't ask";
  AppTrackingTransparencyHandler::SetPlugin(std::make_shared<Prompt>());
  ask();
  game.Frame();
  EXPECT_EQ(told, IDFA::Status::DENIED);
}
