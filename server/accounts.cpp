#include "server/accounts.h"

namespace Server {

std::shared_ptr<Account> Accounts::Login(const std::string& guestId) {
  auto found = byGuestId.find(guestId);
  if (!guestId.empty() && found != byGuestId.end()) return found->second;
  int index = ++lastUserIndex;
  auto number = std::to_string(index);
  auto account =
      std::make_shared<Account>(Account{index, guestId.empty() ? "guest-" + number : guestId, "Guest" + number});
  return byGuestId[account->guestId] = account;
}

bool Accounts::Rename(Account& account, const std::string& name) {
  for (auto& [id, other] : byGuestId)
    if (other.get() != &account && other->name == name) return false;
  account.name = name;
  return true;
}

std::string Accounts::Issue(const std::shared_ptr<Account>& account, Place place) {
  auto token = "ticket-" + std::to_string(account->userIndex) + "-" + std::to_string(++lastToken);
  tickets[token] = {account, place};
  return token;
}

const Accounts::Ticket* Accounts::Find(const std::string& token) const {
  auto found = tickets.find(token);
  return found == tickets.end() ? nullptr : &found->second;
}

}  // namespace Server
