/*
 * Holds the accounts in memory and mirrors them to one JSON file. The constructor loads that file
 * or, if it can't be read, the copy, and `Save` writes the whole state again once something was
 * touched and the text differs from `written`. Accounts are keyed by guest id, so searches by
 * number or name walk through the map. Tickets aren't stored, and a restart forgets them.
 */
#include "server/accounts.h"

#include <algorithm>
#include <nlohmann/json.hpp>
#include <system_error>
#include <utility>

#include "engine/files.h"
#include "engine/log.h"
#include "server/purse.h"

namespace Server {

using nlohmann::json;

Accounts::Accounts(std::filesystem::path path) : file(std::move(path)) {
  auto copy = Engine::FileBefore(file);
  if (!std::filesystem::exists(file)) {
    std::filesystem::remove(copy);  // whoever has deleted the accounts wants to begin anew
    return;
  }
  if (!ReadFrom(file)) {
    // A second link sets the damaged file aside. If the game is killed here, the next start still finds it, and doesn't
    // take it for deleted. The copy is moved, since a full disk may have no room for another one.
    std::error_code ignored;
    auto aside = file;
    std::filesystem::remove(aside += ".damaged", ignored);
    std::filesystem::create_hard_link(file, aside, ignored);
    if (!ReadFrom(copy)) return;
    std::filesystem::rename(copy, file);
  }
  try {
    Engine::WriteFile(copy, written);
  } catch (const std::exception& error) {
    Engine::Log::Warning("the accounts have no new copy: " + std::string(error.what()));
  }
}

bool Accounts::ReadFrom(const std::filesystem::path& path) try {
  auto stored = Engine::ReadFile(path);
  if (!stored) return false;
  Load(json::parse(*stored));
  // Set only after `Load` has succeeded, so that `written` matches what is in memory.
  written = std::move(*stored);
  return true;
} catch (const json::exception& error) {
  // `Load` may have added some accounts before it threw. They must not mix with those of the copy,
  // which is read next.
  byGuestId.clear();
  Engine::Log::Error(path.filename().string() + " is damaged: " + error.what());
  return false;
}

void Accounts::Load(const json& all) {
  for (auto& one : all.at("accounts")) {
    auto account = std::make_shared<Account>(one.at("userIndex"), one.at("guestId"), one.at("name"));
    account->isGm = one.at("isGm");
    account->Read(one.at("states"));
    // New guests are numbered from here: if the file holds 1001 and 1007, the next one gets 1008.
    lastUserIndex = std::max(lastUserIndex, account->userIndex);
    byGuestId[account->guestId] = account;
  }
  Read(all.at("states"));
}

void Accounts::Save() try {
  bool isTouched = IsTouched();
  for (auto& [id, account] : byGuestId) isTouched |= account->IsTouched();
  if (!isTouched) return;
  json all{{"states", Write()}, {"accounts", json::array()}};
  for (auto& [id, account] : byGuestId)
    all["accounts"].push_back({{"userIndex", account->userIndex},
                               {"guestId", account->guestId},
                               {"name", account->name},
                               {"isGm", account->isGm},
                               {"states", account->Write()}});
  auto text = all.dump(1, ' ', false, json::error_handler_t::replace);
  // If this throws, `written` keeps the old text, and the next attempt sees a difference again.
  if (text != written) Engine::WriteFile(file, text);
  written = std::move(text);
  isUnsaved = false;
} catch (const std::system_error& error) {
  // Warns only about the first of several failures in a row. A save that succeeds resets the flag.
  if (!std::exchange(isUnsaved, true)) Engine::Log::Warning("the accounts aren't saved: " + std::string(error.what()));
} catch (const std::exception& error) {
  Engine::Log::Exception(error);
}

void Accounts::RetrySave() {
  if (!isUnsaved) return;
  // Gets `Save` past its check for touched states, even if nothing has changed since the failure.
  Touch();
  Save();
}

std::shared_ptr<Account> Accounts::Login(const std::string& guestId) {
  if (byGuestId.contains(guestId)) return byGuestId[guestId];
  int index = ++lastUserIndex;
  return Login(guestId.empty() ? "guest-" + std::to_string(index) : guestId, index);
}

std::shared_ptr<Account> Accounts::Login(const std::string& guestId, int userIndex) {
  // Adds an empty entry for an unknown id, which is filled through the reference. For a known id,
  // `userIndex` is ignored.
  auto& account = byGuestId[guestId];
  if (account) return account;
  account = std::make_shared<Account>(userIndex, guestId, "Guest" + std::to_string(userIndex));
  account->Of<Purse>() = Purse::OfNewcomer(userIndex);
  return account;
}

std::shared_ptr<Account> Accounts::Find(int userIndex) const {
  for (auto& [id, account] : byGuestId)
    if (account->userIndex == userIndex) return account;
  return nullptr;
}

bool Accounts::Rename(Account& account, const std::string& name) {
  for (auto& [id, other] : byGuestId)
    if (other.get() != &account && other->name == name) return false;
  account.name = name;
  // `name` is a plain field, so the change is marked here for `Save` to notice it.
  account.Touch();
  return true;
}

std::string Accounts::Issue(const std::shared_ptr<Account>& account, Way way) {
  auto token = "ticket-" + std::to_string(account->userIndex) + "-" + std::to_string(++lastToken);
  tickets[token] = {account, way};
  return token;
}

// The pointer survives later calls of `Issue`, since a map doesn't move its entries.
const Accounts::Ticket* Accounts::Find(const std::string& token) const {
  auto found = tickets.find(token);
  return found == tickets.end() ? nullptr : &found->second;
}

}  // namespace Server
