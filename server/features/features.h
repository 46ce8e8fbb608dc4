// The features of the local server, each in a file of its own.
#pragma once

namespace Server {

// Declaring the class is enough, as the functions below only take references to it. Files that
// include this header don't depend on the whole server.
class LocalServer;

void AddWebService(LocalServer& server);
void AddUserInfo(LocalServer& server);
void AddQuests(LocalServer& server);
void AddWorldEntry(LocalServer& server);
void AddPresence(LocalServer& server);
void AddCharacters(LocalServer& server);
void AddVehicles(LocalServer& server);
void AddBag(LocalServer& server);
void AddCrafts(LocalServer& server);
void AddShops(LocalServer& server);
void AddPeople(LocalServer& server);
void AddResidents(LocalServer& server);
void AddQueue(LocalServer& server);
void AddRanking(LocalServer& server);
void AddBasketball(LocalServer& server);
void AddMatching(LocalServer& server);
void AddRacing(LocalServer& server);
void AddChat(LocalServer& server);
void AddPictures(LocalServer& server);
void AddDrawings(LocalServer& server);
void AddPainter(LocalServer& server);
void AddHomes(LocalServer& server);
void AddLands(LocalServer& server);
void AddFestival(LocalServer& server);
void AddTesters(LocalServer& server);

// A new feature needs a declaration above and a call here; without the call, its handlers are
// never registered. The function is inline so that several source files can include this header.
inline void AddFeatures(LocalServer& server) {
  AddWebService(server);
  AddUserInfo(server);
  AddQuests(server);
  AddWorldEntry(server);
  // Comes before AddCharacters and AddDrawings, whose code asks the server for Presence.
  AddPresence(server);
  AddCharacters(server);
  AddVehicles(server);
  AddBag(server);
  AddCrafts(server);
  AddShops(server);
  AddPeople(server);
  AddResidents(server);
  AddQueue(server);
  AddRanking(server);
  AddBasketball(server);
  AddMatching(server);
  AddRacing(server);
  AddChat(server);
  AddPictures(server);
  AddDrawings(server);
  AddPainter(server);
  AddHomes(server);
  AddLands(server);
  AddFestival(server);
  AddTesters(server);
}

}  // namespace Server
